/*
 * Turns a shape definition made of plain whole numbers into a live shape. ShapeFactory converts
 * lengths to metres and the sweep to radians, and takes centre and heading from its caller, not
 * from the definition. Definitions compare by value, which is how an all-zero one is recognised
 * and answered with null.
 */
namespace Zorv.Core;

/// <summary>
/// A shape as data files give it: centimetres and degrees. `ExcludeRadius` is the hole of a donut, and the radius of a circle.
/// </summary>
public record struct ShapeDefinition
{
    public static readonly ShapeDefinition Empty = default;

    public ShapeType ShapeType;
    public int Radius;
    public int ExcludeRadius;
    public int Width;
    public int Height;
    public int Length;
    public int DirectionDegree;
    public int FanSweepDegree;

    /// <summary>
    /// Folds the same eight fields that the record's equality compares, so equal definitions hash
    /// alike.
    /// </summary>
    public override readonly int GetHashCode()
    {
        var hash = (int)ShapeType;
        foreach (var next in (ReadOnlySpan<int>)[Radius, ExcludeRadius, Width, Height, Length, DirectionDegree, FanSweepDegree])
            hash = unchecked(hash * 397) ^ next;
        return hash;
    }
}

public static class ShapeFactory
{
    public static Shape? Create(ShapeDefinition definition, Vec2 center, Vec2 direction, float scale)
    {
        if (definition == ShapeDefinition.Empty)
            return null;
        // Being a float, it selects the radian constructors of Donut and Fan; an int would be read
        // as degrees.
        var sweep = definition.FanSweepDegree * MathHelper.fPiOver180;
        return definition.ShapeType switch
        {
            ShapeType.Circle => new Circle(center, Metres(definition.ExcludeRadius)),
            ShapeType.Donut => new Donut(center, direction, Metres(definition.Radius), Metres(definition.ExcludeRadius), sweep),
            ShapeType.Fan => new Fan(center, direction, Metres(definition.Radius), sweep),
            ShapeType.OBB => new OBB(center, direction, Metres(definition.Width), Metres(definition.Height)),
            _ => null,
        };

        // Scale acts on lengths and not on the sweep: 250 at scale 2 gives 5.
        float Metres(int centimetres) => centimetres * 0.01f * scale;
    }
}
