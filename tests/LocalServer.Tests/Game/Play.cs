using System.Net;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Hosting;
using Microsoft.Extensions.Logging;
using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// A client and its game server, and what the player was shown.
sealed class Play : IAsyncDisposable
{
    public const int Uid = 4711;
    public const string Token = "a guest's own token";

    readonly WebApplication app;

    public Play(World world, string? store = null)
    {
        World = world;
        Store = store ?? Path.Combine(world.Folder, "accounts.db");
        Server = new GameServer(Store);
        var builder = WebApplication.CreateSlimBuilder();
        builder.Logging.ClearProviders();
        builder.WebHost.ConfigureKestrel(static options => options.Listen(IPAddress.Loopback, 0));
        app = builder.Build();
        Server.Map(app);
        app.StartAsync().Wait();
        Root = app.Urls.First();
        GameMain.UseEncryptPacket = false;
        ZorvAccount.Instance.AccountInfo.SessionKey = null;
        SessionTask.NotificationFlag = 0;
        NetworkHost.FindConnectionGroup = _ => new() { ApiUrl = Root + "/api/", GatewayUrl = Root + "/gateway/", KibanaLogUrl = Root + "/log", BundleVersion = "1.0.0" };
        NetworkHost.ShowNotice = Notices.Add;
        NetworkHost.ShowMessagePopup = (row, argument) => Notices.Add(new Notice($"{row}: {argument}"));
        NetworkHost.SetBusy = busy => IsBusy = busy;
        NetworkHost.AskAvailability = static answer => answer(null);
        AssetHost.Logout = () =>
        {
            Logouts++;
            GameSessionManager.Instance.ClearAllSession();
        };
        GameSessionManager.Instance.Initialize();
        GameSessionManager.Instance.SetServerUrl("");
    }

    public World World { get; }

    public string Root { get; }

    public string Store { get; }

    public GameServer Server { get; }

    public List<Notice> Notices { get; } = [];

    public bool IsBusy { get; private set; }

    public int Logouts { get; private set; }

    /// Asks the server; null when no such answer came.
    public TResponse? Ask<TRequest, TResponse>(TRequest request) where TRequest : RequestPacket where TResponse : ResponsePacket
    {
        TResponse? answer = null;
        var task = NetworkTaskManager.RequestCommon<TRequest, TResponse>(request, given => answer = given);
        Assert.True(World.Until(() => task == null, 30), $"{request.Protocol} never ended.");
        return answer;
    }

    /// From the queue to the session, as a guest.
    public AccountAuthResponse? LogIn(string token = Token, int uid = Uid)
    {
        GameMain.UseEncryptPacket = false;
        QueuingGetTicketResponse? ticket = null;
        NetworkSender.SendRequestGateway(new QueuingGetTicketRequest { PellamUID = uid, PellamToken = token }, (_, text, _) =>
        {
            var (protocol, packet) = NetworkService.ParseReceivedString(text);
            ticket = protocol == Protocol.Queuing_GetTicket ? Core.JsonService.DeserializePlainObject<QueuingGetTicketResponse>(packet) : null;
            return true;
        }, null, null);
        Assert.True(World.Until(() => GameSessionManager.Instance.SessionQueueCount == 0));
        if (ticket == null || Ask<AccountCheckPellamRequest, AccountCheckPellamResponse>(new() { EnterTicket = ticket.EnterTicket }) is not { ResultState: 1 } check)
            return null;
        GameMain.UseEncryptPacket = check.UseEncryptPacket;
        Key = check.SessionKey;
        if (Key!.AccountServerId == 0)
            Key = Ask<AccountCreateRequest, AccountCreateResponse>(new())!.SessionKey;
        return Ask<AccountAuthRequest, AccountAuthResponse>(new());
    }

    static SessionKey? Key
    {
        get => ZorvAccount.Instance.AccountInfo.SessionKey;
        set => ZorvAccount.Instance.AccountInfo.SessionKey = value;
    }

    public async ValueTask DisposeAsync()
    {
        GameMain.UseEncryptPacket = false;
        Key = null;
        await app.StopAsync(new CancellationToken(true));
        await app.DisposeAsync();
        Server.Dispose();
    }
}
