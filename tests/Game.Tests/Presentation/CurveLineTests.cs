/*
 * Measures the mesh that ClosedCurveLineRenderer builds along a row of points. Line makes a
 * renderer with the given points, and GetMeshVertices returns its edge points in pairs, one on
 * each side of the line. The checks cover a straight piece, right-angled corners and a full turn
 * back for each line type.
 */
using System.Numerics;
using World = Zorv.Engine.Testing.World;

namespace Zorv.Game.Tests.Presentation;

[Collection(World.Collection)]
public sealed class CurveLineTests : IDisposable
{
    private readonly World world = new();

    public void Dispose() => world.Dispose();

    private static ClosedCurveLineRenderer Line(float width, bool isClosed, params Vector3[] points)
    {
        var line = new SceneObject("line").AddComponent<ClosedCurveLineRenderer>();
        line.vertices = [.. points];
        line.width = width;
        line.isClosed = isClosed;
        return line;
    }

    [Fact]
    public void A_straight_line_is_one_quad_with_two_sides()
    {
        var line = Line(1, false, Vector3.Zero, Vector3.UnitZ);
        // Width 1 along Z puts the edges half a unit to either side in X, two for each point.
        Assert.Equal([new(0.5f, 0, 0), new(-0.5f, 0, 0), new(0.5f, 0, 1), new(-0.5f, 0, 1)], line.GetMeshVertices());
        // Two triangles for each side of the quad, three indices each: 2 * 2 * 3 = 12.
        Assert.Equal(12, line.GetComponent<MeshRenderer>()!.Mesh!.Triangles.Length);
        line.width = 0;
        Assert.Null(line.GetComponent<MeshRenderer>()!.Mesh);
    }

    [Theory]
    [InlineData(ClosedCurveLineRenderer.LineType.Default)]
    [InlineData(ClosedCurveLineRenderer.LineType.Rounded)]
    [InlineData(ClosedCurveLineRenderer.LineType.Splitted)]
    public void A_closed_square_keeps_its_width_and_a_hairpin_stays_finite(ClosedCurveLineRenderer.LineType type)
    {
        var line = Line(0.5f, true, Vector3.Zero, new(4, 0, 0), new(4, 0, 4), new(0, 0, 4));
        line.type = type;
        var edges = line.GetMeshVertices();
        Assert.Distinct(edges);
        // Across a straight piece the pair is 0.5 apart, and across a mitred right angle 0.5 *
        // 1.414 = 0.707, so the limits allow both but no longer spike.
        for (var i = 0; i < edges.Count; i += 2)
            Assert.InRange(Vector3.Distance(edges[i], edges[i + 1]), 0.49f, 0.72f);
        Assert.All(edges, edge => Assert.True(edge.X is > -0.3f and < 4.3f && edge.Z is > -0.3f and < 4.3f));

        // The line turns back on itself, where a plain mitre would grow without limit; the far
        // point is 4 from the origin, so 6 leaves little room beyond it.
        var hairpin = Line(0.5f, false, Vector3.Zero, new(4, 0, 0), new(0, 0, 0));
        hairpin.type = type;
        Assert.All(hairpin.GetMeshVertices(), edge => Assert.True(edge.Length() < 6));
    }
}
