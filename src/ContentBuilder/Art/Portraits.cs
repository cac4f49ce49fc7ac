/*
 * Paints a character from recipes whose names are put together from the words of the look, with a
 * default where a word is missing. Draw stacks everything from back to front for a still picture:
 * back hair, body, head with face and fringe, then arms. PortraitSkeleton calls the same steps one
 * by one to get separate layers, so a step must not rely on what another has painted before it.
 */
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>
/// Half-length portraits, put together from layers. The same layers become the parts of the 2D skeleton.
/// Units: the face's middle line lies at x = 256, the chin at y = 411, the waist at y = 726.
/// </summary>
public static class Portraits
{
    /// <summary>
    /// 608 by 778 units. Its lower edge is the waist, so a skeleton's layers end there.
    /// </summary>
    public static readonly SKRect Frame = new(-48, -52, 560, 726);

    public static void Back(SKCanvas canvas, Character who)
    {
        if (who.IsEnemy)
            return;
        WindowLight.Draw(canvas, layer =>
        {
            // Drawn first, so it lies behind the back hair.
            Worn(layer, who, ".back");
            Recipes.All.Draw(layer, $"hair.{who.Word("hair", "short")}.back", who.Own);
        });
    }

    /// <summary>The layer of what she wears that doesn't lie on her head.</summary>
    private static void Worn(SKCanvas canvas, Character who, string layer)
    {
        // Most extras need no such layer; Has passes over those without a recipe for it.
        foreach (var extra in Extras(who).Where(extra => Recipes.All.Has(extra.Part + layer)))
            Recipes.All.Draw(canvas, extra.Part + layer, extra.Own);
    }

    public static void Body(SKCanvas canvas, Character who)
    {
        Clothes(canvas, who);
        Neckwear(canvas, who);
        if (!who.IsEnemy)
            Plaits(canvas, who);
    }

    /// <summary>
    /// The bare neck goes first, so that collars cover it, and stays outside of the window's light.
    /// </summary>
    public static void Clothes(SKCanvas canvas, Character who)
    {
        Recipes.All.Draw(canvas, "head.neck", who.Own);
        WindowLight.Draw(canvas, layer => Recipes.All.Draw(layer, "clothes." + who.Word("clothes", "blazer"), who.Own));
    }

    public static void Neckwear(SKCanvas canvas, Character who) =>
        Recipes.All.Draw(canvas, "neck." + who.Word("neck", "none"), Accent(who, "neck"));

    /// <summary>Hair that hangs before the shoulders, and what she carries over them.</summary>
    public static void Plaits(SKCanvas canvas, Character who)
    {
        Worn(canvas, who, ".over");
        Optional(canvas, who, $"hair.{who.Word("hair", "short")}.over");
    }

