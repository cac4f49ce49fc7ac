using System.Globalization;
using System.Text.RegularExpressions;
using Newtonsoft.Json.Linq;
using Zorv.Core;
using Zorv.Tables;
using TableCatalog = Zorv.Tables.TableCatalog;

namespace Zorv.ContentBuilder;

/// <summary>
/// What characters do in battle. A section "[ex blast]" of a character's file gives the skill of one slot: its kind, a template in
/// content/world/battle/kinds, and below it what differs from the template's usual values. "3000..4500" grows from the first level to the
/// last.
/// "Plus" is the Power to which a star of her own weapon raises it, or her keepsake.
/// In a template, "&lt;Power&gt;" stands for a value and "*Frames" begins a line that is repeated for each value of a list, as
/// "&lt;it&gt;". Texts also write "&lt;Power%&gt;" for hundredths of a percent, "&lt;Time/1000&gt;" for a quotient, "&lt;Frames#&gt;" for the
/// length of a list and "&lt;Stat!&gt;" for the word that battle/words.txt has for it. &lt;Owner&gt; and &lt;Group&gt; begin the names of
/// her effects. <see cref="SkillLooks"/> tells what its "[look]" may say.
/// </summary>
public sealed partial class SkillFile
{
    private sealed record Slot(string Name, string Group, int Levels, int Number, int FirstRecipe, int Cost, int CoolTime)
    {
        /// <summary>The group that takes its place once her own weapon has the star for it, or once her keepsake has grown.</summary>
        public Slot Raised => this with { Group = Group + "Plus", Number = Name == "public" ? 8 : Number + 2 };
    }

    private static readonly Slot[] Slots =
    [
        new("normal", "Normal", 1, 0, 0, 0, 0),
        new("ex", "Ex", 5, 1, 8101, 4, 2000),
        new("public", "Public", 10, 2, 8201, 0, 0),
        new("passive", "Passive", 10, 3, 8201, 0, 0),
        new("extra", "ExtraPassive", 10, 4, 8201, 0, 0),
        // Of her keepsake: it takes the place of the skill that gear.txt names as the one before.
        new("keepsake", "Keepsake", 10, 7, 8201, 0, 0),
    ];

    private readonly string owner, group, place, kind;
    private readonly Slot slot;
    private readonly Dictionary<string, string> values;
    private readonly string skill;
    private readonly List<(string Name, string Text)> effects;
    private readonly List<string[]> look;

    private SkillFile(string owner, Slot slot, string place, string kind, Dictionary<string, string> own)
    {
        this.owner = owner;
        this.slot = slot;
        this.place = place;
        this.kind = kind;
        group = $"{owner}_{slot.Group}";
        var file = Path.Combine(Folder, "kinds", kind + ".txt");
        if (!File.Exists(file))
            throw new DescriptionException(place, $"there is no kind {kind} in battle/kinds");
        (values, skill, effects, var shown) = Template(file);
        foreach (var (name, value) in own)
            values[name] = value;
        look = [.. Fill(shown, 1).Split('\n', StringSplitOptions.RemoveEmptyEntries)
            .Select(static line => line.Split(' ', StringSplitOptions.RemoveEmptyEntries))];
        foreach (var line in look)
            if (!(line is [_, "marks" or "wraps", ..] ? effects.Exists(effect => effect.Name == line[0])
                : skill.Contains($"\"EntityName\":\"{line[0]}\"", StringComparison.Ordinal)))
                throw new DescriptionException(KindFile, $"'{string.Join(' ', line)}' is about nothing that the skill has");
    }

    private static string Folder => Path.Combine(Sources.Content, "world", "battle");

    [GeneratedRegex("<([A-Za-z]+)(%|#|!|/[0-9]+)?>")]
    private static partial Regex Placeholder();

    [GeneratedRegex("<([A-Za-z_]+)>")]
    private static partial Regex Word();

    [GeneratedRegex("\"\\$type\"\\s*:\\s*\"(\\w+)\"")]
    private static partial Regex ClassName();

    public static List<SkillFile> ReadAll() => Read(WorldTables.Files);

    public static List<SkillFile> Read(IEnumerable<string> files)
    {
        var skills = new List<SkillFile>();
        foreach (var file in files)
            Read(file, skills);
        return skills;
    }

