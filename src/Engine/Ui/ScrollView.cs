/*
 * Scrolls a panel's content by drag, wheel, glide and spring, and can settle a child in the view's
 * middle. `DragScroll` passes touches on to `ScrollView`, whose methods move the content at once
 * or set a momentum or a spring, which `LateUpdate` carries on frame by frame. The moving itself
 * is left to `MoveRelative`, which keeps object and clip region in step. `EndDrag` corrects the
 * bounds before it raises `DragFinished`, so `CenterOnChild` can then put its own spring in place
 * of that one and learn of its end through `StoppedMoving`.
 */
using System.Numerics;

namespace Zorv.Engine;

public enum ScrollMovement
{
    Horizontal,
    Vertical,
    Free,

    /// <summary>Along `ScrollView.CustomMovement`.</summary>
    Custom,
}

/// <summary>
/// Moves the content of the panel beside it. The object goes one way and the panel's region the other, so that only the region changes.
/// </summary>
public sealed class ScrollView : Behaviour
{
    /// <summary>
    /// Friction is the rate of decay in `LateUpdate`: a glide of 600 units a second covers roughly
    /// 180 before it ends. Resistance is the share of a pull that counts beyond the content's end.
    /// </summary>
    private const float Friction = 3.2f, Resistance = 0.45f;

    private Panel? panel;
    private Vector3 springTarget;
    private float springStrength;
    private bool isSpringing, isDragging, isBoxKnown, isStretched;
    private Box2 box;
    private Vector2 moved;

    public ScrollMovement Movement { get; set; } = ScrollMovement.Vertical;

    /// <summary>
    /// Factors for the two axes of a drag: with (1, 0.5) a drag of (10, 10) becomes (10, 5). An
    /// axis at 0 can't move.
    /// </summary>
    public Vector2 CustomMovement { get; set; }

    /// <summary>Keeps the content from leaving the region.</summary>
    public bool RestrictWithinPanel { get; set; } = true;

    /// <summary>Content that fits can't be dragged.</summary>
    public bool DisableDragIfFits { get; set; }

    /// <summary>False stops dead where the finger leaves.</summary>
    public bool HasMomentum { get; set; } = true;

    /// <summary>Where the content begins: 0,1 is the upper left corner.</summary>
    public Vector2 ContentPivot { get; set; } = new(0, 1);

    /// <summary>Interface units for one turn of the wheel.</summary>
    public float WheelStep { get; set; } = 160;

    /// <summary>Interface units a second, upwards and to the right.</summary>
    public Vector2 CurrentMomentum { get; set; }

    public bool IsDragging => isDragging;

    public bool IsSpringing => isSpringing;

    /// <summary>Lengthens the content's box by what isn't there yet, as lists with few rows for many items do. Empty: no end.</summary>
    internal Func<Box2, Box2>? Lengthen { get; set; }

    public event Action? DragStarted;
    public event Action? DragFinished;
    public event Action? MomentumMoved;
    /// <summary>
    /// Raised when a spring arrives or a glide runs out, but not when a press or `DisableSpring`
    /// cuts them short.
    /// </summary>
    public event Action? StoppedMoving;

    public Panel Panel => panel ??= GetComponent<Panel>()
        ?? throw new InvalidOperationException($"The scroll view '{Name}' has no panel beside it.");

    public bool CanMoveHorizontally =>
        Movement is ScrollMovement.Horizontal or ScrollMovement.Free || Movement == ScrollMovement.Custom && CustomMovement.X != 0;

    public bool CanMoveVertically =>
        Movement is ScrollMovement.Vertical or ScrollMovement.Free || Movement == ScrollMovement.Custom && CustomMovement.Y != 0;

    /// <summary>What is there now, in the panel's frame.</summary>
    public Box2 Bounds
    {
        get
        {
            if (!isBoxKnown)
            {
                box = FindBox();
                isBoxKnown = true;
            }
            return box;
        }
    }

    private Box2 WholeBounds => Lengthen?.Invoke(Bounds) ?? Bounds;

