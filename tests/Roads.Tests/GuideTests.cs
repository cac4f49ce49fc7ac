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

    /// <summary>The recruitment had stayed open below everything that followed, and came again on the way back.</summary>
    [Fact]
    public void The_first_recruitment_is_over_when_the_first_stage_is_shown()
    {
        var road = Road.Load("FirstEvening");
        var trouble = new Trouble(null, default);
        using var device = Ending.Before(road, trouble);
        var player = new Player(device, trouble);
        var fault = player.Walk([.. road.Steps.TakeWhile(static step => $"{step}" != "see UIStageSelect"), Road.Read("see UIStageSelect")]);
        Assert.True(fault == null, fault);
        player.Rest();
        Assert.Equal([nameof(UILobby), nameof(UIWork), nameof(UIStageSelect)], UIManager.Instance.UIStack.Select(static screen => screen.Name));
        Assert.Equal([nameof(UIStageSelect)], UIManager.Instance.OpenUIList.Select(static screen => screen.Name));
    }
}
