/*
 * Reads the game's own sources line by line and reports screens named in quotes and any use of
 * dynamic. Both tests draw on Lines, which gives each line its place for the message, and pass it
 * through a regular expression.
 */
using System.Text.RegularExpressions;
using Zorv.ContentBuilder;

namespace Zorv.Game.Tests;

/// <summary>What is looked up by name is missed when the player taps; a class and its members, when the game is built.</summary>
public sealed partial class NamedScreenTests
{
    /// <summary>
    /// The query reads the files anew whenever a test goes through it. Generated sources under obj
    /// are left out, as nobody edits them.
    /// </summary>
    private static IEnumerable<(string Place, string Text)> Lines =>
        from file in Directory.EnumerateFiles(Path.Combine(Path.GetDirectoryName(Sources.Content)!, "src", "Game"), "*.cs",
            SearchOption.AllDirectories)
        where !file.Contains($"{Path.DirectorySeparatorChar}obj{Path.DirectorySeparatorChar}")
        from line in File.ReadLines(file).Select(static (text, number) => (Text: text, Number: number + 1))
        select ($"{Path.GetFileName(file)}:{line.Number}", line.Text);

    /// <summary>Also one that comes later: the files `Screens/Coming.*.cs` say what it can do.</summary>
    [Fact]
    public void A_screen_is_named_by_its_class_and_not_in_quotes()
    {
        var screens = typeof(UIBase).Assembly.GetTypes().Where(static type => type.IsSubclassOf(typeof(UIBase)))
            .Select(static type => type.Name).ToHashSet();
        // A quoted name inside one of the listed calls is reported even if no such class exists
        // yet. Outside of them it is reported only if it names a subclass of UIBase, so other
        // texts that begin with UI may stay.
        var named = from line in Lines
                    from Match match in Quoted().Matches(line.Text)
                    let name = match.Groups["name"].Value
                    where match.Groups["call"].Success || screens.Contains(name)
                    select $"{line.Place} {match.Value}: write nameof({name}) or Open<{name}>(...)";
        Assert.True(!named.Any(), string.Join("\n", named));
    }

    [Fact]
    public void No_operation_is_looked_up_while_the_game_runs()
    {
        var found = Lines.Where(static line => Dynamic().IsMatch(line.Text)).Select(static line => $"{line.Place} {line.Text.Trim()}");
        Assert.True(!found.Any(), string.Join("\n", found));
    }

    [GeneratedRegex(@"(?<call>\b(OpenAsync|GetAsync|Get|IsOpened|IsLoaded|IsBuilt|Close)\()?""(?<name>UI\w+)""")]
    private static partial Regex Quoted();

    /// <summary>
    /// Matches the whole word only, but also within a comment or a string.
    /// </summary>
    [GeneratedRegex(@"\bdynamic\b")]
    private static partial Regex Dynamic();
}
