/*
 * Signs the player in by guest account, mail, Twitter, Apple or migration code. ResetInputState
 * shows the choices that the current platform service offers and fits the card to them. Choices
 * other than guest pass through Warn, which may ask first; mail and migration code then collect
 * two strings before PlatformLoginWithParams makes the login call. The service is looked up afresh
 * at each use and may be null, so each path copes with that. A login that starts well leaves the
 * title's wait running; this class ends it only on failure.
 */
namespace Zorv.Screens;

/// <summary>The ways to sign in. Each ends in one call of the platform service, whose answer reaches the title.</summary>
public sealed class UITitleLoginGroup : Behaviour
{
    private const int CardHeight = 194, RowHeight = 186;

    [Bind] public SceneObject platformLoginGroup = null!;
    [Bind] public Flow choices = null!;
    [Bind] public ZorvButton platformLoginGroupCloseButton = null!;
    [Bind(Optional = true)] public ZorvButton? appleLoginButton;
    [Bind] public ZorvButton pellamLoginButton = null!;
    [Bind] public ZorvButton twitterLoginButton = null!;
    [Bind] public ZorvButton guestLoginButton = null!;
    [Bind] public SceneObject guestLoginDisableRoot = null!;
    [Bind] public ZorvButton migrationCodeLoginOpenButton = null!;
    [Bind] public SceneObject migrationCodeLoginGroup = null!;
    [Bind] public ZorvButton migrationCodeLoginGroupCloseButton = null!;
    [Bind] public TextInput uidInput = null!;
    [Bind] public TextInput migrationCodeInput = null!;
    [Bind] public ZorvButton migrationCodeLoginButton = null!;
    [Bind] public ZorvButton migrationCodeLoginCancelButton = null!;

    private static PlatformService? Service => PlatformServiceManager.Instance.CurrentPlatformService;

    protected override void OnCreate()
    {
        platformLoginGroupCloseButton.onClick.Add(OnClickPlatformLoginGroupCloseButton);
        guestLoginButton.onClick.Add(OnClickGuestLoginButton);
        pellamLoginButton.onClick.Add(OnClickPellamLoginButton);
        twitterLoginButton.onClick.Add(OnClickTwitterLoginButton);
        migrationCodeLoginOpenButton.onClick.Add(OnClickMigrationCodeLoginOpenButton);
        migrationCodeLoginGroupCloseButton.onClick.Add(HideMigration);
        migrationCodeLoginCancelButton.onClick.Add(HideMigration);
        migrationCodeLoginButton.onClick.Add(OnClickMigrationCodeLoginButton);
        // Not every layout binds this button. The method returns here without it, so handlers for
        // the other buttons have to be added above this point.
        if (appleLoginButton == null)
            return;
        appleLoginButton.onClick.Add(OnClickAppleLoginButton);
        appleLoginButton.SceneObject.SetActive(Service is PlatformService service && service.IsAppleSignInAvailable());
    }

    /// <summary>
    /// Puts the group back to its first state, with the migration panel closed. Call it again when
    /// the service or its remembered login changes, since nothing here listens for that.
    /// </summary>
    public void ResetInputState()
    {
        platformLoginGroup.SetActive(true);
        // Only a plain false hides the button. With no service the comparison is null != false,
        // which is true, so the choice stays visible and a press ends in the failure message from
        // Warn.
        pellamLoginButton.SceneObject.SetActive(Service?.IsAvailable(LoginMethod.PublisherPlatform) != false);
        twitterLoginButton.SceneObject.SetActive(Service?.IsAvailable(LoginMethod.Twitter) != false);
        migrationCodeLoginOpenButton.SceneObject.SetActive(Service?.IsAvailable(LoginMethod.MigrationCode) != false);
        // A guest would get no other account this way.
        var canBeGuest = Service is { HasCachedLogin: false };
        // Unlike the choices above, the guest button needs a service: with none, the pattern
        // doesn't match and the disabled look is shown instead.
        guestLoginDisableRoot.SetActive(!canBeGuest);
        guestLoginButton.SceneObject.SetActive(canBeGuest);
        // This counts active buttons, so it has to come after the visibility of each choice is
        // set.
        FitChoices();
        HideMigration();
    }

