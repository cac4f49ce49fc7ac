using Zorv.LocalServer;
using World = Zorv.Engine.Testing.World;

namespace Zorv.Roads.Tests;

[Collection(World.Collection)]
public sealed class GuideTests
{
    /// <summary>The player hears a guide out by itself, and goes on.</summary>
    [Theory]
    [InlineData("Raid", 12, "UIRaidLobby")]
    [InlineData("Race", 24, "UITimeAttackLobby")]
    // In the lobby, what else greets the player waits for the guide's last word.
    [InlineData("Call", 18, "UINotice")]
    public void The_first_visit_is_explained(string name, long lesson, string place)
    {
        var road = Road.Load(name);
        var trouble = new Trouble(null, default);
        using var device = Ending.Before(road, trouble);
        var player = new Player(device, trouble);
        var steps = road.Steps.TakeWhile(step => !$"{step}".Contains(place, StringComparison.Ordinal)).Count() + 1;
        var fault = player.Walk([.. TroubleWalk.Entry, .. road.Steps.Take(steps)]);
        Assert.True(fault == null, fault);
        device.AtServer(call => Assert.Contains(lesson, call.Read(Books.Tutorials)));
    }
}
