/*
 * Draws the full pictures of the stories and writes them as PNG files. Write walks All and passes
 * each entry's drawing to Shapes.Picture at the size of the scenery. The drawings build up from
 * the back: a scene or planks first, then a named recipe or rows of students over it. DrawNear,
 * Stand and the halves of TwoBells save and restore the canvas, so what follows them finds it as
 * it was before.
 */
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>Full pictures that a story shows over its stage, at the moment on which it turns.</summary>
public static class StoryPictures
{
    public const string Folder = "UIs/03_Scenario/04_ScenarioImage/";

    private const int Width = 1400, Height = 830;

    /// <summary>A place with a student before it, where a story needs no picture of its own.</summary>
    public static readonly string[] Covers = ["ScenarioImage_01", "ScenarioImage_02", "ScenarioImage_03"];

    /// <summary>She is still to come: a look, and no name.</summary>
    private static readonly Character stranger = new("Stranger", """
        [look]
        hair     wavy F3D48A
        fringe   soft
        eyes     round 7C64B4
        mouth    smile
        clothes  blazer F4EFE4 coral white
        neck     ribbon coral
        extras   hairpin:teal
        """);

    /// <summary>
    /// Back row: X is the middle of the student on the photo. Photo draws this row first, so the
    /// front row overlaps it.
    /// </summary>
    private static readonly (string Who, float X, string Mood, string Pose)[] behind =
    [
        ("Isolde", 90, "Normal", "none"), ("Juno", 325, "Proud", "none"), ("Wen", 565, "Normal", "none"), ("Kaya", 835, "Glad", "none"),
        ("Mirae", 1075, "Smile", "none"), ("Saffi", 1310, "Glad", "none"),
    ];

    private static readonly (string Who, float X, string Mood, string Pose)[] before =
    [
        ("Tomo", 205, "Glad", "peace"), ("Pell", 450, "Proud", "none"), ("", 700, "Normal", "none"), ("Ren", 950, "Smile", "none"),
        ("Oriel", 1195, "Normal", "paws"),
    ];

    public static readonly (string Name, Action<SKCanvas> Draw)[] All =
    [
        ("NextYear", NextYear), ("FourCups", FourCups), ("TwoBells", TwoBells), ("LastStep", LastStep),
        ("GlassRose", static canvas => Recipes.All.Draw(canvas, "story.seats")),
        ("HangingTower", static canvas => Scenery.Draw(canvas, "TowerAbove")),
        ("BlueDoors", static canvas => Recipes.All.Draw(canvas, "story.doors")), ("UprightBell", UprightBell),
        ("OneLine", OneLine), ("SameHand", SameHand), ("EbbPost", EbbPost),
    ];

    /// <summary>What a story may show.</summary>
    public static IEnumerable<string> Names => All.Select(static picture => picture.Name).Concat(Covers);

    public static void Write(Output output)
    {
        // Covers adds to Names but not to this loop, so those pictures are not drawn here.
        foreach (var (name, draw) in All)
            output.Add(Folder + name, "png", Shapes.Picture(Scenery.Width, Scenery.Height, draw));
    }

    /// <summary>
    /// Shows a part of a scene enlarged: a scene point p lands at x + p * size. With 1.5, -960 and
    /// -135, as FourCups asks, the scene's point (640, 90) comes to the canvas's corner (0, 0).
    /// </summary>
    private static void DrawNear(SKCanvas canvas, string scene, float size, float x, float y)
    {
        canvas.Save();
        canvas.Translate(x, y);
        canvas.Scale(size);
        Scenery.Draw(canvas, scene);
        canvas.Restore();
    }

    /// <summary>The tea leans towards the sea.</summary>
    private static void FourCups(SKCanvas canvas)
    {
        DrawNear(canvas, "Office", 1.5f, -960, -135);
        Recipes.All.Draw(canvas, "story.cups");
    }

    /// <summary>Steps that were there before the boots that made them.</summary>
    private static void LastStep(SKCanvas canvas)
    {
        Scenery.Draw(canvas, "HarbourNight");
        Recipes.All.Draw(canvas, "story.steps");
    }

    private static void UprightBell(SKCanvas canvas)
    {
        Scenery.Draw(canvas, "HarbourLanterns");
        Recipes.All.Draw(canvas, "story.upright");
    }

    /// <summary>The pier and its friends grow small behind a letter that nobody gave.</summary>
    private static void OneLine(SKCanvas canvas)
    {
        DrawNear(canvas, "FerryAway", 1.4f, -380, -430);
        Recipes.All.Draw(canvas, "story.held");
    }

    /// <summary>The first letter beside the teacher's own notes.</summary>
    private static void SameHand(SKCanvas canvas)
    {
        Planks(canvas);
        Recipes.All.Draw(canvas, "story.samehand");
    }

    private static void EbbPost(SKCanvas canvas)
    {
        DrawNear(canvas, "HarbourDusk", 1.25f, -120, 0);
        Recipes.All.Draw(canvas, "story.ebbpost");
    }

