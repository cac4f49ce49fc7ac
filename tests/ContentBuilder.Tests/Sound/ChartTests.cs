/*
 * Renders a song to an Ogg file, reads it back, finds the moments at which its sound rises, and
 * compares them with the times of the notes in its charts. Record supplies the samples, Beginnings
 * compares spectra made by Transform and returns seconds, and Heads picks the notes that should
 * have a sound of their own. The recording is analysed once per song, and its charts are checked
 * against that one list. A chart fails when more than a twentieth of those notes have no beginning
 * within Near seconds.
 */
using System.Globalization;
using System.Numerics;
using NVorbis;
using Zorv.Data;

namespace Zorv.ContentBuilder.Tests;

/// <summary>Charts beside their music, as it is heard: where a finger is asked for, a sound begins.</summary>
public class ChartTests
{
    /// <summary>
    /// Both count samples. Transform needs Window to be a power of two; neighbouring frames start
    /// Hop apart and so share 896 samples.
    /// </summary>
    private const int Window = 1024, Hop = 128;

    /// <summary>Seconds.</summary>
    private const double Near = 0.03;

    /// <summary>
    /// The test builds the path again from this name, so Song.Name has to equal the file's name
    /// without its extension.
    /// </summary>
    public static TheoryData<string> Songs => [.. Music.Files.Select(static file => new Song(file)).Where(static song => song.Charts.Count > 0)
        .Select(static song => song.Name)];

