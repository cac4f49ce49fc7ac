/*
 * Gathers corners in an array and hands them to the device as one geometry. A caller fills it
 * through `AddQuad`, or through `Reserve`, `Vertices` and `VertexCount`, then calls `Upload`,
 * which creates the geometry at first use, and only then draws. Setting `VertexCount` to 0 starts
 * over but keeps the array.
 */
using System.Runtime.InteropServices;

namespace Zorv.Engine;

/// <summary>Flat triangles that change often, in arrays that only grow. Without indices every four vertices are a quad.</summary>
internal sealed class FlatGeometry : DeviceAsset
{
    public QuadVertex[] Vertices = [];
    public int VertexCount;

    public bool IsUploaded => DeviceNumber != 0;

    public int QuadCount => VertexCount / 4;

    /// <summary>Room for four more corners.</summary>
    public Span<QuadVertex> AddQuad()
    {
        // May replace the array, so the span is taken afterwards, and spans from earlier calls can
        // then point into the old one.
        Reserve(VertexCount + 4);
        VertexCount += 4;
        return Vertices.AsSpan(VertexCount - 4, 4);
    }

    public Span<QuadVertex> Quad(int index) => Vertices.AsSpan(index * 4, 4);

    public void Reserve(int count)
    {
        // Doubling spares a copy at every quad: with 64 corners full, four more make it 128.
        if (count > Vertices.Length)
            Array.Resize(ref Vertices, Math.Max(count, Math.Max(64, Vertices.Length * 2)));
    }

    public void Upload(IGraphicsDevice device, ReadOnlySpan<ushort> indices = default)
    {
        if (DeviceNumber == 0)
            DeviceNumber = device.CreateGeometry(VertexKind.Quad);
        device.Upload(DeviceNumber, MemoryMarshal.AsBytes(Vertices.AsSpan(0, VertexCount)), indices, changesOften: true);
    }

    /// <summary>Quads beyond the reach of the indices are drawn in further calls.</summary>
    public void DrawQuads(IGraphicsDevice device, ref DrawCall call, int first, int count)
    {
        call.Geometry = DeviceNumber;
        call.First = 0;
        for (var end = first + count; first < end; first += QuadBatch.MostQuads)
        {
            // A quad has four vertices but six indices: `first` 10 gives base 40, and three quads
            // count 18.
            call.BaseVertex = first * 4;
            call.Count = Math.Min(end - first, QuadBatch.MostQuads) * 6;
            device.Draw(call);
        }
        // The call belongs to the caller, whose next draw would otherwise inherit the shift.
        call.BaseVertex = 0;
    }

    public void DrawTriangles(IGraphicsDevice device, ref DrawCall call, int first, int count)
    {
        call.Geometry = DeviceNumber;
        call.First = first;
        call.Count = count;
        call.BaseVertex = 0;
        device.Draw(call);
    }

    protected override void Release()
    {
        if (DeviceNumber != 0)
            Graphics.Device?.DeleteGeometry(DeviceNumber);
        DeviceNumber = 0;
    }
}
