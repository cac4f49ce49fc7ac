/*
 * Lists the pictures of the raids as drawing jobs: portraits, backgrounds, list entries and a
 * chart. Add paints nothing itself; it puts actions into `drawn`, and each one, when run, hands a
 * name, a size and a painter to `add`. The painters lay a backdrop first, then mostly the waves of
 * Sea, and a boss on top where there is one.
 */
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>The raids' bosses, and what lies behind them.</summary>
internal static class RaidPictures
{
    private const string Folder = "UIs/02_Tactics/06_Raid/", City = "UIs/01_Common/38_WorldRaid/";

    /// <summary>
    /// Boss is both the key for Pictures.Who and the end of the files' names, so renaming one
    /// changes the other. Color tints the sea and the shade over the scene.
    /// </summary>
    private static readonly (string Boss, string Scene, SKColor Color)[] bosses =
    [
        ("Lanternking", "HarbourNight", Palette.Coral), ("Bellwarden", "StreetNight", Palette.Navy),
        ("Undertow", "StreetBelow", Palette.Teal),
    ];

    /// <summary>The Lanternking wears another lantern in each of three places: its light, his cloth and its paper, as in his fights.</summary>
    public static IReadOnlyList<Character> Kings { get; } =
    [
        King("Street", "FFE68A", "2F6C84", "F7B32E"),
        King("Park", "FFDDA0", "3E7F5E", "F07F9C"),
        King("Harbour", "B8F2C0", "2F4C86", "2FAE9E"),
    ];

    /// <summary>
    /// Writes the look as text, one line for each part, as for any character. The light colours the
    /// eyes, cloth and paper the cape; mask and brooch are the same in all three places.
    /// </summary>
    private static Character King(string place, string light, string cloth, string paper) =>
        new("Lanternking_" + place, $"[look]\nmask lantern\neyes round {light}\nclothes cape {cloth} {paper} ink\nneck brooch sun");

    public static void Add(List<Action> drawn, Action<string, int, int, Action<SKCanvas>> add)
    {
        // The kings get only portraits, told apart by the place in their Id. The plain Lanternking
        // comes with the bosses below and has the other pictures as well.
        foreach (var king in Kings)
            AddPortrait(king, Palette.Coral);
        foreach (var (boss, scene, color) in bosses)
        {
            AddPortrait(Pictures.Who(boss), color);
            // The action runs later, yet keeps the right boss, because each turn of the foreach
            // has variables of its own.
            drawn.Add(() => add(Folder + "Bg_Raidboss_" + boss, 1280, 720, canvas =>
            {
                canvas.Save();
                Pictures.Scene(canvas, scene, 1280);
                canvas.Restore();
                canvas.Fill("R 0 0 1280 720 0", color.Shade().Alpha(0.45));
                Sea(canvas, color, 1280, 720);
            }));
            drawn.Add(() => add($"{City}Parcel_{boss}", 320, 320, canvas =>
            {
                // A square of 316 with corners of 158 is a circle, 2 pixels inside the picture's
                // edge. The clip must come before Bust, which fills the whole area.
                canvas.ClipRoundRect(new(SKRect.Create(2, 2, 316, 316), 158, 158), antialias: true);
                Bust(canvas, boss, color, 320, 320);
            }));
            drawn.Add(() => add($"{City}List_{boss}", 560, 280, canvas => Bust(canvas, boss, color, 560, 280)));
        }
        drawn.Add(() => add(City + "Location_WorldRaid_BG_814", 1560, 878, Breakwater));
        drawn.Add(() => add(Folder + "Bg_EliminateRaid_Sea", 1280, 720, canvas =>
        {
            canvas.Fill("R 0 0 1280 720 0", Palette.Navy.Shade());
            Sea(canvas, Palette.Teal, 1280, 720);
        }));
        drawn.Add(() => add(Folder + "Bg_EliminateRaid_Chart", 1280, 640, Chart));

        // The sea goes first, so the boss stands before the waves.
        void AddPortrait(Character who, SKColor sea) => drawn.Add(() => add(Folder + "Portrait_Raidboss_" + who.Id, 512, 512, canvas =>
        {
            Sea(canvas, sea, 512, 512);
            Pictures.Place(canvas, who, Mood.All[0], 512, 512, 256, 300, 0.92f);
        }));
    }

    /// <summary>
    /// The figure's numbers are fixed while width and height vary, so the round and the wide
    /// picture share one painter.
    /// </summary>
    private static void Bust(SKCanvas canvas, string boss, SKColor color, int width, int height)
    {
        canvas.Fill(FormattableString.Invariant($"R 0 0 {width} {height} 0"), color.Shade().Shade());
        Sea(canvas, color, width, height);
        Pictures.Place(canvas, Pictures.Who(boss), Mood.All[0], width, height, 256, 300, 0.58f);
    }

