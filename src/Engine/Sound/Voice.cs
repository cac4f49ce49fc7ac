namespace Zorv.Engine;

/// <summary>One playing recording, as the mixer's thread sees it. Guarded by the mixer's lock.</summary>
internal sealed class Voice(SoundClip clip)
{
    private SoundReader? reader;
    private float left, right;
    private bool isNew = true;

    /// <summary>In the clip's own frames.</summary>
    public double Position;
    public double Speed = 1;
    public float LeftGain, RightGain;
    public bool Loop, IsPaused, IsDone;
    public long LoopStart, LoopEnd;

    /// <summary>
    /// Tells which second of the recording belongs to a moment of the steady clock. The voice is silent until that reaches `Position`, and
    /// begins exactly there.
    /// </summary>
    public Func<double, double>? Clock;

    /// <summary>Lower is more important.</summary>
    public int Priority;

    public SoundClip Clip => clip;

    public float Loudness => Math.Max(LeftGain, RightGain);

    private long End => Loop && LoopEnd > 0 && LoopEnd < clip.Frames ? LoopEnd : clip.Frames;

    /// <summary>
    /// Adds `output.Length / 2` frames, of which the first is due at the given moment. Gains glide within the block, so that a change makes
    /// no click.
    /// </summary>
    public void Mix(Span<float> output, Span<float> scratch, double due)
    {
        if (Clock != null)
        {
            var wait = Begin(due);
            if (wait * 2 >= output.Length)
                return;
            output = output[(wait * 2)..];
        }
        var frames = output.Length / 2;
        if (isNew)
        {
            left = LeftGain;
            right = RightGain;
            isNew = false;
        }
        var (leftStep, rightStep) = ((LeftGain - left) / frames, (RightGain - right) / frames);
        var step = Speed * clip.Rate / SoundOutput.Rate;
        for (var done = 0; done < frames && !IsDone;)
        {
            if (!(step > 0))
                break;
            var end = End;
            var count = (int)Math.Min(frames - done, Math.Max(1, Math.Ceiling((end - Position) / step)));
            var first = (long)Position;
            count = Math.Min(count, Math.Max(1, (int)((scratch.Length / 2 - 2) / step)));
            var start = Position - first;
            // Worked out as each place below is: a sum of steps would round otherwise and read beyond the end.
            var needed = (int)(start + (count - 1) * step) + 2;
            var source = scratch[..(needed * 2)];
            (reader ??= clip.Open()).Read(first, source);
            for (var i = 0; i < count; i++, done++)
            {
                var at = start + i * step;
                var index = (int)at * 2;
                var share = (float)(at - (int)at);
                left += leftStep;
                right += rightStep;
                output[done * 2] += (source[index] + (source[index + 2] - source[index]) * share) * left;
                output[done * 2 + 1] += (source[index + 1] + (source[index + 3] - source[index + 1]) * share) * right;
            }
            Position += count * step;
            Turn(end);
        }
        left = LeftGain;
        right = RightGain;
    }

    /// <summary>How many frames are left until the clock reaches the voice's place. From then on it goes by itself.</summary>
    private int Begin(double due)
    {
        var place = Clock!(due) * clip.Rate;
        var wait = (Position - place) / clip.Rate * SoundOutput.Rate;
        if (wait > SoundOutput.BlockFrames)
            return SoundOutput.BlockFrames;
        Position = Math.Max(Position, place);
        Clock = wait < SoundOutput.BlockFrames ? null : Clock;
        return (int)Math.Max(0, Math.Round(wait));
    }

    /// <summary>Time goes on without sound.</summary>
    public void Skip(int frames, double due)
    {
        if (Clock != null && Begin(due) > 0)
            return;
        Position += frames * Speed * clip.Rate / SoundOutput.Rate;
        Turn(End);
        isNew = true;
    }

    public void Close()
    {
        reader?.Dispose();
        reader = null;
    }

    private void Turn(long end)
    {
        if (Position < end)
            return;
        var start = Math.Min(LoopStart, end - 1);
        if (Loop && end > 0)
            Position = start + (Position - end) % (end - start);
        else
        {
            IsDone = true;
            Position = end;
        }
    }
}
