/*
 * Lays a path of ground nodes through one formation slot of the current section, measures how far
 * along it the owner stands, and hands out the next stretch to walk. Spawned and destroyed
 * obstacles merely set a flag; the path is laid anew at the next query.
 * GetPathToCurPositionInFormationBeacon takes the largest ratio among the group's beacons, aims a
 * few nodes beyond it and searches forward, then backward. The last move list and the last failure
 * are kept to spare repeated searches, and both are dropped with the old path. While the grid's
 * PathFindFailOverOn is set, no path is laid.
 */
namespace Zorv.Battles;

/// <summary>
/// Follows one member's place through the formations of the current section. A member that isn't fighting walks along it,
/// a little ahead of the group's most advanced one, so that those behind close up.
/// </summary>
public sealed class GroundFormationBeacon
{
    private const int NodesAhead = 7;
    private const int NeverIgnored = int.MaxValue;

    private readonly Battle battle;
    private readonly CharacterGroup ownerCharacterGroup;
    private readonly Character ownerCharacter;
    private readonly bool checkTSSBlocked;
    private readonly GroundNodeType passableNodeType;

    /// <summary>From here on the path was laid without path finding.</summary>
    private int ignoreAStarIndexInPathList = NeverIgnored;
    /// <summary>
    /// Stays set when a rebuild gives up early, so the next query tries again.
    /// </summary>
    private bool isNeedToUpdatePathList;
    private LastFailedPathInfo? lastFailedPathInfo;
    private GroundNode? lastTargetStartNode;
    private List<GroundNode>? lastMoveList;

    public GroundFormationBeacon(Battle battle, CharacterGroup ownerCharacterGroup, Character owner)
    {
        this.battle = battle;
        this.ownerCharacterGroup = ownerCharacterGroup;
        ownerCharacter = owner;
        Line = owner.Line;
        LineIndex = owner.LineIndex;
        checkTSSBlocked = owner.CheckTSSBlocked;
        // The node types are compared by order: a node whose type is greater than this one can't
        // be entered. Reordering the enumeration would change who may walk where.
        passableNodeType = owner is TSSCharacter || owner.IsAirUnit ? GroundNodeType.TSSOnly
            : owner.IsJumpable ? GroundNodeType.JumpAble
            : GroundNodeType.WalkAble;
        battle.BattleEntitySpawned += Battle_BattleEntitySpawned;
        battle.ObstacleDestroyed += Battle_ObstacleDestroyed;
    }

    public FormationLine Line { get; set; }

    public int LineIndex { get; set; }

    public List<GroundNode>? PathList { get; set; }

    public Character? MaxPositionCharacter { get; set; }

    // How far along the path somebody stands: 0 at its start, 1 at its end.

    public float MaxPositionRatioInGroup { get; set; }

    public float MinPositionRatioInGroup { get; set; }

    public float MyPositionRatioInGroup { get; set; }

    public void SetDirtyBitToUpdatePath(object? sender, EventArgs e) => isNeedToUpdatePathList = true;

    private void Battle_BattleEntitySpawned(object? sender, BattleEntitySpawnedEventArgs e)
    {
        if (e.Entity is GroundObstacle)
            isNeedToUpdatePathList = true;
    }

    private void Battle_ObstacleDestroyed(object? sender, ObstacleEventArgs e) => isNeedToUpdatePathList = true;

