/*
 * Turns a drawn board into the JSON of a TBGHexaMapData and refuses boards that couldn't be
 * played. Write lays the tiles, reads the lines below the drawing, puts a spawn on each lettered
 * tile and then lets Check walk the finished map. Check and CheckEncounters compare it with the
 * tables, and Reach finds which cells the piece can get to. A mistake they look for ends the work
 * with a DescriptionException that names its place.
 */
using System.Globalization;
using Zorv.Core;
using Zorv.Data;
using Zorv.Tables;

namespace Zorv.ContentBuilder;

/// <summary>
/// A map of the board game as content/world/battle/boards tells it. The drawing's signs are tiles: . meadow, : sand, , stones, = planks,
/// and where the piece can't stand, ~ water, ^ trees, # houses. Below it:
///   floor :                   what lies under the letters, a meadow without this line
///   put m Minion_Telly        an object on each m, by its Key in [MinigameTBGObject]; of several names one is drawn
///   mix ? F                   these change places with each other each time the map is laid out
/// </summary>
public static class BoardMapFile
{
    /// <summary>
    /// A character listed here is bare ground; any other is a letter that needs a `put` line and
    /// stands on the floor. A new sign therefore can't be used as a letter any more.
    /// </summary>
    private static readonly Dictionary<char, (string Look, bool IsClosed)> Signs = new()
    {
        ['.'] = ("Plain", false),
        [':'] = ("Sand", false),
        [','] = ("Stone", false),
        ['='] = ("Wood", false),
        ['~'] = ("Water", true),
        ['^'] = ("Forest", true),
        ['#'] = ("Town", true),
    };

    public static string Write(MapDrawing drawing, WorldTables tables)
    {
        // Keys are compared as text, whatever type the cell has. Two rows with one Key make
        // ToDictionary throw.
        var objects = tables["MinigameTBGObject"].ToDictionary(static row => $"{row["Key"]}");
        // The first floor line counts, and only its first character. It must be one of the Signs,
        // for Signs[floor] is looked up for each tile, even one with a sign of its own.
        var floor = drawing.Lines.Find(static line => line.Words is ["floor", _])?.Words[1][0] ?? '.';
        var map = new TBGHexaMapData();
        foreach (var tile in drawing.Tiles())
        {
            var sign = Signs.GetValueOrDefault(tile.Letter, Signs[floor]);
            map.Tiles.Add(new()
            {
                ResourcePath = "Minigame/TBG/Tile/" + sign.Look,
                TileType = sign.IsClosed ? TBGTileType.UnMovable : TBGTileType.Movable,
                Location = tile.Location,
            });
        }
        // Has to stand after the tiles are added and before TileLocationMap is read below and in
        // Reach.
        map.Initialize();
        var placed = new Dictionary<char, Row[]>();
        foreach (var line in drawing.Lines)
            switch (line.Words)
            {
                // Floor has been read above and mix is read by GroupsOf; they are named here only
                // so that they don't count as unreadable.
                case ["floor", _] or ["mix", ..]:
                    break;
                // Takes one letter and at least one name; "put m" alone falls through to the
                // fault. A later line for the same letter replaces the earlier one.
                case ["put", { Length: 1 } letter, .. { Length: > 0 } names]:
                    placed[letter[0]] = [.. names.Select(name => objects.GetValueOrDefault(name)
                        ?? throw Fault(line.Place, $"[MinigameTBGObject] has no '{name}'"))];
                    break;
                default:
                    throw Fault(line.Place, $"'{string.Join(' ', line.Words)}' can't be read");
            }
        var groups = GroupsOf(drawing);
        // Numbers for unmixed tiles start above the count of mixed letters, which the group
        // numbers don't exceed as long as each mix line names a letter. With "mix ? F" both
        // letters get group 1 and the first tile standing alone gets 3.
        var alone = groups.Count;
        foreach (var tile in drawing.Tiles().Where(static tile => !Signs.ContainsKey(tile.Letter)))
        {
            var rows = placed.GetValueOrDefault(tile.Letter) ?? throw Fault(tile.Place, $"nothing is said of '{tile.Letter}'");
            // The kind is read from the first name, here and in Check, so the names of one `put`
            // line are taken to share a kind.
            if (KindOf(rows[0]) == TBGObjectType.Start)
                map.TileLocationMap[tile.Location].TileType = TBGTileType.Start;
            // One spawn a tile, holding the ids of all its names. Unmixed tiles get a new group
            // each, even with the same letter, so they keep their places.
            map.Spawns.Add(new()
            {
                SpawnRule = TBGHexaObjectSpawnRule.ObjectId,
                Location = tile.Location,
                UniqueIds = [.. rows.Select(static row => Number(row, "UniqueId"))],
                ShuffleGroupId = groups.TryGetValue(tile.Letter, out var group) ? group : ++alone,
            });
        }
        Check(drawing, tables, map, tile => placed[tile.Letter]);
        return JsonService.SerializePlainObject(map);
    }

