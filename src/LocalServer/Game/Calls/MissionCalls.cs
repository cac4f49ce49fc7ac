/*
 * Lists missions with their progress and pays their rewards, for general, event, guide and mini
 * game missions. The handlers differ mainly in the predicate that says which missions are meant:
 * Of applies it for lists, Due for claims. Both go through Current, which lets the book forget by
 * the current time before it is used. A claim, single or multiple, must pass IsDue before Reward
 * marks the mission as taken and pays. AnyDue and AnyDueInGame ask the same question as a multiple
 * claim without paying anything.
 */
namespace Zorv.LocalServer;

/// <summary>What there is to do, how far it is done, and its reward, once.</summary>
internal static class MissionCalls
{
    public static void Register(GameServer server)
    {
        server.On<MissionListRequest, MissionListResponse>(List);
        server.On<GuideMissionSeasonListRequest, GuideMissionSeasonListResponse>(static (call, _) =>
            new() { GuideMissionSeasonDBs = call.Read(Books.Visits).Guides });
        // The lookup may yield null for an unknown id, so the id is passed along as well, for
        // Claim's error message.
        server.On<MissionRewardRequest, MissionRewardResponse>(static (call, request) =>
            new() { AddedHistoryDB = Claim(call, CommonMissionService.GetMissionInfo(request.MissionUniqueId), request.MissionUniqueId) });
        server.On<MissionMultipleRewardRequest, MissionMultipleRewardResponse>(static (call, request) =>
            new() { AddedHistoryDBs = ClaimAll(call, mission => IsIn(mission, request)) });
        server.On<MiniGameMissionListRequest, MiniGameMissionListResponse>(static (call, request) =>
        {
            var (taken, progress) = Of(call, mission => IsOfGame(mission, request.EventContentId));
            return new() { MissionHistoryUniqueIds = taken, ProgressDBs = progress };
        });
        server.On<MiniGameMissionRewardRequest, MiniGameMissionRewardResponse>(static (call, request) =>
        {
            // A mission of another event is turned into null, so Claim answers as if it didn't
            // exist. An unknown id ends the same way, since null equals no event id.
            var mission = DataManager.Need<MiniGameData>().Get(request.MissionUniqueId);
            return new()
            {
                AddedHistoryDB = Claim(call, mission?.EventContentId == request.EventContentId ? mission : null, request.MissionUniqueId)
            };
        });
        server.On<MiniGameMissionMultipleRewardRequest, MiniGameMissionMultipleRewardResponse>(static (call, request) => new()
        {
            AddedHistoryDBs = ClaimAll(call, mission => IsOfGame(mission, request.EventContentId)
                && IsInTab(mission, request.MissionCategory))
        });
    }

    private static MissionListResponse List(ServerCall call, MissionListRequest request)
    {
        // A request without an event id is treated like 0, the list of missions that belong to no
        // event.
        var eventContentId = request.EventContentId ?? 0;
        if (eventContentId == 0)
            Visits.Count(call);
        // Settling comes before Of, so that progress it brings is already in this answer.
        call.Deeds.Settle();
        var (taken, progress) = Of(call, mission => IsOfEvent(mission, eventContentId));
        // The surprise goes out with the general list alone. Its index is the day number modulo
        // the number of surprises: with 5 of them, day number 12 picks index 2, and day 13 index
        // 3.
        return new()
        {
            MissionHistoryUniqueIds = taken,
            ProgressDBs = progress,
            ClearedOrignalMissionIds = [.. DataManager.Need<EventContentData>().EventContentMission
                .Where(mission => mission.EventContentId == eventContentId && call.Read(Books.Missions).IsKnownFromBefore(mission))
                .Select(static mission => mission.Id)],
            DailySuddenMissionInfo = eventContentId == 0 ? Surprise(call.Now) : null,
        };
    }

    /// <summary>One a day, in turn, and the same for all players.</summary>
    private static MissionInfo? Surprise(DateTime now) => DataManager.Need<MissionData>().AllDailySuddenMission is { Length: > 0 } all
        ? all[DateOnly.FromDateTime(ArenaDesk.DayOf(now)).DayNumber % all.Length] : null;

    /// <summary>On the days of other surprises, one neither counts nor pays.</summary>
    public static bool IsOfDay(MissionInfo mission, DateTime now) =>
        mission.Category != MissionCategory.DailySudden || mission.Id == Surprise(now)?.Id;

