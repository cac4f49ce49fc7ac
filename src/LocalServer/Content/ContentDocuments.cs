using Newtonsoft.Json;

namespace Zorv.LocalServer;

/// <summary>The documents that a client asks for before anything else. What they say can be changed while the server runs.</summary>
public sealed class ContentDocuments
{
    public const string GroupName = "Belltide";

    internal const string Korean = "ko", Japanese = "ja";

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

    /// <summary>`language` is that of the player's client, as browsers name it.</summary>
    internal string Management(string root, string language) => Write(new
    {
        // What has begun last is read first.
        Notices = Runs.Select((run, i) => Run(root, language, 1 + i, run)).Where(IsOn).OrderByDescending(static run => run.StartDate).Take(1)
            .Append(Page(root, language, 21, "shop", "상점 소식", "ショップだより")).Append(Page(root, language, 22, "coupon", "축하 쿠폰", "お祝いクーポン"))
            .Append(Welcome(root, language)),
        Events = Runs.Select((run, i) => Run(root, language, 5 + i, run))
            .Append(Page(root, language, 11, "pickup", "물마루를 읽는 사람", "波頭を読む人"))
            .Append(Page(root, language, 12, "free", "무료 만남", "無料の出会い")),
        // The strip of the lobby, then the tabs of the recruitment, which are lower.
        Banners = new[] { (2, "pickup", EventContentType.Gacha), (Songs, "music", EventContentType.MinigameRhythmEvent),
            (3, "harbour", EventContentType.Gacha), (1, "welcome", EventContentType.Gacha) }
            .Select((banner, i) => Banner(root, i + 1, banner.Item1, $"{banner.Item2}_{language}", BannerDisplayType.Lobby, banner.Item3))
            .Concat(Recruitments
                .Select(id => Banner(root, 10 + id, id, $"recruit_{id}_{language}", BannerDisplayType.Gacha))),
        GuidePopup = HasNewcomers() ? new[] { Greeting(root, language) } : [],
        // Written by the game server from what it draws.
        GachaProbabilityDisplay = Recruitments
        .Select(banner => new
        {
            GachaProbabilityDisplayId = banner,
            Url = $"{root}/rates/{banner}.html",
            LinkedLobbyBannerId = banner,
            // The banner's own row says it.
            GachaDisplayTag = -1
        }),
        // The table's dates of the banners that never close would tell players nothing.
        GachaPeriodDisplay = new[] { 1, 2, 3, 4, 7, 8, 9, 10, 11 }
        .Select(banner => new { GachaPeriodDisplayId = banner, Text = In(language, "언제나 열려 있음", "いつでも開催中") }),
        ServerStatus,
        LatestClientVersion,
        Maintenance = Maintenance is { } work ? new { work.StartDate, work.EndDate, work.Text } : null,
        NotificationBeforeMaintenance = Notice is { } notice ? new { PopupType = 0, notice.StartDate, notice.EndDate, notice.Text } : null,
    });

    /// <summary>The game server's, on whatever day it plays.</summary>
    public Func<DateTime> Clock { get; set; } = static () => DateTime.Now;

    private const int NextMonth = 0;

    /// <summary>What runs for some days of each month, as content/NUMBERS.md plans them. The client shows those of today.</summary>
    private static readonly (string Page, int From, int To, string Korean, string Japanese)[] MonthlyRuns =
    [
        ("alleys", 1, 10, "불 꺼진 골목", "灯りの消えた小路"), ("fair", 10, 20, "등불 축제", "灯籠祭り"),
        ("breakwater", 10, 20, "모두의 방파제", "みんなの防波堤"), ("quay", 20, NextMonth, "썰물 부두", "引き潮の桟橋"),
    ];

    /// <summary>That plan's last month ends then. No notice calls to a place that isn't there.</summary>
    private static readonly DateTime LastRunsEnd = new(2031, 1, 1, 4, 0, 0);

    private (string Page, int From, int To, string Korean, string Japanese)[] Runs => Clock() < LastRunsEnd ? MonthlyRuns : [];

    /// <summary>Days begin at four, months as well.</summary>
    private DateTime DayOfMonth(int day)
    {
        var today = Clock().AddHours(-4).Date;
        var month = new DateTime(today.Year, today.Month, 1).AddHours(4);
        return day == NextMonth ? month.AddMonths(1) : month.AddDays(day - 1);
    }

    /// <summary>What no season brings is announced with each month.</summary>
    private DateTime Since => DayOfMonth(1).Date;

    private DateTime Until => Clock().Date.AddDays(12);

    private static string Pages(string root) => root + "/content/pages/";

    private static string In(string language, string korean, string japanese) => language == Japanese ? japanese : korean;

    private sealed record Announcement(int NoticeId, DateTime StartDate, DateTime EndDate, string Url, string Title, int DisplayOrder);

    private Announcement Run(string root, string language, int id, (string Page, int From, int To, string Korean, string Japanese) run) =>
        Page(root, language, id, run.Page, run.Korean, run.Japanese, DayOfMonth(run.From), DayOfMonth(run.To));

    /// <summary>Players that can't go to any of the places yet read this first.</summary>
    public Func<bool> HasNewcomers { get; set; } = static () => false;

    private Announcement Welcome(string root, string language)
    {
        var page = Page(root, language, 23, "welcome", "환영합니다", "ようこそ");
        return HasNewcomers() ? page with { DisplayOrder = 100 } : page;
    }

    /// <summary>In the lobby, once on each device: players that have long been there would be told of a gift that is spent.</summary>
    private object Greeting(string root, string language) => new
    {
        GuidePopupId = 1,
        GuidePopupType = 1,
        PopupType = 1,
        StartDate = Since,
        EndDate = Until,
        FileName = "welcome.png",
        Url = Pages(root),
        Message = In(language, "새로 오신 선생님께 무료 만남 스무 번을 드려요! 아래 '만남'에서 쓸 수 있어요.\n'공지'에는 축하 쿠폰도 있답니다.",
            "着任した先生に、無料の出会いを二十回さしあげます！下の「出会い」で使えます。\n「お知らせ」にはお祝いクーポンもあります。"),
        DisplayOrder = 1,
    };

    private bool IsOn(Announcement notice) => notice.StartDate <= Clock() && Clock() < notice.EndDate;

    private Announcement Page(string root, string language, int id, string name, string korean, string japanese, DateTime? since = null,
        DateTime? until = null) =>
        new(id, since ?? Since, until ?? Until, $"{Pages(root)}{name}.{language}.html", In(language, korean, japanese), DisplayOrder: 100 - id);

    /// <summary>Each has a tab and a page. The last is that of the monthly festival, whose runs all show those of the first.</summary>
    private static readonly int[] Recruitments = [1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 1001];

    /// <summary>The event of the stage of songs.</summary>
    private const int Songs = 801;

    private object Banner(string root, int id, int leadsTo, string picture, BannerDisplayType place,
        EventContentType type = EventContentType.Gacha) => new
        {
            BannerId = id,
            StartDate = Since,
            EndDate = Until,
            Url = Pages(root),
            FileName = new[] { picture + ".png" },
            LinkedLobbyBannerId = leadsTo,
            BannerType = type,
            BannerDisplayType = (int)place,
        };

    private static string Write(object document) =>
        JsonConvert.SerializeObject(document, new JsonSerializerSettings { NullValueHandling = NullValueHandling.Ignore });
}
