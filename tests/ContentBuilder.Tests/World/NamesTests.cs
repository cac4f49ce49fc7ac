/*
 * Checks that Names.Find reports a text whose translation uses another word than the agreed name,
 * with the line and the right name.
 */
namespace Zorv.ContentBuilder.Tests;

public sealed class NamesTests
{
    [Fact]
    public void A_text_with_another_word_for_a_thing_is_told_with_its_line_and_the_right_name()
    {
        var file = Path.GetTempFileName();
        try
        {
            File.WriteAllLines(file,
                ["# 금화", "| Gift | 물빛 동전 세 닢 | 水色のコイン三枚 |", "| Prize | 금화 세 닢 | 水色のコイン三枚 |", "| Price | 물빛 동전 | ゴールド |"]);
            Assert.Collection(Names.Find([file]),
                fault => Assert.Matches(":3: \"금화\" .*\"물빛 동전\"", fault.Message),
                fault => Assert.Matches(":4: \"ゴールド\" .*\"水色のコイン\"", fault.Message));
        }
        finally
        {
            File.Delete(file);
        }
    }
}
