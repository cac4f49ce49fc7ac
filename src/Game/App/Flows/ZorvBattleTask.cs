/*
 * Runs a battle from scene load to teardown as coroutines. StartGame and Retry both lead to
 * CoStartGame, which loads the ground, preloads resources, then creates and starts the handler;
 * CoUnloadBattle destroys it again and hands camera, sound and time scale back to the menus.
 * Handler marks a running battle, and Battle and the values derived from it read through it. A
 * retry goes CoUnloadBattle(true), then Retry, because unloading with false drops the setting that
 * Retry needs. Initialize comes before all of this, since it creates the EvacuationHandler used on
 * both ways.
 */
using System.Collections;

namespace Zorv.App;

/// <summary>The one way into a battle and out of it, for every mode.</summary>
public sealed class ZorvBattleTask : ITask
{
    private const float MusicSeconds = 0.5f, ListenerSeconds = 0.2f;

    /// <summary>Screens that stay over everything else.</summary>
    private static readonly Func<object, bool> Kept = static screen => screen is UIBase { Name: nameof(UIPatchDownload) }
        or nameof(UIPatchDownload);

    /// <summary>
    /// Null before the first StartGame and after an unload that isn't for a retry.
    /// </summary>
    private BattleSetting? battleSetting;

    public BattleSceneHandler? Handler { get; private set; }

    public EvacuationHandler EvacuationHandler { get; private set; } = null!;

    /// <summary>How this battle's sounds are mixed.</summary>
    public string AudioMixerSnapshotName { get; set; } = "";

    /// <summary>
    /// Null without a live handler, and the values derived from it below then become null too
    /// instead of failing.
    /// </summary>
    public Battle? Battle => Handler.Alive() ? Handler.Battle : null;

    public EntityId? PlayerGroupLeaderId => Battle?.PlayerGroup?.Leader?.EntityId;

    public int? FramePerSecond => Battle?.GameTime.FramePerSecond;

    private static bool IsPrologue => TaskManager.Instance.GetTask<TutorialTask>()?.IsTutorialPrologueBattleStateCheck() == true;

    public void Initialize()
    {
        EvacuationHandler = new EvacuationHandler();
        EntityVisualService.Initialize();
    }

    public void Release()
    {
    }

    public void StartGame(BattleSetting battleSetting, Action? callBack = null)
    {
        this.battleSetting = battleSetting;
        TaskManager.Instance.StartRoutine(CoStartGame(battleSetting, false, callBack));
    }

    /// <summary>The same battle with other luck. It must have been unloaded for that.</summary>
    public void Retry()
    {
        if (battleSetting is not BattleSetting setting)
            return;
        // Millisecond is only that part of the clock, 0 to 999: at 12:30:45.678 the seed is 678.
        setting.RandomSeed = ClientTimeWatch.Instance.CurrentTime.Millisecond;
        TaskManager.Instance.StartRoutine(CoStartGame(setting, true, null));
    }

    public void ForceClearBattle()
    {
        // Feeds an end into the battle's logic and unloads nothing; CoUnloadBattle is still needed
        // afterwards.
        if (Handler.Alive())
            Handler.LogicComponent.Enter(static input => input.End(BattleEndType.Clear));
    }

    private IEnumerator CoStartGame(BattleSetting setting, bool isRetry, Action? callBack)
    {
        // Held across every yield and released when the routine ends, by an exception too.
        using var hold = InputProtecter.Hold(InputLayer.BattleLoad);
        ResourceService.PreloadTable.Clear();
        // Only begun here and awaited further down, so that clearing and preloading use the time
        // the scene takes.
        var ground = ResourceService.LoadSceneAssetAsync(setting.GroundSceneName, SceneMode.Additive);
        // A retry can skip this: Clear emptied the same pools and caches during the unload, and
        // the screens are to stay.
        if (!isRetry)
            yield return TaskManager.Instance.StartRoutine(ClearDuringSceneLoad());
        yield return new Answer(done => BattleResourcesPreloader.Preload(setting, done));
        yield return ground;
        if (ground.Scene is Scene scene)
            Scenes.SetActive(scene);
        else
            Log.Error($"Not Found {setting.GroundSceneName} Scene Res");
        if (UIManager.Instance.GameCamera is Camera camera && camera != null)
            camera.Clear = CameraClear.Sky;
        yield return null;
        Handler = new SceneObject("BattleObject").AddComponent<BattleSceneHandler>();
        yield return WaitEndOfFrame.Instance;
        Handler.StartGame(setting);
        BGMPlayer.Instance.InitEXSkillController();
        PlayMusic(setting);
        if (Battle is Battle battle)
            EvacuationHandler.Initialize(battle);
        SkillTimelinePlayer.CreateExSkillTransitionPlayer();
        yield return null;
        Utility.CollectGarbage();
        // Still inside the input hold, which ends only after the callback returns.
        callBack?.Invoke();
    }

