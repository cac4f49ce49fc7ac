/*
 * Fetches the saved layouts and stores them in the cafe record; no message is sent.
 */
namespace Zorv.Network;

/// <summary>The saved layouts.</summary>
public sealed class CafeListPresetNetworkTask : SessionTask<CafeListPresetRequest, CafeListPresetResponse>
{
    protected override CafeListPresetRequest BuildRequest() => new();

    protected override void Apply(CafeListPresetResponse answer) => Account.CafeInfo.SyncPresets(answer.CafePresetDBs);
}