    private static void Read(string path, List<SkillFile> skills)
    {
        var owner = Path.GetFileNameWithoutExtension(path);
        Action? close = null;
        Dictionary<string, string>? own = null;
        var number = 0;
        foreach (var raw in File.ReadLines(path))
        {
            number++;
            var line = raw.Trim();
            if (line.StartsWith('['))
            {
                close?.Invoke();
                close = null;
                own = null;
                var words = line[1..^1].Split(' ');
                if (Slots.FirstOrDefault(known => known.Name == words[0]) is not Slot slot)
                    continue;
                var place = $"{Path.GetFileName(path)}:{number}";
                if (words.Length != 2)
                    throw new DescriptionException(place, "a skill's section names its kind, as in [ex blast]");
                var mine = own = [];
                close = () =>
                {
                    skills.Add(new SkillFile(owner, slot, place, words[1], mine));
                    if (mine.TryGetValue("Plus", out var power))
                        skills.Add(new SkillFile(owner, slot.Raised, place, words[1],
                            new(mine) { ["Power"] = power, ["NameKr"] = mine["NameKr"] + "+", ["NameJp"] = mine["NameJp"] + "+" }));
                };
            }
            else if (own != null && line != "" && line[0] != '#')
            {
                var cut = line.IndexOf('=');
                if (cut < 0)
                    throw new DescriptionException($"{Path.GetFileName(path)}:{number}", $"'{line}' has no '='");
                own[line[..cut].Trim()] = line[(cut + 1)..].Trim();
            }
        }
        close?.Invoke();
    }

    /// <summary>Values first, then "[look]", and "[skill]" and "[effect NAME]" with their JSON.</summary>
    private static (Dictionary<string, string>, string, List<(string, string)>, string Look) Template(string file)
    {
        var values = new Dictionary<string, string>();
        var parts = new List<(string Name, List<string> Lines)>();
        foreach (var line in File.ReadLines(file).Where(line => line != "" && line[0] != '#'))
            if (line is "[look]" or "[skill]" || line.StartsWith("[effect ", StringComparison.Ordinal))
                parts.Add((line[0..2] == "[e" ? line[8..^1] : line, []));
            else if (parts.Count > 0)
                parts[^1].Lines.Add(line);
            else if (line.Split('=', 2, StringSplitOptions.TrimEntries) is [var name, var value])
                values[name] = value;
        var texts = parts.Select(part => (part.Name, Text: string.Join('\n', part.Lines))).ToList();
        return (values, texts.Single(static part => part.Name == "[skill]").Text, [.. texts.Where(static part => part.Name[0] != '[')],
            texts.Find(static part => part.Name == "[look]").Text ?? "");
    }

    private string Value(string name, int level)
    {
        if (name == "Group")
            return group;
        if (name == "Owner")
            return owner;
        if (!values.TryGetValue(name, out var value))
            throw new DescriptionException(place, $"the kind wants a value {name}");
        if (value.Split("..") is not [var from, var to] || !double.TryParse(from, CultureInfo.InvariantCulture, out var first)
            || !double.TryParse(to, CultureInfo.InvariantCulture, out var last))
            return value;
        return Math.Round(first + (last - first) * (level - 1) / Math.Max(1, slot.Levels - 1)).ToString(CultureInfo.InvariantCulture);
    }

    private string Fill(string template, int level)
    {
        var lines = template.Split('\n')
            .SelectMany(line => line.TrimStart().StartsWith('*') && line.TrimStart()[1..].Split(' ', 2) is [var list, var rest]
            ? Value(list, level).Split(';', StringSplitOptions.TrimEntries).Select(value => rest.Replace("<it>", value)) : [line]);
        return Placeholder().Replace(string.Join('\n', lines), match => Shown(Value(match.Groups[1].Value, level), match.Groups[2].Value));
    }

    private static string Shown(string value, string form) => form switch
    {
        "" => value,
        "%" => Quotient(value, 100, "0.#") + "%",
        "#" => value.Split(';').Length.ToString(CultureInfo.InvariantCulture),
        "!" => $"<{value}>",
        // A level may add a twentieth of a point.
        _ => Quotient(value, double.Parse(form[1..], CultureInfo.InvariantCulture), "0.##"),
    };

    private static string Quotient(string value, double by, string digits) =>
        (double.Parse(value, CultureInfo.InvariantCulture) / by).ToString(digits, CultureInfo.InvariantCulture);

    /// <summary>The skills that work by themselves may tell when they do.</summary>
    private string Describe(string language, int level) =>
        Word().Replace(Fill((slot.Name == "public" ? values.GetValueOrDefault("PublicText" + language) : null)
            ?? values.GetValueOrDefault("Text" + language, ""), level), match => words.Value.TryGetValue(match.Groups[1].Value, out var word)
                ? word[language == "Kr" ? 0 : 1]
                : throw new DescriptionException(place, $"battle/words.txt has no word for {match.Groups[1].Value}"));

    /// <summary>Korean and Japanese.</summary>
    private static readonly Lazy<Dictionary<string, string[]>> words = new(static () =>
        File.ReadLines(Path.Combine(Folder, "words.txt")).Where(static line => line != "" && line[0] != '#')
        .Select(static line => line.Split('=', '|')).ToDictionary(static parts => parts[0].Trim(),
            static parts => parts[1..].Select(static word => word.Trim()).ToArray()));

    private JObject Parse(string template, int level)
    {
        try
        {
            return JObject.Parse(ClassName().Replace(Fill(template, level), "\"$$type\":\"Zorv.Logic.Data.$1, Tessaline\""));
        }
        catch (Newtonsoft.Json.JsonException fault)
        {
            throw new DescriptionException(place, fault.Message);
        }
    }

