/*
 * Paints a room or a whole cut-open house onto a canvas that the caller supplies. `Zone` looks up
 * a room's colours and furnishing method by zone number, clips to the room, lays down wall or open
 * sky, then floor, then furniture. `Map` paints the outdoor scene, walls and roof, then calls
 * `Zone` four times with the canvas moved to each of `RoomPlaces`. The furnishing methods work in
 * room coordinates, origin at the top left and floor from y 410. Later strokes cover earlier ones,
 * so the order of calls decides what stands in front.
 */
using SkiaSharp;

namespace Zorv.ContentBuilder;

// Three houses of the school, cut open, and what their rooms look like from within.
public static partial class Scenery
{
    /// <summary>Higher than any window shows, for narrow ones; the house begins `MapMargin` below the upper edge.</summary>
    public const int MapWidth = 3400, MapHeight = 2240, MapMargin = 340;

    /// <summary>Of a room; its floor begins at `RoomFloor`.</summary>
    public const int RoomWidth = 1180, RoomHeight = 520, RoomFloor = 410;

    /// <summary>Where a house's four rooms lie in its map.</summary>
    public static readonly (int X, int Y)[] RoomPlaces = [(500, 890), (1720, 890), (500, 330), (1720, 330)];

    /// <summary>
    /// Shared by shelves, trees and bushes, in the open-air rooms too, so that they are drawn with
    /// `Dark` at 0 whatever the hour behind them.
    /// </summary>
    private static readonly Light indoors = Of(Hour.Day) with { Dark = 0 };

    /// <summary>By zone: wall, floor and what stands there.</summary>
    private static readonly Dictionary<int, (string Wall, string Floor, Action<SKCanvas> Furnish)> rooms = new()
    {
        [101] = ("F5DFC4", "B97D55", Lounge),
        [102] = ("DCE8E6", "C9B08E", Archive),
        [103] = ("F7EFDB", "D9B48A", Kitchen),
        [104] = ("", "D8CDB8", Roof),
        [201] = ("C9A77C", "5FB3BF", Boathouse),
        [202] = ("", "8CC49A", Waterside),
        [203] = ("E4EEDF", "D3A877", RowingHall),
        [204] = ("EAD7E2", "A9714A", Stage),
        [301] = ("C9CFE0", "8A7F9C", Clockwork),
        [302] = ("D9D3EA", "9A7C6B", StarArchive),
        [303] = ("", "7E7AA0", Dome),
        [304] = ("E6DAF0", "B08D78", Attic),
    };

    /// <summary>
    /// A live view of the table's keys, so a room added to `rooms` turns up here by itself; a
    /// dictionary promises no order, so sort if order matters.
    /// </summary>
    public static IEnumerable<int> Zones => rooms.Keys;

    /// <summary>
    /// Draws at the canvas origin, so the caller translates first. A zone missing from `rooms`
    /// throws before `Save`, which leaves the canvas state as it was. The clip lets furnishing
    /// methods draw past the room's edges without spoiling what lies beside it.
    /// </summary>
    public static void Zone(SKCanvas canvas, int zone)
    {
        var (wall, floor, furnish) = rooms[zone];
        canvas.Save();
        canvas.ClipRect(new SKRect(0, 0, RoomWidth, RoomHeight));
        // Rooms 104, 202 and 303 have no wall colour and get a sky instead, by night for 303 and
        // by day for the other two.
        if (wall != "")
        {
            Quad(canvas, 0, 0, RoomWidth, RoomHeight, C(wall));
            // This darker band runs from 290 to 290 + 120 = 410, which is `RoomFloor` written out
            // as a number, so the two have to move together.
            Quad(canvas, 0, 290, RoomWidth, 120, C(wall).Shade().Mix(C(wall), 0.55));
            Quad(canvas, 0, 284, RoomWidth, 8, C(wall).Line().Mix(C(wall), 0.5));
        }
        else
        {
            OpenAir(canvas, zone == 303 ? Hour.Night : Hour.Day, zone);
        }
        // Painted after the wall or sky, so it covers whatever of them reaches below the floor
        // line.
        Quad(canvas, 0, RoomFloor, RoomWidth, RoomHeight - RoomFloor, C(floor));
        Quad(canvas, 0, RoomFloor - 6, RoomWidth, 8, C(floor).Line());
        // Floor seams fan out from the middle, 590 being half of `RoomWidth`, and widen from 4 to
        // 10 towards the viewer. For x = 36 the top runs from 96 to 100 and the shift is (36 -
        // 590) * 0.12 = -66.5, so the foot runs from about 29.5 to 39.5. Starting at -200 and
        // ending beyond the width keeps the corners filled despite the slant.
        for (var x = -200; x < RoomWidth + 200; x += 118)
            Poly(canvas, C(floor).Shade().Alpha(0.5), x + 60, RoomFloor, x + 64, RoomFloor, x + (x - 590) * 0.12f + 70, RoomHeight,
                x + (x - 590) * 0.12f + 60, RoomHeight);
        furnish(canvas);
        canvas.Restore();
    }

