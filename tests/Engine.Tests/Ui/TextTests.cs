/*
 * Checks how labels turn text into lines and letter quads: markup, line breaking, overflow,
 * translated keys and sharpness at another window size. Write makes a label of font size 40 with a
 * given box, and most widths are chosen by that size, so 165 holds four full-width letters and 405
 * holds ten. Line counts and places can be read right after writing, while the tests run a frame
 * before they look at the geometry.
 */
using System.Numerics;
using Zorv.Engine.Testing;

namespace Zorv.Engine.Tests;

[Collection(World.Collection)]
public sealed class TextTests : InterfaceTest
{
    /// <summary>
    /// The font comes from the system, so the tests are skipped where none is found. IsKnown is
    /// asked first, which keeps later tests from registering it again.
    /// </summary>
    public TextTests() => Assert.SkipUnless(Fonts.IsKnown("test") || Fonts.RegisterSystem("test", "ko"), "There is no CJK font here.");

    private Label Write(string text, float width, float height, Overflow overflow = Overflow.Shrink)
    {
        var label = Add<Label>(Screen1.Transform, default, new(width, height));
        label.Font = "test";
        label.FontSize = 40;
        label.Overflow = overflow;
        label.Text = text;
        return label;
    }

    [Fact]
    public void Markup_colours_letters_and_unknown_brackets_stay()
    {
        var label = Write("[c][E8735A]A[-][/c]B[x]", 900, 60);
        World.Frames(1);
        // Each letter is a quad of four vertices, so every fourth one is enough. The mask drops
        // the topmost byte of the colour.
        var colors = label.Geometry.Vertices.Where((_, i) => i % 4 == 0).Take(label.Geometry.QuadCount)
            .Select(corner => corner.Color & 0xFFFFFF).ToArray();
        // A, B and the three signs of [x] are drawn, as x is no known markup.
        Assert.Equal(5, colors.Length);
        // Red sits in the lowest byte of a vertex colour, so E8735A reads backwards as 5A73E8.
        Assert.Equal(0x5A73E8u, colors[0]);
        Assert.All(colors[1..], color => Assert.Equal(0xFFFFFFu, color));
        label.HasMarkup = false;
        World.Frames(1);
        // All 23 characters of the text count once markup is off.
        Assert.Equal(23, label.Geometry.QuadCount);
    }

    [Fact]
    public void Korean_words_stay_whole_and_japanese_lines_end_well()
    {
        var korean = Write("안녕하세요 선생님", 220, 400, Overflow.GrowHeight);
        Assert.Equal(2, korean.LineCount);
        // The full stop may not begin a line, so the letter before it comes along.
        var japanese = Write("ああああ。い", 165, 400, Overflow.GrowHeight);
        Assert.Equal(2, japanese.LineCount);
        // Four letters would fit, but then the stop would begin line two. Line one ends after
        // letter 2, and letters 3 to 5 follow together.
        Assert.Equal(japanese.PlaceOf(3).Y, japanese.PlaceOf(4).Y);
        Assert.NotEqual(japanese.PlaceOf(2).Y, japanese.PlaceOf(3).Y);
        // Two letters alone would look torn off.
        var torn = Write("ああああああああああい。", 405, 400, Overflow.GrowHeight);
        Assert.Equal(2, torn.LineCount);
        // Ten letters would fit and leave two. The break comes before letter 8 instead, so the
        // last line has four.
        Assert.NotEqual(torn.PlaceOf(7).Y, torn.PlaceOf(8).Y);
        Assert.Equal(torn.PlaceOf(8).Y, torn.PlaceOf(11).Y);
        // The last line has room for the whole word.
        var whole = Write("今日のやることをまとめます。", 405, 400, Overflow.GrowHeight);
        Assert.Equal(2, whole.LineCount);
        // Ten would fit here too, but that would cut the closing word, which starts at letter 8.
        Assert.NotEqual(whole.PlaceOf(7).Y, whole.PlaceOf(8).Y);
        Assert.Equal(whole.PlaceOf(8).Y, whole.PlaceOf(11).Y);
        // A word in katakana goes to the next line as a whole, unless it is longer than a line.
        var borrowed = Write("配達ローバー", 205, 400, Overflow.GrowHeight);
        Assert.Equal(2, borrowed.LineCount);
        Assert.NotEqual(borrowed.PlaceOf(1).Y, borrowed.PlaceOf(2).Y);
        Assert.Equal(borrowed.PlaceOf(2).Y, borrowed.PlaceOf(5).Y);
        // Nine letters do not fit into a line of five, so this word has to be broken.
        Assert.Equal(2, Write("ブライトウォーター", 205, 400, Overflow.GrowHeight).LineCount);
    }

    [Fact]
    public void A_long_text_shrinks_clamps_or_grows()
    {
        const string text = "a long line of words that needs some room";
        var shrunk = Write(text, 300, 60);
        // Shrinking has to stay within the box and still show the whole text, whereas Clamp keeps
        // the size and loses the rest.
        Assert.InRange(shrunk.PrintedScale, 0.2f, 0.9f);
        Assert.True(shrunk.PrintedSize.X <= 301 && shrunk.IsWhole);
        Assert.False(Write(text, 300, 60, Overflow.Clamp).IsWhole);
        var grown = Write(text, 300, 60, Overflow.Grow);
        Assert.InRange(grown.Width, 500, 1200);
        // A text that fits is not enlarged to fill its box.
        Assert.Equal(1, Write("짧다", 300, 60).PrintedScale);
    }

    [Fact]
    public void A_key_follows_the_language_until_a_text_is_written()
    {
        var language = "kr";
        Label.Localize = key => $"{key} in {language}";
        var label = Write("", 300, 60);
        label.Key = "OK";
        Assert.Equal("OK in kr", label.Text);
        language = "jp";
        // The label does not notice the changed variable by itself; RefreshTexts asks Localize
        // again for labels that still have a key.
        Label.RefreshTexts();
        Assert.Equal("OK in jp", label.Text);
        label.Text = "fixed";
        Label.RefreshTexts();
        Assert.Equal("fixed", label.Text);
        // Localize is static, so the function that captures this test's language is replaced at
        // the end.
        Label.Localize = static key => key;
    }

    [Fact]
    public void Letters_are_drawn_for_the_windows_pixels()
    {
        var label = Write("가", 300, 60);
        World.Frames(1);
        var width = label.Geometry.Vertices[2].Position.X - label.Geometry.Vertices[0].Position.X;
        Screen.Resize(2560, 1440);
        World.Frames(1);
        // Twice the pixels at the same aspect leave the letter about as wide in units. The
        // tolerance covers glyphs that are drawn anew for the larger window.
        Assert.Equal(width, label.Geometry.Vertices[2].Position.X - label.Geometry.Vertices[0].Position.X, 5f);
        Assert.Equal(new Vector2(300, 60), new Vector2(label.Width, label.Height));
    }
}
