/*
 * Supplies the sweep rules for campaign stages and, by a subclass, for event stages: when a sweep
 * is open, what it costs and how many runs are left. PlaysLeft is the central rule, as it caps the
 * highest count and can refuse the start. The event class overrides it, along with where history
 * is read and which list is refreshed. Both send their request through SweepRequests.
 */
namespace Zorv.Screens;

/// <summary>For stages with all three stars. Hard ones count as played.</summary>
public class CampaignStageSweep : SweepBase
{
    private readonly CampaignStageInfo stageInfo;
    /// <summary>
    /// Replaced by RefreshHistory in this class and in the event subclass. Null means no record,
    /// which keeps the sweep closed.
    /// </summary>
    protected CampaignStageHistoryDB? history;

    public CampaignStageSweep(CampaignStageInfo stageInfo, CampaignStageHistoryDB? history, Action<long> onSweepCountChanged)
        : base(stageInfo.ContentType, stageInfo.UniqueId, onSweepCountChanged)
    {
        this.stageInfo = stageInfo;
        this.history = history;
        Difficulty = stageInfo.StageDifficulty;
    }

    public override long HardStagePlayCount => history?.TodayPlayCountForUI ?? 0;

    /// <summary>
    /// With 3 plays in total and 1 used, 2 are left; more used than allowed gives 0, not a negative
    /// number. Other difficulties return the largest long, so the Math.Min in GetMaxSweepCount
    /// leaves the base limit in force.
    /// </summary>
    protected virtual long PlaysLeft =>
        Difficulty == StageDifficulty.Hard ? Math.Max(0, UIService.GetHardTotalPlayCounts(ContentType) - HardStagePlayCount)
        : long.MaxValue;

    public override bool IsOpen() => history is { BestStarRecord: > 2 };

    protected override void InitCost()
    {
        if (stageInfo.EnterParcelInfo is ParcelInfo cost)
            ParcelCosts.Add(cost);
    }

    /// <summary>
    /// If the lookup finds nothing, the known record is kept, so an open sweep does not close for
    /// want of an answer.
    /// </summary>
    protected override void RefreshHistory() => history = Account.CampaignInfo.GetHistory(StageId) ?? history;

    protected override void RefreshListItem()
    {
        if (UIManager.Instance.IsOpened<UIStageSelect>())
            UIManager.Instance.Get<UIStageSelect>()!.RefreshListItem(history);
    }

    public override long GetMaxSweepCount() => Math.Min(PlaysLeft, base.GetMaxSweepCount());

    /// <summary>
    /// The base check comes first; if it fails, the popup about plays is not opened on top of it.
    /// </summary>
    public override bool CanSweep(Action closeUIAction) => base.CanSweep(closeUIAction) && CheckHardCountIsEnough();

    /// <summary>
    /// Tells the player as well as answering, so it belongs to an attempt to start, not to a mere
    /// query.
    /// </summary>
    private bool CheckHardCountIsEnough()
    {
        if (PlaysLeft < 1)
            TellNoPlaysLeft();
        return PlaysLeft >= 1;
    }

    protected virtual void TellNoPlaysLeft() =>
        UIManager.Instance.OpenAsync<UIPopup_HardPlayCountRecover>(popup => popup.SetData(stageInfo, history));

    protected override string? Question(IReadOnlyList<ParcelInfo> prices) => AskOfOne("UI_InstantClear_RequiredAmount_AP", prices);

    public override void RequestSweep() => SweepRequests.Send(ContentType, StageId, SweepCount);
}

/// <summary>Hard stages of events may have no limit, and no shop sells more plays.</summary>
public sealed class EventContentStageSweep(EventContentStageInfo stageInfo, CampaignStageHistoryDB? history, Action<long> onSweepCountChanged)
    : CampaignStageSweep(stageInfo, history, onSweepCountChanged)
{
    private readonly long eventContentId = stageInfo.EventContentId;

    /// <summary>A sub-event's stage that must be fought once more today.</summary>
    public bool IsSubEventStageDayClear() => history != null
        && EventContentService.IsSweepLockedToday(eventContentId, history, ServerClock.Now);

    /// <summary>
    /// A total below 1 means no limit here. The base rule would turn that 0 into no plays left.
    /// </summary>
    protected override long PlaysLeft => UIService.GetHardTotalPlayCounts(ContentType) < 1 ? long.MaxValue : base.PlaysLeft;

    protected override void RefreshHistory() =>
        history = Account.EventContentInfo[eventContentId]?.GetHistory(StageId) ?? history;

    /// <summary>
    /// The special operation lobby is asked only when the event lobby is closed or has no item for
    /// this stage. With neither, nothing is refreshed.
    /// </summary>
    protected override void RefreshListItem() => (UIManager.Instance.GetOpened<UIEventLobby>()?.GetStageListItem(StageId)
        ?? UIManager.Instance.GetOpened<UISpecialOperationLobby>()?.GetStageListItem(StageId))?.RefreshHistory(history);

    protected override void TellNoPlaysLeft() => UIManager.Instance.OpenAsync<UIPopup_System>(static popup =>
        popup.InitializeWithKey("UI_Popup_Hard_PlayCount_Non_Purchase", null));

    public override void RequestSweep() => SweepRequests.Send(ContentType, StageId, SweepCount, eventContentId);
}

internal static class SweepRequests
{
    /// <summary>
    /// An eventContentId of 0 goes out for content that belongs to no event; the event sweep passes
    /// its own.
    /// </summary>
    public static void Send(ContentType content, long stageId, long count, long eventContentId = 0) => NetworkTaskManager.Send(
        new ContentSweepNetworkTask { Content = content, StageId = stageId, Count = count, EventContentId = eventContentId });
}
