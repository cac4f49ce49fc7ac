/*
 * Decides whether a season of an event is open to the caller, and keeps what applies across
 * events: points, tokens and the collection. Playable and Rewardable share Find, which refuses an
 * unknown season or an unreached condition, and then each checks its own span of time. CountPoints
 * and EarnTokens are given no event, so they go through all seasons and pick those that match.
 * Unlock compares a deed with the pieces of one event's collection and adds new ones through
 * Grant.
 */
namespace Zorv.LocalServer;

/// <summary>Which content of which event the caller may use now. The client names the event; everything else follows from here.</summary>
internal static class EventSeasons
{
    public static EventContentData Rows => DataManager.Need<EventContentData>();

    /// <summary>Where something is played or spent: from the opening to the close.</summary>
    public static EventContentSeasonInfo Playable(ServerCall call, long eventContentId, EventContentType type) =>
        Find(call, eventContentId, type) is var season && EventContentData.IsEventPlayable(season, call.Now) ? season : throw Closed(season);

    /// <summary>Where something is bought or received: some days longer.</summary>
    public static EventContentSeasonInfo Rewardable(ServerCall call, long eventContentId, EventContentType type) =>
        Find(call, eventContentId, type) is var season && EventContentData.IsEventRewardable(season, call.Now) ? season
            : throw Closed(season);

    /// <summary>
    /// Returned, not thrown, so that the callers can use it in a throw expression.
    /// </summary>
    private static GameError Closed(EventContentSeasonInfo season) =>
        new(WebAPIErrorCode.EventContentNotOpen, $"{season.EventContentType} of the event {season.EventContentId} is closed.");

    /// <summary>
    /// Checks existence and the opening condition, each with its own error code. Time isn't checked
    /// here, because playing and receiving end at different moments.
    /// </summary>
    private static EventContentSeasonInfo Find(ServerCall call, long eventContentId, EventContentType type)
    {
        if (!Rows.TryGetSeasonInfo(eventContentId, type, out var season))
            throw new GameError(WebAPIErrorCode.EventContentNotOpen, $"The event {eventContentId} has no {type}.");
        return IsReached(call, season.OpenConditionContent) ? season
            : throw new GameError(WebAPIErrorCode.OpenConditionClosed, $"{season.OpenConditionContent} isn't reached yet.");
    }

    /// <summary>
    /// The first condition listed for the content is used, or null if there is none. Any result of
    /// Check other than Open counts as not reached.
    /// </summary>
    private static bool IsReached(ServerCall call, OpenConditionContent content) =>
        OpenConditionService.Check(DataManager.Need<OpenConditionData>().Conditions.FirstOrDefault(known => known.ContentType == content),
            call.Read(Books.Account), call.Read(Books.Stories).Histories, call.Read(Books.Stages).Histories, call.Read(Books.Cafe), call.Now,
            out _) == OpenCondition.Open;

    /// <summary>Events of which something can be done or taken now, each once.</summary>
    public static IEnumerable<EventContentSeasonInfo> Running(ServerCall call) =>
        Rows.TryGetRewardableSeasons(call.Now).DistinctBy(static season => season.EventContentId);

    /// <summary>Whatever brings the event's point item moves its rewards on.</summary>
    public static void CountPoints(ServerCall call, long itemId, long count)
    {
        // Seasons that share the point item all gain the full count. Points count as long as
        // rewards can be received, not just while stages can be played.
        foreach (var season in Rows.SeasonInfos)
            if (season.EventContentType == EventContentType.Stage && season.EventItemId == itemId
                && EventContentData.IsEventRewardable(season, call.Now))
                call.Change(Books.Event(season.EventContentId)).Points += count;
    }

    /// <summary>
    /// Whole tokens only: 45 points ask for 4, and the other 5 are dropped because no remainder is
    /// stored.
    /// </summary>
    private const long PointsPerToken = 10;

    /// <summary>Small events pay for points that were spent well anywhere, up to a limit.</summary>
    public static void EarnTokens(ServerCall call, long points)
    {
        foreach (var season in Rows.SeasonInfos)
            if (season.EventContentType == EventContentType.MiniEvent && EventContentData.IsEventPlayable(season, call.Now)
                && Rows.TryGetMiniEventTokenExcel(season.EventContentId, out var token))
            {
                // The event's id is part of the key, so each small event counts towards its own
                // limit.
                var id = new ResetableContentId(ResetContentType.MiniEventToken, season.EventContentId);
                var counters = call.Change(Books.Counters);
                if (counters.Find(known => known.ResetableContentId == id) is not ResetableContentValueDB counter)
                    counters.Add(counter = new() { ResetableContentId = id });
                // Update reports in counted how many tokens were accepted, and that number is
                // given instead of the one asked for. Nothing is given when it is 0.
                if (counter.Update(call.Now, points / PointsPerToken, out var counted, season.EventContentId) && counted > 0)
                    call.Ledger.Give([new ParcelInfo(ParcelType.Item, token.ItemUniqueId, counted)]);
            }
    }

    // The collection.

    /// <summary>What unlocks pieces. The answer carries those that are new.</summary>
    public static void Unlock(ServerCall call, long eventContentId, EventCollectionUnlockType by, long of, long count = 1)
    {
        // An event without a collection is no error, so callers needn't check before they report a
        // deed.
        if (!Rows.TryGetCollectionInfos(eventContentId, out var pieces))
            return;
        var own = call.Read(Books.Event(eventContentId)).Collection;
        // A piece with parameter 0 accepts any target. The count is compared as a total, not added
        // up here: a piece that needs 3 stays locked at 2 and opens when a caller reports 3 or
        // more.
        foreach (var piece in pieces)
            if (piece.UnlockConditionType == by && (piece.UnlockConditionParameter == of || piece.UnlockConditionParameter == 0)
                && count >= piece.UnlockConditionCount && !own.Exists(known => known.UniqueId == piece.Id))
                Grant(call, piece);
    }

    /// <summary>
    /// Doesn't look for duplicates itself; Unlock has to make sure that the piece isn't owned yet.
    /// </summary>
    private static void Grant(ServerCall call, EventContentCollectionInfo piece) =>
        call.Change(Books.Event(piece.EventContentId)).Collection.Add(call.Ledger.Change(
            new EventContentCollectionDB(piece.EventContentId, piece.GroupId, piece.Id, call.Now)));
}
