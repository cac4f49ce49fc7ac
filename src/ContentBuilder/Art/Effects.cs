/*
 * Draws the particle pictures, describes the effects made of them and writes both out as content.
 * The small builders start from Emit, which fills in defaults, and With lets each caller override
 * fields in place; All gathers the results under their addresses. Write turns the rising effects
 * upright, adds the pictures, then writes All, Stories and Songs as data. Draw is a separate path
 * that plays the same emitters onto a canvas with a simple motion of its own. The emitters are
 * shared and mutable, so what Write changes stays changed for later readers.
 */
using System.Globalization;
using System.Numerics;
using SkiaSharp;
using Zorv.Engine;

namespace Zorv.ContentBuilder;

/// <summary>
/// Particle pictures, most of them white so that an effect colours them, and the standard effects made of them. Sizes are metres.
/// </summary>
public static partial class Effects
{
    /// <summary>
    /// Emit puts this before a sprite's name, and Draw cuts the same length off again to find the
    /// sprite, so both must keep using it.
    /// </summary>
    private const string Folder = "Effect/Sprite/";

    /// <summary>
    /// Each picture fills a canvas of 128 by 128 around the centre 64, 64, and Draw scales and
    /// centres by those numbers. A picture used with ParticleFacing.Movement needs its head at the
    /// top, as that is the side Draw turns towards the motion.
    /// </summary>
    public static readonly (string Name, Action<SKCanvas> Draw)[] Sprites =
    [
        ("Disc", canvas => Soft(canvas, 64, 64, 58, SKColors.White, SKColors.White.Alpha(0.55), SKColors.White.WithAlpha(0))),
        ("Ring", canvas =>
        {
            // The faint stroke is 16 wide and the one over it 7, which leaves a soft rim of 4.5 on
            // either side of the line.
            canvas.Stroke("O 64 64 50 50", SKColors.White.Alpha(0.35), 16);
            canvas.Stroke("O 64 64 50 50", SKColors.White, 7);
        }),
        ("Spark", canvas =>
        {
            Soft(canvas, 64, 64, 34, SKColors.White.Alpha(0.8), SKColors.White.WithAlpha(0));
            canvas.Fill("M64 2 C67 50 78 61 126 64 C78 67 67 78 64 126 C61 78 50 67 2 64 C50 61 61 50 64 2Z", SKColors.White);
        }),
        ("Streak", canvas =>
        {
            // The head at the top is full white and the tail runs out to nothing, so the streak
            // seems to trail behind its motion.
            canvas.Fill(Shapes.Path("M64 0 C74 40 74 100 64 128 C54 100 54 40 64 0Z"),
                Shapes.Gradient(new(0, 0), new(0, 128), SKColors.White, SKColors.White.WithAlpha(0)));
        }),
        ("Smoke", canvas =>
        {
            const string cloud = "O 42 76 33 31 O 82 80 34 30 O 62 46 35 33 O 90 52 25 24 O 34 48 21 20";
            // Smoke brings its own shades. A tint multiplies them, so the cloud keeps its shadows
            // in whatever colour it gets.
            canvas.Fill(cloud, new SKColor(196, 186, 214));
            using var clip = Shapes.Path(cloud);
            // The lighter clouds are cut to the outline, so they can't spill over its edge. The
            // clip outlives this drawing; in Draw the Restore that follows ends it.
            canvas.ClipPath(clip, SKClipOperation.Intersect, true);
            canvas.Fill("O 40 70 31 29 O 78 72 32 28 O 60 41 34 32 O 88 47 24 23 O 32 43 20 19", new SKColor(230, 224, 240));
            canvas.Fill("O 36 60 25 22 O 70 58 27 23 O 54 34 27 24 O 82 40 18 16", SKColors.White);
        }),
        ("Mist", canvas =>
        {
            foreach (var (x, y, radius) in new[] { (40, 78, 36), (88, 80, 36), (62, 62, 42), (24, 92, 22), (106, 94, 20) })
                Soft(canvas, x, y, radius, SKColors.White.Alpha(0.62), SKColors.White.Alpha(0.5), SKColors.White.WithAlpha(0));
        }),
        ("Burst", canvas => Layers(canvas, (radius, color) => canvas.Fill(Burst(64, 64, radius, 9), color))),
        ("Flare", canvas => canvas.Fill(Burst(64, 64, 62, 8), SKColors.White)),
        ("Muzzle", canvas => Layers(canvas, (radius, color) =>
        {
            // The scale is 1 at the outermost radius of 62, where the flame runs from 126 at its
            // foot to 4 at its tip. At radius 24 it is about 0.39 and the flame runs from 88 to
            // about 41, so each layer lies inside the one before.
            var (x, y) = (radius / 62, 64 + radius);
            // The numbers must be written with a point whatever the machine's culture, since a
            // decimal comma would break the path.
            canvas.Fill(Shapes.Path(string.Create(CultureInfo.InvariantCulture,
                $"M64 {y} C{64 - 30 * x} {y - 10} {64 - 40 * x} {y - 48 * x} {64 - 44 * x} {y - 74 * x} "
                + $"C{64 - 26 * x} {y - 60 * x} {64 - 22 * x} {y - 64 * x} {64 - 18 * x} {y - 70 * x} "
                + $"C{64 - 14 * x} {y - 94 * x} {64 - 4 * x} {y - 110 * x} 64 {y - 122 * x} "
                + $"C{64 + 4 * x} {y - 110 * x} {64 + 14 * x} {y - 94 * x} {64 + 18 * x} {y - 70 * x} "
                + $"C{64 + 22 * x} {y - 64 * x} {64 + 26 * x} {y - 60 * x} {64 + 44 * x} {y - 74 * x} "
                + $"C{64 + 40 * x} {y - 48 * x} {64 + 30 * x} {y - 10} 64 {y}Z")), color);
        })),
        ("Cross", canvas =>
        {
            // The darker cross is 44 wide and the white one over it 30, so a border of 7 remains
            // all round.
            canvas.Stroke("M64 26 L64 102 M26 64 L102 64", SKColors.White.Mix(SKColors.Black, 0.28), 44);
            canvas.Stroke("M64 26 L64 102 M26 64 L102 64", SKColors.White, 30);
        }),
        ("Petal", canvas =>
        {
            canvas.Fill("M64 8 C100 36 104 84 64 120 C24 84 28 36 64 8Z", SKColors.White);
            canvas.Fill("M64 8 C78 46 78 84 64 120 C24 84 28 36 64 8Z", new SKColor(255, 236, 240));
        }),
        ("Star", canvas => canvas.Fill("M64 6 L80 45 L122 48 L90 75 L100 116 L64 94 L28 116 L38 75 L6 48 L48 45Z", SKColors.White)),
    ];

    /// <summary>
    /// The colours are spread evenly from the centre to the radius. Callers end with a transparent
    /// one, so the circle has no visible edge.
    /// </summary>
    private static void Soft(SKCanvas canvas, float x, float y, float radius, params SKColor[] colors)
    {
        using var paint = new SKPaint
        {
            IsAntialias = true,
            Shader = SKShader.CreateRadialGradient(new(x, y), radius, colors, SKShaderTileMode.Clamp)
        };
        canvas.DrawCircle(x, y, radius, paint);
    }

