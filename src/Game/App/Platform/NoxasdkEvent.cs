/*
 * Describes the answers of the publisher's library and distributes them. For each kind of answer
 * there is a data type, a subscription member on `NoxasdkEvent` and a `Handle...Notify` method
 * that hands the answer to the subscribers. These methods go through `Raise`, which skips answers
 * nobody listens to and keeps a subscriber's exception from reaching the code that delivered the
 * answer. The init answer also switches the library's log on or off.
 */
namespace Zorv.App;

/// <summary>
/// The numbers cross the bridge as plain ints, so they must not change. `LoginMethod` counts
/// differently: Twitter is 2 here but 4 there, so convert by name and never by cast.
/// </summary>
public enum LoginPlatform
{
    DEVICE = 0,
    MIGRATIONCODE = 1,
    TWITTER = 2,
    FACEBOOK = 3,

    /// <summary>The publisher's own account.</summary>
    PELLAM = 4,
    GOOGLE = 5,
    GOOGLEPLAY = 8,
    APPLE = 9,
    AMAZON = 10,
    NINTENDO = 11,
}

/// <summary>
/// Used as an index into a row of `NoxaSdkData.ErrorMSG`: MSG_JP reads row[2]. A fifth language
/// also needs a larger `LanguageCount`.
/// </summary>
public enum LanguageType
{
    MSG_CN = 0,
    MSG_EN = 1,
    MSG_JP = 2,
    MSG_KR = 3,
}

/// <summary>What the publisher's library answers. Field names are the keys of its JSON; flags come as numbers.</summary>
public abstract class SdkAnswer
{
    /// <summary>
    /// Defaults to 0 when nothing sets it.
    /// </summary>
    public ResultCode R_CODE;
    public string R_MSG = "";
}

public sealed class InitRet : SdkAnswer
{
    public int R_VIRTUAL;
    public int ISCACHE;
    public string LOGIN_UID = "";
    public string LOGIN_NAME = "";
    public int IS_POPUP_AGREEMENT;
    public LoginPlatform LOGIN_PLATFORM;
    /// <summary>
    /// A bool, unlike the numeric flags above. `HandleInitNotify` copies it to
    /// `NoxaSdkData.IsShowLog`.
    /// </summary>
    public bool SHOW_LOG;
}

public sealed class LoginRet : SdkAnswer
{
    public string ACCESS_TOKEN = "";
    public string UID = "";
    public LoginPlatform LOGIN_PLATFORM;
    public string FACEBOOK_NAME = "";
    public string TWITTER_NAME = "";
    public string SDK_NAME = "";
    public string GOOGLE_EMAIL = "";
    public int ISCAN_BIND_GUEST;
    public int ISNEW;
    public string APPLE_ID = "";
    public string R_DELETETIME = "";
    public string MIGRATIONCODE = "";
}

public sealed class LinkRet : SdkAnswer
{
    public LoginPlatform LOGIN_PLATFORM;
    /// <summary>
    /// The spelling is that of the JSON key, so correcting it would lose the value.
    /// </summary>
    public string SOCAIL_NAME = "";
    public string ACCESS_TOKEN = "";
}

public sealed class UnLinkRet : SdkAnswer
{
    public LoginPlatform LOGIN_PLATFORM;
    public string SOCAIL_NAME = "";
}

public sealed class MigrationCodeRet : SdkAnswer
{
    public string MIGRATIONCODE = "";
    public string UID = "";
}

/// <summary>
/// Adds nothing to code and message, but its own type keeps its event and handler from being mixed
/// up with those of other answers.
/// </summary>
public sealed class VerificationCodeRet : SdkAnswer;

public sealed class SystemShareRet : SdkAnswer;

public sealed class ClearAccountInfoRet : SdkAnswer;

public sealed class DeleteAccountRet : SdkAnswer;

public sealed class RebornAccountRet : SdkAnswer;

public sealed class SurveyRet : SdkAnswer;

public sealed class GetAgreementRet : SdkAnswer
{
    public string Agreements = "";
}

/// <summary>
/// Has no `SdkAnswer` base, so subscribers get neither a code nor a message.
/// </summary>
public sealed class GetUnderAgreementRet;

public sealed class MessageRet;

public sealed class CertRet;

