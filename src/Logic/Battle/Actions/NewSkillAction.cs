/*
 * Holds what skills have in common: targeting rules and reach copied from the definition, and
 * movement by a recorded clip. Enter stops the user and fixes the goal of a goal-bound move; each
 * Update then calls UpdateRootMotion before the base class runs. That takes one clip frame and
 * either turns it to the user's heading or, through MoveToGoal, uses only its length on the way to
 * the goal. Both routes end in Walk, which tests the ground with the check it is given. Interrupt
 * returns a character to a node where it can stay.
 */
namespace Zorv.Battles;

/// <summary>Uses one skill: what it targets, how far it reaches, and how it moves its user.</summary>
public abstract class NewSkillAction : HeroAction
{
    /// <summary>
    /// Null unless the definition describes a move to a goal; then the clip is followed along the
    /// user's heading.
    /// </summary>
    private readonly LevelRootMotionMoveValue? rootMotionMove;
    /// <summary>
    /// Set by Enter only when rootMotionMove exists. MoveToGoal may shift the end to a node that
    /// has room for the body.
    /// </summary>
    private Vec2 rootMotionStartPosition, rootMotionEndPosition;

    protected NewSkillAction(BattleEntity executer, BehaviorType behavior, SkillSlot slot, NewSkillActionData definition)
        : base(executer, behavior)
    {
        IsLocking = true;
        IsAttackEnterSkipByLastSkill = definition.SkipAttackEnterAfterRootMotion;
        Range = definition.Range;
        Angle = definition.Angle;
        MinRange = NewSkillActionData.MinRange;
        PrimarySortRule = definition.TargetSortRule;
        PrimaryCandidateRule = new TargetCandidateRule(definition.EssentialCandidateRule, definition.OptionalCandidateRule);
        SkillSlot = slot;
        SkillId = definition.SkillId;
        MainEntityData = definition.MainEntityData;
        if (MainEntityData is LevelSkillEntityData main)
            PrimarySkillApplyType = main.ApplyType;
        ExecuterDirectionType = definition.InvokerDirection;
        ExecuterDirectionWorldPosition = definition.InvokerDirectionWorldPosition;
        // Only a Character has a clip; other users stay where they are.
        if (executer is Character character)
            RootMotionFrame = RootMotionService.GetRootMotionFrame(character, behavior);
        rootMotionMove = definition.RootMotionMoveData?.ToSkillEntityValue(1, 0, PrimaryCandidateRule,
            PrimarySortRule) as LevelRootMotionMoveValue;
    }

    public TargetCandidateRule PrimaryCandidateRule { get; }
    public TargetSortRule PrimarySortRule { get; }
    public SkillApplyType PrimarySkillApplyType { get; set; }
    public int SkillId { get; }
    public SkillSlot SkillSlot { get; }

    /// <summary>The recorded way that the user takes while it uses the skill.</summary>
    public RootMotionFrame? RootMotionFrame { get; }

    // In centimetres and degrees.

    public long Range { get; set; }
    public long Angle { get; set; }
    public long MinRange { get; set; }

    public SpawnDirectionTypes ExecuterDirectionType { get; }
    public Vec2 ExecuterDirectionWorldPosition { get; }
    public LevelSkillEntityData? MainEntityData { get; }
    public bool IsAttackEnterSkipByLastSkill { get; }

    public TargetingType PrimaryTargetingType => PrimaryCandidateRule.TargetingType;

    /// <summary>Works on the range as it is now: each call adds up.</summary>
    public void ApplyCorrection(StatCorrection correction) => Range = (Range + correction.SkillRangeBase) * correction.SkillRangeRate;

    public override void Enter(Battle battle)
    {
        base.Enter(battle);
        Executer.StopMove();
        if (rootMotionMove is null)
            return;
        // Start and goal are taken once, so a target that moves later does not bend the way.
        rootMotionStartPosition = Executer.Position2D;
        rootMotionEndPosition = TransformCalculator.CalcAutoSpawnPosition(battle, Executer, rootMotionMove, Executer.MainTarget,
            Executer.TargetPosition);
    }

    public override void Update(Battle battle)
    {
        // The step comes before base.Update, so it reads Elapsed as the frame began.
        UpdateRootMotion(battle);
        base.Update(battle);
    }

    /// <summary>One frame of the recorded way, turned to where the user faces, or stretched to its goal.</summary>
    protected virtual void UpdateRootMotion(Battle battle)
    {
        // The step needs frame Elapsed + 1, so with 30 frames the last one goes from 28 to 29.
        if (RootMotionFrame is not RootMotionFrame clip || ActionState != ActionState.Default || Elapsed >= clip.Duration - 1)
            return;
        var delta = clip.GetPositionDeltaInFrame(Elapsed, Elapsed + 1);
        if (rootMotionMove is not null)
            MoveToGoal(battle, delta, rootMotionMove);
        else if (Turn(delta, Executer.Direction) is var step && step.Magnitude is var distance and > 0)
            Walk(battle, step.Normalized, distance, CanStand);
    }

    /// <summary>The clip's forward axis is up.</summary>
    protected static Vec2 Turn(Vec2 delta, Vec2 heading)
    {
        // A heading of no length would divide by zero below, so the step stays unturned.
        var length = heading.Magnitude;
        if (length < 1e-15f)
            return delta;
        // Acos gives the angle to the up axis, and 57.29578 turns radians into degrees. Clamp
        // keeps rounding from pushing the ratio past 1, which would give NaN. Acos cannot tell
        // left from right, so the sign comes from X: a heading of (1, 0) passes -90, and (-1, 0)
        // passes 90.
        var angle = (float)(Math.Acos(Math.Clamp(heading.Y / length, -1f, 1f)) * 57.29578);
        return MathHelper.RotateDegree(delta, heading.X >= 0 ? -angle : angle);
    }

