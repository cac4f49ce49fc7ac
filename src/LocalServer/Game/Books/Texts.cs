/*
 * Trims players' text and throws a GameError when it is too long or holds control characters.
 */
namespace Zorv.LocalServer;

/// <summary>What players write for others to read.</summary>
internal static class Texts
{
    public static string Checked(string? text, long longest, WebAPIErrorCode tooLong)
    {
        var checkedText = text?.Trim() ?? "";
        // Length counts UTF-16 units after trimming, so an emoji can use two.
        if (checkedText.Length > longest)
            throw new GameError(tooLong, $"A text has {longest} letters at most.");
        return checkedText.Any(char.IsControl) ? throw new GameError(WebAPIErrorCode.InvalidString, "A text has no control characters.")
            : checkedText;
    }
}
