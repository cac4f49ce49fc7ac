/*
 * Turns the .road text files into lists of steps that a scripted player can replay. Load reads one
 * file: settings such as its predecessor, gifts, day and luck come before the first step, and the
 * remaining lines become steps through Read. Read also stands alone, for callers that write a step
 * as a string in code. Names and Load both work on Folder, which is found once, by climbing up
 * from the directory of the running tests.
 */
namespace Zorv.Roads.Tests;

/// <summary>One deed of a player.</summary>
public sealed record Step(string Verb, string Screen, string Field, string Text)
{
    /// <summary>
    /// Parts are joined by single spaces and the empty ones trimmed off, so "tap   A.B" reads back
    /// as "tap A.B" and a lone "back" has no tail.
    /// </summary>
    public override string ToString() => $"{Verb} {Screen}{(Field == "" ? "" : "." + Field)} {Text}".Trim();
}

/// <summary>What a player does, line by line. Roads/NewPlayer.road tells how one is written.</summary>
public sealed record Road(string Name, string? After, int Level, int Day, bool HasPrologue, IReadOnlyList<ParcelInfo> Gifts,
    IReadOnlyList<Step> Steps)
{
    /// <summary>With the same number, the server's dice and draws fall the same each time.</summary>
    public int Luck { get; private init; }

    private static readonly string[] Verbs = ["tap", "hold", "write", "see", "open", "back", "touch", "drag", "point"];

    private static string Folder { get; } = FindFolder();

    /// <summary>
    /// Ordinal order doesn't depend on the culture, so processes that share the roads agree on each
    /// index.
    /// </summary>
    public static IEnumerable<string> Names =>
        Directory.EnumerateFiles(Folder, "*.road").Select(static file => Path.GetFileNameWithoutExtension(file))
        .Order(StringComparer.Ordinal);

    /// <summary>Every road, or the share that this process takes, such as "1/2".</summary>
    public static TheoryData<string> Ours
    {
        get
        {
            // "2/3" takes the indexes 1, 4, 7 and so on. An unset variable, or a value that isn't
            // two parts around one slash, means 1/1, which is every road.
            var (part, parts) = Environment.GetEnvironmentVariable("ZORV_ROADS")?.Split('/') is [var a, var b]
                ? (int.Parse(a, null), int.Parse(b, null)) : (1, 1);
            return [.. Names.Where((_, index) => index % parts == part - 1)];
        }
    }

    public static Road Load(string name)
    {
        string? after = null;
        var (level, day, hasPrologue) = (0, 0, false);
        var luck = 1;
        var gifts = new List<ParcelInfo>();
        var steps = new List<Step>();
        foreach (var (number, line) in File.ReadLines(Path.Combine(Folder, name + ".road")).Index())
        {
            var words = Words(line);
            if (words.Length == 0 || words[0].StartsWith('#'))
                continue;
            // Settings count only while there are no steps. Later on they fall through to the
            // check of verbs, which throws, as none of them is a verb.
            if (words is ["after", var earlier, ..] && steps.Count == 0)
            {
                after = earlier;
                // Words splits into three parts at most, so "after NewPlayer at 5" keeps "at 5"
                // whole, and the level becomes 5. Without that part it stays 0.
                if (words is [_, _, ['a', 't', ' ', .. var reached]])
                    level = int.Parse(reached, null);
                continue;
            }
            if (words is ["with", var item, var count] && steps.Count == 0)
            {
                gifts.Add(item == "gold" ? new(CurrencyTypes.Gold, long.Parse(count, null))
                    : new(ParcelType.Item, long.Parse(item, null), long.Parse(count, null)));
                continue;
            }
            if (words is ["day", var ofMonth] && steps.Count == 0)
            {
                day = int.Parse(ofMonth, null);
                continue;
            }
            if (words is ["luck", var seed] && steps.Count == 0)
            {
                luck = int.Parse(seed, null);
                continue;
            }
            if (words is ["prologue"] && steps.Count == 0)
            {
                hasPrologue = true;
                continue;
            }
            if (!Verbs.Contains(words[0]) || words.Length < 2 && words[0] != "back")
                throw new FormatException(
                    $"{name}.road, line {number + 1}: '{line}' is no deed. Roads/NewPlayer.road tells what there is.");
            steps.Add(Read(line));
        }
        return new Road(name, after, level, day, hasPrologue, gifts, steps) { Luck = luck };
    }

    private static string[] Words(string line) =>
        line.Split(' ', 3, StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);

    public static Step Read(string line)
    {
        var words = Words(line);
        var place = words.ElementAtOrDefault(1) ?? "";
        // The first dot divides: "UICafe.TopBar.lobbyButton" gives the screen "UICafe" and the
        // field "TopBar.lobbyButton". The verb isn't checked here, but the line must hold at least
        // one word.
        var dot = place.IndexOf('.');
        return new Step(words[0], dot < 0 ? place : place[..dot], dot < 0 ? "" : place[(dot + 1)..], words.ElementAtOrDefault(2) ?? "");
    }

    private static string FindFolder()
    {
        for (var folder = new DirectoryInfo(AppContext.BaseDirectory); folder != null; folder = folder.Parent)
            if (Path.Combine(folder.FullName, "tests", "Roads.Tests", "Roads") is var found && Directory.Exists(found))
                return found;
        throw new DirectoryNotFoundException("tests/Roads.Tests/Roads");
    }
}