    /// <summary>One above the water and one below, which ring together.</summary>
    private static void TwoBells(SKCanvas canvas)
    {
        const int water = Scenery.Height / 2;
        Half("HarbourDusk");
        canvas.Save();
        // Flips what follows about the water line: a y of 0 goes to twice water, and water stays
        // where it is. The clip in Half turns over too, so the second scene fills the lower half
        // upside down.
        canvas.Scale(1, -1, 0, water);
        Half("StreetBelow");
        canvas.Restore();
        Recipes.All.Draw(canvas, "story.waterline");

        void Half(string scene)
        {
            canvas.Save();
            canvas.ClipRect(new SKRect(0, 0, Scenery.Width, water));
            Scenery.Draw(canvas, scene);
            Recipes.All.Draw(canvas, "story.bell");
            canvas.Restore();
        }
    }

    /// <summary>A photo, half out of its envelope: its edge stays hidden.</summary>
    private static void NextYear(SKCanvas canvas)
    {
        Planks(canvas);
        // No Save comes before, so the turn and the shift hold for the rest of the drawing: the
        // paper, the photo and the envelope share one tilt.
        canvas.RotateDegrees(-2.5f, 960, 540);
        canvas.Translate(190, 60);
        canvas.Fill("M14 18 L1494 18 L1494 978 L14 978Z", Palette.Ink.Alpha(0.3));
        canvas.Shape("M0 0 L1480 0 L1480 960 L0 960Z", Palette.White, 5, 0);
        canvas.Save();
        canvas.Translate(40, 40);
        // The window of 1400 by 830 at 40, 40 leaves the paper of 1480 by 960 a border of 40 at
        // the top and sides and of 90 at the foot.
        canvas.ClipRect(new SKRect(0, 0, Width, Height), SKClipOperation.Intersect, true);
        Photo(canvas);
        canvas.Restore();
        canvas.Stroke($"M40 40 L{Width + 40} 40 L{Width + 40} {Height + 40} L40 {Height + 40}Z", Palette.Ink.Alpha(0.7), 4);
        canvas.Fill("M1360 -34 L1376 -34 L1376 1010 L1360 1010Z", Palette.Ink.Alpha(0.25));
        // The envelope comes last and starts at 1376, so it hides the paper's last 104 and, as the
        // photo ends at 1440, the last 64 of that.
        canvas.Shape("M1376 -40 L1900 -40 L1900 1004 L1376 1004Z", SKColor.Parse("F0DFC0"), 5, 0);
        canvas.Stroke("M1900 -40 L1560 482 L1900 1004", SKColor.Parse("B89A78"), 5);
    }

    private static void Planks(SKCanvas canvas)
    {
        canvas.Clear(SKColor.Parse("8C5A45"));
        for (var y = 0; y < Scenery.Height; y += 180)
        {
            canvas.Fill($"M0 {y} L1920 {y} L1920 {y + 14} L0 {y + 14}Z", SKColor.Parse("A06A50"));
            canvas.Stroke($"M0 {y} L1920 {y}", SKColor.Parse("6E4238"), 5);
        }
    }

    private static void Photo(SKCanvas canvas)
    {
        // Puts the scene's point (960, 395) at (700, 30), the middle of the photo near its top:
        // 700 - 1824 gives -1124, and 30 - 750.5 gives -720.5.
        DrawNear(canvas, "Street", 1.9f, Width / 2 - 960 * 1.9f, 30 - 395 * 1.9f);
        foreach (var student in behind)
            Stand(canvas, student, 150);
        foreach (var student in before)
            Stand(canvas, student, 370);
        // Paper warms with the years, even with those that are still to come.
        canvas.Fill($"M0 0 L{Width} 0 L{Width} {Height} L0 {Height}Z", Palette.Sun.Alpha(0.08));
    }

    /// <summary>
    /// Puts the portrait's x of 256 on student.X and its top at y. A name that is missing from
    /// Character.All or Mood.All makes First throw.
    /// </summary>
    private static void Stand(SKCanvas canvas, (string Who, float X, string Mood, string Pose) student, float y)
    {
        // In the back row, at y 150, the waist at 720 lands at 654 and the coat reaches 850, past
        // the photo's foot at 830. In the front row, at 370, the waist lands at 874, already below
        // it.
        const float size = 0.7f;
        var who = student.Who == "" ? stranger : Character.All.Value.First(each => each.Id == student.Who);
        canvas.Save();
        canvas.Translate(student.X - 256 * size, y);
        canvas.Scale(size);
        // A portrait ends at the waist.
        canvas.Fill("M96 720 L416 720 L430 1000 L82 1000Z", who.Coat);
        // The with makes a copy that has no mark; the shared entry in Mood.All keeps its own.
        Portraits.Draw(canvas, who, Mood.All.First(mood => mood.Name == student.Mood) with { Mark = null }, student.Pose);
        canvas.Restore();
    }
}
