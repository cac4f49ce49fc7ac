/*
 * Changes the grade of a club member, named by account id. Listeners get the whole answer, while
 * the account takes over just the player's own membership.
 */
namespace Zorv.Network;

public sealed class ClanConferResponseMessage(ClanConferResponse response)
    : AnswerMessage<ClanConferResponse>(WebAPIErrorCode.None, response);

/// <summary>Gives a member another rank in the club. A president that gives away the rank loses it.</summary>
public sealed class ClanConferNetworkTask : SessionTask<ClanConferRequest, ClanConferResponse>
{
    public long ClanConferMemberAccountId { get; set; }

    public ClanSocialGrade ClanConferConferingGrade { get; set; }

    protected override ClanConferRequest BuildRequest() =>
        new() { MemberAccountId = ClanConferMemberAccountId, ConferingGrade = ClanConferConferingGrade };

    protected override void Apply(ClanConferResponse answer)
    {
        // Runs only when the answer includes the player's own entry; without it the stored
        // membership stays as it was.
        if (answer.AccountClanMemberDB is ClanMemberDB self)
            Account.ClanInfoObject.ClanConferSync(self);
    }

    protected override BaseMessage Done(ClanConferResponse answer) => new ClanConferResponseMessage(answer);
}
