/*
 * Keeps per-event player data in three separate tables keyed by event id: stage progress, records
 * of permanent events and box draws. Each table is filled by its own sync method, so an id may be
 * present in one and missing in another. Stage updates and questions go through the indexer to the
 * event's EventContentObject, which does the work. Initialize empties all three.
 */
using System.Collections;
using System.Diagnostics.CodeAnalysis;

namespace Zorv.Accounts;

/// <summary>The player's part in each event. An event that was never asked for has none, and what is said about it is dropped.</summary>
public sealed class EventContents : IEnumerable<EventContentObject>, IAccountPart
{
    private readonly OrderedDictionary<long, EventContentObject> contentDict = [];
    private readonly Dictionary<long, EventContentPermanentDB> permanentDict = [];
    private readonly Dictionary<long, EventContentBoxGachaProgress> boxGachaProgresses = [];

    /// <summary>
    /// Null for an unknown event. The forwarding methods below rely on this with ?., so their
    /// updates do nothing and their questions give false or null.
    /// </summary>
    public EventContentObject? this[long eventContentId] => contentDict.GetValueOrDefault(eventContentId);

    public bool Contains(long eventContentId) => contentDict.ContainsKey(eventContentId);

    public IEnumerator<EventContentObject> GetEnumerator() => contentDict.Values.GetEnumerator();

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    public void Initialize()
    {
        contentDict.Clear();
        permanentDict.Clear();
        ClearBoxGachaProgresses();
    }

    public void Forget() => Initialize();

    // Stages.

    public void Sync(long eventContentId, EventContentAdventureListResponse response)
    {
        // The only place where an event's entry is made, so the adventure list has to arrive
        // before histories, saves or scenario ids of that event can be kept. A known entry is
        // refreshed in place and keeps its saves.
        if (!contentDict.TryGetValue(eventContentId, out var content))
            contentDict.Add(eventContentId, content = new());
        content.Sync(response);
    }

    public void SyncHistory(long eventContentId, CampaignStageHistoryDB? history, bool isClear) =>
        this[eventContentId]?.SyncHistory(history, isClear);

    public void SyncMainStageSaveData(long eventContentId, CampaignMainStageSaveDB? saveData, SessionKey? sessionKey, Protocol protocol,
        Strategy? strategyInfo, List<ParcelInfo>? strategyReward) =>
        this[eventContentId]?.SyncMainStageSaveData(saveData, sessionKey, protocol, strategyInfo, strategyReward);

    public void ClearMainStageSaveData(long eventContentId) => this[eventContentId]?.ClearMainStageSaveData();

    public void SyncSubStageSaveData(long eventContentId, CampaignSubStageSaveDB? saveData) =>
        this[eventContentId]?.SyncSubStageSaveData(saveData);

    public void CacheScenarioIds(long eventContentId, List<long>? scenarioIdList) => this[eventContentId]?.CacheScenarioIds(scenarioIdList);

    public void SyncAlreadyReceiveRewardIdList(long eventContentId, List<long>? alreadyReceiveRewardId) =>
        this[eventContentId]?.SyncAlreadyReceiveRewardIdList(alreadyReceiveRewardId);

    public bool IsClearedEver(long eventContentId, long stageUniqueId) => this[eventContentId]?.IsClearedEver(stageUniqueId) == true;

    public bool IsClearedEverAnyStage(long eventContentId) => this[eventContentId]?.IsClearedEverAnyStage() == true;

    public EventContentBonusRewardDB? FindBonusReward(EventContentStageInfo stageInfo, ParcelKeyPair parcelKeyPair) =>
        this[stageInfo.EventContentId]?.FindBonusReward(stageInfo, parcelKeyPair);

    /// <summary>Of whatever event the stage belongs to.</summary>
    public bool TryGetStageHistory(long stageId, [NotNullWhen(true)] out CampaignStageHistoryDB? history)
    {
        // Searches events in the order in which they were first synced and takes the first history
        // found, so no event id is needed.
        history = this.Select(content => content.GetHistory(stageId)).FirstOrDefault(static found => found != null);
        return history != null;
    }

    public bool CheckCloseTime(EventContentSeasonInfo seasonInfo) => EventContentObject.CheckCloseTime(seasonInfo);

    // Past events that stay.

    public void SyncPermanent(EventContentPermanentListResponse response)
    {
        // The answer is the complete list: records missing from it disappear, and a null list
        // leaves none. Should an id come twice, the first record stays.
        permanentDict.Clear();
        foreach (var record in response.PermanentDBs ?? [])
            permanentDict.TryAdd(record.EventContentId, record);
    }

    public EventContentPermanentDB? GetPermanent(long eventContentId) => permanentDict.GetValueOrDefault(eventContentId);

    // Boxes to draw from.

    public void SyncBoxGachaDB(long eventContentId, EventContentBoxGachaDB? db, Dictionary<long, long>? groupIdCount)
    {
        // A known progress is updated in place, so a screen that holds the object sees the new
        // counts. An entry is made even for a null db; its presence alone doesn't mean that there
        // is a box to draw from.
        if (boxGachaProgresses.TryGetValue(eventContentId, out var progress))
            progress.Sync(db, groupIdCount);
        else
            boxGachaProgresses.Add(eventContentId, new(db, groupIdCount));
    }

    /// <summary>
    /// Drops the objects from the table without resetting them; the next sync for an event makes a
    /// new one, and a reference held from before is no longer updated.
    /// </summary>
    public void ClearBoxGachaProgresses() => boxGachaProgresses.Clear();

    public bool ContainsBoxGachaProgress(long eventContentId) => boxGachaProgresses.ContainsKey(eventContentId);

    public bool TryGetBoxGachaProgress(long eventContentId, [NotNullWhen(true)] out EventContentBoxGachaProgress? progress) =>
        boxGachaProgresses.TryGetValue(eventContentId, out progress);
}
