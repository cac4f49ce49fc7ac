namespace Zorv.LipSync;

/// <summary>What a mouth needs to be seen, in hundredths of a second.</summary>
public readonly record struct LipSyncTiming(int MinShapeDuration, int MinSegmentDuration, int MaxExtensionDuration)
{
    public static LipSyncTiming Normal => new(8, 9, 6);

    public static LipSyncTiming LessDetail => new(10, 11, 7);
}

/// <summary>
/// Fourth stage: openings and closings that are too short to be seen get time from what comes before them, and within each
/// the shapes that are too short give way to one that stands for them.
/// </summary>
public sealed class TimingOptimizer(LipSyncTiming timing)
{
    public enum MouthState
    {
        Idle = 1,
        Closed = 2,
        Open = 3,
    }

    public ContinuousTimestamp<MouthShape> OptimizeTiming(ContinuousTimestamp<MouthShape> animation)
    {
        var states = new ContinuousTimestamp<MouthState>(animation.TimeBound, MouthState.Idle);
        foreach (var segment in animation)
            states.Insert(new(segment.TimeRange, StateOf(segment.Value)));
        var result = new ContinuousTimestamp<MouthShape>(animation.TimeBound, MouthShape.X);
        var writeLimit = animation.TimeBound.End;
        // The latest comes first.
        var shorts = new List<TimeRange>();
        for (var i = states.Count - 1; i >= 0; i--)
        {
            var state = states[i];
            if (shorts.Count > 0)
            {
                if (i > 0 && state.Value != MouthState.Idle && state.Duration < timing.MinSegmentDuration)
                {
                    shorts.Add(state.TimeRange);
                    continue;
                }
                Flush(i == 0 ? 0 : state.Duration - 1);
            }
            if (state.Value == MouthState.Idle)
                continue;
            var end = Math.Min(state.EndTime, writeLimit);
            if (end - state.BeginTime < timing.MinSegmentDuration)
            {
                writeLimit = end;
                shorts.Add(state.TimeRange);
                continue;
            }
            Write(state.TimeRange, new TimeRange(state.BeginTime, end));
        }
        return result;

        void Flush(int available)
        {
            var desired = shorts.Count * timing.MinSegmentDuration - (shorts[0].End - shorts[^1].Begin);
            var targetStart = shorts[^1].Begin - Math.Min(Math.Min(desired, available), timing.MaxExtensionDuration);
            for (var k = 0; k < shorts.Count; k++)
                Write(shorts[k], new TimeRange(writeLimit - (writeLimit - targetStart) / (shorts.Count - k), writeLimit));
            shorts.Clear();
        }

        void Write(TimeRange source, TimeRange target)
        {
            foreach (var segment in Retime(animation, source, target))
                result.Insert(segment);
            writeLimit = target.Begin;
        }
    }

    public ContinuousTimestamp<MouthShape> Retime(ContinuousTimestamp<MouthShape> animation, TimeRange sourceRange,
        TimeRange targetRange) =>
        Retime(animation.ChangeTimeBound(sourceRange), targetRange);

    /// <summary>Draws the source from its end backwards.</summary>
    public ContinuousTimestamp<MouthShape> Retime(ContinuousTimestamp<MouthShape> sourceShapes, TimeRange targetRange)
    {
        var result = new ContinuousTimestamp<MouthShape>(targetRange, MouthShape.X);
        for (var writePosition = targetRange.End; writePosition > targetRange.Begin;)
        {
            var reduction = GetNextShapeReduction(sourceShapes, targetRange, writePosition);
            var begin = reduction.SourceRange.Begin;
            // The earliest shape fills what is left.
            if (begin <= sourceShapes.TimeBound.Begin)
                begin = Math.Min(begin, targetRange.Begin);
            result.Insert(new(begin, Math.Min(reduction.SourceRange.End, writePosition), reduction.Shape));
            writePosition = begin;
        }
        return result;
    }

    /// <summary>The next shape to draw, up to `writePosition`, and the piece of the source for which it stands.</summary>
    public ShapeReduction GetNextShapeReduction(ContinuousTimestamp<MouthShape> sourceShapes, TimeRange targetRange, int writePosition)
    {
        var minimal = Reduce(GetNextMinimalCandidateRange(sourceShapes, targetRange, writePosition));
        // A shape that was cut is taken whole, unless the next one then shows the same.
        var begin = sourceShapes.FindSegmentAt(minimal.SourceRange.Begin)?.BeginTime ?? minimal.SourceRange.Begin;
        var extended = Reduce(minimal.SourceRange.BeginAdjusted(begin));
        if (minimal.Shape == extended.Shape)
            return extended;
        var next = Reduce(GetNextMinimalCandidateRange(sourceShapes, targetRange, minimal.SourceRange.Begin));
        return extended.Shape != next.Shape ? extended : minimal;

        ShapeReduction Reduce(TimeRange range) => new(range, GetRepresentativeShape(sourceShapes.ChangeTimeBound(range)));
    }

    public TimeRange GetNextMinimalCandidateRange(ContinuousTimestamp<MouthShape> sourceShapes, TimeRange targetRange, int writePosition)
    {
        var length = timing.MinShapeDuration;
        // Two shapes share the rest when it is too long for one and too short for two.
        if (writePosition - targetRange.Begin is var remaining && remaining > length && remaining < length * 2)
            length = remaining / 2;
        var end = writePosition == targetRange.End ? Math.Max(sourceShapes.TimeBound.End, writePosition) : writePosition;
        var start = writePosition - length;
        if (start >= sourceShapes.TimeBound.End)
            start = sourceShapes.Last.BeginTime;
        if (sourceShapes.TimeBound.Begin >= end)
            end = sourceShapes.First.EndTime;
        return new TimeRange(start, end);
    }

    /// <summary>The one that is seen longest, the first of equals; but a wide open mouth is never lost in a half open one.</summary>
    public static MouthShape GetRepresentativeShape(ContinuousTimestamp<MouthShape> piece)
    {
        Span<int> durations = stackalloc int[(int)MouthShape.X + 1];
        foreach (var segment in piece)
            durations[(int)segment.Value] += segment.Duration;
        var winner = piece.First.Value;
        foreach (var segment in piece)
            if (durations[(int)segment.Value] > durations[(int)winner])
                winner = segment.Value;
        return winner == MouthShape.C && durations[(int)MouthShape.D] > 0 ? MouthShape.D : winner;
    }

    private static MouthState StateOf(MouthShape shape) => shape switch
    {
        MouthShape.X => MouthState.Idle,
        MouthShape.A => MouthState.Closed,
        _ => MouthState.Open,
    };

    public readonly record struct ShapeReduction(TimeRange SourceRange, MouthShape Shape);
}
