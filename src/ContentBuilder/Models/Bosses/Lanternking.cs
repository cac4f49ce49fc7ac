/*
 * Builds the Lanternking's figure and describes how he moves. The constructor stores the dress,
 * sets up the joints, then hangs solid shapes (Part) and shining ones (Light) on them; the
 * builders read the dress, so it must be set first. Movements and Announcements turn a time from 0
 * to 1 into a BossPose: Between goes from key to key, and Swing adds the sway of the loops. The
 * movements drive Body, Arm, Yoke, Flame and the like, the announcements Pull, Brace, Lift, Blaze,
 * Dark and Taken, so the two never work on the same joint. Derived kings bring a dress and
 * announcements of their own.
 */
using System.Numerics;
using SkiaSharp;
using static Zorv.ContentBuilder.Poses;

namespace Zorv.ContentBuilder;

/// <summary>
/// The king whose head is a paper lantern. His crown burns, a yoke behind him carries the lanterns that he has taken, and from the one in
/// his right hand comes his fire.
/// </summary>
public class Lanternking : Boss
{
    /// <summary>The battle sees him from his left: he turns his face to it, and aims past it.</summary>
    private const float Aside = -42;

    /// <summary>Where his head begins, and the middle of his face above it.</summary>
    private const float Neck = 2.02f, Face = 0.74f;

    /// <summary>The crown in his hand is built so much smaller: his fist hides it until he takes the other one off.</summary>
    private const float Tiny = 0.2f;

    /// <summary>
    /// X and Y place a lamp's joint, Size scales the lantern that hangs from it. The places follow
    /// the beam in BuildYoke: at x 1.62 it is 2 + 1.62 - 0.5 * 0.9 * 0.9 = 3.215 high, and the
    /// hook, which rises 0.16 above the joint at 3.06, just reaches it. Move one and the other must
    /// follow.
    /// </summary>
    private static readonly (string Name, float X, float Y, float Size)[] lamps =
        [("LampR1", 1.62f, 3.06f, 1.15f), ("LampR2", 1.1f, 3.3f, 0.8f), ("LampL1", -1.62f, 3.06f, 1.15f), ("LampL2", -1.1f, 3.3f, 0.8f)];

    private readonly KingDress dress;

    public Lanternking() : this("Boss", new KingDress())
    {
    }

    protected Lanternking(string name, KingDress dress) : base("Lanternking", name)
    {
        this.dress = dress;
        // Places are counted from the ground under him, not from the parent: the fore joint at 1.3
        // hangs 0.6 below the arm joint at 1.9. Shapes are then built outwards from their own
        // joint.
        Joint("Body", "", 0, 1.1f, 0);
        Joint("Robe", "Body", 0, 2.1f, 0);
        Joint("Brace", "Body", 0, 2, 0);
        // Carry and Yoke share one place, so that an announcement can lift the whole load by Carry
        // while Swing rocks Yoke. Pull and Arm, or Blaze and Flame, are split for the same reason.
        Joint("Carry", "Brace", 0, 2, -0.62f);
        Joint("Yoke", "Carry", 0, 2, -0.62f);
        foreach (var (lamp, x, y, _) in lamps)
            Joint(lamp, "Yoke", x, y, -0.62f);
        Joint("Head", "Brace", 0, Neck, 0.05f);
        Joint("Dark", "Head", 0, Neck + Face, 0.05f);
        Joint("Lift", "Head", 0, Neck + 1.6f, 0.05f);
        Joint("Blaze", "Lift", 0, Neck + 1.62f, 0.05f);
        Joint("Flame", "Blaze", 0, Neck + 1.62f, 0.05f);
        foreach (var (side, s) in new[] { ("R", 1f), ("L", -1f) })
        {
            Joint("Pull" + side, "Body", s * 0.86f, 1.9f, 0.04f);
            Joint("Arm" + side, "Pull" + side, s * 0.86f, 1.9f, 0.04f);
            Joint("Fore" + side, "Arm" + side, s * 0.94f, 1.3f, 0.04f);
        }
        Joint("Taken", "ForeL", -0.94f, 0.66f, 0.04f);
        Joint("Handlamp", "ForeR", 0.94f, 0.66f, 0.04f);
        // It lies 0.86 ahead of the lamp's joint, where BuildHandlamp ends the core and sets the
        // front ring.
        Joint("Muzzle", "Handlamp", 0.94f, 0.66f, 0.9f);
        BuildHead();
        BuildCrown(Part("Lift"));
        // Upright when his arm is raised.
        BuildCrown(Part("Taken").At(0, -0.03f, 0, 0, Tiny).Tipped(180));
        // Eight rings make seven bands from the foot up. The first four take 0.6, 0.45, 0.3 and
        // 0.15 of white into Fire, the next three 0.3, 0.6 and 0.9 of Glow. Another ring would
        // push that share past 1.
        Light("Flame").Turned([(0, 0.001f), (0.04f, 0.2f), (0.14f, 0.31f), (0.28f, 0.34f), (0.46f, 0.26f), (0.64f, 0.15f), (0.8f, 0.06f),
            (0.96f, 0.001f)], 16, r => r < 4 ? dress.Fire.Mix(Palette.White, 0.6 - r * 0.15) : dress.Fire.Mix(dress.Glow, (r - 3) * 0.3));
        BuildRobe();
        BuildYoke();
        foreach (var side in new[] { "R", "L" })
            BuildArm(side);
        BuildHandlamp();
    }

