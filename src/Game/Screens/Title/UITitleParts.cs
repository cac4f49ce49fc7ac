/*
 * Holds three small parts of the title: the line naming the remembered login, the agreement popup
 * and an alert box. The first two read the current platform service and hand the player's choice
 * on, by an event or by calling UITitle directly. The agreement popup opens its confirm button
 * only while both boxes are ticked, and on confirming it stores the acceptance before the login
 * goes on. The alert only shows what it is given.
 */
namespace Zorv.Screens;

/// <summary>Tells which login is remembered, and offers another.</summary>
public sealed class UITitleLoginCacheAux : Behaviour
{
    [Bind] public ZorvButton loginChangeButton = null!;
    [Bind] public Label cachedLoginMethodLabel = null!;

    public event Action? LoginChangeButtonClicked;

    protected override void OnCreate() => loginChangeButton.onClick.Add(() => LoginChangeButtonClicked?.Invoke());

    /// <summary>
    /// Reads the service once and changes nothing by itself later, so it must be called again after
    /// the login changes. With no service the part is hidden and the label is emptied; an unlisted
    /// method also gives an empty label.
    /// </summary>
    public void Refresh()
    {
        var service = PlatformServiceManager.Instance.CurrentPlatformService;
        // A remembered login alone isn't enough: with no other login to change to, the whole part
        // is hidden, label included.
        SceneObject.SetActive(service is { HasCachedLogin: true, HasOtherLogins: true });
        cachedLoginMethodLabel.Text = service?.CachedLoginMethod switch
        {
            LoginMethod.Device => ScreenLooks.Localize("UI_TITLE_LOGIN_GUEST"),
            LoginMethod.MigrationCode => ScreenLooks.Localize("UI_TITLE_LOGIN_MIGRATION"),
            LoginMethod.PublisherPlatform => ScreenLooks.Localize("UI_Option_Account_Link_Pellam"),
            LoginMethod.Twitter => ScreenLooks.Localize("UI_Option_Account_Link_Twitter"),
            LoginMethod.Apple => ScreenLooks.Localize("UI_Option_Account_Link_Apple"),
            _ => "",
        };
    }
}

/// <summary>Terms of use and privacy policy, accepted once by each account on each device.</summary>
public sealed class UITitleAgreementPopup : Behaviour
{
    [Bind] public Label userAgreementContentLabel = null!;
    [Bind] public Label privacyPolicyContentLabel = null!;
    [Bind] public ZorvToggle userAgreementContentAcceptCheckBox = null!;
    [Bind] public ZorvToggle privacyPolicyContentAcceptCheckBox = null!;
    [Bind] public SceneObject userAgreementSign = null!;
    [Bind] public SceneObject privacyPolicySign = null!;
    [Bind] public ZorvButton confirmButton = null!;
    [Bind] public ZorvButton cancelButton = null!;

    /// <summary>
    /// False if either text is empty, so one loaded text doesn't count as content.
    /// </summary>
    public bool HasAgreementContent => userAgreementContentLabel.Text != "" && privacyPolicyContentLabel.Text != "";

    protected override void OnCreate()
    {
        confirmButton.onClick.Add(OnClickConfirmButton);
        cancelButton.onClick.Add(OnClickCancelButton);
        userAgreementContentAcceptCheckBox.OnChanged += (_, _) => RefreshConfirmButton();
        privacyPolicyContentAcceptCheckBox.OnChanged += (_, _) => RefreshConfirmButton();
    }

    protected override void OnEnable()
    {
        // Each showing starts unticked, so an acceptance given for an earlier account doesn't
        // carry over.
        userAgreementContentAcceptCheckBox.Value = privacyPolicyContentAcceptCheckBox.Value = false;
        // Called directly so that the signs and the button are right even if both boxes were
        // already unticked.
        RefreshConfirmButton();
    }

    private bool IsAccepted => userAgreementContentAcceptCheckBox.Value && privacyPolicyContentAcceptCheckBox.Value;

    /// <summary>The button can be pressed once both texts are accepted. What is still to accept is marked: the grey button says nothing.</summary>
    private void RefreshConfirmButton()
    {
        userAgreementSign.SetActive(!userAgreementContentAcceptCheckBox.Value);
        privacyPolicySign.SetActive(!privacyPolicyContentAcceptCheckBox.Value);
        confirmButton.isColliderEnabled = IsAccepted;
    }

    public void SetAgreementContent(string user, string privacy) =>
        (userAgreementContentLabel.Text, privacyPolicyContentLabel.Text) = (user, privacy);

    /// <summary>
    /// Finishes the agreement and goes on with the login. Without both ticks or without a service
    /// it returns early and the popup stays open.
    /// </summary>
    public void OnClickConfirmButton()
    {
        if (!IsAccepted || PlatformServiceManager.Instance.CurrentPlatformService is not PlatformService service)
            return;
        if (service.RequiredPopupAgreement)
            service.ConfirmAgreement();
        // The acceptance is saved under the service's cached uid before
        // StartLoginWithAccountCheckPellam is called, so a login that looks it up finds it.
        var accepted = DeviceSaveDataRepository.Instance.Get<AgreementStatusSaveData>();
        accepted.AddUid(service.CachedUid);
        accepted.Save();
        SceneObject.SetActive(false);
        UIManager.Instance.Get<UITitle>()?.StartLoginWithAccountCheckPellam();
    }

    /// <summary>
    /// Saves nothing, so the acceptance is still missing next time; the title's screen event is
    /// switched on again instead.
    /// </summary>
    public void OnClickCancelButton()
    {
        SceneObject.SetActive(false);
        UIManager.Instance.Get<UITitle>()?.ActivateScreenEvent(true);
    }
}

public sealed class UITitleAlertPopup : Behaviour
{
    [Bind] public Label titleLabel = null!;
    [Bind] public SceneObject messageRoot = null!;
    [Bind] public Label messageLabel = null!;
    [Bind] public SceneObject messageCautionRoot = null!;
    [Bind] public Label messageCautionLabel = null!;

    public void Set(string title, string message) => Show(title, messageLabel, message, isCaution: false);

    public void SetCaution(string title, string message) => Show(title, messageCautionLabel, message, isCaution: true);

    /// <summary>
    /// Exactly one of the two roots is active afterwards. The other label keeps its old text, which
    /// is hidden with its root.
    /// </summary>
    private void Show(string title, Label label, string message, bool isCaution)
    {
        titleLabel.Text = title;
        label.Text = message;
        messageRoot.SetActive(!isCaution);
        messageCautionRoot.SetActive(isCaution);
    }
}