    /// <summary>A hot shape: orange outside, then yellow, and white in its middle.</summary>
    private static void Layers(SKCanvas canvas, Action<float, SKColor> draw)
    {
        // The largest goes first, as each later and smaller shape covers the middle of the one
        // before.
        draw(62, Palette.Coral.Mix(Palette.Sun, 0.35));
        draw(50, Palette.Sun);
        draw(36, Palette.Sun.Lit(0.45));
        draw(24, SKColors.White);
    }

    /// <summary>Long and short points in turn, none like its neighbour.</summary>
    private static SKPath Burst(float x, float y, float radius, int points)
    {
        // Two corners for each point, a tip and the notch after it, going clockwise from the top.
        var corners = Enumerable.Range(0, points * 2).Select(i =>
        {
            // Odd corners are notches at 0.46 of the radius. Tips alternate between the full
            // radius and a shorter one of 0.78, 0.82 or 0.86: corner 2 gets 0.82, corner 6 gets
            // 0.78 and corner 10 gets 0.86.
            var far = radius * (i % 2 == 1 ? 0.46f : i % 4 == 0 ? 1 : 0.78f + i * 5 % 3 * 0.04f);
            // Each corner is moved by -0.3, 0 or 0.3 of a step, which is up to 6 degrees for 9
            // points. Neighbours stay at least 0.4 of a step apart, so the outline never crosses
            // itself.
            var (sin, cos) = MathF.SinCos((i + 0.3f * (i * 7 % 3 - 1)) * MathF.PI / points);
            // The y of a canvas grows downwards, so the cosine is taken away to make corner 0
            // point up.
            return FormattableString.Invariant($"{x + sin * far:0.##} {y - cos * far:0.##}");
        });
        return Shapes.Path($"M{string.Join(" L", corners)}Z");
    }

    /// <summary>
    /// The alpha has to lie between 0 and 1, because the cast to a byte doesn't clamp; 0.5 becomes
    /// 127.
    /// </summary>
    private static Color C(SKColor color, float alpha = 1) => Color.FromBytes(color.Red, color.Green, color.Blue, (byte)(alpha * 255));

    /// <summary>
    /// Courses over a particle's life, from 0 at birth to 1 at death. Fade and solid are used for
    /// opacity, the others as factors on size. They must stay above All, which reads them while it
    /// is built, as static fields in one file are set in the order they are written.
    /// </summary>
    private static readonly Curve fade = Curve.Linear((0, 1), (0.66f, 1), (1, 0)), swell = Curve.Smooth((0, 0.25f), (0.35f, 1), (1, 1.15f)),
        shrink = Curve.Linear((0, 1), (1, 0.1f)), pop = Curve.Smooth((0, 0.1f), (0.2f, 1.1f), (0.35f, 1), (1, 0.2f)),
        puff = Curve.Smooth((0, 0.4f), (0.25f, 1), (0.55f, 0.92f), (1, 0)),
        burst = Curve.Smooth((0, 0.6f), (0.25f, 1.05f), (0.6f, 0.95f), (1, 0.3f)), solid = Curve.Linear((0, 1), (0.85f, 1), (1, 0));

    /// <summary>
    /// Six hex digits give an opaque colour; text that can't be read as a colour throws.
    /// </summary>
    private static SKColor C2(string text) => SKColor.Parse(text);

    /// <summary>
    /// The common start of the emitters. Life, speed and size are upper ends of a range: a life of
    /// 0.4 gives 0.28 to 0.4 seconds, a speed of 3.2 gives 1.92 to 3.2, a size of 0.15 gives 0.105
    /// to 0.15. A burst of 0 leaves Bursts empty, so the caller has to set Rate. A spread of 180 or
    /// more makes a sphere, less makes a cone.
    /// </summary>
    private static EmitterData Emit(string sprite, SKColor color, int burst, float life, float speed, float size, float spread = 180) =>
        new()
        {
            Name = sprite,
            Picture = Folder + sprite,
            Color = C(color),
            Duration = 0.1f,
            Bursts = burst > 0 ? [new(0, burst)] : [],
            Shape = spread >= 180 ? EmitterShape.Sphere : EmitterShape.Cone,
            Spread = spread,
            Life = new(life * 0.7f, life),
            Speed = new(speed * 0.6f, speed),
            Size = new(size * 0.7f, size),
            AlphaOverLife = fade,
            Most = 120,
        };

    /// <summary>
    /// With no speed the light stays where it is born. It jumps to 1.1 of its size in the first
    /// fifth of its life and then sinks to 0.2.
    /// </summary>
    private static EmitterData Flash(SKColor color, float size, float life) =>
        Emit("Disc", color, 1, life, 0, size).With(emitter => { emitter.Additive = true; emitter.SizeOverLife = pop; });

    /// <summary>Clouds don't fade, they shrink.</summary>
    private static EmitterData Puffs(SKColor color, int burst, float life, float speed, float size, float spread = 180) =>
        Emit("Smoke", color, burst, life, speed, size, spread).With(emitter =>
    {
        // The size ends at 0 while the opacity holds until 85% of the life, so a cloud closes up
        // before it could be seen to fade.
        emitter.SizeOverLife = puff;
        emitter.AlphaOverLife = solid;
        emitter.Drag = 0.85f;
        emitter.Rotation = new(-40, 40);
    });

    /// <summary>
    /// The picture is coloured by Layers, so the tint is white to leave those colours as they are.
    /// </summary>
    private static EmitterData Bang(float size, float life) => Emit("Burst", Palette.White, 1, life, 0, size).With(emitter =>
    {
        emitter.SizeOverLife = burst;
        emitter.AlphaOverLife = solid;
        // Any angle may come up, so that hits in quick succession don't show the same star twice.
        emitter.Rotation = new(0, 360);
        // Emit would let the size fall to 0.7; a blast is the heart of its effect and keeps to
        // within a tenth.
        emitter.Size = new(size * 0.9f, size);
    });

    /// <summary>
    /// Works like Bang, but its picture is plain white and takes the colour given.
    /// </summary>
    private static EmitterData Flare(SKColor color, float size, float life) => Emit("Flare", color, 1, life, 0, size).With(emitter =>
    {
        emitter.SizeOverLife = burst;
        emitter.AlphaOverLife = solid;
        emitter.Rotation = new(0, 360);
        emitter.Size = new(size * 0.9f, size);
    });

    /// <summary>Light on the ground around a blast, and the mark that stays there for a while.</summary>
    private static EmitterData[] Ground(float size) =>
    [
        Emit("Disc", Palette.Ink, 1, 3.5f, 0, size).With(emitter => emitter.Facing = ParticleFacing.Flat).Faint(0.42f),
        Flash(Palette.Sun, size * 2.2f, 0.16f).With(emitter => emitter.Facing = ParticleFacing.Flat).Faint(0.7f),
    ];

