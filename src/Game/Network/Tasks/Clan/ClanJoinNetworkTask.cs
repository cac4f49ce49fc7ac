/*
 * Joins the club whose id was set beforehand. The answer is checked for an attendance reward, then
 * the club, the membership and the IRC settings are stored.
 */
namespace Zorv.Network;

public sealed class ClanJoinNetworkTask : ClanVisitTask<ClanJoinRequest, ClanJoinResponse>
{
    public long ClanJoinDBId { get; set; }

    protected override ClanJoinRequest BuildRequest() => new() { ClanDBId = ClanJoinDBId };

    protected override void Apply(ClanJoinResponse answer)
    {
        NoteReward(answer);
        Account.ClanInfoObject.ClanJoinSync(answer.IrcConfig, answer.ClanDB, answer.ClanMemberDB);
    }
}
