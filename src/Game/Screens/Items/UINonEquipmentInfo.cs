/*
 * Describes a single item in a panel that other screens embed. SetData shows an owned item with
 * rarity, tier, number and expiry, while SetUI shows any parcel from its key and hides those
 * details. Both paths write the texts through Describe and settle the expiry label through
 * ShowExpiry, so neither keeps those from the item before. Labels and icons other than ItemImage
 * are optional, and a layout may leave them out.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>Tells what one item is.</summary>
public sealed class UINonEquipmentInfo : Behaviour
{
    [Bind(Optional = true)] public Label? NameText, TierText, DescText, StackCountText, ExpirationDateTime;
    [Bind(Optional = true)] public Sprite? RarityIcon;
    [Bind(Optional = true)] public ScrollView? DescScroll;
    [Bind] public Picture ItemImage = null!;

    /// <summary>What is no longer owned hides the panel.</summary>
    public void SetData(long uid) => SetData(uid == 0 ? null : ZorvAccount.Instance.ItemInventory.Find(uid));

    /// <summary>
    /// Null switches the whole panel off and leaves its old texts in place, unseen until the next
    /// call overwrites them.
    /// </summary>
    public void SetData(ItemObject? item)
    {
        SceneObject.SetActive(item != null);
        if (item == null)
            return;
        // Needed because an earlier SetUI on the same panel may have hidden these details.
        ShowDetails(true);
        Describe(item.Name, item.Description);
        UIService.SetCardRarityIconSprite(RarityIcon, item.Rarity);
        Utility.SetText(TierText, UIService.GetParcelTierText(item.Tier));
        Utility.SetText(StackCountText, string.Create(CultureInfo.InvariantCulture, $"x{item.StackCount}"));
        UIService.SetItemParcelTexture(ItemImage, item.TextureDir);
        // An end date that counts as endless is treated like none, so the label is hidden.
        ShowExpiry(item.HasExpirationDateTime && !UIService.IsEndless(item.ExpirationDateTime) ? item.ExpirationDateTime : null);
    }

    /// <summary>Of anything, owned or not.</summary>
    public void SetUI(ParcelKeyPair parcel)
    {
        SceneObject.SetActive(true);
        ShowDetails(false);
        var texts = DataManager.Need<LocalizeEtcData>();
        Describe(texts.GetName(parcel.Type, parcel.Id), texts.GetDescription(parcel.Type, parcel.Id));
        ShowExpiry(null);
        // The picture is set only for a parcel of type Item that has a row in the table.
        if (parcel.Type == ParcelType.Item && DataManager.Need<ItemData>().TryGetData(parcel.Id, out var row))
            UIService.SetItemParcelTexture(ItemImage, row.Icon);
    }

    private void ShowDetails(bool isShown)
    {
        Utility.SetActive(RarityIcon, isShown);
        Utility.SetActive(TierText, isShown);
        Utility.SetActive(StackCountText, isShown);
    }

    private void Describe(string name, string description)
    {
        Utility.SetText(NameText, name);
        Utility.SetText(DescText, description);
        // Otherwise a new description would open at the point to which the last one was scrolled.
        if (DescScroll != null)
            DescScroll.ResetPosition();
    }

    private void ShowExpiry(DateTime? end)
    {
        Utility.SetActive(ExpirationDateTime, end != null);
        if (end is DateTime date)
            Utility.SetText(ExpirationDateTime,
                ScreenLooks.Localize("UI_Item_ExpirationDate", date.ToString("yyyy. MM. dd HH:mm", CultureInfo.InvariantCulture)));
    }
}
