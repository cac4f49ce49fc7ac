namespace Zorv.LocalServer;

/// <summary>On the last evening of an event everybody hears of it, whatever they do. Events whose words no row of [Toast] has end quietly.</summary>
internal static class LastEvenings
{
    private const string Words = "LastEvening_";

    /// <summary>Long enough for one more round.</summary>
    private static readonly TimeSpan ahead = TimeSpan.FromHours(8);

    private static readonly TimeSpan pause = TimeSpan.FromMinutes(20);

    /// <summary>Without a world, nothing ends.</summary>
    public static IEnumerable<ToastDB> At(DateTime now)
    {
        if (DataManager.Get<ToastData>() is not ToastData words)
            return [];
        return EventSeasons.Rows.SeasonInfos
            .Where(season => season.CloseTime > now && season.CloseTime - ahead <= now
                && words.HasValue(Words + season.OriginalEventContentId))
            .DistinctBy(static season => season.OriginalEventContentId)
            .Select(static season => new ToastDB
            {
                UniqueId = season.EventContentId,
                ToastId = Words + season.OriginalEventContentId,
                BeginDate = season.CloseTime - ahead,
                EndDate = season.CloseTime,
                Delay = (int)pause.TotalMilliseconds,
            });
    }
}
