/*
 * Answers an application to the club: the applicant's account id and the decision go out together,
 * and the returned club and member are synced into ClanInfoObject whichever way the decision went.
 */
namespace Zorv.Network;

public sealed class ClanPermitNetworkTask : SessionTask<ClanPermitRequest, ClanPermitResponse>
{
    public long ClanPermitApplicantAccountId { get; set; }

    /// <summary>False sends the applicant away.</summary>
    public bool IsClanPermitPerMit { get; set; }

    protected override ClanPermitRequest BuildRequest() =>
        new() { ApplicantAccountId = ClanPermitApplicantAccountId, IsPerMit = IsClanPermitPerMit };

    protected override void Apply(ClanPermitResponse answer) => ClanInfoObject.ClanPermitSync(answer.ClanDB, answer.ClanMemberDB);
}
