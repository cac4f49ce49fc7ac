using System.Diagnostics;
using Zorv.Engine.Testing;
using Zorv.LocalServer;
using World = Zorv.Engine.Testing.World;

namespace Zorv.Roads.Tests;

/// <summary>
/// `./bench "arena and raids"` asks for it: how long a player waits after a tap, with a whole server that has something to settle. What
/// moves on the screen takes no longer than it is worked out.
/// </summary>
[Collection(World.Collection)]
public sealed class Waits
{
    private const int Lobby = 300, Fight = 2000, Attacks = 3;

    /// <summary>Somewhere in the middle: nobody attacks the last of all.</summary>
    private const long Place = 500;

    [Fact(Explicit = true)]
    public void Are_told()
    {
        if (Environment.GetEnvironmentVariable("ZORV_WAITS") == null)
            return;
        using var report = new StreamWriter(Console.OpenStandardOutput()) { AutoFlush = true };
        Console.SetOut(TextWriter.Null);
        Console.SetError(TextWriter.Null);
        report.WriteLine(Visit());
        foreach (var name in new[] { "Arena", "Raid", "WorldRaid" })
            report.WriteLine(FirstFight(name));
    }

    /// <summary>The player comes back to the arena after days, and others have attacked her meanwhile.</summary>
    private static string Visit()
    {
        var road = Road.Load("Arena");
        var trouble = new Trouble(null, default);
        using var device = Ending.Before(road, trouble);
        var player = new Player(device, trouble);
        var door = road.Steps.ToList().FindIndex(static step => step.Screen == nameof(UIWork));
        Walk(player, [.. TroubleWalk.Entry, .. road.Steps.Take(door + 1), Road.Read("tap UIArena.backButton"), road.Steps[door] with { Verb = "see" }]);
        device.AtServer(static call =>
        {
            call.Change(Books.Ladder).Places[call.Account] = Place;
            call.Change(Books.Arena).AttackedUntil = call.Now.AddDays(-2);
        });
        player.Rest();
        // What is a minute to a player is a moment here; but what the server rehearses meanwhile needs its time, and so does the runtime, which
        // makes all code faster that has run often, one method after the other.
        Thread.Sleep(10_000);
        var time = Time(trouble, road.Steps[door], static () => IsThere(nameof(UIArena)));
        device.AtServer(static call => Assert.Equal(Attacks, call.Read(Books.Arena).History.Count));
        return $"the arena stands {time} after the tap, with {Attacks} attacks to settle (wanted: under {Lobby} ms)";
    }

    private static string FirstFight(string name)
    {
        var road = Road.Load(name);
        var trouble = new Trouble(null, default);
        using var device = Ending.Before(road, trouble);
        var player = new Player(device, trouble);
        var start = road.Steps.ToList().FindIndex(static step => step.Screen == nameof(UIBattle)) - 1;
        Walk(player, [.. TroubleWalk.Entry, .. road.Steps.Take(start), road.Steps[start] with { Verb = "see" }]);
        player.Rest();
        // A boss that comes in is a part of the fight.
        var time = Time(trouble, road.Steps[start], static () => !UIManager.Instance.IsOpened(nameof(UILoading))
            && (IsThere(nameof(UIBattle)) || UIManager.Instance.IsOpened(nameof(UITimelinePlayer))));
        return $"{name}: its first fight stands {time} after the tap (wanted: under {Fight} ms)";
    }

    private static void Walk(Player player, IReadOnlyList<Step> steps)
    {
        var fault = player.Walk(steps);
        Assert.True(fault == null, fault);
    }

    private static bool IsThere(string screen) => UIManager.Instance.IsOpened(screen) && UIManager.Instance.Get(screen) is { IsAnimationEnd: true }
        && UIManager.CanInputLayer.CanInput;

    /// <summary>The second figure says more on a busy machine: the first can't be higher on an idle one.</summary>
    private static string Time(Trouble trouble, Step tap, Func<bool> stands)
    {
        using var game = Process.GetCurrentProcess();
        var (watch, worked) = (Stopwatch.StartNew(), game.TotalProcessorTime);
        UIManager.Instance.Get(tap.Screen)!.Tap(tap.Field);
        for (var last = TimeSpan.Zero; !stands();)
        {
            Assert.True(watch.Elapsed.TotalSeconds < 60, $"Nothing comes after '{tap}': "
                + $"{string.Join(", ", UIManager.Instance.OpenUIList.Select(static screen => screen.Name))}; {UIManager.CanInputLayer.GetInputLayerString()}");
            // While the server works, the game's time is the real one: it would give up on it.
            var now = watch.Elapsed;
            GameLoop.Frame(trouble.IsSomethingUnderWay ? (float)Math.Min(1 / 60.0, (now - last).TotalSeconds) : 1 / 60f);
            last = now;
        }
        watch.Stop();
        game.Refresh();
        return $"{watch.Elapsed.TotalMilliseconds:0} ms ({(game.TotalProcessorTime - worked).TotalMilliseconds:0} ms of processor time)";
    }
}