    /// <summary>
    /// Works at 0.62 scale, so filling a room 1180 wide takes about 1903 units of scenery, and the
    /// floor line at 410 lies near 661. The zone number serves as seed, which gives the open-air
    /// rooms different ones.
    /// </summary>
    private static void OpenAir(SKCanvas canvas, Hour hour, int seed)
    {
        var light = Of(hour);
        canvas.Save();
        canvas.Scale(0.62f);
        Sky(canvas, light, hour, seed, 620);
        Hills(canvas, 600, 170, C("8DB8C4").At(light, 0.4), seed);
        Terrace(canvas, -20, 1950, 690, 130, light, 0.24, seed, hour == Hour.Night);
        canvas.Restore();
    }

    /// <summary>
    /// The rectangle given is the glass; the frame reaches 12 further on every side and is painted
    /// first, so the clipped view lies on top of it.
    /// </summary>
    private static void Window(SKCanvas canvas, float x, float y, float width, float height, Hour hour = Hour.Day)
    {
        Widgets.Box(canvas, x - 12, y - 12, width + 24, height + 24, 10, Palette.Cocoa);
        canvas.Save();
        canvas.ClipRect(new SKRect(x, y, x + width, y + height));
        canvas.Translate(x - 30, y - 20);
        canvas.Scale(0.4f);
        // The seeds come from the window's position, so moving a window sideways changes its view.
        // At x = 420 the sky gets 420 and the hills 420 % 9 = 6.
        Sky(canvas, Of(hour), hour, (int)x, 560);
        Hills(canvas, 540, 160, C("8DB8C4").At(Of(hour), 0.35), (int)x % 9);
        canvas.Restore();
        // The bars come after `Restore`, in room units and over the scenery. The upright is
        // shifted by half its width of 8 to sit in the centre.
        Quad(canvas, x + width / 2 - 4, y, 8, height, Palette.Cocoa.Lit(0.1));
        Quad(canvas, x, y + height * 0.45f, width, 8, Palette.Cocoa.Lit(0.1));
    }

    /// <summary>
    /// Moves and scales the canvas so that `Shelf` can draw at its own origin; `x` and `y`
    /// therefore place that origin, and `size` shrinks outlines along with the rest.
    /// </summary>
    private static void SmallShelf(SKCanvas canvas, float x, float y, int seed, float size = 0.58f)
    {
        canvas.Save();
        canvas.Translate(x, y);
        canvas.Scale(size);
        Shelf(canvas, 0, 0, indoors, seed);
        canvas.Restore();
    }

    /// <summary>
    /// `x` and `y` mark the middle of the pot's foot, and everything grows upwards from there, to
    /// 212 times `size`. The pot comes last because its rim at -72 hides the lower ends of the
    /// leaves at -70 and -64.
    /// </summary>
    private static void Plant(SKCanvas canvas, float x, float y, float size = 1)
    {
        canvas.Save();
        canvas.Translate(x, y);
        canvas.Scale(size);
        canvas.Shape("M0 -70 C-70 -90 -80 -160 -46 -176 C-20 -160 -6 -110 0 -70Z", C("5FA377"), 4, 8);
        canvas.Shape("M0 -70 C70 -96 84 -150 56 -180 C24 -168 6 -110 0 -70Z", C("6FB588"), 4, 8);
        canvas.Shape("M0 -64 C-14 -120 -10 -190 4 -212 C24 -180 20 -110 0 -64Z", C("7FC396"), 4, 8);
        canvas.Shape("M-36 -72 L36 -72 L28 0 L-28 0Z", Palette.Coral, 4, 8);
        canvas.Restore();
    }

    /// <summary>
    /// `x` and `y` mark the foot. The post ends at y - 210, inside the shade that spans y - 262 to
    /// y - 196, so painting the shade later hides the post's tip and the middle of the glow.
    /// </summary>
    private static void Lamp(SKCanvas canvas, float x, float y)
    {
        canvas.Stroke($"M{x} {y} L{x} {y - 210}", Palette.Cocoa, 8);
        Oval(canvas, x, y - 220, 96, 80, C("FFE9A8").Alpha(0.3));
        canvas.Shape($"M{x - 34} {y - 262} L{x + 34} {y - 262} L{x + 54} {y - 196} L{x - 54} {y - 196}Z", Palette.Sun.Lit(0.35), 4, 8);
        canvas.Shape($"O {x} {y} 36 9", Palette.Cocoa, 3, 4);
    }

    /// <summary>
    /// `x` and `y` mark the middle of the base, so pass the height of the surface it stands on. The
    /// handle goes first, since its two ends lie just inside the cup's side and the body covers
    /// them.
    /// </summary>
    private static void Cup(SKCanvas canvas, float x, float y, SKColor color)
    {
        canvas.Stroke($"M{x + 18} {y - 26} C{x + 36} {y - 26} {x + 34} {y - 8} {x + 14} {y - 8}", color.Line(), 6);
        canvas.Shape($"M{x - 20} {y - 34} L{x + 20} {y - 34} L{x + 14} {y} L{x - 14} {y}Z", color, 3.5f, 5);
        canvas.Stroke($"M{x - 6} {y - 44} C{x - 14} {y - 56} {x + 4} {y - 60} {x - 4} {y - 74}", Palette.White.Alpha(0.8), 4);
    }

