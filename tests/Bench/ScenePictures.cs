/*
 * Measures how long one drawn picture of each listed scene takes in a hidden window. Run sets up
 * sound, window, save data and graphics once, then takes the table from top to bottom: it loads a
 * scene, steps the game undrawn until the scene's own test says it is there, lets it run on, and
 * only then draws and times. The Open methods merely start a scene and return; the frames that Run
 * steps bring it to readiness. Scenes run in one process and one window, and the game is reset
 * only after the last.
 */
using System.Diagnostics;
using Zorv.App;
using Zorv.Assets;
using Zorv.ContentBuilder;
using Zorv.Data;
using Zorv.Engine;
using Zorv.Engine.Desktop;
using Zorv.Minigames;
using Zorv.MinigameShooting;
using Zorv.Presentation;
using Zorv.Screens;
using Zorv.Ui;
using static Zorv.Bench.SampleGame;

namespace Zorv.Bench;

/// <summary>
/// What a player looks at longest, as it is drawn in a window of 1280x720 with the options that this machine begins with. Where no
/// graphics card draws it, all processors do: while they have other work, only their own time tells something.
/// </summary>
internal static class ScenePictures
{
    /// <summary>
    /// The first 60 pictures are drawn but not counted, so that what a scene makes on first being
    /// drawn stays out of the 120 that are.
    /// </summary>
    private const int Settling = 60, Frames = 120;
    /// <summary>
    /// Game time a frame, however long the drawing really takes, so a slow machine is shown the
    /// same moments as a fast one.
    /// </summary>
    private const float Step = 1 / 30f;
    private const long ShootingSeason = 82201, ShootingStage = 822001, Shooter = 1;

    /// <summary>
    /// Before counts undrawn frames between the scene being there and the first drawing: at 1/30 s
    /// each, 300 are ten seconds of game time and 150 are five. Battles need none, because
    /// IsFighting already holds out for more than 200 logic frames.
    /// </summary>
    private static readonly (string Name, Action Open, Func<bool> IsThere, int Before)[] scenes =
    [
        ("battle", static () => OpenBattle("Street_1"), IsFighting, 0),
        ("lobby", static () => Shots.Open(nameof(UILobby)), static () => Shots.IsReady(nameof(UILobby)), 300),
        ("cafe", static () => Shots.Open(nameof(UICafe)), static () => Shots.IsReady(nameof(UICafe)), 300),
        ("strategy map", static () => Shots.Open(nameof(UICampaign)), static () => Shots.IsReady(nameof(UICampaign)), 300),
        ("conquest", static () => Shots.Open(nameof(UIConquest)), static () => Shots.IsReady(nameof(UIConquest)), 300),
        ("board", static () => Shots.Open(nameof(UITBGCampaign)), static () => Shots.IsReady(nameof(UITBGCampaign)), 300),
        ("song", OpenSong, static () => MinigameRhythmLogicManager.Instance.IsStarted, 300),
        ("shooter", OpenStreet, static () => MGSManager.IsAlive && MGSManager.Instance.GameStart, 150),
        ("battle in the fog market", static () => OpenBattle("Fog_Scale"), IsFighting, 0),
        ("battle among the tower's gears", static () => OpenBattle("Tower_Minutes"), IsFighting, 0),
        ("battle in the rope shaft", static () => OpenBattle("Tower_Ropes"), IsFighting, 0),
        ("raid in the bell's loft", static () => OpenBattle("Raid_Bell_15"), IsFighting, 0),
        ("raid in the lantern market", static () => OpenBattle("Raid_King_1_15"), IsFighting, 0),
        ("raid in the flooded harbour", static () => OpenBattle("Raid_Tide_15"), IsFighting, 0),
    ];

