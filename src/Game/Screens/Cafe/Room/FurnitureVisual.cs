using System.Numerics;

namespace Zorv.Screens;

/// <summary>
/// A piece of furniture that stands in the cafe. Its record is a copy of the account's: what the player tries out here counts only when the
/// server has agreed.
/// </summary>
public sealed partial class FurnitureVisual : Behaviour
{
    private const float OkSeconds = 1.7f, ErrorSeconds = 0.4f;

    private static readonly Color[] editOkColor = [new(0.68f, 1, 0.82f), new(0.26f, 0.51f, 0.36f)];
    private static readonly Color[] editErrorColor = [new(1, 0.68f, 0.7f), new(0.44f, 0.05f, 0.07f)];

    private FurnitureObject furniture = null!;
    private Renderer[] renderers = [];
    private Material?[] before = [], shaderAnimationMats = [];
    private ShaderColorsAnimationData? editShader;
    private Routine? editAnimation;
    private List<BoxCollider> colliders = [];
    private WindowSunlight? sunlight;

    public CafeTerrain Terrain { get; private set; } = null!;

    public FurnitureObject FurnitureObject
    {
        get => furniture;
        set
        {
            furniture = value;
            SceneObject.Name = value.VisualObjectName;
            UpdateTransform();
        }
    }

    public long ServerId => furniture.ServerId;

    public long UniqueId => furniture.UniqueId;

    public bool IsInterior => furniture.IsInterior;

    public FurnitureLocation Location => furniture.Location;

    /// <summary>Taken out of the bag to be tried, and not yet stored by the server.</summary>
    public bool IsTemporary { get; set; }

    public FunctionalFurniture? FunctionalFurniture { get; private set; }

    public float DistanceFromCamera { get; private set; }

    public bool IsInTerrain => furniture.IsInTerrain(Terrain.GetTerrainMax(Location));

    public List<(FurnitureObject.FurnitureTimelineType Type, string State)> AvailableCharacterStates => furniture.AvailableCharacterStates;

    public void Initialize(CafeTerrain terrain, FurnitureObject piece)
    {
        Terrain = terrain;
        sunlight = GetComponentInChildren<WindowSunlight>(includeInactive: true);
        FurnitureObject = piece;
        renderers = [.. GetComponentsInChildren<MeshRenderer>(includeInactive: true)];
        if (piece.IsInterior)
            return;
        InitDirector();
        colliders = GetComponentsInChildren<BoxCollider>(includeInactive: true);
        if (piece.HasRow && piece.FurnitureExcel.FurnitureFunctionType != FurnitureFunctionType.None)
            FunctionalFurniture = AddComponent<FunctionalFurniture>();
    }

    protected override void OnDestroy()
    {
        if (editShader != null)
            Destroy(editShader);
    }

    // Where it stands.

    public void UpdateTransform()
    {
        if (furniture.IsInterior)
            return;
        var at = furniture.Position * Terrain.CellSize;
        switch (Location)
        {
            case FurnitureLocation.Floor:
                Put(new(at.X, 0, at.Y), furniture.RotationDegree);
                break;
            case FurnitureLocation.WallLeft:
                Put(new(at.X, at.Y, 0), furniture.ReverseRotation ? 90 : -90);
                break;
            case FurnitureLocation.WallRight:
                Put(new(0, at.Y, at.X), 0);
                break;
        }
        if (sunlight != null)
            sunlight.FallFrom(Location, at.Y);
    }

    private void Put(Vector3 place, float turn)
    {
        Transform.LocalPosition = place;
        Transform.LocalEuler = new(0, turn, 0);
    }

    /// <summary>To a tile of the room. What hangs changes the wall with the finger.</summary>
    public void MoveByLocalPosition(Vector3 tile)
    {
        var cell = (tile - Terrain.CellOffset) / Terrain.CellSize;
        if (Location is FurnitureLocation.WallLeft or FurnitureLocation.WallRight)
            furniture.Location = cell.Z > cell.X || cell.Z == cell.X && Location == FurnitureLocation.WallRight
                ? FurnitureLocation.WallRight : FurnitureLocation.WallLeft;
        MoveByGridPosition(Location switch
        {
            FurnitureLocation.Floor => new(cell.X, cell.Z),
            FurnitureLocation.WallLeft => new(cell.X, cell.Y),
            FurnitureLocation.WallRight => new(cell.Z, cell.Y),
            _ => default,
        });
    }

    public void MoveByGridPosition(Vector2 position)
    {
        furniture.MoveTo(position, Terrain.GetTerrainMax(Location));
        UpdateTransform();
    }

    public void Rotate()
    {
        furniture.Rotate(Terrain.GetTerrainMax(Location));
        UpdateTransform();
    }

