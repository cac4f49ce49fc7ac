using System.Numerics;

namespace Zorv.Screens;

/// <summary>
/// The cafe's room in cells: a square floor and two walls that meet in a corner. In its own frame the corner is the origin, x runs along
/// the
/// left wall, z along the right one, y up.
/// </summary>
public sealed class CafeTerrain : Behaviour
{
    /// <summary>Metres.</summary>
    public float CellSize = 0.6f;

    /// <summary>A grid that has appeared stays until its piece is put down.</summary>
    private const string IntroClip = "FX_Anim_Cafe_Tile_Intro", OutroClip = "FX_Anim_Cafe_Tile_Outro";

    [Bind] public NavSurface ways = null!;
    [Bind] public Transform CharacterRoot = null!;
    [Bind] public Transform FurnitureRoot = null!;
    [Bind] public Transform ThemeRoot = null!;
    [Bind] public CafeOccupiedAreaComponent OccupiedArea = null!;
    [Bind] public ClipPlayer grid = null!;
    [Bind] public SceneObject floorGrid = null!;
    [Bind] public SceneObject leftWallGrid = null!;
    [Bind] public SceneObject rightWallGrid = null!;

    private readonly PseudoRandom random = new();
    private readonly List<(int X, int Y)> availablePositions = [], availableDeployPositions = [], hiddenDeployPositions = [];
    private Routine? hiding;

    public int GridSize => FurniturePlaces.FloorCells;

    public int WallHeight => FurniturePlaces.WallCells;

    /// <summary>From a cell's corner to its middle.</summary>
    public Vector3 CellOffset => new(CellSize / 2);

    /// <summary>How many cells a ground has, both ways.</summary>
    public Vector2 GetTerrainMax(FurnitureLocation place) => place switch
    {
        FurnitureLocation.Floor => new(GridSize, GridSize),
        FurnitureLocation.WallLeft or FurnitureLocation.WallRight => new(GridSize, WallHeight),
        _ => default,
    };

    protected override void OnCreate() => grid.SceneObject.SetActive(false);

    // Tiles.

    /// <summary>
    /// The middle of the tile that a point of the floor or of a wall lies on, in the room's frame. One of the left wall lies a little
    /// behind
    /// it, and so does one of the right wall: by that the two are told apart.
    /// </summary>
    public Vector3 TileAt(Collider ground, Vector3 point)
    {
        var place = Transform.ToLocal(point) / CellSize;
        Vector3 tile = new(Cell(place.X, GridSize), Cell(place.Y, WallHeight), Cell(place.Z, GridSize));
        if (ground.Name == "leftWall")
            tile.Z = -1;
        else if (ground.Name == "rightWall")
            tile.X = -1;
        else
            tile.Y = 0;
        return tile * CellSize + CellOffset;

        static float Cell(float at, int count) => Math.Clamp(MathF.Floor(at), 0, count - 1);
    }

    // Free places for students.

    /// <summary>Cells that no furniture covers. Decorations and what hangs cover none. Hidden places are handed out last.</summary>
    public void CalcAvaliablePoistions(IEnumerable<FurnitureObject> standing, Func<Vector3, bool>? isHidden = null)
    {
        var taken = new bool[GridSize + 1, GridSize + 1];
        foreach (var piece in standing)
        {
            if (piece.Category != FurnitureCategory.Furnitures || piece.Location != FurnitureLocation.Floor)
                continue;
            for (var i = (int)piece.LeftTop.X + 1; i <= piece.RightBottom.X; i++)
                for (var j = (int)piece.RightBottom.Y + 1; j <= piece.LeftTop.Y; j++)
                    if (i >= 0 && i <= GridSize && j >= 0 && j <= GridSize)
                        taken[i, j] = true;
        }
        availablePositions.Clear();
        for (var i = 1; i <= GridSize; i++)
            for (var j = 1; j <= GridSize; j++)
                if (!taken[i, j])
                    availablePositions.Add((i, j));
        availableDeployPositions.Clear();
        hiddenDeployPositions.Clear();
        foreach (var cell in availablePositions)
            (isHidden?.Invoke(PlaceOf(cell)) == true ? hiddenDeployPositions : availableDeployPositions).Add(cell);
    }

