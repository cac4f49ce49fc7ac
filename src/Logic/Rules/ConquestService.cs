namespace Zorv.Rules;

/// <summary>
/// Rules of the conquest that need no map. Without maps no tile can be told from another, so nothing on them counts as reached.
/// </summary>
public static class ConquestService
{
    /// <summary>Whether the player holds the tile on which that unit stands.</summary>
    public static bool CheckCondition(long eventContentId, StageDifficulty difficulty, int stepIndex, List<ConquestTileDB>? tileDBs,
        long targetUnitId) => false;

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