    /// <summary>A flame that leaves the barrel.</summary>
    private static EmitterData Fire(float size, float life) => Emit("Muzzle", Palette.White, 1, life, 0, size, 1).With(emitter =>
    {
        // The flame's tip is at the top of its picture, so facing along the motion points it out
        // of the barrel. The spread of 1 keeps that motion almost straight.
        emitter.Facing = ParticleFacing.Movement;
        emitter.SizeOverLife = burst;
        emitter.AlphaOverLife = solid;
        emitter.Size = new(size * 0.85f, size);
        // Over its longest life the flame moves 0.35 of its size: for 0.55 and 0.09 seconds that
        // is 2.14 metres a second, or 0.19 metres. A life of 0 would divide by zero.
        emitter.Speed = new(size * 0.35f / life);
    });

    /// <summary>
    /// The ring has no speed, and its growth alone makes the wave. Flat ones run over the ground,
    /// the others stand facing the viewer, as for a broken shield.
    /// </summary>
    private static EmitterData Wave(SKColor color, float size, float life, bool isFlat = true) =>
        Emit("Ring", color, 1, life, 0, size)
        .With(emitter =>
        {
            emitter.Facing = isFlat ? ParticleFacing.Flat : ParticleFacing.Camera;
            emitter.SizeOverLife = Curve.Smooth((0, 0.1f), (1, 1));
        });

    /// <summary>Sinks and blows through the air over a whole ground, as long as anybody is there.</summary>
    private static void Drift(EmitterData emitter)
    {
        // The emitters that use this live up to 9 seconds, so at most 162 are in the air at once,
        // just under the 170 allowed below. A higher rate or a longer life needs a higher Most.
        emitter.Rate = 18;
        emitter.Duration = 1;
        emitter.Loop = true;
        emitter.Most = 170;
        emitter.Shape = EmitterShape.Box;
        emitter.ShapeSize = new(16, 106, 5);
        // This points down, and it lasts because the addresses that use it contain /Ground/, which
        // keeps Write from turning them up.
        emitter.Angles = new(90, 0, 0);
        emitter.Force = new(0.32f, 0, 0.4f);
        emitter.Drag = 0.25f;
        emitter.Rotation = new(0, 360);
        emitter.Spin = new(-140, 140);
        // Particles are born in the middle of the air, so they have to fade in as well as out.
        emitter.AlphaOverLife = Curve.Linear((0, 0), (0.1f, 1), (0.8f, 1), (1, 0));
    }

    /// <summary>All of it is there from the start, and comes anew as it goes away; no fight lasts as long as one round.</summary>
    private static EmitterData Fog(float size, float alpha, int count) => Emit("Mist", C2("E6EEF4"), count, 18, 0, size).With(emitter =>
    {
        // Emit made the colour opaque; this sets it again with the alpha wanted.
        emitter.Color = C(C2("E6EEF4"), alpha);
        // Callers set ShapeSize themselves, since banks and wisps fill different spaces.
        emitter.Shape = EmitterShape.Box;
        emitter.Angles = new(90, 0, 0);
        // Clouds live 12.6 to 18 seconds, 15.3 on average, so this rate replaces what fades: 48
        // clouds get 3.2 a second, which keeps about 49 standing.
        emitter.Rate = count / 15f;
        // The burst belongs to the start of a round, so a long round keeps it from coming again
        // over clouds that are still there.
        emitter.Duration = 600;
        emitter.Loop = true;
        // While the first clouds still live, new ones are added to them: by 12.6 seconds that
        // makes about 1.84 times the count, so twice leaves enough room.
        emitter.Most = count * 2;
        emitter.Force = new(0, 0, 0.06f);
        emitter.AlphaOverLife = Curve.Linear((0, 0), (0.1f, 1), (0.75f, 1), (1, 0));
    });

    /// <summary>
    /// This replaces the alpha of Color and leaves EndColor alone, so it has to follow whatever
    /// sets Color.
    /// </summary>
    private static EmitterData Faint(this EmitterData emitter, float alpha) => emitter.With(e => e.Color = e.Color.WithAlpha(alpha));

    /// <summary>
    /// Changes the emitter itself and returns the same one, so calls can be chained inside a table.
    /// Later calls win over earlier ones, and no copy is made.
    /// </summary>
    private static EmitterData With(this EmitterData emitter, Action<EmitterData> change)
    {
        change(emitter);
        return emitter;
    }

    /// <summary>A shot that the player must see coming: a light with a white middle.</summary>
    private static EmitterData[] Bullet(SKColor color, float size) =>
    [
        .. new[] { (Color: color, Size: size), (Color: SKColors.White, Size: size * 0.5f) }.Select(static part =>
            Emit("Disc", part.Color, 1, 0.2f, 0, part.Size).With(static e =>
            {
                // A light lives 0.14 to 0.2 seconds and a new one comes every 0.067, so two or
                // three overlap and the shot doesn't flicker out.
                e.Rate = 15;
                e.Loop = true;
                e.InWorld = false;
            })),
    ];

    /// <summary>What the blades of a helicopter blow over the ground.</summary>
    private static EmitterData Downwash(float seconds) => Emit("Ring", Palette.White, 0, 0.9f, 0, 5).With(e =>
    {
        e.Rate = 3;
        // This sets only how long rings are born; each still lives up to 0.9 seconds more. At
        // three a second, 1.2 seconds give four rings, the first at once.
        e.Duration = seconds;
        e.Facing = ParticleFacing.Flat;
        e.SizeOverLife = Curve.Linear((0, 0.25f), (1, 1));
        // The rings never get beyond 0.4 of their opacity, so they stay a hint on the ground.
        e.AlphaOverLife = Curve.Linear((0, 0), (0.3f, 0.4f), (1, 0));
    });

