/*
 * Draws the section shooter's menu pictures with Skia and adds them to the output as PNG files.
 * Write goes through the tables of places, runners, upgrades and guide pages, and gives each
 * picture its size and a drawing method. An upgrade's or page's position in its array, counted
 * from 1, is its number in the file name, so a new order renames pictures. Helpers share one
 * canvas and several move or scale it, so callers put Save and Restore around them.
 */
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>The streets of lanterns as their menus show them: places, runners, upgrades, and the pages of the guide.</summary>
public static class ShootingPictures
{
    private const string Folder = "UIs/01_Common/29_Shooting/";
    private const int IconSize = 192;

    /// <summary>In whose lobby a large picture leads to the streets.</summary>
    public const int Event = 822;

    /// <summary>Where an arrow's shaft ends before its head.</summary>
    private const float Head = 20;

    /// <summary>
    /// Mood is an index into Mood.All, not a mood itself.
    /// </summary>
    private sealed record Runner(string Id, SKColor Color, int Mood);

    private static readonly Runner[] runners =
    [
        new("Saffi", Palette.Plum, 1), new("Isolde", Palette.Coral, 0), new("Pell", Palette.Teal, 1),
    ];

    /// <summary>
    /// Light colours the scattered lamps, and Night is the opacity of the dark veil that Place lays
    /// over the scene.
    /// </summary>
    private static readonly (string Name, string Scene, SKColor Light, double Night)[] places =
    [
        ("Normal", "HarbourNight", Palette.Sun, 0.2), ("Hard", "ParkNight", Palette.Rose, 0.3),
    ];

    public static void Write(Output output)
    {
        foreach (var place in places)
            output.Add(Folder + "Bg_" + place.Name, "png", Shapes.Picture(1480, 832, canvas => Place(canvas, place.Scene, place.Light, place.Night)));
        foreach (var runner in runners)
        {
            output.Add(Folder + "Student_" + runner.Id, "png", Shapes.Picture(800, 1000, canvas =>
                Pictures.Place(canvas, Pictures.Who(runner.Id), Mood.All[runner.Mood], 800, 1000, 256, 330, 1.66f)));
            output.Add(Folder + "Name_" + runner.Id, "png", Shapes.Picture(720, 150, canvas => Plate(canvas, runner)));
        }
        output.Add(Folder + "Poster", "png", Shapes.Picture(420, 240, Poster));
        // Each round of foreach has an id of its own for the lambda to hold. The variable of a for
        // loop would be shared by all the lambdas, and any that ran later would draw with its last
        // value.
        foreach (var id in Enumerable.Range(1, upgrades.Length))
            output.Add($"{Folder}Geas_{id}", "png", Shapes.Picture(IconSize, IconSize, canvas => Upgrade(canvas, id)));
        // Only the banner carries a title. The guide pages hold no words, so both languages get
        // the same three drawings under different names.
        foreach (var (language, title) in new[] { ("Kr", "등불 거리 사격장"), ("Jp", "灯籠通りの射的場") })
        {
            output.Add($"{Folder}Banner_{language}", "png", Shapes.Picture(640, 360, canvas => Banner(canvas, title)));
            for (var page = 1; page <= pages.Length; page++)
                output.Add($"{Folder}Guide_{page}_{language}", "png", Shapes.Picture(960, 540, pages[page - 1]));
        }
    }

    // Places and people.

    private static void Place(SKCanvas canvas, string scene, SKColor light, double night)
    {
        canvas.Save();
        Pictures.Scene(canvas, scene, 1480);
        canvas.Restore();
        // The veil comes after the scene and before the lamps, so it darkens the one and leaves
        // the others bright.
        canvas.Fill("R 0 0 1480 832 0", Palette.Ink.Alpha(night));
        // The seed is the length of the scene's name, 12 for HarbourNight and 9 for ParkNight, so
        // each build scatters the lamps alike. Scenes with names of equal length would get the
        // same pattern.
        var random = new Random(scene.Length);
        for (var i = 0; i < 46; i++)
        {
            // Sizes run from 4 to 18, and y stays below 640 of the 832, which keeps the centres
            // out of the foreground. Each lamp is a faint glow three times its size with a
            // brighter, slightly narrow body on top. The order of the three random calls is part
            // of the pattern.
            var (x, y, size) = (random.NextSingle() * 1480, random.NextSingle() * 640, 4 + random.NextSingle() * 14);
            canvas.Fill(FormattableString.Invariant($"O {x} {y} {size * 3} {size * 3}"), light.Alpha(0.1));
            canvas.Fill(FormattableString.Invariant($"O {x} {y} {size * 0.7f} {size}"), light.Lit(0.35).Alpha(0.75));
        }
    }

