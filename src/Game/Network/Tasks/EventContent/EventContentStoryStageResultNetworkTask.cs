/*
 * Ends a story stage of an event and gathers what the result screen needs. Apply books history,
 * parcels and collection pieces, and leaves rewards, level-up and the new piece in fields. Ended
 * then puts those fields into the message, so the order inside Apply decides what the screen sees.
 */
namespace Zorv.Network;

public sealed class EventContentStoryStageResultResponseMessage(WebAPIErrorCode error, Dictionary<RewardTag, List<ParcelInfo>> rewards,
    List<ParcelInfo>? displaySequence, bool isLevelUp, EventContentCollectionInfo? addedCollectionInfo)
    : NetworkResponseMessage(error)
{
    public Dictionary<RewardTag, List<ParcelInfo>> Rewards { get; } = rewards;

    public List<ParcelInfo>? DisplaySequence { get; } = displaySequence;

    public bool IsLevelUp { get; } = isLevelUp;

    /// <summary>To be announced after the rewards.</summary>
    public EventContentCollectionInfo? AddedCollectionInfo { get; } = addedCollectionInfo;
}

public sealed class EventContentStoryStageResultNetworkTask
    : SessionTask<EventContentStoryStageResultRequest, EventContentStoryStageResultResponse>
{
    /// <summary>
    /// These three hold the outcome from Apply until Ended reads them. If Apply has not run, the
    /// message carries no rewards, no level-up and no piece.
    /// </summary>
    private Dictionary<RewardTag, List<ParcelInfo>> rewards = [];
    private bool isLevelUp;
    private EventContentCollectionInfo? added;

    public long EventContentId { get; set; }

    public long StageUniqueId { get; set; }

    protected override EventContentStoryStageResultRequest BuildRequest() =>
        new() { EventContentId = EventContentId, StageUniqueId = StageUniqueId };

    protected override void Apply(EventContentStoryStageResultResponse answer)
    {
        Account.EventContentInfo.SyncHistory(EventContentId, answer.CampaignStageHistoryDB, true);
        // Has to be read before SyncParcels, or the comparison below would find no change. Level
        // 10 before and 11 after counts as a level-up.
        var level = Account.AccountInfo.Level;
        var confirmations = UIService.GenerateRewardConfirmDatas(answer.ParcelResultDB);
        // The first-clear reward joins under its own tag, and each tag's list is converted with
        // the same confirmations.
        rewards = RewardsByTag.Of(answer.ParcelResultDB?.DisplaySequence, (RewardTag.FirstClear, answer.FirstClearReward))
            .ToDictionary(static pair => pair.Key, pair => UIService.ConvertDuplicatedCharacters(pair.Value, confirmations).ToList());
        // Works on the very dictionary that the message will carry.
        Account.EventInfo.SubEventRewardCheck(EventContentId, rewards, true);
        SyncParcels(answer, answer.ParcelResultDB);
        isLevelUp = Account.AccountInfo.Level != level;
        Account.EventContentCollection.Sync(answer.EventContentCollectionDBs, true, false);
        // Has to stand between its neighbours: the sync brings the added pieces, and the clearing
        // below empties the list that is searched here.
        added = FindNewest();
        Account.EventContentCollection.ClearAddedCollectionList(EventContentId);
    }

    private EventContentCollectionInfo? FindNewest()
    {
        // Takes the added piece with the latest ReceiveDate, so of two received at 10:00 and 10:05
        // the second is chosen. The result is null without a piece, without a stage season, once
        // its extension time is over, or when no info has the piece's id. The infos are looked up
        // by the season's event id, which need not be the one asked for.
        var events = DataManager.Need<EventContentData>();
        return Account.EventContentCollection.GetAddedCollectionList(EventContentId)?.MaxBy(static piece =>
            piece.ReceiveDate) is EventContentCollectionDB newest
            && events.TryGetSeasonInfo(EventContentId, EventContentType.Stage, out var season) && season.ExtensionTime > ServerClock.Now
            && events.TryGetCollectionInfos(season.EventContentId, out var infos) ? infos.Find(info => info.Id == newest.UniqueId) : null;
    }

    protected override BaseMessage Ended(WebAPIErrorCode error, EventContentStoryStageResultResponse? answer) =>
        new EventContentStoryStageResultResponseMessage(error, rewards, answer?.ParcelResultDB?.DisplaySequence, isLevelUp, added);
}
