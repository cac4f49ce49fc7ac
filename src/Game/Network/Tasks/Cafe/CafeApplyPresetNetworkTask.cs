/*
 * Applies the saved layout in SlotId and replaces the cafe record with the answer's.
 */
namespace Zorv.Network;

/// <summary>Furnishes the cafe as it was saved.</summary>
public sealed class CafeApplyPresetNetworkTask : SessionTask<CafeApplyPresetRequest, CafeApplyPresetResponse>
{
    public int SlotId { get; set; }

    protected override CafeApplyPresetRequest BuildRequest() => new() { SlotId = SlotId };

    protected override void Apply(CafeApplyPresetResponse answer)
    {
        // The record comes first, because the messages below make listeners look at it. The
        // message from Done follows last, once Apply has returned.
        Account.CafeInfo.SyncCafeInfo(answer.CafeDB, true);
        MessagingSystem.Instance.TriggerMessage(new CafeInfoSyncMessage());
        MessagingSystem.Instance.TriggerMessage(new CafePresetRefreshMessage());
    }

    protected override BaseMessage Done(CafeApplyPresetResponse answer) => new CafeFurnitureDeployAllMessage();
}
