using System.Collections;

namespace Zorv.Screens;

/// <summary>What an event is about, in the middle of its lobby: stages, a map, a raid. It lives from one opening to the next.</summary>
public abstract class UIEventLobbyContentController : Behaviour
{
    [Bind(Optional = true)] public ClipPlayer? openAnimation;

    public bool IsOpenAnimationEnded { get; private set; } = true;

    /// <summary>Everything that the event's content has to offer was just done.</summary>
    public event Action? ContentCompleted;

    public virtual void OnContentCompleted() => ContentCompleted?.Invoke();

    public virtual void RefreshContent()
    {
    }

    public virtual void RefreshContentReward()
    {
    }

    /// <summary>The event is on, or only its rewards are.</summary>
    public virtual void SetActiveContent(bool active)
    {
    }

    public abstract void Initialize(long eventContentId);

    /// <summary>The clip of the same number as the lobby's.</summary>
    public void SetOpenAnimationClip(int index)
    {
        if (openAnimation != null && openAnimation.Clips.ElementAtOrDefault(index) is AnimationClip clip)
            openAnimation.Clip = clip;
    }

    /// <summary>None when there is nothing to play.</summary>
    public Routine? PlayOpenAnimation(bool playForward)
    {
        IsOpenAnimationEnded = true;
        if (openAnimation == null || openAnimation.Clip is not AnimationClip clip)
            return null;
        IsOpenAnimationEnded = false;
        Utility.SampleAnimation(openAnimation, clip.Name, 0);
        return UIManager.Instance.StartRoutine(CoPlay(openAnimation, clip, playForward));
    }

    private IEnumerator CoPlay(ClipPlayer player, AnimationClip clip, bool playForward)
    {
        yield return playForward ? Utility.Play(player, clip.Name, false, null) : Utility.ReverseNonTimeScale(player, clip, null);
        IsOpenAnimationEnded = true;
    }
}
