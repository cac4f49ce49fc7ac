/*
 * Tests how ZorvPhoneticText cuts a marked text into chunks and types it out. The constructor
 * builds the label afresh for each case, and Cut writes the chunks as one short string that the
 * cutting tests compare.
 */
using System.Numerics;
using Zorv.Engine.Testing;

namespace Zorv.Game.Tests;

[Collection(World.Collection)]
public sealed class PhoneticTextTests : ScreenTest
{
    private readonly ZorvPhoneticText text;

    public PhoneticTextTests()
    {
        var panel = new SceneObject("panel", Manager.screenRoot.Transform) { Layer = 5 }.AddComponent<Panel>();
        var holder = new SceneObject("text", panel.Transform) { Layer = 5 };
        var region = new SceneObject("region", holder.Transform) { Layer = 5 }.AddComponent<Label>();
        region.Pivot = new Vector2(0, 1);
        // A letter of size 40 in a region 200 wide makes five to a line, on which the expected
        // cuts rest. The region grows only in height, so the width holds.
        region.FontSize = 40;
        region.Overflow = Overflow.GrowHeight;
        region.SetSize(new Vector2(200, 200));
        region.AddComponent<TypeWriterEffect>();
        text = holder.AddComponent<ZorvPhoneticText>();
        text.regionLabel = region;
    }

    /// <summary>
    /// Writes a new line as "/" and a word with its reading as "(word:reading)".
    /// </summary>
    private string Cut(string marked)
    {
        text.OriginalText = marked;
        return string.Concat(text.Chunks.Select(static chunk => chunk.IsNewLine ? "/"
            : chunk.HasPhonetic ? $"({chunk.Text}:{chunk.PhoneticText})" : chunk.Text));
    }

    /// <summary>
    /// A word with a reading isn't split: two letters and a word of four exceed five, so the word
    /// moves down whole. A mark that is never closed stays as plain text.
    /// </summary>
    [Theory]
    [InlineData("[ruby=よみ]読[/ruby]み", "(読:よみ)み")]
    [InlineData("ああ[ruby=かんじ]漢字漢字[/ruby]", "ああ/(漢字漢字:かんじ)")]
    [InlineData("あああああああ", "あああああ/ああ")]
    [InlineData("a\n\nb", "a/b")]
    [InlineData("[ruby=よみ]読み", "[ruby=よみ]読み")]
    [InlineData("", "")]
    public void A_text_is_cut_into_words_with_readings_and_lines(string marked, string expected) =>
        Assert.Equal(expected, Cut(marked).Replace("\u200b", ""));

    /// <summary>
    /// The cut moves back until the next line begins with an allowed letter, and marks take no
    /// room. If that would leave the line empty, as in the last case, the cut stays after five.
    /// </summary>
    [Theory]
    [InlineData("あああああっあ", "ああああ/あっあ")]
    [InlineData("ああああ……", "あああ/あ……")]
    [InlineData("あああああ[/b]。", "ああああ/あ[/b]。")]
    [InlineData("あ。。。。。", "あ。。。。/。")]
    public void No_line_begins_with_a_sign_that_ends_words(string said, string expected)
    {
        // The characters are static and would otherwise change the cuts of later tests.
        var usual = LocalizeService.WrapCharacters;
        LocalizeService.WrapCharacters = "っ…。";
        try
        {
            Assert.Equal(expected, Cut(said));
        }
        finally
        {
            LocalizeService.WrapCharacters = usual;
        }
    }

    [Fact]
    public void A_region_narrower_than_a_letter_still_ends()
    {
        // At least one letter goes on each line, or the cutting would never get on.
        text.regionLabel.SetSize(new Vector2(10, 100));
        Assert.Equal("あ/い/う", Cut("あいう"));
    }

    [Fact]
    public void Typing_takes_its_time_and_can_be_cut_short()
    {
        var ends = 0;
        text.UseTypeWriter = true;
        text.onComplete = () => ends++;
        text.OriginalText = "あいう[wa:300]え";
        World.Frames(6);
        Assert.False(text.IsCompleted());
        World.Frames(40);
        Assert.Equal((true, 1, "あいうえ"), (text.IsCompleted(), ends, text.GetLastDisplayedLabel()!.Text));
        // The callback stays for the next text and is called once for it, also when the typing is
        // cut short.
        text.OriginalText = "かきくけこ";
        text.SetComplete();
        Assert.Equal((true, 2, "かきくけこ"), (text.IsCompleted(), ends, text.GetLastDisplayedLabel()!.Text));
        Assert.Equal("A\nB", TypeWriterEffect.RemoveCommands("A[wa:5][cls]B", true));
    }

    [Fact]
    public void Lines_that_were_cut_short_count_as_read()
    {
        text.UseTypeWriter = true;
        // The next text follows at once, so what is left of the one before must neither complete
        // it nor hold it up.
        foreach (var lines in new[] { "あいう\nかきく\nさしす", "たちつ\nなにぬ\nはひふ", "まみむ\nらりる\nわをん" })
        {
            text.OriginalText = lines;
            World.Frames(6);
            Assert.False(text.IsCompleted());
            text.SetComplete();
            Assert.True(text.IsCompleted(), lines);
        }
    }

    [Fact]
    public void Marks_side_by_side_are_never_seen()
    {
        text.UseTypeWriter = true;
        text.OriginalText = "あ[b][wa:100]い[/b]う";
        // Looks after every frame, because half a mark might show for one frame only. The text
        // itself has no "wa", so the letters could only come from the mark.
        for (var i = 0; i < 60; i++)
        {
            World.Frames(1);
            Assert.DoesNotContain("wa", text.GetLastDisplayedLabel()!.Text);
        }
        Assert.True(text.IsCompleted());
    }
}
