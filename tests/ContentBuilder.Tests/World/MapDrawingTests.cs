/*
 * Checks how MapDrawing turns rows of letters into hexagonal cells, lays a second drawing over the
 * first and names the line of a mistake.
 */
using Zorv.Data;

namespace Zorv.ContentBuilder.Tests;

public sealed class MapDrawingTests
{
    private static MapDrawing Read(string text) => MapDrawing.Read("Park.txt", text.Split('\n'));

    [Theory]
    [InlineData("map\n  a b\n   c\n  d e")]
    [InlineData("# the first row may stand further in\n\nmap\n   a b\n    c\n   d e")]
    public void Neighbours_in_the_drawing_are_neighbours_on_the_map(string text)
    {
        // Cells of a row stand two columns apart and the next row is shifted by one, so c lies
        // below and between a and b. Tiles come row by row, from left to right.
        var map = Read(text);
        HexLocation At(string letter) => map.Cell(letter, "");
        Assert.Equal(HexLocation.Directions[0], At("b") - At("a"));
        Assert.Equal(HexLocation.Directions[5], At("c") - At("a"));
        Assert.Equal(HexLocation.Directions[4], At("d") - At("c"));
        Assert.Equal("abcde", string.Concat(map.Tiles().Select(tile => tile.Letter)));
    }

    [Fact]
    public void A_second_drawing_lies_over_the_first_and_lines_keep_their_place()
    {
        var map = Read("map\n  . S\n . .\n\nmap steps\n  1 1\n 2 2\n\nunit S Guard 3\n");
        // S stands in column 4 of its first row, where the drawing named steps has a 1.
        Assert.Equal('1', map.LetterAt(map.Cell("S", ""), "steps"));
        Assert.Equal(("Park.txt:9", "Guard"), (map.Lines[0].Place, map.Lines[0].Words[2]));
        // A letter on several cells names no single one: the dot stands once in the first row and
        // twice in the second.
        Assert.Contains("Park.txt:9: '.' stands on 3 cells", Assert.Throws<DescriptionException>(() => map.Cell(".", "Park.txt:9")).Message);
        // The x stands straight below a dot, where a shifted row has no cell.
        Assert.Contains("Park.txt:3: 'x' stands half", Assert.Throws<DescriptionException>(() => Read("map\n . .\n x")).Message);
    }
}
