namespace Zorv.Network;

public sealed class SessionInfoNetworkTask : SessionTask<SessionInfoRequest, SessionInfoResponse>
{
    protected override SessionInfoRequest BuildRequest() => new();
}
