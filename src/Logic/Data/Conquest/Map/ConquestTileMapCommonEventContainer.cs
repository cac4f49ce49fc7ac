/*
 * Builds the standard events of a conquest map and picks those that fit a trigger.
 * GenerateCommonEvents reads the setting and fills one collection for each kind of occasion, some
 * of them keyed by tile or enemy group so that only a few events need checking.
 * GetTriggeredConquestTileMapEvents then takes the candidates for the trigger's type and lets each
 * event decide by its own conditions. The collections are saved with the map, so they are only
 * generated again when the map or its setting changes.
 */
using Newtonsoft.Json;

namespace Zorv.Data;

/// <summary>Which standard events a map has, and when each is shown beside others: the smallest order first.</summary>
[WireNamespace("Zorv.Conquest.ConquestTileMapEvent")]
public sealed class ConquestTileMapCommonEventSetting
{
    /// <summary>
    /// Conquest, upgrade, boss and step events are made unless the setting turns them off.
    /// </summary>
    public bool TileConquer { get; set; } = true;
    public int TileConquerDisplayOrder { get; set; }
    public bool TileUpgrade { get; set; } = true;
    public int TileUpgradeDisplayOrder { get; set; }
    public bool BossOpen { get; set; } = true;
    public int BossOpenDisplayOrder { get; set; }
    public bool StepComplete { get; set; } = true;
    /// <summary>
    /// Takes up three places: this number, the next and the one after. With 10, the interface is
    /// hidden at 10, the step is completed at 11 and its boxes at 12.
    /// </summary>
    public int StepCompleteDisplayOrder { get; set; }
    /// <summary>
    /// Mass erosion, erosion, its removal and the unexpected event are left out unless the setting
    /// turns them on.
    /// </summary>
    public bool MassErosion { get; set; }
    /// <summary>
    /// Takes up this number and the next, as the interface is hidden before the erosion is shown.
    /// </summary>
    public int MassErosionDisplayOrder { get; set; }
    public bool Erosion { get; set; }
    /// <summary>
    /// The erosion itself uses this number, and the check on entering the map the next.
    /// </summary>
    public int ErosionDisplayOrder { get; set; }
    public bool ErosionRemove { get; set; }
    public int ErosionRemoveDisplayOrder { get; set; }
    public bool UnexpectedEvent { get; set; }
    public int UnexpectedEventDisplayOrder { get; set; }
}

/// <summary>What every map shows: land taken or raised, bosses that appear, steps completed. Made once, with the map's file.</summary>
[WireNamespace("Zorv.Conquest.ConquestTileMapEvent")]
public sealed class ConquestTileMapCommonEventContainer
{
    /// <summary>The upper half of an event's id tells its kind.</summary>
    private const long Kind = 0x100000000;

    /// <summary>
    /// Must be set before GenerateCommonEvents is called. Reading finished events does without it.
    /// </summary>
    public ConquestTileMapCommonEventSetting? Setting { get; set; }

    /// <summary>
    /// Json.NET passes over private fields unless they are marked, so without the attribute the
    /// generated events would not be saved.
    /// </summary>
    [JsonProperty] private readonly Dictionary<long, List<ConquestTileMapEvent>> tileConquerEventsByTileUniqueId = [];
    [JsonProperty] private readonly Dictionary<long, List<ConquestTileMapEvent>> tileUpgradeEventsByTileUniqueId = [];

    /// <summary>Under the group whose defeat may bring the boss.</summary>
    [JsonProperty] private readonly Dictionary<long, List<ConquestTileMapEvent>> tileConquerEventsByUnitGroup = [];
    /// <summary>
    /// The triggers of this list and those below aren't narrowed down by tile, so all events of a
    /// list are candidates together.
    /// </summary>
    [JsonProperty] private readonly List<ConquestTileMapEvent> syncStateEvents = [];
    [JsonProperty] private readonly List<ConquestTileMapEvent> mapEnterEvents = [];
    [JsonProperty] private readonly List<ConquestTileMapEvent> massErosionEvents = [];
    [JsonProperty] private readonly List<ConquestTileMapEvent> erosionEvents = [];
    [JsonProperty] private readonly List<ConquestTileMapEvent> erosionRemoveEvents = [];
    [JsonProperty] private readonly List<ConquestTileMapEvent> UnexpectedEventEvents = [];

    public void Clear()
    {
        tileConquerEventsByTileUniqueId.Clear();
        tileUpgradeEventsByTileUniqueId.Clear();
        tileConquerEventsByUnitGroup.Clear();
        // The lists are emptied in place, as the fields are readonly.
        foreach (var list in new[] { syncStateEvents, mapEnterEvents, massErosionEvents, erosionEvents, erosionRemoveEvents,
            UnexpectedEventEvents })
            list.Clear();
    }

