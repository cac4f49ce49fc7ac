using System.Diagnostics.CodeAnalysis;

namespace Zorv.Rules;

/// <summary>Events that last some weeks: which stages and sub-events are open, and what can be taken.</summary>
public static partial class EventContentService
{
    private static EventContentData? Events => DataManager.Get<EventContentData>();

    /// <summary>What was cleared once stays open, but only while the event can be played.</summary>
    public static bool IsOpenStage(DateTime serverTime, EventContentStageInfo? stageInfo,
        IEnumerable<ScenarioGroupHistoryDB>? scenarioGroupHistory, IEnumerable<CampaignStageHistoryDB>? stageClearHistory, long stagePoint,
        EventContentChangeDB? eventContentChangeDB)
    {
        if (stageInfo == null || Events?.TryGetSeasonInfo(stageInfo.EventContentId, EventContentType.Stage, out var season) != true
            || serverTime < stageInfo.OpenDate || !EventContentData.IsEventPlayable(season!, serverTime))
            return false;
        if (IsCleared(stageInfo.UniqueId))
            return true;
        if ((stageInfo.PrevStageId != 0 && !IsCleared(stageInfo.PrevStageId)) || stagePoint < stageInfo.OpenEventPoint)
            return false;
        var story = stageInfo.OpenConditionScenarioId;
        if (story == 0)
            return true;
        return scenarioGroupHistory?.Any(history => history.ScenarioGroupUqniueId == story) == true
            && (eventContentChangeDB == null
                || !Events.TryGetEventChangeScenarioExcel(eventContentChangeDB.EventContentId, story, out var change)
                || eventContentChangeDB.AccumulateChangeCount >= change.Value.ChangeCount);

        bool IsCleared(long stageId) =>
            stageClearHistory?.Any(history => history.StageUniqueId == stageId && history.IsClearedEver) == true;
    }

    public static bool TryGetSeasonInfoByStageId(long stageUniqueId, [NotNullWhen(true)] out EventContentSeasonInfo? info)
    {
        info = null;
        return Events?.TryGetStageInfo(stageUniqueId, out var stage) == true
            && Events.TryGetSeasonInfo(stage.EventContentId, EventContentType.Stage, out info);
    }

    // Sub-events, which are entered with items of the main one.

    /// <summary>Of a sub-event itself, or of the sub-event that belongs to a main one.</summary>
    public static bool TryGetSubEventSeasonInfo(long eventContentId, [NotNullWhen(true)] out EventContentSeasonInfo? seasonInfo)
    {
        seasonInfo = null;
        if (Events?.TryGetSeasonInfo(eventContentId, EventContentType.Stage, out seasonInfo) != true || !seasonInfo!.SubEvent)
            seasonInfo = Events?.GetSubEventSeasonInfo(eventContentId);
        return seasonInfo != null;
    }

    public static bool IsOpenChangeMainStage(DateTime serverTime, long stageUniqueId) =>
        TryGetSeasonInfoByStageId(stageUniqueId, out var season) && IsBeforeSubEventEnds(serverTime, season.EventContentId);

    public static bool IsOpenChangeSubStage(DateTime serverTime, long stageUniqueId, long eventContentId) =>
        Events?.TryGetStageInfo(stageUniqueId, out _) == true && IsBeforeSubEventEnds(serverTime, eventContentId);

    private static bool IsBeforeSubEventEnds(DateTime serverTime, long eventContentId) =>
        TryGetSubEventSeasonInfo(eventContentId, out var sub) && serverTime <= sub.CloseTime;

    /// <summary>A sub-event stays on until its entrance items are used up, or some time after the last change.</summary>
    public static bool CheckOnSubEvnet(DateTime serverTime, IEnumerable<ItemDB>? itemDBs, EventContentChangeDB? contentChangeDB) =>
        contentChangeDB != null && !CheckSubEventEntranceItemUseAll(contentChangeDB.EventContentId, itemDBs)
        && !IsTimeOverSubEvent(serverTime, contentChangeDB);

    public static bool CheckSubEventEntranceItemUseAll(long eventContentId, IEnumerable<ItemDB>? itemDBs) =>
        Events?.TryGetSubEventEntranceItemId(eventContentId, out var entrance) == true
            && !(itemDBs?.FirstOrDefault(item => item.UniqueId == entrance)?.StackCount >= 1);

    public static bool IsTimeOverSubEvent(DateTime serverTime, EventContentChangeDB? contentChangeDB) =>
        contentChangeDB is { ChangeFlag: true, AccumulateChangeCount: >= 1 }
            && contentChangeDB.LastUpdateDate.AddSeconds(ConstData.EventData.SubEventChangeLimitSeconds) < serverTime;

    // Changes: what is spent during an event moves it on, step by step, anew each day.

