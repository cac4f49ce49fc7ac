/*
 * Reads a song file and renders it to a Track. The constructor fills named sections with chords
 * and parts, and order says which sections play, repeats included. Play walks that order twice at
 * once, for the room and the dry track, sending notes to Instruments by way of Comp, Bass and
 * Drums, and then mixes. Passages walks the same order but yields melody and drums as data. Places
 * count in eighths, eight to a bar and 30 / tempo seconds each, until At turns them into samples.
 * Nothing changes after construction, which lets the two walks share the song.
 */
using System.Globalization;

namespace Zorv.ContentBuilder;

/// <summary>A song of content/sound: sections of chords, over which the parts play in set manners.</summary>
public sealed class Song
{
    /// <summary>The last seconds of a song that ends, in which its room falls silent.</summary>
    private const float Tail = 3;

    /// <summary>
    /// Only a lead has Notes, in which -1 is a rest; a second borrows them from the lead. Manner is
    /// empty for both. Drums carry a voice too, but their playing doesn't read it.
    /// </summary>
    private sealed record Part(string Kind, string Voice, string Manner, (int Note, float Eighths)[] Notes);

    /// <summary>
    /// Bars comes from the chords line, and the lead is checked against it as it is read, so chords
    /// must stand before the lead in the file.
    /// </summary>
    private sealed class Section
    {
        public List<Chord> Chords { get; } = [];
        public List<Part> Parts { get; } = [];
        public int Bars { get; set; }
    }

    /// <summary>Lasts a number of eighths from its place in the section; notes are above C4.</summary>
    private sealed record Chord(int At, int Eighths, int Root, int Bass, int[] Notes);

    /// <summary>
    /// Filled by the constructor only. A section is kept once, however often order names it.
    /// </summary>
    private readonly Dictionary<string, Section> sections = new(StringComparer.Ordinal);
    private readonly string[] order = [];
    /// <summary>
    /// Values for a song that doesn't set them. Swing is a share of a beat: 0.1 delays an odd
    /// eighth by 0.2 eighths.
    /// </summary>
    private readonly float tempo = 100, swing, level = 1;
    private readonly bool ends;

    public string Name { get; }

    /// <summary>Seconds. Most songs start again where they end.</summary>
    public float Length { get; }

    /// <summary>Beats a minute.</summary>
    public float Tempo => tempo;

    /// <summary>The difficulties for which the stage of songs has charts of it; none for most.</summary>
    public IReadOnlyList<string> Charts { get; } = [];

    /// <summary>
    /// Takes one instruction a line. Chords and parts go to the section opened last, so a section
    /// line must come first.
    /// </summary>
    public Song(string file)
    {
        Name = Path.GetFileNameWithoutExtension(file);
        Section? section = null;
        var number = 0;
        foreach (var line in File.ReadLines(file))
        {
            number++;
            var words = line.Split(' ', StringSplitOptions.RemoveEmptyEntries);
            if (words.Length == 0 || words[0][0] == '#')
                continue;
            // Missing words, parts before a section and sections named twice surface as ordinary
            // exceptions; the filter below turns them into one error with file and line.
            try
            {
                switch (words[0])
                {
                    case "tempo": tempo = Number(words[1]); break;
                    case "swing": swing = Number(words[1]); break;
                    case "level": level = Number(words[1]); break;
                    case "order": order = words[1..]; break;
                    // The song stops, and doesn't ring into its beginning.
                    case "ends": ends = true; break;
                    case "charts": Charts = words[1..]; break;
                    case "section": sections.Add(words[1], section = new Section()); break;
                    case "chords": ReadChords(section!, words[1..]); break;
                    case "lead": section!.Parts.Add(new("lead", words[1], "", ReadNotes(words[2..], section.Bars))); break;
                    case "second": section!.Parts.Add(new("second", words[1], "", [])); break;
                    case "comp": section!.Parts.Add(new("comp", words[1], words[2], [])); break;
                    case "bass" or "drums": section!.Parts.Add(new(words[0], "bass", words[1], [])); break;
                    default: throw new FormatException($"unknown line '{words[0]}'");
                }
            }
            catch (Exception fault) when (fault is FormatException or IndexOutOfRangeException or NullReferenceException
                or ArgumentException)
            {
                throw new FormatException($"{file}:{number}: {fault.Message}", fault);
            }
        }
        // Looks names up only after the last line, so order may stand above the sections it names;
        // an unknown name throws here. Sixteen bars at tempo 120 give 16 * 8 * 30 / 120 = 32
        // seconds, or 35 if the song ends.
        Length = order.Sum(name => sections[name].Bars) * 8 * 30 / tempo + (ends ? Tail : 0);
    }

