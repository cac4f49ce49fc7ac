/*
 * Turns the plans in content/streets into the scene text of the section shooter's ground, one file
 * a stage. Read parses a file line by line into streets of layouts and a table of tiles, and Check
 * refuses what couldn't be played before anything of that file is written. Write then has
 * StreetLooks draw each layout and emits the nodes for walls, crates, spawns, exits, tiles and
 * floor. Plans count rows from the far end, while the scene counts metres from the near one.
 */
using System.Globalization;
using System.Numerics;
using System.Text;
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>
/// The streets of the section shooter as content/streets tells them, one file a stage. "street" begins the next one, "layout 11 2" one of
/// its layouts with its number and weight. Below it stands its plan, a letter a half metre, the way leading up:
///   #  a wall        o  a crate: the player shoots over it, enemies don't
///   .  ground        P  the player's start        ^  an exit
///   any small letter: an enemy, by a line "a 11 0" below the plan with his number in [MiniGameShootingCharacter] and his wave
///   L, ~  what is said of tiles: "tile L Minigame/Shooting/Effect/Lantern player"
/// </summary>
public static class StreetFile
{
    /// <summary>
    /// Edge of a cell, height of a wall and height of a crate, in metres.
    /// </summary>
    private const float Cell = 0.5f, Wall = 1.4f, Crate = 0.7f;

    /// <summary>From one street to the next along the scene.</summary>
    private const float Length = 20;

    /// <summary>Layers 10 and 26: crates and walls stand in the way.</summary>
    private const int Blocks = 1 << 10 | 1 << 26;

    /// <summary>
    /// Sorted by ordinal value, because the file system promises no order and the build should go
    /// through the files alike everywhere.
    /// </summary>
    public static IEnumerable<string> Files =>
        Directory.EnumerateFiles(Path.Combine(Sources.Content, "streets"), "*.txt").Order(StringComparer.Ordinal);

    private sealed record Tile(string Effect, bool IsForPlayer);

    /// <summary>
    /// Read creates it at its "layout" line and fills the plan and enemies from the lines below.
    /// Place is the file and line of that start, which Check names in its faults.
    /// </summary>
    private sealed class Layout(long id, int weight, string place)
    {
        public long Id => id;
        public int Weight => weight;
        public string Place => place;
        public List<string> Plan { get; } = [];
        public Dictionary<char, (long Id, int Wave)> Enemies { get; } = [];
        /// <summary>
        /// Needs a first row. Read asks for it only after one is there, and Check turns away empty
        /// plans before anything else uses it.
        /// </summary>
        public int Width => Plan[0].Length;

        /// <summary>Outside the plan everything is wall.</summary>
        public char At(int x, int z) => z < 0 || z >= Plan.Count || x < 0 || x >= Width ? ' ' : Plan[z][x];
    }

    public static void Write(Output output)
    {
        // One list for all files and layouts: each call of StreetLooks.Write gets the same one, so
        // it has to stand outside the loops.
        var colors = new List<SKColor>();
        foreach (var file in Files)
        {
            var (name, (streets, tiles)) = (Path.GetFileNameWithoutExtension(file), Read(file));
            foreach (var (street, layouts) in streets.Index())
                foreach (var (number, layout) in layouts.Index())
                    StreetLooks.Write(output, Look(name, layout), street, number, layout.Plan, name == "Hard", colors);
            // Beside the text go the assets it refers to: the tiles' effects, the shared things,
            // and the look of each layout.
            output.Text("Minigame/Shooting/Ground_" + name, "ui", Write(name, streets, tiles),
                [.. tiles.Values.Select(static tile => tile.Effect).Distinct(), .. Things,
                    .. streets.SelectMany(static street => street).Select(layout => Look(name, layout))]);
        }
        StreetLooks.Write(output);
    }

    /// <summary>
    /// Names the mesh both where it is made and where the scene uses it. Layout numbers are unique
    /// only within a file, so the file's name is part of it.
    /// </summary>
    private static string Look(string name, Layout layout) => $"Minigame/Shooting/Street_{name}_{layout.Id}";

    /// <summary>What stands on tiles and exits.</summary>
    private static readonly string[] Things = [StreetLooks.Texture, Lamp, Props, Disc];

    private const string Lamp = "Models/Shot_Lampion", Props = "Models/Places_Texture", Disc = "Effect/Sprite/Disc";

