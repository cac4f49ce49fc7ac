using System.Diagnostics;
using Zorv.Engine;
using Zorv.Engine.Desktop;

namespace Zorv.Play;

/// Opens a named screen or scene, lets it run for a moment and keeps a picture of it.
static class Photographer
{
    const float Step = 1 / 30f;
    const double LongestWait = 60;

    public static bool Take(Window window, Options options)
    {
        // Scenes run as fast as they can be drawn, on a clock of their own.
        Time.TargetFrameRate = 0;
        Scenes.Load(options.Shot!, () => Shots.Open(options.Shot!), SceneMode.Single);
        var watch = Stopwatch.StartNew();
        while (!Shots.IsReady(options.Shot!) && watch.Elapsed.TotalSeconds < LongestWait)
        {
            window.Frame(Step);
            Thread.Sleep(1);
        }
        if (!Shots.IsReady(options.Shot!))
        {
            Console.Error.WriteLine($"'{options.Shot}' was not ready after {LongestWait} seconds.");
            return false;
        }
        for (var end = Time.UnscaledNow + options.After; Time.UnscaledNow < end;)
            window.Frame(Step);
        var capture = RenderPipeline.Capture();
        window.Frame(0);
        if (capture.Picture is not { } picture)
        {
            Console.Error.WriteLine("Nothing was drawn.");
            return false;
        }
        File.WriteAllBytes(options.File, picture.ToPng());
        Console.WriteLine($"{options.File}: {picture.Width} x {picture.Height}");
        return true;
    }
}
