/*
 * Draws an asset or a bare parcel on a card with picture, frame, caption, reward tag, expiration
 * timer and tooltip. UIThingCard does the shared work: SetData stores the item, then either
 * empties the card or turns the item into a ParcelInfo for Show. Subclasses supply the parcel type
 * and the caption. The row classes below bind the list bases to an asset type.
 */
namespace Zorv.Ui;

/// <summary>A card with a picture, its frame and one line of text.</summary>
public abstract class UIThingCard<T> : UIAssetCard<T> where T : AssetObjectBase
{
    [Bind] public Picture picture = null!;
    [Bind(Optional = true)] public Sprite? frame;
    [Bind(Optional = true)] public Label? LevelText;

    /// <summary>
    /// Kept apart from the indicator, so the choice is remembered even on a card that has none.
    /// </summary>
    private bool isSelected;

    public T? Item { get; private set; }

    public override bool Selected
    {
        get => isSelected;
        set
        {
            isSelected = value;
            if (SelectedIndicator != null)
                SelectedIndicator.SetActive(value);
        }
    }

    /// <summary>
    /// Together with the item's UniqueId it forms the key for the texture, tag, timer and tooltip,
    /// so it must fit T.
    /// </summary>
    protected abstract ParcelType ParcelType { get; }

    protected abstract string Caption(T item);

    public override void SetData(T? item, bool isMultiSelect, RewardTag rewardTag)
    {
        (Item, isMultiSelectable) = (item, isMultiSelect);
        // Item is already stored by now, so after an empty call it is null too.
        if (item == null)
            SetEmpty();
        else
            Show(new ParcelInfo(ParcelType, item.UniqueId, item.StackCount), Caption(item), rewardTag);
    }

    /// <summary>
    /// Works from the parcel alone and leaves Item as it was, which lets SetUI show things that
    /// have no item object.
    /// </summary>
    protected void Show(ParcelInfo parcel, string caption, RewardTag rewardTag)
    {
        // A card may have been empty or disabled before, so those looks are put away before the
        // normal one comes up.
        foreach (var look in new[] { UIItemEmpty, UIItemDisable })
            if (look != null)
                look.SetActive(false);
        if (UIItemNormal != null)
            UIItemNormal.SetActive(true);
        UIService.SetParcelTexture(picture, frame, parcel, out _);
        if (LevelText != null)
            LevelText.Text = caption;
        if (ParcelRewardTag != null)
            ParcelRewardTag.Refresh(rewardTag, parcel.Key.Type, parcel.Key.Id);
        SetExpirationTimer(parcel.Key.Type, parcel.Key.Id, rewardTag);
        if (GetComponent<TooltipButton>() is { } tooltip)
            tooltip.ParcelKey = parcel.Key;
    }

    /// <summary>
    /// One still gets its "x1"; zero and negative counts leave the text blank.
    /// </summary>
    protected static string Times(long count) => count >= 1 ? $"x{count}" : "";
}

public sealed class UINonEquipmentCard : UIThingCard<ItemObject>
{
    protected override ParcelType ParcelType => ParcelType.Item;

    protected override string Caption(ItemObject item) => Times(item.StackCount);

    public void SetUI(ParcelType type, long parcelId, long amount, RewardTag rewardTag, bool ownedParcel) => Show(new ParcelInfo(type, parcelId, amount), Times(amount), rewardTag);
}

/// <summary>
/// From here on only the asset type and the base, 1D or 2D, differ between the classes.
/// </summary>
public sealed class UICharacterCard_1DUnit : UIAssetCard_1DUnit<CharacterObject>;

public sealed class UICharacterCard_2DUnit : UIAssetCard_2DUnit<CharacterObject>;

public sealed class UILobbyCharacterSelectCard_2DUnit : UIAssetCard_2DUnit<CharacterObject>;

public sealed class UIEquipmentCard_1DUnit : UIAssetCard_1DUnit<EquipmentObject>;

public sealed class UIEquipmentCard_2DUnit : UIAssetCard_2DUnit<EquipmentObject>;

public sealed class UINonEquipmentCard_1DUnit : UIAssetCard_1DUnit<ItemObject>;

public sealed class UINonEquipmentCard_2DUnit : UIAssetCard_2DUnit<ItemObject>;

public sealed class UIFurnitureCard_2DUnit : UIAssetCard_2DUnit<FurnitureObject>;

public sealed class UITSSCard_1DUnit : UIAssetCard_1DUnit<TSSObject>;

public sealed class UITSSCard_2DUnit : UIAssetCard_2DUnit<TSSObject>;