    /// <summary>On one ground the cells decide. A shelf on the wall and a cupboard below it meet where their bodies do.</summary>
    public bool IsOverlapped(FurnitureVisual? other)
    {
        if (other == null)
            return false;
        if (Location == other.Location)
            return furniture.IsOverlapped(other.furniture);
        if (!furniture.CanOverlap(other.furniture))
            return false;
        foreach (var own in colliders)
            foreach (var theirs in other.colliders)
                if (own.Bounds.Touches(theirs.Bounds))
                    return true;
        return false;
    }

    public void SetColliders(bool enable)
    {
        foreach (var collider in colliders)
            collider.Enabled = enable;
    }

    // How it looks while it is chosen.

    /// <summary>As its colour tells while it is chosen.</summary>
    public bool IsOkToPlace { get; private set; }

    public void ChangeEditState(bool okToPlace)
    {
        IsOkToPlace = okToPlace;
        Terrain.OccupiedArea.ShowSavableState(okToPlace);
        if (editShader == null)
            return;
        editShader.Duration = okToPlace ? OkSeconds : ErrorSeconds;
        for (var i = 0; i < editShader.Settings.Length && i < editOkColor.Length; i++)
            editShader.Settings[i].EndColor = okToPlace ? editOkColor[i] : editErrorColor[i];
    }

    public void OnSelectFurniture(bool okToPlace)
    {
        if (editShader == null && ResourceService.LoadSync<ShaderColorsAnimationData>("FurnitureEditShaderAnimation") is var shared
            && shared != null)
            editShader = new ShaderColorsAnimationData
            {
                Loop = true,
                Settings = [.. shared.Settings.Select(static setting => new ShaderColorsAnimationData.ColorInfo
                {
                    ColorName = setting.ColorName,
                    Curve01 = setting.Curve01,
                    StartColor = setting.StartColor,
                    EndColor = setting.EndColor,
                })],
            };
        ChangeEditState(okToPlace);
        if (editShader == null)
            return;
        StopRoutine(editAnimation);
        // Materials are shared by the whole room: only copies may change their colour.
        if (shaderAnimationMats.Length == 0)
        {
            before = [.. renderers.Select(static renderer => renderer.Material)];
            shaderAnimationMats = [.. renderers.Select(static renderer => renderer.OwnMaterial)];
        }
        editAnimation = StartRoutine(editShader.CoPlay(shaderAnimationMats));
    }

    public void OnDeselectFurniture()
    {
        StopRoutine(editAnimation);
        for (var i = 0; i < shaderAnimationMats.Length; i++)
        {
            if (renderers[i] != null)
                renderers[i].Material = before[i];
            if (shaderAnimationMats[i] is Material copy && copy != null)
                Destroy(copy);
        }
        shaderAnimationMats = [];
    }

    public void AttachOccupiedArea()
    {
        if (!IsInterior)
            Terrain.OccupiedArea.Attach(Transform, furniture, Terrain.CellSize);
    }

    // Bubbles.

    public void SetActiveFurnitureBubble(bool active)
    {
        if (FunctionalFurniture != null)
            FunctionalFurniture.SetActiveBubble(active);
    }

    public void SetBubbleOrder(int order)
    {
        if (FunctionalFurniture != null)
            FunctionalFurniture.SetBubbleOrder(order);
    }

    public void RefreshDistanceFromCamera() => DistanceFromCamera = CafeCameraTranslate.DistanceOf(Transform.Position);
}

/// <summary>
/// The patch of sunlight that a window throws on the floor. The sun stands beyond the left wall: those in the right one it shines on from
/// inside.
/// </summary>
public sealed class WindowSunlight : Behaviour
{
    /// <summary>Above carpets, below the shade of what stands there.</summary>
    private const float Raised = 0.026f;

    /// <summary>How far from the wall and along it the light goes while it falls one metre.</summary>
    public Vector2 Slant;

    public void FallFrom(FurnitureLocation wall, float height)
    {
        Transform.LocalPosition = new(height * Slant.X, Raised - height, height * Slant.Y);
        SceneObject.SetActive(wall == FurnitureLocation.WallLeft);
    }
}

/// <summary>Beside furniture that does something: a trophy shows the collection, a television a film. Its bubble leads there.</summary>
public sealed class FunctionalFurniture : Behaviour
{
    private FunctionalFurnitureBubble? bubbleInstance;

    public void Execute()
    {
        if (bubbleInstance == null)
            bubbleInstance = UIManager.Instance.GetOpened<UICafe>()?.CreateFunctionalFurnitureBubble(this);
        if (bubbleInstance != null)
            bubbleInstance.Play();
    }

    public void SetActiveBubble(bool active)
    {
        if (active)
            Execute();
        else if (bubbleInstance != null)
            bubbleInstance.Hide();
    }

    public void SetBubbleOrder(int order)
    {
        if (bubbleInstance != null)
            bubbleInstance.SetOrderByDistance(order);
    }

    protected override void OnDisable()
    {
        if (bubbleInstance != null)
            bubbleInstance.SceneObject.SetActive(false);
    }

    protected override void OnDestroy()
    {
        if (bubbleInstance != null)
            Destroy(bubbleInstance.SceneObject);
    }
}
