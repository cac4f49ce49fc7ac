/*
 * Builds each sound effect and voice line as samples and hands them to Ogg.Write. Effects come
 * from Notes, which plays instruments, and Burst, which mixes a swept sine with filtered noise;
 * Join and Knocks lay such pieces over each other. Write walks the tables of effects, runs their
 * factories in parallel and brings each result to the level in its row. Voices derives a pitch and
 * a mouth size from a character's Id and lets Speak sing the shared table of syllables, while
 * Phones gives the times of those syllables, so Cues and Speak must count time alike.
 */
using Zorv.LipSync;

namespace Zorv.ContentBuilder;

/// <summary>Short sounds of the interface and of battles, made of tones and noise, and the characters' chirps.</summary>
public static class Sounds
{
    private const int Rate = Track.Rate;

    /// <summary>Tones for a moment each: note, start and length in seconds, loudness.</summary>
    internal static Track Notes(string voice, float length, params ReadOnlySpan<(int Note, float At, float Length, float Gain)> notes)
    {
        var track = new Track((int)(length * Rate));
        // Instruments.Play counts in samples, so seconds are multiplied by Rate here: half a
        // second is 22,050.
        foreach (var (note, at, time, gain) in notes) Instruments.Play(track, voice, note, (int)(at * Rate), (int)(time * Rate), gain, 0);
        // The echo is added within the track's own length and is cut at its end, so Fade has to
        // come after it.
        track.Reverb(0.5f, 0.7f);
        return Fade(track);
    }

    /// <summary>
    /// Ramps the end of the track down to silence in place and returns the same track, so that
    /// calls can be chained. Without it a ringing echo would stop with a click.
    /// </summary>
    private static Track Fade(Track track)
    {
        // A quarter of the track, but at most a third of a second: 0.25 s fades over 2,756
        // samples, 3 s over 14,700. A track under four samples gives 0, and then the loop and its
        // division don't run.
        var end = Math.Min(track.Length / 4, Rate / 3);
        for (var i = 0; i < end; i++)
        {
            // Counts back from the end, so i = 0 silences the very last sample and the factor
            // grows towards the start of the fade.
            track.Left[track.Length - 1 - i] *= i / (float)end;
            track.Right[track.Length - 1 - i] *= i / (float)end;
        }
        return track;
    }

    /// <summary>A swept tone under filtered noise. Pitches in hertz, fades a second.</summary>
    internal static Track Burst(float length, float from, float to, float sweep, float toneFade, float tone, float noiseFade, float noise,
        float bright, float dull = 0, float room = 0.3f)
    {
        var track = new Track((int)(length * Rate));
        // The seed comes from the parameters, so a sound gets the same noise in each build.
        // Changing `from` or `noiseFade` can change the noise itself, not only its pitch or fade.
        var random = new Random((int)(from * 7 + noiseFade));
        // Adding up the phase keeps the wave unbroken while the pitch moves; a sine of time times
        // the current pitch would bend wrongly. A double keeps the small steps exact.
        double phase = 0;
        float low = 0, soft = 0, lower = 0;
        var pen = track.At(0);
        for (var i = 0; i < track.Length; i++)
        {
            var t = i / (float)Rate;
            // The pitch starts at `from` and nears `to` exponentially. UI_Gauge goes from 300 to
            // 900 with sweep 3, so after a third of a second it stands at 900 - 600 * 0.37, about
            // 679 hertz.
            phase += (to + (from - to) * MathF.Exp(-t * sweep)) / Rate;
            // Two gentle filters in a row close while the noise fades.
            var open = dull + (bright - dull) * MathF.Exp(-t * noiseFade * 0.7f);
            // `open` is the share of the way to the new value taken in each sample: near 1 the
            // noise passes almost whole, near 0 only its low part is left. With `dull` above
            // `bright`, as in Skill (0.15 to 0.6), the filters open over time instead of closing.
            low += (random.NextSingle() * 2 - 1 - low) * open;
            soft += (low - soft) * open;
            // A much slower follower, at roughly 140 hertz. Taking it away from `soft` below
            // removes the rumble under the noise.
            lower += (soft - lower) * 0.02f;
            // Tone and noise fade at their own speeds. The last factor raises both from zero over
            // the first 40 samples, about a millisecond, so that the sound doesn't start with a
            // click.
            pen.Put((MathF.Sin((float)(phase % 1) * MathF.Tau) * tone * MathF.Exp(-t * toneFade)
                + (soft - lower) * noise * 1.5f * MathF.Exp(-t * noiseFade)) * MathF.Min(1, i / 40f));
        }
        track.Reverb(room, 0.74f);
        return Fade(track);
    }

