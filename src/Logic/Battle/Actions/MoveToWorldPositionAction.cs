/*
 * Moves a raid boss to the position in its current command, with the pace of a recorded left or
 * right clip. Enter takes the command and measures the way, UpdateRootMotion covers one clip frame
 * per Update and destroys obstacles the body touches, and Leave removes the command.
 */
namespace Zorv.Battles;

/// <summary>A boss steps sideways, crushing what it steps on.</summary>
public sealed class MoveToWorldPositionAction : HeroAction
{
    private readonly RaidBossCharacter raidBoss;
    private readonly RootMotionFrame? rootMotionFrame;
    private float moveRatio;
    private Character.MoveToWorldPositionCommand? command;

    public MoveToWorldPositionAction(RaidBossCharacter raidBoss, BehaviorType behavior) : base(raidBoss, behavior)
    {
        this.raidBoss = raidBoss;
        IsLocking = true;
        rootMotionFrame = behavior == BehaviorType.MoveLeft ? raidBoss.MoveLeftRootMotion : raidBoss.MoveRightRootMotion;
    }

    public override void Enter(Battle battle)
    {
        base.Enter(battle);
        raidBoss.ClearTargetAndSkillCommandInfo();
        command = raidBoss.CurrentMoveToWorldPositionCommand;
        // Without a clip the duration is 0, so the first Update finishes the action.
        Duration = rootMotionFrame?.Duration ?? 0;
        if (command is null)
            return;
        var way = command.TargetPosition - raidBoss.Position2D;
        // The length of the way scales the clip: over 6 metres, a clip step of 0.05 becomes 0.3.
        moveRatio = way.Magnitude;
        // The boss faces at a right angle to its way. A way of almost no length has no direction,
        // so the old one stays.
        if (way.SqrMagnitude >= 1e-10f)
            raidBoss.Direction = MathHelper.RotateDegree(way, command.IsLeft ? -90 : 90);
    }

    public override void Update(Battle battle)
    {
        StartOnce();
        UpdateRootMotion(battle);
        CountFrame();
        if (Elapsed >= Duration)
            OnFinished();
    }

    private void UpdateRootMotion(Battle battle)
    {
        // The step reads frame Elapsed + 1, so a clip of 30 frames moves last from 28 to 29.
        if (rootMotionFrame is not RootMotionFrame clip || command is null || ActionState != ActionState.Default
            || Elapsed >= clip.Duration - 1)
            return;
        var grid = battle.Ground.Grid;
        var step = (command.TargetPosition - raidBoss.Position2D).Normalized * clip.GetPositionDeltaInFrame(Elapsed,
            Elapsed + 1).Magnitude * moveRatio;
        if (grid.NearestNode(raidBoss.Position2D + step * raidBoss.BodyRadius) is { OriginalNodeType: GroundNodeType.NotWalkAble })
            return;
        raidBoss.Move(raidBoss.Position2D + step);
        // Obstacles are tested only on reaching a new node.
        if (grid.NearestNode(raidBoss.Position2D) is not GroundNode node || node == raidBoss.NearestGroundNode)
            return;
        raidBoss.SetNearestGroundNode(node);
        // The loop walks a copy, so destroying an obstacle may change the list.
        foreach (var obstacle in battle.GroundObstacles.ToArray())
            if (!obstacle.IsDestroyed && obstacle.Body.Collision.Collide(raidBoss.Body.Collision))
                obstacle.DestroyObstacle();
    }

    public override void Leave()
    {
        base.Leave();
        // A command that came during the step differs from the one held here and is kept for the
        // next run.
        if (raidBoss.CurrentMoveToWorldPositionCommand == command)
            raidBoss.RemoveMoveToWorldPositionCommand();
    }
}
