using System.Collections;

namespace Zorv.Network;

/// <summary>Fetches the server's notices and shows them.</summary>
public sealed class ToastListNetworkTask : SessionTask
{
    private const ServerNotificationFlag flagsToExclude = ServerNotificationFlag.NewToastDetected;

    protected override IEnumerator ProcessSession() => Run(new ToastListRequest());

    protected override bool HandleMessage(Protocol protocol, string strMessage, byte[]? bytes)
    {
        var (answered, packet) = NetworkService.ParseReceivedString(strMessage);
        if (answered == Protocol.Toast_List)
        {
            TaskManager.Instance.GetTask<ToastTask>()?.ShowToast(Deserialize<ToastListResponse>(packet, flagsToExclude).ToastDBs);
            NotificationFlag &= ~flagsToExclude;
        }
        else
            HandleWebAPIError(answered, packet, true);
        return true;
    }
}
