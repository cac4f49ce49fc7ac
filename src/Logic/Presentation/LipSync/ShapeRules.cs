/*
 * Lays out over time which mouth shapes are allowed, from the phones and their durations.
 * `GetShapeRules` fills the whole range with rest, then asks for the rules of each phone in turn,
 * shifts them from phone time to clip time and inserts them. A phone gives one rule, or two if it
 * is a diphthong or a plosive. Phones must come in order of time, because a plosive's first rule
 * reaches back over the phone before it and has to be inserted after that one.
 */
namespace Zorv.LipSync;

/// <summary>What may be shown while a phone is spoken.</summary>
public readonly record struct ShapeInfo(ShapeSet Shapes, string Phone);

/// <summary>First stage: which mouth shapes each phone allows, and when.</summary>
public static class ShapeRules
{
    private const double diphthongBlendRate = 0.6;
    private const int minPlosiveOcclusion = 5;
    private const int maxPlosiveOcclusion = 12;
    private const int LongestFlexibleL = 19;

    /// <summary>`phoneTimeline` is sorted. Silence between phones allows only the resting mouth.</summary>
    public static ContinuousTimestamp<ShapeInfo> GetShapeRules(Timeline<string> phoneTimeline)
    {
        // Gaps become phones named "X", so a silence also counts as the previous phone when a
        // plosive's closure is measured.
        var phones = phoneTimeline.ToContinuousTimestamp("X");
        var rules = new ContinuousTimestamp<ShapeInfo>(phones.TimeBound, new ShapeInfo(new ShapeSet(MouthShape.X), ""));
        var prevDuration = 0;
        foreach (var phone in phones)
        {
            foreach (var rule in GetMouthShapeRule(phone.Value, phone.Duration, prevDuration).ShiftTime(phone.BeginTime))
                rules.Insert(rule);
            prevDuration = phone.Duration;
        }
        return rules;
    }

    /// <summary>
    /// The rule keeps the full phone text even when only its first letter decided the shapes.
    /// </summary>
    public static Timeline<ShapeInfo> GetMouthShapeRule(string phone, int durationCentiSecond, int prevDurationCentiSecond) =>
        GetPossibleMouthShapeSets(phone, durationCentiSecond, prevDurationCentiSecond).Map(shapes => new ShapeInfo(shapes, phone));

    /// <summary>Times count from the phone's begin. An unknown phone of several letters is taken for its first one.</summary>
    public static Timeline<ShapeSet> GetPossibleMouthShapeSets(string phone, int duration, int prevDuration)
    {
        switch (phone)
        {
            case "a": return Single(Set(MouthShape.D));
            case "i" or "U" or "I": return Single(Set(MouthShape.B));
            case "u" or "w": return Single(Set(MouthShape.F));
            case "e": return Single(Set(MouthShape.C));
            case "o": return Single(Set(MouthShape.E));
            case "oe": return Diphthong(Set(MouthShape.E), Set(MouthShape.C));
            case "ei": return Diphthong(Set(MouthShape.C), Set(MouthShape.B));
            case "N": return Single(Set(MouthShape.B, MouthShape.C, MouthShape.E, MouthShape.F));
            case "X": return Single(Set(MouthShape.X));
            case "m": return Single(Set(MouthShape.A));
            case "n": return Single(Set(MouthShape.B, MouthShape.C, MouthShape.F, MouthShape.H));
            case "l":
                // Up to a duration of 19 the shape can follow its neighbours; from 20 on only H is
                // left.
                return Single(duration <= LongestFlexibleL ? Set(MouthShape.B, MouthShape.E, MouthShape.F, MouthShape.H)
                    : Set(MouthShape.H));
            case "r": return Single(Set(MouthShape.B, MouthShape.E, MouthShape.F));
            case "y": return Single(Set(MouthShape.B, MouthShape.C, MouthShape.F));
            case "f" or "v": return Single(Set(MouthShape.G));
            case "h": return Single(MouthShapeExtensions.allShapes);
            case "s" or "z" or "ts" or "tz" or "ch" or "j" or "cl": return Single(Set(MouthShape.B, MouthShape.F));
            case "p" or "b": return Plosive(Set(MouthShape.A), MouthShapeExtensions.allShapes);
            case "t" or "d": return Plosive(Set(MouthShape.B, MouthShape.F), MouthShapeExtensions.openShapes);
            case "k" or "g" or "c":
                return Plosive(Set(MouthShape.B, MouthShape.C, MouthShape.E, MouthShape.F, MouthShape.H), MouthShapeExtensions.openShapes);
        }
        // Reached when no case matches: "ky" is looked up again as "k". One letter is the shortest
        // form, so an unknown single letter or an empty text ends in the exception.
        return phone.Length >= 2 ? GetPossibleMouthShapeSets(phone[..1], duration, prevDuration)
            : throw new ArgumentException("Invalid phone: " + phone);

        // Makes a new object at each call. As sets are equal only by identity, two neighbouring
        // "a" phones stay two rules and can be counted and changed one by one.
        static ShapeSet Set(params MouthShape[] shapes) => new(shapes);

        Timeline<ShapeSet> Single(ShapeSet shapes) => new(new TimedValue<ShapeSet>(0, duration, shapes));

        Timeline<ShapeSet> Diphthong(ShapeSet first, ShapeSet second)
        {
            // Cut down to a whole unit: a duration of 12 gives 7, so the first set holds for 0 to
            // 7 and the second for 7 to 12.
            var split = (int)(duration * diphthongBlendRate);
            return new([new(0, split, first), new(split, duration, second)]);
        }

        // The lips close before the sound, over the end of the phone before it.
        Timeline<ShapeSet> Plosive(ShapeSet first, ShapeSet second)
        {
            // Half of the previous phone, kept within 5 and 12: a previous duration of 16 gives 8,
            // 4 gives 5 and 30 gives 12. The negative begin puts this rule before the phone
            // itself.
            var occlusion = Math.Clamp(prevDuration / 2, minPlosiveOcclusion, maxPlosiveOcclusion);
            return new([new(-occlusion, 0, first), new(0, duration, second)]);
        }
    }
}
