using System.Numerics;
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>
/// What a portrait wears from the neck to the waist, painted around the figure's torso: the lowest rows of its texture, which begin and end
/// at the middle of the back.
/// </summary>
public sealed partial class Figure
{
    /// <summary>Of a student's texture: its face, its eyelids, its cloth.</summary>
    public const int TextureHeight = Eyelids.TextureHeight + ClothHeight;

    private const int ClothHeight = 256;

    /// <summary>The portrait's first row that is shown, and the figure's heights at which they lie.</summary>
    private const float ClothTop = 444, TopHeight = 0.84f, EndHeight = 0.505f;

    private int ClothRow => PictureHeight - ClothHeight;

    /// <summary>`around` goes from 0 to 1 once around the body, from the middle of the back.</summary>
    private Vector2 ClothAt(float around, float height)
    {
        // The picture lies flat on the chest and on the back.
        var sin = MathF.Sin(around * MathF.Tau);
        var across = around is > 0.25f and < 0.75f ? 0.5f + sin / 4 : around <= 0.25f ? 1 - sin / 4 : -sin / 4;
        var down = Math.Clamp((TopHeight - height) / (TopHeight - EndHeight), 0.004f, 0.996f);
        return new(Math.Clamp(across, 0.001f, 0.999f), (ClothRow + down * ClothHeight) / Solid.TextureHeight);
    }

    private void PaintCloth(SKCanvas canvas)
    {
        // Half of the portrait's width that the chest shows: its arms are left out. A gi's belt lies lower than the portrait's.
        var clothes = who.Word("clothes", "blazer");
        var half = clothes == "tactical" ? 78 : 86;
        var end = clothes == "gi" ? 688 : 738;
        canvas.Save();
        canvas.ClipRect(new SKRect(0, ClothRow, Solid.TextureWidth, ClothRow + ClothHeight));
        canvas.Clear(who.Coat);
        foreach (var middle in (ReadOnlySpan<int>)[0, Solid.TextureWidth, Solid.TextureWidth / 2])
        {
            canvas.Save();
            canvas.ClipRect(new SKRect(middle - 256, ClothRow, middle + 256, ClothRow + ClothHeight));
            canvas.Translate(middle, ClothRow);
            canvas.Scale(256f / half, ClothHeight / (end - ClothTop));
            canvas.Translate(-256, -ClothTop);
            if (middle == Solid.TextureWidth / 2)
                PaintFront(canvas);
            else
                PaintBack(canvas);
            canvas.Restore();
        }
        canvas.Restore();
    }

    private void PaintFront(SKCanvas canvas)
    {
        canvas.Fill("M222 430L290 430L290 470L256 500L222 470Z", who.Skin);
        Recipes.All.Draw(canvas, "clothes." + who.Word("clothes", "blazer"), who.Own);
        if (who.Word("neck", "none") is not ("scarf" or "ribbon" or "bow"))
            Portraits.Neckwear(canvas, who);
    }

    private void PaintBack(SKCanvas canvas)
    {
        var (coat, trim) = (who.Coat, who.Trim);
        switch (who.Word("clothes", "blazer"))
        {
            case "sailor":
                canvas.Fill("M150 430L362 430L340 580L172 580Z", trim);
                canvas.Stroke("M168 430L186 566L326 566L344 430", Palette.White, 4);
                canvas.Stroke("M150 430L172 580L340 580L362 430", trim.Line(), 3.5f);
                break;
            case "tactical":
                canvas.Fill("M150 540L362 540L362 760L150 760Z", trim);
                canvas.Stroke("M150 540L362 540M190 600L322 600M190 640L322 640", trim.Line(), 3);
                break;
            case "overall":
                canvas.Fill("M150 630L362 630L362 760L150 760Z", trim);
                canvas.Stroke("M196 430L300 640M316 430L212 640", trim, 22);
                canvas.Stroke("M150 630L362 630", trim.Line(), 3.5f);
                break;
            case "oilskin":
                canvas.Stroke("M150 639L362 639", who.Shirt, 18);
                canvas.Fill("M150 430L362 430L352 500C310 536 202 536 160 500Z", trim);
                canvas.Stroke("M150 490L160 500C202 536 310 536 352 500L362 490", trim.Line(), 3.5f);
                break;
            case "apron":
                canvas.Stroke("M206 430L206 480M306 430L306 480", trim, 16);
                canvas.Stroke("M150 700L362 700", trim, 20);
                break;
            case "hoodie" or "kimono" or "parka" or "cape":
                canvas.Stroke("M206 690C216 700 226 704 240 706M306 690C296 700 286 704 272 706", coat.Line(), 2.4f);
                break;
            default:
                canvas.Stroke("M256 440L256 760", coat.Line(), 2.6f);
                canvas.Stroke("M196 660C200 690 200 720 196 760M316 660C312 690 312 720 316 760", coat.Line(), 2.2f);
                break;
        }
    }
}
