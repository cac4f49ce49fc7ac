using System.Numerics;
using Newtonsoft.Json;

namespace Zorv.Data;

/// <summary>A cell of a hexagonal map in cube coordinates, whose sum is 0.</summary>
[WireNamespace("Zorv.Campaign")]
[JsonObject(MemberSerialization.OptIn)]
public readonly record struct HexLocation(
    [property: JsonProperty("x", DefaultValueHandling = DefaultValueHandling.Include)] int X,
    [property: JsonProperty("y", DefaultValueHandling = DefaultValueHandling.Include)] int Y,
    [property: JsonProperty("z", DefaultValueHandling = DefaultValueHandling.Include)] int Z)
{
    public const int NeighborCount = 6;

    /// <summary>
    /// From the cell to the right against the clock. Every walk over neighbours goes this way, and the first of equals wins: server and
    /// client would else choose different ways.
    /// </summary>
    public static readonly HexLocation[] Directions =
        [new(1, -1, 0), new(1, 0, -1), new(0, 1, -1), new(-1, 1, 0), new(-1, 0, 1), new(0, -1, 1)];

    public static readonly HexLocation Zero = default;

    /// <summary>No cell.</summary>
    public static readonly HexLocation Invalid = new(int.MaxValue, int.MaxValue, int.MaxValue);

    public HexLocation(HexLocation other) : this(other.X, other.Y, other.Z)
    {
    }

    public static HexLocation operator +(HexLocation a, HexLocation b) => new(a.X + b.X, a.Y + b.Y, a.Z + b.Z);

    public static HexLocation operator -(HexLocation a, HexLocation b) => new(a.X - b.X, a.Y - b.Y, a.Z - b.Z);

    public static HexLocation operator *(HexLocation a, int times) => new(a.X * times, a.Y * times, a.Z * times);

    public Hex ToHex() => new(X + (Z - (Z & 1)) / 2, Z);

    /// <summary>The cell at a place of the map's own space, whose height doesn't matter.</summary>
    public static HexLocation VectorToLocation(Vector3 position) => Hex.VectorToHex(position).ToLocation();

    public static Vector3 LocationToVector(HexLocation location) => Hex.HexToVector(location.ToHex());

    /// <summary>The corner that the cell shares with its neighbours in two adjacent directions.</summary>
    public static Vector3 GetVertexPosition(HexLocation location, int directionLeft, int directionRight)
    {
        var corner = LocationToVector(Directions[directionLeft]) + LocationToVector(Directions[directionRight]);
        return LocationToVector(location) + new Vector3(corner.X / 3, 0, corner.Z / 3);
    }

    public static int Distance(HexLocation a, HexLocation b) =>
        Math.Max(Math.Abs(a.X - b.X), Math.Max(Math.Abs(a.Y - b.Y), Math.Abs(a.Z - b.Z)));

    /// <summary>The cells at exactly that distance, in the sense of `Directions`; none for a radius below 1.</summary>
    public static List<HexLocation> GetLocationRing(HexLocation center, int radius)
    {
        var ring = new List<HexLocation>();
        var current = center + Directions[4] * radius;
        foreach (var direction in Directions)
            for (var step = 0; step < radius; step++)
            {
                ring.Add(current);
                current += direction;
            }
        return ring;
    }

    public override int GetHashCode() => ((23 * 31 + X) * 31 + Y) * 31 + Z;

    public override string ToString() => $"HexLocation : (X : {X}, Y : {Y}, Z : {Z})";
}

/// <summary>A cell by its column and row. Rows run to the right, the odd ones half a cell further; higher rows lie nearer.</summary>
public readonly record struct Hex(int Col, int Row)
{
    /// <summary>From cell to cell along a row, and from row to row.</summary>
    public static readonly float Width = HexaTileMap.XOffset + HexaTileMap.XOffset * HexaTileMap.EmptyOffset;
    public static readonly float Height = HexaTileMap.YOffset + HexaTileMap.EmptyOffset * HexaTileMap.YOffset;

    public static Hex operator +(Hex a, Hex b) => new(a.Col + b.Col, a.Row + b.Row);

    public static Hex operator -(Hex a, Hex b) => new(a.Col - b.Col, a.Row - b.Row);

    public HexLocation ToLocation()
    {
        var x = Col - (Row - (Row & 1)) / 2;
        return new HexLocation(x, -x - Row, Row);
    }

    public static Hex VectorToHex(Vector3 position)
    {
        var row = (int)MathF.Round(position.Z / Height);
        var x = (row & 1) != 0 ? position.X + Width * -0.5f : position.X;
        return new Hex((int)MathF.Round(x / Width), -row);
    }

    public static Vector3 HexToVector(Hex hex) =>
        new((hex.Row & 1) != 0 ? Width * 0.5f + Width * hex.Col : Width * hex.Col, HexaTileMap.Up, Height * -hex.Row);

    public override int GetHashCode() => (Col * 397) ^ Row;
}
