using Newtonsoft.Json;

namespace Zorv.LocalServer;

/// <summary>The documents that a client asks for before anything else. What they say can be changed while the server runs.</summary>
public sealed class ContentDocuments
{
    public const string GroupName = "Belltide";

    /// <summary>A client of an older version is asked to update.</summary>
    public string LatestClientVersion { get; set; } = "1.0.0";

    /// <summary>1 open, 5 for invited accounts only, 6 out of order, 7 maintenance.</summary>
    public int ServerStatus { get; set; } = 1;

    /// <summary>From, to, text.</summary>
    public (DateTime StartDate, DateTime EndDate, string Text)? Maintenance { get; set; }

    /// <summary>Announces a maintenance before it begins.</summary>
    public (DateTime StartDate, DateTime EndDate, string Text)? Notice { get; set; }

    internal string ServerInfo(string root) => Write(new ServerInfoData
    {
        ConnectionGroups =
        [
            new()
            {
                Name = GroupName,
                ManagementDataUrl = root + "/management.json",
                AddressablesCatalogUrlRoot = root + "/content",
                IsProductionAddressables = false,
                ApiUrl = root + "/api/",
                GatewayUrl = root + "/gateway/",
                KibanaLogUrl = root + "/log",
                ProhibitedWordBlackListUri = root + "/words/blacklist.csv",
                ProhibitedWordWhiteListUri = root + "/words/whitelist.csv",
                CustomerServiceUrl = root + "/help",
                BundleVersion = LatestClientVersion,
            },
        ],
    });

    internal string Management() => Write(new
    {
        Notices = Array.Empty<object>(),
        Events = Array.Empty<object>(),
        Banners = Array.Empty<object>(),
        GuidePopup = Array.Empty<object>(),
        ServerStatus,
        LatestClientVersion,
        Maintenance = Maintenance is { } work ? new { work.StartDate, work.EndDate, work.Text } : null,
        NotificationBeforeMaintenance = Notice is { } notice ? new { PopupType = 0, notice.StartDate, notice.EndDate, notice.Text } : null,
    });

    private static string Write(object document) => JsonConvert.SerializeObject(document, new JsonSerializerSettings { NullValueHandling = NullValueHandling.Ignore });
}
