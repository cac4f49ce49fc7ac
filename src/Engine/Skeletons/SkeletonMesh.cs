/*
 * Turns a posed skeleton into arrays of corners and triangles. Build walks the slots in drawing
 * order, lets AddPicture or AddMesh append what each one shows, and joins neighbours with the same
 * page and blend into one part. It reads the bones' World as it finds it, so UpdateWorld has to
 * come first. The arrays outlive a build: only the first VertexCount and IndexCount entries count,
 * and growing replaces the arrays, so they should be fetched again after each build.
 */
using System.Numerics;
using System.Runtime.CompilerServices;

namespace Zorv.Engine;

/// <summary>The triangles of a posed skeleton, in the frame of its object, in reused arrays.</summary>
public sealed class SkeletonMesh
{
    private readonly List<Part> parts = [];
    /// <summary>
    /// What the last build drew, in order. Build compares against it and overwrites it as it goes.
    /// </summary>
    private readonly List<Drawn> drawn = [];

    /// <summary>So far the same things were drawn the last time: only their corners move.</summary>
    private bool isSame;

    public Vector2[] Positions { get; private set; } = [];
    public Vector2[] Uvs { get; private set; } = [];

    /// <summary>Red in the lowest byte.</summary>
    public uint[] Colors { get; private set; } = [];

    public ushort[] Indices { get; private set; } = [];
    public int VertexCount { get; private set; }
    public int IndexCount { get; private set; }

    /// <summary>Runs of triangles that share a page and a blend, in drawing order.</summary>
    public IReadOnlyList<Part> Parts => parts;

    /// <summary>Rises with each build.</summary>
    public int Version { get; private set; }

    public readonly record struct Part(int Page, SkeletonBlend Blend, int FirstIndex, int IndexCount);

    private readonly record struct Drawn(Attachment Attachment, SkeletonRegion Region, uint Color);

    public void Build(Skeleton skeleton)
    {
        Version++;
        isSame = true;
        var count = 0;
        VertexCount = IndexCount = 0;
        parts.Clear();
        var colored = 0;
        for (var i = 0; i < skeleton.Slots.Length; i++)
        {
            ref readonly var slot = ref skeleton.Slots[i];
            // A slot passed over leaves no entry in `drawn`, so hiding one moves up all that
            // follow.
            if (slot.Attachment is not Attachment attachment || slot.Color.A <= 0
                || attachment.RegionIn(skeleton.Data) is not SkeletonRegion region)
                continue;
            var first = IndexCount;
            var now = new Drawn(attachment, region, (slot.Color * attachment.Color * skeleton.Color).ToBytes());
            // Once false, it stays false for the rest of the build: another attachment may have
            // another number of corners, which shifts everything behind it.
            isSame &= count < drawn.Count && ReferenceEquals(drawn[count].Attachment, attachment) && ReferenceEquals(drawn[count].Region, region);
            if (attachment.IsMesh)
                AddMesh(skeleton, attachment, region.Uv);
            else
                AddPicture(skeleton.Bones[skeleton.Data.Slots[i].Bone].World, attachment, region.Uv);
            // Must stand before `drawn` is overwritten below. While `isSame` holds, the entry at
            // `count` exists; otherwise the second test isn't reached.
            if (!isSame || drawn[count].Color != now.Color)
                Array.Fill(Colors, now.Color, colored, VertexCount - colored);
            colored = VertexCount;
            if (count == drawn.Count)
                drawn.Add(now);
            else
                drawn[count] = now;
            count++;
            var blend = skeleton.Data.Slots[i].Blend;
            // Only the latest part can grow, or the drawing order would break: pages 0, 1, 0 make
            // three parts. A second picture after one that starts at index 0 makes its count 12 -
            // 0 = 12.
            if (parts.Count > 0 && parts[^1] is var last && last.Page == region.Page && last.Blend == blend)
                parts[^1] = last with { IndexCount = IndexCount - last.FirstIndex };
            else
                parts.Add(new Part(region.Page, blend, first, IndexCount - first));
        }
        // Entries left from a longer build could match next time, though their corners may have
        // stood elsewhere in the arrays.
        drawn.RemoveRange(count, drawn.Count - count);
    }

