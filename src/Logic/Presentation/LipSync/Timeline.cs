/*
 * Keeps timed values in a list that its methods share, without checking order or overlap.
 * ShiftTime and Map build new timelines, while Add and SortByStartTime change this one.
 * ToContinuousTimestamp replays the list, in list order, into a timestamp with a default for gaps,
 * so sorting first can change which value wins an overlap.
 */
using System.Collections;

namespace Zorv.LipSync;

/// <summary>Timed values in the order in which they were added; they may overlap or leave gaps.</summary>
public sealed class Timeline<T> : IEnumerable<TimedValue<T>>
{
    private readonly List<TimedValue<T>> timelineValues;

    public Timeline() => timelineValues = [];

    public Timeline(IEnumerable<TimedValue<T>> values) => timelineValues = [.. values];

    public Timeline(TimedValue<T> value) => timelineValues = [value];

    public bool IsEmpty => timelineValues.Count == 0;

    public int Count => timelineValues.Count;

    public IReadOnlyList<TimedValue<T>> TimedValues => timelineValues;

    public void Add(TimedValue<T> timedValue) => timelineValues.Add(timedValue);

    public void Add(int startTime, int endTime, T value) => Add(new TimedValue<T>(startTime, endTime, value));

    public Timeline<T> ShiftTime(int shiftAmount) =>
        new(timelineValues.Select(item => item with { TimeRange = item.TimeRange.Shifted(shiftAmount) }));

    public Timeline<TOther> Map<TOther>(Func<T, TOther> transform) =>
        new(timelineValues.Select(item => new TimedValue<TOther>(item.TimeRange, transform(item.Value))));

    /// <summary>Those that begin together keep their order.</summary>
    public void SortByStartTime()
    {
        // ToArray must run before Clear: OrderBy reads the list only when enumerated and would
        // find it empty. OrderBy is also stable, which List.Sort is not.
        var sorted = timelineValues.OrderBy(static item => item.BeginTime).ToArray();
        timelineValues.Clear();
        timelineValues.AddRange(sorted);
    }

    /// <summary>Where values overlap, the later one in the list wins; gaps get `defaultValue`.</summary>
    public ContinuousTimestamp<T> ToContinuousTimestamp(T defaultValue)
    {
        // Min and Max would throw on an empty list, so that case takes the range 0..0. Both ends
        // are searched for because the list may be unsorted.
        var bound = IsEmpty ? default
            : new TimeRange(timelineValues.Min(static item => item.BeginTime), timelineValues.Max(static item => item.EndTime));
        var result = new ContinuousTimestamp<T>(bound, defaultValue);
        foreach (var item in timelineValues)
            result.Insert(item);
        return result;
    }

    /// <summary>
    /// As an iterator, it checks the index only when enumeration starts. Index 2 yields items 2, 1,
    /// 0; a negative index yields nothing.
    /// </summary>
    public IEnumerable<TimedValue<T>> GetBackwardIterator(int startIndex)
    {
        if (startIndex >= Count)
            throw new IndexOutOfRangeException($"You tried to get to index {startIndex}, but last valid index is {Count - 1}");
        for (var i = startIndex; i >= 0; i--)
            yield return timelineValues[i];
    }

    public IEnumerator<TimedValue<T>> GetEnumerator() => timelineValues.GetEnumerator();

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    public override string ToString() => $"[{string.Concat(timelineValues.Select(static item => $" {item}, "))}]";
}
