/*
 * Holds the current aim of one entity: either a list of entities, or a bare position with a
 * direction. A SetTarget overload that accepts a new aim goes through Begin, which wipes the old
 * one and records behaviour, kind, rule and skill slot before the overload adds its own data.
 * TargetingType then decides which of the two stores the position and direction readers use.
 * Update has to be called as the battle goes on, since a lost main target is noticed only there.
 */
namespace Zorv.Battles;

/// <summary>What an entity aims at, and for which behaviour.</summary>
public sealed class EntityTargetContainer(BattleEntity owner)
{
    private readonly List<BattleEntity> targets = [];
    private Vec2 targetPosition = Vec2.NegativeInfinity;
    private Vec2 targetDirection;
    private SkillSlot skillSlot;
    private TargetCandidateRule? candidateRule;

    public BehaviorType BehaviorType { get; set; }

    public TargetingType TargetingType { get; set; }

    public BattleEntity? MainTarget => targets.Count > 0 ? targets[0] : null;

    public bool HasMainTarget => TargetingType == TargetingType.Target && targets.Count > 0;

    public bool HasTarget => TargetingType == TargetingType.Position || HasMainTarget;

    /// <summary>The main target first.</summary>
    public IReadOnlyList<BattleEntity> Targets => targets;

    /// <summary>Where the main target's node lies, not its body. Negative infinity without a target.</summary>
    public Vec2 TargetPosition => TargetingType switch
    {
        TargetingType.Position => targetPosition,
        TargetingType.Target when MainTarget?.NearestGroundNode is GroundNode node => node.Position2D,
        _ => Vec2.NegativeInfinity,
    };

    /// <summary>
    /// For an entity this is worked out on each read, from the owner's present position to the
    /// node, so it turns as either of them moves.
    /// </summary>
    public Vec2 TargetDirection => TargetingType switch
    {
        TargetingType.Position => targetDirection,
        TargetingType.Target when MainTarget?.NearestGroundNode is GroundNode node => (node.Position2D - owner.Position2D).Normalized,
        _ => Vec2.NegativeInfinity,
    };

    public void SetTarget(BehaviorType behavior, Vec2 position, Vec2 direction, TargetCandidateRule? rule)
    {
        Begin(behavior, TargetingType.Position, rule);
        targetPosition = position;
        targetDirection = direction.Normalized;
    }

    /// <summary>
    /// A null target leaves the present aim as it is, whereas the list overload clears it on null
    /// or empty.
    /// </summary>
    public void SetTarget(BehaviorType behavior, BattleEntity? mainTarget, TargetCandidateRule? rule)
    {
        if (mainTarget is null)
            return;
        Begin(behavior, TargetingType.Target, rule);
        targets.Add(mainTarget);
    }

    public void SetTarget(BehaviorType behavior, IReadOnlyList<BattleEntity>? entities, TargetCandidateRule? rule)
    {
        if (entities is not { Count: > 0 })
        {
            Clear();
            return;
        }
        // Begin empties the target list before the copy, so the entities must not be this
        // container's own Targets.
        Begin(behavior, TargetingType.Target, rule);
        targets.AddRange(entities);
    }

    public void SetTarget(BehaviorType behavior, BattleEntity mainTarget, IReadOnlyList<BattleEntity>? entities, TargetCandidateRule? rule)
    {
        Begin(behavior, TargetingType.Target, rule);
        targets.AddRange(entities ?? []);
        // Removing first keeps the main target from standing twice: a, m, b with main target m
        // becomes m, a, b.
        targets.Remove(mainTarget);
        targets.Insert(0, mainTarget);
    }

    public void SetTarget(BehaviorType behavior, Vec2 position, Vec2 direction, IReadOnlyList<BattleEntity>? entities,
        TargetingType targetingType, TargetCandidateRule? rule)
    {
        Begin(behavior, targetingType, rule);
        targetPosition = position;
        // Kept as passed, without the normalising that the position overload does.
        targetDirection = direction;
        if (targetingType == TargetingType.Target)
            targets.AddRange(entities ?? []);
    }

    private void Begin(BehaviorType behavior, TargetingType type, TargetCandidateRule? rule)
    {
        // Has to come first, because it resets the behaviour and type that are set next.
        Clear();
        BehaviorType = behavior;
        TargetingType = type;
        candidateRule = rule;
        skillSlot = SkillService.FindSkillSlot(behavior);
    }

    public void Clear()
    {
        BehaviorType = BehaviorType.None;
        TargetingType = TargetingType.None;
        targets.Clear();
        // The direction, rule and slot keep their old values; with type None and no main target
        // they are not read before the next Begin.
        targetPosition = Vec2.NegativeInfinity;
    }

    /// <summary>Forgets a main target that can't be one any more.</summary>
    public void Update()
    {
        // A rule that names any alive state keeps its character even when it dies. With None, or
        // without a rule, the character must stay alive and targetable. Only the first entry is
        // examined, yet its loss drops the whole aim.
        var isLost = MainTarget switch
        {
            Character character => candidateRule is not { AliveState: not AliveState.None }
                && !(character.Alive && character.CanBeTargeted(owner, skillSlot)),
            GroundObstacle obstacle => obstacle.IsDestroyed,
            _ => false,
        };
        if (isLost)
            Clear();
    }
}
