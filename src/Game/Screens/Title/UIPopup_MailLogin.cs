/*
 * Collects a mail address and a verification code and hands both to the callback given to
 * Initialize. The input lines steer the buttons: each button has a disabled twin, and one of the
 * two is shown. The code is requested from the platform service, whose answer arrives as an event
 * and ends the wait that the request began. The callback is dropped when the popup is disabled, so
 * every opening needs its own Initialize.
 */
namespace Zorv.Screens;

/// <summary>Asks for a mail address and the code that was sent there.</summary>
public sealed class UIPopup_MailLogin : PlatformPopup
{
    [Bind] public TextInput mailAddressInput = null!;
    [Bind] public ZorvButton reqVerificationCodeButton = null!;
    [Bind] public SceneObject reqVerificationCodeDisable = null!;
    [Bind] public TextInput verificationCodeInput = null!;
    [Bind] public ZorvButton confirmButton = null!;
    [Bind] public SceneObject confirmDisable = null!;

    private Action<string, string>? confirmCallback;

    public void Initialize(Action<string, string> onConfirm) => confirmCallback = onConfirm;

    protected override void OnCreate()
    {
        base.OnCreate();
        mailAddressInput.OnChange.Add(OnChangeMailAddress);
        verificationCodeInput.OnChange.Add(OnChangeVerificationCode);
        reqVerificationCodeButton.onClick.Add(RequestVerificationCode);
        confirmButton.onClick.Add(Confirm);
    }

    protected override void Listen(PlatformService service) =>
        service.RequestVerificationCodeResponded += OnRequestVerificationCodeResponded;

    protected override void Ignore(PlatformService service) =>
        service.RequestVerificationCodeResponded -= OnRequestVerificationCodeResponded;

    protected override void OnEnable()
    {
        base.OnEnable();
        mailAddressInput.Value = verificationCodeInput.Value = "";
        // Called by hand so that the buttons fit the emptied lines from the start, whatever the
        // assignment itself reports.
        OnChangeMailAddress();
        OnChangeVerificationCode();
    }

    protected override void OnDisable()
    {
        confirmCallback = null;
        base.OnDisable();
    }

    private void OnChangeMailAddress()
    {
        var canAsk = mailAddressInput.Value != "";
        reqVerificationCodeButton.SceneObject.SetActive(canAsk);
        reqVerificationCodeDisable.SetActive(!canAsk);
    }

    private void OnChangeVerificationCode()
    {
        var canConfirm = mailAddressInput.Value != "" && verificationCodeInput.Value != "";
        confirmButton.SceneObject.SetActive(canConfirm);
        confirmDisable.SetActive(!canConfirm);
    }

    private void RequestVerificationCode()
    {
        if (mailAddressInput.Value == "")
            return;
        UITitle.BeginWait();
        try
        {
            // A good result leaves the wait on, since the answer is still to come and
            // OnRequestVerificationCodeResponded ends it. A missing service throws here and ends
            // in the catch like any other error.
            if (!PlatformServiceHelper.CheckResult(Service!.RequestVerificationCode(mailAddressInput.Value)))
                UITitle.EndWait();
        }
        catch (Exception error)
        {
            Log.Error("The request of a verification code", error);
            UITitle.EndWait();
            UITitle.ShowFailure();
        }
    }

    private void OnRequestVerificationCodeResponded(RetRequestVerificationCode ret)
    {
        UITitle.EndWait();
        if (PlatformServiceHelper.CheckResult(ret.RESULT_CODE))
            UIManager.Instance.OpenAsync<UIPopup_System>(static popup =>
                popup.InitializeWithKey("Alert_Send_VerificationCode_Success", null));
    }

    private void Confirm()
    {
        // Checks both lines itself rather than relying on the button's state. The popup stays
        // open: UITitle closes it after a successful login, so a refused code can be typed again.
        if (mailAddressInput.Value != "" && verificationCodeInput.Value != "")
            confirmCallback?.Invoke(mailAddressInput.Value, verificationCodeInput.Value);
    }
}