    /// <summary>
    /// The invariant culture reads "0.5" alike on every machine.
    /// </summary>
    private static float Number(string text) => float.Parse(text, CultureInfo.InvariantCulture);

    /// <summary>
    /// Each word is a bar, shared evenly by its chords: "C,Am" as the second bar gives C at 8 and
    /// Am at 12, four eighths each. The divisions are whole, so one, two, four or eight chords fill
    /// a bar exactly.
    /// </summary>
    private static void ReadChords(Section section, string[] bars)
    {
        section.Bars = bars.Length;
        for (var bar = 0; bar < bars.Length; bar++)
        {
            var parts = bars[bar].Split(',');
            for (var i = 0; i < parts.Length; i++)
                section.Chords.Add(ReadChord(parts[i], bar * 8 + i * 8 / parts.Length, 8 / parts.Length));
        }
    }

    /// <summary>
    /// "Am7/G" gives root 9, notes 0, 3, 7, 10 above it and bass 7; without a slash the bass is the
    /// root. Each chord has at least three notes, and Bass relies on the second.
    /// </summary>
    private static Chord ReadChord(string text, int at, int eighths)
    {
        var slash = text.Split('/');
        var root = Degree(slash[0], out var rest);
        int[] notes = rest switch
        {
            "" => [0, 4, 7],
            "m" => [0, 3, 7],
            "7" => [0, 4, 7, 10],
            "m7" => [0, 3, 7, 10],
            "maj7" => [0, 4, 7, 11],
            "maj9" => [0, 4, 7, 11, 14],
            "m9" => [0, 3, 7, 10, 14],
            "9" => [0, 4, 7, 10, 14],
            "add9" => [0, 4, 7, 14],
            "sus4" => [0, 5, 7],
            "7sus4" => [0, 5, 7, 10],
            "6" => [0, 4, 7, 9],
            "dim" => [0, 3, 6],
            _ => throw new FormatException($"no chord '{text}'"),
        };
        return new(at, eighths, root, slash.Length > 1 ? Degree(slash[1], out _) : root, notes);
    }

    /// <summary>
    /// The position in the string is the number of semitones above C, the spaces standing for black
    /// keys. "Bbm7" gives 11 - 1 = 10 and leaves "m7"; "Cb" wraps to 11. For a melody note the rest
    /// is its octave.
    /// </summary>
    private static int Degree(string text, out string rest)
    {
        var degree = "C D EF G A B".IndexOf(text[0]);
        if (degree < 0)
            throw new FormatException($"no note '{text}'");
        var shift = text.Length > 1 ? text[1] switch { '#' => 1, 'b' => -1, _ => 0 } : 0;
        rest = text[(shift == 0 ? 1 : 2)..];
        return (degree + shift + 12) % 12;
    }

    /// <summary>
    /// Reads words such as "A4:2", which is note 9 + 12 + 48 = 69 for two eighths; "r:2" is a rest.
    /// </summary>
    private static (int, float)[] ReadNotes(string[] words, int bars)
    {
        var notes = new List<(int, float)>();
        var place = 0f;
        var bar = 1;
        foreach (var word in words)
        {
            if (word == "|")
            {
                // The place runs on through the melody, so the second bar line must stand at 16.
                // Exact comparison works for halves and quarters of an eighth, which a float holds
                // exactly.
                if (place != bar * 8)
                    throw new FormatException($"bar {bar} has {place - (bar - 1) * 8} eighths instead of 8");
                bar++;
                continue;
            }
            var parts = word.Split(':');
            var eighths = Number(parts[1]);
            notes.Add((parts[0] == "r" ? -1 : Degree(parts[0], out var octave) + 12 + 12 * int.Parse(octave, CultureInfo.InvariantCulture),
                eighths));
            place += eighths;
        }
        // Checks the whole even if no bar lines were written, so that the melody can't drift from
        // the chords.
        return place == bars * 8 ? [.. notes] : throw new FormatException($"{place} eighths of melody over {bars} bars");
    }

