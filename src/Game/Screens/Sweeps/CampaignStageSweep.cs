namespace Zorv.Screens;

/// <summary>For stages with all three stars. Hard ones count as played.</summary>
public sealed class CampaignStageSweep : SweepBase
{
    private readonly CampaignStageInfo stageInfo;
    private CampaignStageHistoryDB? history;

    public CampaignStageSweep(CampaignStageInfo stageInfo, CampaignStageHistoryDB? history, Action<long> onSweepCountChanged)
        : base(stageInfo.ContentType, stageInfo.UniqueId, onSweepCountChanged)
    {
        this.stageInfo = stageInfo;
        this.history = history;
        Difficulty = stageInfo.StageDifficulty;
    }

    public override long HardStagePlayCount => history?.TodayPlayCountForUI ?? 0;

    private long PlaysLeft =>
        Difficulty == StageDifficulty.Hard ? Math.Max(0, UIService.GetHardTotalPlayCounts(ContentType) - HardStagePlayCount)
        : long.MaxValue;

    public override bool IsOpen() => history is { BestStarRecord: > 2 };

    protected override void InitCost()
    {
        if (stageInfo.EnterParcelInfo is ParcelInfo cost)
            ParcelCosts.Add(cost);
    }

    protected override void RefreshHistory() => history = Account.CampaignInfo.GetHistory(StageId) ?? history;

    protected override void RefreshListItem()
    {
        if (UIManager.Instance.IsOpened<UIStageSelect>())
            UIManager.Instance.Get<UIStageSelect>()!.RefreshListItem(history);
    }

    public override long GetMaxSweepCount() => Math.Min(PlaysLeft, base.GetMaxSweepCount());

    public override bool CanSweep(Action closeUIAction) => base.CanSweep(closeUIAction) && CheckHardCountIsEnough();

    private bool CheckHardCountIsEnough()
    {
        if (PlaysLeft < 1)
            UIManager.Instance.OpenAsync<UIPopup_HardPlayCountRecover>(popup => popup.SetData(stageInfo, history));
        return PlaysLeft >= 1;
    }

    protected override string? Question(IReadOnlyList<ParcelInfo> prices) => AskOfOne("UI_InstantClear_RequiredAmount_AP", prices);

    public override void RequestSweep() => SweepRequests.Send(ContentType, StageId, SweepCount);
}

internal static class SweepRequests
{
    public static void Send(ContentType content, long stageId, long count) =>
        NetworkTaskManager.Send(new ContentSweepNetworkTask { Content = content, StageId = stageId, Count = count });
}
