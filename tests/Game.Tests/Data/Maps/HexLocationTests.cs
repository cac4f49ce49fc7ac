/*
 * Checks the grid arithmetic: a cell turns into a Hex or a point in space and back, and rings come
 * in a fixed order. It all runs on values and static methods, so no tables are loaded.
 */
using System.Numerics;

namespace Zorv.Game.Tests.Data;

public sealed class HexLocationTests
{
    [Fact]
    public void Every_cell_is_found_again_by_its_place_and_its_column()
    {
        var far = HexLocation.Zero;
        foreach (var cell in Enumerable.Range(1, 6).SelectMany(radius => HexLocation.GetLocationRing(far, radius)).Append(far))
        {
            Assert.Equal(cell, cell.ToHex().ToLocation());
            // The shift stays inside the cell sideways, and the height of 7 must not matter.
            Assert.Equal(cell, HexLocation.VectorToLocation(HexLocation.LocationToVector(cell) + new Vector3(0.5f, 7, -0.4f)));
            Assert.Equal(0, cell.X + cell.Y + cell.Z);
        }
        // X plus half of Z, rounded down, gives -1 in both samples: 0 + (-1) and -1 + 0.
        Assert.Equal(new Hex(-1, -1), new HexLocation(0, 1, -1).ToHex());
        Assert.Equal(new Hex(-1, 1), new HexLocation(-1, 0, 1).ToHex());
        var above = HexLocation.LocationToVector(new(1, 0, -1));
        Assert.True(Vector3.Distance(new(0.89198f, 1, 1.545f), above) < 1e-4f, $"{above}");
    }

    [Fact]
    public void Rings_begin_in_the_fifth_direction_and_turn_with_the_neighbours()
    {
        var center = new HexLocation(2, -3, 1);
        Assert.Empty(HexLocation.GetLocationRing(center, 0));
        Assert.Equal(new[] { 4, 5, 0, 1, 2, 3 }.Select(direction => center + HexLocation.Directions[direction]),
            HexLocation.GetLocationRing(center, 1));
        Assert.All(HexLocation.GetLocationRing(center, 3), cell => Assert.Equal(3, HexLocation.Distance(center, cell)));
    }
}