    private static (List<List<Layout>> Streets, Dictionary<char, Tile> Tiles) Read(string file)
    {
        var (streets, tiles) = (new List<List<Layout>>(), new Dictionary<char, Tile>());
        var number = 0;
        foreach (var line in File.ReadLines(file))
        {
            // Counts up on each line, empty ones and remarks too, so that a fault names the line
            // an editor shows.
            var place = $"{Path.GetRelativePath(Sources.Content, file)}:{++number}";
            var words = line.Split(' ', StringSplitOptions.RemoveEmptyEntries);
            switch (words)
            {
                // The slashes have to stand as a word of their own. A word like "//x" alone on its
                // line would be taken for a row of the plan.
                case [] or ["//", ..]:
                    break;
                case ["street"]:
                    streets.Add([]);
                    break;
                // A tile holds for the whole file, wherever its line stands, and a second line for
                // the same letter replaces the first. After the effect only "player" may follow,
                // or nothing.
                case ["tile", { Length: 1 } letter, var effect, .. var whom] when whom is [] or ["player"]:
                    tiles[letter[0]] = new Tile(effect, whom.Length > 0);
                    break;
                case ["layout", var id, var weight] when streets.Count > 0:
                    streets[^1].Add(new Layout(Number(id, place), (int)Number(weight, place), place));
                    break;
                // The list pattern finds the last layout of the last street, and fails when that
                // street has none yet, so a stray enemy line ends in the default case.
                case [{ Length: 1 } letter, var enemy, var wave] when char.IsLower(letter[0]) && streets is [.., [.., var last]]:
                    last.Enemies[letter[0]] = (Number(enemy, place), (int)Number(wave, place));
                    break;
                // A row is a single word, so ground is written as dots and not as spaces. The
                // first row sets the width, and any other width is a fault.
                case [var row] when streets is [.., [.., var last]] && (last.Plan.Count == 0 || row.Length == last.Width):
                    last.Plan.Add(row);
                    break;
                default:
                    throw new DescriptionException(place, $"'{line}' can't be read, or is no row of this plan");
            }
        }
        // Only now, because tiles may be told below the plans that use them, and which street is
        // the last is known only at the end.
        Check(streets, tiles);
        return (streets, tiles);
    }

    /// <summary>
    /// NumberStyles.None takes digits alone, so "-1" and "+1" are faults, as is a number too large
    /// for a long.
    /// </summary>
    private static long Number(string word, string place) => long.TryParse(word, NumberStyles.None, CultureInfo.InvariantCulture, out var number)
        ? number : throw new DescriptionException(place, $"'{word}' is no number");

    // What would make a run that can't be finished, or a shot that never ends.
    private static void Check(List<List<Layout>> streets, Dictionary<char, Tile> tiles)
    {
        var known = new HashSet<long>();
        foreach (var (layout, isLast) in streets.SelectMany((street, i) => street.Select(layout => (layout, i == streets.Count - 1))))
        {
            // Throws at the first fault, so later checks may rely on earlier ones: Reach needs the
            // one start, and Width needs a row.
            void Need(bool holds, string fault)
            {
                if (!holds)
                    throw new DescriptionException(layout.Place, fault);
            }

            Need(known.Add(layout.Id), $"the layout {layout.Id} stands twice");
            Need(layout.Plan.Count > 0 && layout.Plan.Count * Cell <= Length, "the plan is empty, or longer than 20 metres");
            var all = string.Concat(layout.Plan);
            foreach (var letter in all.Distinct())
                Need("#.oP^".Contains(letter) || tiles.ContainsKey(letter) || layout.Enemies.ContainsKey(letter), $"nothing is said of '{letter}'");
            Need(all.Count(static letter => letter == 'P') == 1, "the player needs one start");
            // Waves have to run from 0 without a gap. Waves 0, 0 and 1 pass, while 0 and 2 fail
            // against 0 and 1, and so does a layout without enemies.
            var waves = layout.Enemies.Values.Select(static enemy => enemy.Wave).Distinct().Order().ToArray();
            Need(waves.Length > 0 && waves.SequenceEqual(Enumerable.Range(0, waves.Length)), "a wave is missing");
            // A layout has an exit exactly when its street isn't the last.
            Need(all.Contains('^') != isLast, isLast ? "the last street has no exit" : "no exit leads on");
            var reached = Reach(layout);
            Need(!reached.Contains((-1, -1)), "there is a gap in the walls");
            // The start, exits, tiles and enemies all have to be within reach. Plain ground may be
            // cut off.
            for (var z = 0; z < layout.Plan.Count; z++)
                for (var x = 0; x < layout.Width; x++)
                    Need(layout.At(x, z) is '#' or 'o' or '.' || reached.Contains((x, z)), $"nobody gets to the '{layout.At(x, z)}'");
        }
    }

