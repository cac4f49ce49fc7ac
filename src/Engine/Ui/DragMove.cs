using System.Numerics;

namespace Zorv.Engine;

/// <summary>Moves its own object with the finger, as far as its limits allow.</summary>
public sealed class DragMove : Behaviour, ITouchHandler
{
    /// <summary>Of the object's local position.</summary>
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

    /// <summary>Limits that a zoom has crossed hold nothing.</summary>
    private static float Within(float value, float low, float high) => Math.Max(Math.Min(value, high), low);
}