    /// <summary>What a listener follows: the melody and the drums of one section, in sixteenths from its start.</summary>
    public sealed record Passage(string Name, int Start, int Bars, (int At, int Length, int Note)[] Melody, (int At, char Kind)[] Drums);

    /// <summary>
    /// Yields a passage for each entry of order, so a repeated section comes again with a later
    /// Start. Places are on the even grid, without swing.
    /// </summary>
    public IEnumerable<Passage> Passages()
    {
        var start = 0;
        foreach (var name in order)
        {
            var section = sections[name];
            var melody = new List<(int, int, int)>();
            var place = 0f;
            foreach (var (note, eighths) in section.Parts.Find(static part => part.Kind == "lead")?.Notes ?? [])
            {
                // Two sixteenths to an eighth; finer fractions are cut off. A rest adds no note
                // but still moves the place.
                if (note >= 0)
                    melody.Add(((int)(place * 2), (int)(eighths * 2), note));
                place += eighths;
            }
            // Sorts by place and then by kind, since Hits goes drum by drum within a bar.
            yield return new(name, start, section.Bars, [.. melody],
                [.. section.Parts.Where(static part => part.Kind == "drums").SelectMany(part => Hits(part.Manner, section.Bars))
                    .Select(static hit => ((int)(hit.At * 2), hit.Kind)).Order()]);
            start += section.Bars * 16;
        }
    }

    public Track Play()
    {
        var length = (int)(Length * Track.Rate);
        // What rings in the room, and what stays dry: bass and drums.
        Track room = new(length, !ends), dry = new(length, !ends);
        // Each task writes only its own track, so no lock is needed.
        Parallel.Invoke(() => Play(room, part => part.Kind is not ("bass" or "drums")),
            () => Play(dry, part => part.Kind is "bass" or "drums"));
        // The order matters: room joins the mix before it takes in some of the dry sound for the
        // reverb. The other way round, bass and drums would enter the mix at 1.22 instead of 1.
        var mix = new Track(length, !ends);
        mix.Add(dry, 1);
        mix.Add(room, 1);
        room.Add(dry, 0.22f);
        return mix.Reverb(1.1f, 0.82f, room).Master(0.15f * level);
    }

    /// <summary>
    /// Start counts eighths from the beginning of the song, so a repeated section is rendered anew
    /// at its later place.
    /// </summary>
    private void Play(Track track, Func<Part, bool> isWanted)
    {
        var start = 0;
        foreach (var name in order)
        {
            var section = sections[name];
            foreach (var part in section.Parts.Where(isWanted))
                Play(track, section, part, start);
            start += section.Bars * 8;
        }
    }

    /// <summary>
    /// Gives the sample at which a place in the song falls. At tempo 120 with swing 0.1, eighth 3
    /// moves from 0.75 to 0.8 seconds, while 3.5 isn't whole and stays. Sections start at multiples
    /// of 8, so odd places stay odd in the song.
    /// </summary>
    private int At(float eighth)
    {
        // Swing delays every second eighth.
        var isOdd = (int)eighth % 2 == 1 && eighth == (int)eighth;
        return (int)((eighth + (isOdd ? swing * 2 : 0)) * 30 / tempo * Track.Rate);
    }

