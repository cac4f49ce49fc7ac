/*
 * Carries the answers that `PlatformService` hands to its subscribers, one type for each kind of
 * request. Its `Invoke...` methods read the code first, copy some of the other fields into the
 * remembered login on success, and pass the same object on.
 */
namespace Zorv.App;

/// <summary>Code 0 is success; for any other the service has a text.</summary>
public abstract class PlatformAnswer
{
    /// <summary>
    /// Becomes `LastResultCode` in `PlatformService`, for success and failure alike.
    /// </summary>
    public int RESULT_CODE;
    public string RESULT_DESCRIPTION = "";
}

public sealed class RetInit : PlatformAnswer
{
    public bool HAS_CACHED_LOGIN;
    /// <summary>
    /// The cached values count only when `HAS_CACHED_LOGIN` is true; otherwise
    /// `InvokeInitResponded` ignores them.
    /// </summary>
    public LoginMethod CACHED_LOGIN_METHOD;
    public string CACHED_UID = "";
    public string CACHED_NAME = "";
    public bool IS_SIMULATOR;
    public bool REQUIRED_POPUP_AGREEMENT;
}

public sealed class RetLogin : PlatformAnswer
{
    public string ACCESS_TOKEN = "";
    public LoginMethod LOGIN_METHOD;
    public string UID = "";
    public string DELETE_TIME = "";
    public string MIGRATION_CODE = "";
    public string PUBLISHER_PLATFORM_NAME = "";
    public string TWITTER_NAME = "";
    public string FACEBOOK_NAME = "";
    public string GOOGLE_EMAIL = "";
    public string APPLE_ID = "";
    public bool IS_CAN_BIND_GUEST;
    public bool IS_NEW;
}

public sealed class RetRequestVerificationCode : PlatformAnswer;

public sealed class RetRequestMigrationCode : PlatformAnswer
{
    /// <summary>
    /// On success it replaces `CachedMigrationCode`.
    /// </summary>
    public string MIGRATION_CODE = "";
    public string UID = "";
}

public sealed class RetBindAccount : PlatformAnswer
{
    public LoginMethod LOGIN_METHOD;
    /// <summary>
    /// Remembered as the user name of the linked account for Apple, Twitter and the publisher's
    /// platform; other methods leave no trace there.
    /// </summary>
    public string NAME = "";
    public string ACCESS_TOKEN = "";
}

public sealed class RetUnbindAccount : PlatformAnswer
{
    public LoginMethod LOGIN_METHOD;
    /// <summary>
    /// Not used when the link is cleared: the remembered name is emptied whatever stands here.
    /// </summary>
    public string NAME = "";
}

public sealed class RetDeleteAccount : PlatformAnswer;

public sealed class RetSetBirth : PlatformAnswer
{
    public string BIRTH = "";
}

public sealed class RetRestoreAccount : PlatformAnswer;

public sealed class RetClearAccountCache : PlatformAnswer;

public sealed class RetShareImage : PlatformAnswer;

public sealed class RetSurvey : PlatformAnswer;

public sealed class RetRequestAgreement : PlatformAnswer
{
    /// <summary>A JSON array of texts: the terms of use, then the privacy policy.</summary>
    public string AGREEMENTS = "";
}
