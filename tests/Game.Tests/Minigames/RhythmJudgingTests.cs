/*
 * Plays rhythm songs by reported touches and frames run by hand, then reads the judgements from
 * rhythmSummary. The constructor loads the tables and sets up one game; Start gives it a chart,
 * Until lets time pass, and Press, Move, Release and Strike act as fingers. Grades runs the song
 * to its end and tells the result as letters. Later tests use the real charts through SongPlayer,
 * to compare the score with the server's count and to measure how hard each chart is. All of them
 * drive the same game object, so each sets its chart before it plays.
 */
using System.Numerics;
using Zorv.ContentBuilder;
using World = Zorv.Engine.Testing.World;

namespace Zorv.Game.Tests;

/// <summary>Songs played by fingers, without stage, screen or sound: what counts is in the records that the server gets.</summary>
[Collection(World.Collection)]
public sealed class RhythmJudgingTests : IDisposable
{
    /// <summary>
    /// Seconds in a beat. The helpers take beats, while the game's clock runs in seconds.
    /// </summary>
    private const float Beat = 0.5f;
    private const long Stage = 80101;
    private readonly World world = new();
    private readonly MinigameRhythmLogicManager game;
    private readonly MiniGameRhythmData stage;
    /// <summary>
    /// Whether the finger on each lane is down, so that a test can tell if there is anything to
    /// release.
    /// </summary>
    private readonly bool[] held = new bool[2];

    public RhythmJudgingTests()
    {
        // The tables come first, because the stage and its song are looked up in them.
        SampleBattle.LoadTables();
        Screen.Resize(1280, 720);
        var games = DataManager.Need<MiniGameData>();
        Assert.True(games.TryGetMiniGameRhythm(Stage, out var found));
        stage = found;
        game = new SceneObject("Song").AddComponent<MinigameRhythmLogicManager>();
        game.Initialize(Song, new MinigameRhythmOption(), stage, null);
        // The time manager and the input handler are there only after the game's own Initialize.
        game.TimeManager!.Initialize(0);
        game.InputHandler!.Initialize();
    }

    private MiniGameRhythmBgmInfo Song => DataManager.Need<MiniGameData>().FindBgmInfo(stage.RhythmBgmId)!;

    public void Dispose() => world.Dispose();

    private static MinigameNoteData Tap(float beat, NoteLine line = NoteLine.Left) =>
        new() { TimePosition = beat, LinePosition = line, Property = NoteProperty.Normal };

    private static MinigameNoteData Flick(float beat, NoteLine line = NoteLine.Left) =>
        new() { TimePosition = beat, LinePosition = line, Property = NoteProperty.Flick };

    /// <summary>Up to the sixth beat, with three ticks on it.</summary>
    private static IEnumerable<MinigameNoteData> Hold(float from, NoteProperty end) =>
        Enumerable.Range(0, 5).Select(part => new MinigameNoteData
        {
            TimePosition = from + (6 - from) * part / 4,
            Type = NoteType.Long,
            Property = part < 4 ? NoteProperty.Normal : end,
        });

    /// <summary>
    /// Notes must be given in the order of time, because NoteIndex is used to find each one again
    /// in the argument list.
    /// </summary>
    private void Start(params MinigameNoteData[] notes)
    {
        game.Chart = new MinigameBeatmapData { NoteList = [.. notes] };
        // PrepareGame makes the scene notes with times of the song's own tempo. They are replaced
        // after that and before StartGame, so play begins with the new times.
        game.PrepareGame();
        // Beats are half a second long, whatever song it is.
        foreach (var note in game.Notes.SceneNoteData)
            note.realTimePosition = notes[note.NoteIndex].TimePosition * Beat;
        game.StartGame();
    }

    private void Until(float beat)
    {
        // It stops at the first frame at or past the beat, so it may be up to a frame late. It
        // returns at once if the beat is past or the song has ended.
        while (game.IsStarted && game.GetCurrentMusicTime() < beat * Beat)
            world.Frames(1);
    }

