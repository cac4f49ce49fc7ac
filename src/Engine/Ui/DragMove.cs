using System.Numerics;

namespace Zorv.Engine;

/// Moves its own object with the finger, as far as its limits allow.
public sealed class DragMove : Behaviour, ITouchHandler
{
    /// Of the object's local position.
    public float MinX { get; set; } = float.NegativeInfinity;
    public float MaxX { get; set; } = float.PositiveInfinity;
    public float MinY { get; set; } = float.NegativeInfinity;
    public float MaxY { get; set; } = float.PositiveInfinity;

    void ITouchHandler.OnDrag(Vector2 way)
    {
        if (!ActiveAndEnabled)
            return;
        var place = Transform.LocalPosition;
        Transform.LocalPosition = place with { X = Within(place.X + way.X, MinX, MaxX), Y = Within(place.Y + way.Y, MinY, MaxY) };
    }

    /// Limits that a zoom has crossed hold nothing.
    private static float Within(float value, float low, float high) => Math.Max(Math.Min(value, high), low);
}
