namespace Zorv.LipSync;

/// <summary>From the timed phones of a voice line to the mouth shapes that go with it.</summary>
public static class MouthAnimator
{
    /// <summary>
    /// `targetShapeSet` is what the face can show, at least the six basic shapes. The answer has no gaps and ends a third of a
    /// second after the last phone. An unknown phone, or none at all, is an error.
    /// </summary>
    public static List<TimedValue<MouthShape>> Animate(IEnumerable<TimedValue<string>> timedPhones, ShapeSet targetShapeSet,
        bool lessDetail)
    {
        var phones = new Timeline<string>(timedPhones);
        phones.SortByStartTime();
        var timing = new TimingOptimizer(lessDetail ? LipSyncTiming.LessDetail : LipSyncTiming.Normal);
        var animation = StaticSegmentsRemover.AvoidStaticSegments(ShapeRules.GetShapeRules(phones), AnimateRules);
        return [.. animation.ToTimeline()];

        ContinuousTimestamp<MouthShape> AnimateRules(ContinuousTimestamp<ShapeInfo> rules)
        {
            var shapes = timing.OptimizeTiming(EndExtender.ExtendEnding(RoughAnimator.AnimateRough(rules)));
            PauseOptimizer.AnimatePauses(shapes);
            TweeningOptimizer.InsertTweens(shapes);
            return AnimatingUtilities.ConvertToTargetShapeSet(shapes, targetShapeSet);
        }
    }
}
