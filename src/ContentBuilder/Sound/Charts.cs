using Newtonsoft.Json;
using Zorv.Data;
using Zorv.Tables;

namespace Zorv.ContentBuilder;

/// <summary>
/// The charts of a song, made from the very notes that it plays: a player that knows the song knows the chart. Rising notes lie right, falling ones
/// left; a cymbal takes both hands; long tones are held, with a tick on each beat; a phrase ends with a flick. Places are sixteenths.
/// </summary>
public static class Charts
{
    private const int Beat = 4, Bar = 16, Phrase = 4 * Bar;

    /// <summary>Seconds. Hands can't part sooner, nor begin before they have seen what comes.</summary>
    private const float ClosestLanes = 0.12f, First = 1;

    /// <summary>Quicker steps change hands instead of keeping to the melody.</summary>
    private const float Run = 0.2f, Double = 0.15f, Answer = 0.3f;

    private sealed record Manner(Difficulty Difficulty, int Grid, float Closest, float HeldFrom, int Rest, string[] Drums);

    /// <summary>
    /// Which places of the melody count, how many seconds lie between two notes at least, from how many on a tone is held, how much of it
    /// is left to the finger's way back, and which drums fill the melody's rests on beats, eighths and sixteenths.
    /// </summary>
    private static readonly Manner[] Manners =
    [
        new(Difficulty.Normal, Beat, 0.45f, 0.95f, 4, ["", "", ""]),
        new(Difficulty.Hard, 2, 0.17f, 1, 2, ["", "", ""]),
        new(Difficulty.VeryHard, 2, 0.17f, 1, 2, ["ks", "ks", ""]),
        new(Difficulty.Extreme, 1, ClosestLanes, 1.1f, 2, ["ksh", "ksoh", "ksh"]),
    ];

    private struct Note(int at, NoteLine line)
    {
        public readonly int At = at;
        public NoteLine Line = line;

        /// <summary>Where it is let go; 0 for a tap.</summary>
        public int End;
        public bool IsFlick;
        public bool IsDrum;
    }

    /// <summary>The key stands in the delivered configuration.</summary>
    private static readonly Lazy<Dictionary<string, string>> Settings = new(static () =>
        JsonConvert.DeserializeObject<Dictionary<string, string>>(
            File.ReadAllText(Path.Combine(Sources.Content, "builtin", "GameMainConfig.json")))!);

    /// <summary>Every chart's file by its name.</summary>
    public static IEnumerable<(string Name, byte[] File)> Files() =>
        Music.Files.Select(static file => new Song(file)).SelectMany(Of)
            .Select(static chart => (chart.Name, chart.Data.Write(Settings.Value.GetValueOrDefault)));

    public static IEnumerable<(string Name, MinigameBeatmapData Data)> Of(Song song)
    {
        var before = 0;
        foreach (var name in song.Charts)
        {
            var manner = Array.Find(Manners, manner => $"{manner.Difficulty}" == name)
                ?? throw new DescriptionException($"{song.Name}.song", $"there is no chart '{name}'");
            var data = new MinigameBeatmapData { NoteList = [.. Place(song, manner).SelectMany(Entries)] };
            Check(song, name, data, before);
            before = data.NoteList.Count;
            yield return ($"{Music.Title(song.Name)}_{name}", data);
        }
    }

    private static List<Note> Place(Song song, Manner manner)
    {
        var notes = new List<Note>();
        // Beginnings and quiet bars are there to be listened to.
        foreach (var passage in song.Passages().Where(static passage => passage.Melody.Length > 0))
        {
            var own = Melody(song, manner, passage);
            Fill(song, manner, passage, own);
            notes.AddRange(own.OrderBy(static note => note.At));
        }
        return Part(song, notes);
    }

    private static float Seconds(Song song, int sixteenths) => sixteenths * 15 / song.Tempo;

