/*
 * Lets the player pick a vehicle from a strip or a grid, with its model and words beside it.
 * OpenTSSSelect hands over the team and the place before the lists load, and both lists build
 * their data from that place through TSSPlace. A click on a card arrives as a message and leads to
 * Choose, which stores the server id, refreshes the view and sends a second message, by which both
 * lists mark the card. The buttons close the screen with the choice still in curSelected, and
 * OnClosed clears it.
 */
namespace Zorv.Screens;

/// <summary>Chooses a vehicle, for a place of a formation or only to look at it.</summary>
public sealed class UITSSInventory : UIAssetObjectInventory<TSSObject>
{
    [Bind(Optional = true)] public UITSSInfo? TSSInfo, FormationInfo;
    [Bind(Optional = true)] public ZorvButton? SelectButton, ReleaseButton;
    [Bind(Optional = true)] public ModelStage? ModelObject;
    [Bind(Optional = true)] public SceneObject[] ItemHasIndicatorObject = [];

    /// <summary>
    /// Null when the screen is only for looking; then the lists leave nobody out and neither button
    /// is offered by a choice.
    /// </summary>
    private TSSPlace? place;

    /// <summary>The team that asked.</summary>
    public UIEchelonInfo? uiEchelonInfo { get; private set; }

    /// <summary>
    /// The server id of the choice, or 0 for none. OnClosed sets it back to 0, so it has to be read
    /// before that.
    /// </summary>
    public long CurSelectId => curSelected;

    private static TSSInventoryObject Garage => ZorvAccount.Instance.TSSInventory;

    /// <summary>`exceptList` names the vehicles that stand elsewhere; all ids are server ids.</summary>
    public static void OpenTSSSelect(UIEchelonInfo? ui, long characterInSlot, List<long> exceptList) =>
        UIManager.Instance.OpenAsync<UITSSInventory>(screen =>
            (screen.uiEchelonInfo, screen.place) = (ui, new(characterInSlot, exceptList)));

    protected override void OnCreate()
    {
        base.OnCreate();
        // The message calls it UniqueId, but here it carries a server id, as Choose looks it up in
        // the garage by that.
        this.Hear<ClickTSSCardMessage>(told => Choose(told.UniqueId));
        if (SelectButton != null)
            SelectButton.onClick.Add(OnClickSelect);
        // Both buttons do the same and only close the screen. What differs is the chosen id: with
        // release it is the vehicle that already stands in the place.
        if (ReleaseButton != null)
            ReleaseButton.onClick.Add(OnClickSelect);
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        Utility.SetActive(FormationInfo, place != null && curSelected != 0);
    }

    public override void OnClosed()
    {
        base.OnClosed();
        // Cleared so that the next opening without a place doesn't inherit the exceptions of this
        // one.
        place = null;
        curSelected = 0;
    }

    public override void SetData(long selected)
    {
        curSelected = selected;
        // Both lists get the place before they load, because their GetDataList reads it.
        if (GridOpen is UITSSList_2D grid)
            grid.Place = place;
        if (GridClosed is not UITSSList_1D strip)
            return;
        strip.Place = place;
        // The choice waits for the cards: only when they are loaded can the strip select one and
        // say which it was.
        strip.LoadUnit(() =>
        {
            strip.SetData(curSelected);
            ShowChoice(strip.CurSelected.FirstOrDefault());
        });
    }

    private void ShowChoice(long serverId)
    {
        // FirstOrDefault gives 0 for an empty selection, so 0 stands for no vehicle.
        var hasAny = serverId != 0;
        Utility.SetActive(ItemEmptyIndicator, !hasAny);
        foreach (var part in ItemHasIndicatorObject)
            part.SetActive(hasAny);
        if (hasAny)
        {
            Choose(serverId);
            return;
        }
        curSelected = 0;
        if (ModelObject != null)
            ModelObject.Clear();
        // Runs after curSelected is 0, so that the garage is asked for no vehicle and the panel
        // can hide.
        ShowInfo();
        Utility.SetActive(SelectButton, false);
        Utility.SetActive(ReleaseButton, false);
    }

