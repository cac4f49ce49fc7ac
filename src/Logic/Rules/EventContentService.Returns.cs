/*
 * Completes a player's scenario histories for events that are reruns. BuildSpecificEventScenario
 * goes through the events in the list, gathers the story groups that count as read, marks the
 * rerun's history of each and adds one for the first run where it is missing. The caller's list is
 * changed in place, both its records and its length; saving it is left to the caller.
 */
namespace Zorv.Rules;

/// <summary>An event that comes again: a player that has read its stories this time has also read those of its first run.</summary>
public static partial class EventContentService
{
    public static bool IsPrologueScenario(long eventContentId, long groupId) =>
        Events?.TryGetPrologueScenarioInfo(eventContentId, out var prologue) == true && prologue.ScenarioGroupId.Contains(groupId);

    /// <summary>Adds the histories of first runs to the list.</summary>
    public static void BuildSpecificEventScenario(long accountId, DateTime serverTime, List<ScenarioGroupHistoryDB> groupHistoryDBs)
    {
        if (Events is not EventContentData events)
            return;
        // Taken by group alone, whichever event the history belongs to, and before anything is
        // added below.
        var read = groupHistoryDBs.Select(static history => history.ScenarioGroupUqniueId).ToHashSet();
        // Copied to a list because the loop adds to groupHistoryDBs, which would break a query
        // still reading from it. Histories without an event drop out.
        var played = groupHistoryDBs.Select(static history => history.EventContentId).OfType<long>().Distinct().ToList();
        foreach (var eventContentId in played)
        {
            if (!events.TryGetSeasonInfo(eventContentId, EventContentType.Stage, out var season) || !season.IsReturn)
                continue;
            var groups = new List<long>();
            if (events.TryGetPrologueScenarioInfo(season.OriginalEventContentId, out var prologue))
            {
                // One group read is enough to count the whole prologue as read. With none read the
                // event is skipped, its change stories included; an event without a prologue goes
                // on.
                if (!prologue.ScenarioGroupId.Exists(read.Contains))
                    continue;
                groups.AddRange(prologue.ScenarioGroupId);
            }
            // The rerun's id decides whether there are changes, but the stories are those of the
            // first run. Of a story with groups 11 and 12 only 11 is added, even if just 12 was
            // read.
            if (ContainChangeScenarioEvent(eventContentId) && events.TryGetScenarioInfos(season.OriginalEventContentId, out var stories))
                groups.AddRange(stories.Where(story => story.ScenarioGroupId.Exists(read.Contains))
                    .Select(static story => story.ScenarioGroupId[0]));
            foreach (var group in groups)
            {
                BuildReturnScenarioHistoryDB(eventContentId, group, groupHistoryDBs);
                // Added at once, so that a group that comes up twice finds the new record and gets
                // no second one.
                if (CreateOriginalScenarioHistoryDB(accountId, group, serverTime, season, groupHistoryDBs) is ScenarioGroupHistoryDB first)
                    groupHistoryDBs.Add(first);
            }
        }
    }

    /// <summary>Marks the history of that group as one of a rerun.</summary>
    public static void BuildReturnScenarioHistoryDB(long eventContentId, long scenarioGroupId, List<ScenarioGroupHistoryDB> groupHistoryDBs)
    {
        // A group may be counted as read without a history of its own in this event; then there is
        // nothing to mark.
        if (Find(groupHistoryDBs, eventContentId, scenarioGroupId) is not ScenarioGroupHistoryDB history)
            return;
        history.IsReturn = true;
        history.ScenarioType = (long)ScenarioContentType.EventContent;
    }

    /// <summary>Null when the first run has its history already.</summary>
    public static ScenarioGroupHistoryDB? CreateOriginalScenarioHistoryDB(long accountId, long scenarioGroupId, DateTime serverTime,
        EventContentSeasonInfo seasonInfo, List<ScenarioGroupHistoryDB> groupHistoryDBs) =>
        Find(groupHistoryDBs, seasonInfo.OriginalEventContentId, scenarioGroupId) != null ? null : new()
        {
            AccountServerId = accountId,
            ScenarioGroupUqniueId = scenarioGroupId,
            ScenarioType = (long)ScenarioContentType.EventContent,
            EventContentId = seasonInfo.OriginalEventContentId,
            ClearDateTime = serverTime,
        };

    /// <summary>
    /// Both ids must match, since the rerun and its first run have histories with the same group.
    /// </summary>
    private static ScenarioGroupHistoryDB? Find(List<ScenarioGroupHistoryDB> histories, long eventContentId, long scenarioGroupId) =>
        histories.Find(history => history.EventContentId == eventContentId && history.ScenarioGroupUqniueId == scenarioGroupId);
}
