using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>Maps of the school's places, their cards, and what is done in each room.</summary>
internal static class SchoolPictures
{
    private const string Folder = "UIs/00_Images/SchoolMap/";
    private const float MapScale = 0.75f;

    /// <summary>Students that like it there: they are met there most often.</summary>
    private static readonly Dictionary<int, (string Left, string Right)> company = new()
    {
        [101] = ("Saffi", "Wen"),
        [102] = ("Isolde", "Juno"),
        [103] = ("Kaya", "Mirae"),
        [104] = ("Mirae", "Kaya"),
        [201] = ("Ren", "Tomo"),
        [202] = ("Mirae", "Ren"),
        [203] = ("Tomo", "Ren"),
        [204] = ("Saffi", "Oriel"),
        [301] = ("Pell", "Wen"),
        [302] = ("Isolde", "Oriel"),
        [303] = ("Isolde", "Wen"),
        [304] = ("Pell", "Saffi"),
    };

    public static void Add(List<Action> drawn, Action<string, int, int, Action<SKCanvas>> add)
    {
        for (var i = 1; i <= 3; i++)
        {
            var place = i;
            drawn.Add(() => add($"{Folder}Map_{place}", (int)(Scenery.MapWidth * MapScale), (int)(Scenery.MapHeight * MapScale), canvas =>
            {
                canvas.Scale(MapScale);
                Scenery.Map(canvas, place);
            }));
            drawn.Add(() => add($"{Folder}Place_{place}", 800, 450, canvas =>
            {
                canvas.Scale(800f / 2800);
                canvas.Translate(-300, -Scenery.MapMargin);
                Scenery.Map(canvas, place);
            }));
        }
        foreach (var zone in Scenery.Zones)
            drawn.Add(() => add($"{Folder}Schedule_{zone}", 1280, 736, canvas => Together(canvas, zone)));
    }

    private static void Together(SKCanvas canvas, int zone)
    {
        const float scale = 736f / Scenery.RoomHeight;
        canvas.Save();
        canvas.Translate((1280 - Scenery.RoomWidth * scale) / 2, 0);
        canvas.Scale(scale);
        Scenery.Zone(canvas, zone);
        canvas.Restore();
        var (left, right) = company[zone];
        Pictures.Place(canvas, Pictures.Who(right), Mood.All[1], 1900, 736, 256, 250, 0.9f);
        Pictures.Place(canvas, Pictures.Who(left), Mood.All[6], 760, 736, 256, 236, 0.96f);
    }
}