    /// <summary>The emitters' z axis is the effect's direction: ahead for shots, up for what stands on the ground.</summary>
    public static readonly (string Address, EmitterData[] Emitters)[] All =
    [
        ("Effect/Common/FX_Common_Shot", [
            Flash(Palette.Sun.Lit(0.2), 0.9f, 0.08f).Faint(0.45f),
            Emit("Streak", Palette.Sun.Lit(0.3), 4, 0.12f, 6, 0.14f, 20)
            .With(e => { e.Facing = ParticleFacing.Movement; e.Stretch = 0.06f; }),
            Puffs(Palette.White, 2, 0.4f, 0.9f, 0.2f, 20), Fire(0.55f, 0.09f)]),
        ("Effect/Common/FX_Common_Hit", [
            Bang(0.72f, 0.15f), Flash(Palette.Sun.Lit(0.3), 1, 0.12f).Faint(0.4f),
            Emit("Star", Palette.Sun, 4, 0.4f, 3.2f, 0.15f)
            .With(e => { e.Force = new(0, -5, 0); e.Spin = new(-400, 400); e.SizeOverLife = shrink; }),
            Emit("Streak", Palette.Coral.Lit(0.2), 6, 0.2f, 5, 0.15f)
            .With(e => { e.Facing = ParticleFacing.Movement; e.Stretch = 0.07f; })]),
        .. Character.All.Value.Where(static who => !who.IsEnemy).SelectMany(static who => new[] { HitBy(who), GreatHitBy(who) }),
        ("Effect/Common/FX_Common_Shot_Light", [
            Flash(Palette.Sun.Lit(0.2), 0.7f, 0.06f).Faint(0.4f),
            Emit("Streak", Palette.Sun.Lit(0.4), 3, 0.09f, 5, 0.11f, 16)
            .With(e => { e.Facing = ParticleFacing.Movement; e.Stretch = 0.05f; }), Fire(0.46f, 0.07f)]),
        ("Effect/Common/FX_Common_Shot_Heavy", [
            Flash(Palette.Sun.Lit(0.2), 1.7f, 0.12f).Faint(0.5f),
            Emit("Streak", Palette.Sun, 8, 0.18f, 9, 0.24f, 12).With(e => { e.Facing = ParticleFacing.Movement; e.Stretch = 0.08f; }),
            Puffs(Palette.White, 6, 0.6f, 1.6f, 0.36f, 30), Fire(1.15f, 0.13f)]),
        ("Effect/Common/FX_Common_Shot_Spread", [
            Flash(Palette.Coral.Lit(0.3), 1.2f, 0.1f).Faint(0.5f),
            Emit("Streak", Palette.Sun.Lit(0.2), 12, 0.17f, 8, 0.18f, 34)
            .With(e => { e.Facing = ParticleFacing.Movement; e.Stretch = 0.07f; }),
            Puffs(Palette.White, 4, 0.5f, 1.3f, 0.28f, 34), Fire(0.85f, 0.1f)]),
        ("Effect/Common/FX_Common_Shot_Launcher", [
            Flash(Palette.Coral.Lit(0.3), 1.8f, 0.14f).Faint(0.5f),
            Puffs(Palette.White, 10, 0.8f, 2.4f, 0.46f, 44).With(e => e.EndColor = C(Palette.Slate.Lit(0.7))), Fire(1.1f, 0.12f)]),
        ("Effect/Common/FX_Common_Shell", [
            Emit("Disc", Palette.Sun.Shade(), 1, 0.6f, 2.2f, 0.07f, 14)
            .With(e => { e.Angles = new(-55, 80, 0); e.Force = new(0, -9, 0); e.Spin = new(-700, 700); })]),
        ("Effect/Common/FX_Common_Hit_Metal", [
            Bang(0.62f, 0.12f), Flash(Palette.Sky.Lit(0.5), 0.9f, 0.1f).Faint(0.5f),
            Emit("Streak", Palette.Sun.Lit(0.3), 10, 0.34f, 6, 0.13f)
            .With(e => { e.Facing = ParticleFacing.Movement; e.Stretch = 0.05f; e.Force = new(0, -9, 0); })]),
        ("Effect/Common/FX_Common_Hit_Stone", [
            Puffs(C2("E9DCC6"), 5, 0.55f, 1.5f, 0.38f),
            Emit("Disc", C2("B9A98F"), 8, 0.5f, 3.4f, 0.09f).With(e => e.Force = new(0, -10, 0))]),
        ("Effect/Common/FX_Common_Hit_Wood", [
            Emit("Streak", C2("C98A5A"), 10, 0.5f, 3.4f, 0.17f)
            .With(e => { e.Force = new(0, -9, 0); e.Spin = new(-600, 600); e.Rotation = new(0, 360); }),
            Puffs(C2("F0DCBE"), 3, 0.45f, 1, 0.3f), Bang(0.42f, 0.1f)]),
        ("Effect/Common/FX_Common_Hit_Critical", [
            Flash(Palette.Coral.Lit(0.4), 1.4f, 0.12f).Faint(0.35f), Wave(Palette.White, 1.5f, 0.2f, false),
            Emit("Star", Palette.Sun, 8, 0.55f, 4.4f, 0.2f)
            .With(e => { e.Force = new(0, -6, 0); e.Spin = new(-400, 400); e.SizeOverLife = shrink; }),
            Emit("Streak", Palette.Coral.Lit(0.2), 10, 0.24f, 7, 0.22f)
            .With(e => { e.Facing = ParticleFacing.Movement; e.Stretch = 0.08f; }), Bang(0.95f, 0.15f)]),
        ("Effect/Common/FX_Common_Crumble", [
            Puffs(C2("F2E6D2"), 14, 0.9f, 2.2f, 0.6f, 80),
            Emit("Disc", C2("B9A98F"), 14, 0.6f, 4.2f, 0.11f, 70).With(e => e.Force = new(0, -10, 0))]),
        ("Effect/Common/FX_Common_Board", [Puffs(C2("F2EADC"), 12, 0.6f, 1.8f, 0.7f, 75)]),
        ("Effect/Common/FX_Common_Step", [Puffs(C2("F2EADC"), 3, 0.4f, 0.6f, 0.2f, 70)]),
        ("Effect/Common/FX_Common_Stun_Loop",
            [Emit("Star", Palette.Sun, 0, 0.9f, 0.75f, 0.17f, 4)
                .With(e =>
                {
                    // With lives of 0.63 to 0.9 seconds, three or four stars are up at a time.
                    e.Rate = 5;
                    e.Loop = true;
                    e.InWorld = false;
                    e.Shape = EmitterShape.Circle;
                    // For a circle the first component is the radius; Draw places births on that
                    // line and sends them along z, so these stars rise from a small ring.
                    e.ShapeSize = new(0.12f);
                    e.Spin = new(220, 260);
                    e.SizeOverLife = pop;
                })]),
        ("Effect/Common/FX_Common_Burn_Loop", [
            Emit("Smoke", Palette.Sun, 0, 0.55f, 1.3f, 0.34f, 12)
            .With(e =>
            {
                // At 24 a second and at most 0.55 seconds of life, about 13 flames burn together.
                e.Rate = 24;
                e.Loop = true;
                e.EndColor = C(Palette.Coral);
                e.SizeOverLife = shrink;
                // An upward pull makes the flames quicken as they rise, and they shrink to a tenth
                // meanwhile.
                e.Force = new(0, 1.6f, 0);
                e.Shape = EmitterShape.Box;
                e.ShapeSize = new(0.4f, 0.4f, 0.5f);
            }),
            Emit("Disc", Palette.Sun.Lit(0.4), 0, 0.7f, 1.8f, 0.06f, 20).With(e => { e.Rate = 12; e.Loop = true; e.Additive = true; })]),
        ("Effect/Common/FX_Common_Gust_Loop", [
            Emit("Ring", Palette.Sky.Lit(0.5), 0, 0.9f, 0, 7)
            .With(e =>
            {
                // A ring lives up to 0.9 seconds, so about two of them widen one behind the other.
                e.Rate = 2.2f;
                e.Loop = true;
                e.Facing = ParticleFacing.Flat;
                e.SizeOverLife = Curve.Linear((0, 0.2f), (1, 1));
                // The ring starts small in the middle and comes up from nothing, where the usual
                // fade would show it at full strength from birth.
                e.AlphaOverLife = Curve.Linear((0, 0), (0.3f, 0.9f), (1, 0));
            }),
            Emit("Streak", Palette.White, 0, 0.7f, 3.4f, 0.5f, 8)
            .With(e =>
            {
                e.Rate = 46;
                e.Loop = true;
                e.Shape = EmitterShape.Box;
                // Births cover a square of 4.6 metres but hardly any height, so the wind seems to
                // come out of the ground.
                e.ShapeSize = new(4.6f, 4.6f, 0.2f);
                e.Facing = ParticleFacing.Movement;
                e.Stretch = 0.16f;
            }),
            Emit("Smoke", Palette.Sky.Lit(0.6), 0, 1, 1.1f, 0.7f, 40)
            .With(e =>
            {
                e.Rate = 14;
                e.Loop = true;
                e.Shape = EmitterShape.Box;
                e.ShapeSize = new(4.4f, 4.4f, 0.1f);
                e.SizeOverLife = swell;
                e.Rotation = new(0, 360);
                // The colour given to Emit is replaced here, as only this way can it have an
                // alpha.
                e.Color = C(Palette.White, 0.6f);
            })]),
        ("Effect/Common/FX_Common_Kiln_Loop", [
            Emit("Ring", Palette.Coral, 0, 0.9f, 0, 7)
            .With(e =>
            {
                e.Rate = 3;
                e.Loop = true;
                e.Facing = ParticleFacing.Flat;
                e.AlphaOverLife = Curve.Linear((0, 0), (0.4f, 0.9f), (1, 0));
            }),
            Emit("Smoke", Palette.Sun, 0, 0.65f, 1.3f, 0.6f, 12)
            .With(e =>
            {
                // The densest of the loops: 70 a second for up to 0.65 seconds is about 45 flames,
                // still well below the 120 that Emit allows.
                e.Rate = 70;
                e.Loop = true;
                e.EndColor = C(Palette.Coral);
                e.SizeOverLife = shrink;
                e.Force = new(0, 1.6f, 0);
                e.Shape = EmitterShape.Box;
                e.ShapeSize = new(4.6f, 4.6f, 0.2f);
            }),
            Emit("Disc", Palette.Sun.Lit(0.4), 0, 0.9f, 2.2f, 0.08f, 20)
            .With(e => { e.Rate = 24; e.Loop = true; e.Additive = true; e.Shape = EmitterShape.Box; e.ShapeSize = new(4.4f, 4.4f, 0.1f); })]),
        ("Effect/Common/FX_Common_Beam_Loop", [
            Emit("Disc", Palette.Sky.Lit(0.4), 1, 0.16f, 0, 1.1f)
            .With(e =>
            {
                // Each light lasts 0.16 seconds at most, so up to five lie over one another and
                // read as one steady, trembling glow.
                e.Rate = 30;
                e.Loop = true;
                e.InWorld = false;
                e.Additive = true;
                e.SizeOverLife = pop;
                // Half the opacity leaves room for the overlap, since additive lights sum up
                // towards white.
                e.Color = C(Palette.Sky.Lit(0.4), 0.5f);
            }),
            Emit("Disc", Palette.White, 1, 0.12f, 0, 0.5f)
            .With(e => { e.Rate = 30; e.Loop = true; e.InWorld = false; e.SizeOverLife = pop; }),
            Emit("Streak", Palette.Sky.Lit(0.5), 0, 0.25f, 5, 0.2f)
            .With(e => { e.Rate = 50; e.Loop = true; e.Facing = ParticleFacing.Movement; e.Stretch = 0.07f; })]),
        ("Effect/Common/FX_Common_Shield_Break", [
            Flash(Palette.Sky.Lit(0.5), 1.9f, 0.16f), Wave(Palette.Sky.Lit(0.4), 2.3f, 0.35f, false),
            Emit("Star", Palette.Sky.Lit(0.3), 14, 0.6f, 3.8f, 0.22f)
            .With(e => { e.Force = new(0, -7, 0); e.Spin = new(-500, 500); e.SizeOverLife = shrink; })]),
        ("Effect/Common/FX_Common_Explosion_Big", [
            .. Ground(4.4f), Flash(Palette.White, 5, 0.14f).Faint(0.4f), Wave(Palette.White, 8, 0.45f), Wave(Palette.Sun, 5.6f, 0.6f),
            Puffs(Palette.Sun.Lit(0.2), 14, 0.45f, 8, 0.9f).With(e => e.EndColor = C(Palette.Coral)),
            Puffs(C2("FFF3E2"), 16, 0.8f, 5.4f, 0.85f)
            .With(e => { e.Delay = 0.1f; e.Force = new(0, 1.4f, 0); e.EndColor = C(Palette.Slate.Lit(0.62)); }),
            Emit("Streak", Palette.Sun.Lit(0.3), 26, 0.6f, 15, 0.4f)
            .With(e => { e.Facing = ParticleFacing.Movement; e.Stretch = 0.08f; e.Force = new(0, -8, 0); }),
            Emit("Star", Palette.Sun, 12, 0.9f, 8, 0.32f)
            .With(e => { e.Force = new(0, -9, 0); e.Spin = new(-400, 400); e.SizeOverLife = shrink; }), Bang(2.8f, 0.2f)]),
        ("Effect/Common/FX_Common_Heal", [
            Wave(Palette.Leaf, 1.6f, 0.6f), Wave(Palette.Leaf.Lit(0.5), 1.1f, 0.8f), Flash(Palette.Leaf.Lit(0.3), 1.7f, 0.5f).Faint(0.35f),
            Emit("Cross", Palette.Leaf, 0, 0.95f, 1.3f, 0.24f, 3)
            .With(e =>
            {
                // For 0.7 seconds this gives ten crosses in Draw, the first at once; the last is
                // gone by about 1.65 seconds.
                e.Rate = 13;
                e.Duration = 0.7f;
                e.Shape = EmitterShape.Box;
                e.ShapeSize = new(0.9f, 0.9f, 0.5f);
                e.SizeOverLife = pop;
                // The crosses stay opaque until 85% of their life and go by shrinking, which keeps
                // their shape readable.
                e.AlphaOverLife = solid;
            }),
            Emit("Spark", Palette.White, 0, 0.7f, 1.5f, 0.2f, 3)
            .With(e =>
            {
                e.Rate = 12;
                e.Duration = 0.8f;
                e.Shape = EmitterShape.Box;
                e.ShapeSize = new(0.8f, 0.8f, 0.6f);
                e.SizeOverLife = pop;
            })]),
        ("Effect/Common/FX_Common_Buff", [
            Wave(Palette.Sun, 1.3f, 0.5f), Emit("Streak", Palette.Sun.Lit(0.25), 0, 0.6f, 2.4f, 0.26f, 3)
            .With(e =>
            {
                // Eighteen streaks are born in 0.6 seconds around a circle of 0.45 metres.
                e.Rate = 30;
                e.Duration = 0.6f;
                e.Shape = EmitterShape.Circle;
                e.ShapeSize = new(0.45f);
                e.Facing = ParticleFacing.Movement;
                e.Stretch = 0.14f;
                // The pull points up and adds up to 1.8 metres a second over a life, so the
                // streaks speed up as they rise.
                e.Force = new(0, 3, 0);
            }),
            Emit("Star", Palette.Sun, 5, 0.7f, 1.4f, 0.16f, 40).With(e => { e.Spin = new(-180, 180); e.SizeOverLife = pop; })]),
        ("Effect/Common/FX_Common_Debuff", [
            Wave(Palette.Plum.Lit(0.2), 1.3f, 0.6f), Emit("Smoke", Palette.Plum, 0, 0.8f, 0.5f, 0.34f, 30)
            .With(e => { e.Rate = 18; e.Duration = 0.5f; e.SizeOverLife = swell; }),
            Emit("Streak", Palette.Plum.Lit(0.3), 8, 0.6f, 0.6f, 0.22f, 10)
            .With(e => { e.Force = new(0, -4, 0); e.Facing = ParticleFacing.Movement; e.Stretch = 0.16f; })]),
        ("Effect/Common/FX_Common_Push", [
            Wave(Palette.White, 5, 0.3f), Wave(Palette.Leaf.Lit(0.3), 4.2f, 0.45f), Wave(Palette.Leaf, 3, 0.6f),
            Puffs(C2("F2EADC"), 14, 0.6f, 4.4f, 0.5f, 85)]),
        ("Effect/Common/FX_Common_Explosion", Explosion()),
        ("Effect/Common/FX_Common_Explosion_Ground", [.. Ground(2), .. Explosion()]),
        ("Effect/Common/FX_Common_Area", [
            Emit("Ring", Palette.Coral, 1, 1.4f, 0, 4)
            .With(e => { e.Facing = ParticleFacing.Flat; e.AlphaOverLife = Curve.Linear((0, 0), (0.1f, 1), (0.8f, 0.8f), (1, 0)); }),
            Emit("Disc", Palette.Coral, 1, 1.4f, 0, 4).With(e => { e.Facing = ParticleFacing.Flat; e.Color = C(Palette.Coral, 0.35f); }),
            Emit("Ring", Palette.White, 0, 0.7f, 0, 4)
            .With(e =>
            {
                // Over 1.2 seconds this makes four rings in Draw, at 0, 0.34, 0.69 and 1.03
                // seconds, so they follow one another inwards.
                e.Rate = 2.9f;
                e.Duration = 1.2f;
                e.Facing = ParticleFacing.Flat;
                // Opposite to Wave: the ring starts at full size and closes towards the middle, to
                // a tenth.
                e.SizeOverLife = Curve.Linear((0, 1), (1, 0.1f));
            })]),
        ("Effect/Common/FX_Common_Appear", [
            Flash(Palette.Sky.Lit(0.4), 1.9f, 0.2f), Wave(Palette.Sky.Lit(0.3), 2, 0.5f),
            Emit("Streak", Palette.Sky.Lit(0.5), 16, 0.5f, 3.4f, 0.34f, 6)
            .With(e =>
            {
                // The circle replaces the narrow cone, so the streaks form a standing tube half a
                // metre in radius.
                e.Shape = EmitterShape.Circle;
                e.ShapeSize = new(0.5f);
                e.Facing = ParticleFacing.Movement;
                e.Stretch = 0.16f;
                e.Force = new(0, 6, 0);
                e.Additive = true;
            }),
            Emit("Spark", Palette.White, 8, 0.6f, 1.6f, 0.26f).With(e => e.SizeOverLife = pop)]),
        ("Effect/Common/FX_Common_Defeat", [
            Puffs(Palette.White, 9, 0.65f, 1.8f, 0.62f), Wave(Palette.White, 1.8f, 0.4f),
            Emit("Star", Palette.Sun, 6, 0.9f, 2.8f, 0.22f, 60).With(e => { e.Force = new(0, -5, 0); e.Spin = new(-360, 360); })]),
        ("Effect/Common/FX_Common_Shield",
            [Emit("Disc", Palette.Sky, 1, 1, 0, 2).With(e => { e.Color = C(Palette.Sky, 0.6f); e.SizeOverLife = pop; }),
                Wave(Palette.White, 1.8f, 0.45f, false)]),
        .. Skills(),
        ("Effect/Common/FX_Common_Levelup",
            [Wave(Palette.Sun, 1.8f, 0.6f), Emit("Star", Palette.Sun, 12, 1, 3, 0.2f, 30)
                .With(e => { e.Force = new(0, -3, 0); e.Spin = new(-200, 200); }), Emit("Spark", Palette.White, 10, 0.7f, 2, 0.28f)
                .With(e => e.SizeOverLife = pop)]),
        ("Effect/Common/FX_Common_Retreat_Intro", [Downwash(1.2f)]),
        ("Effect/Common/FX_Common_Retreat_Loop", [Downwash(1.2f).Looped()]),
        ("Effect/Common/FX_Common_Retreat_Outro", [Downwash(1.4f)]),
        ("Effect/Ground/Petals", [Emit("Petal", C2("FBC6D0"), 0, 9, 0.85f, 0.13f)
            .With(e => { Drift(e); e.Color = C(C2("FBC6D0")); e.OtherColor = C(Palette.White); })]),
        ("Effect/Ground/Spray", [Emit("Disc", Palette.White, 0, 9, 0.5f, 0.12f)
            .With(e => { Drift(e); e.Color = C(Palette.White, 0.75f); })]),
        // Fog that stands: soft clouds between the stalls, and thin ones that lie on the ground.
        ("Effect/Ground/Banks", [Fog(5.8f, 0.58f, 48).With(e => e.ShapeSize = new(3.4f, 106, 0.9f))]),
        ("Effect/Ground/Wisps", [Fog(4.5f, 0.5f, 50)
            .With(e => { e.ShapeSize = new(11, 106, 0); e.Facing = ParticleFacing.Flat; })]),
        ("Effect/FX_MGS_Shot", Bullet(Palette.Sun, 0.3f)),
        ("Effect/FX_MGS_Shot_Heavy", Bullet(Palette.Sky, 0.42f)),
        ("Effect/FX_MGS_Shot_Pierce", Bullet(Palette.Leaf, 0.34f)),
        ("Effect/FX_MGS_Shot_Reflect", Bullet(Palette.Plum, 0.34f)),
        ("Effect/FX_MGS_Shot_Mix", Bullet(Palette.White, 0.38f)),
        ("Effect/FX_MGS_Shot_Enemy", Bullet(Palette.Coral, 0.36f)),
        ("Effect/FX_MGS_Lob", Bullet(Palette.Coral, 0.5f)),
        ("Effect/FX_MGS_End", [Flash(Palette.White, 0.4f, 0.1f)]),
        ("Effect/FX_MGS_Spawn", [Wave(Palette.Plum.Lit(0.3), 1.6f, 0.45f), Puffs(Palette.White, 6, 0.5f, 1.4f, 0.4f)]),
        ("Effect/FX_MGS_Burnning_Variant",
            [Emit("Smoke", Palette.Sun, 0, 0.6f, 1, 0.3f, 12)
                .With(e =>
                {
                    // At most 0.6 seconds of life makes about 12 flames at once, half as dense as
                    // the burn effect's 24 a second.
                    e.Rate = 20;
                    e.Loop = true;
                    e.EndColor = C(Palette.Coral);
                    e.SizeOverLife = shrink;
                    e.Force = new(0, 1.6f, 0);
                })]),
        ("Effect/FX_MGS_Chill_Variant",
            [Emit("Spark", Palette.Sky, 0, 0.9f, 0.5f, 0.16f).With(e => { e.Rate = 14; e.Loop = true; e.SizeOverLife = pop; }),
                Emit("Smoke", Palette.Sky.Lit(0.4), 0, 1, 0.3f, 0.3f).With(e => { e.Rate = 6; e.Loop = true; e.SizeOverLife = swell; })]),
        ("UI/FX_Touch", [Wave(Palette.White, 1, 0.3f, false), Emit("Star", Palette.Sun, 5, 0.45f, 1.8f, 0.16f)
            .With(e => { e.Spin = new(-300, 300); e.SizeOverLife = shrink; }), Emit("Disc", Palette.Sky, 1, 0.2f, 0, 0.7f)
            .With(e => { e.Additive = true; e.SizeOverLife = pop; })]),
    ];

