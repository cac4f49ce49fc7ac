using System.Numerics;

namespace Zorv.MinigameShooting;

/// <summary>Whither the player steers, as the stick on the screen last said.</summary>
public sealed class JoyStick
{
    private const float Least = 1e-5f;

    private Vector2 axis;

    public float AxisX => axis.X;

    public float AxisY => axis.Y;

    /// <summary>Of length 1, or 0 at rest.</summary>
    public Vector2 Direction { get; private set; }

    public bool IsCenter => Direction == default;

    /// <summary>From 0 at rest to 1 at the edge.</summary>
    public float Power { get; private set; }

    /// <summary>In radii of the stick; what lies beyond its edge counts as the edge.</summary>
    public void Steer(Vector2 to)
    {
        var length = to.Length();
        Direction = length > Least ? to / length : default;
        Power = length > Least ? Math.Min(length, 1) : 0;
        axis = Direction * Power;
    }
}
