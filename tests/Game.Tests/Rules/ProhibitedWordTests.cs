/*
 * Pins how text typed by players is judged: a word list becomes a regular expression, which then
 * either stars out matches in free text or refuses a name. The expected strings act as the
 * specification, so each row stands for one rule of matching. No tables are loaded first; the
 * tests call static methods with values of their own.
 */
using System.Text;
using System.Text.RegularExpressions;

namespace Zorv.Game.Tests;

public sealed class ProhibitedWordTests
{
    private static Regex List(string words, ProhibitWordType type = ProhibitWordType.BlackList) =>
        ProhibitedWordService.CreateRegexFromBytes(Encoding.UTF8.GetBytes(words), type)!;

    /// <summary>
    /// One star replaces each matched character, so "b 1 2ad" gives seven. Line ends separate
    /// words, but the comma in "go,od" does not, otherwise "go od" would be starred as two words. A
    /// white word shields only its own letters, which leaves "***banana".
    /// </summary>
    [Theory]
    [InlineData("b.ad", "", "b-ad b__ad bad b 1 2ad b123456ad", "**** ***** *** ******* b123456ad")]
    [InlineData("go,od\r\n , \n", "", "G00D 9ood gㅇod go od", "**** **** **** go od")]
    [InlineData("ばか", "", "バカ ばか ﾊﾞｶ", "** ** ﾊﾞｶ")]
    [InlineData("word", "", "ＷＯＲＤ Word", "**** ****")]
    [InlineData("ana", "banana", "banana anabanana", "banana ***banana")]
    [InlineData("good", "g00d", "g00d good", "g00d ****")]
    [InlineData(".\nbad", "", "Mina1 bad", "Mina1 ***")]
    public void Words_become_stars_however_they_are_written(string black, string white, string text, string expected) =>
        Assert.Equal(expected, ProhibitedWordService.ProhibitedWordFilter(text, List(black),
            white == "" ? null : List(white, ProhibitWordType.WhiteList), false, Language.Kr));

    [Theory]
    [InlineData("Mina", Language.Kr, WebAPIErrorCode.None)]
    [InlineData("Mi na", Language.Kr, WebAPIErrorCode.AccountNicknameEmptyString)]
    [InlineData("Mi　na", Language.Kr, WebAPIErrorCode.AccountNicknameWithInvalidString)]
    [InlineData("미나", Language.Kr, WebAPIErrorCode.None)]
    [InlineData("미나", Language.Jp, WebAPIErrorCode.AccountNicknameWithInvalidString)]
    [InlineData("みなミナ美奈﨑", Language.Jp, WebAPIErrorCode.None)]
    [InlineData("badger", Language.Jp, WebAPIErrorCode.AccountNicknameWithInvalidString)]
    public void A_name_has_letters_that_others_can_read(string name, Language language, WebAPIErrorCode expected)
    {
        Assert.Equal(expected == WebAPIErrorCode.None,
            ProhibitedWordService.IsAllowed(name, List("bad"), null, true, language, out var code, out _));
        Assert.Equal(expected, code);
    }

    [Fact]
    public void Wide_letters_become_narrow_ones()
    {
        // Four signs stay wide: ＂, ＇, ＼ and ～. The curly quotes, ￣ and ￥ become plain quotes, a
        // tilde and a backslash.
        Assert.Equal("'\" !＂#$%&＇()*+,-./09:;<=>?@AZ[＼]^_`az{|}～~\\",
            ProhibitedWordService.ToNarrow("’”　！＂＃＄％＆＇（）＊＋，－．／０９：；＜＝＞？＠ＡＺ［＼］＾＿｀ａｚ｛｜｝～￣￥"));
        Assert.Null(List(",\n  \n"));
    }

    /// <summary>
    /// Three and ten katakana pass; two, eleven, hiragana and an empty name fail.
    /// </summary>
    [Theory]
    [InlineData("ミナ", false)]
    [InlineData("ミナコ", true)]
    [InlineData("ミナコミナコミナコミ", true)]
    [InlineData("ミナコミナコミナコミナ", false)]
    [InlineData("みなこ", false)]
    [InlineData("", false)]
    public void A_call_name_can_be_spoken(string name, bool isValid) => Assert.Equal(isValid, AccountService.IsValidCallname(name));
}