    private void MoveToGoal(Battle battle, Vec2 delta, LevelRootMotionMoveValue move)
    {
        var grid = battle.Ground.Grid;
        GroundNode? end;
        // When the ground is ignored, the nearest node serves only to recognise arrival. Otherwise
        // the goal moves to a node with room for the body, and stays as it is if none is found.
        if (move.IgnoreMovableCheckInMove)
            end = grid.NearestNode(rootMotionEndPosition);
        else if (SkillService.TryGetCharacterSpawnableNode(battle, Executer.BodyRadius, rootMotionEndPosition, out end) && end is not null)
            rootMotionEndPosition = end.Position2D;
        var way = rootMotionEndPosition - rootMotionStartPosition;
        // Below a speed of 1 the clip is stretched over the whole way: 8 metres and a clip step of
        // 0.05 give 0.4. With a speed of 3 metres the same step gives 0.15.
        var length = move.MoveSpeed < 1 ? way.Magnitude : move.MoveSpeedInMeter;
        // A speed is not tied to the length of the way, so reaching the goal's node has to end the
        // skill early.
        if (move.MoveSpeed > 0 && Executer.NearestGroundNode == end)
        {
            Elapsed = Duration;
            return;
        }
        var distance = length * delta.Magnitude;
        if (distance > 0 && float.IsFinite(distance))
            Walk(battle, way.Normalized, distance, (_, node, edge) => (move.IgnoreMovableCheckInMove || (IsOpen(node) && IsOpen(edge)))
                && !IsBlocked(battle, move.CheckCollisionType));

        static bool IsOpen(GroundNode? node) => node is not null && node.NodeType != GroundNodeType.NotWalkAble;
    }

    /// <summary>
    /// The flags in kinds choose what blocks: units, characters, obstacles or several of them. The
    /// user itself and destroyed obstacles do not count.
    /// </summary>
    private bool IsBlocked(Battle battle, TargetEntityType kinds)
    {
        foreach (var other in battle.AllAliveCharacters)
            if (other != Executer && (kinds & (other is TSSCharacter ? TargetEntityType.TSS : TargetEntityType.Character)) != 0
                && other.Body.IsCollide(Executer.Body))
                return true;
        return (kinds & TargetEntityType.Obstacle) != 0
            && (battle.GroundObstacles.Exists(IsInTheWay) || battle.RuntimeObstacles.Any(IsInTheWay));

        bool IsInTheWay(GroundObstacle obstacle) => !obstacle.IsDestroyed && obstacle.Body.IsCollide(Executer.Body);
    }

    private bool CanStand(Battle battle, GroundNode? node, GroundNode? edge)
    {
        // A unit is excused from the strict test if it flies, or if its centre is on free ground
        // while its edge touches a node blocked for units.
        var isExcused = Executer is TSSCharacter unit
            && (unit.IsAirUnit || (node is { TSSBlocked: false } && edge is { TSSBlocked: true }));
        if (!isExcused && (node is not { NodeType: GroundNodeType.WalkAble } || edge is not { NodeType: GroundNodeType.WalkAble }))
            return false;
        // Excused or not, both nodes must exist and not be NotWalkAble. For a Character the edge
        // must also lie in its group's permitted area.
        return node is not null && edge is not null && node.NodeType != GroundNodeType.NotWalkAble
            && edge.NodeType != GroundNodeType.NotWalkAble
            && (Executer is not Character character || character.CharacterGroup.IsInTemporaryCanUseSkillArea(edge.Position2D));
    }

    /// <summary>Node by node, until something stands in the way.</summary>
    private void Walk(Battle battle, Vec2 direction, float distance, Func<Battle, GroundNode?, GroundNode?, bool> canStand)
    {
        var grid = battle.Ground.Grid;
        var start = Executer.Position2D;
        // Points to the body's front edge, half a gap short: a radius of 1 and a gap of 0.5 give
        // 0.75. Direction must have length 1, as both callers ensure.
        var reach = direction * (Executer.BodyRadius - grid.Gap * 0.5f);
        var (goal, goalNode) = (start, Executer.NearestGroundNode);
        // Testing at every gap keeps a long step from jumping over a barrier. For a distance of
        // 1.2 and a gap of 0.5 it tests 0.5, 1.0 and 1.2.
        for (var walked = grid.Gap; ; walked += grid.Gap)
        {
            var place = start + direction * Math.Min(distance, walked);
            var node = grid.NearestNode(place);
            if (!canStand(battle, node, grid.NearestNode(place + reach)))
                break;
            goal = place;
            goalNode = node;
            if (distance <= walked)
                break;
        }
        // The user moves once, to the last place that passed, or stays at the start if the first
        // one failed.
        Executer.Move(goal);
        if (goalNode is not null && goalNode != Executer.NearestGroundNode)
            Executer.SetNearestGroundNode(goalNode);
    }

    public override void Interrupt()
    {
        // A clip cut short can leave the character on a node type above what it may pass. It is
        // put on the nearest node where it can stay, if there is one.
        if (Executer is Character { NearestGroundNode: GroundNode node } character && RootMotionFrame is not null
            && node.NodeType > character.PassableNodeType
            && character.BattleCache.Ground.Grid.FindNearestCanStayNode(node.Position2D, character.PassableNodeType) is GroundNode place)
        {
            character.SetNearestGroundNode(place);
            character.Move(place.Position2D);
        }
        base.Interrupt();
    }
}