    /// <summary>
    /// Runs from back to front: the sofa's back begins at 216 and hides the foot of the window,
    /// whose frame reaches 252. The cups' bases at 432 and 434 fall within the table top, which
    /// spans 420 to 446, so they must follow it.
    /// </summary>
    private static void Lounge(SKCanvas canvas)
    {
        Window(canvas, 420, 60, 300, 180);
        SmallShelf(canvas, 40, 50, 4);
        canvas.Shape("O 620 470 380 40", Palette.Teal.Lit(0.25), 4, 6);
        canvas.Shape("M392 246 C392 220 420 216 440 216 L830 216 C856 216 876 226 876 250 L876 400 L392 400Z", Palette.Coral, 5, 14);
        canvas.Shape("R 410 316 450 74 18", Palette.Coral.Lit(0.16), 4, 8);
        canvas.Shape("R 352 290 72 124 24", Palette.Coral, 5, 10);
        canvas.Shape("R 846 290 72 124 24", Palette.Coral, 5, 10);
        canvas.Shape("M470 250 L548 240 L560 318 L482 326Z", Palette.Sun.Lit(0.2), 4, 8);
        canvas.Shape("M500 420 L760 420 L790 446 L470 446Z", C("C98A5A").Lit(0.2), 4, 0);
        canvas.Shape("R 470 446 320 20 6", C("C98A5A"), 4, 4);
        Cup(canvas, 570, 432, Palette.White);
        Cup(canvas, 690, 434, Palette.Sky);
        Lamp(canvas, 980, 424);
        Plant(canvas, 1090, 430);
    }

    private static void Archive(SKCanvas canvas)
    {
        for (var i = 0; i < 3; i++)
            SmallShelf(canvas, 40 + i * 300, 50, 11 + i, 0.58f);
        canvas.Stroke("M900 60 L820 420 M970 60 L920 420", Palette.Cocoa, 12);
        // The rungs' ends are worked out by hand to follow the leaning rails: at y 110 the left
        // rail is near 889 and the rung starts at 890. Moving the rails means moving these too.
        canvas.Stroke("M890 110 L962 110 M876 180 L950 180 M862 250 L940 250 M848 320 L930 320", Palette.Cocoa.Lit(0.2), 9);
        Window(canvas, 1010, 70, 130, 170);
        // The upper box is last in the list because its lower edge, 270 + 72 = 342, overlaps the
        // tops of the other two at 340. From 1040 to 1130 it straddles the place where they meet.
        foreach (var (x, y, color) in new[] { (1000f, 340f, "E3B27A"), (1080f, 340f, "D79B62"), (1040f, 270f, "EBC490") })
        {
            canvas.Shape($"R {x} {y} 90 72 6", C(color), 4, 6);
            Quad(canvas, x + 26, y + 18, 38, 18, Palette.White);
        }
        canvas.Shape("M300 440 L400 424 L440 458 L336 474Z", Palette.White, 3.5f, 3);
        canvas.Shape("M420 448 L520 440 L536 474 L440 480Z", Palette.Paper, 3.5f, 3);
    }

    private static void Kitchen(SKCanvas canvas)
    {
        // Tiles of 54 by 44 in cells of 60 by 50 leave joints of 6. As x / 10 is a multiple of 6,
        // only y decides the colour: 130 gives 13 % 3 = 1 and 230 gives 23 % 3 = 2, both white,
        // while 180 gives 18 % 3 = 0, so the middle row is a sky-blue stripe.
        for (var x = 0; x < RoomWidth; x += 60)
            for (var y = 130; y < 280; y += 50)
                Quad(canvas, x + 3, y + 3, 54, 44, ((x + y) / 10 % 3 == 0 ? Palette.Sky : Palette.White).Alpha(0.6));
        Window(canvas, 460, 40, 250, 150);
        canvas.Stroke("M800 60 L1120 60", Palette.Slate, 9);
        foreach (var (x, radius, color) in new[] { (850f, 34f, Palette.Slate), (940f, 42f, Palette.Coral), (1046f, 38f, Palette.Teal) })
        {
            canvas.Stroke($"M{x} 60 L{x} 100", Palette.Ink, 6);
            // Adding the radius to 110 puts the top edge of pans of different size at the same
            // height: a radius of 42 gives a centre at 152 and a top at 110, just under the hook.
            canvas.Shape($"O {x} {110 + radius} {radius} {radius}", color, 4, 8);
        }
        canvas.Shape("R 60 70 190 350 18", Palette.White, 5, 14);
        canvas.Stroke("M64 200 L246 200 M220 120 L220 170 M220 230 L220 290", Palette.Slate, 7);
        canvas.Shape("R 280 270 840 30 8", C("E9DDC6"), 4, 6);
        canvas.Shape("R 290 300 820 118 8", Palette.Teal, 4, 10);
        // The cupboard is 820 wide, and 820 / 5 = 164 is the step between doors. The seams run
        // from 444 to 1100, each knob 24 to the left of its seam; a change of width or door count
        // needs a new step.
        for (var i = 0; i < 5; i++)
        {
            canvas.Stroke($"M{444 + i * 164} 306 L{444 + i * 164} 412", Palette.Teal.Line(), 4);
            Oval(canvas, 420 + i * 164, 350, 7, 7, Palette.Sun);
        }
        canvas.Shape("M560 190 L700 190 L690 268 L570 268Z", Palette.Coral, 5, 10);
        canvas.Shape("R 550 180 160 18 9", Palette.Coral.Lit(0.2), 4, 4);
        canvas.Stroke("M600 168 C580 140 620 130 604 96 M656 168 C640 140 676 126 660 92", Palette.White.Alpha(0.85), 7);
        // The plate precedes the fruit, whose lower edges at 236 + 19 = 255 rest on its face.
        canvas.Shape("O 850 254 70 16", Palette.White, 4, 4);
        foreach (var (x, color) in new[] { (820f, "E8735A"), (850f, "F2B84B"), (880f, "7FB38A") })
            canvas.Shape($"O {x} 236 20 19", C(color), 3, 5);
    }

