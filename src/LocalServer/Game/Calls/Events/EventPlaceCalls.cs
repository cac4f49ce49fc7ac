/*
 * Serves the place of an event: a client reads its record or spends schedules in one of its zones.
 * Both requests go through Place, which checks that the event is playable and creates the record
 * in the event's book when it is missing. Attend pays the cost, gives the rewards of each visit,
 * lets the place rise in rank through Rise, and draws new visitors through Invite once the
 * schedule limit is used up.
 */
namespace Zorv.LocalServer;

/// <summary>A place that belongs to an event, where time is spent with whoever is there, as at school.</summary>
internal static class EventPlaceCalls
{
    public static void Register(GameServer server)
    {
        server.On<EventContentLocationGetInfoRequest, EventContentLocationGetInfoResponse>(static (call, request) =>
            new() { EventContentLocationDB = Place(call, request.EventContentId).Record });
        server.On<EventContentLocationAttendScheduleRequest, EventContentLocationAttendScheduleResponse>(Attend);
    }

    /// <summary>
    /// Even a plain look at the place can write: the first one creates a record of rank 1 with its
    /// visitors. Later calls return that record itself, which Attend then alters.
    /// </summary>
    private static (EventContentLocationData Rows, EventContentLocationDB Record) Place(ServerCall call, long eventContentId)
    {
        EventSeasons.Playable(call, eventContentId, EventContentType.EventLocation);
        if (!EventSeasons.Rows.TryGetEventContentLocationDataByContentId(eventContentId, out var rows))
            throw new GameError(WebAPIErrorCode.EventContentLocationNotFound, $"The event {eventContentId} has no place.");
        if (call.Read(Books.Event(eventContentId)).Location is EventContentLocationDB known)
            return (rows, known);
        var record = new EventContentLocationDB { AccountId = call.Account, LocationId = rows.LocationId, Rank = 1 };
        Invite(call, rows, record);
        call.Change(Books.Event(eventContentId)).Location = record;
        return (rows, record);
    }

    /// <summary>
    /// Replaces the visitors of all zones at once, including zones whose rank isn't reached yet.
    /// </summary>
    private static void Invite(ServerCall call, EventContentLocationData rows, EventContentLocationDB record) =>
        record.ZoneVisitCharacterDBs = AcademyCalls.Visitors(call,
            rows.Zones.Select(static zone => (zone.Id, zone.VisitProbabilitys, zone.TagsWithCount)));

    private static EventContentLocationAttendScheduleResponse Attend(ServerCall call, EventContentLocationAttendScheduleRequest request)
    {
        var (rows, record) = Place(call, request.EventContentId);
        // The zone must exist, be within the place's rank and have a schedule open at that rank.
        // The count must fit what is left: with a limit of 5 and 3 used, 1 or 2 pass and 3 is
        // refused.
        if (rows.Zones.Find(zone => zone.Id == request.ZoneId) is not EventContentZoneData zone || zone.LocationRank > record.Rank
            || zone.GetOpenSchedule(record.Rank) is not EventContentScheduleData schedule
            || request.Count < 1 || request.Count > rows.LocationResetScheduleCount - record.ScheduleCount)
            throw new GameError(WebAPIErrorCode.EventContentLocationScheduleCanNotAttend, $"Nobody can go to {request.ZoneId} so often.");
        call.Change(Books.Event(request.EventContentId));
        // Paid in one sum before anything is given. The same amount later counts as points: a cost
        // of 10 for 3 visits takes 30 and adds 30 to Exp.
        var cost = new ParcelInfo(rows.ScheduleCost!.Key, rows.ScheduleCost.Amount * request.Count);
        call.Ledger.Pay([cost]);

        var told = new List<ParcelInfo>();
        // Read once before the loop, so all visits of one request meet the same guests, while the
        // random part is drawn anew for each visit.
        var visitors = record.ZoneVisitCharacterDBs?.GetValueOrDefault(zone.Id);
        for (var i = 0; i < request.Count; i++)
        {
            AcademyService.TryGetVisitCharacterFavorAndSecretStoneParcel(call.Random, visitors, call.Read(Books.Characters), schedule,
                out var extra, out var favour, out var stones);
            var gifts = (visitors ?? []).SelectMany(visitor => rows.VisitRewardByCharacterId.GetValueOrDefault(visitor.UniqueId) ?? []);
            call.Ledger.Give([.. schedule.Rewards, .. schedule.ExtraRewards, .. favour, .. stones, .. gifts]);
            told.AddRange(extra);
        }
        Rise(rows, record, cost.Amount);
        // Has to follow Rise, so that pieces bound to a rank are unlocked by the visit that
        // reaches it.
        EventSeasons.Unlock(call, request.EventContentId, EventCollectionUnlockType.SpecificEventLocationRank, rows.LocationId, record.Rank);
        record.ScheduleCount += request.Count;
        // Reaching the limit starts a new round: the count returns to 0 and other guests are
        // invited.
        if (record.ScheduleCount >= rows.LocationResetScheduleCount)
        {
            record.ScheduleCount = 0;
            Invite(call, rows, record);
        }
        return new() { EventContentLocationDB = record, ExtraRewards = told };
    }

    /// <summary>What is spent there makes the place known, until all its zones are open.</summary>
    private static void Rise(EventContentLocationData rows, EventContentLocationDB record, long points)
    {
        record.Exp += points;
        var highest = rows.Zones.Max(static zone => zone.LocationRank);
        // One payment can bring several ranks. With 250 points at rank 1, where 100 are needed,
        // the place reaches rank 2 with 150 left and stays there if that rank needs 200. A rank
        // without a zone, or with a need of 0, ends the climb.
        while (record.Rank < highest && rows.Zones.Find(zone => zone.LocationRank == record.Rank)?.EventPointForLocationRank is long needed
            && needed > 0 && record.Exp >= needed)
        {
            record.Exp -= needed;
            record.Rank++;
        }
        // No points are kept at the highest rank, as there is nothing left to reach.
        if (record.Rank >= highest)
            record.Exp = 0;
    }
}
