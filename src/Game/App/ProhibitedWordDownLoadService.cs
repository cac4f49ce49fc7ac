using System.Collections;
using System.Text.RegularExpressions;

namespace Zorv.App;

/// <summary>The operator's lists of words, fetched once a start. Null is a list that has not come: nothing is checked against it.</summary>
public static class ProhibitedWordDownLoadService
{
    private static string _blackUri = "", _whiteUri = "";
    private static Routine? downloading;

    public static Regex? Regex_Black
    {
        get => ProhibitedWordService.BlackList;
        private set => ProhibitedWordService.BlackList = value;
    }

    public static Regex? Regex_White
    {
        get => ProhibitedWordService.WhiteList;
        private set => ProhibitedWordService.WhiteList = value;
    }

    /// <summary>Null when nothing is under way.</summary>
    public static Routine? Downloading => downloading is { IsDone: false } ? downloading : null;

    public static void DownloadProhibitedWord(string blackListUri, string whiteListUri)
    {
        _blackUri = blackListUri;
        _whiteUri = whiteListUri;
        if (_blackUri != "")
            downloading = UIManager.Instance.StartRoutine(CoDownloadProhibitedWordBlackList(_blackUri));
    }

    /// <summary>The other list only excuses what this one finds, so it comes second.</summary>
    public static IEnumerator CoDownloadProhibitedWordBlackList(string url)
    {
        using var call = Documents.Ask(url);
        yield return call;
        if (!call.IsSuccess)
        {
            Log.Warning($"No list of words: {call.Error}");
            yield break;
        }
        Regex_Black = ProhibitedWordService.CreateRegexFromBytes(call.Data, ProhibitWordType.BlackList);
        yield return CoDownloadProhibitedWordWhiteList(_whiteUri);
    }

    public static IEnumerator CoDownloadProhibitedWordWhiteList(string url)
    {
        using var call = Documents.Ask(url);
        yield return call;
        if (call.IsSuccess)
            Regex_White = ProhibitedWordService.CreateRegexFromBytes(call.Data, ProhibitWordType.WhiteList);
        else
            Log.Warning($"No list of excused words: {call.Error}");
    }

    /// <summary>For what others have written.</summary>
    public static string Filter(string text)
    {
        try
        {
            return ProhibitedWordService.ProhibitedWordFilter(text, Regex_Black, Regex_White, false, GameSetting.Language);
        }
        catch (RegexMatchTimeoutException error)
        {
            // One word of the list must not cost the player the message.
            Log.Warning($"The list of words takes too long: {error.Message}");
            return text;
        }
    }
}
