/*
 * Fetches one club member and hands the club and the member to the receiver in a message, without
 * storing either in the account.
 */
namespace Zorv.Network;

public sealed class ClanMemberResponseMessage(ClanDB? clanDB, ClanMemberDB? clanMemberDB) : NetworkResponseMessage
{
    public ClanDB? ClanDB { get; } = clanDB;

    public ClanMemberDB? ClanMemberDB { get; } = clanMemberDB;
}

/// <summary>All about one member.</summary>
public sealed class ClanMemberNetworkTask : SessionTask<ClanMemberRequest, ClanMemberResponse>
{
    public long ClanDBId { get; set; }

    public long ClanMemberDBId { get; set; }

    /// <summary>
    /// ClanMemberDBId goes out as MemberAccountId, so it has to hold an account id.
    /// </summary>
    protected override ClanMemberRequest BuildRequest() => new() { ClanDBId = ClanDBId, MemberAccountId = ClanMemberDBId };

    protected override void Apply(ClanMemberResponse answer)
    {
        // The description arrives beside the member. It is attached here so that the message from
        // Done carries it too.
        if (answer.ClanMemberDB is ClanMemberDB member)
            member.ClanMemberDescriptionDB = answer.ClanMemberDescriptionDB;
    }

    protected override BaseMessage Done(ClanMemberResponse answer) => new ClanMemberResponseMessage(answer.ClanDB, answer.ClanMemberDB);
}
