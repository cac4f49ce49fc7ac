namespace Zorv.Presentation;

/// A drawn character who can be touched and speaks.
public class SpineCharacter : Behaviour, ITouchHandler
{
    /// Faces lie over the movement of track 0.
    protected const int FaceTrack = 1;

    private SkeletonPlayer? player;

    /// Somebody touched her.
    public Action? BodyTouchCB { get; set; }

    /// Her movement asks for a voice, by its name.
    public Action<string>? PlayVoiceCB { get; set; }

    protected SkeletonPlayer? Player => player != null ? player : player = GetComponentInChildren<SkeletonPlayer>(includeInactive: true);

    public void BodyTouch() => BodyTouchCB?.Invoke();

    void ITouchHandler.OnClick() => BodyTouch();

    public bool HasClip(string clipName) => Player?.Data?.FindClip(clipName) != null;

    /// Without such a clip, the first one there is, when `fallback` is on.
    public void PlayTalkAnimation(string clipName, bool fallback = true)
    {
        if (Player is not { } shown || !shown.Initialize())
            return;
        if (!HasClip(clipName))
            clipName = fallback && shown.Data!.Clips is [var first, ..] ? first.Name : "";
        if (clipName != "")
            shown.Tracks!.Set(FaceTrack, clipName, false);
    }
}
