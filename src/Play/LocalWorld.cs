using System.Data.Common;
using System.Diagnostics;
using Zorv.App;
using Zorv.ContentBuilder;
using Zorv.Engine;
using Zorv.LocalServer;

namespace Zorv.Play;

/// <summary>
/// The sample world and its servers, inside this process. What changed since the last start is built first, beside the window.
/// </summary>
internal sealed class LocalWorld : IDisposable
{
    private readonly Task<(GameServer Game, ContentServer Content)> start;

    private readonly string accounts;
    private readonly bool isGiven;
    private readonly DateTime? day;

    private volatile bool hasFiles;

    /// <summary>`account` is the file in which somebody's account lies, `day` the time that it is there.</summary>
    public LocalWorld(string? account, DateTime? day)
    {
        accounts = account ?? Path.Combine(Path.GetDirectoryName(Folders.Persistent)!, "server", "accounts.db");
        isGiven = account != null;
        this.day = day;
        ServerInfoDataRepository.Servers = start = Task.Run(Start);
    }

    private async Task<(GameServer, ContentServer)> Start()
    {
        var folder = Directory.CreateDirectory(Path.GetDirectoryName(accounts)!);
        if (!OperatingSystem.IsWindows() && !isGiven)
            folder.UnixFileMode = UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute;
        var world = WorldBuilder.Build();
        // Mistakes of the sample world with which the game still starts.
        foreach (var finding in world.Findings)
            Console.Error.WriteLine(finding);
        Folders.BuiltIn = world.BuiltIn;
        hasFiles = true;
        // Both take their time to start.
        var starting = Task.Run(() =>
            new GameServer(accounts, new ServerTables(Path.Combine(world.Served, "TableBundles"), isPatient: true)));
        var content = await ContentServer.Start(world.Served, extend: app => starting.GetAwaiter().GetResult().Map(app));
        var game = await starting;
        if (day is DateTime begin)
        {
            var watch = Stopwatch.StartNew();
            game.Clock = () => begin + watch.Elapsed;
        }
        game.Store.IsHandedOver = isGiven;
        if (game.Store.Found != AccountsFound.Whole)
            Entry.Tidings = $"Accounts_{game.Store.Found}";
        content.Documents.Clock = () => game.Clock();
        if (ServerInfoDataRepository.GivenUrl == "")
            ServerInfoDataRepository.GivenUrl = content.ServerInfoUrl;
        // Reachable whatever the machine's own network does.
        Machine.Reach = static () => NetworkReach.Local;
        // The first exchange takes far longer than all others. This one isn't waited for.
        new WebCall(content.ServerInfoUrl).Send();
        return (game, content);
    }

    public bool IsReady => start.IsCompleted;

    /// <summary>What is delivered with the game is there: it may begin, and waits for the servers by itself.</summary>
    public bool HasFiles => hasFiles;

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
        start.Result.Content.DisposeAsync().AsTask().Wait();
        start.Result.Game.Dispose();
    }
}
