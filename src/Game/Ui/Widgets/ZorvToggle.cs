/*
 * Turns a press and its release into a flipped value, and shows that value by switching lists of
 * scene objects. A touch first passes IsRefused, the release writes Value, and the event raised
 * there reaches Show, which Initialize subscribes before the first write. The disabled state
 * stands apart from on and off: SetDisable switches the objects itself, since Show does nothing in
 * that state. The debug button shares nothing with the toggle and polls the input in Update.
 */
namespace Zorv.Ui;

public enum ZorvToggleState
{
    On,
    Off,
    Disable,
}

/// <summary>A switch. Lists of objects follow its value, and a tab bar can make it one of its tabs.</summary>
public sealed class ZorvToggle : Behaviour, ITouchHandler
{
    public List<SceneObject> Activate = [];
    public List<SceneObject> Deactivate = [];
    public List<SceneObject> Disable = [];
    public string SoundUniqueId = "BUTTON_CLICK";
    public AnimationClip? Clip;

    private bool var, init, usingTab, canTrigger;
    private int dragOverCount;
    private ClipPlayer? anim;
    private Routine? downAnimRoutine, upAnimRoutine;
    private TouchArea? boxCollider;
    private DragScroll? dragScrollView;

    public event Action<ZorvToggle, bool>? OnChanged;

    /// <summary>Asked before every press and release; each must agree.</summary>
    public Func<int, bool>? CanTab { get; set; }

    public int TabIndex { get; set; }

    public ZorvToggleState ToggleState { get; private set; } = ZorvToggleState.Off;

    public TouchArea? Collider => boxCollider;

    /// <summary>Writing it reports a change, also of an equal value.</summary>
    public bool Value
    {
        get => var;
        set
        {
            // Or the value would be lost when a hidden page appears.
            Initialize();
            var = value;
            OnChanged?.Invoke(this, value);
        }
    }

    protected override void OnCreate() => Initialize();

    public void Initialize()
    {
        if (init)
            return;
        // Set before the work is done, because the write of Value below comes back here through
        // the setter and would recurse without end.
        init = true;
        boxCollider = GetComponent<TouchArea>();
        dragScrollView = GetComponent<DragScroll>();
        if (Clip is AnimationClip clip)
        {
            anim = GetOrAddComponent<ClipPlayer>();
            anim.PlayOnCreate = false;
            anim.Add(clip);
            anim.Clip = clip;
        }
        ToggleState = ZorvToggleState.Off;
        // Show must listen before the write below, which brings the lists into the off state.
        // Handlers added earlier hear that first false as well, and before Show has run.
        OnChanged += Show;
        Value = false;
    }

    protected override void OnEnable()
    {
        if (anim != null && Clip is AnimationClip clip)
            Utility.SampleAnimation(anim, clip.Name, 0);
    }

    private void Show(ZorvToggle toggle, bool value)
    {
        if (ToggleState == ZorvToggleState.Disable)
            return;
        SetActive(Activate, value);
        SetActive(Deactivate, !value);
        ToggleState = value ? ZorvToggleState.On : ZorvToggleState.Off;
    }

    private static void SetActive(List<SceneObject> objects, bool shown)
    {
        foreach (var item in objects)
            if (item != null)
                item.SetActive(shown);
    }

    public void SetTabController(int index) => usingTab = true;

    public void SetDisable(bool on)
    {
        // Listeners hear false while the old state still holds. Coming out of Disable, Show skips
        // this write, so the lists are switched by hand below.
        Value = false;
        ToggleState = on ? ZorvToggleState.Disable : ZorvToggleState.Off;
        SetActive(Activate, false);
        SetActive(Deactivate, !on);
        SetActive(Disable, on);
        if (boxCollider != null)
            boxCollider.Enabled = !on;
    }

    /// <summary>
    /// A combined delegate returns only its last answer, so the gates are asked one by one up to
    /// the first refusal. A tab must be off to take a touch, so tapping the selected tab can't
    /// switch it off.
    /// </summary>
    private bool IsRefused =>
        CanTab is Func<int, bool> gates && !Array.TrueForAll(gates.GetInvocationList(), gate => ((Func<int, bool>)gate)(TabIndex))
        || ToggleState == ZorvToggleState.Disable || usingTab && ToggleState != ZorvToggleState.Off;

    void ITouchHandler.OnPress(bool isDown)
    {
        if (!ActiveAndEnabled || IsRefused)
            return;
        if (isDown)
        {
            canTrigger = true;
            dragOverCount = 0;
            SoundManager.Instance.PlayUISound(SoundUniqueId);
            PlayClip(isDown: true);
        }
        else if (canTrigger)
        {
            // One press allows one change at the most: after Cancel the release finds this false
            // and does nothing.
            canTrigger = false;
            Value = !Value;
            PlayClip(isDown: false);
        }
    }

    void ITouchHandler.OnDragOut(SceneObject dragged)
    {
        if (dragged == SceneObject && dragScrollView != null && ActiveAndEnabled && canTrigger)
            Cancel();
    }

    /// <summary>A starting drag reports over the toggle itself, which cancels nothing.</summary>
    void ITouchHandler.OnDragOver(SceneObject dragged)
    {
        // A press sets the count to 0, the starting drag makes it 1, and a finger that comes back
        // makes it 2, which cancels.
        if (dragged == SceneObject && ++dragOverCount > 1 && canTrigger)
            Cancel();
    }

    private void Cancel()
    {
        canTrigger = false;
        PlayClip(isDown: false);
    }

    private void PlayClip(bool isDown)
    {
        if (anim == null || Clip is not AnimationClip clip)
            return;
        // Stops the opposite direction, so that press and release don't drive the same player
        // against each other.
        UIManager.Instance.StopRoutine(isDown ? upAnimRoutine : downAnimRoutine);
        if (isDown)
            downAnimRoutine = UIManager.Instance.StartRoutine(Utility.Play(anim, clip.Name, false, null));
        else
            upAnimRoutine = UIManager.Instance.StartRoutine(Utility.ReverseNonTimeScale(anim, clip, null));
    }
}

/// <summary>A click for overlays that must work whatever the screens do.</summary>
public sealed class ZorvDebugButton : Behaviour
{
    private bool touchDownThis;
    private Action? action;

    public void InitEvent(Action callback) => action = callback;

    private bool IsUnderFinger =>
        InterfaceInput.Find(new(InputWrapper.GetInputPosition().X, InputWrapper.GetInputPosition().Y)) == SceneObject;

    protected override void Update()
    {
        if (action == null)
            return;
        if (InputWrapper.GetTouchDown())
            touchDownThis = IsUnderFinger;
        if (!InputWrapper.GetTouchUp())
            return;
        // Down is handled before up, so a tap that begins and ends within one frame still counts.
        var isHit = touchDownThis && IsUnderFinger;
        touchDownThis = false;
        if (isHit)
            action();
    }
}
