/*
 * Turns touches and the wheel into calls on the handlers of the object under the finger. Dispatch
 * drives it: it settles what a block of the input left behind, passes the touches to Take and ends
 * with the wheel. A finger that goes down gets a Contact, which remembers what it pressed until
 * Release or ReleaseLifted drops it; Find picks the object and Tell calls its handlers. Handlers
 * may block the input or cause further calls from inside such a call, so the loops over Contacts
 * that tell them something go by index, and flags are set first.
 */
using System.Numerics;

namespace Zorv.Engine;

/// <summary>Finds what a finger touches, and tells it what the finger does.</summary>
public static class InterfaceInput
{
    private const float DoubleClickSeconds = 0.3f;

    /// <summary>A finger that taps is up again by then. A block that ends sooner doesn't cost the tap.</summary>
    private const float TapSeconds = 0.3f;

    /// <summary>
    /// In the order of pressing, so the first entry is the finger that Pressed reports. A finger on
    /// nothing has an entry too, which stops the wheel while it is down.
    /// </summary>
    private static readonly List<Contact> Contacts = [];
    private static readonly List<ITouchHandler> Called = [];
    private static SceneObject? lastClicked;
    private static float lastClickAt;

    /// <summary>
    /// One finger from press to release. Over is the object last found under it. IsHeldBack means
    /// that the press was broken off and its release is told separately; IsUp means that the finger
    /// was lifted, with Last as its final touch.
    /// </summary>
    private sealed class Contact(int finger, Vector2 start)
    {
        public readonly int Finger = finger;
        public readonly Vector2 Start = start;
        public readonly float Since = Time.UnscaledNow;
        public SceneObject? Pressed, Over;
        public bool IsDragging, IsHeldBack, IsUp;

        /// <summary>How the finger left while the input was blocked.</summary>
        public Touch Last;

        public bool MayTap => !IsDragging && Time.UnscaledNow - Since < TapSeconds;
    }

    /// <summary>
    /// The one switch for all touches. Switched off during a press, the pressed object hears a drag out, and its release as soon as input
    /// is free. A tap waits for that a moment first: a call to a server may be over before the finger is lifted.
    /// </summary>
    public static bool IsAllowed
    {
        get => isAllowed;
        set
        {
            if (isAllowed == value)
                return;
            isAllowed = value;
            if (value)
                return;
            // Noted here so that even a block that ends before the next Dispatch makes
            // HoldBackLost look at the contacts. Switching the input on tells nobody anything yet;
            // Dispatch sends the late releases.
            wasBlocked = true;
            for (var i = 0; i < Contacts.Count; i++)
                if (!Contacts[i].MayTap)
                    HoldBack(Contacts[i]);
        }
    }

    private static bool isAllowed = true, wasBlocked;

    public static bool AllowMultiTouch { get; set; } = true;

    /// <summary>Pixels that a finger moves before it drags.</summary>
    public static float DragDistance => Math.Max(6, Screen.Height * 0.012f);

    /// <summary>What hears the keyboard.</summary>
    public static SceneObject? Focus { get; private set; }

    /// <summary>What the first finger has pressed.</summary>
    public static SceneObject? Pressed => Contacts.Count > 0 && !Contacts[0].IsHeldBack ? Contacts[0].Pressed : null;

    public static void SetFocus(SceneObject? value)
    {
        if (Focus == value)
            return;
        var before = Focus;
        // Set before either side is told, so that both see the new Focus.
        Focus = value;
        Tell(before, static handler => handler.OnFocus(false));
        Tell(value, static handler => handler.OnFocus(true));
    }

    /// <summary>The topmost area at a place of the window that no panel hides there.</summary>
    public static SceneObject? Find(Vector2 pixel)
    {
        var point = InterfaceRoot.ScreenToWorld(pixel);
        TouchArea? best = null;
        // IsAt makes sure of DrawnBy, which Compare relies on. The later panel wins, then the
        // higher order of the area, then the later place in the tree.
        foreach (var area in TouchArea.Active)
            if (IsAt(area, point) && (best is null || Compare(area, best) > 0))
                best = area;
        return best?.SceneObject;

        static int Compare(TouchArea a, TouchArea b) =>
            !ReferenceEquals(a.DrawnBy, b.DrawnBy) ? a.DrawnBy!.Order.CompareTo(b.DrawnBy!.Order)
            : a.Order != b.Order ? a.Order.CompareTo(b.Order)
            : Interface.CompareTree(a.Transform, b.Transform);
    }