    private static List<Note> Melody(Song song, Manner manner, Song.Passage passage)
    {
        var notes = new List<Note>();
        var (last, line, pitch) = (-Bar, NoteLine.Left, 0);
        var chosen = passage.Melody.Where(tone => tone.At % manner.Grid == 0).ToList();
        for (var i = 0; i < chosen.Count; i++)
        {
            var (at, length, tone) = chosen[i];
            var gap = Seconds(song, at - last);
            if (gap < manner.Closest && (notes.Count == 0 || notes[^1].End == 0))
                continue;
            if (notes.Count > 0)
                line = gap < Run ? Other(line) : tone > pitch ? NoteLine.Right : tone < pitch ? NoteLine.Left : line;
            var note = new Note(passage.Start + at, line);
            var isLast = i + 1 == chosen.Count || chosen[i + 1].At / Phrase > at / Phrase;
            if (Seconds(song, length) >= manner.HeldFrom)
                note.End = note.At + length - manner.Rest;
            note.IsFlick = isLast;
            notes.Add(note);
            last = note.End > 0 ? note.End - passage.Start : at;
            pitch = tone;
        }
        return notes;
    }

    private static NoteLine Other(NoteLine line) => line == NoteLine.Left ? NoteLine.Right : NoteLine.Left;

    /// <summary>Cymbals, and the drums where the melody rests.</summary>
    private static void Fill(Song song, Manner manner, Song.Passage passage, List<Note> notes)
    {
        foreach (var at in passage.Drums.Where(static hit => hit.Kind == 'c').Select(hit => hit.At + passage.Start))
        {
            notes.RemoveAll(note => note.At == at);
            notes.Add(new(at, NoteLine.Both));
        }
        for (var step = 0; step < 3; step++)
            foreach (var (place, kind) in passage.Drums)
            {
                var at = place + passage.Start;
                if ((place % Beat == 0 ? 0 : place % 2 == 0 ? 1 : 2) == step && manner.Drums[step].Contains(kind)
                    // The next passage begins with a note as well.
                    && Seconds(song, passage.Bars * Bar - place) >= manner.Closest
                    && notes.TrueForAll(note => IsFree(song, manner, note, at)))
                    notes.Add(new(at, kind == 's' || place / 2 % 2 == 1 ? NoteLine.Right : NoteLine.Left) { IsDrum = true });
            }
    }

    /// <summary>A flick wants a moment for the finger to come back.</summary>
    private static bool IsFree(Song song, Manner manner, Note note, int at) =>
        at < note.At ? Seconds(song, note.At - at) >= manner.Closest
        : Seconds(song, at - Math.Max(note.At, note.End)) >= (note.IsFlick ? Math.Max(0.3f, manner.Closest) : manner.Closest);

    /// <summary>One finger isn't quick enough for two sixteenths in a row, and drums answer the other hand.</summary>
    private static List<Note> Part(Song song, List<Note> notes)
    {
        for (var i = 1; i < notes.Count; i++)
            if (notes[i] is { End: 0, Line: not NoteLine.Both } note && note.Line == notes[i - 1].Line
                && Seconds(song, note.At - notes[i - 1].At) < (note.IsDrum ? Answer : Double))
                notes[i] = note with { Line = Other(note.Line) };
        return notes;
    }

    private static IEnumerable<MinigameNoteData> Entries(Note note)
    {
        MinigameNoteData Entry(int at, NoteType type, NoteProperty property) =>
            new() { TimePosition = (float)at / Beat, LinePosition = note.Line, Type = type, Property = property };

        if (note.End == 0)
        {
            yield return Entry(note.At, NoteType.Normal, note.IsFlick ? NoteProperty.Flick : NoteProperty.Normal);
            yield break;
        }
        yield return Entry(note.At, NoteType.Long, NoteProperty.Normal);
        for (var at = (note.At / Beat + 1) * Beat; at < note.End; at += Beat)
            yield return Entry(at, NoteType.Long, NoteProperty.Normal);
        yield return Entry(note.End, NoteType.Long, note.IsFlick ? NoteProperty.Flick : NoteProperty.LongEnd);
    }

