/*
 * Gives the game one view of the publisher's accounts, whatever library stands behind it. A
 * subclass implements the abstract requests and feeds each answer to the matching `Invoke...`
 * method. That method records the result code, updates the remembered login or links if the code
 * is 0, and raises its event last, so subscribers see the new state. Failed answers are raised as
 * well, and subscribers must look at the code themselves.
 */
namespace Zorv.App;

/// <summary>
/// This class sets only `Ready` and `InitFailed`, both on the init answer; the other states are for
/// subclasses to set.
/// </summary>
public enum PlatformServiceState
{
    Default = 0,
    WaitInitResponded = 1,
    Ready = 2,
    InitFailed = 3,
}

/// <summary>
/// `None` is what an unset field holds. The numbers differ from those of `LoginPlatform`, where the
/// device is 0 and Amazon 10, so the two need a mapping by name.
/// </summary>
public enum LoginMethod
{
    None = 0,
    Device = 1,
    MigrationCode = 2,
    PublisherPlatform = 3,
    Twitter = 4,
    FaceBook = 5,
    Google = 6,
    GooglePlay = 7,
    Apple = 8,
    Amazon = 9,
}

public enum Platform
{
    None = 0,
    Pellam = 1,
}

/// <summary>
/// Has the same order and numbers as `LanguageType`, 0 to 3.
/// </summary>
public enum LanguageTypePellam
{
    CN = 0,
    EN = 1,
    JP = 2,
    KR = 3,
}

/// <summary>The publisher's accounts. Answers come later, as events; the last login is remembered here.</summary>
public abstract class PlatformService
{
    /// <summary>
    /// Handlers run unguarded: an exception in one skips those after it and reaches the caller of
    /// the `Invoke...` method, though the state has been updated by then.
    /// </summary>
    public event Action<RetInit>? InitResponded;
    public event Action<RetLogin>? LoginResponded;
    public event Action<RetRequestVerificationCode>? RequestVerificationCodeResponded;
    public event Action<RetRequestMigrationCode>? RequestMigrationCodeResponded;
    public event Action<RetBindAccount>? BindAccountResponded;
    public event Action<RetUnbindAccount>? UnbindAccountResponded;
    public event Action<RetDeleteAccount>? DeleteAccountResponded;
    public event Action<RetSetBirth>? SetBirthResponded;
    public event Action<RetRestoreAccount>? RestoreAccountResponded;
    public event Action<RetClearAccountCache>? ClearAccountCacheResponded;
    public event Action<RetShareImage>? ShareImageResponded;
    public event Action<RetRequestAgreement>? RequestAgreementResponded;
    public event Action<RetSurvey>? ShowSurveyResponded;

    public PlatformServiceState State { get; protected set; }

    /// <summary>Of the last answer or refusal, also when it succeeded.</summary>
    public int LastResultCode { get; protected set; }

    /// <summary>
    /// Check this before the cached values below. Deleting the account or clearing the cache turns
    /// it off but leaves the old method, uid and name in place.
    /// </summary>
    public bool HasCachedLogin { get; protected set; }
    public LoginMethod CachedLoginMethod { get; protected set; }
    public string CachedUid { get; protected set; } = "";
    public string CachedName { get; protected set; } = "";

    /// <summary>The terms have changed and must be accepted again.</summary>
    public bool RequiredPopupAgreement { get; protected set; }

    /// <summary>
    /// Filled by a successful login and not by the init answer, so after a fresh start it is empty
    /// even when `HasCachedLogin` is true.
    /// </summary>
    public string CachedAccessToken { get; protected set; } = "";
    public string PublisherPlatformUserName { get; protected set; } = "";
    public string TwitterUserName { get; protected set; } = "";
    public string AppleUserName { get; protected set; } = "";
    public string CachedMigrationCode { get; protected set; } = "";

    /// <summary>
    /// Judged by the remembered names: a login fills all three, and linking or unlinking changes
    /// one. An account linked through Google alone doesn't count here.
    /// </summary>
    public bool HasAccountLink =>
        !string.IsNullOrEmpty(PublisherPlatformUserName) || !string.IsNullOrEmpty(TwitterUserName) || !string.IsNullOrEmpty(AppleUserName);