    /// <summary>
    /// Lays the second track over the first, `at` seconds later, in a new track; the two given ones
    /// stay as they are. No echo or fade is added, since the pieces bring their own. `at` must not
    /// be negative, or Add would index before the first sample.
    /// </summary>
    internal static Track Join(Track first, Track second, float at)
    {
        var start = (int)(at * Rate);
        // Long enough for whichever ends last: in UI_Recruit the strings last 2.4 s and the bell
        // 0.8 + 1.8 s, so the result has 2.6 s.
        var track = new Track(Math.Max(first.Length, second.Length + start));
        track.Add(first, 1);
        track.Add(second, 1, start);
        return track;
    }

    /// <summary>
    /// Level is the height of the loudest sample after Normal, not a gain, so changing loudness
    /// inside a recipe shifts only the balance of its parts. Above 0.7 Peak rounds the tops off:
    /// Explosion asks for 0.85 and ends near 0.84. Names become file names and must differ within
    /// the table. Make runs on several threads at once in Write, so a recipe may not touch shared
    /// state.
    /// </summary>
    public static readonly (string Name, float Level, Func<Track> Make)[] All =
    [
        ("UI_Click", 0.5f, () => Join(Notes("vibes", 0.25f, (84, 0, 0.06f, 0.5f)), Burst(0.08f, 900, 500, 60, 70, 0.5f, 120, 0.2f, 0.5f),
            0)),
        ("UI_Back", 0.5f, () => Notes("vibes", 0.32f, (79, 0, 0.06f, 0.5f), (74, 0.06f, 0.08f, 0.5f))),
        ("UI_Open", 0.5f, () => Notes("vibes", 0.55f, (72, 0, 0.08f, 0.4f), (79, 0.06f, 0.08f, 0.45f), (84, 0.12f, 0.2f, 0.5f))),
        ("UI_Close", 0.5f, () => Notes("vibes", 0.5f, (84, 0, 0.08f, 0.45f), (77, 0.07f, 0.15f, 0.4f))),
        ("UI_Confirm", 0.55f, () => Notes("bell", 0.8f, (79, 0, 0.1f, 0.5f), (84, 0.08f, 0.1f, 0.5f), (91, 0.16f, 0.3f, 0.5f))),
        ("UI_Error", 0.5f, () => Notes("epiano", 0.5f, (58, 0, 0.09f, 0.7f), (57, 0.13f, 0.2f, 0.7f))),
        ("UI_Tab", 0.42f, () => Notes("guitar", 0.22f, (81, 0, 0.08f, 0.6f))),
        ("UI_Toggle", 0.42f, () => Notes("guitar", 0.25f, (76, 0, 0.05f, 0.6f), (83, 0.05f, 0.08f, 0.6f))),
        ("UI_Toast", 0.45f, () => Notes("vibes", 0.6f, (76, 0, 0.1f, 0.4f), (83, 0.09f, 0.25f, 0.4f))),
        ("UI_Reward", 0.6f, () =>
            Notes("bell", 1.5f, (72, 0, 0.1f, 0.4f), (76, 0.07f, 0.1f, 0.4f), (79, 0.14f, 0.1f, 0.4f), (84, 0.21f, 0.1f, 0.45f),
                (88, 0.28f, 0.6f, 0.5f), (91, 0.34f, 0.6f, 0.4f))),
        ("UI_LevelUp", 0.6f, () =>
            Notes("brass", 1.5f, (67, 0, 0.12f, 0.6f), (72, 0.12f, 0.12f, 0.6f), (76, 0.24f, 0.12f, 0.6f), (79, 0.36f, 0.7f, 0.7f),
                (84, 0.36f, 0.7f, 0.6f))),
        ("UI_Recruit", 0.6f, () =>
            Join(Notes("strings", 2.4f, (60, 0, 1.4f, 0.7f), (67, 0.1f, 1.3f, 0.7f), (72, 0.2f, 1.2f, 0.7f), (76, 0.3f, 1.1f, 0.7f)),
                Notes("bell", 1.8f, (84, 0, 0.2f, 0.5f), (88, 0.1f, 0.2f, 0.5f), (91, 0.2f, 0.2f, 0.5f), (96, 0.3f, 0.8f, 0.5f)), 0.8f)),
        ("UI_Star", 0.5f, () => Notes("bell", 0.9f, (88, 0, 0.1f, 0.5f), (95, 0.05f, 0.4f, 0.5f))),
        ("Coin", 0.4f, () => Notes("bell", 0.45f, (91, 0, 0.04f, 0.45f), (96, 0.04f, 0.12f, 0.4f))),
        ("UI_Gauge", 0.35f, () => Burst(0.7f, 300, 900, 3, 4, 0.4f, 9, 0.05f, 0.4f)),
        // The cafe: a piece is set down or turned, the door lets somebody in, the till opens.
        ("Cafe_Put", 0.6f, () => Join(Burst(0.3f, 210, 90, 30, 22, 0.9f, 34, 0.6f, 0.35f, 0.05f), Notes("guitar", 0.3f, (60, 0, 0.06f, 0.3f)),
            0.02f)),
        ("Cafe_Turn", 0.45f, () => Join(Burst(0.14f, 620, 380, 50, 50, 0.3f, 60, 0.6f, 0.5f, 0.1f), Notes("guitar", 0.25f, (72, 0, 0.05f, 0.4f)),
            0.05f)),
        ("Cafe_Door", 0.5f, () => Notes("bell", 1.4f, (91, 0, 0.1f, 0.35f), (95, 0.11f, 0.1f, 0.4f), (91, 0.25f, 0.1f, 0.3f),
            (98, 0.36f, 0.3f, 0.3f))),
        ("Cafe_Till", 0.55f, () => Join(Burst(0.22f, 1500, 900, 50, 46, 0.3f, 60, 0.6f, 0.8f), Notes("bell", 1, (88, 0, 0.1f, 0.5f),
            (93, 0.05f, 0.3f, 0.45f)), 0.1f)),
        // School: a message, somebody that writes one, a lock that springs open.
        ("Message", 0.45f, () => Notes("vibes", 0.6f, (86, 0, 0.06f, 0.45f), (91, 0.08f, 0.25f, 0.5f))),
        ("Typing", 0.25f, () => Join(Join(Key(1100), Key(960), 0.11f), Join(Key(1180), Key(1020), 0.13f), 0.26f)),
        ("Unlock", 0.6f, () => Join(Burst(0.2f, 1300, 500, 50, 44, 0.5f, 60, 0.8f, 0.8f),
            Notes("bell", 1.4f, (79, 0, 0.1f, 0.4f), (83, 0.08f, 0.1f, 0.4f), (86, 0.16f, 0.1f, 0.45f), (91, 0.24f, 0.5f, 0.5f)), 0.16f)),
        // Fairs: a die on a table, sticks in a barrel, a present out of the box.
        ("Dice", 0.5f, () => Knocks(0.5f, (820, 0), (700, 0.1f), (760, 0.17f), (640, 0.22f), (600, 0.25f))),
        ("Barrel", 0.5f, () => Knocks(1.1f, (1400, 0), (1250, 0.08f), (1480, 0.16f), (1300, 0.3f), (1420, 0.38f), (1240, 0.46f), (1350, 0.6f),
            (980, 0.84f))),
        ("Box", 0.4f, () => Join(Burst(0.2f, 500, 900, 20, 30, 0.4f, 40, 0.5f, 0.6f), Notes("vibes", 0.5f, (83, 0, 0.1f, 0.4f)), 0.03f)),
        ("Shot_HG", 0.7f, () => Burst(0.34f, 420, 90, 42, 26, 0.7f, 27, 0.9f, 0.7f, 0.1f)),
        ("Shot_SMG", 0.6f, () => Burst(0.26f, 480, 120, 50, 34, 0.55f, 36, 0.9f, 0.8f, 0.14f)),
        ("Shot_AR", 0.68f, () => Burst(0.36f, 380, 80, 40, 24, 0.75f, 25, 1, 0.72f, 0.1f)),
        ("Shot_SR", 0.8f, () => Burst(0.95f, 320, 58, 26, 9, 0.9f, 8, 1, 0.66f, 0.05f, 0.8f)),
        ("Shot_SG", 0.78f, () => Burst(0.6f, 260, 60, 30, 14, 0.95f, 13, 1.2f, 0.6f, 0.07f, 0.5f)),
        ("Shot_MG", 0.66f, () => Burst(0.3f, 330, 76, 44, 28, 0.8f, 30, 1, 0.62f, 0.1f)),
        ("Shot_GL", 0.66f, () => Burst(0.5f, 190, 340, 14, 16, 0.9f, 22, 0.5f, 0.3f, 0.04f)),
        ("Shot_RL", 0.74f, () => Burst(1, 150, 420, 4, 5, 0.4f, 4.5f, 1, 0.32f, 0.06f, 0.6f)),
        ("Reload", 0.5f, () => Join(Burst(0.12f, 1400, 700, 70, 60, 0.35f, 90, 0.7f, 0.9f),
            Burst(0.16f, 900, 420, 60, 44, 0.45f, 62, 0.8f, 0.8f), 0.24f)),
        ("Hit", 0.6f, () => Burst(0.26f, 240, 110, 36, 24, 0.9f, 40, 0.7f, 0.5f, 0.1f)),
        ("Hit_Critical", 0.7f, () =>
            Join(Burst(0.4f, 300, 80, 30, 16, 1, 26, 0.9f, 0.7f, 0.1f), Notes("bell", 0.6f, (91, 0, 0.1f, 0.3f), (98, 0.03f, 0.2f, 0.3f)),
                0)),
        ("Hit_Cover", 0.5f, () => Burst(0.2f, 700, 300, 50, 40, 0.4f, 50, 0.9f, 0.8f, 0.2f)),
        ("Explosion", 0.85f, () => Burst(1.8f, 130, 34, 9, 3.4f, 1.1f, 3.2f, 1.5f, 0.42f, 0.02f, 0.9f)),
        ("Heal", 0.5f, () => Notes("vibes", 1.3f, (72, 0, 0.3f, 0.35f), (76, 0.09f, 0.3f, 0.35f), (81, 0.18f, 0.3f, 0.35f),
            (84, 0.27f, 0.5f, 0.4f))),
        ("Buff", 0.5f, () => Notes("lead", 0.7f, (64, 0, 0.09f, 0.5f), (71, 0.08f, 0.09f, 0.5f), (76, 0.16f, 0.25f, 0.5f))),
        ("Debuff", 0.5f, () => Notes("lead", 0.8f, (70, 0, 0.12f, 0.5f), (64, 0.11f, 0.12f, 0.5f), (58, 0.22f, 0.3f, 0.5f))),
        ("Shield", 0.5f, () => Join(Burst(0.7f, 240, 640, 8, 6, 0.5f, 14, 0.1f, 0.5f), Notes("bell", 0.8f, (79, 0, 0.2f, 0.3f)), 0.05f)),
        ("Skill", 0.65f, () => Join(Burst(0.8f, 200, 1100, 3, 4, 0.4f, 5, 0.5f, 0.15f, 0.6f, 0.7f),
            Notes("bell", 1.3f, (84, 0, 0.1f, 0.5f), (91, 0.05f, 0.5f, 0.5f)), 0.36f)),
        ("Appear", 0.55f, () => Burst(0.7f, 1200, 260, 6, 6, 0.4f, 7, 0.5f, 0.2f, 0.7f, 0.6f)),
        ("Defeat", 0.6f, () => Join(Burst(0.5f, 220, 70, 14, 10, 0.8f, 16, 0.6f, 0.4f, 0.06f),
            Notes("guitar", 0.7f, (67, 0, 0.1f, 0.5f), (62, 0.1f, 0.1f, 0.5f), (55, 0.2f, 0.3f, 0.5f)), 0.1f)),
        ("Jump", 0.45f, () => Burst(0.3f, 260, 620, 12, 14, 0.7f, 30, 0.1f, 0.3f)),
        ("Step_Stone_1", 0.3f, () => Burst(0.12f, 190, 110, 60, 50, 0.6f, 70, 0.7f, 0.5f, 0.1f, 0.1f)),
        ("Step_Stone_2", 0.3f, () => Burst(0.12f, 170, 100, 60, 54, 0.6f, 64, 0.7f, 0.44f, 0.1f, 0.1f)),
        ("Step_Grass_1", 0.26f, () => Burst(0.18f, 110, 80, 60, 60, 0.3f, 32, 0.8f, 0.2f, 0.3f, 0.1f)),
        ("Step_Grass_2", 0.26f, () => Burst(0.18f, 120, 80, 60, 60, 0.3f, 28, 0.8f, 0.24f, 0.3f, 0.1f)),
        ("Page", 0.35f, () => Burst(0.32f, 900, 900, 1, 90, 0, 11, 0.9f, 0.25f, 0.7f, 0.2f)),
    ];

