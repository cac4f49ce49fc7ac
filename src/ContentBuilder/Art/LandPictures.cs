/*
 * Add queues one job for each row of the table. When a job runs, it gives the add callback an
 * address, a size and a painter that lays down the scene and then the two students.
 */
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>What the popups of a conquest show: its whole land, and students at work on a base.</summary>
internal static class LandPictures
{
    private const string Folder = "UIs/01_Common/39_Conquest/";

    private static readonly (string Name, string Scene, string Left, string Right)[] pictures =
    [
        ("Map_815", "StreetNight", "Oriel", "Kaya"),
        ("Map_822", "HarbourDusk", "Wen", "Ren"),
        ("Work_Upgrade", "Workshop", "Saffi", "Ren"),
        ("Work_Manage", "Street", "Tomo", "Pell"),
    ];

    public static void Add(List<Action> drawn, Action<string, int, int, Action<SKCanvas>> add)
    {
        foreach (var (name, scene, left, right) in pictures)
            drawn.Add(() => add(Folder + name, 1280, 736, canvas =>
            {
                // Keeps whatever Scene does to the canvas's transform away from the students.
                canvas.Save();
                Pictures.Scene(canvas, scene, 1310);
                canvas.Restore();
                // The right student comes first, so the left one lies in front. Moods are picked
                // by position, so reordering Mood.All changes these faces.
                Pictures.Place(canvas, Pictures.Who(right), Mood.All[1], 1900, 736, 256, 250, 0.9f);
                Pictures.Place(canvas, Pictures.Who(left), Mood.All[6], 760, 736, 256, 236, 0.96f);
            }));
    }
}