    /// <summary>
    /// An empty box stands for an endless list when `Lengthen` is set, and for no content
    /// otherwise. Half a unit too much is tolerated: 400.4 fits into 400.
    /// </summary>
    public bool ShouldMoveHorizontally =>
        CanMoveHorizontally && (WholeBounds is var whole && (whole.IsEmpty ? Lengthen != null : whole.Width > Panel.Width + 0.5f));

    public bool ShouldMoveVertically =>
        CanMoveVertically && (WholeBounds is var whole && (whole.IsEmpty ? Lengthen != null : whole.Height > Panel.Height + 0.5f));

    private bool ShouldMove => !DisableDragIfFits || ShouldMoveHorizontally || ShouldMoveVertically;

    /// <summary>
    /// Needed after children were added, hidden, moved or resized. Scrolling alone doesn't outdate
    /// the box, as the children keep their places in the panel's frame.
    /// </summary>
    public void InvalidateBounds() => isBoxKnown = false;

    private Box2 FindBox()
    {
        var found = Box2.Nothing;
        for (var i = 0; i < Transform.ChildCount; i++)
            if (Transform.GetChild(i) is { SceneObject.ActiveSelf: true } child)
            {
                found = found.With(Widget.BoxOf(child, Transform));
                // A grid's cells count whole, or the list would hop to its first picture when it is touched.
                if (child.SceneObject.GetComponent<Grid>() is { Cells: { IsEmpty: false } cells })
                    found = found.With(PlaceOf(child, cells.Left, cells.Bottom)).With(PlaceOf(child, cells.Right, cells.Top));
            }
        return found;

        Vector2 PlaceOf(Transform child, float x, float y) =>
            Transform.ToLocal(child.ToWorld(new Vector3(x, y, 0))) is var place ? new(place.X, place.Y) : default;
    }

    /// <summary>
    /// A step of (0, 50) lifts the object by 50 and lowers `ClipOffset` by 50, so the region stays
    /// in place on the screen. Setting `LocalPosition` alone would carry the region along with the
    /// content.
    /// </summary>
    public void MoveRelative(Vector3 way)
    {
        Transform.LocalPosition += way;
        Panel.ClipOffset -= new Vector2(way.X, way.Y);
    }

    /// <summary>Puts the content back to its start.</summary>
    public void ResetPosition()
    {
        DisableSpring();
        CurrentMomentum = default;
        InvalidateBounds();
        var (whole, region) = (WholeBounds, Panel.FinalRegion);
        // An endless list gives an empty box, so the children there now decide. Without them the
        // offset just goes back to zero.
        if (whole.IsEmpty && (whole = Bounds).IsEmpty)
        {
            MoveRelative(new Vector3(Panel.ClipOffset, 0));
            return;
        }
        var soft = Panel.Clipping == Clipping.Soft ? Panel.ClipSoftness : default;
        MoveRelative(new Vector3(
            CanMoveHorizontally ? Start(region.Left + soft.X, region.Right - soft.X, whole.Left, whole.Right, ContentPivot.X) : 0,
            CanMoveVertically ? Start(region.Bottom + soft.Y, region.Top - soft.Y, whole.Bottom, whole.Top, ContentPivot.Y) : 0, 0));

        // Lays the pivot's point of the content on that of the region. With a region from -200 to
        // 200, content from -700 to 100 and a pivot of 1, the way is 200 - 100 = 100.
        static float Start(float from, float to, float start, float end, float pivot) =>
            from + (to - from) * pivot - (start + (end - start) * pivot);
    }

    /// <summary>0 is the content's left or upper end, 1 the other one.</summary>
    public void SetShare(float x, float y)
    {
        ResetPosition();
        var whole = WholeBounds;
        if (whole.IsEmpty)
            return;
        // Counted from the start that `ResetPosition` has restored. A height of 1000 in a panel of
        // 400 leaves 600 to scroll, so a `y` of 0.5 lifts the content by 300.
        MoveRelative(new Vector3(
            CanMoveHorizontally ? -Math.Max(0, whole.Width - Panel.Width) * x : 0,
            CanMoveVertically ? Math.Max(0, whole.Height - Panel.Height) * y : 0, 0));
    }

