/*
 * Turns each call of the library's interface into a named method call on `BridgeAgent`, the one
 * object through which requests leave. `Call` sends requests whose outcome arrives later through
 * `NativeCallBack`, while `Ask` returns a text at once. Methods with an int result check their
 * arguments first and answer a `ResultCode` without sending anything when these are unfit, or 0
 * once the request is handed over. `Init` has to run before the rest, as it fills the settings
 * that `Config` reads.
 */
namespace Zorv.App;

/// <summary>Checks arguments and passes every call to the publisher's side of the device.</summary>
public sealed class NoxaSDKAndroid : NoxaSDKCommon, INoxaSDK
{
    private static SDKConfigJsonData Config => NoxaSdkData.Instance.Config;

    /// <summary>
    /// Static and created once, so every request made here reaches the same bridge object and
    /// whatever state it keeps.
    /// </summary>
    public static DesktopAccounts BridgeAgent { get; } = new();

    /// <summary>Somebody must listen before the answer comes.</summary>
    private static void Call(string method, params object[] arguments)
    {
        // The value is discarded because the read itself is the point: the listener has to exist
        // before the bridge can answer. `Ask` leaves this out, since its answer is the return
        // value.
        _ = NativeCallBack.Instance;
        BridgeAgent.Call(method, arguments);
    }

    /// <summary>
    /// A null from the bridge becomes an empty text, so callers need no null check; a result of any
    /// type other than string fails at the cast.
    /// </summary>
    private static string Ask(string method, params object[] arguments) => (string)(BridgeAgent.Call(method, arguments) ?? "");

    /// <summary>
    /// Lets a check log its reason and return its code in one expression. The line shows only while
    /// the library's log is switched on.
    /// </summary>
    private static int Refuse(ResultCode code, string log)
    {
        NoxaDebug.Log(log);
        return (int)code;
    }

    public bool Init(string store)
    {
        // `Config` holds its defaults until this succeeds, and the call below sends values from
        // it.
        if (!LoadConfig())
            return false;
        Call("SDKInit", Config.SDK_URL, store, Config.IsShowDebugLog, NoxaSdkData.Instance.IS_DEVICE_NEW_CREATE);
        // Comes after `SDKInit`, so that the device side has its URL and store before it receives
        // a token.
        UploadStoredToken();
        return true;
    }

    /// <summary>
    /// Hands a saved login to the device side. Both values must be present and non-empty, otherwise
    /// nothing happens. The pair is erased unless the bridge returns exactly true, so null or false
    /// also ends in erasure. It calls the bridge directly because `Call` drops the result.
    /// </summary>
    private static void UploadStoredToken()
    {
        if (StoredToken is { Length: > 0 } token && StoredUID is { Length: > 0 } uid
            && BridgeAgent.Call("updateStoredToken", token, uid) is not true)
            EraseStored();
    }

    public void OnResume() => Call("SDKOnResume");

    public void OnPause() => Call("SDKOnPause");

    public void QuickLogin()
    {
        NoxaDebug.Log("QuickLogin: ");
        Call("QuickLogin");
    }

    /// <summary>
    /// All ways of logging in share one bridge method with four arguments, told apart by the
    /// platform's number. The two texts are the credentials where a platform needs them: code and
    /// uid for a migration code, mail and verification code for PELLAM, empty for the others.
    /// </summary>
    private static void Login(LoginPlatform platform, string first = "", string second = "", bool isNew = false) =>
        Call("SDKLogin", (int)platform, first, second, isNew);

    public void LoginWithDevice() => Login(LoginPlatform.DEVICE);

    public void LoginWithFB(bool bIsCreateNewAccount) => Login(LoginPlatform.FACEBOOK, isNew: bIsCreateNewAccount);

    public void LoginWithTW(bool bIsCreateNewAccount) => Login(LoginPlatform.TWITTER, isNew: bIsCreateNewAccount);

    public void LoginWithGoogle(bool bIsCreateNewAccount)
    {
        NoxaDebug.Log("LOGIN WITH GOOGLE EMAIL");
        Login(LoginPlatform.GOOGLE, isNew: bIsCreateNewAccount);
    }

