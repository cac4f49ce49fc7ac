/*
 * Turns the game's account, sharing, survey and support requests into calls of the publisher's
 * library, and the library's events back into the game's answers. The constructor subscribes to
 * the events, Init then starts the library, and OnInitEvent reports how that went. A request such
 * as Login or BindAccount returns null or an immediate code, which Keep also stores in
 * LastResultCode, while its outcome comes through a handler that fills an answer and passes it to
 * an Invoke method. SetBirth alone goes to the game's own server. ExtensionPellam translates login
 * methods between both sides.
 */
using System.Globalization;

namespace Zorv.App;

/// <summary>The platform service on top of the publisher's library.</summary>
public sealed class PlatformServicePellam : PlatformService
{
    private const string Store = "googleplay";

    /// <summary>
    /// Subscribes before anyone can call Init, so that no answer finds its handler missing. The
    /// event source is shared: a second instance would add its own handlers to it.
    /// </summary>
    public PlatformServicePellam()
    {
        var events = NoxasdkEvent.Instance;
        events.InitEvent += OnInitEvent;
        events.LoginEvent += OnLoginEvent;
        // Answers that carry nothing beyond code and text are built on the spot; those with more
        // fields have a handler of their own.
        events.VerificationCodeEvent += ret => InvokeRequestVerificationCodeResponded(Answer<RetRequestVerificationCode>(ret));
        events.MigrationCodeEvent += OnMigrationCodeEvent;
        events.LinkEvent += OnLinkEvent;
        events.UnLinkEvent += OnUnLinkEvent;
        events.DeleteAccountEvent += ret => InvokeDeleteAccountResponded(Answer<RetDeleteAccount>(ret));
        events.RebornAccountEvent += ret => InvokeRestoreAccountResponded(Answer<RetRestoreAccount>(ret));
        events.ClearAccountInfoEvent += ret => InvokeClearAccountCacheResponded(Answer<RetClearAccountCache>(ret));
        events.SystemShareEvent += ret => InvokeShareImageResponded(Answer<RetShareImage>(ret));
        events.GetAgreementEvent += OnGetAgreementEvent;
        events.UserSurveyEvent += ret => InvokeShowSurveyResponded(Answer<RetSurvey>(ret));
    }

    private static INoxaSDK Sdk => NoxaSDK.Instance;

    /// <summary>
    /// The value of an assignment is what was assigned, so this stores the code and returns it in
    /// one step.
    /// </summary>
    private int Keep(int code) => LastResultCode = code;

    /// <summary>
    /// A method without a counterpart at the publisher reaches Knows as null.
    /// </summary>
    public override bool IsAvailable(LoginMethod method) => DesktopAccounts.Knows(method.Switch());

    public override bool Init()
    {
        NoxaSdkData.Instance.IS_DEVICE_NEW_CREATE = true;
        var isStarted = Sdk.Init(Store);
        // True means only that the start is under way; success or failure is told by OnInitEvent.
        State = isStarted ? PlatformServiceState.WaitInitResponded : PlatformServiceState.InitFailed;
        return isStarted;
    }

    public override int? Login()
    {
        // Gives no code of its own, hence the null; LastResultCode keeps its old value and
        // OnLoginEvent brings the result.
        Sdk.QuickLogin();
        return null;
    }

    public override int? Login(LoginMethod loginMethod, params string[]? arguments)
    {
        // Called only for its exception, which stops an unknown method before the library is
        // touched. GooglePlay passes here, since it has a counterpart, but has no case below and
        // ends in the NotSupportedException.
        Known(loginMethod);
        switch (loginMethod)
        {
            case LoginMethod.Device:
                Sdk.LoginWithDevice();
                return null;
            case LoginMethod.MigrationCode:
                // The order counts: the migration code comes first, the uid second.
                var (code, uid) = Two(arguments);
                return Keep(Sdk.LoginWithMigrationCode(code, uid));
            case LoginMethod.PublisherPlatform:
                var (address, verification) = Two(arguments);
                return Keep(Sdk.LoginWithSDK(address, verification));
            case LoginMethod.Twitter:
                Sdk.LoginWithTW(false);
                return null;
            case LoginMethod.FaceBook:
                Sdk.LoginWithFB(false);
                return null;
            case LoginMethod.Google:
                Sdk.LoginWithGoogle(false);
                return null;
            case LoginMethod.Apple:
                Sdk.LoginWithApple(false);
                return null;
            default:
                throw new NotSupportedException($"There is no login with {loginMethod}.");
        }
    }

