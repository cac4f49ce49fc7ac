/*
 * Turns a parsed drawing and its lines into a serialized HexaTileMap, or throws a
 * DescriptionException that names the place in the text. Write makes one Reading per map, whose
 * constructor lays the tiles, so that Take can then put units, things and hidden marks on them
 * line by line. Events are only collected on the way and are built in End, when every letter has
 * its entity ids. Building them also fills a set of the entities that events bring, and the start
 * event made afterwards spawns all the others. A last check refuses maps that can't be won or
 * walked.
 */
using System.Globalization;
using Zorv.Accounts;
using Zorv.Core;
using Zorv.Data;
using Zorv.Network;

namespace Zorv.ContentBuilder;

/// <summary>
/// A strategy map as content/world/battle/hexamaps tells it. The drawing's signs are tiles: . meadow, : sand, , stones, = planks, * wheels, + clock
/// faces, and what units cannot walk on, ~ water, ^ forest, # houses. Letters stand on a meadow, or on what "map ground" shows below them:
///   unit G Guard              an enemy on each G, by the name of her row in [CampaignUnit]
///   put S Start               something on each S, by its row in [CampaignStrategyObject]; a spawner names those that it sends
///   hidden h                  tiles that aren't there yet
///   big                       the camera begins at the start
///   when fallen B: win        something that happens once. What no event brings is there from the beginning
/// Before the colon stand what has to be true, joined by "and": start, turn 3 (its beginning; "turn 3 end" when the enemies have gone),
/// fallen G, losses, here X (a team has come), enemy X, G at X, always. After it what happens, parted by semicolons: come G, appear P,
/// vanish P, show h, hide h, fall G, move G X, story 12, wait 2 (turns, for all the others), win, lose.
/// </summary>
public static class HexaMapFile
{
    /// <summary>
    /// Kept for the event that End makes itself; those from the drawing count on from 2.
    /// </summary>
    private const long StartEvent = 1;
    /// <summary>
    /// Units count from here and things from 1, so that both kinds of id can share the set of
    /// brought entities without meeting.
    /// </summary>
    private const int FirstEntity = 10001;

    /// <summary>
    /// Look ends the tile's resource path, and IsClosed becomes CanNotMove. Being a key here also
    /// decides what is a sign and what a letter: Cells finds no tile for a sign, so a new sign can
    /// no longer serve as a letter in any map.
    /// </summary>
    private static readonly Dictionary<char, (string Look, bool IsClosed)> Signs = new()
    {
        ['.'] = ("Plain", false),
        [':'] = ("Sand", false),
        [','] = ("Stone", false),
        ['='] = ("Wood", false),
        ['*'] = ("Gear", false),
        ['+'] = ("Dial", false),
        ['~'] = ("Water", true),
        ['^'] = ("Forest", true),
        ['#'] = ("Town", true),
    };

    /// <summary>Enemies look to the lower left, where the teams come from.</summary>
    private static readonly System.Numerics.Vector3 EnemyTurn = new(0, 215, 0);

    public static string Write(MapDrawing drawing, WorldTables tables)
    {
        var file = new Reading(drawing, tables);
        foreach (var line in drawing.Lines)
            file.Take(line);
        return JsonService.SerializeClass(file.End());
    }

    private sealed class Reading
    {
        private readonly MapDrawing drawing;
        private readonly HexaTileMap map = new();
        /// <summary>
        /// Rows by their Name column. Strategy objects are looked up again by id in RowOf, so what
        /// is placed has to come from these same rows.
        /// </summary>
        private readonly Dictionary<string, Row> units, things;

        /// <summary>By letter, in the drawing's order.</summary>
        private readonly Dictionary<string, List<long>> unitIds = [], thingIds = [];
        /// <summary>
        /// Raw text of the "when" lines, without that word. It waits for End, so a "when" line may
        /// stand above the "unit" and "put" lines whose letters it uses.
        /// </summary>
        private readonly List<(string Text, string Place)> events = [];
        /// <summary>
        /// Entity ids, of units and things alike, that some "come" or "appear" names. Command fills
        /// it, and End leaves these ids out of the start event.
        /// </summary>
        private readonly HashSet<long> brought = [];

