/*
 * Paints the game's places from flat shapes and offers them by name through `All`, `Everywhere`
 * and `Draw`. A scene method takes the `Light` of its hour from `Of`, passes its colours through
 * `At`, and paints from the back to the front: sky, hills, rows of houses, then the ground and
 * what stands on it. `Quad`, `Oval` and `Poly` do the plain shapes beneath all this. The canvas is
 * the only state that changes, so each shift, scale or clip is undone by a `Restore`. Random
 * numbers come from fixed seeds, and one draw more or less changes whatever the same generator
 * places afterwards.
 */
using System.Globalization;
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>
/// `Of` gives the night's light to any value it doesn't name, while `Sky` paints a sun for each
/// hour but `Night`. A new member therefore needs an arm in `Of` and a look at the comparisons with
/// single hours.
/// </summary>
public enum Hour { Morning, Day, Dusk, Night }

/// <summary>
/// Painted places: skies, hills, towns, parks and rooms in flat planes, each lighter the farther away. Drawn on 1920 x 1080.
/// </summary>
public static partial class Scenery
{
    /// <summary>
    /// The painting methods write 1920 and 1080 out as numbers, so another value here wouldn't
    /// rescale what they draw.
    /// </summary>
    public const int Width = 1920, Height = 1080;

    public static readonly (string Name, Action<SKCanvas> Draw)[] All =
    [
        ("Harbour", canvas => Harbour(canvas, Hour.Day)),
        ("HarbourDusk", canvas => Harbour(canvas, Hour.Dusk)),
        ("HarbourNight", canvas => Harbour(canvas, Hour.Night)),
        ("Street", canvas => Street(canvas, Hour.Day)),
        ("StreetNight", canvas => Street(canvas, Hour.Night)),
        ("Park", canvas => Park(canvas, Hour.Morning)),
        ("ParkDusk", canvas => Park(canvas, Hour.Dusk)),
        ("Classroom", canvas => Room(canvas, Hour.Day, "class")),
        ("ClassroomDusk", canvas => Room(canvas, Hour.Dusk, "class")),
        ("Cafe", canvas => Room(canvas, Hour.Morning, "cafe")),
        ("Office", canvas => Room(canvas, Hour.Day, "office")),
        ("Workshop", canvas => Room(canvas, Hour.Night, "workshop")),
    ];

    /// <summary>Also places that no story shows, but smaller pictures.</summary>
    public static (string Name, Action<SKCanvas> Draw)[] Everywhere => [.. All, .. OfStories, .. ofChases, .. ofContests];

    /// <summary>
    /// Names are compared exactly, with case. An unknown name makes `First` throw an
    /// `InvalidOperationException`; of two equal names the earlier list wins, and `All` comes
    /// first. The joined array is built anew on each call.
    /// </summary>
    public static void Draw(SKCanvas canvas, string name) => Everywhere.First(scene => scene.Name == name).Draw(canvas);

    /// <summary>
    /// `High` and `Low` are the sky's top and horizon, `Haze` is what far things fade into, `Tint`
    /// multiplies a colour, and `Dark` is how much ink is mixed in, weakened by 0.6 in `At`. By day
    /// the tint is white and `Dark` 0, so near colours stay as written; at night 0.42 * 0.6 = 0.25
    /// of the ink goes in.
    /// </summary>
    private sealed record Light(SKColor High, SKColor Low, SKColor Haze, SKColor Tint, double Dark);

    private static Light Of(Hour hour) => hour switch
    {
        Hour.Morning => new(C("8CC9DE"), C("F7EBD3"), C("DDEBE6"), C("FFF6E6"), 0),
        Hour.Day => new(C("5DB2D3"), C("DDF0EE"), C("C7E3E8"), C("FFFFFF"), 0),
        Hour.Dusk => new(C("6A5C9A"), C("F9B784"), C("EBA489"), C("FFCFAE"), 0.12),
        _ => new(C("1E2850"), C("53669E"), C("445690"), C("8FA0DC"), 0.42),
    };

    /// <summary>
    /// Six hexadecimal digits give an opaque colour, and text that isn't a colour throws. The
    /// static fields call this too, so a typing error there would stop the whole class from
    /// loading.
    /// </summary>
    private static SKColor C(string text) => SKColor.Parse(text);

    /// <summary>A colour as it looks at this hour and distance, 0 near to 1 far.</summary>
    private static SKColor At(this SKColor color, Light light, double distance = 0) =>
        color.Times(light.Tint.Red / 255.0, light.Tint.Green / 255.0, light.Tint.Blue / 255.0).Mix(Palette.Ink, light.Dark * 0.6)
        .Mix(light.Haze, distance);