    /// <summary>
    /// The screen is 1280 wide, so lane 0 at 320 and lane 1 at 960 are the middles of its two
    /// halves.
    /// </summary>
    private static Vector2 PlaceOf(int lane) => new(320 + lane * 640, 500);

    private void Press(params int[] lanes)
    {
        // All fingers are reported before the one frame runs, so they come down together, as a
        // note for both hands needs. The lane serves as the finger's number too.
        foreach (var lane in lanes)
        {
            Input.Report(lane, TouchPhase.Began, PlaceOf(lane));
            held[lane] = true;
        }
        world.Frames(1);
    }

    private void Release(params int[] lanes)
    {
        foreach (var lane in lanes)
        {
            Input.Report(lane, TouchPhase.Ended, PlaceOf(lane));
            held[lane] = false;
        }
        world.Frames(1);
    }

    private void Move(int lane)
    {
        // A shift of 60 pixels, which makes a flick. The finger stays down and must still be
        // released.
        Input.Report(lane, TouchPhase.Moved, PlaceOf(lane) - new Vector2(0, 60));
        world.Frames(1);
    }

    private void Strike(float beat, params int[] lanes)
    {
        Until(beat);
        Press(lanes);
        Release(lanes);
    }

    /// <summary>C, A and M for what was judged, and a dot for what never was.</summary>
    private string Grades
    {
        // Reading this has an effect: it plays what is left of the song, in frames of 0.2 seconds.
        // Counts and scores are therefore read after it. The limit of 1000 frames keeps a song
        // that doesn't end from hanging the test.
        get
        {
            for (var frame = 0; game.IsStarted && frame < 1000; frame++)
                world.Frames(1, 0.2f);
            return string.Concat(game.rhythmSummary!.MinigameJudgeRecords!.Select(static note => note.JudgeGradeOfThisNote switch
            {
                JudgeGrade.Critical => 'C',
                JudgeGrade.Attack => 'A',
                JudgeGrade.Miss => 'M',
                _ => '.',
            }));
        }
    }

    [Fact]
    public void Touches_are_judged_by_lane_and_time()
    {
        Start(Tap(2), Tap(3, NoteLine.Right), Tap(4, NoteLine.Both), Tap(5), Tap(6), Flick(7, NoteLine.Right), Tap(8));
        Strike(2, 0);
        // A quarter of a beat late is 0.125 seconds, which is still a hit but only an Attack.
        Strike(3.25f, 1);
        Strike(4, 0, 1);
        // The wrong hand loses the note that is next, and no other.
        Strike(5, 1);
        Strike(6, 0);
        Until(6.9f);
        // The flick is touched just before its beat; the movement in the next frame completes it.
        Press(1);
        Move(1);
        Release(1);
        // The note at 5 is lost to the wrong hand and the one at 8 is never touched. The longest
        // row of hits is the first three, as only 6 and 7 follow the first miss.
        Assert.Equal("CACMCCM", Grades);
        Assert.Equal((4, 1, 2, 3), (game.rhythmSummary!.CriticalCount, game.rhythmSummary.AttackCount, game.rhythmSummary.MissCount,
            game.rhythmSummary.MaxCombo));
    }

