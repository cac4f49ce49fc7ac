using Zorv.ContentBuilder;
using World = Zorv.Engine.Testing.World;

namespace Zorv.Game.Tests;

/// <summary>
/// A pair of hands: by how many seconds its strikes scatter, how many notes it overlooks, and how many notes a second it follows. Of each
/// further one it overlooks `Lost` more, and as many again it strikes on the wrong side.
/// </summary>
internal sealed record Hands(float Scatter, float Overlooked, float Follows, float Lost);

/// <summary>
/// Plays a song on the four keys as it stands in the chart. Hands that keep time can't wait to see what became of the last note: one that
/// was overlooked is often paid for by the next.
/// </summary>
internal sealed class SongPlayer(MinigameRhythmLogicManager game, World world, int seed, Hands hands)
{
    /// <summary>Seconds for which a key is down, and around a note in which others crowd it.</summary>
    private const float Tap = 0.09f, Crowd = 0.5f;

    private enum Deed
    {
        Press,
        Flick,
        FlickHeld,
        Lift,
    }

    private sealed record Stroke(float Time, int Lane, MinigameNoteObjectData Note, Deed Deed);

    private static readonly char[] held = ['F', 'J'], flicked = ['D', 'K'];

    private readonly Random random = new(seed);

    /// <summary>For which note each lane's finger is down.</summary>
    private readonly MinigameNoteObjectData?[] down = new MinigameNoteObjectData?[2];

    /// <summary>All charts of the sample world, as the builder makes them.</summary>
    public static IReadOnlyList<(MiniGameRhythmBgmInfo Song, MiniGameRhythmData Stage, MinigameBeatmapData Chart)> Charts
    {
        get
        {
            var files = Music.Files.Select(static file => new Song(file)).SelectMany(ContentBuilder.Charts.Of)
                .ToDictionary(static chart => chart.Name, static chart => chart.Data);
            return [.. DataManager.GetTable<MiniGameRhythmExcelTable>().Rows().Select(row => new MiniGameRhythmData(row)).Select(stage =>
                (DataManager.Need<MiniGameData>().FindBgmInfo(stage.RhythmBgmId)!, stage, files[stage.RhythmFileName]))];
        }
    }

    /// <summary>False when the life ran out.</summary>
    public bool Play((MiniGameRhythmBgmInfo Song, MiniGameRhythmData Stage, MinigameBeatmapData Chart) chart)
    {
        game.Initialize(chart.Song, new MinigameRhythmOption(), chart.Stage, null);
        game.Chart = chart.Chart;
        game.PrepareGame();
        var strokes = Plan([.. game.Notes.SceneNoteData.Where(static note => !note.IsTick && !note.IsLongnoteEndMark)]);
        game.StartGame();
        for (var next = 0; game.IsStarted; world.Frames(1, random.Next(200) == 0 ? 0.1f : 1 / 60f))
            for (; next < strokes.Count && strokes[next].Time <= game.GetCurrentMusicTime(); next++)
                Do(strokes[next]);
        Lift(0);
        Lift(1);
        world.Frames(3);
        return game.Score.HPValue > 0;
    }

    private List<Stroke> Plan(MinigameNoteObjectData[] notes)
    {
        var strokes = new List<Stroke>();
        foreach (var note in notes)
        {
            var rate = notes.Count(other => MathF.Abs(other.realTimePosition - note.realTimePosition) <= Crowd) / (2 * Crowd);
            var lost = hands.Lost * Math.Max(rate - hands.Follows, 0);
            if (random.NextSingle() < hands.Overlooked + lost)
                continue;
            var lane = (int)note.LinePosition;
            var at = note.realTimePosition + Scatter();
            if (note.LinePosition != NoteLine.Both)
                strokes.AddRange(Strike(note, random.NextSingle() < lost ? 1 - lane : lane, at));
            else
                strokes.AddRange([.. Strike(note, 0, at), .. Strike(note, 1, at + Scatter() / 3)]);
        }
        return [.. strokes.OrderBy(static stroke => stroke.Time)];
    }

    private IEnumerable<Stroke> Strike(MinigameNoteObjectData note, int lane, float at)
    {
        yield return new(at, lane, note, note.IsFlick ? Deed.Flick : Deed.Press);
        var end = note.LongNotePair;
        var up = end == null ? at + Tap : end.realTimePosition + Scatter();
        if (end is { IsFlick: true })
        {
            yield return new(up, lane, note, Deed.FlickHeld);
            up += Tap;
        }
        yield return new(up, lane, note, Deed.Lift);
    }

    private void Do(Stroke stroke)
    {
        var lane = stroke.Lane;
        if (stroke.Deed is Deed.Press or Deed.Flick)
        {
            Lift(lane);
            down[lane] = stroke.Note;
            KeyFingers.Press((stroke.Deed == Deed.Press ? held : flicked)[lane]);
        }
        else if (down[lane] != stroke.Note)
            return;
        else if (stroke.Deed == Deed.FlickHeld)
            KeyFingers.Press(flicked[lane]);
        else
            Lift(lane);
    }

    private void Lift(int lane)
    {
        down[lane] = null;
        KeyFingers.Release(held[lane]);
        KeyFingers.Release(flicked[lane]);
    }

    /// <summary>Twelve throws make a bell.</summary>
    private float Scatter() => (Enumerable.Range(0, 12).Sum(_ => random.NextSingle()) - 6) * hands.Scatter;
}
