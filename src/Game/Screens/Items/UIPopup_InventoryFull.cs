/*
 * Lists the parcels for which there was no room and offers the way to a bag. Initialize fills the
 * list and then names the button after ShortcutType, which is worked out from the listed parcels
 * each time it is read. OnClickConfirm asks the same property which screen to open, so the label
 * and the action agree. Each parcel is drawn by an InventoryFullScrollElement with the card that
 * suits its type.
 */
namespace Zorv.Screens;

/// <summary>Lists what found no room, and leads to the bag that is full.</summary>
public sealed class UIPopup_InventoryFull : UIBase
{
    [Bind] public ZorvButton confirmButton = null!;
    [Bind] public Label messageLabel = null!;
    [Bind] public InventoryFullScrollController _scrollController = null!;

    private string usualMessage = "";
    private Action? onClickConfirm;

    protected override void OnCreate()
    {
        base.OnCreate();
        // Kept from the layout as the message for calls that bring no key of their own.
        usualMessage = messageLabel.Key;
        confirmButton.onClick.Add(OnClickConfirm);
    }

    public void Initialize(IEnumerable<ParcelInfo> parcels, Action? onClickConfirm, string? messageKey)
    {
        this.onClickConfirm = onClickConfirm;
        messageLabel.Text = ScreenLooks.Localize(string.IsNullOrEmpty(messageKey) ? usualMessage : messageKey);
        _scrollController.ClearItems();
        _scrollController.AddItems(parcels);
        _scrollController.ResetScroll();
        // Must come after AddItems: on the emptied list ShortcutType would find neither kind.
        confirmButton.SetButtonLabel(
            ScreenLooks.Localize(_scrollController.ShortcutType == ParcelType.None ? "BUTTON_OK" : "POPUP_COMMON_BUTTON_GO"));
    }

    private void OnClickConfirm()
    {
        // Comes before a bag is opened, so that the clearing is not asked for after the new
        // screen.
        UIManager.Instance.ClearNonStackedUI(null);
        if (_scrollController.ShortcutType == ParcelType.Equipment)
            UIManager.Instance.OpenAsync<UIEquipmentInventory>();
        else if (_scrollController.ShortcutType == ParcelType.Item)
            UIManager.Instance.OpenAsync<UINonEquipmentInventory>();
        // Called in each case, also when no bag is opened.
        onClickConfirm?.Invoke();
    }

    public override void Sample()
    {
        SampleAccount.Fill();
        Initialize([new(ParcelType.Item, 10, 3), new(ParcelType.Item, 100, 1), new(ParcelType.Equipment, 1000, 1)], null, null);
    }
}

/// <summary>
/// Items are looked for before equipment, so a list with both, like the one in Sample, leads to
/// UINonEquipmentInventory. With neither, Array.Find gives the default value, which the popup
/// compares with None.
/// </summary>
public sealed class InventoryFullScrollController : ScrollViewController<ParcelInfo>
{
    /// <summary>Which bag to look at.</summary>
    public ParcelType ShortcutType =>
        Array.Find([ParcelType.Item, ParcelType.Equipment], type => Items.Exists(parcel => parcel.Key.Type == type));
}

public sealed class InventoryFullScrollElement : ScrollViewElement<ParcelInfo>
{
    [Bind] public UIEquipmentCard equipmentCard = null!;
    [Bind] public UINonEquipmentCard nonEquipmentCard = null!;
    [Bind] public Label nameLabel = null!;

    public override void SetData(ParcelInfo parcel)
    {
        var (type, id) = (parcel.Key.Type, parcel.Key.Id);
        nameLabel.Text = DataManager.Need<LocalizeEtcData>().GetName(parcel);
        // A type that is neither in this list nor equipment shows its name without a card.
        var isItem = type is ParcelType.Currency or ParcelType.Item or ParcelType.MemoryLobby or ParcelType.Furniture
            or ParcelType.LocationExp;
        // Both cards are switched on each call, so an element given another type does not keep its
        // former card.
        nonEquipmentCard.SceneObject.SetActive(isItem);
        equipmentCard.SceneObject.SetActive(type == ParcelType.Equipment);
        if (isItem)
            nonEquipmentCard.SetUI(type, id, 0, RewardTag.Default, false);
        else if (type == ParcelType.Equipment)
            equipmentCard.SetUI(id, 0, RewardTag.Default);
    }
}