    /// <summary>
    /// The kinds in the ids run from 1 to 8: conquest, upgrade, boss, step, mass erosion, erosion,
    /// removal of erosion and unexpected event. Their ids can't meet while each counter stays
    /// within the lower half.
    /// </summary>
    public void GenerateCommonEvents(ConquestTileMap map)
    {
        // Checked before anything is cleared, so a missing setting leaves the former events in
        // place.
        var setting = Setting ?? throw new InvalidOperationException("Standard events need a setting.");
        // Without this a second run would add each event again, and bosses whose group is already
        // entered would be passed over.
        Clear();
        if (setting.TileConquer)
            GenerateTileConquerEvents(map, setting.TileConquerDisplayOrder);
        if (setting.TileUpgrade)
            GenerateTileUpgradeEvents(map, setting.TileUpgradeDisplayOrder);
        if (setting.BossOpen)
            GenerateBossOpenEvents(map, setting.BossOpenDisplayOrder);
        if (setting.StepComplete)
            GenerateStepCompleteEvents(map, setting.StepCompleteDisplayOrder);
        // The id is 5 * 4294967296 + 1 = 21474836481. The event has no conditions and may be shown
        // repeatedly.
        if (setting.MassErosion)
            massErosionEvents.Add(Make(ConquestTriggerType.MassErosion, 5 * Kind + 1, false, [],
                new ConquestCommandHideHexaUI { DisplayOrder = setting.MassErosionDisplayOrder },
                new ConquestCommandMassErosion { DisplayOrder = setting.MassErosionDisplayOrder + 1 }));
        if (setting.Erosion)
        {
            erosionEvents.Add(Make(ConquestTriggerType.TileErosion, 6 * Kind + 1, false, [],
                new ConquestCommandErosion { DisplayOrder = setting.ErosionDisplayOrder }));
            // Entering the map has its own event, so that land is checked for erosion then as
            // well. It shares kind 6 with the event above and so needs another number in the lower
            // half.
            mapEnterEvents.Add(Make(ConquestTriggerType.MapEnter, 6 * Kind + 2, false, [],
                new ConquestCommandCheckTileErosion { DisplayOrder = setting.ErosionDisplayOrder + 1 }));
        }
        if (setting.ErosionRemove)
        {
            var order = setting.ErosionRemoveDisplayOrder;
            // Both events go into one list, and Candidates returns the two for either trigger.
            // Which of them applies is left to IsTriggered.
            erosionRemoveEvents.Add(Make(ConquestTriggerType.MassErosionEnd, 7 * Kind + 1, false, [],
                new ConquestCommandErosionRemove { DisplayOrder = order }));
            erosionRemoveEvents.Add(Make(ConquestTriggerType.TileErosionEnd, 7 * Kind + 2, false, [],
                new ConquestCommandErosionRemove { DisplayOrder = order }));
        }
        if (setting.UnexpectedEvent)
            UnexpectedEventEvents.Add(Make(ConquestTriggerType.UnexpectedEvent, 8 * Kind + 1, false, [],
                new ConquestCommandUnexpectedEvent { DisplayOrder = setting.UnexpectedEventDisplayOrder }));
    }

    private static ConquestTileMapEvent Make(ConquestTriggerType trigger, long id, bool once, ConquestEventCondition[] conditions,
        params ConquestCommand[] commands)
    {
        // The conditions and commands are copied into the event's own lists, in the order given.
        var made = new ConquestTileMapEvent { TriggerType = trigger, TileMapEventId = id, DisplayOnce = once };
        made.Conditions.AddRange(conditions);
        made.Commands.AddRange(commands);
        return made;
    }

    private static void Add(Dictionary<long, List<ConquestTileMapEvent>> events, long key, ConquestTileMapEvent made)
    {
        // The first event under a key creates its list, and later ones join it in the order they
        // are made.
        if (!events.TryGetValue(key, out var list))
            events[key] = list = [];
        list.Add(made);
    }

    private void GenerateTileConquerEvents(ConquestTileMap map, int order)
    {
        // The first event gets 4294967297. Ids follow the order of the tile list, so a tile put in
        // before others shifts the ids of theirs.
        var id = Kind;
        // Start tiles are left out, just as ConquestConditionStepTileComplete leaves them out.
        // Each event asks that its tile set it off and that the tile is fully conquered, so
        // partial conquest shows nothing.
        foreach (var tile in map.conquestTileList.Where(static tile => tile.ConquestTileExcel.Playable
            && tile.ConquestTileExcel.TileType != ConquestTileType.Start))
            Add(tileConquerEventsByTileUniqueId, tile.TileUniqueId, Make(ConquestTriggerType.TileConquer, ++id, true,
                [new ConquestConditionTileUniqueId { TileUniqueId = tile.TileUniqueId },
                    new ConquestConditionTileFriendlyTerritory { TileUniqueId = tile.TileUniqueId }],
                new ConquestCommandTileConquer { TileUniqueId = tile.TileUniqueId, DisplayOrder = order }));
    }