    /// <summary>The screen writes the name on it, in the player's language.</summary>
    private static void Plate(SKCanvas canvas, Runner runner) =>
        canvas.Shape("M40 12 L708 12 L680 132 L12 132Z", runner.Color, 8, 8);

    /// <summary>640 x 280.</summary>
    public static void WayIn(SKCanvas canvas)
    {
        canvas.Save();
        // Crowd is 360 high and this picture 280, so moving it up by 24 shows its rows 24 to 304.
        canvas.Translate(0, -24);
        Crowd(canvas);
        canvas.Restore();
    }

    private static void Banner(SKCanvas canvas, string title)
    {
        Crowd(canvas);
        // The dark band and the yellow stripe lean alike, each 30 to the left over its height. The
        // title starts at 24 and may be 276 wide, so it ends at 300, where the band's lower corner
        // is.
        canvas.Fill("M0 278 L330 278 L300 344 L0 344Z", Palette.Navy.Alpha(0.94));
        canvas.Fill("M340 278 L352 278 L322 344 L310 344Z", Palette.Sun);
        canvas.Write(title, 24, 324, 38, Palette.White, width: 276);
    }

    /// <summary>640 x 360.</summary>
    private static void Crowd(SKCanvas canvas)
    {
        canvas.Save();
        Pictures.Scene(canvas, "HarbourNight", 640);
        canvas.Restore();
        // Isolde is drawn first, so that Saffi stands in front where they overlap.
        Pictures.Place(canvas, Pictures.Who("Isolde"), Mood.All[0], 1130, 360, 256, 300, 0.62f);
        Pictures.Place(canvas, Pictures.Who("Saffi"), Mood.All[1], 800, 360, 256, 300, 0.66f);
        // Target scales the canvas and doesn't undo it, so it is called between Save and Restore.
        // With 130 it fills the square from (30, 40) to (160, 170).
        canvas.Save();
        canvas.Translate(30, 40);
        Target(canvas, 130);
        canvas.Restore();
    }

    /// <summary>How the third runner is called, for players that look at walls. The screen where she is chosen knows the same eight ways.</summary>
    private static void Poster(SKCanvas canvas)
    {
        canvas.Shape("M16 18 L404 10 L410 222 L10 230Z", Palette.Paper, 6, 8);
        canvas.Save();
        canvas.Translate(24, 30);
        Pictures.Thing(canvas, "Lantern", Palette.Coral, 96);
        canvas.Restore();
        canvas.Write("?", 350, 118, 100, Palette.Teal, Align.Center);
        // The arrow is drawn pointing up and turned clockwise, so the row reads left, up, right,
        // down, left, up, right, up. At 45 apart the centres run from 52 to 367, inside the paper.
        foreach (var (i, turn) in new[] { -90, 0, 90, 180, -90, 0, 90, 0 }.Index())
        {
            canvas.Save();
            canvas.Translate(52 + i * 45, 176);
            canvas.RotateDegrees(turn);
            canvas.Stroke("M0 15 L0 -15 M-10 -5 L0 -15 L10 -5", Palette.Navy, 6);
            canvas.Restore();
        }
    }

    /// <summary>
    /// Drawn on a square of 100 units from its upper left corner. The scale stays on the canvas
    /// afterwards, so the caller has to restore it.
    /// </summary>
    private static void Target(SKCanvas canvas, float size)
    {
        canvas.Scale(size / 100);
        canvas.Shape("O 50 50 46 46", Palette.Paper, 5, 5);
        canvas.Fill("O 50 50 34 34", Palette.Coral);
        canvas.Fill("O 50 50 22 22", Palette.Paper);
        canvas.Fill("O 50 50 10 10", Palette.Coral);
    }

    // Upgrades: what the next shot looks like. They lie on 192 units, and fly upwards.

