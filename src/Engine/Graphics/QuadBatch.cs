using System.Numerics;
using System.Runtime.InteropServices;

namespace Zorv.Engine;

/// A corner of a flat thing. `Uv` counts from the picture's upper left corner; `Color` has red in its lowest byte.
[StructLayout(LayoutKind.Sequential)]
public struct QuadVertex
{
    public Vector3 Position;
    public Vector2 Uv, Uv2;
    public uint Color;
}

/// Hides what lies outside a rectangle that may be turned, slanted and soft at its edges. The test happens for each pixel.
public struct ClipRegion
{
    /// From the batch's own frame to the region's, whose middle is 0.
    public Matrix3x2 ToRegion;

    /// Half the region's width and height.
    public Vector2 Half;

    /// How far from each edge the picture fades; 0 cuts sharply.
    public Vector2 Softness;

    /// How far the upper edge is moved to the right against the lower one.
    public float Incline;
}

/// Quads of the interface that share a picture, a material and their clips. Fill the arrays and raise `Version`.
public sealed class QuadBatch : DeviceAsset
{
    public const int MostClips = 3;

    /// As many as 16-bit indices reach.
    public const int MostQuads = 16383;

    private int uploaded = -1;

    /// `InterfaceRenderer` draws it.
    internal bool IsKept;
    internal int Arrival;

    public Texture Texture = Texture.White;
    public Material Material = Material.Sprite;

    /// Batches and models with a lower one are drawn first. See `InterfaceRenderer.Sort`.
    public int Queue;

    /// A layer of the interface that `InterfaceRenderer` draws.
    public int Layer = InterfaceRenderer.DefaultLayer;

    public readonly ClipRegion[] Clips = new ClipRegion[MostClips];
    public int ClipCount;

    /// Four a quad, around it.
    public QuadVertex[] Vertices = [];
    public int QuadCount;

    /// The vertices go to the device again only when this has changed.
    public int Version;

    /// Multiplies every corner's colour, so that a fade writes no vertices.
    public Color Tint = Color.White;

    /// Into the interface's frame: y from -1 (bottom) to 1, x to the right, the middle at 0, +z away from the player.
    public Matrix4x4 World = Matrix4x4.Identity;

    /// Draws that many of its quads.
    internal DrawCall Call(IGraphicsDevice device, int firstQuad, int quads) => new()
    {
        Geometry = Prepare(device), First = firstQuad * 6, Count = quads * 6, Material = Material, Texture = Texture, World = World, Tint = Tint, Clips = Clips, ClipCount = ClipCount,
    };

    internal int Prepare(IGraphicsDevice device)
    {
        if (DeviceNumber == 0)
            (DeviceNumber, uploaded) = (device.CreateGeometry(VertexKind.Quad), -1);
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
