/*
 * Moves a character along the direction of a knockback effect by means of a coroutine that the
 * constructor starts. CoMove calls ProcessMove once per frame, which asks GetMoveVector for the
 * direction, checks the ground ahead and moves the owner. The direction is worked out anew for
 * each step, so it follows the invoker and the target when they move. When the time is up or the
 * owner is dead, the coroutine detaches the knockback from its owner.
 */
using System.Collections;

namespace Zorv.Battles;

/// <summary>Pushes a character over the ground, frame by frame. Steps that are blocked are left out.</summary>
public sealed class KnockbackInfo
{
    private readonly Character owner;
    private readonly IEnumerator executer;
    private readonly int durationTick;

    /// <summary>Metres per frame.</summary>
    private readonly float speed;

    public KnockbackInfo(Character owner, KnockbackEffect knockbackEffect)
    {
        this.owner = owner;
        KnockbackEffect = knockbackEffect;
        durationTick = BattleService.MilliSecondToLogicFrame(knockbackEffect.MoveDuration);
        // What is shorter than a frame takes one.
        speed = MathHelper.ToMeter(knockbackEffect.MoveDistance) / Math.Max(1, durationTick);
        // Started last, since the coroutine reads the duration and speed set above. With 10 frames
        // and 5 metres a step is 0.5 metres; with 0 frames the only step covers the whole
        // distance.
        executer = CoMove();
        CoroutineManager.Instance.StartCoroutine(executer);
    }

    public KnockbackEffect KnockbackEffect { get; }

    /// <summary>
    /// Ends the coroutine only. The detaching that follows the loop in CoMove is not done here.
    /// </summary>
    public void StopKnockbackMove() => CoroutineManager.Instance.StopCoroutine(executer);

    /// <summary>One step more than its length has frames: the first belongs to the frame of the hit.</summary>
    private IEnumerator CoMove()
    {
        for (long count = 0; count <= durationTick && owner.Alive; count++)
        {
            ProcessMove();
            yield return WaitForPreUpdate.Next;
        }
        owner.AttachKnockback(null);
    }

    private Vec2 GetMoveVector()
    {
        var hit = KnockbackEffect.HitPosition;
        // Without a target the owner's own place is used, and without an invoker the origin equals
        // the target, so a push between those two has no direction.
        var target = KnockbackEffect.Target?.Position2D ?? owner.Position2D;
        var origin = KnockbackEffect.Invoker switch
        {
            null => target,
            SkillActor actor => BattleService.GetAllyCenter(owner.BattleCache, actor.GroupTag),
            var invoker => invoker.Position2D,
        };
        // Only the direction counts, as the caller normalises it. From an origin of (1, 0) to a
        // target at (3, 0), CasterToTarget gives (2, 0), which becomes (1, 0) times the speed.
        return KnockbackEffect.KnockbackDirection switch
        {
            KnockbackDirection.TargetToCaster => origin - target,
            KnockbackDirection.CasterToTarget => target - origin,
            KnockbackDirection.TargetToHitPosition => hit - target,
            KnockbackDirection.HitPositionToTarget => target - hit,
            KnockbackDirection.CasterToHitPosition => hit - origin,
            KnockbackDirection.HitPositionToCaster => origin - hit,
            KnockbackDirection.Caster => KnockbackEffect.Invoker?.Direction ?? Vec2.Zero,
            KnockbackDirection.Target => owner.Direction,
            _ => Vec2.Zero,
        };
    }

    private void ProcessMove()
    {
        var step = GetMoveVector().Normalized * speed;
        var grid = owner.BattleCache.Ground.Grid;
        var place = owner.Position2D + step;
        var node = grid.NearestNode(place);
        // Looks ahead by the body's radius from the present place, so that the edge of the body is
        // tested and not just its centre.
        var front = grid.NearestNode(owner.Position2D + step.Normalized * owner.BodyRadius);
        // The comparison with false lets the step through when there is no opposite group, as the
        // answer is then null.
        if (!CanPass(node, front) || (front is not null
            && owner.BattleCache.FindOppositeGroup(owner.GroupTag)?.IsInTemporaryCanUseSkillArea(front.Position2D) == false))
            return;
        owner.Move(place);
        if (node is null || node == owner.NearestGroundNode)
            return;
        // Only a change of node makes the old path useless, since that path began at the node just
        // left.
        owner.SetNearestGroundNode(node);
        owner.PathFinder.ResetPath();
    }

    private bool CanPass(GroundNode? node, GroundNode? front) =>
        (owner is TSSCharacter && (owner.IsAirUnit || (node is { TSSBlocked: false } && front is { TSSBlocked: true })))
        || (node is { NodeType: GroundNodeType.WalkAble } && front is { NodeType: GroundNodeType.WalkAble });
}
