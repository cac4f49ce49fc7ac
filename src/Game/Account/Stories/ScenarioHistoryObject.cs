/*
 * Holds two lists from the server, cleared episodes and seen groups, and answers questions about
 * them. Both are null until a Sync method sets them, and the checks then read as not seen. Full
 * answers replace a list, while single records are added to it. Initialize drops both and asks for
 * a new sync; Forget also clears the strategy map. The archive and the introductions build on the
 * group queries here.
 */
namespace Zorv.Accounts;

/// <summary>
/// Which stories the player has seen. An episode of the story browser is cleared; a group, the single piece that is played, is seen.
/// </summary>
public sealed partial class ScenarioHistoryObject : IAccountPart
{
    private List<ScenarioHistoryDB>? historyDBs;
    /// <summary>
    /// Null means not loaded, an empty list means nothing seen. The archive relies on the
    /// difference to leave early.
    /// </summary>
    private List<ScenarioGroupHistoryDB>? groupHistoryDBs;
    private List<long>? prologueScenarioGroupIds;

    /// <summary>The episode list stamps it once and sets it back to 0.</summary>
    public long LatestClearModeId { get; set; }

    public IReadOnlyList<ScenarioGroupHistoryDB> GroupHistoryDBs => groupHistoryDBs ?? [];

    /// <summary>
    /// Turns false when a whole group list is synced, even a null one. Adding a single record does
    /// not change it.
    /// </summary>
    public bool NeedToSync { get; private set; } = true;

    /// <summary>Where the story browser stood last.</summary>
    public long LastSelectedVolumeId { get; set; }

    /// <summary>
    /// Leaves the strategy map and LatestClearModeId alone; Forget is the one that clears those
    /// too.
    /// </summary>
    public void Initialize()
    {
        historyDBs = null;
        groupHistoryDBs = null;
        prologueScenarioGroupIds = null;
        LastSelectedVolumeId = 0;
        NeedToSync = true;
    }

    public void Forget()
    {
        Initialize();
        LatestClearModeId = 0;
        StageHistoryDBs.Clear();
        // With a null save this does not touch the end summary, so the next line has to clear it.
        SyncMainStageSaveData(null, null, Protocol.None, null);
        MainStageEndSummary = null;
        RetreatRewardParcels = null;
        IsSkippedStoryStrategy = false;
    }

    // What the server says.

    public void Sync(List<ScenarioHistoryDB>? histories, List<ScenarioGroupHistoryDB>? groupHistories)
    {
        historyDBs = histories;
        Sync(groupHistories);
        RecordTitleVideoAudioInfo();
    }

    /// <summary>An event that returns counts for its first run too, so the list is completed.</summary>
    public void Sync(List<ScenarioGroupHistoryDB>? groupHistories)
    {
        // The missing records are written into the list before it is stored. This needs the
        // account's server id, so the account info must be there first.
        if (groupHistories != null)
            EventContentService.BuildSpecificEventScenario(ZorvAccount.Instance.AccountInfo.AccountServerId, ServerClock.Now,
                groupHistories);
        // The list is kept, not copied: single records are later added to this same object, so the
        // caller should not go on using it for something else.
        groupHistoryDBs = groupHistories;
        NeedToSync = false;
    }

    public void Sync(ScenarioHistoryDB? db)
    {
        // A null record still turns "not loaded" into an empty list.
        historyDBs ??= [];
        if (db != null)
        {
            LatestClearModeId = db.ScenarioUniqueId;
            historyDBs.Add(db);
        }
        RecordTitleVideoAudioInfo();
    }

    /// <summary>
    /// Does not look for duplicates; a caller that may repeat itself, such as Refill, has to check
    /// first.
    /// </summary>
    public void Sync(ScenarioGroupHistoryDB? db)
    {
        groupHistoryDBs ??= [];
        if (db != null)
            groupHistoryDBs.Add(db);
    }