    /// <summary>
    /// Fills the whole canvas, not only the part above `horizon`, so it has to be the first call of
    /// a scene. `horizon` is where the gradient reaches its lowest colour; stars, dusk sun and
    /// clouds are placed by it. `seed` decides the stars and clouds.
    /// </summary>
    private static void Sky(SKCanvas canvas, Light light, Hour hour, int seed, float horizon)
    {
        using (var all = Shapes.Path("M0 0 L1920 0 L1920 1080 L0 1080Z"))
            canvas.Fill(all,
                Shapes.Gradient(new(0, 0), new(0, horizon), light.High, light.High.Mix(light.Low, 0.55), light.Low));
        var random = new Random(seed);
        if (hour == Hour.Night)
        {
            for (var i = 0; i < 130; i++)
            {
                var size = 1 + random.NextSingle() * random.NextSingle() * 4.5f;
                Oval(canvas, random.NextSingle() * 1920, random.NextSingle() * horizon * 0.8f, size, size, C("FFF3C9")
                    .Alpha(0.35 + random.NextDouble() * 0.6));
            }
            Oval(canvas, 1450, 210, 118, 118, C("FFF3C9").Alpha(0.12));
            Oval(canvas, 1450, 210, 86, 86, C("FFF0C2"));
            // A disc in a sky colour, 34 to the right and 20 higher, covers part of the full moon
            // and leaves a crescent.
            Oval(canvas, 1484, 190, 74, 74, light.High.Mix(light.Low, 0.16));
        }
        else
        {
            // At dusk the sun stands 70 above the horizon, otherwise high up at a fixed place.
            var (x, y) = hour == Hour.Dusk ? (1260f, horizon - 70) : (1490f, 190f);
            foreach (var (radius, alpha) in new[] { (270f, 0.12), (190f, 0.2), (112f, 0.95) }) Oval(canvas, x, y, radius, radius,
                C("FFF6D8").Alpha(alpha));
            canvas.Save();
            canvas.Translate(x, y);
            for (var i = 0; i < 9; i++)
            {
                // The turns add up: nine times 40 degrees make the full circle, so the number of
                // rays and the angle have to change together.
                canvas.RotateDegrees(40);
                canvas.Fill("M-26 0 L-110 1500 L110 1500 L26 0Z", C("FFFFFF").Alpha(0.045));
            }
            canvas.Restore();
        }
        for (var i = 0; i < 7; i++)
            Cloud(canvas, random.NextSingle() * 2000 - 60, 90 + i * horizon / 9 + random.NextSingle() * 40,
                0.55f + random.NextSingle() * 0.8f, SKColors.White.Mix(light.Low, hour is Hour.Day or Hour.Morning ? 0.08 : 0.5)
                .Mix(light.High, hour == Hour.Night ? 0.5 : 0.05), random);
    }

    /// <summary>A sky all round the horizon, 2048 x 512, whose ends meet.</summary>
    public static void Panorama(SKCanvas canvas, Hour hour)
    {
        var light = Of(hour);
        using (var all = Shapes.Path("M0 0 L2048 0 L2048 512 L0 512Z"))
            canvas.Fill(all,
                Shapes.Gradient(new(0, 0), new(0, 470), light.High, light.High.Mix(light.Low, 0.5), light.Low));
        var random = new Random(7);
        if (hour == Hour.Night)
            for (var i = 0; i < 160; i++)
                Oval(canvas, random.NextSingle() * 2048, random.NextSingle() * 400, 1 + random.NextSingle(), 1 + random.NextSingle(),
                    C("FFF3C9").Alpha(0.3 + random.NextDouble() * 0.6));
        else
            foreach (var (radius, alpha) in new[] { (120f, 0.14), (80f, 0.22), (44f, 0.95) }) Oval(canvas, 1320,
                hour == Hour.Dusk ? 390 : 150, radius, radius, C("FFF6D8").Alpha(alpha));
        for (var i = 0; i < 16; i++)
        {
            float x = i * 128 + random.NextSingle() * 60, y = 150 + random.NextSingle() * 260, size = 0.3f + random.NextSingle() * 0.45f;
            // The cloud's shape gets a seed of its own, because it is painted three times and each
            // copy has to be the same. With the shared generator the copies would differ, and the
            // two ends of the picture wouldn't meet.
            var seed = random.Next();
            var color = SKColors.White.Mix(light.Low, hour is Hour.Day or Hour.Morning ? 0.08 : 0.5)
                .Mix(light.High, hour == Hour.Night ? 0.5 : 0.05);
            foreach (var turn in new[] { -2048, 0, 2048 })
            {
                // A cloud at 1980 runs over the right end at 2048; its copy at 1980 - 2048 = -68
                // brings the missing part in at the left.
                canvas.Save();
                canvas.Translate(turn, 0);
                Cloud(canvas, x, y, size, color, new Random(seed));
                canvas.Restore();
            }
        }
    }

    /// <summary>
    /// `x` is the middle and `y` lies a little above the flat underside. Takes five to seven
    /// numbers from `random`: one for the count of four to six puffs, then one for each. The sine
    /// makes the middle puffs largest, from 26 at the ends to 70, before chance and `size`. With at
    /// least four puffs, the division by `puffs - 1` never meets zero.
    /// </summary>
    private static void Cloud(SKCanvas canvas, float x, float y, float size, SKColor color, Random random)
    {
        using var builder = new SKPathBuilder();
        var puffs = 4 + random.Next(3);
        for (var i = 0; i < puffs; i++)
        {
            var t = i / (puffs - 1f);
            var radius = (26 + 44 * MathF.Sin(t * MathF.PI) + random.NextSingle() * 16) * size;
            builder.AddCircle(x + (t - 0.5f) * 250 * size, y - radius * 0.45f, radius, SKPathDirection.Clockwise);
        }
        builder.AddRoundRect(new SKRect(x - 160 * size, y - 22 * size, x + 160 * size, y + 12 * size), 17 * size, 17 * size,
            SKPathDirection.Clockwise);
        using var cloud = builder.Detach();
        canvas.Save();
        // The puffs hang lower than the bar that joins them; this clip cuts them level at its
        // lower edge.
        canvas.ClipRect(new SKRect(x - 400 * size, -500, x + 400 * size, y + 12 * size), SKClipOperation.Intersect, true);
        canvas.Fill(cloud, color);
        // Clipped to its own outline, the cloud takes the darker band only inside its shape. The
        // `Restore` lifts both clips.
        canvas.ClipPath(cloud, SKClipOperation.Intersect, true);
        canvas.Fill(FormattableString.Invariant(
            $"M{x - 400 * size} {y - 12 * size} L{x + 400 * size} {y - 12 * size} L{x + 400 * size} {y + 40} L{x - 400 * size} {y + 40}Z"),
            color.Times(0.9, 0.92, 0.97));
        canvas.Restore();
    }