    /// <summary>The player hears that it can't be, and may choose another way in.</summary>
    public void LoginWithApple(bool bIsCreateNewAccount)
    {
        NoxaDebug.Log("Function LoginWithApple is not implemented on Android");
        Login(LoginPlatform.APPLE, isNew: bIsCreateNewAccount);
    }

    public int LoginWithMigrationCode(string code, string uid)
    {
        // Both parts are needed to name the account, so either one missing is refused before
        // anything is sent.
        if (string.IsNullOrEmpty(code) || string.IsNullOrEmpty(uid))
            return Refuse(ResultCode.LOGIN_PARAM_MISS, "LoginWithMigrationCode error: param miss");
        Login(LoginPlatform.MIGRATIONCODE, code, uid);
        return 0;
    }

    public int LoginWithSDK(string strEmail, string strVerificationCode)
    {
        // The pattern stores the result and tests it at once: `fault` is any code but 0, and goes
        // to the caller unchanged.
        if (CheckMail("LoginWithSDK", strEmail, strVerificationCode) is var fault and not 0)
            return fault;
        Login(LoginPlatform.PELLAM, strEmail, strVerificationCode);
        return 0;
    }

    /// <summary>
    /// The address is checked before the code, so when both are bad the caller gets
    /// `PELLAM_EMAIL_ERROR`. With "abc" and "123" no pattern finds an @, and the second check is
    /// never reached. 0 means both are acceptable in form; whether the code is right is for the
    /// answer to tell.
    /// </summary>
    private static int CheckMail(string who, string mail, string code) =>
        !IsEmail(mail) ? Refuse(ResultCode.PELLAM_EMAIL_ERROR, $"{who} error , account is not email : {mail}")
        : string.IsNullOrEmpty(code) ? Refuse(ResultCode.VERIFICATION_CODE_NULL, $"{who} error , VerificationCode is null : ") : 0;

    public void NewAccountLink()
    {
        NoxaDebug.Log("NewAccountLink: ");
        Call("SDKNewAccountLink");
    }

    public int LinkSocial(LoginPlatform platform, string strEmail, string strVerificationCode)
    {
        // A device or a migration code is a way to log in but not an account that can be linked,
        // so both are refused.
        if (platform is LoginPlatform.DEVICE or LoginPlatform.MIGRATIONCODE)
            return Refuse(ResultCode.LINK_PLATFORM_ERROR, "LinkSocial param error : " + platform);
        // Mail and code are checked for PELLAM alone; other platforms pass them on as given, empty
        // or not.
        if (platform == LoginPlatform.PELLAM && CheckMail("Link SDK", strEmail, strVerificationCode) is var fault and not 0)
            return fault;
        Call("SDKLink", (int)platform, strEmail, strVerificationCode);
        return 0;
    }

    public int UnlinkSocial(LoginPlatform platform)
    {
        // PELLAM is refused here as well, because unlinking it takes a mail and a code; the
        // overload below carries those.
        if (platform is LoginPlatform.DEVICE or LoginPlatform.MIGRATIONCODE or LoginPlatform.PELLAM)
            return Refuse(ResultCode.LINK_PLATFORM_ERROR, "UnlinkSocial param error : " + platform);
        Call("SDKUnLink", (int)platform);
        return 0;
    }

    public int UnlinkSocial(LoginPlatform platform, string strEmail, string strVerificationCode)
    {
        NoxaDebug.Log("SDK Pellam Unlink");
        // Same bridge method as the overload above, but with four arguments in all instead of two;
        // the 0 returned says just that the request was handed over.
        Call("SDKUnLink", (int)platform, strEmail, strVerificationCode);
        return 0;
    }

    public int VerificationCodeReq(string strEmail)
    {
        if (!IsEmail(strEmail))
            return Refuse(ResultCode.PELLAM_EMAIL_ERROR, "VerificationCodeReq error , account is not email : " + strEmail);
        Call("SDKVerificationCodeReq", strEmail);
        return 0;
    }

    public void MigrationCodeRequest()
    {
        NoxaDebug.Log("MigrationCodeRequest");
        Call("SDKTranscodeReq");
    }

    public void ClearAccountInfo()
    {
        NoxaDebug.Log("ClearAccountInfo");
        Call("SDKClearAccount");
    }