    private static void Roof(SKCanvas canvas)
    {
        // The posts end at 300 + 110 = 410, on the floor line, and the rail is painted over their
        // tops. The step of 59 divides 1180 evenly, so the last post starts exactly on the room's
        // right edge, where `Zone` clips it.
        for (var x = 0; x <= RoomWidth; x += 59)
            Quad(canvas, x, 300, 8, 110, Palette.White);
        Quad(canvas, 0, 292, RoomWidth, 14, Palette.White);
        // A fixed seed gives the same sequence of numbers on each run. One generator passes from
        // bush to bush, so adding or reordering bushes can change those that follow.
        var random = new Random(7);
        foreach (var (x, flower) in new[] { (150f, Palette.Coral), (430f, Palette.White), (1010f, Palette.Rose) })
        {
            Bush(canvas, x, 408, 0.85f, C("6FAF7E"), flower, indoors, random);
            // The box is centred on the bush, 118 to either side, and painted after it so that the
            // bush seems to grow out of it.
            canvas.Shape($"R {x - 118} 396 236 54 8", C("B97D55"), 4, 8);
        }
        canvas.Stroke("M760 450 L760 120", Palette.Cocoa, 9);
        canvas.Shape("M760 90 C640 96 570 150 548 208 L972 208 C950 150 880 96 760 90Z", Palette.Coral, 5, 14);
        // Both stripes are subpaths of one fill, and their lower edges sit at 208 like the
        // parasol's hem, so they have to be reshaped together with it.
        canvas.Fill("M700 104 C650 130 630 170 622 208 L700 208 C704 160 720 120 740 96Z "
            + "M800 98 C840 124 850 170 852 208 L916 208 C900 150 850 110 800 98Z",
            Palette.White.Alpha(0.85));
        canvas.Shape("M620 380 L700 290 L724 304 L664 400 L860 400 L860 424 L620 424Z", Palette.Sky, 5, 8);
        canvas.Stroke("M640 424 L628 470 M846 424 L858 470", Palette.Cocoa, 9);
    }

    private static void Boathouse(SKCanvas canvas)
    {
        for (var x = 0; x < RoomWidth; x += 74)
            Quad(canvas, x, 0, 4, RoomFloor, C("A98055"));
        Window(canvas, 800, 60, 280, 180);
        foreach (var (from, to, color) in new[] { (120, 420, Palette.Coral), (150, 450, Palette.Teal) })
        {
            canvas.Stroke($"M{from} 250 L{to} 70", Palette.Cocoa, 12);
            canvas.Shape($"M{to - 30} 88 L{to + 50} 20 L{to + 70} 40 L{to} 108Z", color, 4, 6);
        }
        canvas.Shape("O 620 150 66 66", Palette.Coral, 5, 8);
        // The ring's hole is a disc in the wall colour of zone 201, not a real opening; change
        // that colour in `rooms` and this one has to follow.
        canvas.Shape("O 620 150 34 34", C("C9A77C"), 4, 0);
        canvas.Stroke("M574 104 L598 128 M666 104 L642 128 M574 196 L598 172 M666 196 L642 172", Palette.White, 20);
        // The remainders scatter the glints without a random generator. `%` binds before `+`, so y
        // stays within 430 to 509, on the water. For i = 13, x is 1261 % 1180 = 81 and y is 430 +
        // 481 % 80 = 431. The jetty comes afterwards and covers those beneath it.
        for (var i = 0; i < 14; i++)
            Widgets.Box(canvas, i * 97 % 1180, 430 + i * 37 % 80, 90, 6, 3, SKColors.White.Alpha(0.35));
        canvas.Shape("M0 396 L420 396 L420 440 L0 440Z", C("C98A5A"), 5, 10);
        canvas.Stroke("M60 440 L60 520 M200 440 L200 520 M350 440 L350 520", Palette.Cocoa, 16);
        canvas.Shape("M470 372 C560 404 900 404 1060 360 C1040 440 980 474 900 474 L610 474 C540 474 490 440 470 372Z", Palette.Navy,
            6, 18);
        canvas.Stroke("M484 392 C600 420 900 420 1044 382", Palette.Sun, 8);
        canvas.Shape("R 640 384 30 30 4", C("E3B27A"), 3, 4);
        canvas.Shape("R 820 382 30 30 4", C("E3B27A"), 3, 4);
    }