    private static LoginPlatform Known(LoginMethod method) =>
        method.Switch() ?? throw new ArgumentException($"The publisher knows no {method}.", nameof(method));

    /// <summary>
    /// Matches exactly two elements. Null, one text or three texts throw, and as callers unpack the
    /// pair first, the library is not called then.
    /// </summary>
    private static (string, string) Two(string[]? arguments) =>
        arguments is [var first, var second] ? (first, second)
        : throw new ArgumentOutOfRangeException(nameof(arguments), "Two texts are needed.");

    public override int RequestVerificationCode(string identifier) => Sdk.VerificationCodeReq(identifier);

    public override void RequestMigrationCode() => Sdk.MigrationCodeRequest();

    public override string GetUid() => Sdk.SDKGetUID();

    public override string GetAccessToken() => Sdk.SDKGetAccessToken();

    public override int BindAccount(LoginMethod loginMethod, params string[]? arguments)
    {
        var platform = Known(loginMethod);
        // Only PublisherPlatform needs an address and a code. For the others the arguments are
        // ignored, whatever their number, and empty texts go to the library.
        var (address, code) = loginMethod == LoginMethod.PublisherPlatform ? Two(arguments) : ("", "");
        return Keep(Sdk.LinkSocial(platform, address, code));
    }

    public override int UnbindAccount(LoginMethod loginMethod, params string[]? arguments)
    {
        var platform = Known(loginMethod);
        // Here too the arguments count only for PublisherPlatform; the others return before Two
        // could throw over missing ones.
        if (loginMethod != LoginMethod.PublisherPlatform)
            return Keep(Sdk.UnlinkSocial(platform));
        var (address, code) = Two(arguments);
        return Keep(Sdk.UnlinkSocial(platform, address, code));
    }

    public override void BindGuest() => Sdk.NewAccountLink();

    public override void ClearAccountCache() => Sdk.ClearAccountInfo();

    public override void ReportUserEvent(string eventName, Dictionary<string, string>? callbackParameter) =>
        Sdk.UserEventUpload(eventName, callbackParameter);

    public override void ShareImage(string text, Texture? image) => Sdk.SystemShare(text, image);

    public override void ReviewAppStore() => Sdk.RequestStoreReview();

    public override void ShowAiHelpFAQs() => Sdk.ShowAiHelpFAQs();

    public override void ShowAiHelpFAQs(string serverId, string roleId, string roleName, string roleCreateTime, int purchase,
        string[]? tags) =>
        Sdk.ShowAiHelpFAQs(serverId, roleId, roleName, roleCreateTime, purchase, tags);

    public override void DeleteAccount() => Sdk.DeleteAccount();

    /// <summary>The game's server keeps the date; the queue's next ticket brings it back.</summary>
    public override int SetBirth(string birth)
    {
        // Refuses a wrong length and days that do not exist: "20010230" has eight digits, but
        // February has no 30th, so LOGIN_PARAM_MISS is returned, nothing is sent and no answer
        // event follows.
        if (birth.Length != 8 || !DateTime.TryParseExact(birth, "yyyyMMdd", CultureInfo.InvariantCulture, DateTimeStyles.None, out var day))
            return Keep((int)ResultCodePellam.LOGIN_PARAM_MISS);
        // The callback reports what became of the request: 0 if the server answered, otherwise
        // LOGIN_PARAM_MISS, with the date as the caller wrote it.
        NetworkTaskManager.Send(new AccountBirthDayNetworkTask { BirthDay = day }, task => InvokeSetBirthResponded(new RetSetBirth
        {
            BIRTH = birth,
            RESULT_CODE = task.IsAnswered ? 0 : (int)ResultCodePellam.LOGIN_PARAM_MISS
        }));
        // Says only that the date was accepted and sent, not that the server has stored it.
        return Keep(0);
    }