    /// <summary>The title screen shows what this player has unlocked, before anybody has logged in.</summary>
    private static void RecordTitleVideoAudioInfo()
    {
        // Four fields joined by a bar, the saved user id first; a reader of this setting depends
        // on that order. When there is no row, the earlier value stays.
        if (DataManager.Get<ScenarioResourceData>()?.GetTargetExcel() is ScenarioResourceInfoExcel row)
            Settings.Set(UITitleVideoPlay.ChoiceKey, $"{Settings.Get(UITitle.SAVE_UID_KEY)}|{row.VideoName}|{row.BgmId}|{row.AudioName}");
    }

    // Episodes.

    public bool Cleared(long uniqueId) => historyDBs?.Exists(history => history.ScenarioUniqueId == uniqueId) == true;

    public IEnumerable<long> ClearModeIds => historyDBs?.Select(static history => history.ScenarioUniqueId) ?? [];

    public List<ScenarioHistoryDB>? ClearModeDBs => historyDBs;

    /// <summary>One for each episode that must be cleared before; an episode that was watched once may always be watched again.</summary>
    public bool[] CheckClearedIds(ScenarioModeExcel excel)
    {
        // An episode that asks for nothing gives one met condition rather than an empty array.
        if (excel.ClearedModeIdLength == 0)
            return [true];
        // If episodes 1 and 2 are needed and only 1 is cleared, the result is true, false. Once
        // the episode itself is cleared, it is true, true.
        var isCleared = Cleared(excel.ModeId);
        return [.. excel.GetClearedModeIdArray().Select(id => isCleared || Cleared(id))];
    }

    public bool CheckClearedIdsAll(ScenarioModeExcel excel) => Array.TrueForAll(CheckClearedIds(excel), static isMet => isMet);

    /// <summary>0 when none is cleared.</summary>
    public long GetLastClearedModeIdFromSameVolume(ScenarioModeTypes type, long volumeId) =>
        DataManager.Need<ScenarioModeData>().GetExcels(type, volumeId, false)?.Select(static row => row.ModeId).LastOrDefault(Cleared) ?? 0;

    /// <summary>
    /// The last episode is the first open row with the Lof mark. A volume without one gives an
    /// empty row and so false.
    /// </summary>
    public bool IsLastOfMainCleared(long volumeId) =>
        DataManager.Need<ScenarioModeData>()
        .GetExcels(ScenarioModeTypes.Main, volumeId,
            false)?.FirstOrDefault(static row => row is { Open: true, Lof: true }) is { IsEmpty: false } last
            && Cleared(last.ModeId);

    /// <summary>
    /// The count is checked because TrueForAll is true for an empty list, which would make a volume
    /// without rows look cleared.
    /// </summary>
    public bool IsAllVolumeCleared(ScenarioModeTypes type, long volumeId) =>
        DataManager.Need<ScenarioModeData>().GetExcels(type, volumeId, true)?.ToList() is { Count: > 0 } rows
        && rows.TrueForAll(row => Cleared(row.ModeId));

    // Groups.

    public List<ScenarioGroupHistoryDB>? GetScenarioGroupHistoryDBs() => groupHistoryDBs;

    /// <summary>
    /// A lazy view of the live list. Finish walking it or copy it before a Sync adds a record, or
    /// the enumeration throws.
    /// </summary>
    private IEnumerable<ScenarioGroupHistoryDB> Groups(ScenarioContentType type) =>
        groupHistoryDBs?.Where(history => history.ScenarioType == (long)type) ?? [];

    /// <summary>
    /// A record without an event id matches no event.
    /// </summary>
    private IEnumerable<ScenarioGroupHistoryDB> GroupsOfEvent(ScenarioContentType type, long eventContentId) =>
        Groups(type).Where(history => history.EventContentId == eventContentId);

    public bool AnyGroupHistoryDBs(ScenarioContentType type) => Groups(type).Any();

    public bool AnyEventGroupHistoryDBs(long eventContentId) => GroupsOfEvent(ScenarioContentType.EventContent, eventContentId).Any();

    /// <summary>
    /// Only records of the type EventContent count; meetups and returns are stored under other
    /// types.
    /// </summary>
    public bool AnyEventGroupHistoryDB(long eventContentId, long scenarioGroupId) =>
        GroupsOfEvent(ScenarioContentType.EventContent, eventContentId).Any(history => history.ScenarioGroupUqniueId == scenarioGroupId);

