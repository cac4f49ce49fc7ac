/*
 * Holds separate popups around the account: gem totals, versions, coupon entry, moving the account
 * and deleting it. They share no state, and each refills its fields in OnOpened, so a popup opened
 * again starts afresh. The migration and deletion popups build on PlatformPopup and override
 * Listen and Ignore to attach and detach their answer handlers. Server calls go out from button
 * clicks, and their results come back later as messages or service events.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>How many gems were given and how many were bought.</summary>
public sealed class UIPopup_GemState : UIBase
{
    [Bind] public Label gemTotalLabel = null!, gemFreeLabel = null!, gemPaidLabel = null!;

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        // Before a snapshot exists both amounts count as 0, so the labels show 0 instead of
        // failing.
        var owned = ZorvAccount.Instance.CurrentCurrencySnapshot;
        var (free, paid) = (owned?.GetValue(CurrencyTypes.GemBonus) ?? 0, owned?.GetValue(CurrencyTypes.GemPaid) ?? 0);
        gemTotalLabel.Text = (free + paid).ToString("N0", CultureInfo.InvariantCulture);
        gemFreeLabel.Text = free.ToString("N0", CultureInfo.InvariantCulture);
        gemPaidLabel.Text = paid.ToString("N0", CultureInfo.InvariantCulture);
    }

    public override void Sample() => SampleAccount.Fill();
}

/// <summary>
/// Shows the client's version, and the server's in debug builds alone; elsewhere the server's row
/// is hidden and its text left empty.
/// </summary>
public sealed class UIPopup_ClientVersion : UIBase
{
    [Bind] public Label clientVersionLabel = null!, serverVersionLabel = null!;
    [Bind] public SceneObject serverLabelRoot = null!;

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        serverLabelRoot.SetActive(GameMain.IsDebugBuild);
        clientVersionLabel.Text = GameMain.ClientInfo;
        serverVersionLabel.Text = GameMain.IsDebugBuild ? GameMain.ServerInfo : "";
    }
}

/// <summary>A code that brings something by mail.</summary>
public sealed class UIPopup_Coupon : UIBase
{
    [Bind] public TextInput couponInput = null!;
    [Bind] public ZorvButton okButton = null!;

    protected override void OnCreate()
    {
        base.OnCreate();
        okButton.onClick.Add(OnClickRequestUseCouponButton);
        // The success notice depends on the response message and not on the click, so it appears
        // when the answer has arrived.
        this.Hear<UseCouponResponseMessage>(static _ =>
            UIManager.Instance.OpenAsync<UIPopup_System>(static popup =>
                popup.InitializeWithKey("UI_MAILBOX_COUPON_REWARD_MESSAGE_NORMAL", null)));
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        couponInput.Value = "";
    }

    private void OnClickRequestUseCouponButton()
    {
        // An empty field sends nothing. Other input goes out as typed, without trimming.
        if (couponInput.Value == "")
            return;
        NetworkTaskManager.Send(new UseCouponNetworkTask { CouponSerial = couponInput.Value });
    }
}

/// <summary>A code with which the account can be taken to another device.</summary>
public sealed class UIPopup_AccountMigration : PlatformPopup
{
    [Bind] public ZorvButton copyUserIdButton = null!, copyCodeButton = null!, generateCodeButton = null!;
    [Bind] public Label puidLabel = null!, migrationCodeLabel = null!;
    [Bind] public SceneObject migrationCodeEnableGroup = null!, migrationCodeDisableGroup = null!;

    protected override void OnCreate()
    {
        base.OnCreate();
        // Service may be null, in which case the copy buttons do nothing. What is copied is the
        // label's text, so the labels must hold the bare id and code without decoration.
        copyUserIdButton.onClick.Add(() => Service?.CopyToClipboard(puidLabel.Text));
        copyCodeButton.onClick.Add(() => Service?.CopyToClipboard(migrationCodeLabel.Text));
        generateCodeButton.onClick.Add(static () => UIPopup_AccountSettings.Call(static service => service.RequestMigrationCode()));
    }

    /// <summary>
    /// Must name the same handler as Ignore; otherwise the handler would stay attached and answer
    /// for a popup that is gone.
    /// </summary>
    protected override void Listen(PlatformService service) => service.RequestMigrationCodeResponded += OnRequestMigrationCodeResponded;

    protected override void Ignore(PlatformService service) => service.RequestMigrationCodeResponded -= OnRequestMigrationCodeResponded;

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        puidLabel.Text = Service?.CachedUid ?? "";
        // Shows a code that is already cached, so reopening the popup does not request a new one.
        Show(Service?.CachedMigrationCode ?? "");
    }

    private void Show(string code)
    {
        migrationCodeLabel.Text = code;
        // An empty code is the sign for none, and exactly one of the two groups is visible.
        migrationCodeEnableGroup.SetActive(code != "");
        migrationCodeDisableGroup.SetActive(code == "");
    }

    private void OnRequestMigrationCodeResponded(RetRequestMigrationCode answer)
    {
        // The wait ends before the result is examined, so a refusal also releases the screen. The
        // code shown before then stays.
        UITitle.EndWait();
        if (PlatformServiceHelper.CheckResult(answer.RESULT_CODE))
            Show(answer.MIGRATION_CODE);
    }
}

/// <summary>Deletes the account once the player has typed that he means it.</summary>
public sealed class UIPopup_AccountDelete : PlatformPopup
{
    [Bind] public TextInput confirmTextInput = null!;
    [Bind] public Label confirmTextLabel = null!;
    [Bind] public ZorvButton cancelButton = null!, okButton = null!;

    protected override void OnCreate()
    {
        base.OnCreate();
        cancelButton.onClick.Add(OnBack);
        okButton.onClick.Add(OnClickOkButton);
        // Second step of the deletion: the click has the game's token invalidated, and the
        // platform's account is deleted after that answer. OnDeleteAccountResponded is the last
        // step.
        this.Hear<AccountInvalidateTokenResponseMessage>(static _ =>
            UIPopup_AccountSettings.Call(static service => service.DeleteAccount()));
    }

    protected override void Listen(PlatformService service) => service.DeleteAccountResponded += OnDeleteAccountResponded;

    protected override void Ignore(PlatformService service) => service.DeleteAccountResponded -= OnDeleteAccountResponded;

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        confirmTextInput.Value = "";
    }

    /// <summary>An empty phrase never passes, whatever the texts hold.</summary>
    private void OnClickOkButton()
    {
        // Tested before the token is invalidated, since without the service the deletion could not
        // follow and the session would be ended for nothing.
        if (Service == null)
            return;
        // The comparison is exact, so a different case or an extra space opens the notice about
        // the wrong text.
        if (confirmTextInput.Value.Length > 0 && confirmTextInput.Value == confirmTextLabel.Text)
            NetworkTaskManager.Send<AccountInvalidateTokenNetworkTask>();
        else
            UIManager.Instance.OpenAsync<UIPopup_System>(static popup => popup.InitializeWithKey("AccountDeleteFailByWrongText", null));
    }

    /// <summary>The game's session has ended by now: also a refusal leads to the title.</summary>
    private static void OnDeleteAccountResponded(RetDeleteAccount answer)
    {
        UITitle.EndWait();
        if (answer.RESULT_CODE != 0)
        {
            // The message is built before the popup opens and joins the general text with the one
            // for the result code on a second line. Closing it runs the same Logout as success
            // does.
            var message = $"{ScreenLooks.Localize("PellamRequestFail")}\n({((ResultCodePellam)answer.RESULT_CODE).ToErrorMessage()})";
            UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.Initialize(message, AssetHost.Logout));
            return;
        }
        // The stored agreement is removed after a successful deletion, for this uid alone; Save is
        // needed to write the change back. Without a cached uid there is no entry to look for, and
        // the success popup still follows.
        if (Service?.CachedUid is { Length: > 0 } uid)
        {
            var agreed = DeviceSaveDataRepository.Instance.Get<AgreementStatusSaveData>();
            agreed.RemoveUid(uid);
            agreed.Save();
        }
        UIManager.Instance.OpenAsync<UIPopup_System>(static popup =>
            popup.InitializeWithKey("UI_Option_Account_Delete_Popup_Success", AssetHost.Logout));
    }
}
