/*
 * Finds things in the cafe's room as pixels on the screen, and plays the finger that touches or
 * drags there. Find picks a component below the open cafe's stage and projects a point of it
 * through the current camera; for students and furniture, rays then tell whether something else
 * stands in front. Touch and Drag report the phases of finger 0 and run the game's frames between
 * them. No pixel is kept, so one holds only until the room or the camera moves.
 */
using System.Numerics;

namespace Zorv.Roads.Tests;

/// <summary>
/// The cafe behind its screen, by words: "student" is one of the player's own that a finger can reach, "piece" what is being moved,
/// "piece 10" one of that kind, "cell 12 5" a place on the floor.
/// </summary>
internal static class Room
{
    private const int StepsAround = 12;

    /// <summary>Where a finger finds it; null while something hides it.</summary>
    public static Vector2? Find(string what) => what.Split(' ') switch
    {
        ["student"] => All<CafeCharacter>().Where(IsKnown).Select(static student => FreePixelOf(student, Vector3.UnitY * 0.6f))
            .FirstOrDefault(Exists),
        ["piece"] => Selected is FurnitureVisual piece ? FreePixelOf(piece, Vector3.Zero) : null,
        ["piece", var id] => All<FurnitureVisual>().Where(piece => $"{piece.UniqueId}" == id)
            .Select(static piece => FreePixelOf(piece, Vector3.Zero)).FirstOrDefault(Exists),
        ["cell", var x, var y] => All<CafeTerrain>().FirstOrDefault() is CafeTerrain terrain
            ? PixelOf(terrain.PlaceOf(new(int.Parse(x, null), int.Parse(y, null)))) : null,
        _ => throw new ArgumentException($"There is nothing called '{what}' in a room."),
    };

    /// <summary>Moves the room as a finger would.</summary>
    public static void LookForStudents()
    {
        if (All<CafeCharacter>().FirstOrDefault(IsKnown) is CafeCharacter student)
            UIManager.Instance.CurrentCamera?.GetComponent<CafeCameraTranslate>()?.Show(student.Floater.Position);
    }

    /// <summary>
    /// Visitors walk about as well; a character counts as the player's own if her inventory holds
    /// one with the same UniqueId.
    /// </summary>
    private static bool IsKnown(CafeCharacter student) =>
        ZorvAccount.Instance.CharacterInventory.FindObjectsSameUniqueId(student.UniqueId) is { Count: > 0 };

    private static bool Exists(Vector2? pixel) => pixel != null;

    /// <summary>
    /// With the cafe closed this is empty, so Find answers null for students and pieces instead of
    /// failing.
    /// </summary>
    public static IEnumerable<T> All<T>() where T : Component =>
        UIManager.Instance.GetOpened<UICafe>()?.GetComponent<ScreenStage>()?.Root?.GetComponentsInChildren<T>() ?? [];

    private static FurnitureVisual? Selected => UIManager.Instance.GetOpened<UICafe>() is UICafe cafe
        ? All<FurnitureVisual>().FirstOrDefault(piece => piece.ServerId == cafe.SelectedFurnitureServerId) : null;

    private static Vector2? PixelOf(Vector3 place)
    {
        // While panels move, the room takes no touch.
        if (UIManager.Instance.CurrentCamera is not Camera camera
            || UIManager.Instance.GetOpened<UICafe>()?.CanHandleLeftBottomMenu() != true)
            return null;
        // A pixel on the very edge is refused, and so is one under a widget, which would take the
        // touch in place of the room.
        var pixel = camera.WorldToScreen(place);
        return new Vector2(pixel.X, pixel.Y) is var found && found.X > 0 && found.Y > 0 && found.X < Screen.Width && found.Y < Screen.Height
            && !StageFingers.IsOverWidget(found) ? found : null;
    }

    /// <summary>Others may stand before its middle. A student is found behind furniture, too.</summary>
    private static Vector2? FreePixelOf(Component thing, Vector3 offset)
    {
        var hits = new List<RayHit>();
        for (var i = 0; i < StepsAround; i++)
        {
            // Three sides on each of four heights. The division i / 3 is whole, so i = 5 gives (1,
            // 0.6, -1) * 0.3 = (0.3, 0.18, -0.3). The first free point wins.
            var side = new Vector3(i % 3 - 1, i / 3 * 0.6f, (i + 1) % 3 - 1) * 0.3f;
            if (PixelOf(thing.Transform.Position + offset + side) is not Vector2 pixel)
                continue;
            hits.Clear();
            Physics.RaycastAll(UIManager.Instance.CurrentCamera!.ScreenRay(pixel), hits);
            // Dropping whatever isn't part of a character lets a student be found behind
            // furniture, while another character before her still hides her.
            if (thing is CafeCharacter)
                hits.RemoveAll(static hit => hit.Collider.GetComponentInParent<CafeCharacter>() == null);
            if (hits.Count > 0 && hits[0].Collider.Transform.IsChildOf(thing.Transform))
                return pixel;
        }
        return null;
    }

    public static void Touch(Vector2 pixel)
    {
        // The press needs frames of its own before the release, or the game wouldn't see a finger
        // that is down.
        Input.Report(0, TouchPhase.Began, pixel);
        Wait(2);
        Input.Report(0, TouchPhase.Ended, pixel);
        Wait(5);
    }

    public static void Drag(Vector2 from, Vector2 to)
    {
        Input.Report(0, TouchPhase.Began, from);
        Wait(2);
        // Ten equal moves, a frame apart: from x = 0 to x = 100 they are 10, 20 and so on to 100,
        // so the finger rests on its goal before it lifts.
        for (var i = 1; i <= 10; i++)
        {
            Input.Report(0, TouchPhase.Moved, Vector2.Lerp(from, to, i / 10f));
            Wait(1);
        }
        Input.Report(0, TouchPhase.Ended, to);
        Wait(5);
    }

    private static void Wait(int frames)
    {
        for (var i = 0; i < frames; i++)
            GameLoop.Frame(1 / 60f);
    }
}
