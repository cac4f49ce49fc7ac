/*
 * Draws the ground pictures and sky panoramas in code and hands them, with the sky materials and
 * one water material, to an Output. Write is the way in: it walks the table All, whose entries
 * pair a name and a width in metres with a drawing method, then walks Skies, which share the one
 * method Sky. The drawing methods build on a few helpers: Around repeats a shape across the
 * picture's borders so that tiles join without a seam, Patches scatters ovals, Stones lays a grid
 * and Ripples adds light. Chance comes from Chance(), a hash of grid positions, or from Random
 * with a fixed seed, so repeated runs draw the same shapes.
 */
using System.Numerics;
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>Pictures that lie side by side over the grounds, each for `Metres` of it, and the skies above them.</summary>
public static class Surfaces
{
    private const int Size = 512;

    /// <summary>
    /// Six hex digits give an opaque colour; text that cannot be read as a colour throws when the
    /// drawing or field that uses it runs.
    /// </summary>
    private static SKColor C(string text) => SKColor.Parse(text);

    /// <summary>A number for a place, always the same.</summary>
    internal static float Chance(int x, int y, int salt = 0)
    {
        // Mixes the inputs by multiplying with large odd numbers and letting the products wrap
        // round, so negative places work too. The salt gives one place several unrelated numbers.
        // Place (0, 0) with salt 0 stays 0 through all the steps.
        var bits = (uint)(x * 374761393 + y * 668265263 + salt * 974634777);
        bits = (bits ^ bits >> 13) * 1274126177;
        // Keeps 16 bits, so the result runs from 0 to 65535/65536 and never reaches 1. Callers
        // rely on this when they multiply by an array's length and cut to int: with 5 colours the
        // highest index is 4.
        return ((bits ^ bits >> 16) & 0xFFFF) / 65536f;
    }

    /// <summary>
    /// The name becomes part of the output's name in Write and is the key for MetresOf and
    /// PlainColor, so a rename has to be made in PlainColor as well. The methods are only referred
    /// to here and run when Write calls them.
    /// </summary>
    public static readonly (string Name, float Metres, Action<SKCanvas> Draw)[] All =
    [
        ("Road", 6, Road), ("Paving", 3, Paving), ("Quay", 6, Quay), ("Grass", 6, Grass), ("Path", 5, Path), ("Water", 9, Water),
        ("Planks", 3, Planks), ("Mud", 6, Mud), ("Coffers", 6, Coffers), ("Plates", 6, Plates), ("Tiles", 4, Tiles), ("Clouds", 34, Clouds),
        ("Flood", 9, Flood),
    ];

    /// <summary>
    /// One flat colour to stand for a whole picture. An unknown name does not fail but gets the
    /// last colour, which is also the way "Planks" gets its own: it has no line here.
    /// </summary>
    public static SKColor PlainColor(string name) => name switch
    {
        "Road" => C("B1B3BF"),
        "Paving" => C("E4D7C2"),
        "Quay" => C("DDD7CD"),
        "Grass" => C("93CC84"),
        "Path" => C("EBDCBC"),
        "Water" => C("56B7C6"),
        "Mud" => C("BCA79B"),
        "Coffers" => C("CFE3DC"),
        "Plates" => C("A9B6E4"),
        "Tiles" => C("DE9480"),
        "Clouds" => C("F6C9C4"),
        "Flood" => C("8CC9CB"),
        _ => C("C9935F"),
    };

    /// <summary>
    /// Unlike PlainColor, this throws an InvalidOperationException when no surface has the name.
    /// </summary>
    public static float MetresOf(string name) => All.First(surface => surface.Name == name).Metres;

