using World = Zorv.Engine.Testing.World;

namespace Zorv.Roads.Tests;

/// <summary>
/// The power fails on the way: nothing is closed, and an answer may never have come. At the next start the player comes to the road's end
/// all the same.
/// </summary>
[Collection(World.Collection)]
public sealed class PowerCuts
{
    /// <summary>By the number of deeds before it; a call that the last one has sent is still under way.</summary>
    [Theory]
    [InlineData("Board", 9)]
    [InlineData("Board", 20)]
    [InlineData("Board", 27)]
    [InlineData("Song", 5)]
    [InlineData("Song", 7)]
    [InlineData("Cafe", 12)]
    [InlineData("Cafe", 13)]
    [InlineData("Fair", 18)]
    [InlineData("Fair", 36)]
    [InlineData("Fair", 40)]
    [InlineData("Streets", 18)]
    [InlineData("Streets", 20)]
    [InlineData("Map", 7)]
    [InlineData("Map", 9)]
    [InlineData("ArenaPlace", 15)]
    [InlineData("Raid", 13)]
    public void Are_survived(string road, int deeds)
    {
        var fault = FaultOf(Road.Load(road), deeds, 1);
        Assert.True(fault == null, fault);
    }

    /// <summary>Behind a stage that goes on after a start lies nothing but the lobby, and its result leads there, too.</summary>
    [Theory]
    [InlineData("Map", 7, "see UICampaign", "tap UICampaign.CampaignInfoButton", "tap UICampaign.CampaigInfoPopup.ButtonRetreat",
        "tap UIPopup_System.OkButtonNormal", "tap UICampaign_Result.exitButton", "tap UIDefeat.lobbyButton")]
    [InlineData("Stage", 5, "tap UIVictory.showResultButton", "tap UIPopup_System.CancelButton", "tap UIVictory.lobbyButton")]
    public void A_stage_that_goes_on_can_be_left_for_the_lobby(string name, int deeds, params string[] steps)
    {
        var trouble = new Trouble(null, default);
        string past;
        using (var device = Ending.Before(Road.Load(name), trouble))
        {
            var player = new Player(device, trouble);
            Assert.Null(player.Walk([.. TroubleWalk.Entry, .. Road.Load(name).Steps.Take(deeds)]));
            player.Rest();
            past = device.Snapshot();
        }
        using var again = new Device(trouble, past);
        Directory.Delete(past, recursive: true);
        var back = new Player(again, trouble);
        var fault = back.Walk([TroubleWalk.Entry[0], Road.Read("tap UIPopup_System.OkButtonNormal"), .. steps.Select(Road.Read), Road.Read("see UILobby")]);
        Assert.True(fault == null, fault);
        Assert.Empty(back.Leftovers());
    }

    /// <summary>`./test --trouble Power [ROAD]`: after each deed, at once and a little later.</summary>
    [Fact(Explicit = true)]
    public void Are_survived_everywhere()
    {
        if (TroubleShare.Named is not ("" or "Power"))
            return;
        var share = new TroubleShare();
        foreach (var name in Road.Names.Where(static name => TroubleShare.Only == "" || name == TroubleShare.Only))
            for (var deeds = 1; deeds <= Road.Load(name).Steps.Count; deeds++)
            {
                if (!share.Holds(deeds))
                    continue;
                var road = Road.Load(name);
                var fault = FaultOf(road, deeds, deeds % 2 * 20);
                share.Tell($"Power {name} after {deeds} '{road.Steps[deeds - 1]}'", fault);
            }
        share.End();
    }

    private static string? FaultOf(Road road, int deeds, int frames)
    {
        var trouble = new Trouble(null, default);
        string past;
        using (var device = Ending.Before(road, trouble))
        {
            if (new Player(device, trouble).Walk([.. road.After == null ? [] : TroubleWalk.Entry, .. road.Steps.Take(deeds)]) is string fault)
                return fault;
            for (var frame = 0; frame < frames; frame++)
                GameLoop.Frame(1 / 60f);
            past = device.Snapshot();
        }
        // Some deeds are done, and some screens come no more: the player looks for her way.
        trouble = new Trouble(null, default);
        trouble.Strike();
        using var again = new Device(trouble, past);
        Directory.Delete(past, recursive: true);
        return TroubleWalk.Walk(again, trouble, road with { After = "" });
    }
}
