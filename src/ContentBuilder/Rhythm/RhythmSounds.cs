/*
 * Makes the rhythm sounds as short tracks and hands them, each with its name, to a single
 * Ogg.Write call. Bursts, drums and notes come from Sounds, while the held hum and the metronome
 * are computed here sample by sample. Normal comes last on each track, so its number sets how loud
 * a sound is beside the others.
 */
namespace Zorv.ContentBuilder;

/// <summary>What hits sound like over the music, and the metronome by which players measure themselves.</summary>
public static class RhythmSounds
{
    private const string Folder = "Audio/SFX_Rhythm/";
    private const int Rate = Track.Rate;

    public static void Write(Output output) => Ogg.Write(output,
    [
        (Folder + "EmptyHit", Sounds.Burst(0.06f, 1500, 900, 90, 90, 0.25f, 130, 0.4f, 0.7f, 0.2f, 0).Normal(0.22f)),
        (Folder + "SingleHit", Drum(330, 190, 0.5f).Normal(0.66f)),
        (Folder + "DoubleHit", Sounds.Join(Drum(250, 120, 0.8f), Drum(420, 260, 0.5f), 0.004f).Normal(0.8f)),
        (Folder + "FlickHit", Sounds.Join(Drum(360, 240, 0.4f), Sounds.Notes("bell", 0.4f, (88, 0, 0.05f, 0.5f), (95, 0.03f, 0.1f, 0.5f)), 0)
            .Normal(0.66f)),
        (Folder + "LongHit", Hum().Normal(0.16f)),
        (Folder + "TapRight", Sounds.Notes("vibes", 0.3f, (88, 0, 0.06f, 0.5f)).Normal(0.6f)),
        (Folder + "TapWrong", Sounds.Notes("epiano", 0.25f, (57, 0, 0.08f, 0.6f)).Normal(0.5f)),
        (Folder + "Metronome", Metronome().Normal(0.7f)),
    ]);

    private static Track Drum(float from, float to, float noise) => Sounds.Burst(0.16f, from, to, 60, 34, 0.9f, 70, noise, 0.75f, 0.12f, 0.12f);

    /// <summary>Whole waves only, so that it goes round without a seam.</summary>
    private static Track Hum()
    {
        // Half a second holds 220, 330 and 440 waves of the three tones and 4 of the slow swell,
        // so the end meets the beginning. Another length or pitch has to keep these counts whole.
        var track = new Track(Rate / 2);
        var pen = track.At(0);
        for (var i = 0; i < track.Length; i++)
        {
            var t = i / (float)Rate * MathF.Tau;
            pen.Put((MathF.Sin(t * 440) + 0.5f * MathF.Sin(t * 660) + 0.3f * MathF.Sin(t * 880)) * (0.75f + 0.25f * MathF.Sin(t * 8)));
        }
        return track;
    }

    /// <summary>Two seconds to the sample, whose last quarter begins with the beat.</summary>
    private static Track Metronome()
    {
        var track = new Track(2 * Rate);
        foreach (var (at, pitch, gain) in new[] { (0f, 900f, 0.35f), (0.5f, 900, 0.35f), (1, 900, 0.35f), (1.5f, 1760, 1) })
        {
            var pen = track.At((int)(at * Rate));
            // A tick lasts an eighth of a second, by when its decay has fallen to exp(-4.75),
            // below 1 %. The last one starts at 1.5 s and ends at 1.625, well inside the track.
            for (var i = 0; i < Rate / 8; i++)
            {
                var t = i / (float)Rate;
                pen.Put(MathF.Sin(t * pitch * MathF.Tau) * MathF.Exp(-t * 38) * gain);
            }
        }
        return track;
    }
}