    /// <summary>All cells that the player can walk to; (-1, -1) for what lies outside.</summary>
    private static HashSet<(int, int)> Reach(Layout layout)
    {
        var row = layout.Plan.FindIndex(static row => row.Contains('P'));
        var open = new Stack<(int X, int Z)>([(layout.Plan[row].IndexOf('P'), row)]);
        var reached = new HashSet<(int, int)>();
        while (open.TryPop(out var cell))
        {
            var letter = layout.At(cell.X, cell.Z);
            // Walls and crates stop the walk. A step outside is noted as (-1, -1) and goes no
            // further, or the walk would never end beyond a gap. Add fails for a cell seen before,
            // which keeps it from going in circles.
            if (letter is '#' or 'o' || !reached.Add(letter == ' ' ? (-1, -1) : cell) || letter == ' ')
                continue;
            foreach (var (x, z) in new[] { (1, 0), (-1, 0), (0, 1), (0, -1) })
                open.Push((cell.X + x, cell.Z + z));
        }
        return reached;
    }

    private static string Write(string name, List<List<Layout>> streets, Dictionary<char, Tile> tiles)
    {
        // The scenes around it begin 30 metres before their middle.
        var text = new StringBuilder($"node Ground_{name}  at=0,0,-28\n");
        for (var i = 0; i < streets.Count; i++)
        {
            // The longest of the street's layouts sets the camera's upper end: 30 rows make 15
            // metres. A street needs at least one layout, since Max throws on none.
            var depth = streets[i].Max(static layout => layout.Plan.Count) * Cell;
            text.Append(CultureInfo.InvariantCulture, $"  node {i}  at=0,0,{i * Length}\n    + Section\n");
            text.Append(CultureInfo.InvariantCulture, $"    node CameraTop  at=0,0,{depth + StreetLooks.Beyond}\n    node CameraBottom  at=0,0,0\n");
            foreach (var layout in streets[i])
                Write(text, layout, tiles, Look(name, layout));
        }
        return text.ToString();
    }

