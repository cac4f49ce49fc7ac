using System.Collections;

namespace Zorv.MinigameShooting;

/// <summary>The way into a run and out of it: entry, loading, report and the way back.</summary>
public sealed partial class MGSManager
{
    /// <summary>Seconds in which the player sees how it ended, before the result covers it.</summary>
    private const float LastLook = 1.2f;

    private MinigameGuard? guard;

    public MGSCamera? Camera { get; private set; }

    /// <summary>
    /// Asks the server for a run and begins it. A second tap is ignored; a refusal is told, and the screens stay as they are.
    /// </summary>
    public static void RequestMiniGameShootingEnter(long eventContentId, long playerId, long stageId)
    {
        if (UIManager.CanInputLayer[InputLayer.BattleLoad])
            Instance.StartRoutine(Instance.CoEnter(eventContentId, playerId, stageId));
    }

    private IEnumerator CoEnter(long eventContentId, long playerId, long stageId)
    {
        using var hold = InputProtecter.Hold(InputLayer.BattleLoad);
        var entry = NetworkTaskManager.Send(new MiniGameShootingBattleEnterNetworkTask { EventContentId = eventContentId, UniqueId = stageId });
        yield return entry;
        if (!entry.IsAnswered)
        {
            Release();
            yield break;
        }
        MGSLogicService.PlayVoice(VoiceEvent.MGS_GameStart, playerId);
        yield return CoStartGame(CreateSetting(eventContentId, playerId, stageId));
    }

    /// <summary>Without asking anybody.</summary>
    public void StartGame(MGSSetting setting) => StartRoutine(CoStartGame(setting));

    private IEnumerator CoStartGame(MGSSetting setting)
    {
        using var hold = InputProtecter.Hold(InputLayer.BattleLoad);
        guard = MinigameGuard.Watch(SceneObject, OpenPause, CoExitGame);
        Quieten(true);
        yield return UIManager.Instance.CoFadeInOrOut(false, null);
        UIManager.Instance.CloseAll();
        MakeRoom();
        if (GameMain.IsLowMemoryDevice)
            yield return ResourceService.ReleaseAllUI(null, false);
        else
            UIManager.Instance.RemoveAll(null, false);
        yield return CoStand(setting);
        // Loaded now, they open at once later.
        foreach (var screen in new[] { nameof(UIMiniGameShootingGeasSelect), nameof(UIMiniGameShootingResult) })
            yield return new Answer<UIBase?>(done => UIManager.Instance.GetAsync(screen, done));
        var pause = new Answer<UIBase?>(static done => UIManager.Instance.GetAsync(nameof(UIMiniGameShootingPause), done));
        yield return pause;
        var hud = UIManager.Instance.Open<UIMinigameShooting>();
        yield return hud;
        // Only the pause leads out of a run without an end.
        if (!CanStart || hud.Value == null || pause.Value == null)
        {
            yield return CoGiveUp();
            yield break;
        }
        PlayBgm();
        Utility.CollectGarbage();
        yield return UIManager.Instance.CoFadeInOrOut(true, null);
        while (hud.Value is { IsAnimationEnd: false } && hud.Value != null)
            yield return null;
        StartRoutine(CoBegin());
    }

    /// <summary>A part that couldn't be loaded was told of: the run waits until that is read.</summary>
    private IEnumerator CoBegin()
    {
        while (UIManager.Instance.IsOpened<UIPopup_System>())
            yield return null;
        Ended += Report;
        Begin();
        if (guard is { IsAway: true })
            OpenPause();
    }

    /// <summary>The field with everybody on it, in an upright picture. `CanStart` tells whether it came.</summary>
    public IEnumerator CoStand(MGSSetting setting)
    {
        Prepare(setting);
        var art = ResourceService.LoadSceneAssetAsync(setting.ArtLevel, SceneMode.Additive);
        // The lowest of the screens brings the picture and its camera.
        var bars = new Answer<UIMiniGameShootingHpBar?>(static done =>
            UIManager.Instance.OpenAsync<UIMiniGameShootingHpBar>(null, done, static _ => true, () => done(null)));
        yield return bars;
        if (bars.Value == null)
            yield break;
        Camera = bars.Value.Stage.Camera.GetOrAddComponent<MGSCamera>();
        Camera.SizeRate = setting.CameraSizeRate;
        Camera.InitProjection(setting.Orthographic);
        SectionLoaded += LookAtSection;
        yield return UIManager.Instance.Open<UIMiniGameShootingDamageFloater>();
        yield return art;
        if (art.Scene is Scene scene)
            Scenes.SetActive(scene);
        GeasChoice = ChooseGeas;
        yield return CoLoadGround();
    }

    /// <summary>There is nothing to play. That is said where the player came from.</summary>
    private IEnumerator CoGiveUp()
    {
        UIManager.Instance.StartRoutine(CoLeave(static () => UIManager.Instance.OpenMessagePopup("UI_MINIGAMESHOOTING_LOAD_FAILED")));
        yield break;
    }