    /// <summary>What is heard in stories.</summary>
    private static readonly (string Name, float Level, Func<Track> Make)[] story =
    [
        ("Horn", 0.5f, () => Notes("brass", 3, (36, 0, 2, 0.9f), (43, 0.02f, 2, 0.5f))),
        ("Water", 0.4f, () => Join(Burst(1.8f, 90, 70, 2, 9, 0.1f, 1.6f, 0.9f, 0.1f, 0.05f, 0.6f),
            Burst(1.6f, 90, 70, 2, 9, 0.1f, 1.8f, 0.8f, 0.14f, 0.05f, 0.6f), 0.9f)),
        ("Steps", 0.4f, () => Join(Join(Step(190), Step(170), 0.3f), Join(Step(186), Step(166), 0.3f), 0.6f)),
        ("Bell", 0.6f, () => Notes("bell", 4, (48, 0, 3, 0.9f), (60, 0.01f, 3, 0.4f), (67, 0.02f, 2, 0.2f))),
        ("Brakes", 0.45f, () => Burst(0.9f, 2600, 1900, 3, 2.5f, 0.5f, 3, 0.5f, 0.9f, 0.5f)),
        ("Splash", 0.6f, () => Burst(1.2f, 160, 60, 12, 12, 0.5f, 4, 1.2f, 0.5f, 0.04f, 0.5f)),
        ("Page", 0.4f, () => Burst(0.32f, 900, 900, 1, 90, 0, 11, 0.9f, 0.25f, 0.7f, 0.2f)),
        ("Cup", 0.4f, () => Notes("bell", 0.7f, (96, 0, 0.05f, 0.4f), (93, 0.09f, 0.1f, 0.3f))),
    ];

