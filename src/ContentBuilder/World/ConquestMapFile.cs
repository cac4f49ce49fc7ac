using System.Globalization;
using System.Numerics;
using Zorv.Core;
using Zorv.Data;
using Zorv.Tables;

namespace Zorv.ContentBuilder;

/// <summary>
/// The land of a conquest as content/world/battle/conquestmaps tells it. Each letter of the drawing is a tile, and "map steps" tells the
/// step of each, from 0. An x in "map boxes" lays a box on the tile. Below it:
///   tile a Battle_1           the look and the prices of each a, by the name of its row in [ConquestTile]
///   unit a Land_815_1_Alley_A1    who holds it, by the name of her row in [ConquestUnit]
///   difficulty VeryHard       for another than the ordinary one: its tiles have numbers of their own
///   erodes                    enemies come back here
///   after 2 prop 1 Shine      when the boss of that step has fallen, a piece of the background moves, and again at each later visit
///   after 2 says Quay_Lamp    the first time, somebody says the lines of that group in [Operator]
/// What every map shows, land taken or raised, bosses that appear and fall, steps that open, comes by itself.
/// </summary>
public static class ConquestMapFile
{
    /// <summary>Counts, merges and the settlement know a tile by its number alone.</summary>
    private const int TilesOfADifficulty = 1000;

    private const int BossClearOrder = 35, StepOpenOrder = 50, AfterwardsOrder = 55, FirstOwnEvent = 1;

    /// <summary>Enemies look to the lower left, where the player comes from.</summary>
    private static readonly Vector3 enemyTurn = new(0, 215, 0);

    public static string Write(MapDrawing drawing, WorldTables tables)
    {
        var tileRows = ByName(tables, "ConquestTile", DataManager.ParseFlatData<ConquestTileExcelTable>(
            TableFile.Build(TableCatalog.Find("ConquestTile")!, tables["ConquestTile"])).Rows().ToDictionary(static row => row.Id));
        var unitRows = ByName(tables, "ConquestUnit", DataManager.ParseFlatData<ConquestUnitExcelTable>(
            TableFile.Build(TableCatalog.Find("ConquestUnit")!, tables["ConquestUnit"])).Rows().ToDictionary(static row => row.Id));
        var (looks, holders) = (new Dictionary<char, ConquestTileExcel>(), new Dictionary<char, ConquestUnitExcel>());
        var difficulty = StageDifficulty.Normal;
        var erodes = false;
        var afterwards = new List<(int Step, MapDrawing.Line Line)>();
        foreach (var line in drawing.Lines)
            switch (line.Words)
            {
                case ["tile", { Length: 1 } letter, var name]:
                    looks[letter[0]] = tileRows.TryGetValue(name, out var look) ? look : throw Fault(line.Place, $"[ConquestTile] has no '{name}'");
                    break;
                case ["unit", { Length: 1 } letter, var name]:
                    holders[letter[0]] = unitRows.TryGetValue(name, out var holder) ? holder
                        : throw Fault(line.Place, $"[ConquestUnit] has no '{name}'");
                    break;
                case ["difficulty", var name] when Enum.TryParse(name, out difficulty):
                    break;
                case ["erodes"]:
                    erodes = true;
                    break;
                case ["after", [>= '0' and <= '9'] step, "prop" or "says", ..]:
                    afterwards.Add((step[0] - '0', line));
                    break;
                default:
                    throw Fault(line.Place, $"'{string.Join(' ', line.Words)}' can't be read");
            }
        var map = new ConquestTileMap { LastTileUniqueId = ((int)difficulty - 1) * TilesOfADifficulty + 1 };
        foreach (var cell in drawing.Tiles())
        {
            if (!looks.TryGetValue(cell.Letter, out var look))
                throw Fault(cell.Place, $"no line 'tile {cell.Letter}' tells what lies here");
            var step = drawing.LetterAt(cell.Location, "steps") - '0';
            if (step is < 0 or > 9)
                throw Fault(cell.Place, "'map steps' tells no step here");
            var tile = new ConquestTile(look) { Location = cell.Location, Step = step };
            if (!map.AddTile(tile))
                throw Fault(cell.Place, "two tiles share this cell");
            if (holders.TryGetValue(cell.Letter, out var holder))
                map.conquestUnitList.Add(new(holder)
                {
                    EntityId = map.CreateNextEntityID(),
                    Location = cell.Location,
                    TileUniqueId = tile.TileUniqueId,
                    Rotate = enemyTurn,
                });
            if (drawing.LetterAt(cell.Location, "boxes") == 'x')
                map.conquestObjectList.Add(new() { EntityId = map.CreateNextEntityID(), Location = cell.Location, ConquestObjectId = 1 });
        }
        map.Initialize(null);
        Check(drawing, map);
        foreach (var step in map.conquestTileList.Select(static tile => tile.Step).Distinct().Order().Where(step => step > 0
            || difficulty != StageDifficulty.Normal))
            map.Events.Add(OnceWhen(new ConquestConditionStepOpen { Step = step }, $"Open {step}", FirstOwnEvent + map.Events.Count,
                new ConquestCommandStepOpen { Step = step, DisplayOrder = StepOpenOrder }));
        foreach (var (step, line) in afterwards)
            map.Events.AddRange(Afterwards(step, line, FirstOwnEvent + map.Events.Count, tables));
        foreach (var step in map.conquestTileList.Where(static tile => tile.Unit?.ConquestUnitExcel.EnemyType == ConquestEnemyType.Boss)
            .Select(static tile => tile.Step).Distinct().Order())
            map.Events.Add(OnceWhen(new ConquestConditionStepBossDead { Step = step }, $"Boss {step}", FirstOwnEvent + map.Events.Count,
                new ConquestCommandBossClear { Step = step, DisplayOrder = BossClearOrder }));
        map.CommonEventContainer.Setting = new()
        {
            UnexpectedEvent = true,
            UnexpectedEventDisplayOrder = 1,
            TileConquerDisplayOrder = 10,
            ErosionRemove = erodes,
            ErosionRemoveDisplayOrder = 15,
            TileUpgradeDisplayOrder = 20,
            BossOpenDisplayOrder = 30,
            StepCompleteDisplayOrder = 40,
            MassErosion = erodes,
            MassErosionDisplayOrder = StepOpenOrder + 10,
            Erosion = erodes,
            ErosionDisplayOrder = StepOpenOrder + 20,
        };
        map.CommonEventContainer.GenerateCommonEvents(map);
        return JsonService.SerializeClass(map);
    }

