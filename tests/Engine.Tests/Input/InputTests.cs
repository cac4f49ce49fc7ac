using Zorv.Engine.Testing;

namespace Zorv.Engine.Tests;

[Collection(World.Collection)]
public sealed class InputTests : IDisposable
{
    private readonly World world = new();

    public void Dispose() => world.Dispose();

    /// <summary>
    /// B, M, E and C are reports of phases; each bar is a frame. What a frame shows stands behind: S is stationary, - is no touch.
    /// </summary>
    [Theory]
    [InlineData("B|||E||", "BSSE-", "held and released")]
    [InlineData("BE|||", "BE-", "a tap within one frame shows both phases")]
    [InlineData("BME||||", "BME-", "so does a short drag")]
    [InlineData("BEBE|||||", "BE BE-", "and a double tap")]
    [InlineData("ME||", "--", "a finger that never came")]
    [InlineData("B|C||", "BC-", "canceled")]
    public void Fingers_show_each_phase_for_a_frame(string reports, string expected, string why)
    {
        var seen = "";
        var x = 0;
        foreach (var report in reports)
        {
            if (report == '|')
            {
                world.Frames(1);
                seen += Input.Touches.Count == 0 ? '-' : Input.Touches[0].Phase.ToString()[0];
                continue;
            }
            Input.Report(0, report switch
            {
                'B' => TouchPhase.Began,
                'M' => TouchPhase.Moved,
                'E' => TouchPhase.Ended,
                _ =>
                TouchPhase.Canceled
            }, new(x += 10, 0));
        }
        Assert.True(seen.Replace("-", "") == expected.Replace("-", "").Replace(" ", "") && seen[^1] == expected[^1], $"{why}: {seen}");
    }

    [Fact]
    public void Keys_and_letters_last_one_frame()
    {
        Input.ReportKey(Key.Back);
        Input.ReportTyped("한");
        Input.ReportTyped("a");
        world.Frames(1);
        Assert.True(Input.IsPressed(Key.Back) && Input.Typed == "한a");
        world.Frames(1);
        Assert.False(Input.IsPressed(Key.Back) || Input.Typed != "");
    }
}
