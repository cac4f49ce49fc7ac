/*
 * Shows a parcel by switching on the inner card that fits its type and handing it the data.
 * UIParcelCard chooses among three cards. UIRecipeItemCard chooses between two, then compares what
 * the account owns with what is needed. UICharacterThumbnail sets only a character's picture.
 */
namespace Zorv.Ui;

/// <summary>Any parcel on the full card of its kind.</summary>
public sealed class UIParcelCard : Behaviour
{
    [Bind] public UICharacterCard characterCard = null!;
    [Bind] public UIEquipmentCard equipmentCard = null!;
    [Bind] public UINonEquipmentCard itemCard = null!;
    [Bind(Optional = true)] public SceneObject? SelectedIndicator;

    private bool isSelected;

    public bool SelectedAsIngredient
    {
        get => isSelected;
        set
        {
            // The value is kept even when no indicator is bound.
            isSelected = value;
            if (SelectedIndicator != null)
                SelectedIndicator.SetActive(value);
        }
    }

    public void SetData(ParcelInfo parcelInfo, RewardTag rewardTag)
    {
        var (type, id) = (parcelInfo.Key.Type, parcelInfo.Key.Id);
        // Exactly one card is active: TSS shares the character card and is drawn there as a
        // character, equipment has its own, and the rest, such as furniture, goes to the item
        // card.
        var (isCharacter, isEquipment) = (type is ParcelType.Character or ParcelType.TSS, type == ParcelType.Equipment);
        characterCard.SceneObject.SetActive(isCharacter);
        equipmentCard.SceneObject.SetActive(isEquipment);
        itemCard.SceneObject.SetActive(!isCharacter && !isEquipment);
        if (isCharacter)
            characterCard.SetUI(ParcelType.Character, id, -1, false, rewardTag);
        else if (isEquipment)
            equipmentCard.SetUI(id, parcelInfo.MultipliedAmount, rewardTag);
        else
            itemCard.SetUI(type, id, parcelInfo.MultipliedAmount, rewardTag, false);
    }
}

/// <summary>One ingredient: how many there are, and how many it takes.</summary>
public sealed class UIRecipeItemCard : Behaviour
{
    [Bind] public UINonEquipmentCard nonEquipmentCard = null!;
    [Bind] public UIEquipmentCard equipmentCard = null!;
    [Bind] public Label amountLebel = null!;

    private bool isEnoughItem;

    /// <summary>
    /// A hidden card answers false, even if its last SetData found enough.
    /// </summary>
    public bool IsEnoughItem => isEnoughItem && SceneObject.ActiveSelf;

    public void SetData(ParcelInfo info)
    {
        SceneObject.SetActive(true);
        var id = info.Key.Id;
        // Stays 0 for types other than equipment and items, so a need of 1 or more of those counts
        // as not met.
        var owned = 0L;
        if (info.Key.Type is ParcelType.Equipment or ParcelType.Item)
        {
            var isEquipment = info.Key.Type == ParcelType.Equipment;
            nonEquipmentCard.SceneObject.SetActive(!isEquipment);
            equipmentCard.SceneObject.SetActive(isEquipment);
            // The amount is passed as 0, which leaves the item card's own count blank; amountLebel
            // below tells owned and needed instead.
            if (isEquipment)
                equipmentCard.SetUI(id, 0, RewardTag.Default);
            else
                nonEquipmentCard.SetUI(ParcelType.Item, id, 0, RewardTag.Default, false);
            // Only a tooltip with a visible shortcut is told the needed amount.
            if ((isEquipment ? equipmentCard.TooltipButton : nonEquipmentCard.TooltipButton) is { IsShortcutVisible: true } tooltip)
                tooltip.TargetCount = info.Amount;
            // The base type lets one variable take either inventory's result. Null means that none
            // is owned and becomes 0 below.
            AssetObjectBase? own = isEquipment ? ZorvAccount.Instance.EquipmentInventory.FindEquipment(id, false)
                : ZorvAccount.Instance.ItemInventory.FindItem(id);
            owned = own?.StackCount ?? 0;
        }
        // Owning exactly the needed amount is enough: 5 of 5 passes, 3 of 5 doesn't.
        isEnoughItem = owned >= info.Amount;
        amountLebel.Text = UIService.SetStackCountMaterialApplyTextColor(owned, info.Amount);
    }
}

public sealed class UICharacterThumbnail : Behaviour
{
    private Picture? thumbnail;

    /// <summary>
    /// The field goes in by reference, so the helper can store what it finds there.
    /// </summary>
    public Picture? Thumbnail => UIService.GetComponentInChildren(this, ref thumbnail, "Texture");

    public void SetData(long characterId) =>
        UIService.SetCharacterCollectionTexture(Thumbnail, DataManager.Need<CharacterData>()
            .GetCharacterData(characterId).CollectionTexturePath);

    /// <summary>
    /// Passes the table id, not the server id, because the picture path is looked up in the
    /// character table.
    /// </summary>
    public void SetData(CharacterObject character) => SetData(character.UniqueId);
}