    /// <summary>What follows a held note is booked in its own place, however the hold ends.</summary>
    [Theory]
    [InlineData("to its end", "CCCCCCC")]
    [InlineData("flicked early", "CCCCCCC")]
    [InlineData("let go a little early", "CCCCCCC")]
    [InlineData("let go in the middle", "CC..MCC")]
    [InlineData("never touched", "M...MCC")]
    [InlineData("through a long frame", "CCCCCCC")]
    public void A_held_note_ends(string how, string grades)
    {
        var from = how == "through a long frame" ? 5.5f : 2;
        // The hold makes five records: its head, three ticks and its end. From beat 2 they lie at
        // 2, 3, 4, 5 and 6; the two taps make up the seven letters.
        Start([.. Hold(from, how == "flicked early" ? NoteProperty.Flick : NoteProperty.LongEnd), Tap(8), Tap(9, NoteLine.Right)]);
        if (how != "never touched")
        {
            Until(from);
            Press(0);
        }
        // Let go at 3.5, the parts at 2 and 3 have counted, those at 4 and 5 are never judged, and
        // the end is a miss. Let go at 5.75, the end is only 0.125 seconds away and still counts.
        Until(how switch
        {
            "flicked early" or "let go a little early" => 5.75f,
            "let go in the middle" => 3.5f,
            "through a long frame" => 5.55f,
            _ => 6.1f,
        });
        // From 5.55 this one frame leads to about 7.15, over the three ticks and the end at once,
        // and each must still be booked.
        if (how == "through a long frame")
            world.Frames(1, 0.8f);
        if (how == "flicked early")
            Move(0);
        // An untouched hold has no finger to lift, and a release without a press would be another
        // case.
        if (held[0])
            Release(0);
        Strike(8, 0);
        Strike(9, 1);
        Assert.Equal(grades, Grades);
    }

    [Fact]
    public void A_faultless_song_brings_the_whole_score_and_its_life()
    {
        // Fever would double it.
        game.Initialize(Song, new MinigameRhythmOption(), new MiniGameRhythmData { FeverScoreRate = 1 }, null);
        // Forty taps on beats 2 to 41, with the hands in turn. The remainder is used both as the
        // NoteLine and as the lane of the finger, so the two numberings must agree.
        Start([.. Enumerable.Range(2, 40).Select(static beat => Tap(beat, (NoteLine)(beat % 2)))]);
        for (var beat = 2; beat < 42; beat++)
            Strike(beat, beat % 2);
        Assert.Equal(new string('C', 40), Grades);
        // The score may fall short by one point at most and may never go above the maximum.
        Assert.InRange(game.rhythmSummary!.FinalScore, stage.MaxScore + stage.MaxHpScore - 1, stage.MaxScore + stage.MaxHpScore);
    }

    /// <summary>Below 0 the music hasn't begun yet. Each time she changes her mind once in the middle of the countdown.</summary>
    [Theory]
    [InlineData(8f)]
    [InlineData(-1.5f, 4f)]
    [InlineData(-2.9f, -0.05f, 0.02f)]
    [InlineData(3f, 3f, 3.01f, 7f)]
    public void Notes_and_music_agree_after_each_pause(params float[] pauses)
    {
        DeviceSaveDataRepository.Instance.Initialize();
        var loading = game.StartRoutine(game.SceneObject.AddComponent<MinigameAudioManager>().Initialize(""))!;
        // The sound has to be loaded before its clip is replaced by a minute of silence, which is
        // longer than the song is played here.
        Assert.True(world.Until(() => loading.IsDone));
        var music = game.GetComponent<SoundSource>()!;
        music.Clip = SoundClip.FromSamples("song", 1, SoundOutput.Rate, new short[60 * SoundOutput.Rate]);
        Start();
        foreach (var pause in pauses)
        {
            // The pauses are given in seconds, while Until takes beats. A second pause at the same
            // time comes at once, because that moment has passed.
            Until(pause / Beat);
            game.PauseGame();
            world.Frames(140);
            Assert.False(music.IsPlaying);
            game.ResumeGame();
            // The countdown is still running after these frames when the second pause interrupts
            // it; the 190 frames below let it run out.
            world.Frames(60);
            game.PauseGame();
            world.Frames(40);
            game.ResumeGame();
            world.Frames(190);
            Assert.True(game.IsPlaying);
        }
        world.Frames(240);
        // Music and notes keep their own time, so a pause that moved only one of them would show
        // here as a gap.
        Assert.InRange(music.Time - game.GetCurrentMusicTime(), -0.03f, 0.03f);
    }

