/*
 * Lists the story stages of an investigation and shows how far the event points have come towards
 * them. SetData only stores the list and the two totals, and OnOpened works out all that is shown,
 * so SetData has to come first: an empty list reads as a story that is fully open. The popup then
 * gives the list to the scroll controller, which orders it and keeps the points. Each element
 * reads those points from the controller above it to choose between open and locked.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>How far the findings have opened an investigation's story.</summary>
public sealed class UISpecialOperationInfoPopup : UIBase
{
    [Bind] public ZorvButton confirmButton = null!;
    [Bind] public UISpecialOperationInfoScrollController specialOperationInfoScrollController = null!;
    [Bind] public Slider specialOperationInfoPointSlider = null!;

    /// <summary>Over the same bar: where the story goes on.</summary>
    [Bind] public Slider specialOperationStageOpenProgressTarget = null!;
    [Bind] public Label specialOperationStageCurrPointLabel = null!, specialOperationStageMaxPointLabel = null!, nextTargetStageOpenLabel = null!;
    [Bind] public SceneObject tagetTotalPointComplete = null!;

    private List<EventContentStageInfo> stageInfoList = [];
    private long eventCurrPoint, eventMaxPoint;

    protected override void OnCreate()
    {
        base.OnCreate();
        confirmButton.onClick.Add(OnBack);
    }

    public void SetData(List<EventContentStageInfo> stageInfoList, long eventCurrPoint, long eventMaxPoint) =>
        (this.stageInfoList, this.eventCurrPoint, this.eventMaxPoint) = (stageInfoList, eventCurrPoint, eventMaxPoint);

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        // Takes the first match in list order, so the list must rise by OpenEventPoint for this to
        // be the nearest goal. A stage that needs just the current points counts as open: with
        // goals of 0, 50 and 100 and 60 points, the next is 100.
        var next = stageInfoList.Find(stage => stage.OpenEventPoint > eventCurrPoint);
        tagetTotalPointComplete.SetActive(next == null);
        nextTargetStageOpenLabel.Text = next == null ? ScreenLooks.Localize("UI_SpecialOperation_PopUp_Progress_Story_Open_All")
            : ScreenLooks.Localize("UI_SpecialOperation_Next", next.GetStageNumber(), next.OpenEventPoint);
        specialOperationInfoPointSlider.Value = ShareOf(eventCurrPoint);
        // With 60 points, a goal of 100 and a maximum of 200, the bars stand at 0.3 and 0.5.
        // Without a next stage the target takes the maximum.
        specialOperationStageOpenProgressTarget.Value = ShareOf(next?.OpenEventPoint ?? eventMaxPoint);
        specialOperationStageCurrPointLabel.Text = eventCurrPoint.ToString(CultureInfo.InvariantCulture);
        specialOperationStageMaxPointLabel.Text = eventMaxPoint.ToString(CultureInfo.InvariantCulture);
        specialOperationInfoScrollController.Show(stageInfoList, eventCurrPoint);
    }

    /// <summary>
    /// The cast comes before the division, as whole numbers would give 0 for anything below the
    /// maximum. A maximum of 0 gives an empty bar instead of a division by zero.
    /// </summary>
    private float ShareOf(long points) => eventMaxPoint < 1 ? 0 : (float)points / eventMaxPoint;

    public override void SampleLoading()
    {
        if (SampleEvent.Season(EventContentType.Stage, SampleEvent.Operation) is not EventContentSeasonInfo season)
            return;
        var stages = DataManager.Need<EventContentData>().StageInfos.Where(stage =>
            stage.EventContentId == season.EventContentId && stage.StageDifficulty == StageDifficulty.Normal).ToList();
        SetData(stages, 60, stages.Max(static stage => stage.OpenEventPoint));
    }
}

public sealed class UISpecialOperationInfoScrollController : ScrollViewController<EventContentStageInfo>
{
    public long EventCurrPoint { get; private set; }

    /// <summary>What comes next stands first; when all is open, the last.</summary>
    public void Show(List<EventContentStageInfo> stages, long points)
    {
        // Set before the items are added, because the elements read it when they fill themselves.
        EventCurrPoint = points;
        ClearItems();
        // False sorts before true and OrderBy keeps equal items in order, so with 60 points the
        // goals 0, 50, 100, 150 become 100, 150, 0, 50. When all are open they are simply
        // reversed. Enumerable.Reverse leaves the caller's list as it is, whereas the list's own
        // Reverse would turn it round in place.
        AddItems(stages.Exists(stage => stage.OpenEventPoint > points) ? stages.OrderBy(stage => stage.OpenEventPoint <= points)
            : Enumerable.Reverse(stages));
        ResetScroll();
    }
}

public sealed class UISpecialOperationInfoScrollElement : ScrollViewElement<EventContentStageInfo>
{
    [Bind] public Label stageNameLabel = null!, conditionLabel = null!;
    [Bind] public SceneObject completionObj = null!, lockObj = null!;

    public override void SetData(EventContentStageInfo stage)
    {
        // The element has to sit beneath the controller. The comparison matches the one that sorts
        // the list, so a stage is never sorted as open and drawn as locked.
        var isOpen = stage.OpenEventPoint <= GetComponentInParent<UISpecialOperationInfoScrollController>()!.EventCurrPoint;
        stageNameLabel.Text = $"{stage.GetStageNumber()}. {stage.GetStageName()}";
        conditionLabel.Text = ScreenLooks.Localize("UI_SpecialOperation_PopUp_Progress_Story_Open_Condition", stage.OpenEventPoint);
        completionObj.SetActive(isOpen);
        lockObj.SetActive(!isOpen);
    }
}