    private void GenerateTileUpgradeEvents(ConquestTileMap map, int order)
    {
        var id = 2 * Kind;
        // Only base tiles get an event. It isn't limited to one showing, since the same base may
        // be raised more than once.
        foreach (var tile in map.conquestTileList.Where(static tile => tile.ConquestTileExcel.TileType == ConquestTileType.Base))
            Add(tileUpgradeEventsByTileUniqueId, tile.TileUniqueId, Make(ConquestTriggerType.TileUpgrade, ++id, false,
                [new ConquestConditionTileUniqueId { TileUniqueId = tile.TileUniqueId }],
                new ConquestCommandTileUpgrade { TileUniqueId = tile.TileUniqueId, DisplayOrder = order }));
    }

    /// <summary>Of several bosses that follow the same group, the first is shown.</summary>
    private void GenerateBossOpenEvents(ConquestTileMap map, int order)
    {
        var id = 3 * Kind;
        foreach (var unit in map.conquestUnitList)
        {
            // An event stored under group 4 becomes a candidate when a tile is conquered whose
            // unit has UnitGroup 4. Whether the boss is really open is then asked by
            // ConquestConditionUnitOpen.
            var group = unit.ConquestUnitExcel.PrevUnitGroup;
            // Units that are no bosses, stand on no tile or follow a group already entered are
            // passed over and use up no id.
            if (unit.ConquestUnitExcel.EnemyType is ConquestEnemyType.MiddleBoss or ConquestEnemyType.Boss
                && map.TileLocationMap.TryGetValue(unit.Location, out var tile) && !tileConquerEventsByUnitGroup.ContainsKey(group))
                Add(tileConquerEventsByUnitGroup, group, Make(ConquestTriggerType.TileConquer, ++id, true,
                    [new ConquestConditionUnitOpen { TileUniqueId = tile.TileUniqueId }],
                    new ConquestCommandBossOpen { EntityId = unit.EntityId, DisplayOrder = order }));
        }
    }

    private void GenerateStepCompleteEvents(ConquestTileMap map, int order)
    {
        var id = 4 * Kind;
        // Each step gets two events and so two ids: the first step in the list has 1 and 2 in the
        // lower half, the next 3 and 4. Steps come in the order in which the tiles first name
        // them.
        foreach (var step in map.conquestTileList.Select(static tile => tile.Step).Distinct())
        {
            syncStateEvents.Add(Make(ConquestTriggerType.SyncState, ++id, true, [new ConquestConditionStepTileComplete { Step = step }],
                new ConquestCommandHideHexaUI { DisplayOrder = order },
                new ConquestCommandStepComplete { Step = step, DisplayOrder = order + 1 }));
            // Kept apart from the event above because land and boxes of a step may be completed at
            // different times, and each is to be shown once.
            syncStateEvents.Add(Make(ConquestTriggerType.SyncState, ++id, true, [new ConquestConditionStepObjectComplete { Step = step }],
                new ConquestCommandStepObjectComplete { Step = step, DisplayOrder = order + 2 }));
        }
    }

    /// <summary>
    /// The result keeps the order of the candidates; it isn't sorted by display order here. It is
    /// empty when nothing fits.
    /// </summary>
    public List<ConquestTileMapEvent> GetTriggeredConquestTileMapEvents(ConquestCheck check, HashSet<(ulong, long)> tileMapEventDB) =>
        [.. Candidates(check.Trigger).Where(candidate => candidate.IsTriggered(check, tileMapEventDB))];

    /// <summary>
    /// A conquered tile brings its own events first, then those of the boss that follows its unit's
    /// group, so the unit must still be on the tile when this is asked. A conquest or upgrade
    /// without a tile, or an unlisted trigger type, gives no candidates.
    /// </summary>
    private IEnumerable<ConquestTileMapEvent> Candidates(ConquestEventTrigger trigger) => trigger.Type switch
    {
        ConquestTriggerType.TileConquer when trigger.Tile is ConquestTile tile =>
            tileConquerEventsByTileUniqueId.GetValueOrDefault(tile.TileUniqueId, []).Concat(tile.Unit == null ? []
                : tileConquerEventsByUnitGroup.GetValueOrDefault(tile.Unit.ConquestUnitExcel.UnitGroup, [])),
        ConquestTriggerType.TileUpgrade when trigger.Tile is ConquestTile tile =>
            tileUpgradeEventsByTileUniqueId.GetValueOrDefault(tile.TileUniqueId, []),
        ConquestTriggerType.MapEnter => mapEnterEvents,
        ConquestTriggerType.SyncState => syncStateEvents,
        ConquestTriggerType.UnexpectedEvent => UnexpectedEventEvents,
        ConquestTriggerType.MassErosion => massErosionEvents,
        ConquestTriggerType.MassErosionEnd or ConquestTriggerType.TileErosionEnd => erosionRemoveEvents,
        ConquestTriggerType.TileErosion => erosionEvents,
        _ => [],
    };
}
