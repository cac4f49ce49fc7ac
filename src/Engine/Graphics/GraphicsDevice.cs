using System.Numerics;

namespace Zorv.Engine;

public enum TextureKind
{
    /// <summary>Four bytes a pixel, colours multiplied by their alpha.</summary>
    Picture,

    /// <summary>A picture that goes on beyond its edges.</summary>
    Tile,

    /// <summary>One byte a pixel: white of that alpha.</summary>
    Mask,

    /// <summary>Can be drawn into; has a depth buffer.</summary>
    Target,

    /// <summary>Can be drawn into; holds brighter colours than white and has no depth.</summary>
    BrightTarget,

    /// <summary>A target with smooth edges: `IGraphicsDevice.Resolve` finishes it before it is shown.</summary>
    SmoothTarget,

    /// <summary>A target that keeps only how far away things are. Shaders ask it whether something lies before a point.</summary>
    DepthTarget,
}

public enum VertexKind
{
    Quad,
    Mesh,
}

/// <summary>What draws. Handles are above 0. Everything is called on the main thread.</summary>
public interface IGraphicsDevice
{
    /// <summary>
    /// `pixels` may be empty. With `smooth` the picture is also kept in smaller sizes when it comes with pixels; these may follow it, each
    /// half as large as the one before.
    /// </summary>
    public int CreateTexture(int width, int height, TextureKind kind, bool smooth, ReadOnlySpan<byte> pixels);

    public void UpdateTexture(int texture, int x, int y, int width, int height, ReadOnlySpan<byte> pixels);

    public void DeleteTexture(int texture);

    /// <summary>Four bytes a pixel, top row first. 0 reads the window.</summary>
    public byte[] ReadPixels(int target, int width, int height);

    public int CreateGeometry(VertexKind kind);

    /// <summary>Without indices every four vertices are a quad.</summary>
    public void Upload(int geometry, ReadOnlySpan<byte> vertices, ReadOnlySpan<ushort> indices, bool changesOften);

    public void DeleteGeometry(int geometry);

    /// <summary>What follows is drawn into that texture; 0 is the window. The rectangle counts from the lower left corner.</summary>
    public void SetTarget(int target, int x, int y, int width, int height);

    public void Clear(Color? color, bool depth);

    /// <summary>After everything was drawn into a target with smooth edges. Nothing for others.</summary>
    public void Resolve(int target);

    /// <summary>`focus` is the projection's scale upwards.</summary>
    public void SetView(in Matrix4x4 viewProjection, Vector3 eye, float focus);

    public void Draw(in DrawCall call);
}

/// <summary>A run of triangles and how it looks.</summary>
public struct DrawCall
{
    public int Geometry;

    /// <summary>In indices; six a quad.</summary>
    public int First, Count;

    /// <summary>Added to every index.</summary>
    public int BaseVertex;

    public Material Material;
    public MaterialProperties? Overrides;

    /// <summary>Stands for the material's main picture.</summary>
    public Texture? Texture;

    /// <summary>Null keeps the material's own.</summary>
    public BlendMode? Blend;

    public Matrix4x4 World;

    /// <summary>Multiplies every corner's colour.</summary>
    public Color Tint;

    /// <summary>Matrices without their last column, three vectors a bone.</summary>
    public Vector4[]? Bones;
    public int BoneCount;

    public ClipRegion[]? Clips;
    public int ClipCount;

    /// <summary>Draws the back faces, grown outwards, as a line around the figure.</summary>
    public bool IsOutline;

    /// <summary>Only settles what lies in front, so that a fading figure doesn't show its insides.</summary>
    public bool IsDepthOnly;

    /// <summary>Backs count as well: what is open on one side hides the light all the same.</summary>
    public bool ShowsBack;
}

/// <summary>The device that the program draws with; none in a world without a window.</summary>
public static class Graphics
{
    public static IGraphicsDevice? Device { get; private set; }

    /// <summary>Pictures that were loaded for another device are gone with it.</summary>
    public static void Use(IGraphicsDevice? device)
    {
        Device = device;
        GlyphAtlas.Reset();
        AssetLoader.ForgetMade();
        Renderer.Regroup();
    }
}
