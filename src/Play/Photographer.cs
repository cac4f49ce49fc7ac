using System.Diagnostics;
using Zorv.App;
using Zorv.ContentBuilder;
using Zorv.Engine;
using Zorv.Engine.Desktop;
using Zorv.Ui;

namespace Zorv.Play;

/// <summary>Opens a named screen or scene, lets it run for a moment and keeps a picture of it.</summary>
internal static class Photographer
{
    private const float Step = 1 / 30f;
    private const double LongestWait = 30;
    private const float UsualWait = 0.5f;
    private const int Last = 4;

    /// <summary>A picture needs the sample content, but no server. The content gets ready while the window opens.</summary>
    public static int Run(Options options)
    {
        var assets = Task.Run(static () => new BuiltContent());
        var tables = Task.Run(static () =>
        {
            Folders.BuiltIn = WorldBuilder.PackBuiltIn();
            SampleBattle.LoadTables();
        });
        using var window = new Window(new WindowOptions(Entry.Title)
        {
            Width = options.Width,
            Height = options.Height,
            IsHidden = options.IsHeadless
        });
        try
        {
            BattleView.Take(assets.GetAwaiter().GetResult());
            tables.GetAwaiter().GetResult();
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Console.Error.WriteLine($"The sample content can't be made: {error.Message}");
            return 1;
        }
        if (Enum.TryParse<Tables.Language>(options.Language, out var language))
            GameSetting.Language = language;
        return options.Shots.Count(shot =>
        {
            Shots.Who = shot.Who ?? options.Who;
            return !Take(window, shot.Name, shot.File, shot.After ?? options.After ?? [UsualWait]);
        }) == 0 ? 0 : 1;
    }

    private static bool Take(Window window, string name, string file, IReadOnlyList<float> moments)
    {
        // Scenes run as fast as they can be drawn, on a clock of their own.
        Time.TargetFrameRate = 0;
        // Only frames that are kept are drawn finely.
        RenderPipeline.Supersampling = 1;
        RenderPipeline.HasSmoothEdges = false;
        RenderPipeline.AllowsPostProcessing = true;
        // What earlier screens have left behind may hold the first opening up: the second has all screens made anew.
        for (var tries = 0; tries < 2; tries++)
        {
            if (tries > 0)
                UIManager.Instance.ClearUI();
            Scenes.Load(name, () => Shots.Open(name), SceneMode.Single);
            var watch = Stopwatch.StartNew();
            while (!Shots.IsReady(name) && watch.Elapsed.TotalSeconds < LongestWait)
            {
                SilentWalk.PassFrame();
                Thread.Sleep(1);
            }
            if (Shots.IsReady(name))
                break;
        }
        if (!Shots.IsReady(name))
        {
            Console.Error.WriteLine($"'{name}' was not ready after {LongestWait} seconds.");
            return false;
        }
        var start = Time.UnscaledNow;
        for (var i = 0; i < moments.Count; i++)
        {
            // What isn't kept isn't drawn, but for the last few frames: some things ask for their pictures when they are first seen.
            while (Time.UnscaledNow < start + moments[i] - Last * Step)
                SilentWalk.PassFrame();
            for (var frame = 0; frame < Last; frame++)
            {
                window.Frame(Step);
                Thread.Sleep(5);
            }
            if (!Keep(window, moments.Count == 1 ? file : Path.ChangeExtension(file, null) + $"-{i + 1}.png"))
                return false;
        }
        return true;
    }

    private static bool Keep(Window window, string file)
    {
        RenderPipeline.Supersampling = 2;
        RenderPipeline.HasSmoothEdges = true;
        window.Frame(0);
        var capture = RenderPipeline.Capture();
        // A game that hurries to load doesn't draw every frame.
        var watch = Stopwatch.StartNew();
        do
            window.Frame(0);
        while (capture.Picture == null && watch.Elapsed.TotalSeconds < 5);
        RenderPipeline.Supersampling = 1;
        if (capture.Picture is not PictureFile picture)
        {
            Console.Error.WriteLine("Nothing was drawn.");
            return false;
        }
        File.WriteAllBytes(file, picture.ToPng());
        Console.WriteLine($"{file}: {picture.Width} x {picture.Height}");
        return true;
    }
}
