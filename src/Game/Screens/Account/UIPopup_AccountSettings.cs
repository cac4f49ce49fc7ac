/*
 * Offers the account's links, legal texts, survey, help, logout and deletion, and carries the
 * shared way of calling the publisher. A press usually passes through WithService, which tells the
 * player when there is no platform service. Requests then go through Call, which begins a wait;
 * the matching Responded handler, attached in Listen, ends it and shows the result. A link change
 * runs from a row's event through ChangeLink to bind or unbind, and EndLink closes it. Legal texts
 * pass through the static wantedAgreement, since the answer doesn't say which one was asked for.
 */
using System.Globalization;
using Newtonsoft.Json;

namespace Zorv.Screens;

/// <summary>What belongs to the account itself: its links, its papers, help, and the ways out.</summary>
public sealed class UIPopup_AccountSettings : PlatformPopup
{
    [Bind] public ScrollView scrollView = null!;
    [Bind]
    public ZorvButton gemStateButton = null!, serviceCenterButton = null!, clientVersionButton = null!, couponButton = null!,
        accountMigrationButton = null!, logoutButton = null!;
    [Bind]
    public ZorvButton termsOfServiceButton = null!, privacyPolicyButton = null!, fundSettlementButton = null!,
        specificCommerceButton = null!, accountDeleteButton = null!;
    [Bind] public AccountLinkController[] accountLinkControllerList = [];
    [Bind] public Flow links = null!;
    [Bind] public Grid ways = null!;
    [Bind] public ZorvButton surveyButton = null!, birthInputButton = null!, friendSearchExposureButton = null!;
    [Bind] public SceneObject birthInputActive = null!, birthInputInactive = null!;
    [Bind] public Label birthLabel = null!;
    [Bind] public SceneObject surveyButtonDisableRoot = null!;

    /// <summary>Shown when the publisher has answered.</summary>
    private static UIPopup_TermServiceInfo.AgreementType wantedAgreement;

    protected override void OnCreate()
    {
        base.OnCreate();
        gemStateButton.onClick.Add(static () => UIManager.Instance.OpenAsync<UIPopup_GemState>());
        clientVersionButton.onClick.Add(static () => UIManager.Instance.OpenAsync<UIPopup_ClientVersion>());
        couponButton.onClick.Add(static () => UIManager.Instance.OpenAsync<UIPopup_Coupon>());
        // The popups for migration, deletion and the birth date work with the platform service, so
        // without one the player gets the notice instead of a popup that can't act.
        accountMigrationButton.onClick.Add(() => WithService(static _ => UIManager.Instance.OpenAsync<UIPopup_AccountMigration>()));
        accountDeleteButton.onClick.Add(() => WithService(static _ => UIManager.Instance.OpenAsync<UIPopup_AccountDelete>()));
        birthInputButton.onClick.Add(() => WithService(static _ => UIManager.Instance.OpenAsync<UIPopup_Birth>()));
        friendSearchExposureButton.onClick.Add(static () => UIManager.Instance.OpenAsync<UIPopup_SearchExposure>());
        // UIPopup_Birth sends this after it has stored the date, so RefreshBirth already finds the
        // new one.
        this.Hear<SetBirthMessage>(_ => RefreshBirth());
        serviceCenterButton.onClick.Add(OnClickServiceCenter);
        logoutButton.onClick.Add(OnClickLogout);
        surveyButton.onClick.Add(() => WithService(ShowSurvey));
        termsOfServiceButton.onClick.Add(() => WithService(_ => ShowAgreement(UIPopup_TermServiceInfo.AgreementType.UserAgreement)));
        privacyPolicyButton.onClick.Add(() => WithService(_ => ShowAgreement(UIPopup_TermServiceInfo.AgreementType.PrivacyPolicy)));
        // These two aren't asked of the publisher, so they open without a service and without a
        // wait.
        fundSettlementButton.onClick.Add(static () => ShowText(UIPopup_TermServiceInfo.AgreementType.FundSettlement));
        specificCommerceButton.onClick.Add(static () => ShowText(UIPopup_TermServiceInfo.AgreementType.SpecificCommerce));
        // A row only reports the press. Whether it means linking or unlinking is settled in
        // ChangeLink, from the row's Linked.
        foreach (var row in accountLinkControllerList)
            row.LinkStateChangeRequested += ChangeLink;
    }

