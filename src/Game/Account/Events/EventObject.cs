namespace Zorv.Accounts;

/// <summary>Periods in which some contents give more, and the change between an event and its sub-event.</summary>
public sealed class EventObject : IAccountPart
{
    private readonly OrderedDictionary<EventTargetType, List<EventRewardIncreaseDB>> eventRewardIncreaseDict = [];

    /// <summary>Which of the two the event lobby showed last.</summary>
    public bool PerSubEvent { get; set; }

    /// <summary>The last battle has given an entrance to the sub-event, which is presented by itself.</summary>
    public bool ShowSubEventItemReward { get; set; }

    public long PerSubEventChangeCount { get; set; }

    public void Forget()
    {
        eventRewardIncreaseDict.Clear();
        PerSubEvent = false;
        ShowSubEventItemReward = false;
        PerSubEventChangeCount = 0;
    }

    public void SyncEventRewardIncrease(List<EventRewardIncreaseDB>? eventRewardIncreaseList)
    {
        eventRewardIncreaseDict.Clear();
        foreach (var group in (eventRewardIncreaseList ?? []).GroupBy(static increase => increase.EventTargetType))
            eventRewardIncreaseDict.Add(group.Key, [.. group.OrderBy(static increase => increase.BeginDate)]);
    }

    public IEnumerable<EventTargetType> GetActivatedEventRewardIncreaseTypes()
    {
        var now = ServerClock.Now;
        return eventRewardIncreaseDict.Where(pair => pair.Value.Exists(increase => increase.IsActive(now))).Select(static pair => pair.Key);
    }

    public EventRewardIncreaseDB? GetActivatedEventRewardIncrease(EventTargetType eventTargetType)
    {
        var now = ServerClock.Now;
        return eventRewardIncreaseDict.GetValueOrDefault(eventTargetType)?.Find(increase => increase.IsActive(now));
    }

    /// <summary>Takes the entrance item out of the rewards that the screen lists.</summary>
    public void SubEventRewardCheck(long eventContentId, Dictionary<RewardTag, List<ParcelInfo>>? rewards, bool isPlayerWin)
    {
        ShowSubEventItemReward = false;
        if (!isPlayerWin || GetSubEventCostItemId(eventContentId) is not (> 0 and var itemId))
            return;
        var entrance = new ParcelKeyPair(ParcelType.Item, itemId);
        foreach (var parcels in rewards?.Values ?? Enumerable.Empty<List<ParcelInfo>>())
        {
            var at = parcels.FindIndex(parcel => parcel.Key == entrance);
            if (at < 0)
                continue;
            parcels.RemoveAt(at);
            ShowSubEventItemReward = true;
        }
    }

    /// <summary>0 when the event has no sub-event.</summary>
    public long GetSubEventCostItemId(long eventContentId) => EventContentService.TryGetSubEventSeasonInfo(eventContentId, out var season)
        && DataManager.Need<EventContentData>().TryGetSubEventEntranceItemId(season.EventContentId, out var itemId) ? itemId : 0;
}