    private static readonly Action<SKCanvas>[] upgrades =
    [
        canvas => Shots(canvas, (66, 170, 0, 140), (126, 170, 0, 140)),
        canvas => Shots(canvas, (46, 170, 0, 118), (96, 170, 0, 150), (146, 170, 0, 118)),
        canvas => Shots(canvas, (96, 176, -26, 140), (96, 176, 26, 140), (96, 176, 0, 150)),
        canvas => Shots(canvas, (96, 176, -54, 110), (96, 176, 54, 110), (96, 176, -27, 140), (96, 176, 27, 140), (96, 176, 0, 150)),
        canvas => Shots(canvas, (92, 120, -90, 76), (100, 120, 90, 76), (96, 120, 0, 96)),
        static canvas =>
        {
            // The disc comes first, so that the arrow, from 180 up to 12, is seen to go right
            // through it.
            canvas.Shape("O 96 96 44 44", Palette.Slate, 8, 10);
            Arrow(canvas, 96, 180, 0, 168);
        },
        canvas => Bounce(canvas, "M24 150 L96 44 L150 122", 144, 35),
        canvas => Bounce(canvas, "M18 84 L58 160 L98 44 L138 160 L164 84", 18, 166),
        canvas => Flame(canvas, 24, 16, 144),
        static canvas =>
        {
            // The smaller flame is drawn first and lies behind the larger one.
            Flame(canvas, 6, 44, 108);
            Flame(canvas, 66, 8, 122);
        },
        static canvas =>
        {
            // Three lines through the middle, turned by 60 degrees each, make six arms. All the
            // wide dark lines are drawn before the narrow bright ones. In a single loop the next
            // arm's dark edge would cut across the bright arms already there.
            for (var i = 0; i < 3; i++)
            {
                canvas.Save();
                canvas.RotateDegrees(i * 60, 96, 96);
                canvas.Stroke("M96 18 L96 174 M74 34 L96 56 L118 34 M74 158 L96 136 L118 158", Palette.Sky.Line(), 24);
                canvas.Restore();
            }
            for (var i = 0; i < 3; i++)
            {
                canvas.Save();
                canvas.RotateDegrees(i * 60, 96, 96);
                canvas.Stroke("M96 18 L96 174 M74 34 L96 56 L118 34 M74 158 L96 136 L118 158", Palette.Sky.Lit(0.3), 12);
                canvas.Restore();
            }
        },
        static canvas =>
        {
            canvas.Shape("M96 14 C132 44 140 80 140 112 L140 172 L52 172 L52 112 C52 80 60 44 96 14Z", Palette.Sun, 9, 14);
            canvas.Fill("M86 84 L106 84 L106 108 L130 108 L130 128 L106 128 L106 152 L86 152 L86 128 L62 128 L62 108 L86 108Z", Palette.White);
        },
        static canvas =>
        {
            canvas.Shape("M20 34 L84 96 L20 158Z", Palette.Leaf, 9, 8);
            canvas.Shape("M88 34 L172 96 L88 158Z", Palette.Leaf, 9, 12);
        },
        static canvas =>
        {
            // The same path twice, 26 wide in the dark tone and then 13 in the bright one, leaves
            // an edge of 6.5 on either side.
            canvas.Stroke("O 96 96 58 58 M96 12 L96 52 M96 140 L96 180 M12 96 L52 96 M140 96 L180 96", Palette.Coral.Line(), 26);
            canvas.Stroke("O 96 96 58 58 M96 12 L96 52 M96 140 L96 180 M12 96 L52 96 M140 96 L180 96", Palette.Coral, 13);
            canvas.Shape("O 96 96 15 15", Palette.Sun, 6, 4);
        },
        static canvas =>
        {
            canvas.Shape("M96 4 L114 54 L162 26 L142 76 L190 96 L142 116 L162 166 L114 138 L96 188 L78 138 L30 166 L50 116 L2 96 L50 76 L30 26 L78 54Z",
                Palette.Coral, 8, 12);
            canvas.Shape("O 96 96 30 30", Palette.Sun, 7, 6);
        },
        static canvas =>
        {
            canvas.Shape("M96 172 C28 126 14 94 18 66 C24 28 72 16 96 54 C120 16 168 28 174 66 C178 94 164 126 96 172Z", Palette.Rose, 9, 14);
            canvas.Fill("M86 60 L106 60 L106 84 L130 84 L130 104 L106 104 L106 128 L86 128 L86 104 L62 104 L62 84 L86 84Z", Palette.White);
        },
    ];

    private static void Upgrade(SKCanvas canvas, int id)
    {
        // Shrinks about the middle to leave a margin, because some drawings nearly touch the edge.
        // The burst reaches x = 2, which becomes 96 - 94 * 0.9 = 11.4.
        canvas.Scale(0.9f, 0.9f, IconSize / 2f, IconSize / 2f);
        upgrades[id - 1](canvas);
    }

    /// <summary>
    /// Later shots lie over earlier ones, so the fans name their straight shot last.
    /// </summary>
    private static void Shots(SKCanvas canvas, params (float X, float Y, float Angle, float Length)[] shots)
    {
        foreach (var (x, y, angle, length) in shots)
            Arrow(canvas, x, y, angle, length);
    }

