/*
 * Pins the exact results of MathHelper and Transition, including the unusual ones that other code
 * may rely on. The cases cover tolerant comparison, rounding, unit conversion, angles, vectors,
 * changes of coordinate space and easing curves. All calls are static and keep nothing between
 * tests, so each expected number can be read by itself.
 */
namespace Zorv.Game.Tests.Core;

public class MathHelperTests
{
    [Fact]
    public void Only_floats_have_an_absolute_band()
    {
        Assert.True(MathHelper.AlmostEqual(1e-5f, 0f));
        Assert.False(MathHelper.AlmostEqual(1e-5, 0.0));
        // The two comparisons overlap for floats: 5e-5 counts as equal to 0 and as greater than it
        // at the same time.
        Assert.True(MathHelper.AlmostEqual(5e-5f, 0f) && MathHelper.AlmostGreater(5e-5f, 0f));
        Assert.True(MathHelper.AlmostEqual(10000f, 10000.5f));
    }

    /// <summary>
    /// Values are rounded to four decimals. 0.03125 lies midway and goes down to the even 2, while
    /// 0.09375 goes up to the even 8.
    /// </summary>
    [Theory]
    [InlineData(0.03125f, 0.0312f)]
    [InlineData(0.09375f, 0.0938f)]
    [InlineData(0.00015f, 0.0002f)]
    [InlineData(0.00005f, 0f)]
    public void Rounding_takes_ties_to_even(float value, float rounded) => Assert.Equal(rounded, MathHelper.Round(value));

    /// <summary>
    /// The results fit doubling, rounding ties to even and halving: 1.25 becomes 2.5, then 2, then
    /// 1.
    /// </summary>
    [Theory]
    [InlineData(0.25f, 0f)]
    [InlineData(0.75f, 1f)]
    [InlineData(1.25f, 1f)]
    public void Half_steps(float value, float rounded) => Assert.Equal(rounded, MathHelper.RoundHalf(value));

    [Fact]
    public void Units_and_limits()
    {
        // Digits after the fourth decimal are cut towards zero; a true floor would give -1.2346.
        Assert.Equal(-1.2345, MathHelper.Floor(-1.23456));
        Assert.Equal(100, MathHelper.ToCentiMeter(1.005f));
        Assert.Equal(0.0099999998f, MathHelper.ToMeter(1));
        Assert.Equal(int.MaxValue, MathHelper.ToInt32(float.PositiveInfinity));
        // With the bounds crossed, the int version returns 5 and the decimal one 3, where
        // Math.Clamp would throw.
        Assert.Equal(5, MathHelper.Clamp(10, 5, 3));
        Assert.Equal(3m, MathHelper.Clamp(10m, 5m, 3m));
        // The squared deviations add up to 32 and are divided by n - 1 = 7; dividing by 8 would
        // give exactly 2.
        Assert.Equal(2.1380899, MathHelper.StdDev([2, 4, 4, 4, 5, 5, 7, 9], v => v), 7);
    }

    [Fact]
    public void Angles_turn_the_short_way()
    {
        Assert.Equal(5.7831855f, MathHelper.WrapTo2Pi(-0.5f));
        // Half a turn comes out negative, in radians as in degrees, so the range includes -180 but
        // not 180.
        Assert.Equal(-MathHelper.fPi, MathHelper.AngleDistanceRadian(0f, MathHelper.fPi));
        Assert.Equal((20, -20, -180),
            (MathHelper.AngleDistanceDegree(350, 10), MathHelper.AngleDistanceDegree(10, 350), MathHelper.AngleDistanceDegree(0, 180)));
        Assert.Equal(new Vec2(0, 1), MathHelper.RadianToVector2(MathHelper.fPiOver2));
        Assert.Equal(45, MathHelper.RadianToDegree(MathHelper.fPiOver4));
        // Two equal points have no direction between them, and negative infinity marks that case.
        Assert.Equal(Vec2.NegativeInfinity, MathHelper.Heading(Vec2.One, Vec2.One));
    }

    /// <summary>
    /// The vector has length 5, so a limit of 10 leaves it alone and 2.5 halves it. A negative
    /// limit turns it round.
    /// </summary>
    [Theory]
    [InlineData(10f, 3f, 4f)]
    [InlineData(2.5f, 1.5f, 2f)]
    [InlineData(-1f, -0.6f, -0.8f)]
    public void Truncate_shortens_only(float length, float x, float y) =>
        Assert.True(MathHelper.Truncate(new Vec2(3, 4), length) == new Vec2(x, y));

    [Fact]
    public void A_local_point_in_the_world_and_back()
    {
        var world = MathHelper.PointToWorldSpace(new Vec2(1, 2), new Vec2(10, 20), MathHelper.fPiOver2);
        Assert.Equal(new Vec2(1, 2), MathHelper.PointToLocalSpace(world, new Vec2(10, 20), MathHelper.fPiOver2));
        // Local z runs along the heading: 2 units along -x from x = 5 end at 3, and the height of
        // 1 is kept.
        var turned = MathHelper.PointToWorldPosition(new Vec3(0, 1, 2), new Vec3(5, 0, 0), new Vec3(-1, 0, 0));
        Assert.True(turned == new Vec3(3, 1, 0), turned.ToString());
    }

    [Fact]
    public void Curves_keep_their_quirks()
    {
        // The Expo curves are left out because they miss their end points by 2^-10, as the exact
        // values below show. The tolerance is needed for curves such as EaseInSine, which ends
        // slightly above 10.25.
        foreach (var type in Enum.GetValues<TransitionType>().Skip(1).Where(t => !t.ToString().Contains("Expo")))
        {
            Assert.Equal(-2.5f, Transition.Evaluate(type, -2.5f, 10.25f, 0), 1e-5f);
            Assert.Equal(10.25f, Transition.Evaluate(type, -2.5f, 10.25f, 1), 1e-5f);
        }
        Assert.Equal(10.250001f, Transition.EaseInSine(-2.5f, 10.25f, 1));
        Assert.Equal(0.0009765625f, Transition.EaseInExpo(0, 1, 0));
        Assert.Equal(0.9990234375f, Transition.EaseOutExpo(0, 1, 1));
        // The way from 350 to 10 leads through 360, and the result is not wrapped back to 0.
        Assert.Equal(360f, Transition.CircularLerp(350, 10, 0.5f));
        Assert.ThrowsAny<Exception>(() => Transition.Evaluate((TransitionType)34, 0f, 1f, 0f));
    }
}
