/*
 * Leads from the first tap to the server's login. ChangeToLoginState gets the platform service
 * ready, StartLogin picks a queue retry, the remembered login or the login choices, and
 * OnLoginResponded goes on to the agreement or hands over to LoginTask. The steps are chained by
 * platform events, which are heard while the screen is enabled. Input stays blocked between steps,
 * so each way out must release it, mostly through EndWait or ReturnToTap. LoginTask in turn calls
 * for the name and queue popups shown here.
 */
using System.Collections;
using System.Globalization;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Zorv.Screens;

/// <summary>Between the patch and the lobby: a tap leads the player through the login.</summary>
public sealed partial class UITitle : UIBase
{
    /// <summary>Holds the last account's number as the title shows it.</summary>
    public const string SAVE_UID_KEY = "SaveUID";

    [Bind(Optional = true)] public Label? buildVersionLabel;
    [Bind] public Label uIDLabel = null!;
    [Bind] public SceneObject touchToStartIndicator = null!;
    [Bind] public TouchListener screenEventTrigger = null!;
    [Bind] public UITitleAgreementPopup agreementPopup = null!;
    [Bind] public UITitleLoginGroup loginGroup = null!;
    [Bind] public UITitleNicknamePopup nicknamePopup = null!;
    [Bind] public UITitleCallNamePopup callNamePopup = null!;
    [Bind] public UITitleLoginCacheAux loginCacheAux = null!;
    [Bind] public UIAssetDataClearMenu clearMenu = null!;

    private const double LongestHurry = 5;

    private TouchArea screenEventTriggerCollider = null!;

    /// <summary>The player asked for another login than the remembered one.</summary>
    private bool forceShowLoginGroup;

    /// <summary>The last place in the queue that the server gave.</summary>
    private ServerWaitingState? serverWaitingState;

    private static PlatformService? Service => PlatformServiceManager.Instance.CurrentPlatformService;

    private static void BlockInput(bool isBlocked) => UIManager.CanInputLayer[InputLayer.Login] = !isBlocked;

    private static void ShowBusy(bool shown) => UIManager.Instance.UIRepeater.SceneObject.SetActive(shown);

    internal static void ShowFailure() =>
        UIManager.Instance.OpenAsync<UIPopup_System>(static popup => popup.InitializeWithKey("PellamRequestFail", null));

    /// <summary>Nothing happens until the platform has answered.</summary>
    internal static void BeginWait()
    {
        // Input and the busy sign are plain switches, not counters: one EndWait ends the wait
        // however many times it was begun. They are static because other popups of the title use
        // them too.
        BlockInput(true);
        ShowBusy(true);
        // A login is a dozen calls, and each takes some steps of the game.
        GameLoop.Hurry(LongestHurry);
    }

    internal static void EndWait()
    {
        BlockInput(false);
        ShowBusy(false);
        GameLoop.Hurry(0);
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        screenEventTrigger.Clicked += OnClickScreenEventTrigger;
        screenEventTriggerCollider = screenEventTrigger.GetComponent<TouchArea>()!;
        loginCacheAux.LoginChangeButtonClicked += OnLoginChangeButtonClicked;
        agreementPopup.SetAgreementContent("", "");
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        if (Service is PlatformService service)
        {
            service.LoginResponded += OnLoginResponded;
            service.RequestAgreementResponded += OnRequestAgreementResponded;
        }
        loginGroup.SceneObject.SetActive(false);
        ShowNicknamePopup(false);
        ShowCallNamePopup(false);
        // Comes last and puts the screen into its resting state, which also forgets an earlier
        // wish for another login.
        ActivateScreenEvent(true);
    }