    /// <summary>
    /// The point given is the foot of the arrow, the angle is clockwise from straight up, and the
    /// length runs from foot to tip.
    /// </summary>
    private static void Arrow(SKCanvas canvas, float x, float y, float angle, float length)
    {
        canvas.Save();
        canvas.Translate(x, y);
        canvas.RotateDegrees(angle);
        // Up is negative, so for a length of 140 the neck is at 30 - 140 = -110 and the head
        // covers the last 30 units. A length has to be above 30, or no shaft is left.
        var neck = Head * 1.5f - length;
        canvas.Shape(FormattableString.Invariant($"M-7 0 L-7 {neck} L{-Head} {neck} L0 {-length} L{Head} {neck} L7 {neck} L7 0Z"), Palette.Sun, 7, 4);
        canvas.Restore();
    }

    /// <summary>A way with corners, at walls that stand where it turns.</summary>
    private static void Bounce(SKCanvas canvas, string way, float angle, float wall)
    {
        // The upper wall is always there. A wall value above 100 adds the lower one, as 166 does
        // for the zigzag and 35 doesn't for the single bounce.
        canvas.Shape("R 10 12 172 20 6", Palette.Slate, 7, 4);
        if (wall > 100)
            canvas.Shape("R 10 164 172 18 6", Palette.Slate, 7, 4);
        canvas.Stroke(way, Palette.Sun.Line(), 24);
        canvas.Stroke(way, Palette.Sun, 12);
        using var path = Shapes.Path(way);
        // The head sits on the path's last point, but its angle is given by hand and has to follow
        // the last leg. From (96, 44) to (150, 122) that is about 145 degrees clockwise from up,
        // and the call says 144.
        var end = path.LastPoint;
        canvas.Save();
        canvas.Translate(end.X, end.Y);
        canvas.RotateDegrees(angle);
        canvas.Shape("M-24 0 L0 -36 L24 0Z", Palette.Sun, 7, 4);
        canvas.Restore();
    }

    /// <summary>
    /// The outline is drawn on 100 units and reaches down to 110, so a flame is a tenth higher than
    /// its size. With y 16 and size 144 it ends near 174.
    /// </summary>
    private static void Flame(SKCanvas canvas, float x, float y, float size)
    {
        canvas.Save();
        canvas.Translate(x, y);
        canvas.Scale(size / 100);
        canvas.Shape("M50 2 C56 26 88 40 88 70 C88 98 68 110 50 110 C32 110 12 98 12 70 C12 52 24 44 28 28 C36 34 40 40 42 46 C50 36 52 20 50 2Z",
            Palette.Coral, 7, 8);
        canvas.Fill("M50 52 C56 64 68 70 68 84 C68 98 60 104 50 104 C40 104 32 98 32 84 C32 72 46 66 50 52Z", Palette.Sun);
        canvas.Restore();
    }

    // The guide: hands, upgrades, and the clock.

    private static readonly Action<SKCanvas>[] pages =
    [
        static canvas => Page(canvas, "Saffi",
            static canvas =>
            {
                canvas.Stroke("O 84 96 62 62", Palette.White.Alpha(0.8), 8);
                canvas.Shape("O 104 78 30 30", Palette.Sun, 6, 6);
                canvas.Translate(4, 0);
            },
            static canvas => Shots(canvas, (66, 170, 0, 140), (126, 170, 0, 140)),
            static canvas => Target(canvas, 190)),
        static canvas => Page(canvas, "Isolde", upgrades[2], upgrades[6], upgrades[8]),
        static canvas => Page(canvas, "Pell",
            static canvas =>
            {
                canvas.Shape("O 96 96 80 80", Palette.Paper, 9, 10);
                canvas.Stroke("M96 44 L96 100 L132 118", Palette.Navy, 13);
            },
            static canvas => Pictures.Thing(canvas, "Lantern", Palette.Coral, 190),
            static canvas => Pictures.Thing(canvas, "Gold", Palette.Sun, 190)),
    ];

    /// <summary>
    /// Each thing is drawn on about 192 units and shrunk to 154, at 46, 226 and 406, so three fit
    /// the dark panel, which ends at 584. A fourth would lie outside it.
    /// </summary>
    private static void Page(SKCanvas canvas, string student, params Action<SKCanvas>[] things)
    {
        canvas.Save();
        Pictures.Scene(canvas, "HarbourNight", 960);
        canvas.Restore();
        Pictures.Place(canvas, Pictures.Who(student), Mood.All[1], 1580, 540, 256, 300, 0.98f);
        canvas.Fill("R 24 180 560 200 40", Palette.Ink.Alpha(0.72));
        for (var i = 0; i < things.Length; i++)
        {
            // Things may move or scale the canvas, as Target does, and Restore keeps that from the
            // next one. Upgrades are called directly here, without the margin that Upgrade adds.
            canvas.Save();
            canvas.Translate(46 + i * 180, 206);
            canvas.Scale(0.8f);
            things[i](canvas);
            canvas.Restore();
        }
    }
}