    public static void Write(Output output)
    {
        foreach (var (name, _, draw) in All)
            output.Add("Ground/" + name, "tile", Shapes.Picture(Size, Size, draw));
        foreach (var sky in Skies)
        {
            // The picture's name is written out three times, here, as mainTexture and as the last
            // argument below, and the three must stay alike.
            output.Add($"Sky/{sky.Name}_Picture", "tile", Shapes.Picture(2048, 512, canvas => Sky(canvas, sky)));
            output.Text("Sky/" + sky.Name, "data",
                $$"""
                { "kind": "Material", "name": "{{sky.Name}}", "shader": "copy", "mainTexture": "Sky/{{sky.Name}}_Picture",
                  "floats": { "_Drift": 0.0015 } }
                """,
                $"Sky/{sky.Name}_Picture");
        }
        output.Text("Ground/Water_Material", "data",
            """{ "kind": "Material", "name": "Water", "shader": "water" }""");
    }

    /// <summary>What reaches over an edge comes in again at the other one.</summary>
    private static void Around(SKCanvas canvas, Action draw, float width = Size, float height = Size)
    {
        // Draws the shape nine times, once in place and once for each neighbouring tile. An oval
        // at x = 505 that reaches 20 to the right is drawn again at x = -7 and fills the left
        // border. One ring of neighbours is enough while a shape reaches less than one tile beyond
        // the border.
        for (var x = -1; x <= 1; x++)
            for (var y = -1; y <= 1; y++)
            {
                canvas.Save();
                canvas.Translate(x * width, y * height);
                // The action runs nine times, so random numbers must be drawn before it and not
                // inside, or the copies would differ and the seam would show. It may move or turn
                // the canvas freely, since Restore undoes that before the next copy.
                draw();
                canvas.Restore();
            }
    }

    private static void Patches(SKCanvas canvas, Random random, int count, float size, SKColor[] colors, double alpha)
    {
        for (var i = 0; i < count; i++)
        {
            // The order of these draws is part of the picture: one more or one fewer shifts
            // everything that later comes from the same Random. Width and height are radii, 0.5 to
            // 1.5 and 0.35 to 0.95 times the size. Half a turn covers every direction, as an oval
            // looks the same after 180 degrees.
            float x = random.NextSingle() * Size, y = random.NextSingle() * Size, width = size * (0.5f + random.NextSingle()),
                height = size * (0.35f + random.NextSingle() * 0.6f), turn = random.NextSingle() * 180;
            var color = colors[random.Next(colors.Length)].Alpha(alpha);
            Around(canvas, () =>
            {
                canvas.Translate(x, y);
                canvas.RotateDegrees(turn);
                using var paint = new SKPaint { IsAntialias = true, Color = color };
                canvas.DrawOval(0, 0, width, height, paint);
            });
        }
    }

    private static void Road(SKCanvas canvas)
    {
        canvas.Clear(C("B1B3BF"));
        // Both layers draw from one Random, so a change to the first layer's count also moves the
        // specks of the second.
        var random = new Random(1);
        Patches(canvas, random, 14, 90, [C("BCBDC7"), C("A3A6B6"), C("B9B5BD")], 0.35);
        Patches(canvas, random, 900, 2.2f, [C("CACAD2"), C("9497A8"), C("D8D6DA")], 0.5);
        foreach (var (x, y, bend) in new[] { (90f, 60f, 40f), (330f, 260f, -50f), (200f, 420f, 30f) })
            Around(canvas, () => canvas.Stroke(
                FormattableString.Invariant($"M{x} {y} q 30 {bend} 62 {bend / 2} q 22 {-bend / 2} 48 {bend / 3} l 26 {bend / 2}"),
                C("8E90A3").Alpha(0.55), 2.4f));
    }

    private static void Stones(SKCanvas canvas, int across, int down, SKColor joint, SKColor[] stones, float gap, float round,
        bool isShifted)
    {
        canvas.Clear(joint);
        float width = (float)Size / across, height = (float)Size / down;
        for (var row = 0; row < down; row++)
            for (var column = 0; column < across; column++)
            {
                var color = stones[(int)(Chance(column, row) * stones.Length)];
                // Every second row moves by half a stone, so its last stone crosses the right
                // border. With 6 across a stone is 85.3 wide: the last one starts at 469.3, ends
                // at 554.7, and Around brings the 42.7 beyond the border in at the left.
                var x = column * width + (isShifted && row % 2 == 1 ? width / 2 : 0);
                Around(canvas, () =>
                {
                    using var paint = new SKPaint { IsAntialias = true, Color = color };
                    // The gap is taken off on all four sides, so the joint seen between two
                    // neighbours is twice as wide as the gap.
                    canvas.DrawRoundRect(x + gap, row * height + gap, width - 2 * gap, height - 2 * gap, round, round, paint);
                    // Light along the upper edge, worn spots below.
                    paint.Color = SKColors.White.Alpha(0.22);
                    canvas.DrawRoundRect(x + gap, row * height + gap, width - 2 * gap, gap * 1.2f, round, round, paint);
                });
            }
    }