    /// <summary>Whether this device can log in or link an account that way. A way that is always refused is offered nowhere.</summary>
    public abstract bool IsAvailable(LoginMethod method);

    /// <summary>The account could be linked, and isn't.</summary>
    public bool MissesLink => !HasAccountLink && (IsAvailable(LoginMethod.PublisherPlatform) || IsAvailable(LoginMethod.Twitter)
        || IsAvailable(LoginMethod.Apple));

    /// <summary>A guest may become somebody else.</summary>
    public bool HasOtherLogins => IsAvailable(LoginMethod.PublisherPlatform) || IsAvailable(LoginMethod.Twitter)
        || IsAvailable(LoginMethod.MigrationCode);

    /// <summary>False when no answer will come.</summary>
    public abstract bool Init();

    /// <summary>With the remembered account.</summary>
    public abstract int? Login();

    /// <summary>Gives a code when the arguments are refused at once.</summary>
    public abstract int? Login(LoginMethod loginMethod, params string[]? arguments);

    /// <summary>
    /// Returns a code at once; the outcome itself comes through `RequestVerificationCodeResponded`.
    /// </summary>
    public abstract int RequestVerificationCode(string identifier);

    public abstract void RequestMigrationCode();

    public abstract string GetUid();

    public abstract string GetAccessToken();

    /// <summary>
    /// The meaning of `arguments` depends on the login method. A successful outcome reaches
    /// `InvokeBindResponded`, which remembers the linked name.
    /// </summary>
    public abstract int BindAccount(LoginMethod loginMethod, params string[]? arguments);

    public abstract int UnbindAccount(LoginMethod loginMethod, params string[]? arguments);

    public abstract void BindGuest();

    public abstract void ClearAccountCache();

    public abstract void ReportUserEvent(string eventName, Dictionary<string, string>? callbackParameter);

    public abstract void ShareImage(string text, Texture? image);

    public abstract void ReviewAppStore();

    public abstract void ShowAiHelpFAQs();

    public abstract void ShowAiHelpFAQs(string serverId, string roleId, string roleName, string roleCreateTime, int purchase,
        string[]? tags);

    public abstract void DeleteAccount();

    /// <summary>Year, month and day in eight digits; anything else is refused at once.</summary>
    public abstract int SetBirth(string birth);

    public abstract void RestoreAccount();

    public abstract string GetDeviceId();

    public abstract void ConfirmAgreement();

    public abstract string GetAgreementUrl();

    public abstract void RequestAgreement();

    public abstract void GoogleServerToServer(string devToken, string linkId, string eventName, string priceValue, string currencyCode);

    /// <summary>
    /// The language is an index by number, so a subclass can hand it to a library that uses the
    /// same order.
    /// </summary>
    public abstract string GetErrorMessage(int errorCode, LanguageTypePellam languageType);

    public abstract int CopyToClipboard(string value);

    public abstract bool IsAppleSignInAvailable();

    public abstract int ShowSurvey(string activityId, string notifyUrl);

    /// <summary>
    /// Stores the code and tests it in one step. Handlers that have nothing to remember still call
    /// it and drop the result, because `LastResultCode` must follow every answer.
    /// </summary>
    private bool Succeeds(PlatformAnswer answer) => (LastResultCode = answer.RESULT_CODE) == 0;

    /// <summary>
    /// Code 0 without a cached login gives `Ready` with `HasCachedLogin` false, and uid and name
    /// stay as they were. Code 7 gives `InitFailed` and `LastResultCode` 7, and nothing else
    /// changes.
    /// </summary>
    public void InvokeInitResponded(RetInit ret)
    {
        var isReady = Succeeds(ret);
        State = isReady ? PlatformServiceState.Ready : PlatformServiceState.InitFailed;
        if (isReady)
        {
            HasCachedLogin = ret.HAS_CACHED_LOGIN;
            if (HasCachedLogin)
            {
                CachedLoginMethod = ret.CACHED_LOGIN_METHOD;
                CachedUid = ret.CACHED_UID;
                CachedName = ret.CACHED_NAME;
            }
            // Taken over whether or not there is a cached login, since the terms concern new
            // players too.
            RequiredPopupAgreement = ret.REQUIRED_POPUP_AGREEMENT;
        }
        // Raised last, so that a handler which starts a login finds `State` and the cached account
        // up to date.
        InitResponded?.Invoke(ret);
    }