    private static void Write(StringBuilder text, Layout layout, Dictionary<char, Tile> tiles, string look)
    {
        // Taking a FormattableString lets numbers be written with a point whatever the machine's
        // culture; a decimal comma would break lists like "0,0.7,3". This is why lines without
        // values begin with $ too.
        void Line(int depth, FormattableString line) =>
            text.Append(' ', depth * 2).Append(line.ToString(CultureInfo.InvariantCulture)).Append('\n');

        // Rows are drawn from the far end, and the middle column lies on x = 0.
        Vector2 Middle(float x, float z, float width, float depth) =>
            new((x + width / 2 - layout.Width / 2f) * Cell, (layout.Plan.Count - z - depth / 2) * Cell);

        Line(2, $"node Layout_{layout.Id}");
        Line(3, $"+ SectionGroup  GroupId={layout.Id} Probability={layout.Weight}");
        Line(3, $"node Look");
        Line(4, $"+ MeshRenderer  Mesh={look} Texture={StreetLooks.Texture} HasOutline=false");
        foreach (var (letter, height, layer) in new[] { ('#', Wall, "InGameBackGround"), ('o', Crate, "Obstacle") })
            foreach (var (x, z, width, depth) in Boxes(layout, letter))
            {
                // In a plan 9 wide with 30 rows, the cell at x 0 and z 0 lies at x = (0.5 - 4.5) *
                // 0.5 = -2 and z = (30 - 0.5) * 0.5 = 14.75.
                var at = Middle(x, z, width, depth);
                // Half the height puts the box's foot on the ground. The layers have to match the
                // bits in Blocks, or the floor won't count these boxes as obstacles.
                Line(3, $"node {(letter == '#' ? "Wall" : "Crate")}  at={at.X},{height / 2},{at.Y} layer={layer}");
                Line(4, $"+ BoxCollider  Size={width * Cell},{height},{depth * Cell}");
            }
        for (var z = 0; z < layout.Plan.Count; z++)
            for (var x = 0; x < layout.Width; x++)
            {
                // Tiles are looked up before enemies, so a letter that stands for both becomes a
                // tile.
                var (letter, at) = (layout.At(x, z), Middle(x, z, 1, 1));
                if (letter == 'P')
                {
                    Line(3, $"node Start  at={at.X},0,{at.Y}");
                    Line(4, $"+ PlayerSpawnPoint");
                }
                else if (letter == '^')
                {
                    // At height 0.5 and 1 high, the trigger reaches from the ground to one metre.
                    Line(3, $"node Exit  at={at.X},0.5,{at.Y} layer=HexaTile");
                    Line(4, $"+ BoxCollider  Size={Cell},1,{Cell} IsTrigger");
                    Line(4, $"+ EndPoint");
                    // Lights up when the way is open.
                    Line(4, $"node Light  at=0,-0.45,0 angles=90,0,0 scale=0");
                    Line(5, $"+ SpriteRenderer  Texture={Disc} Size={Cell * 1.6f}x{Cell * 1.6f} Color=F2B84BE0");
                    Line(4, $"clips");
                    // The light has scale 0 until this clip plays. It ends at 1, where it began,
                    // so the loop has no jump.
                    Line(5, $"Exit_Open 0.9 loop = key(Light.scale,0:1,0.45:0.7,0.9:1)");
                }
                else if (tiles.TryGetValue(letter, out var tile))
                {
                    Line(3, $"node Tile  at={at.X},0.5,{at.Y} layer=HexaTile");
                    Line(4, $"+ BoxCollider  Size={Cell},1,{Cell} IsTrigger");
                    Line(4, $"+ LogicEffectTile  LogicEffect={tile.Effect}{(tile.IsForPlayer ? " IgnoreEnemy" : "")}");
                    // The end of the effect's name decides the look: a lantern gets a warm disc
                    // and a lamp, and any other tile a dark disc alone.
                    var isLamp = tile.Effect.EndsWith("Lantern", StringComparison.Ordinal);
                    Line(4, $"node Ground  at=0,-0.46,0 angles=90,0,0");
                    Line(5, $"+ SpriteRenderer  Texture={Disc} Size={Cell * 1.5f}x{Cell * 1.5f} Color={(isLamp ? "F2B84B90" : "2F2A50C0")}");
                    if (isLamp)
                    {
                        Line(4, $"node Lamp  at=0,-0.2,0 scale=0.6");
                        Line(5, $"+ MeshRenderer  Mesh={Lamp} Texture={Props}");
                    }
                }
                else if (layout.Enemies.TryGetValue(letter, out var enemy))
                {
                    Line(3, $"node Enemy  at={at.X},0,{at.Y} angles=0,180,0");
                    // The wave becomes the spawn group, which Check has made sure counts up from
                    // 0.
                    Line(4, $"+ EnemySpawnPoint  CharacterID={enemy.Id} SpawnGroupId={enemy.Wave}");
                }
            }
        // After all that stands on it: it looks for free ground as soon as it is there.
        Line(3, $"node Floor  at=0,-0.05,{layout.Plan.Count * Cell / 2}");
        // With its middle at -0.05 and 0.1 high, the floor's top is exactly at 0, where everything
        // else stands.
        Line(4, $"+ BoxCollider  Size={layout.Width * Cell},0.1,{layout.Plan.Count * Cell}");
        Line(4, $"+ NavSurface  BlockMask={Blocks}");
    }

    /// <summary>As few rectangles as rows allow: runs of a letter, joined where the next row has the same.</summary>
    private static List<(int X, int Z, int Width, int Depth)> Boxes(Layout layout, char letter)
    {
        // The rows "##.#" and "##.." give two boxes: one from x 0, 2 wide and 2 deep, and one at x
        // 3 of a single cell.
        var boxes = new List<(int X, int Z, int Width, int Depth)>();
        for (var z = 0; z < layout.Plan.Count; z++)
            for (var x = 0; x < layout.Width; x++)
            {
                var start = x;
                // Beyond the row At gives a space, which ends the run. The outer loop then skips
                // the cell at x, which is already known not to be the letter.
                while (layout.At(x, z) == letter)
                    x++;
                if (x == start)
                    continue;
                // A box grows only if it has the same start and width and ends right above this
                // row. A wider or shifted run begins a new box.
                var above = boxes.FindIndex(box => box.X == start && box.Width == x - start && box.Z + box.Depth == z);
                if (above >= 0)
                    boxes[above] = boxes[above] with { Depth = boxes[above].Depth + 1 };
                else
                    boxes.Add((start, z, x - start, 1));
            }
        return boxes;
    }
}
