/*
 * Finds stretches where the finished mouth keeps one shape over several vowels, and varies the
 * rules there. `AvoidStaticSegments` animates the rules, widens each static stretch to flexible
 * rules around it and hands it to `FixStaticSegmentRules`, which tries changes as
 * `RuleChangeScenario` objects and returns the best rules. These go into a copy of all rules,
 * which is animated once more. `animateFunc` runs again for each scenario, so the number of
 * combinations sets the cost.
 */
namespace Zorv.LipSync;

/// <summary>
/// A mouth that keeps one shape through several vowels looks frozen. Small changes of single vowels are tried until it moves.
/// </summary>
public static class StaticSegmentsRemover
{
    /// <summary>
    /// Both limits are inclusive and must be met together: a shape held for 75 over three vowels
    /// counts as static, one held for 74 doesn't.
    /// </summary>
    private const int minSyllableCount = 3;
    private const int minDuration = 75;
    private const int MostChanges = 3;

    /// <summary>`animateFunc` makes the finished animation of some rules.</summary>
    public static ContinuousTimestamp<MouthShape> AvoidStaticSegments(
        ContinuousTimestamp<ShapeInfo> shapeRules, Func<ContinuousTimestamp<ShapeInfo>, ContinuousTimestamp<MouthShape>> animateFunc)
    {
        var animation = animateFunc(shapeRules);
        var segments = GetStaticSegments(shapeRules, animation);
        if (segments.Count == 0)
            return animation;
        var changed = shapeRules.Clone();
        // The returned rules are a clone made in `ApplyChanges`, so inserting into `changed`
        // doesn't disturb the loop over them.
        foreach (var segment in segments)
            foreach (var rule in FixStaticSegmentRules(changed.ChangeTimeBound(ExtendToFixedRules(segment, shapeRules)), animateFunc))
                changed.Insert(rule);
        // Scenarios animate a stretch by itself, starting from rest. The whole has to be animated
        // again, because shapes depend on what comes before and after.
        return animateFunc(changed);
    }

    public static List<TimeRange> GetStaticSegments(ContinuousTimestamp<ShapeInfo> shapeRules, ContinuousTimestamp<MouthShape> animation) =>
        [.. from segment in animation
            where segment.Duration >= minDuration && GetSyllableCount(shapeRules, segment.TimeRange) >= minSyllableCount
            select segment.TimeRange];

    /// <summary>
    /// A vowel belongs to the range that holds its middle, so one that only overlaps the edge isn't
    /// counted.
    /// </summary>
    public static int GetSyllableCount(ContinuousTimestamp<ShapeInfo> shapeRules, TimeRange timeRange) =>
        shapeRules.Count(rule => timeRange.Contains(rule.TimeRange.Middle) && AnimatingUtilities.IsVowel(rule.Value.Phone));

    /// <summary>
    /// Only a vowel with a single allowed shape qualifies; where there is a choice, the animator
    /// already picks by its neighbours.
    /// </summary>
    public static bool CanChange(ShapeInfo rule) => AnimatingUtilities.IsVowel(rule.Phone) && rule.Shapes.Count == 1;

    public static ShapeInfo GetChangedShapeRule(ShapeInfo rule)
    {
        if (!CanChange(rule))
            throw new InvalidOperationException(
                $"Impossible change rule. Rule: {rule.Phone}, {string.Concat(rule.Shapes.Select(static shape => $", {shape}"))}");
        // Just B has a substitute, C. Other fixed vowels come back as they are, so changing one
        // gives the same animation and can't win.
        return rule.Shapes.Contains(MouthShape.B) ? rule with { Shapes = new ShapeSet(MouthShape.C) } : rule;
    }

    /// <summary>`changes` are the begins of the rules to change.</summary>
    public static ContinuousTimestamp<ShapeInfo> ApplyChanges(ContinuousTimestamp<ShapeInfo> shapeRules, IReadOnlyList<int> changes)
    {
        // Times are looked up in the untouched source and written to the clone, so an earlier
        // change can't affect a later lookup, and the caller's rules stay the same for the next
        // scenario.
        var result = shapeRules.Clone();
        foreach (var time in changes)
        {
            if (shapeRules.FindSegmentAt(time) is not TimedValue<ShapeInfo> segment)
                throw new ArgumentException($"Impossible Change Timing: {time}");
            result.Insert(segment with { Value = GetChangedShapeRule(segment.Value) });
        }
        return result;
    }

    public static List<int> GetPossibleRuleChanges(ContinuousTimestamp<ShapeInfo> shapeRules) =>
        [.. from rule in shapeRules where CanChange(rule.Value) select rule.BeginTime];

