/*
 * Answers what the player can watch again, working from the group records that the other parts of
 * the class load. The volume methods turn those records into lists for the story browser and give
 * null when there is nothing to show, except the work volumes, which start with the prologue.
 * CoRefillEventHistory asks for the progress of the runs of an event and lets Refill add the
 * missing records through Sync, in memory only. The recollection checks at the end read the same
 * records, so they see what a refill has added.
 */
using System.Collections;

namespace Zorv.Accounts;

// The archive of the story browser: what can be watched again.
public sealed partial class ScenarioHistoryObject
{
    /// <summary>
    /// The meaning of volumeId depends on the type: for Event it is the id of an event, for Work
    /// the number of a ScenarioContentType. The prologue passes without a look at the records
    /// because it has none.
    /// </summary>
    public bool GroupCheckByVolumeId(ScenarioModeReplayTypes replayType, long volumeId) => replayType switch
    {
        ScenarioModeReplayTypes.Event => AnyEventGroupHistoryDBs(volumeId),
        // A volume of the work stories is a kind of content.
        ScenarioModeReplayTypes.Work => volumeId == (long)ScenarioContentType.Prologue || AnyGroupHistoryDBs((ScenarioContentType)volumeId),
        _ => throw new NotSupportedException($"The replays of {replayType} have no such volumes."),
    };

    /// <summary>An event that stands twice has meetups too: the second is their volume.</summary>
    public List<long>? GetEventHistoryVolumes()
    {
        // There is one record for each group, so an event with many seen stories comes up many
        // times before Distinct. Records marked as a return are left out.
        var events = Groups(ScenarioContentType.EventContent)
            .Where(static history => history is { EventContentId: not null, IsReturn: false })
            .Select(static history => history.EventContentId!.Value).Distinct();
        // The meetup method gives null, not an empty list, when no meetup was seen, so the null
        // test is enough. With events 5 and 6 and a seen meetup only in 6, the result is 5, 6, 6.
        List<long> volumes = [.. events.SelectMany(id => GetEventMeetupHistoryVolumes(id) == null ? [id] : new[] { id, id })];
        return volumes.Count == 0 ? null : volumes;
    }

    /// <summary>
    /// Gives ids of meetups, not of characters, in the order of the characters' names. A meetup is
    /// seen when its condition group has a record of whatever type or event.
    /// </summary>
    public List<long>? GetEventMeetupHistoryVolumes(long eventContentId)
    {
        if (groupHistoryDBs == null || !DataManager.Need<EventContentData>().TryGetMeetupDatas(eventContentId, out var meetups))
            return null;
        var seen = meetups.Where(meetup => GroupCheckByScenarioGroupId(meetup.ConditionScenarioGroupId)).ToList();
        return seen.Count == 0 ? null : [.. ByName(seen, static meetup => meetup.CharacterId).Select(static meetup => meetup.Id)];
    }

    /// <summary>
    /// Null means that no records are loaded or the character has no stories. A character with
    /// stories of which none was seen gives an empty list, so callers must check the count too.
    /// </summary>
    public List<long>? GetFavorHistoryCharacterScenarioIds(long characterId)
    {
        if (groupHistoryDBs == null
            || DataManager.Need<AcademyData>().FindScenarioGroupIdsByCharacterId(characterId) is not IEnumerable<long> groups
            || !groups.Any())
            return null;
        return [.. groups.Intersect(GetGroupHistoryScenarioIds(ScenarioContentType.Favor))];
    }

    /// <summary>
    /// Gives ids of characters the player owns now; records of a character that is not in the
    /// inventory add no volume.
    /// </summary>
    public List<long>? GetFavorHistoryCharacterVolumes()
    {
        if (groupHistoryDBs == null)
            return null;
        var characters = ZorvAccount.Instance.CharacterInventory.All.Select(static character => character.UniqueId).Distinct()
            .Where(id => GetFavorHistoryCharacterScenarioIds(id) is { Count: > 0 }).ToList();
        return characters.Count == 0 ? null : [.. ByName(characters, static id => id)];
    }

    /// <summary>The prologue is always there.</summary>
    public List<long> GetWorkHistoryVolumes()
    {
        List<long> volumes = [(long)ScenarioContentType.Prologue];
        if (groupHistoryDBs == null)
            return volumes;
        // Matching goes by the group id alone; the type stored in the record is not looked at.
        var seen = groupHistoryDBs.Select(static history => history.ScenarioGroupUqniueId).ToHashSet();
        // The prologue is already in the list, so it is skipped here or it would stand there
        // twice.
        foreach (var (type, groups) in DataManager.Need<ContentsScenarioData>().ContentScenarioGroups)
            if (type != ScenarioContentType.Prologue && groups.Exists(seen.Contains))
                volumes.Add((long)type);
        return volumes;
    }

    /// <summary>
    /// Sorts by the names in the player's language and by its culture's rules, with case counting.
    /// A missing name becomes empty text and sorts first; equal names keep their order.
    /// </summary>
    private static IEnumerable<T> ByName<T>(IEnumerable<T> source, Func<T, long> characterOf) =>
        source.OrderBy(item => DataManager.Need<LocalizeEtcData>().GetName(ParcelType.Character, characterOf(item))
            ?? "", StringComparer.Create(GameSetting.LanguageCultureInfo, false));

