/*
 * Saves the layout into a slot. The request carries only the slot, not the furniture, and after
 * the grant the account updates that slot and listeners refresh.
 */
namespace Zorv.Network;

/// <summary>Saves the present layout.</summary>
public sealed class CafeUpdatePresetFurnitureNetworkTask : SessionTask<CafeUpdatePresetFurnitureRequest, CafeUpdatePresetFurnitureResponse>
{
    public int SlotId { get; set; }

    protected override CafeUpdatePresetFurnitureRequest BuildRequest() => new() { SlotId = SlotId };

    protected override void Apply(CafeUpdatePresetFurnitureResponse answer) => Account.CafeInfo.OnUpdatePresetDB(SlotId);

    protected override BaseMessage Done(CafeUpdatePresetFurnitureResponse answer) => new CafePresetRefreshMessage();
}
