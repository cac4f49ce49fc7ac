using System.Collections;
using System.Globalization;
using Newtonsoft.Json;

namespace Zorv.App;

/// <summary>The document that names the servers: everything that the client asks for later, it finds through it.</summary>
public sealed class ServerInfoDataRepository
{
    private string url = "";

    public static ServerInfoDataRepository Instance { get; } = new();

    /// <summary>Wins over the delivered configuration: the server that runs in this process, or one that the player named.</summary>
    public static string GivenUrl { get; set; } = "";

    /// <summary>Servers that start beside the game, where there are any. Nothing is asked before they are there.</summary>
    public static Task Servers { get; set; } = Task.CompletedTask;

    /// <summary>Null until a download succeeds, and after one that failed.</summary>
    public ServerInfoData? Data { get; set; }

    /// <summary>Fills the group whose server is typed in. Outlives the document, which is fetched anew at each logout.</summary>
    public string TypedAddress { get; set; } = "";

    public string LastErrorMessage { get; private set; } = "";

    public void Initialize(string url) => this.url = url;

    public IEnumerator DownloadServerInfoDataHttp2()
    {
        while (!Servers.IsCompletedSuccessfully)
            yield return null;
        using var call = Documents.Ask(GivenUrl != "" ? GivenUrl : url);
        yield return call;
        Data = null;
        LastErrorMessage = call.Error;
        if (call.IsSuccess)
            Data = Documents.Read<ServerInfoData>(call);
        else
            Log.Warning($"No server information: {call.Error}");
    }

    public ServerInfoConnectionGroupData? GetConfig(string name, string version) => Data?.GetConnectionGroup(name, version, TypedAddress);
}

/// <summary>Was downloaded, or at least tried.</summary>
public sealed class ManagementDataLoadMessage : BaseMessage;

/// <summary>The operator's live document: whether the servers are open, notices, banners.</summary>
public sealed class ManagementDataRepository
{
    private string managementDataUrl = "";

    public static ManagementDataRepository Instance { get; } = new();

    public ManagementData? Data { get; private set; }

    public bool IsAlreadyOpenMaintenanacePopup { get; set; }

    /// <summary>The server's time when it last answered.</summary>
    public DateTime NetTime { get; private set; }

    /// <summary>An unknown group leaves the address as it was.</summary>
    public void Initialize(string connectionGroup)
    {
        if (ServerInfoDataRepository.Instance.GetConfig(connectionGroup, Entry.Version) is ServerInfoConnectionGroupData group)
            managementDataUrl = group.ManagementDataUrl ?? "";
    }

    /// <summary>Outlives its caller.</summary>
    public Routine? DownloadManagementData(Action<ManagementData?>? callback) => DownloadManagementData(GameMain.Instance, callback);

    public Routine? DownloadManagementData(Behaviour context, Action<ManagementData?>? callback) =>
        context.StartRoutine(Download(callback));

    private IEnumerator Download(Action<ManagementData?>? callback)
    {
        using var call = Documents.Ask(managementDataUrl);
        yield return call;
        if (call.IsSuccess)
        {
            NetTime = DateTime.TryParseExact(call.GetHeader("date"), "ddd, dd MMM yyyy HH:mm:ss 'GMT'", CultureInfo.InvariantCulture,
                DateTimeStyles.AdjustToUniversal | DateTimeStyles.AssumeUniversal, out var told)
                ? told : DateTime.Now;
            if ((Data = Documents.Read<ManagementData>(call)) is ManagementData data)
            {
                data.Notices = data.Notices ?? [];
                data.Events = data.Events ?? [];
            }
        }
        else
            Log.Warning($"No management data: {call.Error}");
        callback?.Invoke(Data);
        MessagingSystem.Instance.TriggerMessage(new ManagementDataLoadMessage());
    }

    /// <summary>Those that run now, in the order in which they are shown.</summary>
    public List<ManagementGuidePopupData> GetActiveGuidePopupDataList()
    {
        var now = ClientTimeWatch.Instance.CurrentTime;
        return [.. (Data?.GuidePopup ?? []).Where(popup => popup.StartDate <= now && now < popup.EndDate)
            .OrderBy(static popup => popup.DisplayOrder)];
    }

    public ManagementGuidePopupData? GetActiveSurveyGuidePopupData() =>
        GetActiveGuidePopupDataList().Find(static popup => popup.GuidePopupType == GuidePopupType.SurveyGuidePopup);
}

internal static class Documents
{
    private const long Largest = 16 << 20;

    /// <summary>The player looks at a still picture meanwhile.</summary>
    private const float LongestSeconds = 15;

    /// <summary>The operator writes in the player's language.</summary>
    public static WebCall Ask(string url)
    {
        var call = new WebCall(url) { MaxBytes = Largest, Seconds = LongestSeconds };
        call.SetHeader("Accept-Language", GameSetting.Language == Language.Jp ? "ja" : "ko");
        return call.Send();
    }

    /// <summary>Null for a text that is no such document.</summary>
    public static T? Read<T>(WebCall call) where T : class
    {
        try
        {
            return JsonConvert.DeserializeObject<T>(call.Text);
        }
        catch (JsonException error)
        {
            Log.Error($"{call.Url} makes no sense", error);
            return null;
        }
    }
}
