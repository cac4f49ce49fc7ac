using System.Collections;

namespace Zorv.Network;

public sealed class NetworkTimeSyncMessage : NetworkResponseMessage;

/// <summary>Sets the game's clock by the server's, less the way that the answer took.</summary>
public sealed class NetworkTimeSyncTask : SessionTask
{
    private float reqTime;
    private bool isAnswered;

    public override bool IsAnswered => isAnswered;

    /// <summary>The way is measured from the moment at which the call leaves the queue.</summary>
    protected override IEnumerator ProcessSession() => Run(new NetworkTimeSyncRequest(), () => reqTime = Time.UnscaledNow);

    protected override bool HandleMessage(Protocol protocol, string strMessage, byte[]? bytes)
    {
        var (answered, packet) = NetworkService.ParseReceivedString(strMessage);
        if (answered != Protocol.NetworkTime_Sync)
        {
            HandleWebAPIError(answered, packet, true);
            return true;
        }
        var answer = Deserialize<NetworkTimeSyncResponse>(packet);
        var elapsed = (long)((Time.UnscaledNow - reqTime) * TimeService.TicksInASecond);
        ClientTimeWatch.Instance.SyncServerDateTimeByTick(answer.EchoSendTick, (answer.ReceiveTick + elapsed - answer.EchoSendTick) / 2);
        isAnswered = true;
        MessagingSystem.Instance.TriggerMessage(new NetworkTimeSyncMessage());
        return true;
    }
}
