/*
 * Paints the features of a face onto a canvas that already works in the portrait's units, with x
 * 256 as the middle. Draw combines a character's own words and colours with a mood and paints
 * cheeks, eyes, brows, nose, mouth and an optional mark, later ones over earlier ones. Paired
 * features are drawn about their own centre with x pointing outwards, and a negative horizontal
 * scale mirrors the left one. Nothing is remembered between calls, and methods that move or clip
 * the canvas restore it before they return.
 */
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>
/// Closed and Happy replace the whole eye with one filled curve. The others keep it open: Half
/// lowers it to 0.72 of its height, Wide raises it to 1.1 and shrinks the iris, Bright lifts the
/// lower lid and enlarges iris and glints.
/// </summary>
public enum Lids { Open, Half, Closed, Happy, Wide, Bright }

/// <summary>What a face does: the choices of one mood.</summary>
public sealed record Mood(string Name, Lids Lids, string Mouth, float BrowTurn = 0, float BrowLift = 0, double Blush = 0.28,
    string? Mark = null)
{
    /// <summary>
    /// The order counts, since the gallery picks moods by index and takes the first and the last as
    /// a contrasting pair; a mood added at the end would change that pair.
    /// </summary>
    public static readonly Mood[] All =
    [
        new("Normal", Lids.Open, "", 0, 0),
        new("Smile", Lids.Happy, "open", 0, 5, 0.45),
        new("Angry", Lids.Half, "shout", 15, -7, 0.2, "anger"),
        new("Sad", Lids.Half, "sad", -13, 3, 0.2, "tear"),
        new("Surprised", Lids.Wide, "o", -3, 11, 0.2),
        new("Shy", Lids.Closed, "small", -10, 4, 0.75, "sweat"),
        new("Proud", Lids.Open, "grin", 8, 3, 0.3, "shine"),
        new("Glad", Lids.Bright, "open", -2, 7, 0.45),
    ];
}

/// <summary>Eyes, brows and cheeks, in the portrait's units.</summary>
public static class Face
{
    /// <summary>The weight thickens the lines for small faces.</summary>
    public static void Draw(SKCanvas canvas, Character who, Mood mood, float weight = 1)
    {
        Cheeks(canvas, mood.Blush);
        Eyes(canvas, who, mood.Lids);
        Brows(canvas, who, mood);
        Nose(canvas, who, weight);
        // Normal leaves the mouth empty, so the character's own word decides there. The word
        // completes a recipe name: "o" is drawn as "mouth.o".
        var mouth = mood.Mouth.Length > 0 ? mood.Mouth : who.Word("mouth", "smile");
        Recipes.All.Draw(canvas, "mouth." + mouth, who.Own, weight: weight);
        if (mood.Mark != null)
            Recipes.All.Draw(canvas, "mark." + mood.Mark, who.Own);
    }

    public static void Nose(SKCanvas canvas, Character who, float weight = 1) =>
        canvas.Stroke("M254 338 L259 343", who.Skin.Line().Mix(who.Skin, 0.2), 3.4f * weight);

    public static void Eyes(SKCanvas canvas, Character who, Lids lids)
    {
        foreach (var side in (ReadOnlySpan<int>)[-1, 1])
        {
            // A fringe that hides an eye would show a sliver of it at its edge.
            if (side > 0 && who.Word("fringe", "") == "oneeye")
                continue;
            canvas.Save();
            canvas.Translate(256 + side * 49, 300);
            canvas.Scale(side * 1.08f, 1.1f);
            // The canvas is already mirrored here; the side is passed on so that the glints can
            // undo the mirroring.
            Eye(canvas, who, lids, side);
            canvas.Restore();
        }
    }

    public static void Cheeks(SKCanvas canvas, double strength)
    {
        canvas.Save();
        // The clip keeps the blush inside the outline of the face. It is set before the canvas
        // moves to either cheek, because the outline is in the portrait's own units.
        using (var skin = Recipes.All.Outline("head.face"))
            canvas.ClipPath(skin, SKClipOperation.Intersect, true);
        foreach (var side in (ReadOnlySpan<int>)[-1, 1])
        {
            canvas.Save();
            canvas.Translate(256 + side * 50, 298);
            canvas.Scale(side, 1);
            Cheek(canvas, strength);
            canvas.Restore();
        }
        canvas.Restore();
    }