    private static void Waterside(SKCanvas canvas)
    {
        // Reaches from 360 to 420 and so hides the floor's edge line that `Zone` has drawn around
        // 410; the bank begins where the water ends.
        Quad(canvas, 0, 360, RoomWidth, 60, C("5FB3BF"));
        // Same scattering as in the boathouse, with y kept within 370 to 409: for i = 5, x is 515
        // and y is 370 + 85 % 40 = 375.
        for (var i = 0; i < 12; i++)
            Widgets.Box(canvas, i * 103 % 1150, 370 + i * 17 % 40, 70, 5, 3, SKColors.White.Alpha(0.4));
        Tree(canvas, 180, 430, 1.5f, C("6FB588"), indoors);
        Tree(canvas, 1040, 424, 1.2f, C("E6A9B8"), indoors);
        var random = new Random(3);
        Bush(canvas, 420, 500, 0.9f, C("66A878"), Palette.Coral, indoors, random);
        Bush(canvas, 860, 510, 1, C("66A878"), Palette.Sun, indoors, random);
        canvas.Shape("R 520 300 260 34 8", C("C98A5A"), 4, 6);
        canvas.Shape("R 520 344 260 22 8", C("C98A5A"), 4, 5);
        canvas.Shape("M506 386 L794 386 L806 408 L494 408Z", C("D79B62"), 4, 4);
        canvas.Stroke("M530 300 L530 450 M770 300 L770 450", Palette.Slate, 10);
        canvas.Shape("M610 462 L700 462 L692 500 L618 500Z", Palette.Teal, 4, 6);
        canvas.Stroke("M700 470 L736 446", Palette.Teal.Line(), 9);
    }

    private static void RowingHall(SKCanvas canvas)
    {
        Window(canvas, 440, 50, 320, 180);
        for (var i = 0; i < 8; i++)
            canvas.Stroke($"M70 {70 + i * 42} L320 {70 + i * 42}", C("C98A5A"), 13);
        canvas.Stroke("M70 50 L70 404 M195 50 L195 404 M320 50 L320 404", C("A9714A"), 15);
        canvas.Shape("O 900 120 58 58", Palette.White, 6, 6);
        canvas.Stroke("M900 82 L900 120 L928 138", Palette.Ink, 7);
        // The mat covers the floor from 430 down to the room's lower edge at 520, leaving a strip
        // of the zone's own floor colour above it.
        canvas.Shape("M0 430 L1180 430 L1180 520 L0 520Z", C("7FB38A"), 0, 0);
        // Each rowing machine is measured from the left end of its rail. It reaches to x + 316,
        // where the wheel ends (270 + 46), so the starts at 370 and 700 leave a gap of 14 between
        // the two.
        foreach (var x in new[] { 370f, 700f })
        {
            canvas.Shape($"R {x} 420 310 18 6", Palette.Slate, 4, 5);
            canvas.Shape($"O {x + 270} 372 46 46", Palette.Teal, 5, 10);
            canvas.Shape($"R {x + 90} 388 70 28 8", Palette.Coral, 4, 6);
            canvas.Stroke($"M{x + 240} 360 L{x + 160} 340", Palette.Ink, 7);
            canvas.Stroke($"M{x + 20} 438 L{x + 10} 470 M{x + 290} 438 L{x + 300} 470", Palette.Slate, 10);
        }
        foreach (var (x, color) in new[] { (1060f, Palette.Sun), (1130f, Palette.Coral) })
            canvas.Shape($"O {x} 430 36 36", color, 4, 8);
    }

    private static void Stage(SKCanvas canvas)
    {
        canvas.Shape("M0 0 L250 0 C230 150 170 280 120 404 L0 404Z", Palette.Coral, 5, 18);
        canvas.Shape("M1180 0 L930 0 C950 150 1010 280 1060 404 L1180 404Z", Palette.Coral, 5, 18);
        // Has to follow both curtains, as it hides their upper ends.
        canvas.Shape("M0 0 L1180 0 L1180 40 C1080 86 1000 40 900 60 C760 90 700 40 590 60 C480 90 400 40 280 60 C160 86 80 40 0 60Z",
            Palette.Coral.Shade(), 5, 8);
        // Each beam widens from 40 to 220 and ends at 404, where the floor's edge line begins.
        // With lamps 210 apart, neighbours overlap by 10 at the foot. The piano comes later and so
        // stands in front of the light.
        foreach (var x in new[] { 380f, 590f, 800f })
            Poly(canvas, C("FFF3C4").Alpha(0.28), x - 20, 60, x + 20, 60, x + 110, 404, x - 110, 404);
        canvas.Shape("M330 200 L620 200 C690 210 700 260 690 300 L330 300Z", Palette.Ink.Lit(0.14), 5, 10);
        canvas.Shape("M330 200 L600 96 L640 110 L620 200Z", Palette.Ink.Lit(0.2), 5, 6);
        canvas.Shape("M290 300 L600 300 L600 330 L290 330Z", Palette.White, 4, 4);
        // Thirteen black keys, the first at 308 and the last from 572 to 581, stay within the
        // keyboard's span of 290 to 600.
        for (var x = 308; x < 590; x += 22)
            Quad(canvas, x, 300, 9, 18, Palette.Ink);
        canvas.Stroke("M350 330 L350 424 M660 300 L660 424 M580 330 L580 424", Palette.Ink, 13);
        canvas.Shape("R 190 350 96 22 8", Palette.Sun, 4, 5);
        canvas.Stroke("M206 372 L200 430 M270 372 L278 430", Palette.Cocoa, 8);
        canvas.Stroke("M860 424 L860 250 M820 430 L900 430", Palette.Slate, 9);
        canvas.Shape("M800 220 L920 220 L910 280 L810 280Z", Palette.Paper, 4, 5);
        canvas.Stroke("M816 238 L904 238 M816 254 L904 254", Palette.Slate, 4);
    }