    public override void RestoreAccount() => Sdk.RebornAccount();

    public override string GetDeviceId() => Sdk.GetDeviceID();

    public override void ConfirmAgreement()
    {
        Sdk.ConifrmAgreement();
        // Cleared right after the call, without waiting for an event; if the call throws, the flag
        // stays as it was.
        RequiredPopupAgreement = false;
    }

    public override string GetAgreementUrl() => Sdk.GetAgreement();

    public override void RequestAgreement() => Sdk.GetAgreementInfo();

    public override void GoogleServerToServer(string devToken, string linkId, string eventName, string priceValue, string currencyCode) =>
        Sdk.GoogleServerToServer(devToken, linkId, eventName, priceValue, currencyCode);

    /// <summary>
    /// The language is converted by number, so both enums must give the same language the same
    /// value.
    /// </summary>
    public override string GetErrorMessage(int errorCode, LanguageTypePellam languageType) =>
        Sdk.GetSDKRecommendedErrorMsg(errorCode, (LanguageType)languageType);

    public override int CopyToClipboard(string value) => Keep(Sdk.SDKToClipboard(value));

    public override bool IsAppleSignInAvailable() => Sdk.IOSAppleSignInAvailable();

    public override int ShowSurvey(string activityId, string notifyUrl) => Keep(Sdk.ShowSurvey(activityId, GetUid(), notifyUrl));

    /// <summary>
    /// Pauses and resumes that come before the service is Ready are dropped, not kept for later.
    /// OnInitEvent therefore calls OnResume itself when the library reports success.
    /// </summary>
    public void Pause(bool pause)
    {
        if (State != PlatformServiceState.Ready)
            return;
        if (pause)
            Sdk.OnPause();
        else
            Sdk.OnResume();
    }

    /// <summary>
    /// Copies only what all the library's answers share. A handler must fill the remaining fields
    /// before it invokes the event, or listeners see their defaults.
    /// </summary>
    private static T Answer<T>(SdkAnswer ret) where T : PlatformAnswer, new() =>
        new() { RESULT_CODE = (int)ret.R_CODE, RESULT_DESCRIPTION = ret.R_MSG };

    private void OnInitEvent(InitRet ret)
    {
        if (ret.R_CODE == ResultCode.OK)
            Sdk.OnResume();
        var answer = Answer<RetInit>(ret);
        // The library tells yes or no in numbers; here only values above zero mean yes.
        answer.HAS_CACHED_LOGIN = ret.ISCACHE > 0;
        answer.CACHED_LOGIN_METHOD = ret.LOGIN_PLATFORM.Switch();
        answer.CACHED_UID = ret.LOGIN_UID;
        answer.CACHED_NAME = ret.LOGIN_NAME;
        answer.IS_SIMULATOR = ret.R_VIRTUAL > 0;
        answer.REQUIRED_POPUP_AGREEMENT = ret.IS_POPUP_AGREEMENT > 0;
        InvokeInitResponded(answer);
    }

