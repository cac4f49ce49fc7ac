namespace Zorv.LocalServer;

/// <summary>
/// Some events turn into a sub-event while points are spent in them, and back when its entrances are used up or its time is over. Only one of
/// the two is on.
/// </summary>
internal static class EventChanges
{
    public static void Register(GameServer server) =>
        server.On<EventContentSubEventLobbyRequest, EventContentSubEventLobbyResponse>(static (call, request) =>
        {
            var season = EventSeasons.Playable(call, request.EventContentId, EventContentType.Stage);
            var change = season.SubEvent ? Find(call, season) : null;
            return new() { EventContentChangeDB = change, IsOnSubEvent = change?.ChangeFlag == true };
        });

    /// <summary>Null for an event that doesn't change. It stands under the sub-event's id.</summary>
    public static EventContentChangeDB? Find(ServerCall call, EventContentSeasonInfo season)
    {
        if (!EventContentService.TryGetSubEventSeasonInfo(season.EventContentId, out var sub))
            return null;
        var book = call.Read(Books.Event(sub.MainEventId));
        var (flag, used, count) = book.Change == null ? default : (book.Change.ChangeFlag, book.Change.UseAmount, book.Change.ChangeCount);
        var change = EventContentService.GetOrCreateEventContentChangeDB(call.Now, 0, book.Change, sub)!;
        change.AccountId = call.Account;
        if (change.ChangeFlag && !EventContentService.CheckOnSubEvnet(call.Now, call.Read(Books.Items), change))
            change.ChangeFlag = false;
        if (book.Change != change || (change.ChangeFlag, change.UseAmount, change.ChangeCount) != (flag, used, count))
            call.Change(Books.Event(sub.MainEventId)).Change = change;
        return change;
    }

    /// <summary>A main event rests for the day on which its sub-event took over.</summary>
    public static bool IsOn(ServerCall call, EventContentSeasonInfo season) => Find(call, season) is not EventContentChangeDB change
        || (season.SubEvent ? change.ChangeFlag : !change.ChangeFlag || !TimeService.IsSameDay(change.LastUpdateDate, call.Now));

    /// <summary>Points spent in the main event bring the change nearer, and entrances when it comes.</summary>
    public static void CountPayment(ServerCall call, long eventContentId, IEnumerable<ParcelInfo>? fee, long times)
    {
        var points = (fee ?? []).Where(static cost => cost.Key == new ParcelKeyPair(ParcelType.Currency, (long)CurrencyTypes.ActionPoint))
            .Sum(static cost => cost.Amount) * times;
        if (points < 1 || !EventSeasons.Rows.TryGetSeasonInfo(eventContentId, EventContentType.Stage, out var season) || season.SubEvent
            || Find(call, season) is not EventContentChangeDB change)
            return;
        call.Ledger.Give(EventContentService.GetEventContentChangeRewards(change.EventContentId, points, change.UseAmount,
            change.ChangeCount));
        EventContentService.BuildEventContentChange(call.Now, change.EventContentId, points, change);
        call.Change(Books.Event(season.EventContentId)).Change = change;
    }
}