    private void Choose(long serverId)
    {
        curSelected = serverId;
        // The stage takes its offset from the data row, so a vehicle without one leaves the model
        // as it was.
        if (ModelObject != null && Garage.Find(serverId) is { HasRow: true } vehicle)
            UITSSInfo.ShowSelectModel(vehicle, ModelObject);
        ShowInfo();
        if (GridOpen is { IsOpen: true } grid)
            grid.Close();
        // Tells both lists, so the strip marks a card that was picked in the grid. Choose listens
        // only to the click message, so this one doesn't call it again.
        MessagingSystem.Instance.TriggerMessage(new TSSCardSelectedMessage(serverId, true));
        if (place == null)
            return;
        // Exactly one button shows. If vehicle 12 stands in the place, choosing 12 offers release
        // and choosing 15 offers select. Without a place the method has ended above.
        Utility.SetActive(SelectButton, serverId != place.CharacterInSlot);
        Utility.SetActive(ReleaseButton, serverId == place.CharacterInSlot);
    }

    private void ShowInfo()
    {
        if (TSSInfo != null)
            TSSInfo.SetData(Garage.Find(curSelected));
    }

    private void OnClickSelect()
    {
        // With nothing chosen the click is ignored and the screen stays.
        if (curSelected != 0)
            UIManager.Instance.OnBack(this);
    }

    protected override void OnClickSortingOrderCallback()
    {
        // The order is kept in the garage rather than on this screen, so it is turned there before
        // the base goes on.
        Garage.ToggleOrder();
        base.OnClickSortingOrderCallback();
    }
}

/// <summary>The place of a formation that a vehicle is chosen for.</summary>
public sealed record TSSPlace(long CharacterInSlot, List<long> ExceptList)
{
    /// <summary>Without a place, all that the player owns. The vehicle that stands there now comes first.</summary>
    public static List<TSSObject> GetDataList(TSSPlace? place)
    {
        var vehicles = ZorvAccount.Instance.TSSInventory.GetList(true, true);
        if (place == null)
            return vehicles;
        vehicles.RemoveAll(vehicle => place.ExceptList.Contains(vehicle.ServerId));
        // True sorts before false, and the sort is stable, so the others keep their order: 7, 9,
        // 12 with 9 in the place become 9, 7, 12. A vehicle in ExceptList is already gone, even if
        // it stands in the place.
        return [.. vehicles.OrderByDescending(vehicle => vehicle.ServerId == place.CharacterInSlot)];
    }

    /// <summary>Beside those that are listed stands how many there are in the game.</summary>
    public static string CountText(int count) =>
        $"{count}/{DataManager.Need<CharacterData>().GetVehiclesData().Count(static row => row.ProductionStep == ProductionStep.Release)}";
}

/// <summary>The player's vehicles in one row.</summary>
public sealed class UITSSList_1D : UIAssetObjectList_1D<TSSObject>
{
    public TSSPlace? Place { get; set; }

    protected override void OnCreate()
    {
        base.OnCreate();
        this.Hear<TSSCardSelectedMessage>(told => CardSelection.Follow(CurSelected, IsMultiSelectable, told.UniqueId, told.Selected));
    }

    protected override List<TSSObject> GetDataList() => TSSPlace.GetDataList(Place);

    protected override void ShowCount(int count) => Utility.SetText(CardCountText, TSSPlace.CountText(count));
}

/// <summary>The player's vehicles in a grid.</summary>
public sealed class UITSSList_2D : UIAssetObjectList_2D<TSSObject>
{
    public TSSPlace? Place { get; set; }

    protected override void OnCreate()
    {
        base.OnCreate();
        this.Hear<TSSCardSelectedMessage>(told =>
        {
            // Follows the mark first and draws after, so that SetUI already sees the new
            // selection.
            CardSelection.Follow(CurSelected, IsMultiSelectable, told.UniqueId, told.Selected);
            SetUI();
        });
    }

    protected override List<TSSObject> GetDataList() => TSSPlace.GetDataList(Place);

    protected override void ShowCount(int count) => Utility.SetText(CardCountText, TSSPlace.CountText(count));
}