    /// <summary>
    /// Each tooth is drawn upright and turned by a multiple of 36 degrees; `Save` and `Restore`
    /// around it keep the turns from adding up. It spans 0.78 to 1.18 radii from the centre, and
    /// the disc painted afterwards hides the inner part. With a radius of 120, about 21.6 of each
    /// tooth shows.
    /// </summary>
    private static void Gear(SKCanvas canvas, float x, float y, float radius, SKColor color)
    {
        for (var i = 0; i < 10; i++)
        {
            canvas.Save();
            canvas.Translate(x, y);
            canvas.RotateDegrees(i * 36);
            Widgets.Box(canvas, -radius * 0.16f, -radius * 1.18f, radius * 0.32f, radius * 0.4f, 4, color.Line());
            canvas.Restore();
        }
        canvas.Shape($"O {x} {y} {radius} {radius}", color, 5, radius * 0.14f);
        canvas.Shape($"O {x} {y} {radius * 0.42f} {radius * 0.42f}", color.Lit(0.3), 4, 3);
        Oval(canvas, x, y, radius * 0.12f, radius * 0.12f, color.Line());
    }

    private static void Clockwork(SKCanvas canvas)
    {
        // The two smaller wheels are placed to mesh with the big one: centre distances of about
        // 199 and 187 lie between the summed radii, 186 and 172, and 1.18 times those sums, where
        // the teeth end. Keep to that range when moving or resizing them.
        Gear(canvas, 170, 170, 120, Palette.Sun);
        Gear(canvas, 352, 90, 66, Palette.Coral);
        Gear(canvas, 344, 238, 52, Palette.Teal);
        Window(canvas, 470, 60, 230, 170, Hour.Dusk);
        foreach (var (x, y, size) in new[] { (800f, 110f, 56f), (930f, 150f, 40f), (1050f, 100f, 62f) })
        {
            canvas.Shape($"O {x} {y} {size} {size}", Palette.White, 6, 5);
            // One stroke goes through the centre and forms both hands. Their lengths scale with
            // the face, so the clocks all show the same time; for size 56 the upright hand is 33.6
            // long.
            canvas.Stroke($"M{x} {y - size * 0.6f} L{x} {y} L{x + size * 0.4f} {y + size * 0.2f}", Palette.Ink, 6);
        }
        canvas.Shape("R 420 300 700 30 6", C("D79B62"), 5, 6);
        canvas.Stroke("M450 330 L450 430 M1090 330 L1090 430 M770 330 L770 430", Palette.Cocoa, 16);
        // These lie on the bench, whose top is at 300: each centre is 300 minus the radius, 276
        // for 24 and 282 for 18.
        Gear(canvas, 520, 276, 24, Palette.Slate);
        Gear(canvas, 576, 282, 18, Palette.Sun);
        canvas.Shape("M680 220 C680 190 740 190 740 220 L752 300 L668 300Z", Palette.Rose, 4, 8);
        canvas.Shape("O 710 186 30 30", Palette.Skin, 4, 5);
        canvas.Fill("O 700 186 4 6 O 720 186 4 6", Palette.Ink);
        canvas.Stroke("M752 250 L780 250 M780 232 L780 268", Palette.Slate, 7);
        canvas.Shape("R 850 236 120 64 10", Palette.Plum, 4, 8);
        canvas.Stroke("M1020 300 L1040 200 L980 170", Palette.Slate, 9);
        canvas.Shape("M956 150 L1000 140 L1010 190 L950 196Z", Palette.Sun.Lit(0.3), 4, 5);
    }