    protected override void OnDisable()
    {
        // IsAlive is asked first, because Service goes through the manager's instance.
        // InitResponded is heard just while an initialization runs; removing a handler that isn't
        // there does nothing.
        if (PlatformServiceManager.IsAlive && Service is PlatformService service)
        {
            service.LoginResponded -= OnLoginResponded;
            service.RequestAgreementResponded -= OnRequestAgreementResponded;
            service.InitResponded -= OnInitResponded;
        }
        base.OnDisable();
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        IsFadeOutIn = true;
        GameLoop.Hurry(0);
        // Without the data there is no login to prepare; a tap then gets the error from
        // ChangeToLoginState. Tidings are not yet cleared at this point, so they remain for a
        // later opening.
        if (!GameMain.DataManagerLoaded)
            return;
        TaskManager.Instance.GetOrAddTask<LoginTask>();
        if (buildVersionLabel != null)
            buildVersionLabel.Text = "Ver : " + Persistent.BuildVcsRevisionNumber;
        RefreshTitleUID();
        loginCacheAux.Refresh();
        StartRoutine(PlayTitleVoice());
        // The text is caught in a local, since the popup may open after Entry.Tidings has been
        // cleared below.
        if (Entry.Tidings is string tidings)
            UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.InitializeWithKey(tidings, null));
        Entry.Tidings = null;
    }

    public override void OnClosed()
    {
        // A new visit starts without a known place, so StartLogin then doesn't hold back a retry
        // for it.
        serverWaitingState = null;
        base.OnClosed();
    }

    private static IEnumerator PlayTitleVoice()
    {
        yield return new WaitSeconds(0.5f);
        // No data or no fitting dialog means silence. Otherwise the clips are asked for by index,
        // from 0 to the length less one, and the first one that comes back is played.
        if (DataManager.Get<CharacterDialogData>()?.PickRandomOne(DialogCategory.UITitle,
            DialogCondition.Idle) is not CharacterDialogInfo dialog)
            yield break;
        AudioService.LoadAudioClipsByDialog(Enumerable.Range(0, dialog.VoiceClipsJpLength).Select(dialog.VoiceClipsJp), clips =>
        {
            if (clips.Count > 0)
                SoundManager.Instance.PlayDialog(clips[0]);
        });
    }

    // The account's number.

    public void SetTitleUID(long uId)
    {
        // A number below 1 stands for no account and removes the entry. Otherwise 12345678 becomes
        // "12,345,678" and is stored as "12 345 678"; the invariant culture makes sure that the
        // separator is the comma being replaced.
        if (uId < 1)
            Settings.Delete(SAVE_UID_KEY);
        else
            Settings.Set(SAVE_UID_KEY, uId.ToString("#,0", CultureInfo.InvariantCulture).Replace(',', ' '));
        Settings.Save();
        RefreshTitleUID();
    }

    public void RefreshTitleUID() => uIDLabel.Text = Settings.Get(SAVE_UID_KEY) is { Length: > 0 } id ? "UID : " + id : "";

    // The way through the login.

    /// <summary>The screen waits for a tap, or doesn't.</summary>
    public void ActivateScreenEvent(bool active)
    {
        if (active)
            loginGroup.SceneObject.SetActive(false);
        touchToStartIndicator.SetActive(active);
        screenEventTriggerCollider.Enabled = active;
        clearMenu.SceneObject.SetActive(active);
        // Returns before forceShowLoginGroup is reset. ChangeToLoginState comes through here after
        // the player has asked for another login, and StartLogin still has to see that wish.
        if (!active)
        {
            loginCacheAux.SceneObject.SetActive(false);
            return;
        }
        forceShowLoginGroup = false;
        loginCacheAux.Refresh();
    }

    public void OnClickScreenEventTrigger() => ChangeToLoginState();

    private void OnLoginChangeButtonClicked()
    {
        // Must be set before the state changes, as StartLogin may run within that call.
        forceShowLoginGroup = true;
        ChangeToLoginState();
    }

    public void ChangeToLoginState()
    {
        if (!GameMain.DataManagerLoaded)
        {
            UIManager.Instance.OpenAsync<UIPopup_System>(static popup => popup.Initialize("Error", "Data Loading Failed", "Confirm", null));
            return;
        }
        // Blocks further taps until the way taken below releases the input, so that a second tap
        // can't start a second login.
        BlockInput(true);
        ActivateScreenEvent(false);
        switch (Service?.State)
        {
            // Without a service there is nothing to wait for. StartLogin then shows the login
            // choices, unless a queue ticket is waiting.
            case null:
                BlockInput(false);
                StartLogin();
                break;
            case PlatformServiceState.WaitInitResponded or PlatformServiceState.Ready:
                StartRoutine(WaitForPlatform());
                break;
            // Includes InitFailed, so another tap tries the initialization again.
            default:
                InitPlatformService();
                break;
        }
    }

    private IEnumerator WaitForPlatform()
    {
        ShowBusy(true);
        // Looks at the state once per step instead of hearing the event, since the initialization
        // was begun before this tap. When the state is already Ready, the loop is passed at once.
        while (Service!.State == PlatformServiceState.WaitInitResponded)
            yield return null;
        ShowBusy(false);
        if (Service.State == PlatformServiceState.InitFailed)
            InitPlatformService();
        else
            StartLogin();
    }

    public void InitPlatformService()
    {
        // Subscribed before the call, so an answer given during Init isn't missed. The handler is
        // removed again on failure here or on the answer in OnInitResponded; otherwise each retry
        // would add one more StartLogin.
        Service!.InitResponded += OnInitResponded;
        ShowBusy(true);
        if (Try(static () => Service.Init()))
            return;
        Service.InitResponded -= OnInitResponded;
        ReturnToTap();
        ShowFailure();
    }

    /// <summary>
    /// Makes a thrown error look like a refusal, so callers have one way to handle both. It covers
    /// just the call itself; a failure that the platform reports later comes with the answer.
    /// </summary>
    private static bool Try(Func<bool> call)
    {
        try
        {
            return call();
        }
        catch (Exception error)
        {
            Log.Error("The platform service", error);
            return false;
        }
    }

    private void ReturnToTap()
    {
        EndWait();
        ActivateScreenEvent(true);
    }

    private void OnInitResponded(RetInit retInit)
    {
        ShowBusy(false);
        Service!.InitResponded -= OnInitResponded;
        if (PlatformServiceHelper.CheckResult(retInit.RESULT_CODE))
            StartLogin();
        else
            ReturnToTap();
    }

    public void StartLogin()
    {
        // A ticket means that the player was in the queue. With no known place the comparison
        // gives null, which isn't false, so the retry goes out at once. A place 3 seconds old
        // gives false and is shown again; from 5 seconds on the server is asked.
        if (!forceShowLoginGroup && TaskManager.Instance.GetTask<LoginTask>() is { WaitingTicket.Length: > 0 } login)
        {
            // The place in the queue is kept; the server is asked no more often than the popup would.
            if (serverWaitingState?.CheckRetryAvailable() != false)
            {
                login.RetryLoginWithAccountCheckPellam();
                return;
            }
            BlockInput(false);
            ShowWaiting(serverWaitingState);
            return;
        }
        // A missing service fails the pattern just like one without a remembered login, and both
        // lead to the login choices.
        if (forceShowLoginGroup || Service is not { HasCachedLogin: true } service)
        {
            BlockInput(false);
            loginGroup.SceneObject.SetActive(true);
            loginGroup.ResetInputState();
            return;
        }
        BeginWait();
        // Null and 0 both count as a login under way, and OnLoginResponded takes over. Any other
        // number, or an error, returns to the tap with a message.
        if (Try(() => service.Login() is null or 0))
            return;
        ReturnToTap();
        ShowFailure();
    }

    public void OnLoginResponded(RetLogin retLogin)
    {
        ShowBusy(false);
        if (!PlatformServiceHelper.CheckResult(retLogin.RESULT_CODE))
        {
            BlockInput(false);
            // A failed choice leaves the other choices open.
            if (Service!.HasCachedLogin && !forceShowLoginGroup)
                ActivateScreenEvent(true);
            return;
        }
        // Closed on success only, so that after a wrong code the popup is still there for another
        // try.
        UIManager.Instance.Close<UIPopup_MailLogin>();
        var accepted = DeviceSaveDataRepository.Instance.Get<AgreementStatusSaveData>();
        // When the platform demands the agreement anew, the stored acceptances are emptied first.
        // The check below then finds nothing, and the player is asked again.
        if (Service!.RequiredPopupAgreement)
        {
            accepted.Clear();
            accepted.Save();
        }
        if (accepted.Contains(retLogin.UID))
        {
            StartLoginWithAccountCheckPellam();
        }
        else if (agreementPopup.HasAgreementContent)
        {
            // The popup needs the player's touch. The other two branches leave the input blocked,
            // because they go on to another request.
            BlockInput(false);
            agreementPopup.SceneObject.SetActive(true);
        }
        else
        {
            RequestAgreementContent();
        }
    }

    public void RequestAgreementContent()
    {
        ShowBusy(true);
        if (Try(static () =>
        {
            // The result isn't looked at: just a thrown error counts as failure, and the texts
            // come with OnRequestAgreementResponded.
            Service!.RequestAgreement();
            return true;
        }))
            return;
        ReturnToTap();
        ShowFailure();
    }

    public void OnRequestAgreementResponded(RetRequestAgreement ret)
    {
        EndWait();
        // Null means that the texts can't be read, so the login stops and the player is back at
        // the tap.
        if (ReadAgreements(ret.AGREEMENTS) is not string[] texts)
        {
            ActivateScreenEvent(true);
            ShowFailure();
            return;
        }
        agreementPopup.SceneObject.SetActive(true);
        // A list with one text leaves the second empty, an empty list leaves both empty, and
        // entries after the second are not used.
        agreementPopup.SetAgreementContent(texts.ElementAtOrDefault(0) ?? "", texts.ElementAtOrDefault(1) ?? "");
    }

    /// <summary>Null for anything but a list of plain values.</summary>
    public static string[]? ReadAgreements(string? list)
    {
        try
        {
            // ["a","b"] gives two texts. ["a",{}] gives null, because an object isn't a plain
            // value, and {} alone makes the parser throw, which the catch turns into null as well.
            var texts = string.IsNullOrEmpty(list) ? null : JArray.Parse(list);
            return texts?.All(static text => text is JValue) == true ? [.. texts.Select(static text => text.ToString())] : null;
        }
        catch (JsonException)
        {
            return null;
        }
    }

    /// <summary>The server's part begins.</summary>
    public void StartLoginWithAccountCheckPellam() =>
        TaskManager.Instance.GetOrAddTask<LoginTask>().StartLoginWithAccountCheckPellam(Service!.CachedUid, Service.CachedAccessToken);

    // What the server's part shows.

    public void ShowNicknamePopup(bool show)
    {
        // The login choices give way to the popup, but hiding the popup doesn't bring them back.
        if (show)
            loginGroup.SceneObject.SetActive(false);
        nicknamePopup.SceneObject.SetActive(show);
    }

    public void ShowCallNamePopup(bool show)
    {
        if (show)
            loginGroup.SceneObject.SetActive(false);
        callNamePopup.SceneObject.SetActive(show);
    }

    /// <summary>
    /// Keeps the place here as well as in the popup, so that StartLogin can show it again after the
    /// player has closed the popup. A new state also starts a new waiting time.
    /// </summary>
    public void ShowServerWaitingConnectionPopup(long waitingNumber) => ShowWaiting(serverWaitingState = new(waitingNumber));

    private static void ShowWaiting(ServerWaitingState state)
    {
        // An open popup is updated in place. The new state also sets its clock going again, since
        // the popup drops its own state when it asks for a retry.
        if (UIManager.Instance.IsOpened<UIPopup_ServerWaitingConnection>())
            UIManager.Instance.Get<UIPopup_ServerWaitingConnection>()!.SetData(state);
        else
            UIManager.Instance.OpenAsync<UIPopup_ServerWaitingConnection>(popup => popup.SetData(state));
    }

    public void HideServerWaitingConnectionPopup()
    {
        // When the popup is already closed, the kept place is left alone, as the next tap may need
        // it.
        if (!UIManager.Instance.IsOpened<UIPopup_ServerWaitingConnection>())
            return;
        serverWaitingState = null;
        UIManager.Instance.Close<UIPopup_ServerWaitingConnection>();
    }

    public void ShowAccountSyncFailPopup() =>
        UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.InitializeWithKey("AccountLoginError", () =>
    {
        // Back to the tap only if a remembered login can be tried there. Otherwise the login
        // choices stay as they are.
        if (Service is { HasCachedLogin: true } && !forceShowLoginGroup)
            ActivateScreenEvent(true);
    }));

    public void ShowClientUpdateRequireAlert() => UIManager.Instance.OpenAsync<UIPopup_System>(static popup => popup.Initialize(
        ScreenLooks.Localize("POPUP_TITLE_NOTICE"), ScreenLooks.Localize("NEW_CLIENT_DOWNLOAD_NEED"), ScreenLooks.Localize("BUTTON_OK"),
        AssetHost.Logout));

    public override void OnAndroidBackButton()
    {
        // Goes from what lies on top down to the resting screen, and one press does one thing. The
        // two name popups are confirmed, not closed, because the login waits for their answer.
        // When none of these is shown, as during a wait, the button does nothing.
        if (clearMenu.SceneObject.ActiveSelf && clearMenu.IsMenuPopupActive())
            clearMenu.OnClose();
        else if (agreementPopup.SceneObject.ActiveSelf)
            agreementPopup.OnClickCancelButton();
        else if (nicknamePopup.SceneObject.ActiveSelf)
            nicknamePopup.Confirm();
        else if (callNamePopup.SceneObject.ActiveSelf)
            callNamePopup.Confirm();
        else if (loginGroup.SceneObject.ActiveSelf)
            loginGroup.Cancel();
        else if (touchToStartIndicator.ActiveSelf)
            UIManager.Instance.OpenQuitPopup();
    }

    public override void SampleOpened()
    {
        buildVersionLabel!.Text = "Ver : " + Persistent.BuildVcsRevisionNumber;
        uIDLabel.Text = "UID : 12 345 678";
    }
}