    /// <summary>
    /// Fills everything from the ridge down to 1100, past the lower edge, so whatever should be
    /// seen below the hills has to be painted after them. `y` is the foot of the ridge and `height`
    /// a measure of its rise, not an exact limit.
    /// </summary>
    private static void Hills(SKCanvas canvas, float y, float height, SKColor color, int seed)
    {
        var random = new Random(seed);
        using var builder = new SKPathBuilder();
        builder.MoveTo(-20, 1100);
        builder.LineTo(-20, y);
        for (var x = -20f; x < 1960;)
        {
            var step = 200 + random.NextSingle() * 260;
            var top = y - height * (0.3f + random.NextSingle());
            // `top` is only a control point, which pulls the curve without being reached. For `y`
            // 640 and `height` 190 it lies between 583 and 393, while the points the curve passes
            // through lie between 640 and 592. The last step may end beyond 1960, outside the
            // picture.
            builder.QuadTo(x + step / 2, top, x + step, y - height * 0.25f * random.NextSingle());
            x += step;
        }
        builder.LineTo(1960, 1100);
        builder.Close();
        using var hills = builder.Detach();
        canvas.Fill(hills, color);
    }

    /// <summary>
    /// `House` picks by the length of these arrays, so one colour more or less repaints every town.
    /// `Shelf` counts on 12 colours in both together.
    /// </summary>
    private static readonly SKColor[] walls = [C("F4EBDD"), C("EFD9C0"), C("E8EDEA"), C("F2CDB7"), C("D7E4E6"), C("F6E3AE")];
    private static readonly SKColor[] roofs = [C("E8735A"), C("D9604C"), C("2E8C93"), C("F2B84B"), C("B4574F"), C("5B7FA6")];

    /// <summary>
    /// `y` is the ground and the house grows upward from it; the roof comes on top of `height`. The
    /// right 26 percent of the width are the shaded side. `random` belongs to the whole row and is
    /// read in a fixed order: wall, roof, shape of the roof, then the lit windows.
    /// </summary>
    private static void House(SKCanvas canvas, float x, float y, float width, float height, Light light, double distance, Random random,
        bool isLit)
    {
        var wall = walls[random.Next(walls.Length)].At(light, distance);
        var roof = roofs[random.Next(roofs.Length)].At(light, distance);
        // Outlines fade into the wall with distance, so that far houses look softer.
        var line = wall.Line().Mix(wall, 0.35 + distance * 0.6);
        var side = width * 0.26f;
        Quad(canvas, x, y - height, width - side, height, wall);
        Quad(canvas, x + width - side, y - height, side, height, wall.Shade());
        var style = random.Next(3);
        var ridge = 22 + width * 0.18f;
        if (style == 0)
        {
            Poly(canvas, roof, x - 6, y - height, x + width * 0.18f, y - height - ridge, x + width * 0.82f, y - height - ridge,
                x + width + 6, y - height);
            Poly(canvas, roof.Shade(), x + width - side, y - height, x + width * 0.64f, y - height - ridge, x + width * 0.82f,
                y - height - ridge, x + width + 6, y - height);
        }
        else if (style == 1)
        {
            Quad(canvas, x - 4, y - height - 12, width + 8, 14, roof);
            Quad(canvas, x + width * 0.2f, y - height - 34, width * 0.2f, 22, wall.Shade());
        }
        else
        {
            Poly(canvas, roof, x - 6, y - height, x + width / 2, y - height - ridge * 1.5f, x + width + 6, y - height);
            Poly(canvas, roof.Shade(), x + width - side, y - height, x + width / 2, y - height - ridge * 1.5f, x + width + 6, y - height);
        }
        // Windows keep to the front. A front 89 wide gives 89 / 42 = 2 columns, a height of 100
        // gives 100 / 58 = 1 row. The lower limit of 1 gives a small house a window too.
        int columns = Math.Max(1, (int)((width - side) / 42)), rows = Math.Max(1, (int)(height / 58));
        for (var row = 0; row < rows; row++)
            for (var column = 0; column < columns; column++)
            {
                var wx = x + (column + 0.5f) * (width - side) / columns - 10;
                var wy = y - height + 18 + row * (height - 16) / rows;
                // Two of three windows shine on average, in a colour that skips `At` and so isn't
                // darkened by night. Unlit houses stop at `isLit` and take no random number here,
                // so with the same seed a lit row differs from an unlit one from the second house
                // on.
                var glass = isLit && random.Next(3) > 0 ? C("FFE08A") : C("7FB4C6").At(light, distance);
                Quad(canvas, wx, wy, 20, 28, line);
                Quad(canvas, wx + 2.5f, wy + 2.5f, 15, 23, glass);
                if (!isLit)
                    Poly(canvas, glass.Lit(0.35), wx + 2.5f, wy + 16, wx + 14, wy + 2.5f, wx + 17.5f, wy + 2.5f, wx + 2.5f,
                        wy + 21);
            }
    }

    /// <summary>
    /// Sets houses side by side until one would start at `right` or beyond; the last may stick out
    /// past it by up to 173. `tall` is scaled by 0.6 to 1.3 for each house. `rise` tells how far
    /// the ground is lifted at a given `x`, and without it the row stands level.
    /// </summary>
    private static void Terrace(SKCanvas canvas, float left, float right, float baseY, float tall, Light light, double distance, int seed,
        bool isLit, Func<float, float>? rise = null)
    {
        var random = new Random(seed);
        for (var x = left; x < right;)
        {
            var width = 84 + random.Next(90);
            // The lift is taken at the middle of the house, so that each one stands level on a
            // slope.
            House(canvas, x, baseY - (rise?.Invoke(x + width / 2f) ?? 0), width, tall * (0.6f + random.NextSingle() * 0.7f), light,
                distance, random, isLit);
            // The step is between 6 less and 15 more than the width, so houses may overlap
            // slightly or leave a gap. It is at least 78, so the loop ends.
            x += width + random.Next(-6, 16);
        }
    }