        public Reading(MapDrawing drawing, WorldTables tables)
        {
            this.drawing = drawing;
            units = ByName(tables["CampaignUnit"]);
            things = ByName(tables["CampaignStrategyObject"]);
            foreach (var tile in drawing.Tiles())
            {
                var below = drawing.LetterAt(tile.Location, "ground");
                // A sign in the main drawing wins over the ground, and a letter takes the sign
                // below it. With G over ~ the tile is closed water, and a unit line for G then
                // fails in Add. A letter with nothing below, or with another letter there, becomes
                // meadow.
                if (!Signs.TryGetValue(Signs.ContainsKey(tile.Letter) || below == ' ' ? tile.Letter : below, out var sign))
                    sign = Signs['.'];
                map.AddHexaTile(new HexaTile
                {
                    ResourcePath = "Campaign/Tile/" + sign.Look,
                    Location = tile.Location,
                    CanNotMove = sign.IsClosed,
                });
            }
        }

        /// <summary>
        /// Where several rows share a name, the first in the table counts; ToDictionary alone would
        /// throw on the second.
        /// </summary>
        private static Dictionary<string, Row> ByName(IEnumerable<Row> rows) =>
            rows.GroupBy(static row => $"{row["Name"]}").ToDictionary(static same => same.Key, static same => same.First());

        private static long IdOf(Row row) => Convert.ToInt64(row["Id"], CultureInfo.InvariantCulture);

        private static Exception Fault(string place, string message) => new DescriptionException(place, message);

        /// <summary>
        /// Gives at least one cell, in the drawing's order, or throws; callers rely on that when
        /// they take the first entity of a letter. Only the main drawing is searched, so a letter
        /// that stands just in "map ground" isn't found. A word of two or more characters matches
        /// no tile.
        /// </summary>
        private List<HexLocation> Cells(string letter, string place) =>
            drawing.Tiles().Where(tile => letter == tile.Letter.ToString() && !Signs.ContainsKey(tile.Letter)).Select(static tile =>
                tile.Location)
                .ToList() is { Count: > 0 } cells ? cells : throw Fault(place, $"no tile of the drawing has the letter '{letter}'");

        public void Take(MapDrawing.Line line)
        {
            switch (line.Words)
            {
                case ["big"]:
                    map.IsBig = true;
                    break;
                // These two guards have to come before the general "unit" and "put" cases, which
                // would otherwise overwrite the letter's ids while its first entities stay on the
                // map. Units and things are guarded apart, so one letter may have a line of each
                // kind.
                case ["unit", var letter, ..] when unitIds.ContainsKey(letter):
                case ["put", var other, ..] when thingIds.ContainsKey(other):
                    throw Fault(line.Place, $"something stands on '{line.Words[1]}' already");
                case ["hidden", .. var letters]:
                    foreach (var cell in letters.SelectMany(letter => Cells(letter, line.Place)))
                        map.FindTile(cell)!.IsHide = true;
                    break;
                // Takes exactly three words, so a row whose name contains a blank can't be named
                // here. Each cell with the letter gets an entity of its own: three G make three
                // units, all listed under G.
                case ["unit", var letter, var name]:
                    unitIds[letter] = Cells(letter, line.Place).ConvertAll(cell =>
                        Add(cell, Find(units, name, "CampaignUnit", line.Place), line.Place));
                    break;
                // Words after the name are the units that a spawner sends; without any, sent is
                // empty.
                case ["put", var letter, var name, .. var sent]:
                    var row = Find(things, name, "CampaignStrategyObject", line.Place);
                    thingIds[letter] = Cells(letter, line.Place).ConvertAll(cell => Add(cell, row, sent, line.Place));
                    break;
                case ["when", ..]:
                    events.Add((string.Join(' ', line.Words.Skip(1)), line.Place));
                    break;
                default:
                    throw Fault(line.Place, $"'{string.Join(' ', line.Words)}' can't be read");
            }
        }

