/*
 * Shows what a repeat of today's run would bring, for the normal or the hard stage. SetData only
 * stores the choice, so it has to come before OnOpened, which reads it to pick the stage and fill
 * the popup.
 */
namespace Zorv.Screens;

/// <summary>Repeats today's best run.</summary>
public sealed class UIPopup_MiniGameShootingSweep : UIBase
{
    private const float BarWidth = 1167;

    [Bind] public Label ClearSection = null!;
    [Bind] public UISmallParcelList Rewards = null!;
    [Bind] public StageSweep SweepObject = null!;
    [Bind] public UIMiniGameShootingArriveSection ArriveSection = null!;

    private long contentId;
    private bool isHard;

    public void SetData(long eventContentId, bool isHard)
    {
        contentId = eventContentId;
        this.isHard = isHard;
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        var rows = ConstData.MiniGameShootingData;
        var (stageId, sections) = isHard ? (rows.HardStageId, rows.HardSectionCount) : (rows.NormalStageId, rows.NormalSectionCount);
        SweepObject.Initialize(contentId, stageId);
        // Without a history for this stage, or without the stage's data, only the sweep control is
        // set up; section, bar and rewards stay as they were.
        if (ZorvAccount.Instance.MiniGameShootingObject.GetHistory(stageId) is not MiniGameShootingHistoryDB today
            || !MiniGameShootingData.Load().TryGetShootingStageInfo(stageId, out var stage))
            return;
        ArriveSection.SetData(BarWidth, sections, (int)today.ArriveSection);
        // A cleared stage passes 0, the number for the whole stage, instead of the section
        // reached.
        ClearSection.Text = UIService.SetMiniGameShootingSectionName(today.IsClearToday ? 0 : today.ArriveSection);
        Rewards.ClearItems();
        Rewards.SetList(stage.GetRewards(today.ArriveSection, today.IsClearToday) ?? []);
        Rewards.StandInTheMiddle();
    }

    public override void SampleLoading() => SetData(ShootingSample.Season.EventContentId, false);
}
