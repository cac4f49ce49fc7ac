using System.Collections;

namespace Zorv.Presentation;

/// A drawn student who moves and talks.
public sealed class PortraitSpineCharacter : Behaviour
{
    private SkeletonPlayer? player;

    private SkeletonPlayer? Player => player != null ? player : player = GetComponentInChildren<SkeletonPlayer>(includeInactive: true);

    public bool HasClip(string clipName) => Player?.Data?.FindClip(clipName) != null;

    /// Without such a clip, the first one there is, when `fallback` is on.
    public void PlayTalkAnimation(string clipName, bool fallback = true)
    {
        if (Player is not { } shown || !shown.Initialize())
            return;
        if (!HasClip(clipName))
            clipName = fallback && shown.Data!.Clips is [var first, ..] ? first.Name : "";
        if (clipName != "")
            shown.Tracks!.Set(0, clipName, false);
    }

    /// Answers at once when the clip isn't playing.
    public void WaitForAnimation(string clipName, Action onFinish) => StartRoutine(CoWait(clipName, onFinish));

    private IEnumerator CoWait(string clipName, Action onFinish)
    {
        while (Player?.Tracks?[0] is { IsComplete: false } entry && entry.Clip.Name == clipName)
            yield return null;
        onFinish();
    }
}
