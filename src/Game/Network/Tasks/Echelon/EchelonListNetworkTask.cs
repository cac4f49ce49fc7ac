/*
 * Loads the teams with a request without parameters and gives the whole answer to
 * Account.EchelonInfo.
 */
namespace Zorv.Network;

/// <summary>All teams.</summary>
public sealed class EchelonListNetworkTask : SessionTask<EchelonListRequest, EchelonListResponse>
{
    protected override EchelonListRequest BuildRequest() => new();

    protected override void Apply(EchelonListResponse answer) => Account.EchelonInfo.Sync(answer);
}