    /// <summary>How far the content is scrolled, 0 to 1.</summary>
    public Vector2 Share
    {
        get
        {
            var (whole, region) = (WholeBounds, Panel.FinalRegion);
            // Content that fits gives 0, which also keeps the divisor above zero. With a width of
            // 1000, a region of 400 and 150 hidden on the left, the share is 150 / 600 = 0.25.
            return whole.IsEmpty ? default : new Vector2(
                whole.Width > region.Width ? Math.Clamp((region.Left - whole.Left) / (whole.Width - region.Width), 0, 1) : 0,
                whole.Height > region.Height ? Math.Clamp((whole.Top - region.Top) / (whole.Height - region.Height), 0, 1) : 0);
        }
    }

    /// <summary>True when the content had to be moved. Without `instant` it springs back.</summary>
    public bool RestrictWithinBounds(bool instant, bool horizontal = true, bool vertical = true)
    {
        var whole = WholeBounds;
        if (whole.IsEmpty)
            return false;
        var way = Panel.ConstrainOffset(Fitted(whole));
        if (!horizontal || !CanMoveHorizontally)
            way.X = 0;
        if (!vertical || !CanMoveVertically)
            way.Y = 0;
        if (way.LengthSquared() < 0.01f)
            return false;
        if (instant)
            MoveRelative(new Vector3(way, 0));
        else
            SpringTo(Transform.LocalPosition + new Vector3(way, 0), 13);
        // Otherwise the glide would push the content out again once the spring is over.
        CurrentMomentum = default;
        return true;
    }

    /// <summary>Content that is shorter than the region stays at its start.</summary>
    private Box2 Fitted(Box2 whole)
    {
        var soft = Panel.Clipping == Clipping.Soft ? Panel.ClipSoftness : default;
        var (width, height) = (Panel.Width - soft.X * 2, Panel.Height - soft.Y * 2);
        // The box grows and the content stays: a width of 300 in a region of 400 gets 100 more on
        // the right with a pivot of 0, and 50 on both sides with 0.5.
        if (whole.Width < width)
            whole = whole with
            {
                Left = whole.Left - (width - whole.Width) * ContentPivot.X,
                Right = whole.Right + (width - whole.Width) * (1 - ContentPivot.X)
            };
        if (whole.Height < height)
            whole = whole with
            {
                Bottom = whole.Bottom - (height - whole.Height) * ContentPivot.Y,
                Top = whole.Top + (height - whole.Height) * (1 - ContentPivot.Y)
            };
        return whole;
    }

    /// <summary>Moves the object softly to a place in its parent's frame.</summary>
    public void SpringTo(Vector3 place, float strength)
    {
        // Takes the place of a running spring. `LateUpdate` does the moving, and the target isn't
        // held against the content's ends.
        isSpringing = true;
        springTarget = place;
        springStrength = strength;
    }

    public void DisableSpring() => isSpringing = false;

    /// <summary>
    /// A finger that comes down stops glide and spring, perhaps beyond the content's end, so a
    /// release without a drag must send the content back. After a drag `EndDrag` does that.
    /// </summary>
    public void Press(bool isDown)
    {
        if (!ActiveAndEnabled)
            return;
        if (isDown)
        {
            DisableSpring();
            CurrentMomentum = default;
        }
        else if (!isDragging && RestrictWithinPanel)
        {
            RestrictWithinBounds(false);
        }
    }

    public void StartDrag()
    {
        if (!ActiveAndEnabled || !ShouldMove || isDragging)
            return;
        isDragging = true;
        moved = default;
        InvalidateBounds();
        DisableSpring();
        DragStarted?.Invoke();
    }

    public void Drag(Vector2 way)
    {
        if (!isDragging || !ActiveAndEnabled)
            return;
        way = Movement switch
        {
            ScrollMovement.Horizontal => new Vector2(way.X, 0),
            ScrollMovement.Vertical => new Vector2(0, way.Y),
            ScrollMovement.Custom => way * CustomMovement,
            _ => way,
        };
        // `back` is the way home for content beyond its end. Where the pull goes against it, 10
        // units count as 4.5; a pull back in keeps its full length.
        if (RestrictWithinPanel && WholeBounds is { IsEmpty: false } whole && Panel.ConstrainOffset(Fitted(whole)) is var back)
            way *= new Vector2(back.X * way.X < 0 ? Resistance : 1, back.Y * way.Y < 0 ? Resistance : 1);
        moved += way;
        MoveRelative(new Vector3(way, 0));
    }