    /// <summary>
    /// One key of a keyboard, falling to 70% of its pitch, so 1100 goes towards 770. The nested
    /// Joins of Typing put four of them at 0, 0.11, 0.26 and 0.39 seconds.
    /// </summary>
    private static Track Key(float pitch) => Burst(0.06f, pitch, pitch * 0.7f, 70, 90, 0.3f, 130, 0.6f, 0.7f, 0.1f, 0.1f);

    /// <summary>Wood on wood.</summary>
    private static Track Knocks(float length, params ReadOnlySpan<(float Pitch, float At)> knocks)
    {
        // The length is fixed by the caller and doesn't grow with the knocks; what rings past the
        // end is dropped by Add.
        var track = new Track((int)(length * Rate));
        foreach (var (pitch, at) in knocks)
            track.Add(Burst(0.12f, pitch, pitch * 0.6f, 60, 60, 0.6f, 80, 0.8f, 0.6f, 0.1f, 0.2f), 1, (int)(at * Rate));
        // Each knock has faded by itself already; this one shapes the whole row. In Barrel it
        // starts at about 0.825 s, so the last knock, at 0.84 s, is slightly softened.
        return Fade(track);
    }

    /// <summary>
    /// Only the starting pitch differs from step to step; each falls towards 100 hertz. The pitch
    /// also feeds the seed in Burst, so the four steps of the story sound differ in their noise
    /// too.
    /// </summary>
    private static Track Step(float pitch) => Burst(0.16f, pitch, 100, 60, 50, 0.6f, 60, 0.7f, 0.5f, 0.1f, 0.3f);

