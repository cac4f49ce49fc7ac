using System.Numerics;

namespace Zorv.Engine;

/// <summary>
/// What each draw call of a panel covers. A widget may join an earlier call when nothing drawn since lies under it: a screen of
/// cards then needs a few calls instead of two a card, and looks the same.
/// </summary>
internal sealed class DrawCallCover
{
    /// <summary>Units that a widget may move or grow before the calls are put together anew.</summary>
    private const float Margin = 1;

    /// <summary>Looking further would cost more than the call.</summary>
    private const int MostTests = 256;

    private readonly List<List<Box2>> covered = [];
    private readonly List<Box2> whole = [];

    public void Clear() => whole.Clear();

    public static Box2 BoxOf(Widget widget)
    {
        var own = widget.Geometry.Box;
        ref readonly var place = ref widget.ToPanel;
        // Upright and not turned around, as nearly everything is.
        if (place is { M12: 0, M21: 0, M11: > 0, M22: > 0 })
            return new(own.Left * place.M11 + place.M41, own.Bottom * place.M22 + place.M42, own.Right * place.M11 + place.M41,
                own.Top * place.M22 + place.M42);
        ReadOnlySpan<Vector2> corners = [new(own.Left, own.Bottom), new(own.Left, own.Top), new(own.Right, own.Top),
            new(own.Right, own.Bottom)];
        var box = Box2.Nothing;
        foreach (var corner in corners)
            box = box.With(Vector2.Transform(corner, place));
        return box;
    }

    public static Box2 WithRoom(Box2 box) => new(box.Left - Margin, box.Bottom - Margin, box.Right + Margin, box.Top + Margin);

    public void Add(int call, Box2 box)
    {
        while (whole.Count <= call)
        {
            if (covered.Count == whole.Count)
                covered.Add([]);
            covered[whole.Count].Clear();
            whole.Add(Box2.Nothing);
        }
        covered[call].Add(box);
        whole[call] = whole[call].With(box);
    }

    public static bool Takes(QuadBatch call, Texture texture, Material material, int quads) =>
        ReferenceEquals(call.Texture, texture) && ReferenceEquals(call.Material, material) && call.QuadCount + quads <= QuadBatch.MostQuads;

    /// <summary>The latest call of `calls` that takes such quads and can be reached; -1 when there is none.</summary>
    public int Find(List<QuadBatch> calls, int count, int first, Texture texture, Material material, int quads, Box2 box)
    {
        var tests = 0;
        for (var call = count - 1; call >= first; call--)
        {
            if (Takes(calls[call], texture, material, quads))
                return call;
            if (call >= whole.Count || !Meet(whole[call], box))
                continue;
            foreach (var other in covered[call])
                if (++tests > MostTests || Meet(other, box))
                    return -1;
        }
        return -1;
    }

    private static bool Meet(Box2 a, Box2 b) => a.Left < b.Right && b.Left < a.Right && a.Bottom < b.Top && b.Bottom < a.Top;
}