    private static Dictionary<string, T> ByName<T>(WorldTables tables, string table, Dictionary<long, T> rows) =>
        tables[table].GroupBy(static row => $"{row["Name"]}")
            .ToDictionary(static same => same.Key, same => rows[Convert.ToInt64(same.First()["Id"], CultureInfo.InvariantCulture)]);

    /// <summary>Shown once, at the first visit on which the condition holds.</summary>
    private static ConquestTileMapEvent OnceWhen(ConquestEventCondition condition, string name, long id, ConquestCommand command)
    {
        var once = new ConquestTileMapEvent
        {
            EventName = name,
            TileMapEventId = id,
            TriggerType = Accounts.ConquestTriggerType.SyncState,
            DisplayOnce = true,
        };
        once.Conditions.Add(condition);
        once.Commands.Add(command);
        return once;
    }

    private static IEnumerable<ConquestTileMapEvent> Afterwards(int step, MapDrawing.Line line, long id, WorldTables tables)
    {
        var (name, fallen) = ($"After {step}", new ConquestConditionStepBossDead { Step = step });
        switch (line.Words)
        {
            case [_, _, "prop", var number, var clip] when int.TryParse(number, out var key):
                // The first time, the movement at the entry waits for its turn behind the victory.
                var first = new ConquestCommandPropAnimationHold { PropKey = key, AnimationName = clip, DisplayOrder = AfterwardsOrder };
                var once = OnceWhen(fallen, name, id, first);
                // Then everything waits until it has been watched.
                once.Commands.Add(new ConquestCommandPropAnimation
                {
                    PropKey = key,
                    AnimationName = clip,
                    BlockNextCommand = true,
                    DisplayOrder = AfterwardsOrder + 1,
                });
                yield return once;
                var later = new ConquestTileMapEvent
                {
                    EventName = name,
                    TileMapEventId = id + 1,
                    TriggerType = Accounts.ConquestTriggerType.MapEnter,
                };
                later.Conditions.Add(fallen);
                later.Commands.Add(new ConquestCommandPropAnimation { PropKey = key, AnimationName = clip });
                yield return later;
                break;
            case [_, _, "says", var group]:
                if (tables["Operator"].All(row => $"{row["GroupId"]}" != group))
                    throw Fault(line.Place, $"[Operator] has no lines of a group '{group}'");
                yield return OnceWhen(fallen, name, id, new ConquestCommandOperator { GroupId = group, DisplayOrder = AfterwardsOrder });
                break;
            default:
                throw Fault(line.Place, $"'{string.Join(' ', line.Words)}' can't be read");
        }
    }

    /// <summary>What a player would only find out on the map.</summary>
    private static void Check(MapDrawing drawing, ConquestTileMap map)
    {
        var starts = map.conquestTileList.FindAll(static tile => tile.ConquestTileExcel.TileType == ConquestTileType.Start);
        if (starts.Count == 0)
            throw Fault(drawing.File, "there is no start tile, from which land is taken and won back");
        var reached = new HashSet<ConquestTile>(starts);
        var next = new Queue<ConquestTile>(starts);
        while (next.TryDequeue(out var tile))
            foreach (var neighbour in map.GetAllNeighborTile(tile))
                if (neighbour.ConquestTileExcel.Playable && reached.Add(neighbour))
                    next.Enqueue(neighbour);
        foreach (var tile in map.conquestTileList.Where(tile => tile.ConquestTileExcel.Playable && !reached.Contains(tile)))
            throw Fault(drawing.Tiles().First(cell => cell.Location == tile.Location).Place, "this tile can't be reached");
        foreach (var step in map.conquestTileList.GroupBy(static tile => tile.Step))
            if (step.All(static tile => tile.Unit?.ConquestUnitExcel.EnemyType is not (ConquestEnemyType.Boss or ConquestEnemyType.Challenge)))
                throw Fault(drawing.File, $"the step {step.Key} has no boss");
        foreach (var unit in map.conquestUnitList)
            if (unit.ConquestUnitExcel.PrevUnitGroup is var group and not 0
                && map.conquestUnitList.TrueForAll(other => other.ConquestUnitExcel.UnitGroup != group))
                throw Fault(drawing.File, $"nobody here belongs to the group {group}, which has to fall before {unit.ConquestUnitExcel.Name}");
    }

    private static DescriptionException Fault(string place, string message) => new(place, message);
}
