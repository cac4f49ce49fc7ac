/*
 * Checks that `CoarseMesh.Reduce` leaves out triangles without changing what is seen. `Sheet`
 * builds a unit square of 288 triangles, flat, bent or with a torn picture. `Reduce` returns
 * indices into the vertices it was given, so the tests can look up the corners that remain, count
 * them and add up their areas.
 */
using System.Numerics;

namespace Zorv.Engine.Tests;

public sealed class CoarseMeshTests
{
    private const int Side = 12;

    /// <summary>A sheet of small squares; `height` bends it, and its picture may be torn along the middle.</summary>
    private static (MeshVertex[] Vertices, ushort[] Triangles) Sheet(Func<float, float> height, bool isTorn = false)
    {
        // `numbers` maps a grid place and its half to a vertex, so neighbouring squares share
        // corners. When the picture is torn, the middle column has two vertices at one position,
        // one for each half.
        var (vertices, triangles, numbers) = (new List<MeshVertex>(), new List<ushort>(), new Dictionary<(int, int, bool), ushort>());
        for (var y = 0; y < Side; y++)
            for (var x = 0; x < Side; x++)
            {
                var isRight = isTorn && x >= Side / 2;
                var (a, b, c, d) = (At(x, y, isRight), At(x + 1, y, isRight), At(x + 1, y + 1, isRight), At(x, y + 1, isRight));
                // Both triangles run counterclockwise seen from +Z, which makes their areas
                // positive in the sum further below.
                triangles.AddRange([a, b, c, c, d, a]);
            }
        return ([.. vertices], [.. triangles]);

        ushort At(int x, int y, bool isRight)
        {
            if (numbers.TryGetValue((x, y, isRight), out var known))
                return known;
            var place = new Vector2(x, y) / Side;
            // The right half of a torn sheet has its picture moved by a whole unit. Sizes within a
            // half stay the same, but a triangle across the tear would stretch its picture.
            vertices.Add(new MeshVertex
            {
                Position = new Vector3(place, height(place.X)),
                Normal = Vector3.UnitZ,
                Uv = isRight ? place + Vector2.One : place
            });
            return numbers[(x, y, isRight)] = (ushort)(vertices.Count - 1);
        }
    }

    /// <summary>Smaller than what may change, it would else collapse into a point.</summary>
    [Fact]
    public void A_small_bow_keeps_its_shape()
    {
        const float Size = 0.012f;
        var (vertices, triangles) = Sheet(static _ => 0);
        var first = vertices.Length;
        // A square 0.024 wide, floating above the sheet and touching nothing, while `Reduce` is
        // allowed 0.05.
        vertices = [.. vertices, .. new[] { (-1, -1), (1, 1), (1, -1), (-1, 1) }.Select(static corner =>
            new MeshVertex { Position = new Vector3(corner.Item1 * Size, corner.Item2 * Size, 0.2f), Normal = Vector3.UnitZ })];
        triangles = [.. triangles, .. new[] { 0, 2, 1, 0, 1, 3 }.Select(corner => (ushort)(first + corner))];
        // Indices from `first` on belong to the little square; six of them mean that both its
        // triangles are still there.
        Assert.Equal(6, CoarseMesh.Reduce(vertices, triangles, 0.05f).Count(corner => corner >= first));
    }

    /// <summary>
    /// Two triangles are the least that cover a square, and four the least for two halves. The
    /// upper limits leave `Reduce` some freedom, yet are all well below 288.
    /// </summary>
    [Theory]
    [InlineData(0, false, 2, 12, "a flat sheet needs hardly any")]
    [InlineData(0, true, 4, 24, "each half keeps its own picture")]
    [InlineData(0.3f, false, 12, 200, "a bend stays")]
    public void Only_triangles_that_show_nothing_are_left_out(float bend, bool isTorn, int least, int most, string why)
    {
        var (vertices, triangles) = Sheet(x => bend * MathF.Sin(x * MathF.PI), isTorn);
        var coarse = CoarseMesh.Reduce(vertices, triangles, 0.01f);
        Assert.True(coarse.Length / 3 >= least && coarse.Length / 3 <= most, $"{why}: {coarse.Length / 3}");

        // Seen from the front it covers the same square, once, with the same picture.
        var (area, picture) = (0f, 0f);
        for (var i = 0; i < coarse.Length; i += 3)
        {
            var (a, b, c) = (vertices[coarse[i]], vertices[coarse[i + 1]], vertices[coarse[i + 2]]);
            // The sign counts: a hole takes the sum below 1, a triangle drawn twice takes it
            // above, and one turned over is subtracted.
            area += Vector3.Cross(b.Position - a.Position, c.Position - a.Position).Z / 2;
            // The same sum over picture coordinates, which is 1 for the torn sheet too, since
            // moving a half changes no differences.
            picture += ((b.Uv - a.Uv).X * (c.Uv - a.Uv).Y - (b.Uv - a.Uv).Y * (c.Uv - a.Uv).X) / 2;
        }
        Assert.True(MathF.Abs(area - 1) < 0.01f && MathF.Abs(picture - 1) < 0.01f, $"{why}: {area}, {picture}");
    }
}
