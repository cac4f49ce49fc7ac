/*
 * Runs each scene in pairs of frames, one drawn by the engine's pipeline and one by Raylib, and
 * compares time and allocations. Run replaces the loop's drawing with Timed, which calls whatever
 * Compare has put into work. The static fields carry the figures: Start resets them, Timed fills
 * them at the end of drawing, and Compare reads them after each frame. Everything must therefore
 * run on one thread, and the figures have to be read before the next frame overwrites them.
 */
using System.Diagnostics;
using System.Numerics;
using System.Runtime.InteropServices;
using System.Text;
using Raylib_cs;
using Zorv.Engine;
using Zorv.Engine.Desktop;
using Rectangle = Raylib_cs.Rectangle;

namespace Zorv.Bench;

/// <summary>
/// What a frame costs the main thread, beside the same pictures drawn with Raylib's own calls. Both are timed in turn, frame by
/// frame, from moving things to the last call; the copy to the screen is in neither. The driver's share is told apart, because
/// it is the same work for both and, where there is no graphics card, most of it.
/// </summary>
internal static unsafe class Drawing
{
    private const int Frames = 200, Sprites = 10_000, Changing = 10, Side = 8;

    /// <summary>
    /// 80 rows of 125 places, 10 apart across and 8.5 down: number 126 lies at (25, 28.5), the last
    /// at (1255, 691.5).
    /// </summary>
    private static readonly Vector2[] places = [.. Enumerable.Range(0, Sprites)
        .Select(static i => new Vector2(i % 125 * 10 + 15, i / 125 * 8.5f + 20))];

    /// <summary>
    /// What Timed draws in the coming frame; Compare sets it before each one.
    /// </summary>
    private static Action work = static () => { };

    /// <summary>Before the loop brings the interface up to date; the clock then starts here.</summary>
    private static Action? change;

    private static long started, allocated;
    private static TimedDevice device = null!;
    /// <summary>
    /// Seconds from Start to the end of Timed, and the part of them spent in the driver.
    /// </summary>
    private static double seconds, driver;
    private static long bytes;

