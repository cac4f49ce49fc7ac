namespace Zorv.Data;

/// <summary>
/// Who comes where, and how. Every search grows by steps and looks at neighbours in the order of the directions, so that server and
/// client find the same way.
/// </summary>
public sealed partial class HexaTileMap
{
    /// <summary>What was reached so far: by step in order, and as a set, which answers twelve times as fast on a large map.</summary>
    private sealed class Search
    {
        public readonly HashSet<HexaTile> Reached = [];
        public readonly List<List<HexaTile>> Steps = [];

        public Search(HexaTile origin)
        {
            Reached.Add(origin);
            Steps.Add([origin]);
        }

        public List<HexaTile> Add()
        {
            var step = new List<HexaTile>();
            Steps.Add(step);
            return step;
        }
    }

    private void Expand(HexaTile tile, Search search, List<HexaTile> step)
    {
        foreach (var direction in HexLocation.Directions)
            if (TileLocationMap.TryGetValue(tile.Location + direction, out var neighbour) && neighbour.IsValidTile()
                && search.Reached.Add(neighbour))
                step.Add(neighbour);
    }

    /// <summary>
    /// The tiles by the number of steps, and all in the order in which they were found. An enemy can be reached, and stops a unit that
    /// sees her.
    /// </summary>
    public void BuildMovementMap(HexaUnit unit, int range, out List<List<HexaTile>> movementMap, out List<HexaTile> movableTiles)
    {
        var search = new Search(TileLocationMap[unit.Location]);
        for (var i = 0; i < range; i++)
        {
            var step = search.Add();
            foreach (var tile in search.Steps[i])
                if (CanUnitPassTargetTile(unit, tile))
                    Expand(tile, search, step);
            // The steps beyond would be empty as well.
            if (step.Count == 0)
                break;
        }
        search.Steps.RemoveAt(0);
        movementMap = search.Steps;
        movableTiles = [.. movementMap.SelectMany(static step => step)];
    }

    public bool CanUnitPassTargetTile(HexaUnit unit, HexaTile tile) => !tile.IsHide && (tile.IsFog || !IsThereEnemyUnit(unit, tile));

    public bool IsThereEnemyUnit(HexaUnit unit, HexaTile tile) => tile.Unit != null && tile.Unit.IsPlayer != unit.IsPlayer;

    /// <summary>The first step on top, the target last; none when the unit's last search didn't reach it.</summary>
    public Stack<HexaTile>? GetPathFromMovementMap(HexaUnit unit, HexaTile target) => WayBack(unit, unit.MovementMap, target);

    /// <summary>However far it is: for callers that only show a way that was gone.</summary>
    public Stack<HexaTile>? FindWay(HexaUnit unit, HexaTile target)
    {
        BuildMovementMap(unit, hexaTileList.Count, out var steps, out _);
        return WayBack(unit, steps, target);
    }

    private Stack<HexaTile>? WayBack(HexaUnit unit, List<List<HexaTile>> steps, HexaTile target)
    {
        var last = steps.FindLastIndex(step => step.Contains(target));
        if (last < 0)
            return null;
        var way = new Stack<HexaTile>([target]);
        var current = target;
        for (var i = last - 1; i >= 0; i--)
            foreach (var direction in HexLocation.Directions)
                if (TileLocationMap.TryGetValue(current.Location + direction, out var neighbour) && steps[i].Contains(neighbour)
                    && CanUnitPassTargetTile(unit, neighbour))
                {
                    way.Push(neighbour);
                    current = neighbour;
                    break;
                }
        return way;
    }

    /// <summary>
    /// The way to the nearest opponent; among equally near ones the comparer's first, which is the one that has waited longest.
    /// </summary>
    public Stack<HexaTile>? GetAIUnitTraceRoute(HexaUnit? unit, IComparer<HexaTile>? comparer)
    {
        if (unit == null || FindTile(unit.Location) is not HexaTile origin)
            return null;
        var search = new Search(origin);
        for (var i = 0; search.Steps[i].Count > 0; i++)
        {
            var step = search.Add();
            foreach (var tile in search.Steps[i])
                Expand(tile, search, step);
            var opponents = step.Where(tile => IsThereEnemyUnit(unit, tile));
            if ((comparer == null ? opponents : opponents.Order(comparer)).FirstOrDefault() is not HexaTile target)
                continue;
            search.Steps.RemoveAt(0);
            return WayBack(unit, search.Steps, target);
        }
        return null;
    }

    /// <summary>The way to the nearest opponent, among equally near ones to that found first.</summary>
    public Stack<HexaTile>? GetNearestEnemyTraceRoute(HexaUnit? unit) => GetAIUnitTraceRoute(unit, null);

    /// <summary>The tile among those given that is reached first; the origin counts as well.</summary>
    public HexaTile? GetNearlestTileByTraceRouteSize(HexLocation origin, IEnumerable<HexaTile> tiles)
    {
        var wanted = tiles.ToHashSet();
        return Reach(origin, wanted.Contains);
    }

    /// <summary>Whether a way leads there at all, whatever stands on it.</summary>
    public bool IsLinkedTile(HexaUnit? unit, HexLocation location) =>
        unit != null && FindTile(location) != null && Reach(unit.Location, tile => tile.Location == location) != null;

    private HexaTile? Reach(HexLocation origin, Func<HexaTile, bool> isWanted)
    {
        if (FindTile(origin) is not HexaTile start)
            return null;
        var search = new Search(start);
        for (var i = 0; search.Steps[i].Count > 0; i++)
        {
            if (search.Steps[i].Find(tile => isWanted(tile)) is HexaTile found)
                return found;
            var step = search.Add();
            foreach (var tile in search.Steps[i])
                Expand(tile, search, step);
        }
        return null;
    }
}

/// <summary>The unit that moved longest ago comes first.</summary>
public sealed class HexaTileUnitMovementOrderComparer : IComparer<HexaTile>
{
    public int Compare(HexaTile? x, HexaTile? y) => x?.Unit == null || y?.Unit == null
        ? throw new ArgumentException("Only tiles with units can be compared.")
        : x.Unit.MovementOrder.CompareTo(y.Unit.MovementOrder);
}
