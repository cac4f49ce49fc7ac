/*
 * Thins a triangle list by moving the corners at one place onto those of a neighbouring place,
 * round after round, and returns new indices into the same vertices. `Reduce` gives each vertex
 * eight numbers and a sum of weighted squared distances from the planes of its triangles; `Work`
 * then spends these. In a round `Arrange` must come first, because `FindMoves` and `Apply` reach
 * triangles through its lists, and `Whole` drops what collapsed. The sums travel along with the
 * moves, so later rounds still measure against the surface as it came in.
 */
using System.Numerics;

namespace Zorv.Engine;

/// <summary>
/// Leaves out triangles that are not seen from afar. Corners move onto neighbours, so what remains uses the same corners as the whole
/// mesh. What that changes is measured in place, picture and direction at once, by quadrics (Garland and Heckbert, 1998).
/// </summary>
public static class CoarseMesh
{
    /// <summary>Place, place in the picture and direction.</summary>
    private const int Sides = 8, Numbers = Sides * (Sides + 1) / 2 + Sides + 2;

    /// <summary>So many units count as much as a whole turn of the surface.</summary>
    private const float DirectionWeight = 0.03f;

    /// <summary>The rounds end when one finds less than this share to leave out.</summary>
    private const float LeastGain = 0.02f;

    /// <summary>
    /// A part that stands by itself, such as a bow, changes by at most this share of its size for each unit of error: else it would be gone.
    /// </summary>
    private const float PartShare = 0.08f / 0.015f;

    /// <summary>
    /// `From` and `To` are knots, not vertices, and `To` is -1 while no neighbour has been found.
    /// `Cost` is a mean squared distance, so it compares with the square of the error.
    /// </summary>
    private readonly record struct Move(int From, int To, float Cost);

    /// <summary>`error` is how far the surface may move, in the mesh's units.</summary>
    public static ushort[] Reduce(MeshVertex[] vertices, ushort[] triangles, float error)
    {
        var (points, sums) = (Spread(vertices, triangles), new double[vertices.Length * Numbers]);
        Span<double> one = stackalloc double[Sides], two = stackalloc double[Sides];
        // Sides are kept with their direction: two triangles wound alike that share a side hold it
        // as (a, b) and (b, a). Where the picture is cut, the corners have different indices, so
        // the cut counts as an end too.
        var edges = new HashSet<(int, int)>();
        for (var i = 0; i < triangles.Length; i += 3)
            for (var side = 0; side < 3; side++)
                edges.Add((triangles[i + side], triangles[i + (side + 1) % 3]));
        for (var i = 0; i < triangles.Length; i += 3)
        {
            var (a, b, c) = (triangles[i], triangles[i + 1], triangles[i + 2]);
            var area = Vector3.Cross(vertices[b].Position - vertices[a].Position, vertices[c].Position - vertices[a].Position).Length() / 2;
            Across(points, a, b, one);
            // `two` is made perpendicular to `one`, which `Add` relies on when it takes off the
            // two parts separately.
            Across(points, a, c, two, one);
            foreach (var corner in (ReadOnlySpan<ushort>)[a, b, c])
                Add(sums.AsSpan(corner * Numbers, Numbers), points.AsSpan(a * Sides, Sides), one, two, area);
            // Where the surface or its picture ends, the edge itself must stay in place.
            for (var side = 0; side < 3; side++)
            {
                var (from, to) = (triangles[i + side], triangles[i + (side + 1) % 3]);
                if (edges.Contains((to, from)))
                    continue;
                Across(points, from, to, one);
                // With the second way at 0, `Add` measures from the line through the edge. The
                // plane alone would let an outer corner slide inwards over a flat surface at no
                // cost.
                two.Clear();
                // The squared length has the unit of an area, so edges and triangles can share one
                // sum.
                var weight = Vector3.DistanceSquared(vertices[from].Position, vertices[to].Position);
                Add(sums.AsSpan(from * Numbers, Numbers), points.AsSpan(from * Sides, Sides), one, two, weight);
                Add(sums.AsSpan(to * Numbers, Numbers), points.AsSpan(from * Sides, Sides), one, two, weight);
            }
        }
        return new Work(vertices, points, sums, triangles).Run(error);
    }