        private static Row Find(Dictionary<string, Row> rows, string name, string table, string place) =>
            rows.TryGetValue(name, out var row) ? row : throw Fault(place, $"[{table}] has no '{name}'");

        /// <summary>
        /// Ids follow from the count, 10001, 10002 and so on, which keeps them unique only as long
        /// as nothing is taken out of the list. LastEntityId therefore holds the highest unit id
        /// given so far.
        /// </summary>
        private long Add(HexLocation cell, Row row, string place)
        {
            // The tile can't be null: the cell comes from the same drawing from which the
            // constructor laid the tiles.
            if (map.FindTile(cell)!.CanNotMove)
                throw Fault(place, $"'{row["Name"]}' would stand where nobody can");
            var id = FirstEntity + map.hexaUnitList.Count;
            map.hexaUnitList.Add(new HexaUnit { EntityId = id, Id = IdOf(row), Location = cell, Rotate = EnemyTurn });
            map.LastEntityId = id;
            return id;
        }

        /// <summary>
        /// Things count from 1 in a list of their own and leave LastEntityId alone. Unlike a unit,
        /// a thing isn't refused on a closed tile here. Values holds table ids of [CampaignUnit]
        /// rows, not entity ids, and is null when nothing is sent.
        /// </summary>
        private long Add(HexLocation cell, Row row, string[] sent, string place)
        {
            var id = map.hexaStrageyList.Count + 1;
            map.hexaStrageyList.Add(new Strategy
            {
                EntityId = id,
                Id = IdOf(row),
                Location = cell,
                Values = sent.Length == 0 ? null : [.. sent.Select(name => (int)IdOf(Find(units, name, "CampaignUnit", place)))],
            });
            return id;
        }

        public HexaTileMap End()
        {
            // Has to run before the start event is made, because building the events fills the set
            // of brought entities. Ids run 2, 3, 4 in the order of the lines, and with the start
            // put in front each id is its position plus one.
            foreach (var (text, place) in events)
                map.Events.Add(Event(StartEvent + 1 + map.Events.Count, text, place));
            // In front of the others, which may ask which has fallen.
            var start = new HexaEvent { EventId = StartEvent, EventName = "Start" };
            start.HexaConditions.Add(new HexaConditionStartCampaign { ConditionId = 1 });
            var strategies = new HexaCommandStrategySpawn { CommandId = 1 };
            strategies.StrategyEntityIds.AddRange(map.hexaStrageyList.Select(static thing => thing.EntityId).Where(id =>
                !brought.Contains(id)));
            var enemies = new HexaCommandUnitSpawn { CommandId = 2 };
            enemies.UnitEntityIds.AddRange(map.hexaUnitList.Select(static unit => unit.EntityId).Where(id => !brought.Contains(id)));
            start.HexaCommands.AddRange([strategies, enemies]);
            map.Events.Insert(0, start);
            Check();
            return map;
        }

        /// <summary>
        /// Only the first colon parts conditions from commands. "fallen B and turn 3: story 12;
        /// win" gives conditions 1 and 2 and commands 1 and 2, since both are numbered anew in each
        /// event.
        /// </summary>
        private HexaEvent Event(long id, string text, string place)
        {
            var made = new HexaEvent { EventId = id, EventName = text };
            if (text.Split(':', 2) is not [var conditions, var commands])
                throw Fault(place, "an event tells after a colon what happens");
            // Empty parts are kept here, so ": win" reaches Condition without words and is
            // refused.
            foreach (var part in conditions.Split(" and ", StringSplitOptions.TrimEntries))
            {
                var condition = Condition(part.Split(' ', StringSplitOptions.RemoveEmptyEntries), place);
                condition.ConditionId = made.HexaConditions.Count + 1;
                made.HexaConditions.Add(condition);
            }
            // Empty parts are dropped here, so a semicolon at the end does no harm.
            foreach (var part in commands.Split(';', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries))
            {
                var command = Command(part.Split(' ', StringSplitOptions.RemoveEmptyEntries), place);
                command.CommandId = made.HexaCommands.Count + 1;
                made.HexaCommands.Add(command);
            }
            return made;
        }

