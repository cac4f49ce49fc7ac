using World = Zorv.Engine.Testing.World;

namespace Zorv.Roads.Tests;

/// <summary>
/// `./test --scout ROAD`: walks a road, then takes further deeds from the keyboard and tells what can be touched next; those between
/// semicolons are done in one go.
/// </summary>
[Collection(World.Collection)]
public sealed class Scout
{
    [Fact(Explicit = true)]
    public void A_road_is_gone_on_from_the_keyboard()
    {
        if (Environment.GetEnvironmentVariable("ZORV_SCOUT") is not { Length: > 0 } name)
            return;
        using var report = new StreamWriter(Console.OpenStandardOutput()) { AutoFlush = true };
        Console.SetOut(report);
        Console.SetError(TextWriter.Null);
        var road = Road.Load(name);
        var trouble = new Trouble(null, default);
        using var device = Ending.Before(road, trouble);
        report.WriteLine(TroubleWalk.Walk(device, trouble, road));
        var player = new Player(device, trouble) { Patience = 5 };
        string? deed;
        do
        {
            report.WriteLine($"{string.Join('\n', Places.Now)}\n{string.Join('\n', device.Faults)}\n> ");
            deed = Console.In.ReadLine();
            try
            {
                report.WriteLine(deed is null or "" ? "" : player.Walk([.. deed.Split(';').Select(Road.Read)]));
                player.Rest();
            }
            catch (Exception error) when (error is ArgumentException or InvalidOperationException)
            {
                report.WriteLine(error.Message);
            }
        } while (deed != null);
    }
}
