/*
 * Keeps font faces under family names and gives labels the one for a family and weight. Register
 * fills the table, with faces from its caller or from RegisterSystem, which looks for the
 * machine's own files. Find reads it when a label measures or draws its text. A change to the
 * table or the default raises the text version through Interface.RefillTexts, so that labels lay
 * out their text again.
 */
namespace Zorv.Engine;

/// <summary>The faces that labels name. A face that lacks a character asks the others of its family.</summary>
public static class Fonts
{
    private static readonly Dictionary<string, (FontFace? Regular, FontFace? Bold)> Families = new(StringComparer.OrdinalIgnoreCase);
    private const string Other = " (other language)";

    private static string usual = "";

    /// <summary>Taken by labels that name no family.</summary>
    public static string Default
    {
        get => usual;
        set
        {
            usual = value;
            Interface.RefillTexts();
        }
    }

    public static void Register(string family, FontFace? regular, FontFace? bold)
    {
        // A missing weight borrows the other, so a registered family gives null just when both
        // were null. Registering a name again replaces its pair.
        Families[family] = (regular ?? bold, bold ?? regular);
        if (usual == "")
            usual = family;
        Interface.RefillTexts();
    }

    public static bool IsKnown(string family) => Families.ContainsKey(family);

    public static FontFace? Find(string family, bool isBold)
    {
        // An empty name goes to the default, and so does an unknown one once a default is set. A
        // default that isn't registered itself yields an empty pair, and so null.
        if (family == "" || !Families.TryGetValue(family, out var faces) && usual != "")
            faces = Families.GetValueOrDefault(usual);
        return isBold ? faces.Bold : faces.Regular;
    }

    /// <summary>The machine's own faces for a language ("ja", "ko"), where the game brings none. False when it has none.</summary>
    public static bool RegisterSystem(string family, string language)
    {
        var isKorean = language == "ko";
        (string File, int Index)[][] sets =
        [
            [("/usr/share/fonts/opentype/noto/NotoSansCJK-Regular.ttc", isKorean ? 1 : 0),
                ("/usr/share/fonts/opentype/noto/NotoSansCJK-Bold.ttc", isKorean ? 1 : 0)],
            [("/usr/share/fonts/noto-cjk/NotoSansCJK-Regular.ttc", isKorean ? 1 : 0),
                ("/usr/share/fonts/noto-cjk/NotoSansCJK-Bold.ttc", isKorean ? 1 : 0)],
            [("/usr/share/fonts/google-noto-cjk/NotoSansCJK-Regular.ttc", isKorean ? 1 : 0),
                ("/usr/share/fonts/google-noto-cjk/NotoSansCJK-Bold.ttc", isKorean ? 1 : 0)],
            isKorean ? [(@"C:\Windows\Fonts\malgun.ttf", 0), (@"C:\Windows\Fonts\malgunbd.ttf", 0)]
                : [(@"C:\Windows\Fonts\YuGothM.ttc", 0), (@"C:\Windows\Fonts\YuGothB.ttc", 0)],
            isKorean ? [("/System/Library/Fonts/AppleSDGothicNeo.ttc", 0)]
                : [("/System/Library/Fonts/ヒラギノ角ゴシック W4.ttc", 0), ("/System/Library/Fonts/ヒラギノ角ゴシック W6.ttc", 0)],
        ];
        // The first set whose first file exists wins. Where its bold file is missing, the regular
        // face serves for both.
        foreach (var set in sets)
        {
            if (!File.Exists(set[0].File))
                continue;
            var regular = FontFace.Open(set[0].File, set[0].Index);
            var bold = set.Length > 1 && File.Exists(set[1].File) ? FontFace.Open(set[1].File, set[1].Index) : regular;
            // Registered before the recursion below, so that this family and not its helper
            // becomes the default when none is set yet. The helper's name ends in Other, which
            // stops a third round.
            Register(family, regular, bold);
            // Faces of one language alone ask that of the other.
            if (!set[0].File.Contains("CJK", StringComparison.Ordinal) && !family.EndsWith(Other, StringComparison.Ordinal)
                && RegisterSystem(family + Other, isKorean ? "ja" : "ko"))
            {
                regular.Fallback = Families[family + Other].Regular;
                if (!ReferenceEquals(bold, regular))
                    bold.Fallback = Families[family + Other].Bold;
            }
            return true;
        }
        return false;
    }
}
