/*
 * Sets the clear mark of a stage or story to its start or its end and lets the screen play the way
 * between. An Initialize overload comes first: it compares the id with the latest cleared one,
 * sets IsReadyToPlay and samples the clip at 0 or 1. The screen can then read IsReadyToPlay and
 * call Play, which returns the length to wait for.
 */
namespace Zorv.Ui;

/// <summary>
/// The mark of a cleared stage or story, with its stars. For the one that was cleared last, the screen plays how it appears.
/// </summary>
public sealed class StageClearIconPlayer : Behaviour
{
    [Bind(Optional = true)] public ClipPlayer? iconAnimation;
    [Bind(Optional = true)] public SceneObject[] stars = [];

    /// <summary>
    /// Play neither checks nor clears this, so the caller has to look at it first.
    /// </summary>
    public bool IsReadyToPlay { get; private set; }

    protected override void OnCreate()
    {
        foreach (var alpha in GetComponentsInChildren<WidgetAlpha>(includeInactive: true))
            alpha.Enabled = true;
    }

    public void Initialize(CampaignStageHistoryDB? history, ContentType contentType)
    {
        if (history == null)
        {
            SetDisable();
            return;
        }
        var stage = history.StageUniqueId;
        // Content types not named here count as cleared before, as does an event stage without a
        // row in the table. Their mark stands finished at once.
        Show(contentType switch
        {
            ContentType.EventContentMainStage or ContentType.EventContentMainGroundStage or ContentType.EventContentStoryStage =>
                DataManager.Need<EventContentData>().TryGetStageInfo(stage, out var info)
                && ZorvAccount.Instance.EventContentInfo[info.EventContentId]?.LatestClearStageId == stage,
            ContentType.CampaignMainStage or ContentType.CampaignTutorialStage or ContentType.CampaignExtraStage =>
                ZorvAccount.Instance.CampaignInfo.LatestClearStageId == stage,
            _ => false,
        });
    }

    public void Initialize(WeekDungeonStageHistoryDB? history)
    {
        if (history == null || !DataManager.Need<WeekDungeonData>().TryGetDungeonExcel(history.StageUniqueId, out var row))
        {
            SetDisable();
            return;
        }
        // The length is checked first, since an icon can have more stars than the stage has goals.
        // With 3 stars and 2 goals the third stays off and no goal is read for it.
        ShowStars(i => i < row.StarGoalLength
            && WeekDungeonService.StarGoalAchieved(row.StarGoal(i), row.StarGoalAmount(i),
                WeekDungeonService.GetRecordCount(history, row.StarGoal(i)), true));
        // Without the task the comparison is false, so the mark appears finished and isn't played.
        Show(TaskManager.Instance.GetTask<WeekDungeonTask>()?.LatestClearStageId == history.StageUniqueId);
    }

    public void Initialize(SchoolDungeonStageHistoryDB? history)
    {
        if (history == null || !DataManager.Need<SchoolDungeonData>().TryGetDungeonExcel(history.StageUniqueId, out _))
        {
            SetDisable();
            return;
        }
        // Stars beyond the recorded flags get the default, false.
        ShowStars(i => history.StarFlags.ElementAtOrDefault(i));
        Show(TaskManager.Instance.GetTask<SchoolDungeonTask>()?.LatestClearStageId == history.StageUniqueId);
    }

    /// <summary>A replay has no mark.</summary>
    public void Initialize(ScenarioModeTypes scenarioModeType, long modeId)
    {
        SceneObject.SetActive(scenarioModeType != ScenarioModeTypes.Replay);
        if (scenarioModeType == ScenarioModeTypes.Replay)
            return;
        var stories = ZorvAccount.Instance.ScenarioHistory;
        IsReadyToPlay = stories.LatestClearModeId == modeId;
        // The latest story and one not yet cleared are both sampled at 0; only IsReadyToPlay tells
        // them apart.
        Sample(!IsReadyToPlay && stories.Cleared(modeId));
    }

    private void Show(bool isLatest)
    {
        IsReadyToPlay = isLatest;
        Sample(!isLatest);
    }

    private void ShowStars(Func<int, bool> isAchieved)
    {
        for (var i = 0; i < stars.Length; i++)
            stars[i].SetActive(isAchieved(i));
    }

    private void SetDisable()
    {
        ShowStars(static _ => false);
        IsReadyToPlay = false;
        Sample(false);
    }

    private AnimationClip? Clip => iconAnimation == null ? null : iconAnimation.Clip;

    /// <summary>
    /// Does nothing without a clip, so icons without an animation can still show their stars.
    /// </summary>
    private void Sample(bool isAlreadyClear)
    {
        if (Clip is AnimationClip clip)
            Utility.SampleAnimation(iconAnimation!, clip.Name, isAlreadyClear ? 1 : 0);
    }

    /// <summary>Gives the seconds that it takes.</summary>
    public float Play()
    {
        // Zero seconds without a clip, so a caller that waits for the result goes straight on.
        if (Clip is not AnimationClip clip)
            return 0;
        iconAnimation!.Play();
        return clip.Length;
    }
}
