/*
 * Builds the bell-headed boss in code: the constructor lays out a tree of joints, then the Build
 * methods hang meshes from them through Part and Light. Movements and Announcements give a pose
 * for each t from 0 to 1, which BossFiles samples. The two sets may not move the same joint, so
 * some places hold two joints, one for each set. The brass bell, its shining copy and what is
 * drawn on them share one profile, read through RadiusAt and OnBell. The static poses build on one
 * another, so their order matters.
 */
using System.Numerics;
using SkiaSharp;
using static Zorv.ContentBuilder.Poses;

namespace Zorv.ContentBuilder;

/// <summary>
/// The warden under his cracked bell. Its wheel stands behind him like a halo, its clapper hangs before his chest, his left hand holds its
/// rope, and a smaller bell in his right hand throws what he shoots.
/// </summary>
public sealed class Bellwarden : Boss
{
    /// <summary>The battle sees him from his left: he turns his face to it, and aims past it.</summary>
    private const float Aside = -42;

    /// <summary>Rings of sound that run out over the ground, below which they wait.</summary>
    private static readonly string[] waves = ["Wave1", "Wave2", "Wave3"];

    /// <summary>The bell's outside, from its lip up.</summary>
    private static readonly (float Y, float Radius)[] bell =
    [
        (0, 0.9f), (0, 1.02f), (0.09f, 1.03f), (0.2f, 0.94f), (0.42f, 0.81f), (0.8f, 0.71f), (1.15f, 0.66f), (1.4f, 0.58f), (1.56f, 0.42f),
        (1.63f, 0.2f), (1.64f, 0.001f),
    ];

    private static readonly SKColor wood = SKColor.Parse("A8713F");

    private readonly SKColor brass, cloth, glow;

    public Bellwarden() : base("Bellwarden")
    {
        // The base constructor has filled in Who by now. The colours come before the Build calls,
        // which read them.
        brass = Who.Trim;
        cloth = Who.Coat.Mix(SKColor.Parse("4A66C8"), 0.42);
        glow = Who.Color("eyes", "sky", 1);
        // Places are measured from the ground, even for a child. A parent is looked up among the
        // joints added so far, so it has to come first; a name that isn't found there, like the
        // empty one, makes the joint a root.
        Joint("Body", "", 0, 1.1f, 0);
        Joint("Robe", "Body", 0, 2.1f, 0);
        // Carries bell, wheel and ropes for the announcement, which must leave Body alone. Robe
        // and arms hang from Body and so stay behind when Brace bows or lifts.
        Joint("Brace", "Body", 0, 2, 0);
        Joint("Head", "Brace", 0, 2.05f, 0.05f);
        // In the same place as Head, so that it swells from the middle of the bell's lip.
        Joint("Shine", "Head", 0, 2.05f, 0.05f);
        Joint("Clapper", "Head", 0, 2.25f, 0.72f);
        Joint("Spin", "Brace", 0, 2.75f, -0.72f);
        // Spin and Wheel share the wheel's middle: the announcement turns Spin, the battle's
        // movements turn Wheel.
        Joint("Wheel", "Spin", 0, 2.75f, -0.72f);
        foreach (var (side, s) in new[] { ("R", 1f), ("L", -1f) })
        {
            // Hung from Brace and not from Spin, or the ropes would be carried round with the
            // wheel.
            Joint("Rope" + side, "Brace", s * 1.02f, 2.75f, -0.72f);
            // A second shoulder in the arm's own place: the announcement lifts PullL, the battle's
            // movements turn ArmL, and neither has to know of the other.
            Joint("Pull" + side, "Body", s * 0.82f, 1.98f, 0.02f);
            Joint("Arm" + side, "Pull" + side, s * 0.82f, 1.98f, 0.02f);
            Joint("Fore" + side, "Arm" + side, s * 0.9f, 1.36f, 0.02f);
        }
        Joint("Handbell", "ForeR", 0.9f, 0.7f, 0.02f);
        Joint("Muzzle", "Handbell", 0.9f, 0.7f, 0.9f);
        // Roots of their own, so that the rings stay on their spot while his body moves.
        foreach (var wave in waves)
            Joint(wave, "", 0, -0.2f, 0);
        BuildBell();
        BuildShine();
        BuildRobe();
        BuildWheel();
        foreach (var side in new[] { "R", "L" })
            BuildArm(side);
        BuildHandbell();
    }