    /// <summary>What was taken and how far the rest is, of the missions that are meant.</summary>
    private static (List<long> Taken, List<MissionProgressDB> Progress) Of(ServerCall call, Func<MissionInfo?, bool> isMeant)
    {
        // Ids whose mission data is gone reach the predicate as null, so each predicate used here
        // has to cope with that.
        var book = Current(call);
        return ([.. book.Taken.Keys.Where(id => isMeant(CommonMissionService.GetMissionInfo(id)))],
            book.Progress.FindAll(progress => isMeant(CommonMissionService.GetMissionInfo(progress.MissionUniqueId))));
    }

    /// <summary>0 asks for those that belong to no event. Missions that are no longer there count among them.</summary>
    private static bool IsOfEvent(MissionInfo? mission, long eventContentId) => mission is not MiniGameMissionInfo
        && (mission == null ? 0 : CommonMissionService.GetEventContentId(mission)) == eventContentId;

    /// <summary>
    /// Null fails the type pattern, so a mission without data belongs to no game, whereas IsOfEvent
    /// counts it under 0.
    /// </summary>
    private static bool IsOfGame(MissionInfo? mission, long eventContentId) =>
        mission is MiniGameMissionInfo game && game.EventContentId == eventContentId;

    /// <summary>
    /// Of, Due and IsDue take the book from here, so that none of them judges by entries that
    /// Forget drops at this time. Reward may read it directly because IsDue ran just before.
    /// </summary>
    private static MissionBook Current(ServerCall call)
    {
        var book = call.Read(Books.Missions);
        book.Forget(call.Now);
        return book;
    }

    /// <summary>
    /// A missing mission and one that isn't due are told apart by their error codes.
    /// </summary>
    private static MissionHistoryDB Claim(ServerCall call, MissionInfo? mission, long id)
    {
        if (mission == null)
            throw new GameError(WebAPIErrorCode.MissionRewardInvalid, $"There is no mission {id}.");
        return IsDue(call, mission) ? Reward(call, mission)
            : throw new GameError(WebAPIErrorCode.MissionCannotComplete, $"The mission {id} isn't done, or rewarded already.");
    }

    /// <summary>For the event's badge.</summary>
    public static bool AnyDue(ServerCall call, long eventContentId) => Due(call, mission => IsOfEvent(mission, eventContentId)).Any();

    /// <summary>For the way from an event's lobby to its game.</summary>
    public static bool AnyDueInGame(ServerCall call, long eventContentId) => Due(call, mission => IsOfGame(mission, eventContentId)).Any();

    /// <summary>
    /// Each round is put into a list before anything is paid, since Reward alters the book that Due
    /// reads. If mission 2 requires mission 1 and both are done, the first round pays 1, the second
    /// pays 2 and the third finds nothing. The loop ends because a rewarded mission is in Taken,
    /// which IsDue refuses.
    /// </summary>
    private static List<MissionHistoryDB> ClaimAll(ServerCall call, Func<MissionInfo, bool> isMeant)
    {
        var histories = new List<MissionHistoryDB>();
        // A reward may open the next mission of its row, which may be done as well.
        while (Due(call, isMeant).ToList() is { Count: > 0 } due)
            histories.AddRange(due.Select(mission => Reward(call, mission)));
        return histories;
    }

    /// <summary>
    /// The query runs lazily, so Any stops at the first match. OfType drops missions whose data is
    /// gone. IsDue calls Forget again during the enumeration, which relies on that second call
    /// leaving the Progress list as it is.
    /// </summary>
    private static IEnumerable<MissionInfo> Due(ServerCall call, Func<MissionInfo, bool> isMeant) =>
        Current(call).Progress.Where(static progress => progress.Complete)
        .Select(static progress => CommonMissionService.GetMissionInfo(progress.MissionUniqueId)).OfType<MissionInfo>()
            .Where(mission => isMeant(mission) && IsDue(call, mission));