    private void OnLoginEvent(LoginRet ret)
    {
        // Filled in the same way whether the login succeeded or not, so listeners have to look at
        // RESULT_CODE before they rely on the other fields.
        var answer = Answer<RetLogin>(ret);
        answer.ACCESS_TOKEN = ret.ACCESS_TOKEN;
        answer.LOGIN_METHOD = ret.LOGIN_PLATFORM.Switch();
        answer.UID = ret.UID;
        answer.DELETE_TIME = ret.R_DELETETIME;
        answer.MIGRATION_CODE = ret.MIGRATIONCODE;
        answer.PUBLISHER_PLATFORM_NAME = ret.SDK_NAME;
        answer.TWITTER_NAME = ret.TWITTER_NAME;
        answer.FACEBOOK_NAME = ret.FACEBOOK_NAME;
        answer.GOOGLE_EMAIL = ret.GOOGLE_EMAIL;
        answer.APPLE_ID = ret.APPLE_ID;
        // Any number but zero means yes here, while ISNEW below must be above zero: -1 would count
        // as yes here and as no there.
        answer.IS_CAN_BIND_GUEST = ret.ISCAN_BIND_GUEST != 0;
        answer.IS_NEW = ret.ISNEW > 0;
        InvokeLoginResponded(answer);
    }

    private void OnMigrationCodeEvent(MigrationCodeRet ret)
    {
        var answer = Answer<RetRequestMigrationCode>(ret);
        answer.MIGRATION_CODE = ret.MIGRATIONCODE;
        answer.UID = ret.UID;
        InvokeRequestMigrationCodeResponded(answer);
    }

    private void OnLinkEvent(LinkRet ret)
    {
        var answer = Answer<RetBindAccount>(ret);
        answer.LOGIN_METHOD = ret.LOGIN_PLATFORM.Switch();
        answer.NAME = ret.SOCAIL_NAME;
        answer.ACCESS_TOKEN = ret.ACCESS_TOKEN;
        InvokeBindResponded(answer);
    }

    private void OnUnLinkEvent(UnLinkRet ret)
    {
        var answer = Answer<RetUnbindAccount>(ret);
        answer.LOGIN_METHOD = ret.LOGIN_PLATFORM.Switch();
        answer.NAME = ret.SOCAIL_NAME;
        InvokeUnbindResponded(answer);
    }

    private void OnGetAgreementEvent(GetAgreementRet ret)
    {
        var answer = Answer<RetRequestAgreement>(ret);
        answer.AGREEMENTS = ret.Agreements;
        InvokeRequestAgreementResponded(answer);
    }
}

public static class ExtensionPellam
{
    /// <summary>
    /// Each method may appear only once, because Platforms is this table turned round and
    /// ToDictionary throws on a repeated key. A new entry also gets through Known, but Login still
    /// needs a case for it.
    /// </summary>
    private static readonly Dictionary<LoginPlatform, LoginMethod> Methods = new()
    {
        [LoginPlatform.DEVICE] = LoginMethod.Device,
        [LoginPlatform.MIGRATIONCODE] = LoginMethod.MigrationCode,
        [LoginPlatform.TWITTER] = LoginMethod.Twitter,
        [LoginPlatform.FACEBOOK] = LoginMethod.FaceBook,
        [LoginPlatform.PELLAM] = LoginMethod.PublisherPlatform,
        [LoginPlatform.GOOGLE] = LoginMethod.Google,
        [LoginPlatform.GOOGLEPLAY] = LoginMethod.GooglePlay,
        [LoginPlatform.APPLE] = LoginMethod.Apple,
    };

    /// <summary>
    /// Has to stand below Methods: static fields are initialised in the order of the text, and
    /// Methods would still be null above it.
    /// </summary>
    private static readonly Dictionary<LoginMethod, LoginPlatform> Platforms = Methods.ToDictionary(static pair => pair.Value,
        static pair => pair.Key);

    /// <summary>
    /// A platform missing from the table gives the LoginMethod whose value is zero, so callers
    /// cannot tell it from a real match. The opposite direction gives null instead.
    /// </summary>
    public static LoginMethod Switch(this LoginPlatform platform) => Methods.GetValueOrDefault(platform);

    public static LoginPlatform? Switch(this LoginMethod method) => Platforms.TryGetValue(method, out var platform) ? platform : null;
}
