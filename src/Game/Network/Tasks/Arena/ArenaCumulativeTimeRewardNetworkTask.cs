/*
 * Claims the accumulated arena reward, books the parcels and then updates the arena state from the
 * same answer.
 */
namespace Zorv.Network;

public sealed class ArenaCumulativeTimeRewardResponseMessage(ArenaCumulativeTimeRewardResponse response)
    : AnswerMessage<ArenaCumulativeTimeRewardResponse>(WebAPIErrorCode.None, response);

/// <summary>What the player's rank has earned meanwhile.</summary>
public sealed class ArenaCumulativeTimeRewardNetworkTask : SessionTask<ArenaCumulativeTimeRewardRequest, ArenaCumulativeTimeRewardResponse>
{
    protected override ArenaCumulativeTimeRewardRequest BuildRequest() => new();

    protected override void Apply(ArenaCumulativeTimeRewardResponse answer)
    {
        // The parcel sync is asked to show the rewards, so listeners to the message need not show
        // them again.
        SyncParcels(answer, answer.ParcelResult, showRewards: true);
        Account.ArenaObject.Sync(answer);
    }

    protected override BaseMessage Done(ArenaCumulativeTimeRewardResponse answer) => new ArenaCumulativeTimeRewardResponseMessage(answer);
}
