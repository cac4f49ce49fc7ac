using Zorv.Data;

namespace Zorv.ContentBuilder;

/// <summary>
/// A hexagonal map as it is drawn in a text, a letter a cell, and the lines that say more about it. Each mode reads its own words:
///   map                       a drawing, up to the next empty line: every other row stands half a cell, one blank, further
///      # . . S
///     # . ~ B
///   map steps                 another drawing over the same cells, where one letter can't tell everything
///   unit B Guard              any other line; "Cell" finds the place of a letter that stands on one cell alone
/// </summary>
public sealed class MapDrawing
{
    /// <summary>One letter of a drawing. The map's cells keep the order in which they are read: left to right, row by row.</summary>
    public sealed record Tile(HexLocation Location, char Letter, string Place);

    public sealed record Line(string[] Words, string Place);

    private readonly Dictionary<string, List<Tile>> pictures = [];

    private MapDrawing(string file) => File = file;

    /// <summary>As messages name it.</summary>
    public string File { get; }

    public List<Line> Lines { get; } = [];

    public static MapDrawing Read(string file) => Read(Path.GetFileName(file), System.IO.File.ReadLines(file));

    public static MapDrawing Read(string file, IEnumerable<string> lines)
    {
        var map = new MapDrawing(file);
        var letters = new Dictionary<string, List<(int At, int Row, char Letter, string Place)>>();
        List<(int At, int Row, char Letter, string Place)>? picture = null;
        var (number, row) = (0, 0);
        foreach (var line in lines)
        {
            number++;
            var place = $"{file}:{number}";
            var words = line.Split(' ', StringSplitOptions.RemoveEmptyEntries);
            if (words.Length == 0)
            {
                picture = null;
            }
            else if (picture != null)
            {
                for (var at = 0; at < line.Length; at++)
                    if (line[at] != ' ')
                        picture.Add((at, row, line[at], place));
                row++;
            }
            else if (words[0] == "map")
            {
                if (!letters.TryAdd(words.ElementAtOrDefault(1) ?? "", picture = []))
                    throw new DescriptionException(place, "this drawing stands in the file already");
                row = 0;
            }
            else if (words[0][0] != '#')
            {
                map.Lines.Add(new Line(words, place));
            }
        }
        if (!letters.TryGetValue("", out var cells) || cells.Count == 0)
            throw new DescriptionException(file, "a map begins with its drawing, below a line 'map'");
        // All drawings count from the corner of the first, whose first row may be an odd one.
        var left = cells.Min(static cell => cell.At);
        var shift = (cells[0].At - left) & 1;
        foreach (var (name, drawn) in letters)
            map.pictures.Add(name, drawn.ConvertAll(cell => ((cell.At - left - cell.Row - shift) & 1) != 0
                ? throw new DescriptionException(cell.Place, $"'{cell.Letter}' stands half a cell beside its place")
                : new Tile(new Hex((cell.At - left) >> 1, cell.Row + shift).ToLocation(), cell.Letter, cell.Place)));
        return map;
    }

    /// <summary>The tiles of a drawing; without a name, of the map itself.</summary>
    public IReadOnlyList<Tile> Tiles(string picture = "") => pictures.GetValueOrDefault(picture, []);

    /// <summary>The letter that another drawing has over a cell; blank for none.</summary>
    public char LetterAt(HexLocation location, string picture) =>
        Tiles(picture).FirstOrDefault(tile => tile.Location == location)?.Letter ?? ' ';

    /// <summary>The one cell with that letter, in whichever drawing.</summary>
    public HexLocation Cell(string letter, string place)
    {
        var found = pictures.Values.SelectMany(static tiles => tiles).Where(tile => letter == tile.Letter.ToString()).ToArray();
        return found.Length == 1 ? found[0].Location
            : throw new DescriptionException(place, $"'{letter}' stands on {found.Length} cells of the drawing, not on one");
    }
}
