/*
 * Keeps a CafeCharacter for each visitor that could be brought in, under her unique id. Load runs
 * a single routine that works out the free places, starts reading the missing figures together,
 * makes the students one by one and calls back at the end. Edits hide the students and then give
 * them new places; an invitation removes those that are no longer visitors before it loads the
 * others. The students in turn ask here how many walk and who set out first, which the table and
 * the counter of walks answer.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Screens;

/// <summary>The students that visit the cafe, each on a free place of its floor.</summary>
public sealed class CafeCharacterLoader : Behaviour
{
    private readonly AddressKeyHolder addressKeyHolder = new();
    private readonly OrderedDictionary<long, CafeCharacter> characterTable = [];
    private CafeFurnitureLoader furnitureLoader = null!;
    private Routine? loading;
    /// <summary>
    /// Held by the load under way, so that a figure stays read until its student is made; Await
    /// swaps them for others.
    /// </summary>
    private LoadOperation[] figures = [];
    private int walks;

    public CafeTerrain Terrain { get; private set; } = null!;

    /// <summary>Whether a guest would stand behind the screen's buttons there: she comes in elsewhere, if there is room.</summary>
    public Func<Vector3, bool>? IsHidden { get; set; }

    public bool IsReady { get; private set; }

    private static CafeInfoComponent Cafe => ZorvAccount.Instance.CafeInfo;

    private static UICafe? Screen => UIManager.Instance.GetOpened<UICafe>();

    public IEnumerable<CafeCharacter> Characters => characterTable.Values;

    public int LoadedCharacterCount => characterTable.Values.Count(static student => student.SceneObject.ActiveSelf);

    /// <summary>Each visitor has come and found a place.</summary>
    public bool AllCharacterLoaded => LoadedCharacterCount > 0
        && characterTable.Where(static student => student.Value.SceneObject.ActiveSelf).Select(static student => student.Key).Order()
            .SequenceEqual(Cafe.GetOrderedVisitorIds());

    /// <summary>Those that know what to do with some furniture.</summary>
    public IEnumerable<CafeCharacter> AttachFurnitureCandidates =>
        characterTable.Values.Where(static student => student.AvailableFurnitureAttach.Count > 0);

    protected override void OnCreate()
    {
        Terrain = GetComponentInParent<CafeTerrain>()!;
        furnitureLoader = GetComponentInParent<CafeFurnitureLoader>()!;
    }

    protected override void OnDestroy()
    {
        // An empty list starts nothing and releases the figures that an unfinished load still
        // holds.
        Await([]);
        addressKeyHolder.Release();
    }

    public void InitializeCharacters()
    {
        IsReady = false;
        Load(() => IsReady = true);
    }

    private void Load(Action done)
    {
        // Only one load runs at a time. One that is cut off here doesn't get to its done.
        StopRoutine(loading);
        loading = StartRoutine(CoLoad(done));
    }

    /// <summary>One after the other. Those that find no place or don't come are left out.</summary>
    private IEnumerator CoLoad(Action done)
    {
        // Comes before the loop, which draws its places from this calculation.
        FindPlaces();
        Await(Cafe.GetVisitedCharacters().Where(visitor => !characterTable.ContainsKey(visitor.UniqueId))
            .Select(static visitor => AddressOf(visitor.UniqueId)).OfType<string>());
        // The table is asked first, so a student that is already here asks for no second place.
        foreach (var visitor in Cafe.GetVisitedCharacters())
            if (!characterTable.ContainsKey(visitor.UniqueId) && Terrain.TryGetAvaliableDeployPosition(out var cell))
                yield return CoCreate(visitor.UniqueId, cell);
        Await([]);
        done();
    }

    /// <summary>All figures are read at once, though the students come one after the other.</summary>
    private void Await(IEnumerable<string> addresses)
    {
        // The new reads start before the old ones are released, so a figure in both lists is held
        // all the while.
        var before = figures;
        figures = [.. addresses.Select(AssetLoader.Load)];
        foreach (var figure in before)
            figure.Release();
    }

    /// <summary>
    /// A model made for the cafe goes before the ordinary one, and a blank name counts as none.
    /// Null when the student has no data.
    /// </summary>
    private static string? AddressOf(long uniqueId) => DataManager.Need<CharacterData>().TryGetCharacterData(uniqueId, out var row)
        ? "Character/" + (string.IsNullOrWhiteSpace(row.CafeModelPrefabName) ? row.ModelPrefabName : row.CafeModelPrefabName) : null;

    private IEnumerator CoCreate(long uniqueId, (int X, int Y) cell)
    {
        if (AddressOf(uniqueId) is not string address)
            yield break;
        var loaded = new Answer<Template?>(answer => ResourceService.LoadAsync(address, answer));
        yield return loaded;
        if (loaded.Value?.Create(Terrain.CharacterRoot) is not SceneObject model)
        {
            Log.Warning($"The visitor {uniqueId} has no figure '{address}'.");
            yield break;
        }
        // Remembered only once a model was made from it, and given back when the loader is
        // destroyed.
        addressKeyHolder.Add(address);
        var student = model.GetOrAddComponent<CafeCharacter>();
        // A figure of the battle brings its own point above the head.
        if (model.GetComponent<EntityVisual>() is EntityVisual visual)
        {
            // Taken over before the visual that holds it is destroyed.
            student.floater = visual.Floater;
            Destroy(visual);
        }
        // Goes before PlaceAt, which needs the agent and the obstacle. ShowOnEditEnd follows the
        // move, so the halo snaps to the new place, and InitBubble then picks the first bubble.
        student.Initialize(this, uniqueId);
        characterTable[uniqueId] = student;
        student.PlaceAt(Terrain.PlaceOf(cell));
        student.ShowOnEditEnd();
        student.InitBubble();
    }

    private void FindPlaces() => Terrain.CalcAvaliablePoistions(furnitureLoader.Standing, IsHidden);

    // Around edits, rebuilds and invitations.

    public void HideCharactersOnEditStart()
    {
        foreach (var student in characterTable.Values)
            student.HideOnEditStart();
    }

    /// <summary>Everybody gets a new place; those for whom there is none stay away.</summary>
    public void ShowCharactersOnEditEnd(bool showNoSpaceAlert)
    {
        FindPlaces();
        foreach (var student in characterTable.Values)
        {
            // Asked for the seated ones too, though these keep their seat with or without a place.
            var hasPlace = Terrain.TryGetAvaliableDeployPosition(out var cell);
            if (!hasPlace && !student.IsFurnitureAttachedState)
            {
                // She stays in the table, so a later edit can bring her back.
                student.HideOnEditStart();
                continue;
            }
            student.SceneObject.SetActive(true);
            if (!student.IsFurnitureAttachedState)
                student.PlaceAt(Terrain.PlaceOf(cell));
            student.ShowOnEditEnd();
        }
        if (showNoSpaceAlert)
            Screen?.TryShowNoSpaceForVisitor();
    }

    public void OnDeployAllFinish()
    {
        // The same visitors need only new places. Otherwise the missing ones are loaded first, and
        // false is passed because LoadOtherCharacters shows the alert itself.
        if (Cafe.GetOrderedVisitorIds().SequenceEqual(characterTable.Keys.Order()))
            ShowCharactersOnEditEnd(true);
        else
            LoadOtherCharacters(() => ShowCharactersOnEditEnd(false));
    }

    public void LoadOtherCharacters(Action done) => Load(() =>
    {
        done();
        Screen?.TryShowNoSpaceForVisitor();
    });

    /// <summary>After an invitation: the student that made room for the guest goes, and the guest comes.</summary>
    public void OnSummonCharacter(Action done)
    {
        // Copied to an array, since the loop removes entries from the table it reads.
        foreach (var id in characterTable.Keys.Except(Cafe.GetOrderedVisitorIds()).ToArray())
        {
            characterTable.Remove(id, out var student);
            student!.SceneObject.SetActive(false);
            Destroy(student.SceneObject);
        }
        LoadOtherCharacters(done);
    }

    // What students ask about each other.

    public int GetCharacterStateCount(CafeCharacterState state)
    {
        var count = 0;
        for (var i = 0; i < characterTable.Count; i++)
            if (characterTable.GetAt(i).Value is var student && student.SceneObject.ActiveSelf && student.CharacterState == state)
                count++;
        return count;
    }

    /// <summary>
    /// Counts up and isn't set back, so a smaller number means an earlier start.
    /// </summary>
    public int NextWalkOrder() => ++walks;

    /// <summary>Whether one that began to walk earlier is near: then the later one waits.</summary>
    public bool IsInTheWay(CafeCharacter walker, float distance)
    {
        // Each walk has its own number, so of two walkers only the later gives way and they can't
        // wait for each other: if 3 and 4 come too near, 4 stops. One that waits still counts as
        // walking; those that stand aren't looked at, as their obstacles are there for that.
        for (var i = 0; i < characterTable.Count; i++)
            if (characterTable.GetAt(i).Value is var other && other != walker && other.SceneObject.ActiveSelf
                && other.CharacterState == CafeCharacterState.Walk && other.WalkOrder < walker.WalkOrder
                && Vector3.Distance(other.Transform.Position, walker.Transform.Position) < distance)
                return true;
        return false;
    }

    // Bubbles and gifts.

    public void InitCharacterBubbles()
    {
        foreach (var student in characterTable.Values)
            student.InitBubble();
    }

    /// <summary>
    /// Adds to the list without emptying it, hidden students included. Each distance is measured
    /// anew before it is read.
    /// </summary>
    public void GetCameraDistanceSortingData(List<CafeInfoComponent.CafeCameraSortingData> into)
    {
        for (var i = 0; i < characterTable.Count; i++)
        {
            var (id, student) = characterTable.GetAt(i);
            student.RefreshDistanceFromCamera();
            into.Add(new(true, id, student.FloaterDistanceFromCamera));
        }
    }

    public void SetBubbleOrder(long id, int order)
    {
        if (characterTable.TryGetValue(id, out var student))
            student.SetBubbleOrder(order);
    }

    public void OnStartGiveGiftProcess(long itemServerId)
    {
        // If the item isn't in the inventory, nobody turns round.
        if (ZorvAccount.Instance.ItemInventory.Find(itemServerId) is not ItemObject gift)
            return;
        foreach (var student in characterTable.Values)
            student.OnStartGiveGiftProcess(gift);
    }

    public void OnEndGiveGiftProcess()
    {
        foreach (var student in characterTable.Values)
            student.OnEndGiveGiftProcess();
    }
}
