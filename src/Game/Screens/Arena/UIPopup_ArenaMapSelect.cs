/*
 * Lets the player pick the ground for her defence from the grounds that her rank opens. The map
 * table is folded into pages by terrain, each with one element per ground group, and the views
 * draw those shared objects. A click marks its element and reports it to the popup, which unmarks
 * the old one and redraws the pages. The choice is passed to the formation popup only when this
 * one is left.
 */
namespace Zorv.Screens;

/// <summary>A kind of ground, with the places to fight there.</summary>
public sealed class ArenaMapContentObject(long terrainType, string mapImagePath, string terrainNameKey)
{
    public long TerrainType => terrainType;

    public string MapImagePath => mapImagePath;

    public string TerrainNameKey => terrainNameKey;

    public List<ArenaMapElement> Elements { get; } = [];
}

/// <summary>One ground. Its rows may differ by the ranks that they serve.</summary>
public sealed class ArenaMapElement(long terrainType, long groundGroupId, string mapNameKey)
{
    private readonly List<(long Start, long End, long Ground)> ranges = [];

    public long TerrainType => terrainType;

    public long GroundGroupId => groundGroupId;

    public string MapNameKey => mapNameKey;

    public bool IsSelected { get; set; }

    private static long PlayerRank => ZorvAccount.Instance.ArenaObject.Rank;

    public void SetGroundRank(long startRank, long endRank, long groundId) => ranges.Add((startRank, endRank, groundId));

    /// <summary>
    /// The whole span over all rows: 1–100 and 101–500 give 1 to 500. Without rows the start is the
    /// largest number and the end the smallest, so such an element counts as locked.
    /// </summary>
    public long StartRank => ranges.Select(static range => range.Start).DefaultIfEmpty(long.MaxValue).Min();

    public long EndRank => ranges.Select(static range => range.End).DefaultIfEmpty(long.MinValue).Max();

    /// <summary>
    /// Both ends belong to the span: with 1 to 500, rank 500 is open and 501 is locked. Rank is
    /// read anew at each call, not kept from the time of loading.
    /// </summary>
    public bool IsLocked => PlayerRank < StartRank || PlayerRank > EndRank;

    /// <summary>-1 where the player's rank has no row.</summary>
    public long MapId =>
        DataManager.Need<ArenaData>().TryGetArenaMapExcel(terrainType, groundGroupId, PlayerRank, out var row) ? row.UniqueId : -1;
}

/// <summary>On which ground the player's team defends itself.</summary>
public sealed class UIPopup_ArenaMapSelect : UIBase
{
    [Bind] public ArenaMapList scrollView = null!;
    [Bind] public ZorvButton confirmButton = null!;

    private ArenaMapElement? currentMap;
    private long currentMapId;

    public List<ArenaMapContentObject> MapContents { get; private set; } = [];

    protected override void OnCreate()
    {
        base.OnCreate();
        confirmButton.onClick.Add(OnBack);
    }

    public void SetData(long mapId, long rank)
    {
        currentMapId = mapId;
        LoadArenaMapTable();
    }

    private void LoadArenaMapTable()
    {
        // Everything is built anew, so no selection mark survives from an earlier opening.
        MapContents = [];
        currentMap = null;
        foreach (var row in DataManager.Need<ArenaData>().GetArenaMapTable())
        {
            // Pages are found by terrain and elements by ground group. The first row of each gives
            // the picture and the names; later rows of the same group only add their rank range.
            var page = MapContents.Find(page => page.TerrainType == row.TerrainType);
            if (page == null)
                MapContents.Add(page = new(row.TerrainType, row.ImagePath, row.TerrainTypeLocalizeKey));
            var element = page.Elements.Find(element => element.GroundGroupId == row.GroundGroupId);
            if (element == null)
                page.Elements.Add(element = new(row.TerrainType, row.GroundGroupId, row.GroundGroupNameLocalizeKey));
            element.SetGroundRank(row.StartRank, row.EndRank, row.GroundId);
            // MapId is the row for the player's present rank. If she has moved to a rank that
            // another row of the same ground serves, the old id no longer matches here.
            if (element.MapId == currentMapId)
                currentMap = element;
        }
        // With no match, or with a match that is locked, the first open ground is selected. If
        // none is open the selection stays null, and leaving changes nothing.
        if (currentMap is not { IsLocked: false })
            currentMap = MapContents.SelectMany(static page => page.Elements).FirstOrDefault(static element => !element.IsLocked);
        currentMap?.IsSelected = true;
        scrollView.ClearItems();
        scrollView.AddItems(MapContents);
        scrollView.ResetScroll();
    }