    private static void Cheek(SKCanvas canvas, double strength)
    {
        using var soft = new SKPaint
        {
            IsAntialias = true,
            Color = Palette.Coral.Alpha(strength),
            MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 4),
        };
        canvas.DrawOval(26, 50, 22, 11, soft);
        // Strong blushes also get three slanted strokes: 0.45 for Smile passes, 0.3 for Proud does
        // not.
        if (strength > 0.4)
            for (var i = 0; i < 3; i++)
                canvas.Stroke($"M{16 + i * 9} 54 L{20 + i * 9} 45", Palette.Coral.Alpha(strength), 2.4f);
    }

    public static void Brows(SKCanvas canvas, Character who, Mood mood)
    {
        var own = who.Word("brows", "soft");
        // The switch binds tighter than the plus, so the character's habit is added to the mood:
        // Angry at 15 with stern brows gives 24.
        var turn = mood.BrowTurn + own switch { "stern" => 9, "worried" => -9, _ => 0 };
        var color = who.Hair.Line().Mix(who.Hair, 0.2);
        foreach (var side in (ReadOnlySpan<int>)[-1, 1])
        {
            canvas.Save();
            // With y growing downwards, a positive lift raises the brow: 11 puts it at 229, -7 at
            // 247.
            canvas.Translate(256 + side * 50, 240 - mood.BrowLift);
            canvas.Scale(side, 1);
            // A positive turn must raise the outer end and lower the inner one, as in anger. Skia
            // turns clockwise for positive degrees, hence the minus.
            canvas.RotateDegrees(-turn);
            canvas.Fill(own == "thick" ? "M-24 3 C-10 -11 14 -11 30 0 C14 -2 -6 -1 -22 10Z"
                : "M-24 4 C-10 -7 14 -8 30 1 C14 -2 -6 -1 -22 8Z", color);
            canvas.Restore();
        }
    }

    /// <summary>One eye about its own centre, x outwards. The upper lid is a filled crescent that thickens outwards.</summary>
    private static void Eye(SKCanvas canvas, Character who, Lids lids, int side)
    {
        var shape = who.Word("eyes", "round");
        // Height moves the upper lid, and a positive tilt raises the outer corner: "sharp" puts it
        // at 2 - 9 = -7, "droopy" at 9. The lookup comes before the test for shut lids, so an
        // unknown shape throws in every mood.
        var (height, tilt, width) = shape switch
        {
            "round" => (37f, 1f, 1f),
            "sharp" => (31f, 9f, 1.06f),
            "droopy" => (33f, -7f, 1.02f),
            "sleepy" => (24f, -3f, 1.04f),
            "cat" => (34f, 11f, 0.98f),
            "wide" => (41f, 0f, 1.02f),
            _ => throw new FormatException($"{who.File}: eyes: no shape '{shape}'"),
        };
        var lash = who.Hair.Line().Mix(Palette.Ink, 0.35);
        if (lids is Lids.Closed or Lids.Happy)
        {
            canvas.Fill(lids == Lids.Closed
                ? "M-27 8 C-14 22 14 24 32 6 L40 10 L33 16 C16 33 -14 30 -27 8Z"
                : "M-28 16 C-16 -14 16 -18 34 12 L38 18 L30 16 C14 -6 -12 -4 -28 16Z", lash);
            // Leaving here is balanced, because this method has not yet saved the canvas.
            return;
        }
        if (lids == Lids.Half)
            height *= 0.72f;
        if (lids == Lids.Wide)
            height *= 1.1f;
        canvas.Save();
        canvas.Scale(width, 1);
        var bright = lids == Lids.Bright;
        // Cheeks that smile push the lower lid up.
        float inY = 8, outY = 2 - tilt, top = -height * 1.28f, floor = bright ? 29 : 34;
        using var ball = new SKPathBuilder();
        ball.MoveTo(-26, inY);
        // top is the height of a control point, not of the lid. For an open round eye it is -47.4,
        // while the curve itself peaks near -34.
        ball.CubicTo(-22, top + 2, 16, top - tilt * 0.6f, 30, outY);
        ball.CubicTo(32, 22, 20, floor, 0, floor);
        ball.CubicTo(-16, floor, -25, 24, -26, inY);
        ball.Close();
        using var white = ball.Detach();
        canvas.Fill(white, Palette.White);
        canvas.Save();
        canvas.ClipPath(white, SKClipOperation.Intersect, true);
        var small = lids == Lids.Wide ? 0.82f : bright ? 1.12f : 1;
        // Invariant formatting keeps a point in the decimals; a culture that writes a comma would
        // break the path text.
        using (var iris = Shapes.Path(FormattableString.Invariant($"O 1 2 {21.5f * small} {31 * small}")))
        {
            canvas.Fill(iris, who.Iris.Times(0.42, 0.34, 0.56));
            canvas.Save();
            canvas.ClipPath(iris, SKClipOperation.Intersect, true);
            using (var inner = Shapes.Path(FormattableString.Invariant($"O 1 4 {18.6f * small} {27.4f * small}")))
                canvas.Fill(inner, Shapes.Gradient(new(0, -22), new(0, 32), who.Iris.Times(0.42, 0.36, 0.55),
                    who.Iris.Times(0.86, 0.84, 0.92), who.Iris.Lit(0.3), who.Iris.Lit(0.62)));
            canvas.Fill("O 1 1 8.5 13", who.Iris.Times(0.25, 0.2, 0.38));
            // What lies before her shines back from below, in rays about the pupil.
            for (var ray = -3; ray <= 3; ray++)
            {
                // Sine runs across and cosine downwards, so the seven rays fan out below the
                // pupil, up to 1.26 radians to either side.
                var (x, y) = (MathF.Sin(ray * 0.42f), MathF.Cos(ray * 0.42f));
                canvas.Stroke(FormattableString.Invariant($"M{1 + x * 11} {2 + y * 16} L{1 + x * 16} {3 + y * 23}"),
                    who.Iris.Lit(0.75).Alpha(0.55), 1.8f);
            }
            canvas.Fill("M-13 20 C-7 31 9 31 15 20 C9 26 -7 26 -13 20Z", who.Iris.Lit(0.8).Alpha(0.9));
            canvas.Restore();
        }
        canvas.Save();
        // The lid's shadow is the white of the eye minus a copy of itself moved by (3, 11). The
        // clip stays where it was set when the canvas moves back, so the fill reaches just the
        // strip along the upper and inner edge.
        canvas.Translate(3, 11);
        using (var shadow = new SKPath(white))
        {
            canvas.ClipPath(shadow, SKClipOperation.Difference, true);
            canvas.Translate(-3, -11);
            canvas.Fill("M-60 -70 L60 -70 L60 12 L-60 12Z", new SKColor(70, 55, 110, 90));
        }
        canvas.Restore();
        canvas.Restore();
        var shine = bright ? 1.25f : 1;
        // Multiplying by side cancels the mirroring: the large glint lies left of the centre in
        // both eyes, at about -9.7 and -7.6 on the canvas. It is drawn after the clips are gone,
        // but before the lid, which may cover it.
        using (var glint = Shapes.Path(FormattableString.Invariant($"O {1 - side * 8} -9 {7.8f * shine} {9.6f * shine}")))
            canvas.Fill(glint, SKColors.White);
        using (var glint = Shapes.Path(FormattableString.Invariant($"O {1 + side * 9} 13 {3.8f * shine} {4.8f * shine}")))
            canvas.Fill(glint, SKColors.White.Alpha(0.95));
        if (bright)
            using (var glint = Shapes.Path(FormattableString.Invariant($"O {1 + side * 10} -3 2.4 2.8")))
                canvas.Fill(glint, SKColors.White.Alpha(0.9));

        using var lid = new SKPathBuilder();
        lid.MoveTo(-30, inY + 4);
        lid.CubicTo(-25, top - 4, 17, top - 7 - tilt * 0.6f, 33, outY - 5);
        lid.LineTo(43, outY - 12 - tilt * 0.5f);
        lid.LineTo(39, outY + 1);
        lid.LineTo(45, outY + 1 - tilt * 0.3f);
        lid.LineTo(31, outY + 9);
        lid.CubicTo(18, top + 11 - tilt * 0.4f, -18, top + 10, -30, inY + 4);
        lid.Close();
        using var upper = lid.Detach();
        canvas.Fill(upper, lash);
        canvas.Stroke(FormattableString.Invariant($"M24 {floor - 5} C18 {floor + 1} 8 {floor + 3} -4 {floor + 3}"),
            lash.Mix(who.Skin, 0.25), 2.4f);
        // Three quarters of top roughly follows the height that the lid's curve really reaches, so
        // the crease sinks with a half-shut eye: -47.5 for an open round one, -37.6 for Half.
        var fold = top * 0.75f - 12;
        canvas.Stroke(FormattableString.Invariant($"M-12 {fold + 2} C0 {fold - 3} 14 {fold - 2 - tilt * .4f} 26 {fold + 8 - tilt}"),
            who.Skin.Line().Mix(who.Skin, 0.35), 2.2f);
        canvas.Restore();
    }
}
