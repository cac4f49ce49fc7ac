using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>
/// One character as content/characters tells it. A file has sections in brackets with one setting a line; this part reads
/// [look] only, so that stats, skills and texts can stand in the same file.
/// </summary>
public sealed class Character
{
    private readonly Dictionary<string, string[]> look = new(StringComparer.Ordinal);

    private static readonly string[] known = ["skin", "hair", "fringe", "eyes", "brows", "mouth", "clothes", "neck", "extras", "pose", "poses",
        "tilt", "mask", "ground", "weapon", "hit", "second", "pats", "hub", "size", "stand",
        "keepsake"];

    public string Id { get; }
    public string File { get; }
    public string Text { get; }

    /// <summary>In the tables.</summary>
    public string Number { get; } = "";

    /// <summary>The kind of her weapon, as the tables name it.</summary>
    public string WeaponType { get; } = "";

    /// <summary>Bosses are built with looks and movements of their own.</summary>
    public bool IsBoss { get; }

    public Character(string file) : this(file, System.IO.File.ReadAllText(file))
    {
    }

    /// <summary>A person with nothing but a look, and no file of their own.</summary>
    public Character(string file, string text)
    {
        File = file;
        Id = Path.GetFileNameWithoutExtension(file);
        Text = text;
        string? section = null;
        var number = 0;
        foreach (var line in Text.Split('\n'))
        {
            number++;
            var words = line.Split('#')[0].Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries);
            if (words.Length == 0)
                continue;
            if (words[0][0] == '[')
                section = words[0].Trim('[', ']');
            else if (section == "Character" && words is ["Id", "=", var id])
                Number = id;
            else if (section == "Character" && words is ["WeaponType", "=", var kind])
                WeaponType = kind;
            else if (section == "Character" && words is ["TacticEntityType", "=", "Boss"])
                IsBoss = true;
            else if (section == "look" && !known.Contains(words[0]))
                throw new FormatException($"{file}:{number}: [look] has no '{words[0]}', but {string.Join(", ", known)}");
            else if (section == "look" && !look.TryAdd(words[0], words[1..]))
                throw new FormatException($"{file}:{number}: '{words[0]}' stands twice");
        }
        if (look.Count == 0)
            throw new FormatException($"{file}: no section [look]");
    }

    public static readonly Lazy<IReadOnlyList<Character>> All = new(() =>
        [.. Directory.EnumerateFiles(Path.Combine(Sources.Content, "characters"), "*.txt").Order(StringComparer.Ordinal)
            .Select(file => new Character(file))]);

    public bool IsEnemy => look.ContainsKey("mask");

    public string Word(string key, string otherwise, int index = 0) =>
        look.TryGetValue(key, out var words) && words.Length > index ? words[index] : otherwise;

    public IReadOnlyList<string> Words(string key) => look.GetValueOrDefault(key, []);

    public SKColor Color(string key, string otherwise, int index = 0)
    {
        try { return Palette.Parse(Word(key, otherwise, index)); }
        catch (FormatException fault) { throw new FormatException($"{File}: {key}: {fault.Message}", fault); }
    }

    public SKColor Hair => Color("hair", "cocoa", 1);
    public SKColor Skin => Color("skin", "skin");
    public SKColor Iris => Color("eyes", "teal", 1);
    public SKColor Coat => Color("clothes", "navy", 1);
    public SKColor Trim => Color("clothes", "sun", 2);
    public SKColor Shirt => Color("clothes", "white", 3);
    public SKColor Ground => Color("ground", "teal");

    /// <summary>The names that drawing recipes use for this character's own colours.</summary>
    public SKColor? Own(string name) => name switch
    {
        "hair" => Hair,
        "hair2" => Hair.Times(0.84, 0.82, 0.9),
        "skin" => Skin,
        "iris" => Iris,
        "coat" => Coat,
        "trim" => Trim,
        "shirt" => Shirt,
        "ground" => Ground,
        "mouth" => Skin.Times(0.5, 0.34, 0.42),
        "inside" => SKColor.Parse("8A3F47"),
        "tongue" => SKColor.Parse("E88A88"),
        _ => null,
    };
}
