/*
 * Pins the plane geometry and the bodies that move with it: which shapes collide, which points
 * they contain, where segments cross, and how bodies and rotators advance. Many expected values
 * sit just inside or just outside a tolerance, so a changed epsilon or comparison shows up here.
 * Box and Quarter are shared by several tests, which only read them.
 */
namespace Zorv.Game.Tests.Core;

public class ShapeTests
{
    /// <summary>
    /// Faces up the y axis, with the width across its facing: it covers x from -2 to 2 and y from
    /// -1 to 1.
    /// </summary>
    private static readonly OBB Box = new(Vec2.Zero, new Vec2(0, 1), 4, 2);
    /// <summary>
    /// Sweeps from the x axis to the y axis with radius 10.
    /// </summary>
    private static readonly Fan Quarter = new(Vec2.Zero, 10f, 0f, MathHelper.fPiOver2);

    private static Vec2 Polar(float distance, float angle) => new(distance * MathF.Cos(angle), distance * MathF.Sin(angle));

    /// <summary>
    /// Circles that only touch each other count as colliding, but a circle that only touches a box
    /// does not. In the last pair the extents overlap on x and y; only the turned box's own axis
    /// parts them, where Box ends at 3/√2, about 2.12, and the other begins at 5.4/√2 - 1, about
    /// 2.82.
    /// </summary>
    public static TheoryData<string, Shape, Shape, bool> Pairs => new()
    {
        { "touching circles", new Circle(Vec2.Zero, 1), new Circle(new Vec2(2, 0), 1), true },
        { "circles apart", new Circle(Vec2.Zero, 1), new Circle(new Vec2(2.001f, 0), 1), false },
        { "a circle that only touches a box", Box, new Circle(new Vec2(0, 2), 1), false },
        { "a circle a hair into a box", Box, new Circle(new Vec2(0, 1.99f), 1), true },
        { "a thin box through a fan", new Fan(Vec2.Zero, new Vec2(0, 1), 10, 90), new OBB(new Vec2(0, 5), new Vec2(0, 1), 40, 0.2f),
            false },
        { "a fan and a segment", Quarter, new LineSegment(Vec2.Zero, new Vec2(5, 5)), false },
        { "a circle in a donut's hole", new Donut(Vec2.Zero, 5f, 3f, 0f, MathHelper.fTwoPi), new Circle(Vec2.Zero, 1), false },
        { "a circle across a donut's inner arc", new Donut(Vec2.Zero, 5f, 3f, 0f, MathHelper.fTwoPi), new Circle(new Vec2(3, 0), 1), true },
        { "two donuts", new Donut(Vec2.Zero, 5f, 3f, 0f, 6f), new Donut(Vec2.Zero, 5f, 3f, 0f, 6f), false },
        { "turned boxes whose corners miss", Box, new OBB(new Vec2(3.2f, 2.2f), new Vec2(1, 1), 2, 2), false },
    };

    [Theory, MemberData(nameof(Pairs))]
    public void Shapes_collide(string what, Shape a, Shape b, bool collide)
    {
        Assert.True(a.Collide(b) == collide, what);
        // The reverse order is asked only when neither shape is a donut; with a donut as the first
        // shape the condition is true before b.Collide is called.
        if (b is not Donut)
            Assert.True(a is Donut || b.Collide(a) == collide, what + ", the other way round");
    }

    /// <summary>
    /// The segment runs from x = 5 to 6, far from the unit circle, so the points counted are those
    /// of the endless line: two through the centre, one where it touches at height 1, none above.
    /// </summary>
    [Theory]
    [InlineData(0, 2)]
    [InlineData(1, 1)]
    [InlineData(1.1f, 0)]
    public void A_line_crosses_a_circle_beyond_its_segment(float height, int points) =>
        Assert.Equal(points, new LineSegment(new Vec2(5, height), new Vec2(6, height))
            .FindLineCircleIntersections(new Circle(Vec2.Zero, 1)));

    [Fact]
    public void No_test_of_two_shapes_allocates()
    {
        Shape[] shapes = [Box, Quarter, new Fan(new Vec2(3, 3), 4f, 0f, 6f), new Donut(Vec2.Zero, 5f, 1.5f, 0f, 3f), new Circle(Vec2.Up, 1),
            new LineSegment(Vec2.Zero, new Vec2(5, 5))];
        var hits = 0;
        // The first call is a warm-up that takes the one-time costs, so only the second has to be
        // zero. The counter belongs to the current thread, which keeps tests on other threads out
        // of it, and hits proves that the loops found collisions.
        long Measure()
        {
            var before = GC.GetAllocatedBytesForCurrentThread();
            foreach (var a in shapes)
                foreach (var b in shapes)
                    hits += a.Collide(b) ? 1 : 0;
            return GC.GetAllocatedBytesForCurrentThread() - before;
        }
        Measure();
        Assert.Equal(0, Measure());
        Assert.NotEqual(0, hits);
    }

    [Fact]
    public void Points_lie_in_shapes_with_their_tolerances()
    {
        // The box forgives 0.00005 beyond its edge but not 0.01.
        Assert.True(Box.Contains(new Vec2(2.00005f, 0)) && !Box.Contains(new Vec2(2.01f, 0)));
        // At x = 5, a y of -0.00004 is about 0.000008 radians below the start and passes; -0.001
        // is 0.0002 radians and does not. The far edge below behaves alike.
        Assert.True(Quarter.Contains(Vec2.Zero) && Quarter.Contains(new Vec2(5, -0.00004f)) && !Quarter.Contains(new Vec2(5, -0.001f)));
        Assert.True(Quarter.Contains(Polar(5, MathHelper.fPiOver2 + 0.00005f))
            && !Quarter.Contains(Polar(5, MathHelper.fPiOver2 + 0.0002f)));
        // Even a circle without radius contains points up to about 0.01 away.
        Assert.True(new Circle(Vec2.Zero, 0).Contains(new Vec2(0.009f, 0)) && !new Circle(Vec2.Zero, 0).Contains(new Vec2(0.011f, 0)));
    }

