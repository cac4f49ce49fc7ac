/*
 * Carries a shot to a fixed point and raises its collision and expiry events there. InitTransform
 * must run before Update, because it builds the small circle at the destination that IsArrived
 * tests the body against. Update then moves the body, lets HitOthers act and marks arrival as the
 * hit. Expiry waits until the projectile has arrived and ProcessSplash reports that it is done.
 */
namespace Zorv.Battles;

/// <summary>Flies to a place. Arriving hurts nothing by itself: there only the splash acts.</summary>
public sealed class TargetPositionProjectile(EntityId id, int skillId, SkillSlot skillSlot, TargetProjectileEntityValue entity,
    BattleEntity invoker, Vec2 destination, IEntitySpawnable? spawnable, long range)
    : TargetedProjectile(id, skillId, skillSlot, entity, invoker, spawnable, range)
{
    private const float DestinationRadius = 0.1f;

    private bool isExpired;
    private Body2D virtualBody = null!;

    public Vec2 Destination { get; } = destination;

    public TransitionType Transition { get; } = entity.TransitionType;

    public override bool IsExpired(Battle battle) => isExpired;

    public override void InitTransform(Vec2 pos)
    {
        CreateBodyTowards(pos, Destination);
        virtualBody = new Body2D(new Circle(Destination, DestinationRadius));
    }

    /// <summary>With a transition only the screen moves it.</summary>
    protected override void MoveBySpeed(Battle battle)
    {
        if (Transition == TransitionType.None)
            base.MoveBySpeed(battle);
        else
            Body.Move(Body.Position2D);
    }

    /// <summary>Within one step of the destination, and touching it.</summary>
    private bool IsArrived(Battle battle) =>
        !MathHelper.AlmostGreater((Body.Position2D - Destination).SqrMagnitude, StepOf(battle).SqrMagnitude + float.Epsilon)
        && Body.IsCollide(virtualBody);

    public override void Update(Battle battle)
    {
        if (Elapsed < EntityValue.FireDelayFrame)
        {
            Elapsed++;
            return;
        }
        if (!IsHit)
        {
            MoveProjectile(battle);
            HitOthers(battle);
            // Squares are compared, so no root is needed: with a step of 0.5, a distance of 0.4
            // passes (0.16 against 0.25) and 0.6 does not (0.36).
            if (IsArrived(battle))
            {
                IsHit = true;
                HitOccurredFrame.Add(Elapsed);
                OnCollided(new ProjectileEventArgs(this, Destination));
            }
        }
        // Tested afresh because IsHit can also come from HitOthers, away from the destination. The
        // splash is centred on the exact Destination only after arrival, otherwise on the body.
        var isArrived = IsArrived(battle);
        if (ProcessSplash(battle, isArrived ? Destination : Body.Position2D) && isArrived)
        {
            isExpired = true;
            OnExpired(new ProjectileEventArgs(this, Destination));
        }
        Elapsed++;
    }
}
