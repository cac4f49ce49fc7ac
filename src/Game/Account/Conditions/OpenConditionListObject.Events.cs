/*
 * Records which events have met the condition that a story waits for, by event id.
 * CheckEventOpenConditionsAndSync asks the server about the events not yet known to be met, and
 * SyncEventList turns such an answer into entries. The other Sync methods update single entries
 * from conquest or raid data that arrives at other times. Initialize and Forget empty the
 * dictionary and raise the flag again, so a new login starts over.
 */
using System.Collections;

namespace Zorv.Accounts;

// Stories of the browser that open with something reached in an event: a tile of a conquest, or a boss of the world raid.
public sealed partial class OpenConditionListObject
{
    /// <summary>Until the server has answered once in this login.</summary>
    public bool NeedToCheckEventHistoryForScenarioMode { get; set; } = true;

    /// <summary>
    /// Keyed by event id. A missing entry reads as false, the same as a condition not met.
    /// </summary>
    public Dictionary<long, bool> ScenarioModeOpenConditionEvents { get; } = [];

    public bool IsScenarioModeAvailableByEventContent(long eventContentId) =>
        ScenarioModeOpenConditionEvents.GetValueOrDefault(eventContentId);

    /// <summary>Screens that list stories wait for it while they load. After a failure the next one asks again.</summary>
    public IEnumerator CheckEventOpenConditionsAndSync()
    {
        if (!NeedToCheckEventHistoryForScenarioMode)
            yield break;
        var stories = DataManager.Need<ScenarioModeData>();
        // Events already met are left out, here and for the raids below, so the request holds only
        // what is still open.
        List<long> conquests = [.. stories.EventConquestConditions.Keys.Where(id => !IsScenarioModeAvailableByEventContent(id))];
        var raids = new Dictionary<long, long>();
        // Raids are asked for by season and boss group, so the event id is first translated to its
        // season. An event without a known season is skipped.
        foreach (var (eventId, target) in stories.EventWorldRaidBossIds)
            if (!IsScenarioModeAvailableByEventContent(eventId)
                && DataManager.Need<WorldRaidData>().TryGetSeasonInfoByEventContentId(eventId, out var season))
                raids[season.SeasonId] = target.Group;
        // With nothing left to ask, no request is sent and the check counts as done.
        if (conquests.Count + raids.Count > 0)
        {
            var task = NetworkTaskManager.Send<OpenConditionEventListNetworkTask>(task =>
            {
                task.ConquestEventIds = conquests;
                task.WorldRaidLocalBossSeasonAndGroupIds = raids;
            });
            yield return task;
            // Leaving here keeps the flag up, which is what makes the next screen ask again.
            if (!task.IsAnswered)
                yield break;
        }
        NeedToCheckEventHistoryForScenarioMode = false;
    }

    public void SyncEventList(OpenConditionEventListResponse response)
    {
        foreach (var (eventId, tiles) in response.ConquestTiles ?? [])
            SyncScenarioModeConquestTileDB(eventId, tiles);
        // The answer is keyed by season, the entries by event; FindTarget translates. A boss that
        // is missing from the list is written as not cleared.
        foreach (var (seasonId, bosses) in response.WorldRaidLocalBossDBs ?? [])
            if (FindTarget(seasonId) is Target target)
                ScenarioModeOpenConditionEvents[target.EventId] = bosses?.Find(target.IsIt)?.IsCleardEver == true;
    }

    public void SyncScenarioModeConquestTileDB(long eventContentId, List<ConquestTileDB>? tileDBs)
    {
        // Null tiles, or an event that no story waits for, leave the entry unchanged.
        if (tileDBs != null && DataManager.Need<ScenarioModeData>().EventConquestConditions.TryGetValue(eventContentId, out var target))
            ScenarioModeOpenConditionEvents[eventContentId] = ConquestService.CheckCondition(eventContentId, target.Difficulty, target.Step,
                tileDBs, target.Condition);
    }

    /// <summary>
    /// Unlike SyncEventList, a list without the wanted boss changes nothing here, so an earlier
    /// entry stays.
    /// </summary>
    public void SyncScenarioModeWorldRaidLocalBossDB(long seasonId, List<WorldRaidLocalBossDB>? bossDBs)
    {
        if (FindTarget(seasonId) is Target target && bossDBs?.Find(target.IsIt) is WorldRaidLocalBossDB boss)
            ScenarioModeOpenConditionEvents[target.EventId] = boss.IsCleardEver;
    }

    public void SyncScenarioModeWorldRaidLocalBossDB(long seasonId, WorldRaidLocalBossDB? bossDB)
    {
        if (FindTarget(seasonId) is Target target)
            ScenarioModeOpenConditionEvents[target.EventId] = bossDB is { IsCleardEver: true } && target.IsIt(bossDB);
    }

    /// <summary>
    /// Goes from season to event and from there to the boss that a story waits for. Season 3 of
    /// event 801 with group 10 and boss 2 gives Target(801, 10, 2). Null when the season is unknown
    /// or no story depends on its event.
    /// </summary>
    private static Target? FindTarget(long seasonId) => DataManager.Need<WorldRaidData>().TryGetSeasonInfo(seasonId, out var season)
        && DataManager.Need<ScenarioModeData>().EventWorldRaidBossIds.TryGetValue(season.EventContentId, out var boss)
        ? new(season.EventContentId, boss.Group, boss.Boss) : null;

    private sealed record Target(long EventId, long GroupId, long UniqueId)
    {
        /// <summary>
        /// Group and id must both match; one alone doesn't identify the boss.
        /// </summary>
        public bool IsIt(WorldRaidLocalBossDB boss) => boss.GroupId == GroupId && boss.UniqueId == UniqueId;
    }
}
