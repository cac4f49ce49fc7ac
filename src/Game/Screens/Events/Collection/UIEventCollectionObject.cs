using System.Collections;

namespace Zorv.Screens;

/// <summary>A piece of an event's collection: dark until it is found, then uncovered once in front of the player.</summary>
public abstract class UIEventCollectionObject : Behaviour
{
    /// <summary>The piece's id, the same in each run of its event.</summary>
    [Authored] public long uniqueId;
    [Bind] public SceneObject lockedRoot = null!;

    private long eventContentId;

    public bool IsOpened { get; private set; }

    /// <summary>The player has seen how it was found.</summary>
    public bool IsUnlockAnimationSeen { get; private set; }

    public bool IsNew => IsOpened && !IsUnlockAnimationSeen;

    private static OpenedEventContentCollection Seen => ClientSaveDataRepository.Instance.Get<OpenedEventContentCollection>();

    /// <summary>What stands there once it is found.</summary>
    protected abstract SceneObject Found { get; }

    protected abstract IEnumerator Co_PlayFound();

    /// <summary>With `forceOpen` all can be looked at, and nothing is noted.</summary>
    public virtual void SetData(long eventContentId, bool forceOpen)
    {
        this.eventContentId = eventContentId;
        IsOpened = forceOpen || ZorvAccount.Instance.EventContentCollection.GetCollectionList(eventContentId)?
            .Exists(piece => piece.UniqueId == uniqueId) == true;
        IsUnlockAnimationSeen = forceOpen || IsOpened && Seen.Contains(eventContentId, uniqueId);
        Found.SetActive(IsUnlockAnimationSeen);
        lockedRoot.SetActive(!IsUnlockAnimationSeen);
    }

    /// <summary>Noted before, so that one that is interrupted isn't shown again.</summary>
    public void PlayUnlockAnimation()
    {
        Seen.Add(eventContentId, uniqueId);
        Seen.Save();
        Found.SetActive(true);
        if (ActiveAndEnabled)
            StartRoutine(Co_PlayUnlockAnimation());
        else
            IsUnlockAnimationSeen = true;
    }

    private IEnumerator Co_PlayUnlockAnimation()
    {
        yield return Co_PlayFound();
        lockedRoot.SetActive(false);
        IsUnlockAnimationSeen = true;
    }

    protected static IEnumerator Co_Play(ClipPlayer? animation, int clipIndex, bool reverse)
    {
        if (animation == null || animation.Clips.ElementAtOrDefault(clipIndex) is not AnimationClip clip)
            yield break;
        yield return reverse ? Utility.ReverseNonTimeScale(animation, clip, null) : Utility.Play(animation, clip.Name, false, null);
    }
}

/// <summary>A picture, which can be looked at in full size.</summary>
public class UIEventCollectionCGObject : UIEventCollectionObject
{
    public enum CGOrientation
    {
        Landscape = 0,
        Portrait = 1,
    }

    [Authored] public CGOrientation orientation;
    [Bind] public SceneObject thumbnailRoot = null!;
    [Bind] public Picture thumbnail = null!;
    [Bind] public ZorvButton focusButton = null!;

    /// <summary>The first clip brings the picture nearer, the second uncovers it.</summary>
    [Bind(Optional = true)] public ClipPlayer? cgAnimation;

    public event Action<UIEventCollectionCGObject>? Focused;

    protected override SceneObject Found => thumbnailRoot;

    protected override void OnCreate() => focusButton.onClick.Add(() =>
    {
        if (IsOpened)
            Focused?.Invoke(this);
    });

    public override void SetData(long eventContentId, bool forceOpen)
    {
        base.SetData(eventContentId, forceOpen);
        if (DataManager.Need<EventContentData>().TryGetCollectionInfos(eventContentId, out var infos))
            UIService.SetUITexture(thumbnail, infos.Find(info => info.Id == uniqueId)?.ThumbResource, "");
    }

    protected override IEnumerator Co_PlayFound() => Co_Play(cgAnimation, 1, false);

    public IEnumerator Co_PlayInOutAnimation(bool reverse) => Co_Play(cgAnimation, 0, reverse);
}

/// <summary>A picture that is stamped as it is found.</summary>
public sealed class UIEventCollectionCGWithStampObject : UIEventCollectionCGObject
{
    [Bind] public SceneObject[] stampObjects = [];

    private IEnumerable<Tween> StampTweens => stampObjects.SelectMany(static stamp => stamp.Components.OfType<Tween>());

    public override void SetData(long eventContentId, bool forceOpen)
    {
        base.SetData(eventContentId, forceOpen);
        foreach (var stamp in stampObjects)
            stamp.SetActive(IsUnlockAnimationSeen);
        foreach (var tween in StampTweens)
            tween.Sample(1);
    }

    protected override IEnumerator Co_PlayFound()
    {
        foreach (var stamp in stampObjects)
            stamp.SetActive(true);
        foreach (var tween in StampTweens)
        {
            tween.ResetToBeginning();
            tween.PlayForward();
        }
        return base.Co_PlayFound();
    }
}

/// <summary>A place in which somebody moves.</summary>
public sealed class UIEventCollectionBGObject : UIEventCollectionObject
{
    /// <summary>Moves for as long as it is shown.</summary>
    [Bind] public SceneObject spinePlayCommander = null!;

    /// <summary>What must be in sight when the player is taken here.</summary>
    [Bind] public Transform scrollAnchorPosition = null!;
    [Bind(Optional = true)] public ClipPlayer? bgAnimation;

    protected override SceneObject Found => spinePlayCommander;

    protected override IEnumerator Co_PlayFound() => Co_Play(bgAnimation, 0, false);
}
