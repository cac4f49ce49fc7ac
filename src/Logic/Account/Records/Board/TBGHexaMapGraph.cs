/*
 * Turns a set of cells into a graph of neighbors and finds a shortest way through it. The
 * constructor links cells that lie side by side, and FindPath then runs an A* search over those
 * links, with the distance to the start as its estimate. FindPath keeps its state in local
 * variables, so one graph can serve several searches.
 */
namespace Zorv.Accounts;

/// <summary>The free cells of a board and what lies beside each.</summary>
public sealed class TBGHexaMapGraph
{
    /// <summary>
    /// Once this many cells have been expanded, FindPath gives up and returns an empty way, just as
    /// if there were none.
    /// </summary>
    private const int MostExpansions = 1501;

    public TBGHexaMapGraph(IEnumerable<HexLocation> locations)
    {
        Nodes = [.. locations];
        var known = Nodes.ToHashSet();
        foreach (var node in Nodes)
            foreach (var direction in HexLocation.Directions)
                if (known.Contains(node + direction))
                {
                    // A cell without neighbors gets no entry in Edges, so readers must allow for a
                    // missing key.
                    if (!Edges.TryGetValue(node, out var neighbors))
                        Edges.Add(node, neighbors = []);
                    neighbors.Add(node + direction);
                }
    }

    public List<HexLocation> Nodes { get; }
    public Dictionary<HexLocation, List<HexLocation>> Edges { get; } = [];

    /// <summary>
    /// Searched from the destination backwards, so that what each cell came from is its next step. Among equal ways the order of the
    /// directions decides.
    /// </summary>
    public IEnumerable<HexLocation> FindPath(HexLocation start, HexLocation destination)
    {
        var costs = new Dictionary<HexLocation, float> { [destination] = 0 };
        var next = new Dictionary<HexLocation, HexLocation> { [destination] = destination };
        var open = new PriorityQueue<HexLocation>(100);
        open.Enqueue(destination, 0);
        var expansions = 0;
        while (open.Count > 0)
        {
            var cell = open.Dequeue();
            if (cell == start)
                break;
            expansions++;
            foreach (var neighbor in Edges.GetValueOrDefault(cell) ?? [])
            {
                var cost = costs[cell] + 1;
                // An equal cost doesn't replace the step already noted, so the way found first
                // stays.
                if (costs.TryGetValue(neighbor, out var known) && cost >= known)
                    continue;
                costs[neighbor] = cost;
                next[neighbor] = cell;
                open.Enqueue(neighbor, cost + HexLocation.Distance(neighbor, start));
            }
            if (expansions >= MostExpansions)
                yield break;
        }
        if (start == destination)
        {
            yield return start;
            yield break;
        }
        // Start has no next step when the search ran dry before it got there.
        if (!next.ContainsKey(start))
            yield break;
        // With cells A, B, C and C as destination, next holds B for A and C for B, so this yields
        // A and B, and C follows after the loop.
        for (var cell = start; cell != destination; cell = next[cell])
            yield return cell;
        yield return destination;
    }
}
