/*
 * Fetches the session and passes its connection time to the cumulative time reward, unless the
 * answer holds no session.
 */
namespace Zorv.Network;

public sealed class SessionInfoNetworkTask : SessionTask<SessionInfoRequest, SessionInfoResponse>
{
    protected override SessionInfoRequest BuildRequest() => new();

    protected override void Apply(SessionInfoResponse answer)
    {
        if (answer.SessionDB != null)
            Account.CumulativeTimeRewardInfo.SyncSessionInfo(answer.SessionDB.ConnectionTime);
    }
}
