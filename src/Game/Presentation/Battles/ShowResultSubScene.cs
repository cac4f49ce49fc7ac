/*
 * Ends the fight on screen and opens the result. Enter starts CoAfterCutIn, which waits for a
 * running skill scene, closes the fight's overlays and decides between victory and defeat.
 * CoShowBattleResult then plays a world raid's closing timeline if there is one, slows time, lets
 * UIBattle disappear, opens UIBattleResult and starts the music. The order matters, because each
 * step clears the screen for the next.
 */
using System.Collections;

namespace Zorv.Presentation;

/// <summary>Takes the fight's screens away and hands over to those of the result.</summary>
public sealed class ShowResultSubScene(BattleSceneHandler mainScene) : SubScene
{
    private const float TimeScale = 0.4f, FadeSeconds = 1.5f, MusicDelay = 0.2f;
    private const long VictoryMusic = 23, DefeatMusic = 27;

    public override BattleSceneHandler MainScene => mainScene;

    public override void Enter() => mainScene.StartRoutine(CoAfterCutIn());

    /// <summary>The last enemy may fall just as a student begins her skill: her scene would lie over the result and take its camera.</summary>
    private IEnumerator CoAfterCutIn()
    {
        // Asks first, so input is held only if a skill scene is really running; the hold ends with
        // the scene.
        if (SkillTimelinePlayer.IsShowing)
            using (InputProtecter.Hold(InputLayer.BattleResult))
                while (SkillTimelinePlayer.IsShowing)
                    yield return null;
        UIManager.Instance.Close<UIDamageFloater>();
        UIManager.Instance.Close<UIHPBar>();
        UIManager.Instance.Close<UIExSkillPlayer>();
        if (mainScene.GroundCamera != null)
            mainScene.GroundCamera.OnBattleFinished();
        UIManager.Instance.FadeInOutTween.SceneObject.SetActive(false);
        // Only a win of Group01 is a victory; another winner or a missing summary counts as
        // defeat.
        var result = mainScene.LogicComponent.Summary?.Winner == GroupTag.Group01 ? UIBattleResult.BattleResultType.Victory
            : UIBattleResult.BattleResultType.Defeat;
        mainScene.StartRoutine(CoShowBattleResult(mainScene.BattleType, result, mainScene.Battle!.StageId));
    }

    private IEnumerator CoShowBattleResult(BattleTypes battleType, UIBattleResult.BattleResultType battleResultType, long stageId)
    {
        var isVictory = battleResultType == UIBattleResult.BattleResultType.Victory;
        // Input stays held through the timeline and the screen's disappearance, and is freed once
        // the result screen has been asked for, not when it has opened.
        using (InputProtecter.Hold(InputLayer.BattleResult))
        {
            BGMPlayer.Instance.ForceStopExSkillBGM();
            if (UIManager.Instance.IsOpened<UIPause>())
                UIManager.Instance.Close<UIPause>();
            if (isVictory)
                yield return mainScene.StartRoutine(CoPlayBeforeVictoryTimeline());
            // Comes after the timeline, so that the closing scene isn't slowed as well.
            TimeScaleService.Set(TimeScale);
            SoundManager.Instance.SetSnapShot("BattleEndFadeOut", FadeSeconds);
            // Waits until the battle screen has gone; without one the result is asked for at once.
            if (mainScene.UIBattle is UIBattle screen)
                yield return UIManager.Instance.StartRoutine(screen.CoDisappear());
            // If the result screen is refused, the battle is left, as the player would otherwise
            // have no way on.
            UIManager.Instance.OpenAsync<UIBattleResult>(result =>
                result.Initialize(battleType, battleResultType, stageId, TimeService.LogicFrameToTimeSpan(mainScene.LogicFrame),
                    mainScene.ActorComponent, mainScene.SkipToRewardInVictory), refused: static () => BattleExit.Leave());
        }
        // When the result skips to the reward, the music just stops and neither tune is played.
        if (mainScene.SkipToRewardInVictory)
        {
            BGMPlayer.Instance.Stop();
            yield break;
        }
        yield return new WaitSeconds(MusicDelay);
        BGMPlayer.Instance.Play(isVictory ? VictoryMusic : DefeatMusic);
    }

    /// <summary>A world raid's boss may fall in a scene of its own.</summary>
    private IEnumerator CoPlayBeforeVictoryTimeline()
    {
        // Anything but a world raid with a known stage and a path that isn't empty goes straight
        // on to the result.
        if (!mainScene.Battle!.IsWorldRaid || !DataManager.Need<WorldRaidData>().TryGetStage(mainScene.Battle.StageId, out var stage)
            || stage.BeforeVictoryTimelinePath is not { Length: > 0 } path)
            yield break;
        var load = new Answer<TimelineDirector?>(done => ResourceService.LoadAsync(path, done));
        yield return load;
        // The load may bring no timeline, or the scene may go while it runs; in both cases the
        // closing scene is left out.
        if (load.Value is not TimelineDirector template || mainScene == null)
            yield break;
        var director = SceneObject.Instantiate(template);
        // The same done goes to the screen's Initialize and to GetOrOpenAsync itself, so either
        // can end this wait.
        yield return new Answer(done =>
            UIManager.Instance.GetOrOpenAsync<UITimelinePlayer>(screen =>
                screen.Initialize(director, director.Timeline, false, true, false, false, done, null), done));
    }
}
