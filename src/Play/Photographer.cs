using System.Diagnostics;
using Zorv.Engine;
using Zorv.Engine.Desktop;

namespace Zorv.Play;

/// <summary>Opens a named screen or scene, lets it run for a moment and keeps a picture of it.</summary>
internal static class Photographer
{
    private const float Step = 1 / 30f;
    private const double LongestWait = 180;

    public static bool Take(Window window, string name, string file, float after)
    {
        // Scenes run as fast as they can be drawn, on a clock of their own.
        Time.TargetFrameRate = 0;
        // Only the last frame is looked at, so only that one is drawn finely.
        RenderPipeline.Supersampling = 1;
        RenderPipeline.HasSmoothEdges = false;
        RenderPipeline.AllowsPostProcessing = true;
        Scenes.Load(name, () => Shots.Open(name), SceneMode.Single);
        var watch = Stopwatch.StartNew();
        while (!Shots.IsReady(name) && watch.Elapsed.TotalSeconds < LongestWait)
        {
            window.Frame(Step);
            Thread.Sleep(1);
        }
        if (!Shots.IsReady(name))
        {
            Console.Error.WriteLine($"'{name}' was not ready after {LongestWait} seconds.");
            return false;
        }
        for (var end = Time.UnscaledNow + after; Time.UnscaledNow < end;)
            window.Frame(Step);
        RenderPipeline.Supersampling = 2;
        window.Frame(0);
        var capture = RenderPipeline.Capture();
        window.Frame(0);
        if (capture.Picture is not { } picture)
        {
            Console.Error.WriteLine("Nothing was drawn.");
            return false;
        }
        File.WriteAllBytes(file, picture.ToPng());
        Console.WriteLine($"{file}: {picture.Width} x {picture.Height}");
        return true;
    }
}
