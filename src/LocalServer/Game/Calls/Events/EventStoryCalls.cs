namespace Zorv.LocalServer;

/// <summary>
/// Stories of events, meetings with their students, and the pieces of their collections. A run tells the stories of its first run; so each is
/// noted for both, and pays once for all runs.
/// </summary>
internal static class EventStoryCalls
{
    public static void Register(GameServer server)
    {
        server.On<EventContentScenarioGroupHistoryUpdateRequest, EventContentScenarioGroupHistoryUpdateResponse>(Record);
        server.On<EventContentCollectionListRequest, EventContentCollectionListResponse>(static (call, request) =>
            new() { EventContentUnlockCGDBs = call.Read(Books.Event(request.EventContentId)).Collection });
        server.On<EventContentCollectionForMissionRequest, EventContentCollectionForMissionResponse>(static (call, request) =>
        {
            EventSeasons.Rewardable(call, request.EventContentId, EventContentType.Collection);
            foreach (var progress in call.Read(Books.Missions).Progress.Where(static known => known.Complete))
                EventSeasons.Unlock(call, request.EventContentId, EventCollectionUnlockType.ClearSpecificEventMission,
                    progress.MissionUniqueId);
            return new();
        });
    }

    private static EventContentData Rows => EventSeasons.Rows;

    private static EventContentScenarioGroupHistoryUpdateResponse Record(ServerCall call,
        EventContentScenarioGroupHistoryUpdateRequest request)
    {
        var (id, group) = (request.EventContentId, request.ScenarioGroupUniqueId);
        if (request.ScenarioType == (long)ScenarioContentType.EventContentMeetup)
            Meet(call, id, group);
        else
            Watch(call, id, group);
        // The client replaces its whole list by this one.
        return new() { ScenarioGroupHistoryDBs = call.Read(Books.Stories).Groups };
    }

    private static bool Knows(ServerCall call, long eventContentId, long group, ScenarioContentType type) =>
        call.Read(Books.Stories).Groups.Exists(known => known.EventContentId == eventContentId && known.ScenarioGroupUqniueId == group
            && known.ScenarioType == (long)type);

    private static void Note(ServerCall call, long eventContentId, long group, ScenarioContentType type, bool isReturn)
    {
        if (!Knows(call, eventContentId, group, type))
            call.Change(Books.Stories).Groups.Add(new()
            {
                AccountServerId = call.Account,
                ScenarioGroupUqniueId = group,
                ScenarioType = (long)type,
                EventContentId = eventContentId,
                ClearDateTime = call.Now,
                IsReturn = isReturn,
            });
    }

    private static void Watch(ServerCall call, long id, long group)
    {
        const ScenarioContentType Type = ScenarioContentType.EventContent;
        if (!Rows.TryGetOriginalEventContentId(id, out var original))
        {
            original = id;
            if (!IsToldByLand(id, group))
                id = RememberedIn(id, call.Now)
                    ?? throw new GameError(WebAPIErrorCode.EventContentNotOpen, $"There is no event {id}.");
        }
        var isOfEvent = Rows.TryGetScenarioByGroupId(original, group, out var row);
        if (isOfEvent ? !IsDue(call, id, original, row!.Value) && !IsToldByLand(original, group) : !IsToldBy(call, id, original, group))
            throw new GameError(WebAPIErrorCode.ScenarioGroup_DataNotFound, $"The event {id} doesn't tell {group} now.");
        var isNew = !Knows(call, original, group, Type);
        Note(call, id, group, Type, id != original);
        Note(call, original, group, Type, false);
        if (!isNew || !isOfEvent)
            return;
        if (Rows.TryGetScenarioInfo(original, group, out var story))
            call.Ledger.Give(story.Rewards);
        EventSeasons.Unlock(call, id, EventCollectionUnlockType.ClearSpecificEventScenario, group);
    }

    /// <summary>
    /// The list of memories asks by the id under which all runs have them, which may be no run's own: the last that has begun is meant.
    /// </summary>
    private static long? RememberedIn(long original, DateTime now) => Rows.SeasonInfos
        .Where(season => season.OriginalEventContentId == original && season.EventContentType == EventContentType.Recollection
            && season.OpenTime <= now)
        .MaxBy(static season => season.OpenTime)?.EventContentId;