    /// <summary>
    /// Builds into local variables and assigns the fields at the end. An early return therefore
    /// leaves the former path in place and the update flag as it was.
    /// </summary>
    public void CreateFormationBeaconPathInSection()
    {
        var grid = battle.Ground.Grid;
        if (grid.PathFindFailOverOn)
            return;
        var formations = FormationsOfSection();
        var path = new List<GroundNode>();
        var ignoredFrom = NeverIgnored;
        var previous = formations.Count > 0 ? formations[0].GetLocation(Line, LineIndex) : null;
        for (var i = 1; i < formations.Count; i++)
        {
            var formation = formations[i];
            if (formation.GetLocation(Line, LineIndex) is not GroundFormation.Location slot || previous is null)
                continue;
            // Each segment joins the slot of one formation to that of the next, both moved to
            // nodes where a member can stay.
            var start = Snap(previous);
            var goal = Snap(slot);
            previous = slot;
            List<GroundNode> segment;
            if (formation.IgnorePathFind)
            {
                // Marks where the straight stretch starts. With 10 nodes laid so far the index is
                // 10; if the segment's start equals node 9 it is dropped below, and node 10 is the
                // goal itself.
                ignoredFrom = path.Count;
                segment = [start, goal];
            }
            else
            {
                segment = new AStarSearch(grid, start, goal, passableNodeType, null!, checkTSSBlocked).FindPath();
                if (grid.PathFindFailOverOn)
                    return;
                // One unreachable segment makes the whole path useless, so the grid is told and
                // nothing is stored.
                if (segment.Count == 0)
                {
                    grid.ProcessPathFindFailOver();
                    return;
                }
            }
            // The node where two segments meet is kept once.
            if (path.Count >= 2 && path[^1] == segment[0])
                segment.RemoveAt(0);
            path.AddRange(segment);
        }
        // These refer to nodes of the former path and would mislead the next search.
        lastMoveList = null;
        lastTargetStartNode = null;
        lastFailedPathInfo = null;
        ignoreAStarIndexInPathList = ignoredFrom;
        PathList = path;
        isNeedToUpdatePathList = false;
    }

    /// <summary>The first section begins at the start formation, later ones where the section before them ended.</summary>
    private List<GroundFormation> FormationsOfSection()
    {
        var stage = battle.Ground.Stage;
        var all = stage.GetGroundFormations(ownerCharacterGroup == battle.PlayerGroup);
        var chain = new List<GroundFormation>();
        if (all is not { Count: > 0 })
            return chain;
        var sectionId = stage.CurMapSection?.SectionID ?? stage.CurSectionID;
        if (sectionId <= 1)
            chain.Add(stage.StartFormation(all));
        // Takes the formations of the section before and of the current one: section 3 uses
        // indices 2 and 3. Section 1 uses 0 and 1 after the start formation.
        for (var index = Math.Max(0, sectionId - 1); index <= sectionId; index++)
            chain.AddRange(stage.GetFormationBySectionIndex(index, all));
        return chain;
    }

    private GroundNode Snap(GroundFormation.Location slot)
    {
        // Jumping members may cross obstacles but are still given a WalkAble place to stand. For
        // TSSOnly owners the nearest node is looked up even when the slot's own node would do.
        var limit = passableNodeType < GroundNodeType.TSSOnly ? GroundNodeType.WalkAble : GroundNodeType.TSSOnly;
        return slot.Node.NodeType > limit || passableNodeType >= GroundNodeType.TSSOnly
            ? battle.Ground.Grid.FindNearestCanStayNode(slot.Position, limit)!
            : slot.Node;
    }

    /// <summary>
    /// Finds the path node nearest to the owner and turns its index into a ratio: index 4 of 11
    /// nodes gives 4 / 10 = 0.4, and a path of a single node gives 1. Without a path or a ground
    /// node the result is 0, and MyPositionRatioInGroup keeps its value.
    /// </summary>
    public float GetPositionRatioInFormationBeaconPath()
    {
        RebuildWhenNeeded();
        if (ownerCharacter.NearestGroundNode is not GroundNode own || PathList is not { Count: > 0 } path)
            return 0;
        var grid = battle.Ground.Grid;
        var best = -1;
        var bestDistance = int.MaxValue;
        for (var i = 0; i < path.Count; i++)
        {
            // A node on an unconnected layer may look close in X and Y yet be out of reach.
            if (!grid.IsLayerConnected(path[i].Layer, own.Layer))
                continue;
            var (dx, dy) = (path[i].X - own.X, path[i].Y - own.Y);
            var distance = dx * dx + dy * dy;
            // Squared distances suffice for comparing. On a tie the later node wins, which favours
            // progress where the path crosses or touches itself.
            if (distance > bestDistance)
                continue;
            best = i;
            bestDistance = distance;
        }
        return MyPositionRatioInGroup = path.Count == 1 ? 1 : best / (float)(path.Count - 1);
    }

