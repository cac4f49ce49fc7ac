using Zorv.LocalServer;
using World = Zorv.Engine.Testing.World;

namespace Zorv.Roads.Tests;

[Collection(World.Collection)]
public sealed class WorldRaidTests
{
    private const int King = 2;

    /// <summary>The third boss comes at 04:00, when the two before him have fallen. Nobody leaves the lobby for that.</summary>
    [Fact]
    public void A_boss_comes_before_the_players_eyes()
    {
        var trouble = new Trouble(null, default);
        using var device = new Device(trouble, Ending.Of("NewPlayer").Folder, level: 16, day: 15);
        device.AtServer(BeatTheFirstTwo);
        var player = new Player(device, trouble);
        var steps = Road.Load("WorldRaid").Steps.ToList();
        var arrival = steps.IndexOf(Road.Read("tap UIPopup_ScenarioSkip.confirm")) + 1;
        // The lobby has two stories to tell by now.
        var fault = player.Walk([.. TroubleWalk.Entry, .. steps[..arrival], .. steps[(arrival - 3)..arrival], Road.Read("see UIWorldRaidLobby")]);
        Assert.True(fault == null, fault);
        player.Rest();
        var king = UIManager.Instance.Get<UIWorldRaidLobby>()!.WorldRaidZones[0].Balloons[King];
        Assert.Equal((WorldRaidObject.BossAppearState.Ready, true), (king.CurrentAppearState, king.SceneObject.ActiveSelf));
        var clock = ServerClock.Source;
        ServerClock.Source = () => clock().AddHours(16);
        try
        {
            // The server is asked every 20 seconds.
            for (var second = 0; second < 30; second++)
                player.Rest();
            Assert.Equal((WorldRaidObject.BossAppearState.World, true), (king.CurrentAppearState, king.SceneObject.ActiveSelf));
            Assert.Equal("100%", king.HpController.HPRateLabel.Text);
            Assert.InRange(king.HpController.GaugeController.FillAmount, 0.9f, 1);
            Assert.Contains("UIWorldRaidZoneBalloon.CoRemainTimer", GameLoop.Routines.Names);
            Assert.Empty(player.Leftovers());
        }
        finally
        {
            ServerClock.Source = clock;
        }
    }

    private static void BeatTheFirstTwo(ServerCall call)
    {
        var season = DataManager.Need<WorldRaidData>().WorldRaidSeasonInfos.First(season => season.IsSeasonOpen(call.Now)).SeasonId;
        foreach (var (group, last) in new[] { (1L, 36109L), (2L, 36209L) })
        {
            call.Change(Books.WorldRaidTally(season)).Damage[group] = 1_000_000_000;
            call.Change(Books.WorldRaid).Bosses.Add(new() { SeasonId = season, GroupId = group, UniqueId = last, IsScenario = true, IsCleardEver = true });
        }
    }
}
