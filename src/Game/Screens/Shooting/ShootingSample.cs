/*
 * Picks a shooting season that has not closed yet and gives the sample account a history in it, so
 * that the screens have progress to show.
 */
namespace Zorv.Screens;

/// <summary>A season in which somebody came to the fourth street today, to look at the screens around a run.</summary>
internal static class ShootingSample
{
    private const long ReachedToday = 4;

    public static EventContentSeasonInfo Season
    {
        // More than a read: each call fills the account, loads the data and syncs the history
        // again.
        get
        {
            SampleAccount.Fill();
            MiniGameShootingData.Load();
            var now = ServerClock.Now;
            // Of the seasons still to close, the one that closes soonest. There must be at least
            // one, as its EventContentId is used right after.
            var season = DataManager.Need<EventContentData>().SeasonInfos
                .Where(season => season.EventContentType == EventContentType.MiniGameShooting && season.CloseTime > now)
                .MinBy(static season => season.CloseTime)!;
            ZorvAccount.Instance.MiniGameShootingObject.SyncHistory(
            [
                new()
                {
                    EventContentId = season.EventContentId,
                    UniqueId = ConstData.MiniGameShootingData.NormalStageId,
                    ArriveSection = ReachedToday,
                    LastUpdateDate = now,
                },
            ]);
            return season;
        }
    }
}
