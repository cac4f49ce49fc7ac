namespace Zorv.LipSync;

/// <summary>From `Begin` up to, but without, `End`, in hundredths of a second, as all times of lip sync are.</summary>
public readonly record struct TimeRange
{
    public TimeRange(int begin, int end)
    {
        if (end < begin)
            throw new ArgumentException("End before Start.");
        Begin = begin;
        End = end;
    }

    public int Begin { get; }
    public int End { get; }

    public int Duration => End - Begin;

    public int Middle => (Begin + End) / 2;

    public bool Contains(int time) => Begin <= time && time < End;

    public TimeRange Shifted(int timeAmount) => new(Begin + timeAmount, End + timeAmount);

    public TimeRange BeginAdjusted(int newBegin) => new(newBegin, End);

    public TimeRange EndAdjusted(int newEnd) => new(Begin, newEnd);

    public override string ToString() => $"{Begin:D3}..{End:D3}";
}

/// <summary>A value that holds for a while.</summary>
public readonly record struct TimedValue<T>(TimeRange TimeRange, T Value)
{
    public TimedValue(int beginTime, int endTime, T value)
        : this(new TimeRange(beginTime, endTime), value)
    {
    }

    public int BeginTime => TimeRange.Begin;
    public int EndTime => TimeRange.End;
    public int Duration => TimeRange.Duration;

    public override string ToString() => $"({TimeRange}: {Value})";
}