    public static IEnumerable<string> Run()
    {
        GameLoop.Reset();
        using var window = new Window(new WindowOptions("Bench") { IsHidden = true });
        Time.TargetFrameRate = 0;
        Graphics.Use(device = new TimedDevice(Graphics.Device!));
        // The pipeline leaves the loop, or it would draw in Raylib's frames as well; from here on
        // it runs as work, inside the timed stretch.
        GameLoop.Draw -= RenderPipeline.Draw;
        GameLoop.Draw += Timed;
        var pixels = new byte[32 * 32 * 4];
        // Every fourth byte is the alpha value and stays 255, so the picture is opaque; the others
        // vary.
        for (var i = 0; i < pixels.Length; i++)
            pixels[i] = i % 4 == 3 ? (byte)255 : (byte)(i * 7);
        var picture = Texture.FromPixels(32, 32, pixels);
        var image = Raylib.GenImageColor(32, 32, Raylib_cs.Color.Orange);
        var theirs = Raylib.LoadTextureFromImage(image);
        // Room for all, or it would go to the driver halfway.
        UseBatch(Sprites + 1);

        var camera = new SceneObject("Camera").AddComponent<Camera>();
        camera.Orthographic = true;
        camera.Size = 360;
        camera.Transform.LocalPosition = new Vector3(640, 360, -10);
        var sprites = places.Select(place =>
        {
            var sprite = new SceneObject("Sprite").AddComponent<SpriteRenderer>();
            sprite.Texture = picture;
            sprite.Size = new Vector2(Side);
            sprite.Transform.LocalPosition = new Vector3(place, 0);
            return sprite.Transform;
        }).ToArray();

        // Shared by the scenes below and only counted up. It is never 0 where things move, because
        // 0 tells DrawTheirs to leave everything in its place.
        var frame = 0;
        yield return Compare(window, "10,000 moving sprites", () =>
        {
            frame++;
            for (var i = 0; i < sprites.Length; i++)
                sprites[i].LocalPosition = new Vector3(places[i] + Shift(frame, i), 0);
            RenderPipeline.Draw();
        }, () => DrawTheirs(theirs, Sprites, ++frame));
        yield return Compare(window, "10,000 resting sprites", RenderPipeline.Draw, () => DrawTheirs(theirs, Sprites, 0));

        // The sprites must be gone before the widgets are measured, or the pipeline would go on
        // drawing them.
        foreach (var sprite in sprites)
            EngineObject.DestroyNow(sprite.SceneObject);
        var screen = new SampleScreen(new SceneObject("Root").AddComponent<InterfaceRoot>().Transform, picture);
        new SceneObject("Changes").AddComponent<Changes>();
        // A picture in nine patches takes nine quads, which leaves seven a card for the letters.
        UseBatch(SampleScreen.Cards * 16);
        // Every widget has shown every text once, so that none needs more room than it has.
        for (var i = 0; i < SampleScreen.Texts.Length; i++)
        {
            screen.Change(SampleScreen.Widgets, i);
            window.Frame(1 / 60f);
        }
        yield return Compare(window, $"{SampleScreen.Widgets} widgets of a screen, {Changing} change", RenderPipeline.Draw,
            () => DrawTheirs(theirs, ++frame), () => screen.Change(Changing, ++frame));
        // The empty change matters: because it isn't null, the clock starts in LateUpdate, and the
        // interface's own update is counted even when nothing has changed.
        yield return Compare(window, $"{SampleScreen.Widgets} resting widgets", RenderPipeline.Draw, () => DrawTheirs(theirs, 0),
            static () => { });

        work = RenderPipeline.Draw;
        for (var i = 0; i < 30; i++)
            window.Frame(1 / 60f);
        // Counted around whole frames, not from Start to the end of Timed, so that the rest of the
        // loop is included.
        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < Frames; i++)
            window.Frame(1 / 60f);
        yield return $"an idle frame, the whole loop: {(GC.GetAllocatedBytesForCurrentThread() - before) / (double)Frames:0.#} bytes";
        GameLoop.Draw -= Timed;
        GameLoop.Reset();
    }

    /// <summary>
    /// Lets the clock start before the interface is updated. When change is null it does nothing,
    /// and Timed starts the clock itself.
    /// </summary>
    private sealed class Changes : Behaviour
    {
        protected override void LateUpdate()
        {
            if (change == null)
                return;
            Start();
            change();
        }
    }

    /// <summary>
    /// Has to run before the work: Flush writes the driver's time during it, and a later reset
    /// would wipe that out.
    /// </summary>
    private static void Start()
    {
        started = Stopwatch.GetTimestamp();
        allocated = GC.GetAllocatedBytesForCurrentThread();
        device.Restart();
        driver = 0;
    }

    private static void Timed()
    {
        if (change == null)
            Start();
        work();
        // For the engine's frames the time comes from the wrapped device, which was restarted in
        // Start. Raylib's calls go past that device; for them Flush has already set the value to
        // which this adds.
        driver += device.Seconds;
        seconds = Stopwatch.GetElapsedTime(started).TotalSeconds;
        bytes = GC.GetAllocatedBytesForCurrentThread() - allocated;
    }

    private static string Compare(Window window, string name, Action ours, Action theirs, Action? changes = null)
    {
        var (mine, others) = (new (double All, double Own)[Frames], new (double All, double Own)[Frames]);
        var (mineBytes, otherBytes) = (0L, 0L);
        // The rounds from -30 to -1 run like the others but aren't recorded, so that both sides
        // are warm when counting begins.
        for (var i = -30; i < Frames; i++)
        {
            change = changes;
            work = ours;
            window.Frame(1 / 60f);
            // Copied at once, as Raylib's frame writes to the same fields.
            var (took, inDriver, made) = (seconds, driver, bytes);
            // Without a change the clock starts in Timed, so the engine's interface, which the
            // loop still updates in this frame, isn't charged to Raylib.
            change = null;
            work = theirs;
            window.Frame(1 / 60f);
            if (i < 0)
                continue;
            mine[i] = (took, took - inDriver);
            others[i] = (seconds, seconds - driver);
            mineBytes = mineBytes + made;
            otherBytes = otherBytes + bytes;
        }
        return $"{name}: {Tell(mine)}, {mineBytes / Frames} bytes; Raylib's own calls: {Tell(others)}, {otherBytes / Frames} bytes";
    }

    private static string Tell((double All, double Own)[] frames)
    {
        // The middle of the 200 sorted times, from seconds to milliseconds. The two figures are
        // picked separately, so they needn't come from the same frame.
        double Middle(Func<(double All, double Own), double> pick) => frames.Select(pick).Order().ElementAt(Frames / 2) * 1000;
        return $"{Middle(static frame => frame.Own):0.000} ms ({Middle(static frame => frame.All):0.00} with the driver)";
    }

    /// <summary>
    /// Up to 3 to either side; adding i puts neighbours at different points of the swing.
    /// </summary>
    private static Vector2 Shift(int frame, int i) => new(MathF.Sin((frame + i) * 0.1f) * 3, 0);

    private static void DrawTheirs(Texture2D texture, int count, int frame)
    {
        for (var i = 0; i < count; i++)
        {
            var place = places[i] + (frame == 0 ? default : Shift(frame, i));
            // The origin of half a side puts the picture's middle, not its corner, on the place.
            Raylib.DrawTexturePro(texture, new Rectangle(0, 0, 32, 32), new Rectangle(place.X, place.Y, Side, Side), new Vector2(Side / 2f),
                0, Raylib_cs.Color.White);
        }
        Flush();
    }

    /// <summary>The sample screen's cards: as many pictures and letters, with the font that Raylib brings.</summary>
    private static void DrawTheirs(Texture2D texture, int frame)
    {
        // Pixels for one unit of the interface, so that Raylib's cards come out as large as the
        // engine's at any window size.
        var scale = Screen.Height / InterfaceRoot.Current!.VisibleHeight;
        var patch = new NPatchInfo
        {
            Source = new Rectangle(0, 0, 32, 32),
            Left = 8,
            Top = 8,
            Right = 8,
            Bottom = 8,
            Layout = NPatchLayout.NinePatch
        };
        var (font, middle) = (Raylib.GetFontDefault(), new Vector2(Screen.Width, Screen.Height) / 2);
        // One texture after the other, or most of its time would go into changing them.
        for (var i = 0; i < SampleScreen.Cards; i++)
            Raylib.DrawTextureNPatch(texture, patch, new Rectangle(Place(i), SampleScreen.Size * scale), default, 0, Raylib_cs.Color.White);
        for (var i = 0; i < SampleScreen.Cards; i++)
            fixed (byte* text = theirTexts[(frame + i) % theirTexts.Length])
                Raylib.DrawTextEx(font, (sbyte*)text, Place(i), 24 * scale, 1, Raylib_cs.Color.White);
        Flush();

        // From the interface's units, counted from the middle of the screen, to pixels. Half the
        // size is taken off because Raylib wants the upper left corner: a card at (0, 0) begins
        // half its scaled size before the middle.
        Vector2 Place(int i) => middle
            + (SampleScreen.Places[i] - SampleScreen.Size / 2 + (frame == 0 ? default : SampleScreen.Shift(frame, i))) * scale;
    }

    /// <summary>
    /// Converted once and ended with a zero, as C expects, so that drawing them allocates nothing
    /// for the conversion.
    /// </summary>
    private static readonly byte[][] theirTexts = [.. SampleScreen.Texts.Select(static text => Encoding.ASCII.GetBytes(text + '\0'))];

    /// <summary>
    /// Raylib only gathers quads until its batch is drawn. Drawing it here brings that work into
    /// the measured time and tells the driver's share apart.
    /// </summary>
    private static void Flush()
    {
        var start = Stopwatch.GetTimestamp();
        Rlgl.DrawRenderBatchActive();
        driver = Stopwatch.GetElapsedTime(start).TotalSeconds;
    }

    private static void UseBatch(int quads)
    {
        // Raylib keeps the pointer after this method has returned, so the batch can't be a local
        // variable or lie where the collector moves things.
        var batch = (RenderBatch*)NativeMemory.Alloc((nuint)sizeof(RenderBatch));
        *batch = Rlgl.LoadRenderBatch(1, quads);
        Rlgl.SetRenderBatchActive(batch);
    }
}
