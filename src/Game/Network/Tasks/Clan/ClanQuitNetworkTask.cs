/*
 * Takes the player out of the club; the request needs no parameters.
 */
namespace Zorv.Network;

public sealed class ClanQuitNetworkTask : SessionTask<ClanQuitRequest, ClanQuitResponse>
{
    protected override ClanQuitRequest BuildRequest() => new();
}
