/*
 * Plays the rhythm game from the title to its result, and checks what remains after a logout, a
 * visit to the cafe or a refusal by the server. PlayFirst logs in, gets past the scenes of a first
 * visit and starts the song; Play then runs the frames itself and presses keys by the game's own
 * notes until the song is over. Walk turns strings into steps and fails with the player's own
 * message. Each test ends by asking that the player has no leftovers.
 */
using World = Zorv.Engine.Testing.World;

namespace Zorv.Roads.Tests;

/// <summary>
/// Tests of one collection don't run at the same time, which these need: the managers and the
/// account are static and shared.
/// </summary>
[Collection(World.Collection)]
public sealed class SongTests
{
    /// <summary>Ren's welcome, then the guide.</summary>
    private static readonly string[] FirstVisit =
    [
        "open UIMinigameRhythmLobbyBase", "tap UIScenarioNew.menuButton", "tap UIScenarioNew.skipButton",
        "tap UIPopup_ScenarioSkip.confirm", "tap UIEventPlayGuide.closeButton",
    ];

    /// <summary>However far a song has come when the session ends, the next login knows nothing of it, and another one starts at once.</summary>
    [Theory]
    [InlineData("tap   UIPopup_System.OkButtonNormal", 0)]
    [InlineData("tap   UIPopup_System.OkButtonNormal", 20)]
    [InlineData("tap   UIMinigameRhythmBattle.PauseButton", 30)]
    [InlineData("tap   UIPopup_MinigameRhythmPause.ContinueButton", 400)]
    [InlineData("tap   UIPopup_MinigameRhythmPause.GiveUpButton", 100)]
    public void Whoever_is_logged_out_can_play_again(string last, int frames)
    {
        var road = Road.Load("Song");
        var trouble = new Trouble(null, default);
        using var device = Ending.Before(road, trouble);
        var player = new Player(device, trouble);
        var steps = road.Steps.ToList();
        // With PauseButton and 30, the road is walked up to and including that tap, and half a
        // second of game time passes before the logout; 400 frames are nearly seven seconds.
        Assert.Null(player.Walk([.. TroubleWalk.Entry, .. steps[..(steps.IndexOf(Road.Read(last)) + 1)]]));
        for (var frame = 0; frame < frames; frame++)
            GameLoop.Frame(1 / 60f);

        AssetHost.Logout();
        GameLoop.Frame(1 / 60f);
        string[] again = ["open UIMinigameRhythmLobbyBase", "tap UIMinigameRhythmLobbyBase.GameStartButton"];
        Assert.Null(player.Walk([.. TroubleWalk.Entry, .. again.Select(Road.Read)]));
        if (UIManager.Instance.Get<UIMinigameRhythmLobbyBase>()!.uiMinigameRhythmLobby!.AutoOffButton.SceneObject.ActiveSelf)
            Assert.Null(player.Walk([Road.Read("tap UIPopup_System.OkButtonNormal")]));
        Assert.Null(player.Walk([Road.Read("see UIMinigameRhythmBattle.PauseButton")]));
        Assert.Empty(player.Leftovers());
    }

    /// <summary>From the first song to its reward, and on to the chart that its points have opened.</summary>
    [Fact]
    public void Four_keys_play_a_song_without_a_miss()
    {
        var trouble = new Trouble(null, default);
        using var device = Ending.Before(Road.Load("Song"), trouble);
        var player = new Player(device, trouble);
        var song = PlayFirst(player);
        // A combo as long as the number of notes means that none of them broke it.
        Assert.Equal((song.TotalNoteCount, true), (song.MaxCombo, song.IsFullCombo));

        Walk(player, "tap UIMinigameRhythmVictoryBase.ToLobbyButton", "see UIMinigameRhythmLobbyBase.GameStartButton");
        Assert.Equal(song.FinalScore, Assert.Single(ZorvAccount.Instance.MinigameRhythmObject.MiniGameHistoryDBs!).HighScore);
        Walk(player, "tap UIMinigameRhythmLobbyBase.MissionButton", "tap UIMinigameRhythmMission.receiveAllButtonActivator",
            "tap UIRewardPopup.continueButton", "back", "tap UIMinigameRhythmLobbyBase.GameStartButton",
            "see UIMinigameRhythmBattle.PauseButton");
        // No step chose a difficulty, so Hard is what the lobby itself offers once the first
        // song's points are in.
        Assert.Equal(Difficulty.Hard, MinigameRhythmLogicManager.Instance.Setting.GameDifficulty);
        Assert.Empty(player.Leftovers());
    }