    /// <summary>
    /// Asks every counted member's own beacon, which may rebuild that beacon's path too. Ratios are
    /// compared instead of indices because the members' paths differ in length. If nobody counts,
    /// the maximum is 0 and the minimum stays float.MaxValue.
    /// </summary>
    public float GetMaxPositionRatioInFormationBeaconPathOfCharacterGroup(bool checkAlive)
    {
        var (max, min) = (0f, float.MaxValue);
        var beacons = ownerCharacterGroup.FormationBeacons;
        for (var i = 0; i < beacons.Count; i++)
        {
            var beacon = beacons.GetAt(i).Value;
            var owner = beacon.ownerCharacter;
            if (checkAlive && !owner.Alive || !owner.IsMobile || owner.IsInteractWithTSS
                || owner.TacticEntityType == TacticEntityType.DestructibleProjectile)
                continue;
            var ratio = beacon.GetPositionRatioInFormationBeaconPath();
            if (ratio > max)
            {
                max = ratio;
                MaxPositionCharacter = owner;
            }
            min = Math.Min(min, ratio);
        }
        MaxPositionRatioInGroup = max;
        MinPositionRatioInGroup = min;
        return max;
    }

    /// <summary>The next stretch for the owner to walk, or none.</summary>
    public List<GroundNode>? GetPathToCurPositionInFormationBeacon(bool checkAlive, bool forceCreatePath)
    {
        var grid = battle.Ground.Grid;
        if (grid.PathFindFailOverOn)
        {
            // Makes sure the path is laid anew once path finding works again.
            isNeedToUpdatePathList = true;
            return null;
        }
        RebuildWhenNeeded();
        var ratio = GetMaxPositionRatioInFormationBeaconPathOfCharacterGroup(checkAlive);
        // PathList is checked again because a rebuild can end without one. An owner standing on a
        // node it can't pass gets no path either.
        if (ownerCharacter.NearestGroundNode is not GroundNode start || PathList is not { Count: > 0 } path
            || start.NodeType > ownerCharacter.PassableNodeType)
            return lastMoveList = null;
        var last = path.Count - 1;
        // On a path of 41 nodes a ratio of 0.5 gives 20 + 7 = 27, while 0.95 gives 38 + 7, capped
        // at the last index, 40.
        var aim = Math.Min(last, Truncate.ToInt32(ratio * last) + NodesAhead);
        var blockedAreas = ownerCharacterGroup.BlockedAreas;
        // The former list is reused while the aim node is the same and the path is up to date.
        // With blocked areas present, an owner with CanBattleItemMove plans again each time.
        if (!isNeedToUpdatePathList && lastTargetStartNode == path[aim] && lastMoveList is { Count: > 0 } && !forceCreatePath
            && (!ownerCharacter.CanBattleItemMove || blockedAreas.Count == 0))
            return lastMoveList;
        lastTargetStartNode = path[aim];
        // A character inside an area plans as if there were none.
        var areas = ownerCharacterGroup.IsInBlockedArea(start) ? [] : blockedAreas;
        // Each search returns null when it has nothing to offer, which passes control to the next;
        // the last step notes the failure.
        return lastMoveList = SearchForward(path, aim, start, areas) ?? SearchBackward(path, aim, start, areas) ?? Fail(start, areas);
    }

    private List<GroundNode>? SearchForward(List<GroundNode> path, int aim, GroundNode start, List<BlockedArea> areas)
    {
        // Going on toward the end skips nodes that are taken or shut off by an area. Occupancy
        // isn't tested on the stretch laid without path finding.
        for (var i = aim; i < path.Count; i++)
        {
            var node = path[i];
            if (!IsCandidate(node, start, areas) || BlockingAreas(start, node, areas) > 0
                || i < ignoreAStarIndexInPathList && IsOccupied(node))
                continue;
            // The same start, node, areas and obstacles would fail again, so the costly search is
            // spared.
            if (HasFailedBefore(start, node, areas))
                return null;
            if (i >= ignoreAStarIndexInPathList)
            {
                lastFailedPathInfo = null;
                return [node];
            }
            if (FindPath(start, node, areas) is List<GroundNode> found)
            {
                lastFailedPathInfo = null;
                return found;
            }
            // With areas in play the first failed search ends the forward pass; without them the
            // next node is tried.
            if (areas.Count > 0)
            {
                RecordFailure(start, areas);
                return null;
            }
        }
        return null;
    }