    /// <summary>
    /// Gives the letters of one mix line a common number, counted from 1. A letter may stand in one
    /// mix line only, and once, since a tile has a single group.
    /// </summary>
    private static Dictionary<char, long> GroupsOf(MapDrawing drawing)
    {
        var groups = new Dictionary<char, long>();
        var next = 0L;
        foreach (var line in drawing.Lines.Where(static line => line.Words[0] == "mix"))
        {
            next++;
            foreach (var letter in line.Words.Skip(1))
                if (letter.Length != 1 || !groups.TryAdd(letter[0], next))
                    throw Fault(line.Place, $"'{letter}' is no letter, or is mixed twice");
        }
        return groups;
    }

    // What would make a board that can't be laid out, played or left.
    private static void Check(MapDrawing drawing, WorldTables tables, TBGHexaMapData map, Func<MapDrawing.Tile, Row[]> rowsOf)
    {
        var things = drawing.Tiles().Where(static tile => !Signs.ContainsKey(tile.Letter))
            .Select(tile => (Tile: tile, Kind: KindOf(rowsOf(tile)[0]),
                Group: map.Spawns.First(spawn => spawn.Location == tile.Location).ShuffleGroupId))
            .ToArray();
        // Without a match FirstOrDefault gives an empty tuple whose Tile is null, and that leads
        // to the throw.
        var start = things.FirstOrDefault(static thing => thing.Kind == TBGObjectType.Start).Tile
            ?? throw Fault(drawing.File, "the piece has no place to start");
        // The file's name ties the map to its theme: it must equal ThemaMap. The first matching
        // row is the one checked.
        var name = Path.GetFileNameWithoutExtension(drawing.File);
        var themes = tables["MinigameTBGThema"].Where(row => $"{row["ThemaMap"]}" == name).ToArray();
        if (themes.Length == 0)
            throw Fault(drawing.File, "no row of [MinigameTBGThema] plays on this map");
        if (themes[0]["ThemaType"] is var type && $"{type}" == nameof(TBGThemaType.Hidden)
            && things.All(static thing => thing.Kind != TBGObjectType.Portal))
            throw Fault(drawing.File, "no portal leads back from this hidden map");
        CheckEncounters(tables, themes[0], things.Select(static thing => (thing.Tile, thing.Kind)));
        // Any cell of a group may get a box, and only an enemy that keeps his place guards it.
        var boxes = things.Where(thing => things.Any(other => other.Group == thing.Group && other.Kind == TBGObjectType.TreasureBox))
            .Select(static thing => thing.Tile).ToArray();
        // An enemy guards only if its whole group is enemies. With "mix ? F", a box on ? and an
        // enemy on F, either cell may hold the box, so both count as boxes and neither as a guard.
        var guards = things.Where(thing => IsEnemy(thing.Kind)
            && things.All(other => other.Group != thing.Group || IsEnemy(other.Kind))).Select(static thing => thing.Tile.Location)
            .ToHashSet();
        var everywhere = Reach(map, start.Location, []);
        // The second walk treats guards as walls. A box must be found by the first walk and missed
        // by this one, which means that each way to it leads through a fight.
        var unfought = Reach(map, start.Location, guards);
        foreach (var box in boxes)
            if (!everywhere.Contains(box.Location))
                throw Fault(box.Place, $"the box '{box.Letter}' can't be reached");
            else if (unfought.Contains(box.Location))
                throw Fault(box.Place, $"a box at '{box.Letter}' could be reached without a fight");
        foreach (var (tile, _, _) in things)
            if (!everywhere.Contains(tile.Location))
                throw Fault(tile.Place, $"'{tile.Letter}' can't be reached");
    }

