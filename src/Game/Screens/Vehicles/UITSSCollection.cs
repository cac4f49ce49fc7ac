/*
 * Lists support vehicles as rows of up to four tiles, the owned ones first. On opening, the screen
 * lets the populator build its two lists from the released vehicle rows and the player's garage,
 * then sorts them, which fills the scroll view and puts the first owned vehicle on the stage. The
 * populator keeps the sorting rule and order, and the screen reads them back from it. Row elements
 * hand units to tiles, and a click on an owned tile goes back to the populator, which opens the
 * detail screen with the sorted server ids.
 */
namespace Zorv.Screens;

/// <summary>All support vehicles: those that the player has, and below them the others.</summary>
public sealed class UITSSCollection : UISortedCollection
{
    [Bind] public UITSSCollectionPopulator populator = null!;
    [Bind] public Label numTSSLabel = null!;

    /// <summary>The vehicle that stands first in the list waits on the street.</summary>
    [Bind] public ModelStage newest = null!;

    /// <summary>The street takes the width that the vehicles leave. From the third column on they stand over it.</summary>
    [Bind] public Widget garage = null!;

    protected override IEnumerable<SortingRule> Rules => CharacterSortingService.TSSCollectionSortingList;

    protected override (SortingRule Rule, SortingOrder Order) Sorting => (populator.SortingRule, populator.SortingOrder);

    /// <summary>
    /// Initialize has to come first, because the column count, the sort and the counter all read
    /// the lists that it builds. The sorting comes from the populator, so a screen that opens again
    /// keeps the last choice.
    /// </summary>
    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        UIManager.Instance.RecordLogEnterUI(Name);
        populator.Initialize();
        // With no or one column the left edge is 130 + 708 = 838, with two or more 130 + 1416 =
        // 1546. The clamp stops it there, so columns three and four no longer push the street.
        garage.Edges = garage.Edges with { Left = 130 + 708 * Math.Clamp(populator.NumColumns, 1, 2) };
        Sort(populator.SortingRule, populator.SortingOrder);
        numTSSLabel.Text = $"{populator.NumTSSsInCollection} / {populator.NumAllTSSs}";
    }

    public override void Sort(SortingRule rule, SortingOrder order)
    {
        // The populator sorts before First is read, since First means the head of the sorted owned
        // list. If nothing is owned, the stage is left as it is.
        populator.Sort(rule, order);
        if (populator.First is TSSObject vehicle)
            UITSSInfo.ShowSelectModel(vehicle, newest);
        ShowSorting(rule, order);
    }

    public override void Sample() => SampleVehicles.Fill();
}

/// <summary>The list, its owned part first.</summary>
public sealed class UITSSCollectionPopulator : ScrollViewController<CollectionRow>
{
    private const int NumUnitsPerRow = 4;

    private Dictionary<long, CollectionUnitObjectBase> allTSSs = [];
    private List<CollectionUnitObjectBase> collectedTSSs = [], wantedTSSs = [];

    public int NumTSSsInCollection => collectedTSSs.Count;

    public int NumAllTSSs => allTSSs.Count;

    /// <summary>
    /// The wider of the two parts counts, up to four: one owned and three missing vehicles give 3,
    /// six owned give 4, and none at all give 0.
    /// </summary>
    public int NumColumns => Math.Min(NumUnitsPerRow, Math.Max(collectedTSSs.Count, wantedTSSs.Count));

    /// <summary>
    /// The list holds display units, so the vehicle itself is looked up in the garage by server id.
    /// Null if nothing is owned or the id isn't found there.
    /// </summary>
    public TSSObject? First =>
        collectedTSSs is [var first, ..] ? ZorvAccount.Instance.TSSInventory.All.FirstOrDefault(vehicle => vehicle.ServerId == first.ServerId) : null;

    public SortingRule SortingRule { get; private set; } = SortingRule.StarGrade;

    public SortingOrder SortingOrder { get; private set; } = SortingOrder.Descending;

    public void Initialize()
    {
        // Keyed by row id, which must be unique among the released rows, as ToDictionary throws on
        // a duplicate.
        allTSSs = DataManager.Need<CharacterData>().GetVehiclesData().Where(static row => row.ProductionStep == ProductionStep.Release)
            .ToDictionary(static row => row.Id, static row => (CollectionUnitObjectBase)new TSSCollectionUnitObject(row));
        // An owned vehicle whose row isn't released finds no unit and is passed over, so it
        // appears in neither list nor count.
        foreach (var vehicle in ZorvAccount.Instance.TSSInventory.All)
            allTSSs.GetValueOrDefault(vehicle.UniqueId)?.SetData(vehicle);
        // Split only after the loop above has handed the owned vehicles to their units, as
        // IsInCollection decides here which list a unit joins.
        collectedTSSs = [.. allTSSs.Values.Where(static unit => unit.IsInCollection)];
        wantedTSSs = [.. allTSSs.Values.Where(static unit => !unit.IsInCollection)];
    }