    public string Group => group;

    /// <summary>Where it is described.</summary>
    public string Place => place;

    /// <summary>Where its kind is described.</summary>
    public string KindFile => $"battle/kinds/{kind}.txt";

    /// <summary>The words of each line that tells what is seen of it.</summary>
    public IReadOnlyList<string[]> Look => look;

    /// <summary>The group's definitions as the game reads them.</summary>
    public string Definitions()
    {
        var definition = Parse(skill, 1);
        definition["SkillId"] = unchecked((int)XXHashService.CalculateHash(group));
        definition["GroupName"] = group;
        definition["MaxLevel"] = slot.Levels;
        return new JArray(definition).ToString(Newtonsoft.Json.Formatting.None);
    }

    public IEnumerable<JObject> Effects() => effects.SelectMany(effect => Enumerable.Range(1, slot.Levels).Select(level => new JObject
    {
        ["GroupId"] = $"{group}_{effect.Name}",
        ["TemplateId"] = effect.Name,
        ["Level"] = level,
        ["ApplyRate"] = values.TryGetValue("Chance", out _) ? long.Parse(Value("Chance", level), CultureInfo.InvariantCulture) : 10000,
        ["EffectData"] = WithChannel(Parse(effect.Text, level), effect.Name),
    }));

    /// <summary>
    /// What lasts on somebody ends what lasts there on the same channel. Changes of different stats, and effects of different names, are to
    /// last side by side.
    /// </summary>
    private static JObject WithChannel(JObject effect, string name)
    {
        effect["Channel"] = (string?)effect["StatType"] is string stat ? (int)Enum.Parse<StatType>(stat)
            : FirstNamedChannel + (int)(XXHashService.CalculateHash(name) % 1_000_000);
        return effect;
    }

    /// <summary>Beyond those of the stats.</summary>
    private const int FirstNamedChannel = 1000;

    /// <summary>The table rows that go with the skill: its price, and what it is called.</summary>
    public IEnumerable<Row> Rows(Row character)
    {
        var id = long.Parse((string)character["Id"]!, CultureInfo.InvariantCulture);
        for (var level = 1; level <= slot.Levels; level++)
        {
            var cost = values.GetValueOrDefault("Cost", slot.Cost.ToString(CultureInfo.InvariantCulture));
            var coolTime = values.GetValueOrDefault("CoolTime", slot.CoolTime.ToString(CultureInfo.InvariantCulture));
            var key = XXHashService.CalculateHash($"{group}_{level}").ToString(CultureInfo.InvariantCulture);
            yield return new Row(TableCatalog.Find("Skill")!, place, 0)
            {
                ["Id"] = (id * 1000 + slot.Number * 100 + level).ToString(CultureInfo.InvariantCulture),
                ["LocalizeSkillId"] = key,
                ["GroupId"] = group,
                ["Level"] = level.ToString(CultureInfo.InvariantCulture),
                ["SkillCost"] = cost,
                ["EnemySkillCost"] = cost,
                ["NPCSkillCost"] = cost,
                ["BulletType"] = values.GetValueOrDefault("BulletType", (string)character["BulletType"]!),
                ["StartCoolTime"] = coolTime,
                ["CoolTime"] = coolTime,
                ["EnemyStartCoolTime"] = coolTime,
                ["EnemyCoolTime"] = coolTime,
                ["NPCStartCoolTime"] = coolTime,
                ["NPCCoolTime"] = coolTime,
                ["UseAtg"] = values.GetValueOrDefault("Gauge", "0"),
                ["RequireCharacterLevel"] = "1",
                ["RequireLevelUpMaterial"] = slot.FirstRecipe == 0 || level == slot.Levels ? "0" : (slot.FirstRecipe + level - 1)
                .ToString(CultureInfo.InvariantCulture),
                ["IconName"] = "UIs/02_Tactics/02_SkillIcon/" + values.GetValueOrDefault("Icon", "Skill_Icon_Attack"),
                ["IsShowInfo"] = slot.Number > 0 ? "True" : "False",
                ["IsShowSpeechbubble"] = slot.Name == "public" ? "True" : "False",
            };
            yield return new Row(TableCatalog.Find("LocalizeSkill")!, place, 0)
            {
                ["Key"] = key,
                ["NameKr"] = values.GetValueOrDefault("NameKr", owner),
                ["NameJp"] = values.GetValueOrDefault("NameJp", owner),
                ["DescriptionKr"] = Describe("Kr", level),
                ["DescriptionJp"] = Describe("Jp", level),
                ["SkillInvokeLocalizeKr"] = values.GetValueOrDefault("HintKr", ""),
                ["SkillInvokeLocalizeJp"] = values.GetValueOrDefault("HintJp", ""),
            };
        }
    }

    public string Owner => owner;
}