    /// <summary>
    /// Makes sure that each object the piece can meet has an encounter for this theme, and that
    /// each encounter which may come up has an option in slot 0.
    /// </summary>
    private static void CheckEncounters(WorldTables tables, Row thema, IEnumerable<(MapDrawing.Tile Tile, TBGObjectType Kind)> things)
    {
        var index = Number(thema, "ThemaIndex");
        var encounters = tables["MinigameTBGEncounter"].Where(row => Number(row, "EventContentId") == Number(thema, "EventContentId"))
            .ToArray();
        var firstOptions = tables["MinigameTBGEncounterOption"].Where(static row => Number(row, "SlotIndex") == 0)
            .Select(static row => Number(row, "OptionGroupId")).ToHashSet();
        foreach (var (tile, kind) in things)
        {
            if (kind is TBGObjectType.Start or TBGObjectType.Portal)
                continue;
            // An encounter fits if its kind matches and it is meant for all themes or lists this
            // one. A missing column counts as no match.
            var possible = encounters.Where(row => $"{row["ObjectType"]}" == $"{kind}" && ($"{row.GetValueOrDefault("AllThema")}" == "True"
                || row.GetValueOrDefault("ThemaIndex") is object[] indexes && indexes.Any(one => $"{one}" == $"{index}"))).ToArray();
            if (possible.Length == 0)
                throw Fault(tile.Place, $"no encounter of the kind {kind} is told for theme {index}");
            // The fault points to the encounter's row, not to the tile, since the row is what
            // lacks the option.
            if (Array.Find(possible, row => !firstOptions.Contains(Number(row, "OptionGroupId"))) is Row empty)
                throw Fault(empty.Place, "this encounter has no option in slot 0, so it would never end");
        }
    }

    /// <summary>
    /// Spreads out from the start over neighbouring cells that can be stood on. The start belongs
    /// to the result even if it is blocked.
    /// </summary>
    private static HashSet<HexLocation> Reach(TBGHexaMapData map, HexLocation start, HashSet<HexLocation> blocked)
    {
        var seen = new HashSet<HexLocation> { start };
        var open = new Queue<HexLocation>([start]);
        while (open.TryDequeue(out var cell))
            foreach (var direction in HexLocation.Directions)
                if (map.TileLocationMap.GetValueOrDefault(cell + direction)?.IsStandable() == true && !blocked.Contains(cell + direction)
                    && seen.Add(cell + direction))
                    open.Enqueue(cell + direction);
        return seen;
    }

    private static bool IsEnemy(TBGObjectType kind) => kind is TBGObjectType.EnemyBoss or TBGObjectType.EnemyMinion;

    /// <summary>
    /// Enum.Parse throws on a name that the enum lacks.
    /// </summary>
    private static TBGObjectType KindOf(Row row) => Enum.Parse<TBGObjectType>($"{row["ObjectType"]}");

    /// <summary>
    /// Takes numbers and numeric text alike, whatever the machine's culture; null gives 0.
    /// </summary>
    private static long Number(Row row, string field) => Convert.ToInt64(row[field], CultureInfo.InvariantCulture);

    private static DescriptionException Fault(string place, string message) => new(place, message);
}
