namespace Zorv.Roads.Tests;

/// <summary>
/// `./test --trouble` and `./test --fights` share their cases among as many processes as the machine has cores. This is the share of one,
/// and its report.
/// </summary>
internal sealed class TroubleShare
{
    private readonly int part = 1, parts = 1;
    // Another walk may have silenced the console before.
    private readonly StreamWriter report = new(Console.OpenStandardOutput()) { AutoFlush = true };
    private int faults;

    /// <summary>The game's own log would drown the report, unless it is about a single case.</summary>
    public TroubleShare(bool isLogged = false)
    {
        if (Environment.GetEnvironmentVariable("ZORV_PART")?.Split('/') is [var a, var b])
        {
            part = int.Parse(a, null);
            parts = int.Parse(b, null);
        }
        if (isLogged)
            return;
        Console.SetOut(TextWriter.Null);
        Console.SetError(TextWriter.Null);
    }

    /// <summary>The road, the kind of trouble or the fight that was named.</summary>
    public static string Named => Environment.GetEnvironmentVariable("ZORV_ROAD") ?? "";

    /// <summary>What was named behind it.</summary>
    public static string Only => Environment.GetEnvironmentVariable("ZORV_CASE") ?? "";

    public bool Holds(int number) => number % parts == part - 1;

    public void Tell(string what, string? fault)
    {
        faults += fault == null ? 0 : 1;
        report.WriteLine($"{(fault == null ? "ok  " : "FAIL")} {what}{(fault == null ? "" : "\n" + fault)}");
    }

    /// <summary>The test fails if one of its cases did.</summary>
    public void End()
    {
        report.Dispose();
        Assert.Equal(0, faults);
    }
}
