/*
 * Fetches the resettable counters and publishes them in a message. The task keeps no copy, so
 * whoever needs the values must listen for that message.
 */
namespace Zorv.Network;

public sealed class ResetableContentResponseMessage(ResetableContentGetResponse answer) : NetworkResponseMessage
{
    public ResetableContentGetResponse response { get; } = answer;
}

/// <summary>Counters that start anew by the day or the week.</summary>
public sealed class ResetableContentNetworkTask : SessionTask<ResetableContentGetRequest, ResetableContentGetResponse>
{
    protected override ResetableContentGetRequest BuildRequest() => new();

    protected override BaseMessage Done(ResetableContentGetResponse answer) => new ResetableContentResponseMessage(answer);
}
