namespace Zorv.Battles;

/// <summary>The clock of one battle: counts logic frames, and the battle time apart, which can stand still while frames go on.</summary>
public class LogicGameTime
{
    public const int LogicFramePerSecond = 30;

    /// <summary>20 ticks more than a second in 30 frames.</summary>
    public static readonly long TicksPerFrame = TimeSpan.TicksPerSecond / LogicFramePerSecond + 1;

    public LogicGameTime() : this(LogicFramePerSecond)
    {
    }

    public LogicGameTime(int framePerSecond) : this(framePerSecond, TimeSpan.Zero)
    {
    }

    public LogicGameTime(int framePerSecond, TimeSpan totalGameTime)
    {
        FramePerSecond = framePerSecond;
        TotalGameTime = totalGameTime;
        SecondPerFrame = new TimeSpan(TimeSpan.TicksPerSecond / framePerSecond + 1);
        EngineSecondPerFrame = (float)(SecondPerFrame.Ticks * 1e-7);
    }

    public float EngineSecondPerFrame { get; }

    public TimeSpan SecondPerFrame { get; }

    public int FramePerSecond { get; }

    public TimeSpan TotalGameTime { get; set; }

    public int CurrentFrame { get; set; }

    public bool Paused { get; set; }

    /// <summary>Frames ticked while the battle timer stood still.</summary>
    public int TimeoutFrame { get; set; }

    public bool Timeout { get; set; }

    /// <summary>In whole seconds.</summary>
    public float TotalGameTimeSecond => (CurrentFrame - TimeoutFrame) / LogicFramePerSecond;

    public int TotalSeconds => (int)(TotalGameTime.Ticks / TimeSpan.TicksPerSecond);

    public void Tick()
    {
        if (Paused)
            return;
        CurrentFrame++;
        if (Timeout)
            TimeoutFrame++;
        else
            TotalGameTime += SecondPerFrame;
    }

    public void ForceSetFrame(int frame)
    {
        CurrentFrame = frame;
        TimeoutFrame = 0;
        TotalGameTime = SecondPerFrame * frame;
    }

    public void Pause() => Paused = true;

    public void Resume() => Paused = false;

    public void SetTimeout(bool isTimeOut) => Timeout = isTimeOut;
}
