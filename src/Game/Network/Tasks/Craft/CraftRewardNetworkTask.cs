/*
 * Collects the product of one craft slot. The parcels are synced with showRewards on, unlike the
 * tasks that only settle costs, and then the slot states from the answer go to Account.CraftObject
 * through SyncNormal.
 */
namespace Zorv.Network;

public sealed class CraftRewardResponseMessage(WebAPIErrorCode error, CraftRewardResponse? response)
    : AnswerMessage<CraftRewardResponse>(error, response);

/// <summary>Takes what a slot has made.</summary>
public sealed class CraftRewardNetworkTask : CraftTask<CraftRewardRequest, CraftRewardResponse>
{
    public long CraftSlotId { get; set; }

    protected override CraftRewardRequest BuildRequest() => new() { SlotId = CraftSlotId };

    protected override void Apply(CraftRewardResponse answer)
    {
        SyncParcels(answer, answer.ParcelResultDB, showRewards: true);
        Account.CraftObject.SyncNormal(answer.CraftInfos);
    }

    protected override BaseMessage Ended(WebAPIErrorCode error, CraftRewardResponse? answer) =>
        new CraftRewardResponseMessage(error, answer);
}
