/*
 * Keeps the world raid season rows and tells whether a season entered with a given ticket is
 * playable at a given time.
 */
namespace Zorv.Data;

public class WorldRaidData : DataBase
{
    private List<WorldRaidSeasonManageExcel> seasons = [];

    protected override void LoadAllTablesFromAsset() => LoadTableFromAsset<WorldRaidSeasonManageExcelTable>();

    protected override void LoadDataFromTables() => seasons = [.. DataManager.GetTable<WorldRaidSeasonManageExcelTable>().Rows()];

    /// <summary>
    /// Rows without an event are passed over, and without EventContentData no season counts as
    /// open.
    /// </summary>
    public bool AnySeasonOpen(CurrencyTypes ticketType, DateTime serverTime) => seasons.Exists(row => row.EventContentId != 0 && row.EnterTicket == ticketType
        && DataManager.Get<EventContentData>() is { } events
        && events.TryGetSeasonInfo(row.EventContentId, EventContentType.WorldRaid, out var season) && EventContentData.IsEventPlayable(season, serverTime));
}