    /// <summary>All in units of the mesh, so that they can be compared.</summary>
    private static float[] Spread(MeshVertex[] vertices, ushort[] triangles)
    {
        // Both are sums of doubled areas; the factor of two cancels in the ratio below.
        var (room, picture) = (0f, 0f);
        for (var i = 0; i < triangles.Length; i += 3)
        {
            var (a, b, c) = (vertices[triangles[i]], vertices[triangles[i + 1]], vertices[triangles[i + 2]]);
            var (x, y) = (b.Uv - a.Uv, c.Uv - a.Uv);
            var area = MathF.Abs(x.X * y.Y - x.Y * y.X);
            // Parts of one colour have no picture that could be drawn out of shape.
            if (area < 1e-7f)
                continue;
            picture += area;
            room += Vector3.Cross(b.Position - a.Position, c.Position - a.Position).Length();
        }
        // The root turns a ratio of areas into one of lengths. A square of side 1 that shows half
        // the picture's width and height gives 2 / 0.5 = 4, so the scale is 2 and 0.5 of picture
        // counts as 1 unit. With no picture the scale is 0 and that part drops out of the
        // distances.
        var scale = picture > 0 ? MathF.Sqrt(room / picture) : 0;
        var points = new float[vertices.Length * Sides];
        for (var i = 0; i < vertices.Length; i++)
        {
            var vertex = vertices[i];
            vertex.Position.CopyTo(points, i * Sides);
            (vertex.Uv * scale).CopyTo(points, i * Sides + 3);
            (vertex.Normal * DirectionWeight).CopyTo(points, i * Sides + 5);
        }
        return points;
    }

    /// <summary>The way between two corners, at a right angle to another one, of length 1 (or 0).</summary>
    private static void Across(float[] points, int from, int to, Span<double> way, ReadOnlySpan<double> other = default)
    {
        for (var i = 0; i < Sides; i++)
            way[i] = points[to * Sides + i] - points[from * Sides + i];
        if (!other.IsEmpty)
        {
            // Taking off the share that lies along `other` leaves the perpendicular rest. This
            // needs `other` to have length 1 or 0.
            var along = Dot(way, other);
            for (var i = 0; i < Sides; i++)
                way[i] -= along * other[i];
        }
        // Corners that coincide in all eight numbers give a way of 0 rather than a division by
        // zero.
        var length = Math.Sqrt(Dot(way, way));
        for (var i = 0; i < Sides; i++)
            way[i] = length > 1e-9 ? way[i] / length : 0;
    }

    private static double Dot(ReadOnlySpan<double> a, ReadOnlySpan<double> b)
    {
        var sum = 0.0;
        for (var i = 0; i < Sides; i++)
            sum += a[i] * b[i];
        return sum;
    }

    /// <summary>The squared distance from a plane through `point` (a line when the second way is 0), as numbers that add up.</summary>
    private static void Add(Span<double> sum, ReadOnlySpan<float> point, ReadOnlySpan<double> one, ReadOnlySpan<double> two, double weight)
    {
        // `next` walks through the layout: 36 numbers for the upper half of a symmetric 8 by 8
        // matrix, 8 linear ones, a constant and the weight. `Distance` reads them in the same
        // order, so the two must change together.
        var (alongOne, alongTwo, square, next) = (0.0, 0.0, 0.0, 0);
        for (var i = 0; i < Sides; i++)
        {
            alongOne += point[i] * one[i];
            alongTwo += point[i] * two[i];
            square += (double)point[i] * point[i];
        }
        for (var i = 0; i < Sides; i++)
            for (var j = i; j < Sides; j++)
                sum[next++] += weight * ((i == j ? 1 : 0) - one[i] * one[j] - two[i] * two[j]);
        for (var i = 0; i < Sides; i++)
            sum[next++] += weight * (alongOne * one[i] + alongTwo * two[i] - point[i]);
        sum[next++] += weight * (square - alongOne * alongOne - alongTwo * alongTwo);
        // The total weight comes last, where `CostOf` picks it up to turn the sum into a mean.
        sum[next] += weight;
    }