    public void Sort(SortingRule rule, SortingOrder order)
    {
        // Stored before the rows are made, because Rows reads SortingRule and each tile shows the
        // value that belongs to it.
        SortingRule = rule;
        SortingOrder = order;
        CharacterSortingService.Sort(rule, order, ref collectedTSSs);
        CharacterSortingService.Sort(rule, order, ref wantedTSSs);
        ClearItems();
        AddItems(Rows(collectedTSSs, false).Concat(Rows(wantedTSSs, true)));
        ResetScroll();
    }

    /// <summary>
    /// Five units become a row of four and a row of one. Only the first row of the missing part
    /// carries the header, and an empty part yields no row, so no header either.
    /// </summary>
    private IEnumerable<CollectionRow> Rows(List<CollectionUnitObjectBase> units, bool isWanted) =>
        units.Chunk(NumUnitsPerRow).Select((row, i) => new CollectionRow(row, isWanted && i == 0, SortingRule));

    /// <summary>Its arrows lead through the owned ones, in the order that is seen here.</summary>
    public void OpenDetail(long serverId) =>
        UIManager.Instance.OpenAsync<UITSSDetail>(screen =>
            screen.Initialize([.. collectedTSSs.Select(static unit => unit.ServerId)], serverId));
}

public sealed class UITSSCollectionPopulatorUnit : ScrollViewElement<CollectionRow>
{
    [Bind] public SceneObject descriptionObject = null!;
    [Bind] public UITSSCollectionUnit[] units = [];

    public override void SetData(CollectionRow row)
    {
        descriptionObject.SetActive(row.HasHeader);
        for (var i = 0; i < units.Length; i++)
        {
            // A last row can be shorter than the element has tiles. The spare tiles are hidden and
            // get no data, which also keeps the index inside row.Units.
            units[i].SceneObject.SetActive(i < row.Units.Count);
            if (i < row.Units.Count)
                units[i].SetData((UITSSCollectionPopulator)controller!, row.Units[i], row.Rule);
        }
    }
}

/// <summary>One vehicle of the collection.</summary>
public sealed class UITSSCollectionUnit : Behaviour
{
    [Bind] public ZorvButton detailButton = null!;
    [Bind] public SceneObject disableCover = null!, starGradeGrid = null!, redDot = null!;
    [Bind] public Picture characterTexture = null!;
    [Bind] public Label nameLabel = null!, sortLabel = null!;
    [Bind] public SceneObject[] stars = [];

    /// <summary>
    /// The last rule that a tile can show. It outlives SetData, so sorting by name after level
    /// leaves the level on the tile.
    /// </summary>
    private SortingRule showRule = SortingRule.StarGrade;
    private Action? opened;

    /// <summary>
    /// Added once and reading the field at the time of the click, so a tile that is filled again
    /// while scrolling doesn't gather handlers.
    /// </summary>
    protected override void OnCreate() => detailButton.onClick.Add(() => opened?.Invoke());

    public void SetData(UITSSCollectionPopulator list, CollectionUnitObjectBase unit, SortingRule rule)
    {
        // Null for a vehicle that isn't owned: its tile stays in place, but a click does nothing.
        opened = unit.IsInCollection ? () => list.OpenDetail(unit.ServerId) : null;
        UIService.SetCharacterCollectionTexture(characterTexture, unit.TexturePath);
        nameLabel.Text = unit.Name;
        for (var i = 0; i < stars.Length; i++)
            stars[i].SetActive(i < unit.StarGrade);
        disableCover.SetActive(!unit.IsInCollection);
        redDot.SetActive(unit.IsRedDotOn);
        SetSortingRule(unit, rule);
    }

    /// <summary>Names and times have no place on a tile, so it goes on showing what it showed.</summary>
    private void SetSortingRule(CollectionUnitObjectBase unit, SortingRule rule)
    {
        if (rule is not (SortingRule.Name or SortingRule.GetTime))
            showRule = rule;
        starGradeGrid.SetActive(showRule == SortingRule.StarGrade);
        sortLabel.Text = showRule switch
        {
            SortingRule.Level => UIService.GetParcelLevelText(unit.Level),
            SortingRule.ExSkillLevel => UIService.GetParcelLevelText(unit.ExSkillLevel),
            SortingRule.School => UIService.GetSchoolNameInCollection(unit.School),
            _ => "",
        };
    }
}

/// <summary>A garage to look at.</summary>
internal static class SampleVehicles
{
    public static List<TSSObject> Fill()
    {
        var garage = SampleAccount.Fill().TSSInventory;
        // Only an empty sample garage is filled, with the last vehicle row of the data. If there
        // are no rows either, the pattern doesn't match and the result is an empty list.
        if (garage.Count == 0 && DataManager.Need<CharacterData>().GetVehiclesData() is [.., var vehicle])
        {
            var record = CharacterDBFactory.CreateTSS(vehicle.Id);
            record.ServerId = 7001;
            garage.Sync([record], true);
        }
        return [.. garage.All];
    }
}
