using System.Collections;
using System.Numerics;

namespace Zorv.Screens;

/// <summary>
/// The student that speaks for an event on one of its screens: chosen among those with lines for it, placed where the event's pictures leave
/// room for her. Fetched behind the screen's cover.
/// </summary>
internal static class EventStudent
{
    /// <summary>One that stands there already and is chosen again is kept.</summary>
    public static IEnumerator CoFetch(SpineChatDialogContainerEvent container, Action choose)
    {
        var before = container.CharacterId;
        choose();
        if (container.CharacterId != before && container.SpineCharacter != null)
        {
            container.ClearSpineCharacter();
            yield return null;
        }
        if (container.CharacterId == 0)
            yield break;
        yield return new Answer(container.InitSpine);
        if (container is not { SpineCharacter: SpineCharacter student, SpinePosition: SceneObject place } || student == null || place == null)
            yield break;
        student.Transform.SetParent(place.Transform, keepWorld: false);
        student.Transform.LocalPosition = Vector3.Zero;
        student.Transform.LocalScale = Vector3.One;
    }

    /// <summary>Without a row both stand where the template has them.</summary>
    public static void Place(Transform? student, Transform? speech, EventContentSpineDialogOffsetExcel row)
    {
        if (student != null)
            student.LocalPosition = row.IsEmpty ? Vector3.Zero : new(row.SpineOffsetX, row.SpineOffsetY, 0);
        if (speech != null)
            speech.LocalPosition = row.IsEmpty ? Vector3.Zero : new(row.DialogOffsetX, row.DialogOffsetY, 0);
    }
}