    /// <summary>Corners at one place are a knot: they differ in picture or direction and move together.</summary>
    private sealed class Work
    {
        private readonly MeshVertex[] vertices;
        private readonly float[] points;
        /// <summary>
        /// Indexed by vertex, `Numbers` entries each. `Apply` adds to them in place, so they grow
        /// from round to round.
        /// </summary>
        private readonly double[] sums;
        /// <summary>
        /// `knots` gives the knot of each vertex. The triangles at knot k stand in `around` from
        /// `first[k]` up to, but not including, `first[k + 1]`.
        /// </summary>
        private readonly int[] knots, first, around;
        private readonly List<Move> moves = [];
        private readonly bool[] isTouched;

        /// <summary>The squared size of the part that each knot belongs to.</summary>
        private readonly float[] parts;
        /// <summary>
        /// Scratch space that each call of `Pair` overwrites; it is valid only until the next one.
        /// </summary>
        private readonly List<(int From, int To)> pairs = [];
        private int[] triangles;

        public Work(MeshVertex[] vertices, float[] points, double[] sums, ushort[] triangles)
        {
            (this.vertices, this.points, this.sums) = (vertices, points, sums);
            // The copy lets `Apply` rewrite corners without touching the caller's array.
            this.triangles = [.. triangles.Select(static corner => (int)corner)];
            var places = new Dictionary<Vector3, int>();
            knots = new int[vertices.Length];
            // Only exactly equal positions share a knot. The count is read before the new place
            // goes in, so knots are numbered 0, 1, 2 and so on.
            for (var i = 0; i < vertices.Length; i++)
                if (!places.TryGetValue(vertices[i].Position, out knots[i]))
                    places[vertices[i].Position] = knots[i] = places.Count;
            first = new int[places.Count + 1];
            around = new int[triangles.Length];
            isTouched = new bool[places.Count];
            // Comes last because `Measure` reads `knots`, `triangles` and the length of
            // `isTouched`. It runs once, so the limits of a part don't shrink as the part is
            // thinned.
            parts = Measure();
        }

        private float[] Measure()
        {
            var (leaders, lows, highs) = (new int[isTouched.Length], new Vector3[isTouched.Length], new Vector3[isTouched.Length]);
            for (var i = 0; i < leaders.Length; i++)
                leaders[i] = i;
            for (var i = 0; i < triangles.Length; i += 3)
            {
                // Joining the knots of each triangle leaves one leader for every connected part.
                leaders[LeaderOf(knots[triangles[i + 1]])] = LeaderOf(knots[triangles[i]]);
                leaders[LeaderOf(knots[triangles[i + 2]])] = LeaderOf(knots[triangles[i]]);
            }
            Array.Fill(lows, new Vector3(float.MaxValue));
            Array.Fill(highs, new Vector3(float.MinValue));
            for (var i = 0; i < vertices.Length; i++)
            {
                var leader = LeaderOf(knots[i]);
                lows[leader] = Vector3.Min(lows[leader], vertices[i].Position);
                highs[leader] = Vector3.Max(highs[leader], vertices[i].Position);
            }
            // The squared diagonal of the box around the whole part, looked up through the leader.
            return [.. leaders.Select((_, knot) => Vector3.DistanceSquared(lows[LeaderOf(knot)], highs[LeaderOf(knot)]))];

            int LeaderOf(int knot)
            {
                // Each step also hooks the knot onto its leader's leader, which shortens later
                // searches.
                while (leaders[knot] != knot)
                    knot = leaders[knot] = leaders[leaders[knot]];
                return knot;
            }
        }

