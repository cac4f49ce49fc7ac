/*
 * Draws the game's logo and the picture behind the title. Logo gets the name as one path from
 * Word, slants it and strokes it repeatedly with thinner pens, so that the wider strokes stay
 * visible as outlines. Wave supplies the water line that clips the wet part, the crest and the
 * glint. Bell goes down before the letters, the band with the small text after them. Backdrop
 * stands apart: a scene, a group of students and a shade at the foot.
 */
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>The game's name and face: letters half under water beneath a bell.</summary>
public static class Title
{
    /// <summary>
    /// Word looks up each of these letters in the table, so a name with a letter that has no entry
    /// there throws.
    /// </summary>
    public const string Name = "BELLTIDE";

    // Centre lines on a cap height of 100, with each letter's width.
    private static readonly Dictionary<char, (string Path, float Width)> letters = new()
    {
        ['B'] = ("M2 0 L2 100 M2 0 L36 0 C66 0 66 47 36 47 L2 47 M36 47 C76 47 76 100 36 100 L2 100", 66),
        ['E'] = ("M58 0 L2 0 L2 100 L58 100 M2 50 L48 50", 60),
        ['L'] = ("M2 0 L2 100 L54 100", 56),
        ['T'] = ("M0 0 L72 0 M36 0 L36 100", 72),
        ['I'] = ("M4 0 L4 100", 8),
        ['D'] = ("M2 0 L28 0 C88 0 88 100 28 100 L2 100Z", 74),
    };

    private const float Gap = 47;

    /// <summary>1000 x 430.</summary>
    public static void Logo(SKCanvas canvas)
    {
        canvas.Translate(0, 42);
        using var word = Word(out var width);
        word.Transform(SKMatrix.CreateScale(1.08f, 1.3f));
        // Leans the letters to the right, lifts the line towards its right end and centres it. The
        // width of 781 is 843.48 after the scaling, so x starts at 500 - 421.74 + 8 = 86.26; the 8
        // roughly makes up for the lean, which moves mid-height 6.5 to the left.
        word.Transform(new SKMatrix(1, -0.1f, 500 - width * 1.08f / 2 + 8, -0.035f, 1, 152, 0, 0, 1));

        Bell(canvas);
        canvas.Save();
        canvas.Translate(0, 9);
        canvas.Stroke(word, Palette.Ink, 66);
        canvas.Restore();
        // Strokes of 64, 50 and 30 on one path leave an outline of 7 and a white rim of 10 on
        // either side of the letters' bodies.
        canvas.Stroke(word, Palette.Navy.Line(), 64);
        canvas.Stroke(word, Palette.White, 50);

        // The letters' bodies, dry above and wet below the water line.
        using var pen = new SKPaint
        {
            IsAntialias = true,
            Style = SKPaintStyle.Stroke,
            StrokeWidth = 30,
            StrokeJoin = SKStrokeJoin.Round,
            StrokeCap = SKStrokeCap.Round
        };
        pen.Shader = Shapes.Gradient(new(0, 130), new(0, 240), Palette.Sun.Lit(0.12), Palette.Coral);
        canvas.DrawPath(word, pen);
        canvas.Save();
        using (var water = Wave(0))
            canvas.ClipPath(water, SKClipOperation.Intersect, true);
        pen.Shader = Shapes.Gradient(new(0, 210), new(0, 300), Palette.Teal.Lit(0.28), Palette.Navy);
        canvas.DrawPath(word, pen);
        canvas.Restore();
        canvas.Save();
        using (var crest = Wave(0))
            canvas.ClipPath(crest, SKClipOperation.Intersect, true);
        // What is under Wave(0) but not under Wave(7) is a band 7 high: the white crest.
        using (var below = Wave(7))
            canvas.ClipPath(below, SKClipOperation.Difference, true);
        // A shader overrides the pen's colour, so it has to go before the colour counts.
        pen.Shader = null;
        pen.Color = Palette.White;
        canvas.DrawPath(word, pen);
        canvas.Restore();
        // A glint along the top of every stroke.
        canvas.Save();
        // The shift moves the clip below as well, so the glint ends about 16 + 7 = 23 above the
        // water line.
        canvas.Translate(-4, -7);
        using (var dry = Wave(-16))
            canvas.ClipPath(dry, SKClipOperation.Difference, true);
        pen.StrokeWidth = 5;
        pen.Color = SKColors.White.Alpha(0.6);
        canvas.DrawPath(word, pen);
        canvas.Restore();

        canvas.Shape("M262 326 L760 308 C768 308 770 312 768 318 L757 352 C755 358 751 361 745 361 "
            + "L244 379 C236 379 233 375 236 369 L248 336 C250 330 255 326 262 326Z", Palette.Navy, 5, 6);
        canvas.Save();
        canvas.RotateDegrees(-2, 500, 350);
        canvas.Write("ACADEMY BY THE SEA", 502, 355, 30, Palette.White, Align.Center);
        canvas.Restore();
    }

