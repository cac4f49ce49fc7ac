using System.Numerics;
using System.Runtime.CompilerServices;

namespace Zorv.Engine;

/// <summary>
/// What one camera draws. The order is kept between frames and sorted again only when it no longer holds. While it holds, a
/// sprite that moves gets new corners where it stands; all are written again only when the order or a look has changed.
/// </summary>
internal sealed class DrawingPass
{
    private readonly FlatGeometry sprites = new();
    private readonly List<Run> runs = [];
    private Item[] items = [];
    private ulong[] keys = [];
    private int count, grouping = -1, mask;
    private ViewPoint view;

    private struct Item
    {
        public Renderer Renderer;
        public Transform Transform;
        public int Look, Place;

        /// <summary>Where the corners of a sprite stand; -1 for everything else.</summary>
        public int Quad;

        /// <summary>How many older ones the pass has.</summary>
        public ushort Age;

        /// <summary>The key without its distance.</summary>
        public ulong Rank;
        public bool IsSolid;
    }

    /// <summary>Sprites that are drawn at once, or one renderer that draws itself.</summary>
    private readonly record struct Run(Renderer Renderer, Texture? Texture, int First, int Count, int Queue);

    public void Prepare(IGraphicsDevice device, in ViewPoint view, int mask)
    {
        var isRegrouped = this.mask != mask || grouping != Renderer.Grouping;
        if (isRegrouped)
        {
            this.mask = mask;
            grouping = Renderer.Grouping;
            Gather();
        }
        // From elsewhere the distances differ, but the sprites' corners don't.
        var (isSeenAnew, isStale, hasMoved) = (isRegrouped || this.view != view, isRegrouped, false);
        this.view = view;
        for (var i = 0; i < count; i++)
        {
            ref var item = ref items[i];
            var (isMoved, isOther) = (item.Transform.Version != item.Place, isRegrouped || item.Renderer.Version != item.Look);
            if (!isMoved && !isOther && !isSeenAnew)
                continue;
            if (isOther)
                Rank(ref item);
            ref readonly var world = ref item.Transform.WorldNow;
            var place = item.IsSolid ? item.Renderer.Middle : world.Translation;
            keys[i] = item.Rank | DistanceBits(Vector3.Dot(place - view.Position, view.Forward), item.IsSolid);
            item.Place = item.Transform.Version;
            hasMoved |= isMoved;
            isStale |= isOther || i > 0 && keys[i - 1] > keys[i];
            if (isMoved && !isStale && item.Quad >= 0)
                Unsafe.As<SpriteRenderer>(item.Renderer).Write(sprites.Quad(item.Quad), world);
        }
        if ((isStale || hasMoved || isSeenAnew) && !IsSorted())
        {
            Array.Sort(keys, items, 0, count);
            isStale = true;
        }
        if (isStale)
            Write(device);
        else if (hasMoved && sprites.VertexCount > 0)
            sprites.Upload(device);
    }

    /// <summary>All that `seen` takes in, of the queues from `first` on and before `end`.</summary>
    public void Draw(IGraphicsDevice device, in ViewPoint view, in Frustum seen, int first, int end)
    {
        for (var run = 0; run < runs.Count; run++)
            if (runs[run].Queue >= first && runs[run].Queue < end && (runs[run].Texture is not null || runs[run].Renderer.IsSeen(seen)))
                Draw(device, view, run, int.MaxValue, run + 1);
    }

    /// <summary>Answers with the first run whose queue isn't below `end`.</summary>
    public int Skip(int end)
    {
        var run = 0;
        while (run < runs.Count && runs[run].Queue < end)
            run++;
        return run;
    }

    /// <summary>Draws everything whose queue is below `end`, from `run` on. Answers with the next run.</summary>
    public int Draw(IGraphicsDevice device, in ViewPoint view, int run = 0, int end = int.MaxValue, int last = int.MaxValue)
    {
        for (last = Math.Min(last, runs.Count); run < last && runs[run].Queue < end; run++)
        {
            var (renderer, texture, first, quads, _) = runs[run];
            if (texture is null)
            {
                renderer.Draw(device, view);
                continue;
            }
            var call = new DrawCall
            {
                Material = renderer.CurrentMaterial,
                Overrides = renderer.Overrides,
                Texture = texture,
                World = Matrix4x4.Identity,
                Tint = Color.White
            };
            sprites.DrawQuads(device, ref call, first, quads);
        }
        return run;
    }