    /// <summary>The card is as high as what can be chosen.</summary>
    private void FitChoices()
    {
        // Three active children give 194 + 3 * 186 = 752. ActiveSelf is read rather than the state
        // in the hierarchy, so the count is right even while a parent is hidden.
        var rows = 0;
        for (var i = 0; i < choices.Transform.ChildCount; i++)
            rows += choices.Transform.GetChild(i).SceneObject.ActiveSelf ? 1 : 0;
        platformLoginGroup.GetComponent<Widget>()!.Height = CardHeight + rows * RowHeight;
        choices.Arrange();
    }

    private void HideMigration() => migrationCodeLoginGroup.SetActive(false);

    /// <summary>
    /// Goes back one step at a time: an open migration panel closes first, and only the next call
    /// closes the whole group.
    /// </summary>
    public void Cancel()
    {
        if (migrationCodeLoginGroup.ActiveSelf)
            HideMigration();
        else
            OnClickPlatformLoginGroupCloseButton();
    }

    public void OnClickPlatformLoginGroupCloseButton()
    {
        SceneObject.SetActive(false);
        UIManager.Instance.Get<UITitle>()?.ActivateScreenEvent(true);
    }

    /// <summary>A guest's account could be lost with the change, so the player is asked.</summary>
    private static void Warn(Action next)
    {
        // Three outcomes: no service shows the failure and drops next, a remembered guest login
        // runs next only from the popup's OK, and any other state runs next at once.
        if (Service is not PlatformService service)
            UITitle.ShowFailure();
        else if (service is { HasCachedLogin: true, CachedLoginMethod: LoginMethod.Device })
            UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
                popup.InitializeOkCancelWithKey("POPUP_TITLE_NOTICE", "POPUP_LOGIN_WARNING", "BUTTON_OK", "BUTTON_CANCEL", next, null,
                    true));
        else
            next();
    }

    public void OnClickGuestLoginButton() => PlatformLoginWithParams(LoginMethod.Device, null);

    public void OnClickAppleLoginButton() => Warn(() => PlatformLoginWithParams(LoginMethod.Apple, null));

    public void OnClickTwitterLoginButton() => Warn(() => PlatformLoginWithParams(LoginMethod.Twitter, null));

    public void OnClickPellamLoginButton() =>
        Warn(() => UIManager.Instance.OpenAsync<UIPopup_MailLogin>(popup => popup.Initialize(OnMailLoginConfirm)));

    private void OnMailLoginConfirm(string mailAddress, string verificationCode) =>
        PlatformLoginWithParams(LoginMethod.PublisherPlatform, [mailAddress, verificationCode]);

    public void OnClickMigrationCodeLoginOpenButton()
    {
        // The fields are emptied before the question, so old input is gone even if the player then
        // cancels.
        uidInput.Value = migrationCodeInput.Value = "";
        Warn(() => migrationCodeLoginGroup.SetActive(true));
    }

    /// <summary>
    /// Both fields must hold something, or only a message appears and no login is tried. The
    /// service gets the code first and the uid second, the reverse of the order on screen.
    /// </summary>
    public void OnClickMigrationCodeLoginButton()
    {
        if (uidInput.Value == "" || migrationCodeInput.Value == "")
            UIManager.Instance.OpenAsync<UIPopup_System>(static popup => popup.InitializeWithKey("MigrationCodeLoginFailed", null));
        else
            PlatformLoginWithParams(LoginMethod.MigrationCode, [migrationCodeInput.Value, uidInput.Value]);
    }

    public void PlatformLoginWithParams(LoginMethod loginMethod, string[]? arguments)
    {
        if (Service is not PlatformService service)
        {
            UITitle.ShowFailure();
            return;
        }
        UITitle.BeginWait();
        try
        {
            // EndWait runs here only when the result is refused; on success the wait outlives this
            // method. An exception is logged, ends the wait too and shows the failure, so the
            // title isn't left waiting.
            if (!PlatformServiceHelper.CheckResult(service.Login(loginMethod, arguments)))
                UITitle.EndWait();
        }
        catch (Exception error)
        {
            Log.Error($"The login with {loginMethod}", error);
            UITitle.EndWait();
            UITitle.ShowFailure();
        }
    }

    protected override void OnDisable()
    {
        // The mail popup is opened apart from this group, so it would stay open after the group is
        // hidden. IsAlive is asked first because this can also run when the manager is already
        // gone.
        if (UIManager.IsAlive)
            UIManager.Instance.Close<UIPopup_MailLogin>();
    }
}
