/*
 * Joins the fixed maps of one conquest with the player's records to tell how much is taken, beaten
 * or eroded and what the map has to present. The constructor reads the conquest's steps and
 * prepares one map for each file name. Records are not kept here: each question reads them from
 * the account again, so the answers follow every sync without a rebuild. Counts go through MapsOf
 * or the map dictionary, which give a shared file once, so its tiles aren't counted twice.
 */
using System.Globalization;

namespace Zorv.Accounts;

/// <summary>All maps of one conquest, as one player's records make them. Steps that share a file share the map.</summary>
public sealed class ConquestTileMapDataContainer
{
    private readonly long eventContentId;
    private readonly List<ConquestMapExcelData> steps;
    /// <summary>
    /// Keyed by file name. A name for which no map was found has no entry, and lookups by step then
    /// give null.
    /// </summary>
    private readonly Dictionary<string, ConquestTileMap> maps = [];

    public ConquestTileMapDataContainer(long eventContentId)
    {
        this.eventContentId = eventContentId;
        // An unknown conquest has no steps, so all counts come out as 0 and all lists as empty.
        steps = DataManager.Need<ConquestData>().TryGetAllConquestMapExcelData(eventContentId, out var found) ? found : [];
        // Distinct is needed here: steps may share a file, and Add throws on a name that is
        // already in.
        foreach (var name in steps.Select(static step => step.ConquestTileMapName).Distinct())
            if (ConquestTileMap.Find(name) is ConquestTileMap map)
                maps.Add(name, map.ForPlay());
    }

    private static ConquestContentObject Account => ZorvAccount.Instance.ConquestContentObject;

    private ConquestMapExcelData? Find(StageDifficulty difficulty, int step) =>
        steps.Find(known => known.MapDifficulty == difficulty && known.StepIndex == step);

    /// <summary>
    /// Null both for a step that isn't listed and for one whose map wasn't found.
    /// </summary>
    public ConquestTileMap? GetConquestTileMap(StageDifficulty difficulty, int step) =>
        Find(difficulty, step) is ConquestMapExcelData row ? maps.GetValueOrDefault(row.ConquestTileMapName) : null;

    /// <summary>
    /// The first step has to exist, otherwise two unknown steps would compare null with null and
    /// pass as the same map.
    /// </summary>
    public bool IsSameMap(StageDifficulty difficulty, int step, StageDifficulty otherDifficulty, int otherStep) =>
        Find(difficulty, step) is ConquestMapExcelData one && Find(otherDifficulty, otherStep)?.ConquestTileMapName == one.ConquestTileMapName;

    // How far all steps of a difficulty are.

    private IEnumerable<ConquestTile> TilesOf(StageDifficulty difficulty) =>
        MapsOf(difficulty).SelectMany(static map => map.conquestTileList);

    /// <summary>The tile that a record stands for.</summary>
    public ConquestTile? Find(ConquestTileDB record) =>
        TilesOf(record.Difficulty).FirstOrDefault(tile => tile.TileUniqueId == record.TileUniqueId);

    /// <summary>The land on which the player begins is taken with its step.</summary>
    public (int Conquested, int Total) GetAllStepConquestedAndTotalTileCount(StageDifficulty difficulty, int maxOpenedStep) =>
        Count(TilesOf(difficulty).Where(static tile => tile.ConquestTileExcel.Playable), tile => (IsTaken(tile) && !IsEroded(tile))
            || (tile.ConquestTileExcel.TileType == ConquestTileType.Start && tile.Step <= maxOpenedStep));

    /// <summary>
    /// Stricter than IsTaken: a base that is only partly conquered doesn't count, nor does one with
    /// a living erosion on it.
    /// </summary>
    public (int Conquested, int All) GetConquestedAndAllBaseTileCount(StageDifficulty difficulty) =>
        Count(TilesOf(difficulty).Where(static tile => tile.ConquestTileExcel.TileType == ConquestTileType.Base),
            static tile => Account.GetTileDB(tile.TileUniqueId)?.TileState == TileState.FullyConquested && !IsEroded(tile));

    /// <summary>
    /// Looks at battle and base tiles only. Erosion takes nothing away here, so an enemy once
    /// beaten stays counted even when the tile is eroded later.
    /// </summary>
    public (int Defeated, int Total) GetAllStepDefeatedAndTotalEnemy(StageDifficulty difficulty) =>
        Count(TilesOf(difficulty).Where(static tile => tile.ConquestTileExcel.TileType is ConquestTileType.Battle or ConquestTileType.Base), IsTaken);

    /// <summary>
    /// The query is run once into a list, as both numbers need all of it and the filters search the
    /// records.
    /// </summary>
    private static (int, int) Count(IEnumerable<ConquestTile> tiles, Func<ConquestTile, bool> isDone)
    {
        var all = tiles.ToList();
        return (all.Count(isDone), all.Count);
    }

    /// <summary>
    /// A tile without a record and one whose record says TileState.None are both not taken.
    /// </summary>
    private static bool IsTaken(ConquestTile tile) => Account.GetTileDB(tile.TileUniqueId) is { TileState: not TileState.None };

    /// <summary>
    /// Erosions that were beaten remain in the account's list, hence the test for IsAlive.
    /// </summary>
    private static bool IsEroded(ConquestTile tile) =>
        Account.ConquestObjectDBs?.Exists(thing => thing is ConquestErosionDB { IsAlive: true } && thing.TileUniqueId == tile.TileUniqueId) == true;

