/*
 * Defines the contract for the publisher's library, the single access point to it, and the
 * groundwork its implementation inherits. Callers go through `NoxaSDK.Instance`, which holds a
 * `NoxaSDKAndroid`; that class takes settings loading, the stored token pair, address checks and
 * packaged error texts from `NoxaSDKCommon`. `Init` comes first, because it loads the settings and
 * prepares `NativeCallBack`, where later answers arrive. An int result of 0 from a login or link
 * request means only that it was passed on.
 */
using System.Text.RegularExpressions;

namespace Zorv.App;

/// <summary>
/// The publisher's library. Results given here are refusals; what came of a call is told later, through `NativeCallBack`.
/// </summary>
public interface INoxaSDK
{
    /// <summary>
    /// False means the packaged settings were unusable: nothing was sent to the device side, so no
    /// init answer will follow.
    /// </summary>
    public bool Init(string store);
    public void OnResume();
    public void OnPause();
    public void QuickLogin();
    public void LoginWithDevice();
    public void LoginWithFB(bool bIsCreateNewAccount);
    public void LoginWithTW(bool bIsCreateNewAccount);
    public void LoginWithGoogle(bool bIsCreateNewAccount);
    public void LoginWithApple(bool bIsCreateNewAccount);
    public int LoginWithMigrationCode(string code, string uid);
    public int LoginWithSDK(string strEmail, string strVerificationCode);
    public void NewAccountLink();
    public int LinkSocial(LoginPlatform platform, string strEmail, string strVerificationCode);
    public int UnlinkSocial(LoginPlatform platform);
    public int UnlinkSocial(LoginPlatform platform, string strEmail, string strVerificationCode);
    public int VerificationCodeReq(string strEmail);
    public void MigrationCodeRequest();
    public void ClearAccountInfo();
    public void DeleteAccount();
    public void RebornAccount();
    public void UserEventUpload(string strEventName, Dictionary<string, string>? strCallbackParameter);
    public string GetDeviceID();
    public string GetAgreement();
    public void ConifrmAgreement();
    public void GetAgreementInfo();
    public void SystemShare(string strShareText, Texture? texShare);
    public void RequestStoreReview();
    public void GoogleServerToServer(string devToken, string linkID, string eventName, string priceValue, string currencyCode);
    public string GetSDKRecommendedErrorMsg(int code, LanguageType type);
    public int SDKToClipboard(string cValue);
    public bool IOSAppleSignInAvailable();
    public string SDKGetUID();
    public string SDKGetAccessToken();
    public void ShowAiHelpFAQs(string serverId, string roleUid, string roleName, string roleCreateTime, int purchase, string[]? tags);
    public void ShowAiHelpFAQs();
    public int ShowSurvey(string activityID, string gameUID, string notifiyUrl);
}

public static class NoxaSDK
{
    public static INoxaSDK Instance { get; } = new NoxaSDKAndroid();
}

public abstract partial class NoxaSDKCommon
{
    /// <summary>
    /// These are the names of values already saved on devices; under other names the stored pair
    /// would no longer be found or erased.
    /// </summary>
    private const string TokenKey = "noxa_token", UidKey = "noxa_uid";

    /// <summary>Left by older versions; nothing writes one any more.</summary>
    protected static string? StoredToken => Settings.Has(TokenKey) ? Settings.Get(TokenKey) : null;

    protected static string? StoredUID => Settings.Has(UidKey) ? Settings.Get(UidKey) : null;

    /// <summary>
    /// Token and uid go together, since one is of no use to the upload without the other; the
    /// single `Save` comes after both deletions.
    /// </summary>
    protected static void EraseStored()
    {
        Settings.Delete(TokenKey);
        Settings.Delete(UidKey);
        Settings.Save();
    }

    /// <summary>
    /// Settings come first: when they fail, `NativeCallBack` is left unprepared and the caller
    /// stops before it makes any call to the device side.
    /// </summary>
    protected static bool LoadConfig()
    {
        if (!NoxaSdkData.Instance.Init())
            return false;
        NativeCallBack.Instance.Init();
        return true;
    }

    [GeneratedRegex(@"^\w+([-+.]\w+)*@\w+([-.]\w+)*\.\w+([-.]\w+)*$")]
    private static partial Regex Plain();

    [GeneratedRegex(@"[\w!#$%&'*+/=?^_`{|}~-]+(?:\.[\w!#$%&'*+/=?^_`{|}~-]+)*@(?:[\w](?:[\w-]*[\w])?\.)+[\w](?:[\w-]*[\w])?")]
    private static partial Regex Anywhere();

    [GeneratedRegex(@"^[a-zA-Z0-9._%+-]+@[a-zA-Z0-9.-]+\.[a-zA-Z]{2,}$")]
    private static partial Regex Latin();

    public static bool IsEmail(string? strText)
    {
        if (string.IsNullOrEmpty(strText))
            return false;
        Regex[] patterns = [Plain(), Anywhere(), Latin()];
        for (var i = 0; i < patterns.Length; i++)
        {
            if (patterns[i].IsMatch(strText))
                return true;
            NoxaDebug.Log($"IsEmail regex{i + 1} error");
        }
        return false;
    }

    /// <summary>From the texts delivered with the application.</summary>
    protected static string FindErrorText(int code, LanguageType type) =>
        NoxaSdkData.Instance.ErrorMSG?.GetValueOrDefault(code) is string[] row && (int)type < row.Length ? $"{row[(int)type]}({code})"
        : $"Unknown Error({code})";
}
