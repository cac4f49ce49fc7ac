using System.Globalization;
using System.Security.Cryptography;
using Newtonsoft.Json;

namespace Zorv.App;

/// <summary>
/// The publisher's side of a desktop: one guest account for each installation. Whatever needs a phone or the publisher's servers is
/// refused, never left without an answer.
/// </summary>
public sealed class DesktopAccounts
{
    private const string Terms = "Localize/Agreements";

    private Guest? guest;

    /// <summary>The player knows that the account is lost, and may choose a new one.</summary>
    private bool isLossTold;

    private Guest? Known => guest ??= GuestFile.Load();

    /// <summary>A new installation can have one account, its own, so there is nothing to choose. A lost one is replaced by choice alone.</summary>
    private bool IsAccountClear => Known?.IsRemembered ?? !GuestFile.IsDamaged;

    public static bool Knows(LoginPlatform? platform) => platform == LoginPlatform.DEVICE;

    public object? Call(string method, params object[] arguments)
    {
        switch (method)
        {
            case "SDKInit":
                guest = null;
                var isClear = IsAccountClear;
                Answer("OnInitNotify", ResultCode.OK, ("ISCACHE", isClear ? 1 : 0), ("LOGIN_UID", isClear ? Known?.Uid ?? "" : ""),
                    ("LOGIN_PLATFORM", (int)LoginPlatform.DEVICE));
                return null;
            case "QuickLogin":
                if (IsAccountClear)
                    LogIn();
                else
                    Answer("OnLoginNotify", ResultCode.UID_OR_TOKEN_INVALIDCERT);
                return null;
            case "SDKLogin" when arguments[0] is (int)LoginPlatform.DEVICE:
                LogIn();
                return null;
            case "SDKLogin":
                Answer("OnLoginNotify", ResultCode.SOCIAL_ACCOUNT_NOT_LINK, ("LOGIN_PLATFORM", arguments[0]));
                return null;
            case "SDKClearAccount":
                if (Known is Guest known)
                    Store(known with { IsRemembered = false });
                Answer("OnClearAccountInfoNotify", ResultCode.OK);
                return null;
            case "SDKGetAgreementInfo":
                var texts = JsonConvert.DeserializeObject<Dictionary<string, string[]>>(ResourceService.Load<string>(Terms) ?? "{}")!;
                Answer("OnGetAgreementNotify", ResultCode.OK,
                    ("Agreements", JsonConvert.SerializeObject(texts.GetValueOrDefault(GameSetting.Language.ToString()) ?? [])));
                return null;
            case "SDKLink" or "SDKNewAccountLink":
                Answer("OnLinkNotify", ResultCode.LINK_PLATFORM_ERROR);
                return null;
            case "SDKUnLink":
                Answer("OnUnLinkNotify", ResultCode.UNLINK_PLATFORM_ERROR);
                return null;
            case "SDKVerificationCodeReq":
                Answer("OnVerificationCodeNotify", ResultCode.SOCIAL_ACCOUNT_NOT_LINK);
                return null;
            case "SDKTranscodeReq":
                Answer("OnMigrationCodeNotify", ResultCode.SOCIAL_ACCOUNT_NOT_LINK);
                return null;
            case "SDKDeleteAccount":
                Delete();
                return null;
            case "SDKRebornAccount":
                Answer("OnRebornAccountNotify", ResultCode.ERROR_REBORN_FAILED);
                return null;
            case "SystemShare":
                Answer("OnSystemShareNotify", ResultCode.SHARE_NOT_SUPORT);
                return null;
            case "ShowSurvey":
                Answer("OnUserSurveyNotify", ResultCode.Error_Survey_Not_Found);
                return null;
            case "SDKGetDeviceID":
                return Machine.DeviceId;
            case "GetPresentUID":
                return Known?.Uid ?? "";
            case "GetPresentAccessToken":
                return Known?.Token ?? "";
            case "SDKToClipboard" when Machine.CopyText is Action<string> copy:
                copy((string)arguments[0]);
                return (int)ResultCode.OK;
            case "SDKToClipboard":
                return (int)ResultCode.SHARE_NOT_SUPORT;
            case "updateStoredToken":
                return false;
            case "SDKOnResume" or "SDKOnPause" or "SDKConifrmAgreement" or "SDKUserEventUpload" or "SDKServerToServer" or "SDKStore"
                or "ShowAiHelpFAQs" or "SDKGetAgreement" or "SDKGetErrorCode":
                return null;
            default:
                throw new MissingMethodException(nameof(DesktopAccounts), method);
        }
    }

    private void LogIn()
    {
        var isNew = Known == null;
        if (isNew && GuestFile.IsDamaged && !isLossTold)
        {
            isLossTold = true;
            Answer("OnLoginNotify", ResultCode.ERROR_REBORN_FAILED_NO_DELETE);
            return;
        }
        try
        {
            if (Known is not { IsRemembered: true })
                Store((Known ?? Make()) with { IsRemembered = true });
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            // An account that can't be kept would be lost with its progress.
            Log.Error("The guest account can't be stored", error);
            Answer("OnLoginNotify", ResultCode.ACCOUNT_CREATE_FAILED);
            return;
        }
        Answer("OnLoginNotify", ResultCode.OK, ("UID", Known!.Uid), ("ACCESS_TOKEN", Known.Token),
            ("LOGIN_PLATFORM", (int)LoginPlatform.DEVICE), ("ISNEW", isNew ? 1 : 0));
    }

    private void Delete()
    {
        try
        {
            GuestFile.Forget();
            guest = null;
            Answer("OnDeleteAccountNotify", ResultCode.OK);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Error("The guest account can't be deleted", error);
            Answer("OnDeleteAccountNotify", ResultCode.ERROR_HAD_DELETE);
        }
    }

    private static Guest Make() => new(
        (BitConverter.ToInt64(RandomNumberGenerator.GetBytes(8)) & long.MaxValue | 1).ToString(CultureInfo.InvariantCulture),
        Convert.ToHexStringLower(RandomNumberGenerator.GetBytes(32)), false);

    private void Store(Guest account)
    {
        GuestFile.Save(account);
        guest = account;
    }

    private static void Answer(string method, ResultCode code, params (string Name, object Value)[] fields)
    {
        var answer = new Dictionary<string, object> { ["METHOD"] = method, ["R_CODE"] = (int)code };
        foreach (var (name, value) in fields)
            answer[name] = value;
        NativeCallBack.CallBack(JsonConvert.SerializeObject(answer));
    }
}
