/*
 * Takes a song from the lobby to its first second and clears it away again. StartRhythmGame loads
 * looks, chart, music and stage in turn, opens the battle screen, and hands over to PrepareGame
 * and StartGame; a failed check on the way leads through GiveUp. Restart repeats only the last
 * steps, on what is still loaded. CoUnloadResources undoes all of it, and since it may meet a
 * half-loaded song, it checks for what might not be there yet.
 */
using System.Collections;

namespace Zorv.Minigames;

// The way into a song and out of it.
public sealed partial class MinigameRhythmLogicManager
{
    /// <summary>Seconds between the stage's first picture and the song's clock.</summary>
    private const float InitialWaitTimeForGameStart = 3.5f;

    [Bind(Optional = true)] public SceneObject? JudgeTargetObject3D;
    [Bind(Optional = true)] public SceneObject? CharacterPositionObject3D;

    /// <summary>
    /// The lobby runs it on the screen manager, behind the loading screen. Without chart, looks or music there is nothing to play: that is
    /// said, and the lobby comes back. Whatever else is missing stays out.
    /// </summary>
    public IEnumerator StartRhythmGame(MiniGameRhythmBgmInfo settingInfo, MinigameRhythmOption rhythmOption, MiniGameRhythmData rhythmData,
        EventContentSeasonInfo? seasonInfo)
    {
        Hide(CharacterPositionObject3D);
        Hide(JudgeTargetObject3D);
        UIManager.Instance.Close<UIMinigameRhythmLobbyBase>();
        yield return ResourceService.ReleaseAllUI(static screen => screen is UIMinigameRhythmLobbyBase or UIMinigameRhythmBattle
            or UIMinigameRhythmResult or UIPopup_MinigameRhythmPause or UIMinigameRhythmVictoryBase, false);

        // Answer turns the loader's callback into something a routine can wait for; Value is read
        // only after that wait.
        var looks = new Answer<MinigameRhythmPreset?>(done =>
            ResourceService.LoadAsync("MiniGame/Rhythm/Preset/" + rhythmData.PresetName, done));
        yield return looks;
        // Checked from left to right, so the chart is read only when the looks are there, and the
        // song's entry is looked up last.
        if (looks.Value is not MinigameRhythmPreset preset || !TryReadChart(rhythmData.RhythmFileName) || audioManager == null
            || DataManager.Get<BGMData>()?.GetBGMExcel(settingInfo.Excel.Bgm) is not BGMExcel song)
        {
            yield return GiveUp();
            yield break;
        }
        UIManager.Instance.EnableSwipe = false;
        // Update reads touches only while this is set, so none are judged during loading;
        // StartGame sets it again.
        gameStart = false;
        // Fills Setting, which the clock's offset below is read from.
        Initialize(settingInfo, rhythmOption, rhythmData, seasonInfo);
        Judge.SetWindows(preset.JudgeValuesAttack, preset.JudgeValuesCritical);
        TimeManager!.Initialize(Setting.MusicOffset);
        InputHandler!.Initialize();
        // Runs beside the loading of the stage, and is waited for only after that, so the two take
        // as long as the slower one.
        var music = UIManager.Instance.StartRoutine(audioManager.Initialize(song.Path));
        yield return Stage.CoLoad(preset, rhythmData, rhythmOption.NotePresetIndex);
        yield return music;
        // Without music no screen is opened, so BattleScreen stays null and the check below covers
        // both failures.
        var opening = audioManager.HasMusic ? UIManager.Instance.Open<UIMinigameRhythmBattle>() : null;
        yield return opening;
        BattleScreen = opening?.Value;
        if (BattleScreen == null)
        {
            yield return GiveUp();
            yield break;
        }
        UIManager.CanInputLayer[InputLayer.UIOpen] = true;
        Stage.Dress(BattleScreen);
        Stage.SetCameraAndUIPosition();
        // Records, score and screen are made ready while the loading screen still covers them.
        PrepareGame();
        UIManager.Instance.Close<UILoading>();
        BattleScreen.PlayUIStartAnimation();
        yield return new WaitRealSeconds(InitialWaitTimeForGameStart);
        StartGame();
    }