    /// <summary>
    /// Before scaling, like all measures here. The loop on the bell has its highest point at 2.05 +
    /// 1.6 + 0.28 = 3.93, and its thickness comes on top.
    /// </summary>
    public override float Height => 4.1f;

    /// <summary>
    /// Brings him to about 4.1 * 0.72 = 2.95 metres.
    /// </summary>
    public override float Size => 0.72f;

    // The bell.

    private static float RadiusAt(float y)
    {
        // Starts at 2 because the first two points both lie at height 0, and the step between them
        // would divide by zero. For y = 0.3 the points at 0.2 and 0.42 are taken: 0.1 / 0.22 of
        // the way from 0.94 to 0.81 gives about 0.88. Above the last point the radius is 0.
        for (var i = 2; i < bell.Length; i++)
            if (y <= bell[i].Y)
                return float.Lerp(bell[i - 1].Radius, bell[i].Radius, (y - bell[i - 1].Y) / (bell[i].Y - bell[i - 1].Y));
        return 0;
    }

    /// <summary>On the bell's outside, so many degrees to his left of its middle.</summary>
    private static Vector3 OnBell(float degrees, float y, float above)
    {
        var (sin, cos) = MathF.SinCos(degrees * MathF.PI / 180);
        var radius = RadiusAt(y) + above;
        // His left is -x, hence the minus; 0 degrees looks along +z.
        return new(-sin * radius, y, cos * radius);
    }

    private void BuildBell()
    {
        var m = Part("Head");
        m.Turned(bell, 28, r => r == 0 ? brass.Shade().Shade() : r is 2 or 3 ? brass.Shade() : brass);
        m.Disc(0, 0.06f, 0, 0.9f, Palette.Ink, 20);
        // Two raised bands, 0.06 high and 0.04 proud of the bell. Each profile starts and ends on
        // the bell's own radius, so no gap shows behind it.
        foreach (var y in new[] { 0.52f, 1.22f })
            m.Turned([(y, RadiusAt(y)), (y, RadiusAt(y) + 0.04f), (y + 0.06f, RadiusAt(y + 0.06f) + 0.04f),
                (y + 0.06f, RadiusAt(y + 0.06f))], 28, _ => brass.Lit(0.25));
        // Where the light catches it.
        Patch(m, -66, -56, 0.3f, 1.12f, 0.012f, brass.Lit(0.5));
        // The eyes and the glow in the crack go among the lights of the same joint, so they move
        // with the brass.
        Face(m, Light("Head"));
        // Half an ellipse from nine points. Its ends, 0.2 from the middle at height 1.6, lie
        // inside the crown, which is about 0.29 wide there, so they are not seen.
        m.Bent([.. Enumerable.Range(0, 9).Select(static i => i * MathF.PI / 8).Select(static turn =>
            new Vector3(MathF.Cos(turn) * 0.2f, 1.6f + MathF.Sin(turn) * 0.28f, 0))], 0.07f, Palette.Slate);
        var clapper = Part("Clapper");
        clapper.Rod(new(0, 0, 0), new(0, -0.5f, 0), 0.06f, Palette.Slate);
        clapper.Ball(0, -0.64f, 0, 0.25f, 0.27f, 0.25f, Palette.Slate.Lit(0.3), 14, 9);
        clapper.Ball(0, -0.93f, 0, 0.1f, 0.1f, 0.1f, Palette.Slate);
    }

    /// <summary>The same bell once more, shining. Until it rings, it is hidden in the other one, and its sound in the ground.</summary>
    private void BuildShine()
    {
        var (dark, gold) = (SKColor.Parse("FFC94A"), SKColor.Parse("FFF0B4"));
        // Slit and crack are not to shine, so they go into an ordinary part beside the light. Both
        // are shifted and shrunk alike, or the face would not lie on this bell.
        var (shine, face) = (Light("Shine").At(0, 0.03f, 0, 0, 0.95f), Part("Shine").At(0, 0.03f, 0, 0, 0.95f));
        shine.Turned(bell, 28, r => dark.Mix(gold, r / 9.0));
        Face(face, shine);
        // Circles of radius 1, so that a wave's Size is also its radius. The 33rd point repeats
        // the first and closes the ring.
        foreach (var wave in waves)
            Light(wave).Bent([.. Enumerable.Range(0, 33).Select(static i => i * MathF.Tau / 32).Select(static turn =>
                new Vector3(MathF.Sin(turn), 0, MathF.Cos(turn)))], 0.022f, gold, 5);
    }