/// <summary>Hands the library's answers to its subscribers. A failing subscriber ends as a line in the log.</summary>
public sealed class NoxasdkEvent
{
    public static NoxasdkEvent Instance { get; } = new();

    /// <summary>
    /// As events these can be raised from this class alone; others may just add or remove handlers.
    /// </summary>
    public event Action<InitRet>? InitEvent;
    public event Action<LoginRet>? LoginEvent;
    public event Action<LinkRet>? LinkEvent;
    public event Action<UnLinkRet>? UnLinkEvent;
    public event Action<MigrationCodeRet>? MigrationCodeEvent;
    public event Action<VerificationCodeRet>? VerificationCodeEvent;
    public event Action<SystemShareRet>? SystemShareEvent;
    public event Action<ClearAccountInfoRet>? ClearAccountInfoEvent;
    public event Action<DeleteAccountRet>? DeleteAccountEvent;
    public event Action<GetAgreementRet>? GetAgreementEvent;
    public event Action<RebornAccountRet>? RebornAccountEvent;
    public event Action<SurveyRet>? UserSurveyEvent;

    // Without a caller yet.
    public Action<GetUnderAgreementRet>? GetUnderAgreementEvent;
    /// <summary>
    /// Plain delegate fields and not events, so outside code could assign them: subscribe with +=
    /// or earlier handlers are lost.
    /// </summary>
    public Action<MessageRet>? MessageReceivedEvent;
    public Action<CertRet>? UserCertEvent;

    /// <summary>
    /// `handlers` is a snapshot, so subscribing or unsubscribing during the call takes effect from
    /// the next answer on. An exception ends the whole call: with three handlers, if the second
    /// throws, the third is not run.
    /// </summary>
    private static void Raise<T>(Action<T>? handlers, T ret, Action? before = null)
    {
        if (handlers == null)
            return;
        try
        {
            // Runs ahead of the subscribers so that they already see its effect, and not at all
            // when there are none. If it throws, the handlers are skipped too.
            before?.Invoke();
            handlers(ret);
        }
        catch (Exception error)
        {
            Log.Error("[NoxaSDK]: exception", error);
        }
    }

    /// <summary>
    /// The log switch is set first, so what the subscribers write to the library's log already
    /// follows the new setting.
    /// </summary>
    public void HandleInitNotify(InitRet ret) => Raise(InitEvent, ret, () => NoxaSdkData.Instance.IsShowLog = ret.SHOW_LOG);

    public void HandleLoginNotify(LoginRet ret) => Raise(LoginEvent, ret);

    public void HandleLinkNotify(LinkRet ret) => Raise(LinkEvent, ret);

    public void HandleUnLinkNotify(UnLinkRet ret) => Raise(UnLinkEvent, ret);

    public void HandleMigrationCodeNotify(MigrationCodeRet ret) => Raise(MigrationCodeEvent, ret);

    public void HandleVerificationCodeNotify(VerificationCodeRet ret) => Raise(VerificationCodeEvent, ret);

    public void HandleSystemShareNotify(SystemShareRet ret) => Raise(SystemShareEvent, ret);

    public void HandleGetUnderAgreementNotify(GetUnderAgreementRet ret) => Raise(GetUnderAgreementEvent, ret);

    public void HandleClearAccountInfoNotify(ClearAccountInfoRet ret) => Raise(ClearAccountInfoEvent, ret);

    public void HandleDeleteAccountNotify(DeleteAccountRet ret) => Raise(DeleteAccountEvent, ret);

    public void HandleRebornAccountNotify(RebornAccountRet ret) => Raise(RebornAccountEvent, ret);

    /// <summary>
    /// Ends in `GetAgreementEvent`, whose name lacks the "Info" of this method; the answer to
    /// `GetAgreementInfo` is meant to be heard there.
    /// </summary>
    public void HandleGetAgreementInfoNotify(GetAgreementRet ret) => Raise(GetAgreementEvent, ret);

    public void HandleMessageReceivedNotify(MessageRet ret) => Raise(MessageReceivedEvent, ret);

    public void HandleUserSurveyNotify(SurveyRet ret) => Raise(UserSurveyEvent, ret);

    /// <summary>
    /// With no subscriber the field is null and `Raise` returns at once, as for every other answer.
    /// </summary>
    public void HandleUserCertNotify(CertRet ret) => Raise(UserCertEvent, ret);
}