    public override float Height => 4.3f;

    public override float Size => 0.74f;

    // His head.

    private float RadiusAt(float y)
    {
        // Finds the first ring at or above y and goes straight between it and the one before, so
        // the rings must rise in Y. In the plain dress 0.4 lies halfway from 0.3 to 0.5, which
        // gives 0.76. Below the first ring the line is carried on; above the last its radius
        // stays, as for the ribs, which end at 1.38.
        var paper = dress.Paper;
        for (var i = 1; i < paper.Length; i++)
            if (y <= paper[i].Y)
                return float.Lerp(paper[i - 1].Radius, paper[i].Radius, (y - paper[i - 1].Y) / (paper[i].Y - paper[i - 1].Y));
        return paper[^1].Radius;
    }

    /// <summary>On the paper, so many metres beside the middle of his face.</summary>
    private Vector3 OnPaper(float across, float y, float above)
    {
        // The way across becomes an angle as if the radius were 0.8 all over: 1.25 is about a
        // quarter round, 2.5 nearly the back. Where the paper is wider, shapes widen with it.
        // Angle 0 is his front.
        var radius = RadiusAt(y) + above;
        var (sin, cos) = MathF.SinCos(across / 0.8f);
        return new(sin * radius, y, cos * radius);
    }

    private void BuildHead()
    {
        // What is painted on the paper is layered by height: glow at 0.012, fire at 0.022, ink at
        // 0.034, and the shine of the eyes at 0.046. Shapes at one height would cut into each
        // other.
        var (m, light) = (Part("Head"), Light("Head"));
        light.Turned(dress.Paper, 28, _ => dress.Glow);
        Paint(light, 0.012f, dress.Glow.Mix(dress.Fire, 0.5), new(0, Face), Round(0.62f, 0.55f));
        Paint(light, 0.022f, dress.Fire.Lit(0.2), new(0, Face), Round(0.46f, 0.4f));
        Look(m, light, 0.034f, Palette.Ink, Palette.White);
        foreach (var across in new[] { -1.9f, -1.25f, -0.7f, 0.7f, 1.25f, 1.9f, 2.5f })
            m.Bent([.. Enumerable.Range(0, 9).Select(i => OnPaper(across, 0.14f + i * 0.155f, 0.006f))], 0.018f,
                dress.Glow.Shade().Shade(), 5);
        Caps(m, dress.Cloth);
        // Gone out, it waits within the burning one.
        var (dark, eyes) = (Part("Dark").At(0, -Face * 0.94f, 0, 0, 0.94f), Light("Dark").At(0, -Face * 0.94f, 0, 0, 0.94f));
        // The dark head has the lit one's outline at 0.94 of its size, shifted so that the middle
        // of the face falls on the joint and it grows about that point. Announcements size it by
        // 1.12, and 0.94 * 1.12 = 1.05 brings it outside the lit paper.
        var ash = dress.Glow.Mix(Palette.Ink, 0.62);
        dark.Turned(dress.Paper, 28, _ => ash);
        Look(eyes, eyes, 0.014f, dress.Fire, Palette.White);
    }

