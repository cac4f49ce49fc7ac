/*
 * Fetches the applicants of the club from a given offset. Nothing is stored in the account, so the
 * message is where listeners get the list, which can be null.
 */
namespace Zorv.Network;

public sealed class ClanApplicatListResponseMessage(List<ClanMemberDB>? applicants) : NetworkResponseMessage
{
    public List<ClanMemberDB>? ClanApplicatDBs { get; } = applicants;
}

/// <summary>The players that want to join.</summary>
public sealed class ClanApplicatListNetworkTask : SessionTask<ClanApplicantRequest, ClanApplicantResponse>
{
    public long PageOffSet { get; set; }

    protected override ClanApplicantRequest BuildRequest() => new() { OffSet = PageOffSet };

    protected override BaseMessage Done(ClanApplicantResponse answer) => new ClanApplicatListResponseMessage(answer.ClanMemberDBs);
}
