/*
 * Builds patterns from word lists and uses them to refuse or censor texts. A list goes from bytes
 * to lines to folded words, which for the black list are widened to look-alike letters and then
 * joined into one pattern. A text is folded the same way before it is matched, and a hit is
 * dropped if a white word covers its start. IsAllowed answers with an error code,
 * ProhibitedWordFilter with a starred text. Both take their patterns as arguments and don't read
 * the two static properties.
 */
using System.Globalization;
using System.Text;
using System.Text.RegularExpressions;

namespace Zorv.Rules;

/// <summary>
/// Decides how a word is compiled: only BlackList words are widened to look-alikes, WhiteList words
/// are just folded.
/// </summary>
public enum ProhibitWordType
{
    BlackList = 1,
    WhiteList = 2,
}

/// <summary>
/// Finds what must not be written. Texts and lists are folded before they are compared: small, narrow letters, and katakana for hiragana.
/// A folded text keeps the places of its letters.
/// </summary>
public static class ProhibitedWordService
{
    /// <summary>The operator's list of what must not be written; null until it has come.</summary>
    public static Regex? BlackList { get; set; }

    /// <summary>What the other list finds by mistake.</summary>
    public static Regex? WhiteList { get; set; }

    /// <summary>
    /// Paired with Wide by position: the letter at one index here replaces the letter at the same
    /// index there. Both must keep the same length and order.
    /// </summary>
    private const string Narrow = "'\" !#$%&()*+,-./:;<=>?@[]^_`{|}~\\";
    private const string Wide = "’”　！＃＄％＆（）＊＋，－．／：；＜＝＞？＠［］＾＿｀｛｜｝￣￥";
    /// <summary>
    /// Distances between the blocks of letters: ぁ (U+3041) plus 0x60 is ァ (U+30A1), and 0 (U+0030)
    /// plus 0xFEE0 is ０ (U+FF10).
    /// </summary>
    private const char HiraganaToKatakanaStep = '\x60', WideStep = '\uFEE0';

    /// <summary>
    /// Limits matching with the compiled lists, whose words may be costly patterns. IsAllowed turns
    /// the exception into FunctionTimeoutError; ProhibitedWordFilter lets it through to the caller.
    /// </summary>
    private static readonly TimeSpan _maxTimeout = TimeSpan.FromSeconds(5);
    /// <summary>
    /// Matches a letter that is not katakana, so a text is katakana when nothing is found.
    /// </summary>
    private static readonly Regex _regex_Katakana = new("[^ァ-・ー]");

    /// <summary>What a Japanese text may not hold.</summary>
    private static readonly Regex _regex_ForbiddenJapaneseNameCharacters = new($"[^、-〿ぁ-ゔゞァ-・ヽヾ゛゜ー０-９0-9A-Za-z{ListKanji()}]");

    /// <summary>The kanji of the Japanese standard's two levels, and those that its code page adds.</summary>
    private static string ListKanji()
    {
        // Taken straight from the provider, since .NET doesn't offer this code page unless the
        // provider is registered.
        var page = CodePagesEncodingProvider.Instance.GetEncoding(932)!;
        var kanji = new StringBuilder();
        // Runs through all numbers in the ranges, also those that are no kanji. Each is split into
        // two bytes, such as 0x88 and 0x9F, and only a result of exactly one letter in the two
        // ideograph blocks is kept.
        foreach (var (first, last) in new[] { (0x889F, 0x9FFC), (0xE040, 0xEAA4), (0xED40, 0xEEFC) })
            for (var code = first; code <= last; code++)
                if (page.GetString([(byte)(code >> 8), (byte)code]) is [(>= '\u4E00' and <= '\u9FFF')
                    or (>= '\uF900' and <= '\uFAFF')] letter)
                    kanji.Append(letter);
        return kanji.ToString();
    }

    // Lists.

    /// <summary>Null for a list without words.</summary>
    public static Regex? CreateRegexFromBytes(byte[]? bytes, ProhibitWordType type) =>
        ConvertStringListToRegEx(GetListFromBytes(bytes), type);

    /// <summary>One word a line. Commas are no part of it.</summary>
    public static List<string>? GetListFromBytes(byte[]? bytes)
    {
        if (bytes is not { Length: > 0 })
            return null;
        using var reader = new StreamReader(new MemoryStream(bytes));
        var words = new List<string>();
        // A comma is removed, not split at: "a,b" becomes the one word "ab". Blank lines are
        // dropped, but spaces around a word stay.
        while (reader.ReadLine() is string line)
            if (line.Replace(",", "") is var word && !string.IsNullOrWhiteSpace(word))
                words.Add(word);
        return words;
    }

