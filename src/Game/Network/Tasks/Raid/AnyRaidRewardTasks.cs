/*
 * Gives raid reward claims a common course: the prepared request is sent as it stands, then Take
 * turns the granted parcels into a list for the result message and syncs them with the rewards
 * shown. The season and ranking variants wrap Take in bookkeeping on the raid object they are
 * given.
 */
namespace Zorv.Network;

public abstract class AnyRaidRewardMessage(WebAPIErrorCode error, List<ParcelInfo>? rewards) : NetworkResponseMessage(error)
{
    public List<ParcelInfo>? RewardParcelInfos { get; } = rewards;
}

public abstract class AnyRaidRewardTask<TRequest, TResponse> : SessionTask<TRequest, TResponse>
    where TRequest : RequestPacket, new() where TResponse : ResponsePacket, new()
{
    /// <summary>
    /// Set only by Take, so it stays null when no answer was applied, and the result message then
    /// carries null.
    /// </summary>
    protected List<ParcelInfo>? Rewards { get; private set; }

    public TRequest Request { get; set; } = new();

    protected override TRequest BuildRequest() => Request;

    protected void Take(TResponse answer, ParcelResultDB? result)
    {
        Rewards = UIService.ParcelResultDBToParcelInfos(result);
        SyncParcels(answer, result, showRewards: true);
    }
}

public abstract class AnyRaidSeasonRewardTask<TRequest, TResponse>(RaidObjectBase raid) : AnyRaidRewardTask<TRequest, TResponse>
    where TRequest : RequestPacket, new() where TResponse : AnyRaidSeasonRewardResponse, new()
{
    protected override void Apply(TResponse answer)
    {
        // The received ids are recorded first; the raid forgets the reward only after its parcels
        // are synced.
        raid.SyncReceiveReward(answer.ReceiveRewardIds);
        Take(answer, answer.ParcelResultDB);
        raid.ForgetReward(answer);
    }
}

public abstract class AnyRaidRankingRewardTask<TRequest, TResponse>(RaidObjectBase raid) : AnyRaidRewardTask<TRequest, TResponse>
    where TRequest : RequestPacket, new() where TResponse : AnyRaidRankingRewardResponse, new()
{
    protected override void Apply(TResponse answer)
    {
        Take(answer, answer.ParcelResultDB);
        raid.TakeRankingReward(answer.ReceivedRankingRewardId);
    }
}