    private static void Paving(SKCanvas canvas)
    {
        Stones(canvas, 6, 8, C("C9BBA6"), [C("E9DECB"), C("E4D7C2"), C("EDE4D3"), C("E6D4C4"), C("E1DACB")], 2.4f, 6, true);
        Patches(canvas, new Random(2), 260, 2, [C("CFC2AC"), C("F6EFE2")], 0.5);
    }

    private static void Quay(SKCanvas canvas)
    {
        Stones(canvas, 4, 4, C("B5AEA6"), [C("DDD7CD"), C("D6CFC5"), C("E2DCD2"), C("D3CFCB")], 2.2f, 5, false);
        // Each layer has its own Random here, so one can be changed without moving the spots of
        // the other.
        Patches(canvas, new Random(3), 12, 70, [C("C9CDD0"), C("EAE3D5")], 0.2);
        Patches(canvas, new Random(4), 420, 2.2f, [C("C2BBB1"), C("F1ECE3")], 0.55);
    }

    private static void Grass(SKCanvas canvas)
    {
        canvas.Clear(C("93CC84"));
        var random = new Random(5);
        Patches(canvas, random, 20, 80, [C("A3D68C"), C("86C17E"), C("9BD188")], 0.4);
        for (var i = 0; i < 520; i++)
        {
            float x = random.NextSingle() * Size, y = random.NextSingle() * Size, high = 7 + random.NextSingle() * 9,
                lean = random.NextSingle() * 8 - 4;
            // Numbers 3 and 4 both fall to the last colour, which so gets about two fifths of the
            // blades.
            var color = random.Next(5) switch { 0 => C("B5E29B"), 1 => C("74B272"), 2 => C("7DBB77"), _ => C("A9DA92") };
            Around(canvas, () => canvas.Stroke(FormattableString.Invariant($"M{x} {y} q {lean / 2} {-high / 2} {lean} {-high}"), color,
                2.6f));
        }
        for (var i = 0; i < 16; i++)
        {
            float x = random.NextSingle() * Size, y = random.NextSingle() * Size;
            var color = i % 3 == 0 ? C("FFF3B8") : SKColors.White;
            Around(canvas, () =>
            {
                // Four petals stand 2.4 from the middle; the yellow centre is filled after them so
                // that it lies on top.
                canvas.Fill(FormattableString.Invariant($"O {x - 2.4f} {y} 2.6 2.2 O {x + 2.4f} {y} 2.6 2.2 O {x} {y - 2.4f} 2.2 2.6 O {x} {y + 2.4f} 2.2 2.6"), color);
                canvas.Fill(FormattableString.Invariant($"O {x} {y} 1.8 1.8"), C("F2B84B"));
            });
        }
    }

    private static void Path(SKCanvas canvas)
    {
        canvas.Clear(C("EBDCBC"));
        var random = new Random(6);
        // From large to small: broad stains first, then fine grains, then pebbles that cover
        // nearly all beneath them. The three calls share one Random, so their order and counts
        // decide where everything lies.
        Patches(canvas, random, 16, 90, [C("F1E5CA"), C("E2D0AC"), C("EEDFC0")], 0.45);
        Patches(canvas, random, 620, 2.6f, [C("D3BF99"), C("F9F0DD"), C("C9B493")], 0.6);
        Patches(canvas, random, 46, 5, [C("DCCBA9"), C("F5EBD6")], 0.9);
    }