    public bool AnyEventMeetupGroupHistoryDB(long eventContentId) =>
        GroupsOfEvent(ScenarioContentType.EventContentMeetup, eventContentId).Any();

    public bool AnyEventMeetupGroupHistoryDB(long eventContentId, long scenarioGroupId) =>
        GroupsOfEvent(ScenarioContentType.EventContentMeetup, eventContentId)
        .Any(history => history.ScenarioGroupUqniueId == scenarioGroupId);

    /// <summary>Everybody has seen the prologue; it has no records.</summary>
    public List<long> GetGroupHistoryScenarioIds(ScenarioContentType type) =>
        type == ScenarioContentType.Prologue ? PrologueScenarioGroupIds
        : [.. Groups(type).Select(static history => history.ScenarioGroupUqniueId)];

    /// <summary>
    /// A group with two records for the event is listed once; the meetup list below keeps repeats.
    /// </summary>
    public List<long> GetEventGroupHistoryScenarioIds(long eventContenId) =>
        [.. GroupsOfEvent(ScenarioContentType.EventContent, eventContenId).Select(static history => history.ScenarioGroupUqniueId)
            .Distinct()];

    public List<long> GetEventMeetupGroupHistoryScenarioIds(long eventContenId) =>
        [.. GroupsOfEvent(ScenarioContentType.EventContentMeetup, eventContenId).Select(static history => history.ScenarioGroupUqniueId)];

    /// <summary>
    /// Built on first use and kept until Initialize. Takes the front and then the back groups of
    /// each of the two episodes; an episode without a row adds nothing.
    /// </summary>
    public List<long> PrologueScenarioGroupIds =>
        prologueScenarioGroupIds ??= [.. new[] { ConstData.CommonData.PrologueScenarioID01, ConstData.CommonData.PrologueScenarioID02 }
        .SelectMany(static id => DataManager.Need<ScenarioModeData>().TryGetModeExcel(id, out var row)
            ? row.GetFrontScenarioGroupIdArray().Concat(row.GetBackScenarioGroupIdArray()) : [])];

    /// <summary>The event matters only where several events play the same group.</summary>
    public bool GroupCheckByScenarioGroupId(long scenarioGroupId, long? eventContentId = null)
    {
        if (groupHistoryDBs == null)
            return false;
        // Say group 11 has a record for event 5 only. Asked with event 6, it counts as seen unless
        // NeedCheckEventContentId says that the event matters.
        var ofEvent = eventContentId is long id && NeedCheckEventContentId(scenarioGroupId, id);
        return groupHistoryDBs.Exists(history => history.ScenarioGroupUqniueId == scenarioGroupId
            && (!ofEvent || history.EventContentId == eventContentId));
    }

    /// <summary>
    /// Decides whether a record from another event may stand for this one; true means that it may
    /// not.
    /// </summary>
    public static bool NeedCheckEventContentId(long scenarioGroupId, long eventContentId)
    {
        var events = DataManager.Need<EventContentData>();
        if (events.TryGetSeasonInfo(eventContentId, EventContentType.Stage, out var season))
        {
            // An original event with a prologue settles the answer here: the event matters unless
            // the season was released as main story. The sub event is then not looked at.
            if (events.TryGetPrologueScenarioInfo(season.OriginalEventContentId, out _))
                return season.EventContentReleaseType != EventContentReleaseType.MainStory;
            // The season itself if it is a sub event, otherwise the one that belongs to it. The
            // event matters if that sub event has a change row for this very group.
            var sub = season.SubEvent ? season : events.GetSubEventSeasonInfo(eventContentId);
            if (sub != null && events.TryGetEventChangeScenarioExcel(sub.EventContentId, scenarioGroupId, out _))
                return true;
        }
        // Reached without a stage season or when no rule above applied; then the event matters
        // only for a world raid.
        return events.ContainType(eventContentId, EventContentType.WorldRaid);
    }
}