    /// <summary>A song is seen by the game's own camera, which the cafe had put aside for its own.</summary>
    [Fact]
    public void Its_stage_is_seen_after_a_visit_to_the_cafe()
    {
        var trouble = new Trouble(null, default);
        using var device = Ending.Before(Road.Load("Song"), trouble);
        var player = new Player(device, trouble);
        Walk(player, ["tap UITitle.screenEventTrigger", "login", "tap UILobby.CafeButton", "tap UICafeVisitorPopup.confirmButton",
            "tap UICafe.TopBar.lobbyButton", .. FirstVisit, "tap UIMinigameRhythmLobbyBase.GameStartButton",
            "see UIMinigameRhythmBattle.PauseButton"]);
        Assert.Empty(player.Leftovers());
    }

    /// <summary>The player is told, sees her sheet all the same, and can play on.</summary>
    [Fact]
    public void A_song_that_the_server_refuses_leads_back_to_the_lobby()
    {
        var trouble = new Trouble(null, default);
        using var device = Ending.Before(Road.Load("Song"), trouble);
        var player = new Player(device, trouble);
        // This must stand before the song is played, as the result is sent when it ends.
        device.Refuse(Protocol.MiniGame_Result);
        PlayFirst(player);
        Walk(player, "tap UIPopup_System.ConfirmButton", "tap UIMinigameRhythmVictoryBase.ToLobbyButton",
            "tap UIMinigameRhythmLobbyBase.GameStartButton", "see UIMinigameRhythmBattle.PauseButton");
        // A refused result leaves no history, although the victory screen was shown.
        Assert.Empty(ZorvAccount.Instance.MinigameRhythmObject.MiniGameHistoryDBs!);
        Assert.Empty(player.Leftovers());
    }

    private static MinigameRhythmSummary PlayFirst(Player player)
    {
        // "login" isn't among the verbs that Road.Load accepts. It works here because Read checks
        // no verb and the step goes straight to the player.
        Walk(player, ["tap UITitle.screenEventTrigger", "login", .. FirstVisit, "tap UIMinigameRhythmLobbyBase.GameStartButton",
            "see UIMinigameRhythmBattle.PauseButton"]);
        Play(MinigameRhythmLogicManager.Instance);
        return MinigameRhythmLogicManager.Instance.rhythmSummary!;
    }

    private static void Walk(Player player, params string[] steps)
    {
        var fault = player.Walk([.. steps.Select(Road.Read)]);
        Assert.True(fault == null, fault);
    }

    private static void Play(MinigameRhythmLogicManager game)
    {
        // The frame is run by the loop's own step, so each continue below still moves the game on.
        for (; game.IsStarted; GameLoop.Frame(1 / 60f))
        {
            // All notes are judged, but the song goes on for a while: the keys are let go and
            // frames run until it stops.
            if (game.CurrentJudgedNoteIndex >= game.Notes.TotalNoteCount)
            {
                KeyFingers.Lift();
                continue;
            }
            var note = game.Notes.SceneNoteData[game.CurrentJudgedNoteIndex];
            // The first string holds the keys that hit a note, the second those that flick it. A
            // note on neither side takes both hands.
            var (hands, flicks) = note.LinePosition switch { NoteLine.Left => ("F", "D"), NoteLine.Right => ("J", "K"), _ => ("FJ", "DK") };
            // 0.02 s is a little more than one frame of 1/60 s, so the key goes down about one
            // frame ahead of the note at the earliest. A tick gets no press of its own, and keys
            // held down stay so.
            if (note.remainTime > 0.02f || note.IsTick)
                continue;
            // A plain flick on the left takes two rounds: first F, then, once the note is pressed,
            // D while F is still down. A long flick gets its flick key at once.
            if (note.IsFlick && (note.IsLong || note.IsPressed))
                foreach (var key in flicks)
                    KeyFingers.Press(key);
            else if (!note.IsLongnoteEndMark)
                foreach (var key in hands)
                    KeyFingers.Press(key);
            // The head of a long note, and the first half of a plain flick, must keep their keys
            // down, so the lift below is skipped.
            if (note.IsHead || note.IsFlick && !note.IsLong && !note.IsPressed)
                continue;
            // The game has to see one frame with the keys down before they are lifted.
            GameLoop.Frame(1 / 60f);
            KeyFingers.Lift();
        }
    }
}
