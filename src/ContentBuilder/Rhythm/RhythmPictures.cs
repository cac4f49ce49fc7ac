/*
 * Draws the pictures of the rhythm game from vector paths, scenes and figures. Write puts out the
 * covers, the guide pages and the background, while Sprites offers the marks as named drawing
 * actions that run only when Draw is called. The guide pages take their marks from Sprites by
 * name, so both show the same shapes. Scenes, students and marks are tied together by plain
 * strings, and a student or mark that isn't found makes First throw.
 */
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>Covers of the songs, pages of their guide, and the marks that run towards the beat.</summary>
public static class RhythmPictures
{
    private const string Folder = "UIs/01_Common/28_Rhythm/";
    /// <summary>
    /// Side of the lane marks. Their paths are written in these 180 units and don't scale, so a new
    /// size needs new paths.
    /// </summary>
    private const int Size = 180;

    private sealed record Cover(string Song, string Scene, string Student, int Mood, SKColor Color, string Sign);

    private static readonly Cover[] covers =
    [
        new("Stroll", "Harbour", "Ren", 1, Palette.Teal, "Heart"),
        new("Market", "Street", "Tomo", 1, Palette.Sun, "Cart"),
        new("Chase", "StreetNight", "Kaya", 0, Palette.Coral, "Bolt"),
        new("King", "ParkNight", "Lanternking", 0, Palette.Plum, "Fire"),
    ];

    /// <summary>A band leads from the first mark to the second one where it is held.</summary>
    private sealed record GuidePage(int Number, string Student, bool IsHeld, string[] Marks);

    /// <summary>
    /// Mark names must match those from Sprites, and a page has room for three. On a held page the
    /// first two marks are the ends of the band.
    /// </summary>
    private static readonly GuidePage[] pages =
    [
        new(1, "Ren", false, ["Note_Left", "Note_Right", "Note_Both"]),
        new(2, "Kaya", true, ["Note_Right", "Note_Right_Flick", "Note_Left_Flick"]),
        new(3, "Tomo", false, ["Note_Target", "Note_Both"]),
    ];

    public static void Write(Output output)
    {
        foreach (var cover in covers)
            output.Add(Folder + "Cover_" + cover.Song, "png", Shapes.Picture(720, 720, canvas => Draw(canvas, cover)));
        // The drawing doesn't depend on the language, so both addresses get the same picture.
        foreach (var page in pages)
            foreach (var language in new[] { "Kr", "Jp" })
                output.Add($"{Folder}Guide_{page.Number}_{language}", "png", Shapes.Picture(960, 540, canvas => Draw(canvas, page)));
        output.Add(Folder + "Bg", "png", Shapes.Picture(1480, 832, Ground));
    }

    /// <summary>A record in its sleeve.</summary>
    private static void Draw(SKCanvas canvas, Cover cover)
    {
        canvas.Save();
        // Centres the 1280 wide scene on the 720 wide cover: (1280 - 720) / 2 = 280 is cut from
        // either side. Restore then brings back the cover's own coordinates for what follows.
        canvas.Translate(-280, 0);
        Pictures.Scene(canvas, cover.Scene, 1280);
        canvas.Restore();
        canvas.Fill("M0 470 L720 330 L720 720 L0 720Z", cover.Color.Alpha(0.86));
        canvas.Fill("M0 440 L720 300 L720 318 L0 458Z", Palette.White.Alpha(0.8));
        var who = Character.All.Value.First(who => who.Id == cover.Student);
        Pictures.Place(canvas, who, Mood.All[cover.Mood], 720, 720, 256, 292, 1.22f);
        Icons.Glyph(canvas, "glyph." + cover.Sign, 30, 550, 140, Palette.White);
        // Five lines and some notes of it.
        for (var i = 0; i < 5; i++)
            canvas.Fill(FormattableString.Invariant($"M200 {628 + i * 15} L700 {592 + i * 15} L700 {594 + i * 15} L200 {630 + i * 15}Z"),
                Palette.White.Alpha(0.75));
        foreach (var (x, y) in new[] { (250, 655), (330, 634), (410, 652), (500, 618), (590, 630), (660, 606) })
        {
            canvas.Fill(FormattableString.Invariant($"O {x} {y} 13 10"), Palette.White);
            // The stem starts at the middle of the head and within its radius of 13, so the two
            // join without a gap.
            canvas.Fill(FormattableString.Invariant($"M{x + 10} {y} L{x + 10} {y - 56} L{x + 14} {y - 56} L{x + 14} {y}Z"), Palette.White);
        }
    }

    private static void Ground(SKCanvas canvas)
    {
        canvas.Save();
        Pictures.Scene(canvas, "HarbourNight", 1480);
        canvas.Restore();
        canvas.Fill("M0 0 L1480 0 L1480 832 L0 832Z", Palette.Ink.Alpha(0.45));
        // A fixed seed puts the dots in the same places at every build. Another call to random in
        // between would move those that follow.
        var random = new Random(3);
        for (var i = 0; i < 60; i++)
        {
            var (x, y, size) = (random.NextSingle() * 1480, random.NextSingle() * 832, 6 + random.NextSingle() * 22);
            // The pattern matches any value; it only gives the chosen colour a name so that Alpha
            // can be applied to it.
            canvas.Fill(FormattableString.Invariant($"O {x} {y} {size} {size}"),
                (i % 3) switch { 0 => Palette.Sun, 1 => Palette.Rose, _ => Palette.Teal.Lit(0.3) } is var color ? color.Alpha(0.16) : default);
        }
    }