    /// <summary>
    /// Each handler here ends the wait that Call began. A new request sent through Call needs such
    /// a handler too, or the input stays blocked after a call that went through.
    /// </summary>
    protected override void Listen(PlatformService service)
    {
        service.BindAccountResponded += OnBindAccountResponded;
        service.UnbindAccountResponded += OnUnbindAccountResponded;
        service.RequestAgreementResponded += OnRequestAgreementResponded;
    }

    protected override void Ignore(PlatformService service)
    {
        service.BindAccountResponded -= OnBindAccountResponded;
        service.UnbindAccountResponded -= OnUnbindAccountResponded;
        service.RequestAgreementResponded -= OnRequestAgreementResponded;
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        RefreshAccountLinkState();
        ShowWays();
        RefreshBirth();
        var hasSurvey = ManagementDataRepository.Instance.GetActiveSurveyGuidePopupData() != null;
        surveyButton.SceneObject.SetActive(hasSurvey);
        surveyButtonDisableRoot.SetActive(!hasSurvey);
        // The rows above may just have been shown or hidden, so the panel's anchors are updated
        // before the list goes back to its start.
        scrollView.Panel.UpdateAnchors();
        scrollView.ResetPosition();
    }

    /// <summary>What this device can't do isn't offered, and the others close up.</summary>
    private void ShowWays()
    {
        // Without a service the question gives null, and null != false is true, so the row stays.
        // Only a plain false hides it.
        foreach (var row in accountLinkControllerList)
            row.SceneObject.SetActive(Service?.IsAvailable(row.linkMethod) != false);
        accountMigrationButton.SceneObject.SetActive(Service?.IsAvailable(LoginMethod.MigrationCode) != false);
        // ActiveSelf is the row's own flag, so the rows count even while the block around them is
        // hidden. One available row of three keeps the block; with none it goes.
        links.SceneObject.SetActive(Array.Exists(accountLinkControllerList, static row => row.SceneObject.ActiveSelf));
        // The inner layouts are settled before the Flow around the links block, which has to place
        // the result. The block must keep a parent that has a Flow, as neither is checked for
        // null.
        links.Arrange();
        ways.Reposition();
        links.Transform.Parent!.SceneObject.GetComponent<Flow>()!.Arrange();
    }

    private void RefreshBirth()
    {
        birthLabel.Text = ZorvAccount.Instance.AccountBillingInfo.Birth;
        // The date can be told only while none is stored, so an empty text picks the active look
        // and any other the inactive one.
        birthInputActive.SetActive(birthLabel.Text == "");
        birthInputInactive.SetActive(birthLabel.Text != "");
    }

    /// <summary>Where the survey is.</summary>
    public void SetScrollToBottom()
    {
        // The part of the content that doesn't fit the panel is how far the list must move: a
        // height of 900 in a panel of 600 adds 300 to y. When all of it fits, the difference is
        // zero or less and nothing moves.
        var hidden = scrollView.Bounds.Height - scrollView.Panel.FinalRegion.Height;
        if (hidden > 0)
            scrollView.SpringTo(scrollView.Transform.LocalPosition + new System.Numerics.Vector3(0, hidden, 0), 10);
    }

    /// <summary>
    /// For presses by the player: she is told when there is no service, whereas Call then returns
    /// without a word.
    /// </summary>
    private static void WithService(Action<PlatformService> act)
    {
        if (Service is PlatformService service)
            act(service);
        else
            UIManager.Instance.OpenPopupForUnderConstruction();
    }

