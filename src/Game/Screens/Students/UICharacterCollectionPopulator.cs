/*
 * Keeps one unit per listed student and turns the units into rows of six. Initialize comes first:
 * it reads the saved sorting and makes the units, and Sort then filters, orders and cuts them into
 * rows. RefreshUnits writes new data into the same units, which the rows share with the dictionary
 * and the lists, and redraws. Favourites wait in a dictionary of their own until ApplyFavorite
 * sends them.
 */
namespace Zorv.Screens;

/// <summary>Builds the collection's list and keeps it sorted.</summary>
public sealed class UICharacterCollectionPopulator : ScrollViewController<CollectionRow>
{
    private const int PerRow = 6;

    [Bind(Optional = true)] public SceneObject? noStudentsDisplay;

    /// <summary>
    /// Keyed by unique id, while the favourites below are keyed by server id.
    /// </summary>
    private readonly Dictionary<long, CollectionUnitObjectBase> allCharacters = [];
    private readonly Dictionary<long, bool> FavoriteActivateByServerIds = [];
    private List<CollectionUnitObjectBase> canGainCharacters = [], canNotGainCharacters = [];

    /// <summary>
    /// Counted in Initialize and not kept up to date afterwards; the screen compares it with the
    /// inventory to notice a new student.
    /// </summary>
    public int NumCharactersInCollection { get; private set; }

    /// <summary>The tutorial finds the student that it wants to call in the first place.</summary>
    public CollectionUnitObjectBase? PieceTutorialCharacter { get; private set; }

    public SortingRule SortingRule { get; private set; } = SortingRule.Level;

    public SortingOrder SortingOrder { get; private set; } = SortingOrder.Descending;

    public SquadType SquadType { get; private set; }

    public List<CollectionUnitObjectBase> CollectedCharacters { get; private set; } = [];

    public List<CollectionUnitObjectBase> WantedCharacters { get; private set; } = [];

    private static ClientSaveDataRepository Saves => ClientSaveDataRepository.Instance;

    /// <summary>
    /// Without a tutorial task the call gives null, and null == true is false.
    /// </summary>
    private static bool IsPieceTutorial =>
        TaskManager.IsAlive && TaskManager.Instance.GetTask<TutorialTask>()?.IsTutorialCharacterPieceStateCheck() == true;

    public void Initialize()
    {
        FavoriteActivateByServerIds.Clear();
        if (!DataManager.Has<CharacterData>())
            return;
        var saved = Saves.Contains<CharacterCollectionSortingSaveData>() ? Saves.Get<CharacterCollectionSortingSaveData>() : new();
        SortingRule = saved.SortingRule;
        SortingOrder = saved.SortingOrder;
        // The saved filter is left aside during the tutorial, as it could hide the student who is
        // wanted there.
        SquadType = IsPieceTutorial ? SquadType.None : saved.SquadType;
        var (characters, now, owned) = (DataManager.Need<CharacterData>(), ServerClock.Now,
            ZorvAccount.Instance.CharacterInventory.All.Select(static character => character.UniqueId).ToHashSet());
        allCharacters.Clear();
        // One reason of the three is enough, so an owned student stays listed even when she is no
        // longer visible to others.
        foreach (var row in characters.GetStudentsData())
            if (owned.Contains(row.Id) || characters.IsCollectionVisible(row.Id, now) || UIService.IsCanGainCharacterBySecretStone(row.Id))
                allCharacters[row.Id] = new CharacterCollectionUnitObject(row);
        TakeOwned();
        // Has to follow TakeOwned, which hands the owned records to the units.
        NumCharactersInCollection = allCharacters.Values.Count(static unit => unit.IsInCollection);
    }

    private void TakeOwned()
    {
        var owned = ZorvAccount.Instance.CharacterInventory.All.ToArray();
        // An owned student without a unit is passed over.
        foreach (var character in owned)
            if (allCharacters.TryGetValue(character.UniqueId, out var unit))
                unit.SetData(character);
        RedDotService.CheckCollectionUnitsRedDot(owned, allCharacters.Values);
    }