    /// <summary>
    /// The second row meets only at an end point, which counts. In the third both lie on one line
    /// and share x from 1 to 2, and the reported point is 2, the end of the first segment. Without
    /// a crossing both coordinates are float.MinValue.
    /// </summary>
    [Theory]
    [InlineData(0, 0, 2, 0, 1, -1, 1, 1, true, 1, 0)]
    [InlineData(0, 0, 2, 0, 2, 0, 3, 1, true, 2, 0)]
    [InlineData(0, 0, 2, 0, 1, 0, 3, 0, true, 2, 0)]
    [InlineData(0, 0, 1, 0, 0, 1, 1, 1, false, float.MinValue, float.MinValue)]
    public void Segments_cross_at(float ax, float ay, float bx, float by, float cx, float cy, float dx, float dy, bool cross, float x,
        float y)
    {
        var found = new LineSegment(new(ax, ay), new(bx, by)).Intersects(new LineSegment(new(cx, cy), new(dx, dy)), out var point);
        Assert.Equal((cross, x, y), (found, point.X, point.Y));
    }

    [Fact]
    public void A_fan_keeps_its_start_when_its_sweep_changes()
    {
        // A sweep of 90 degrees around the x axis starts at -45, which at radius 2 is (1.4142,
        // -1.4142).
        var fan = new Fan(Vec2.Zero, new Vec2(1, 0), 2, 90);
        Assert.Equal(new Vec2(1.4142f, -1.4142f), fan.ArcStart);
        // The start stays at -45 degrees, so half of the new 180 degrees turns the facing to +45.
        fan.SweepAngleInRadian = MathHelper.fPi;
        Assert.True(MathHelper.AlmostEqual(fan.Forward, new Vec2(0.7071f, 0.7071f)));
    }

    [Fact]
    public void Definitions_give_shapes_in_metres()
    {
        // A width of 400 and a height of 200 become 4 and 2, so definitions count in hundredths.
        var box = ShapeFactory.Create(new ShapeDefinition { ShapeType = ShapeType.OBB, Width = 400, Height = 200 }, Vec2.Zero,
            new Vec2(0, 1), 1);
        Assert.Equal(Box, box);
        var circle = ShapeFactory.Create(new ShapeDefinition { ShapeType = ShapeType.Circle, Radius = 100 }, Vec2.Zero, Vec2.Up, 1);
        Assert.Equal(0, ((Circle)circle!).Radius);
        Assert.Null(ShapeFactory.Create(default, Vec2.Zero, Vec2.Up, 1));
    }

    [Fact]
    public void A_body_speeds_up_to_its_limit_and_turns_at_its_speed()
    {
        // The first push changes only the velocity, to 5. The second moves the body, and the speed
        // stops at 7 where another 5 would have made 10.
        var body = new Body2D();
        body.MoveByForce(0.1f, new Vec2(100, 0));
        Assert.True(body.Position2D == Vec2.Zero && body.Velocity == new Vec2(5, 0));
        body.MoveByForce(0.1f, new Vec2(100, 0));
        Assert.True(body.Position2D == new Vec2(1, 0) && body.Velocity == new Vec2(7, 0) && body.CurrentSpeed == 7);

        var rotator = new DirectionRotator(new Vec2(1, 0));
        // The shorter way from 0.2 to 6 leads down through zero: 0.2 - 0.3 is -0.1, which wraps by
        // a full turn to about 6.1832.
        rotator.Reset(0.2f, 6f);
        rotator.Update(0.3f);
        Assert.Equal(6.1831856f, rotator.CurrentAngle, 1e-6f);
    }

    /// <summary>
    /// Both paths cross at (1, 1) halfway, though the bodies end 2 apart with radii of 0.1, so the
    /// check must consider the movement and not just the end positions. Warping to the same places
    /// leaves no path behind, and the collision is gone.
    /// </summary>
    [Fact]
    public void Bodies_that_pass_through_each_other_collide()
    {
        Body2D At(float x, float y) => new(new Circle(new Vec2(x, y), 0.1f));
        var (a, b) = (At(0, 0), At(2, 0));
        a.Move(new Vec2(2, 2));
        b.Move(new Vec2(0, 2));
        Assert.True(a.IsCollide(b));
        a.Warp(new Vec2(2, 2));
        b.Warp(new Vec2(0, 2));
        Assert.False(a.IsCollide(b));
    }

    [Fact]
    public void A_body_that_has_nowhere_to_turn_keeps_its_side()
    {
        var body = new Body2D { Forward = new Vec2(1, 0) };
        // The heading from a point to itself has no direction; neither it nor the zero vector
        // below may replace the facing.
        body.Forward = MathHelper.Heading(new Vec2(3, 4), new Vec2(3, 4));
        body.Forward = Vec2.Zero;
        Assert.True(body.Forward == new Vec2(1, 0));
    }

    /// <summary>
    /// If the default shape were one shared instance, moving the second body would carry the first
    /// one's centre to (9, 9).
    /// </summary>
    [Fact]
    public void New_bodies_share_no_shape()
    {
        var first = new Body2D();
        new Body2D().Move(new Vec2(9, 9));
        Assert.True(first.Collision.Center == Vec2.Zero);
    }
}