    /// <summary>Their order decides between equally good changes: those late in the source come first.</summary>
    public static List<List<T>> GenerateCombinationsOfGivenSize<T>(IReadOnlyList<T> source, int targetSize)
    {
        // Sizes outside 0 to the source's count are refused, which also keeps the recursion below
        // within bounds.
        if (targetSize < 0)
            throw new ArgumentOutOfRangeException(null, $"targetSize must not be negative: targetSize: {targetSize}");
        if (targetSize > source.Count)
            throw new ArgumentOutOfRangeException(null,
                $"targetSize must not be bigger than size: size: {source.Count}, targetSize: {targetSize}");
        if (targetSize == 0)
            return [[]];
        if (targetSize == source.Count)
            return [[.. source]];
        if (targetSize == 1)
            return [.. source.Select(static item => new List<T> { item })];
        // Combinations without the first item come before those with it: size 2 of 1, 2, 3 gives
        // (2, 3), (2, 1), (3, 1). Size 1 keeps the source's order.
        var rest = source.Skip(1).ToArray();
        return [.. GenerateCombinationsOfGivenSize(rest, targetSize), .. GenerateCombinationsOfGivenSize(rest, targetSize - 1)
            .Select(chosen => new List<T>([.. chosen, source[0]]))];
    }

    /// <summary>One or two vowels of a stretch are changed; the first change after which it moves is taken.</summary>
    public static ContinuousTimestamp<ShapeInfo> FixStaticSegmentRules(
        ContinuousTimestamp<ShapeInfo> shapeRules, Func<ContinuousTimestamp<ShapeInfo>, ContinuousTimestamp<MouthShape>> animateFunc)
    {
        var possible = GetPossibleRuleChanges(shapeRules);
        // The unchanged rules are the starting point, and they are returned if no change does
        // better.
        var best = new RuleChangeScenario(shapeRules, [], animateFunc);
        // The size stays below both 3 and the number of changeable vowels: one vowel allows no
        // try, two allow single changes, and five allow 5 single changes and 10 pairs.
        for (var size = 1; size < Math.Min(possible.Count, MostChanges); size++)
        {
            foreach (var changes in GenerateCombinationsOfGivenSize(possible, size))
            {
                // Needed beside `IsBetterThan`, which would let a later scenario with a smaller
                // sum replace one that already moves. It leaves only the inner loop, but the next
                // size stops here at once too.
                if (best.StaticSegmentCount == 0)
                    break;
                var scenario = new RuleChangeScenario(shapeRules, changes, animateFunc);
                if (scenario.IsBetterThan(best))
                    best = scenario;
            }
        }
        return best.ChangedRules;
    }

    /// <summary>Out to the nearest rules on both sides that leave a choice.</summary>
    public static TimeRange ExtendToFixedRules(TimeRange timeRange, ContinuousTimestamp<ShapeInfo> shapeRules)
    {
        // The outermost rules serve as limits when no flexible rule lies on a side.
        var (first, last) = (shapeRules.First, shapeRules.Last);
        // Runs on without a break, so the last match, the one nearest to the range, remains. With
        // flexible rules at 0 to 10, 20 to 30 and 100 to 120, a range of 30 to 110 becomes 20 to
        // 120.
        foreach (var rule in shapeRules)
            if (IsFlexible(rule) && rule.BeginTime <= timeRange.Begin)
                first = rule;
        foreach (var rule in shapeRules)
        {
            if (!IsFlexible(rule) || rule.EndTime < timeRange.End)
                continue;
            last = rule;
            break;
        }
        return new TimeRange(first.BeginTime, last.EndTime);

        static bool IsFlexible(TimedValue<ShapeInfo> rule) => rule.Value.Shapes.Count > 1;
    }

    /// <summary>Rules with some changes, and what comes of them.</summary>
    public sealed class RuleChangeScenario
    {
        private readonly ContinuousTimestamp<MouthShape> animation;
        private readonly List<TimeRange> staticSegments;

        /// <summary>
        /// Does all its work here: it copies the rules, animates them and searches the result. An
        /// empty list of changes gives the rules as they were.
        /// </summary>
        public RuleChangeScenario(
            ContinuousTimestamp<ShapeInfo> originalRules, IReadOnlyList<int> changes,
            Func<ContinuousTimestamp<ShapeInfo>, ContinuousTimestamp<MouthShape>> animateFunc)
        {
            ChangedRules = ApplyChanges(originalRules, changes);
            animation = animateFunc(ChangedRules);
            staticSegments = GetStaticSegments(ChangedRules, animation);
        }

        public ContinuousTimestamp<ShapeInfo> ChangedRules { get; }

        public int StaticSegmentCount => staticSegments.Count;

        /// <summary>One that moves beats one that doesn't; otherwise the one with shorter shapes wins.</summary>
        public bool IsBetterThan(RuleChangeScenario other) =>
            StaticSegmentCount == 0 && other.StaticSegmentCount > 0
            || GetSumOfShapeDurationSquares() < other.GetSumOfShapeDurationSquares();

        /// <summary>
        /// Squares make long shapes weigh more: one shape over 100 gives 1, two over 50 each give
        /// 0.5. Equal sums don't count as better, so the earlier scenario stays.
        /// </summary>
        public double GetSumOfShapeDurationSquares() =>
            animation.Sum(static segment => segment.Duration / 100.0 * (segment.Duration / 100.0));
    }
}