    public void DeleteAccount()
    {
        NoxaDebug.Log("Sdk delete account");
        Call("SDKDeleteAccount");
    }

    public void RebornAccount()
    {
        NoxaDebug.Log("Sdk reborn account");
        Call("SDKRebornAccount");
    }

    public void UserEventUpload(string strEventName, Dictionary<string, string>? strCallbackParameter)
    {
        NoxaDebug.Log("UserEventUpload: " + strEventName);
        // A null dictionary is treated as empty, so an event without parameters logs its name
        // alone.
        foreach (var (key, value) in strCallbackParameter ?? [])
            NoxaDebug.Log($"UserEventUpload Parameter: {key}, {value}");
        // Null and empty both go out as an empty text, not as an empty JSON object.
        Call("SDKUserEventUpload", strEventName,
            strCallbackParameter is { Count: > 0 } ? JsonService.SerializePlainObject(strCallbackParameter) : "");
    }

    public string GetDeviceID()
    {
        NoxaDebug.Log("GetDeviceID");
        return Ask("SDKGetDeviceID");
    }

    public string GetAgreement() => Ask("SDKGetAgreement");

    public void ConifrmAgreement() => Call("SDKConifrmAgreement");

    public void GetAgreementInfo()
    {
        NoxaDebug.Log("Sdk call GetAgreementInfo.");
        Call("SDKGetAgreementInfo");
    }

    public void SystemShare(string strShareText, Texture? texShare)
    {
        NoxaDebug.Log("SystemShare: " + strShareText);
        // Stays empty when there is no picture, when the texture isn't a render target or when
        // there is no graphics device; the text is then shared by itself.
        var path = "";
        // What players share was drawn by a camera.
        if (texShare is { Kind: TextureKind.Target } && Graphics.Device is IGraphicsDevice device)
        {
            // The name is fixed, so each share replaces the picture of the one before. The file
            // must be written before the call below, which passes only its path.
            path = GameMain.PersistentDataPath + "/NoxaShare.png";
            SafeFile.Replace(path, new PictureFile(texShare.Width, texShare.Height,
                device.ReadPixels(texShare.Handle, texShare.Width, texShare.Height)).ToPng());
        }
        Call("SystemShare", strShareText, path);
    }

    public void RequestStoreReview() => Call("SDKStore");

    public void GoogleServerToServer(string devToken, string linkID, string eventName, string priceValue, string currencyCode)
    {
        NoxaDebug.Log("Sdk call GoogleServerToServer.");
        Call("SDKServerToServer", devToken, linkID, eventName, priceValue, currencyCode);
    }

    public string GetSDKRecommendedErrorMsg(int code, LanguageType type) =>
        Ask("SDKGetErrorCode", code) is { Length: > 0 } told ? told : FindErrorText(code, type);

    /// <summary>
    /// The cast unboxes an object, so the bridge must return a boxed int; a boxed long would throw.
    /// The enum constant is converted to int first to match, and it stands in when the bridge
    /// returns null.
    /// </summary>
    public int SDKToClipboard(string cValue) => (int)(BridgeAgent.Call("SDKToClipboard", cValue) ?? (int)ResultCode.Unknown);

    public bool IOSAppleSignInAvailable() => false;

    public string SDKGetUID() => Ask("GetPresentUID");

    public string SDKGetAccessToken() => Ask("GetPresentAccessToken");

    public void ShowAiHelpFAQs(string serverId, string roleUid, string roleName, string roleCreateTime, int purchase, string[]? tags) =>
        Call("ShowAiHelpFAQs", Config.VERSION, serverId, roleUid, roleName, roleCreateTime, purchase,
            JsonService.SerializePlainObject(tags ?? []));

    public void ShowAiHelpFAQs() => ShowAiHelpFAQs("", "", "", "", 0, null);

    public int ShowSurvey(string activityID, string gameUID, string notifiyUrl)
    {
        // The notify URL isn't required and goes through as given. A refusal here returns its code
        // without writing to the log.
        if (string.IsNullOrEmpty(activityID) || string.IsNullOrEmpty(gameUID))
            return (int)ResultCode.Unknown;
        Call("ShowSurvey", activityID, gameUID, notifiyUrl);
        return 0;
    }
}
