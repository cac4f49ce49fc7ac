/*
 * Keeps the school day of an account: which places are open, which students are in which zone, and
 * which zones were attended. Today draws the visitors once a game day and stores them, so later
 * calls of that day meet the same students. Attend checks the zone against the places and the
 * day's records, takes the ticket, notes the visit and gives the rewards. Places and Today both
 * fill their book when it is behind, so even a plain request for information can write.
 */
namespace Zorv.LocalServer;

/// <summary>Days at school: where the students are, and time spent with them.</summary>
internal static class AcademyCalls
{
    public static void Register(GameServer server)
    {
        server.On<AcademyGetInfoRequest, AcademyGetInfoResponse>(static (call, _) =>
            new() { AcademyDB = Today(call), AcademyLocationDBs = Places(call) });
        server.On<AcademyAttendScheduleRequest, AcademyAttendScheduleResponse>(Attend);
    }

    /// <summary>
    /// Opens what the account's students now unlock, then returns the whole list. The new places
    /// are added through Change but returned through the list read first, so this relies on both
    /// being the same object.
    /// </summary>
    private static List<AcademyLocationDB> Places(ServerCall call)
    {
        var places = call.Read(Books.Places);
        // Change is called only when something opened, so a request that finds nothing new leaves
        // the book alone.
        if (AcademyService.CreateAcademyLocationDB(places, call.Read(Books.Characters)) is { Count: > 0 } opened)
            call.Change(Books.Places).AddRange(opened);
        return places;
    }

    /// <summary>How much more a student is drawn to a place for each of its tags that she likes.</summary>
    private const int LikedTagWeight = 3;

    /// <summary>Students choose their places at 04:00 and stay there all day.</summary>
    private static AcademyDB Today(ServerCall call)
    {
        var book = call.Read(Books.Academy);
        // A record from an earlier game day is replaced as a whole. That also empties the attended
        // zones, which is what lets each zone be attended again.
        if (book.Today is AcademyDB today && TimeService.IsSameDay(today.LastUpdate, call.Now))
            return today;
        call.Change(Books.Academy);
        return book.Today = new AcademyDB
        {
            AccountId = call.Account,
            LastUpdate = call.Now,
            ZoneVisitCharacterDBs = Visitors(call),
            ZoneScheduleGroupRecords = []
        };
    }

    private static Dictionary<long, List<VisitingCharacterDB>> Visitors(ServerCall call) => Visitors(call,
        DataManager.Need<AcademyData>().ZoneData.Select(static zone => (zone.Id, zone.VisitProbabilitys, zone.TagsWithCount)));

    /// <summary>
    /// A student is in one room at a time. The first to come is one of the player's own while any are left: a newcomer would spend the day's
    /// tickets on meeting strangers.
    /// </summary>
    public static Dictionary<long, List<VisitingCharacterDB>> Visitors(ServerCall call,
        IEnumerable<(long Id, List<long> Chances, Dictionary<Tag, int> Tags)> zones)
    {
        // Sorting fixes which student a drawn number falls on. The list is shared by the zones and
        // shrinks with each draw, which keeps a student out of a second room.
        var free = DataManager.Need<AcademyData>().VisitableCharacters.Order().ToList();
        var own = call.Read(Books.Characters).Select(static student => student.UniqueId).ToHashSet();
        var visitors = new Dictionary<long, List<VisitingCharacterDB>>();
        foreach (var zone in zones)
        {
            var here = visitors[zone.Id] = [];
            foreach (var chance in zone.Chances)
            {
                // Each chance is one possible seat with its own roll: three chances of which two
                // succeed bring two visitors. Once nobody is free, no more numbers are drawn.
                if (free.Count == 0 || !ProbabilityService.IsSuccess(call.Random, chance))
                    continue;
                // Only the first visitor of a zone is picked from the player's own students; when
                // none of them is free, or somebody is here already, the draw is over all who are
                // left.
                var who = Draw(call.Random, here.Count == 0 && free.FindAll(own.Contains) is { Count: > 0 } known ? known : free, zone.Tags);
                free.Remove(who);
                // A visitor whom the player doesn't own gets the server id 0.
                here.Add(new VisitingCharacterDB
                {
                    UniqueId = who,
                    ServerId = call.Read(Books.Characters)
                    .Find(student => student.UniqueId == who)?.ServerId ?? 0
                });
            }
        }
        return visitors;
    }

