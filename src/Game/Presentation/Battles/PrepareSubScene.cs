/*
 * Prepares a battle's scene, plays an opening timeline when one is found, and opens the battle's
 * screens. Enter does the setup and starts PlayEngageTimeline, which waits for the actors and
 * reaches EnterBattle either through the timeline's last callback or directly. EnterBattle opens
 * the screens, and the arrival of UIBattle calls Begin, which moves the scene's state from
 * Preparing to InBattle. WatchScreens fails the scene if that state hasn't changed in time. Leave
 * sets the fight's speed and starts the battle and its clock.
 */
using System.Collections;

namespace Zorv.Presentation;

/// <summary>Builds what is seen, shows how the fight begins, and opens the screens that lie over it.</summary>
public sealed class PrepareSubScene(BattleSceneHandler mainScene) : SubScene
{
    /// <summary>A screen that doesn't come within so many seconds never will.</summary>
    private const float LongestWait = 15;

    /// <summary>
    /// The configured time scales count in ten-thousandths, so 15000 * Units gives 1.5.
    /// </summary>
    private const float ListenerSeconds = 0.2f, Units = 0.0001f;

    /// <summary>
    /// Set by the first EnterBattle that gets through, so that a second call opens nothing twice.
    /// </summary>
    private bool isEntered;

    public override BattleSceneHandler MainScene => mainScene;

    /// <summary>
    /// The scene must already hold its battle when a method here reads this; there is no fallback
    /// for null.
    /// </summary>
    private Battle Battle => mainScene.Battle!;

    public override void Enter()
    {
        UIManager.Instance.Close(nameof(UILobby));
        if (UIManager.Instance.Get<UIHPBar>() is UIHPBar bars)
            bars.UnloadAll();
        mainScene.UIBattle?.ClearSkillCardSnapshot();
        // The ground goes with the battle.
        GroundVisualFactory.Instance.CreateGroundVisual(Battle.Ground, mainScene.ActorComponent).Transform.SetParent(mainScene.Transform);
        Battle.Prepare();
        // A step of zero lets the presentation run once after Prepare without time moving on.
        mainScene.AdvancePresentation(0);
        AudioListenerManager.Instance.SetListenerAsBattleMode(ListenerSeconds);
        // The opening runs at plain speed; the ground's or the player's speed comes only in Leave.
        TimeScaleService.Set(1);
        mainScene.StartRoutine(PlayEngageTimeline());
    }

    private IEnumerator PlayEngageTimeline()
    {
        // Looks again each frame, because the parents noted below are read from the actors' scene
        // objects.
        while (!mainScene.ActorComponent.IsActorLoaded())
            yield return null;
        var path = FindTimelinePath();
        if (path != "")
        {
            var canSkip = Battle.IsRaid || Battle.IsWorldRaid;
            // Notes each active actor's parent before the timeline can move it. ToList matters: a
            // lazy query would read the parents only in the callback, when they may have changed,
            // and nothing would be put back.
            var parents = mainScene.ActorComponent.Actors.Where(static actor => actor.SceneObject.ActiveInHierarchy)
                .Select(static actor => (Actor: actor, actor.Transform.Parent)).ToList();
            var message = new EngageTimelineMessage(path, canSkip, true, static _ => UIManager.Instance.Close<UILoading>(), null, null, _ =>
            {
                // Only actors that still exist and hang elsewhere are put back, and this is done
                // before the battle's screens open.
                foreach (var (actor, parent) in parents)
                    if (actor != null && !ReferenceEquals(actor.Transform.Parent, parent))
                        actor.Transform.SetParent(parent);
                EnterBattle();
            });
            // True means the message was taken, so the callback above leads on to EnterBattle and
            // this routine ends. False falls through to the direct way below.
            if (MessagingSystem.Instance.TriggerMessage(message))
            {
                UIManager.Instance.FadeInOutTween.SceneObject.SetActive(false);
                yield break;
            }
        }
        // No scene, or no character in this place that plays one.
        yield return WaitEndOfFrame.Instance;
        // Without a timeline its callback can't close the loading screen, so it is closed here.
        UIManager.Instance.Close<UILoading>();
        EnterBattle();
    }

    /// <summary>
    /// An empty path means no timeline. Raids and world raids don't fall back to the ground's: an
    /// unknown stage or a phase outside the ranges also gives "".
    /// </summary>
    private string FindTimelinePath()
    {
        // Chooses among a stage's timelines, both bounds included: with starts 0 and 2 and ends 1
        // and 3, phase 2 takes the second path and phase 4 none.
        var phase = Battle.Setting.RaidBossInitialPhase;
        if (Battle.IsRaid)
            return DataManager.Need<RaidData>().GetStage(Battle.BattleType, Battle.StageId) is RaidStageInfo stage
                ? PathOf(phase, stage.BattleReadyTimelinePath, stage.BattleReadyTimelinePhaseStart, stage.BattleReadyTimelinePhaseEnd) : "";
        if (Battle.IsWorldRaid)
            return DataManager.Need<WorldRaidData>().TryGetStage(Battle.StageId, out var world)
                ? PathOf(phase, world.GetBattleReadyTimelinePathArray(), world.GetBattleReadyTimelinePhaseStartArray(),
                    world.GetBattleReadyTimelinePhaseEndArray()) : "";
        return GetGroundTimelinePath();
    }

