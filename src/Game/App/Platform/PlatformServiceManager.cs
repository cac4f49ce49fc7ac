namespace Zorv.App;

public sealed class PlatformServiceManager : MonoSingleton<PlatformServiceManager>
{
    public PlatformService? CurrentPlatformService { get; private set; }

    public static Platform GetCurrentPlatform() => Platform.Pellam;

    protected override void OnCreate() => CurrentPlatformService = new PlatformServicePellam();

    protected override void OnPause(bool paused) => (CurrentPlatformService as PlatformServicePellam)?.Pause(paused);
}

public static class PlatformServiceHelper
{
    /// True when the caller may go on; otherwise the player is told why not.
    public static bool CheckResult(int? resultCode)
    {
        if (resultCode is null or 0)
            return true;
        AssetHost.ShowPopup(Text("POPUP_TITLE_NOTICE"), $"{Text("PellamRequestFail")}\n({((ResultCodePellam)resultCode).ToErrorMessage()})", Text("BUTTON_OK"), null);
        return false;
    }

    private static string Text(string key) => DataManager.Get<LocalizeData>()?.GetText(key) ?? key;
}

public static class ExtensionResultCodePellam
{
    public static string ToErrorMessage(this ResultCodePellam resultCodePellam) =>
        PlatformServiceManager.Instance.CurrentPlatformService?.GetErrorMessage((int)resultCodePellam, GameSetting.Language switch
        {
            Language.Kr => LanguageTypePellam.KR,
            Language.Jp => LanguageTypePellam.JP,
            _ => LanguageTypePellam.EN,
        }) ?? "";
}
