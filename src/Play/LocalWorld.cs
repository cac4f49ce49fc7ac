using System.Data.Common;
using System.Diagnostics;
using Zorv.App;
using Zorv.ContentBuilder;
using Zorv.Engine;
using Zorv.LocalServer;
using Zorv.Network;

namespace Zorv.Play;

/// <summary>
/// The sample world and its servers, inside this process. What changed since the last start is built first, beside the window.
/// </summary>
internal sealed class LocalWorld : IDisposable
{
    /// <summary>The stage 1-5, behind which the places of the month lie.</summary>
    private const long OpensPlaces = 1011105;

    private readonly Task<World> world;
    private readonly Task<GameServer> game;
    private readonly Task<ContentServer> content;
    private readonly Task start;

    private readonly string accounts;
    private readonly bool isGiven;
    private readonly DateTime? day;

    /// <summary>`account` is the file in which somebody's account lies, `day` the time that it is there.</summary>
    public LocalWorld(string? account, DateTime? day)
    {
        accounts = account ?? Path.Combine(Path.GetDirectoryName(Folders.Persistent)!, "server", "accounts.db");
        isGiven = account != null;
        this.day = day;
        world = Task.Run(Build);
        // The game's first questions are for the content; its later ones wait for the other server.
        game = Task.Run(StartGame);
        content = Task.Run(StartContent);
        start = Task.WhenAll(game, content);
        ServerInfoDataRepository.Servers = content;
    }

    private World Build()
    {
        var folder = Directory.CreateDirectory(Path.GetDirectoryName(accounts)!);
        if (!OperatingSystem.IsWindows() && !isGiven)
            folder.UnixFileMode = UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute;
        var built = WorldBuilder.Build();
        // Mistakes of the sample world with which the game still starts.
        foreach (var finding in built.Findings)
            Console.Error.WriteLine(finding);
        Folders.BuiltIn = built.BuiltIn;
        return built;
    }

    private async Task<ContentServer> StartContent()
    {
        var server = await ContentServer.Start(ServedFolder(), extend: app =>
        {
            GameServer.Map(app, game);
            app.MapCallNames(CallNames.Pack);
        });
        _ = game.ContinueWith(started => started.Result.CallNames = server.Root + CallNameEndpoints.Path,
            TaskContinuationOptions.OnlyOnRanToCompletion);
        server.Documents.Clock = () => game.GetAwaiter().GetResult().Clock();
        server.Documents.HasNewcomers = () => !game.GetAwaiter().GetResult().IsWon(OpensPlaces);
        if (ServerInfoDataRepository.GivenUrl == "")
        {
            ServerInfoDataRepository.GivenUrl = server.ServerInfoUrl;
            GameSessionManager.Patience = 6;
        }
        // Reachable whatever the machine's own network does.
        Machine.Reach = static () => NetworkReach.Local;
        // The first exchange takes far longer than all others. This one isn't waited for.
        new WebCall(server.ServerInfoUrl).Send();
        return server;

        async Task<string> ServedFolder() => (await world).Served;
    }

    private async Task<GameServer> StartGame()
    {
        var tables = Path.Combine((await world).Served, "TableBundles");
        var server = new GameServer(accounts, new ServerTables(tables, isPatient: true));
        if (day is DateTime begin)
        {
            var watch = Stopwatch.StartNew();
            server.Clock = () => begin + watch.Elapsed;
        }
        server.Store.IsHandedOver = isGiven;
        if (server.Store.Found != AccountsFound.Whole)
            Entry.Tidings = $"Accounts_{server.Store.Found}";
        return server;
    }

    public bool IsReady => start.IsCompleted;

    /// <summary>What is delivered with the game is there: it may begin, and waits for the servers by itself.</summary>
    public bool HasFiles => world.IsCompletedSuccessfully;

    /// <summary>Why its files can't be written, where that is so: a full disk, a folder that belongs to somebody else.</summary>
    public string? Refusal => start.Exception?.InnerException switch
    {
        IOException or UnauthorizedAccessException => start.Exception.InnerException.Message,
        DbException error => $"{accounts}: {error.Message}",
        _ => null,
    };

    /// <summary>Also tells what went wrong.</summary>
    public void Wait() => start.GetAwaiter().GetResult();

    public void Dispose()
    {
        if (!start.IsCompletedSuccessfully)
            return;
        content.Result.DisposeAsync().AsTask().Wait();
        game.Result.Dispose();
    }
}