    private void AddPicture(Matrix3x2 bone, Attachment picture, Vector4 uv)
    {
        Reserve(4, 6);
        // A square of side 1 around the origin, stretched to the picture's size, turned and moved
        // within the bone's frame.
        var local = Matrix3x2.CreateScale(picture.Size * picture.Scale) * Matrix3x2.CreateRotation(picture.Rotation * (MathF.PI / 180));
        local.Translation = picture.Position;
        var place = local * bone;
        var first = VertexCount;
        for (var corner = 0; corner < 4; corner++)
        {
            // Goes round from the top left: (0, 0), (1, 0), (1, 1), (0, 1), with y downwards as in
            // the page. The position turns y over, so at a size of 40 by 20 corner 2 lies at (20,
            // -10).
            var (x, y) = (corner is 1 or 2 ? 1 : 0, corner >= 2 ? 1 : 0);
            Positions[first + corner] = Vector2.Transform(new Vector2(x - 0.5f, 0.5f - y), place);
            Uvs[first + corner] = new Vector2(x == 0 ? uv.X : uv.Z, y == 0 ? uv.Y : uv.W);
        }
        ReadOnlySpan<int> order = [0, 1, 2, 2, 3, 0];
        foreach (var corner in order)
            Indices[IndexCount++] = (ushort)(first + corner);
        VertexCount += 4;
    }

    /// <summary>Compiled once and for good: while the runtime still counts what it does, a face at rest takes ten times as long.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    private void AddMesh(Skeleton skeleton, Attachment mesh, Vector4 uv)
    {
        var (uvs, triangles, bones) = (mesh.Uvs!, mesh.Triangles!, skeleton.Bones);
        Reserve(uvs.Length, triangles.Length);
        var first = VertexCount;
        // Taken after Reserve, which may have replaced the array.
        var places = Positions.AsSpan(first, uvs.Length);
        var (corner, sum) = (0, Vector2.Zero);
        foreach (ref readonly var pull in mesh.Pulls.AsSpan())
        {
            ref readonly var bone = ref bones[pull.Bone].World;
            // The pull's place is weighted already, so only the bone's own position still needs
            // the weight. Two bones at x 10 and 20 that pull by half each, from their origins,
            // give 5 + 10 = 15.
            sum += bone.X * pull.X + bone.Y * pull.Y + bone.Z * pull.Weight;
            if (!pull.IsLast)
                continue;
            places[corner++] = sum;
            sum = Vector2.Zero;
        }
        // With the same things before it, the mesh starts where it did last time, and its old
        // entries still hold.
        if (!isSame)
        {
            // From shares of the region to shares of the page: in a region from 0.5 to 1, a 0.5
            // becomes 0.75.
            for (var i = 0; i < uvs.Length; i++)
                Uvs[first + i] = new Vector2(uv.X + (uv.Z - uv.X) * uvs[i].X, uv.Y + (uv.W - uv.Y) * uvs[i].Y);
            for (var i = 0; i < triangles.Length; i++)
                Indices[IndexCount + i] = (ushort)(first + triangles[i]);
        }
        // Moves on even when nothing was written, for the next attachment starts here.
        IndexCount += triangles.Length;
        VertexCount += uvs.Length;
    }

    private void Reserve(int vertices, int indices)
    {
        if (VertexCount + vertices > ushort.MaxValue)
            throw new InvalidOperationException("A skeleton has more corners than its indices can tell.");
        // One test serves three arrays, as they grow only together. Doubling keeps growth rare: if
        // 100 are needed and 64 are there, 128 are made.
        if (VertexCount + vertices > Positions.Length)
        {
            var size = Math.Max(VertexCount + vertices, Math.Max(64, Positions.Length * 2));
            Positions = Grown(Positions, size);
            Uvs = Grown(Uvs, size);
            Colors = Grown(Colors, size);
        }
        if (IndexCount + indices > Indices.Length)
            Indices = Grown(Indices, Math.Max(IndexCount + indices, Math.Max(96, Indices.Length * 2)));
    }

    /// <summary>
    /// Keeps the old content, which holds this build's earlier corners and what `isSame` lets
    /// stand. Returns the array because a property can't be passed by reference.
    /// </summary>
    private static T[] Grown<T>(T[] array, int size)
    {
        Array.Resize(ref array, size);
        return array;
    }
}