    [Fact]
    public void A_song_that_plays_itself_leaves_nothing_out()
    {
        foreach (var chart in SongPlayer.Charts)
        {
            game.Initialize(chart.Song, new MinigameRhythmOption { AutoPlayOn = true }, chart.Stage, null);
            game.Chart = chart.Chart;
            game.PrepareGame();
            game.StartGame();
            // Every fiftieth frame is nine times as long as the others, so that several notes can
            // fall due in one step. There is no limit: a song that never ended would hang here.
            for (var frame = 0; game.IsStarted; frame++)
                world.Frames(1, frame % 50 == 0 ? 0.3f : 1 / 30f);
            Assert.True(game.rhythmSummary!.IsFullCombo, $"{chart.Stage.RhythmFileName}: {game.rhythmSummary.MaxCombo} of {game.Notes.TotalNoteCount}");
        }
    }

    /// <summary>Whatever hands do to a song, the server counts what the player has seen.</summary>
    [Fact]
    public void The_server_reaches_the_same_score()
    {
        var charts = SongPlayer.Charts;
        var won = 0;
        for (var run = 0; run < 1000; run++)
        {
            // The run chooses the chart in turn and sets the third value of Hands to 0 up to 5, so
            // that good and bad play are both tried.
            var player = new SongPlayer(game, world, run, new Hands(0.03f, 0.03f, run % 6, 0.02f));
            // Runs that aren't won are left out of the comparison.
            if (!player.Play(charts[run % charts.Count]))
                continue;
            won++;
            var seen = game.rhythmSummary!;
            // The server works from the summary alone and may refuse it with null, which is why
            // that is tested before the scores.
            var counted = MiniGameService.CreateMiniGameResult(game.Setting.EventContentId, game.Setting.UniqueId, seen);
            Assert.True(counted != null && counted.TotalScore == seen.FinalScore && MiniGameService.SameNoteCount(counted, seen)
                && MiniGameService.IsPossibleRhythmRun(seen, charts[run % charts.Count].Stage),
                $"run {run} of {charts[run % charts.Count].Stage.RhythmFileName}: {seen.FinalScore} seen, {counted?.TotalScore} counted");
        }
        // If too few runs were won, the loop would have compared next to nothing and still passed.
        Assert.InRange(won, 300, 1000);
    }

    /// <summary>
    /// From the first player to the last the hands get better. The theory below finds them by these
    /// names, so a renamed key must be renamed there too. It bounds the songs won out of 20 from
    /// both sides, so changed values or charts can fail by being too easy as well as too hard.
    /// </summary>
    private static readonly Dictionary<string, Hands> Players = new()
    {
        ["a beginner"] = new(0.045f, 1 / 15f, 2, 0.04f),
        ["played such games, sees it first"] = new(0.027f, 0.025f, 4, 0.02f),
        ["has practised the song"] = new(0.018f, 0.005f, 8, 0.02f),
        ["never errs"] = new(0, 0, 99, 0),
    };

    /// <summary>Of 20 songs each; the same for all songs of a difficulty.</summary>
    [Theory]
    [InlineData("a beginner", Difficulty.Normal, 15, 20)]
    [InlineData("a beginner", Difficulty.VeryHard, 0, 2)]
    [InlineData("played such games, sees it first", Difficulty.Hard, 19, 20)]
    [InlineData("played such games, sees it first", Difficulty.VeryHard, 7, 18)]
    [InlineData("played such games, sees it first", Difficulty.Extreme, 0, 3)]
    [InlineData("has practised the song", Difficulty.Extreme, 18, 20)]
    [InlineData("never errs", Difficulty.Extreme, 20, 20)]
    public void Charts_suit_their_players(string player, Difficulty difficulty, int least, int most) =>
        Assert.All(SongPlayer.Charts.Where(chart => chart.Stage.StageDifficulty == difficulty), chart =>
            Assert.InRange(Enumerable.Range(0, 20).Count(run => new SongPlayer(game, world, run, Players[player]).Play(chart)), least, most));
}