    /// <summary>
    /// Two sets of clouds follow each other: hot ones for up to 0.35 seconds, then pale ones that
    /// start 0.08 seconds later and turn to slate as they rise. Each call makes new emitters, so
    /// the plain explosion and the one with Ground don't share any that Write would change.
    /// </summary>
    private static EmitterData[] Explosion() =>
    [
        Flash(Palette.Sun.Lit(0.3), 2.8f, 0.12f).Faint(0.35f), Wave(Palette.White, 4.2f, 0.35f),
        Puffs(Palette.Sun.Lit(0.2), 9, 0.35f, 4.6f, 0.55f).With(e => e.EndColor = C(Palette.Coral)),
        Puffs(C2("FFF3E2"), 9, 0.6f, 3.4f, 0.5f)
        .With(e => { e.Delay = 0.08f; e.Force = new(0, 1.2f, 0); e.EndColor = C(Palette.Slate.Lit(0.62)); }),
        Emit("Streak", Palette.Sun.Lit(0.3), 14, 0.45f, 9, 0.28f)
        .With(e => { e.Facing = ParticleFacing.Movement; e.Stretch = 0.08f; e.Force = new(0, -6, 0); }), Bang(1.5f, 0.16f)
    ];

    /// <summary>The same, as nothing but her great skill does it: larger, with a ring of her colour and a whole shower of her things.</summary>
    private static (string Address, EmitterData[] Emitters) GreatHitBy(Character who) => ($"Effect/Common/FX_Common_Hit_{who.Id}_Great",
    [
        Flare(who.Ground.Lit(0.1), 1.7f, 0.24f), Flare(Palette.White, 0.95f, 0.17f), Flash(who.Ground.Lit(0.3), 2, 0.16f).Faint(0.45f),
        Wave(who.Ground.Lit(0.5), 2.1f, 0.28f, false),
        Emit(who.Word("hit", "Star"), who.Ground.Lit(0.4), 13, 0.8f, 4.8f, 0.34f).With(e =>
        {
            // With this pull the fastest pieces, thrown straight up at 4.8, get about 2.6 metres
            // high in their 0.8 seconds, against 1.1 for the ordinary hit.
            e.Force = new(0, -4, 0);
            e.Spin = new(-300, 300);
            e.SizeOverLife = shrink;
        }),
        Emit("Streak", who.Ground.Lit(0.6), 12, 0.28f, 8, 0.24f).With(e => { e.Facing = ParticleFacing.Movement; e.Stretch = 0.08f; }),
    ]);