    private static void StarArchive(SKCanvas canvas)
    {
        SmallShelf(canvas, 30, 40, 21, 0.6f);
        SmallShelf(canvas, 340, 40, 22, 0.6f);
        canvas.Shape("R 690 50 300 220 8", Palette.Navy, 6, 6);
        (float X, float Y)[] stars = [(730, 110), (780, 90), (836, 130), (900, 108), (944, 160), (880, 210), (790, 220)];
        // Joins the points into a single path, `M730 110 L780 90 L836 130` and so on. Lines and
        // dots read the same list, so moving a star moves both.
        canvas.Stroke(string.Join(' ', stars.Select(static (star, i) => $"{(i == 0 ? 'M' : 'L')}{star.X} {star.Y}")),
            Palette.Sky.Alpha(0.8), 3);
        foreach (var (x, y) in stars)
            Oval(canvas, x, y, 8, 8, Palette.Sun.Lit(0.3));
        canvas.Stroke("M1080 424 L1080 350 M1040 428 L1120 428", Palette.Cocoa, 11);
        canvas.Shape("O 1080 280 68 68", Palette.Sky, 5, 12);
        canvas.Fill("M1036 250 C1060 226 1096 250 1086 276 C1070 296 1040 282 1036 250Z "
            + "M1096 300 C1124 290 1134 310 1116 326 C1098 330 1086 316 1096 300Z",
            C("7FB38A"));
        // The bracket runs from 206 to 354, 6 beyond the globe's top and bottom at 212 and 348,
        // and meets the stand that starts at 350.
        canvas.Stroke("M1080 206 C1166 216 1166 344 1080 354", Palette.Sun, 8);
        canvas.Shape("M700 380 L980 380 L1004 412 L676 412Z", C("D79B62").Lit(0.1), 4, 0);
        canvas.Shape("R 676 412 328 22 6", C("D79B62"), 4, 5);
        canvas.Shape("M760 366 L836 376 L836 400 L756 392Z M836 376 L912 366 L918 392 L836 400Z", Palette.White, 3.5f, 2);
    }

    private static void Dome(SKCanvas canvas)
    {
        // The outline follows the room's edges and returns along the arch, so just the masonry is
        // filled and the night sky that `Zone` painted stays visible inside.
        canvas.Shape("M0 0 L1180 0 L1180 410 L1100 410 C1090 200 900 60 590 60 C280 60 90 200 80 410 L0 410Z", C("5B5680"), 6, 10);
        canvas.Stroke("M90 400 C110 200 300 74 590 74 C880 74 1070 200 1090 400", Palette.Sun, 6);
        // The telescope is drawn lying flat around its pivot at (600, 300) and then tilted. With y
        // pointing down, a negative angle lifts the right end: the tip at (250, 0) lands near
        // (807, 160). The tripod follows after `Restore`, in plain room coordinates.
        canvas.Save();
        canvas.Translate(600, 300);
        canvas.RotateDegrees(-34);
        canvas.Shape("R -210 -44 300 88 20", Palette.White, 6, 16);
        canvas.Shape("R 80 -62 170 124 20", Palette.Coral, 6, 16);
        canvas.Shape("R -268 -26 70 52 10", Palette.Navy, 5, 8);
        canvas.Shape("R -60 -52 40 104 8", Palette.Sun, 4, 8);
        canvas.Restore();
        canvas.Stroke("M590 320 L500 440 M590 320 L690 440 M590 320 L592 450", Palette.Cocoa, 16);
        // Stairs share their right end at 1120, since each step starts 60 further right and is 60
        // narrower. They rise by 40 but are 42 high, so no gap shows between them.
        foreach (var i in new[] { 0, 1, 2 })
            canvas.Shape($"R {900 + i * 60} {390 - i * 40} {220 - i * 60} 42 4", C("8A84B0"), 4, 5);
        canvas.Shape("M230 380 C230 350 330 350 330 380 L344 430 L216 430Z", Palette.Plum, 5, 10);
    }

    private static void Attic(SKCanvas canvas)
    {
        canvas.Shape("M0 0 L260 0 L0 260Z", C("A9714A"), 5, 8);
        canvas.Shape("M1180 0 L920 0 L1180 260Z", C("A9714A"), 5, 8);
        canvas.Shape("O 590 140 92 92", Palette.Cocoa, 5, 6);
        canvas.Save();
        // The path may be disposed at once, as the clip stays with the canvas until `Restore`.
        // Without that pair, the rest of the attic would be cut to this round window.
        using (var round = Shapes.Path("O 590 140 76 76"))
            canvas.ClipPath(round, SKClipOperation.Intersect, true);
        Quad(canvas, 500, 50, 180, 180, C("2B3768"));
        Oval(canvas, 620, 116, 34, 34, C("FFF3C4"));
        // A disc in the sky's own colour, 14 to the right and 8 up, bites the moon into a
        // crescent; it has to match the colour of the square behind.
        Oval(canvas, 634, 108, 30, 30, C("2B3768"));
        canvas.Restore();
        canvas.Stroke("M150 110 C320 220 420 130 590 260 C760 130 860 220 1030 110", Palette.Cocoa, 4);
        // The lamps' places are set by hand along the cord above, so a new curve needs new points.
        // Each hangs 12 below its point, glow first and bulb on top.
        foreach (var (x, y) in new[] { (220f, 152f), (320f, 176f), (430f, 176f), (540f, 224f), (650f, 222f), (750f, 176f), (860f, 176f),
            (960f, 150f) })
        {
            Oval(canvas, x, y + 12, 26, 26, C("FFE9A8").Alpha(0.4));
            Oval(canvas, x, y + 12, 11, 13, Palette.Sun.Lit(0.3));
        }
        canvas.Shape("O 590 470 420 38", Palette.Plum.Lit(0.35), 4, 6);
        foreach (var (x, y, color) in new[] { (360f, 416f, Palette.Coral), (520f, 428f, Palette.Sky), (690f, 420f, Palette.Sun),
            (840f, 430f, Palette.Rose) })
            canvas.Shape($"M{x - 72} {y - 46} C{x - 20} {y - 60} {x + 20} {y - 60} {x + 72} {y - 46} "
                + $"C{x + 84} {y - 10} {x + 80} {y + 10} {x + 70} {y + 24} "
                + $"C{x + 20} {y + 34} {x - 20} {y + 34} {x - 70} {y + 24} C{x - 82} {y + 6} {x - 84} {y - 14} {x - 72} {y - 46}Z",
                color, 5, 12);
        // The crate's top at 330 is also the cup's base, and the teal box ends just above it at
        // 328, so the three move together.
        canvas.Shape("R 60 330 210 92 8", C("C98A5A"), 5, 8);
        Cup(canvas, 120, 330, Palette.White);
        canvas.Shape("R 170 300 80 28 5", Palette.Teal, 4, 4);
        Plant(canvas, 1080, 430, 0.9f);
    }

