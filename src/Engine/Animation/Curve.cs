/*
 * Holds a value over time as keys sorted by time, and samples it with a cubic between each two
 * neighbours. The factories differ only in the slopes they give the keys; `At` wraps the time,
 * finds the segment and evaluates it. The JSON converter uses `Linear` both ways: to see which
 * keys can be written without slopes, and to work those slopes out again on reading.
 */
using System.Globalization;
using Newtonsoft.Json;

namespace Zorv.Engine;

/// <summary>
/// Curves store these names in their JSON, so renaming one breaks existing text.
/// </summary>
public enum WrapMode
{
    /// <summary>Ends at its length.</summary>
    Once,
    Loop,
    PingPong,

    /// <summary>Stays at its last moment and never ends by itself.</summary>
    Hold,
}

/// <summary>A slope of infinity on either side of a segment makes it a step.</summary>
public readonly record struct CurveKey(float Time, float Value, float InSlope = 0, float OutSlope = 0);

/// <summary>
/// A value over time, smooth between its keys. In text a key is [time, value] where the curve runs straight to its
/// neighbours, else [time, value, slope in, slope out].
/// </summary>
[JsonConverter(typeof(CurveConverter))]
public sealed class Curve
{
    /// <summary>
    /// Sorted by time and replaced as a whole by `Add`, so a list or span taken earlier keeps
    /// showing the old keys.
    /// </summary>
    private CurveKey[] keys;
    /// <summary>
    /// The segment found last. It is only a hint that `At` checks before use, so it needn't be
    /// reset when keys are added.
    /// </summary>
    private int last;

    public Curve(params CurveKey[] keys) => this.keys = Sorted(keys);

    public IReadOnlyList<CurveKey> Keys => keys;

    internal ReadOnlySpan<CurveKey> KeySpan => keys;

    public WrapMode Wrap { get; set; } = WrapMode.Hold;

    public float Start => keys.Length == 0 ? 0 : keys[0].Time;

    public float End => keys.Length == 0 ? 0 : keys[^1].Time;

    public static Curve Constant(float value) => new(new CurveKey(0, value));

    /// <summary>Straight lines through the points.</summary>
    public static Curve Linear(params (float Time, float Value)[] points)
    {
        // Sorted first, because a slope is taken from the neighbours in time. For (0, 0), (2, 4)
        // and (3, 4) the middle key gets slope 2 in and 0 out.
        var sorted = points.OrderBy(static point => point.Time).ToArray();
        return new Curve([.. sorted.Select((point, i) => new CurveKey(point.Time, point.Value, Slope(i - 1), Slope(i)))]);

        // Gives 0 beyond either end, and for two points at the same time, where the division would
        // fail.
        float Slope(int from) => from < 0 || from + 1 >= sorted.Length || sorted[from + 1].Time <= sorted[from].Time
            ? 0 : (sorted[from + 1].Value - sorted[from].Value) / (sorted[from + 1].Time - sorted[from].Time);
    }

    /// <summary>Flat at every point, soft between them.</summary>
    public static Curve Smooth(params (float Time, float Value)[] points) =>
        new([.. points.Select(static point => new CurveKey(point.Time, point.Value))]);

    /// <summary>Jumps at every point.</summary>
    public static Curve Steps(params (float Time, float Value)[] points) =>
        new([.. points.Select(static point => new CurveKey(point.Time, point.Value, float.PositiveInfinity, float.PositiveInfinity))]);

    public void Add(CurveKey key) => keys = Sorted([.. keys, key]);

