namespace Zorv.Ui;

/// <summary>Korean particles that follow the word before them.</summary>
public static class TextUtil
{
    private const int FirstSyllable = 0xAC00, LastSyllable = 0xD7A3, Finals = 28, Rieul = 8;

    public static string ReplacePostposition(string src) => GameSetting.Language == Language.Kr ? ReplaceKrPostposition(src) : src;

    public static string ReplaceKrPostposition(string src) => LocalizeInBuildData.ReplaceKrPostposition(src);

    private static int FinalOf(char c) => c is >= (char)FirstSyllable and <= (char)LastSyllable ? (c - FirstSyllable) % Finals : 0;

    /// <summary>A syllable that ends in a consonant.</summary>
    public static bool HasJong(char c) => FinalOf(c) != 0;

    public static bool HasJongExceptRieul(char c) => FinalOf(c) is not (0 or Rieul);
}