    public void Release()
    {
        EngineObject.DestroyNow(sprites);
        runs.Clear();
        Array.Clear(items);
        count = 0;
        grouping = -1;
    }

    private void Gather()
    {
        var before = count;
        count = 0;
        if (items.Length < Renderer.Active.Count)
        {
            items = new Item[Math.Max(Renderer.Active.Count, items.Length * 2)];
            keys = new ulong[items.Length];
        }
        foreach (var renderer in Renderer.Active)
            if (Layers.Holds(mask, renderer.SceneObject.Layer))
                items[count++] = new Item { Renderer = renderer, Transform = renderer.Transform, Place = -1 };
        if (before > count)
            Array.Clear(items, count, before - count);
        var isByAge = true;
        for (var i = 0; i < count; i++)
        {
            keys[i] = (uint)items[i].Renderer.InstanceId;
            isByAge &= i == 0 || keys[i - 1] < keys[i];
        }
        if (!isByAge)
            Array.Sort(keys, items, 0, count);
        for (var i = 0; i < count; i++)
            items[i].Age = (ushort)Math.Min(i, ushort.MaxValue);
    }

    private bool IsSorted()
    {
        for (var i = 1; i < count; i++)
            if (keys[i - 1] > keys[i])
                return false;
        return true;
    }

    /// <summary>Queue (14 bits), sorting order (14), distance (20) and age (16).</summary>
    private static void Rank(ref Item item)
    {
        var (renderer, material) = (item.Renderer, item.Renderer.CurrentMaterial);
        item.Look = renderer.Version;
        item.IsSolid = material.Blend == BlendMode.None;
        item.Rank = (ulong)Math.Clamp(material.Queue, 0, 0x3FFF) << 50
            | (ulong)Math.Clamp(renderer.SortingOrder + 0x2000, 0, 0x3FFF) << 36
            | item.Age;
    }

    /// <summary>Solid things go from near to far, the others from far to near.</summary>
    private static ulong DistanceBits(float distance, bool isSolid)
    {
        // A positive float's bits rise with it.
        var far = BitConverter.SingleToUInt32Bits(Math.Max(0, distance)) >> 11 & 0xFFFFF;
        return (ulong)(isSolid ? far : 0xFFFFF - far) << 16;
    }

    private void Write(IGraphicsDevice device)
    {
        runs.Clear();
        sprites.VertexCount = 0;
        sprites.Reserve(count * 4);
        SpriteRenderer? first = null;
        Texture? texture = null;
        Material? material = null;
        var start = 0;
        for (var i = 0; i < count; i++)
        {
            ref var item = ref items[i];
            var renderer = item.Renderer;
            if (renderer is not SpriteRenderer sprite)
            {
                item.Quad = -1;
                Close();
                runs.Add(new Run(renderer, null, 0, 0, renderer.CurrentMaterial.Queue));
                continue;
            }
            if (first is null || !ReferenceEquals(texture, sprite.CurrentTexture) || !ReferenceEquals(material, sprite.CurrentMaterial)
                || !ReferenceEquals(first.Overrides, sprite.Overrides))
            {
                Close();
                first = sprite;
                texture = sprite.CurrentTexture;
                material = sprite.CurrentMaterial;
                start = sprites.QuadCount;
            }
            item.Quad = sprites.QuadCount;
            sprite.Write(sprites.AddQuad(), item.Transform.WorldNow);
        }
        Close();
        if (sprites.VertexCount > 0)
            sprites.Upload(device);

        void Close()
        {
            if (first is not null)
                runs.Add(new Run(first, texture, start, sprites.QuadCount - start, material!.Queue));
            first = null;
        }
    }
}