    /// <summary>
    /// `y` is the foot of the trunk. The crown is painted three times: a shaded copy set 9 to the
    /// right and below, the leaves, then small highlights at the upper left and right.
    /// </summary>
    private static void Tree(SKCanvas canvas, float x, float y, float size, SKColor leaf, Light light)
    {
        var trunk = Palette.Cocoa.At(light);
        Poly(canvas, trunk, x - 11 * size, y, x - 7 * size, y - 120 * size, x + 7 * size, y - 120 * size, x + 12 * size, y);
        var color = leaf.At(light);
        foreach (var (dx, dy, radius) in new[] { (-46f, -130f, 46f), (46f, -136f, 48f), (0f, -176f, 62f), (-24f, -146f, 50f),
            (24f, -128f, 46f) })
            Oval(canvas, x + (dx + 9) * size, y + (dy + 9) * size, radius * size, radius * size * 0.94f, color.Shade());
        foreach (var (dx, dy, radius) in new[] { (-46f, -134f, 42f), (38f, -142f, 42f), (-4f, -182f, 56f), (-22f, -150f, 46f) })
            Oval(canvas, x + dx * size, y + dy * size, radius * size, radius * size * 0.94f, color);
        foreach (var (dx, dy, radius) in new[] { (-20f, -200f, 22f), (-56f, -146f, 14f), (24f, -158f, 13f) })
            Oval(canvas, x + dx * size, y + dy * size, radius * size, radius * size * 0.7f, color.Lit(0.22));
    }

    /// <summary>
    /// The shaded pass comes first and the bright one is shifted up and to the left, which leaves a
    /// dark lower rim. The flowers take 18 numbers from the caller's `random`.
    /// </summary>
    private static void Bush(SKCanvas canvas, float x, float y, float size, SKColor leaf, SKColor flower, Light light, Random random)
    {
        for (var pass = 0; pass < 2; pass++)
            for (var i = 0; i < 6; i++)
                Oval(canvas, x + (i - 2.5f) * 44 * size - pass * 6, y - (i % 2 == 0 ? 26 : 42) * size - pass * 8, 42 * size, 40 * size,
                    pass == 0 ? leaf.At(light).Shade() : leaf.At(light));
        for (var i = 0; i < 9; i++)
        {
            float fx = x + (random.NextSingle() - 0.5f) * 230 * size, fy = y - (12 + random.NextSingle() * 62) * size;
            Oval(canvas, fx, fy, 8 * size, 7 * size, flower.At(light));
            Oval(canvas, fx, fy, 3 * size, 3 * size, Palette.Sun.Lit(0.4));
        }
    }

    private static void Harbour(SKCanvas canvas, Hour hour)
    {
        var light = Of(hour);
        // `Sea`, the two bushes and the gulls read this one generator in turn, so their order is
        // part of the picture.
        var random = new Random(5);
        Town(canvas, hour);
        Sea(canvas, light, random);
        // Quay with bollards, lamps and flowers.
        Poly(canvas, C("E9DDC6").At(light), 0, 1080, 0, 930, 1920, 972, 1920, 1080);
        Poly(canvas, C("B9A88E").At(light), 0, 930, 1920, 972, 1920, 990, 0, 950);
        for (var i = 0; i < 14; i++)
            Poly(canvas, C("D9CBB0").At(light), i * 150f, 1080, i * 150 + 42f, 952 + i * 3.3f, i * 150 + 47f, 952 + i * 3.3f, i * 150 + 7f,
                1080);
        Bush(canvas, 150, 1090, 1.25f, C("6FAF7E"), Palette.Coral, light, random);
        Bush(canvas, 1790, 1100, 1.35f, C("6FAF7E"), Palette.White, light, random);
        for (var i = 0; i < 6; i++)
            Gull(canvas, 880 + i * 92 + random.Next(40), 210 + random.Next(170), 0.6f + random.NextSingle() * 0.7f, light);
    }

    /// <summary>Belltide as one sees it from the water.</summary>
    private static void Town(SKCanvas canvas, Hour hour)
    {
        var light = Of(hour);
        var isLit = hour is Hour.Night or Hour.Dusk;
        Sky(canvas, light, hour, 4, 640);
        Hills(canvas, 640, 190, C("8DB8C4").At(light, 0.5), 8);
        Hills(canvas, 660, 120, C("7FB3A4").At(light, 0.3), 12);
        // The town climbs a hill on the left; the bell tower stands on top.
        float Rise(float x) => 250 * MathF.Exp(-MathF.Pow((x - 560) / 330, 2));
        Poly(canvas, C("8FC0A0").At(light, 0.12), 0, 760, 0, 620, 220, 560, 420, 432, 560, 392, 700, 430, 900, 560, 1180, 640, 1300, 760);
        // The three rows come nearer as their distance falls from 0.3 to 0.04, and each follows
        // less of the hill. At 560, where `Rise` gives 250, they are lifted by 230, 150 and 55.
        // The tower goes between the first two rows, so houses can stand before its foot.
        Terrace(canvas, 60, 1000, 610, 86, light, 0.3, 21, isLit, x => Rise(x) * 0.92f);
        Tower(canvas, 560, 400, light);
        Terrace(canvas, -20, 1090, 670, 96, light, 0.18, 22, isLit, x => Rise(x) * 0.6f);
        Terrace(canvas, -40, 1150, 742, 112, light, 0.04, 24, isLit, x => Rise(x) * 0.22f);
    }

    /// <summary>With the sun's path, and ships.</summary>
    private static void Sea(SKCanvas canvas, Light light, Random random)
    {
        using (var sea = Shapes.Path("M0 742 L1920 700 L1920 1080 L0 1080Z"))
            canvas.Fill(sea,
                Shapes.Gradient(new(0, 720), new(0, 1040), C("63B9C4").At(light, 0.22), C("2E8C93").At(light), C("24707F").At(light)));
        for (var i = 0; i < 95; i++)
        {
            // Squared, `depth` gathers the waves near the horizon, where they are also shorter and
            // thinner. The order of the draws matters: first `depth`, then `x`.
            var depth = random.NextSingle();
            float y = 735 + depth * depth * 330, width = 24 + depth * 150, x = random.NextSingle() * 2000 - 40;
            // Waves that start within 240 of 1420 are brighter, 0.46 instead of 0.16, which makes
            // the sun's path.
            Widgets.Box(canvas, x, y, width, 2.5f + depth * 4, 3, SKColors.White.Mix(light.Low, 0.3)
                .Alpha(0.16 + (MathF.Abs(x - 1420) < 240 ? 0.3 : 0)));
        }
        Ship(canvas, 1500, 800, 1.15f, light);
        Ship(canvas, 1130, 762, 0.5f, light);
    }