    /// <summary>Whose shot it was is seen in its colour, and in what flies off.</summary>
    private static (string Address, EmitterData[] Emitters) HitBy(Character who) => ($"Effect/Common/FX_Common_Hit_{who.Id}",
    [
        Flare(who.Ground.Lit(0.1), 0.95f, 0.17f), Flare(Palette.White, 0.55f, 0.13f), Flash(who.Ground.Lit(0.3), 1.1f, 0.12f).Faint(0.4f),
        Emit(who.Word("hit", "Star"), who.Ground.Lit(0.3), 6, 0.55f, 3.4f, 0.24f).With(e =>
        {
            // A piece thrown straight up at 3.4 would turn after 0.68 seconds but lives 0.55 at
            // most, so those that fly sideways or down show the fall best.
            e.Force = new(0, -5, 0);
            e.Spin = new(-400, 400);
            e.SizeOverLife = shrink;
        }),
        Emit("Streak", who.Ground.Lit(0.5), 6, 0.2f, 5, 0.16f).With(e => { e.Facing = ParticleFacing.Movement; e.Stretch = 0.07f; }),
    ]);

    /// <summary>
    /// Unlike With, this leaves the emitter it is given alone and returns another one.
    /// </summary>
    private static EmitterData Looped(this EmitterData emitter)
    {
        // The copy is made by writing the emitter as data and reading it back, so it holds what
        // that format carries.
        var copy = DataText.Read<EmitterData>(DataText.Write(emitter));
        copy.Loop = true;
        return copy;
    }