    /// <summary>
    /// Picks one student by weight; the list must not be empty. With two students of whom the first
    /// likes no tag and the second likes two, the weights are 1 and 7 and the number runs from 0 to
    /// 7. A 0 gives the first; a 5 passes her, becomes 4 and stops at the second.
    /// </summary>
    private static long Draw(IRandomService random, List<long> free, Dictionary<Tag, int> tags)
    {
        var weights = free.ConvertAll(student => 1 + LikedTagWeight
            * TagService.CalcAppliedCharacterAcademyTagCount(TagService.ExtractCharacterAcademyTag(student).Favor, tags));
        var at = random.Next(0, weights.Sum());
        var i = 0;
        while (at >= weights[i])
            at -= weights[i++];
        return free[i];
    }

    private static AcademyAttendScheduleResponse Attend(ServerCall call, AcademyAttendScheduleRequest request)
    {
        var data = DataManager.Need<AcademyData>();
        var zone = data.FindZoneData(request.ZoneId)
            ?? throw new GameError(WebAPIErrorCode.AcademyScheduleTableNotFound, $"There is no zone {request.ZoneId}.");
        // Places runs first, so a place that the students have just unlocked counts already.
        var place = Places(call).Find(place => place.LocationId == zone.LocationId);
        if (place == null || place.Rank < zone.LocationRankForUnlock)
            throw new GameError(WebAPIErrorCode.AcademyScheduleCanNotAttend, $"The zone {zone.Id} is closed.");
        var schedule = zone.GetOpenSchedule(place.Rank)
            ?? throw new GameError(WebAPIErrorCode.AcademyScheduleTableNotFound, $"Nothing happens in the zone {zone.Id}.");
        var today = Today(call);
        var attended = today.ZoneScheduleGroupRecords ??= [];
        if (attended.ContainsKey(zone.Id))
            throw new GameError(WebAPIErrorCode.AcademyAlreadyAttendedSchedule, $"The zone {zone.Id} was visited today.");
        // The ticket is taken after the checks above, so a refused visit costs nothing.
        call.Ledger.Pay(AcademyService.AcademyTicketCost(data));
        call.Change(Books.Academy);
        // The key alone bars a second visit today.
        attended[zone.Id] = [schedule.ScheduleGroupId];

        AcademyService.TryGetVisitCharacterFavorAndSecretStoneParcel(call.Random, today.ZoneVisitCharacterDBs?.GetValueOrDefault(zone.Id),
            call.Read(Books.Characters), schedule, out var extra, out var favour, out var stones);
        call.Ledger.Give([.. schedule.Rewards, .. schedule.ExtraRewards, .. favour, .. stones]);
        call.Did(MissionCompleteConditionType.Reset_CompleteScheduleCount);
        call.Did(MissionCompleteConditionType.Reset_CompleteScheduleGroupCount, 1, schedule.ScheduleGroupId);
        // A student can appear in several rewards but counts once for the missions of this visit.
        foreach (var visitor in favour.Select(static reward => reward.Key.Id).Distinct())
            call.Did(MissionCompleteConditionType.Reset_CompleteScheduleWithSpecificCharacter, 1, visitor);
        foreach (var tag in zone.Tags)
            call.Did(MissionCompleteConditionType.Reset_CompleteScheduleWithTagCount, 1, (long)tag);
        return new() { AcademyDB = today, ExtraRewards = extra };
    }
}
