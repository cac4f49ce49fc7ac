/*
 * Sends the result of a battle fought on the campaign map, then stores scenario ids, levelled
 * students and the new map. The message carries the rank and the rewards of the whole map, which
 * come from CampaignInfo's end summary.
 */
namespace Zorv.Network;

public sealed class CampaignTacticResultResponseMessage(WebAPIErrorCode error, long tacticRank,
    Dictionary<RewardTag, List<ParcelInfo>> rewards, List<RewardConfirmData>? rewardConfirmDatas) : NetworkResponseMessage(error)
{
    /// <summary>Above 0 when the battle was won.</summary>
    public long TacticRank { get; } = tacticRank;

    public Dictionary<RewardTag, List<ParcelInfo>> Rewards { get; } = rewards;

    public List<RewardConfirmData>? RewardConfirmDatas { get; } = rewardConfirmDatas;
}

/// <summary>What a finished map has given travels in its summary; the result screen applies it.</summary>
public sealed class CampaignTacticResultNetworkTask : TacticResultTask<CampaignTacticResultRequest, CampaignTacticResultResponse>
{
    protected override IStrategyMapState MapState => Account.CampaignInfo;

    protected override CampaignTacticResultRequest BuildRequest() => new() { Summary = Summary, Hand = Hand, SkipSummary = SkipSummary };

    protected override void Apply(CampaignTacticResultResponse answer)
    {
        MapState.CacheScenarioIds(answer.ScenarioIds);
        Account.CharacterInventory.Sync(answer.LevelUpCharacterDBs, false);
        // Rewards are looked up by the entity id of the touched object: for object 7 the list
        // under key 7 is taken, and null when there is no such key or no object.
        SyncMap(answer, answer.SaveDataDB, answer.StrategyObject,
            answer.StrategyObject is Strategy touched ? answer.StrategyObjectRewards?.GetValueOrDefault(touched.EntityId) : null);
    }

    /// <summary>
    /// Without an answer the rank is 0 and the rewards are empty, so a summary kept from before is
    /// not shown. Otherwise the dictionary is copied, though its lists are shared.
    /// </summary>
    protected override BaseMessage Ended(WebAPIErrorCode error, CampaignTacticResultResponse? answer) =>
        new CampaignTacticResultResponseMessage(error, answer?.TacticRank ?? 0,
        answer == null ? [] : new(Account.CampaignInfo.MainStageEndSummary?.Rewards ?? []),
        UIService.GenerateRewardConfirmDatas(answer?.ParcelResultDB));
}
