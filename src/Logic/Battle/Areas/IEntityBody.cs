namespace Zorv.Battles;

/// <summary>What lies on the logic plane with a body of its own; effects are placed and turned by it.</summary>
public interface IEntityBody
{
    public Body2D GetBody2D();
}