    private void Caps(Mason m, SKColor color)
    {
        // The lower cap spans -0.04 to 0.18 and the upper 1.32 to 1.6, whatever the dress. The
        // paper of a dress must begin and end within them, or it no longer reaches its caps.
        m.Turned([(-0.04f, 0.001f), (-0.04f, 0.52f), (0.14f, 0.66f), (0.18f, 0.62f), (0.18f, 0.4f)], 24, _ => color);
        m.Turned([(1.32f, 0.4f), (1.32f, 0.68f), (1.38f, 0.7f), (1.56f, 0.6f), (1.6f, 0.001f)], 24, r => r == 1 ? dress.Trim : color);
        foreach (var s in new[] { -1, 1 })
            m.At(s * 0.56f, 1.44f, 0).Leaning(s * -40).Turned([(0, 0.1f), (0.16f, 0.17f), (0.36f, 0.15f), (0.74f, 0.001f)], 12,
                _ => dress.Trim);
    }

    /// <summary>Slanted eyes, and below them a moustache that is a mouth.</summary>
    private void Look(Mason m, Mason light, float above, SKColor color, SKColor shine)
    {
        foreach (var s in new[] { -1, 1 })
        {
            Paint(m, above, color, new(s * 0.3f, Face + 0.06f), [.. Mirrored(s, (-0.24f, 0.2f), (0.2f, 0.01f), (0.18f, -0.1f),
                (0.06f, -0.19f), (-0.1f, -0.18f), (-0.22f, -0.06f))]);
            Paint(light, above + 0.012f, shine, new(s * 0.27f, Face + 0.02f), Round(0.06f, 0.07f));
        }
        Paint(m, above, color, new(0, Face - 0.34f), (-0.46f, 0.1f), (-0.3f, 0.09f), (-0.16f, 0.15f), (0, 0.07f), (0.16f, 0.15f),
            (0.3f, 0.09f), (0.46f, 0.1f), (0.34f, -0.05f), (0.16f, -0.12f), (0, -0.14f), (-0.16f, -0.12f), (-0.34f, -0.05f));
    }

    private static (float X, float Y)[] Round(float width, float height) => [.. Enumerable.Range(0, 24)
        .Select(static i => i * MathF.Tau / 24).Select(turn => (MathF.Sin(turn) * width, MathF.Cos(turn) * height))];

    /// <summary>The same on the other side, again in the clock's order.</summary>
    private static IEnumerable<(float X, float Y)> Mirrored(int side, params (float X, float Y)[] outline) =>
        side > 0 ? outline.Select(static corner => (-corner.X, corner.Y)).Reverse() : outline;

    /// <summary>A shape on the paper, whose corners lie around its middle in the clock's order.</summary>
    private void Paint(Mason m, float above, SKColor color, Vector2 middle, params (float X, float Y)[] outline) =>
        m.Solid.Grid(3, outline.Length, true, (r, c) =>
        {
            var (x, y) = outline[c % outline.Length];
            // Four rings, at 0.01, 1/3, 2/3 and 1 of the way to the corners. Each point is laid on
            // the paper by itself, so the shape bends with the head. The innermost isn't 0, so its
            // corners don't fall together.
            var reach = MathF.Max(r / 3f, 0.01f);
            return m.Place(OnPaper(middle.X + x * reach, middle.Y + y * reach, above));
        }, (_, _) => color, _ => default);