    /// <summary>The slit that he looks through, his eyes, and the crack that silenced the bell.</summary>
    private void Face(Mason m, Mason light)
    {
        Patch(m, -46, 46, 0.7f, 1.08f, 0.02f, Palette.Ink);
        foreach (var side in new[] { -21f, 21f })
        {
            // Half way up the slit, and 0.03 above the bell where the slit's ink is at 0.02, so
            // the eye lies before it. The turn by -side makes it face outward there.
            var at = OnBell(side, 0.89f, 0.03f);
            var eye = light.At(at.X, at.Y, at.Z, -side);
            eye.Ball(0, 0, 0, 0.13f, 0.14f, 0.03f, glow, 14, 8);
            eye.Ball(0.045f, 0.05f, 0.025f, 0.04f, 0.045f, 0.02f, Palette.White, 8);
        }
        // The ink is wider and lies lower; the glow is drawn above it and leaves a dark edge on
        // both sides.
        Crack(m, 6.5f, 0.014f, Palette.Ink);
        Crack(light, 2.6f, 0.03f, glow);
    }

    /// <summary>Wide below, and lost before it comes to the top.</summary>
    private static void Crack(Mason m, float wide, float above, SKColor color)
    {
        (float Turn, float Y)[] way = [(66, 0.03f), (56, 0.3f), (70, 0.5f), (58, 0.8f), (73, 1.06f), (62, 1.34f)];
        for (var i = 1; i < way.Length; i++)
            m.Solid.Facet(color, At(i - 1, 1), At(i - 1, -1), At(i, -1), At(i, 1));

        // The half width in degrees shrinks with each point. For the ink it is 6.5 at the lip and
        // 6.5 * (1 - 5 / 5.4), about 0.5, at the last one; the 0.6 keeps that end from closing to
        // nothing.
        Vector3 At(int i, int side) => m.Place(OnBell(way[i].Turn + side * wide * (1 - i / (way.Length - 0.6f)), way[i].Y, above));
    }

    /// <summary>A piece of the bell's outside in another colour, rounded at both ends.</summary>
    private static void Patch(Mason m, float right, float left, float low, float high, float above, SKColor color)
    {
        const int columns = 12;
        // Grid takes its points as they are, so each goes through Place to follow the mason's own
        // position and scale.
        m.Solid.Grid(4, columns, false, (r, c) =>
        {
            // 0 in the middle column, 1 at both ends.
            var across = MathF.Abs(c / (float)columns * 2 - 1);
            // Full height up to 0.8 of the way, then along a quarter circle, but never under a
            // fifth. Of the 13 columns of points only the outer two on each side are past 0.8: the
            // inner of them keeps about 0.99, the last 0.2.
            var narrow = across > 0.8f ? MathF.Max(0.2f, MathF.Sqrt(1 - MathF.Pow((across - 0.8f) / 0.2f, 2))) : 1;
            var y = float.Lerp(low, high, 0.5f + (r / 4f - 0.5f) * narrow);
            return m.Place(OnBell(float.Lerp(left, right, c / (float)columns), y, above));
        }, (_, _) => color, _ => default);
    }

    // What is below it.

    private void BuildRobe()
    {
        // Robe's joint is at 2.1, so this shift lets the heights below be read from the ground.
        var m = Part("Robe").At(0, -2.1f, 0);
        m.Turned([(0.04f, 1.18f), (0.16f, 1.2f), (0.2f, 1.17f), (0.7f, 1.02f), (1.2f, 0.88f), (1.7f, 0.78f), (2, 0.7f), (2.15f, 0.5f)], 48,
            r => r < 2 ? brass : cloth, 0.07f, 12);
        // A mantle over the shoulders.
        m.Turned([(1.42f, 1.2f), (1.5f, 1.22f), (1.54f, 1.19f), (1.8f, 1.1f), (2.02f, 0.92f), (2.14f, 0.6f)], 40,
            r => r < 2 ? brass : cloth.Lit(0.12), 0.05f, 10);
        // It stands open before him.
        m.Solid.Grid(5, 6, false, (r, c) =>
        {
            // Six rows from 0.03 up to 1.48. The top ends behind the mantle, whose lower edge is
            // at 1.42 and stands out further.
            var y = 0.03f + r * 0.29f;
            // The opening narrows from 0.62 radians at the hem to 0.27 at the top.
            var (sin, cos) = MathF.SinCos((c / 6f - 0.5f) * (0.62f - r * 0.07f));
            // Follows the robe's slope about 0.12 outside it, so that the cloth doesn't cover the
            // dark.
            var radius = 1.33f - y * 0.26f;
            return m.Place(sin * radius, y, cos * radius);
        }, (_, _) => Palette.Ink, _ => default);
    }