        /// <summary>
        /// "turn 3" and "turn 3 end" differ only in the phase, BeginPlayerPhase or EndEnemyPhase.
        /// "fallen" joins the units of all its letters in one list, while "G at X" watches just the
        /// first G of the drawing. Places have to be letters that stand on a single tile.
        /// </summary>
        private HexaCondition Condition(string[] words, string place) => words switch
        {
            ["start"] => new HexaConditionStartCampaign(),
            ["always"] => new HexaConditionEveryTurn(),
            ["losses"] => new HexaConditionAnyEnemyDead(),
            ["turn", var number] => new HexaConditionTurn
            {
                TurnNumber = Number(number, place),
                CampaignState = CampaignState.BeginPlayerPhase
            },
            ["turn", var number, "end"] =>
                new HexaConditionTurn { TurnNumber = Number(number, place), CampaignState = CampaignState.EndEnemyPhase },
            ["fallen", .. var letters] => new HexaConditionUnitDead
            {
                UnitEntityIds = [.. letters.SelectMany(letter =>
                Ids(unitIds, letter, place))]
            },
            ["here", var letter] => new HexaConditionArriveTile { TileLocation = One(letter, place) },
            ["enemy", var letter] => new HexaConditionAnyEnemyArriveTile { TileLocation = One(letter, place) },
            [var who, "at", var letter] => new HexaConditionSpecificEnemyArriveTile
            {
                EntityId = Ids(unitIds, who, place)[0],
                TileLocation = One(letter, place)
            },
            _ => throw Fault(place, $"'{string.Join(' ', words)}' is nothing that can be true"),
        };

        /// <summary>
        /// Besides making the command, "come" and "appear" note their entities as brought. A new
        /// command that puts entities on the map has to do the same, or the start event spawns them
        /// too.
        /// </summary>
        private HexaCommand Command(string[] words, string place)
        {
            switch (words)
            {
                case ["win"]:
                    return new HexaCommandEndBattle { EndBattleType = CampaignEndBattle.Win };
                case ["lose"]:
                    return new HexaCommandEndBattle { EndBattleType = CampaignEndBattle.Lose };
                case ["wait", var turns]:
                    return new HexaCommandWaitTurn { Turn = Number(turns, place) };
                case ["story", var id]:
                    var story = new HexaCommandPlayScenario();
                    story.ScenarioList.Add(Number(id, place));
                    return story;
                case ["come", .. var letters]:
                    var spawn = new HexaCommandUnitSpawn();
                    spawn.UnitEntityIds.AddRange(letters.SelectMany(letter => Ids(unitIds, letter, place)));
                    // Counts whatever the event's conditions are: a unit named by any "come" is
                    // missing from the start, even if that event never happens.
                    brought.UnionWith(spawn.UnitEntityIds);
                    return spawn;
                case ["fall", .. var letters]:
                    var die = new HexaCommandUnitDie();
                    die.UnitEntityIds.AddRange(letters.SelectMany(letter => Ids(unitIds, letter, place)));
                    return die;
                case ["appear", .. var letters]:
                    var appear = new HexaCommandStrategySpawn
                    {
                        StrategyEntityIds = [.. letters.SelectMany(letter =>
                        Ids(thingIds, letter, place))]
                    };
                    brought.UnionWith(appear.StrategyEntityIds);
                    return appear;
                case ["vanish", .. var letters]:
                    return new HexaCommandStrategyHide
                    {
                        StrategyEntityIds = [.. letters.SelectMany(letter =>
                        Ids(thingIds, letter, place))]
                    };
                // Takes tiles by their letter, with or without a unit or thing on them. It leaves
                // IsHide as it is; a tile is absent at first only through a "hidden" line.
                case ["show", .. var letters]:
                    return new HexaCommandTileSpawn { TileLocations = [.. letters.SelectMany(letter => Cells(letter, place))] };
                case ["hide", .. var letters]:
                    return new HexaCommandTileHide { TileLocations = [.. letters.SelectMany(letter => Cells(letter, place))] };
                // Moves one unit, the first with that letter in reading order, however many share
                // it.
                case ["move", var who, var letter]:
                    return new HexaCommandUnitMove { EntityId = Ids(unitIds, who, place)[0], Location = One(letter, place) };
                default:
                    throw Fault(place, $"'{string.Join(' ', words)}' is nothing that can happen");
            }
        }

