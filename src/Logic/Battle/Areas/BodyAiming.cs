namespace Zorv.Battles;

/// <summary>Bodies that stand at an offset from a point and turn around it.</summary>
internal static class BodyAiming
{
    private const float NoLength = 1e-5f;

    public static Vec2 DirectionOf(Vec2 vector) => vector.Magnitude is var length and > NoLength ? vector / length : Vec2.Zero;

    /// <summary>The point from which the offset leads to the body.</summary>
    public static Vec2 WithoutOffset(this Body2D body, Vec2 offset) =>
        MathHelper.LocalToWorldPosition(offset, body.Position2D, -DirectionOf(body.Forward));

    /// <summary>Does nothing without a direction.</summary>
    public static bool TurnAround(this Body2D body, Vec2 origin, Vec2 offset, Vec2 direction)
    {
        if (direction.Equals(Vec2.Zero))
            return false;
        body.Move(origin);
        body.Forward = direction;
        body.Move(MathHelper.LocalToWorldPosition(offset, origin, DirectionOf(body.Forward)));
        return true;
    }
}