    /// <summary>At night it shines by its lanterns, so it is dark without them.</summary>
    private static void Tower(SKCanvas canvas, float x, float y, Light light, bool isDark = false)
    {
        // 1.1 * 0.6 mixes 0.66 ink into each colour. The light is replaced before the first colour
        // is taken from it, and only as a copy, so the caller's stays as it was.
        if (isDark)
            light = light with { Dark = 1.1 };
        var wall = C("F7EFE2").At(light, 0.1);
        var line = wall.Line();
        Quad(canvas, x - 47, y - 170, 94, 190, line);
        Quad(canvas, x - 43, y - 168, 60, 188, wall);
        Quad(canvas, x + 13, y - 168, 30, 188, wall.Shade());
        Quad(canvas, x - 56, y - 186, 112, 20, C("2E8C93").At(light, 0.1));
        Quad(canvas, x - 40, y - 262, 12, 78, wall);
        Quad(canvas, x - 6, y - 262, 12, 78, wall);
        Quad(canvas, x + 28, y - 262, 12, 78, wall.Shade());
        var gold = Palette.Sun.At(light);
        // The same bell, a little larger and darker, goes behind the golden one and shows as its
        // outline.
        Poly(canvas, gold.Line(), x - 32, y - 196, x - 22, y - 246, x, y - 258, x + 22, y - 246, x + 32, y - 196);
        Poly(canvas, gold, x - 26, y - 200, x - 18, y - 244, x, y - 252, x + 18, y - 244, x + 26, y - 200);
        Poly(canvas, gold.Shade(), x + 4, y - 200, x + 4, y - 250, x + 18, y - 244, x + 26, y - 200);
        Oval(canvas, x, y - 194, 8, 8, gold.Line());
        var roof = C("E8735A").At(light, 0.06);
        Poly(canvas, roof, x - 54, y - 260, x, y - 344, x + 54, y - 260);
        Poly(canvas, roof.Shade(), x + 10, y - 260, x, y - 344, x + 54, y - 260);
        Oval(canvas, x, y - 350, 9, 9, gold);
        Oval(canvas, x, y - 116, 30, 30, line);
        // The clock's face is plain white and skips `At`, so it seems to shine at night, unless
        // the tower is dark.
        Oval(canvas, x, y - 116, 25, 25, isDark ? wall.Lit(0.12) : SKColors.White);
        canvas.Stroke(FormattableString.Invariant($"M{x} {y - 134} L{x} {y - 116} L{x + 12} {y - 108}"), Palette.Ink, 4);
    }

    /// <summary>
    /// Drawn around the foot of the mast, a little above the water, and scaled with its outlines.
    /// The foam is painted after `Restore`, in the canvas's own coordinates, so it multiplies by
    /// `size` itself.
    /// </summary>
    private static void Ship(SKCanvas canvas, float x, float y, float size, Light light)
    {
        canvas.Save();
        canvas.Translate(x, y);
        canvas.Scale(size);
        canvas.Shape("M-8 -190 L-8 -30 L-110 -30 C-80 -90 -50 -150 -8 -190Z", Palette.White.At(light), 4, 10);
        canvas.Shape("M6 -170 C50 -130 70 -80 74 -36 L6 -36Z", C("F3C7B5").At(light), 4, 10);
        canvas.Stroke("M0 -206 L0 -10", Palette.Cocoa.At(light), 7);
        canvas.Shape("M0 -208 L44 -196 L0 -184Z", Palette.Coral.At(light), 3, 3);
        canvas.Shape("M-130 -20 L126 -20 C112 20 90 34 66 34 L-78 34 C-104 34 -122 12 -130 -20Z", Palette.Navy.At(light), 4, 12);
        canvas.Stroke("M-122 -6 L118 -6", Palette.Sun.At(light), 6);
        canvas.Restore();
        Widgets.Box(canvas, x - 130 * size, y + 32 * size, 250 * size, 8 * size, 4 * size, SKColors.White.Alpha(0.5));
    }

    /// <summary>
    /// `x` and `y` are where the wings meet, and the span is 60 times `size`. The text is joined
    /// from two interpolated strings, which `string.Create` takes but `FormattableString.Invariant`
    /// can't; the culture keeps decimal points in the path.
    /// </summary>
    private static void Gull(SKCanvas canvas, float x, float y, float size, Light light) =>
        canvas.Stroke(string.Create(CultureInfo.InvariantCulture,
            $"M{x - 30 * size} {y - 8 * size} C{x - 18 * size} {y - 20 * size} {x - 6 * size} {y - 14 * size} {x} {y} "
            + $"C{x + 6 * size} {y - 14 * size} {x + 18 * size} {y - 20 * size} {x + 30 * size} {y - 8 * size}"),
            SKColors.White.At(light), 5 * size);

