/*
 * Fights and sweeps bosses for two kinds of raid that share one course. RaidHabit holds that
 * course: ask for the lobby, take rewards, then for each open boss group fight the goal stage if
 * it isn't won yet and sweep with the tickets left. Raids and EliminateRaids supply the requests,
 * tasks and battle settings of their kind. The decisions rest on the lobby information in the
 * account's raid object, so the lobby is asked for first and again after each fight.
 */
namespace Zorv.LocalServer.Tests;

/// <summary>Each boss is fought for real once a season, as hard as the team can take it, and swept from then on.</summary>
internal abstract class RaidHabit(ContentType type) : Habit
{
    private const int Teams = 3;

    protected abstract RaidObjectBase Raid { get; }

    protected abstract void AskLobby();

    protected abstract void TakeSeasonRewards();

    protected abstract void TakeRankingReward();

    /// <summary>
    /// Both parts are null when no answer comes. Fight then sends no team and has no room to give
    /// up.
    /// </summary>
    protected abstract (RaidDB? Room, RaidBattleDB? Battle) Open(RaidStageInfo stage);

    /// <summary>
    /// Called after a team that didn't finish the boss, for the battle the next team takes over.
    /// Null ends the fight's loop.
    /// </summary>
    protected abstract RaidBattleDB? Enter(RaidDB room);

    protected abstract BattleSetting Prepare(RaidDB room, RaidBattleDB battle, int number);

    /// <summary>
    /// True means that the boss is beaten and Fight can stop. Both kinds read this from ranking
    /// points above 0 in the response, not from the summary's win flag, and a missing response
    /// counts as not beaten.
    /// </summary>
    protected abstract bool Report(RaidDB room, int number, BattleSummary summary);

    protected abstract void GiveUp(RaidDB room);

    protected abstract void Sweep(RaidStageInfo stage, long count);

    /// <summary>
    /// Also called by UseTickets, once after the lobby is asked for and once after the fights and
    /// sweeps, so rewards are taken even when the season isn't open for battle.
    /// </summary>
    public override void TakeFree()
    {
        if (SessionTask.NotificationFlag.HasFlag(Raid.GetReceiveRewardFlag()))
            TakeSeasonRewards();
        if (Raid.CanReceiveRankingReward)
            TakeRankingReward();
    }

    public override void UseTickets()
    {
        AskLobby();
        TakeFree();
        if (Raid.RaidSeasonType != RaidSeasonType.Open)
            return;
        foreach (var (i, group) in Raid.RaidSeasonInfo!.OpenRaidBossGroup.Index())
        {
            // Has to be set before the rest of the round: Fight later asks this object for its
            // echelon type without naming a group.
            if (Raid is EliminateRaidObject three)
                three.SelectTargetIndex = i;
            var stages = DataManager.Need<RaidData>().GetStageList(type, group);
            // The price of the first stage serves for the whole group, which therefore needs at
            // least one stage.
            var ticket = DataManager.Need<RaidData>().GetRaidEnterParcelInfo(type, stages[0].Id)!;
            // FindLast picks the hardest stage only if the list runs from easy to hard. When that
            // stage is already won, no fight is needed and the tickets go to the sweep.
            if (Account.GetCurrentAssetCount(ticket) > 0 && stages.FindLast(IsInReach) is RaidStageInfo goal && !IsWon(goal) && Player.HasTime)
            {
                Fight(goal);
                AskLobby();
            }
            // The balance is read again, because the fight may have used a ticket. All that is
            // left goes into the last stage won, which may be an easier one than the goal.
            if (Account.GetCurrentAssetCount(ticket) is var left && left > 0 && stages.FindLast(IsWon) is RaidStageInfo known)
                Sweep(known, left);
        }
        TakeFree();
    }

    /// <summary>
    /// An entry for the stage is enough, whatever points it holds.
    /// </summary>
    private bool IsWon(RaidStageInfo stage) => Raid.RaidLobbyInfo!.SweepPointByRaidUniqueId!.ContainsKey(stage.Id);

    /// <summary>
    /// Two limits apply: the difficulty unlocked for this boss group, and a boss at most one level
    /// above the team. A strength of 50 lets level 51 pass but not 52.
    /// </summary>
    private bool IsInReach(RaidStageInfo stage) => Raid.RaidLobbyInfo!.PlayableHighestDifficulty![stage.RaidBossGroup] >= stage.Difficulty
        && DataManager.Need<GroundData>().Get(stage.GroundId).LevelBoss <= MonthTests.Strength + 1;

    private void Fight(RaidStageInfo stage)
    {
        var (room, battle) = Open(stage);
        var sent = new List<CharacterObject>();
        // Each team meets the battle as the last one left it. The loop ends after three teams, or
        // sooner when no team can be formed or Enter returns null.
        for (var number = 1; number <= Teams && room != null && battle != null; number++)
        {
            var team = Player.SaveTeam(type == ContentType.Raid ? EchelonType.Raid : Account.EliminateRaidObject.GetEchelonType(), number, sent);
            if (team.Count == 0)
                break;
            sent.AddRange(team);
            var summary = Player.Fight(Prepare(room, battle, number));
            // A boss that falls together with the last of the team is beaten, too.
            if (Report(room, number, summary))
                return;
            battle = Enter(room);
        }
        // Reached only without a victory, since a beaten boss returns from inside the loop.
        if (room != null)
            GiveUp(room);
    }
}