    private static void Notice(string key, Action? then = null) =>
        UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.InitializeWithKey(key, then));

    private static void OnClickLogout() =>
        UIManager.Instance.OpenAsync<UIPopup_System>(static popup =>
            popup.InitializeOkCancelWithKey("POPUP_LOGIN_MOVETITLE", AssetHost.Logout, null));

    private static void OnClickServiceCenter()
    {
        // A missing config, a null or empty address and a link that fails to open all end in the
        // same notice. The address is used only after the pattern has matched, so OpenLink never
        // gets an empty one.
        if (ServerInfoDataRepository.Instance.GetConfig(GameConfig.Instance.FindLastServer(),
            Entry.Version)?.CustomerServiceUrl is not { Length: > 0 } address || !Machine.OpenLink(address))
            UIManager.Instance.OpenPopupForUnderConstruction();
    }

    private static void ShowSurvey(PlatformService service)
    {
        // The survey is looked up again at the press, since the one found in OnOpened may be gone
        // by then. The notice covers that case.
        if (ManagementDataRepository.Instance.GetActiveSurveyGuidePopupData() is ManagementGuidePopupData survey)
            PlatformServiceHelper.CheckResult(service.ShowSurvey(survey.SurveyId.ToString(CultureInfo.InvariantCulture),
                survey.NotifyUrl ?? ""));
        else
            Notice("ERROR_SURVEY_NOT_FOUND");
    }

    // Legal texts.

    private static void ShowText(UIPopup_TermServiceInfo.AgreementType type) =>
        UIManager.Instance.OpenAsync<UIPopup_TermServiceInfo>(popup => popup.SetAgreementType(type));

    /// <summary>The publisher has the texts; they are asked for once.</summary>
    private static void ShowAgreement(UIPopup_TermServiceInfo.AgreementType type)
    {
        // Kept before anything is sent, because OnRequestAgreementResponded has only this to tell
        // which text to show.
        wantedAgreement = type;
        // HasContent needs both texts, so the publisher is asked again as long as either is empty.
        // Once both are in the popup, switching between them needs no request.
        if (UIManager.Instance.Get<UIPopup_TermServiceInfo>() is UIPopup_TermServiceInfo popup && popup != null && popup.HasContent)
            ShowText(type);
        else
            Call(static service => service.RequestAgreement());
    }

    private static void OnRequestAgreementResponded(RetRequestAgreement answer)
    {
        // The wait ends before the result is looked at, so a refusal doesn't leave the input
        // blocked.
        UITitle.EndWait();
        if (!PlatformServiceHelper.CheckResult(answer.RESULT_CODE))
            return;
        try
        {
            // The answer is a JSON array with the user agreement first and the privacy policy
            // second. A missing entry becomes an empty text: ["A"] gives "A" and "", so HasContent
            // stays false and the next press asks again.
            var texts = JsonConvert.DeserializeObject<string[]>(answer.AGREEMENTS) ?? [];
            UIManager.Instance.OpenAsync<UIPopup_TermServiceInfo>(popup =>
            {
                popup.SetAgreementType(wantedAgreement);
                popup.SetData(texts.ElementAtOrDefault(0) ?? "", texts.ElementAtOrDefault(1) ?? "");
            });
        }
        catch (JsonException error)
        {
            // Only text that isn't valid JSON for a string array ends here; other exceptions pass
            // through.
            Log.Error("The legal texts", error);
            UITitle.ShowFailure();
        }
    }

    // Links.

    public void RefreshAccountLinkState()
    {
        // An empty name means "not linked" to the row. That is what every row gets without a
        // service, and what a login method with no user name in this list gets even with one.
        foreach (var row in accountLinkControllerList)
            row.ChangeLinkState(Service is not PlatformService service ? "" : row.linkMethod switch
            {
                LoginMethod.PublisherPlatform => service.PublisherPlatformUserName,
                LoginMethod.Twitter => service.TwitterUserName,
                LoginMethod.Apple => service.AppleUserName,
                _ => "",
            });
    }

    private void ChangeLink(AccountLinkController row) => WithService(_ =>
    {
        // The publisher's own login needs an address and a code, so the request waits until
        // UIPopup_MailLogin hands them over. The other methods send no arguments.
        if (row.linkMethod == LoginMethod.PublisherPlatform)
            UIManager.Instance.OpenAsync<UIPopup_MailLogin>(popup => popup.Initialize((address, code) => ChangeLink(row, [address, code])));
        else
            ChangeLink(row, []);
    });

    /// <summary>
    /// Linked is read when the request is made, not when the button was pressed, so the direction
    /// follows the row's state after any mail popup in between.
    /// </summary>
    private static void ChangeLink(AccountLinkController row, string[] arguments) =>
        Call(service => row.Linked ? service.UnbindAccount(row.linkMethod, arguments) : service.BindAccount(row.linkMethod, arguments));

    private void OnBindAccountResponded(RetBindAccount answer)
    {
        if (!EndLink(answer))
            return;
        // Reached only after EndLink has accepted the answer and refreshed the rows. The reward is
        // asked for only while the account has no reward date, so linking a second method later
        // doesn't ask again.
        MessagingSystem.Instance.TriggerMessage(new AccountLinkRewardStateChangeMessege());
        if (ZorvAccount.Instance.AccountInfo.LinkRewardDate == null)
            NetworkTaskManager.Send<AccountLinkRewardNetworkTask>();
    }

    private void OnUnbindAccountResponded(RetUnbindAccount answer) => EndLink(answer);

    /// <summary>
    /// The common end of linking and unlinking. A refusal returns before the mail popup is closed
    /// and the rows are refreshed, so the player can correct what she typed. The result tells the
    /// bind handler whether to go on to the reward.
    /// </summary>
    private bool EndLink(PlatformAnswer answer)
    {
        UITitle.EndWait();
        if (!PlatformServiceHelper.CheckResult(answer.RESULT_CODE))
            return false;
        UIManager.Instance.Close<UIPopup_MailLogin>();
        RefreshAccountLinkState();
        return true;
    }

    // Calls of the publisher: the input waits for the answer, unless there won't be one.

    internal static void Call(Action<PlatformService> call) => Call(service =>
    {
        call(service);
        return 0;
    });

    /// <summary>
    /// A code that CheckResult refuses, or an exception, means that no answer is expected, so the
    /// wait is ended here. Otherwise it is left on for the Responded handler. Without a service
    /// nothing begins, and so nothing has to be ended.
    /// </summary>
    internal static void Call(Func<PlatformService, int> call)
    {
        if (Service is not PlatformService service)
            return;
        // Begun before the call, so that an answer raised during the call already finds a wait to
        // end.
        UITitle.BeginWait();
        try
        {
            if (!PlatformServiceHelper.CheckResult(call(service)))
                UITitle.EndWait();
        }
        catch (Exception error)
        {
            Log.Error("A call of the publisher", error);
            UITitle.EndWait();
            UITitle.ShowFailure();
        }
    }

    public override void Sample() => SampleAccount.Fill();
}

