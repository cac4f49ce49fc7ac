using System.Collections;

namespace Zorv.Minigames;

/// <summary>
/// Plays one song: reads the clock, brings the notes that come near, judges the foremost against the player's touches, and keeps combo,
/// score, life and fever. Everything else hears of it by its events. Retries stay with it; leaving the song ends it.
/// </summary>
public sealed partial class MinigameRhythmLogicManager : MonoSingleton<MinigameRhythmLogicManager>
{
    /// <summary>Seconds after the song's length at which it is won.</summary>
    private const float MusicEndWaitTime = 1;

    private const float WaitingTimeForShowingGameEndUI = 3;

    /// <summary>Where music time stands while no song runs.</summary>
    private const float NoTime = -100;

    /// <summary>As the last judgement left it; above 0 for early touches, in milliseconds.</summary>
    private float accumulatedHitTiming;
    private float musicOffset, initialGlobalSpeed;
    private bool gameStart;
    private DateTime gameStartTime, gameEndTime;
    private MinigameGuard? guard;
    private UIMinigameRhythmBattle? battleScreen;
    private MinigameAudioManager? audioManager;

    public static event Action<JudgeGrade, NoteLine, bool>? BroadcastJudgeResult;
    public static event Action? BroadcastGameStart;
    public static event Action? BroadcastPauseGame;
    public static event Action? BroadcastResumeGame;
    public static event Action? BroadcastAppPause;
    public static event Action? BroadcastResetUI;
    public static event Action? BroadcastGameStateChange;
    public static event Action? BroadcastNoteGenerated;
    public static event Action<bool>? BroadcastActivateFever;
    public static event Action<float>? UpdateFeverGauge;
    public static event Action<bool>? BroadcastGameEnd;
    public static event Action? RequestUnsubscribeEvents;

    /// <summary>Seconds before the music, and before a paused song goes on.</summary>
    public float PauseTime => 3;

    /// <summary>Music time with the player's offset.</summary>
    public float CurrentTime { get; private set; } = NoTime;

    /// <summary>A song is played, paused or not.</summary>
    public bool IsStarted { get; private set; }

    /// <summary>The song's time runs.</summary>
    public bool IsPlaying { get; private set; }

    /// <summary>Units by which a note comes nearer in a second.</summary>
    public float GlobalSpeed { get; set; }

    public DateTime PrepareCompletedTimeStamp { get; private set; }

    /// <summary>Of the last song that was won.</summary>
    public MinigameRhythmSummary? rhythmSummary { get; private set; }

    public MinigameTimeManager? TimeManager { get; private set; }

    public MinigameInputHandler? InputHandler { get; private set; }

    protected override void OnCreate()
    {
        TimeManager = new MinigameTimeManager(this);
        InputHandler = new MinigameInputHandler(this);
        audioManager = GetComponent<MinigameAudioManager>();
        guard = MinigameGuard.Watch(SceneObject, OnLeft, () => CoUnloadResources(true));
        UIManager.Instance.OnScreenConfigChanged += SetCameraAndUIPosition;
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        KeyFingers.IsOn = false;
        if (UIManager.IsAlive)
            UIManager.Instance.OnScreenConfigChanged -= SetCameraAndUIPosition;
    }

    /// <summary>-1 without a clock.</summary>
    public float GetCurrentMusicTime() => TimeManager?.GetCurrentMusicTime() ?? -1;

    protected override void Update()
    {
        // Judged by the times that the player has seen: those of the last frame.
        if (gameStart)
            InputHandler?.DetectRhythmInput();
        if (!IsPlaying)
            return;
        if (feverActivated)
            StepFever();
        MoveObject();
        if (IsPlaying && CurrentTime >= MusicEndWaitTime + MusicLength)
            HandleGameEnd(false);
    }

    // Pause.

    public void PauseGame()
    {
        if (!IsStarted)
            return;
        // The clock stops at what the last frame showed, which it can tell only while the song runs.
        BroadcastPauseGame?.Invoke();
        IsPlaying = false;
        KeyFingers.IsOn = false;
    }

    public void ResumeGame()
    {
        BroadcastResumeGame?.Invoke();
        // A player in the middle of a hold takes it up again during the countdown.
        KeyFingers.IsOn = !autoPlay;
        StartRoutine(WaitForPlayScheduled(PauseTime));
    }

