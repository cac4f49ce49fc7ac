/*
 * Asks for the members of the club with the given id. The result goes into ClanInfoObject, so
 * callers read it there and not from a message of this task.
 */
namespace Zorv.Network;

public sealed class ClanMemberListNetworkTask : SessionTask<ClanMemberListRequest, ClanMemberListResponse>
{
    /// <summary>The club.</summary>
    public long ClanMemberDBId { get; set; }

    protected override ClanMemberListRequest BuildRequest() => new() { ClanDBId = ClanMemberDBId };

    protected override void Apply(ClanMemberListResponse answer) => ClanInfoObject.ClanMemberListSync(answer.ClanDB, answer.ClanMemberDBs);
}
