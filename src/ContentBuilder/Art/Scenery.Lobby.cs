/*
 * Paints the lobby from back to front: wall, window with the harbour in it, curtains, seat, floor,
 * and last the plant and the lamp table in the corners. LobbyRoom derives two lights from the
 * hour, one for the view and a softer one for the room, and hands the softer one or colours made
 * with it to its helpers. Later layers hide the raw ends of earlier ones, so the order of drawing
 * matters.
 */
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>
/// The room in which students wait for their teacher: a window as wide as the wall, over the harbour. Its middle stays free for the
/// student that stands there.
/// </summary>
public static partial class Scenery
{
    /// <summary>
    /// Pairs a picture's name with the hour to hand to LobbyRoom.
    /// </summary>
    public static readonly (string Name, Hour Hour)[] LobbyRooms = [("Room", Hour.Day), ("RoomDusk", Hour.Dusk), ("RoomNight", Hour.Night)];

    public static void LobbyRoom(SKCanvas canvas, Hour hour)
    {
        var outside = Of(hour);
        // The room keeps 35 percent of the darkness outside and a tint drawn towards white, so
        // night falls in the window more than on the furniture.
        var inner = outside with { Dark = outside.Dark * 0.35, Tint = outside.Tint.Mix(SKColors.White, 0.45) };
        SKColor wall = C("F3E8D6").At(inner), wood = C("A8714E").At(inner), floor = C("C99A6E").At(inner), cloth = C("CFE4DD").At(inner);
        Quad(canvas, 0, 0, 1920, 1080, wall);

        // The view, a little hazy behind the glass.
        const float left = 250, right = 1670, top = 56, sill = 806;
        // The outline reaches 6 further than the wood drawn over it, which leaves a line of that
        // width around the frame.
        Widgets.Box(canvas, left - 26, top - 26, right - left + 52, sill - top + 40, 26, wood.Line());
        Widgets.Box(canvas, left - 20, top - 20, right - left + 40, sill - top + 28, 20, wood);
        canvas.Save();
        canvas.ClipRect(new SKRect(left, top, right, sill));
        // Two saves are nested: the inner one undoes the scaling, while the outer keeps the clip,
        // so haze and reflections use the room's coordinates and still end at the glass.
        canvas.Save();
        canvas.Translate(left - 110, top - 70);
        // From (140, -14), the 1920 by 1080 view shrinks to about 1651 by 929 and still covers the
        // opening, which ends at (1670, 806). A smaller scale or another offset must keep that
        // cover.
        canvas.Scale(0.86f);
        Harbour(canvas, hour);
        canvas.Restore();
        Quad(canvas, left, top, right - left, sill - top, outside.Haze.Alpha(hour == Hour.Night ? 0.06 : 0.16));
        foreach (var x in new[] { 330f, 1010f, 1180f })
            Poly(canvas, SKColors.White.Alpha(0.1), x, sill, x + 300, top, x + 400, top, x + 100, sill);
        canvas.Restore();
        // Slim bars leave the middle open.
        foreach (var x in new[] { 560f, 1346f })
        {
            // Both bars stand 310 from their side of the window, which leaves 772 between them.
            Quad(canvas, x, top, 14, sill - top, wood);
            Quad(canvas, x + 10, top, 4, sill - top, wood.Shade());
        }
        Quad(canvas, left, 236, right - left, 12, wood);
        Quad(canvas, left, 246, right - left, 4, wood.Shade());

        foreach (var side in new[] { -1, 1 })
            Curtain(canvas, side, cloth);
        // The rail comes after the curtains to cover their upper edges at 28.
        Quad(canvas, 0, 0, 1920, 26, wood);
        Quad(canvas, 0, 24, 1920, 7, wood.Line());

        // The seat below the window, with cushions.
        var seat = C("F7F1E4").At(inner);
        // The ledge and seat go over the lower frame and the curtains' hems, which reach down to
        // 846.
        Quad(canvas, 0, sill, 1920, 26, wood.Lit(0.16));
        Quad(canvas, 0, sill + 24, 1920, 6, wood.Line());
        Quad(canvas, 0, sill + 30, 1920, 96, seat);
        for (var x = 120f; x < 1920; x += 240)
            Quad(canvas, x, sill + 44, 4, 68, seat.Shade());
        // A cushion's origin is at its foot, so sill + 6 rests it on the ledge and the angle tips
        // it about that point.
        Cushion(canvas, 330, sill + 6, -9, Palette.Coral.At(inner));
        Cushion(canvas, 452, sill + 8, 7, Palette.Sun.At(inner));
        Cushion(canvas, 1560, sill + 6, 10, Palette.Teal.At(inner));

        using (var ground = Shapes.Path("M0 932 L1920 932 L1920 1080 L0 1080Z"))
            canvas.Fill(ground, Shapes.Gradient(new(0, 932), new(0, 1080), floor, floor.Shade().Mix(floor, 0.6)));
        Quad(canvas, 0, 926, 1920, 8, floor.Line());
        // The boards fan out from x 960, with gaps of 170 at the wall and 260 at the bottom edge.
        for (var i = -5; i < 16; i++)
            Poly(canvas, floor.Shade().Alpha(0.5), 960 + (i - 5) * 170f, 934, 963 + (i - 5) * 170f, 934, 972 + (i - 5) * 260f, 1080,
                966 + (i - 5) * 260f, 1080);
        // Light from the window falls at dusk too; its patches slant left and widen from 240 to
        // 280.
        if (hour != Hour.Night)
            foreach (var x in new[] { 300f, 620f, 1400f })
                Poly(canvas, C("FFF3D0").Alpha(0.26), x, 934, x + 240, 934, x + 150, 1080, x - 130, 1080);

        Plant(canvas, 150, 950, inner);
        BooksAndLamp(canvas, 1772, 960, inner, hour);
    }