    private static SKPath Word(out float width)
    {
        using var builder = new SKPathBuilder();
        // Starts one gap short, so that the first letter lands at 0: B ends at 66, and E begins at
        // 66 + 47 = 113.
        width = -Gap;
        foreach (var letter in Name)
        {
            using var path = SKPath.ParseSvgPathData(letters[letter].Path);
            builder.AddPath(path!, width + Gap, 0, SKPathAddMode.Append);
            width += Gap + letters[letter].Width;
        }
        return builder.Detach();
    }

    /// <summary>
    /// The area below a rippling line, for use as a clip; down lowers the line. Twelve curves of 92
    /// run from -40 to 1064, each ending 3 higher than it began, which nearly matches the slope of
    /// the letters (3 / 92 is 0.033 against 0.035). With down at 0 the first has its control point
    /// at (6, 224) and ends at (52, 243).
    /// </summary>
    private static SKPath Wave(float down)
    {
        using var builder = new SKPathBuilder();
        builder.MoveTo(-40, 246 + down);
        for (var i = 0; i < 12; i++)
            builder.QuadTo(-40 + i * 92 + 46, 246 + down + (i % 2 == 0 ? -22 : 16) - i * 3, -40 + (i + 1) * 92, 246 + down - (i + 1) * 3);
        builder.LineTo(1100, 500);
        builder.LineTo(-40, 500);
        builder.Close();
        return builder.Detach();
    }

    private static void Bell(SKCanvas canvas)
    {
        canvas.Save();
        canvas.Translate(506, 66);
        canvas.RotateDegrees(7);
        for (var i = -4; i <= 4; i++)
        {
            canvas.Save();
            canvas.RotateDegrees(i * 27);
            canvas.Fill("M-7 -96 L7 -96 L3 -78 L-3 -78Z", Palette.Sun.Alpha(0.95));
            canvas.Restore();
        }
        canvas.Shape("O 0 -52 13 13", Palette.Sun, 8, 3);
        canvas.Shape("M-54 44 C-40 26 -42 -2 -36 -20 C-28 -46 28 -46 36 -20 C42 -2 40 26 54 44 C56 52 50 58 42 58 L-42 58 C-50 58 -56 52 -54 44Z", Palette.Sun, 8, 12);
        canvas.Stroke("M-24 -14 C-28 6 -28 20 -34 34", SKColors.White.Alpha(0.75), 7);
        canvas.Restore();
    }

    /// <summary>The picture behind the title: the harbour town and students that look out of it.</summary>
    public static void Backdrop(SKCanvas canvas)
    {
        Scenery.Draw(canvas, "Harbour");
        // The students stand close together: high windows show the middle of the picture alone.
        ReadOnlySpan<(string Id, string Mood, float X, float Y, float Size, float Turn)> cast =
        [
            ("Wen", "Normal", 615, 425, 0.88f, -4), ("Juno", "Normal", 1345, 440, 0.88f, 3), ("Mirae", "Smile", 775, 560, 0.88f, -4),
            ("Saffi", "Smile", 1185, 555, 0.86f, 4), ("Kaya", "Proud", 1478, 665, 0.92f, 4), ("Tomo", "Proud", 470, 670, 0.92f, -4),
            ("Ren", "Normal", 980, 535, 0.98f, 0),
        ];
        // Later students cover earlier ones, so Ren, last in the list, stands in front.
        foreach (var (id, mood, x, y, size, turn) in cast)
        {
            var who = Character.All.Value.First(who => who.Id == id);
            canvas.Save();
            canvas.Translate(x, y);
            canvas.RotateDegrees(turn);
            canvas.Scale(size);
            // The portrait's point (256, 60) comes to x, y, and the turn and the scale go about
            // it.
            canvas.Translate(-256, -60);
            Portraits.Draw(canvas, who, Mood.All.First(each => each.Name == mood));
            canvas.Restore();
        }
        using var shade = Shapes.Path("M0 820 L1920 820 L1920 1080 L0 1080Z");
        canvas.Fill(shade, Shapes.Gradient(new(0, 820), new(0, 1080), Palette.Ink.WithAlpha(0), Palette.Ink.Alpha(0.42)));
    }
}
