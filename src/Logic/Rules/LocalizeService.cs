using System.Diagnostics.CodeAnalysis;

namespace Zorv.Rules;

/// <summary>Names of the player that stand in texts.</summary>
public static class LocalizeService
{
    private const string UserName = "[USERNAME]", CallName = "[CALLNAME]";

    /// <summary>Characters at which a label may break a line.</summary>
    public static string WrapCharacters { get; set; } = "";

    public static bool NeedReplacement([NotNullWhen(true)] string? text) =>
        text?.Contains('[') == true
        && (text.Contains(UserName, StringComparison.Ordinal) || text.Contains(CallName, StringComparison.Ordinal));

    /// <summary>Null for an empty text. `write` makes the names fit for a text that reads marks.</summary>
    public static string? Replace(string? text, Func<string, string>? write = null)
    {
        if (!NeedReplacement(text))
            return string.IsNullOrEmpty(text) ? null : text;
        var (nickname, callName) = Player.Current.Names;
        if (write != null)
            (nickname, callName) = (write(nickname ?? ""), write(callName ?? ""));
        // One pass: a nickname that looks like a placeholder stays as it is.
        return string.Join(nickname, text.Split(UserName).Select(part => part.Replace(CallName, callName)));
    }

    public static bool NameCheck_Japanese(string str) => IsAllowedInJapanese(str, isName: true);

    public static bool CommentCheck_Japanese(string str) => IsAllowedInJapanese(str, isName: false);

    private static bool IsAllowedInJapanese(string str, bool isName) =>
        ProhibitedWordService.IsAllowed(str, ProhibitedWordService.BlackList, ProhibitedWordService.WhiteList, isName, Language.Jp, out _,
            out _);

    /// <summary>Only its letters count: no other player reads it.</summary>
    public static bool FormationPresetNameCheck_Japanese(string str) =>
        ProhibitedWordService.IsAllowed(str, null, null, false, Language.Jp, out _, out _);

    public static bool IsKatakana(string value) => value.All(static letter => letter is >= '\u30A0' and <= '\u30FF');
}
