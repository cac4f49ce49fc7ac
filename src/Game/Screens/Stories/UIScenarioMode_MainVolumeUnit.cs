/*
 * Draws the volumes of the main story and, for the chosen one, its chapters or the conditions that
 * it waits for. A click on a volume unit goes up to UIScenarioMode_MainVolume, which passes the id
 * to the chapter list and back to the units for their marks. The chapter list fills its rows when
 * the volume's first episode can be watched, and otherwise shows a cover with conditions. Volumes,
 * chapters and conditions each have a StageOpenConditionController, whose NeedDirecting tells
 * whether an unlock animation is still due.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>A volume of the main story.</summary>
public sealed class UIScenarioMode_MainVolumeUnit : UIScenarioMode_VolumeUnit
{
    private const string Progress = "ScenarioMode_VolumeUnitMain_Progress_";

    [Authored] public int Volume;

    /// <summary>How far the list moves to bring it to the middle.</summary>
    [Authored] public float DeltaToCenter;
    [Bind] public Label StatusLabel = null!;
    [Bind] public Sprite StatusBg = null!;
    [Bind] public SceneObject selected = null!;
    [Bind] public StageOpenConditionController stageOpenConditionController = null!;

    public override ScenarioModeTypes Type => ScenarioModeTypes.Main;

    public override ScenarioModeReplayTypes ReplayType => ScenarioModeReplayTypes.None;

    public override long VolumeId => Volume;

    public bool IsUnlockControllerReadyToPlay => stageOpenConditionController.NeedDirecting;

    public void Init()
    {
        // A volume without data is hidden and left otherwise untouched, so SetState can count on
        // its episodes being there.
        SceneObject.SetActive(Data.HasVolume(Type, VolumeId));
        if (!SceneObject.ActiveSelf)
            return;
        Show();
        // A volume whose first episode isn't written stays locked, and says so.
        if (IsOpened)
            stageOpenConditionController.CheckForMainVolume(VolumeId);
        else
            stageOpenConditionController.PrepareAnimation(isLocked: true);
        // Takes the mark off until the screen selects a volume.
        OnSelectVolume(0);
    }

    protected override void SetState()
    {
        ScenarioModeExcel[] episodes = [.. Data.GetExcels(Type, VolumeId, true)!];
        // Needs at least one episode, as both lookups throw on an empty array. The first decides
        // whether the volume is open, the last whether it is cleared.
        var (first, last) = (episodes[0], episodes[^1]);
        IsOpened = first.Open;
        CanWatch = IsOpened && ZorvAccount.Instance.CanWatchScenarioMode(first);
        lockObject.SetActive(true);
        var reached = GetLastModeId();
        // Cleared means that the last mode id reached is that of the final episode: with episodes
        // 101 to 120, reaching 119 isn't enough.
        var isCleared = reached == last.ModeId;
        // With nothing reached yet, a volume can be new only if it can be watched. With something
        // reached, IsNewChapter alone decides for an uncleared one.
        var isNew = !isCleared && (reached != 0 || CanWatch) && IsNewChapter(reached, first, out _);
        StatusBg.SceneObject.SetActive(IsOpened && (isCleared || isNew));
        StatusBg.SpriteName = isCleared ? "Badge_Navy" : "Badge_Coral";
        // Reads the badge's state set above, so text and badge appear together. The key ends in
        // Clear or New.
        StatusLabel.Text = StatusBg.SceneObject.ActiveSelf ? ScreenLooks.Localize(Progress + (isCleared ? "Clear" : "New")) : "";
    }

    /// <summary>The volume that is chosen; 0 for none.</summary>
    public void OnSelectVolume(long volumeId) => selected.SetActive(volumeId == VolumeId);

    public float PlayUnlockAnimation() => stageOpenConditionController.PlayAnimation();

    /// <summary>Also a locked one: its chapters' place tells what it waits for.</summary>
    public override void OnClick() => GetComponentInParent<UIScenarioMode_MainVolume>()!.OnSelectMainVolume(VolumeId);
}

/// <summary>The chapters of a volume, or what it waits for.</summary>
public sealed class UIScenarioMode_MainChapterList : ScrollViewController<long>
{
    private const string DefaultBg = "ChapterBg_1", LastBg = "FChapterBg_1";

    [Authored] public Label volumeTitle = null!;
    [Authored] public Picture bgTex = null!;
    [Authored] public SceneObject openConditionCover = null!;

    /// <summary>
    /// Collected once, with inactive ones included, since the cover starts out hidden for volumes
    /// that are open.
    /// </summary>
    private List<UIScenarioMode_MainCondition>? conditions;

    public long VolumeId { get; private set; }

    private static ScenarioModeData Data => DataManager.Need<ScenarioModeData>();

    private List<UIScenarioMode_MainCondition> Conditions =>
        conditions ??= openConditionCover.GetComponentsInChildren<UIScenarioMode_MainCondition>(includeInactive: true);

    public void OnSelectMainVolume(long volumeId, bool isLast)
    {
        VolumeId = volumeId;
        volumeTitle.Text = volumeId < 1 ? ""
            : UIService.GetScenarioModeVolumeTitle(ScenarioModeTypes.Main, ScenarioModeReplayTypes.None, volumeId);
        StoryPictures.Set(bgTex, isLast ? LastBg : DefaultBg);
        // The old volume's rows have to go before new ones are added, and they go also when the
        // new volume is locked and adds none.
        ClearItems();
        var chapters = Data.GetChapterIds(ScenarioModeTypes.Main, volumeId, true)?.ToArray() ?? [];
        // Stays empty when the volume has no chapters, which keeps isOpened false without asking
        // the account.
        var first = chapters.Length == 0 ? default : Data.GetFirstEpisode(ScenarioModeTypes.Main, volumeId);
        var isOpened = !first.IsEmpty && ZorvAccount.Instance.CanWatchScenarioMode(first);
        // Volume 0 stands for no selection, so neither chapters nor the cover are shown for it.
        openConditionCover.SetActive(!isOpened && volumeId > 0);
        if (isOpened)
            AddItems(chapters);
        ResetScroll();
        // Conditions are set up for a locked volume that has a first episode. An open volume takes
        // the other branch too, but its cover is off, so the text there isn't seen.
        if (!isOpened && !first.IsEmpty)
            UIService.ScenarioModeConditionSetup([.. Conditions], first);
        else
            SayThatNothingIsWritten();
        // Skipped while the list is inactive, as during preparation, since the locks would be
        // filtered out as not visible.
        if (volumeId > 0 && SceneObject.ActiveInHierarchy)
            StartRoutine(Co_PlayUnlocking());
    }

    private void SayThatNothingIsWritten()
    {
        // Leaves one condition on to carry the message; the others may still be active from a
        // volume chosen before.
        for (var i = 0; i < Conditions.Count; i++)
            Conditions[i].SceneObject.SetActive(i == 0);
        if (Conditions is [var only, ..])
            only.SetText(ScreenLooks.Localize("ScenarioModeOpenCondition_Later"), false);
    }

    /// <summary>Chapters, or conditions, that are met since they were last seen.</summary>
    private IEnumerator Co_PlayUnlocking()
    {
        // Takes locks that are visible and due. The pattern also drops null, which a condition
        // without a controller yields, and locks under a hidden cover aren't used up unseen.
        var opened = UIElements.Cast<UIScenarioMode_MainChapterListUnit>().Select(static unit => unit.stageOpenConditionController)
            .Concat(Conditions.Select(static condition => condition.stageOpenConditionController))
            .Where(static lid => lid is { NeedDirecting: true, SceneObject.ActiveInHierarchy: true }).ToArray();
        if (opened.Length > 0)
            yield return new WaitSeconds(opened.Max(static lid => lid!.PlayAnimation()));
    }
}

public sealed class UIScenarioMode_MainChapterListUnit : ScrollViewElement<long>
{
    [Bind] public SceneObject reddot = null!;
    [Bind] public Label numberLabel = null!;
    [Bind] public Label titleLabel = null!;
    [Bind] public StageOpenConditionController stageOpenConditionController = null!;

    public long ChapterId { get; private set; }

    public bool IsOpened { get; private set; }

    /// <summary>
    /// Read from the list and not stored, so the row has to sit in a
    /// UIScenarioMode_MainChapterList.
    /// </summary>
    private long VolumeId => ((UIScenarioMode_MainChapterList)controller!).VolumeId;

    public override void SetData(long chapterId)
    {
        ChapterId = chapterId;
        numberLabel.Text = ScreenLooks.Localize("ScenarioModeChapterNumber", chapterId);
        titleLabel.Text = UIService.GetScenarioModeChapterTitle(ScenarioModeTypes.Main, ScenarioModeReplayTypes.None, VolumeId, chapterId);
        ScenarioModeExcel[] episodes = [.. DataManager.Need<ScenarioModeData>().GetExcels(ScenarioModeTypes.Main, VolumeId, chapterId)!];
        reddot.SetActive(RedDotService.AnyNewStory(episodes));
        // The chapter's first episode decides for the whole chapter, so there must be at least
        // one. The red dot looks at all of them.
        IsOpened = ZorvAccount.Instance.CanWatchScenarioMode(episodes[0]);
        stageOpenConditionController.CheckForMainChapter(VolumeId, chapterId);
    }

    public void OnClickButton()
    {
        // The data is set before loading, so the chapter screen can load what belongs to this
        // chapter. A locked row does nothing here.
        if (IsOpened)
            UIManager.Instance.OpenAsync<UIScenarioMode_MainChapter>(beforeLoading: screen =>
                screen.SetData(ScenarioModeTypes.Main, ScenarioModeReplayTypes.None, VolumeId, ChapterId));
    }
}

/// <summary>A condition whose lock falls off when the player sees it met for the first time.</summary>
public sealed class UIScenarioMode_MainCondition : UIScenarioMode_Condition
{
    [Bind(Optional = true)] public StageOpenConditionController? stageOpenConditionController;

    /// <summary>
    /// The key is made from the shown text, so two conditions with the same wording share it, and a
    /// changed wording gives a new one.
    /// </summary>
    public override void SetText(string text, bool ok)
    {
        base.SetText(text, ok);
        // A hash of our own: the runtime's differs at every start.
        if (stageOpenConditionController != null)
            stageOpenConditionController.CheckForMainStory($"ScenarioConditionDisplay_{XXHashService.CalculateHash(text)}", ok);
    }
}