    /// <summary>
    /// The table decides the folder, which is why both may hold a "Page". AsOrdered keeps the
    /// tracks in the order of the tables although they are made in parallel. The two appended
    /// voices have been through Normal inside Say and need no level here.
    /// </summary>
    public static void Write(Output output) =>
        Ogg.Write(output, [.. All.Select(sound => ("Audio/SFX_Common/" + sound.Name, sound))
            .Concat(story.Select(sound => ("Audio/SFX_ScenarioEffect/" + sound.Name, sound)))
        .AsParallel().AsOrdered().Select(each => (each.Item1, each.sound.Make().Normal(each.sound.Level)))
            // In the place of a name that the player hasn't told.
            .Append(("Audio/VOC_JP/JP_NP0001/NP0001_default_tts", Say([('e', 0, 0.12f), ('n', 2, 0.1f), ('e', 5, 0.24f)], 330)))
            .Append(("Audio/VOC_JP/JP_NP0035/NP0035_default_tts", Say([('e', 2, 0.14f), ('n', 1, 0.1f), ('e', -1, 0.28f)], 300)))]);

    // Voices.

    /// <summary>Seconds between two syllables.</summary>
    private const float Breath = 0.025f;

    /// <summary>
    /// What a character can say: syllables with their sound, their pitch in semitones and their length in seconds. "m" and "n" are hummed.
    /// </summary>
    private static readonly (string Name, (char Vowel, float Pitch, float Length)[] Syllables)[] lines =
    [
        ("Greeting", [('o', 0, 0.1f), ('a', 4, 0.12f), ('i', 3, 0.1f), ('o', 7, 0.2f)]), ("Agree", [('u', 0, 0.11f), ('n', 4, 0.17f)]),
        ("Question", [('e', 0, 0.14f), ('e', 8, 0.22f)]),
        ("Attack", [('i', 5, 0.08f), ('a', 7, 0.2f)]), ("Hit", [('u', 7, 0.07f), ('a', 1, 0.15f)]),
        ("Defeat", [('a', 5, 0.16f), ('u', -2, 0.34f)]),
        ("Victory", [('a', 2, 0.1f), ('a', 5, 0.1f), ('i', 9, 0.12f), ('e', 12, 0.3f)]),
        ("Lobby_1", [('a', 2, 0.16f), ('m', 1, 0.1f), ('o', 0, 0.15f), ('e', 4, 0.14f), ('m', 3, 0.1f), ('a', 5, 0.17f), ('i', 3, 0.13f),
            ('m', 2, 0.1f), ('a', 1, 0.15f), ('u', -1, 0.26f)]),
        ("Lobby_2", [('e', 4, 0.15f), ('m', 3, 0.1f), ('o', 2, 0.16f), ('m', 2, 0.1f), ('i', 6, 0.12f), ('a', 7, 0.18f), ('m', 4, 0.1f),
            ('e', 3, 0.13f), ('a', 1, 0.28f)]), ("Formation", [('o', 0, 0.1f), ('e', 5, 0.18f)]),
            ("Festival", [('o', 2, 0.15f), ('a', 5, 0.17f), ('m', 4, 0.1f), ('a', 7, 0.14f), ('i', 9, 0.12f), ('m', 7, 0.12f), ('e', 5, 0.15f),
                ('o', 4, 0.3f)]),
            ("LevelUp", [('a', 4, 0.1f), ('i', 8, 0.1f), ('a', 11, 0.26f)]),
        ("ExSkill_1", [('i', 2, 0.1f), ('u', 4, 0.09f), ('o', 7, 0.28f)]),
        ("ExSkill_2", [('a', 4, 0.12f), ('e', 2, 0.09f), ('a', 9, 0.28f)]),
        ("ExSkill_3", [('o', 0, 0.1f), ('o', 5, 0.1f), ('i', 10, 0.3f)]),
        ("ExSkill_Level_1", [('e', 3, 0.1f), ('a', 8, 0.24f)]), ("ExSkill_Level_2", [('i', 5, 0.1f), ('o', 7, 0.24f)]),
        ("ExSkill_Level_3", [('a', 6, 0.1f), ('u', 9, 0.24f)]),
    ];

