using System.Globalization;

namespace Zorv.Screens;

/// <summary>The player's place in the queue before the servers, as one answer gave it.</summary>
public sealed class ServerWaitingState(long waitingNumber)
{
    public const float RETRY_THRESHOLD_SEC = 5;

    public float waitingStartSec { get; } = Time.UnscaledNow;

    public long WaitingNumber => waitingNumber;

    public bool CheckRetryAvailable() => Time.UnscaledNow - waitingStartSec >= RETRY_THRESHOLD_SEC;
}

/// <summary>Shows the place in the queue, and asks for the new one every few seconds.</summary>
public sealed class UIPopup_ServerWaitingConnection : UIBase
{
    private const long LargestNumber = 999999;

    [Bind] public ZorvButton closeButton = null!;
    [Bind] public Label waitingNumberLabel = null!;
    [Bind] public ZorvButton cancelButton = null!;

    /// <summary>Null while a question is under way.</summary>
    private ServerWaitingState? serverWaitingState;

    protected override void OnCreate()
    {
        base.OnCreate();
        closeButton.onClick.Set(CancelServerWaiting);
        cancelButton.onClick.Add(CancelServerWaiting);
    }

    public void SetData(ServerWaitingState? state)
    {
        serverWaitingState = state;
        waitingNumberLabel.Text = state?.WaitingNumber switch
        {
            null or < 1 => "-",
            > LargestNumber => $"{LargestNumber}+",
            var number => number.Value.ToString(CultureInfo.InvariantCulture),
        };
    }

    protected override void Update()
    {
        if (serverWaitingState?.CheckRetryAvailable() != true)
            return;
        serverWaitingState = null;
        TaskManager.Instance.GetTask<LoginTask>()?.RetryLoginWithAccountCheckPellam();
    }

    /// <summary>The place is kept for the next tap on the title.</summary>
    public void CancelServerWaiting()
    {
        TaskManager.Instance.GetTask<LoginTask>()?.CancelWaiting();
        UIManager.Instance.Close(this);
        UIManager.Instance.Get<UITitle>()?.ActivateScreenEvent(true);
    }

    public override void OnAndroidBackButton() => CancelServerWaiting();

    public override void SampleOpened() => SetData(new(1204));
}
