/*
 * Times two things on one interface root: showing a hidden screen of many widgets again, and
 * dragging a long list that is made of a few row objects. The sample screen is built once and only
 * switched off and on. It is hidden before the list is built, so that its widgets don't weigh on
 * the scrolling frames. The game is reset before and after.
 */
using System.Diagnostics;
using System.Numerics;
using Zorv.Engine;

namespace Zorv.Bench;

/// <summary>Opening a screen of 500 widgets again, and scrolling a list that stands for 10,000 rows.</summary>
internal static class Screens
{
    private const int Times = 200;

    public static IEnumerable<string> Run()
    {
        GameLoop.Reset();
        var root = new SceneObject("root") { Layer = InterfaceRenderer.DefaultLayer }.AddComponent<InterfaceRoot>();
        var screen = new SampleScreen(root.Transform, Texture.White).Node;
        GameLoop.Frame(1 / 60f);
        double open = 0, worst = 0;
        for (var i = 0; i < Times; i++)
        {
            // Hiding gets a frame of its own outside the clock, so that what it leaves to do isn't
            // counted as opening.
            screen.SetActive(false);
            GameLoop.Frame(1 / 60f);
            var watch = Stopwatch.StartNew();
            screen.SetActive(true);
            // Belongs to the opening: work that activation leaves to the next frame is counted
            // too.
            GameLoop.Frame(1 / 60f);
            var milliseconds = watch.Elapsed.TotalMilliseconds;
            open = open + milliseconds;
            worst = Math.Max(worst, milliseconds);
        }
        yield return $"open a screen of {SampleScreen.Widgets} widgets: {open / Times:F2} ms on average, {worst:F2} ms at most (wanted: under 10)";

        screen.SetActive(false);
        var list = Panel(root.Transform);
        list.Clipping = Clipping.Hard;
        list.ClipSize = new Vector2(800, 1400);
        var view = list.AddComponent<ScrollView>();
        var rows = Node(list.Transform, new Vector2(0, 650)).AddComponent<WrapGrid>();
        rows.ItemSize = 100;
        // From -9999 to 0 makes 10,000 indices, while only 17 row objects exist. At 100 units each
        // they cover 1,700, more than the 1,400 that the panel shows.
        rows.MinIndex = -9999;
        rows.MaxIndex = 0;
        for (var i = 0; i < 17; i++) Node(rows.Transform, new Vector2(0, -i)).AddComponent<Plain>();
        view.StartDrag();
        // Unmeasured frames first, so that first-time costs don't fall on the thousand that count.
        Scroll(200);
        var (bytes, time) = (GC.GetAllocatedBytesForCurrentThread(), Stopwatch.StartNew());
        Scroll(1000);
        // The division by 1000 frames and the factor from milliseconds to microseconds cancel out.
        // Bytes are divided as whole numbers: fewer than 1000 in all show as 0.
        yield return $"scroll a list of 10,000 rows: {time.Elapsed.TotalMilliseconds / 1000 * 1000:F1} µs and "
            + $"{(GC.GetAllocatedBytesForCurrentThread() - bytes) / 1000} bytes a frame";
        GameLoop.Reset();

        // All 1,200 drags add up to 73,200 units, far less than the 1,000,000 that 10,000 rows of
        // 100 take.
        void Scroll(int frames)
        {
            for (var i = 0; i < frames; i++)
            {
                view.Drag(new Vector2(0, 61));
                GameLoop.Frame(1 / 60f);
            }
        }
    }

    private static SceneObject Node(Transform parent, Vector2 at)
    {
        var node = new SceneObject("node", parent) { Layer = InterfaceRenderer.DefaultLayer };
        node.Transform.LocalPosition = new Vector3(at, 0);
        return node;
    }

    private static Panel Panel(Transform parent) => Node(parent, default).AddComponent<Panel>();
}
