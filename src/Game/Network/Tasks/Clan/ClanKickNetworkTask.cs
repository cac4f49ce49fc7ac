/*
 * Removes a member, named by account id, from the club; no answer data is applied here.
 */
namespace Zorv.Network;

public sealed class ClanKickNetworkTask : SessionTask<ClanKickRequest, ClanKickResponse>
{
    public long ClanKickMemberAccountId { get; set; }

    protected override ClanKickRequest BuildRequest() => new() { MemberAccountId = ClanKickMemberAccountId };
}
