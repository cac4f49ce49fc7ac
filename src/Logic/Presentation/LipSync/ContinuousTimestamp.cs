using System.Collections;

namespace Zorv.LipSync;

/// <summary>
/// A stretch of time, cut without gaps into segments that each carry a value; what is written later covers what was there.
/// </summary>
public sealed class ContinuousTimestamp<T> : IEnumerable<TimedValue<T>>
{
    /// <summary>Where segments begin, and last of all the end of the stretch.</summary>
    private readonly List<int> times = [];

    /// <summary>Beside each time its value. The last one belongs to no segment.</summary>
    private readonly List<T?> values = [];

    public ContinuousTimestamp(TimeRange timeBound, T defaultValue)
    {
        if (timeBound.Begin >= timeBound.End)
            throw new ArgumentException($"timeBound must be ascend. now: {timeBound}");
        TimeBound = timeBound;
        DefaultValue = defaultValue;
        times.AddRange([timeBound.Begin, timeBound.End]);
        values.AddRange([defaultValue, defaultValue]);
    }

    public ContinuousTimestamp(int beginTime, int endTime, T defaultValue)
        : this(new TimeRange(beginTime, endTime), defaultValue)
    {
    }

    public TimeRange TimeBound { get; }

    public T DefaultValue { get; }

    /// <summary>The number of segments.</summary>
    public int Count => times.Count - 1;

    public TimedValue<T> First => new(TimeBound.Begin, times[1], FindValueAt(TimeBound.Begin)!);

    public TimedValue<T> Last => new(times[^2], TimeBound.End, values[^2]!);

    public TimedValue<T> this[int index] => Get(index);

    public TimedValue<T> Get(int index) => index >= 0 && index < Count
        ? new TimedValue<T>(times[index], times[index + 1], values[index]!)
        : throw new IndexOutOfRangeException($"valid maximum index: {Count - 1}, got: {index}");

    /// <summary>Outside the stretch there is no value: its type's zero.</summary>
    public T? FindValueAt(int time) => TimeBound.Contains(time) && IndexAt(time) is >= 0 and var index ? values[index] : default;

    public TimedValue<T>? FindSegmentAt(int time) => TimeBound.Contains(time) && IndexAt(time) is >= 0 and var index ? Get(index) : null;

    /// <summary>
    /// Writes a value over a range. It joins a neighbour of the same value; only a boundary that already stands at its end stays.
    /// </summary>
    public void Insert(TimedValue<T> toInsert)
    {
        var (begin, end) = (Math.Max(TimeBound.Begin, toInsert.BeginTime), Math.Min(TimeBound.End, toInsert.EndTime));
        if (begin >= end || toInsert.Value is null)
            return;
        var (before, after) = (FindValueAt(begin - 1), FindValueAt(end));
        var first = FirstNotBefore(begin);
        var count = FirstNotBefore(end) - first;
        times.RemoveRange(first, count);
        values.RemoveRange(first, count);
        if (!EqualityComparer<T>.Default.Equals(toInsert.Value, before))
            Set(first++, begin, toInsert.Value);
        if (!EqualityComparer<T>.Default.Equals(toInsert.Value, after))
            Set(first, end, after);
    }

    /// <summary>A copy over another stretch. What lies outside the old one gets the default value.</summary>
    public ContinuousTimestamp<T> ChangeTimeBound(TimeRange newTimeBounds)
    {
        var result = new ContinuousTimestamp<T>(newTimeBounds, DefaultValue);
        for (var i = Math.Max(0, IndexAt(newTimeBounds.Begin)); i < Count && times[i] <= newTimeBounds.End; i++)
            result.Insert(Get(i));
        return result;
    }

    public ContinuousTimestamp<T> Clone() => ChangeTimeBound(TimeBound);

    public Timeline<T> ToTimeline()
    {
        var result = new Timeline<T>();
        if (times[0] > TimeBound.Begin)
            result.Add(TimeBound.Begin, times[0], DefaultValue);
        foreach (var segment in this)
            result.Add(segment);
        return result;
    }

    public IEnumerable<TimedValue<T>> BackwardEnumerator(int startIndex)
    {
        for (var i = startIndex; i >= 0; i--)
            yield return Get(i);
    }

    public IEnumerator<TimedValue<T>> GetEnumerator()
    {
        for (var i = 0; i < Count; i++)
            yield return Get(i);
    }

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    /// <summary>The last boundary that isn't after a time; -1 when there is none.</summary>
    private int IndexAt(int time) => times.BinarySearch(time) is var index && index >= 0 ? index : ~index - 1;

    private int FirstNotBefore(int time) => times.BinarySearch(time) is var index && index >= 0 ? index : ~index;

    private void Set(int index, int time, T? value)
    {
        if (index < times.Count && times[index] == time)
        {
            values[index] = value;
            return;
        }
        times.Insert(index, time);
        values.Insert(index, value);
    }
}