    /// <summary>Every shown area at a place of the window, in no order.</summary>
    public static void FindAll(Vector2 pixel, List<SceneObject> found)
    {
        var point = InterfaceRoot.ScreenToWorld(pixel);
        foreach (var area in TouchArea.Active)
            if (IsAt(area, point))
                found.Add(area.SceneObject);
    }

    private static bool IsAt(TouchArea area, Vector3 point) =>
        area.DrawnBy is Panel panel && Layers.Holds(UIRenderPass.InterfaceMask, area.SceneObject.Layer) && area.Contains(point)
        && panel.Shows(point);

    internal static void Dispatch()
    {
        // While the input stays blocked, wasBlocked stays true and this runs in each Dispatch, so
        // a press that outlasts TapSeconds meanwhile is held back then.
        if (wasBlocked)
            HoldBackLost();
        wasBlocked = !IsAllowed;
        if (IsAllowed)
            ReleaseLifted();
        var touches = Input.Touches;
        for (var i = 0; i < touches.Count; i++)
            Take(touches[i]);
        if (Input.Wheel != 0 && IsAllowed && Contacts.Count == 0)
            Scroll();
    }

    private static Contact? ContactOf(int finger)
    {
        foreach (var contact in Contacts)
            if (contact.Finger == finger)
                return contact;
        return null;
    }

    private static void Take(in Touch touch)
    {
        var contact = ContactOf(touch.Finger);
        switch (touch.Phase)
        {
            // A finger whose start is turned down gets no contact, so its moves and its end match
            // no case here.
            case TouchPhase.Began when contact == null && IsAllowed && (AllowMultiTouch || Contacts.Count == 0):
                Press(touch);
                break;
            case TouchPhase.Moved or TouchPhase.Stationary when contact is { IsHeldBack: false } && IsAllowed:
                Move(contact, touch);
                break;
            case TouchPhase.Ended or TouchPhase.Canceled when contact != null:
                // The first end counts. While the input is blocked, the release waits for
                // ReleaseLifted in a later Dispatch.
                if (!contact.IsUp)
                    contact.Last = touch;
                contact.IsUp = true;
                if (IsAllowed)
                    ReleaseLifted();
                break;
        }
    }

    private static void Press(in Touch touch)
    {
        var contact = new Contact(touch.Finger, touch.Position);
        Contacts.Add(contact);
        contact.Pressed = contact.Over = Find(touch.Position);
        // The old focus goes before OnPress is told, so that the pressed object can take it there.
        if (Focus != null && Focus != contact.Pressed)
            SetFocus(null);
        Tell(contact.Pressed, static handler => handler.OnPress(true));
    }

    private static void Move(Contact contact, in Touch touch)
    {
        if (contact.Pressed == null)
            return;
        if (!contact.IsDragging)
        {
            // In a window 1440 pixels high the finger has to go 17.28 pixels, at 500 or less 6.
            // The way up to there isn't made up for, since a drag passes on just the delta of the
            // present touch.
            if (Vector2.Distance(touch.Position, contact.Start) < DragDistance)
                return;
            contact.IsDragging = true;
            Tell(contact.Pressed, static handler => handler.OnDragStart());
            TellOver(contact.Pressed, contact.Pressed, isOver: true);
        }
        var over = Find(touch.Position);
        if (over != contact.Over)
        {
            TellOver(contact.Over, contact.Pressed!, isOver: false);
            contact.Over = over;
            TellOver(over, contact.Pressed!, isOver: true);
        }
        var way = touch.Delta * InterfaceRoot.UnitsPerPixel;
        // A listener may have blocked the input meanwhile.
        if (way != default && !contact.IsHeldBack)
            TellDrag(contact.Pressed, way);
    }

    private static void Release(Contact contact, in Touch touch)
    {
        // The final touch may still carry a movement, which the object hears before the drag ends.
        if (contact.IsDragging)
            Move(contact, touch);
        // A listener of the drag may have blocked the input.
        if (contact.IsHeldBack)
            return;
        Contacts.Remove(contact);
        var pressed = contact.Pressed;
        if (contact.IsDragging)
            Tell(pressed, static handler => handler.OnDragEnd());
        Tell(pressed, static handler => handler.OnPress(false));
        // A click needs a finger that was lifted, not canceled, over the object it pressed and
        // without a drag. IsAllowed is asked again because a handler of OnPress(false) may have
        // switched the input off.
        if (contact.IsDragging || touch.Phase == TouchPhase.Canceled || pressed == null || Find(touch.Position) != pressed || !IsAllowed)
            return;
        // Clearing lastClicked after a pair keeps a third click from doubling again: of clicks at
        // 0, 0.2 and 0.4 seconds the second is double and the third starts anew.
        var isDouble = lastClicked == pressed && Time.UnscaledNow - lastClickAt <= DoubleClickSeconds;
        lastClicked = isDouble ? null : pressed;
        lastClickAt = Time.UnscaledNow;
        Tell(pressed, static handler => handler.OnClick());
        if (isDouble)
            Tell(pressed, static handler => handler.OnDoubleClick());
    }

