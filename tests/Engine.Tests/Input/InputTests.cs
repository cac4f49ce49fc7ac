/*
 * Checks that reported touches, keys and typed text show up frame by frame, and that keys can
 * stand in for two fingers. Reports are made between frames, world.Frames(1) takes them in, and
 * the test then reads what Input shows. The touch tests play a short script of characters and
 * compare the first letters of the phases seen.
 */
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
                // The first letter tells the phases apart except Stationary, which is never
                // reported and shows as S while a finger is held.
                seen += Input.Touches.Count == 0 ? '-' : Input.Touches[0].Phase.ToString()[0];
                continue;
            }
            // The finger keeps the id 0, and x grows by 10 with each report, so a move has a real
            // distance.
            Input.Report(0, report switch
            {
                'B' => TouchPhase.Began,
                'M' => TouchPhase.Moved,
                'E' => TouchPhase.Ended,
                _ => TouchPhase.Canceled
            }, new(x += 10, 0));
        }
        // Dashes and blanks are dropped before comparing, so the order of phases counts but not
        // the number of empty frames. The last frame is compared by itself, to see whether the
        // finger is gone.
        Assert.True(seen.Replace("-", "") == expected.Replace("-", "").Replace(" ", "") && seen[^1] == expected[^1], $"{why}: {seen}");
    }

    [Fact]
    public void Keys_and_letters_last_one_frame()
    {
        Input.ReportKey(Key.Back);
        Input.ReportTyped("한");
        // The second text reported before the frame is added to the first and doesn't replace it.
        Input.ReportTyped("a");
        world.Frames(1);
        Assert.True(Input.IsPressed(Key.Back) && Input.Typed == "한a");
        world.Frames(1);
        Assert.False(Input.IsPressed(Key.Back) || Input.Typed != "");
    }

    /// <summary>Capital letters press a key, small ones let it go; then what the left and the right finger show, frame by frame.</summary>
    [Theory]
    [InlineData("F||f||", "BSE-", "----", "held as long as the key")]
    [InlineData("FJ|f|j||", "BE--", "BSE-", "both hands at once")]
    [InlineData("F|D|d|f||", "BMSE-", "-----", "a held finger that flicks")]
    [InlineData("K||k|||", "-----", "BME--", "a flick alone")]
    [InlineData("F|!|||", "BE--", "----", "another window takes the keyboard")]
    public void Four_keys_are_two_fingers(string keys, string left, string right, string why)
    {
        KeyFingers.IsOn = true;
        var seen = new[] { "", "" };
        // A bar runs a frame and ! lifts all fingers. Small letters are turned into capitals
        // before the release, so that f lets go the same key F pressed. In "F|D|d|f||" D joins the
        // finger F already holds and shows as M, not as a second B.
        foreach (var key in keys)
            if (key == '|')
            {
                world.Frames(1);
                // The half of the screen a touch lies in decides its hand; a hand without a touch
                // adds a dash, so both strings grow by one letter per frame.
                for (var hand = 0; hand < 2; hand++)
                    seen[hand] += Input.Touches.Where(touch => touch.Position.X < Screen.Width / 2 == (hand == 0))
                        .Select(static touch => touch.Phase.ToString()[..1]).FirstOrDefault("-");
            }
            else if (key == '!')
                KeyFingers.Lift();
            else if (char.IsUpper(key))
                KeyFingers.Press(key);
            else
                KeyFingers.Release(char.ToUpperInvariant(key));
        Assert.True(left == seen[0] && right == seen[1], $"{why}: {seen[0]} {seen[1]}");
    }
}
