namespace Zorv.LocalServer;

/// <summary>All players of a season, the best first: those of this server and the made-up ones.</summary>
internal sealed class RaidRanking
{
    private readonly RaidSeasonInfo season;
    private readonly List<RaidRankingPage> all;

    public RaidRanking(ServerCall call, RaidSeasonInfo season)
    {
        this.season = season;
        all =
        [
            .. call.Read(Books.RaidRanking(season.ContentType, season.Id)).Concat(RaidRivals.At(season, call.Now))
                .OrderByDescending(static page => page.Points.Values.Sum()).ThenBy(static page => page.Account),
        ];
    }

    /// <summary>Where the player stands in the last season that she fought in.</summary>
    public static (long? Rank, int? Tier) PlaceOf(ServerCall call) => call.Read(Books.Raid).Seasons.LastOrDefault() is RaidSeasonPage page
        ? PlaceOf(call, call.Account, DataManager.Need<RaidData>().GetRaidSeasonInfo(ContentType.Raid, page.SeasonId)) : default;

    /// <summary>What others are told of an account: where it stands in the season that is on, or was the last.</summary>
    public static (long? Rank, int? Tier) PlaceOf(ServerCall call, long account) =>
        PlaceOf(call, account, DataManager.Need<RaidData>().GetCurrentSeasonInfo(ContentType.Raid, call.Now).Season);

    private static (long? Rank, int? Tier) PlaceOf(ServerCall call, long account, RaidSeasonInfo? season)
    {
        if (season == null)
            return default;
        var ranking = new RaidRanking(call, season);
        return ranking.RankOf(account) is var rank && rank > 0 ? (rank, ranking.TierOf(rank)) : default;
    }

    /// <summary>From 1; 0 without a result.</summary>
    public long RankOf(long account) => all.FindIndex(page => page.Account == account) + 1;

    public RaidRankingPage? Find(long account) => all.Find(page => page.Account == account);

    public RaidRankingRewardInfo? RewardOf(long rank) => rank < 1 ? null
        : DataManager.Need<RaidData>().GetRankingRewardInfo(season.ContentType, rank, rank * BasisPoint.Multiplier / Math.Max(1, all.Count),
            season.RankingRewardGroupId);

    public int TierOf(long rank) => RewardOf(rank)?.Tier ?? 0;

    /// <summary>So many from that rank on. A page that begins before the first one holds only what is left of it.</summary>
    public IEnumerable<(RaidRankingPage Page, long Rank)> From(long rank, long count) => Ranked(rank, rank + Math.Min(count, all.Count));

    /// <summary>The best ones that have at most so many points; or, going up, the last ones that have at least as many.</summary>
    public IEnumerable<(RaidRankingPage Page, long Rank)> By(long points, bool isUpper, long count)
    {
        if (!isUpper)
            return From(all.TakeWhile(page => page.Points.Values.Sum() > points).Count() + 1, count);
        var end = all.TakeWhile(page => page.Points.Values.Sum() >= points).Count() + 1;
        return Ranked(end - Math.Min(count, all.Count), end);
    }

    private IEnumerable<(RaidRankingPage Page, long Rank)> Ranked(long from, long end)
    {
        for (var rank = Math.Max(1, from); rank < end && rank <= all.Count; rank++)
            yield return (all[(int)rank - 1], rank);
    }
}
