/*
 * Computes the samples of notes and drum hits and puts them on a Track through pens from track.At.
 * Play turns a note number into a pitch and hands it, by voice name, to Struck, Tines, Piano,
 * Plucked or Held; Drum makes its kinds in one loop. The wave tables are the only shared state and
 * are just read once filled, so calls for different tracks can run at the same time, as Song does.
 * Noise comes from a Random seeded from the arguments, so the same call gives the same samples.
 */
namespace Zorv.ContentBuilder;

/// <summary>Soft voices for music, each a few waves with their own way of swelling and fading.</summary>
public static class Instruments
{
    private const int Rate = Track.Rate, Cycle = 2048;

    /// <summary>
    /// Sums sines, harmonics[n] being the level of the one with n + 1 swings a cycle. The sum isn't
    /// scaled to 1, so a voice's gain in Play depends on its table. The extra last entry closes the
    /// cycle, so that Next can read table[i + 1] at i = 2047.
    /// </summary>
    private static float[] Table(params float[] harmonics)
    {
        var table = new float[Cycle + 1];
        for (var i = 0; i <= Cycle; i++)
            for (var n = 0; n < harmonics.Length; n++)
                table[i] += harmonics[n] * MathF.Sin((n + 1) * i * MathF.Tau / Cycle);
        return table;
    }

    private static readonly float[] sine = Table(1), flute = Table(1, 0.22f, 0.1f, 0.03f),
        reed = Table(1, 0.5f, 0.42f, 0.24f, 0.17f, 0.1f, 0.07f, 0.04f),
        strings = Table(1, 0.42f, 0.26f, 0.15f, 0.09f, 0.05f, 0.03f), bass = Table(1, 0.45f, 0.18f, 0.06f),
        brass = Table(0.8f, 0.8f, 0.62f, 0.42f, 0.28f, 0.17f, 0.1f, 0.06f, 0.03f);

    /// <summary>A wave that is read at a changing pace, in cycles a sample.</summary>
    private struct Wave(float[] table, float step, float phase = 0)
    {
        /// <summary>
        /// Counted in table entries, from 0 to below Cycle. Next moves it, so a Wave must stay in
        /// one variable: a copy would run on by itself.
        /// </summary>
        private float place = phase * Cycle;

        public float Next(float bend = 1)
        {
            var i = (int)place;
            var value = table[i] + (table[i + 1] - table[i]) * (place - i);
            place += step * Cycle * bend;
            while (place >= Cycle)
                place -= Cycle;
            return value;
        }
    }

    /// <summary>
    /// Phase is in cycles and may have any size, as only its fraction counts. A tiny negative one
    /// can round up to 1, which the table's extra entry covers.
    /// </summary>
    private static float Sine(float phase)
    {
        phase -= MathF.Floor(phase);
        return sine[(int)(phase * Cycle)];
    }

    /// <summary>
    /// Twelve notes double the pitch: 69 gives 440, 81 gives 880 and 60 about 261.6.
    /// </summary>
    private static float Pitch(int note) => 440 * MathF.Pow(2, (note - 69) / 12f);

    /// <summary>Start and length in samples.</summary>
    public static void Play(Track track, string voice, int note, int start, int length, float gain, float pan)
    {
        var pitch = Pitch(note);
        // Bell and vibes ring for their own time and ignore the length. A name unknown here throws
        // only when the song is played, since Song doesn't check voices while reading.
        switch (voice)
        {
            case "bell":
                Struck(track, pitch, start, gain * 0.5f, pan,
                [(1, 1, 2.2f), (2, 0.35f, 3.2f), (3.98f, 0.22f, 6), (6.8f, 0.08f, 13)]);
                break;
            case "vibes": Struck(track, pitch, start, gain * 0.62f, pan, [(1, 1, 1.9f), (3.99f, 0.2f, 5), (10.1f, 0.05f, 22)], 5.2f); break;
            case "epiano": Tines(track, pitch, start, length, gain * 0.5f, pan); break;
            case "piano": Piano(track, pitch, start, length, gain * 0.6f, pan); break;
            case "guitar": Plucked(track, pitch, start, length, gain * 0.75f, pan); break;
            case "strings": Held(track, strings, pitch, start, length, gain * 0.2f, pan, 0.3f, 0.5f, 0.0035f, 0, 0); break;
            case "flute": Held(track, flute, pitch, start, length, gain * 0.42f, pan, 0.045f, 0.12f, 0, 5.1f, 0.004f); break;
            case "lead": Held(track, reed, pitch, start, length, gain * 0.27f, pan, 0.014f, 0.09f, 0.0022f, 5.6f, 0); break;
            case "brass": Held(track, brass, pitch, start, length, gain * 0.21f, pan, 0.03f, 0.1f, 0.0018f, 5, 0); break;
            case "bass": Held(track, bass, pitch, start, length, gain * 0.72f, pan, 0.008f, 0.07f, 0, 0, 0, 1.5f); break;
            default: throw new FormatException($"no instrument '{voice}'");
        }
    }