    /// <summary>
    /// The order isn't worked out again: a student who has gained levels shows the new one but
    /// keeps her place until the next Sort.
    /// </summary>
    public void RefreshUnits()
    {
        FavoriteActivateByServerIds.Clear();
        TakeOwned();
        Refresh();
    }

    public void Sort(SortingRule sortingRule, SortingOrder sortingOrder, SquadType squadType)
    {
        // ApplyFilter and Rows read these properties, so they are set before the lists are built.
        SortingRule = sortingRule;
        SortingOrder = sortingOrder;
        SquadType = squadType;
        if (Saves.Contains<CharacterCollectionSortingSaveData>())
            Saves.Save(new CharacterCollectionSortingSaveData
            {
                SortingRule = sortingRule,
                SortingOrder = sortingOrder,
                SquadType = squadType
            });
        CollectedCharacters = ApplyFilter(true, false);
        canGainCharacters = ApplyFilter(false, true);
        canNotGainCharacters = ApplyFilter(false, false);
        // The two parts are sorted apart, so those who can be gained stay ahead of the others
        // under whatever rule.
        WantedCharacters = [.. canGainCharacters, .. canNotGainCharacters];
        PieceTutorialCharacter = IsPieceTutorial ? canGainCharacters.FirstOrDefault() : null;
        if (PieceTutorialCharacter is CollectionUnitObjectBase first)
        {
            // Taken out of the wanted ones at the same time, so that she stands in the list once.
            CollectedCharacters.Insert(0, first);
            WantedCharacters.Remove(first);
        }
        if (noStudentsDisplay != null)
            noStudentsDisplay.SetActive(CollectedCharacters.Count + WantedCharacters.Count == 0);
        ClearItems();
        AddItems(Rows(CollectedCharacters, false).Concat(Rows(WantedCharacters, true)));
        ResetScroll();
    }

    /// <summary>
    /// Owned and wanted students are cut separately and share no row: 14 owned and 3 wanted give
    /// rows of 6, 6, 2 and 3, and the header stands on the last of these.
    /// </summary>
    private IEnumerable<CollectionRow> Rows(List<CollectionUnitObjectBase> units, bool isWanted) =>
        units.Chunk(PerRow).Select((row, i) => new CollectionRow(row, isWanted && i == 0, SortingRule));

    /// <summary>
    /// For owned students isCanGain isn't looked at. SquadType.None lets through students of
    /// whatever squad.
    /// </summary>
    private List<CollectionUnitObjectBase> ApplyFilter(bool isInCollection, bool isCanGain)
    {
        var list = allCharacters.Values.Where(unit => unit.IsInCollection == isInCollection
            && (isInCollection || unit.IsCanGain == isCanGain) && (SquadType == SquadType.None || unit.SquadType == SquadType)).ToList();
        CharacterSortingService.Sort(SortingRule, SortingOrder, ref list);
        return list;
    }

    /// <summary>
    /// A second tap overwrites the first, so the last choice is the one that gets sent.
    /// </summary>
    public void SetFavorite(CollectionUnitObjectBase unit) => FavoriteActivateByServerIds[unit.ServerId] = unit.IsFavorite;

    /// <summary>All at once, when the screen is left.</summary>
    public void ApplyFavorite()
    {
        // The callback reads the dictionary itself, so it has to run before the Clear below.
        NetworkTaskManager.Send<CharacterSetFavoritesNetworkTask>(task =>
        {
            foreach (var (id, isFavorite) in FavoriteActivateByServerIds)
                task.ActivateByServerIds[id] = isFavorite;
        });
        FavoriteActivateByServerIds.Clear();
    }

    /// <summary>
    /// Both lists follow the present filter and sorting, so leafing goes in the order that the
    /// player saw.
    /// </summary>
    public void OpenDetail(long uniqueId)
    {
        List<long> owned = [.. CollectedCharacters.Select(static unit => unit.UniqueId)],
            wanted = [.. WantedCharacters.Select(static unit => unit.UniqueId)];
        UICharacterDetail.Open(uniqueId, ZorvAccount.Instance.CharacterInventory.HasObjectWithSameUniqueId(uniqueId) ? owned : wanted,
            [.. owned, .. wanted]);
    }
}
