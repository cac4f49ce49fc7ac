/*
 * Stands in for the graphics card: it hands out numbers for textures and geometries, keeps the
 * corners last uploaded for each geometry, and on each draw notes the target, the call and the
 * corners it covers. The constructor makes it the device in use and Dispose takes it out again. A
 * test usually calls Forget, runs a frame and then looks at Calls, Uploads and CleanDepths.
 */
using System.Numerics;
using System.Runtime.InteropServices;

namespace Zorv.Engine.Testing;

/// <summary>Draws nothing and remembers everything, for tests that ask what would be seen.</summary>
public sealed class RecordingDevice : IGraphicsDevice, IDisposable
{
    private readonly Dictionary<int, QuadVertex[]> corners = [];
    /// <summary>
    /// Textures and geometries share one counter, so numbers start at 1 and no two things get the
    /// same one.
    /// </summary>
    private int last, target;

    public RecordingDevice() => Graphics.Use(this);

    public readonly record struct Seen(int Target, DrawCall Call, QuadVertex[] Corners);

    /// <summary>The calls since `Forget`, in their order.</summary>
    public List<Seen> Calls { get; } = [];

    public int Uploads { get; private set; }

    /// <summary>
    /// Corners and the current target stay, because a geometry uploaded earlier may be drawn again
    /// without a new upload.
    /// </summary>
    public void Forget()
    {
        Calls.Clear();
        CleanDepths.Clear();
        Uploads = 0;
    }

    public int CreateTexture(int width, int height, TextureKind kind, bool smooth, ReadOnlySpan<byte> pixels) => ++last;

    public void UpdateTexture(int texture, int x, int y, int width, int height, ReadOnlySpan<byte> pixels)
    {
    }

    public void DeleteTexture(int texture)
    {
    }

    public byte[] ReadPixels(int target, int width, int height) => new byte[width * height * 4];

    public int CreateGeometry(VertexKind kind) => ++last;

    public void Upload(int geometry, ReadOnlySpan<byte> vertices, ReadOnlySpan<ushort> indices, bool changesOften)
    {
        Uploads++;
        // Bytes that don't divide into whole QuadVertex are of another kind; their draws are still
        // recorded, but without corners.
        corners[geometry] = vertices.Length % Marshal.SizeOf<QuadVertex>() == 0 ? MemoryMarshal.Cast<byte, QuadVertex>(vertices).ToArray()
            : [];
    }

    public void DeleteGeometry(int geometry) => corners.Remove(geometry);

    public void SetTarget(int target, int x, int y, int width, int height) => this.target = target;

    /// <summary>Targets whose depth was cleared since `Forget`; another one's is rubbish.</summary>
    public HashSet<int> CleanDepths { get; } = [];

    public void Resolve(int target)
    {
    }

    public void Clear(Color? color, bool depth)
    {
        if (depth)
            CleanDepths.Add(target);
    }

    public void SetView(in Matrix4x4 viewProjection, Vector3 eye, float focus)
    {
    }

    public void Draw(in DrawCall call)
    {
        var all = corners.GetValueOrDefault(call.Geometry, []);
        // A start beyond the stored corners gives an empty slice instead of an exception.
        var first = Math.Min(all.Length, call.BaseVertex);
        // Six indices draw a quad of four corners: a Count of 12 from BaseVertex 8 takes corners 8
        // to 15. The slice is a copy, so later uploads don't change what was recorded.
        Calls.Add(new Seen(target, call, all[first..Math.Min(all.Length, first + call.Count / 6 * 4)]));
    }

    public void Dispose() => Graphics.Use(null);
}
