namespace Zorv.ContentBuilder;

/// <summary>Stereo samples, 44,100 a second. Sounds that run past the end of a loop go on at its beginning.</summary>
public sealed class Track(int length, bool isLoop = false)
{
    public const int Rate = 44100;

    public float[] Left { get; } = new float[length];
    public float[] Right { get; } = new float[length];
    public int Length => length;
    public bool IsLoop => isLoop;

    /// <summary>Writes one sound from a place on; pan goes from -1 (left) to 1.</summary>
    public Pen At(int start, float pan = 0) => new(this, start, pan);

    public ref struct Pen(Track track, int start, float pan)
    {
        private readonly Span<float> left = track.Left, right = track.Right;
        private readonly bool isLoop = track.IsLoop;
        private readonly float toLeft = 1 - MathF.Max(0, pan), toRight = 1 + MathF.Min(0, pan);
        private int at = track.IsLoop ? start % track.Length : start;

        public void Put(float value)
        {
            if (at >= left.Length)
            {
                if (!isLoop)
                    return;
                at = 0;
            }
            left[at] += value * toLeft;
            right[at++] += value * toRight;
        }
    }

    public void Add(Track other, float gain, int start = 0)
    {
        for (var i = 0; i < other.Length && i + start < length; i++)
        {
            Left[i + start] += other.Left[i] * gain;
            Right[i + start] += other.Right[i] * gain;
        }
    }

    /// <summary>
    /// A room: eight echoing combs and four diffusers a side. A loop runs through it twice, so that its end rings into its start.
    /// What stands in `send` instead of this track is heard only through the room.
    /// </summary>
    public Track Reverb(float amount, float size = 0.82f, Track? send = null)
    {
        Parallel.Invoke(() => Room((send ?? this).Left, Left, amount, size, 0), () => Room((send ?? this).Right, Right, amount, size, 23));
        return this;
    }

    private void Room(float[] from, float[] to, float amount, float size, int spread)
    {
        ReadOnlySpan<int> combs = [1116, 1188, 1277, 1356, 1422, 1491, 1557, 1617], passes = [556, 441, 341, 225];
        var wet = new float[from.Length];
        // The room's memory is short: the loop's last four seconds fill it.
        var lead = isLoop ? Math.Min(from.Length, Rate * 4) : 0;
        foreach (var comb in combs)
        {
            var echo = new float[comb + spread];
            float dull = 0;
            var at = 0;
            for (var i = -lead; i < from.Length; i++)
            {
                var old = echo[at];
                dull = old * 0.72f + dull * 0.28f;
                echo[at] = from[i < 0 ? i + from.Length : i] * 0.03f + dull * size + 1e-20f;
                if (++at == echo.Length)
                    at = 0;
                if (i >= 0)
                    wet[i] += old;
            }
        }
        foreach (var pass in passes)
        {
            var echo = new float[pass + spread];
            var at = 0;
            for (var i = -lead; i < wet.Length; i++)
            {
                var old = echo[at];
                var sound = wet[i < 0 ? i + wet.Length : i];
                echo[at] = sound + old * 0.5f;
                if (++at == echo.Length)
                    at = 0;
                if (i >= 0)
                    wet[i] = old - sound;
            }
        }
        for (var i = 0; i < wet.Length; i++)
            to[i] += wet[i] * amount;
    }

    /// <summary>Brings the loudness to a level (root mean square) and rounds off what would clip.</summary>
    public Track Master(float level)
    {
        double sum = 0;
        for (var i = 0; i < length; i++)
            sum += Left[i] * Left[i] + Right[i] * Right[i];
        var gain = level / (float)Math.Sqrt(sum / length / 2 + 1e-12);
        return Peak(gain);
    }

    /// <summary>Brings the highest sample to a level.</summary>
    public Track Normal(float level = 0.8f)
    {
        var high = 1e-6f;
        for (var i = 0; i < length; i++)
            high = MathF.Max(high, MathF.Max(MathF.Abs(Left[i]), MathF.Abs(Right[i])));
        return Peak(level / high);
    }

    private Track Peak(float gain)
    {
        static float Round(float x) =>
            MathF.Abs(x) < 0.7f ? x : MathF.CopySign(0.7f + 0.27f * MathF.Tanh((MathF.Abs(x) - 0.7f) / 0.27f), x);
        for (var i = 0; i < length; i++)
            (Left[i], Right[i]) = (Round(Left[i] * gain), Round(Right[i] * gain));
        return this;
    }
}