        /// <summary>
        /// A number too large for an int is refused like a word. The invariant culture makes a map
        /// read alike on every machine.
        /// </summary>
        private static int Number(string text, string place) =>
            int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out var number) ? number
                : throw Fault(place, $"'{text}' is no number");

        /// <summary>
        /// Serves units and things, depending on the dictionary passed. A list found here is never
        /// empty, as Cells gave at least one cell for it, so callers may take its first element.
        /// </summary>
        private static List<long> Ids(Dictionary<string, List<long>> known, string letter, string place) =>
            known.GetValueOrDefault(letter) ?? throw Fault(place, $"'{letter}' has no line of its own above");

        private HexLocation One(string letter, string place) =>
            Cells(letter, place) is [var cell] ? cell : throw Fault(place, $"'{letter}' stands on several tiles");

        /// <summary>What a player would only find out in the middle of the map.</summary>
        private void Check()
        {
            var file = drawing.File;
            var ends = map.Events.SelectMany(static part => part.HexaCommands.OfType<HexaCommandEndBattle>());
            if (!ends.Any(static end => end.EndBattleType == CampaignEndBattle.Win))
                throw Fault(file, "no event wins this map");
            var starts = map.hexaStrageyList.FindAll(thing => KindOf(thing) is "Start" or "FixedStart01" or "FixedStart02" or "FixedStart03"
                or "FixedStart04");
            if (starts.Count == 0)
                throw Fault(file, "no team can start here");
            // Tiles that may come up, and those that a switch may open, count as a way; so does a portal.
            var reached = new HashSet<HexLocation>();
            // Walks outward from the first start alone; other starts and the enemies are then
            // measured against what it reached.
            var next = new Queue<HexLocation>([starts[0].Location]);
            var portals = map.hexaStrageyList.FindAll(thing => KindOf(thing).StartsWith("Portal", StringComparison.Ordinal));
            while (next.TryDequeue(out var cell))
            {
                // Neighbours are queued unseen, so this drops cells off the map, closed ones and
                // those already visited. As a cell is added to the set only once, the walk comes
                // to an end.
                if (map.FindTile(cell) is not { CanNotMove: false } || !reached.Add(cell))
                    continue;
                foreach (var direction in HexLocation.Directions)
                    next.Enqueue(cell + direction);
                // Stepping on a portal queues all portals with an equal PortalId. The door itself
                // is among them and falls out as already reached.
                if (portals.Find(portal => portal.Location == cell) is Strategy door)
                    foreach (var other in portals.Where(other => Equals(RowOf(other)["PortalId"], RowOf(door)["PortalId"])))
                        next.Enqueue(other.Location);
            }
            // The loop throws on its first turn and so names the first start that wasn't reached.
            // The start where the walk began is caught as well if its own tile is closed.
            foreach (var start in starts.Where(start => !reached.Contains(start.Location)))
                throw Fault(file, $"the start on {start.Location} is cut off");
            // Looks at every placed unit, including those that only come with a later event.
            foreach (var unit in map.hexaUnitList.Where(unit => !reached.Contains(unit.Location)))
                throw Fault(file, $"no way leads to the enemy on {unit.Location}");
        }

        /// <summary>
        /// Always finds a row, since each thing got its id from one of these rows.
        /// </summary>
        private Row RowOf(Strategy thing) => things.Values.First(row => IdOf(row) == thing.Id);

        /// <summary>
        /// Goes through text, so an empty column gives "" and the comparisons in Check need no test
        /// for null.
        /// </summary>
        private string KindOf(Strategy thing) => $"{RowOf(thing)["StrategyObjectType"]}";
    }
}