    /// <summary>`isOut`: no lamp and no window shines.</summary>
    private static void Street(SKCanvas canvas, Hour hour, bool isBelow = false, bool isOut = false)
    {
        // Below water only the colours and the sky change. `hour` still decides whether windows
        // and lamps shine and whether the tower is dark, so the caller has to choose it there too.
        var light = isBelow ? below : Of(hour);
        var isLit = hour == Hour.Night && !isOut;
        if (isBelow)
            Deep(canvas, 9);
        else
            Sky(canvas, light, hour, 9, 620);
        Hills(canvas, 640, 150, C("8DB8C4").At(light, 0.45), 3);
        Terrace(canvas, 620, 1300, 690, 190, light, 0.42, 31, isLit);
        Tower(canvas, 960, 692, light, isDark: hour == Hour.Night);
        Terrace(canvas, 300, 800, 720, 260, light, 0.22, 32, isLit);
        Terrace(canvas, 1130, 1640, 720, 260, light, 0.22, 33, isLit);
        canvas.Save();
        canvas.Translate(0, 800);
        // The nearest houses are enlarged with their windows and outlines, not just built taller.
        // The shift puts their ground at 800, and the start at -30 lands at -57, past the left
        // edge.
        canvas.Scale(1.9f);
        Terrace(canvas, -30, 210, 0, 260, light, 0.05, 34, isLit);
        Terrace(canvas, 820, 1040, 0, 260, light, 0.05, 37, isLit);
        canvas.Restore();
        Poly(canvas, C("E6DCC8").At(light), 0, 1080, 0, 800, 700, 712, 1220, 712, 1920, 800, 1920, 1080);
        Poly(canvas, C("A9B4BE").At(light), 180, 1080, 830, 712, 1090, 712, 1740, 1080);
        for (var i = 0; i < 6; i++)
        {
            // Dashes of the middle line shrink toward the far edge at 712. The first runs from
            // 1080 to 712 + 368 * 0.77 = 995 and the second starts at 940. The exponent `i + 0.55`
            // ends each dash a little past half of the way to the next.
            float near = MathF.Pow(0.62f, i), far = MathF.Pow(0.62f, i + 0.55f);
            Poly(canvas, Palette.White.At(light).Alpha(0.85), 960 - 26 * near, 712 + 368 * near, 960 + 26 * near, 712 + 368 * near,
                960 + 26 * far, 712 + 368 * far, 960 - 26 * far, 712 + 368 * far);
        }
        foreach (var (x, y, size) in new[] { (640f, 760f, 0.55f), (1280f, 760f, 0.55f), (400f, 850f, 0.95f), (1530f, 850f, 0.95f) })
        {
            Tree(canvas, x, y, size, C("86BE8C"), light);
            Widgets.Box(canvas, x - 44 * size, y - 6 * size, 88 * size, 18 * size, 6, C("C97F5F").At(light));
        }
        foreach (var x in new[] { 120f, 1810f })
        {
            canvas.Stroke(FormattableString.Invariant($"M{x} 960 L{x} 560"), Palette.Navy.At(light), 12);
            canvas.Stroke(FormattableString.Invariant($"M{x - 46} 590 L{x + 46} 590"), Palette.Navy.At(light), 9);
            foreach (var side in new[] { -46f, 46f })
            {
                if (isLit)
                    Oval(canvas, x + side, 622, 90, 90, C("FFE9A8").Alpha(0.16));
                // Three cases: lit glass is warm and untouched by the night, lamps that are out
                // darken like anything else, and by day the glass is plain white.
                Oval(canvas, x + side, 616, 23, 26, isLit ? C("FFF0B8") : isOut ? Palette.White.At(light) : Palette.White);
            }
        }
    }

    private static void Park(SKCanvas canvas, Hour hour)
    {
        var light = Of(hour);
        Sky(canvas, light, hour, 14, 640);
        Hills(canvas, 620, 200, C("8DB8C4").At(light, 0.5), 6);
        Terrace(canvas, 1060, 1740, 650, 110, light, 0.42, 41, hour == Hour.Dusk);
        Hills(canvas, 690, 120, C("8CC596").At(light, 0.18), 7);
        var random = new Random(17);
        for (var i = 0; i < 12; i++)
            Tree(canvas, i * 172 + random.Next(70) - 20, 730 + random.Next(34), 0.62f + random.NextSingle() * 0.35f,
                i % 4 == 2 ? C("F0B0B4") : C("74B384"), light);
        // The lawn comes after the row of trees. Its edge rises to about 711 in the middle and so
        // covers the feet there, which stand between 730 and 763.
        using (var lawn = Shapes.Path("M0 740 C500 700 1400 700 1920 748 L1920 1080 L0 1080Z"))
            canvas.Fill(lawn,
                Shapes.Gradient(new(0, 720), new(0, 1080), C("A7D39B").At(light), C("79B987").At(light)));
        using (var path = Shapes.Path("M760 1080 C820 960 1120 900 1010 820 C940 770 1010 736 1060 722 L1112 722 "
            + "C1080 744 1050 768 1120 812 C1260 900 1220 980 1240 1080Z"))
            canvas.Fill(path, C("EFE2C4").At(light));
        for (var i = 0; i < 60; i++)
        {
            float x = random.NextSingle() * 1920, y = 780 + random.NextSingle() * 300;
            canvas.Stroke(FormattableString.Invariant($"M{x - 8} {y - 14} L{x} {y} L{x + 7} {y - 17}"), C("5E9F72").At(light).Alpha(0.7),
                3.4f);
        }
        Tree(canvas, 210, 960, 2.1f, C("74B384"), light);
        Tree(canvas, 1740, 950, 1.9f, C("F0A9B0"), light);
        var wood = C("C98A5A").At(light);
        foreach (var y in new[] { 800f, 826f, 864f })
        {
            Widgets.Box(canvas, 470, y, 330, 18, 6, wood.Line());
            Widgets.Box(canvas, 473, y + 3, 324, 11, 5, wood);
        }
        foreach (var x in new[] { 500f, 756f })
            Quad(canvas, x, 800, 14, 118, Palette.Slate.At(light));
        Bush(canvas, 130, 1110, 1.5f, C("66A878"), Palette.Rose, light, random);
        Bush(canvas, 1830, 1110, 1.5f, C("66A878"), Palette.Sun, light, random);
    }

