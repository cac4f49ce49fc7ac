/*
 * Measures a whole battle frame with and without shadows and glow, and how much of it is the
 * renderer's own code. Run builds the scene in a hidden window and puts Draw in the place of
 * RenderPipeline.Draw; Frame then sets the options and runs one window frame, during which Draw is
 * called. As an event handler Draw returns nothing, so it leaves its results in the static own and
 * bytes, which Run must read before the next frame overwrites them.
 */
using System.Diagnostics;
using System.Numerics;
using Zorv.App;
using Zorv.ContentBuilder;
using Zorv.Engine;
using Zorv.Engine.Desktop;

namespace Zorv.Bench;

/// <summary>
/// A frame of a battle: 20 fighters that move, 30 effects and the ground, with shadows and glow, beside the same frame without them.
/// Both are drawn in turn and waited for, so that the graphics card's work counts as well.
/// </summary>
internal static class BattlePicture
{
    private const int Frames = 120, Fighters = 20, Effects = 30;

    private static readonly string[] cast = ["Ren", "Kaya", "Mirae", "Juno", "Tomo", "Visor", "Telly"];
    private static readonly string[] effects = ["Shot", "Hit", "Heal", "Buff", "Explosion", "Shield"];

    private static TimedDevice device = null!;
    private static double own;
    private static long bytes;

    public static IEnumerable<string> Run()
    {
        GameLoop.Reset();
        using var window = new Window(new WindowOptions("Bench") { IsHidden = true });
        Time.TargetFrameRate = 0;
        // The wrapper tells how long the device's calls took; Draw needs the same object, hence
        // the static field.
        Graphics.Use(device = new TimedDevice(Graphics.Device!));
        GameLoop.Draw -= RenderPipeline.Draw;
        GameLoop.Draw += Draw;
        Entry.Register();
        SampleBattle.LoadTables();
        AssetLoader.Source = new BuiltContent();
        var camera = new SceneObject("Camera").AddComponent<Camera>();
        camera.FieldOfView = 10;
        camera.Clear = CameraClear.Sky;
        camera.Transform.Rotation = Angles.FromEuler(new Vector3(24, -84, 0));
        // Set after the rotation, on which Forward depends: 40 back from (0, 0, 12), so that the
        // camera looks at that point.
        camera.Transform.Position = new Vector3(0, 0, 12) - camera.Transform.Forward * 40;
        var ground = AssetLoader.LoadScene("scenes/stage_street", SceneMode.Additive);
        while (!ground.IsDone)
            window.Frame(1 / 60f);
        for (var i = 0; i < Fighters; i++)
        {
            var figure = AssetLoader.LoadNow($"Character/{cast[i % cast.Length]}_Original").As<Template>()!.Create();
            // Rows of 5: fighter 7 stands in column 2 of row 1, at x = 0 and z = 10.1.
            figure.Transform.Position = new Vector3(i % 5 * 1.3f - 2.6f, 0, 7.5f + i / 5 * 2.6f);
            // Fighters 0, 3, 6 and so on attack, 7 of the 20, and the others move.
            figure.GetComponent<Animator>()!.Play(i % 3 == 0 ? "AttackIng" : "MoveIng", i / 20f);
        }
        var playing = Enumerable.Range(0, Effects).Select(static i =>
        {
            var effect = AssetLoader.LoadNow($"Effect/Common/FX_Common_{effects[i % effects.Length]}").As<Template>()!.Create();
            effect.Transform.Position = new Vector3(i % 6 * 1.1f - 2.8f, 0.6f, 7 + i / 6 * 2);
            return effect.GetComponentInChildren<ParticleEffect>()!;
        }).ToArray();
        // The same point as the battle's camera gives.
        MaterialProperties.Global.Set("_ShadowCoordModifier", new Vector4(0, 0, 12, 4));
        RenderPipeline.HasSmoothEdges = false;

        var (full, plain, cost, made) = (new double[Frames], new double[Frames], new double[Frames], 0L);
        // The first 60 pairs of frames are for warming up and aren't kept.
        for (var i = -60; i < Frames; i++)
        {
            // Effects that have run out start again, so that the load doesn't fade over the
            // frames.
            foreach (var effect in playing)
                if (!effect.IsAlive)
                    effect.Play();
            var took = Frame(window, isFull: true);
            // Taken now because the plain frame below replaces both.
            var (now, waste) = (own, bytes);
            var without = Frame(window, isFull: false);
            if (i >= 0)
                (full[i], plain[i], cost[i], made) = (took, without, now, made + waste);
        }
        yield return $"{Fighters} fighters, {Effects} effects, shadows and glow: {Middle(cost):0.00} ms of own code, {made / Frames} bytes; "
            + $"the whole frame {Middle(full):0.0} ms, without shadows and glow {Middle(plain):0.0} ms "
            + $"({Middle(full) / Middle(plain):0.00} times)";
        GameLoop.Draw -= Draw;
        MaterialProperties.Global.Remove("_ShadowCoordModifier");
        GameLoop.Reset();
    }

    /// <summary>
    /// The median, in milliseconds, so that a few slow frames don't shift it. Of 120 sorted times
    /// it is the one at index 60; the two in the middle aren't averaged.
    /// </summary>
    private static double Middle(double[] times) => times.Order().ElementAt(times.Length / 2) * 1000;

    private static double Frame(Window window, bool isFull)
    {
        Lighting.ShadowDistance = isFull ? 56 : 0;
        RenderPipeline.AllowsPostProcessing = isFull;
        var start = Stopwatch.GetTimestamp();
        window.Frame(1 / 120f);
        return Stopwatch.GetElapsedTime(start).TotalSeconds;
    }

    private static void Draw()
    {
        // The device's clock starts over with each frame, since its time is taken off this frame's
        // alone.
        device.Restart();
        var (start, before) = (Stopwatch.GetTimestamp(), GC.GetAllocatedBytesForCurrentThread());
        RenderPipeline.Draw();
        // Taken before ReadPixels, whose wait belongs to the whole frame that Frame times but not
        // to the renderer's own code.
        own = Stopwatch.GetElapsedTime(start).TotalSeconds - device.Seconds;
        bytes = GC.GetAllocatedBytesForCurrentThread() - before;
        // Answers only when everything is drawn.
        device.ReadPixels(0, 1, 1);
    }
}
