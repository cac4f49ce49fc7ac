using System.Collections;

namespace Zorv.Presentation;

/// A student as screens and stories show her.
public sealed class PortraitSpineCharacter : SpineCharacter
{
    private const string UIDefaultClipName = "00";

    private bool isDefaultDue;

    /// Now, or as soon as she is shown.
    public void PlayUIDefaultAnimation()
    {
        isDefaultDue = !SceneObject.ActiveInHierarchy;
        if (!isDefaultDue)
            PlayTalkAnimation(UIDefaultClipName);
    }

    protected override void OnEnable()
    {
        if (isDefaultDue)
            PlayUIDefaultAnimation();
    }

    /// Answers at once when the clip isn't playing.
    public void WaitForAnimation(string clipName, Action onFinish) => StartRoutine(CoWait(clipName, onFinish));

    private IEnumerator CoWait(string clipName, Action onFinish)
    {
        while (Player?.Tracks?[FaceTrack] is { IsComplete: false } entry && entry.Clip.Name == clipName)
            yield return null;
        onFinish();
    }
}
