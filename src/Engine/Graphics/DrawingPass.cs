using System.Numerics;

namespace Zorv.Engine;

/// What one camera draws. The order is kept between frames and sorted again only when it no longer holds; the corners of
/// sprites are written again only when one of them has changed.
internal sealed class DrawingPass
{
    private readonly FlatGeometry sprites = new();
    private readonly List<Run> runs = [];
    private Renderer[] order = [];
    private ulong[] keys = [];
    private int[] stamps = [];
    private int count, activeVersion = -1, mask;

    /// Sprites that are drawn at once, or one renderer that draws itself.
    private readonly record struct Run(Renderer Renderer, Texture? Texture, int First, int Count, int Queue);

    public void Prepare(IGraphicsDevice device, in ViewPoint view, int mask)
    {
        var isChanged = this.mask != mask;
        this.mask = mask;
        if (activeVersion != Renderer.ActiveVersion)
        {
            activeVersion = Renderer.ActiveVersion;
            isChanged = true;
            Gather();
        }
        var isSorted = true;
        for (var i = 0; i < count; i++)
        {
            var renderer = order[i];
            var (transform, node) = (renderer.Transform, renderer.SceneObject);
            var stamp = HashCode.Combine(renderer.Version, transform.Version, node.Layer, renderer.CurrentMaterial.Queue);
            isChanged |= stamps[i] != stamp;
            stamps[i] = stamp;
            keys[i] = KeyOf(renderer, Vector3.Dot(transform.World.Translation - view.Position, view.Forward));
            isSorted &= i == 0 || keys[i - 1] <= keys[i];
        }
        if (!isSorted)
        {
            Array.Sort(keys, order, 0, count);
            isChanged = true;
            // They belonged to the old order.
            Array.Clear(stamps);
        }
        if (isChanged)
            Write(device);
    }

    /// Draws everything whose queue is below `end`, from `run` on. Answers with the next run.
    public int Draw(IGraphicsDevice device, in ViewPoint view, int run = 0, int end = int.MaxValue)
    {
        for (; run < runs.Count && runs[run].Queue < end; run++)
        {
            var (renderer, texture, first, quads, _) = runs[run];
            if (texture is null)
            {
                renderer.Draw(device, view);
                continue;
            }
            var call = new DrawCall { Material = renderer.CurrentMaterial, Overrides = renderer.Overrides, Texture = texture, World = Matrix4x4.Identity, Tint = Color.White };
            sprites.DrawQuads(device, ref call, first, quads);
        }
        return run;
    }

    public void Release()
    {
        EngineObject.DestroyNow(sprites);
        runs.Clear();
        Array.Clear(order);
    }

    private void Gather()
    {
        var before = count;
        count = Renderer.Active.Count;
        if (order.Length < count)
        {
            order = new Renderer[Math.Max(count, order.Length * 2)];
            keys = new ulong[order.Length];
            stamps = new int[order.Length];
        }
        Renderer.Active.CopyTo(order);
        if (before > count)
            Array.Clear(order, count, before - count);
    }

    /// Queue (14 bits), sorting order (14), distance (20) and age (16): solid things from near to far, the others from far to near.
    private static ulong KeyOf(Renderer renderer, float distance)
    {
        var material = renderer.CurrentMaterial;
        var far = BitConverter.SingleToUInt32Bits(Math.Max(0, distance)) >> 11 & 0xFFFFF;
        if (material.Blend != BlendMode.None)
            far = 0xFFFFF - far;
        return (ulong)Math.Clamp(material.Queue, 0, 0x3FFF) << 50
            | (ulong)Math.Clamp(renderer.SortingOrder + 0x2000, 0, 0x3FFF) << 36
            | (ulong)far << 16
            | (ushort)renderer.InstanceId;
    }

    private void Write(IGraphicsDevice device)
    {
        runs.Clear();
        sprites.VertexCount = 0;
        for (var i = 0; i < count; i++)
        {
            var renderer = order[i];
            if (!Layers.Holds(mask, renderer.SceneObject.Layer))
                continue;
            var queue = renderer.CurrentMaterial.Queue;
            if (renderer is not SpriteRenderer sprite)
            {
                runs.Add(new Run(renderer, null, 0, 0, queue));
                continue;
            }
            var texture = sprite.CurrentTexture;
            sprite.Write(sprites.AddQuad());
            if (runs.Count > 0 && runs[^1] is { Texture: { } last } run && ReferenceEquals(last, texture) && run.Queue == queue
                && ReferenceEquals(run.Renderer.CurrentMaterial, sprite.CurrentMaterial) && ReferenceEquals(run.Renderer.Overrides, sprite.Overrides))
                runs[^1] = run with { Count = run.Count + 1 };
            else
                runs.Add(new Run(sprite, texture, sprites.QuadCount - 1, 1, queue));
        }
        if (sprites.VertexCount > 0)
            sprites.Upload(device);
    }
}