    private static void Hide(SceneObject? marker)
    {
        if (marker != null)
            marker.SetActive(false);
    }

    private IEnumerator GiveUp()
    {
        // Unloading comes first because it brings back the lobby, over which the message then
        // appears.
        yield return CoUnloadResources(false);
        UIManager.Instance.OpenMessagePopup("MINIGAME_RHYTHM_LOAD_FAILED");
    }

    private bool TryReadChart(string name)
    {
        try
        {
            Chart = MinigameBeatmapData.Load(name);
        }
        catch (Exception error)
        {
            Log.Error($"The chart {name}", error);
        }
        return Chart.NoteList.Count > 0;
    }

    public void Initialize(MiniGameRhythmBgmInfo stageInfo, MinigameRhythmOption option, MiniGameRhythmData data,
        EventContentSeasonInfo? seasonInfo) => Setting = MinigameRhythmSetting.Create(stageInfo, option, data, seasonInfo);

    /// <summary>The same song from its beginning, with everything that is loaded.</summary>
    public IEnumerator Restart()
    {
        BGMPlayer.Instance.Stop();
        var opening = UIManager.Instance.Open<UIMinigameRhythmBattle>();
        yield return opening;
        BattleScreen = opening.Value;
        UIManager.CanInputLayer[InputLayer.UIOpen] = true;
        // Makes fresh records and an empty score from the Chart and Setting that are still held;
        // nothing is loaded again.
        PrepareGame();
        yield return new WaitRealSeconds(InitialWaitTimeForGameStart);
        StartGame();
    }

    public static void CloseUIs()
    {
        UIManager.Instance.Close<UILoading>();
        UIManager.Instance.Close<UIMinigameRhythmBattle>();
        UIManager.Instance.Close<UIMinigameRhythmVictoryBase>();
    }

    /// <summary>
    /// Also of a song that is half loaded. The way to the title has a cover of its own, and opens no lobby; everybody else is led back
    /// there.
    /// </summary>
    public IEnumerator CoUnloadResources(bool toTitleScreen)
    {
        // Held across all the waits below and let go when the routine ends.
        using var hold = InputProtecter.Hold(InputLayer.BattleUnLoad);
        // Cleared before the first wait, as Update goes on being called meanwhile: without these
        // flags it neither judges nor ends the song, and HandleGameEnd returns at once.
        IsStarted = false;
        IsPlaying = false;
        gameStart = false;
        KeyFingers.IsOn = false;
        audioManager?.StopAudio();
        // Also stops a pending countdown or end-of-game wait, which would otherwise set IsPlaying
        // or announce the end in the middle of unloading.
        StopAllRoutines();
        // After a failed start the loading screen is still open and serves as the cover.
        if (!toTitleScreen && !UIManager.Instance.IsOpened<UILoading>())
            yield return UIManager.Instance.CoOpenLoadingUIWithFadeOut(null, null);
        audioManager?.UnloadNativeAudioSource();
        ResourceService.ClearAddressLoadedSceneHandles();
        MediaService.ClearMediaResources();
        RequestUnsubscribeEvents?.Invoke();
        // The lobby has to be open before CloseUIs takes the loading screen away, or the player
        // would see the emptied stage.
        if (!toTitleScreen)
            yield return UIManager.Instance.Open<UIMinigameRhythmLobbyBase>();
        CloseUIs();
        if (BattleScreen != null)
            BattleScreen.UnloadUIResources();
        // OnDestroy removes the same handler again, which does nothing the second time.
        UIManager.Instance.OnScreenConfigChanged -= Stage.SetCameraAndUIPosition;
        Stage.Clear();
        Release();
        UIManager.Instance.EnableSwipe = true;
    }
}
