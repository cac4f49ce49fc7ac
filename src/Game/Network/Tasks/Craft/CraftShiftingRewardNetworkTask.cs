/*
 * Collects the product of one shifting slot, the counterpart of CraftRewardNetworkTask. Parcels
 * are synced first, with the rewards shown, and then the craft infos in the answer go through
 * SyncShifting, since normal slots are kept apart from these.
 */
namespace Zorv.Network;

public sealed class CraftShiftingRewardResponseMessage(WebAPIErrorCode error, CraftShiftingRewardResponse? response)
    : AnswerMessage<CraftShiftingRewardResponse>(error, response);

/// <summary>Takes what a recipe has made.</summary>
public sealed class CraftShiftingRewardNetworkTask : CraftTask<CraftShiftingRewardRequest, CraftShiftingRewardResponse>
{
    public long CraftShiftingSlotId { get; set; }

    protected override CraftShiftingRewardRequest BuildRequest() => new() { SlotId = CraftShiftingSlotId };

    protected override void Apply(CraftShiftingRewardResponse answer)
    {
        SyncParcels(answer, answer.ParcelResultDB, showRewards: true);
        Account.CraftObject.SyncShifting(answer.TargetCraftInfos);
    }

    protected override BaseMessage Done(CraftShiftingRewardResponse answer) =>
        new CraftShiftingRewardResponseMessage(WebAPIErrorCode.None, answer);
}