    public void InvokeLoginResponded(RetLogin ret)
    {
        // After a failure the account remembered before stays, so a failed switch to another
        // account doesn't forget the current one.
        if (Succeeds(ret))
        {
            HasCachedLogin = true;
            CachedLoginMethod = ret.LOGIN_METHOD;
            CachedUid = ret.UID;
            CachedAccessToken = ret.ACCESS_TOKEN;
            // All three names are overwritten, also with empty ones; otherwise links of the
            // previous account would seem to belong to the new one.
            PublisherPlatformUserName = ret.PUBLISHER_PLATFORM_NAME;
            TwitterUserName = ret.TWITTER_NAME;
            AppleUserName = ret.APPLE_ID;
            CachedMigrationCode = ret.MIGRATION_CODE;
        }
        LoginResponded?.Invoke(ret);
    }

    public void InvokeRequestVerificationCodeResponded(RetRequestVerificationCode ret)
    {
        Succeeds(ret);
        RequestVerificationCodeResponded?.Invoke(ret);
    }

    public void InvokeRequestMigrationCodeResponded(RetRequestMigrationCode ret)
    {
        // A failed request leaves an earlier code in place.
        if (Succeeds(ret))
            CachedMigrationCode = ret.MIGRATION_CODE;
        RequestMigrationCodeResponded?.Invoke(ret);
    }

    public void InvokeBindResponded(RetBindAccount ret)
    {
        // The name arrives with the answer, so `HasAccountLink` can turn true without a new login.
        if (Succeeds(ret))
            SetLink(ret.LOGIN_METHOD, ret.NAME);
        BindAccountResponded?.Invoke(ret);
    }

    public void InvokeUnbindResponded(RetUnbindAccount ret)
    {
        // An empty name is what marks a platform as not linked.
        if (Succeeds(ret))
            SetLink(ret.LOGIN_METHOD, "");
        UnbindAccountResponded?.Invoke(ret);
    }

    /// <summary>
    /// Covers the three platforms that `HasAccountLink` looks at. For any other method, such as
    /// Google, nothing is stored, though the caller still raises its event.
    /// </summary>
    private void SetLink(LoginMethod method, string name)
    {
        switch (method)
        {
            case LoginMethod.Apple:
                AppleUserName = name;
                break;
            case LoginMethod.Twitter:
                TwitterUserName = name;
                break;
            case LoginMethod.PublisherPlatform:
                PublisherPlatformUserName = name;
                break;
        }
    }

    public void InvokeDeleteAccountResponded(RetDeleteAccount ret)
    {
        // Only the flag is cleared. The names of linked platforms stay until a login or unlink
        // replaces them, so `HasAccountLink` may still be true.
        if (Succeeds(ret))
            HasCachedLogin = false;
        DeleteAccountResponded?.Invoke(ret);
    }

    public void InvokeSetBirthResponded(RetSetBirth ret)
    {
        // The birth date isn't kept here; subscribers take it from the answer.
        Succeeds(ret);
        SetBirthResponded?.Invoke(ret);
    }

    public void InvokeRestoreAccountResponded(RetRestoreAccount ret)
    {
        Succeeds(ret);
        RestoreAccountResponded?.Invoke(ret);
    }

    public void InvokeClearAccountCacheResponded(RetClearAccountCache ret)
    {
        // Has the same effect on the remembered login as a deletion: the flag goes and the values
        // stay.
        if (Succeeds(ret))
            HasCachedLogin = false;
        ClearAccountCacheResponded?.Invoke(ret);
    }

    public void InvokeShareImageResponded(RetShareImage ret)
    {
        Succeeds(ret);
        ShareImageResponded?.Invoke(ret);
    }

    public void InvokeRequestAgreementResponded(RetRequestAgreement ret)
    {
        // `RequiredPopupAgreement` is left alone, as receiving the texts doesn't mean that the
        // player accepted them.
        Succeeds(ret);
        RequestAgreementResponded?.Invoke(ret);
    }

    public void InvokeShowSurveyResponded(RetSurvey ret)
    {
        // Nothing about the survey is remembered but its code.
        Succeeds(ret);
        ShowSurveyResponded?.Invoke(ret);
    }
}
