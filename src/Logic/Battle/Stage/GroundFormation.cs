/*
 * Works out where each member of a team stands, from a centre, a facing direction and a table of
 * slot offsets. A formation is built from scene vectors or from saved data, and `Initialize` then
 * turns each slot into a `Location` on the grid, which `GetLocation` finds by line and index. The
 * locations are computed once, so moving `Center` or `Forward` later doesn't shift them.
 */
namespace Zorv.Battles;

/// <summary>Where a team stands when a section begins.</summary>
public sealed class GroundFormation
{
    public int SectionIndex;
    public int Index;
    public bool IgnorePathFind;
    public bool IsEnemy;

    public GroundFormation(Vec3 center, Vec3 forward)
    {
        // The plane position is converted and the vertical part is kept apart in `Height`.
        Center = MathHelper.ConvertToLogic(center);
        Forward = MathHelper.ConvertToLogic(forward);
        Height = center.Y;
    }

    public GroundFormation(FormationSaveData saveData)
    {
        Index = saveData.Index;
        SectionIndex = saveData.SectionIndex;
        IgnorePathFind = saveData.IgnorePathFind;
        IsEnemy = saveData.IsEnemy;
        // Saved values are taken over as they are, without the conversion the other constructor
        // does.
        Center = saveData.Position;
        Forward = saveData.Forward;
        Height = saveData.Height;
    }

    /// <summary>Absent until `Initialize`.</summary>
    public List<Location>? Locations { get; set; }

    public Vec2 Forward { get; set; }

    public Vec2 Center { get; set; }

    public float Height { get; set; }

    public void Initialize(GroundGrid grid, FormationLocationExcel locationExcel) => Locations = GetLocationList(grid, locationExcel);

    /// <summary>The students' places, then the one of the support unit in the middle.</summary>
    public List<Location> GetLocationList(GroundGrid grid, FormationLocationExcel locationExcel)
    {
        var locations = new List<Location>();
        // The slot number becomes the `LineIndex`. `SlotXLength` bounds both columns, so there
        // must be a Z for each X.
        for (var i = 0; i < locationExcel.SlotXLength; i++)
            locations.Add(CreateLocation(grid, new Vec2(locationExcel.SlotX(i), locationExcel.SlotZ(i)), FormationLine.Students, i));
        locations.Add(CreateLocation(grid, Vec2.Zero, FormationLine.TSS, 0));
        return locations;
    }

    private Location CreateLocation(GroundGrid grid, Vec2 offset, FormationLine line, int lineIndex)
    {
        // The slot is turned and moved into the world, then snapped to the nearest walkable node
        // where one can stay. `Position` is that node's place, while `LocalPosition` keeps the
        // exact offset, so the two needn't match.
        var node = grid.FindNearestCanStayNode(MathHelper.LocalToWorldPosition(offset, Center, Forward), GroundNodeType.WalkAble)!;
        return new Location(node.Position2D, offset, node, line, lineIndex);
    }

    public Location? GetLocation(FormationLine line, int lineIndex)
    {
        // Before `Initialize` there are no locations, and the answer is null as for an unknown
        // slot.
        foreach (var location in Locations ?? [])
            if (location.Line == line && location.LineIndex == lineIndex)
                return location;
        return null;
    }

    public sealed class Location(Vec2 position, Vec2 localPosition, GroundNode node, FormationLine line, int lineIndex)
    {
        public Vec2 Position { get; set; } = position;

        /// <summary>From the formation's centre, in its own frame.</summary>
        public Vec2 LocalPosition { get; set; } = localPosition;

        public GroundNode Node { get; set; } = node;

        public FormationLine Line { get; set; } = line;

        public int LineIndex { get; set; } = lineIndex;
    }
}
