namespace Zorv.Presentation;

/// <summary>A drawn character who can be touched and speaks.</summary>
public class SpineCharacter : Behaviour, ITouchHandler
{
    /// <summary>Faces lie over the movement of track 0.</summary>
    protected const int FaceTrack = 1;

    private SkeletonPlayer? player;

    /// <summary>Somebody touched her.</summary>
    public Action? BodyTouchCB { get; set; }

    /// <summary>Her movement asks for a voice, by its name.</summary>
    public Action<string>? PlayVoiceCB { get; set; }

    protected SkeletonPlayer? Player => player != null ? player : player = GetComponentInChildren<SkeletonPlayer>(includeInactive: true);

    public void BodyTouch() => BodyTouchCB?.Invoke();

    void ITouchHandler.OnClick() => BodyTouch();

    public bool HasClip(string clipName) => Player?.Data?.FindClip(clipName) != null;

    /// <summary>Without such a clip, the first one there is, when `fallback` is on.</summary>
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
