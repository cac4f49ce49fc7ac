/*
 * Times a rhythm song from its start to its pause screen. The game is started with a real song
 * first, and once it runs its chart is replaced by an even one that keeps a steady number of notes
 * in sight. Frames are then measured while it plays and again while it is paused, with the same
 * notes standing there, so the second figure is the yardstick for the first. The pause popup comes
 * last, on the game that is already paused.
 */
using System.Diagnostics;
using Zorv.Assets;
using Zorv.Data;
using Zorv.Engine;
using Zorv.Minigames;
using Zorv.Screens;
using Zorv.Ui;
using static Zorv.Bench.SampleGame;

namespace Zorv.Bench;

/// <summary>A song with many notes in sight and more to come, beside the same figures walking while it rests.</summary>
internal static class Songs
{
    private const int Notes = 830, InSight = 30, Frames = 100, Rounds = 20;

    public static IEnumerable<string> Run()
    {
        BeginWithSound();
        DeviceSaveDataRepository.Instance.Initialize();
        Scenes.Keep(SceneObject.Instantiate(ResourceService.Load<SceneObject>("Minigame/Rhythm/Logic")!));
        var game = MinigameRhythmLogicManager.Instance;
        var song = DataManager.Need<MiniGameData>().GetBgmInfoList(801)[0];
        // What the game's start has left isn't the song's to clear away.
        GC.Collect();
        var watch = Stopwatch.StartNew();
        UIManager.Instance.StartRoutine(game.StartRhythmGame(song, new MinigameRhythmOption { AutoPlayOn = true },
            song.DifficultyGameData.Values.First(), null));
        Until(static () => UIManager.Instance.Get<UIMinigameRhythmBattle>() is { IsAnimationEnd: true });
        yield return $"its first picture: {watch.Elapsed.TotalSeconds:F2} s after the touch (wanted: 2)";
        Until(() => game.IsStarted);

        // The first is due after all that is measured.
        var sight = 14.5f / game.GlobalSpeed;
        // Positions are in beats: seconds times beats a minute, over 60. At 120 beats a minute the
        // first note, due at 8 s, lies at 16. Thirty notes share the time one takes to cross the
        // sight, about 0.48 s apart at a speed of 1, and the lines take turns.
        game.Chart = new MinigameBeatmapData
        {
            NoteList = [.. Enumerable.Range(0, Notes).Select(i => new MinigameNoteData
            {
                TimePosition = (8 + i * sight / InSight) * game.Setting.MusicBPM / 60,
                LinePosition = (NoteLine)(i % 3),
                Property = NoteProperty.Normal,
            })],
        };
        // The running game began with the song's own chart, so it is prepared and started again
        // for the new one.
        game.PrepareGame();
        game.StartGame();
        // The index counts from 0, so 28 means that 29 notes have been made.
        Until(() => game.Notes.CurrentGeneratedNoteIndex >= InSight - 2);
        // Starting at the greatest values lets the first round replace them. The least of 20
        // rounds is kept, because disturbances from outside only add time.
        var (playing, walking, bytes) = (double.MaxValue, double.MaxValue, long.MaxValue);
        for (var round = 0; round < Rounds; round++)
        {
            var (time, allocated) = Still(Frames);
            playing = Math.Min(playing, time);
            bytes = Math.Min(bytes, allocated);
        }
        game.PauseGame();
        for (var round = 0; round < Rounds; round++)
            walking = Math.Min(walking, Still(Frames).Milliseconds);
        yield return $"{game.Notes.CurrentGeneratedNoteIndex + 1} notes in sight, {Notes} in all: {playing:F3} ms (wanted: up to twice "
            + $"{walking:F3} ms, as while it rests) and {bytes} bytes a frame (wanted: 0)";
        // The same watch starts again from zero; it ends when the popup counts as opened, not when
        // its animation is over.
        watch.Restart();
        UIManager.Instance.OpenAsync<UIPopup_MinigameRhythmPause>();
        Until(static () => UIManager.Instance.IsOpened<UIPopup_MinigameRhythmPause>());
        yield return $"its pause: {watch.Elapsed.TotalSeconds:F2} s after the touch (wanted: 0.3)";
        GameLoop.Reset();
    }
}
