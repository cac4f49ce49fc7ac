namespace Zorv.Network;

/// <summary>Fetches the server's notices and shows them.</summary>
public sealed class ToastListNetworkTask : SessionTask<ToastListRequest, ToastListResponse>
{
    protected override ServerNotificationFlag ExcludedFlags => ServerNotificationFlag.NewToastDetected;

    protected override ToastListRequest BuildRequest() => new();

    protected override void Apply(ToastListResponse answer)
    {
        TaskManager.Instance.GetTask<ToastTask>()?.ShowToast(answer.ToastDBs);
        NotificationFlag &= ~ServerNotificationFlag.NewToastDetected;
    }
}
