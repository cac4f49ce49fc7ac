using System.Net;
using System.Net.Sockets;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Hosting;
using Microsoft.AspNetCore.Hosting.Server;
using Microsoft.AspNetCore.Hosting.Server.Features;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Server.Kestrel.Transport.Sockets;
using Microsoft.Extensions.DependencyInjection;
using Microsoft.Extensions.Hosting;

namespace Zorv.LocalServer;

/// <summary>
/// The content server on this machine, for this machine only. It runs on threads of its own, inside whatever process starts it.
/// </summary>
public sealed class ContentServer : IAsyncDisposable
{
    /// <summary>Where a client looks for it that was told nothing else.</summary>
    public const int UsualPort = 24080;

    private readonly WebApplication app;

    private ContentServer(WebApplication app, ContentDocuments documents)
    {
        this.app = app;
        Documents = documents;
        Root = app.Services.GetRequiredService<IServer>().Features.Get<IServerAddressesFeature>()!.Addresses.First().TrimEnd('/');
    }

    /// <summary>Without a final slash.</summary>
    public string Root { get; }

    public string ServerInfoUrl => Root + "/server-info.json";

    public ContentDocuments Documents { get; }

    /// <summary>
    /// Port 0 takes any free one; so does a port that is taken. `extend` adds what else is to be served at the same address, and comes
    /// first.
    /// </summary>
    public static Task<ContentServer> Start(string served, int port = UsualPort, Action<WebApplication>? extend = null) =>
        Start(Task.FromResult(served), port, extend);

    /// <summary>For a world that is still being built: the server makes itself ready meanwhile.</summary>
    public static async Task<ContentServer> Start(Task<string> world, int port = UsualPort, Action<WebApplication>? extend = null)
    {
        // No settings are read or watched: all that it needs to know is told here.
        var builder = WebApplication.CreateEmptyBuilder(new WebApplicationOptions { ContentRootPath = AppContext.BaseDirectory });
        builder.Services.AddRoutingCore();
        builder.Services.AddSingleton<IHostLifetime, Guest>();
        builder.WebHost.UseKestrelCore().ConfigureKestrel(options => options.Listen(IPAddress.Loopback, port))
            .UseSockets(static options => options.CreateBoundListenSocket = Bind);
        var app = builder.Build();
        try
        {
            var served = await world;
            if (!Directory.Exists(served))
                throw new DirectoryNotFoundException($"There is no built world at {served}.");
            var documents = new ContentDocuments();
            app.Use(RefuseStrangers);
            extend?.Invoke(app);
            app.MapContent(served, documents);
            await app.StartAsync();
            return new ContentServer(app, documents);
        }
        catch
        {
            await app.DisposeAsync();
            throw;
        }
    }

    /// <summary>A server that had to begin anew at another port would hold up the start.</summary>
    private static Socket Bind(EndPoint place)
    {
        try
        {
            return SocketTransportOptions.CreateDefaultBoundListenSocket(place);
        }
        catch (SocketException error) when (error.SocketErrorCode == SocketError.AddressAlreadyInUse)
        {
            return SocketTransportOptions.CreateDefaultBoundListenSocket(new IPEndPoint(IPAddress.Loopback, 0));
        }
    }

    /// <summary>A web page in the player's browser reaches this machine too, under a name of its own or from another place.</summary>
    private static Task RefuseStrangers(HttpContext context, RequestDelegate next)
    {
        var request = context.Request;
        var origin = request.Headers.Origin.ToString();
        if (IsOwnName(request.Host.Host) && (origin == "" || origin == $"{request.Scheme}://{request.Host}"))
            return next(context);
        context.Response.StatusCode = StatusCodes.Status403Forbidden;
        return Task.CompletedTask;
    }

    private static bool IsOwnName(string host) =>
        host == "localhost" || IPAddress.TryParse(host.Trim('[', ']'), out var address) && IPAddress.IsLoopback(address);

    public async ValueTask DisposeAsync()
    {
        await app.StopAsync(new CancellationToken(true));
        await app.DisposeAsync();
    }

    /// <summary>
    /// The usual lifetime would take Ctrl+C and the system's wish to end away from the process that the server is a part of.
    /// </summary>
    private sealed class Guest : IHostLifetime
    {
        public Task WaitForStartAsync(CancellationToken cancellationToken) => Task.CompletedTask;

        public Task StopAsync(CancellationToken cancellationToken) => Task.CompletedTask;
    }
}