    /// <summary>
    /// Tells by the address alone whether an effect stands on the ground, so a new name can change
    /// a direction. Shots, shells, touches and what lies under /Ground/ keep their own angles.
    /// FX_Common_Shield counts as upward, as it has no _Shell in it, and so does
    /// FX_Common_Explosion_Ground, which has no slashes round Ground. Case matters.
    /// </summary>
    public static bool IsUpward(string address) =>
        !(address.Contains("_Shot", StringComparison.Ordinal) || address.Contains("_Shell", StringComparison.Ordinal)
            || address.EndsWith("Touch", StringComparison.Ordinal) || address.Contains("/Ground/", StringComparison.Ordinal));

    /// <summary>
    /// The turning comes first, because the data below is written from the same emitters. It
    /// overwrites whatever angles an upward effect had, and running it again sets the same value.
    /// </summary>
    public static void Write(Output output)
    {
        // What rises from the ground does so whichever way its cause looks.
        foreach (var (address, emitters) in All)
            if (IsUpward(address))
                foreach (var emitter in emitters)
                    emitter.Angles = new Vector3(-90, 0, 0);
        // The key is the same text as an emitter's Picture, which is how the data finds its
        // sprites.
        foreach (var (name, draw) in Sprites) output.Add(Folder + name, "png", Shapes.Picture(128, 128, draw));
        // Only All went through the turning above; stories and songs are written with the angles
        // they were given.
        foreach (var (address, emitters) in All.Concat(Stories).Concat(Songs))
        {
            // The name is what follows the last slash, so Effect/Common/FX_Common_Heal becomes
            // FX_Common_Heal. The last argument lists each picture once, however many emitters
            // share it.
            output.Text(address + "_Data", "particles",
                new ParticleEffectData { Name = address[(address.LastIndexOf('/') + 1)..], Emitters = [.. emitters] }.Write(),
                [.. emitters.Select(emitter => emitter.Picture).Distinct()]);
            // The intro, loop and outro of the retreat go to the helicopter, the rest to the
            // general effect object. Both get the address without _Data.
            if (address.Contains("_Retreat_", StringComparison.Ordinal))
                Helicopter.Rescue(output, address);
            else
                Objects.Effect(output, address);
        }
    }