    /// <summary>
    /// Words may use the syntax of patterns. One that also matches nothing, such as a lone point, is no word: it would find itself in every
    /// text.
    /// </summary>
    public static Regex? ConvertStringListToRegEx(List<string>? prohibitedWord, ProhibitWordType type)
    {
        if (prohibitedWord is not { Count: > 0 })
            return null;
        // Folding must come first, because ConvertCharacter knows only small, narrow letters. "Ｇo"
        // becomes "go" and then "[g9][oㅇ0]".
        var words = prohibitedWord.ConvertAll(word => ConvertFixedWord(Fold(word), type));
        var list = Compile(words);
        // The joined list matches the empty text if one of its words does, so the words need
        // testing one by one only in that case.
        if (!list.IsMatch(""))
            return list;
        words.RemoveAll(static word => Compile([word]).IsMatch(""));
        return words.Count == 0 ? null : Compile(words);
    }

    /// <summary>
    /// Words go in unescaped, so one with broken pattern syntax makes the constructor throw. A null
    /// word becomes an empty branch, which matches nothing and is sorted out by the caller.
    /// </summary>
    private static Regex Compile(IEnumerable<string?> words) => new($"({string.Join('|', words)})", RegexOptions.None, _maxTimeout);

    public static string? ConvertFixedWord(string? word, ProhibitWordType type) => string.IsNullOrEmpty(word) ? null
        : type != ProhibitWordType.BlackList ? word
        : string.Concat(word.Select(static letter => ConvertCharacter(letter) is { Length: > 0 } alike ? alike : $"{letter}"));

    /// <summary>What looks the same; empty for a letter that stands for itself. A point stands for a gap.</summary>
    public static string ConvertCharacter(char ch) => ch switch
    {
        '.' or '｡' => @"[\d\W_]{0,5}",
        '0' or 'o' or 'ㅇ' => "[oㅇ0]",
        '1' or 'i' or 'l' => "[il1]",
        '9' or 'g' => "[g9]",
        _ => "",
    };

    // Checks.

    public static bool IsForbidden(string text, Regex? regEx_Black, Regex? regEx_White, bool isName, Language language,
        out WebAPIErrorCode errorCode, out string errorMsg) =>
        !IsAllowed(text, regEx_Black, regEx_White, isName, language, out errorCode, out errorMsg);

    /// <summary>
    /// The first two checks apply to names only and see the text before folding. Whitespace goes
    /// first because a space is also a special character: "a b" gets AccountNicknameEmptyString,
    /// "a-b" gets AccountNicknameWithInvalidString.
    /// </summary>
    public static bool IsAllowed(string text, Regex? regEx_Black, Regex? regEx_White, bool isName, Language language,
        out WebAPIErrorCode errorCode, out string errorMsg)
    {
        if (isName && ContainsWhitespace(text))
        {
            errorCode = WebAPIErrorCode.AccountNicknameEmptyString;
            errorMsg = $"string: {text} contains whitespace";
            return false;
        }
        if (isName && IsContainsSpecialCharacter(text))
        {
            errorCode = WebAPIErrorCode.AccountNicknameWithInvalidString;
            errorMsg = $"string: {text} contains special character";
            return false;
        }
        return IsAllowed(text, regEx_Black, regEx_White, CountryOf(language), out errorCode, out errorMsg);
    }

    /// <summary>
    /// Null means that no check of the alphabet is made.
    /// </summary>
    private static Regex? CountryOf(Language language) => language == Language.Jp ? _regex_ForbiddenJapaneseNameCharacters : null;

    /// <summary>Never throws: what can't be checked is refused.</summary>
    public static bool IsAllowed(string text, Regex? regEx_Black, Regex? regEx_White, Regex? regEx_Country, out WebAPIErrorCode errorCode,
        out string errorMsg)
    {
        errorCode = WebAPIErrorCode.None;
        errorMsg = "";
        try
        {
            // Stands inside the try, so a null text ends as a refusal too.
            var folded = Fold(text);
            // Only letters and digits outside the alphabet count; punctuation that the pattern
            // finds is let through here.
            if (regEx_Country != null
                && regEx_Country.Matches(folded).Any(hit => char.IsLetterOrDigit(hit.Value[0]) && !IsExcused(folded, hit, regEx_White)))
                errorMsg = "ProhibitedWordService.IsAllowed : text includes not allowed locale character";
            else if (regEx_Black != null && regEx_Black.Matches(folded).Any(hit => !IsExcused(folded, hit, regEx_White)))
                errorMsg = "ProhibitedWordService.IsAllowed : text includes prohibited word";
            else
                return true;
            errorCode = WebAPIErrorCode.AccountNicknameWithInvalidString;
        }
        catch (RegexMatchTimeoutException error)
        {
            // A code of its own lets the caller tell a check that took too long from a forbidden
            // text.
            errorCode = WebAPIErrorCode.FunctionTimeoutError;
            errorMsg = $"RegEx Time-out! call stack : {error.StackTrace}";
        }
        catch (Exception error)
        {
            errorCode = WebAPIErrorCode.AccountNicknameWithInvalidString;
            errorMsg = $"Exception! message : {error.Message}, call stack : {error.StackTrace}";
        }
        return false;
    }

