/*
 * Holds a sound either as 16-bit samples or as an encoded Ogg Vorbis file, and gives out readers
 * that deliver it as stereo floats. `FromSamples` and `FromVorbis` check the input and fill
 * exactly one of the two stores, which decides the kind of reader `Open` makes. Each reader has
 * its own state, so one clip can be read at several positions at once. A reader is asked for a
 * frame number and a span to fill, and what lies past the end comes out as zeros.
 */
using NVorbis;

namespace Zorv.Engine;

/// <summary>A recording. Short ones are held as samples; long ones stay encoded and are decoded while they play.</summary>
public sealed class SoundClip : Asset
{
    private readonly short[]? samples;
    private readonly byte[]? encoded;

    private SoundClip(string name, int channels, int rate, long frames, short[]? samples, byte[]? encoded)
    {
        Name = name;
        Channels = channels;
        Rate = rate;
        Frames = frames;
        this.samples = samples;
        this.encoded = encoded;
    }

    public int Channels { get; }

    /// <summary>Frames a second.</summary>
    public int Rate { get; }

    public long Frames { get; }

    /// <summary>Seconds.</summary>
    public float Length => (float)((double)Frames / Rate);

    public bool IsStreamed => encoded != null;

    /// <summary>
    /// The samples are interleaved and the array is kept, not copied. Six samples in two channels
    /// make three frames.
    /// </summary>
    public static SoundClip FromSamples(string name, int channels, int rate, short[] samples) =>
        channels is 1 or 2 && rate > 0 && samples.Length % channels == 0
            ? new(name, channels, rate, samples.Length / channels, samples, null)
            : throw new ArgumentException("A sound has one or two channels of equal length.", nameof(samples));

    /// <summary>Reads an Ogg Vorbis file.</summary>
    public static SoundClip FromVorbis(string name, byte[] file, bool stream = false)
    {
        VorbisReader reader;
        try
        {
            reader = new VorbisReader(new MemoryStream(file, writable: false));
        }
        catch (Exception error) when (error is ArgumentException or InvalidDataException or InvalidOperationException or IOException)
        {
            throw new InvalidDataException($"{name} is no Ogg Vorbis file.", error);
        }
        using (reader)
        {
            if (reader.Channels > 2)
                throw new InvalidDataException($"{name} has {reader.Channels} channels.");
            // The file's array is kept and decoded again by each reader, so it must not change
            // afterwards.
            if (stream)
                return new(name, reader.Channels, reader.SampleRate, reader.TotalSamples, null, file);
            // `TotalSamples` counts frames, hence the factor. It only sizes the list here; the
            // clip's length comes from what was really decoded.
            var all = new List<short>((int)(reader.TotalSamples * reader.Channels));
            var block = new float[8192 * reader.Channels];
            for (int count; (count = reader.ReadSamples(block, 0, block.Length)) > 0;)
                for (var i = 0; i < count; i++)
                    all.Add((short)(Math.Clamp(block[i], -1, 1) * short.MaxValue));
            return new(name, reader.Channels, reader.SampleRate, all.Count / reader.Channels, [.. all], null);
        }
    }

    /// <summary>
    /// The caller owns the reader and disposes it.
    /// </summary>
    internal SoundReader Open() => samples != null ? new SampleReader(samples, Channels) : new StreamReader(encoded!, Channels);

    private sealed class SampleReader(short[] samples, int channels) : SoundReader
    {
        public override void Read(long frame, Span<float> stereo)
        {
            const float scale = 1f / short.MaxValue;
            for (var i = 0; i < stereo.Length; i += 2, frame++)
            {
                var at = frame * channels;
                if (at < 0 || at >= samples.Length)
                {
                    stereo[i] = stereo[i + 1] = 0;
                    continue;
                }
                stereo[i] = samples[at] * scale;
                // In mono this is the same sample again; in stereo it is the one after it.
                stereo[i + 1] = samples[at + channels - 1] * scale;
            }
        }
    }

    /// <summary>Keeps the last frames it decoded, because blocks overlap by a frame or two.</summary>
    private sealed class StreamReader(byte[] file, int channels) : SoundReader
    {
        /// <summary>The decoder loses frames when it seeks to the very start.</summary>
        private const int NearStart = 4096;

        private VorbisReader reader = new(new MemoryStream(file, writable: false));
        private readonly float[] block = new float[1024 * channels];
        /// <summary>
        /// Decoded stereo frames, two floats each: the first is frame `start`, and `count` of them
        /// are valid.
        /// </summary>
        private float[] window = new float[4096 * 2];
        private long start;
        private int count;

        public override void Read(long frame, Span<float> stereo)
        {
            var wanted = stereo.Length / 2;
            // A frame just past the window needs no jump, as the decoder stands there already.
            if (frame < start || frame > start + count)
                Jump(frame);
            var gone = (int)(frame - start);
            // Moves the frames still needed to the front. With `start` 1000, `count` 300 and
            // `frame` 1290, `gone` is 290 and ten frames stay. `CopyTo` copes with the overlap.
            window.AsSpan(gone * 2, (count - gone) * 2).CopyTo(window);
            start = frame;
            count = count - gone;
            // Whole blocks are decoded, so there may be more than wanted; the surplus waits in the
            // window for the next read.
            while (count < wanted)
            {
                var read = reader.ReadSamples(block, 0, block.Length) / channels;
                if (read == 0)
                    break;
                if ((count + read) * 2 > window.Length)
                    Array.Resize(ref window, Math.Max(window.Length * 2, (count + read) * 2));
                for (var i = 0; i < read; i++, count++)
                {
                    window[count * 2] = block[i * channels];
                    window[count * 2 + 1] = block[i * channels + channels - 1];
                }
            }
            var have = Math.Min(wanted, count) * 2;
            window.AsSpan(0, have).CopyTo(stereo);
            stereo[have..].Clear();
        }

        /// <summary>A decoder that has reached its end may never come back from a seek, so a new one takes over.</summary>
        private void Jump(long frame)
        {
            reader.Dispose();
            reader = new VorbisReader(new MemoryStream(file, writable: false));
            start = frame;
            count = 0;
            // Other positions are reached by decoding from the beginning. Past the end, that uses
            // up the decoder, so the read that follows gives silence.
            if (frame >= NearStart && frame < reader.TotalSamples)
            {
                reader.SeekTo(frame);
                return;
            }
            // Decodes and drops what comes before the frame, counted in samples: frame 100 in
            // stereo means 200 of them.
            for (var left = frame * channels; left > 0;)
            {
                var read = reader.ReadSamples(block, 0, (int)Math.Min(block.Length, left));
                if (read == 0)
                    return;
                left -= read;
            }
        }

        public override void Dispose() => reader.Dispose();
    }
}

/// <summary>Gives any part of a clip in stereo; silence beyond its ends.</summary>
internal abstract class SoundReader : IDisposable
{
    /// <summary>
    /// Fills the whole span with left and right in turn, so its length must be even.
    /// </summary>
    public abstract void Read(long frame, Span<float> stereo);

    public virtual void Dispose()
    {
    }
}