    /// <summary>The sounds of every line with their times, for the mouths that go with them.</summary>
    public static IEnumerable<(string Line, PhoneCue[] Cues)> Phones()
    {
        foreach (var (name, syllables) in lines)
            yield return (name, Cues(syllables));
    }

    /// <summary>
    /// Gives each syllable its start and end in seconds, with the same lengths and the same Breath
    /// between them as Speak. "Agree" gives u from 0 to 0.11 and N from 0.135 to 0.305. Speak cuts
    /// to whole samples, so the two drift apart by no more than two samples a syllable.
    /// </summary>
    internal static PhoneCue[] Cues((char Vowel, float Pitch, float Length)[] syllables)
    {
        // The lambda below moves this on as it goes, so the syllables must be walked once and in
        // order; the collection expression does that at once.
        var at = 0f;
        return [.. syllables.Select(syllable =>
        {
            var start = at;
            at += syllable.Length + Breath;
            // Only 'n' is renamed; the other letters, 'm' among them, go out as they are.
            return new PhoneCue(start, start + syllable.Length, syllable.Vowel == 'n' ? "N" : $"{syllable.Vowel}");
        })];
    }

    /// <summary>In the voice of a student that doesn't exist.</summary>
    internal static Track Say((char Vowel, float Pitch, float Length)[] syllables, float pitch) =>
        Speak(syllables, pitch, 1.1f, isMachine: false).Normal(0.62f);