    // An event that returns tells the stories of its first run. What was won in any run stands for stories that were seen.

    /// <summary>Completes what is known here; nothing is sent. Runs of which nothing is known yet are asked for.</summary>
    public IEnumerator CoRefillEventHistory(long eventContentId)
    {
        var events = DataManager.Need<EventContentData>();
        // Goes on only if a story without a condition lacks the record of its first group;
        // otherwise nothing is asked for. The length check comes before the index, since a row may
        // have no group.
        if (!events.TryGetScenario(eventContentId, out var stories)
            || !stories.Exists(story => story.ScenarioConditionType == EventContentScenarioConditionType.None && story.ScenarioGroupIdLength > 0
                && !AnyEventGroupHistoryDB(eventContentId, story.ScenarioGroupId(0))))
            yield break;
        // Takes the runs that share this original event, have stages and have opened. The array is
        // fixed before the first wait, so both loops below go over the same runs.
        long[] runs = [.. events.SeasonInfos.Where(season => season.OriginalEventContentId == eventContentId
            && season.EventContentType == EventContentType.Stage && season.OpenTime < ServerClock.Now)
            .Select(static season => season.EventContentId)];
        foreach (var run in runs)
            if (ZorvAccount.Instance.EventContentInfo[run] == null)
                yield return NetworkTaskManager.Send(new EventContentAdventureListNetworkTask { EventContentId = run });
        // The progress is looked up again because the requests above may have filled it. A run
        // that is still null, or in which no stage was cleared, adds nothing.
        foreach (var run in runs)
            if (ZorvAccount.Instance.EventContentInfo[run] is EventContentObject progress && progress.IsClearedEverAnyStage())
                Refill(eventContentId, stories, progress, events.StageInfos.Where(stage => stage.EventContentId == run));
    }

    /// <summary>
    /// Records are stored under eventContentId, not under the id of the run, because the checks for
    /// seen stories ask by that id.
    /// </summary>
    private void Refill(long eventContentId, List<EventContentScenarioExcel> stories, EventContentObject progress,
        IEnumerable<EventContentStageInfo> stages)
    {
        // Clearing any stage of the run counts as having seen the day-after story with amount 0.
        // Find gives an empty row when there is none, and the 0 then makes Know do nothing.
        var first = stories.Find(static story =>
            story is { ScenarioConditionType: EventContentScenarioConditionType.DayAfter, ConditionAmount: 0, ScenarioGroupIdLength: > 0 });
        Know(first.IsEmpty ? 0 : first.ScenarioGroupId(0));
        foreach (var stage in stages.Where(stage => progress.IsClearedEver(stage.UniqueId)))
        {
            // Only the first story on entering and the first on clearing are taken; a missing or
            // empty list gives 0.
            Know(stage.EnterScenarioID?.FirstOrDefault() ?? 0);
            Know(stage.ClearScenarioID?.FirstOrDefault() ?? 0);
        }

        void Know(long group)
        {
            // Sync adds without looking for duplicates, so the check must come first. A group
            // shared by two stages or two runs is then added once, as the second call finds the
            // first record.
            if (group != 0 && !AnyEventGroupHistoryDB(eventContentId, group))
                Sync(new ScenarioGroupHistoryDB
                {
                    ScenarioGroupUqniueId = group,
                    ScenarioType = (long)ScenarioContentType.EventContent,
                    EventContentId = eventContentId,
                });
        }
    }

    // Recollections of past events.

    public bool CanWatchEventScenarioRecollection(EventContentScenarioExcel excel)
    {
        // The story that unlocks the recollection may belong to another event; a
        // ConditionEventContentId of 0 means the row's own event.
        if (!excel.IsRecollection
            || !AnyEventGroupHistoryDB(excel.ConditionEventContentId != 0 ? excel.ConditionEventContentId : excel.EventContentId,
                excel.ClearedScenarioGroupId))
            return false;
        if (excel.ScenarioConditionType != EventContentScenarioConditionType.DayAfter)
            return true;
        // With a ConditionAmount of 3, a day count of 2 since the recollection season opened is
        // too early and 3 is enough. Without such a season the answer is no.
        return DataManager.Need<EventContentData>().TryGetSeasonInfo(excel.EventContentId, EventContentType.Recollection, out var season)
            && TimeService.GetNumberOfDaysSince(ServerClock.Now, season.OpenTime, 0) >= excel.ConditionAmount;
    }

    /// <summary>One can be watched and was not yet.</summary>
    public bool ShowEventContentRecollectionReddot(long eventContentId)
    {
        var events = DataManager.Need<EventContentData>();
        events.TryGetOriginalEventContentId(eventContentId, out var original);
        // The type is checked on the id that was passed in, but the stories and the records are
        // looked up under the original event.
        return events.ContainType(eventContentId, EventContentType.Recollection) && events.TryGetScenario(original, out var stories)
            && stories.Exists(row => row.IsRecollection && CanWatchEventScenarioRecollection(row)
                && !AnyEventGroupHistoryDB(original, row.ScenarioGroupId(0)));
    }
}