    /// <summary>
    /// The melody and the charts below it, a sign a sixteenth: l and r are taps, B both, L and R begin a hold, - lies on it, ) lets it go,
    /// &lt; and > are flicks.
    /// </summary>
    public static IEnumerable<string> Show(Song song)
    {
        var charts = Of(song).ToList();
        foreach (var (name, data) in charts)
            yield return $"{name}: {data.NoteList.Count} notes, {data.NoteList.Count / song.Length:0.0} a second";
        foreach (var passage in song.Passages())
            for (var bar = 0; bar < passage.Bars; bar++)
            {
                var start = bar * Bar;
                var heard = new string([.. Enumerable.Range(start, Bar).Select(at =>
                    passage.Melody.Any(tone => tone.At == at) ? 'o' : passage.Melody.Any(tone => tone.At < at && at < tone.At + tone.Length)
                    ? '=' : '.')]);
                yield return $"{passage.Name,-3}{passage.Start / Bar + bar + 1,3}  {heard}  "
                    + string.Join("  ", charts.Select(chart => Signs(chart.Data, passage.Start + start)));
            }
    }

    private static string Signs(MinigameBeatmapData data, int start)
    {
        var signs = new string('.', Bar).ToCharArray();
        var isHeld = false;
        foreach (var note in data.NoteList)
        {
            var at = (int)(note.TimePosition * Beat) - start;
            var isRight = note.LinePosition == NoteLine.Right;
            var isEnd = note.Type != NoteType.Normal && note.Property != NoteProperty.Normal;
            var sign = note.Property == NoteProperty.Flick ? isRight ? '>' : '<' : isEnd ? ')' : isHeld ? '-'
                : note.LinePosition == NoteLine.Both ? 'B' : note.Type == NoteType.Long ? isRight ? 'R' : 'L' : isRight ? 'r' : 'l';
            isHeld = note.Type != NoteType.Normal && !isEnd;
            if (at is >= 0 and < Bar)
                signs[at] = sign;
        }
        return new(signs);
    }

    /// <summary>A hold that never closes would swallow all that follows.</summary>
    private static void Check(Song song, string name, MinigameBeatmapData data, int easier)
    {
        void Refuse(MinigameNoteData note, string fault) =>
            throw new DescriptionException($"{song.Name}.song", $"bar {(int)(note.TimePosition / 4) + 1} of {name}: {fault}");

        MinigameNoteData? last = null, head = null;
        foreach (var note in data.NoteList)
        {
            var time = note.TimePosition * 60 / song.Tempo;
            if (time < First)
                Refuse(note, $"the first note comes before {First} s");
            if (time > song.Length)
                Refuse(note, "the last note comes after the song's end");
            if (last != null && last.LinePosition != note.LinePosition && (note.TimePosition - last.TimePosition) * 60 / song.Tempo
                < ClosestLanes)
                Refuse(note, $"notes of different lanes are closer than {ClosestLanes} s");
            if (note.Type != NoteType.Normal)
                head = note.Property != NoteProperty.Normal ? null : head ?? note;
            else if (head != null)
                Refuse(head, "a hold never closes");
            last = note;
        }
        if (head != null)
            Refuse(head, "a hold never closes");
        if (last == null || data.NoteList.Count < easier)
            throw new DescriptionException($"{song.Name}.song", $"{name} has fewer notes than the chart before it");
    }

    /// <summary>What tables say about a song is what is heard, and each chart that they name exists.</summary>
    public static void Check(WorldTables tables)
    {
        var songs = Music.Files.Select(static file => new Song(file)).ToDictionary(static song => Music.Address(song.Name));
        var paths = tables["BGM"].ToDictionary(static row => $"{row["Id"]}", static row => $"{row["Path"]}");
        var charts = songs.Values.SelectMany(static song => song.Charts.Select(chart => $"{Music.Title(song.Name)}_{chart}")).ToHashSet();
        foreach (var row in tables["MiniGameRhythmBgm"])
        {
            if (!paths.TryGetValue($"{row["Bgm"]}", out var path) || !songs.TryGetValue(path, out var song))
                throw new DescriptionException(row.Place, $"there is no song for the music {row["Bgm"]}");
            if ($"{row["Bpm"]}" != $"{song.Tempo}" || $"{row["BgmLength"]}" != $"{(int)song.Length}")
                throw new DescriptionException(row.Place, $"{song.Name}.song has {song.Tempo} beats a minute and lasts {(int)song.Length} s");
        }
        foreach (var row in tables["MiniGameRhythm"])
            if (!charts.Contains($"{row["RhythmFileName"]}"))
                throw new DescriptionException(row.Place, $"no song has the chart {row["RhythmFileName"]}");
    }
}
