/*
 * Opens an event's lobby at a stage, or at a difficulty tab when the id names a season. OpenUI
 * resolves the id, CheckSubEvent finds out whether the event or its sub-event is on, and OpenLobby
 * uses the open lobby or opens a new one. The shortcut travels along this path as a callback,
 * because both the server's answer and the screen come later.
 */
namespace Zorv.Ui;

/// <summary>
/// Leads to a stage of an event, or to the stages of one difficulty. An event and its sub-event take turns, so the server is asked which
/// one is on.
/// </summary>
public sealed class EventStageUIOpener(long stageId, ParcelKeyPair targetParcel, long targetCount, RewardTag rewardTag,
    StageDifficulty stageDifficulty = StageDifficulty.None) : UIOpenerBase(stageId, targetParcel, targetCount)
{
    private EventContentChangeDB? eventContentChangeDB;

    public RewardTag MyRewardTag { get; } = rewardTag;

    public StageDifficulty MyStageDifficulty { get; } = stageDifficulty;

    public override void OpenUI()
    {
        RegisterTargetParcel();
        // The id is tried as a stage first, then as a season. If neither leads to a season,
        // nothing opens, though the target parcel is registered by then.
        var events = DataManager.Need<EventContentData>();
        if (events.TryGetStageInfo(UniqueId, out var stage)
            && events.TryGetSeasonInfo(stage.EventContentId, EventContentType.Stage, out var season))
            CheckSubEvent(season, () => OpenLobby(season, lobby => lobby.OpenShortcutPopup(season, stage)));
        else if (events.TryGetSeasonInfo(UniqueId, EventContentType.Stage, out var own))
            CheckSubEvent(own, () => OpenLobby(own, lobby => lobby.OpenShortcutTab(MyStageDifficulty)));
    }

    private void CheckSubEvent(EventContentSeasonInfo season, Action go)
    {
        // A sub-event stands for itself; for a main event it is the season whose MainEventId
        // points back to it.
        var sub = season.SubEvent ? season
            : DataManager.Need<EventContentData>().SeasonInfos.FirstOrDefault(other => other.MainEventId == season.EventContentId);
        // Without a sub-event, or after the season's close, there is no turn to ask about, so the
        // way on is taken at once.
        if (sub == null || season.CloseTime < Now)
        {
            go();
            return;
        }
        Ask<EventContentSubEventLobbyRequest, EventContentSubEventLobbyResponse>(new() { EventContentId = sub.EventContentId }, answer =>
        {
            if (answer == null)
                return;
            eventContentChangeDB = answer.EventContentChangeDB;
            // If the change flag was set today, a main event is refused until the day is over,
            // while its sub-event is let in.
            if (IsOn(season.SubEvent, eventContentChangeDB, Now))
                go();
            else
                ShowMessage("UI_Popup_EventContents_ChangeEvent_CantMove");
        });
    }

    /// <summary>A main event is closed for the rest of the day on which its sub-event took over.</summary>
    public static bool IsOn(bool isSubEvent, EventContentChangeDB? change, DateTime now) =>
        isSubEvent ? change is { ChangeFlag: true } : change is not { ChangeFlag: true }
        || !TimeService.IsSameDay(change.LastUpdateDate, now);

    private static void OpenLobby(EventContentSeasonInfo season, Action<IEventLobby> go)
    {
        if (EventLobbyUIOpener.Opened is IEventLobby lobby)
        {
            go(lobby);
            return;
        }
        // The spoiler popup comes only if the event has one and its id isn't saved as displayed.
        // Enter is then handed to the popup instead of being called here.
        var id = season.EventContentId;
        if (DataManager.Need<EventContentData>().TryGetSpoilerPopupExcel(id, out _)
            && !ClientSaveDataRepository.Instance.Get<DisplayedEventContentSpoilerPopup>().Contains(id))
            UIManager.Instance.OpenAsync<UIPopup_Spoiler>(beforeLoading: popup => popup.SetData(id, Enter));
        else
            Enter();

        void Enter() => new EventLobbyUIOpener(season).OpenUI(go);
    }
}