    /// <summary>A house with its four rooms, in the order of its zones from the ground up.</summary>
    public static void Map(SKCanvas canvas, int place)
    {
        // `place` has to be 1, 2 or 3. Other values would take the last colours here, but `Zone`
        // would then throw, as with 401 for place 4, because `rooms` has no such key.
        var (scene, wall, roof) = place switch
        {
            1 => ("Street", C("F4EBDD"), Palette.Coral),
            2 => ("Harbour", C("E8EDEA"), Palette.Teal),
            _ => ("ParkNight", C("D7D3E6"), Palette.Plum),
        };
        canvas.Save();
        // Scales the scene to the map's height and centres it sideways. A scene twice as wide as
        // high would become 4480 wide and start at (3400 - 4480) / 2 = -540, overhanging equally
        // on both sides. The casts to float keep the divisions from dropping their fractions.
        canvas.Translate((MapWidth - Width * (float)MapHeight / Height) / 2, 0);
        canvas.Scale(MapHeight / (float)Height);
        Draw(canvas, scene);
        canvas.Restore();
        canvas.Save();
        // From here on, y counts from `MapMargin`, which leaves room for roof parts with negative
        // y: the tip at -80 lands at 260 on the map.
        canvas.Translate(0, MapMargin);
        canvas.Shape("M400 850 L3000 850 L3000 1470 L400 1470Z", wall, 9, 0);
        // The upper storey ends at 880, 30 below the top of the lower one, and is painted over it
        // so that no gap opens between them.
        canvas.Shape("M400 290 L3000 290 L3000 880 L400 880Z", wall, 9, 0);
        canvas.Shape("M330 1440 L3070 1440 L3110 1500 L290 1500Z", wall.Shade(), 8, 10);
        if (place == 3)
        {
            // The dome spans 470 to 1710, over room 303 at 500 to 1680, and the gable below covers
            // room 304.
            canvas.Shape("M470 300 C480 60 740 -20 1090 -20 C1440 -20 1700 60 1710 300Z", roof, 10, 26);
            canvas.Shape("M1010 -10 L1170 -10 L1190 290 L990 290Z", Palette.Navy, 7, 0);
            canvas.Shape("M1700 300 L2310 60 L3070 300Z", roof, 10, 24);
        }
        else if (place == 1)
        {
            // This roof stops at 1700 because the room to its right, 104, lies in the open; a line
            // along the wall's top takes its place there.
            canvas.Shape("M320 300 L900 60 L1280 60 L1700 300Z", roof, 10, 24);
            canvas.Shape("R 1180 20 90 130 6", wall, 7, 10);
            canvas.Stroke("M1720 290 L3000 290", wall.Line(), 14);
        }
        else
        {
            canvas.Shape("M330 300 L1090 90 L2310 90 L3070 300Z", roof, 10, 26);
            canvas.Shape("M1640 100 L1640 0 L1760 0 L1760 100Z", wall, 7, 10);
            canvas.Shape("M1610 10 L1700 -80 L1790 10Z", roof, 7, 10);
        }
        // The index sets both place and zone: for place 2, i = 3 draws zone 204 at (1720, 330).
        // The box behind is 10 larger on each side and remains as a frame, since `Zone` clips to
        // the room. A further entry in `RoomPlaces` would need a matching zone for each house.
        for (var i = 0; i < RoomPlaces.Length; i++)
        {
            var (x, y) = RoomPlaces[i];
            Widgets.Box(canvas, x - 10, y - 10, RoomWidth + 20, RoomHeight + 20, 8, wall.Line());
            canvas.Save();
            canvas.Translate(x, y);
            Zone(canvas, place * 100 + 1 + i);
            canvas.Restore();
        }
        canvas.Restore();
    }
}
