using Zorv.LocalServer.Tests;

namespace Zorv.Roads.Tests;

/// <summary>
/// What a road leaves when nothing fails: the device and the servers, all that was needed, and what the client knew of its account.
/// </summary>
internal sealed record Ending(string Folder, IReadOnlyList<Need> Needs, Dictionary<string, string> Known)
{
    /// <summary>In which ways the needs were asked for, where the whole trouble walk wants to know it.</summary>
    public Askers? Askers { get; private init; }

    private static readonly Dictionary<string, Ending> Seen = [];

    /// <summary>Each road is walked once.</summary>
    public static Ending Of(string name)
    {
        if (Seen.TryGetValue(name, out var known))
            return known;
        var road = Road.Load(name);
        var trouble = new Trouble(null, default);
        var device = Before(road, trouble);
        using var askers = Askers.AreWanted ? new Askers() : null;
        trouble.Frame = askers == null ? null : askers.Listen;
        try
        {
            var fault = TroubleWalk.Walk(device, trouble, road);
            Assert.True(fault == null, $"The road {name} can't be walked: {fault}");
            var account = SecondLook.Read(ZorvAccount.Instance);
            return Seen[name] = new Ending(device.Leave(), trouble.Needs, account) { Askers = askers };
        }
        catch
        {
            device.Dispose();
            throw;
        }
    }

    /// <summary>The device on which a road begins.</summary>
    public static Device Before(Road road, Trouble trouble)
    {
        var past = road.After == null ? null : Of(road.After).Folder;
        GameMain.SkipCompulsoryTutorial = !road.HasPrologue;
        var device = new Device(trouble, past, road.Level, road.Day, road.Luck);
        if (road.Gifts.Count > 0)
            device.AtServer(call => call.Ledger.Give(road.Gifts));
        return device;
    }
}