    /// <summary>Each is handed out once.</summary>
    public bool TryGetAvaliableDeployPosition(out (int X, int Y) cell)
    {
        cell = default;
        var places = availableDeployPositions.Count > 0 ? availableDeployPositions : hiddenDeployPositions;
        if (places.Count == 0)
            return false;
        var index = random.Next(0, places.Count);
        cell = places[index];
        places.RemoveAt(index);
        return true;
    }

    /// <summary>Where somebody may walk to; several may go to one place.</summary>
    public bool TryGetAvailableDestinationPosition(out (int X, int Y) cell)
    {
        cell = availablePositions.Count == 0 ? default : availablePositions[random.Next(0, availablePositions.Count)];
        return availablePositions.Count > 0;
    }

    public Vector3 PlaceOf((int X, int Y) cell) => CharacterRoot.ToWorld(new Vector3(cell.X, 0, cell.Y) * CellSize);

    // The grid under a piece that is moved.

    public void ShowGrids(FurnitureVisual visual)
    {
        visual.AttachOccupiedArea();
        var location = visual.IsInterior ? FurnitureLocation.None : visual.Location;
        floorGrid.SetActive(location == FurnitureLocation.Floor);
        leftWallGrid.SetActive(location is FurnitureLocation.WallLeft or FurnitureLocation.WallRight);
        rightWallGrid.SetActive(location is FurnitureLocation.WallLeft or FurnitureLocation.WallRight);
        StopRoutine(hiding);
        grid.SceneObject.SetActive(true);
        grid.Play(IntroClip);
    }

    public void HideAllGrids()
    {
        OccupiedArea.Detach();
        StopRoutine(hiding);
        if (grid.SceneObject.ActiveInHierarchy)
            hiding = StartRoutine(Utility.Play(grid, OutroClip, false, () => grid.SceneObject.SetActive(false)));
    }
}

/// <summary>Shows which cells a piece covers that is moved, and whether it may stay there.</summary>
public sealed class CafeOccupiedAreaComponent : Behaviour
{
    /// <summary>Above the floor, and carpets under what stands on them.</summary>
    private const float Raised = 0.012f, RaisedLess = 0.006f;

    public Color editOkColor = Color.White;
    public Color editErrorColor = Color.White;

    private Transform? standby;

    /// <summary>Also asked while it is still hidden.</summary>
    private SpriteRenderer Look => GetComponent<SpriteRenderer>()!;

    /// <summary>The floor's mark follows the piece and turns with it.</summary>
    public void Attach(Transform piece, FurnitureObject furniture, float cellSize)
    {
        standby ??= Transform.Parent;
        Transform.SetParent(piece, keepWorld: false);
        var isOnFloor = furniture.Location == FurnitureLocation.Floor;
        // Pieces on walls look along their x axis.
        Transform.LocalEuler = isOnFloor ? new(90, 0, 0) : new(0, 90, 0);
        Transform.LocalPosition = isOnFloor ? new(0, furniture.IsFloorDecoration ? RaisedLess : Raised, 0) : new(Raised, 0, 0);
        Look.Size = new Vector2(furniture.Width, furniture.Height) * cellSize;
        SceneObject.SetActive(true);
    }

    /// <summary>Before its piece goes, or the marker would go with it.</summary>
    public void Detach()
    {
        if (standby == null)
            return;
        Transform.SetParent(standby, keepWorld: false);
        SceneObject.SetActive(false);
    }

    public void ShowSavableState(bool okToPlace) => Look.Color = okToPlace ? editOkColor : editErrorColor;
}
