/*
 * Clears the slot on the server, then in the account under the same SlotId, as the answer isn't
 * read.
 */
namespace Zorv.Network;

/// <summary>Empties a slot for layouts.</summary>
public sealed class CafeClearPresetNetworkTask : SessionTask<CafeClearPresetRequest, CafeClearPresetResponse>
{
    public int SlotId { get; set; }

    protected override CafeClearPresetRequest BuildRequest() => new() { SlotId = SlotId };

    protected override void Apply(CafeClearPresetResponse answer) => Account.CafeInfo.OnClearPreset(SlotId);

    /// <summary>
    /// Sent after a refusal too, so listeners refresh either way.
    /// </summary>
    protected override BaseMessage Ended(WebAPIErrorCode error, CafeClearPresetResponse? answer) => new CafePresetRefreshMessage();
}
