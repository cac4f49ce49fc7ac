using System.Diagnostics;
using System.Globalization;
using System.Text.RegularExpressions;
using Zorv.ContentBuilder;

namespace Zorv.Bench;

/// <summary>
/// The built program from its process's start to the title, as a player that comes back has it. Each start is a process of its own.
/// </summary>
internal static partial class GameStart
{
    private const int Times = 7;

    [GeneratedRegex(@"[\d.]+(?= s)")]
    private static partial Regex Seconds();

    public static IEnumerable<string> Run()
    {
        var home = Directory.CreateTempSubdirectory("start").FullName;
        try
        {
            yield return $"first start, with its download: title after {Start(home)[1]:0.00} s";
            var starts = Enumerable.Range(0, Times).Select(_ => Start(home)).ToArray();
            var middle = Enumerable.Range(0, 3).Select(part => starts.Select(start => start[part]).Order().ElementAt(Times / 2)).ToArray();
            yield return $"later starts: window after {middle[0]:0.00} s (wanted: within 2), "
                + $"title after {middle[1]:0.00} s (wanted: under 3), {middle[2]:0.0} s of processor time; the middle of {Times}";
        }
        finally
        {
            Directory.Delete(home, recursive: true);
        }
    }

    /// <summary>Seconds to the window and to the title, and those that all processors worked.</summary>
    internal static double[] Start(string home)
    {
        var lines = Play(home, "--timed")
            .Where(static line => line.StartsWith("window after", StringComparison.Ordinal)
                || line.StartsWith("title after", StringComparison.Ordinal));
        double[] times = [.. lines.SelectMany(static line => Seconds().Matches(line))
            .Select(static match => double.Parse(match.Value, CultureInfo.InvariantCulture))];
        return times.Length == 3 ? times : throw new InvalidOperationException("The game did not reach its title.");
    }

    /// <summary>What the built program says when it is called like this.</summary>
    internal static string[] Play(string home, params string[] arguments)
    {
        var program = Path.Combine(Sources.Content, "..", "src", "Play", "bin", "Release", "net10.0", "Zorv.Play.dll");
        using var game = Process.Start(new ProcessStartInfo("dotnet", [program, .. arguments])
        {
            RedirectStandardOutput = true,
            RedirectStandardError = true,
            Environment = { ["XDG_DATA_HOME"] = home }
        })!;
        game.BeginErrorReadLine();
        var said = game.StandardOutput.ReadToEnd();
        game.WaitForExit();
        if (game.ExitCode != 0)
            throw new InvalidOperationException($"The game ended with an error: {said.TrimEnd().Split('\n')[^1]}");
        return said.Split('\n');
    }
}