    private void PlayMusic(BattleSetting setting)
    {
        // An id of -1, or one without a row, leaves music, mixer name and snapshot as they were.
        if (setting.GroundUniqueId == -1 || !DataManager.Need<GroundData>().TryGetValue(setting.GroundUniqueId, out var ground))
            return;
        var (audio, music) = (ConstData.AudioData, DataManager.Need<BGMData>());
        AudioMixerSnapshotName = (ground.IsPhaseBGM ? audio.RaidSnapShotName : audio.BattleSnapShotName) ?? "";
        // A phase ground first looks for the music of the raid's starting phase; when there is
        // none, the ground's own BGMId decides, as it does for other grounds.
        var row = ground.IsPhaseBGM ? music.GetBGMExcelByRaidData(ground.Id, setting.RaidBossInitialPhase) : null;
        BGMPlayer.Instance.Play(row ?? music.GetBGMExcel(ground.BGMId));
        SoundManager.Instance.SetSnapShot(AudioMixerSnapshotName, MusicSeconds);
    }

    /// <summary>Makes room while the ground is loaded.</summary>
    private static IEnumerator ClearDuringSceneLoad()
    {
        TouchEffectCreater.Instance.Clear();
        TableService.ClearCache();
        SoundManager.Instance.InitializePool();
        MediaService.ClearMediaResources();
        ParticleManager.Instance.ForceDestroyAll();
        // Outside the prologue a low memory device releases the UI without the Kept exception and
        // waits for it; otherwise the screens are just removed and the kept ones stay.
        if (GameMain.IsLowMemoryDevice && !IsPrologue)
            yield return TaskManager.Instance.StartRoutine(ResourceService.ReleaseAllUI(null, false));
        else
            UIManager.Instance.RemoveAll(Kept, false);
    }

    /// <summary>Out of the battle that runs, if one does. For a retry its setting and the screens stay.</summary>
    public IEnumerator CoUnloadBattle(bool forRetry)
    {
        // Comes before the handler check, so the setting is dropped even when no battle runs.
        if (!forRetry)
            battleSetting = null;
        if (Handler == null)
            yield break;
        using var hold = InputProtecter.Hold(InputLayer.BattleUnLoad);
        yield return TaskManager.Instance.StartRoutine(UIManager.Instance.CoOpenLoadingUIWithFadeOut(null,
            static () => GraphicsManager.Instance.ChangeMostNarrowAspectRatio(ScreenService.MostNarrowAspectRatioDefault)));
        // Asked before Clear, so that the teardown can't alter the answer used after it.
        var isPrologue = IsPrologue;
        Clear();
        if (!isPrologue && !forRetry)
            yield return TaskManager.Instance.StartRoutine(ResourceService.ReleaseAllUI(Kept, false));
        yield return null;
        Utility.CollectGarbage();
        TimeScaleService.Set(1);
        GiveCameraBack();
        AudioListenerManager.Instance.SetListenerAsUIMode(ListenerSeconds);
        SkillTimelinePlayer.ReleaseExSkillTransitionPlayer();
        PropAnimationVisualManager.Instance.ClearPropAnimationVisual();
        SoundManager.Instance.SetSnapShot(ConstData.AudioData.DefaultSnapShotName ?? "", MusicSeconds);
    }

    /// <summary>Everything that belongs to the battle goes with it.</summary>
    private void Clear()
    {
        UIManager.Instance.Close<UIOperator>();
        // CoUnloadBattle has ruled out null. Handler is set to null only after its last use here;
        // from then on Battle is null and a second unload stops early.
        Handler!.ActorComponent.Release();
        EvacuationHandler.Clear();
        EngineObject.Destroy(Handler.SceneObject);
        Handler = null;
        BattleVoiceController.Instance.Clear();
        ParticleManager.Instance.StopCurrentPlayingParticles();
        ParticleManager.Instance.ForceDestroyAll();
        TimeLinePlayer.Instance.Clear();
        MessagingSystem.Instance.TriggerMessage(new TimelineSkipMessage());
        // Inactive ones count too, or hidden entities would stay in the scene.
        foreach (var visual in Scenes.FindAll<EntityVisual>(includeInactive: true))
            EngineObject.Destroy(visual.SceneObject);
        BGMPlayer.Instance.ClearEXSkillBGMController();
        ResourceService.PreloadTable.Clear();
        TouchEffectCreater.Instance.Clear();
        NewSkillDataRepository.Instance.Clear();
        ResourceService.ClearAddressLoadedSceneHandles();
        SoundManager.Instance.InitializePool();
        MediaService.ClearMediaResources();
        TableService.ClearCache();
    }

    private static void GiveCameraBack()
    {
        // The counterpart of the sky background set in CoStartGame; without a camera there is
        // nothing to restore.
        if (UIManager.Instance.GameCamera is not Camera camera || camera == null)
            return;
        camera.Clear = CameraClear.Color;
        camera.Transform.LocalRotation = System.Numerics.Quaternion.Identity;
        camera.Transform.LocalPosition = System.Numerics.Vector3.Zero;
        camera.GetComponent<GroundCamera>()?.OnBattleFinished();
    }
}
