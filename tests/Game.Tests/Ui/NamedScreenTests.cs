using System.Text.RegularExpressions;
using Zorv.ContentBuilder;

namespace Zorv.Game.Tests;

public sealed partial class NamedScreenTests
{
    /// <summary>A screen in quotes is found when the player taps, its class when the game is built.</summary>
    [Fact]
    public void A_screen_that_has_a_class_is_not_named_in_quotes()
    {
        var screens = ScreenShots.Screens.Select(static screen => screen.Name).ToHashSet();
        var sources = Path.Combine(Path.GetDirectoryName(Sources.Content)!, "src", "Game");
        var named = from file in Directory.EnumerateFiles(sources, "*.cs", SearchOption.AllDirectories)
                    where !file.Contains($"{Path.DirectorySeparatorChar}obj{Path.DirectorySeparatorChar}")
                    from line in File.ReadLines(file).Select(static (text, number) => (Text: text, Number: number + 1))
                    from Match match in Quoted().Matches(line.Text)
                    where screens.Contains(match.Groups[1].Value)
                    select $"{Path.GetFileName(file)}:{line.Number} {match.Value}: write nameof({match.Groups[1].Value}) or Open<{match.Groups[1].Value}>(...)";
        Assert.True(!named.Any(), string.Join("\n", named));
    }

    [GeneratedRegex("\"(UI\\w+)\"")]
    private static partial Regex Quoted();
}
