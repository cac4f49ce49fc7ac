/*
 * Sets up a game server on a temporary folder and points the client's network classes at it for as
 * long as the object lives. The constructor starts the server first, because the address given to
 * the client is known only then.
 */
using Zorv.Engine;
using Zorv.LocalServer;
using Zorv.Network;

namespace Zorv.Bench;

/// <summary>A game server of its own, to which the client's calls go.</summary>
internal sealed class CalledServer : IDisposable
{
    private readonly string home = Directory.CreateTempSubdirectory("calls").FullName;
    private readonly GameServer game;
    private readonly ContentServer server;

    public CalledServer()
    {
        Folders.Use(Path.Combine(home, "device"));
        game = new GameServer(Path.Combine(home, "accounts.db"));
        server = ContentServer.Start(home, 0, game.Map).GetAwaiter().GetResult();
        NetworkHost.FindConnectionGroup = _ => new ServerInfoConnectionGroupData { ApiUrl = Root + "/api/" };
        GameSessionManager.Instance.Initialize();
        GameSessionManager.Instance.SetServerUrl("");
    }

    public string Root => server.Root;

    public void Dispose()
    {
        // The web server stops before the game that answers its calls, and the folder goes last,
        // because the accounts' database lies in it.
        server.DisposeAsync().AsTask().Wait();
        game.Dispose();
        Directory.Delete(home, true);
    }
}