    private List<GroundNode>? SearchBackward(List<GroundNode> path, int aim, GroundNode start, List<BlockedArea> areas)
    {
        for (var i = aim - 1; i >= 0; i--)
        {
            var node = path[i];
            // Looser than the forward search: a node is passed over when all areas bar the way,
            // not just one. The count check matters, since with no areas 0 == 0 would rule out
            // every node.
            if (!IsCandidate(node, start, areas) || areas.Count > 0 && BlockingAreas(start, node, areas) == areas.Count || IsOccupied(node))
                continue;
            if (i >= ignoreAStarIndexInPathList)
            {
                lastFailedPathInfo = null;
                return [node];
            }
            if (FindPath(start, node, areas) is List<GroundNode> found)
                return found;
            if (areas.Count > 0)
                return null;
        }
        return null;
    }

    private List<GroundNode>? Fail(GroundNode start, List<BlockedArea> areas)
    {
        RecordFailure(start, areas);
        return null;
    }

    private bool IsCandidate(GroundNode node, GroundNode start, List<BlockedArea> areas)
    {
        if (!battle.Ground.Grid.IsLayerConnected(node.Layer, start.Layer) || node.NodeType > passableNodeType)
            return false;
        foreach (var area in areas)
            if (area[node])
                return false;
        return true;
    }

    /// <summary>
    /// Counts the areas that hold the node or can't be passed on the way to it from the start.
    /// </summary>
    private static int BlockingAreas(GroundNode start, GroundNode node, List<BlockedArea> areas)
    {
        var count = 0;
        foreach (var area in areas)
            if (area[node] || !area.CheckGoThroughAvailable(start, node))
                count++;
        return count;
    }

    private bool IsOccupied(GroundNode node) =>
        ownerCharacter.PathFinder.CheckOtherExistsNear(node, ownerCharacter.PositioningSetting.PositioningGapSqr);

    private bool HasFailedBefore(GroundNode start, GroundNode node, List<BlockedArea> areas) =>
        lastFailedPathInfo is LastFailedPathInfo failed && failed.IsSame(start, node, areas, SectionObstacles());

    private List<GroundNode>? FindPath(GroundNode start, GroundNode node, List<BlockedArea> areas)
    {
        var grid = battle.Ground.Grid;
        // The search itself heeds the areas just for owners with CanBattleItemMove, while the
        // smoothing gets them in either case. An empty result becomes null, because that is what
        // the callers test for.
        var found = new AStarSearch(grid, start, node, passableNodeType, ownerCharacter.CanBattleItemMove ? areas : null!, checkTSSBlocked)
            .FindPath();
        return found is { Count: > 0 } ? AStarSearch.OptimizePath(found, ownerCharacter, grid, areas, checkTSSBlocked) : null;
    }

    /// <summary>
    /// Both lists are copied, so later changes to the group's areas or the section's obstacles show
    /// up as a difference in the comparison.
    /// </summary>
    private void RecordFailure(GroundNode start, List<BlockedArea> areas) => lastFailedPathInfo = new LastFailedPathInfo
    {
        StartNode = start,
        EndNode = lastTargetStartNode!,
        BlockedAreas = [.. areas],
        GroundObstacles = [.. SectionObstacles()],
    };

    private List<GroundObstacle> SectionObstacles() => battle.Ground.Stage.CurMapSection?.Obstacles ?? [];

    private void RebuildWhenNeeded()
    {
        if (isNeedToUpdatePathList || PathList is null)
            CreateFormationBeaconPathInSection();
    }
}