    [Theory]
    [MemberData(nameof(Songs))]
    public void Notes_lie_where_sounds_begin(string name)
    {
        var song = new Song(Path.Combine(Sources.Content, "sound", $"{name}.song"));
        var beginnings = Beginnings(Record(song));
        var faults = new List<string>();
        foreach (var (chart, data) in Charts.Of(song))
        {
            // Positions count beats: at tempo 120, position 6 lies at 3 s.
            var times = Heads(data).Select(note => note.TimePosition * 60d / song.Tempo).ToList();
            var far = times.Where(time => !IsNear(beginnings, time)).ToList();
            // Between the notes, far less begins: else any chart would pass.
            var beside = times.Count(time => IsNear(beginnings, time + 0.055));
            Console.WriteLine(string.Create(CultureInfo.InvariantCulture,
                $"{chart}: {times.Count - far.Count} of {times.Count} notes lie within 30 ms of a beginning, {beside} when played 55 ms late"));
            // The division is whole: up to 19 notes none may be far, while of 100 notes 5 may and
            // a sixth fails.
            if (far.Count > times.Count / 20)
                faults.Add($"{chart}: nothing begins at {string.Join(", ", far.Select(time =>
                    $"bar {(int)(time * song.Tempo / 240) + 1} ({time.ToString("0.00", CultureInfo.InvariantCulture)} s)"))}");
        }
        Assert.True(faults.Count == 0, string.Join("\n", faults));
    }

    private static bool IsNear(List<double> beginnings, double time) => beginnings.Exists(begun => Math.Abs(begun - time) <= Near);

    /// <summary>What a finger begins; what lies on a hold or ends it is no sound of its own.</summary>
    private static IEnumerable<MinigameNoteData> Heads(MinigameBeatmapData data)
    {
        // A hold's first note is yielded and sets the flag; the notes after it are skipped up to
        // and including the one that clears it. This relies on the list being in playing order.
        var isHeld = false;
        foreach (var note in data.NoteList)
        {
            if (!isHeld)
                yield return note;
            isHeld = note.Type != NoteType.Normal && note.Property == NoteProperty.Normal;
        }
    }

    /// <summary>The file that is delivered, read back.</summary>
    private static float[] Record(Song song)
    {
        var folder = Directory.CreateTempSubdirectory("zorv-chart-").FullName;
        try
        {
            Music.Write(new Output(folder), Path.Combine(Sources.Content, "sound", $"{song.Name}.song"));
            // Single throws unless exactly one Ogg file was written. The reader is closed on
            // leaving the try block, before the folder is deleted.
            using var reader = new VorbisReader(Directory.EnumerateFiles(folder, "*.ogg", SearchOption.AllDirectories).Single());
            // TotalSamples counts one channel, and the buffer holds left and right in turn.
            var both = new float[reader.TotalSamples * 2];
            for (var at = 0; at < both.Length;)
            {
                var read = reader.ReadSamples(both, at, Math.Min(8192, both.Length - at));
                if (read == 0)
                    break;
                at += read;
            }
            return [.. Enumerable.Range(0, both.Length / 2).Select(i => both[2 * i] + both[2 * i + 1])];
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }
    }

    /// <summary>Seconds at which new tones rise: where the spectrum grows more than around it.</summary>
    private static List<double> Beginnings(float[] samples)
    {
        var frames = (samples.Length - Window) / Hop;
        var rise = new float[frames];
        var shape = Enumerable.Range(0, Window).Select(static i => 0.5f - 0.5f * MathF.Cos(2 * MathF.PI * i / Window)).ToArray();
        var spectra = new float[frames][];
        // Each frame writes its own slot of spectra and only reads what is shared, so no lock is
        // needed.
        Parallel.For(0, frames, new() { MaxDegreeOfParallelism = 2 }, frame =>
        {
            var wave = new Complex[Window];
            for (var i = 0; i < Window; i++)
                wave[i] = samples[frame * Hop + i] * shape[i];
            Transform(wave);
            // Bin 0, the constant part, is left out. The logarithm keeps loud bins from drowning
            // the rise of quiet ones.
            spectra[frame] = [.. Enumerable.Range(1, Window / 2).Select(i => MathF.Log(1 + 10 * (float)wave[i].Magnitude))];
        });
        const int before = 4;
        // Only growth counts, against the frame 512 samples earlier, so a tone that fades cannot
        // cancel one that starts.
        for (var frame = before; frame < frames; frame++)
            for (var i = 0; i < Window / 2; i++)
                rise[frame] += Math.Max(0, spectra[frame][i] - spectra[frame - before][i]);
        const int close = 8, around = 50;
        var found = new List<double>();
        // The first and last 50 frames are not searched, which keeps both spans below inside the
        // array.
        for (var frame = around; frame < frames - around; frame++)
        {
            var here = rise[frame];
            // A beginning is the highest rise within 8 frames either way and stands clear of the
            // mean over 50. Its time is midway between the centres of the two windows compared:
            // frame 100 gives sample 12800 + 512 - 256 = 13056.
            if (here >= rise.AsSpan(frame - close, 2 * close + 1).ToArray().Max()
                && here > 1.25f * rise.AsSpan(frame - around, 2 * around + 1).ToArray().Average() + 1)
                found.Add((frame * Hop + Window / 2d - before * Hop / 2d) / Track.Rate);
        }
        return found;
    }

    /// <summary>
    /// Fourier transform in place, without scaling; the length must be a power of two.
    /// </summary>
    private static void Transform(Complex[] wave)
    {
        // Puts the values in bit-reversed order, with j counting in mirrored bits: of 8 values, 1
        // swaps with 4 and 3 with 6. The test i < j keeps a pair from being swapped back.
        for (int i = 1, j = 0; i < wave.Length; i++)
        {
            var bit = wave.Length >> 1;
            for (; (j & bit) != 0; bit >>= 1)
                j ^= bit;
            j ^= bit;
            if (i < j)
                (wave[i], wave[j]) = (wave[j], wave[i]);
        }
        // Joins neighbouring transforms of half the length into one, doubling until the whole
        // array is a single transform.
        for (var length = 2; length <= wave.Length; length <<= 1)
        {
            var turn = Complex.FromPolarCoordinates(1, -2 * Math.PI / length);
            for (var start = 0; start < wave.Length; start += length)
            {
                var factor = Complex.One;
                for (var i = 0; i < length / 2; i++)
                {
                    var (even, odd) = (wave[start + i], wave[start + i + length / 2] * factor);
                    wave[start + i] = even + odd;
                    wave[start + i + length / 2] = even - odd;
                    factor *= turn;
                }
            }
        }
    }
}
