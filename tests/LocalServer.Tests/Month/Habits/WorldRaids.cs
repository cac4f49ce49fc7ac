/*
 * Fights the bosses of the world raid and fetches its rewards. UseTickets finds the season, asks
 * the lobby for its state and lets Visit try each boss up to three times; Visit picks a stage and
 * Fight plays it. The lobby is asked again after each try, because the boss's state and the local
 * boss are read from the shared raid object.
 */
using BossAppearState = Zorv.Accounts.WorldRaidObject.BossAppearState;

namespace Zorv.LocalServer.Tests;

/// <summary>Tickets go to the hardest boss that the team can take; what the city leaves of one is fetched at once.</summary>
internal sealed class WorldRaids : Habit
{
    private const int MostTries = 3;

    public override OpenConditionContent Content => OpenConditionContent.WorldRaid;

    private static WorldRaidObject Raid => Account.WorldRaidObject;

    private static WorldRaidData Raids => DataManager.Need<WorldRaidData>();

    /// <summary>
    /// A season counts as long as its rewards can be received, so whether it is still open for
    /// fights is checked separately for each boss.
    /// </summary>
    private WorldRaidSeasonInfo? Running => Raids.WorldRaidSeasonInfos.FirstOrDefault(season => season.CanReceiveReward(Player.Clock));

    private void AskLobby(WorldRaidSeasonInfo season)
    {
        // The current season is set before the lobby and the boss list are requested for it.
        Raid.CurrentSeasonInfo = season;
        Player.Do<WorldRaidLobbyNetworkTask>(task => task.SeasonId = season.SeasonId);
        Player.Do<WorldRaidBossListNetworkTask>(task =>
        {
            task.SeasonId = season.SeasonId;
            task.Sync = WorldRaidBossListNetworkTask.SyncType.Manual;
        });
    }

    public override void UseTickets()
    {
        if (Running is not WorldRaidSeasonInfo season)
            return;
        AskLobby(season);
        // Fights move the clock, so the season may close between two bosses; the reward below is
        // claimed all the same.
        foreach (var boss in season.RaidBossGroup)
            if (season.IsSeasonOpen(Player.Clock) && Raids.TryGetGroupInfo(boss.GroupId, out var group))
                Visit(season, group);
        if (Raid.CheckClearRewardReddot(season))
            Player.Do<WorldRaidReceiveRewardNetworkTask>(task => task.SeasonId = season.SeasonId);
    }

    private void Visit(WorldRaidSeasonInfo season, WorldRaidBossGroupInfo group)
    {
        Raids.TryGetStageInfosByGroupId(group.GroupId, out var stages);
        for (var tries = 0; tries < MostTries && Player.HasTime; tries++)
        {
            var state = Raid.GetCurrentBossAppearState(season, group);
            // A boss in neither state has no stage and ends the visit. FindLast takes the last
            // stage in the list's order that is in reach.
            var stage = state == BossAppearState.Scenario ? stages.Find(static one => one.IsScenarioBoss)
                : state == BossAppearState.World ? stages.FindLast(IsInReach) : null;
            // Only stages that aren't the scenario's need tickets, so a scenario boss is fought
            // even with an empty purse.
            if (stage == null || !stage.IsScenarioBoss && Account.GetCurrentCurrency(season.EnterTicket) < Raid.GetEnterTicketAmount(stage.Id))
                return;
            Fight(season, stage);
            AskLobby(season);
        }
    }

    /// <summary>
    /// The boss may be one level above the team's average, and level 10 is always allowed: an
    /// average of 5 gives 10, one of 20.5 gives 21.5.
    /// </summary>
    private static bool IsInReach(WorldRaidStageInfo stage) => !stage.IsScenarioBoss && Raid.IsDifficultyOpened(stage.Id)
        && DataManager.Need<GroundData>().Get(stage.GroundId).LevelBoss <= Math.Max(10, MonthTests.Strength + 1);

    private void Fight(WorldRaidSeasonInfo season, WorldRaidStageInfo stage)
    {
        Raids.TryGetGroupInfo(stage.GroupId, out var group);
        // Without a list of available characters nobody is banned, since null is not false; with
        // one, all who aren't on it are.
        var banned = Account.CharacterInventory.All.Where(one => group!.AvailableCharacterIds?.Contains(one.UniqueId) == false);
        // A fixed echelon needs no team saved. Otherwise the fight is left out when nobody is free
        // for it.
        if (!stage.UseFixedEchelon && Player.SaveTeam(EchelonType.WorldRaid, 1, banned).Count == 0)
            return;
        var boss = Raid.GetLocalBossDB(stage.GroupId, stage.Id)!;
        var entry = Player.Do<WorldRaidEnterBattleNetworkTask>(task =>
        {
            task.LocalBossDB = boss;
            task.EchelonId = 1;
            task.IsTicket = true;
        });
        // A refused entry brings no battle, and then there is nothing to fight or report.
        if (entry.Response?.RaidBattleDB is not RaidBattleDB battle)
            return;
        var summary = Player.Fight(BattleSettingFactory.CreateWorldRaidSetting(boss, false, true, battle, 1, null));
        Player.Do<WorldRaidBattleResultNetworkTask>(task => task.Request = new()
        {
            SeasonId = season.SeasonId,
            GroupId = stage.GroupId,
            UniqueId = stage.Id,
            EchelonId = 1,
            IsTicket = true,
            Summary = summary,
        });
    }
}