    /// <summary>
    /// The two switches on `kind` have different fallbacks: "class" gets its colours from the first
    /// one's last arm, and "workshop" its furniture from the second one's `default`. A new kind
    /// needs an arm in both, or it mixes the two rooms.
    /// </summary>
    private static void Room(SKCanvas canvas, Hour hour, string kind)
    {
        var light = Of(hour);
        var (wall, floor, trim) = kind switch
        {
            "cafe" => (C("F5DFC4"), C("B97D55"), C("2E8C93")),
            "office" => (C("DCE8E6"), C("C9B08E"), C("2F4672")),
            "workshop" => (C("B7C3CC"), C("7F8CA0"), C("E8735A")),
            _ => (C("F4ECDC"), C("D3A877"), C("7FB38A")),
        };
        if (hour == Hour.Night)
            wall = wall.Mix(Palette.Sun, 0.1);
        // Indoors the hour counts less: 0.3 of its darkness and half of its tint. The view through
        // the windows keeps the full `light`.
        var inner = light with { Dark = light.Dark * 0.3, Tint = light.Tint.Mix(SKColors.White, 0.5) };
        Quad(canvas, 0, 0, 1920, 1080, wall.At(inner));
        Quad(canvas, 0, 560, 1920, 240, wall.At(inner).Mix(trim, 0.28));
        Quad(canvas, 0, 552, 1920, 12, trim.At(inner));
        // Three tall windows show the town.
        for (var i = 0; i < 3; i++)
        {
            var x = 690 + i * 390f;
            Widgets.Box(canvas, x - 14, 96, 348, 448, 14, Palette.Cocoa.At(inner));
            canvas.Save();
            // The clip is set before the shift and the scale, so its numbers are those of the
            // wall. The inner `Restore` ends only the scaling, so the gleam on the glass is still
            // clipped; the outer one lifts the clip for the frame.
            canvas.ClipRect(new SKRect(x, 110, x + 320, 530));
            canvas.Save();
            canvas.Translate(x - 60 - i * 40, 60);
            // At this scale the houses' ground at 770 lands at 60 + 770 * 0.62 = 537, just below
            // the opening's edge at 530, so their feet stay hidden.
            canvas.Scale(0.62f);
            Sky(canvas, light, hour, 40 + i, 640);
            Hills(canvas, 600, 160, C("8DB8C4").At(light, 0.4), i + 2);
            Terrace(canvas, 0, 900, 770, 150, light, 0.2, 50 + i, hour is Hour.Night or Hour.Dusk);
            canvas.Restore();
            Poly(canvas, SKColors.White.Alpha(0.14), x + 30, 530, x + 210, 110, x + 280, 110, x + 100, 530);
            canvas.Restore();
            Quad(canvas, x + 154, 110, 12, 420, Palette.Cocoa.At(inner).Lit(0.12));
            Quad(canvas, x, 300, 320, 10, Palette.Cocoa.At(inner).Lit(0.12));
            if (kind is "class" or "cafe")
                foreach (var side in new[] { 0, 1 })
                    canvas.Shape(side == 0
                        ? FormattableString.Invariant(
                            $"M{x - 30} 84 L{x + 76} 84 C{x + 70} 260 {x + 30} 380 {x - 6} 420 C{x + 10} 480 {x + 6} 540 {x + 2} 570 L{x - 34} 570Z")
                        : FormattableString.Invariant(
                            $"M{x + 350} 84 L{x + 244} 84 C{x + 250} 260 {x + 290} 380 {x + 326} 420 C{x + 310} 480 {x + 314} 540 {x + 318} 570 L{x + 354} 570Z"),
                        (kind == "cafe" ? Palette.Coral : C("BFE0D2")).At(inner), 3.5f, 12);
        }
        Quad(canvas, 0, 800, 1920, 280, floor.At(inner));
        Quad(canvas, 0, 790, 1920, 16, floor.At(inner).Line());
        // The lines between the boards are 190 apart at the wall and 330 at the lower edge, which
        // gives the floor its depth.
        for (var i = -6; i < 16; i++)
            Poly(canvas, floor.At(inner).Shade().Alpha(0.55), 960 + (i - 5) * 190f, 806, 964 + (i - 5) * 190f, 806, 976 + (i - 5) * 330f,
                1080, 966 + (i - 5) * 330f, 1080);
        for (var i = 0; i < 3; i++)
            Poly(canvas, SKColors.White.Alpha(hour == Hour.Night ? 0.04 : 0.17), 660 + i * 390f, 806, 900 + i * 390f, 806, 760 + i * 440f,
                1080, 440 + i * 440f, 1080);
        switch (kind)
        {
            case "class":
                Widgets.Box(canvas, 60, 170, 540, 320, 10, Palette.Cocoa.At(inner));
                Widgets.Box(canvas, 76, 186, 508, 288, 4, C("3C7568").At(inner));
                canvas.Stroke("M120 250 C180 230 240 270 300 244 M120 300 L330 300 M120 340 L280 340", SKColors.White.Alpha(0.7), 5);
                canvas.Stroke("O 470 320 56 56 M470 264 L470 376 M414 320 L526 320", C("F7E3A0").Alpha(0.8), 5);
                for (var i = 0; i < 4; i++)
                    Desk(canvas, 250 + i * 470, 905, inner);
                break;
            case "cafe":
                Shelf(canvas, 80, 200, inner, 5);
                for (var i = 0; i < 3; i++)
                    Table(canvas, 330 + i * 640, 930, inner);
                for (var i = 0; i < 5; i++)
                {
                    // Whole positive numbers have no decimal sign, so these texts need no
                    // invariant culture.
                    canvas.Stroke($"M{240 + i * 380} 0 L{240 + i * 380} 66", Palette.Ink, 5);
                    Oval(canvas, 240 + i * 380, 104, 84, 84, C("FFE9A8").Alpha(0.22));
                    canvas.Shape($"M{205 + i * 380} 104 C{210 + i * 380} 50 {270 + i * 380} 50 {275 + i * 380} 104Z",
                        Palette.Teal.At(inner), 4, 8);
                }
                break;
            case "office":
                Shelf(canvas, 80, 170, inner, 9);
                canvas.Shape("M330 770 L1240 770 L1290 840 L280 840Z", C("C98A5A").At(inner).Lit(0.15), 5, 0);
                canvas.Shape("M300 840 L1270 840 L1270 1080 L300 1080Z", C("C98A5A").At(inner), 5, 22);
                canvas.Shape("M560 640 L800 640 L810 780 L550 780Z", Palette.Navy.At(inner), 5, 10);
                canvas.Shape("R 930 730 120 54 8", Palette.White.At(inner), 4, 6);
                canvas.Shape("M1110 700 L1160 700 L1154 772 L1116 772Z", Palette.Coral.At(inner), 4, 6);
                break;
            default:
                Shelf(canvas, 80, 170, inner, 13);
                // The middle piece starts 50 higher and is 50 taller, so all three end at 1010.
                for (var i = 0; i < 3; i++)
                    canvas.Shape($"R {360 + i * 520} {760 - i % 2 * 50} 300 {250 + i % 2 * 50} 14", (i == 1 ? Palette.Coral : Palette.Slate)
                        .At(inner), 5, 24);
                for (var i = 0; i < 3; i++)
                    canvas.Stroke($"M{400 + i * 520} {800 - i % 2 * 50} L{620 + i * 520} {800 - i % 2 * 50}", Palette.White.Alpha(0.6), 8);
                break;
        }
    }

