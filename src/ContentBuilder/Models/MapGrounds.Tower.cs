/*
 * Draws the grounds of the tower and of the sunken town, each from back to front, so later shapes
 * cover earlier ones. Tower lays clouds first, then the clock, wheels and ropes, and last a row of
 * hanging houses. Below starts from the picture of Roofs and puts light, weeds, fish and bubbles
 * over it. Most colours are mixed with the ground's to keep them pale. The chance comes from fixed
 * seeds, so a picture comes out alike each time, but one more call to random shifts all that
 * follows it.
 */
using SkiaSharp;

namespace Zorv.ContentBuilder;

internal static partial class MapGrounds
{
    /// <summary>
    /// Hanging picks from both arrays with % 4, so each needs four entries at least, and a fifth
    /// would not be used.
    /// </summary>
    private static readonly SKColor[] houses = [Palette.Paper, SKColor.Parse("F6DCC2"), SKColor.Parse("DCEBEA"), SKColor.Parse("F8E7B8")];
    private static readonly SKColor[] tops = [Palette.Coral, Palette.Teal, Palette.Sun, SKColor.Parse("6C8FC0")];

    /// <summary>From within the tower upside down: a clock's face over clouds, wheels on both sides, and the town above with its roofs down.</summary>
    public static void Tower(SKCanvas canvas, SKColor ground, SKColor light)
    {
        var random = new Random(4);
        for (var i = 0; i < 20; i++)
        {
            // Clouds lie from y = 260 downwards and grow on the way: about 47 at the top, nearly
            // 80 at the bottom edge.
            float x = random.Next(Width), y = 260 + random.Next(Height - 260), size = 34 + y / Height * 46;
            // Five ovals in a row make one cloud. The middle one has the full width and the outer
            // ones 1 - 2 * 0.2 = 0.6 of it; the second and fourth sit a little higher.
            for (var puff = 0; puff < 5; puff++)
                canvas.Fill(Format($"O {x + (puff - 2) * size * 0.8f} {y - puff % 2 * size * 0.2f} {size * (1 - MathF.Abs(puff - 2) * 0.2f)} {size * 0.45f}"),
                    light.Alpha(0.55));
        }
        Clock(canvas, 880, 590, ground, light);
        foreach (var (x, y, size, color) in new[] { (470f, 640f, 120f, Palette.Sun), (345f, 770f, 80f, Palette.Coral), (1270f, 560f, 110f, Palette.Coral),
            (1400f, 690f, 90f, Palette.Sun), (170f, 620f, 130f, Palette.Teal) })
            Wheel(canvas, x, y, size, color.Mix(ground, 0.5));
        // Slanted strokes, 24 high and set every 26, look like a twisted rope. The whole-number
        // division y / 26 % 2 changes the tint from stroke to stroke, between 0.1 and 0.3.
        foreach (var x in new[] { 640f, 1150f })
            for (var y = 0; y < 640; y += 26)
                canvas.Stroke(Format($"M{x - 7} {y} L{x + 7} {y + 24}"), Palette.Sand.Mix(ground, y / 26 % 2 * 0.2 + 0.1), 15);
        // Starts outside the left edge, and goes on until a house begins beyond the right one, so
        // no gap shows at either side.
        float at = -30;
        for (var i = 0; at < Width; i++)
        {
            // The remainders give an uneven row without random: the widths begin with 92, 129, 116
            // and the heights with 296, 349, 342. Widths stay below 142 and heights below 356.
            var wide = 92f + i * 37 % 50;
            Hanging(canvas, at, wide, 296 + i * 53 % 60, i, ground);
            at += wide + 10;
        }
    }

    /// <summary>
    /// Since y grows downwards, the wall hangs from the top edge to high, and the roof points down
    /// from there by 0.72 of the width.
    /// </summary>
    private static void Hanging(SKCanvas canvas, float x, float wide, float high, int number, SKColor ground)
    {
        // The roofs go through their colours backwards (0, 3, 2, 1) while the walls go forwards,
        // which makes four different pairs before they repeat.
        var (wall, roof) = (houses[number % 4].Mix(ground, 0.4), tops[number * 3 % 4].Mix(ground, 0.36));
        canvas.Fill(Format($"R {x} 0 {wide} {high} 0"), wall);
        // The right 0.28 of the wall is its shaded side. The roof gets one too, drawn over the
        // whole roof and ending in the same tip.
        canvas.Fill(Format($"R {x + wide * 0.72f} 0 {wide * 0.28f} {high} 0"), wall.Shade().Lit(0.2));
        canvas.Fill(Format($"M{x - 9} {high} L{x + wide + 9} {high} L{x + wide / 2} {high + wide * 0.72f}Z"), roof);
        canvas.Fill(Format($"M{x + wide * 0.62f} {high} L{x + wide + 9} {high} L{x + wide / 2} {high + wide * 0.72f}Z"), roof.Shade().Lit(0.1));
        // Six rows are enough for the tallest house: at 355 the last one starts at y = 13. At 296
        // it would start at -46 and falls outside the picture.
        for (var row = 0; row < 6; row++)
            foreach (var side in new[] { 0.2f, 0.56f })
                canvas.Fill(Format($"R {x + wide * side} {high - 52 - row * 58} {wide * 0.2f} 34 3"),
                    ((number + row) % 3 == 0 ? Palette.Sun.Lit(0.3) : Palette.Sky).Mix(ground, 0.35));
    }

