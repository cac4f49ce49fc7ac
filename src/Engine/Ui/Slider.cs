/*
 * Turns a share from 0 to 1 into a bar's size and a thumb's place, and a touch back into that
 * share. `Follow` reckons the share from the first touch and writes it to `Value`, whose setter
 * calls `Show` and then runs `OnChange`. Places are reckoned in the slider's own frame.
 */
using System.Numerics;

namespace Zorv.Engine;

/// <summary>A bar that shows a share, and that a finger may set.</summary>
public sealed class Slider : Behaviour, ITouchHandler
{
    [Authored] private float value;

    /// <summary>Grows with the value; a filled sprite is filled, others change their width.</summary>
    public Widget? Foreground { get; set; }

    public Transform? Thumb { get; set; }

    public bool IsVertical { get; set; }

    public bool IsInverted { get; set; }

    /// <summary>0 for any value; else how many there are.</summary>
    public int Steps { get; set; }

    public List<EventCall> OnChange { get; set; } = [];

    public event Action? DragFinished;

    /// <summary>0 to 1.</summary>
    public float Value
    {
        // With 5 steps a stored 0.6 reads as round(2.4) / 4 = 0.5. The field keeps the 0.6, and
        // the setter runs `OnChange` only when the stepped value differs.
        get => Steps > 1 ? MathF.Round(value * (Steps - 1)) / (Steps - 1) : value;
        set
        {
            value = float.IsNaN(value) ? 0 : Math.Clamp(value, 0, 1);
            if (this.value == value)
                return;
            var before = Value;
            this.value = value;
            Show();
            if (Value != before)
                OnChange.Execute();
        }
    }

    private Box2 Box => GetComponent<Widget>() is Widget widget ? widget.LocalBox : Box2.Around(default, new(100, 20));

    public void Show()
    {
        if (SceneObject is null)
            return;
        var (box, share) = (Box, Value);
        if (Foreground is Sprite { Type: SpriteType.Filled } sprite)
        {
            sprite.FillAmount = share;
        }
        else if (Foreground is Widget bar && bar != null)
        {
            bar.Alpha = share <= 0 ? 0 : 1;
            // The bar's own place tells how much room lies at its ends.
            var inset = IsVertical ? (box.Width - bar.Width) / 2 : (box.Height - bar.Height) / 2;
            var length = Math.Max(0, (IsVertical ? box.Height : box.Width) - inset * 2);
            // A box of 200 by 20 and a bar 16 high give an inset of 2 and a length of 196; a share
            // of 0.25 makes the bar 49 wide. The size must be set before `place`, which reads it
            // back.
            bar.SetSize(IsVertical ? new Vector2(bar.Width, length * share) : new Vector2(length * share, bar.Height));
            // An inverted bar hangs at the other end: in that example it starts at 196 * 0.75 =
            // 147.
            var start = IsInverted ? length * (1 - share) : 0;
            var place = IsVertical
                ? new Vector2(box.Center.X + (bar.Pivot.X - 0.5f) * bar.Width, box.Bottom + inset + start + bar.Pivot.Y * bar.Height)
                : new Vector2(box.Left + inset + start + bar.Pivot.X * bar.Width, box.Center.Y + (bar.Pivot.Y - 0.5f) * bar.Height);
            bar.Transform.LocalPosition = new Vector3(place, bar.Transform.LocalPosition.Z);
        }
        if (Thumb == null)
            return;
        var at = IsInverted ? 1 - share : share;
        Thumb.LocalPosition = IsVertical ? new Vector3(box.Center.X, box.Bottom + box.Height * at, 0)
            : new Vector3(box.Left + box.Width * at, box.Center.Y, 0);
    }

    protected internal override void OnEnable() => Show();

    void ITouchHandler.OnPress(bool isDown)
    {
        if (isDown)
            Follow();
        else
            DragFinished?.Invoke();
    }

    void ITouchHandler.OnDrag(Vector2 way) => Follow();

    private void Follow()
    {
        if (!ActiveAndEnabled || Input.Touches is not [var touch, ..])
            return;
        var (at, box) = (Transform.ToLocal(InterfaceRoot.ScreenToWorld(touch.Position)), Box);
        // A touch beyond the ends gives less than 0 or more than 1, which the setter of `Value`
        // clamps. The 1 keeps a box without size from dividing by zero.
        var share = IsVertical ? (at.Y - box.Bottom) / Math.Max(1, box.Height) : (at.X - box.Left) / Math.Max(1, box.Width);
        Value = IsInverted ? 1 - share : share;
    }
}