    /// <summary>
    /// Draws the left curtain; a positive side mirrors it, so that x becomes 1920 - x and both
    /// share one set of shapes.
    /// </summary>
    private static void Curtain(SKCanvas canvas, int side, SKColor cloth)
    {
        canvas.Save();
        if (side > 0)
        {
            canvas.Translate(1920, 0);
            canvas.Scale(-1, 1);
        }
        canvas.Shape("M96 28 L356 28 C352 240 318 420 214 560 C206 640 226 760 236 846 L104 846Z", cloth, 4, 16);
        // The factors gather the folds towards the tie: an offset of 138 at the top shrinks to
        // about 63 at 556.
        foreach (var x in new[] { 0f, 44f, 92f, 138f })
            canvas.Stroke(FormattableString.Invariant($"M{150 + x} 36 C{150 + x * 0.96f} 250 {142 + x * 0.7f} 420 {134 + x * 0.46f} 556"),
                cloth.Shade().Alpha(0.75), 5);
        foreach (var x in new[] { 0f, 34f, 66f })
            canvas.Stroke(FormattableString.Invariant($"M{132 + x} 600 C{130 + x} 690 {134 + x} 760 {136 + x} 836"), cloth.Shade()
                .Alpha(0.75), 5);
        // Drawn last, the tie covers the lower ends of the upper folds.
        canvas.Shape("M100 546 L226 540 C232 556 230 578 222 590 L100 596Z", Palette.Sun.Mix(cloth, 0.15), 4, 6);
        canvas.Restore();
    }

    private static void Cushion(SKCanvas canvas, float x, float y, float turn, SKColor color)
    {
        canvas.Save();
        canvas.Translate(x, y);
        canvas.RotateDegrees(turn);
        canvas.Shape("M-62 -104 C-30 -94 30 -94 62 -104 C56 -72 56 -36 62 -4 C30 -12 -30 -12 -62 -4 C-56 -36 -56 -72 -62 -104Z", color,
            4.5f, 12);
        canvas.Stroke("M-36 -78 L36 -78 M-36 -30 L36 -30", SKColors.White.Alpha(0.55), 4);
        canvas.Restore();
    }