    private static void Struck(Track track, float pitch, int start, float gain, float pan,
        ReadOnlySpan<(float Ratio, float Level, float Fade)> parts, float tremble = 0)
    {
        foreach (var (ratio, level, fade) in parts)
        {
            // Overtones too high for the sample rate would fold back as false tones. A bell at
            // 3000 Hz loses its last part, at 20400.
            if (pitch * ratio > 15000)
                continue;
            // After 6.2 / fade seconds about 0.002 of the level is left. The bell's first part
            // gets 2.8 seconds; that of the vibes would get 3.26 and is cut to 3.
            var length = (int)(Rate * MathF.Min(3, 6.2f / fade));
            var drop = MathF.Exp(-fade / Rate);
            var loud = gain * level;
            // Without tremble the shake stands still at sine 0, and the loudness factor below
            // stays 1.
            Wave wave = new(sine, pitch * ratio / Rate), shake = new(sine, tremble / Rate);
            var pen = track.At(start, pan);
            for (var i = 0; i < length; i++, loud *= drop)
                pen.Put(wave.Next() * loud * MathF.Min(1, i / 60f) * (1 - 0.18f * shake.Next()));
        }
    }

    /// <summary>One wave bends another, less and less: an electric piano.</summary>
    private static void Tines(Track track, float pitch, int start, int length, float gain, float pan)
    {
        // A fifth of a second for the release, which leaves about 0.012 of the loudness.
        var end = length + Rate / 5;
        float loud = gain, bend = 0.22f, tine = 0.06f, phase = 0;
        var pen = track.At(start, pan);
        float drop = MathF.Exp(-1.3f / Rate), dull = MathF.Exp(-3.2f / Rate), tick = MathF.Exp(-26f / Rate),
            release = MathF.Exp(-22f / Rate);
        for (var i = 0; i < end; i++)
        {
            phase += pitch / Rate;
            if (phase >= 1)
                phase -= 1;
            // The tine runs at a whole multiple of the pitch, so it stays smooth where phase
            // wraps. The ramp over 90 samples avoids a click.
            pen.Put((Sine(phase + bend * Sine(phase) + 1) + tine * Sine(phase * 14)) * loud * MathF.Min(1, i / 90f));
            loud *= i > length ? release : drop;
            // Sinks towards 0.04 and not to 0, so some edge stays: from 0.22 it is near 0.047
            // after a second.
            bend = 0.04f + (bend - 0.04f) * dull;
            tine *= tick;
        }
    }

    private static void Piano(Track track, float pitch, int start, int length, float gain, float pan)
    {
        var end = Math.Min(length + Rate / 4, Rate * 4);
        var release = MathF.Exp(-14f / Rate);
        for (var n = 1; n <= 7; n++)
        {
            // Strings are stiff: their overtones lie a little too high.
            var ratio = n * MathF.Sqrt(1 + 0.0004f * n * n);
            // Ratios rise with n, so all later overtones would be too high as well.
            if (pitch * ratio > 12000)
                break;
            var wave = new Wave(sine, pitch * ratio / Rate);
            var pen = track.At(start, pan);
            var loud = gain * (n == 1 ? 0.8f : 0.62f / MathF.Pow(n, 1.35f));
            // Higher overtones and higher notes die sooner: at 440 Hz the first loses 1.94 e-folds
            // a second, the seventh 6.44.
            var drop = MathF.Exp(-(0.7f + n * 0.75f + pitch / 900) / Rate);
            for (var i = 0; i < end; i++)
            {
                pen.Put(wave.Next() * loud * MathF.Min(1, i / 70f));
                loud *= i > length ? drop * release : drop;
                // Tests the loudness without the opening ramp, which would otherwise end the note
                // at its first sample.
                if (loud < 2e-4f)
                    break;
            }
        }
    }

    /// <summary>Noise in a loop that loses its edge: a string.</summary>
    private static void Plucked(Track track, float pitch, int start, int length, float gain, float pan)
    {
        var period = Rate / pitch;
        var ring = new float[(int)period + 1];
        var random = new Random((int)pitch);
        float last = 0;
        // Each value keeps 0.55 of the one before, which softens the noise before it enters the
        // loop.
        for (var i = 0; i < ring.Length; i++)
            ring[i] = last = last * 0.55f + (random.NextSingle() * 2 - 1) * 0.45f;
        var part = period - (int)period;
        var end = Math.Min(length + Rate / 8, Rate * 2);
        var at = 0;
        var pen = track.At(start, pan);
        // The loss for each pass round the ring: 0.995 at 440 Hz, and no lower than 0.9925,
        // reached at 1200.
        var hold = 0.9965f - MathF.Min(0.004f, pitch / 300000);
        for (var i = 0; i < end; i++)
        {
            var next = at + 1 == ring.Length ? 0 : at + 1;
            var value = ring[at];
            pen.Put(value * gain * MathF.Min(1, i / 40f) * (i > length ? MathF.Max(0, 1 - (i - length) / (Rate / 8f)) : 1));
            // The two weights add up to 1, so averaging only dulls the sound and hold alone sets
            // the overall loss.
            ring[at] = (value * (1 - part * 0.5f) * 0.5f + ring[next] * (1 + part * 0.5f) * 0.5f) * hold;
            at = next;
        }
    }