    /// <summary>
    /// An iterator: nothing happens until the caller asks for the first line, and each further
    /// scene is loaded only when the next line is asked for.
    /// </summary>
    public static IEnumerable<string> Run()
    {
        BeginWithSound();
        using var window = new Window(new WindowOptions("Bench") { IsHidden = true });
        DeviceSaveDataRepository.Instance.Initialize();
        GraphicsManager.Instance.Initialize();
        var device = Graphics.Device!;
        foreach (var (name, open, isThere, before) in scenes)
        {
            Scenes.Load(name, open, SceneMode.Single);
            // The limit of 60 s is real time, not game time, so the number of frames stepped here
            // differs from run to run. Yielding lets other threads have the processor between
            // frames.
            for (var watch = Stopwatch.StartNew(); !isThere(); Thread.Yield())
            {
                if (watch.Elapsed.TotalSeconds > 60)
                    throw new TimeoutException($"The {name} does not come.");
                GameLoop.Frame(Step, isDrawn: false);
            }
            for (var i = 0; i < before; i++)
                GameLoop.Frame(Step, isDrawn: false);
            for (var i = 0; i < Settling; i++)
                Draw();
            var times = new double[Frames];
            // Processor time is summed over all threads of the process, so it can exceed the time
            // a picture takes: eight threads busy for 20 ms make 160 ms.
            using var process = Process.GetCurrentProcess();
            var spent = process.TotalProcessorTime;
            for (var i = 0; i < Frames; i++)
                times[i] = Draw();
            // Drops what the process object has cached, so that the time read below is a new one
            // and not that from before the pictures.
            process.Refresh();
            // The 61st of the 120 sorted times, so a few slow pictures hardly move it, while the
            // processor time beside it is an average over all 120.
            yield return $"{name}: {times.Order().ElementAt(Frames / 2):0.0} ms a picture (wanted without a graphics card: 33), "
                + $"{(process.TotalProcessorTime - spent).TotalMilliseconds / Frames:0} ms of all processors together";
        }
        GameLoop.Reset();

        // One picture in milliseconds, from the start of the frame until the graphics device has
        // answered. Without the read of one pixel the clock could stop while drawing is still
        // under way.
        double Draw()
        {
            // Each screen that opens sets the player's own.
            Time.TargetFrameRate = 0;
            var start = Stopwatch.GetTimestamp();
            window.Frame(Step);
            // Answers only when everything is drawn.
            device.ReadPixels(0, 1, 1);
            return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        }
    }

    /// <summary>
    /// A missing task or handler gives null, which doesn't match the pattern, so this may be asked
    /// from the first frame on. It turns true at logic frame 201.
    /// </summary>
    private static bool IsFighting() =>
        TaskManager.Instance.GetTask<ZorvBattleTask>()?.Handler is { BattleState: BattleSceneState.InBattle, LogicFrame: > 200 };

    /// <summary>
    /// Save data is initialized before the auto skill setting is changed in it, and the setting is
    /// changed before the battle starts with it.
    /// </summary>
    private static void OpenBattle(string stage)
    {
        ScreenShots.Begin();
        TaskManager.Instance.Initialize();
        ClientSaveDataRepository.Instance.Initialize();
        var setting = SampleBattle.Create(stage, 3, ["Oriel", "Ren", "Mirae", "Kaya"])!;
        ClientSaveDataRepository.Instance.Get<AutoSkillUse>().SetAutoUseSkill(setting.BattleType, false);
        TaskManager.Instance.GetTask<ZorvBattleTask>()!.StartGame(setting);
    }

    /// <summary>
    /// The logic object is instantiated and kept first, then its manager's routine is started on
    /// the UI manager. Auto play hits the notes, as nobody touches the screen here.
    /// </summary>
    private static void OpenSong()
    {
        ScreenShots.Begin();
        UIManager.Instance.Close<UITitleVideoPlay>();
        Scenes.Keep(SceneObject.Instantiate(ResourceService.Load<SceneObject>("Minigame/Rhythm/Logic")!));
        var song = DataManager.Need<MiniGameData>().GetBgmInfoList(801)[0];
        UIManager.Instance.StartRoutine(MinigameRhythmLogicManager.Instance.StartRhythmGame(song,
            new MinigameRhythmOption { AutoPlayOn = true }, song.DifficultyGameData.Values.First(), null));
    }

    private static void OpenStreet()
    {
        ScreenShots.Begin();
        MGSManager.Instance.StartGame(MGSManager.CreateSetting(ShootingSeason, Shooter, ShootingStage));
    }
}