    private static void Draw(SKCanvas canvas, GuidePage page)
    {
        canvas.Save();
        Pictures.Scene(canvas, "HarbourNight", 960);
        canvas.Restore();
        Pictures.Place(canvas, Character.All.Value.First(who => who.Id == page.Student), Mood.All[1], 1440, 540, 256, 300, 0.98f);
        canvas.Fill("R 24 190 620 210 40", Palette.Ink.Alpha(0.75));
        // Left edges of the marks. On a held page the first two lane marks have their centres at
        // 44 + 90 = 134 and 264 + 90 = 354, just where the band below begins and ends. Its middle
        // at y 296 is theirs too, 206 + 90. It is drawn before the marks, so they cover its ends.
        int[] places = page.IsHeld ? [44, 264, 450] : [54, 249, 444];
        if (page.IsHeld)
        {
            canvas.Fill("R 134 266 220 60 0", Palette.Coral.Alpha(0.7));
            canvas.Fill("R 134 266 220 7 0", Palette.White);
            canvas.Fill("R 134 319 220 7 0", Palette.White);
        }
        for (var i = 0; i < page.Marks.Length; i++)
        {
            canvas.Save();
            canvas.Translate(places[i], 206);
            Sprites().First(sprite => sprite.Name == page.Marks[i]).Draw(canvas);
            canvas.Restore();
        }
    }

    // Marks: their colour and the way they point tell the hand.

    private sealed record Mark(string Name, SKColor Color, string Arrow);

    /// <summary>
    /// Right is Left mirrored about x 90: 112 becomes 68 and 46 becomes 134. Only Tap draws these
    /// arrows.
    /// </summary>
    private static readonly Mark[] lanes =
    [
        new("Left", SKColor.Parse("4FA3C7"), "M112 44 L112 136 L46 90Z"),
        new("Right", Palette.Coral, "M68 44 L68 136 L134 90Z"),
        new("Both", Palette.Sun, "M84 46 L84 134 L28 90Z M96 46 L96 134 L152 90Z"),
    ];

    /// <summary>
    /// Four sprites per lane, then the bar and the target. Each draws from its own top left corner,
    /// so a caller moves the canvas first, as the guide does.
    /// </summary>
    public static IEnumerable<Sprite> Sprites()
    {
        foreach (var lane in lanes)
        {
            yield return new("Note_" + lane.Name, Size, Size, canvas => Tap(canvas, lane, "O 90 90 80 80"));
            yield return new($"Note_{lane.Name}_Flick", Size, Size, canvas => Flick(canvas, lane, "O 90 90 80 80"));
            // The other set has lanterns.
            yield return new("Lamp_" + lane.Name, Size, Size, canvas => Tap(canvas, lane, Lantern));
            yield return new($"Lamp_{lane.Name}_Flick", Size, Size, canvas => Flick(canvas, lane, Lantern));
        }
        yield return new("Note_Bar", 293, 64, static canvas =>
        {
            Widgets.Box(canvas, 0, 0, 293, 64, 6, Palette.White.Alpha(0.5));
            Widgets.Box(canvas, 0, 6, 293, 8, 2, Palette.White);
            Widgets.Box(canvas, 0, 50, 293, 8, 2, Palette.White);
        });
        yield return new("Note_Target", 220, 220, static canvas =>
        {
            // The wide dark stroke goes first; the white one over it leaves 5 of it as a rim on
            // both sides.
            canvas.Stroke("O 110 110 92 92", Palette.Ink.Alpha(0.5), 22);
            canvas.Stroke("O 110 110 92 92", Palette.White, 12);
            canvas.Fill("O 110 110 84 84", Palette.White.Alpha(0.14));
        });
    }

    /// <summary>
    /// Spans x 10 to 170 and is centred at 90, 90 like the round body, so the same arrows and wings
    /// fit on both.
    /// </summary>
    private const string Lantern = "M52 20 L128 20 L170 90 L128 160 L52 160 L10 90Z";

    private static void Tap(SKCanvas canvas, Mark mark, string body)
    {
        canvas.Shape(body, mark.Color, 9, 14);
        canvas.Fill(mark.Arrow, Palette.White);
    }

    /// <summary>A ring around it, and two wings upwards.</summary>
    private static void Flick(SKCanvas canvas, Mark mark, string body)
    {
        // Colours are swapped against Tap: the body is white and the wings carry the lane's
        // colour, which alone tells the hand here.
        canvas.Shape(body, Palette.White, 9, 10);
        canvas.Fill("M90 26 L140 76 L116 76 L90 50 L64 76 L40 76Z M90 72 L146 128 L118 128 L90 100 L62 128 L34 128Z", mark.Color);
    }
}
