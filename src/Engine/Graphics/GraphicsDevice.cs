using System.Numerics;

namespace Zorv.Engine;

public enum TextureKind
{
    /// Four bytes a pixel, colours multiplied by their alpha.
    Picture,

    /// One byte a pixel: white of that alpha.
    Mask,

    /// Can be drawn into; has a depth buffer.
    Target,

    /// Can be drawn into; holds brighter colours than white and has no depth.
    BrightTarget,
}

public enum VertexKind
{
    Quad,
    Mesh,
}

/// What draws. Handles are above 0. Everything is called on the main thread.
public interface IGraphicsDevice
{
    /// `pixels` may be empty. With `smooth` the picture is also kept in smaller sizes when it comes with pixels.
    int CreateTexture(int width, int height, TextureKind kind, bool smooth, ReadOnlySpan<byte> pixels);

    void UpdateTexture(int texture, int x, int y, int width, int height, ReadOnlySpan<byte> pixels);

    void DeleteTexture(int texture);

    /// Four bytes a pixel, top row first. 0 reads the window.
    byte[] ReadPixels(int target, int width, int height);

    int CreateGeometry(VertexKind kind);

    /// Without indices every four vertices are a quad.
    void Upload(int geometry, ReadOnlySpan<byte> vertices, ReadOnlySpan<ushort> indices, bool changesOften);

    void DeleteGeometry(int geometry);

    /// What follows is drawn into that texture; 0 is the window. The rectangle counts from the lower left corner.
    void SetTarget(int target, int x, int y, int width, int height);

    void Clear(Color? color, bool depth);

    /// `focus` is the projection's scale upwards.
    void SetView(in Matrix4x4 viewProjection, Vector3 eye, float focus);

    void Draw(in DrawCall call);
}

/// A run of triangles and how it looks.
public struct DrawCall
{
    public int Geometry;

    /// In indices; six a quad.
    public int First, Count;

    /// Added to every index.
    public int BaseVertex;

    public Material Material;
    public MaterialProperties? Overrides;

    /// Stands for the material's main picture.
    public Texture? Texture;

    /// Null keeps the material's own.
    public BlendMode? Blend;

    public Matrix4x4 World;

    /// Multiplies every corner's colour.
    public Color Tint;

    /// Matrices without their last column, three vectors a bone.
    public Vector4[]? Bones;
    public int BoneCount;

    public ClipRegion[]? Clips;
    public int ClipCount;

    /// Draws the back faces, grown outwards, as a line around the figure.
    public bool IsOutline;
}

/// The device that the program draws with; none in a world without a window.
public static class Graphics
{
    public static IGraphicsDevice? Device { get; private set; }

    /// Pictures that were loaded for another device are gone with it.
    public static void Use(IGraphicsDevice? device)
    {
        Device = device;
        GlyphAtlas.Reset();
        AssetLoader.Forget();
        Renderer.Regroup();
    }
}
