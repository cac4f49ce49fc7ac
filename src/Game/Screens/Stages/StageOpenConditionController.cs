/*
 * Decides whether a lock is shown over a stage, story or dungeon, and whether its removal is still
 * to be played. A Check method compares the player's progress with the keys saved in
 * OpenedCondition, then Show sets NeedDirecting and poses the lock. The owner is expected to read
 * NeedDirecting and call PlayAnimation, which clears it. The key is saved at different moments:
 * for campaign stages when the animation plays, for dungeons and main story already during the
 * check.
 */
namespace Zorv.Screens;

/// <summary>
/// The lock over something that opens. It is taken off once for each account: when the player sees it for the first time after it has
/// opened.
/// </summary>
public sealed class StageOpenConditionController : Behaviour
{
    [Bind(Optional = true)] public ClipPlayer? unlockAnimation;
    private AnimationClip? openedClip;
    /// <summary>
    /// Saves the key of a campaign stage once its animation starts. Each check clears it first, so
    /// that an object used again for another entry doesn't save the former one's key.
    /// </summary>
    private Action? onUnlockAnimationPlayed;

    public ClipPlayer? UnlockAnimation => unlockAnimation;

    public AnimationClip? UnlockClip => unlockAnimation == null ? null : unlockAnimation.Clip;

    public AnimationClip? OpenedClip { get => openedClip; set => openedClip = value; }

    /// <summary>What lies under the lock has opened, and the player hasn't seen that yet.</summary>
    public bool NeedDirecting { get; set; }

    private static OpenedCondition Seen => ClientSaveDataRepository.Instance.Get<OpenedCondition>();

    private static ZorvAccount Account => ZorvAccount.Instance;

    /// <summary>Noted only when the lock comes off: a row that never got so far is told about at the next visit.</summary>
    public void CheckForCampaign(CampaignStageInfo stageInfo)
    {
        var key = $"{(stageInfo.IsEventContent ? "EventContentStageClear_" : "CampaignStageClear_")}{stageInfo.UniqueId}";
        onUnlockAnimationPlayed = null;
        // A stage with a history counts as seen even when its key was never saved, so played
        // stages don't show their lock again.
        if (Seen.Contains(key) || Account.CampaignInfo.GetHistory(stageInfo.UniqueId) != null
            || stageInfo.IsEventContent && Account.EventContentInfo.TryGetStageHistory(stageInfo.UniqueId, out _))
        {
            Show(isLocked: false, needsDirecting: false);
            return;
        }
        // A missing or empty list of stories counts as open. Only stories are asked about here,
        // not earlier stages.
        var isOpen = stageInfo.PrerequisiteScenarioIds?.All(Account.ScenarioHistory.Cleared) != false;
        if (isOpen)
            onUnlockAnimationPlayed = () => Seen.AddOpened(key);
        // An open stage is still posed as locked, because the animation has to start from the
        // closed lock.
        Show(isLocked: true, isOpen);
    }

    public void CheckForStory(long scenarioModeId, ScenarioModeTypes type, bool isVisible)
    {
        onUnlockAnimationPlayed = null;
        var key = $"ScenarioOpenConditionCheck_{type}_{scenarioModeId}";
        ScenarioModeExcel row = default;
        // A replay needs no row and is open at once; for other types an unknown id stays locked.
        if (type != ScenarioModeTypes.Replay && !DataManager.Need<ScenarioModeData>().TryGetModeExcel(scenarioModeId, out row))
        {
            Show(isLocked: true, needsDirecting: false);
            return;
        }
        if (type == ScenarioModeTypes.Replay || Seen.Contains(key))
        {
            Show(isLocked: false, needsDirecting: false);
            return;
        }
        var canWatch = Account.CanWatchScenarioMode(row);
        // The unlocking is shown only to a visible row whose screen hasn't finished its own
        // animation; a row without a parent screen passes too.
        var isShown = canWatch && isVisible && GetComponentInParent<UIBase>() is not { IsAnimationEnd: true };
        // Open but not shown: the key is saved and the lock goes without an animation.
        if (canWatch && !isShown)
            Seen.AddOpened(key);
        Show(!canWatch || isShown, isShown);
    }

