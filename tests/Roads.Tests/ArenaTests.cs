/*
 * Walks into the arena with the first visit's story struck from the server's save, and checks that
 * the story is shown there, that a second visit goes by without it, and that the tutorial ends up
 * recorded.
 */
using Zorv.LocalServer;
using World = Zorv.Engine.Testing.World;

namespace Zorv.Roads.Tests;

[Collection(World.Collection)]
public sealed class ArenaTests
{
    private const long FirstVisit = 230010, Lesson = 13;

    /// <summary>The story comes first, then what there is to do; both once.</summary>
    [Fact]
    public void The_first_visit_is_told_and_taught()
    {
        var road = Road.Load("Arena");
        var trouble = new Trouble(null, default);
        using var device = Ending.Before(road, trouble);
        device.AtServer(static call => call.Change(Books.Stories).Groups.RemoveAll(static group => group.ScenarioGroupUqniueId == FirstVisit));
        var player = new Player(device, trouble);
        Assert.Null(player.Walk([.. TroubleWalk.Entry, .. road.Steps.Take(3)]));
        // After `back` the arena is entered again and its refresh button is tapped with no
        // skipping in between, which is what shows that the story comes only once.
        foreach (var deed in new[] { "tap UIScenarioNew.menuButton", "tap UIScenarioNew.skipButton",
            "tap UIPopup_ScenarioSkip.confirm", "tap UIArena.refreshButton", "back", "tap UIWork.arenaButton", "tap UIArena.refreshButton" })
        {
            var fault = player.Walk([Road.Read(deed)]);
            Assert.True(fault == null, fault);
        }
        // The player hears a guide out by itself.
        device.AtServer(static call => Assert.Contains(Lesson, call.Read(Books.Tutorials)));
        Assert.Empty(player.Leftovers());
    }
}