/// <summary>One way to log in, linked to the account or not yet.</summary>
public sealed class AccountLinkController : Behaviour
{
    public LoginMethod linkMethod;
    [Bind] public Label socialNameLabel = null!;
    [Bind] public ZorvButton linkButton = null!, unlinkButton = null!;
    [Bind(Optional = true)] public Sprite? reddotSprite;

    public event Action<AccountLinkController>? LinkStateChangeRequested;

    /// <summary>
    /// Follows the name last given to ChangeLinkState. It picks the visible button and also decides
    /// between binding and unbinding.
    /// </summary>
    public bool Linked { get; private set; }

    protected override void OnCreate()
    {
        // Both buttons raise the same event, as only one of them is shown at a time and the
        // listener reads Linked.
        linkButton.onClick.Add(() => LinkStateChangeRequested?.Invoke(this));
        unlinkButton.onClick.Add(() => LinkStateChangeRequested?.Invoke(this));
    }

    public void ChangeLinkState(string socialName)
    {
        Linked = !string.IsNullOrEmpty(socialName);
        socialNameLabel.Text = socialName;
        linkButton.SceneObject.SetActive(!Linked);
        unlinkButton.SceneObject.SetActive(Linked);
        // The red dot calls for a link while the service misses one and the reward hasn't been
        // given. Without a service the pattern doesn't match, and the dot is off.
        Utility.SetActive(reddotSprite,
            PlatformServiceManager.Instance.CurrentPlatformService is { MissesLink: true }
                && ZorvAccount.Instance.AccountInfo.LinkRewardDate == null);
    }
}
