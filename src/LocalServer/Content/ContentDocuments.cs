using Newtonsoft.Json;
using Zorv.App;

namespace Zorv.LocalServer;

/// The documents that a client asks for before anything else. What they say can be changed while the server runs.
public sealed class ContentDocuments
{
    public const string GroupName = "Belltide";

    /// A client of an older version is asked to update.
    public string LatestClientVersion { get; set; } = "1.0.0";

    /// 1 open, 5 for invited accounts only, 6 out of order, 7 maintenance.
    public int ServerStatus { get; set; } = 1;

    /// From, to, text.
    public (DateTime StartDate, DateTime EndDate, string Text)? Maintenance { get; set; }

    /// Announces a maintenance before it begins.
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
