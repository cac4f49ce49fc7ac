using System.Numerics;
using System.Runtime.InteropServices;

namespace Zorv.Engine;

/// <summary>
/// Up to four curves as one, cut at the keys of all: a figure has two hundred curves, and their keys lie all over the memory. A piece holds
/// four numbers for each curve, side by side.
/// </summary>
internal sealed class TrackCurve
{
    private readonly float[] times;
    private readonly Vector4[] pieces;
    private readonly Vector4 first, last;

    private TrackCurve(Curve[] curves)
    {
        times = TimesOf(curves);
        pieces = new Vector4[(times.Length - 1) * 4];
        var numbers = MemoryMarshal.Cast<Vector4, float>(pieces.AsSpan());
        Span<float> ends = stackalloc float[8];
        for (var i = 0; i < 4; i++)
        {
            // As where one number stands for all.
            var keys = curves[i < curves.Length ? i : 0].KeySpan;
            ends[i] = keys[0].Value;
            ends[4 + i] = keys[^1].Value;
            var key = 0;
            for (var piece = 0; piece < times.Length - 1; piece++)
            {
                while (key < keys.Length - 1 && keys[key + 1].Time <= times[piece])
                    key++;
                Cut(keys, key, times[piece], numbers[(piece * 16 + i)..]);
            }
        }
        first = new Vector4(ends);
        last = new Vector4(ends[4..]);
    }

    /// <summary>Of all keys; mostly the curves of a track share them.</summary>
    private static float[] TimesOf(Curve[] curves)
    {
        var most = 0;
        foreach (var curve in curves)
            most += curve.KeySpan.Length;
        var found = new float[most];
        var count = 0;
        foreach (var curve in curves)
            foreach (ref readonly var key in curve.KeySpan)
                found[count++] = key.Time;
        Array.Sort(found);
        count = 1;
        for (var i = 1; i < most; i++)
            if (found[i] != found[count - 1])
                found[count++] = found[i];
        return found[..count];
    }

    /// <summary>Null for curves that repeat by themselves.</summary>
    public static TrackCurve? Of(Curve[] curves) =>
        curves.Length is > 0 and <= 4 && Array.TrueForAll(curves, static curve => curve.Wrap == WrapMode.Hold && curve.KeySpan.Length > 0)
        ? new TrackCurve(curves) : null;

    /// <summary>`piece` is where the caller was last: time mostly moves on a little.</summary>
    public Vector4 At(float time, ref int piece)
    {
        var starts = times;
        if (time <= starts[0])
            return first;
        if (time >= starts[^1])
            return last;
        var i = piece;
        if (starts[i] > time)
            i = 0;
        while (starts[i + 1] <= time)
            i++;
        piece = i;
        var since = time - starts[i];
        var numbers = pieces.AsSpan(i * 4, 4);
        return ((numbers[0] * since + numbers[1]) * since + numbers[2]) * since + numbers[3];
    }

    /// <summary>
    /// Every fourth number, from the factor of time's third power down to the constant. Time counts from `from`, which lies behind `key`.
    /// </summary>
    private static void Cut(ReadOnlySpan<CurveKey> keys, int key, float from, Span<float> numbers)
    {
        ref readonly var a = ref keys[key];
        numbers[12] = a.Value;
        if (key == keys.Length - 1 || from < a.Time)
            return;
        ref readonly var b = ref keys[key + 1];
        if (float.IsInfinity(a.OutSlope) || float.IsInfinity(b.InSlope))
            return;
        double span = (double)b.Time - a.Time, rise = ((double)b.Value - a.Value) / span;
        var third = (a.OutSlope + (double)b.InSlope - 2 * rise) / (span * span);
        var second = (3 * rise - 2.0 * a.OutSlope - b.InSlope) / span;
        // The same curve, seen from a later start.
        var late = (double)from - a.Time;
        numbers[0] = (float)third;
        numbers[4] = (float)(second + 3 * third * late);
        numbers[8] = (float)(a.OutSlope + (2 * second + 3 * third * late) * late);
        numbers[12] = (float)(a.Value + (a.OutSlope + (second + third * late) * late) * late);
    }
}