    /// <summary>Wet sand, on which the sea has left its waves.</summary>
    private static void Mud(SKCanvas canvas)
    {
        canvas.Clear(C("BCA79B"));
        var random = new Random(8);
        Patches(canvas, random, 18, 95, [C("C6B3A4"), C("AE998F"), C("B7A6A2")], 0.45);
        for (var i = 0; i < 90; i++)
        {
            float x = random.NextSingle() * Size, y = random.NextSingle() * Size, width = 26 + random.NextSingle() * 40;
            var color = (i % 3 == 0 ? C("D6C5B4") : C("9E8A83")).Alpha(0.5);
            // The control point is 9 up, and a curve of this kind rises half as far, so each wave
            // is 4.5 high at its middle whatever its width.
            Around(canvas, () => canvas.Stroke(FormattableString.Invariant($"M{x} {y} q {width / 2} {-9} {width} 0"), color, 3));
        }
        Patches(canvas, random, 300, 2.2f, [C("D9CABB"), C("97847E")], 0.5);
    }

    /// <summary>A ceiling's panels, each with its frame.</summary>
    private static void Coffers(SKCanvas canvas)
    {
        canvas.Clear(C("E9D6BC"));
        Patches(canvas, new Random(9), 200, 2.4f, [C("DAC3A5"), C("F6EAD6")], 0.5);
        const float Side = Size / 2f;
        for (var row = 0; row < 2; row++)
            for (var column = 0; column < 2; column++)
            {
                // The numbers below are for a panel of 256, so they hold only while Size is 512. A
                // panel keeps within 16 to 240 of its square, crosses no border and needs no
                // Around.
                canvas.Save();
                canvas.Translate(column * Side, row * Side);
                canvas.Fill("R 16 16 224 224 10", C("C3A486"));
                canvas.Fill("R 22 24 212 210 8", C("F8EBD4"));
                canvas.Fill("R 34 36 188 186 6", C("8FBDBC"));
                // Starts 6 lower than the fill before it and ends at the same place, which leaves
                // a dark strip along the top like the frame's shadow. The two tints alternate as
                // on a chessboard, and with two rows and two columns that goes on across the
                // borders.
                canvas.Fill("R 34 42 188 180 6", (row + column) % 2 == 0 ? C("BFDDD6") : C("B2D5D2"));
                canvas.Stroke("M128 66 L196 132 L128 198 L60 132 Z", C("F8EBD4").Alpha(0.8), 7);
                canvas.Fill("O 128 132 20 20", C("E9BE6A"));
                canvas.Fill("O 126 129 13 13", C("F6DB96"));
                canvas.Restore();
            }
    }

    /// <summary>Riveted metal with worn edges.</summary>
    private static void Plates(SKCanvas canvas)
    {
        Stones(canvas, 2, 3, C("7480B4"), [C("A9B6E4"), C("9FADDC"), C("B3BEE6")], 3, 8, true);
        Patches(canvas, new Random(10), 16, 80, [C("C0CBEC"), C("93A2D4")], 0.25);
        for (var row = 0; row < 3; row++)
            for (var i = 0; i < 4; i++)
                foreach (var end in new[] { 20f, Size / 3f - 20 })
                {
                    // i / 2 picks the plate and i % 2 its left or right side, 22 from the edge.
                    // The 256 and 128 must match the plate width and row shift that Stones uses
                    // for 2 across. Row 1 with i = 3 gives 256 + 128 + 234 = 618, beyond the
                    // border, and Around shows that rivet at 106.
                    var (x, y) = (i / 2 * 256 + (row % 2 == 1 ? 128 : 0) + (i % 2 == 0 ? 22 : 234), row * Size / 3f + end);
                    Around(canvas, () =>
                    {
                        canvas.Fill(FormattableString.Invariant($"O {x} {y + 2} 7 7"), C("7480B4"));
                        canvas.Fill(FormattableString.Invariant($"O {x} {y} 6 6"), C("D3DBF4"));
                    });
                }
    }

