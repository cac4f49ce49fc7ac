using System.Text;
using System.Text.RegularExpressions;

namespace Zorv.Data;

/// <summary>The texts delivered with the application, for the time before any table was downloaded.</summary>
public partial class LocalizeInBuildData : LocalizeTexts
{
    private const string Resource = "Table/LocalizeCodeInBuildExcelTable";
    private const int FirstSyllable = 0xAC00, LastSyllable = 0xD7A3, Finals = 28, Rieul = 8;

    /// <summary>The particle after a syllable that ends in a consonant, and after any other.</summary>
    private static readonly Dictionary<string, (string AfterConsonant, string Otherwise)> Particles = new()
    {
        ["(이)가"] = ("이", "가"),
        ["(와)과"] = ("과", "와"),
        ["(을)를"] = ("을", "를"),
        ["(은)는"] = ("은", "는"),
        ["(아)야"] = ("아", "야"),
        ["(이)여"] = ("이여", "여"),
        ["(으)로"] = ("으로", "로"),
        ["(이)라"] = ("이라", "라"),
    };

    [GeneratedRegex(@"\(이\)가|\(와\)과|\(을\)를|\(은\)는|\(아\)야|\(이\)여|\(으\)로|\(이\)라")]
    private static partial Regex Markers();

    protected override void LoadAllTablesFromAsset()
    {
        var bytes = BuiltIn.ReadBytes(Resource) ?? throw new DataException($"The application lacks its texts ({Resource}).");
        DataManager.AddTable<LocalizeCodeInBuildExcelTable>(TableEncryptionService.XOR(nameof(LocalizeCodeInBuildExcelTable), bytes));
    }

    protected override void LoadDataFromTables()
    {
        Clear();
        Add(DataManager.GetTable<LocalizeCodeInBuildExcelTable>());
    }

    /// <summary>A Korean text keeps a lone backslash.</summary>
    protected override string BreakLines(string text, Language language) =>
        language == Language.Kr ? text.Replace("\\n", "\n") : base.BreakLines(text, language);

    public string ReplacePostposition(string src) => Player.Current.Language == Language.Kr ? ReplaceKrPostposition(src) : src;

    /// <summary>"(은)는" and the like become the particle that the word before them asks for.</summary>
    public static string ReplaceKrPostposition(string src)
    {
        var text = new StringBuilder(src.Length);
        var copied = 0;
        foreach (Match match in Markers().Matches(src))
        {
            text.Append(src, copied, match.Index - copied);
            var (afterConsonant, otherwise) = Particles[match.Value];
            text.Append(match.Index == 0 || NeedsConsonantForm(src[match.Index - 1], match.Value) ? afterConsonant : otherwise);
            copied = match.Index + match.Length;
        }
        return text.Append(src, copied, src.Length - copied).ToString();
    }

    private static bool NeedsConsonantForm(char before, string marker)
    {
        if (before is < (char)FirstSyllable or > (char)LastSyllable)
            return false;
        var final = (before - FirstSyllable) % Finals;
        return final != 0 && !(marker == "(으)로" && final == Rieul);
    }
}

/// <summary>The application's first messages, before even the built-in table is read: texts by language and key.</summary>
public class LocalizeInbuildResource
{
    public Dictionary<string, Dictionary<string, string>>? Table { get; set; }

    /// <summary>The key itself when the document lacks it.</summary>
    public string GetText(string key) => Table?.GetValueOrDefault(Player.Current.Language.ToString())?.GetValueOrDefault(key) ?? key;
}