    /// <summary>
    /// The clip's name is put together here for Voices; other code that needs it should call this
    /// too, so that names and files stay in step.
    /// </summary>
    public static string ClipOf(string who, string line) => $"{who}_{line}";

    /// <summary>Of a larger body of the same person, which has a name of its own, comes a deeper voice.</summary>
    public static void Voices(Output output, Character who, string? larger = null)
    {
        // The files carry the larger body's name, but the seed below still comes from who.Id, so
        // both bodies keep one voice that is only scaled.
        var name = larger ?? who.Id;
        // & binds weaker than +, so the whole sum is cut to 16 bits and stays between 0 and 65535,
        // never negative for the remainders below. string.GetHashCode would differ from run to
        // run; this gives a character the same voice in each build. An Id of "A" gives 7 * 31 + 65
        // = 282, and for a student 260 + 122 = 382 hertz.
        var seed = who.Id.Aggregate(7, (sum, letter) => sum * 31 + letter & 0xFFFF);
        // Students sing between 260 and 420 hertz; machines lower.
        var pitch = (who.IsEnemy ? 120 + seed % 90 : 260 + seed % 160) * (larger != null ? 0.6f : 1);
        // Dividing by 160 first uses the part of the seed that a student's pitch leaves over, so
        // size and pitch vary apart. The result runs from 1.00 to 1.19; seed 282 gives 1.01. It
        // multiplies the resonances in Speak, so 0.8 lowers them as a larger mouth would.
        var size = (1 + seed / 160 % 20 / 100f) * (larger != null ? 0.8f : 1);
        // Each line is spoken anew for each character. The level 0.62 lies below the 0.7 where
        // Peak begins to round, so voices are only scaled.
        Ogg.Write(output, [.. lines.Select(line =>
            ($"Audio/VOC_JP/JP_{name}/{ClipOf(name, line.Name)}", Speak(line.Syllables, pitch, size, who.IsEnemy).Normal(0.62f)))], 3);
    }

