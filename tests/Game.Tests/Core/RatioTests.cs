/*
 * Pins the arithmetic of the ratio type, whose raw value counts ten-thousandths, so 15000 is 1.5.
 * The expected numbers include what double precision loses before the result is cut to an integer,
 * so a change to exact integer arithmetic would fail here.
 */
namespace Zorv.Game.Tests.Core;

public class RatioTests
{
    private static BasisPoint Raw(long raw) => new(raw);

    [Fact]
    public void Doubles_lose_the_same_units_everywhere()
    {
        // In doubles 0.0003 times 10000 falls just below 3 and is cut to 2.
        Assert.Equal(2, BasisPoint.FromDouble(0.0003).RawValue);
        Assert.Equal(573, Enumerable.Range(0, 10001).Count(k => BasisPoint.FromDouble(k / 10000.0).RawValue == k - 1));
        Assert.Equal(3899, BasisPoint.FromFloat(0.39f).RawValue);
    }

    /// <summary>
    /// Exactly, 10 times 3000 over 10000 is 3, yet the double lies just below and gives 2; likewise
    /// 5 instead of 6 in the second row.
    /// </summary>
    [Theory]
    [InlineData(10, 3000, 2)]
    [InlineData(5, 12000, 5)]
    [InlineData(20000, 15000, 30000)]
    public void Products_are_cut_in_double_precision(long a, long b, long product) => Assert.Equal(product, (Raw(a) * Raw(b)).RawValue);

    /// <summary>
    /// The exact quotients are 10 and 700; both lose one unit.
    /// </summary>
    [Theory]
    [InlineData(7, 7000, 9)]
    [InlineData(7, 100, 699)]
    public void Quotients_are_cut_in_double_precision(long a, long b, long quotient) => Assert.Equal(quotient, (Raw(a) / Raw(b)).RawValue);

    [Fact]
    public void One_changes_nothing()
    {
        for (var raw = 1; raw <= 200000; raw++)
            Assert.True((Raw(raw) * BasisPoint.One).RawValue == raw && (Raw(raw) / BasisPoint.One).RawValue == raw);
    }

    [Fact]
    public void Integers_scale_to_integers()
    {
        Assert.Equal(0, 3 * BasisPoint.Epsilon);
        Assert.Equal(-15000, -15000 * BasisPoint.One);
        // The cut goes toward zero: -1.5 becomes -1, not -2.
        Assert.Equal(-1, Raw(-15000).ToLong());
    }

    /// <summary>
    /// Infinities of both signs end at the lowest long, while a finite value that is too large
    /// stops at the highest.
    /// </summary>
    [Theory]
    [InlineData(double.PositiveInfinity, long.MinValue)]
    [InlineData(double.NegativeInfinity, long.MinValue)]
    [InlineData(double.NaN, 0)]
    [InlineData(1e300, long.MaxValue)]
    public void Values_that_are_no_ratio_have_fixed_results(double value, long raw) =>
        Assert.Equal(raw, BasisPoint.FromDouble(value).RawValue);

    [Fact]
    public void Division_by_nothing_fails()
    {
        Assert.Equal("rhs", Assert.Throws<DivideByZeroException>(() => BasisPoint.One / BasisPoint.Zero).Message);
        Assert.Throws<DivideByZeroException>(() => BasisPoint.One / 0L);
    }
}
