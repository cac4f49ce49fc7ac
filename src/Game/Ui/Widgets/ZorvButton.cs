/*
 * Turns touches into click, press and long-press calls, with sprite, clip and sound to go with
 * them. A touch down arms CanTrigger and may start the long-press wait; lifting the finger clicks
 * if the button is still armed and the finger has not swiped. Dragging out disarms the button and
 * dragging back arms it again. Click and long press both go through Execute, which has the last
 * word on whether the list runs. The routines run on UIManager, not on the button, so the button
 * has to stop them itself.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Ui;

/// <summary>What every button does: click, press, long press, a press clip, a sound, and no click at the end of a swipe.</summary>
public sealed class ZorvButton : Behaviour, ITouchHandler
{
    public enum Trigger
    {
        OnClick,
        LongPress,
        OnPress,
        /// <summary>
        /// Not a trigger of its own: Calls would answer it with the onPress list.
        /// </summary>
        Count,
    }

    /// <summary>How far the list may have moved under a pressed button, squared.</summary>
    private const float ScrolledAway = 1e-6f;

    /// <summary>The button whose list is being carried out.</summary>
    public static ZorvButton? current { get; private set; }

    public float LONG_PRESS_DURATION = 1;
    public bool PlaySound = true;
    public string SoundUniqueId = "BUTTON_CLICK";
    public AnimationClip? Clip;
    public List<EventCall> onClick = [];
    public List<EventCall> onLongPress = [];
    public List<EventCall> onPress = [];
    public Label? label;

    /// <summary>Shown while the button is held, in place of the widget's own sprite.</summary>
    public string PressedSprite = "";

    /// <summary>Shown while the button can't be touched.</summary>
    public string OffSprite = "";

    private Routine? longPressRoutine, downAnimRoutine, upAnimRoutine;
    private ClipPlayer? anim;
    private TouchArea? area;
    /// <summary>
    /// The look when neither held nor off. The first ShowSprite that has something to swap takes it
    /// from the widget, unless SetLook has set it before.
    /// </summary>
    private string? usualSprite;
    /// <summary>
    /// The first is the button's own place and tells whether the list has moved; the other two are
    /// the finger's and tell a swipe.
    /// </summary>
    private Vector3 positionAtPress, touchBeganPos, touchEndedPos;

    /// <summary>A release clicks however far the finger moved.</summary>
    public bool TriggerOnSwipe { get; set; }

    /// <summary>Held, and still able to click.</summary>
    public bool CanTrigger { get; set; }

    public bool isColliderEnabled
    {
        // Without a TouchArea this is false, and the button answers no touch.
        get => (area ??= GetComponent<TouchArea>()) is TouchArea found && found.Enabled;
        set
        {
            if ((area ??= GetComponent<TouchArea>()) is not TouchArea found)
                return;
            found.Enabled = value;
            ShowSprite(false);
            // The release will not be heard.
            if (value || !CanTrigger)
                return;
            CanTrigger = false;
            PlayUp(null);
        }
    }

    private List<EventCall> Calls(Trigger trigger) =>
        trigger switch { Trigger.OnClick => onClick, Trigger.LongPress => onLongPress, _ => onPress };

    public void AddDelegate(Trigger trigger, EventCall call) => Calls(trigger).Add(call);

    public void RemoveDelegate(Trigger trigger, EventCall call) => Calls(trigger).Remove(call);

    /// <summary>Carries the list out at once, whatever the button's state.</summary>
    public void IgnoreExcute(Trigger trigger) => Calls(trigger).Execute();

    public void SetButtonLabel(string text)
    {
        if (label != null)
            label.Text = text;
    }

    protected override void OnCreate()
    {
        if (Clip is not AnimationClip clip)
            return;
        anim = GetOrAddComponent<ClipPlayer>();
        anim.PlayOnCreate = false;
        anim.Add(clip);
        anim.Clip = clip;
    }

    protected override void OnEnable()
    {
        // A button disabled halfway through its clip starts again from the first frame.
        if (anim != null && Clip is AnimationClip clip)
            Utility.SampleAnimation(anim, clip.Name, 0);
        ShowSprite(false);
    }

    /// <summary>
    /// OnPress turns a release away while the button is inactive, so the flag would otherwise stay
    /// set.
    /// </summary>
    protected override void OnDisable() => CanTrigger = false;

    /// <summary>Takes another sprite, with the one for a held button that belongs to it.</summary>
    public void SetLook(string sprite)
    {
        usualSprite = sprite;
        // An empty name means that the button has no held look, and that stays so. Otherwise
        // "Shop" brings "Shop_Down".
        PressedSprite = PressedSprite == "" ? "" : sprite + "_Down";
        if (GetComponent<Sprite>() is Sprite shown)
            shown.SpriteName = sprite;
    }

    private void ShowSprite(bool isDown)
    {
        if (GetComponent<Sprite>() is not Sprite sprite || PressedSprite == "" && OffSprite == "")
            return;
        usualSprite ??= sprite.SpriteName;
        // Off goes before held, and held before usual.
        sprite.SpriteName = !isColliderEnabled && OffSprite != "" ? OffSprite : isDown && PressedSprite != "" ? PressedSprite : usualSprite;
    }

    void ITouchHandler.OnPress(bool isDown)
    {
        if (!ActiveAndEnabled || !isColliderEnabled)
            return;
        // Press and release run the same list. A call that takes parameters learns which of the
        // two it is from its first one, which is overwritten each time.
        foreach (var call in onPress)
            if (call.Parameters.Length > 0)
                call.Parameters[0] = isDown;
        onPress.Execute();
        ShowSprite(isDown);
        if (isDown)
            Press();
        else
            Release();
    }

    private void Press()
    {
        touchBeganPos = InputWrapper.GetInputPosition();
        positionAtPress = Transform.Position;
        // Set before the long-press routine starts, because Execute refuses as long as it is
        // false.
        CanTrigger = true;
        if (onLongPress.Count > 0)
        {
            UIManager.Instance.StopRoutine(longPressRoutine);
            longPressRoutine = UIManager.Instance.StartRoutine(CoLongPress());
        }
        if (PlaySound && SoundUniqueId != "")
            SoundManager.Instance.PlayUISound(SoundUniqueId);
        PlayDown(null);
    }

    private void Release()
    {
        touchEndedPos = InputWrapper.GetInputPosition();
        // A finger lifted before the time is up must not bring a long press later.
        UIManager.Instance.StopRoutine(longPressRoutine);
        // The finger came back only now: the button must not go down without it.
        if (!CanTrigger && downAnimRoutine is { IsDone: false })
            PlayUp(null);
        // Each axis is tested by itself: with a limit of 20, a move of 15 by 15 still clicks and
        // one of 25 by 0 does not.
        var (moved, most) = (Vector3.Abs(touchEndedPos - touchBeganPos), UIManager.Instance.swipeSensitivity);
        if (!TriggerOnSwipe && (moved.X > most || moved.Y > most))
        {
            // The button would stay drawn as held, and count as held, otherwise.
            if (CanTrigger)
                PlayUp(null);
            CanTrigger = false;
            return;
        }
        if (!CanTrigger)
            return;
        Execute(Trigger.OnClick);
        PlayUp(null);
    }

    private IEnumerator CoLongPress()
    {
        // Unscaled time, so a long press also works while the game stands still.
        for (var elapsed = 0f; elapsed < LONG_PRESS_DURATION;)
        {
            elapsed += Time.UnscaledDelta;
            yield return null;
        }
        // The routine can outlive the button, since UIManager runs it.
        if (this != null)
            Execute(Trigger.LongPress);
    }

    private void Execute(Trigger trigger)
    {
        if (!isColliderEnabled || !CanTrigger)
            return;
        // For a button that has a DragScroll, its own movement since the press shows that the list
        // was scrolled, even if the finger stayed within the swipe limit.
        if (GetComponent<DragScroll>() is not null && Vector3.DistanceSquared(Transform.Position, positionAtPress) > ScrolledAway)
            return;
        // After a long press the finger's lifting still clicks.
        if (trigger != Trigger.LongPress)
            CanTrigger = false;
        // A listener can ask which button called it. The finally block clears this even if a
        // listener throws.
        current = this;
        try
        {
            Calls(trigger).Execute();
        }
        finally
        {
            current = null;
        }
    }

    void ITouchHandler.OnDragOut(SceneObject dragged)
    {
        if (dragged != SceneObject || !isColliderEnabled)
            return;
        UIManager.Instance.StopRoutine(longPressRoutine);
        ShowSprite(false);
        if (!CanTrigger)
            return;
        // With a clip the button stays armed until the clip has run back, so a finger lifted
        // meanwhile can still click.
        if (Clip == null)
            CanTrigger = false;
        else
            PlayUp(() => CanTrigger = false);
    }

    void ITouchHandler.OnDragOver(SceneObject dragged)
    {
        if (dragged != SceneObject || !ActiveAndEnabled || !isColliderEnabled || CanTrigger)
            return;
        ShowSprite(true);
        // With a clip the button is armed only once it is fully down. ActiveAndEnabled is asked at
        // that moment, because a button disabled in between must stay disarmed.
        if (Clip == null)
            CanTrigger = true;
        else
            PlayDown(() => CanTrigger = ActiveAndEnabled);
    }

    private void PlayDown(Action? then)
    {
        if (anim == null || Clip is not AnimationClip clip)
            return;
        // Both directions move the same player, so a clip still running would work against the new
        // one.
        StopClips();
        downAnimRoutine = UIManager.Instance.StartRoutine(Utility.Play(anim, clip.Name, false, then));
    }

    private void PlayUp(Action? then)
    {
        if (anim == null || Clip is not AnimationClip clip)
            return;
        StopClips();
        upAnimRoutine = UIManager.Instance.StartRoutine(Utility.ReverseNonTimeScale(anim, clip, then));
    }

    private void StopClips()
    {
        UIManager.Instance.StopRoutine(downAnimRoutine);
        UIManager.Instance.StopRoutine(upAnimRoutine);
    }
}