    private void Play(Track track, Section section, Part part, int start)
    {
        // Callers give places within the section; start is added here, before At applies the
        // swing.
        void Note(string voice, int note, float at, float eighths, float gain, float pan) =>
            Instruments.Play(track, voice, note, At(start + at), (int)(eighths * 30 / tempo * Track.Rate), gain, pan);

        switch (part.Kind)
        {
            case "lead":
                float place = 0;
                foreach (var (note, eighths) in part.Notes)
                {
                    // Sounds for 94 percent of its written length, which parts it from the next
                    // note, and is louder at the start of a bar.
                    if (note >= 0)
                        Note(part.Voice, note, place, eighths * 0.94f, place % 8 == 0 ? 0.78f : 0.7f, 0.06f);
                    place += eighths;
                }
                break;
            case "second":
                // Sings the chord's note below the melody, on its longer notes.
                place = 0;
                // Needs a lead in the same section, or First throws.
                foreach (var (note, eighths) in section.Parts.First(each => each.Kind == "lead").Notes)
                {
                    // Chords are stored in order of time, so the last one begun is the one
                    // sounding.
                    var chord = section.Chords.Last(each => each.At <= place);
                    if (note >= 0 && eighths > 1)
                    {
                        // Starts three semitones down and sinks to a note of the chord: under E4,
                        // 64, in C major it tries 61 and takes 60. It ends within twelve steps,
                        // since chord notes recur in each octave.
                        var below = note - 3;
                        while (!chord.Notes.Any(each => (each + chord.Root - below) % 12 == 0))
                            below--;
                        Note(part.Voice, below, place, eighths * 0.9f, 0.32f, -0.35f);
                    }
                    place += eighths;
                }
                break;
            case "comp": foreach (var chord in section.Chords) Comp(part, chord, Note); break;
            case "bass":
                // The bass of the next chord is the goal of a walking bass; the last chord leads
                // back to the section's first.
                for (var i = 0; i < section.Chords.Count; i++)
                    Bass(part.Manner, section.Chords[i], section.Chords[(i + 1) % section.Chords.Count].Bass, Note);
                break;
            case "drums": Drums(track, part.Manner, section.Bars, start); break;
        }
    }

    /// <summary>The chord's notes near middle C, so that neighbours move little.</summary>
    private static int[] Close(Chord chord) =>
        [.. chord.Notes.Select(note => { var place = (chord.Root + note) % 12; return place > 7 ? place + 48 : place + 60; }).Distinct()
            .Order()];

    private static void Comp(Part part, Chord chord, Action<string, int, float, float, float, float> note)
    {
        var notes = Close(chord);
        // Plays the chord's notes from low to high, each a roll later than the one before and
        // further to the right.
        void All(float at, float eighths, float gain, float roll = 0)
        {
            for (var i = 0; i < notes.Length; i++)
                note(part.Voice, notes[i], chord.At + at + i * roll, eighths, gain, -0.3f + i * 0.2f);
        }
        var length = chord.Eighths;
        switch (part.Manner)
        {
            case "pad": All(0, length, 0.42f); break;
            case "soft":
                // A chord of half a bar gets only this first stroke.
                All(0, 3, 0.34f, 0.04f);
                if (length > 4) { All(3, 1.5f, 0.22f); All(5, 2.6f, 0.28f, 0.04f); }
                break;
            case "strum":
                // Strokes past the chord's end are left out, so a chord of four eighths gets those
                // at 0, 2 and 3.
                foreach (var (at, gain) in new[] { (0f, 0.3f), (2f, 0.2f), (3f, 0.24f), (5f, 0.24f), (6f, 0.2f), (7f, 0.16f) })
                    if (at < length)
                        All(at, 1.6f, gain, 0.05f);
                break;
            case "bounce": for (var at = 1; at < length; at += 2) All(at, 0.8f, 0.26f); break;
            case "drive":
                // Repeats root and fifth on each eighth, one on either side. The sum keeps the
                // root from 40 to 51: E gives 40, D sharp 51 and C 48.
                for (var at = 0; at < length; at++)
                    foreach (var shift in new[] { 0, 7 })
                        note(part.Voice, 40 + (chord.Root + 8) % 12 + shift, chord.At + at, 0.8f, at % 4 == 0 ? 0.4f : 0.27f,
                            shift == 0 ? -0.4f : 0.4f);
                break;
            case "arpeggio":
                ReadOnlySpan<int> steps = [0, 1, 2, 3, 4, 3, 2, 1];
                for (var at = 0; at < length; at++)
                {
                    // Steps beyond the chord's notes go on an octave higher: in a triad, step 4 is
                    // its second note plus 12.
                    var step = steps[at % 8];
                    note(part.Voice, notes[step % notes.Length] + step / notes.Length * 12, chord.At + at, 2.4f, at == 0 ? 0.36f : 0.25f,
                        -0.3f + step * 0.14f);
                }
                break;
            default: throw new FormatException($"no manner '{part.Manner}'");
        }
    }