    /// <summary>The tabs of the mission screen. What stands beside its lists is taken by itself.</summary>
    private static bool IsIn(MissionInfo mission, MissionMultipleRewardRequest request)
    {
        if (!IsOfEvent(mission, request.EventContentId ?? 0))
            return false;
        // Events have tabs of their own, so the general rules below don't apply to them.
        if (request.EventContentId is not (null or 0))
            return IsInTab(mission, request.MissionCategory);
        // The tab for everything leaves out guide and fixed daily missions, which have to be asked
        // for by their own category or claimed singly. The daily tab includes the surprise. Guide
        // missions count only with a tab number other than 0 and in the requested season.
        return request.MissionCategory switch
        {
            MissionCategory.All => mission.Category is not (MissionCategory.GuideMission or MissionCategory.DailyFixed),
            MissionCategory.Daily => mission.Category is MissionCategory.Daily or MissionCategory.DailySudden,
            MissionCategory.GuideMission => mission is GuideMissionInfo { TabNumber: not 0 } guide
                && guide.SeasonId == request.GuideMissionSeasonId,
            var category => mission.Category == category,
        };
    }

    /// <summary>The tabs of an event's missions.</summary>
    private static bool IsInTab(MissionInfo mission, MissionCategory tab) =>
        tab == MissionCategory.All ? mission.Category != MissionCategory.EventFixed : mission.Category == tab;

    /// <summary>
    /// Every condition has to hold at once. An account level equal to the mission's is enough.
    /// Preceding missions are looked up in Taken, so they must have been rewarded, not just
    /// completed, which is why ClaimAll goes round more than once.
    /// </summary>
    private static bool IsDue(ServerCall call, MissionInfo mission)
    {
        var book = Current(call);
        return mission.IsVisible && mission.CanReceiveReward(call.Now) && (mission is not GuideMissionInfo guide || IsOpen(call, guide))
            && IsOfDay(mission, call.Now)
            && !book.Taken.ContainsKey(mission.Id)
            && book.Progress.Exists(progress => progress.MissionUniqueId == mission.Id && progress.Complete)
            && call.Ledger.Account.Level >= mission.AccountLevel
            && CommonMissionService.ClearPreMissionsInHistory(book.Taken.Keys, mission.PreMissionIds);
    }

    /// <summary>Some seasons end so many days after they began for the player.</summary>
    private static bool IsOpen(ServerCall call, GuideMissionInfo guide)
    {
        // The player needs a record of the season, and the season itself must be open. An
        // ExpiryDate of 0 sets no personal limit. With 7, a player who started at noon can claim
        // until just before noon seven days later.
        var (missions, guides) = (DataManager.Need<MissionData>(), call.Read(Books.Visits).Guides);
        return guides.Find(known => known.SeasonId == guide.SeasonId) is GuideMissionSeasonDB record
            && missions.TryGetGuideSeason(guide.SeasonId, out var season) && season.IsOpened(call.Now)
            && (season.ExpiryDate == 0 || call.Now < record.StartDate.AddDays(season.ExpiryDate))
            && missions.CheckGuideMissionTabAccessible(guide, guides, call.Read(Books.Stages).Histories,
                call.Read(Books.Stories).Histories);
    }

    private static MissionHistoryDB Reward(ServerCall call, MissionInfo mission)
    {
        var book = call.Change(Books.Missions);
        // The mission is entered before the check of the whole season below, which would otherwise
        // miss the very mission being rewarded.
        book.Taken[mission.Id] = call.Now;
        var ofEvent = mission as EventContentMissionInfo;
        // An event mission known from before pays its CompleteConditionRewards in place of the
        // usual ones, not on top of them.
        call.Ledger.Give(ofEvent != null && book.IsKnownFromBefore(ofEvent) ? ofEvent.CompleteConditionRewards : mission.Rewards);
        // TryAdd keeps an existing entry: if missions 11 and 12 both name 5, and 11 is rewarded
        // first, 5 stays with 11. Missions outside events have nothing to go through here.
        foreach (var first in ofEvent?.CompleteConditionMissionIds ?? [])
            book.FirstTaken.TryAdd(first, mission.Id);
        // What stands outside the tabs is for the whole season. It may be reached before the last tab opens, which wants its banner.
        if (mission is GuideMissionInfo guide
            && call.Change(Books.Visits).Guides.Find(known => known.SeasonId == guide.SeasonId) is GuideMissionSeasonDB season)
        {
            // Once set, this flag stays set, as later rewards from numbered tabs only add false to
            // it. IsComplete is worked out anew each time and needs every mission that the data
            // lists for the season.
            season.IsFinalMissionComplete |= guide.TabNumber == 0;
            season.IsComplete = DataManager.Need<MissionData>().GetGuideMissionsBySeason(guide.SeasonId)
                .All(other => book.Taken.ContainsKey(other.Id));
        }
        return new() { MissionUniqueId = mission.Id, CompleteTime = call.Now };
    }
}
