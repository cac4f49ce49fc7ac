/*
 * Queues drawing jobs for the map pictures and the room pictures; nothing is painted until the
 * caller runs the actions in the list. A job hands a name, a pixel size and a painter to the given
 * callback, and the painter fits the scenery's own units to that size.
 */
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>Maps of the school's places, their cards, and its rooms.</summary>
internal static class SchoolPictures
{
    private const string Folder = "UIs/00_Images/SchoolMap/";
    private const float MapScale = 0.75f;

    public static void Add(List<Action> drawn, Action<string, int, int, Action<SKCanvas>> add)
    {
        for (var i = 1; i <= 3; i++)
        {
            // The lambdas run after the loop has ended and would all see i as 4, so they capture
            // this copy instead.
            var place = i;
            drawn.Add(() => add($"{Folder}Map_{place}", (int)(Scenery.MapWidth * MapScale), (int)(Scenery.MapHeight * MapScale), canvas =>
            {
                canvas.Scale(MapScale);
                Scenery.Map(canvas, place);
            }));
            drawn.Add(() => add($"{Folder}Place_{place}", 800, 450, canvas =>
            {
                canvas.Scale(800f / 2800);
                // Applied after the scale, so it counts in map units: the card shows x 300 to
                // 3100.
                canvas.Translate(-300, -Scenery.MapMargin);
                Scenery.Map(canvas, place);
            }));
        }
        foreach (var zone in Scenery.Zones)
            drawn.Add(() => add($"{Folder}Schedule_{zone}", 1280, 736, canvas => Room(canvas, zone)));
    }

    /// <summary>The room alone: the screen knows which students come along.</summary>
    private static void Room(SKCanvas canvas, int zone)
    {
        // Fits the room's height to 736 pixels; the width follows and is centred.
        const float scale = 736f / Scenery.RoomHeight;
        canvas.Translate((1280 - Scenery.RoomWidth * scale) / 2, 0);
        canvas.Scale(scale);
        Scenery.Zone(canvas, zone);
    }
}