    /// <summary>A roof's, round at their lower ends.</summary>
    private static void Tiles(SKCanvas canvas)
    {
        canvas.Clear(C("B4685C"));
        const float Wide = Size / 8f, High = Size / 8f;
        SKColor[] colors = [C("E39C86"), C("DB8F7B"), C("E8A890"), C("D98A78")];
        // One extra row and column on each side do the work of Around here: in odd rows, column -1
        // starts at -32 and fills the left half-tile.
        for (var row = -1; row < 9; row++)
            for (var column = -1; column < 9; column++)
            {
                // Places are brought into 0 to 7 first, so column -1 has the colour of column 7
                // and both halves of a tile cut by the border match. The 8 is added because -1 % 8
                // is -1 in C#.
                var color = colors[(int)(Chance((column + 8) % 8, (row + 8) % 8, 11) * colors.Length)];
                // row & 1 is 1 for row -1 as well, where row % 2 would be -1 and shift that row
                // the other way.
                float x = column * Wide + (row & 1) * Wide / 2, y = row * High;
                float left = x + 2, right = x + Wide - 2, bend = y + High * 0.6f, low = y + High - 3;
                canvas.Fill(FormattableString.Invariant(
                    $"M{left} {y} L{right} {y} L{right} {bend} Q{right - 2} {low} {x + Wide / 2} {low} Q{left + 2} {low} {left} {bend} Z"), color);
                canvas.Fill(FormattableString.Invariant($"R {x + 4} {y + 1} {Wide - 8} 7 2"), color.Shade().Alpha(0.5));
            }
    }

    /// <summary>From above, in the light of the evening.</summary>
    private static void Clouds(SKCanvas canvas)
    {
        canvas.Clear(C("E9AFC0"));
        var random = new Random(12);
        for (var i = 0; i < 26; i++)
        {
            float x = random.NextSingle() * Size, y = random.NextSingle() * Size, size = 26 + random.NextSingle() * 34;
            // ToArray is needed: the query draws random numbers as it is read, and without it each
            // of the three layers below would get different puffs.
            var puffs = Enumerable.Range(0, 6).Select(_ => (X: (random.NextSingle() - 0.5f) * size * 2.6f, Y: (random.NextSingle() - 0.5f) * size * 0.8f,
                Size: size * (0.5f + random.NextSingle() * 0.5f))).ToArray();
            // Dark first and 9 lower, then the main colour, then light and 6 higher, so the dark
            // shows below and the light on top. Each shifted puff shrinks by half its shift, 4.5
            // or 3. The smallest puff is 13, so the radius stays above zero.
            foreach (var (shift, color) in new[] { (9f, C("DFA0B8")), (0f, C("F9D3C6")), (-6f, C("FFEBDA")) })
                foreach (var puff in puffs)
                    Around(canvas, () => canvas.Fill(FormattableString.Invariant(
                        $"O {x + puff.X} {y + puff.Y + shift} {puff.Size - MathF.Abs(shift) * 0.5f} {(puff.Size - MathF.Abs(shift) * 0.5f) * 0.7f}"), color));
        }
    }

    /// <summary>A net of light, as it lies on shallow water.</summary>
    private static void Water(SKCanvas canvas)
    {
        canvas.Clear(C("56B7C6"));
        // The stains come before the net of light, which must lie over them.
        Patches(canvas, new Random(7), 18, 100, [C("4BABBE"), C("65C3CE"), C("5ABBC9")], 0.4);
        Ripples(canvas);
    }

    /// <summary>So little water that the quay's stones are seen through it. They stay where they are, while the light plays over them.</summary>
    private static void Flood(SKCanvas canvas)
    {
        Stones(canvas, 6, 6, C("4F8F9E"), [C("A2D2CB"), C("95C9C6"), C("AFD8CD"), C("9BCECB")], 3, 6, false);
        Patches(canvas, new Random(12), 16, 90, [C("7DBDC4"), C("A3D6D2")], 0.3);
        Ripples(canvas);
    }