    /// <summary>Draws an effect at a moment, seen from ahead and a little above; for the gallery.</summary>
    public static void Draw(SKCanvas canvas, IEnumerable<EmitterData> emitters, float time, float scale, bool isUpward)
    {
        // A fixed seed makes the same call draw the same picture each time.
        var random = new Random(3);
        float Pick(Vector2 range) => float.Lerp(range.X, range.Y, random.NextSingle());
        foreach (var emitter in emitters)
        {
            // The moments at which particles appear, first those of the bursts and then those of
            // the steady flow.
            var births = new List<float>();
            foreach (var burst in emitter.Bursts)
                births.AddRange(Enumerable.Repeat(burst.Time, burst.Count));
            // One round only; Loop and Most play no part here. A rate of 13 for 0.7 seconds gives
            // 9.1, so i runs from 0 to 9 and ten are born. A rate of 0 adds none and never gets to
            // the division.
            for (var i = 0; i < emitter.Rate * emitter.Duration; i++)
                births.Add(i / emitter.Rate);
            // First throws when no sprite has the name, so an emitter drawn here must use one from
            // Sprites.
            var sprite = Sprites.First(sprite => sprite.Name == emitter.Picture[Folder.Length..]).Draw;
            foreach (var birth in births)
            {
                // All random values are drawn before the age is checked, even for particles not
                // shown. A particle thus keeps its values at whatever moment is drawn; skipping
                // earlier would shift the sequence and make the rest jump.
                float life = Pick(emitter.Life), speed = Pick(emitter.Speed), size = Pick(emitter.Size), turn = Pick(emitter.Rotation),
                    spin = Pick(emitter.Spin), age = time - birth - emitter.Delay;
                // Spheres and circles take any direction. The others go ahead along z with a
                // sideways share from the spread: 20 gives up to 0.25 to each side, about 14
                // degrees.
                var way = emitter.Shape is EmitterShape.Sphere or EmitterShape.Circle
                    ? Vector3.Normalize(new(random.NextSingle() - 0.5f, random.NextSingle() - 0.5f, random.NextSingle() - 0.5f))
                    : Vector3.Normalize(new((random.NextSingle() - 0.5f) * emitter.Spread / 40,
                        (random.NextSingle() - 0.5f) * emitter.Spread / 40, 1));
                // A box spreads births over its width and depth but leaves out its height. A
                // circle uses the sideways part of the way just found, and the rest start at the
                // centre.
                var from = emitter.Shape switch
                {
                    EmitterShape.Box => new Vector3(random.NextSingle() - 0.5f, random.NextSingle() - 0.5f, 0) * emitter.ShapeSize,
                    EmitterShape.Circle => Vector3.Normalize(way with { Z = 0 }) * emitter.ShapeSize.X,
                    _ => Vector3.Zero
                };
                // This has to wait until the place is found: a way along z has no sideways part,
                // and normalising that would give no valid number.
                if (emitter.Shape == EmitterShape.Circle)
                    way = Vector3.UnitZ;
                // Not yet born, or already dead.
                if (age < 0 || age > life)
                    continue;
                var t = age / life;
                // Drag makes the speed decay exponentially, and this is the time that counts for
                // the distance. With a drag of 0.85, half a second counts as about 0.28. Without
                // drag it is the plain age, which also avoids dividing by zero.
                var far = emitter.Drag > 0 ? (1 - MathF.Exp(-age * emitter.Drag * 3)) / (emitter.Drag * 3) : age;
                var at = from + way * speed * far;
                // The effect's z axis points up, or to the right for a shot.
                var (x, y) = isUpward ? (at.X, at.Z + at.Y * 0.3f) : (at.Z, at.Y + at.X * 0.3f);
                // Of the force only the vertical part is drawn, as a constant acceleration that
                // drag doesn't slow: -9 takes a particle down 1.125 metres in half a second.
                y += emitter.Force.Y * age * age / 2;
                // From here on the size is the one at this moment; without a curve it stays as
                // picked.
                size *= emitter.SizeOverLife?.At(t) ?? 1;
                var tint = emitter.EndColor is Color end ? Color.Lerp(emitter.Color, end, t) : emitter.Color;
                // Multiplying turns white into the tint and darkens a picture's own shades by it.
                using var filter = SKColorFilter.CreateBlendMode(new SKColor((byte)(tint.R * 255), (byte)(tint.G * 255),
                    (byte)(tint.B * 255)), SKBlendMode.Modulate);
                using var paint = new SKPaint
                {
                    ColorFilter = filter,
                    BlendMode = emitter.Additive ? SKBlendMode.Plus : SKBlendMode.SrcOver
                };
                // Clamped before the cast, as a value above 1 wouldn't fit into a byte. The
                // opacity is the colour's alpha times the curve.
                paint.Color = SKColors.White.WithAlpha((byte)(255 * Math.Clamp(tint.A * (emitter.AlphaOverLife?.At(t) ?? 1), 0, 1)));
                canvas.Save();
                // The y is turned round because a canvas counts downwards. The steps after this
                // apply to the picture in reverse: it is centred, scaled, flattened or stretched,
                // turned and then moved.
                canvas.Translate(x * scale, -y * scale);
                if (emitter.Facing == ParticleFacing.Movement)
                {
                    // The angle runs clockwise from straight up, and uses the same flattening of
                    // depth as the position, so the picture's head follows the visible path.
                    canvas.RotateRadians(isUpward ? MathF.Atan2(way.X, way.Z + way.Y * 0.3f) : MathF.Atan2(way.Z, way.Y + way.X * 0.3f));
                    // The stretch adds a fixed length to the size: 0.14 metres at speed 6 with
                    // 0.06 becomes 0.5 metres long.
                    canvas.Scale(1, 1 + emitter.Stretch * speed / size);
                }
                else
                    canvas.RotateDegrees(turn + spin * age);
                // Lying flat, a picture is seen from a little above, so its height is pressed to
                // about a third.
                if (emitter.Facing == ParticleFacing.Flat)
                    canvas.Scale(1, 0.36f);
                // Brings the 128 units of a picture to its size in metres times the pixels for a
                // metre.
                canvas.Scale(size * scale / 128);
                canvas.Translate(-64, -64);
                // The sprite is drawn into a layer of its own, and tint, opacity and blending
                // apply to the whole when that closes. Otherwise overlapping strokes inside one
                // picture would show through each other.
                canvas.SaveLayer(new SKRect(0, 0, 128, 128), paint);
                sprite(canvas);
                // The first Restore closes the layer and puts it on the canvas, the second undoes
                // the moves made since Save.
                canvas.Restore();
                canvas.Restore();
            }
        }
    }
}
