using System.Numerics;
using Zorv.ContentBuilder;
using Zorv.Minigames;
using World = Zorv.Engine.Testing.World;

namespace Zorv.Game.Tests;

/// <summary>
/// Two hands with faults. `ease` tells how many notes a second they follow without trouble: beyond that they miss more and more, and reach
/// for the wrong side.
/// </summary>
internal sealed class SongPlayer(MinigameRhythmLogicManager game, World world, int seed, float ease)
{
    private readonly Random random = new(seed);
    private readonly bool[] held = new bool[2];

    /// <summary>When and where the next note is struck.</summary>
    private (int Note, float Early, int[] Lanes, bool IsSkipped) plan = (-1, 0, [], false);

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
        game.Initialize(chart.Song, new MinigameRhythmOption(), chart.Stage, null, null);
        game.Chart = chart.Chart;
        game.PrepareGame();
        game.StartGame();
        while (game.IsStarted)
        {
            Act();
            world.Frames(1, random.Next(50) == 0 ? 0.2f : 1 / 30f);
        }
        foreach (var lane in new[] { 0, 1 })
            LetGo(lane);
        world.Frames(1);
        return game.HPValue > 0;
    }

    private void Act()
    {
        var at = game.CurrentJudgedNoteIndex;
        if (at >= game.TotalNoteCount)
            return;
        var note = game.SceneNoteData[at];
        if (plan.Note != at && !note.IsTick && !note.IsLongnoteEndMark)
            plan = Plan(note, at);
        // A held one ends with its lift or flick, and now and then too early.
        if (note.IsTick || note.IsLongnoteEndMark)
        {
            if (note.IsLongnoteEndMark && note.remainTime < 0.05f || random.Next(400) == 0)
                foreach (var lane in LanesOf(note))
                    if (note.IsFlick && held[lane])
                        Input.Report(lane, TouchPhase.Moved, PlaceOf(lane) + new Vector2(0, 50));
                    else
                        LetGo(lane);
            return;
        }
        if (note.IsFlick && note.IsPressed)
        {
            foreach (var lane in plan.Lanes)
                Input.Report(lane, TouchPhase.Moved, PlaceOf(lane) + new Vector2(0, 50));
            return;
        }
        foreach (var lane in new[] { 0, 1 })
            if (held[lane] && !note.IsPressed)
                LetGo(lane);
        if (plan.IsSkipped || note.remainTime > plan.Early || note.IsPressed)
            return;
        plan.IsSkipped = true;
        foreach (var lane in plan.Lanes)
        {
            Input.Report(lane, TouchPhase.Began, PlaceOf(lane));
            held[lane] = true;
        }
    }

    private (int, float, int[], bool) Plan(MinigameNoteObjectData note, int at)
    {
        // Notes a second, by the last three.
        var before = game.SceneNoteData[Math.Max(at - 3, 0)];
        var rate = at < 3 ? 0 : 3 / Math.Max(note.realTimePosition - before.realTimePosition, 0.1f);
        var trouble = Math.Max(rate / ease - 1, 0);
        // The sum of three is nearly a bell.
        var early = (random.NextSingle() + random.NextSingle() + random.NextSingle() - 1.5f) * 0.13f * (1 + trouble);
        var isWrong = random.NextSingle() < 0.01f + 0.08f * trouble && note.LinePosition != NoteLine.Both;
        return (at, early, isWrong ? [1 - (int)note.LinePosition] : LanesOf(note), random.NextSingle() < 0.02f + 0.12f * trouble);
    }

    private static int[] LanesOf(MinigameNoteObjectData note) => note.LinePosition == NoteLine.Both ? [0, 1] : [(int)note.LinePosition];

    private static Vector2 PlaceOf(int lane) => new(320 + lane * 640, 500);

    private void LetGo(int lane)
    {
        if (held[lane])
            Input.Report(lane, TouchPhase.Ended, PlaceOf(lane));
        held[lane] = false;
    }
}
