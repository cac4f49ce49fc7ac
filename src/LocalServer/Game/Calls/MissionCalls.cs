using Zorv.Accounts;
using Zorv.Rules;

namespace Zorv.LocalServer;

/// <summary>What there is to do, how far it is done, and its reward, once.</summary>
internal static class MissionCalls
{
    public static void Register(GameServer server)
    {
        server.On<MissionListRequest, MissionListResponse>(List);
        server.On<GuideMissionSeasonListRequest, GuideMissionSeasonListResponse>(static (call, _) =>
            new() { GuideMissionSeasonDBs = call.Read(Books.Visits).Guides });
        server.On<MissionRewardRequest, MissionRewardResponse>(static (call, request) =>
        {
            var mission = CommonMissionService.GetMissionInfo(request.MissionUniqueId)
                ?? throw new GameError(WebAPIErrorCode.MissionRewardInvalid, $"There is no mission {request.MissionUniqueId}.");
            return IsDue(call, mission) ? new() { AddedHistoryDB = Reward(call, mission) }
                : throw new GameError(WebAPIErrorCode.MissionCannotComplete, $"The mission {mission.Id} isn't done, or rewarded already.");
        });
        server.On<MissionMultipleRewardRequest, MissionMultipleRewardResponse>(static (call, request) =>
        {
            var histories = new List<MissionHistoryDB>();
            // A reward may open the next mission of its row, which may be done as well.
            while (Due(call, request).ToList() is { Count: > 0 } due)
                histories.AddRange(due.Select(mission => Reward(call, mission)));
            return new() { AddedHistoryDBs = histories };
        });
    }

    private static MissionListResponse List(ServerCall call, MissionListRequest request)
    {
        Visits.Count(call);
        call.Deeds.Settle();
        var book = Current(call, request.EventContentId);
        return new() { MissionHistoryUniqueIds = [.. book.Taken.Keys], ProgressDBs = book.Progress, ClearedOrignalMissionIds = [] };
    }

    /// <summary>An event's own, or the common one.</summary>
    private static MissionBook Current(ServerCall call, long? eventContentId)
    {
        var book = eventContentId is long id ? call.Read(Books.Event(id)).Missions : call.Read(Books.Missions);
        book.Forget(call.Now);
        return book;
    }

    private static MissionBook Current(ServerCall call, MissionInfo mission) =>
        Current(call, (mission as EventContentMissionInfo)?.EventContentId);

    /// <summary>What can be claimed in an event. Its standing mission has a place of its own.</summary>
    public static IEnumerable<MissionInfo> Due(ServerCall call, long eventContentId, MissionCategory category) =>
        Current(call, eventContentId).Progress.Where(static progress => progress.Complete)
            .Select(progress => EventSeasons.Rows.Get(progress.MissionUniqueId)).OfType<MissionInfo>()
            .Where(mission => (category == MissionCategory.All ? mission.Category != MissionCategory.EventFixed
                : mission.Category == category) && IsDue(call, mission));

    private static IEnumerable<MissionInfo> Due(ServerCall call, MissionMultipleRewardRequest request) =>
        request.EventContentId is long id ? Due(call, id, request.MissionCategory)
        : Current(call, (long?)null).Progress.Where(static progress => progress.Complete)
        .Select(static progress => CommonMissionService.GetMissionInfo(progress.MissionUniqueId)).OfType<MissionInfo>()
            .Where(mission => IsIn(mission, request) && IsDue(call, mission));

    /// <summary>The tabs of the mission screen. What stands beside its lists is taken by itself.</summary>
    private static bool IsIn(MissionInfo mission, MissionMultipleRewardRequest request) => request.MissionCategory switch
    {
        MissionCategory.All => mission.Category is not (MissionCategory.GuideMission or MissionCategory.DailyFixed),
        MissionCategory.Daily => mission.Category is MissionCategory.Daily or MissionCategory.DailySudden,
        MissionCategory.GuideMission => mission is GuideMissionInfo { TabNumber: not 0 } guide
            && guide.SeasonId == request.GuideMissionSeasonId,
        var category => mission.Category == category,
    };

    private static bool IsDue(ServerCall call, MissionInfo mission)
    {
        var book = Current(call, mission);
        return mission.IsVisible && mission.CanReceiveReward(call.Now) && (mission is not GuideMissionInfo guide || IsOpen(call, guide))
            && !book.Taken.ContainsKey(mission.Id)
            && book.Progress.Exists(progress => progress.MissionUniqueId == mission.Id && progress.Complete)
            && call.Ledger.Account.Level >= mission.AccountLevel
            && CommonMissionService.ClearPreMissionsInHistory(book.Taken.Keys, mission.PreMissionIds);
    }

    /// <summary>Some seasons end so many days after they began for the player.</summary>
    private static bool IsOpen(ServerCall call, GuideMissionInfo guide)
    {
        var (missions, guides) = (DataManager.Need<MissionData>(), call.Read(Books.Visits).Guides);
        return guides.Find(known => known.SeasonId == guide.SeasonId) is GuideMissionSeasonDB record
            && missions.TryGetGuideSeason(guide.SeasonId, out var season) && season.IsOpened(call.Now)
            && (season.ExpiryDate == 0 || call.Now < record.StartDate.AddDays(season.ExpiryDate))
            && missions.CheckGuideMissionTabAccessible(guide, guides, call.Read(Books.Stages).Histories,
                call.Read(Books.Stories).Histories);
    }

    private static MissionHistoryDB Reward(ServerCall call, MissionInfo mission)
    {
        (mission is EventContentMissionInfo own ? call.Change(Books.Event(own.EventContentId)).Missions : call.Change(Books.Missions))
            .Taken[mission.Id] = call.Now;
        call.Ledger.Give(mission.Rewards);
        // What stands outside the tabs is for the whole season.
        if (mission is GuideMissionInfo { TabNumber: 0 } last
            && call.Change(Books.Visits).Guides.Find(known => known.SeasonId == last.SeasonId) is GuideMissionSeasonDB season)
            season.IsComplete = season.IsFinalMissionComplete = true;
        return new() { MissionUniqueId = mission.Id, CompleteTime = call.Now };
    }
}
