/*
 * Holds the game's one platform service and turns its result codes into messages for the player.
 * The manager creates the service in OnCreate and hands pauses on to it; CheckResult takes the
 * code that a request returned and, on failure, opens a popup whose text ToErrorMessage fetches
 * from that same service.
 */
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
    /// <summary>True when the caller may go on; otherwise the player is told why not.</summary>
    public static bool CheckResult(int? resultCode)
    {
        // Null passes too, because a request like Login() returns it when its outcome comes only
        // by event.
        if (resultCode is null or 0)
            return true;
        var message = $"{ScreenLooks.Localize("PellamRequestFail")}\n({((ResultCodePellam)resultCode).ToErrorMessage()})";
        UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.Initialize(message, null));
        return false;
    }
}

public static class ExtensionResultCodePellam
{
    /// <summary>
    /// Languages other than Kr and Jp get the English text; without a service the text is empty.
    /// </summary>
    public static string ToErrorMessage(this ResultCodePellam resultCodePellam) =>
        PlatformServiceManager.Instance.CurrentPlatformService?.GetErrorMessage((int)resultCodePellam, GameSetting.Language switch
        {
            Language.Kr => LanguageTypePellam.KR,
            Language.Jp => LanguageTypePellam.JP,
            _ => LanguageTypePellam.EN,
        }) ?? "";
}
