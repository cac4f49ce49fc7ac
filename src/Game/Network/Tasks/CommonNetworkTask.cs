/*
 * Sends a packet of any type and passes the typed answer to a callback, so that a call needs no
 * task class of its own. InitCommon has to run before the task is sent, since both sending and
 * answering go through taskInfo.
 */
using System.Collections;

namespace Zorv.Network;

/// <summary>What a common task sends, and where the answer goes.</summary>
public interface ICommonNetworkTaskInfo
{
    public RequestPacket Request { get; }

    public bool HandleMessage(CommonNetworkTask task, (Protocol Protocol, string Packet) answer);
}

/// <summary>Sends any packet and hands the answer to a callback.</summary>
public sealed class CommonNetworkTask : SessionTask
{
    private ICommonNetworkTaskInfo taskInfo = null!;

    /// <summary>
    /// The packet types are known here alone. The nested generic class keeps them, while the task
    /// sees just the plain interface.
    /// </summary>
    public void InitCommon<T, W>(T request, Action<W>? onResponse) where T : RequestPacket where W : ResponsePacket =>
        taskInfo = new CommonNetworkTaskInfo<T, W>(request, onResponse);

    protected override IEnumerator ProcessSession() => Run(taskInfo.Request);

    protected override bool HandleMessage(Protocol protocol, string strMessage, byte[]? bytes) =>
        taskInfo.HandleMessage(this, NetworkService.ParseReceivedString(strMessage));

    private sealed class CommonNetworkTaskInfo<T, W>(T requestPacket, Action<W>? onResponse)
        : ICommonNetworkTaskInfo where T : RequestPacket where W : ResponsePacket
    {
        public RequestPacket Request => requestPacket;

        public bool HandleMessage(CommonNetworkTask task, (Protocol Protocol, string Packet) answer)
        {
            // An answer counts as the expected one if its protocol equals that of the request. Any
            // other protocol is treated as an error packet, and the callback is not called.
            if (answer.Protocol == requestPacket.Protocol)
                onResponse?.Invoke(task.Deserialize<W>(answer.Packet));
            else
                task.HandleWebAPIError(answer.Protocol, answer.Packet, true);
            // The message counts as handled in both cases.
            return true;
        }
    }
}