    /// <summary>The net of light that small waves throw.</summary>
    private static void Ripples(SKCanvas canvas)
    {
        const int Cells = 7;
        var middles = new List<Vector2>();
        for (var y = 0; y < Cells; y++)
            for (var x = 0; x < Cells; x++)
                middles.Add(new Vector2(x + 0.15f + Chance(x, y, 1) * 0.7f, y + 0.15f + Chance(x, y, 2) * 0.7f) * Size / Cells);
        using var light = new SKBitmap(Size, Size);
        for (var y = 0; y < Size; y++)
            for (var x = 0; x < Size; x++)
            {
                float first = float.MaxValue, second = float.MaxValue;
                foreach (var middle in middles)
                {
                    var way = Vector2.Abs(new Vector2(x, y) - middle);
                    // Measures across the border when that is shorter, which makes the net join
                    // up: from x = 5 to a point at 500 the way is 17, not 495.
                    way = Vector2.Min(way, new Vector2(Size) - way);
                    var far = way.Length();
                    if (far < first)
                        (first, second) = (far, first);
                    else if (far < second)
                        second = far;
                }
                // A pixel is bright where its two nearest points are almost equally far, which is
                // along the lines between cells. Equal distances give 1, a difference of 3.5 gives
                // 0.5 and 7 or more gives 0. Squaring thins the line: 0.5 ends as an alpha of
                // 0.125.
                var edge = Math.Clamp(1 - (second - first) / 7, 0, 1);
                light.SetPixel(x, y, SKColors.White.Alpha(edge * edge * 0.5));
            }
        canvas.DrawBitmap(light, 0, 0, SKSamplingOptions.Default);
    }

    private static void Planks(SKCanvas canvas)
    {
        canvas.Clear(C("8E6242"));
        const int Rows = 8;
        const float High = (float)Size / Rows;
        for (var row = 0; row < Rows; row++)
        {
            var color = C("C9935F").Mix(C("DDAA74"), Chance(row, 0));
            // A board is 4 less than its row, 2 at the top and 2 at the bottom, so the dark ground
            // shows as a joint.
            canvas.Fill(FormattableString.Invariant($"R 0 {row * High + 2} {Size} {High - 4} 0"), color);
            for (var i = 0; i < 5; i++)
            {
                // The salts 3, 4 and 5 give one line of grain separate numbers for x, y and bend.
                // It starts 10 to 54 below the row's top, so that it keeps within its board.
                var (x, y) = (Chance(i, row, 3) * Size, row * High + 10 + Chance(i, row, 4) * (High - 20));
                Around(canvas, () => canvas.Stroke(FormattableString.Invariant($"M{x} {y} q 40 {Chance(i, row, 5) * 8 - 4} 90 0"),
                    color.Shade().Alpha(0.6), 2));
            }
            // Each row has one cross joint, 3 wide from here, with a nail on either side at half
            // height.
            var end = Chance(row, 7) * Size;
            canvas.Fill(FormattableString.Invariant($"R {end} {row * High} 3 {High} 0"), C("8E6242"));
            foreach (var nail in new[] { end - 10, end + 12 })
                canvas.Fill(FormattableString.Invariant($"O {nail} {row * High + High / 2} 2.4 2.4"), C("6E4A34"));
        }
    }

    private sealed record SkyLook(string Name, SKColor Top, SKColor Middle, SKColor Horizon, SKColor Cloud, SKColor CloudShade,
        SKColor Far);

    /// <summary>
    /// A name goes into the output names, and its length seeds the clouds in Sky. Two names of
    /// equal length would have their clouds in the same places.
    /// </summary>
    private static readonly SkyLook[] Skies =
    [
        new("Day", C("3F9FE0"), C("86CDF2"), C("E4F5F5"), SKColors.White, C("C9DDF0"), C("A9CFDD")),
        new("Evening", C("6D74C4"), C("F2A9A0"), C("FFE3B0"), C("FFF0DC"), C("E8A7B4"), C("C98FA8")),
        new("Night", C("20244F"), C("4A4C8C"), C("A77FA8"), C("6E6CA6"), C("53548F"), C("4B4A80")),
    ];

