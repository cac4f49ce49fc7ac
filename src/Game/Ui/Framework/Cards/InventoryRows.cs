/*
 * Arranges inventory entries in rows of equal width and shows them on item widgets.
 * InventoryScrollInfo.Rows cuts the flat sequence, UIInventoryListItem hands the entries of a row
 * to its widgets, and UIInventoryItem fills the cards found on its own object. A tap sends the
 * same entry object back to the inventory screen that belongs to the card.
 */
namespace Zorv.Ui;

/// <summary>One place of an inventory. Without an asset, `UniqueId` tells what could lie there.</summary>
public sealed class InventoryScrollItemInfo
{
    public AssetObjectBase? AssetObject;
    public bool IsSelect;
    public long UniqueId;

    public InventoryScrollItemInfo()
    {
    }

    public InventoryScrollItemInfo(AssetObjectBase? asset, bool isSelect, long uniqueId)
    {
        AssetObject = asset;
        IsSelect = isSelect;
        UniqueId = uniqueId;
    }
}

/// <summary>One row; null is an empty place.</summary>
public sealed class InventoryScrollInfo
{
    /// <summary>
    /// Rows makes it as long as the column count: 7 entries in 3 columns give rows of 3, 3 and 1,
    /// the last with two nulls behind its entry.
    /// </summary>
    public InventoryScrollItemInfo?[] InventoryItems = [];

    public InventoryScrollInfo()
    {
    }

    public InventoryScrollInfo(int itemCount) => InventoryItems = new InventoryScrollItemInfo?[itemCount];

    /// <summary>The last row keeps free places.</summary>
    public static IEnumerable<InventoryScrollInfo> Rows(IEnumerable<InventoryScrollItemInfo> entries, int columnCount) =>
        entries.Chunk(columnCount).Select(row => new InventoryScrollInfo
        {
            InventoryItems = [.. row, .. new InventoryScrollItemInfo?[columnCount - row.Length]]
        });
}

public sealed class InventoryScrollViewController : ScrollViewController<InventoryScrollInfo>;

public sealed class UIInventoryListItem : ScrollViewElement<InventoryScrollInfo>
{
    [Bind] public UIInventoryItem[] Items = [];

    public override void SetData(InventoryScrollInfo row)
    {
        // Bounded by the shorter of the two, so a row wider than the template shows only what
        // fits.
        for (var i = 0; i < row.InventoryItems.Length && i < Items.Length; i++)
        {
            // Set both ways, so a widget that was hidden for an empty place comes back when it
            // gets an entry.
            Items[i].SceneObject.SetActive(row.InventoryItems[i] != null);
            if (row.InventoryItems[i] is InventoryScrollItemInfo entry)
                Items[i].SetData(entry);
        }
    }
}

/// <summary>Shows a place on whichever card stands beside it, and tells its inventory of a tap.</summary>
public sealed class UIInventoryItem : Behaviour, ITouchHandler
{
    private UIEquipmentCard? equipmentCard;
    private UINonEquipmentCard? noneEquipmentCard;
    private UIExpendables? expendables;
    private UITrophyCollectionItem? trophyCollectionItem;
    /// <summary>
    /// Holds the entry for whichever card is present, not just equipment. It is null until SetData,
    /// and a tap does nothing before that.
    /// </summary>
    private InventoryScrollItemInfo? equipmentInfo;

    protected override void OnCreate()
    {
        // Cards that aren't there stay null, and these nulls steer both SetData and OnClick.
        equipmentCard = GetComponent<UIEquipmentCard>();
        noneEquipmentCard = GetComponent<UINonEquipmentCard>();
        expendables = GetComponent<UIExpendables>();
        trophyCollectionItem = GetComponent<UITrophyCollectionItem>();
        // A tap chooses here; the inventory itself tells what the thing is.
        GetComponent<TooltipButton>()?.Enabled = false;
    }

    public void SetData(InventoryScrollItemInfo entry)
    {
        equipmentInfo = entry;
        var asset = entry.AssetObject;
        if (equipmentCard != null)
        {
            // An asset of another kind becomes null in the cast, which the card treats like an
            // empty place.
            equipmentCard.SetData(asset as EquipmentObject, false, RewardTag.Default);
            equipmentCard.Selected = entry.IsSelect;
        }
        if (noneEquipmentCard != null)
        {
            noneEquipmentCard.SetData(asset as ItemObject, false, RewardTag.Default);
            noneEquipmentCard.Selected = entry.IsSelect;
        }
        if (expendables != null)
        {
            // Without an asset the type falls back to Item and the id comes from the entry, so a
            // place with UniqueId 500 asks for item 500.
            var type = asset switch
            {
                EquipmentObject => ParcelType.Equipment,
                FurnitureObject => ParcelType.Furniture,
                _ => ParcelType.Item
            };
            expendables.SetData(asset, new ParcelKeyPair(type, asset?.UniqueId ?? entry.UniqueId), null);
        }
        if (trophyCollectionItem != null)
            trophyCollectionItem.SetData(entry.UniqueId, entry.IsSelect);
    }

    public void OnClick()
    {
        if (equipmentInfo is not InventoryScrollItemInfo chosen)
            return;
        // The card decides which inventory hears of the tap. With only expendables, none does, and
        // an inventory that UIManager doesn't return is skipped.
        if (equipmentCard != null)
            UIManager.Instance.Get<UIEquipmentInventory>()?.OnClickItem(chosen);
        if (noneEquipmentCard != null)
            UIManager.Instance.Get<UINonEquipmentInventory>()?.OnClickItem(chosen);
        if (trophyCollectionItem != null)
            UIManager.Instance.Get<UITrophyCollection>()?.OnClickItem(chosen);
    }
}