    public void EndDrag()
    {
        if (!isDragging)
            return;
        isDragging = false;
        if (!HasMomentum)
            CurrentMomentum = default;
        // Must come before the event: it leaves the momentum alone while the content is within its
        // ends, and `CenterOnChild` reads that momentum.
        if (RestrictWithinPanel)
            RestrictWithinBounds(false);
        DragFinished?.Invoke();
    }

    /// <summary>A turn of the wheel is a short drag of its own.</summary>
    public bool Scroll(float turns)
    {
        if (!ActiveAndEnabled || !ShouldMove)
            return false;
        StartDrag();
        Drag(CanMoveVertically ? new Vector2(0, -turns * WheelStep) : new Vector2(turns * WheelStep, 0));
        moved = default;
        // A glide from before ends here, so `CenterOnChild` finds no speed and takes the nearest
        // child.
        CurrentMomentum = default;
        EndDrag();
        return true;
    }

    /// <summary>
    /// Only marks the change, so that the bounds are measured once in the next `LateUpdate`,
    /// however often the panel was stretched.
    /// </summary>
    protected internal override void OnStart() => Panel.Stretched += _ => isStretched = true;

    protected internal override void LateUpdate()
    {
        if (isStretched)
        {
            // A larger region may reach beyond the content's end.
            isStretched = false;
            InvalidateBounds();
            if (RestrictWithinPanel)
                RestrictWithinBounds(instant: true);
        }
        var delta = Time.UnscaledDelta;
        // The speed below is divided by `delta`. What was dragged waits in `moved` for the next
        // frame.
        if (delta <= 0)
            return;
        if (isDragging)
        {
            // Smooths the speed: at 0.02 seconds the newest frame weighs 0.4, from 0.05 on it
            // alone counts. A finger that rests before it leaves lets the momentum die away.
            CurrentMomentum = Vector2.Lerp(CurrentMomentum, moved / delta, Math.Min(1, delta * 20));
            moved = default;
        }
        else if (isSpringing)
        {
            var before = Transform.LocalPosition;
            // Covers the same share in the same time at any frame rate: with a strength of 13,
            // 0.02 seconds cover about 23 percent of what is left.
            var next = Vector3.Lerp(before, springTarget, 1 - MathF.Exp(-springStrength * delta));
            if (Vector3.DistanceSquared(next, springTarget) < 0.05f)
            {
                next = springTarget;
                isSpringing = false;
            }
            MoveRelative(next - before);
            if (!isSpringing)
                StoppedMoving?.Invoke();
        }
        else if (CurrentMomentum != default)
        {
            MoveRelative(new Vector3(CurrentMomentum * delta, 0));
            CurrentMomentum *= MathF.Exp(-Friction * delta);
            MomentumMoved?.Invoke();
            // When this starts a spring, it has cleared the momentum, and the spring will raise
            // `StoppedMoving` on arrival. Without the check below the event would come twice, the
            // first time too early.
            var isStopped = RestrictWithinPanel && RestrictWithinBounds(false);
            if (!isStopped && CurrentMomentum.LengthSquared() < 400)
            {
                CurrentMomentum = default;
                StoppedMoving?.Invoke();
            }
        }
    }

    protected internal override void OnDisable()
    {
        isDragging = false;
        isSpringing = false;
        CurrentMomentum = default;
    }
}

/// <summary>Dragging this object scrolls the view that it lies in.</summary>
public sealed class DragScroll : Behaviour, ITouchHandler
{
    private ScrollView? found;

    /// <summary>The nearest one above when none is set.</summary>
    public ScrollView? ScrollView { get; set; }