    /// <summary>All around, from a little below the horizon (the lowest eighth) to the zenith.</summary>
    private static void Sky(SKCanvas canvas, SkyLook look)
    {
        const float Width = 2048, Horizon = 448;
        // The middle colour sits at 0.6 of the way down, about y = 269. Clamp carries the
        // horizon's colour on below 448.
        using (var air = SKShader.CreateLinearGradient(new(0, 0), new(0, Horizon), [look.Top, look.Middle, look.Horizon], [0, 0.6f, 1],
            SKShaderTileMode.Clamp))
        using (var paint = new SKPaint { Shader = air })
            canvas.DrawRect(0, 0, Width, 512, paint);
        var random = new Random(look.Name.Length);
        for (var i = 0; i < 15; i++)
        {
            // One number sets both height and size, so clouds shrink towards the horizon: 0 gives
            // y = 120 and size 1.25, 0.5 gives y = 250 and size 0.825.
            var share = random.NextSingle();
            float x = i * Width / 15 + random.Next(60), y = 120 + share * 260, size = 1.25f - share * 0.85f;
            // The sky joins only from left to right. A height of 4096 puts the upper and lower
            // copies far outside the picture. Around runs the action at once, so it still sees the
            // present i.
            Around(canvas, () => Cloud(canvas, x, y, size, i, look), Width, 4096);
        }
        // Hills, then a town far away.
        for (var row = 0; row < 2; row++)
        {
            var hills = FormattableString.Invariant($"M0 512 L0 {Horizon - 20 + row * 10}");
            // 32 curves of 64 make up the full 2048. The outline starts and ends at the same
            // height, so the ridge meets itself where the picture closes.
            for (var i = 1; i <= 32; i++)
                hills += FormattableString.Invariant(
                    $" Q {(i - 0.5f) * 64} {Horizon - 34 + row * 16 - Chance(i % 32, row, 9) * 22} {i * 64} {Horizon - 20 + row * 10}");
            canvas.Fill(hills + " L2048 512 Z", look.Horizon.Mix(look.Far, 0.45 + row * 0.35));
        }
        for (var i = 0; i < 90; i++)
        {
            // i / 6 is the same for six houses in a row, so whole groups drop out and leave gaps
            // in the town.
            if (Chance(i / 6, 3) < 0.45f)
                continue;
            float x = i * 22.7f, wide = 12 + Chance(i, 1) * 16, high = 12 + Chance(i, 2) * 42;
            // Houses reach 20 below the horizon; the strip drawn last covers their feet, so it has
            // to stay after this loop.
            Around(canvas, () => canvas.Fill(FormattableString.Invariant($"R {x} {Horizon - high} {wide} {high + 20} 1"),
                look.Far.Mix(look.Horizon, 0.25 + Chance(i, 4) * 0.25)), Width, 4096);
        }
        canvas.Fill(FormattableString.Invariant($"R 0 {Horizon} 2048 64 0"), look.Horizon.Mix(look.Far, 0.6));
    }

    private static void Cloud(SKCanvas canvas, float x, float y, float size, int seed, SkyLook look)
    {
        var puffs = "";
        for (var i = 0; i < 9; i++)
        {
            // Nine puffs from -108 to 108, highest in the middle: the base height is 38 at i = 4
            // and 14 at both ends, plus up to 18 by chance. The seed is the cloud's number, so
            // each cloud in a sky has its own outline.
            float at = (i - 4) * 27, high = 38 - MathF.Abs(i - 4) * 6 + Chance(i, seed) * 18;
            puffs += FormattableString.Invariant($" O {at} {-high * 0.55f} {high} {high * 0.85f}");
        }
        canvas.Save();
        canvas.Translate(x, y);
        canvas.Scale(size);
        using var shape = Shapes.Path(puffs.Trim());
        // Cuts the cloud flat 6 below its base line. A puff 50 high would otherwise hang down to
        // 0.3 * 50 = 15. The other sides lie far outside the outline and cut nothing.
        canvas.ClipRect(new SKRect(-400, -400, 400, 6));
        canvas.Fill(shape, look.CloudShade);
        // The clip must be set before the move: it stays in place while the light copy shifts 7
        // left and 13 up, so the shade is left showing along the right and lower edges. Restore
        // then lifts clips, move and scale together.
        canvas.ClipPath(shape, SKClipOperation.Intersect, true);
        canvas.Translate(-7, -13);
        canvas.Fill(shape, look.Cloud);
        canvas.Restore();
    }
}