        public ushort[] Run(float error)
        {
            while (true)
            {
                var before = triangles.Length;
                Arrange();
                FindMoves(error);
                // Moves come cheapest first. One whose ends were touched earlier in the round is
                // passed over, since its cost and triangles may no longer hold.
                foreach (var move in moves)
                    if (!isTouched[move.From] && !isTouched[move.To])
                        Apply(move);
                triangles = [.. Whole()];
                // Both lengths count corners: from 3000, another round follows only if more than
                // about 60 went, which is 20 triangles. An empty list ends at once.
                if (before - triangles.Length <= before * LeastGain)
                    return [.. triangles.Select(static corner => (ushort)corner)];
            }
        }

        /// <summary>Which triangles meet at each knot.</summary>
        private void Arrange()
        {
            Array.Clear(first);
            Array.Clear(isTouched);
            // Counts are stored one entry further on, so that the running sum turns them into
            // starts: counts 2, 0, 3 become 0, 2, 2, 5.
            foreach (var corner in triangles)
                first[knots[corner] + 1]++;
            for (var i = 1; i < first.Length; i++)
                first[i] += first[i - 1];
            // The range makes a copy, so filling `around` moves these positions on and leaves
            // `first` intact.
            var next = first[..^1];
            // Rounds down to the triangle's first corner: 7 becomes 6.
            for (var i = 0; i < triangles.Length; i++)
                around[next[knots[triangles[i]]]++] = i / 3 * 3;
        }

        private void FindMoves(float error)
        {
            // The share of the part sets the limit for parts smaller than 0.1875 units. With an
            // error of 0.015 the share is 0.08, so a part of size 0.1 may move by 0.008 only.
            var (most, share) = (error * error, PartShare * error);
            moves.Clear();
            for (var knot = 0; knot < isTouched.Length; knot++)
            {
                // Starting from the limit means a neighbour must be strictly cheaper to be taken;
                // with an error of 0 nothing moves.
                var best = new Move(knot, -1, Math.Min(most, parts[knot] * share * share));
                for (var i = first[knot]; i < first[knot + 1]; i++)
                    for (var side = 0; side < 3; side++)
                    {
                        var to = knots[triangles[around[i] + side]];
                        if (to != knot && CostOf(knot, to, best.Cost) is var cost && cost < best.Cost)
                            best = new Move(knot, to, cost);
                    }
                if (best.To >= 0)
                    moves.Add(best);
            }
            moves.Sort(static (a, b) => a.Cost.CompareTo(b.Cost));
        }

        /// <summary>Endless when a corner has no neighbour of its own kind there, or when a triangle would turn over.</summary>
        private float CostOf(int from, int to, float most)
        {
            if (!Pair(from, to))
                return float.PositiveInfinity;
            var (sum, weight) = (0.0, 0.0);
            foreach (var (corner, target) in pairs)
            {
                sum += Distance(sums.AsSpan(corner * Numbers, Numbers), points.AsSpan(target * Sides, Sides));
                weight += sums[corner * Numbers + Numbers - 1];
            }
            // Dividing by the weight gives a mean squared distance that doesn't depend on the
            // triangles' sizes. Rounding can push the sum slightly below 0, hence the floor.
            var cost = (float)(Math.Max(0, sum) / Math.Max(weight, 1e-12));
            // The costlier look at the triangles is left to moves that would win.
            return cost < most && !TurnsOver(from, to) ? cost : float.PositiveInfinity;
        }

        /// <summary>Each corner of one knot with the one of the other that shares a triangle with it.</summary>
        private bool Pair(int from, int to)
        {
            pairs.Clear();
            for (var i = first[from]; i < first[from + 1]; i++)
            {
                var (corner, target) = (CornerAt(around[i], from), CornerAt(around[i], to));
                // Colour isn't among the eight numbers, so a change of it would go unmeasured;
                // only equal colours pair up.
                if (target >= 0 && vertices[corner].Color == vertices[target].Color && !pairs.Contains((corner, target)))
                    pairs.Add((corner, target));
            }
            for (var i = first[from]; i < first[from + 1]; i++)
            {
                var (corner, found) = (CornerAt(around[i], from), 0);
                foreach (var pair in pairs)
                    found += pair.From == corner ? 1 : 0;
                // None means the corner has no partner at the target, two or more that the choice
                // is unclear. A knot on a cut in the picture can thus move along the cut, where
                // both its corners find a partner, but not away from it.
                if (found != 1)
                    return false;
            }
            return true;
        }

