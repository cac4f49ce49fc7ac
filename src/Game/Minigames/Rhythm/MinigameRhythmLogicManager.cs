using System.Collections;

namespace Zorv.Minigames;

/// <summary>
/// Plays one song: reads the clock, lets the notes come and be judged, and tells everything else what became of them. Retries stay with it;
/// leaving the song ends it.
/// </summary>
public sealed partial class MinigameRhythmLogicManager : MonoSingleton<MinigameRhythmLogicManager>
{
    /// <summary>Seconds after the song's length at which it is won.</summary>
    private const float MusicEndWaitTime = 1;

    private const float WaitingTimeForShowingGameEndUI = 3;

    /// <summary>Seconds of fever in which its glow fades.</summary>
    private const float FeverFade = 8;

    /// <summary>Where music time stands while no song runs.</summary>
    private const float NoTime = -100;

    private bool gameStart;
    private DateTime gameStartTime;
    private MinigameGuard? guard;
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

    public MinigameRhythmSetting Setting { get; private set; } = new();

    /// <summary>The notes of the song, from which each try makes its own.</summary>
    public MinigameBeatmapData Chart { get; set; } = new();

    public MinigameRhythmStage Stage { get; private set; } = null!;

    public MinigameRhythmNotes Notes { get; private set; } = null!;

    public MinigameRhythmJudge Judge { get; private set; } = null!;

    public MinigameRhythmScore Score { get; } = new();

    public MinigameTimeManager? TimeManager { get; private set; }

    public MinigameInputHandler? InputHandler { get; private set; }

    public UIMinigameRhythmBattle? BattleScreen { get; private set; }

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

    /// <summary>The next judgement's place among the records.</summary>
    public int CurrentJudgedNoteIndex { get; internal set; }

    public DateTime PrepareCompletedTimeStamp { get; private set; }

    /// <summary>Of the last song that was won.</summary>
    public MinigameRhythmSummary? rhythmSummary { get; private set; }

    protected override void OnCreate()
    {
        Stage = new(this);
        Notes = new(this);
        Judge = new(this);
        TimeManager = new(this);
        InputHandler = new(this);
        audioManager = GetComponent<MinigameAudioManager>();
        guard = MinigameGuard.Watch(SceneObject, OnLeft, () => CoUnloadResources(true));
        UIManager.Instance.OnScreenConfigChanged += Stage.SetCameraAndUIPosition;
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        KeyFingers.IsOn = false;
        if (UIManager.IsAlive)
            UIManager.Instance.OnScreenConfigChanged -= Stage.SetCameraAndUIPosition;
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
        if (Score.IsFever)
            StepFever();
        CurrentTime = GetCurrentMusicTime() + Setting.MusicOffset;
        Notes.Move(CurrentTime, GlobalSpeed);
        Judge.Step();
        if (IsPlaying && CurrentTime >= MusicEndWaitTime + Setting.MusicLength)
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
        KeyFingers.IsOn = !Setting.AutoPlay;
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
        Notes.GenerateNoteData(Chart);
        Score.Reset(Setting, Notes.TotalNoteCount);
        GlobalSpeed = Setting.NoteSpeed;
        CurrentTime = NoTime;
        CurrentJudgedNoteIndex = 0;
        PrepareCompletedTimeStamp = DateTime.Now;
        BroadcastResetUI?.Invoke();
        Stage.Singer?.GetReady();
    }

    public void StartGame()
    {
        IsStarted = true;
        IsPlaying = true;
        gameStart = true;
        gameStartTime = DateTime.Now;
        KeyFingers.IsOn = !Setting.AutoPlay;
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
        Notes.SendAway();
        Stage.Singer?.End(!isGameOver);
        if (isGameOver)
        {
            ActivateFever(false);
            if (BattleScreen != null)
                BattleScreen.HideLongPress();
        }
        else
            Win();
        StartRoutine(WaitAndBroadcastGameEnd(WaitingTimeForShowingGameEndUI, isGameOver));
        CurrentTime = NoTime;
    }