    /// <summary>Its foot is the joint.</summary>
    private void BuildCrown(Mason m)
    {
        // Four columns make a point: the tip at 0.52, a flank at 0.36, the notch at 0.2 and a
        // flank again. Five points take 20 columns.
        var points = dress.Points;
        m.Solid.Grid(3, points * 4, true, (r, c) =>
        {
            var high = (c % 4) switch { 0 => 0.52f, 2 => 0.2f, _ => 0.36f };
            var (sin, cos) = MathF.SinCos(c * MathF.Tau / (points * 4));
            // Rows go up the outside and down the inside: 0 is the outer foot, 1 the outer rim, 2
            // the inner rim, 3 the inner foot. The wall leans out by 0.3 of its height, so a tip
            // reaches 0.626.
            var radius = r switch { 0 => 0.47f, 1 => 0.47f + high * 0.3f, 2 => 0.42f + high * 0.3f, _ => 0.41f };
            return m.Place(sin * radius, r is 1 or 2 ? high : -0.05f, cos * radius);
        }, (r, _) => r == 2 ? dress.Trim.Shade() : dress.Trim, _ => default);
        m.Turned([(-0.06f, 0.46f), (-0.06f, 0.52f), (0.07f, 0.54f), (0.07f, 0.46f)], 24, _ => dress.Trim.Lit(0.25));
        for (var i = 0; i < points; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / points);
            m.Ball(sin * 0.62f, 0.55f, cos * 0.62f, 0.075f, 0.075f, 0.075f, dress.Gem, 9, 6);
            m.Ball(sin * 0.53f, 0.17f, cos * 0.53f, 0.075f, 0.095f, 0.05f, dress.Gem, 9, 6);
        }
    }

    // What he wears.

    private void BuildRobe()
    {
        var m = Part("Robe").At(0, -2.1f, 0);
        m.Turned([(0.04f, 1.02f), (0.16f, 1.04f), (0.2f, 1), (0.7f, 0.86f), (1.2f, 0.74f), (1.7f, 0.66f), (2.06f, 0.5f)], 36,
            r => r < 2 ? dress.Trim : dress.Lining, 0.05f, 9);
        // The mantle leaves his front open.
        const int columns = 30;
        m.Solid.Grid(7, columns, false, (r, c) =>
        {
            // The angle runs from 0.5 to a whole turn less 0.5, and 0 is his front, so one radian
            // stays open there. The grid isn't closed: points go to c = 30 but colours to 29,
            // hence the trim at columns - 1.
            var along = c / (float)columns;
            var (sin, cos) = MathF.SinCos(float.Lerp(0.5f, MathF.Tau - 0.5f, along));
            var y = r switch { 0 => 0.02f, 1 => 0.16f, _ => 0.16f + (r - 1) * 0.315f };
            // It is 0 at the opening and 1 from a fourteenth of the way on, about two columns.
            // This draws the borders in from some 1.24 to 0.92.
            var edge = MathF.Min(1, MathF.Min(along, 1 - along) * 14);
            var radius = float.Lerp(0.92f, 1.24f + 0.05f * MathF.Cos(c * MathF.Tau / 5), edge) - y * 0.26f * (0.7f + 0.3f * edge);
            return m.Place(sin * radius, y, cos * radius - 0.05f);
        }, (r, c) => r == 0 || c is 0 or columns - 1 ? dress.Trim : dress.Cloth, _ => default);
        // A collar of white fur.
        m.Turned([(1.72f, 0.94f), (1.66f, 1.06f), (1.74f, 1.14f), (1.9f, 1.08f), (2.06f, 0.84f), (2.12f, 0.56f)], 30,
            _ => dress.Fur, 0.06f, 10);
        m.At(0, 1.72f, 1.12f).Rolled(45).Block(0, -0.14f, 0, 0.28f, 0.28f, 0.12f, dress.Trim.Lit(0.2));
        m.Ball(0, 1.72f, 1.19f, 0.08f, 0.08f, 0.05f, dress.Gem, 10);
    }

    private void BuildYoke()
    {
        var m = Part("Yoke");
        m.Bent([.. Enumerable.Range(0, 13).Select(static i => (i - 6) / 6f)
            .Select(static x => new Vector3(x * 1.8f, 1.62f - x * x * 0.5f, 0))], 0.075f, dress.Wood);
        m.Rod(new(0, -0.9f, 0), new(0, 1.6f, 0), 0.08f, dress.Wood);
        foreach (var s in new[] { -1, 1 })
            m.Ball(s * 1.82f, 1.12f, 0, 0.12f, 0.12f, 0.12f, dress.Trim, 10);
        foreach (var (name, _, _, size) in lamps)
        {
            var (lamp, light) = (Part(name), Light(name));
            lamp.Rod(new(0, 0.16f, 0), new(0, -0.2f, 0), 0.025f, dress.Wood, 5);
            // Small reaches 0.34 above its middle, so the middle goes down by that times the size,
            // and the top meets the hook's end at -0.2 with any lamp: 1.15 gives -0.591.
            var middle = -0.2f - 0.34f * size;
            Small(lamp.At(0, middle, 0, 0, size), light.At(0, middle, 0, 0, size), size > 1 ? dress.Glow : dress.Fire);
        }
    }

    /// <summary>One of the lanterns that he has taken, about its middle.</summary>
    private void Small(Mason m, Mason light, SKColor color)
    {
        light.Turned([(-0.27f, 0.16f), (-0.18f, 0.26f), (0, 0.31f), (0.18f, 0.26f), (0.27f, 0.16f)], 14,
            r => r is 1 or 2 ? color.Mix(Palette.White, 0.3) : color);
        m.Rod(new(0, -0.26f, 0), new(0, 0.26f, 0), 0.15f, dress.Wood, 9);
        m.Rod(new(0, 0.25f, 0), new(0, 0.34f, 0), 0.18f, dress.Cloth, 12);
        m.Rod(new(0, -0.34f, 0), new(0, -0.25f, 0), 0.18f, dress.Cloth, 12);
        m.Rod(new(0, -0.62f, 0), new(0, -0.34f, 0), 0.09f, dress.Trim, 7, 0.035f);
    }

    private void BuildArm(string side)
    {
        // The shapes are tied to the joints: the upper arm ends at (0.08, -0.6), just where the
        // fore joint lies, and the fist at -0.64 encloses the joints of lamp and crown. Change
        // both together.
        var s = side == "R" ? 1 : -1;
        var upper = Part("Arm" + side);
        upper.Ball(0, 0, 0, 0.33f, 0.31f, 0.33f, dress.Cloth, 14, 9);
        upper.Rod(new(0, -0.05f, 0), new(s * 0.08f, -0.6f, 0), 0.23f, dress.Cloth, 12, 0.26f);
        var lower = Part("Fore" + side);
        lower.Ball(0, 0, 0, 0.26f, 0.24f, 0.26f, dress.Cloth, 12, 7);
        lower.Rod(new(0, 0, 0), new(0, -0.42f, 0), 0.24f, dress.Cloth, 12, 0.36f);
        lower.Rod(new(0, -0.38f, 0), new(0, -0.5f, 0), 0.4f, dress.Fur, 14);
        lower.Ball(0, -0.64f, 0, 0.24f, 0.24f, 0.24f, Palette.Ink.Lit(0.16), 12, 8);
    }

    /// <summary>It hangs from his fist, and opens to where he aims.</summary>
    private void BuildHandlamp()
    {
        var (m, light) = (Part("Handlamp"), Light("Handlamp"));
        m.Rod(new(0, 0, -0.34f), new(0, 0, 0.3f), 0.08f, dress.Wood);
        m.At(0, 0, 0.26f).Tipped(90).Turned([(0, 0.001f), (0, 0.28f), (0.1f, 0.3f), (0.1f, 0.2f)], 18, _ => dress.Trim);
        light.At(0, 0, 0.34f).Tipped(90).Turned([(0, 0.24f), (0.12f, 0.37f), (0.28f, 0.42f), (0.44f, 0.37f), (0.54f, 0.28f)], 20,
            r => r is 1 or 2 ? dress.Fire : dress.Glow);
        // What shines casts no shadow; this does.
        m.Rod(new(0, 0, 0.3f), new(0, 0, 0.86f), 0.24f, dress.Wood, 12);
        m.At(0, 0, 0.86f).Tipped(90).Turned([(0, 0.26f), (0, 0.33f), (0.12f, 0.35f), (0.12f, 0.24f), (0.02f, 0.22f)], 18, _ => dress.Trim);
        light.Ball(0, 0, 0.9f, 0.24f, 0.24f, 0.06f, dress.Fire.Mix(Palette.White, 0.6), 14);
    }

    // Movements.

    private static readonly BossPose ready = BossPose.Rest.Turn("Body", 0, Aside).Turn("ArmR", -28, 20, 16).Turn("ForeR", -38)
        .Turn("Handlamp", 62, 18).Turn("ArmL", -6, 0, -18).Turn("ForeL", -24).Turn("Head", 0, -20);

    /// <summary>
    /// The nods cancel out: -66 for the arm, -24 for the forearm and 90 for the lamp make 0, so it
    /// points level. The arm's turn of -Aside likewise takes back the body's, and he shoots
    /// straight ahead.
    /// </summary>
    private static readonly BossPose aim = BossPose.Rest.Turn("Body", 0, Aside).Turn("ArmR", -66, -Aside, 4).Turn("ForeR", -24)
        .Turn("Handlamp", 90).Turn("ArmL", 8, 0, -24).Turn("ForeL", -34).Turn("Head", 4, -20);

    /// <summary>
    /// This must stay below aim: static fields are set in the order of the text, and aim would
    /// still be null further up. The same holds for the poses made from ready and slumped. Turn
    /// adds, so the arm stands at -66 - 18 = -84.
    /// </summary>
    private static readonly BossPose kick = aim.Turn("ArmR", -18).Turn("Body", -5).Move("Body", 0, 0, -0.08f).Size("Flame", 1.3f);

    /// <summary>He lifts the lantern before his face, and blows into it.</summary>
    private static readonly BossPose lifted = aim.Turn("ArmR", -20, -26).Turn("ForeR", -56).Turn("Handlamp", 10).Turn("Head", -12, 10),
        blown = aim.Turn("ArmR", -16, -26).Turn("ForeR", -50).Turn("Handlamp", 10).Turn("Head", 16, 14).Size("Flame", 0.6f);

    private static readonly BossPose reared = ready.Turn("Body", -10).Turn("Head", -16).Turn("ArmL", -150, 0, -12).Turn("ArmR", -120, 0, 10)
        .Size("Flame", 1.7f).Turn("Yoke", -8);

    private static readonly BossPose thrown = ready.Turn("Body", 14).Turn("Head", 14).Turn("ArmL", -60).Turn("ArmR", -50)
        .Size("Flame", 0.7f).Turn("Yoke", 10);

    private static readonly BossPose struck = ready.Turn("Body", -8, 0, 4).Turn("Head", -14, 0, 10).Turn("Flame", -20)
        .Turn("Yoke", 0, 0, 8);

    private static readonly BossPose slumped = ready.Move("Body", 0, -0.36f, 0).Turn("Body", 12).Turn("Head", 20, 0, 8).Turn("ArmR", 20)
        .Turn("ArmL", -16).Size("Flame", 0.35f).Turn("Yoke", 8, 0, 9);

    /// <summary>His clothes sink together below his head.</summary>
    private static readonly BossPose sunken = slumped.Move("Body", 0, -0.85f, 0).Size("Robe", 0.8f).Turn("Head", -8);

    private static readonly BossPose fallen = slumped.Move("Body", 0, -1.3f, 0).Size("Robe", 0.55f).Turn("Head", 26, 0, 40)
        .Size("Flame", 0.02f).Move("Yoke", 0, -0.5f, -0.5f).Turn("Yoke", -50, 0, 10);

    /// <summary>His fire flickers, and what hangs about him goes on swinging.</summary>
    private static BossPose Swing(BossPose pose, float t, float much = 1)
    {
        // The factor much scales the sway of body, limbs and lamps but not the flame, which
        // flickers as widely when he aims as when he panics. Wave gets t times whole numbers, so
        // that a loop can end as it began.
        pose = pose.Move("Body", 0, 0.035f * Wave(t) * much, 0)
            .Turn("Robe", 1.2f * Wave(t + 0.2f) * much, 0, 1.6f * Wave(t) * much)
            .Turn("Head", 1.8f * Wave(t + 0.1f) * much, 0, 2.6f * Wave(t) * much)
            .Turn("Yoke", 1.5f * Wave(t + 0.3f) * much, 0, 2.2f * Wave(t + 0.15f) * much)
            .Turn("Flame", 7 * Wave(t * 2), 0, 9 * Wave(t * 3 + 0.2f))
            .Size("Flame", 1 + 0.1f * Wave(t * 4) + 0.06f * Wave(t * 7))
            .Turn("ArmR", 2 * Wave(t + 0.25f) * much)
            .Turn("ArmL", 3 * Wave(t + 0.35f) * much);
        foreach (var (i, lamp) in lamps.Index())
            pose = pose.Turn(lamp.Name, 8 * Wave(t + i * 0.21f) * much, 0, 11 * Wave(t + 0.2f + i * 0.13f) * much);
        return pose;
    }

    /// <summary>
    /// Times in Between are shares of the length: 0.25 of AttackIng's 0.2 is 0.05. Ends are
    /// matched: AttackStart arrives at aim, AttackIng and Reload begin and end there, and AttackEnd
    /// returns to ready, about which Idle sways. Change one end alone and he jumps.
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
            BossPose.Between(t, (0, aim), (0.3f, lifted), (0.5f, blown), (0.65f, lifted), (1, aim))),
        // He gathers his fire above himself, and throws it down.
        new("Exs1", 1.6f, false, static t =>
            BossPose.Between(t, (0, ready), (0.35f, reared), (0.46f, reared.Size("Flame", 1.2f)), (0.58f, thrown), (1, ready))),
        new("VitalHit", 0.35f, false, static t => BossPose.Between(t, (0, ready), (0.3f, struck), (1, ready))),
        new("VitalPanic", 2.2f, true, static t => Swing(slumped, t, 1.5f)),
        // His fire goes out, he sinks down, and his head rolls to its side.
        new("VitalDeath", 2, false, static t => BossPose.Between(t, (0, struck), (0.25f, slumped), (0.5f, sunken), (0.78f, fallen),
            (0.88f, fallen.Turn("Head", 0, 0, -10)), (1, fallen))),
        // Out of his own fire, which was there before him.
        new("Appear", 1.4f, false, static t => BossPose.Between(t, (0, fallen), (0.3f, sunken.Size("Flame", 3)),
            (0.6f, reared.Move("Body", 0, 0.3f, 0)), (1, ready))),
    ];

    public override IReadOnlyList<BossMovement> Announcements { get; } =
    [
        // The crown hops from his head into his hand, which lifts it; without it his head is dark. At last he puts it on again.
        new("Crown", 9, false, static t => Crownless(t)),
    ];

    /// <summary>
    /// There are two crowns, one on his head and one in his hand. They change places between 0.075
    /// and 0.1 of the time, and back between 0.86 and 0.9.
    /// </summary>
    private static BossPose Crownless(float t)
    {
        var reach = BossPose.Rest.Turn("PullL", -150);
        var raised = BossPose.Rest.Turn("PullL", -108, -42).Turn("Brace", 4, 0, -5);
        // Shrinks the crown on his head and its fire to 0.001, grows the one in his hand by 1 /
        // 0.2 = 5 to full size, and brings out the dark head. It adds to a pose handed in, so the
        // arm can wave meanwhile.
        BossPose Off(BossPose pose) => pose.Move("Lift", -1, 0.1f, 0).Size("Lift", 0.001f).Size("Blaze", 0.001f)
            .Size("Taken", 1 / Tiny).Size("Dark", 1.12f);
        return BossPose.Between(t, (0, BossPose.Rest), (0.05f, reach),
            (0.075f, reach.Move("Lift", -0.5f, 0.45f, 0).Turn("Lift", 0, 0, 30)), (0.1f, Off(reach)), (0.16f, Off(raised)),
            (0.3f, Off(raised.Turn("PullL", 14))), (0.44f, Off(raised)),
            (0.58f, Off(raised.Turn("PullL", 14))), (0.74f, Off(raised)), (0.86f, Off(reach)),
            (0.9f, reach.Move("Lift", -0.5f, 0.45f, 0).Size("Blaze", 1.7f)), (0.94f, reach.Size("Blaze", 1.5f)), (1, BossPose.Rest));
    }
}
