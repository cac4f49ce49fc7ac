/*
 * Turns passing game time into a count of logic frames. Start and Reset set the counters but leave
 * the pause as it is, so Tick counts nothing until Resume.
 */
namespace Zorv.Presentation;

/// <summary>Counts how many logic frames are due: whatever slows the game slows the battle with it.</summary>
public sealed class BattleGameTime(long ticksPerLogicFrame)
{
    private float elapsedFromLastTick, realtimeSinceBattleStart;

    public bool IsPaused { get; set; } = true;

    public int CurrentFrame { get; set; }

    public long TicksPerLogicFrame { get; } = ticksPerLogicFrame;

    public float LogicSecondPerFrame { get; } = (float)(ticksPerLogicFrame / (double)TimeSpan.TicksPerSecond);

    public TimeSpan TotalElapsedGameTime => new(CurrentFrame * TicksPerLogicFrame);

    public TimeSpan RealtimeSinceBattleStart => TimeSpan.FromSeconds(Time.UnscaledNow - realtimeSinceBattleStart);

    public void Pause() => IsPaused = true;

    /// <summary>What was left of a frame is lost.</summary>
    public void Resume() => (IsPaused, elapsedFromLastTick) = (false, 0);

    public void Tick()
    {
        if (IsPaused)
            return;
        // At 500000 ticks a frame lasts 0.05 s: a Delta of 0.12 counts two frames and carries 0.02
        // over. The frame length must be above zero, or the loop wouldn't end.
        for (elapsedFromLastTick += Time.Delta; elapsedFromLastTick > LogicSecondPerFrame; elapsedFromLastTick -= LogicSecondPerFrame)
            CurrentFrame++;
    }

    public void Start() => Reset(0);

    public void Reset(int forcedFrame)
    {
        CurrentFrame = forcedFrame;
        elapsedFromLastTick = 0;
        realtimeSinceBattleStart = Time.UnscaledNow;
    }
}