    /// <summary>Those that a longer block has stopped, or that something lies over now.</summary>
    private static void HoldBackLost()
    {
        for (var i = 0; i < Contacts.Count; i++)
            if (Contacts[i] is { IsHeldBack: false } contact && (!contact.MayTap || Find(contact.Start) != contact.Pressed))
                HoldBack(contact);
    }

    private static void HoldBack(Contact contact)
    {
        if (contact.IsHeldBack)
            return;
        // Set first, so that a handler that blocks the input again gets no second round. The
        // release isn't told here but in ReleaseLifted.
        contact.IsHeldBack = true;
        if (contact.Pressed != null)
            TellOver(contact.Over, contact.Pressed, isOver: false);
        if (contact.IsDragging)
            Tell(contact.Pressed, static handler => handler.OnDragEnd());
    }

    private static void ReleaseLifted()
    {
        // First the contacts that were not held back, which end in the usual way and may still
        // click. Handlers can shorten the list meanwhile, hence the test of the index.
        for (var i = Contacts.Count - 1; i >= 0; i--)
            if (i < Contacts.Count && Contacts[i] is { IsHeldBack: false, IsUp: true } contact)
                Release(contact, contact.Last);
        for (var i = Contacts.Count - 1; i >= 0; i--)
        {
            if (i >= Contacts.Count || Contacts[i] is not { IsHeldBack: true } contact)
                continue;
            // Taken out of the contact, so that the release is told once even when the contact
            // stays for a finger that is still down.
            var pressed = contact.Pressed;
            contact.Pressed = null;
            // A finger that is still down does nothing more until it is lifted.
            if (contact.IsUp || !IsDown(contact.Finger))
                Contacts.RemoveAt(i);
            Tell(pressed, static handler => handler.OnPress(false));
        }
    }

    private static bool IsDown(int finger)
    {
        // A finger missing from the touches counts as lifted. The comparison needs the phases of a
        // finger that is down to come before Ended in the enum.
        foreach (var touch in Input.Touches)
            if (touch.Finger == finger)
                return touch.Phase < TouchPhase.Ended;
        return false;
    }

    /// <summary>
    /// Climbs from the object under the pointer towards the root until a handler's OnScroll returns
    /// true; that one uses up the wheel.
    /// </summary>
    private static void Scroll()
    {
        if (Find(Input.Pointer) is not SceneObject target)
            return;
        // A row hands the wheel on to the list that it lies in.
        for (var at = target.Transform; at is not null; at = at.Parent)
            foreach (var component in at.SceneObject.Components)
                if (component is ITouchHandler handler && handler.OnScroll(Input.Wheel))
                {
                    Input.TakeWheel();
                    return;
                }
    }

    private static void TellOver(SceneObject? target, SceneObject dragged, bool isOver)
    {
        if (target == null)
            return;
        if (isOver)
            Tell(target, handler => handler.OnDragOver(dragged));
        else
            Tell(target, handler => handler.OnDragOut(dragged));
    }

    private static void TellDrag(SceneObject? target, Vector2 way)
    {
        dragWay = way;
        Tell(target, static handler => handler.OnDrag(dragWay));
    }

    private static Vector2 dragWay;

    private static void Tell(SceneObject? target, Action<ITouchHandler> call)
    {
        if (target == null)
            return;
        // Handlers are copied first, so that a call may add or remove components. A nested Tell
        // appends behind this part and cuts its own off again: with two handlers here it starts at
        // 2, and these two stay in place.
        var first = Called.Count;
        for (var i = 0; i < target.Components.Count; i++)
            if (target.Components[i] is ITouchHandler handler)
                Called.Add(handler);
        var last = Called.Count;
        for (var i = first; i < last; i++)
        {
            if (((Component)Called[i]).IsDestroyed)
                continue;
            try
            {
                call(Called[i]);
            }
            catch (Exception error)
            {
                Log.Error($"{Called[i].GetType().Name} on '{target.Name}'", error);
            }
        }
        Called.RemoveRange(first, last - first);
    }

    internal static void Reset()
    {
        Contacts.Clear();
        TouchArea.Active.Clear();
        Focus = null;
        lastClicked = null;
        isAllowed = true;
        wasBlocked = false;
        AllowMultiTouch = true;
    }
}
