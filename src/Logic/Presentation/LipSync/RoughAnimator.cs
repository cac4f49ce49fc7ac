/*
 * Turns rules, which may allow several shapes, into one shape per rule. `AnimateRough` goes
 * forward in time and carries a reference shape from rule to rule, and `GetClosestMouthShape`
 * picks the allowed shape nearest to it. At a vowel with a single allowed shape, `Anticipate`
 * walks back and rewrites the shapes just before it.
 */
namespace Zorv.LipSync;

/// <summary>Second stage: one shape for each rule, as close as possible to the one before; vowels are prepared ahead of time.</summary>
public static class RoughAnimator
{
    private const int maxAnticipationDuration = 25;

    /// <summary>For each shape all shapes, the most similar first.</summary>
    private static readonly Dictionary<MouthShape, MouthShape[]> closeOrderDictionary =
        new[] { "AXGBCHEDF", "BGAXCHEDF", "CHBGDAXEF", "DCHBGAXEF", "ECHBGAXDF", "FBGAXCHED", "GBCHAXEDF", "HCBGDAXEF", "XAGBCHEDF" }
            .ToDictionary(static row => MouthShapeExtensions.FromChar(row[0]), static row => row.Select(MouthShapeExtensions.FromChar)
                .ToArray());

    public static MouthShape GetClosestMouthShape(MouthShape reference, ShapeSet shapes)
    {
        // A row begins with its own key, so the reference itself wins where it is allowed. From X
        // with B and F allowed, the row XAGBCHEDF gives B.
        foreach (var shape in closeOrderDictionary[reference])
            if (shapes.Contains(shape))
                return shape;
        throw new ArgumentException("Cannot select from empty set of shapes");
    }

    public static ContinuousTimestamp<MouthShape> AnimateRough(ContinuousTimestamp<ShapeInfo> shapeRules)
    {
        var animation = new ContinuousTimestamp<MouthShape>(shapeRules.TimeBound, MouthShape.X);
        var reference = MouthShape.X;
        var lastAnticipated = -1;
        for (var i = 0; i < shapeRules.Count; i++)
        {
            var rule = shapeRules[i];
            var chosen = GetClosestMouthShape(reference, rule.Value.Shapes);
            animation.Insert(new(rule.TimeRange, chosen));
            if (!AnimatingUtilities.IsVowel(rule.Value.Phone) || rule.Value.Shapes.Count != 1)
            {
                // The next rule is compared with the relaxed form of this shape; only a fixed
                // vowel passes its shape on unrelaxed.
                reference = AnimatingUtilities.GetRelaxedMouthShape(chosen);
                continue;
            }
            Anticipate(i, chosen);
            lastAnticipated = rule.BeginTime;
            reference = chosen;
        }
        return animation;

        void Anticipate(int index, MouthShape vowel)
        {
            var begin = shapeRules[index].BeginTime;
            var shape = vowel;
            for (var j = index; j >= 0; j--)
            {
                var rule = shapeRules[j];
                // Stops at the last anticipated vowel, so that its own shape isn't overwritten,
                // and at rules that begin more than 25 before this one.
                if (rule.BeginTime == lastAnticipated || begin - rule.BeginTime > maxAnticipationDuration)
                    return;
                shape = GetClosestMouthShape(shape, rule.Value.Shapes);
                animation.Insert(new(rule.TimeRange, shape));
                // Checked after the insert: the first shape that differs in basic form is still
                // written, then the walk ends.
                if (shape.ToBasicShape() != vowel.ToBasicShape())
                    return;
            }
        }
    }
}
