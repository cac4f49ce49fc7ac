/*
 * Draws a weapon from flat parts, chosen by its kind. The two public forms of Draw settle the two
 * free colours, standard ones or a student's own, and pass them to the private one. That one asks
 * Parts for the shapes and paints them in order on a layer, which gets its drop shadow as a whole
 * when it is merged back.
 */
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>A weapon as its screens show it, 480 x 240, by kind. It points to the right, like the small signs.</summary>
internal static class WeaponPictures
{
    /// <summary>
    /// Fixed colours, for the parts that do not follow the owner's clothes.
    /// </summary>
    private static readonly SKColor steel = SKColor.Parse("AEBBCD"), dark = SKColor.Parse("56617E"), wood = SKColor.Parse("B98357");

    /// <summary>As everybody may have it.</summary>
    public static void Draw(SKCanvas canvas, string kind) => Draw(canvas, kind, Palette.Teal.Lit(0.18), Palette.Sun);

    /// <summary>A student's own, in the colours of her clothes.</summary>
    public static void Draw(SKCanvas canvas, Character who) =>
        Draw(canvas, who.WeaponType, who.Coat, who.Words("weapon").Count > 1 ? who.Color("weapon", "sun", 1) : who.Trim);

    /// <summary>
    /// Each kind uses both free colours: coat for one or two large parts, trim for the narrow
    /// strips.
    /// </summary>
    private static void Draw(SKCanvas canvas, string kind, SKColor coat, SKColor trim)
    {
        // The edge and the shade of the whole, so that it stands out from dark cards and light ones.
        using var glow = new SKPaint
        {
            ImageFilter = SKImageFilter.CreateDropShadow(0, 5, 5, 5, Palette.Ink.Alpha(0.45)),
        };
        // Without the layer the filter would have to go to the single parts, and those would cast
        // shadows on one another.
        canvas.SaveLayer(glow);
        // Later parts cover earlier ones, so the order in Parts belongs to the drawing.
        foreach (var (path, color) in Parts(kind, coat, trim))
            canvas.Shape(path, color, 5, 7);
        // Merges the layer through glow; the shadow, 5 below, appears at this step.
        canvas.Restore();
    }

    /// <summary>
    /// Lists the parts from back to front. In HG the grip starts at y 118 and the steel body,
    /// listed later, reaches down to 122 at its left, so it covers the joint. SR and RG share a
    /// picture, as do RL, MT and FT. A kind without an arm of its own falls to the last one, so an
    /// unknown kind still draws a weapon and does not throw. R takes left, top, width, height and
    /// corner radius: R 330 82 26 14 4 ends at 356, 96.
    /// </summary>
    private static (string Path, SKColor Color)[] Parts(string kind, SKColor coat, SKColor trim) => kind switch
    {
        "HG" =>
        [
            ("M150 118 L206 118 L192 204 C190 212 138 212 140 202Z", coat), ("M206 128 L252 128 C252 160 226 164 200 158Z", dark),
            ("R 330 82 26 14 4", dark), ("M132 66 L334 66 C342 66 344 70 344 78 L344 112 L150 122 L126 106Z", steel),
            ("R 150 76 46 24 4", dark), ("R 214 100 120 12 5", trim),
        ],
        "SMG" =>
        [
            ("M62 84 L134 84 L134 98 L82 100 L82 154 L62 154Z", dark), ("M226 130 L262 130 L252 214 L216 210Z", dark),
            ("M150 134 L184 134 L172 188 L140 184Z", dark), ("R 332 94 66 20 6", dark), ("R 388 88 20 32 5", steel),
            ("M126 76 L318 76 L338 90 L338 122 L300 138 L126 138Z", coat), ("R 166 62 96 16 5", steel), ("R 150 94 84 12 5", trim),
        ],
        "SG" =>
        [
            ("M30 128 L150 98 L158 130 L70 176 L34 178Z", wood), ("R 262 90 184 17 6", steel), ("R 262 110 150 14 6", dark),
            ("M140 132 L176 132 L166 168 L134 164Z", wood), ("M144 84 L272 84 L272 132 L144 136Z", steel),
            ("R 292 104 96 30 9", coat), ("R 176 96 58 14 5", trim),
        ],
        "SR" or "RG" =>
        [
            ("M22 122 L116 106 L128 138 L70 172 L24 172Z", coat), ("R 284 108 160 12 4", dark), ("R 430 101 30 26 5", steel),
            ("M142 136 L174 136 L162 184 L130 180Z", dark), ("R 204 132 36 32 5", dark), ("M112 100 L298 100 L314 112 L314 126 L270 140 L112 140Z", steel),
            ("R 162 82 14 20 2", dark), ("R 232 82 14 20 2", dark), ("R 138 54 134 32 11", dark), ("R 260 49 26 42 7", coat), ("R 180 112 80 12 5", trim),
        ],
        "MG" =>
        [
            ("M24 104 L106 96 L106 142 L46 158 L24 152Z", dark), ("R 318 96 120 19 5", steel), ("R 426 89 26 33 5", dark),
            ("M350 116 L362 116 L338 196 L322 196Z M364 116 L378 116 L404 196 L388 196Z", dark), ("M118 140 L150 140 L140 186 L108 182Z", dark),
            ("R 178 132 92 66 8", steel), ("M98 76 L310 76 L334 92 L334 126 L290 142 L98 142Z", coat), ("R 128 62 86 14 6", dark), ("R 196 146 56 10 5", trim),
        ],
        "GL" =>
        [
            ("M40 116 L130 98 L130 140 L72 168 L40 162Z", wood), ("M150 138 L182 138 L170 190 L138 186Z", dark), ("R 306 80 118 40 9", coat),
            ("R 410 72 28 56 6", steel), ("M120 84 L234 84 L234 136 L120 140Z", steel), ("R 204 74 108 94 24", dark), ("R 216 88 84 13 6", steel),
            ("R 216 140 84 13 6", steel), ("R 216 112 84 16 6", trim), ("R 336 62 20 22 3", dark), ("R 334 124 62 22 8", wood),
        ],
        "RL" or "MT" or "FT" =>
        [
            ("M156 128 L190 128 L182 190 L148 186Z", dark), ("M258 128 L288 128 L282 178 L252 174Z", dark), ("M22 76 L66 88 L66 124 L22 138Z", dark),
            ("R 58 80 330 54 9", coat), ("M384 70 L440 64 L440 150 L384 144Z", steel), ("R 112 80 22 54 2", trim), ("R 312 80 22 54 2", trim),
            ("R 194 54 74 22 6", dark),
        ],
        _ =>
        [
            ("M28 112 L124 100 L124 142 L58 170 L28 164Z", coat), ("M214 134 L252 134 L240 204 L200 196Z", dark), ("M142 136 L174 136 L162 188 L130 184Z", dark),
            ("R 364 103 82 15 4", dark), ("R 430 96 24 29 5", steel), ("M296 90 L376 96 L376 126 L296 132Z", coat),
            ("M114 84 L302 84 L302 130 L254 142 L114 140Z", steel), ("R 152 68 122 17 5", dark), ("R 150 102 84 13 5", trim),
        ],
    };
}