    /// <summary>Each file once, however many steps lie on it.</summary>
    public IEnumerable<ConquestTile> GetAllPlayableTileList() =>
        maps.Values.SelectMany(static map => map.conquestTileList).Where(static tile => tile.ConquestTileExcel.Playable);

    /// <summary>
    /// Covers the maps of all difficulties. With playable tiles 1, 2 and 3, of which 1 and 2 are
    /// taken and 2 and 3 eroded, the result is (1, 2): only tile 1 is rewarded, while erosion
    /// counts on tile 3 although it isn't taken.
    /// </summary>
    public (int Rewarded, int Eroded) GetCalculateRewardedAndErodedTileCount()
    {
        // Sets of ids, so that each tile is tested without a walk through the records and two
        // erosions on one tile count once.
        var eroded = (Account.ConquestObjectDBs ?? []).Where(static record => record is ConquestErosionDB { IsAlive: true })
            .Select(static record => record.TileUniqueId).ToHashSet();
        var taken = (Account.ConquestedTileDBs ?? []).Where(static record => record.TileState != TileState.None)
            .Select(static record => record.TileUniqueId).ToHashSet();
        var tiles = GetAllPlayableTileList().Select(static tile => tile.TileUniqueId).ToList();
        return (tiles.Count(id => taken.Contains(id) && !eroded.Contains(id)), tiles.Count(eroded.Contains));
    }

    /// <summary>The step of a tile; -1 for one that isn't there.</summary>
    public int GetStep(StageDifficulty difficulty, long tileUniqueId) => MapsOf(difficulty)
        .Select(map => map.TileUniqueIdMap.GetValueOrDefault(tileUniqueId)).FirstOrDefault(static tile => tile != null)?.Step ?? -1;

    /// <summary>Each file once.</summary>
    private IEnumerable<ConquestTileMap> MapsOf(StageDifficulty difficulty) =>
        steps.Where(step => step.MapDifficulty == difficulty).Select(static step => step.ConquestTileMapName).Distinct()
            .Select(maps.GetValueOrDefault).OfType<ConquestTileMap>();

    // What the maps have to show. `shown` learns what is shown only once.

    public List<ConquestDisplayInfo> GetMapEnterDisplayInfo(StageDifficulty difficulty, int step, HashSet<(ulong, long)> tileMapEventDB,
        Action<List<(ulong, long)>>? shown) =>
        GetDisplayInfo(difficulty, GetConquestTileMap(difficulty, step), ConquestTriggerType.MapEnter, tileMapEventDB, shown);

    /// <summary>
    /// What the step's own map shows after a change of state; GetSyncStateDisplayInfosFromOtherMaps
    /// covers the rest of the difficulty.
    /// </summary>
    public List<ConquestDisplayInfo> GetSyncStateDisplayInfo(StageDifficulty difficulty, int step, HashSet<(ulong, long)> tileMapEventDB,
        Action<List<(ulong, long)>>? shown) =>
        GetDisplayInfo(difficulty, GetConquestTileMap(difficulty, step), ConquestTriggerType.SyncState, tileMapEventDB, shown);

    /// <summary>Of the same difficulty: a record doesn't name one.</summary>
    public List<ConquestDisplayInfo> GetSyncStateDisplayInfosFromOtherMaps(StageDifficulty difficulty, int step,
        HashSet<(ulong, long)> tileMapEventDB, Action<List<(ulong, long)>>? shown) =>
        [.. MapsOf(difficulty).Where(map => map != GetConquestTileMap(difficulty, step))
            .SelectMany(map => GetDisplayInfo(difficulty, map, ConquestTriggerType.SyncState, tileMapEventDB, shown))];

    private List<ConquestDisplayInfo> GetDisplayInfo(StageDifficulty difficulty, ConquestTileMap? map, ConquestTriggerType type,
        HashSet<(ulong, long)> tileMapEventDB, Action<List<(ulong, long)>>? shown)
    {
        // Leaves before `shown` is called, so a step without a map reports nothing.
        if (map == null)
            return [];
        // Only SyncState carries a parameter, the event id as text. The invariant culture keeps
        // that text the same under every language setting.
        var trigger = new ConquestEventTrigger
        {
            Type = type,
            Parameter = type == ConquestTriggerType.SyncState ? eventContentId.ToString(CultureInfo.InvariantCulture) : null,
        };
        // The set holds pairs of map hash and event id, the same form that `shown` receives, so a
        // caller can put the reported pairs into it for the next time.
        var events = ConquestService.GetTriggeredConquestTileMapEvents(new ConquestCheck(trigger, difficulty, map, Account.ConquestedTileDBs,
            Account.ConquestObjectDBs, Account.DifficultyStepDict), tileMapEventDB);
        // Called before the infos are returned, and with an empty list when no event is of the
        // show-once kind.
        shown?.Invoke([.. events.Where(static part => part.DisplayOnce).Select(part => (map.TileMapHash, part.TileMapEventId))]);
        // OrderBy is stable, so infos with equal DisplayOrder keep the order in which the service
        // gave them.
        return [.. ConquestService.GetConquestDisplayInfosFromTileMapEvents(trigger, events).OrderBy(static info => info.DisplayOrder)];
    }
}