    public IEnumerator WaitForPlayScheduled(float time)
    {
        yield return new WaitRealSeconds(time);
        IsPlaying = true;
    }

    private void OnLeft()
    {
        if (!IsStarted)
            return;
        PauseGame();
        StopAllRoutines();
        BroadcastAppPause?.Invoke();
    }

    // A song's life.

    /// <summary>Everything as before the first note, for the first try and each further one.</summary>
    public void PrepareGame()
    {
        IsStarted = false;
        GenerateNoteData();
        GlobalSpeed = initialGlobalSpeed;
        ResetScore();
        CurrentTime = NoTime;
        CurrentGeneratedNoteIndex = -1;
        frontMostNoteIndex = 0;
        CurrentJudgedNoteIndex = 0;
        PrepareCompletedTimeStamp = DateTime.Now;
        BroadcastResetUI?.Invoke();
        PlayCharacter("Base Layer.InitialReady");
    }

    public void StartGame()
    {
        minigameJudgeRecords = new MinigameJudgeRecord?[TotalNoteCount];
        IsStarted = true;
        IsPlaying = true;
        gameStart = true;
        gameStartTime = DateTime.Now;
        KeyFingers.IsOn = !autoPlay;
        BroadcastGameStart?.Invoke();
        if (guard is { IsAway: true })
            OnLeft();
    }

    public void GameOver() => HandleGameEnd(true);

    /// <summary>Once a song: whatever is missed afterwards only counts.</summary>
    public void HandleGameEnd(bool isGameOver)
    {
        if (!IsStarted)
            return;
        audioManager?.StopAudio();
        audioManager?.StopSFXinNativeSource();
        IsStarted = false;
        IsPlaying = false;
        KeyFingers.IsOn = false;
        gameEndTime = DateTime.Now;
        StandardDeviation = StdDev(correctHitCount == 0 ? 0 : accumulatedHitTiming / correctHitCount, correctHitCount);
        foreach (var note in SceneNoteData)
        {
            if (note.Instance == null)
                continue;
            note.Instance.SendUINoteAway();
            note.remainTime = 100;
        }
        if (isGameOver)
        {
            ActivateFever(false);
            PlayCharacter("Base Layer.MinigameDefeat");
            battleScreen?.HideLongPress();
        }
        else
            Win();
        StartRoutine(WaitAndBroadcastGameEnd(WaitingTimeForShowingGameEndUI, isGameOver));
        CurrentTime = NoTime;
    }

    private void Win()
    {
        PlayCharacter("Base Layer.MinigameVictory");
        var bonus = MiniGameService.GetHpBonus(HPValue, MaxHPValue, MaxHPScore);
        if (battleScreen != null)
        {
            battleScreen.PlayFanfare();
            StartRoutine(battleScreen.RemainHPBonusScoreAni(CurrentScore, bonus));
        }
        CurrentScore += bonus;
        for (var i = 0; i < minigameJudgeRecords.Length; i++)
            minigameJudgeRecords[i] ??= new MinigameJudgeRecord(i, 0, 0, JudgeGrade.None, false);
        rhythmSummary = new MinigameRhythmSummary(MusicTitle, (int)GameDifficulty, IsSpecial, TotalNoteCount, criticalCount, attackCount,
            missCount, maxCombo == TotalNoteCount, maxCombo, CurrentScore, bonus, gameStartTime, gameEndTime, CurrentTime,
            StandardDeviation, autoPlay, minigameJudgeRecords!);
    }

    private static IEnumerator WaitAndBroadcastGameEnd(float seconds, bool isGameOver)
    {
        yield return new WaitRealSeconds(seconds);
        BroadcastGameEnd?.Invoke(isGameOver);
    }

    // The singer.

    private void PlayCharacter(string state)
    {
        if (characterAnimator != null)
            characterAnimator.Play(state, 0);
    }

    /// <summary>Screens around a song are looked at without one.</summary>
    internal void Sample(MiniGameRhythmBgmInfo song, EventContentSeasonInfo season)
    {
        var chart = song.DifficultyGameData.Values.First();
        Initialize(song, new MinigameRhythmOption(), chart, season, null);
        rhythmSummary = new MinigameRhythmSummary(MusicTitle, (int)GameDifficulty, IsSpecial, 133, 118, 12, 3, false, 87, 9_214_300, 96_000,
            DateTime.Now, DateTime.Now, 80, 21, false, []);
    }
}
