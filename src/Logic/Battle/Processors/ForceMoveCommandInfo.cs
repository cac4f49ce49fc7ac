/*
 * Carries a move order and works out the node path that a character takes to fulfil it.
 * GetPathList reads the start from the character and the goal from TargetNode, and keeps the last
 * path together with the key it was found for. The derived order overrides TargetNode with the
 * entity's present node, so the same cache notices when the entity has moved to another node.
 */
namespace Zorv.Battles;

/// <summary>
/// An order to go somewhere, whatever else there is to do. Without a node it leads to the character's place in the formation.
/// </summary>
public class ForceMoveCommandInfo(Battle battle, GroundNode? targetNode, int priority, bool isInstantMove, bool isInterruptCurrentAction,
    bool keepRelativePosition, Vec2 positionOffset)
{
    public const int PrioritySkill = 0;
    public const int PriorityGroundCommand = 1;

    private List<GroundNode>? path;
    /// <summary>
    /// What path was found for. The owner belongs to it because the search depends on that
    /// character's passable nodes and blocking check.
    /// </summary>
    private (int Revision, Character? Owner, GroundNode? Start, GroundNode? Goal) pathKey;

    public int Priority { get; } = priority;
    public virtual GroundNode? TargetNode { get; } = targetNode;
    public bool IsInstantMove { get; } = isInstantMove;
    public bool IsInterruptCurrentAction { get; } = isInterruptCurrentAction;
    public bool KeepRelativePosition { get; } = keepRelativePosition;
    public Vec2 PositionOffset { get; } = positionOffset;

    /// <summary>
    /// Asked anew each time, so an order that follows an entity also answers true while that entity
    /// has no nearest node.
    /// </summary>
    public bool IsTargetPointFormationBeacon => TargetNode is null;

    /// <summary>Searches only when the ground or either end has changed.</summary>
    public List<GroundNode>? GetPathList(Character? owner)
    {
        if (owner?.NearestGroundNode is not GroundNode start || TargetNode is not GroundNode goal)
            return null;
        // An instant move needs no search: the two ends are the path, in a new list that leaves
        // the cache untouched.
        if (IsInstantMove)
            return [start, goal];
        var grid = battle.Ground.Grid;
        var key = (grid.Revision, owner, start, goal);
        // The kept list itself is handed out, so a caller that changes it changes the cached path
        // too. If the revision goes from 4 to 5, the search runs again even with the same two
        // ends.
        if (path is not null && key == pathKey)
            return path;
        var found = new AStarSearch(grid, start, goal, owner.PassableNodeType, null, owner.CheckTSSBlocked).FindPath();
        path = AStarSearch.OptimizePath(found, owner, grid, null, owner.CheckTSSBlocked);
        pathKey = key;
        return path;
    }
}

/// <summary>Follows an entity wherever it goes.</summary>
public sealed class ForceMoveToBattleEntityCommandInfo(Battle battle, BattleEntity targetEntity, int priority, bool isInstantMove,
    bool isInterruptCurrentAction, bool keepRelativePosition, Vec2 positionOffset)
    : ForceMoveCommandInfo(battle, targetEntity.NearestGroundNode, priority, isInstantMove, isInterruptCurrentAction, keepRelativePosition,
        positionOffset)
{
    /// <summary>
    /// Hides the node that the base constructor was given, which is only where the entity stood
    /// when the order was made.
    /// </summary>
    public override GroundNode? TargetNode => targetEntity.NearestGroundNode;
}