    /// <summary>It is seen from behind, so its hours run the other way.</summary>
    private static void Clock(SKCanvas canvas, float x, float y, SKColor ground, SKColor light)
    {
        // The face is an ellipse about 0.7 times as high as wide. Marks and hands keep to that
        // shape, so they must change along with it.
        canvas.Fill(Format($"O {x} {y} 262 186"), Palette.Sun.Mix(ground, 0.5));
        canvas.Fill(Format($"O {x} {y} 248 174"), light.Lit(0.25));
        canvas.Fill(Format($"O {x} {y} 166 118"), light.Mix(ground, 0.3));
        for (var i = 0; i < 60; i++)
        {
            // With sine for x and cosine for y, the first mark is at the bottom, as y grows
            // downwards, and the count runs against the clock. Each fifth mark is longer and
            // thicker.
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 60);
            var (from, wide) = i % 5 == 0 ? (0.82f, 7) : (0.92f, 3);
            canvas.Stroke(Format($"M{x + sin * 240 * from} {y + cos * 168 * from} L{x + sin * 240} {y + cos * 168}"), Palette.Navy.Mix(ground, 0.5), wide);
        }
        // Both hands end within the inner face of 166 x 118, clear of the marks.
        canvas.Stroke(Format($"M{x} {y} L{x - 140} {y - 52} M{x} {y} L{x + 52} {y + 104}"), Palette.Navy.Mix(ground, 0.42), 11);
        canvas.Fill(Format($"O {x} {y} 18 13"), Palette.Sun.Mix(ground, 0.3));
    }

    internal static void Wheel(SKCanvas canvas, float x, float y, float size, SKColor color)
    {
        for (var i = 0; i < 14; i++)
        {
            // Each tooth is drawn upright and turned about the wheel's middle. Without Save and
            // Restore the shifts and turns would add up.
            canvas.Save();
            canvas.Translate(x, y);
            canvas.RotateDegrees(i * 360f / 14);
            // A tooth reaches from 0.8 to 1 of the size. The disc of 0.85 is drawn over its foot,
            // so no gap shows between them.
            canvas.Fill(Format($"M{-size * 0.13f} {-size * 0.8f} L{-size * 0.09f} {-size} L{size * 0.09f} {-size} L{size * 0.13f} {-size * 0.8f}Z"), color);
            canvas.Restore();
        }
        canvas.Fill(Format($"O {x} {y} {size * 0.85f} {size * 0.85f}"), color);
        canvas.Fill(Format($"O {x} {y} {size * 0.62f} {size * 0.62f}"), color.Shade());
        // Three strokes right through the middle make six spokes. They reach 0.64, just past the
        // inner disc's edge at 0.62, and the hub covers their crossing.
        for (var i = 0; i < 3; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.PI / 3 + 0.3f);
            canvas.Stroke(Format($"M{x - sin * size * 0.64f} {y - cos * size * 0.64f} L{x + sin * size * 0.64f} {y + cos * size * 0.64f}"), color.Lit(0.1), size * 0.15f);
        }
        canvas.Fill(Format($"O {x} {y} {size * 0.2f} {size * 0.2f}"), color.Lit(0.25));
    }

    /// <summary>The town's roofs on the sea's floor, with those that live there now.</summary>
    public static void Below(SKCanvas canvas, SKColor ground, SKColor light)
    {
        // Comes first, as the rest lies in the water above. Roofs puts the canvas back upright
        // before it returns.
        Roofs(canvas, ground, light);
        var random = new Random(6);
        for (var i = 0; i < 7; i++)
        {
            // A shaft of light slants to the left and doubles its narrowest width of 70 to 140 on
            // the way down. By i % 3 it is up to 60 wider.
            var x = 60 + i * 250;
            canvas.Fill(Format($"M{x} 0 L{x + 70 + i % 3 * 30} 0 L{x - 190 + i % 3 * 30} {Height} L{x - 330} {Height}Z"), Palette.White.Alpha(0.07));
        }
        for (var i = 0; i < 30; i++)
        {
            // Weeds keep within 380 of the left or right edge in turn, which leaves the middle
            // free for the tiles.
            float x = i % 2 == 0 ? random.Next(380) : Width - random.Next(380), y = 60 + random.Next(Height - 60), high = 46 + random.Next(50);
            for (var leaf = -1; leaf <= 1; leaf++)
                canvas.Stroke(Format($"M{x + leaf * 13} {y} q{-14 + leaf * 6} {-high / 2} {leaf * 10} {-high}"), Palette.Leaf.Mix(ground, 0.35), 9);
        }
        foreach (var (x, y, size, color) in new[] { (560f, 190f, 1f, Palette.Sun), (640f, 232f, 0.7f, Palette.Sun), (1240f, 330f, 1.1f, Palette.Coral),
            (330f, 560f, 1.2f, Palette.Coral), (1120f, 760f, 0.9f, Palette.Sun), (760f, 470f, 0.8f, Palette.Rose) })
        {
            // The fish is drawn around its own origin with its nose to the right, then placed and
            // scaled. Translate must come before Scale, or the place would be scaled too.
            canvas.Save();
            canvas.Translate(x, y);
            canvas.Scale(size);
            canvas.Fill("M-34 0 C-14 -24 20 -22 36 0 C20 22 -14 24 -34 0Z M-28 0 L-58 -18 L-52 0 L-58 18Z", color.Mix(ground, 0.25));
            canvas.Fill("O 20 -4 4 4", Palette.Ink.Mix(ground, 0.2));
            canvas.Restore();
        }
        for (var i = 0; i < 70; i++)
        {
            var size = 4 + random.NextSingle() * 9;
            canvas.Stroke(Format($"O {random.Next(Width)} {random.Next(Height)} {size} {size}"), Palette.White.Alpha(0.45), 2.5f);
        }
    }
}
