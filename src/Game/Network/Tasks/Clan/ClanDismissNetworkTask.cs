namespace Zorv.Network;

/// <summary>The end of a club.</summary>
public sealed class ClanDismissNetworkTask : SessionTask<ClanDismissRequest, ClanDismissResponse>
{
    protected override ClanDismissRequest BuildRequest() => new();
}
