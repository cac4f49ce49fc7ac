/*
 * Listens to the tracks of the skeleton player on the same object and switches entries of
 * `toggleObjects`. It listens from creation until destruction, so being disabled in between
 * doesn't stop it.
 */
namespace Zorv.Presentation;

/// <summary>
/// Events of the skeleton beside it switch objects on and off: "EnableObject" and "DisableObject", with the object's number.
/// </summary>
public sealed class SpineEventToggleObjects : Behaviour
{
    public SceneObject?[] toggleObjects = [];

    private SkeletonTracks? tracks;

    protected override void OnCreate()
    {
        if (GetComponent<SkeletonPlayer>() is not SkeletonPlayer player || !player.Initialize())
            return;
        // Kept so that `OnDestroy` leaves the same tracks that were joined here; stays null when
        // there is no usable skeleton.
        tracks = player.Tracks!;
        tracks.Event += OnSkeletonEvent;
    }

    protected override void OnDestroy()
    {
        if (tracks != null)
            tracks.Event -= OnSkeletonEvent;
    }

    private void OnSkeletonEvent(TrackEntry entry, SkeletonEvent item)
    {
        var isOn = item.Name.StartsWith("EnableObject", StringComparison.Ordinal);
        // With three entries the numbers 0 to 2 count; other numbers and empty places are passed
        // over.
        if ((isOn || item.Name.StartsWith("DisableObject", StringComparison.Ordinal))
            && item.Number >= 0 && item.Number < toggleObjects.Length && toggleObjects[item.Number] is SceneObject node && node != null)
            node.SetActive(isOn);
    }
}
