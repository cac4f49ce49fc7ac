/*
 * Loads the saved presets without parameters and passes the whole answer to Account.EchelonInfo,
 * which also holds the teams.
 */
namespace Zorv.Network;

/// <summary>All saved formations.</summary>
public sealed class EchelonPresetListNetworkTask : SessionTask<EchelonPresetListRequest, EchelonPresetListResponse>
{
    protected override EchelonPresetListRequest BuildRequest() => new();

    protected override void Apply(EchelonPresetListResponse answer) => Account.EchelonInfo.Sync(answer);
}