    /// <summary>
    /// Sings the syllables one after another: a pulse at the wanted pitch goes through three
    /// resonances whose places make the vowel. `pitch` is the height of step 0 in hertz, and `size`
    /// shifts the resonances without changing the pitch.
    /// </summary>
    private static Track Speak((char Vowel, float Pitch, float Length)[] syllables, float pitch, float size, bool isMachine)
    {
        // A quarter of a second is left after the last syllable for the echo and the fade: "Agree"
        // takes 0.28 s of sound, two breaths of 0.025 s and this, 0.58 s in all.
        var track = new Track((int)((syllables.Sum(syllable => syllable.Length + Breath) + 0.25f) * Rate));
        var start = 0;
        double phase = 0;
        // Pitch, phase and the resonators' memory live outside the loop, so each syllable glides
        // on from the one before instead of starting afresh.
        float last = pitch;
        Span<(float X, float Y)> memory = stackalloc (float, float)[3];
        // A letter without a shape of its own, 'o' among them, takes the last one, so a mistyped
        // vowel is heard as 'o' and raises no error.
        foreach (var (vowel, step, length) in syllables)
        {
            (float First, float Second, float Third) shape = vowel switch
            {
                'a' => (850, 1350, 2900),
                'i' => (340, 2600, 3300),
                'u' => (380, 1000, 2600),
                'e' => (540, 2150, 2950),
                'n' => (300, 1100, 2400),
                'm' => (260, 900, 2200),
                _ => (520, 950, 2800)
            };
            var count = (int)(length * Rate);
            // Twelve semitones double the pitch: from 300 hertz, step 7 gives about 449 and step
            // 12 gives 600. A negative step goes below the base.
            var goal = pitch * MathF.Pow(2, step / 12);
            var pen = track.At(start);
            for (var i = 0; i < count; i++)
            {
                var t = i / (float)count;
                // Moves a small share of the way to the goal in each sample, which takes about 19
                // ms for most of a jump and sounds like a glide. The goal itself swells by 3% in
                // the middle of the syllable.
                last += (goal * (1 + 0.03f * MathF.Sin(t * MathF.PI)) - last) * 0.0012f;
                phase += last / Rate;
                // The place within one vibration, from 0 to 1. The human pulse arches up to 0.9 at
                // 0.3 and rests at -0.5 from 0.6 on; the machine's is a plain square wave, which
                // buzzes.
                var cycle = (float)(phase % 1);
                // A soft pulse stands for the throat, three resonances for the mouth.
                var source = isMachine ? cycle < 0.5f ? 0.5f : -0.5f
                    : cycle < 0.6f ? MathF.Sin(cycle / 0.6f * MathF.PI) * 1.4f - 0.5f : -0.5f;
                // The resonators run side by side on the same source, each with its own slot of
                // memory. Higher ones are wider and quieter.
                var value = Resonate(ref memory[0], source, shape.First * size, 90)
                    + Resonate(ref memory[1], source, shape.Second * size, 130) * 0.55f
                    + Resonate(ref memory[2], source, shape.Third * size, 220) * 0.22f;
                // Rises over the first ninth of the syllable and falls over the last quarter, so
                // neighbours meet in silence: 0.1 s has 11 ms of rise and 25 ms of fall.
                pen.Put(value * MathF.Min(1, MathF.Min(t * 9, (1 - t) * 4)));
            }
            // Skips the breath without writing, so only the echo sounds there. Cues adds the same
            // pause.
            start += count + (int)(Breath * Rate);
        }
        track.Reverb(0.3f, 0.66f);
        return Fade(track);
    }

    /// <summary>
    /// A filter that rings at `pitch` hertz, with `width` saying how broadly. It needs its last two
    /// results, kept in `memory`, so it must be called once for each sample, in order.
    /// </summary>
    private static float Resonate(ref (float X, float Y) memory, float input, float pitch, float width)
    {
        // How much of the ringing is left after one sample. It stays below 1 for a positive width,
        // so the ringing dies out; 90 hertz gives about 0.9936.
        var hold = MathF.Exp(-MathF.PI * width / Rate);
        var value = input * (1 - hold) + 2 * hold * MathF.Cos(MathF.Tau * pitch / Rate) * memory.X - hold * hold * memory.Y;
        // X is the newest result and Y the one before; the right side is read before either is
        // overwritten.
        memory = (value, memory.X);
        return value;
    }
}
