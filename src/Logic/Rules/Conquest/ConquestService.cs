using System.Globalization;

namespace Zorv.Rules;

/// <summary>The rules of land: its holders, what must fall first, and what the map shows of it.</summary>
public static partial class ConquestService
{
    /// <summary>Of a base. Other land stays as it was taken.</summary>
    public const int BaseMaxLevel = 3;

    public const int GroupBuffMaxLevel = 6;
    public const int ManageRewardDisplayMax = 6;

    // Enemies.

    public static bool IsDefaultEnemyType(ConquestEnemyType enemyType) => enemyType is ConquestEnemyType.Normal
        or ConquestEnemyType.MiddleBoss or ConquestEnemyType.Boss or ConquestEnemyType.Challenge;

    /// <summary>Enemies of this kind come later.</summary>
    public static bool IsAdditionalEnemyType(ConquestEnemyType enemyType) =>
        enemyType == ConquestEnemyType.UnexpectedEvent || IsErosionEnemyType(enemyType);

    public static bool IsErosionEnemyType(ConquestEnemyType enemyType) =>
        enemyType is ConquestEnemyType.IndividualErosion or ConquestEnemyType.MassErosion;

    /// <summary>The enemies before the tile's own must have fallen. Names the first tile that is missing.</summary>
    public static bool CheckPrevGroupIdAllCleared(ConquestTileMap conquestTileMap, StageDifficulty difficulty,
        IEnumerable<ConquestTileDB>? conquestTileDBs, ConquestTile? tile, out ConquestTile? prerequisiteTile)
    {
        prerequisiteTile = tile?.Unit == null ? null : GetStandingBefore(conquestTileMap, difficulty, conquestTileDBs, tile).FirstOrDefault();
        return tile?.Unit != null && prerequisiteTile == null;
    }

    /// <summary>Tiles whose enemies bar the way to the tile's own. One whose land was flooded meanwhile still has to fall.</summary>
    public static IEnumerable<ConquestTile> GetStandingBefore(ConquestTileMap conquestTileMap, StageDifficulty difficulty,
        IEnumerable<ConquestTileDB>? conquestTileDBs, ConquestTile tile)
    {
        var group = tile.Unit?.ConquestUnitExcel.PrevUnitGroup ?? 0;
        return group == 0 ? [] : conquestTileMap.conquestTileList.Where(before =>
            (before.OriginalUnit ?? before.Unit)?.ConquestUnitExcel.UnitGroup == group && !HasRecord(conquestTileDBs, difficulty, before));
    }

    private static bool HasRecord(IEnumerable<ConquestTileDB>? records, StageDifficulty difficulty, ConquestTile tile) =>
        records?.Any(record => record.Difficulty == difficulty && record.TileUniqueId == tile.TileUniqueId) == true;

    /// <summary>A step without a boss has none to beat.</summary>
    public static bool IsBossCleared(int currentStep, StageDifficulty difficulty, ConquestTileMap conquestTileMap,
        IEnumerable<ConquestTileDB>? tileDBs) =>
        conquestTileMap.conquestTileList.Where(tile => tile.Step == currentStep && (IsBoss(tile.Unit) || IsBoss(tile.OriginalUnit)))
            .All(tile => HasRecord(tileDBs, difficulty, tile));

    private static bool IsBoss(ConquestUnit? unit) => unit?.ConquestUnitExcel.EnemyType == ConquestEnemyType.Boss;

    /// <summary>Whether the player holds the tile on which that unit stands.</summary>
    public static bool CheckCondition(long eventContentId, StageDifficulty difficulty, int stepIndex, List<ConquestTileDB>? tileDBs,
        long targetUnitId)
    {
        if (tileDBs is not { Count: > 0 }
            || !DataManager.Need<ConquestData>().TryGetConquestMapExcel(eventContentId, difficulty, stepIndex, out var step)
            || ConquestTileMap.Find(step.ConquestTileMapName) is not ConquestTileMap map)
            return false;
        var tiles = map.conquestUnitList.Where(unit => unit.ConquestUnitId == targetUnitId)
            .Select(unit => map.TileLocationMap.GetValueOrDefault(unit.Location)?.TileUniqueId).OfType<long>().ToHashSet();
        return tileDBs.Exists(record => tiles.Contains(record.TileUniqueId));
    }

    // What the map shows.

    /// <summary>A wave of the flood is known by its date.</summary>
    public static string TextOf(DateTime createDate) => createDate.ToString("yyyy-MM-dd HH:mm:ss", CultureInfo.InvariantCulture);

    public static List<ConquestTileMapEvent> GetTriggeredConquestTileMapEvents(ConquestCheck check, HashSet<(ulong, long)> tileMapEventDB) =>
        [.. check.Map.CommonEventContainer.GetTriggeredConquestTileMapEvents(check, tileMapEventDB),
            .. check.Map.Events.Where(part => part.IsTriggered(check, tileMapEventDB))];

    public static List<ConquestDisplayInfo> GetConquestDisplayInfosFromTileMapEvents(ConquestEventTrigger trigger,
        List<ConquestTileMapEvent> tileMapEvents)
    {
        var infos = new List<ConquestDisplayInfo>();
        foreach (var part in tileMapEvents)
            foreach (var info in part.GetConquestDisplayInfos(trigger))
            {
                info.DisplayOnce = part.DisplayOnce;
                infos.Add(info);
            }
        return infos;
    }

    /// <summary>A conquest that has become part of the main story is entered there.</summary>
    public static void ReplaceConquestSeasonInfoIfMainStoryIsOpened(ref EventContentSeasonInfo seasonInfo)
    {
        var events = DataManager.Need<EventContentData>();
        if (events.ContainType(seasonInfo.EventContentId, EventContentType.Conquest)
            && DataManager.Need<ConquestData>().TryGetConquestEventExcel(seasonInfo.EventContentId, out var row)
            && events.TryGetSeasonInfo(row.MainStoryEventContentId, seasonInfo.EventContentType, out var ofMainStory)
            && ofMainStory.OpenTime < Player.Current.Time)
            seasonInfo = ofMainStory;
    }
}
