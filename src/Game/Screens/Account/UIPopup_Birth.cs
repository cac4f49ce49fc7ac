/*
 * Takes the birth date in two steps and sends it to the platform. The OK button copies the typed
 * text into a confirmation, whose own OK sends it through UIPopup_AccountSettings.Call. The answer
 * comes to OnSetBirthResponded, which ends the wait, stores the date and tells the other screens.
 */
namespace Zorv.Screens;

/// <summary>The player's birth date is stored.</summary>
public sealed class SetBirthMessage : BaseMessage;

/// <summary>Asks for the birth date, which is told once.</summary>
public sealed class UIPopup_Birth : PlatformPopup
{
    [Bind] public TextInput birthInput = null!;
    [Bind] public ZorvButton okButton = null!, confirmOkButton = null!, confirmCancelButton = null!;
    [Bind] public SceneObject confirmPopup = null!;
    [Bind] public Label confirmBirthLabel = null!;

    protected override void OnCreate()
    {
        base.OnCreate();
        okButton.onClick.Add(OnClickOkButton);
        confirmOkButton.onClick.Add(() =>
        {
            // After a refusal another date may be tried.
            confirmPopup.SetActive(false);
            // The confirmation covers the input, so the value read here is the one she was shown.
            UIPopup_AccountSettings.Call(service => service.SetBirth(birthInput.Value));
        });
        confirmCancelButton.onClick.Add(() => confirmPopup.SetActive(false));
    }

    protected override void Listen(PlatformService service) => service.SetBirthResponded += OnSetBirthResponded;

    protected override void Ignore(PlatformService service) => service.SetBirthResponded -= OnSetBirthResponded;

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        confirmPopup.SetActive(false);
        // The popup may be opened again, so the text of the last time is cleared.
        birthInput.Value = "";
    }

    private void OnClickOkButton()
    {
        if (birthInput.Value == "")
            return;
        confirmBirthLabel.Text = birthInput.Value;
        confirmPopup.SetActive(true);
    }

    private void OnSetBirthResponded(RetSetBirth answer)
    {
        UITitle.EndWait();
        if (!PlatformServiceHelper.CheckResult(answer.RESULT_CODE))
            return;
        // The date from the answer is stored before the message goes out, because those who hear
        // it read the date from the account. This popup closes only when the notice is confirmed.
        ZorvAccount.Instance.AccountBillingInfo.Birth = answer.BIRTH;
        MessagingSystem.Instance.TriggerMessage(new SetBirthMessage());
        UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
            popup.InitializeWithKey("UI_POPUP_BIRTH_CONFIRM_TEXT", () => UIManager.Instance.Close(this)));
    }

    public override void OnBack()
    {
        // Back leaves the confirmation first and the popup only at the next press.
        if (confirmPopup.ActiveInHierarchy)
            confirmPopup.SetActive(false);
        else
            base.OnBack();
    }
}