    /// <summary>Scenes come with the days, recollections after the scene that they recall.</summary>
    private static bool IsDue(ServerCall call, long id, long original, EventContentScenarioExcel row)
    {
        if (row.IsRecollection && !Knows(call, row.ConditionEventContentId == 0 ? original : row.ConditionEventContentId,
            row.ClearedScenarioGroupId, ScenarioContentType.EventContent))
            return false;
        if (row.IsMeetup || !Rows.TryGetSeasonInfo(id, row.IsRecollection ? EventContentType.Recollection : EventContentType.Stage,
            out var season) || call.Now < season.OpenTime)
            return row.IsRecollection && Knows(call, original, row.ScenarioGroupId(0), ScenarioContentType.EventContent);
        return row.ScenarioConditionType switch
        {
            EventContentScenarioConditionType.DayAfter =>
                TimeService.GetNumberOfDaysSince(call.Now, season.OpenTime, 0) >= row.ConditionAmount,
            EventContentScenarioConditionType.EventPoint => call.Read(Books.Event(id)).Points >= row.ConditionAmount,
            _ => true,
        };
    }

    /// <summary>Stages have stories of their own, before and after; so has a change into the sub-event.</summary>
    private static bool IsToldBy(ServerCall call, long id, long original, long group) =>
        Rows.StageInfos.Any(stage => stage.EventContentId == id
            && ((stage.EnterScenarioID ?? []).Contains(group) || (stage.ClearScenarioID ?? []).Contains(group))
            && (EventStageCalls.FindHistory(call, stage) != null || call.Read(Books.Stages).Entered?.StageUniqueId == stage.UniqueId))
        || (Rows.TryGetSeasonInfo(id, EventContentType.Stage, out var season) && EventChanges.Find(call, season) != null
            && Rows.TryGetEventChangeScenarioExcel(original, group, out _))
        || IsToldByLand(original, group) || IsToldByRaid(id, group) || IsToldBySongs(id, group);

    /// <summary>The stage of songs greets its visitors once.</summary>
    private static bool IsToldBySongs(long id, long group) => group != 0
        && Rows.SeasonInfos.Any(season => season.EventContentId == id && season.MinigamePrologScenarioGroupId == group);

    /// <summary>The world raid's stories stand under each of its runs.</summary>
    private static bool IsToldByRaid(long id, long group) => Rows.ContainType(id, EventContentType.WorldRaid)
        && Rows.TryGetScenarioByGroupId(id, group, out _);

    /// <summary>
    /// A conquest's map opens with a story; so do its steps and some of its fights. All runs have those of the original, which has no season
    /// itself.
    /// </summary>
    private static bool IsToldByLand(long id, long group) => group != 0
        && DataManager.Need<ConquestData>().TryGetConquestEventExcel(id, out var row)
        && (row.MapEnterScenarioGroupId == group || Rows.TryGetScenarioByGroupId(id, group, out _));

    /// <summary>A student is met once, for a ticket, where her stages were seen.</summary>
    private static void Meet(ServerCall call, long id, long group)
    {
        const ScenarioContentType Type = ScenarioContentType.EventContentMeetup;
        if (!Rows.TryGetMeetupDatas(id, out var meetups) || meetups.Find(meetup => meetup.ConditionScenarioGroupId == group) is not
            EventContentMeetupData meetup || !Rows.TryGetMeetupScenarioInfos(meetup.Id, out var story))
            throw new GameError(WebAPIErrorCode.ScenarioGroup_DataNotFound, $"The event {id} has no such meeting.");
        if (Knows(call, id, group, Type))
            return;
        // The rows belong to the first run; the tickets are those of the run that is on.
        var season = Rows.SeasonInfos.FirstOrDefault(season => season.OriginalEventContentId == id
            && season.EventContentType == EventContentType.EventMeetup && EventContentData.IsEventRewardable(season, call.Now))
            ?? throw new GameError(WebAPIErrorCode.EventContentNotOpen, $"Nobody waits at the event {id} now.");
        EventSeasons.Rewardable(call, season.EventContentId, EventContentType.EventMeetup);
        var stages = meetup.ActiveConditionEventContentStageIds.FindAll(static stage => stage != 0);
        if (stages.Count > 0 && !call.Read(Books.Event(season.EventContentId)).Histories
            .Exists(history => stages.Contains(history.StageUniqueId)))
            throw new GameError(WebAPIErrorCode.CampaignStageNotOpen, "A stage comes first.");
        if (!Rows.TryGetEventContentCurrencyItemExcel(season.EventContentId, EventContentItemType.EventMeetUpTicket, out var ticket))
            throw new GameError(WebAPIErrorCode.AccountItemCannotAffordCost, "There are no tickets for it.");
        call.Ledger.Pay([new ParcelInfo(ParcelType.Item, ticket.ItemUniqueId, 1)]);
        Note(call, id, group, Type, false);
        call.Ledger.Give(story.Rewards);
        EventSeasons.Unlock(call, season.EventContentId, EventCollectionUnlockType.ClearSpecificEventScenario, group);
    }
}
