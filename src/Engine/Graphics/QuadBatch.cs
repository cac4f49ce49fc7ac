using System.Numerics;
using System.Runtime.InteropServices;

namespace Zorv.Engine;

/// <summary>A corner of a flat thing. `Uv` counts from the picture's upper left corner; `Color` has red in its lowest byte.</summary>
[StructLayout(LayoutKind.Sequential)]
public struct QuadVertex
{
    public Vector3 Position;
    public Vector2 Uv, Uv2;
    public uint Color;
}

/// <summary>
/// Hides what lies outside a rectangle that may be turned, slanted and soft at its edges. The test happens for each pixel.
/// </summary>
public struct ClipRegion
{
    /// <summary>From the batch's own frame to the region's, whose middle is 0.</summary>
    public Matrix3x2 ToRegion;

    /// <summary>Half the region's width and height.</summary>
    public Vector2 Half;

    /// <summary>How far from each edge the picture fades; 0 cuts sharply.</summary>
    public Vector2 Softness;

    /// <summary>How far the upper edge is moved to the right against the lower one.</summary>
    public float Incline;
}

/// <summary>Quads of the interface that share a picture, a material and their clips. Fill the arrays and raise `Version`.</summary>
public sealed class QuadBatch : DeviceAsset
{
    public const int MostClips = 3;

    /// <summary>As many as 16-bit indices reach.</summary>
    public const int MostQuads = 16383;

    private int uploaded = -1;

    /// <summary>`InterfaceRenderer` draws it.</summary>
    internal bool IsKept;
    internal int Arrival;

    /// <summary>What `InterfaceCover` has found in it when it had that version.</summary>
    internal (int Version, int Quad, Vector2 Low, Vector2 High) Cover = (-1, -1, default, default);

    public Texture Texture = Texture.White;
    public Material Material = Material.Sprite;

    /// <summary>Batches and models with a lower one are drawn first. See `InterfaceRenderer.Sort`.</summary>
    public int Queue;

    /// <summary>A layer of the interface that `InterfaceRenderer` draws.</summary>
    public int Layer = InterfaceRenderer.DefaultLayer;

    public readonly ClipRegion[] Clips = new ClipRegion[MostClips];
    public int ClipCount;

    /// <summary>Four a quad, around it.</summary>
    public QuadVertex[] Vertices = [];
    public int QuadCount;

    /// <summary>The vertices go to the device again only when this has changed.</summary>
    public int Version;

    /// <summary>Multiplies every corner's colour, so that a fade writes no vertices.</summary>
    public Color Tint = Color.White;

    /// <summary>Into the interface's frame: y from -1 (bottom) to 1, x to the right, the middle at 0, +z away from the player.</summary>
    public Matrix4x4 World = Matrix4x4.Identity;

    /// <summary>Draws that many of its quads.</summary>
    internal DrawCall Call(IGraphicsDevice device, int firstQuad, int quads) => new()
    {
        Geometry = Prepare(device),
        First = firstQuad * 6,
        Count = quads * 6,
        Material = Material,
        Texture = Texture,
        World = World,
        Tint = Tint,
        Clips = Clips,
        ClipCount = ClipCount,
    };

    internal int Prepare(IGraphicsDevice device)
    {
        if (DeviceNumber == 0)
        {
            DeviceNumber = device.CreateGeometry(VertexKind.Quad);
            uploaded = -1;
        }
        if (uploaded == Version)
            return DeviceNumber;
        if (QuadCount > MostQuads)
            throw new InvalidOperationException($"A batch has {QuadCount} quads; {MostQuads} fit.");
        device.Upload(DeviceNumber, MemoryMarshal.AsBytes(Vertices.AsSpan(0, QuadCount * 4)), [], changesOften: true);
        uploaded = Version;
        return DeviceNumber;
    }

    protected override void Release()
    {
        if (DeviceNumber != 0)
            Graphics.Device?.DeleteGeometry(DeviceNumber);
        DeviceNumber = 0;
    }
}