    /// <summary>Where the constants ask for it, a sub-event's stage is swept only on days on which it was also fought.</summary>
    public static bool IsSweepLockedToday(long eventContentId, CampaignStageHistoryDB history, DateTime serverTime) =>
        ConstData.EventData.SubEventInstantClear
        && Events?.TryGetSeasonInfo(eventContentId, EventContentType.Stage, out var season) == true && season.SubEvent
        && !TimeService.IsSameDay(history.LastPlay, serverTime);

    public static bool ContainChangeScenarioEvent(long eventContentId) =>
        Events?.EventChangeExcelByEventContentIds.Contains(eventContentId) == true;

    public static bool IsChangeScenarioEvent(long eventContentId, long scenarioGroupId) =>
        Events?.TryGetEventChangeScenarioExcel(eventContentId, scenarioGroupId, out _) == true;

    /// <summary>
    /// The first record begins at step 0; one of an earlier day begins again at 1 and keeps its date until the next payment.
    /// </summary>
    public static EventContentChangeDB? GetOrCreateEventContentChangeDB(DateTime serverTime, long stageId, EventContentChangeDB? changeDB,
        EventContentSeasonInfo? seasonInfo)
    {
        if (seasonInfo == null)
            return null;
        if (changeDB == null)
            return new EventContentChangeDB { EventContentId = seasonInfo.EventContentId, LastUpdateDate = serverTime };
        if (!TimeService.IsSameDay(changeDB.LastUpdateDate, serverTime))
        {
            changeDB.ChangeFlag = false;
            changeDB.UseAmount = 0;
            changeDB.ChangeCount = 1;
        }
        return changeDB;
    }

    public static void BuildEventContentChange(DateTime serverTime, long eventContentId, long costAmount, EventContentChangeDB changeDB)
    {
        if (Events?.TryGetEventContentChangeInfo(eventContentId, out var steps) != true)
            return;
        changeDB.UseAmount += costAmount;
        foreach (var step in PaidSteps(steps!, changeDB.UseAmount, changeDB.ChangeCount))
        {
            changeDB.UseAmount -= step.ChangeCost?.Amount ?? 0;
            changeDB.ChangeFlag = true;
            changeDB.ChangeCount++;
        }
        changeDB.LastUpdateDate = serverTime;
        if (changeDB.ChangeFlag)
            changeDB.AccumulateChangeCount++;
    }

    /// <summary>What a payment would bring; null for an event that doesn't change.</summary>
    public static List<ParcelInfo>? GetEventContentChangeRewards(long eventContentId, long costAmount, long currentAmount,
        long currentChangeCount) =>
        Events?.TryGetEventContentChangeInfo(eventContentId, out var steps) != true ? null
            : [.. PaidSteps(steps!, costAmount + currentAmount, currentChangeCount).Select(static step => step.RewardParcel)
                .OfType<ParcelInfo>()];

    private static IEnumerable<EventContentChangeInfo> PaidSteps(List<EventContentChangeInfo> steps, long amount, long count)
    {
        while (steps.Find(step => step.ChangeCount == count) is { IsLast: false } step && amount >= (step.ChangeCost?.Amount ?? 0))
        {
            yield return step;
            amount -= step.ChangeCost?.Amount ?? 0;
            count++;
        }
    }

    // What can be taken or read.

    /// <summary>The round of the box draw; rounds beyond the last one are that one again.</summary>
    public static bool TryGetBoxGachaLastRound(EventContentData? eventData, EventContentBoxGachaDB? boxGachaDB, out long lastRound)
    {
        lastRound = 1;
        if (eventData == null || boxGachaDB == null || !eventData.TryGetBoxGachaManageLastRound(boxGachaDB.EventContentId, out var managed))
            return false;
        lastRound = Math.Min(boxGachaDB.Round, managed);
        return true;
    }

    public static bool CanReceiveStagePointReward(long eventContentId, long currentEventPoint,
        IReadOnlyCollection<long> alreadyReceiveRewardIds) =>
        Events?.TryGetStageTotalRewardInfo(eventContentId, out var rewards) == true
            && rewards.Exists(reward => reward.RequiredEventItemAmount <= currentEventPoint
                && !alreadyReceiveRewardIds.Contains(reward.RewardUniqueId));

    /// <summary>Meetings whose story was not read yet.</summary>
    public static IEnumerable<EventContentMeetupData> GetReadableMeetupDatas(EventContentData eventContentData, long eventContentId,
        IEnumerable<ScenarioGroupHistoryDB> readScenarioGroupHistoryDBs)
    {
        if (!eventContentData.TryGetMeetupDatas(eventContentId, out var meetups))
            yield break;
        var read = readScenarioGroupHistoryDBs.Select(static history => history.ScenarioGroupUqniueId).ToHashSet();
        foreach (var meetup in meetups)
            if (eventContentData.TryGetMeetupScenarioInfos(meetup.Id, out var story) && !story.ScenarioGroupId.Exists(read.Contains))
                yield return meetup;
    }
}
