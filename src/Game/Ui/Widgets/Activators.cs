/*
 * Switches between two looks of a thing and pages a list by itself. ObjectActivator shows one of
 * two objects according to a flag, and ButtonActivator adds a button whose events it passes on.
 * AutoScroller counts time in Update and has CenterOnChild centre the child after the nearest one.
 * AutoScrollActivator disables that scroller on a press and enables it on release, so the
 * scroller's OnDisable stops the movement and its OnEnable settles on the nearest child with a
 * fresh timer.
 */
namespace Zorv.Ui;

/// <summary>Two looks of one thing, of which one is shown.</summary>
public class ObjectActivator : Behaviour
{
    [Bind(Optional = true)] public SceneObject? activeObject;
    [Bind(Optional = true)] public SceneObject? inactiveObject;
    [Authored] private bool isActive;

    public Action? OnActive { get; set; }
    public Action? OnInactive { get; set; }

    public bool IsActive
    {
        get => isActive;
        set
        {
            // Setting the same value again neither touches the objects nor calls back. The field
            // is written before Show, which reads it.
            var isChanged = isActive != value;
            isActive = value;
            if (isChanged)
                Show();
        }
    }

    /// <summary>
    /// Brings the objects in line with the flag, which may have been authored. OnActive or
    /// OnInactive is therefore called on each enabling too, without a change of value.
    /// </summary>
    protected override void OnEnable() => Show();

    private void Show()
    {
        if (activeObject != null)
            activeObject.SetActive(isActive);
        if (inactiveObject != null)
            inactiveObject.SetActive(!isActive);
        (isActive ? OnActive : OnInactive)?.Invoke();
    }
}

public sealed class ButtonActivator : ObjectActivator
{
    [Bind(Optional = true)] public ZorvButton? button;

    /// <summary>
    /// Looked up on first use and kept in the field. If none is bound, the button must sit on this
    /// same object.
    /// </summary>
    private ZorvButton Button => button != null ? button : button = GetComponent<ZorvButton>()!;

    /// <summary>What is shown while it is active is the button, unless that is the whole of it or another is named.</summary>
    protected override void OnCreate()
    {
        if (activeObject == null && Button.SceneObject != SceneObject)
            activeObject = Button.SceneObject;
    }

    public bool CanTrigger => Button.CanTrigger;
    public List<EventCall> onClick => Button.onClick;
    public List<EventCall> onPress => Button.onPress;
    public List<EventCall> onLongPress => Button.onLongPress;

    public void SetButtonColliderActive(bool isColliderActive) => Button.isColliderEnabled = isColliderActive;
}

/// <summary>Pages a centred list by itself.</summary>
public sealed class AutoScroller : Behaviour
{
    [Authored] private float interval = 2;

    private CenterOnChild? centerOnChild;
    private ScrollView? scrollView;
    private int numElement = 3;
    private float elapsedTime;

    /// <summary>Seconds; 0 switches paging off.</summary>
    public float Interval { get => interval; set => interval = value; }

    protected override void OnCreate()
    {
        centerOnChild = GetComponent<CenterOnChild>();
        scrollView = GetComponentInParent<ScrollView>();
        numElement = Transform.ChildCount;
    }

    protected override void OnEnable()
    {
        elapsedTime = 0;
        ScrollToNearest();
    }

    protected override void OnDisable() => Stop();

    protected override void Update()
    {
        if (interval <= 0)
            return;
        // While the pointer rests on the list the timer starts anew each frame, so about a full
        // interval passes after it has left.
        if (IsAimedAt)
            elapsedTime = 0;
        elapsedTime += Time.Delta;
        if (elapsedTime < interval)
            return;
        // Subtracting keeps the surplus, so that paging doesn't drift: with an interval of 2, a
        // total of 2.1 starts the next round at 0.1.
        elapsedTime -= interval;
        ScrollToNext();
    }

    /// <summary>
    /// Ends a movement under way and restarts the count. It doesn't switch paging off: while the
    /// component is enabled, the next page follows after an interval.
    /// </summary>
    public void Stop()
    {
        if (scrollView != null)
            scrollView.DisableSpring();
        elapsedTime = 0;
    }

    /// <summary>The mouse rests on it: what is about to be clicked must not turn away.</summary>
    private bool IsAimedAt => scrollView != null && scrollView.Panel.Shows(InterfaceRoot.ScreenToWorld(Input.Pointer));

    public void ScrollToNearest() => ScrollTo(Nearest);

    public void ScrollToNext() => ScrollTo(Nearest + 1);

    private int Nearest
    {
        get
        {
            if (scrollView == null)
                return 0;
            var (best, nearest, middle) = (float.MaxValue, 0, scrollView.Panel.FinalRegion.Center);
            for (var i = 0; i < Transform.ChildCount; i++)
            {
                // Children are measured in the scroll view's own space, like the panel's centre,
                // and only along the axis that scrolls.
                var at = scrollView.Transform.ToLocal(Transform.GetChild(i).Position);
                var distance = MathF.Abs(scrollView.Movement == ScrollMovement.Horizontal ? at.X - middle.X : at.Y - middle.Y);
                // On a tie the earlier child stays. Without children the result is 0.
                if (distance < best)
                {
                    best = distance;
                    nearest = i;
                }
            }
            return nearest;
        }
    }

    public void ScrollTo(int index)
    {
        // Wraps from the last page to the first: with three children, 2 + 1 becomes 0. The count
        // dates from OnCreate, so the index is checked against the present children as well.
        if (numElement != 0)
            index %= numElement;
        if (centerOnChild != null && scrollView != null && index < Transform.ChildCount)
            centerOnChild.CenterOn(Transform.GetChild(index));
    }
}

/// <summary>Holds the paging while a finger rests on this element.</summary>
public sealed class AutoScrollActivator : Behaviour, ITouchHandler
{
    private AutoScroller? autoScroller;
    /// <summary>
    /// True only while this element itself holds the scroller, so a release doesn't enable one that
    /// something else had switched off.
    /// </summary>
    private bool isAutoScrollerEnabled;

    void ITouchHandler.OnPress(bool isDown)
    {
        // Lists get theirs when their rows stand already.
        autoScroller ??= GetComponentInParent<AutoScroller>();
        if (autoScroller == null)
            return;
        if (isDown && autoScroller.Enabled && !isAutoScrollerEnabled)
        {
            autoScroller.Enabled = false;
            isAutoScrollerEnabled = true;
        }
        else if (!isDown && isAutoScrollerEnabled)
        {
            autoScroller.Enabled = true;
            isAutoScrollerEnabled = false;
        }
    }
}
