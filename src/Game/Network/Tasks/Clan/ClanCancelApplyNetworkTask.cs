/*
 * Withdraws the application to a club; the local state is updated without data from the answer.
 */
namespace Zorv.Network;

public sealed class ClanCancelApplyNetworkTask : SessionTask<ClanCancelApplyRequest, ClanCancelApplyResponse>
{
    protected override ClanCancelApplyRequest BuildRequest() => new();

    protected override void Apply(ClanCancelApplyResponse answer) => ClanInfoObject.ClanCancelApplySync();
}