    private static void MakeRoom()
    {
        TouchEffectCreater.Instance.Clear();
        TableService.ClearCache();
        SoundManager.Instance.InitializePool();
        MediaService.ClearMediaResources();
        ParticleManager.Instance.ForceDestroyAll();
    }

    /// <summary>Missions that are done meanwhile are told afterwards, and touches steer.</summary>
    private static void Quieten(bool quiet)
    {
        TouchEffectCreater.Instance.IsOff = quiet;
        if (TaskManager.IsAlive && TaskManager.Instance.GetTask<ToastTask>() is ToastTask toasts)
            toasts.CanShowMissionToast = !quiet;
    }

    private void PlayBgm()
    {
        if (Setting.BgmId >= 1 && DataManager.Get<BGMData>()?.GetBGMExcel(Setting.BgmId) is BGMExcel music)
            BGMPlayer.Instance.Play(music);
    }

    /// <summary>The player has pressed pause, or looks elsewhere.</summary>
    public void OpenPause()
    {
        if (GameStart && !IsPause)
            UIManager.Instance.OpenAsync<UIMiniGameShootingPause>();
    }

    private void LookAtSection(int index)
    {
        if (Camera == null || Player == null)
            return;
        Camera.InitSectionLimit(CurSection!);
        Camera.Initialize(Player);
    }

    private static void ChooseGeas(Action chosen) =>
        UIManager.Instance.OpenAsync<UIMiniGameShootingGeasSelect>(screen => screen.OnGeasSelect(chosen), refused: chosen);

    // The end.

    private void Report()
    {
        // An upgrade or a rest that was on its way in the same moment.
        UIManager.Instance.Close<UIMiniGameShootingGeasSelect>();
        UIManager.Instance.Close<UIMiniGameShootingPause>();
        UIManager.Instance.StartRoutine(CoReport());
    }

    /// <summary>
    /// A result that the server doesn't take can be told again, once: it may have been taken already, and only its answer was lost.
    /// </summary>
    private IEnumerator CoReport()
    {
        var end = Time.UnscaledNow;
        var call = NetworkTaskManager.Send(new MiniGameShootingBattleResultNetworkTask { Summary = Summary });
        yield return call;
        if (!call.IsAnswered)
        {
            if (call.IsPast)
            {
                ExitGame();
                yield break;
            }
            var again = new Answer<bool>(static done => UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.InitializeChoiceWithKey(
                "UI_MINIGAMESHOOTING_NOT_TOLD", "BUTTON_OK", "BUTTON_CANCEL", () => done(true), () => done(false)),
                refused: () => done(false)));
            yield return again;
            if (again.Value)
            {
                call = NetworkTaskManager.Send(new MiniGameShootingBattleResultNetworkTask { Summary = Summary });
                yield return call;
            }
            if (!call.IsAnswered)
            {
                ExitGame();
                yield break;
            }
        }
        while (Time.UnscaledNow < end + LastLook)
            yield return null;
        if (this == null)
            yield break;
        UIManager.Instance.Close<UIMinigameShooting>();
        var result = UIManager.Instance.Open<UIMiniGameShootingResult>(screen =>
            screen.Initialize(IsWin, CurSectionIndex + 1, call.Response?.ParcelResultDB?.DisplaySequence));
        yield return result;
        if (result.Value == null)
            ExitGame();
    }

    // The way back.

    /// <summary>To where the run was chosen.</summary>
    public void ExitGame() => UIManager.Instance.StartRoutine(CoLeave(null));

    private IEnumerator CoLeave(Action? arrived)
    {
        using var hold = InputProtecter.Hold(InputLayer.BattleUnLoad);
        GameStart = false;
        var eventContentId = Setting.EventContentId;
        yield return UIManager.Instance.CoFadeInOrOut(false, null);
        yield return CoExitGame();
        // The season may be over by now.
        UIMiniGameShootingLobby.Open(eventContentId, Arrive, () => UIManager.Instance.ToLobby(Arrive));

        void Arrive(UIBase screen)
        {
            UIManager.Instance.FadeInOrOut(true);
            arrived?.Invoke();
        }
    }

    /// <summary>
    /// Gives everything back, also of a run that is half loaded; the logout waits for it. The manager goes with its field, and the next run
    /// has another.
    /// </summary>
    public IEnumerator CoExitGame()
    {
        Clear();
        foreach (var screen in new[] { nameof(UIMiniGameShootingResult), nameof(UIMiniGameShootingPause), nameof(UIMiniGameShootingGeasSelect),
            nameof(UIMinigameShooting), nameof(UIMiniGameShootingDamageFloater), nameof(UIMiniGameShootingHpBar) })
            UIManager.Instance.Close(screen);
        Quieten(false);
        Release();
        MakeRoom();
        ResourceService.ClearAddressLoadedSceneHandles();
        yield return ResourceService.ReleaseAllUI(null, false);
        Utility.CollectGarbage();
    }
}