    private static void Held(Track track, float[] table, float pitch, int start, int length, float gain, float pan, float attack,
        float release, float detune, float vibrato, float breath, float fade = 0)
    {
        // The attack must last at least one sample, because rise divides below, where 0 / 0 would
        // spoil the first sample.
        int rise = (int)(attack * Rate), fall = (int)(release * Rate), end = length + fall;
        var random = new Random((int)(pitch * 10) + start);
        // Detuned voices are three waves, below, on and above the pitch, spread left to right:
        // strings at 440 Hz sound at about 438.5, 440 and 441.5.
        var voices = detune > 0 ? 3 : 1;
        for (var v = 0; v < voices; v++)
        {
            // A random start keeps the voices out of step. It must stay below 1, as Next reads
            // before it wraps.
            var wave = new Wave(table, pitch * (1 + (voices > 1 ? (v - 1) * detune : 0)) / Rate, random.NextSingle() * 0.99f);
            var shake = new Wave(sine, vibrato / Rate);
            var pen = track.At(start, Math.Clamp(pan + (voices > 1 ? (v - 1) * 0.45f : 0), -1, 1));
            float air = 0, fading = 1, drop = MathF.Exp(-fade / Rate);
            for (var i = 0; i < end; i++, fading *= drop)
            {
                var loud = gain * fading * MathF.Min(1, (float)i / rise) * (i > length ? 1 - (i - length) / (float)fall : 1);
                // Vibrato waits 0.18 seconds, then grows for 0.2 to 0.42 percent either way.
                var value = vibrato > 0 ? wave.Next(1 + 0.0042f * Math.Clamp((i - Rate * 0.18f) / (Rate * 0.2f), 0, 1) * shake.Next())
                    : wave.Next();
                if (breath > 0) { air = air * 0.82f + (random.NextSingle() - 0.5f) * 0.6f; value += air * breath * 6; }
                pen.Put(value * loud);
            }
        }
    }

    // Drums.

    public static void Drum(Track track, char kind, int start, float gain)
    {
        // Seeded by kind alone, so hits of one kind share their noise.
        var random = new Random(kind);
        float Noise() => random.NextSingle() * 2 - 1;
        var pen = track.At(start, kind switch { 's' or 'r' => -0.05f, 'h' or 'o' => 0.25f, 'b' => 0.15f, 'c' => -0.2f, _ => 0 });
        float low = 0, lower = 0, phase = 0;
        var length = kind switch { 'k' => Rate / 3, 's' or 'r' or 'o' => Rate / 4, 'h' => Rate / 12, 'b' => Rate / 5, _ => Rate * 2 };
        for (var i = 0; i < length; i++)
        {
            var t = i / (float)Rate;
            switch (kind)
            {
                case 'k':
                    // The pitch falls from 136 Hz to near 49 in a tenth of a second. Adding up
                    // steps keeps the wave unbroken while it falls.
                    phase += (46 + 90 * MathF.Exp(-t * 34)) / Rate;
                    pen.Put(Sine(phase) * MathF.Exp(-t * 11) * gain * 0.95f * MathF.Min(1, i / 30f));
                    break;
                case 's' or 'r':
                    var noise = Noise();
                    // low trails the noise, so taking it away leaves the bright part.
                    low += (noise - low) * 0.3f;
                    pen.Put(((noise - low * 0.7f) * MathF.Exp(-t * (kind == 's' ? 19 : 55)) * 0.3f
                        + Sine(t * 188) * MathF.Exp(-t * 30) * 0.4f) * gain);
                    break;
                case 'b':
                    // The difference of a quick and a slow follower keeps a middle band.
                    low += (Noise() - low) * 0.34f;
                    lower += (low - lower) * 0.06f;
                    pen.Put((low - lower) * MathF.Min(1, t * 60) * MathF.Exp(-t * 21) * gain * 0.34f);
                    break;
                default:
                    // Hats and crash differ only in length, place and fading.
                    var hiss = Noise();
                    low += (hiss - low) * 0.5f;
                    pen.Put((hiss - low) * MathF.Exp(-t * (kind == 'h' ? 62 : kind == 'o' ? 14 : 2.6f)) * gain * 0.18f);
                    break;
            }
        }
    }
}