    public static void Head(SKCanvas canvas, Character who)
    {
        // The ears lie under the face, which covers where they meet it.
        Recipes.All.Draw(canvas, "head.ears", who.Own);
        Recipes.All.Draw(canvas, "head.face", who.Own);
        // The fringe's shadow on the forehead.
        using var face = Recipes.All.Outline("head.face");
        // The shadow is the fringe's own outline moved aside, so it fits whichever fringe she
        // wears. The clip keeps it on the face.
        using var shadow = Hair.Outline(Hair.Fringe(who.Word("fringe", "choppy")));
        shadow.Transform(SKMatrix.CreateTranslation(5, 13));
        canvas.Save();
        canvas.ClipPath(face, SKClipOperation.Intersect, true);
        canvas.Fill(shadow, who.Skin.Shade());
        // The shadow thins out over the eyes.
        shadow.Transform(SKMatrix.CreateTranslation(2, 12));
        // The outline has now moved by (7, 25) in all, since Transform changes the path itself and
        // the shifts add up. Blurred and fainter, it reaches lower than the sharp shadow.
        using (var thin = new SKPaint
        {
            IsAntialias = true,
            Color = who.Skin.Shade().Alpha(0.45),
            MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 7),
        })
            canvas.DrawPath(shadow, thin);
        canvas.Restore();
    }

    /// <summary>What she wears on her face lies so far aside as her face looks.</summary>
    public static void Front(SKCanvas canvas, Character who, SKPoint look = default) =>
        WindowLight.Draw(canvas, layer => Hairdo(layer, who, look));

    private static void Hairdo(SKCanvas canvas, Character who, SKPoint look)
    {
        canvas.Save();
        canvas.Translate(look);
        // Glasses and the like go under the fringe and move with `look`; other extras stay in
        // place and go over the hair, as below.
        foreach (var extra in Extras(who).Where(extra => extra.OnFace))
            Recipes.All.Draw(canvas, extra.Part, extra.Own);
        canvas.Restore();
        Hair.Draw(canvas, who.Word("fringe", "choppy"), who.Hair);
        Optional(canvas, who, $"hair.{who.Word("hair", "short")}.top");
        foreach (var extra in Extras(who).Where(extra => !extra.OnFace))
            Recipes.All.Draw(canvas, extra.Part, extra.Own);
    }

    public static void Draw(SKCanvas canvas, Character who, Mood mood, string? pose = null)
    {
        // Degrees, read with a decimal point under any culture. A word that isn't a number throws.
        var tilt = float.Parse(who.Word("tilt", "0"), System.Globalization.CultureInfo.InvariantCulture);
        canvas.Save();
        // Back hair turns half as far as the head, around the neck's place: with a tilt of 6 it
        // turns by 3 degrees.
        canvas.RotateDegrees(tilt * 0.5f, 256, 440);
        Back(canvas, who);
        canvas.Restore();
        Body(canvas, who);
        canvas.Save();
        canvas.RotateDegrees(tilt, 256, 440);
        if (who.IsEnemy)
            Recipes.All.Draw(canvas, "mask." + who.Word("mask", "bag"), who.Own);
        else
        {
            Head(canvas, who);
            // The mark is taken out of the mood and drawn after Front, so that the fringe can't
            // cover it.
            Face.Draw(canvas, who, mood with { Mark = null });
            Front(canvas, who);
            if (mood.Mark != null)
                Recipes.All.Draw(canvas, "mark." + mood.Mark, who.Own);
        }
        canvas.Restore();
        // After Restore, so the arms don't tilt with the head.
        Arms(canvas, who, pose);
    }

    /// <param name="pose">One of her further ones; the portrait's own without it.</param>
    public static void Arms(SKCanvas canvas, Character who, string? pose = null) =>
        Optional(canvas, who, $"pose.{pose ?? who.Word("pose", "none")}.front");

    private static void Optional(SKCanvas canvas, Character who, string part)
    {
        // A missing recipe means that there is nothing to draw. This lets a hairstyle do without a
        // top and a character without a pose.
        if (Recipes.All.Has(part))
            Recipes.All.Draw(canvas, part, who.Own);
    }

    /// <summary>
    /// With a second word, as in `neck brooch sun`, the line brings its own trim colour; other
    /// colour names still go to who.Own.
    /// </summary>
    private static Func<string, SKColor?> Accent(Character who, string key) =>
        who.Words(key).Count > 1 ? name => name == "trim" ? who.Color(key, "trim", 1) : who.Own(name) : who.Own;

    public static IEnumerable<(string Part, bool OnFace, Func<string, SKColor?> Own)> Extras(Character who)
    {
        foreach (var word in who.Words("extras"))
        {
            // `glasses:ink` gives `extra.glasses` with ink as its pin colour. Without exactly one
            // colon the whole word is the name, and the pin takes her trim colour.
            var (name, color) = word.Split(':') is [var first, var second] ? (first, Palette.Parse(second)) : (word, who.Trim);
            yield return ("extra." + name, name is "glasses" or "roundglasses" or "bandage" or "freckles" or "mole" or "eyepatch",
                text => text == "pin" ? color : who.Own(text));
        }
    }
}
