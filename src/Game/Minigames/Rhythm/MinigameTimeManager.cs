namespace Zorv.Minigames;

/// <summary>
/// Music time: seconds of the song, by which notes are due. It begins before the music, stands still during a pause, and runs at real
/// speed whatever the game's own clock does.
/// </summary>
public sealed class MinigameTimeManager(MinigameRhythmLogicManager manager)
{
    /// <summary>The player's own, in seconds. The manager adds it.</summary>
    public float Offset { get; private set; }

    /// <summary>The moment of the steady clock at which music time is `MusicTimePosition`.</summary>
    public double GameStartTime { get; private set; }

    /// <summary>Also what the clock shows while nothing is played.</summary>
    public float MusicTimePosition { get; private set; }

    public float TimePassedSinceResume { get; private set; }

    public float TotalSeconds { get; private set; }

    public void Initialize(float offset)
    {
        MinigameRhythmLogicManager.BroadcastGameStart += ResetTime;
        MinigameRhythmLogicManager.BroadcastPauseGame += Pause;
        MinigameRhythmLogicManager.BroadcastResumeGame += Resume;
        MinigameRhythmLogicManager.RequestUnsubscribeEvents += UnsubscribeEvent;
        Offset = offset;
        GameStartTime = Time.Steady;
    }

    public float GetCurrentMusicTime()
    {
        if (!manager.IsPlaying)
            return MusicTimePosition;
        TimePassedSinceResume = (float)(Time.Steady - GameStartTime);
        return TotalSeconds = MusicTimePosition + TimePassedSinceResume;
    }

    /// <summary>For the mixer, which asks ahead and from another thread.</summary>
    public double MusicTimeAt(double moment) => MusicTimePosition + (moment - GameStartTime);

    public void ResetTime()
    {
        GameStartTime = Time.Steady;
        MusicTimePosition = -manager.PauseTime;
    }

    /// <summary>Stays at what the last frame saw. Whatever waits on the manager ends, a countdown among it.</summary>
    public void Pause()
    {
        if (manager.IsPlaying)
            MusicTimePosition = TotalSeconds;
        manager.StopAllRoutines();
    }

    /// <summary>Runs on from there after the countdown.</summary>
    public void Resume() => GameStartTime = Time.Steady + manager.PauseTime;

    public void UnsubscribeEvent()
    {
        MinigameRhythmLogicManager.BroadcastGameStart -= ResetTime;
        MinigameRhythmLogicManager.BroadcastPauseGame -= Pause;
        MinigameRhythmLogicManager.BroadcastResumeGame -= Resume;
        MinigameRhythmLogicManager.RequestUnsubscribeEvents -= UnsubscribeEvent;
    }
}