    /// <summary>A long wall of stones in the evening sea, with lanterns on it.</summary>
    private static void Breakwater(SKCanvas canvas)
    {
        canvas.Save();
        Pictures.Scene(canvas, "HarbourDusk", 1560);
        canvas.Restore();
        // Darkens the scene evenly before sea and wall are laid over it, so these stand out.
        canvas.Fill("R 0 0 1560 878 0", Palette.Navy.Alpha(0.35));
        Sea(canvas, Palette.Teal, 1560, 878);
        canvas.Fill("M0 792 C380 716 1100 704 1560 760 L1560 878 L0 878Z", Palette.Slate.Shade());
        // The lit top of the wall. Its upper edge is the curve on which the lanterns stand, so the
        // numbers in Along must follow any change here.
        canvas.Fill("M0 780 C380 704 1100 692 1560 748 L1560 776 C1100 722 380 734 0 810Z", Palette.Sand);
        for (var i = 0; i < 9; i++)
        {
            // Along the wall's upper edge.
            var (x, y) = (Along(0, 380, 1100, 1560), Along(780, 704, 692, 748));
            // The post reaches 6 pixels below the edge, so that it stands in the wall. Invariant
            // formatting is needed because a decimal comma would break the path's text.
            canvas.Fill(FormattableString.Invariant($"R {x - 3} {y - 64} 6 70 2"), Palette.Cocoa);
            canvas.Fill(FormattableString.Invariant($"R {x - 15} {y - 92} 30 36 12"), Palette.Sun);
            // The glow has the same middle as the lantern, 74 pixels above the edge, and lies over
            // it.
            canvas.Fill(FormattableString.Invariant($"R {x - 34} {y - 110} 68 72 32"), Palette.Sun.Alpha(0.22));

            float Along(float a, float b, float c, float d)
            {
                // A point on a cubic Bézier curve, where `t` and `rest` add up to 1. The halves
                // keep the first and last lantern off the picture's ends. For i = 4 both are 0.5,
                // which gives x = 750 and y = 714.5.
                var (t, rest) = ((i + 0.5f) / 9, (8.5f - i) / 9);
                return a * rest * rest * rest + 3 * b * rest * rest * t + 3 * c * rest * t * t + d * t * t * t;
            }
        }
    }

    /// <summary>Street, park and harbour, as somebody has drawn them on sailcloth.</summary>
    private static void Chart(SKCanvas canvas)
    {
        canvas.Shape("R 12 12 1256 616 26", Palette.Sand, 8, 10);
        canvas.Fill("R 44 44 1192 552 16", Palette.Paper.Alpha(0.6));
        foreach (var (place, color) in new[]
        {
            ("M110 220 C170 120 330 140 360 250 C390 370 260 440 170 400 C100 370 70 290 110 220Z", Palette.Coral),
            ("M520 260 C560 130 730 140 770 240 C800 330 720 430 630 420 C540 410 500 340 520 260Z", Palette.Leaf),
            ("M930 210 C1010 130 1170 170 1180 280 C1190 390 1080 440 980 410 C890 380 880 270 930 210Z", Palette.Navy),
        })
        {
            canvas.Fill(place, color.Alpha(0.4));
        }
        // The two paths span the gaps between the places, from x = 360 to 520 and from 770 to 930,
        // where the outlines above have their outer points.
        canvas.Fill("M360 300 L520 300 L520 308 L360 308Z", Palette.Cocoa.Alpha(0.6));
        canvas.Fill("M770 300 L930 300 L930 308 L770 308Z", Palette.Cocoa.Alpha(0.6));
        Icons.Glyph(canvas, "glyph.Wave", 560, 470, 110, Palette.Teal);
    }

    /// <summary>Waves that rise one behind the other.</summary>
    private static void Sea(SKCanvas canvas, SKColor color, float width, float height)
    {
        // Each row begins lower, has shorter waves and covers part of the one before. At 1280 by
        // 720 the rows start at 446.4, 540 and 633.6, with waves 426.7, 320 and 256 long.
        for (var row = 0; row < 3; row++)
        {
            var (top, length) = (height * (0.62f + row * 0.13f), width / (3 + row));
            var wave = FormattableString.Invariant($"M0 {height} L0 {top}");
            // Each wave starts and ends at `top`, with both control points above it, so it swells
            // upwards and meets the next in a sharp trough.
            for (var x = 0f; x < width; x += length)
                wave += FormattableString.Invariant($" C{x + length * 0.3f} {top - height * 0.14f} {x + length * 0.62f} {top - height * 0.1f} ")
                    + FormattableString.Invariant($"{x + length} {top}");
            // Closed along the lower edge, so the area below the waves is filled. Rows get lighter
            // towards the front and let a quarter of what is behind them through.
            canvas.Fill(wave + FormattableString.Invariant($" L{width} {height}Z"), color.Shade().Lit(0.12 * row).Alpha(0.75));
        }
    }
}
