using SkiaSharp;
using Zorv.ContentBuilder;

if (args[0] == "scenes")
{
    File.WriteAllBytes("/work/sheets/scenes.png", Shapes.Picture(1920, 1440, canvas =>
    {
        for (var i = 0; i < Scenery.All.Length; i++) { canvas.Save(); canvas.Translate(i % 3 * 640, i / 3 * 360); canvas.Scale(1 / 3f); canvas.ClipRect(new(0, 0, 1920, 1080)); Scenery.All[i].Draw(canvas); canvas.Restore(); }
    }));
    return 0;
}
var watch = System.Diagnostics.Stopwatch.StartNew(); var a = ArtBuilder.Build(Console.WriteLine); Console.WriteLine($"{a.Count} {watch.ElapsedMilliseconds}"); return 0;
