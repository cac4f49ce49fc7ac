/*
 * Draws the pictures behind menu buttons: a place with students standing in it. Add only queues
 * actions; Pictures.Fixed, which hands in the list and the `add` callback, runs them later and in
 * parallel, so an action may rely only on its own canvas and on what it captured. Places works at
 * once instead, and takes the same table of visits to draw the places without anybody in them.
 */
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>What lies behind a menu's buttons: the place one goes to, and the students one meets there.</summary>
internal static class MenuPictures
{
    private const string Dungeons = "UIs/01_Common/17_WeekDungeon/", Stories = "UIs/03_Scenario/05_Mode/";

    private sealed record Visit(string Address, string Scene, string Student, int Mood, SKColor Color, string Sign);

    /// <summary>
    /// Address is the last part of the output address, Mood an index into Mood.All, and Sign a
    /// glyph's name without `glyph.`. Student must be the Id of a character, or Pictures.Who throws
    /// when the button is drawn.
    /// </summary>
    private static readonly Visit[] dungeons =
    [
        new("WeekDungeon_Image_ChaserA", "Overpass", "Juno", 2, Palette.Coral, "Aim"),
        new("WeekDungeon_Image_ChaserB", "Railway", "Kaya", 6, Palette.Sun, "Aim"),
        new("WeekDungeon_Image_ChaserC", "ClassroomDusk", "Pell", 4, Palette.Teal, "Aim"),
        new("WeekDungeon_Image_FindGift", "Park", "Mirae", 1, Palette.Rose, "Gift"),
        new("WeekDungeon_Image_Blood", "Workshop", "Wen", 0, Palette.Plum, "Bolt"),
        new("SchoolDungeon_Image_SchoolA", "WindHill", "Tomo", 1, Palette.Leaf, "School"),
        new("SchoolDungeon_Image_SchoolB", "Street", "Ren", 6, Palette.Teal, "School"),
        new("SchoolDungeon_Image_SchoolC", "Forest", "Oriel", 4, Palette.Coral, "School"),
    ];

    public static void Add(List<Action> drawn, Action<string, int, int, Action<SKCanvas>> add)
    {
        foreach (var visit in dungeons)
            drawn.Add(() => add(Dungeons + visit.Address, 840, 480, canvas => Draw(canvas, visit)));
        drawn.Add(() => add(Stories + "Menu_Main", 1280, 416, canvas =>
        {
            // The place is moved up by 150 pixels, so that the 416 pixels of height show a strip
            // from further down.
            Scene(canvas, "HarbourDusk", 1280, -150);
            using var shade = Shapes.Path("M0 0 L640 0 L640 416 L0 416Z");
            canvas.Fill(shade, Shapes.Gradient(new(0, 0), new(640, 0), Palette.Navy.Alpha(0.8), Palette.Navy.Alpha(0.5),
                Palette.Navy.WithAlpha(0)));
            Stand(canvas, "Juno", 0, 730, 416, 330, 0.76f);
            Stand(canvas, "Tomo", 1, 1120, 416, 350, 0.76f);
            // Drawn last and larger, so this figure stands in front of the two at 730 and 1120.
            Stand(canvas, "Ren", 0, 925, 416, 316, 0.86f);
        }));
        foreach (var (name, scene, left, right) in new[]
        {
            ("Sub", "Cafe", "Mirae", "Wen"), ("Mini", "Street", "Oriel", "Saffi"), ("Replay", "ClassroomDusk", "Isolde", "Pell"),
        })
            drawn.Add(() => add(Stories + "Menu_" + name, 640, 400, canvas =>
            {
                Scene(canvas, scene, 700, -10);
                Stand(canvas, right, 1, 440, 400, 330, 0.76f);
                Stand(canvas, left, 0, 222, 400, 316, 0.8f);
            }));
    }

    /// <summary>Where each dungeon lies, behind the list of its stages.</summary>
    public static void Places(Output output)
    {
        foreach (var visit in dungeons)
            output.Add($"{Dungeons}{visit.Address}_Place", "png",
                Shapes.Picture(960, 540, canvas => Pictures.Scene(canvas, visit.Scene, 960)));
    }

    private static void Draw(SKCanvas canvas, Visit visit)
    {
        // The place is 20 pixels wider than the picture; the rest falls off at the right.
        Scene(canvas, visit.Scene, 860, -5);
        Stand(canvas, visit.Student, visit.Mood, 470, 480, 314, 0.93f);
        canvas.Fill("M0 380 L196 380 L160 480 L0 480Z", visit.Color);
        canvas.Fill("M206 380 L218 380 L182 480 L170 480Z", Palette.White.Alpha(0.9));
        Icons.Glyph(canvas, "glyph." + visit.Sign, 82, 392, 76, Palette.White);
    }

    private static void Scene(SKCanvas canvas, string scene, float width, float down)
    {
        // The shift comes before the scaling in Pictures.Scene, so `down` counts pixels of the
        // picture, and a negative one moves the place up. Restore undoes both, as what is drawn
        // next uses unscaled coordinates.
        canvas.Save();
        canvas.Translate(0, down);
        Pictures.Scene(canvas, scene, width);
        canvas.Restore();
    }

    /// <summary>A student, the middle of her face at `x`. Half way up the picture lies `y` of her portrait.</summary>
    private static void Stand(SKCanvas canvas, string who, int mood, float x, float height, float y, float scale) =>
        Pictures.Place(canvas, Pictures.Who(who), Mood.All[mood], x * 2, height, 256, y, scale);
}
