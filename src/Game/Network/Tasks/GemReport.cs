/*
 * Turns costs into gem events for the platform service.
 */
namespace Zorv.Network;

/// <summary>The publisher is told what gems were spent on.</summary>
internal static class GemReport
{
    public static void Send(string? eventName, ParcelCost? cost, long times = 1)
    {
        // A missing cost or currency gives null, which fails the test as 0 does. 40 gems 3 times
        // are sent as 120.
        if (cost?.Currency?.Gem * times is > 0 and var gems)
            Send(eventName, gems);
    }

    /// <summary>
    /// Skips the test above, so 0 is really sent.
    /// </summary>
    public static void SendFree(string? eventName) => Send(eventName, 0);

    private static void Send(string? eventName, long gems)
    {
        if (eventName is { Length: > 0 } && PlatformServiceManager.IsAlive)
            PlatformServiceManager.Instance.CurrentPlatformService?.ReportUserEvent(eventName,
                new() { ["user_id"] = $"{ZorvAccount.Instance.AccountInfo.AccountServerId}", ["gem"] = $"{gems}" });
    }
}