    public float At(float time)
    {
        var count = keys.Length;
        if (count == 0)
            return 0;
        if (count == 1)
            return keys[0].Value;
        // Wrapping counts from the first key, which needn't lie at 0.
        time = Start + Clips.Wrap(time - Start, End - Start, Wrap);
        if (time <= keys[0].Time)
            return keys[0].Value;
        if (time >= keys[count - 1].Time)
            return keys[count - 1].Value;
        // Time mostly moves on a little, so the last segment or the next is the likely one.
        var i = last;
        // Time has gone back, or the hint points at the last key, where no segment starts.
        if (i >= count - 1 || keys[i].Time > time)
            i = 0;
        // Stops before the end of the array, since `time` is below the last key's here. It also
        // passes over keys of equal time, so `span` is above 0 and the later of two such keys
        // wins.
        while (keys[i + 1].Time <= time)
            i++;
        last = i;
        ref readonly var a = ref keys[i];
        ref readonly var b = ref keys[i + 1];
        var span = b.Time - a.Time;
        // Must come before the cubic, where an infinite slope would give infinity or NaN. The
        // value holds until the next key's time.
        if (float.IsInfinity(a.OutSlope) || float.IsInfinity(b.InSlope))
            return a.Value;
        var t = (time - a.Time) / span;
        var (t2, t3) = (t * t, t * t * t);
        // A cubic Hermite curve. Slopes are per unit of time, so `span` scales them to the
        // segment. From (0, 0) to (2, 4) at time 0.5, flat slopes give 0.625 and slopes of 2 give
        // 1, the straight line.
        return (2 * t3 - 3 * t2 + 1) * a.Value + (t3 - 2 * t2 + t) * span * a.OutSlope
            + (3 * t2 - 2 * t3) * b.Value + (t3 - t2) * span * b.InSlope;
    }

    /// <summary>
    /// Makes a new array. The sort is stable, so keys of equal time stay in the given order, which
    /// the converter relies on.
    /// </summary>
    private static CurveKey[] Sorted(CurveKey[] keys) => [.. keys.OrderBy(static key => key.Time)];

    private sealed class CurveConverter : JsonConverter<Curve>
    {
        public override void WriteJson(JsonWriter writer, Curve? curve, JsonSerializer serializer)
        {
            var straight = Linear([.. curve!.keys.Select(static key => (key.Time, key.Value))]);
            writer.WriteStartArray();
            // Left out for `Hold`, which the reader assumes when there is no name.
            if (curve.Wrap != WrapMode.Hold)
                writer.WriteValue(curve.Wrap.ToString());
            for (var i = 0; i < curve.keys.Length; i++)
            {
                var key = curve.keys[i];
                // Compares all four numbers exactly; the short form is used only if `Linear` would
                // give the very same key back.
                float[] numbers = key == straight.keys[i] ? [key.Time, key.Value] : [key.Time, key.Value, key.InSlope, key.OutSlope];
                serializer.Serialize(writer, numbers);
            }
            writer.WriteEndArray();
        }

        public override Curve ReadJson(JsonReader reader, Type type, Curve? existing, bool hasExisting, JsonSerializer serializer)
        {
            // Figures bring thousands of keys, so they are taken straight from the text.
            var keys = new List<CurveKey>();
            var wrap = WrapMode.Hold;
            var hasSlopes = new List<bool>();
            while (reader.Read() && reader.TokenType != JsonToken.EndArray)
            {
                // A name counts only before the first key; later on it fails as a malformed key.
                if (reader.TokenType == JsonToken.String && keys.Count == 0)
                {
                    wrap = Enum.Parse<WrapMode>((string)reader.Value!);
                    continue;
                }
                var (key, count) = ReadKey(reader);
                keys.Add(key);
                hasSlopes.Add(count == 4);
            }
            // Computed over all keys, because a short key's slopes depend on its neighbours even
            // where those bring their own.
            var straight = hasSlopes.Contains(false) ? Linear([.. keys.Select(static key => (key.Time, key.Value))]) : null;
            // The text may be out of order while `straight` is sorted. `from` is the place in the
            // text and `i` the rank in time, so each short key finds its counterpart.
            var order = Enumerable.Range(0, keys.Count).OrderBy(i => keys[i].Time);
            return new Curve([.. order.Select((from, i) => hasSlopes[from] ? keys[from] : straight!.keys[i])]) { Wrap = wrap };
        }

        private static (CurveKey Key, int Count) ReadKey(JsonReader reader)
        {
            Span<float> numbers = stackalloc float[4];
            // Goes on counting past four without storing, so a key with too many numbers is
            // refused and not cut short.
            var count = 0;
            if (reader.TokenType == JsonToken.StartArray)
                for (; reader.Read() && reader.TokenType != JsonToken.EndArray; count++)
                    if (count < numbers.Length)
                        numbers[count] = Convert.ToSingle(reader.Value, CultureInfo.InvariantCulture);
            return count is 2 or 4 ? (new CurveKey(numbers[0], numbers[1], numbers[2], numbers[3]), count)
                : throw new JsonSerializationException($"A key has two or four numbers at {reader.Path}");
        }
    }
}