    /// <summary>The first whose phases hold the boss's own.</summary>
    private static string PathOf(long phase, string[] paths, int[] starts, int[] ends) =>
        paths.Zip(starts, ends).FirstOrDefault(range => range.Second <= phase && phase <= range.Third).First ?? "";

    /// <summary>
    /// The ground's own path wins, and the word "skip" in any casing turns the timeline off. Only a
    /// ground with an empty path gets a common one, chosen by whether the left team has supporters.
    /// </summary>
    private string GetGroundTimelinePath()
    {
        if (!DataManager.Need<GroundData>().TryGetValue(Battle.GroundId, out var ground))
            return "";
        if (!string.IsNullOrEmpty(ground.BattleReadyTimelinePath))
            return ground.BattleReadyTimelinePath.Equals("skip", StringComparison.OrdinalIgnoreCase) ? "" : ground.BattleReadyTimelinePath;
        return (Battle.Setting.LeftTeam?.Supporters is { Count: > 0 } ? ConstData.CombatData.EngageWithSupporterTimelinePath
            : ConstData.CombatData.EngageTimelinePath) ?? "";
    }

    private void EnterBattle()
    {
        // The timeline's callback may come after the scene is gone.
        if (mainScene == null || isEntered)
            return;
        isEntered = true;
        // Only a raid with a known stage starts music here, picked by the stage's ground and the
        // boss's first phase.
        if (Battle.IsRaid && DataManager.Need<RaidData>().GetStage(Battle.BattleType, Battle.StageId) is RaidStageInfo stage)
            BGMPlayer.Instance.Play(DataManager.Need<BGMData>().GetBGMExcelByRaidData(stage.GroundId, Battle.Setting.RaidBossInitialPhase));
        UIManager.Instance.OpenAsync<UIDamageFloater>();
        if (Battle.Setting.HideBattleUIFromScratch)
            EnterHidden();
        else
            EnterShown();
        UIManager.Instance.OpenAsync<UIExSkillPlayer>();
        GraphicsManager.Instance.ChangeMostNarrowAspectRatio(CameraHelper.IsLetterBoxInBattle ? ScreenService.MostNarrowAspectRatioInBattle
            : ScreenService.MostNarrowAspectRatioDefault);
        mainScene.StartRoutine(WatchScreens());
    }

    /// <summary>
    /// Only UIBattle's callback calls Begin; the health bars may come later without holding up the
    /// fight.
    /// </summary>
    private void EnterShown()
    {
        // No bar hides a number.
        UIManager.Instance.OpenAsync<UIHPBar>(null, static bars =>
        {
            bars.Alpha = 1;
            bars.PlayTerrainAdaption();
        }, static other => other is UIDamageFloater);
        UIManager.Instance.OpenAsync<UIBattle>(screen =>
        {
            screen.ShowBattleStartSign = true;
            Begin();
        });
    }

    /// <summary>The stage's script shows the screens when it wants them.</summary>
    private void EnterHidden()
    {
        // The bars are made transparent rather than closed, so they are there but unseen.
        UIManager.Instance.GetAsync<UIHPBar>(static bars =>
        {
            if (bars != null)
                bars.Alpha = 0;
        });
        UIManager.Instance.GetAsync<UIBattle>(screen =>
        {
            // Begin comes before the null check, so a hidden battle starts even if its screen
            // can't be had.
            Begin();
            if (screen == null)
                return;
            screen.OnOpened(false);
            screen.SetHideBattleUI();
            UIManager.Instance.Close<UIBattle>();
        });
    }

    /// <summary>
    /// Acts only in Preparing, so a late callback can't pull a scene that has moved on back into
    /// the fight.
    /// </summary>
    private void Begin()
    {
        if (mainScene != null && mainScene.BattleState == BattleSceneState.Preparing)
            mainScene.BattleState = BattleSceneState.InBattle;
    }

    /// <summary>
    /// The wait starts in EnterBattle, so loading actors and playing the timeline don't count
    /// towards it.
    /// </summary>
    private IEnumerator WatchScreens()
    {
        yield return new WaitRealSeconds(LongestWait);
        if (mainScene.BattleState == BattleSceneState.Preparing)
            mainScene.Fail("The battle's screen doesn't come");
    }

    public override void Leave()
    {
        // The speed is set before the battle and its clock start, so their first step already runs
        // at it.
        TimeScaleService.Set(FindTimeScale());
        Battle.Begin();
        mainScene.SceneGameTime!.Start();
    }

    /// <summary>
    /// A speed forced by the ground beats the player's saved one; an unknown ground counts as
    /// forcing none. The saved value is a finished factor and isn't multiplied by Units.
    /// </summary>
    private float FindTimeScale()
    {
        var forced = DataManager.Need<GroundData>().TryGetValue(Battle.GroundId, out var ground) ? ground.ForcedTacticSpeed
            : TacticSpeed.None;
        return forced switch
        {
            TacticSpeed.Fast => ConstData.CombatData.FastTimeScale * Units,
            TacticSpeed.Normal => ConstData.CombatData.NormalTimeScale * Units,
            TacticSpeed.Slow => ConstData.CombatData.SlowTimeScale * Units,
            _ => ClientSaveDataRepository.Instance.Get<GameSpeedSaveData>().GetGameSpeed(Battle.BattleType).TimeScale,
        };
    }
}