    /// <summary>The element has marked itself.</summary>
    public void ChangeMap(ArenaMapElement element)
    {
        // The old mark has to go before the new element is stored. Passing in the current element
        // would wipe its own mark, which is why OnClickSelect ignores one that is already
        // selected.
        currentMap?.IsSelected = false;
        currentMap = element;
        // The old and the new ground may lie on different pages, so all of the list's pages are
        // redrawn, not just the clicked one.
        foreach (var page in scrollView.UIElements.OfType<UIArenaMapContent>())
            page.RefreshElements();
    }

    /// <summary>Also by the back key. Without an open ground the old one stays.</summary>
    public override void OnBack()
    {
        // The ground is handed over only if it has a row for this rank and differs from the one
        // that came in: coming with 3 and leaving with 3 sends nothing, leaving with 4 calls
        // ChangeMap(4).
        if (currentMap is { MapId: not -1 and var chosen } && chosen != currentMapId)
            UIManager.Instance.GetOpened<UIPopup_ArenaFormation>()?.ChangeMap(chosen);
        base.OnBack();
    }

    public override void Sample()
    {
        ArenaSamples.Fill();
        SetData(1, ZorvAccount.Instance.ArenaObject.Rank);
    }
}

public sealed class ArenaMapList : ScrollViewController<ArenaMapContentObject>;

/// <summary>The page of one kind of ground.</summary>
public sealed class UIArenaMapContent : ScrollViewElement<ArenaMapContentObject>
{
    [Bind] public Picture mapTexture = null!;
    [Bind] public Label nameLabel = null!;
    [Bind] public UIArenaMapElement[] elements = [];

    private ArenaMapContentObject? contentObject;

    public override void SetData(ArenaMapContentObject page)
    {
        contentObject = page;
        UIService.SetArenaMapTexture(mapTexture, page.MapImagePath);
        nameLabel.Text = ScreenLooks.Localize(page.TerrainNameKey);
        RefreshElements();
    }

    public void RefreshElements()
    {
        // The page has a fixed set of buttons. With four buttons and two grounds the last two are
        // hidden, and without a page all are.
        for (var i = 0; i < elements.Length; i++)
        {
            var element = contentObject?.Elements.ElementAtOrDefault(i);
            elements[i].SceneObject.SetActive(element != null);
            if (element != null)
                elements[i].SetData(element);
        }
    }
}

/// <summary>The button of one ground.</summary>
public sealed class UIArenaMapElement : Behaviour
{
    [Bind] public SceneObject selectObject = null!, readyObject = null!, lockObject = null!;
    [Bind] public ZorvButton selectButton = null!, lockButton = null!;
    [Bind] public Label[] mapNameLabels = [];

    private ArenaMapElement? element;

    protected override void OnCreate()
    {
        selectButton.onClick.Add(OnClickSelect);
        lockButton.onClick.Add(OnClickLocked);
    }

    public void SetData(ArenaMapElement element)
    {
        this.element = element;
        foreach (var label in mapNameLabels)
            label.Text = ScreenLooks.Localize(element.MapNameKey);
        // Exactly one of the three objects is on. A lock goes before the selection, so a locked
        // ground never looks selected.
        selectObject.SetActive(element is { IsSelected: true, IsLocked: false });
        readyObject.SetActive(element is { IsSelected: false, IsLocked: false });
        lockObject.SetActive(element.IsLocked);
    }

    private void OnClickSelect()
    {
        if (element is not { IsLocked: false, IsSelected: false })
            return;
        // The mark is set before the call because ChangeMap redraws the buttons from it.
        element.IsSelected = true;
        GetComponentInParent<UIPopup_ArenaMapSelect>()?.ChangeMap(element);
    }

    private void OnClickLocked()
    {
        // The message names the end of the span, so a ground with rows 1–100 and 101–500 gives
        // 500.
        if (element is ArenaMapElement locked)
            UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
                popup.Initialize(ScreenLooks.Localize("Arena_Map_TouchLockedMap", locked.EndRank), null));
    }
}