    private void Win()
    {
        var score = Score.CurrentScore;
        var bonus = Score.AddHpBonus();
        if (BattleScreen != null)
        {
            BattleScreen.PlayFanfare();
            StartRoutine(BattleScreen.RemainHPBonusScoreAni(score, bonus));
        }
        rhythmSummary = Score.Summarize(bonus, gameStartTime, DateTime.Now, CurrentTime);
    }

    private static IEnumerator WaitAndBroadcastGameEnd(float seconds, bool isGameOver)
    {
        yield return new WaitRealSeconds(seconds);
        BroadcastGameEnd?.Invoke(isGameOver);
    }

    // What becomes of a note.

    internal void OnNoteGenerated() => BroadcastNoteGenerated?.Invoke();

    /// <summary>The order is behaviour: gauge, points, record, and then everybody hears of it.</summary>
    internal void HandleJudgement(JudgeGrade grade, MinigameNoteObjectData note, bool isLongStart)
    {
        if (note.IsHandled() || CurrentJudgedNoteIndex >= Notes.TotalNoteCount)
            return;
        // Also of a fever that has just begun: its time counts from the last of the notes that filled the gauge.
        if (Score.FillGauge(grade))
            ActivateFever(true);
        if (!note.IsTick)
            Stage.Singer?.Answer(grade, note, Score.IsFever);
        if (Setting.SoundEffectOn)
            PlaySound(grade, note);
        if (grade != JudgeGrade.Miss)
            Score.CountHit(grade, note.remainTime);
        else
        {
            Score.CountMiss();
            if (Score.IsLost)
                HandleGameEnd(true);
        }
        Score.Record(CurrentJudgedNoteIndex, grade, note.remainTime);
        var next = CurrentJudgedNoteIndex + 1 < Notes.TotalNoteCount ? CurrentJudgedNoteIndex + 1 : 0;
        BroadcastJudgeResult?.Invoke(grade, Notes.SceneNoteData[next].LinePosition, isLongStart);
        CurrentJudgedNoteIndex++;
        BroadcastGameStateChange?.Invoke();
        note.MarkAsHandledNote();
    }

    private void PlaySound(JudgeGrade grade, MinigameNoteObjectData note)
    {
        if (audioManager == null)
            return;
        if (grade == JudgeGrade.Miss || !note.IsTick)
            audioManager.StopSFXinNativeSource();
        if (grade == JudgeGrade.Miss)
            return;
        audioManager.PlaySFXinNativeSource(note.LinePosition == NoteLine.Both ? MinigameSFXType.DoubleHit
            : note.IsFlick ? MinigameSFXType.FlickHit : MinigameSFXType.SingleHit);
        if (note.IsHead || note.IsTick)
            audioManager.PlaySFXinNativeSource(MinigameSFXType.LongHit);
    }

    /// <summary>A touch that no note is near enough for.</summary>
    internal void PlayEmptyHit()
    {
        if (Setting.SoundEffectOn)
            audioManager?.PlaySFXinNativeSource(MinigameSFXType.EmptyHit);
    }

    // Fever.

    private void StepFever()
    {
        var left = Score.BurnFever(CurrentTime);
        UpdateFeverGauge?.Invoke(Score.FeverValue);
        if (left < FeverFade && BattleScreen != null)
            BattleScreen.FeverEffectFadeOut();
        if (left < 0)
            ActivateFever(false);
    }

    public void ActivateFever(bool activate)
    {
        if (activate)
            Score.BeginFever(CurrentTime);
        else
            Score.EndFever(IsPlaying);
        BroadcastActivateFever?.Invoke(activate);
    }

    /// <summary>Screens around a song are looked at without one.</summary>
    internal void Sample(MiniGameRhythmBgmInfo song, EventContentSeasonInfo season)
    {
        Initialize(song, new MinigameRhythmOption(), song.DifficultyGameData.Values.First(), season);
        rhythmSummary = new MinigameRhythmSummary(Setting.MusicTitle, (int)Setting.GameDifficulty, Setting.IsSpecial, 133, 118, 12, 3, false,
            87, 9_214_300, 96_000, DateTime.Now, DateTime.Now, 80, 21, false, []);
    }
}
