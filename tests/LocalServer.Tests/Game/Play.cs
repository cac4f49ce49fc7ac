/*
 * Runs a real game server on a loopback port and wires the client's static hooks to it, so tests
 * can play the client and read what it showed. The constructor starts the web host, points the
 * client at Root and replaces the NetworkHost and AssetHost callbacks with ones that record into
 * Notices, Ways, IsBusy and Logouts. LogIn then walks from queue ticket to session, and Ask sends
 * any single request. Those hooks, the session key and the encryption flag are static, so a second
 * Play alive at the same time would take them over from the first.
 */
using System.Net;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Hosting;
using Microsoft.Extensions.Logging;
using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>A client and its game server, and what the player was shown.</summary>
internal sealed class Play : IAsyncDisposable
{
    public const int Uid = 4711;
    public const string Token = "a guest's own token";

    private readonly WebApplication app;

    private readonly TablesInMemory tables = new();

    /// <summary>`patience` is in seconds of the world, which runs many times faster than the real one.</summary>
    public Play(World world, float patience = 100)
    {
        World = world;
        tables.LoadConstants(new { CharacterEquipmentGearSlot = 3, RequestTimeOut = patience });
        Server = new GameServer(Path.Combine(world.Folder, "accounts.db"), SampleWorld.Tables);
        var builder = WebApplication.CreateSlimBuilder();
        builder.Logging.ClearProviders();
        // Port 0 lets the system choose a free port, so the address is known only after the start;
        // Root is therefore read after StartAsync.
        builder.WebHost.ConfigureKestrel(static options => options.Listen(IPAddress.Loopback, 0));
        app = builder.Build();
        Server.Map(app);
        app.StartAsync().Wait();
        Root = app.Urls.First();
        // The flag, the key and the notification state are static and may still hold values from
        // an earlier test.
        GameMain.UseEncryptPacket = false;
        ZorvAccount.Instance.AccountInfo.SessionKey = null;
        SessionTask.NotificationFlag = 0;
        NetworkHost.FindConnectionGroup = _ =>
            new() { ApiUrl = Root + "/api/", GatewayUrl = Root + "/gateway/", KibanaLogUrl = Root + "/log", BundleVersion = "1.0.0" };
        NetworkHost.ShowNotice = Notices.Add;
        // Popups land in the same list as notices, as "row: argument", so an empty Notices means
        // that neither was shown.
        NetworkHost.ShowMessagePopup = (row, argument) => Notices.Add(new Notice($"{row}: {argument}"));
        NetworkHost.SetBusy = busy => IsBusy = busy;
        // Management is read when the client asks, so a test can still set it after construction.
        NetworkHost.DownloadManagementData = answer => answer(Management);
        AssetHost.Logout = () =>
        {
            Logouts++;
            Ways.Add("title");
            // Logging out also drops the waiting sessions, so none of them goes on after the
            // player was sent to the title.
            GameSessionManager.Instance.ClearAllSession();
        };
        NetworkHost.RequestNoticeToast = static () => { };
        NetworkHost.OpenMailBox = () => Ways.Add("mailbox");
        NetworkHost.ShowInventoryFull = _ => Ways.Add("inventory");
        NetworkHost.ToLobby = () => Ways.Add("lobby");
        NetworkHost.ExpireCafe = () => Ways.Add("cafe");
        NetworkHost.ExpireTimeAttackDungeon = () => Ways.Add("dungeon");
        GameSessionManager.Instance.Initialize();
        GameSessionManager.Instance.SetServerUrl("");
    }

    public World World { get; }

    public string Root { get; }

    public GameServer Server { get; }

    public List<Notice> Notices { get; } = [];

    /// <summary>What the operator's document says.</summary>
    public ManagementData? Management { get; set; }

    public bool IsBusy { get; private set; }

    /// <summary>Where the player was led.</summary>
    public List<string> Ways { get; } = [];

    public int Logouts { get; private set; }

    /// <summary>Asks the server; null when no such answer came.</summary>
    public TResponse? Ask<TRequest, TResponse>(TRequest request) where TRequest : RequestPacket where TResponse : ResponsePacket
    {
        TResponse? answer = null;
        var task = NetworkTaskManager.RequestCommon<TRequest, TResponse>(request, given => answer = given);
        // The local is not assigned again, so a task that was not null can come to equal null only
        // through its type's own == operator. The wait thus ends with the task, whether or not an
        // answer arrived.
        Assert.True(World.Until(() => task == null, 30), $"{request.Protocol} never ended.");
        return answer;
    }

    /// <summary>From the queue to the session, as a guest.</summary>
    public AccountAuthResponse? LogIn(string token = Token, int uid = Uid)
    {
        // The ticket and check calls go out unencrypted even after an earlier login; the check's
        // answer then decides for the calls that follow.
        GameMain.UseEncryptPacket = false;
        QueuingGetTicketResponse? ticket = null;
        NetworkSender.SendRequestGateway(new QueuingGetTicketRequest { PellamUID = uid, PellamToken = token }, (_, text, _) =>
        {
            var (protocol, packet) = NetworkService.ParseReceivedString(text);
            ticket = protocol == Protocol.Queuing_GetTicket ? Core.JsonService.DeserializePlainObject<QueuingGetTicketResponse>(packet)
                : null;
            return true;
        }, null, null);
        Assert.True(World.Until(() => GameSessionManager.Instance.SessionQueueCount == 0));
        if (ticket == null || Ask<AccountCheckPellamRequest, AccountCheckPellamResponse>(
            new() { EnterTicket = ticket.EnterTicket }) is not { ResultState: 1 } check)
            return null;
        GameMain.UseEncryptPacket = check.UseEncryptPacket;
        Key = check.SessionKey;
        // Zero means that the player has no account yet. One is created under the first key, and
        // the key from that answer must replace it before the auth request.
        if (Key!.AccountServerId == 0)
            Key = Ask<AccountCreateRequest, AccountCreateResponse>(new())!.SessionKey;
        return Ask<AccountAuthRequest, AccountAuthResponse>(new());
    }

    /// <summary>
    /// Reaches into the ZorvAccount singleton, so the key outlives this object unless it is
    /// cleared.
    /// </summary>
    private static SessionKey? Key
    {
        get => ZorvAccount.Instance.AccountInfo.SessionKey;
        set => ZorvAccount.Instance.AccountInfo.SessionKey = value;
    }

    public async ValueTask DisposeAsync()
    {
        GameMain.UseEncryptPacket = false;
        Key = null;
        // The token is already cancelled, so stopping doesn't wait for open requests to finish.
        // The host goes down before Server and tables, which its handlers use.
        await app.StopAsync(new CancellationToken(true));
        await app.DisposeAsync();
        Server.Dispose();
        tables.Dispose();
    }
}