    private static void Bass(string manner, Chord chord, int next, Action<string, int, float, float, float, float> note)
    {
        // From the A below to the G sharp above the bass's C.
        static int Low(int degree) => 33 + (degree + 3) % 12;
        var root = Low(chord.Bass);
        // Drops a note that would begin after the chord ends, so the patterns can be written for a
        // whole bar and still suit shorter chords.
        void Play(int pitch, float at, float eighths, float gain = 0.62f)
        {
            if (at < chord.Eighths)
                note("bass", pitch, chord.At + at, eighths, gain, 0);
        }
        switch (manner)
        {
            case "round": Play(root, 0, 3.4f); Play(root + 7, 4, 3.2f, 0.46f); break;
            case "pulse":
                Play(root, 0, 2.6f);
                Play(root, 3, 0.9f, 0.46f);
                Play(root, 4, 1.7f, 0.56f);
                Play(root + 7, 6, 1.7f, 0.46f);
                break;
            case "drive":
                // The eighth note of a full bar jumps up an octave.
                for (var at = 0; at < chord.Eighths; at++)
                    Play(at == 7 ? root + 12 : root, at, 0.82f, at % 2 == 0 ? 0.6f : 0.46f);
                break;
            case "walk":
                Play(root, 0, 1.9f); Play(root + chord.Notes[1], 2, 1.9f, 0.5f); Play(root + 7, 4, 1.9f, 0.54f);
                // The last step lands a semitone from the next bass, below it if that lies more
                // than four semitones above the root, otherwise above it: from C at 36, G at 43 is
                // reached by 42 and D at 38 by 39.
                var goal = Low(next);
                Play(goal > root + 4 ? goal - 1 : goal + 1, 6, 1.8f, 0.48f);
                break;
        }
    }

    /// <summary>
    /// Passes places through At, so whole odd eighths swing and the sixteenths between them don't.
    /// </summary>
    private void Drums(Track track, string manner, int bars, int start)
    {
        foreach (var (kind, at, gain) in Hits(manner, bars))
            Instruments.Drum(track, kind, At(start + at), gain);
    }

    /// <summary>Places in eighths.</summary>
    private static IEnumerable<(char Kind, float At, float Gain)> Hits(string manner, int bars)
    {
        // One sign a sixteenth.
        (char Kind, string Hits, float Gain)[] lines = manner switch
        {
            "pop" => [('k', "x.....x.x.......", 0.6f), ('s', "....x.......x...", 0.42f), ('h', "x.x.x.x.x.x.x.x.", 0.5f)],
            "full" => [('k', "x.....x.x..x....", 0.66f), ('s', "....x.......x..o", 0.5f), ('h', "x.xxx.x.x.xxx.x.", 0.55f),
                ('o', "..............x.", 0.4f)],
            "drive" => [('k', "x...x...x...x.x.", 0.7f), ('s', "....x.......x...", 0.55f), ('h', "xxxxxxxxxxxxxxxx", 0.42f),
                ('o', "..x...x...x...x.", 0.3f)],
            "brush" => [('k', "x.........x.....", 0.42f), ('r', "....x.......x...", 0.3f), ('b', "x.x.x.x.x.x.x.x.", 0.62f),
                ('h', "....x.......x...", 0.3f)],
            _ => throw new FormatException($"no drums '{manner}'"),
        };
        for (var bar = 0; bar < bars; bar++)
        {
            // A crash opens the section in the two louder manners.
            if (bar == 0 && (manner is "full" or "drive"))
                yield return ('c', 0, 0.6f);
            foreach (var (kind, hits, gain) in lines)
                for (var i = 0; i < 16; i++)
                {
                    // In the last bar the snare adds hits at sixteenths 10, 13, 14 and 15 to lead
                    // onwards; "brush" has no 's' line and so no fill.
                    var isFill = bar == bars - 1 && kind == 's' && i is 10 or (>= 13);
                    // Sixteenth 13 of the fourth bar falls at 3 * 8 + 6.5 = 30.5 eighths. Signs
                    // 'o' and fills sound at 0.6 of the line's gain, quarters in full and the
                    // others at 0.78.
                    if (hits[i] != '.' || isFill)
                        yield return (kind, bar * 8 + i / 2f, gain * (hits[i] == 'o' || isFill ? 0.6f : i % 4 == 0 ? 1 : 0.78f));
                }
        }
    }
}
