/*
 * Moves the server's clock past the hour at which the last world raid boss appears and checks that
 * the open lobby shows it by itself. The server's data is prepared first, so that only this boss
 * is left, then a player walks a recorded road to the raid lobby. The same balloon object is
 * examined before and after the clock moves, without a touch in between.
 */
using Zorv.LocalServer;
using World = Zorv.Engine.Testing.World;

namespace Zorv.Roads.Tests;

[Collection(World.Collection)]
public sealed class WorldRaidTests
{
    /// <summary>
    /// The last boss of the season comes at 04:00, when those before him have fallen. Nobody leaves the lobby for that. It is another place
    /// each month.
    /// </summary>
    [Fact]
    public void A_boss_comes_before_the_players_eyes()
    {
        var trouble = new Trouble(null, default);
        using var device = new Device(trouble, Ending.Of("NewPlayer").Folder, level: 16, day: 15);
        device.AtServer(BeatAllButTheLast);
        var player = new Player(device, trouble);
        var steps = Road.Load("WorldRaid").Steps.ToList();
        // The index after the confirming tap, so it can end a range. With the tap at index 7,
        // arrival is 8: the walk takes steps 0 to 7, then 5 to 7 once more for the second story.
        var arrival = steps.IndexOf(Road.Read("tap UIPopup_ScenarioSkip.confirm")) + 1;
        // The lobby has two stories to tell by now.
        var fault = player.Walk([.. TroubleWalk.Entry, .. steps[..arrival], .. steps[(arrival - 3)..arrival], Road.Read("see UIWorldRaidLobby")]);
        Assert.True(fault == null, fault);
        player.Rest();
        var lobby = UIManager.Instance.Get<UIWorldRaidLobby>()!;
        var king = lobby.WorldRaidZones[0].Balloons.Single(balloon => balloon.GetBalloonGroupId() == lobby.SeasonInfo!.RaidBossGroup[^1].GroupId);
        Assert.Equal((WorldRaidObject.BossAppearState.Ready, true), (king.CurrentAppearState, king.SceneObject.ActiveSelf));
        // The lambda calls this kept delegate; through ServerClock.Source it would call itself
        // without end.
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
            // The clock is static: left sixteen hours ahead, it would reach later tests, also when
            // an assertion above throws.
            ServerClock.Source = clock;
        }
    }

    private static void BeatAllButTheLast(ServerCall call)
    {
        var raids = DataManager.Need<WorldRaidData>();
        var season = raids.WorldRaidSeasonInfos.First(season => season.IsSeasonOpen(call.Now));
        // The boss left out is the one the test finds with [^1].
        foreach (var boss in season.RaidBossGroup.SkipLast(1))
        {
            raids.TryGetStageInfosByGroupId(boss.GroupId, out var stages);
            call.Change(Books.WorldRaidTally(season.SeasonId)).Damage[boss.GroupId] = 1_000_000_000;
            call.Change(Books.WorldRaid).Bosses.Add(new()
            {
                SeasonId = season.SeasonId,
                GroupId = boss.GroupId,
                UniqueId = stages.Single(static stage => stage.IsScenarioBoss).Id,
                IsScenario = true,
                IsCleardEver = true,
            });
        }
    }
}