        private int CornerAt(int triangle, int knot)
        {
            for (var side = 0; side < 3; side++)
                if (knots[triangles[triangle + side]] == knot)
                    return triangles[triangle + side];
            // The triangle doesn't touch the knot. Otherwise the answer is a vertex index, not a
            // side.
            return -1;
        }

        private static double Distance(ReadOnlySpan<double> sum, ReadOnlySpan<float> point)
        {
            var (all, next) = (0.0, 0);
            for (var i = 0; i < Sides; i++)
            {
                all += sum[next++] * point[i] * point[i];
                // Only the upper half is stored, so numbers off the diagonal count twice.
                for (var j = i + 1; j < Sides; j++)
                    all += 2 * sum[next++] * point[i] * point[j];
            }
            for (var i = 0; i < Sides; i++)
                all += 2 * sum[next++] * point[i];
            return all + sum[next];
        }

        private bool TurnsOver(int from, int to)
        {
            var target = vertices[CornerOf(to)].Position;
            for (var i = first[from]; i < first[from + 1]; i++)
            {
                // A triangle that holds both knots collapses, so it has no direction left to
                // compare.
                if (CornerAt(around[i], to) >= 0)
                    continue;
                // No knot is -1, so the first normal is that of the triangle as it stands.
                var (before, after) = (Normal(around[i], -1, default), Normal(around[i], from, target));
                // Refuses a turn of more than about 72 degrees, whose cosine is 0.3. The lengths
                // stand on the right because the normals aren't of length 1.
                if (Vector3.Dot(before, after) < 0.3f * before.Length() * after.Length())
                    return true;
            }
            return false;
        }

        /// <summary>
        /// Any triangle at the knot will do, as its corners share one position. The knot must have
        /// at least one.
        /// </summary>
        private int CornerOf(int knot) => CornerAt(around[first[knot]], knot);

        private Vector3 Normal(int triangle, int moved, Vector3 place)
        {
            var (a, b, c) = (Place(0), Place(1), Place(2));
            return Vector3.Cross(b - a, c - a);

            Vector3 Place(int side) =>
                knots[triangles[triangle + side]] == moved ? place : vertices[triangles[triangle + side]].Position;
        }

        /// <summary>What lies around has changed; it waits for the next round.</summary>
        private void Apply(Move move)
        {
            // `pairs` still holds whatever was tried last, so it is filled again for this move.
            if (!Pair(move.From, move.To))
                return;
            for (var i = first[move.From]; i < first[move.From + 1]; i++)
                for (var side = 0; side < 3; side++)
                {
                    ref var corner = ref triangles[around[i] + side];
                    // Marked before the corner is replaced, so both ends and all neighbours sit
                    // out the rest of the round.
                    isTouched[knots[corner]] = true;
                    if (knots[corner] != move.From)
                        continue;
                    foreach (var (from, to) in pairs)
                        if (from == corner)
                        {
                            corner = to;
                            break;
                        }
                }
            // The target takes over the planes of the corners that moved onto it, so error can't
            // build up unseen over several moves.
            foreach (var (from, to) in pairs)
                for (var i = 0; i < Numbers; i++)
                    sums[to * Numbers + i] += sums[from * Numbers + i];
        }

        private IEnumerable<int> Whole()
        {
            for (var i = 0; i < triangles.Length; i += 3)
            {
                var (a, b, c) = (triangles[i], triangles[i + 1], triangles[i + 2]);
                // Knots are compared, not corners: two different corners at one place leave no
                // area either.
                if (knots[a] == knots[b] || knots[b] == knots[c] || knots[c] == knots[a])
                    continue;
                yield return a;
                yield return b;
                yield return c;
            }
        }
    }
}