    private void BuildWheel()
    {
        var m = Part("Wheel");
        const float radius = 1.28f;
        for (var i = 0; i < 8; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 8);
            m.Rod(new(0, 0, 0), new(sin * radius, cos * radius, 0), 0.06f, wood, 6);
        }
        Rim(radius, 0.1f, wood.Lit(0.15));
        Rim(radius - 0.2f, 0.045f, brass);
        m.Ball(0, 0, -0.02f, 0.24f, 0.24f, 0.14f, brass, 12);
        foreach (var side in new[] { "R", "L" })
        {
            var rope = Part("Rope" + side);
            rope.Rod(new(0, 0, 0), new(0, -1.75f, 0), 0.045f, Palette.Sand.Shade(), 6);
            // The grip starts above the rope's end at -1.75 and reaches past it, which hides the
            // end.
            rope.Rod(new(0, -1.45f, 0), new(0, -1.85f, 0), 0.1f, Palette.Coral, 9, 0.12f);
        }

        void Rim(float at, float thick, SKColor color) => m.Bent([.. Enumerable.Range(0, 33).Select(i => i * MathF.Tau / 32)
            .Select(turn => new Vector3(MathF.Sin(turn) * at, MathF.Cos(turn) * at, 0))], thick, color);
    }

    private void BuildArm(string side)
    {
        var upper = Part("Arm" + side);
        upper.Ball(0, 0, 0, 0.36f, 0.34f, 0.36f, brass, 14, 9);
        // Ends where the Fore joint sits: 0.9 - 0.82 = 0.08 outward and 1.98 - 1.36 = 0.62 down.
        // Move one and the elbow comes apart.
        upper.Rod(new(0, -0.05f, 0), new(side == "R" ? 0.08f : -0.08f, -0.62f, 0), 0.24f, cloth, 12, 0.27f);
        var lower = Part("Fore" + side);
        lower.Ball(0, 0, 0, 0.27f, 0.25f, 0.27f, cloth, 12, 7);
        lower.Rod(new(0, 0, 0), new(0, -0.46f, 0), 0.25f, cloth, 12, 0.34f);
        lower.Rod(new(0, -0.42f, 0), new(0, -0.52f, 0), 0.37f, brass, 14);
        lower.Ball(0, -0.68f, 0, 0.25f, 0.25f, 0.25f, Palette.Ink.Lit(0.16), 12, 8);
        // The right hand holds the handbell, which has a joint of its own; what follows is the
        // left hand's grip and rope.
        if (side == "R")
            return;
        lower.Rod(new(0, -0.68f, -0.5f), new(0, -0.68f, 0.34f), 0.1f, Palette.Coral, 9);
        lower.Rod(new(0, -0.68f, 0.34f), new(0, -0.68f, 0.62f), 0.05f, Palette.Sand, 7, 0.11f);
    }

    private void BuildHandbell()
    {
        var m = Part("Handbell");
        m.Rod(new(0, 0, -0.3f), new(0, 0, 0.3f), 0.08f, wood);
        // Tipped, the profile's height runs along z: the mouth is at 0.28 + 0.66 = 0.94, and
        // Muzzle sits 0.88 from the hand, just inside it.
        m.At(0, 0, 0.28f).Tipped(90).Turned([(0, 0.001f), (0.02f, 0.16f), (0.12f, 0.24f), (0.36f, 0.29f), (0.52f, 0.38f), (0.6f, 0.46f),
            (0.66f, 0.46f), (0.66f, 0.36f)], 20, r => r > 4 ? brass.Lit(0.2) : brass);
        m.At(0, 0, 0.9f).Tipped(90).Disc(0, 0, 0, 0.38f, Palette.Ink, 16);
    }

    // Movements.

    private static readonly BossPose ready = BossPose.Rest.Turn("Body", 0, Aside).Turn("ArmR", -28, 20, 14).Turn("ForeR", -38)
        .Turn("Handbell", 62, 18).Turn("ArmL", -6, 0, -16).Turn("ForeL", -24);

    /// <summary>
    /// The arm's turn of -Aside undoes the body's, so he shoots straight ahead while standing
    /// aslant. The tilts cancel too: -66 - 24 + 90 = 0 leaves the handbell level.
    /// </summary>
    private static readonly BossPose aim = BossPose.Rest.Turn("Body", 0, Aside).Turn("ArmR", -66, -Aside, 4).Turn("ForeR", -24)
        .Turn("Handbell", 90).Turn("ArmL", 8, 0, -22).Turn("ForeL", -34).Turn("Head", 4, 8);

    private static readonly BossPose kick = aim.Turn("ArmR", -16).Turn("Body", -5).Move("Body", 0, 0, -0.08f).Turn("Clapper", 22);

    /// <summary>He looks into the bell in his hand, and knocks it out.</summary>
    private static readonly BossPose lowered = aim.Turn("ArmR", 30).Turn("ForeR", -40).Turn("Handbell", 40),
        knocked = aim.Turn("ArmR", 16).Turn("ForeR", -60).Turn("Handbell", -20);

    private static readonly BossPose reared = ready.Turn("Body", -12).Turn("Head", -22).Turn("Clapper", -10).Turn("ArmL", -100, 0, -20)
        .Turn("ArmR", -70);

    private static readonly BossPose struck = ready.Turn("Body", -8, 0, 4).Turn("Head", -12, 0, 10).Turn("Clapper", 40)
        .Turn("Wheel", 0, 0, 14);

    private static readonly BossPose slumped = ready.Move("Body", 0, -0.42f, 0).Turn("Body", 12).Turn("Head", 22, 0, 6).Turn("ArmR", 20)
        .Turn("ArmL", -16).Turn("Wheel", 0, 0, 24);

    /// <summary>Only the bell still stands, over an empty robe.</summary>
    private static readonly BossPose sunken = slumped.Move("Body", 0, -0.9f, 0).Size("Robe", 0.8f);

    /// <summary>
    /// With slumped's drop the body is down by 0.42 + 1.35 = 1.77. The wheel sinks 0.85 more, which
    /// brings its middle to about 2.75 - 1.77 - 0.85 = 0.13 above the ground, leaving the body's
    /// tilt aside.
    /// </summary>
    private static readonly BossPose fallen = slumped.Move("Body", 0, -1.35f, 0).Size("Robe", 0.5f).Turn("Head", 30, 0, 32)
        .Move("Wheel", 0, -0.85f, -1).Turn("Wheel", -76);

    /// <summary>Everything about him hangs, and goes on swinging.</summary>
    private static BossPose Swing(BossPose pose, float t, float much = 1) => pose
        .Move("Body", 0, 0.035f * Wave(t) * much, 0)
        .Turn("Robe", 1.2f * Wave(t + 0.2f) * much, 0, 1.4f * Wave(t) * much)
        .Turn("Head", 1.8f * Wave(t + 0.1f) * much, 0, 2.2f * Wave(t) * much)
        .Turn("Clapper", 15 * Wave(t + 0.3f) * much, 0, 9 * Wave(t + 0.15f) * much)
        .Turn("Wheel", 0, 0, 9 * Wave(t) * much)
        .Turn("RopeR", 5 * Wave(t + 0.4f) * much)
        .Turn("RopeL", 5 * Wave(t + 0.9f) * much)
        .Turn("ArmR", 2 * Wave(t + 0.25f) * much)
        .Turn("ArmL", 3 * Wave(t + 0.35f) * much);

    /// <summary>
    /// Lengths are in seconds, the times in Between shares of them: Exs1 holds him reared from 0.35
    /// to 0.45, which is 0.16 s. AttackStart ends in aim, where AttackIng, Reload and AttackEnd
    /// begin, so a change to that pose has to suit them all.
    /// </summary>
    public override IReadOnlyList<BossMovement> Movements { get; } =
    [
        new("Idle", 3, true, static t => Swing(ready, t)),
        new("MoveIng", 1.2f, true, static t =>
            Swing(ready, t, 1.5f).Turn("Body", 5, 0, 5 * Wave(t)).Move("Body", 0, 0.12f * MathF.Abs(Wave(t)), 0)),
        new("AttackStart", 0.25f, false, static t => BossPose.Between(t, (0, ready), (1, aim))),
        new("AttackIng", 0.2f, false, static t => BossPose.Between(t, (0, aim), (0.25f, kick), (1, aim))),
        new("AttackDelay", 2.4f, true, static t => Swing(aim, t, 0.6f)),
        new("AttackEnd", 0.3f, false, static t => BossPose.Between(t, (0, aim), (1, ready))),
        new("Reload", 1.3f, false, static t =>
            BossPose.Between(t, (0, aim), (0.25f, lowered), (0.45f, knocked), (0.65f, lowered), (1, aim))),
        // He throws the whole bell forward.
        new("Exs1", 1.6f, false, static t => BossPose.Between(t, (0, ready), (0.35f, reared), (0.45f, reared),
            (0.56f, ready.Turn("Body", 16).Turn("Head", 26).Turn("Clapper", 50)),
            (0.7f, ready.Turn("Body", 8).Turn("Head", 8).Turn("Clapper", -34)), (1, ready))),
        new("VitalHit", 0.35f, false, static t => BossPose.Between(t, (0, ready), (0.3f, struck), (1, ready))),
        new("VitalPanic", 2.2f, true, static t => Swing(slumped, t, 1.6f)),
        // The bell sinks down with its robe, tips over and rocks; the wheel falls behind it.
        new("VitalDeath", 2, false, static t => BossPose.Between(t, (0, struck), (0.25f, slumped), (0.5f, sunken), (0.78f, fallen),
            (0.88f, fallen.Turn("Head", 0, 0, -9).Turn("Wheel", 7)), (1, fallen))),
        new("Appear", 1.4f, false, static t => BossPose.Between(t, (0, ready.Move("Body", 0, 5, 0)),
            (0.5f, ready.Move("Body", 0, -0.25f, 0).Turn("Head", 14)), (0.7f, ready.Move("Body", 0, 0.1f, 0).Turn("Clapper", 30)),
            (1, ready))),
    ];

    /// <summary>
    /// Only Brace, PullL, Shine, Spin and the waves move here, none of which Movements touches. The
    /// left arm goes up to -150 and down to -40 three times. Spin ends at 360, which looks like
    /// rest.
    /// </summary>
    public override IReadOnlyList<BossMovement> Announcements { get; } =
    [
        // He bows under the bell, lifts it and pulls its rope: its wheel turns, it shines, and its sound runs out over the ground.
        new("Ropes", 4, false, static t => Sound(t, BossPose.Between(t, (0, BossPose.Rest),
            (0.14f, BossPose.Rest.Move("Brace", 0, -0.32f, 0).Turn("Brace", 14).Turn("PullL", -70)),
            (0.26f, Rung(1.1f, 40, -150)), (0.36f, Rung(1.07f, 90, -40)), (0.48f, Rung(1.1f, 160, -150)), (0.58f, Rung(1.07f, 220, -40)),
            (0.7f, Rung(1.1f, 290, -150)), (0.82f, Rung(1.07f, 340, -40)), (1, BossPose.Rest.Turn("Spin", 0, 0, 360))))),
    ];

    /// <summary>
    /// The shining bell is built at 0.95, so a shine of 1.1 makes it 1.045 and 1.07 about 1.017 of
    /// the brass one: just large enough to come out through it.
    /// </summary>
    private static BossPose Rung(float shine, float spin, float pull) => BossPose.Rest.Move("Brace", 0, 0.24f, 0).Turn("Brace", -8)
        .Size("Shine", shine).Turn("Spin", 0, 0, spin).Turn("PullL", pull, 0, -10);

    private static BossPose Sound(float t, BossPose pose)
    {
        foreach (var (i, wave) in waves.Index())
        {
            // The waves start at 0.26, 0.4 and 0.54, the first with the first pull, and each runs
            // for 0.3. At t = 0.41 the first is half way, with size 1 + 0.5 * 3.4 = 2.7.
            var way = (t - 0.26f - i * 0.14f) / 0.3f;
            // Outside its time a wave keeps its rest at -0.2, under the ground; within it, 0.32
            // lifts it to 0.12.
            if (way is > 0 and < 1)
                pose = pose.Move(wave, 0, 0.32f, 0).Size(wave, 1 + way * 3.4f);
        }
        return pose;
    }
}
