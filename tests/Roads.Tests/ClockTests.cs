/*
 * Leaves one device, lets another run for five minutes of game time, and starts a third from what
 * the first left.
 */
using World = Zorv.Engine.Testing.World;

namespace Zorv.Roads.Tests;

[Collection(World.Collection)]
public sealed class ClockTests
{
    /// <summary>Something may be counted down there, which other roads must not end.</summary>
    [Fact]
    public void A_road_goes_on_at_the_moment_at_which_its_past_was_left()
    {
        var trouble = new Trouble(null, default);
        var first = new Device(trouble, null);
        var left = first.Now;
        var past = first.Leave();
        var other = new Device(trouble, null);
        for (var until = other.Now.AddMinutes(5); other.Now < until;)
            GameLoop.Frame(1);
        other.Leave();
        using var next = new Device(trouble, past);
        // Had the second device's five minutes counted, the difference would be above the one
        // minute that starting may take.
        Assert.InRange(next.Now - left, TimeSpan.Zero, TimeSpan.FromMinutes(1));
    }
}
