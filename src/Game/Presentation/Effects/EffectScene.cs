using System.Numerics;

namespace Zorv.Presentation;

/// <summary>Caster, target and places: all that the place of an effect may depend on.</summary>
public sealed record EffectScene(EntityVisual? Caster, EntityVisual? Target = null)
{
    public Vector3? TargetPosition { get; init; }

    /// <summary>What flies or lies there.</summary>
    public IEntityBody? Body { get; init; }
    public Vector3? EntityPosition { get; init; }
    public Vector3 EntityForward { get; init; }

    /// <summary>Where a bullet goes.</summary>
    public Vector3 Destination { get; init; }

    /// <summary>Effects lie scattered about their place, so far.</summary>
    public float Spread { get; init; }

    /// <summary>The sender of a beam that leaps on.</summary>
    public EntityVisual? ChainSpawner { get; init; }
}