    private static void Plant(SKCanvas canvas, float x, float y, Light light)
    {
        var leaf = C("5FA57A").At(light);
        // Outer leaves come first, so the upright ones overlap them. The lean also sets the
        // colour: 62 degrees mixes in 0.31 of teal, 8 degrees only 0.04.
        foreach (var (turn, size) in new[] { (-62f, 0.86f), (58f, 0.9f), (-34f, 1.06f), (32f, 1.1f), (-8f, 1.25f), (12f, 1.02f) })
        {
            canvas.Save();
            canvas.Translate(x, y - 120);
            canvas.RotateDegrees(turn);
            canvas.Scale(size);
            canvas.Shape("M-5 10 C-52 -60 -56 -170 0 -276 C56 -170 52 -60 5 10Z", leaf.Mix(Palette.Teal.At(light), Math.Abs(turn) / 200), 4,
                14);
            canvas.Stroke("M0 0 L0 -220 M0 -70 L28 -110 M0 -70 L-28 -110 M0 -130 L24 -166 M0 -130 L-24 -166", leaf.Lit(0.35), 3.4f);
            canvas.Restore();
        }
        // The pot's rim lies 16 above the point where the leaves meet, so drawing it afterwards
        // hides their stems.
        canvas.Shape(FormattableString.Invariant($"M{x - 82} {y - 136} L{x + 82} {y - 136} L{x + 62} {y + 26} L{x - 62} {y + 26}Z"),
            C("F4F1E8").At(light), 5, 18);
        canvas.Fill(FormattableString.Invariant($"M{x - 75} {y - 84} L{x + 60} {y - 84} L{x + 56} {y - 58} L{x - 71} {y - 58}Z"),
            Palette.Navy.At(light).Lit(0.1));
    }

    /// <summary>On a low table in the corner.</summary>
    private static void BooksAndLamp(SKCanvas canvas, float x, float y, Light light, Hour hour)
    {
        // The lamp is lit at dusk and at night. The discs overlap, so the glow steps up inwards,
        // from 0.1 at the rim to about 0.38 in the middle.
        if (hour != Hour.Day)
            foreach (var (radius, alpha) in new[] { (330f, 0.1), (220f, 0.14), (130f, 0.2) })
                Oval(canvas, x + 26, y - 300, radius, radius, C("FFE9A8").Alpha(alpha));
        var wood = C("A8714E").At(light);
        canvas.Shape(FormattableString.Invariant($"R {x - 150} {y - 98} 330 30 10"), wood.Lit(0.12), 5, 10);
        foreach (var leg in new[] { -122f, 134f })
            canvas.Shape(FormattableString.Invariant(
                $"M{x + leg - 10} {y - 68} L{x + leg + 12} {y - 68} L{x + leg + 6} {y + 60} L{x + leg - 4} {y + 60}Z"), wood, 4, 6);
        // The books stack by their numbers: the lower one ends at y - 98, on the table top, and
        // the upper one at y - 130, where the lower begins.
        canvas.Shape(FormattableString.Invariant($"R {x - 130} {y - 130} 126 32 6"), Palette.Teal.At(light), 4, 6);
        canvas.Shape(FormattableString.Invariant($"R {x - 118} {y - 158} 108 28 6"), Palette.Coral.At(light), 4, 6);
        canvas.Shape(FormattableString.Invariant($"M{x + 18} {y - 98} L{x + 34} {y - 98} L{x + 32} {y - 270} L{x + 20} {y - 270}Z"),
            Palette.Navy.At(light), 4, 4);
        canvas.Shape(FormattableString.Invariant($"M{x - 22} {y - 256} L{x + 74} {y - 256} L{x + 54} {y - 356} L{x - 2} {y - 356}Z"),
            (hour == Hour.Day ? C("F6E3AE") : C("FFE59A")).At(hour == Hour.Day ? light : Of(Hour.Day)), 5, 12);
    }
}
