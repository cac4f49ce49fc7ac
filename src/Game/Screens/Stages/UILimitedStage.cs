/*
 * Fills the limited season screen with the stages open at the current server time, and works out
 * which of them the player may enter. On each opening UILimitedStage asks the table for the stages
 * and hands them to LimitedStageList, which reuses its rows from call to call, hides the spare
 * ones and lays out the grid last.
 */
namespace Zorv.Screens;

/// <summary>The stages of a limited season.</summary>
public sealed class UILimitedStage : UIBase
{
    [Bind] public LimitedStageList list = null!;

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        // Without the table the list gets an empty set, which hides the rows of an earlier
        // opening.
        list.SetData(DataManager.Get<LimitedStageData>()?.GetOpenStages(ServerClock.Now) ?? []);
    }

    public override void Sample()
    {
        if (!DataManager.Has<LimitedStageData>())
            DataManager.LoadDataFromAsset<LimitedStageData>();
        DataManager.Need<LimitedStageData>().DataPreprocessing();
    }
}

/// <summary>Each stage opens when all before it have been cleared.</summary>
public sealed class LimitedStageList : Behaviour
{
    [Bind] public Grid grid = null!;
    [Bind] public UIStageSelectItemActive scrollElementPrefab = null!;

    /// <summary>
    /// Matches stageInfos index for index. It only grows: surplus rows are hidden and wait for a
    /// longer season.
    /// </summary>
    private readonly List<UIStageSelectItemActive> scrollElements = [];
    private List<LimitedStageInfo> stageInfos = [];

    protected override void OnCreate() => grid.HidesInactive = true;

    public void SetData(List<LimitedStageInfo> stages)
    {
        stageInfos = stages;
        Refresh();
    }

    private void Refresh()
    {
        var open = true;
        for (var i = 0; i < stageInfos.Count; i++)
        {
            if (i == scrollElements.Count)
                scrollElements.Add(Utility.InstanceWithTemplate(scrollElementPrefab, grid.Transform));
            scrollElements[i].SceneObject.SetActive(true);
            var history = ZorvAccount.Instance.LimitedStageObject.GetHistory(stageInfos[i].UniqueId);
            scrollElements[i].Initialize(stageInfos[i], history, open);
            // The first stage without a history is still open but shuts those after it: histories
            // of yes, no, yes give true, true, false.
            open &= history != null;
        }
        // A season may have fewer than the last one.
        foreach (var rest in scrollElements.Skip(stageInfos.Count))
            rest.SceneObject.SetActive(false);
        grid.Reposition();
    }
}
