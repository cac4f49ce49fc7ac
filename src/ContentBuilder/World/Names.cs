/*
 * Holds the game's texts to one glossary. Read turns the grid in world/names.txt into a map from
 * each refused word to the name meant, built once on first use. Find joins the map's keys into one
 * pattern and yields a fault for each line that contains one, and Check runs it over Texts and
 * throws what it gathered.
 */
using System.Text.RegularExpressions;

namespace Zorv.ContentBuilder;

/// <summary>One name for each thing: world/names.txt tells it, and the words that no text may use in its place.</summary>
public static class Names
{
    /// <summary>
    /// Inside this class the field hides the type of the same name, so file calls are written
    /// System.IO.File.
    /// </summary>
    private static readonly string File = Path.Combine(Sources.Content, "world", "names.txt");

    /// <summary>Refused word to the name that is meant.</summary>
    private static readonly Lazy<Dictionary<string, string>> refused = new(static () => Read(System.IO.File.ReadLines(File)));

    /// <summary>Whatever a player may read.</summary>
    private static IEnumerable<string> Texts => WorldTables.Files.Concat(DataFiles.Files).Concat(Publication.PlainFiles)
        .Concat(Directory.EnumerateFiles(Path.Combine(Sources.Content, "ui"), "*", SearchOption.AllDirectories))
        .Where(static file => file != File && Path.GetExtension(file) is ".txt" or ".html" or ".ui" or "");

    public static void Check()
    {
        // ToList runs the lazy search to its end, so one exception reports the faults of all texts
        // and not just the first.
        var faults = Find(Texts).ToList();
        if (faults.Count > 0)
            throw new AggregateException(faults);
    }

    public static IEnumerable<DescriptionException> Find(IEnumerable<string> files)
    {
        // At one position the pattern takes the first alternative that fits, so longer words go
        // first: with "sea" before "seaport", the fault would name "sea". Just the first hit on a
        // line is reported.
        var words = new Regex(string.Join('|', refused.Value.Keys.OrderByDescending(static word => word.Length).Select(Regex.Escape)));
        foreach (var file in files)
            foreach (var (number, line) in System.IO.File.ReadLines(file).Index())
                if (!line.StartsWith('#') && words.Match(line) is { Success: true, Value: var word })
                    yield return new($"{Path.GetRelativePath(Path.GetDirectoryName(Sources.Content)!, file)}:{number + 1}",
                        $"\"{word}\" is called \"{refused.Value[word]}\" everywhere (world/names.txt)");
    }

    private static Dictionary<string, string> Read(IEnumerable<string> lines)
    {
        var words = new Dictionary<string, string>();
        foreach (var line in lines.Where(static line => line.StartsWith('|')).Skip(1))
        {
            // "| A | B | x; y | z |" gives four cells: x and y are refused for A, z for B. A word
            // refused twice makes Add throw.
            var cells = line.Trim('|').Split('|', StringSplitOptions.TrimEntries);
            foreach (var language in new[] { 0, 1 })
                foreach (var word in cells[language + 2].Split(';', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries))
                    words.Add(word, cells[language]);
        }
        return words;
    }
}
