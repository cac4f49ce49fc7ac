/*
 * Lets the player cut a battle short. InitArenaSkipButton shows the skip control for arena and
 * story battles, and ShowSkip swaps its locked and active button; in the arena UpdateTime unlocks
 * it later. An arena skip hands the battle its cached summary, whereas a story skip asks first
 * through AskToSkip, then sets the scene's PauseUpdate and runs CoSkipStory or CoSkipToResult.
 * Both play CoEndField first, which closes this screen, so they run on UIManager.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>
/// Battles that needn't be watched to their end: those of the arena, after a while, and those of stories that the player knows.
/// </summary>
public sealed partial class UIBattle
{
    private const float EndTimeScale = 0.4f, EndFadeSeconds = 1.5f, MusicDelay = 0.2f;
    private const long VictoryMusic = 23;

    [Bind(Optional = true)] public ZorvButton? SkipLockButton, SkipActiveButton;
    [Bind(Optional = true)] public SceneObject? SkipObj;

    private bool IsStoryStrategyBattle =>
        battleType == BattleTypes.Adventure && CampaignTask.ActivatedTask?.StageInfo?.ContentType == ContentType.StoryStrategyStage;

    private bool IsOfStory => battleType == BattleTypes.ScenarioMode || IsStoryStrategyBattle;

    private static ScenarioModeTask? Story => TaskManager.Instance.GetTask<ScenarioModeTask>();

    public void InitArenaSkipButton()
    {
        Utility.SetActive(SkipObj, battleType == BattleTypes.Arena || IsOfStory);
        // A story can be skipped from the start if it was cleared before, and a missing story task
        // counts as not cleared. The arena begins locked.
        ShowSkip(IsOfStory && Story is ScenarioModeTask story && ZorvAccount.Instance.ScenarioHistory.Cleared(story.GetScenarioModeId()));
    }

    private void ShowSkip(bool isActive)
    {
        Utility.SetActive(SkipActiveButton, isActive);
        Utility.SetActive(SkipLockButton, !isActive);
    }

    public void OnSkipLockClick()
    {
        if (battleType == BattleTypes.Arena)
            Toast("Combat_Arena_Touch_DisableSkipButton");
        else if (IsOfStory)
            Toast("Combat_Adventure_Touch_DisableSkipButton");
    }

    public void OnSkipActiveClick()
    {
        if (battleType == BattleTypes.Arena)
            SkipArena();
        else if (IsStoryStrategyBattle)
            AskToSkip(CoSkipToResult);
        else if (battleType == BattleTypes.ScenarioMode)
            AskToSkip(CoSkipStory);
    }

    private void SkipArena()
    {
        // During an aim the press just ends the aim; the skip itself needs another one. Without a
        // cached summary nothing happens.
        if (Scene is { IsBulletTime: true } scene)
            scene.EndBulletTime();
        else if (Battle is ArenaBattle arena && ZorvAccount.Instance.ArenaObject.BattleDBCache?.BattleSummary is BattleSummary summary)
            arena.SkipBattle(summary);
    }

    private void AskToSkip(Func<BattleSceneHandler, IEnumerator> skip)
    {
        // CheckCanPause may itself end an aim, and the question then isn't asked.
        if (!CheckCanPause())
            return;
        // Time stays held while the question is open, so OK, cancel and a refused opening each
        // have to call Unpause.
        HoldTime();
        UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
            popup.InitializeOkCancelWithKey("POPUP_TITLE_NOTICE", "SCENARIO_SKIP_QUESTION", "BUTTON_OK", "BUTTON_CANCEL", () =>
        {
            Unpause();
            if (Scene is not BattleSceneHandler scene)
                return;
            scene.PauseUpdate = true;
            // Skipping outlives this screen.
            UIManager.Instance.StartRoutine(skip(scene));
        }, Unpause), refused: Unpause);
    }

    /// <summary>As after a battle that was fought. What fails here leaves nothing slowed or blocked.</summary>
    private IEnumerator CoEndField()
    {
        BGMPlayer.Instance.ForceStopExSkillBGM();
        UIManager.Instance.Close<UIDamageFloater>();
        UIManager.Instance.Close<UIHPBar>();
        UIManager.Instance.Close<UIExSkillPlayer>();
        UIManager.Instance.FadeInOutTween.SceneObject.SetActive(false);
        TimeScaleService.Set(EndTimeScale);
        SoundManager.Instance.SetSnapShot("BattleEndFadeOut", EndFadeSeconds);
        // Waits for the whole closing animation; after it CoDisappear has closed this screen.
        yield return UIManager.Instance.StartRoutine(CoDisappear());
    }

    /// <summary>The story goes on as after a victory.</summary>
    private IEnumerator CoSkipStory(BattleSceneHandler scene)
    {
        yield return UIManager.Instance.StartRoutine(CoEndField());
        // Undoes the slowing by CoEndField before the story goes on.
        TimeScaleService.Set(1);
        if (!ResourceService.HasCampaign)
            ResourceService.ignoreReleaseAssets.Clear();
        // The wait keeps the order: the battle is unloaded first, then the story is told of the
        // victory.
        yield return TaskManager.Instance.StartRoutine(task!.CoUnloadBattle(false));
        if (Story is ScenarioModeTask story)
            story.OnBattleVictory();
        UIManager.Instance.Close<UILoading>();
    }

    private IEnumerator CoSkipToResult(BattleSceneHandler scene)
    {
        // Input stays held over the fade and until the result screen has been asked for; leaving
        // the block lets it go, also by an exception.
        using (InputProtecter.Hold(InputLayer.BattleResult))
        {
            yield return UIManager.Instance.StartRoutine(CoEndField());
            UIManager.Instance.OpenAsync<UIBattleResult>(result =>
                result.Initialize(scene.BattleType, UIBattleResult.BattleResultType.Victory, scene.Battle!.StageId,
                TimeService.LogicFrameToTimeSpan(scene.LogicFrame), scene.ActorComponent, scene.SkipToRewardInVictory),
                refused: static () => BattleExit.Leave());
        }
        yield return new WaitSeconds(MusicDelay);
        BGMPlayer.Instance.Play(VictoryMusic);
    }
}