    /// <summary>Only where the hit begins counts.</summary>
    private static bool IsExcused(string folded, Match hit, Regex? white) =>
        white?.Matches(folded).Any(word => word.Index <= hit.Index && hit.Index < word.Index + word.Length) == true;

    /// <summary>Puts stars in the place of what must not be written.</summary>
    public static string ProhibitedWordFilter(string text, Regex? regEx_Black, Regex? regEx_White, bool isName, Language language) =>
        ProhibitedWordFilter(text, regEx_Black, regEx_White, CountryOf(language));

    public static string ProhibitedWordFilter(string text, Regex? regEx_Black, Regex? regEx_White, Regex? regEx_Country)
    {
        var (folded, result) = (Fold(text), text);
        // Hits are found in the folded text but starred in the original at the same index, which
        // works because folding keeps the length. With the word "go", "xＧ0" folds to "xg0", is hit
        // at 1 for 2 letters and becomes "x**".
        foreach (var hit in regEx_Black?.Matches(folded).AsEnumerable() ?? [])
            if (!IsExcused(folded, hit, regEx_White))
                result = Replace(result.ToCharArray(), hit.Index, hit.Index + hit.Length);
        // The letter is searched for in the result so far, ignoring case. If it occurs twice, the
        // first is already a star when the second hit looks, so both are replaced.
        foreach (var hit in regEx_Country?.Matches(folded).AsEnumerable() ?? [])
            if (char.IsLetterOrDigit(hit.Value[0]) && result.IndexOf(hit.Value, StringComparison.OrdinalIgnoreCase) is >= 0 and var place)
                result = Replace(result.ToCharArray(), place, place + hit.Length);
        return result;
    }

    /// <summary>`length` is where the stars end.</summary>
    public static string Replace(char[] charArray, int start, int length)
    {
        // The end is exclusive: "abcd" with 1 and 3 becomes "a**d". The given array itself is
        // overwritten.
        for (var i = start; i < length; i++)
            charArray[i] = '*';
        return new string(charArray);
    }

    /// <summary>
    /// An empty text passes, as it holds no other letter.
    /// </summary>
    public static bool IsKatakana(string text) => !_regex_Katakana.IsMatch(text);

    /// <summary>
    /// Works on single chars, so the halves of a surrogate pair, as in emoji, count as special.
    /// Null has none.
    /// </summary>
    public static bool IsContainsSpecialCharacter(string? str) => str?.Any(static letter => !char.IsLetterOrDigit(letter)) == true;

    /// <summary>
    /// Finds only the ordinary space; in a name, a wide space is caught by the check for special
    /// characters.
    /// </summary>
    public static bool ContainsWhitespace(string? str) => str?.Contains(' ') == true;

    // Letters.

    private static string Fold(string text) => HiraganaToKatakana(text.ToLower(CultureInfo.CurrentCulture), true);

    public static char HiraganaToKatakana(char c) => c is (>= 'ぁ' and <= '\u3096') or 'ゝ' or 'ゞ' ? (char)(c + HiraganaToKatakanaStep) : c;

    /// <summary>
    /// Writes exactly one letter for each letter read. Hits in folded texts are mapped back by
    /// index, so this must stay so.
    /// </summary>
    public static string HiraganaToKatakana(string text, bool toNarrow) =>
        string.Create(text.Length, (text, toNarrow), static (letters, given) =>
    {
        for (var i = 0; i < letters.Length; i++)
            letters[i] = HiraganaToKatakana(given.text[i]) is var letter && given.toNarrow ? ToNarrow(letter) : letter;
    });

    /// <summary>
    /// Digits and letters move by the step, other signs by their place in Wide, such as ￥ to a
    /// backslash. What is in neither stays.
    /// </summary>
    public static char ToNarrow(char c) => c is (>= '０' and <= '９') or (>= 'Ａ' and <= 'Ｚ') or (>= 'ａ' and <= 'ｚ') ? (char)(c - WideStep)
        : Wide.IndexOf(c) is >= 0 and var place ? Narrow[place] : c;

    public static string ToNarrow(string text) => string.Concat(text.Select(ToNarrow));

    /// <summary>
    /// Not the full reverse of ToNarrow: of the signs only the space, ~ and { to } are widened, so
    /// ！ becomes ! there but ! stays ! here.
    /// </summary>
    public static char ToWide(char c) => c switch
    {
        ' ' => '　',
        '~' => '￣',
        (>= '0' and <= '9') or (>= 'A' and <= 'Z') or (>= 'a' and <= 'z') or (>= '{' and <= '}') => (char)(c + WideStep),
        _ => c,
    };
}
