using System.Numerics;

namespace Zorv.Engine;

/// <summary>Lines up those of its children that were given no place of their own: in a row, or in a column from the top.</summary>
public sealed class Flow : Behaviour
{
    public bool IsColumn { get; set; }

    public float Gap { get; set; }

    /// <summary>Room at the edges.</summary>
    public Vector2 Padding { get; set; }

    /// <summary>0 begins at the left or upper edge, 0.5 stands in the middle.</summary>
    public float Align { get; set; }

    /// <summary>Children that are hidden keep their place otherwise.</summary>
    public bool HidesInactive { get; set; }

    public void Arrange()
    {
        var box = GetComponent<LayoutRect>() is LayoutRect rect ? rect.LocalBox : Box2.Around(default, InterfaceRoot.StandardSize);
        var length = -Gap;
        foreach (var child in Children())
            length += (IsColumn ? child.LocalBox.Height : child.LocalBox.Width) + Gap;
        var room = IsColumn ? box.Height - Padding.Y * 2 : box.Width - Padding.X * 2;
        var at = (room - length) * Align;
        foreach (var child in Children())
        {
            var own = child.LocalBox;
            var place = IsColumn
                ? new Vector2(box.Center.X - own.Center.X, box.Top - Padding.Y - at - own.Top)
                : new Vector2(box.Left + Padding.X + at - own.Left, box.Center.Y - own.Center.Y);
            child.Transform.LocalPosition = new Vector3(place, child.Transform.LocalPosition.Z);
            at += (IsColumn ? own.Height : own.Width) + Gap;
        }
    }

    private IEnumerable<LayoutRect> Children()
    {
        for (var i = 0; i < Transform.ChildCount; i++)
            if (Transform.GetChild(i).SceneObject is var child && (!HidesInactive || child.ActiveSelf)
                && child.GetComponent<LayoutRect>() is { IsPlaced: false } rect)
                yield return rect;
    }

    protected internal override void OnCreate() => Arrange();
}
