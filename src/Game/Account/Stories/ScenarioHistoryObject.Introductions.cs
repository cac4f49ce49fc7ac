/*
 * Plays the story that a content tells on first entry and reports to the server which groups were
 * played. TryShowContentsScenario checks the records, starts the ScenarioTask and sends the update
 * once the story is over. The event methods play nothing: they send an update if the group has no
 * record yet. The methods here only send; the lists they check are filled by the Sync methods of
 * this class.
 */
namespace Zorv.Accounts;

// Stories that contents tell when they are entered for the first time, and the records of groups that were played.
public sealed partial class ScenarioHistoryObject
{
    /// <summary>
    /// Rows are found by the hash of their name, so the text must match the table's key exactly.
    /// </summary>
    public bool NeedToShowContentsScenario(string scenarioKey) => NeedToShowContentsScenario(XXHashService.CalculateHash(scenarioKey));

    /// <summary>
    /// A table that is not there or a key without a row counts as nothing to show. While no group
    /// records are loaded, no group reads as seen.
    /// </summary>
    public bool NeedToShowContentsScenario(uint scenarioKey) =>
        DataManager.Get<ContentsScenarioData>() is ContentsScenarioData stories && stories.TryGetValue(scenarioKey, out var row)
        && !CheckContentsScenario(row);

    /// <summary>
    /// One seen group is enough: a row with groups 11 and 12 is done when only 12 has a record.
    /// </summary>
    private bool CheckContentsScenario(ContentsScenarioExcel excel) =>
        excel.GetScenarioGroupIdArray().Any(id => GroupCheckByScenarioGroupId(id));

    public bool TryShowContentsScenario(string scenarioKey, Action? afterScenario) =>
        TryShowContentsScenario(XXHashService.CalculateHash(scenarioKey), afterScenario);

    /// <summary>True when a story begins; the action runs after it.</summary>
    public bool TryShowContentsScenario(uint scenarioKey, Action? afterScenario)
    {
        // On false the action has not run and will not, so the caller must carry on by itself.
        if (!ScenarioTask.CanPlay || !NeedToShowContentsScenario(scenarioKey)
            || !DataManager.Need<ContentsScenarioData>().TryGetValue(scenarioKey, out var row))
            return false;
        TaskManager.Instance.GetOrAddTask<ScenarioTask>().StartContentsScenario(row, () =>
        {
            // The request goes out before the window closes and before the caller's action, which
            // may open something else.
            SendSaveGroupHistoryRequest(row);
            UIManager.Instance.Close(nameof(UIScenarioNew));
            afterScenario?.Invoke();
        }, true);
        return true;
    }

    public static void SendSaveGroupHistoryRequest(ContentsScenarioExcel excel)
    {
        if (excel.ScenarioGroupIdLength == 0)
            return;
        // Only the first id that is not 0 is sent: 0, 11, 12 sends 11. That is enough, since
        // CheckContentsScenario accepts any one group of the row.
        NetworkTaskManager.Send(new ScenarioGroupHistoryUpdateTask
        {
            Id = excel.GetScenarioGroupIdArray().FirstOrDefault(static id => id != 0),
            Type = excel.ScenarioContentType,
        });
    }

    public void SyncEventGroupHistoryDB(long eventContentId, long scenarioGroupId)
    {
        if (!AnyEventGroupHistoryDB(eventContentId, scenarioGroupId))
            NetworkTaskManager.Request(CreateEventUpdate(eventContentId, scenarioGroupId, ScenarioContentType.EventContent));
    }

    public void SyncEventReturnSeasonGroupHistoryDB(long eventContentId, long scenarioGroupId)
    {
        if (AnyEventGroupHistoryDB(eventContentId, scenarioGroupId))
            return;
        // The first run is recorded as an ordinary event story, a later run as a return. An event
        // whose original is not found is also sent as a return.
        var isFirstRun = DataManager.Need<EventContentData>().TryGetOriginalEventContentId(eventContentId, out var original)
            && original == eventContentId;
        NetworkTaskManager.Request(CreateEventUpdate(eventContentId, scenarioGroupId,
            isFirstRun ? ScenarioContentType.EventContent : ScenarioContentType.EventContentReturnSeason));
    }

    public void SyncEventMeetupGroupHistoryDB(long eventContentId, long scenarioGroupId, Func<ErrorPacket, bool>? customWebApiErrorAction)
    {
        if (AnyEventMeetupGroupHistoryDB(eventContentId, scenarioGroupId))
            return;
        // Meetups have a record type of their own, so the same group seen as an event story does
        // not stop this request. The options must be set before the task is handed over.
        var task = CreateEventUpdate(eventContentId, scenarioGroupId, ScenarioContentType.EventContentMeetup);
        task.ImmediateSyncEventContentCollection = false;
        task.ShowRewardPopup = false;
        if (customWebApiErrorAction != null)
            task.CustomWebAPIErrorAction.Add(customWebApiErrorAction);
        NetworkTaskManager.Request(task);
    }

    /// <summary>
    /// Fills in what the three event updates share and sends nothing; the caller passes the task
    /// on.
    /// </summary>
    private static EventContentScenarioGroupHistoryUpdateNetworkTask CreateEventUpdate(long eventContentId, long scenarioGroupId,
        ScenarioContentType type)
    {
        return new EventContentScenarioGroupHistoryUpdateNetworkTask
        {
            ScenarioGroupUniqueId = scenarioGroupId,
            ScenarioType = type,
            EventContentId = eventContentId,
        };
    }
}
