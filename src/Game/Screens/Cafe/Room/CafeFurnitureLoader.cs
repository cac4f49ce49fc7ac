using System.Collections;

namespace Zorv.Screens;

using Seats = Dictionary<FurnitureObject.FurnitureTimelineType, List<CafeCharacter>>;

/// <summary>The furniture of the cafe's room, by the numbers that the server knows it by.</summary>
public sealed partial class CafeFurnitureLoader : Behaviour
{
    private readonly AddressKeyHolder addressKeyHolder = new();
    private readonly OrderedDictionary<long, FurnitureVisual> visualTable = [];
    private CafeTerrain terrain = null!;
    private Dictionary<long, Seats>? furnitureTocharacters;

    /// <summary>Pieces of an older order that come late are thrown away.</summary>
    private int latestBuild;

    private int awaited;

    /// <summary>Everything has come, or has turned out not to come.</summary>
    public bool IsReady { get; private set; }

    public CafeCharacterLoader CharacterLoader { get; private set; } = null!;

    private static FurnitureInventoryObject Bag => ZorvAccount.Instance.FurnitureInventory;

    private static UICafe? Screen => UIManager.Instance.GetOpened<UICafe>();

    public IEnumerable<FurnitureVisual> Visuals => visualTable.Values;

    protected override void OnCreate()
    {
        terrain = GetComponent<CafeTerrain>()!;
        CharacterLoader = GetComponentInChildren<CafeCharacterLoader>(includeInactive: true)!;
        this.Hear<CafeFurnitureDeployAllMessage>(OnDeployAll);
    }

    protected override void OnStart() => StartRoutine(CoBegin());

    private IEnumerator CoBegin()
    {
        DeployAssets();
        yield return new WaitWhile(() => awaited > 0);
        IsReady = true;
    }

    protected override void OnDestroy()
    {
        latestBuild++;
        addressKeyHolder.Release();
    }

    // Building the room.

    private void DeployAssets()
    {
        var build = ++latestBuild;
        var pieces = Bag.PlacedFurnitures.ToList();
        awaited = pieces.Count;
        foreach (var piece in pieces)
            Create(Copy(piece), visual =>
            {
                if (build != latestBuild)
                {
                    if (visual != null)
                        Destroy(visual.SceneObject);
                    return;
                }
                awaited--;
                if (visual != null)
                    visualTable[piece.ServerId] = visual;
            });
    }

    /// <summary>What is tried out in the room must not change the account's own record: the server may refuse it.</summary>
    private static FurnitureObject Copy(FurnitureObject piece) => new(piece.ToDB());

    private void Create(FurnitureObject piece, Action<FurnitureVisual?> done)
    {
        if (piece.HasRow && piece.FurnitureExcel.Prefab is string { Length: > 0 } address)
            addressKeyHolder.Add(address);
        FurnitureFactory.CreateFurnitureVisual(terrain, piece, done);
    }

    private void OnDeployAll(CafeFurnitureDeployAllMessage message)
    {
        if (message.Error != WebAPIErrorCode.None)
            return;
        // The piece that is being moved may be gone, and its marker would go with it.
        Screen?.InputHandler?.Abandon();
        FurnitureTocharacters = null;
        var themes = visualTable.Values.Where(static visual => visual.IsInterior).ToList();
        foreach (var visual in visualTable.Values)
            if (!visual.IsInterior)
                Destroy(visual.SceneObject);
        visualTable.Clear();
        CharacterLoader.HideCharactersOnEditStart();
        DeployAssets();
        StartRoutine(CoReplace(themes, latestBuild));
    }

    /// <summary>Floor and walls stay until the new ones stand, so that the room is never bare.</summary>
    private IEnumerator CoReplace(List<FurnitureVisual> themes, int build)
    {
        yield return new WaitWhile(() => awaited > 0 && build == latestBuild);
        foreach (var theme in themes)
            if (theme != null)
                Destroy(theme.SceneObject);
        if (build != latestBuild)
            yield break;
        CharacterLoader.OnDeployAllFinish();
        Screen?.AttachCharacters();
    }

    // Looking pieces up.

    public FurnitureVisual? FindVisual(long serverId) => visualTable.GetValueOrDefault(serverId);

    public IEnumerable<FurnitureObject> Standing => visualTable.Values.Select(static visual => visual.FurnitureObject);

    public bool IsOverlapped(FurnitureVisual visual) =>
        visualTable.Values.Any(other => other != visual && other.IsOverlapped(visual));

    /// <summary>Inside the room, and out of every way.</summary>
    public bool CanDeployAsset(FurnitureVisual visual) => visual.IsInTerrain && (visual.IsInterior || !IsOverlapped(visual));

    /// <summary>A room may be older than its rules.</summary>
    public List<FurnitureVisual> GetMisplaced() =>
        [.. visualTable.Values.Where(static visual => !visual.IsInTerrain), .. visualTable.Values.Where(visual => visual.IsInTerrain
            && IsOverlapped(visual))];

    // Students at the furniture.

    public List<FurnitureVisual> GetAttachCandidate() =>
        [.. visualTable.Values.Where(visual => visual.CanAttach && CanDeployAsset(visual))];

    /// <summary>Which student uses which piece. Setting it takes everybody off first; pieces without a user play by themselves.</summary>
    public Dictionary<long, Seats>? FurnitureTocharacters
    {
        get => furnitureTocharacters;
        set
        {
            foreach (var seats in furnitureTocharacters?.Values ?? Enumerable.Empty<Seats>())
                Leave(seats);
            furnitureTocharacters = value;
            foreach (var (id, visual) in visualTable)
                visual.PlayInteraction(value?.GetValueOrDefault(id));
        }
    }

    private static void Leave(Seats seats)
    {
        foreach (var student in seats.Values.SelectMany(static seated => seated))
            if (student != null)
                student.OnUnattachFromFurniture();
    }

    // Bubbles.

    public void SetActiveFurnitureBubbles(bool active)
    {
        foreach (var visual in visualTable.Values)
            visual.SetActiveFurnitureBubble(active);
    }

    public void GetCameraDistanceSortingData(List<CafeInfoComponent.CafeCameraSortingData> into)
    {
        foreach (var (id, visual) in visualTable)
        {
            if (visual.FunctionalFurniture == null)
                continue;
            visual.RefreshDistanceFromCamera();
            into.Add(new(false, id, visual.DistanceFromCamera));
        }
    }

    public void SetBubbleOrder(long id, int order) => FindVisual(id)?.SetBubbleOrder(order);
}
