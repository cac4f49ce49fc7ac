/*
 * Paints three groups of pictures and hands them to Output as png: grounds of maps, letters of
 * ranks and signs of buffs. The tables hold what differs, and Write does what is common to a
 * group. For a ground it fills the colour, scatters blurred spots, lets the place's Draw method
 * paint over them and closes with a gradient. For a buff it draws the plate first and then the
 * sign.
 */
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>Pictures of the strategy maps: what lies far below the tiles, marks of fights, and signs of the buffs.</summary>
public static class MapPictures
{
    /// <summary>
    /// MapGrounds draws by these same numbers, and several of its places are fixed points within
    /// 1600 x 900. Another size needs those looked over as well.
    /// </summary>
    internal const int Width = 1600, Height = 900;

    /// <summary>Those of the conquests; the others lie below strategy maps.</summary>
    internal static readonly string[] conquests = ["Alleys", "Quay", "Lighthouse"];

    /// <summary>Where the map lies, seen from above: its colours, how many soft spots lighten it, and what is seen there.</summary>
    private static readonly (string Name, SKColor Ground, SKColor Spot, int Count, float Flat, Action<SKCanvas, SKColor, SKColor> Draw)[] places =
    [
        ("Harbour", SKColor.Parse("4E93AE"), SKColor.Parse("7FBBCB"), 24, 0.16f, MapGrounds.Sea),
        ("Park", SKColor.Parse("7FAE7A"), SKColor.Parse("A5C98C"), 9, 0.55f, MapGrounds.Park),
        ("Street", SKColor.Parse("A9A08F"), SKColor.Parse("C9BFA9"), 24, 0.4f, MapGrounds.Roofs),
        ("Below", SKColor.Parse("3F93A2"), SKColor.Parse("8CCFCF"), 24, 0.3f, MapGrounds.Below),
        ("Tower", SKColor.Parse("DDA3AE"), SKColor.Parse("FBE3D0"), 18, 0.3f, MapGrounds.Tower),
        ("Alleys", SKColor.Parse("3A4C6B"), SKColor.Parse("6F86A6"), 20, 0.3f, MapGrounds.Roofs),
        ("Quay", SKColor.Parse("4B7F8C"), SKColor.Parse("A9C7B4"), 24, 0.12f, MapGrounds.Sea),
        ("Lighthouse", SKColor.Parse("2F5870"), SKColor.Parse("8FB9C2"), 24, 0.2f, MapGrounds.Sea),
    ];

    /// <summary>
    /// The small letter is part of the picture's address; the picture itself shows the capital.
    /// </summary>
    private static readonly (char Letter, SKColor Color)[] ranks =
        [('c', Palette.Slate), ('b', Palette.Teal), ('a', Palette.Coral), ('s', Palette.Sun)];

    /// <summary>
    /// Each sign is drawn in a square of 128 x 128 on the plate that Write has laid down, in
    /// Ground's colour.
    /// </summary>
    private static readonly (string Name, SKColor Ground, Action<SKCanvas> Draw)[] buffs =
    [
        ("Drum", Palette.Coral, static canvas =>
        {
            canvas.Shape("M28 56 L100 56 L100 92 C100 106 28 106 28 92Z", Palette.White);
            // The drum's skin comes after its body, whose upper edge it covers.
            canvas.Shape("M28 56 C28 44 100 44 100 56 C100 68 28 68 28 56Z", Palette.Sand);
            canvas.Stroke("M36 20 L62 52 M92 20 L68 52", Palette.Cocoa, 7);
        }),
        ("Whistle", Palette.Teal, static canvas =>
        {
            canvas.Shape("M48 50 L108 50 L108 70 L78 70 C78 112 24 108 24 74 C24 58 36 50 48 50Z", Palette.Sun);
            canvas.Stroke("M52 36 L44 22 M70 34 L72 18 M88 38 L98 26", Palette.White, 6);
        }),
        ("Umbrella", Palette.Navy, static canvas =>
        {
            // The stick goes first, so that the canopy hides its upper end.
            canvas.Stroke("M64 58 L64 98 C64 108 80 108 80 98", Palette.White, 6);
            canvas.Shape("M18 62 C22 14 106 14 110 62 C100 54 88 54 80 62 C72 54 56 54 48 62 C40 54 28 54 18 62Z", Palette.Sky);
        }),
    ];

    public static void Write(Output output)
    {
        // The name decides the address: those in conquests go below ConquestPieces.Ground, the
        // others to the campaign's backgrounds. A new conquest must stand in both lists.
        foreach (var (name, ground, spot, count, flat, draw) in places)
            output.Add(conquests.Contains(name) ? ConquestPieces.Ground + name : "Campaign/Background/" + name, "png", Shapes.Picture(Width, Height, canvas =>
            {
                canvas.Clear(ground);
                // The number of spots is the seed too. Places with the same count, such as Harbour
                // and Quay with 24, therefore get their spots at the same points and with the same
                // widths, and only Flat and the colours tell them apart.
                var random = new Random(count);
                using var paint = new SKPaint();
                paint.IsAntialias = true;
                // Softens the edges of whatever this paint draws. The shapes of Draw do not use
                // it, so they stay sharp.
                paint.MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 9);
                for (var i = 0; i < count; i++)
                {
                    paint.Color = spot.Alpha(0.15 + random.NextDouble() * 0.4);
                    var size = 40 + random.NextSingle() * 130;
                    // DrawOval takes radii. With Flat at 0.16 the widest spot, nearly 170, is only
                    // about 27 high, like a streak on water; at 0.55 it is a broad patch.
                    canvas.DrawOval(random.Next(Width), random.Next(Height), size, size * flat, paint);
                }
                draw(canvas, ground, spot);
                using var whole = Shapes.Path($"M0 0 L{Width} 0 L{Width} {Height} L0 {Height}Z");
                // Laid over the finished ground: white fades in at the top and dark at the bottom,
                // over the drawn things as well. Drawn earlier, it would tint only the colour and
                // the spots.
                canvas.Fill(whole, Shapes.Gradient(new(0, 0), new(0, Height), Palette.White.Alpha(0.3), Palette.Ink.Alpha(0.2)));
            }));
        foreach (var (letter, color) in ranks)
            output.Add("uis/00_images/imagefont/campaign_imgfont_rank" + letter, "png", Shapes.Picture(256, 256, canvas =>
                canvas.Write($"{char.ToUpperInvariant(letter)}", 128, 210, 230, color, Align.Center, outline: 14)));
        foreach (var (name, ground, draw) in buffs)
            output.Add("UIs/01_Common/20_CampaignBuff/Buff_" + name, "png", Shapes.Picture(128, 128, canvas =>
            {
                // The plate leaves 4 free on each side, so its round corners are not cut off by
                // the picture's edge.
                canvas.Shape("M30 4 L98 4 C118 4 124 10 124 30 L124 98 C124 118 118 124 98 124 L30 124 C10 124 4 118 4 98 L4 30 C4 10 10 4 30 4Z",
                    ground);
                draw(canvas);
            }));
    }
}
