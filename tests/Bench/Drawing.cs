using System.Diagnostics;
using System.Numerics;
using System.Runtime.InteropServices;
using Raylib_cs;
using Zorv.Engine;
using Zorv.Engine.Desktop;
using Color = Zorv.Engine.Color;
using Rectangle = Raylib_cs.Rectangle;

namespace Zorv.Bench;

/// What a frame costs the main thread, beside the same pictures drawn with Raylib's own calls. Both are timed in turn, frame by
/// frame, from moving things to the last call; the copy to the screen is in neither. The driver's share is told apart, because
/// it is the same work for both and, where there is no graphics card, most of it.
static unsafe class Drawing
{
    const int Frames = 200, Sprites = 10_000, Widgets = 500, Changing = 10, PerBatch = 50, Side = 8;

    static readonly Vector2[] places = [.. Enumerable.Range(0, Sprites).Select(static i => new Vector2(i % 125 * 10 + 15, i / 125 * 8.5f + 20))];

    static Action work = static () => { };
    static TimedDevice device = null!;
    static double seconds, driver;
    static long bytes;

    public static IEnumerable<string> Run()
    {
        GameLoop.Reset();
        using var window = new Window(new WindowOptions("Bench") { IsHidden = true });
        Time.TargetFrameRate = 0;
        Graphics.Use(device = new TimedDevice(Graphics.Device!));
        GameLoop.Draw -= RenderPipeline.Draw;
        GameLoop.Draw += Timed;
        var pixels = new byte[32 * 32 * 4];
        for (var i = 0; i < pixels.Length; i++)
            pixels[i] = i % 4 == 3 ? (byte)255 : (byte)(i * 7);
        var picture = Texture.FromPixels(32, 32, pixels);
        var image = Raylib.GenImageColor(32, 32, Raylib_cs.Color.Orange);
        var theirs = Raylib.LoadTextureFromImage(image);
        // Room for all, or it would go to the driver halfway.
        UseBatch(Sprites + 1);

        var camera = new SceneObject("Camera").AddComponent<Camera>();
        (camera.Orthographic, camera.Size, camera.Transform.LocalPosition) = (true, 360, new Vector3(640, 360, -10));
        var sprites = places.Select(place =>
        {
            var sprite = new SceneObject("Sprite").AddComponent<SpriteRenderer>();
            (sprite.Texture, sprite.Size, sprite.Transform.LocalPosition) = (picture, new Vector2(Side), new Vector3(place, 0));
            return sprite.Transform;
        }).ToArray();

        var frame = 0;
        yield return Compare(window, "10,000 moving sprites", () =>
        {
            frame++;
            for (var i = 0; i < sprites.Length; i++)
                sprites[i].LocalPosition = new Vector3(places[i] + Shift(frame, i), 0);
            RenderPipeline.Draw();
        }, () => DrawTheirs(theirs, Sprites, ++frame));
        yield return Compare(window, "10,000 resting sprites", RenderPipeline.Draw, () => DrawTheirs(theirs, Sprites, 0));

        foreach (var sprite in sprites)
            EngineObject.DestroyNow(sprite.SceneObject);
        var batches = Enumerable.Range(0, Widgets / PerBatch).Select(_ => new QuadBatch { Texture = picture, Vertices = new QuadVertex[PerBatch * 4], QuadCount = PerBatch }).ToArray();
        for (var i = 0; i < Widgets; i++)
            Write(batches, i, 0);
        foreach (var batch in batches)
            InterfaceRenderer.Add(batch);
        yield return Compare(window, "500 interface quads, 10 change", () =>
        {
            frame++;
            for (var i = 0; i < Changing; i++)
                Write(batches, (frame * Changing + i) % Widgets, frame);
            RenderPipeline.Draw();
        }, () => DrawTheirs(theirs, Widgets, ++frame));

        work = RenderPipeline.Draw;
        for (var i = 0; i < 30; i++)
            window.Frame(1 / 60f);
        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < Frames; i++)
            window.Frame(1 / 60f);
        yield return $"an idle frame, the whole loop: {(GC.GetAllocatedBytesForCurrentThread() - before) / (double)Frames:0.#} bytes";
        GameLoop.Draw -= Timed;
        GameLoop.Reset();
    }

    static void Timed()
    {
        var (start, before) = (Stopwatch.GetTimestamp(), GC.GetAllocatedBytesForCurrentThread());
        device.Restart();
        driver = 0;
        work();
        driver += device.Seconds;
        (seconds, bytes) = (Stopwatch.GetElapsedTime(start).TotalSeconds, GC.GetAllocatedBytesForCurrentThread() - before);
    }

    static string Compare(Window window, string name, Action ours, Action theirs)
    {
        var (mine, others) = (new (double All, double Own)[Frames], new (double All, double Own)[Frames]);
        var (mineBytes, otherBytes) = (0L, 0L);
        for (var i = -30; i < Frames; i++)
        {
            work = ours;
            window.Frame(1 / 60f);
            var (took, inDriver, made) = (seconds, driver, bytes);
            work = theirs;
            window.Frame(1 / 60f);
            if (i < 0)
                continue;
            (mine[i], others[i]) = ((took, took - inDriver), (seconds, seconds - driver));
            (mineBytes, otherBytes) = (mineBytes + made, otherBytes + bytes);
        }
        return $"{name}: {Tell(mine)}, {mineBytes / Frames} bytes; Raylib's own calls: {Tell(others)}, {otherBytes / Frames} bytes";
    }

    static string Tell((double All, double Own)[] frames)
    {
        double Middle(Func<(double All, double Own), double> pick) => frames.Select(pick).Order().ElementAt(Frames / 2) * 1000;
        return $"{Middle(static frame => frame.Own):0.000} ms ({Middle(static frame => frame.All):0.00} with the driver)";
    }

    static Vector2 Shift(int frame, int i) => new(MathF.Sin((frame + i) * 0.1f) * 3, 0);

    static void DrawTheirs(Texture2D texture, int count, int frame)
    {
        for (var i = 0; i < count; i++)
        {
            var place = places[i] + (frame == 0 ? default : Shift(frame, i));
            Raylib.DrawTexturePro(texture, new Rectangle(0, 0, 32, 32), new Rectangle(place.X, place.Y, Side, Side), new Vector2(Side / 2f), 0, Raylib_cs.Color.White);
        }
        var start = Stopwatch.GetTimestamp();
        Rlgl.DrawRenderBatchActive();
        driver = Stopwatch.GetElapsedTime(start).TotalSeconds;
    }

    static void UseBatch(int quads)
    {
        var batch = (RenderBatch*)NativeMemory.Alloc((nuint)sizeof(RenderBatch));
        *batch = Rlgl.LoadRenderBatch(1, quads);
        Rlgl.SetRenderBatchActive(batch);
    }

    static void Write(QuadBatch[] batches, int widget, int frame)
    {
        var batch = batches[widget / PerBatch];
        var place = (places[widget * 20] + Shift(frame, widget) - new Vector2(640, 360)) / 360;
        var corners = batch.Vertices.AsSpan(widget % PerBatch * 4, 4);
        for (var i = 0; i < 4; i++)
        {
            var corner = new Vector2(i is 1 or 2 ? 1 : 0, i >= 2 ? 1 : 0);
            corners[i] = new QuadVertex { Position = new Vector3(place + corner * (Side / 360f), 0), Uv = new(corner.X, 1 - corner.Y), Color = Color.White.ToBytes() };
        }
        batch.Version++;
    }
}
