/*
 * Renames the layout in a slot. The answer isn't read: the account takes the name that was sent,
 * and only once the call is granted, then listeners refresh.
 */
namespace Zorv.Network;

/// <summary>Names a saved layout.</summary>
public sealed class CafeRenamePresetNetworkTask : SessionTask<CafeRenamePresetRequest, CafeRenamePresetResponse>
{
    public int SlotId { get; set; }

    public string PresetName { get; set; } = "";

    protected override CafeRenamePresetRequest BuildRequest() => new() { SlotId = SlotId, PresetName = PresetName };

    protected override void Apply(CafeRenamePresetResponse answer) => Account.CafeInfo.OnSetPresetName(SlotId, PresetName);

    protected override BaseMessage Done(CafeRenamePresetResponse answer) => new CafePresetRefreshMessage();
}
