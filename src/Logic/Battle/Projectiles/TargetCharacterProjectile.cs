/*
 * Moves a shot frame by frame after an entity that may itself be moving, until their bodies
 * collide. Update drives it: during the fire delay it only counts frames, then it moves the body,
 * lets HitOthers act and tests the target. Once IsHit is set the flight is over, but the splash is
 * still processed each frame until ProcessSplash reports that it is done, and then the projectile
 * expires.
 */
namespace Zorv.Battles;

/// <summary>Follows its target until it touches it.</summary>
public class TargetCharacterProjectile(EntityId id, int skillId, SkillSlot skillSlot, TargetProjectileEntityValue entity,
    BattleEntity invoker, BattleEntity target, IEntitySpawnable? spawnable, long range)
    : TargetedProjectile(id, skillId, skillSlot, entity, invoker, spawnable, range)
{
    public BattleEntity Target { get; } = target;

    protected override BattleEntity MainTarget => Target;

    public override void InitTransform(Vec2 pos) => CreateBodyTowards(pos, Target.Position2D);

    /// <summary>The frames of the fire delay count too, so the flight begins with a leap.</summary>
    protected override void MoveByFrame(Battle battle) => Body.Move(StartPos + (Target.Position2D - StartPos) * ShareOfFlight(Elapsed));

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
            HitTargetOrTurn(battle);
        }
        // Comes before StickToTarget, so in the frame of the hit the splash is centred where the
        // body touched, not on the target's own position.
        var isDone = ProcessSplash(battle, Body.Position2D);
        if (IsHit)
        {
            StickToTarget();
            if (isDone)
                Expire();
        }
        Elapsed++;
    }

    protected void HitTargetOrTurn(Battle battle)
    {
        if (Body.IsCollide(Target.Body))
        {
            // Set before Hit, which raises OnCollided, so a listener already sees the projectile
            // as having hit.
            IsHit = true;
            Hit(battle, Target, FindBlockingObstacle(battle, Target));
        }
        else if (Target.Position2D != Body.Position2D)
        {
            Body.Forward = MathHelper.Heading(Body.Position2D, Target.Position2D);
        }
    }

    protected void StickToTarget()
    {
        if (EntityValue.IsStickToTargetAfterHit)
            Body.Warp(Target.Position2D);
    }
}
