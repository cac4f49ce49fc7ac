/*
 * Measures the raid ranking on a game server called directly, then the lobbies in a sample game,
 * and last the waits, which another process measures. Run keeps the three apart: the ranking's
 * server is gone before the sample game begins, and the game loop is reset before the other
 * process starts. Ranking and Waits each return finished lines, so a failure in one of them ends
 * the whole run with an exception.
 */
using System.Diagnostics;
using Zorv.ContentBuilder;
using Zorv.Engine;
using Zorv.LocalServer;
using Zorv.Network;
using Zorv.Screens;
using Zorv.Tables;
using Zorv.Ui;
using static Zorv.Bench.SampleGame;

namespace Zorv.Bench;

/// <summary>
/// Arena and raids: their lobbies, at first and at rest, the ranking's pages far down, and what a player waits for with a whole server.
/// </summary>
internal static class Contests
{
    private const int Calls = 200, Turns = 5, PageSize = 20, LastPage = 15;

    public static IEnumerable<string> Run()
    {
        yield return Ranking();
        SampleGame.Begin();
        SampleAccount.Fill();
        EnterLobby();
        yield return School.Look<UIArena>();
        yield return School.Look<UIRaidLobby>();
        yield return School.Look<UIEliminateRaidLobby>();
        yield return School.Look<UIWorldRaidLobby>();
        GameLoop.Reset();
        foreach (var line in Waits())
            yield return line;
    }

    /// <summary>The roads' tests know the way there, and how to keep a server beside the game.</summary>
    private static List<string> Waits()
    {
        // The Release build of the roads' tests has to exist already; nothing here builds it.
        var program = Path.Combine(Sources.Content, "..", "tests", "Roads.Tests", "bin", "Release", "net10.0", "Zorv.Roads.Tests.dll");
        using var player = Process.Start(new ProcessStartInfo("dotnet",
            [program, "-noLogo", "-noColor", "-explicit", "only", "-class", "Zorv.Roads.Tests.Waits"])
        {
            RedirectStandardOutput = true,
            Environment = { ["ZORV_WAITS"] = "1" },
        })!;
        // Read to the end before waiting for the exit: a process that fills the pipe while nobody
        // reads would stop, and both would wait for each other.
        var said = player.StandardOutput.ReadToEnd();
        player.WaitForExit();
        // Of all that was said, the lines with a wanted figure are passed on. With any other exit
        // code than zero the whole output goes into the exception, so that the reason can be seen.
        return player.ExitCode == 0 ? [.. said.Split('\n').Where(static line => line.Contains("(wanted", StringComparison.Ordinal))]
            : throw new InvalidOperationException($"The way there can't be walked: {said}");
    }

    private static string Ranking()
    {
        var home = Directory.CreateTempSubdirectory("ranking").FullName;
        try
        {
            // Declared within the try, so that the server is disposed, and its database closed,
            // before the finally block deletes the folder.
            using var server = new GameServer(Path.Combine(home, "accounts.db"),
                new ServerTables(Path.Combine(WorldBuilder.Build().Served, "TableBundles")));
            // The season's last hour, when everybody has fought.
            server.Clock = static () => new DateTime(2026, 3, 6, 3, 0, 0);
            // The number goes on counting over all pages, so each request carries a hash of its
            // own.
            var (key, number) = (Purchases.LogIn(server), 0L);
            double Page(int page)
            {
                var start = Stopwatch.GetTimestamp();
                // A page is asked for by its first rank: page 1 begins at rank 1, page 15 at 14 *
                // 20 + 1 = 281. The result is the mean of 200 calls.
                for (var i = 0; i < Calls; i++)
                    Purchases.Send<RaidOpponentListResponse>(server, key, new RaidOpponentListRequest
                    {
                        Hash = ++number,
                        Rank = (page - 1) * PageSize + 1,
                        SearchType = RankingSearchType.Rank,
                    });
                return Stopwatch.GetElapsedTime(start).TotalMilliseconds / Calls;
            }
            // One untimed run of each page, so that the first turn doesn't pay for what happens
            // only once.
            Page(1);
            Page(LastPage);
            // Both pages are timed within each turn, so a slow moment is likely to touch both. Of
            // the five times of each page the middle one counts.
            var turns = Enumerable.Range(0, Turns).Select(_ => (First: Page(1), Last: Page(LastPage))).ToList();
            var (first, last) = (turns.Select(static turn => turn.First).Order().ElementAt(Turns / 2),
                turns.Select(static turn => turn.Last).Order().ElementAt(Turns / 2));
            return $"page {LastPage} of the ranking takes {last:0.00} ms, the first {first:0.00} ms: {last / first:0.00} times (wanted: at most 1.5)";
        }
        finally
        {
            Directory.Delete(home, true);
        }
    }
}
