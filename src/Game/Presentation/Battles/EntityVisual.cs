using System.Numerics;

namespace Zorv.Presentation;

/// <summary>Shows one entity of a battle.</summary>
public abstract class EntityVisual : Behaviour
{
    private (bool IsKnown, EntityAudioController? Controller) audioContainer;

    /// <summary>What floats above it hangs here: bars, numbers, speech.</summary>
    public Transform? Floater;

    public BattleEntity? BattleEntity { get; protected set; }

    public Transform MyTransform { get; set; } = null!;

    public CharacterAnimationController? AnimationController { get; protected set; }

    public EntityAudioController? AudioController
    {
        get
        {
            if (!audioContainer.IsKnown)
                audioContainer = (true, GetComponent<EntityAudioController>());
            return audioContainer.Controller;
        }
    }

    protected override void OnCreate()
    {
        if (Floater == null)
            Floater = Transform;
        if (MyTransform == null)
            MyTransform = Transform;
    }

    /// <summary>What hurts it from within has no place of its own: it shows on it.</summary>
    private protected Vector3 PlaceOf(Vec2 point) => point == Vec2.Zero ? Transform.Position : MathHelper.ConvertToVisual(point);

    private protected Vector3 DestinationOf(BattleActorComponent all, Entity? bullet) =>
        all.FindBulletDestination(bullet) is var place && place != Vector3.Zero ? place : Transform.Position;

    protected override void OnDestroy() => audioContainer = default;
}