internal sealed class Raids() : RaidHabit(ContentType.Raid)
{
    public override OpenConditionContent Content => OpenConditionContent.Raid;

    protected override RaidObjectBase Raid => Account.RaidObject;

    protected override void AskLobby() => Player.Do<RaidLobbyNetworkTask>();

    protected override void TakeSeasonRewards() => Player.Do<RaidSeasonRewardNetworkTask>();

    protected override void TakeRankingReward() => Player.Do<RaidRankingRewardNetworkTask>();

    protected override (RaidDB? Room, RaidBattleDB? Battle) Open(RaidStageInfo stage)
    {
        // This request names the difficulty beside the stage, while the one in EliminateRaids
        // sends the stage alone.
        var answer = Player.Ask<RaidCreateBattleRequest, RaidCreateBattleResponse>(new()
        {
            RaidUniqueId = stage.Id,
            Difficulty = stage.Difficulty,
        });
        return (answer?.RaidDB, answer?.RaidBattleDB);
    }

    /// <summary>
    /// Goes back into the room that Open returned; no answer becomes null, and Fight then gives the
    /// room up.
    /// </summary>
    protected override RaidBattleDB? Enter(RaidDB room) => Player.Ask<RaidEnterBattleRequest, RaidEnterBattleResponse>(new()
    {
        RaidServerId = room.ServerId,
        RaidUniqueId = room.UniqueId,
    })?.RaidBattleDB;

    protected override BattleSetting Prepare(RaidDB room, RaidBattleDB battle, int number) =>
        BattleSettingFactory.CreateSingleRaid(room, battle, number, null);

    protected override bool Report(RaidDB room, int number, BattleSummary summary) => Player.Do<RaidEndBattleNetworkTask>(task =>
    {
        // The win flag is sent as the battle gave it, but the return value follows the server's
        // ranking points, so a boss that falls with the last of the team still counts.
        task.IsWin = summary.IsPlayerWin;
        task.Request = new() { EchelonId = number, RaidServerId = room.ServerId, Summary = summary };
    }).Response?.RankingPoint > 0;

    protected override void GiveUp(RaidDB room) => Player.Do<RaidGiveUpNetworkTask>(task => task.RaidServerId = room.ServerId);

    /// <summary>
    /// One task covers all the sweeps, with the count given by the tickets left.
    /// </summary>
    protected override void Sweep(RaidStageInfo stage, long count) =>
        Player.Do<RaidSweepNetworkTask>(task => (task.UniqueId, task.Count) = (stage.Id, count));
}

internal sealed class EliminateRaids() : RaidHabit(ContentType.EliminateRaid)
{
    public override OpenConditionContent Content => OpenConditionContent.EliminateRaid;

    protected override RaidObjectBase Raid => Account.EliminateRaidObject;

    protected override void AskLobby() => Player.Do<EliminateRaidLobbyNetworkTask>();

    protected override void TakeSeasonRewards() => Player.Do<EliminateRaidSeasonRewardNetworkTask>();

    protected override void TakeRankingReward() => Player.Do<EliminateRaidRankingRewardNetworkTask>();

    protected override (RaidDB? Room, RaidBattleDB? Battle) Open(RaidStageInfo stage)
    {
        var answer = Player.Ask<EliminateRaidCreateBattleRequest, EliminateRaidCreateBattleResponse>(new() { RaidUniqueId = stage.Id });
        return (answer?.RaidDB, answer?.RaidBattleDB);
    }

    protected override RaidBattleDB? Enter(RaidDB room) => Player.Ask<EliminateRaidEnterBattleRequest, EliminateRaidEnterBattleResponse>(
        new()
        {
            RaidServerId = room.ServerId,
            RaidUniqueId = room.UniqueId,
        })?.RaidBattleDB;

    protected override BattleSetting Prepare(RaidDB room, RaidBattleDB battle, int number) =>
        BattleSettingFactory.CreateEliminateRaid(room, battle, number, null);

    /// <summary>
    /// Judged by ranking points as in Raids. This task also carries the name of the boss group,
    /// with an empty string for a room that has none.
    /// </summary>
    protected override bool Report(RaidDB room, int number, BattleSummary summary) => Player.Do<EliminateRaidEndBattleNetworkTask>(task =>
    {
        task.IsWin = summary.IsPlayerWin;
        task.bossGroupName = room.BossGroup ?? "";
        task.Request = new() { EchelonId = number, RaidServerId = room.ServerId, Summary = summary };
    }).Response?.RankingPoint > 0;

    protected override void GiveUp(RaidDB room) => Player.Do<EliminateRaidGiveUpNetworkTask>(task => task.RaidServerId = room.ServerId);

    protected override void Sweep(RaidStageInfo stage, long count) =>
        Player.Do<EliminateRaidSweepNetworkTask>(task => (task.UniqueId, task.Count) = (stage.Id, count));
}