    /// <summary>
    /// `x` is the middle, and `y` lies just above the front edge of the top. The legs come first so
    /// that the board covers their upper ends.
    /// </summary>
    private static void Desk(SKCanvas canvas, float x, float y, Light light)
    {
        var wood = C("E3B27A").At(light);
        foreach (var leg in new[] { -120f, 108f })
            Quad(canvas, x + leg, y, 13, 150, Palette.Slate.At(light));
        canvas.Shape(FormattableString.Invariant($"M{x - 130} {y - 34} L{x + 130} {y - 34} L{x + 152} {y + 6} L{x - 152} {y + 6}Z"),
            wood.Lit(0.2), 4, 0);
        canvas.Shape(FormattableString.Invariant($"R {x - 152} {y + 6} 304 26 4"), wood, 4, 5);
        canvas.Shape(FormattableString.Invariant($"M{x - 60} {y - 26} L{x + 10} {y - 26} L{x + 14} {y - 6} L{x - 66} {y - 6}Z"),
            Palette.White.At(light), 3, 3);
    }

    private static void Table(SKCanvas canvas, float x, float y, Light light)
    {
        Quad(canvas, x - 9, y, 18, 150, Palette.Cocoa.At(light));
        canvas.Shape(FormattableString.Invariant($"O {x} {y} 180 34"), Palette.White.At(light), 5, 8);
        canvas.Shape(FormattableString.Invariant($"M{x - 50} {y - 52} L{x + 6} {y - 52} L{x} {y - 8} L{x - 44} {y - 8}Z"),
            Palette.Coral.At(light), 4, 6);
        canvas.Shape(FormattableString.Invariant($"M{x + 50} {y - 36} L{x + 110} {y - 50} L{x + 116} {y - 6} L{x + 50} {y - 6}Z"),
            Palette.Sun.At(light).Lit(0.3), 4, 6);
    }

    /// <summary>
    /// `x` and `y` are the upper left corner of a case 500 wide and 620 high. The four boards lie
    /// 150 apart, and books are at most 107 tall, so none reaches the board above.
    /// </summary>
    private static void Shelf(SKCanvas canvas, float x, float y, Light light, int seed)
    {
        var wood = C("A9714A").At(light);
        var random = new Random(seed);
        Widgets.Box(canvas, x, y, 500, 620, 10, wood.Line());
        Widgets.Box(canvas, x + 6, y + 6, 488, 608, 7, wood.Shade());
        for (var row = 0; row < 4; row++)
        {
            var bottom = y + 150 + row * 150;
            // The last book starts before 440 and is at most 43 wide, so it ends within 483,
            // inside the frame.
            for (var left = x + 24; left < x + 440;)
            {
                var width = 18 + random.Next(26);
                var height = 62 + random.Next(46);
                var color = roofs.Concat(walls).ElementAt(random.Next(12)).At(light);
                // One place in seven stays empty on average. Width, height and colour are drawn
                // before, and `left` moves on all the same, so a gap is as wide as the book would
                // have been.
                if (random.Next(7) > 0)
                {
                    Widgets.Box(canvas, left, bottom - height, width, height, 3, color.Line());
                    Widgets.Box(canvas, left + 2.5f, bottom - height + 2.5f, width - 5, height - 2.5f, 2, color);
                }
                left += width + 2;
            }
            Quad(canvas, x + 6, bottom, 488, 14, wood.Lit(0.1));
        }
    }

    private static void Quad(SKCanvas canvas, float x, float y, float width, float height, SKColor color)
    {
        using var paint = new SKPaint { IsAntialias = true, Color = color };
        canvas.DrawRect(x, y, width, height, paint);
    }

    /// <summary>
    /// `x` and `y` are the centre, and `width` and `height` are radii, as `DrawOval` takes them: 86
    /// gives a disc 172 across.
    /// </summary>
    private static void Oval(SKCanvas canvas, float x, float y, float width, float height, SKColor color)
    {
        using var paint = new SKPaint { IsAntialias = true, Color = color };
        canvas.DrawOval(x, y, width, height, paint);
    }

    /// <summary>
    /// `points` holds x and y in turn. It needs an even number of values and at least one pair, or
    /// the indexing throws; only from three pairs on is there an area to fill. The outline is
    /// closed here, so callers don't repeat the first point.
    /// </summary>
    private static void Poly(SKCanvas canvas, SKColor color, params ReadOnlySpan<float> points)
    {
        using var builder = new SKPathBuilder();
        builder.MoveTo(points[0], points[1]);
        for (var i = 2; i < points.Length; i += 2)
            builder.LineTo(points[i], points[i + 1]);
        builder.Close();
        using var path = builder.Detach();
        canvas.Fill(path, color);
    }
}