    /// <summary>
    /// A view once found is kept while it lives. The search starts at the parent, so a view on this
    /// very object is taken only when none lies above.
    /// </summary>
    private ScrollView? View =>
        ScrollView.Alive() ? ScrollView
        : found.Alive() ? found : found = Transform.Parent?.SceneObject.GetComponentInParent<ScrollView>() ?? GetComponent<ScrollView>();

    void ITouchHandler.OnPress(bool isDown)
    {
        if (Enabled && View is ScrollView view)
            view.Press(isDown);
    }

    void ITouchHandler.OnDragStart()
    {
        if (Enabled && View is ScrollView view)
            view.StartDrag();
    }

    void ITouchHandler.OnDrag(Vector2 way)
    {
        if (Enabled && View is ScrollView view)
            view.Drag(way);
    }

    void ITouchHandler.OnDragEnd()
    {
        // `Enabled` isn't asked, so that a running drag ends even if this was disabled meanwhile.
        if (View is ScrollView view)
            view.EndDrag();
    }

    bool ITouchHandler.OnScroll(float turns) => Enabled && View is ScrollView view && view.Scroll(turns);
}

/// <summary>After a drag the child that is nearest to the view's middle comes to stand there.</summary>
public sealed class CenterOnChild : Behaviour
{
    private ScrollView? view;

    public float Strength { get; set; } = 8;

    /// <summary>How fast a flick must be to go on to the next child, in interface units a second.</summary>
    public float NextSpeed { get; set; } = 600;

    public SceneObject? Centered { get; private set; }

    public event Action<SceneObject>? Found;
    public event Action? Finished;

    private ScrollView? View => view.Alive() ? view : view = GetComponentInParent<ScrollView>();

    protected internal override void OnEnable()
    {
        if (View is not ScrollView found)
            return;
        found.DragFinished += Recenter;
        found.StoppedMoving += Finish;
    }

    protected internal override void OnDisable()
    {
        // Reads the field, as the property could start a new search. `is null` tests the bare
        // reference, so a view that is no longer alive is let go too.
        if (view is null)
            return;
        view.DragFinished -= Recenter;
        view.StoppedMoving -= Finish;
    }

    private void Finish() => Finished?.Invoke();

    public void Recenter()
    {
        if (View is not ScrollView found)
            return;
        var (middle, speed) = (found.Panel.FinalRegion.Center, found.CurrentMomentum);
        var isHorizontal = found.CanMoveHorizontally;
        Transform? nearest = null;
        var best = float.MaxValue;
        // A flick looks ahead in its own direction.
        var ahead = isHorizontal ? speed.X : speed.Y;
        for (var i = 0; i < Transform.ChildCount; i++)
        {
            if (Transform.GetChild(i) is not { SceneObject.ActiveSelf: true } child)
                continue;
            var place = found.Transform.ToLocal(child.Position);
            // Positive to the right of the middle or above it. A flick moves the content along
            // `ahead`, so children on that side are going away and rank last: with `ahead` at -800
            // a child at -40 loses to one at 260.
            var way = isHorizontal ? place.X - middle.X : place.Y - middle.Y;
            var distance = MathF.Abs(way);
            // Past the last child there is no next one, and the nearest holds.
            if (MathF.Abs(ahead) > NextSpeed && (way * ahead > 0 || way == 0 && child.SceneObject == Centered))
                distance += 1e5f;
            if (distance < best)
            {
                best = distance;
                nearest = child;
            }
        }
        if (nearest is not null)
            CenterOn(nearest);
    }

    public void CenterOn(Transform child, bool instant = false)
    {
        if (View is not ScrollView found)
            return;
        var (place, middle) = (found.Transform.ToLocal(child.Position), found.Panel.FinalRegion.Center);
        var way = new Vector3(found.CanMoveHorizontally ? middle.X - place.X : 0, found.CanMoveVertically ? middle.Y - place.Y : 0, 0);
        // `LateUpdate` would take up the old glide once the spring is over.
        found.CurrentMomentum = default;
        if (instant)
            found.MoveRelative(way);
        else
            found.SpringTo(found.Transform.LocalPosition + way, Strength);
        Centered = child.SceneObject;
        Found?.Invoke(Centered);
        // No movement follows that could end.
        if (instant)
            Finish();
    }
}
