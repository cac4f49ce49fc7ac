using System.Collections;

namespace Zorv.Presentation;

/// <summary>A student as screens and stories show her.</summary>
public sealed class PortraitSpineCharacter : SpineCharacter
{
    private const string UIDefaultClipName = "00";

    private bool isDefaultDue;

    /// <summary>Now, or as soon as she is shown.</summary>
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

    /// <summary>Answers at once when the clip isn't playing.</summary>
    public void WaitForAnimation(string clipName, Action onFinish) => StartRoutine(CoWait(clipName, onFinish));

    private IEnumerator CoWait(string clipName, Action onFinish)
    {
        while (Player?.Tracks?[FaceTrack] is { IsComplete: false } entry && entry.Clip.Name == clipName)
            yield return null;
        onFinish();
    }
}