    /// <summary>
    /// A volume opens with its first episode, and a chapter likewise.
    /// </summary>
    public void CheckForMainVolume(long volumeId) =>
        CheckForMainStory($"ScenarioOpenConditionCheck_MainStory_{volumeId}",
            Account.CanWatchScenarioMode(DataManager.Need<ScenarioModeData>().GetFirstEpisode(ScenarioModeTypes.Main, volumeId)));

    public void CheckForMainChapter(long volumeId, long chapterId) =>
        CheckForMainStory($"ScenarioOpenConditionCheck_MainStory_{volumeId}_{chapterId}",
        Account.CanWatchScenarioMode(DataManager.Need<ScenarioModeData>().GetFirstEpisode(ScenarioModeTypes.Main, volumeId, chapterId)));

    public void CheckForMainStory(string prefsKey, bool unlocked) => CheckOnce(prefsKey, false, unlocked);

    public void CheckForWeekDungeon(long weekDungeonId)
    {
        var task = TaskManager.Instance.GetOrAddTask<WeekDungeonTask>();
        // The task is asked only about ids that the table knows; an unknown dungeon is neither
        // played nor open and so stays locked.
        var isKnown = DataManager.Need<WeekDungeonData>().TryGetDungeonExcel(weekDungeonId, out _);
        CheckOnce($"WeekDungeonOpenConditionCheck_{weekDungeonId}", isKnown && task.HasHistoryDB(weekDungeonId),
            isKnown && task.IsStageOpen(weekDungeonId));
    }

    public void CheckForSchoolDungeon(long schoolDungeonId)
    {
        var task = TaskManager.Instance.GetOrAddTask<SchoolDungeonTask>();
        var isKnown = DataManager.Need<SchoolDungeonData>().TryGetDungeonExcel(schoolDungeonId, out _);
        CheckOnce($"SchoolDungeonOpenConditionCheck_{schoolDungeonId}", isKnown && task.HasHistoryDB(schoolDungeonId),
            isKnown && task.IsStageOpen(schoolDungeonId));
    }

    /// <summary>Noted as soon as it is planned.</summary>
    private void CheckOnce(string key, bool wasPlayed, bool isOpen)
    {
        onUnlockAnimationPlayed = null;
        // Read before the key is added, so this call still asks for the animation and the next one
        // finds the entry seen.
        var isSeen = wasPlayed || Seen.Contains(key);
        if (!isSeen && isOpen)
            Seen.AddOpened(key);
        Show(!isSeen, !isSeen && isOpen);
    }

    private void Show(bool isLocked, bool needsDirecting)
    {
        // Must be set before the pose, since PrepareAnimation reads it when there is no clip.
        NeedDirecting = needsDirecting;
        PrepareAnimation(isLocked);
    }

    /// <summary>Poses the lock; without an animation it just isn't there once it is open.</summary>
    public void PrepareAnimation(bool isLocked)
    {
        // The clip is held at its first moment for a closed lock and at its end for an open one.
        if (unlockAnimation != null && UnlockClip is AnimationClip clip)
            Utility.SampleAnimation(unlockAnimation, clip.Name, isLocked ? 0 : 1);
        else
            SceneObject.SetActive(isLocked && !NeedDirecting);
    }

    /// <summary>Gives the seconds that it takes.</summary>
    public float PlayAnimation()
    {
        NeedDirecting = false;
        if (unlockAnimation == null || UnlockClip is not AnimationClip clip)
            return 0;
        unlockAnimation.Play(clip.Name);
        onUnlockAnimationPlayed?.Invoke();
        return clip.Length;
    }

    /// <summary>
    /// Plays the clip that was set from outside through OpenedClip; it saves no key and does
    /// nothing without a clip.
    /// </summary>
    public void PlayOpenedAnimation()
    {
        NeedDirecting = false;
        if (unlockAnimation != null && openedClip is AnimationClip clip)
            unlockAnimation.Play(clip.Name);
    }
}
