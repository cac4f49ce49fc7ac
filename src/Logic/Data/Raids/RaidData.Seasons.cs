/*
 * Finds the raid season that is open, being settled or past at a given time, separately for each
 * content type. The searches go through SeasonsOf and take the first or last match, so their
 * answers depend on the order of seasonInfoDic. Dates sent by the server are written into the
 * shared season objects, with the tables' own kept in tableDates; the overload that does this must
 * therefore run before other questions are to follow the server.
 */
namespace Zorv.Data;

/// <summary>Seasons follow one another in the order of their table.</summary>
public partial class RaidData
{
    public RaidSeasonInfo? GetRaidSeasonInfo(ContentType contentType, long uniqueId) =>
        seasonInfoDic.GetValueOrDefault((contentType, uniqueId));

    private IEnumerable<RaidSeasonInfo> SeasonsOf(ContentType contentType) =>
        seasonInfoDic.Values.Where(season => season.ContentType == contentType);

    public RaidSeasonInfo? GetOpenSeasonInfo(ContentType contentType, DateTime currentTime) =>
        SeasonsOf(contentType).FirstOrDefault(season => season.GetSeasonType(currentTime) == RaidSeasonType.Open);

    public RaidSeasonInfo? GetSettlementSeasonInfo(ContentType contentType, DateTime currentTime) =>
        SeasonsOf(contentType).FirstOrDefault(season => TimeService.Between(currentTime, season.SeasonEnd, season.SettlementEndDate));

    /// <summary>
    /// Last means last in table order, not latest by date. A season whose settlement ends exactly
    /// now is not yet counted.
    /// </summary>
    public RaidSeasonInfo? GetLastSettlementFinishedSeasonInfo(ContentType contentType, DateTime serverTime) =>
        SeasonsOf(contentType).LastOrDefault(season => season.SettlementEndDate < serverTime);

    /// <summary>
    /// The season is null only when the content type has none at all.
    /// </summary>
    public (bool IsOpen, RaidSeasonInfo? Season) GetCurrentSeasonInfo(ContentType contentType, DateTime serverTime) =>
        GetOpenSeasonInfo(contentType, serverTime) is RaidSeasonInfo open ? (true, open)
        : (false, GetCloseSeasonInfo(contentType, serverTime));

    /// <summary>Takes over the server's dates, which every other question then follows; without any, the tables' own come back.</summary>
    public (bool IsOpen, RaidSeasonInfo? Season) GetCurrentSeasonInfo(ContentType contentType, DateTime serverTime,
        IEnumerable<RaidSeasonManageDB>? raidSeasonManages)
    {
        // Null and empty differ: null brings back the saved dates, for all content types at once,
        // while an empty sequence leaves the dates as they are.
        if (raidSeasonManages == null)
        {
            foreach (var (season, dates) in tableDates)
                (season.SeasonStart, season.SeasonEnd, season.SettlementEndDate) = dates;
            tableDates = [];
        }
        foreach (var changed in raidSeasonManages ?? [])
        {
            if (GetRaidSeasonInfo(contentType, changed.SeasonId) is not RaidSeasonInfo season)
                continue;
            // Must come before the assignments, and TryAdd keeps the first entry. If the table's
            // end is day 10 and the server sends 12 and later 14, day 10 stays saved.
            tableDates.TryAdd(season, (season.SeasonStart, season.SeasonEnd, season.SettlementEndDate));
            season.SeasonStart = changed.SeasonStartDate;
            season.SeasonEnd = changed.SeasonEndDate;
            season.SettlementEndDate = changed.SeasonSettlementEndDate;
        }
        return GetCurrentSeasonInfo(contentType, serverTime);
    }

    /// <summary>The season before the gap in which the time lies, else the last one.</summary>
    public RaidSeasonInfo? GetCloseSeasonInfo(ContentType contentType, DateTime currentTime)
    {
        // Pairs each season with its follower: (1, 2), (2, 3). When no gap fits, the default pair
        // holds nulls and the last season is taken, even for a time before the first season.
        var seasons = SeasonsOf(contentType).ToList();
        return seasons.Zip(seasons.Skip(1))
            .FirstOrDefault(pair => TimeService.Between(currentTime, pair.First.SeasonEnd, pair.Second.SeasonStart)).First
            ?? seasons.LastOrDefault();
    }

    /// <summary>The last season has itself as the next.</summary>
    public RaidSeasonInfo GetNextSeasonInfo(RaidSeasonInfo currentSeason) =>
        SeasonsOf(currentSeason.ContentType).SkipWhile(season => season.Id != currentSeason.Id).Skip(1).FirstOrDefault() ?? currentSeason;
}
