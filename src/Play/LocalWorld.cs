using Zorv.ContentBuilder;
using Zorv.Engine;
using Zorv.LocalServer;

namespace Zorv.Play;

/// The sample world and its server, inside this process. What changed since the last start is built first.
sealed class LocalWorld : IDisposable
{
    readonly GameServer game;
    readonly Task<ContentServer> server;

    public LocalWorld()
    {
        var world = WorldBuilder.Build();
        Folders.BuiltIn = world.BuiltIn;
        game = new GameServer(Path.Combine(Path.GetDirectoryName(Folders.Persistent)!, "server", "accounts.db"));
        // The window need not wait for it.
        server = Task.Run(() => ContentServer.Start(world.Served, extend: game.Map));
    }

    /// Where a client begins to ask.
    public string ServerInfoUrl => server.GetAwaiter().GetResult().ServerInfoUrl;

    public void Dispose()
    {
        server.GetAwaiter().GetResult().DisposeAsync().AsTask().Wait();
        game.Dispose();
    }
}
