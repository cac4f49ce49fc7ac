/*
 * Draws an item, a reward or a price on a card, and keeps cards and lists agreed on which owned
 * item is chosen. SetData binds an owned item: it draws through SetUI, then marks the card as the
 * player's own. SetUI called alone shows a parcel that doesn't answer clicks. A click runs the
 * callback and sends a message with the server id; the choice comes back as
 * NonEquipmentCardSelectedMessage, which the cards and both lists hear.
 */
namespace Zorv.Ui;

public sealed class ClickNonEquipmentCardMessage(long serverId) : BaseMessage
{
    public long ServerId { get; } = serverId;
}

public sealed class ClickEmptyNonEquipmentCardMessage : BaseMessage;

/// <summary>Tells all cards and lists which item is chosen.</summary>
public sealed class NonEquipmentCardSelectedMessage(long serverId, bool selected) : BaseMessage
{
    public long ServerId { get; } = serverId;

    public bool Selected { get; } = selected;
}

/// <summary>Any parcel but characters and equipment: an item that the player owns, a reward or a price.</summary>
public sealed class UINonEquipmentCard : UIAssetCard<ItemObject>
{
    [Bind] public Picture ItemImage = null!;
    [Bind(Optional = true)] public Label? AmountText, StarGradeText;
    [Bind(Optional = true)] public SceneObject? StarGradeObject, ExpireDateObject, interactionFurniture;
    [Bind(Optional = true)] public Sprite? Bg;

    /// <summary>
    /// Shared by Selected and SelectedAsIngredient: each setter changes the value that both return,
    /// but switches only its own indicator.
    /// </summary>
    private bool isSelected;
    private Action<UINonEquipmentCard>? onClickCallback;

    public ItemObject? ItemObject { get; private set; }

    /// <summary>
    /// True once SetData has run, false again after a bare SetUI. OnClick ignores the card while it
    /// is false.
    /// </summary>
    public bool isMyAsset { get; private set; }

    public override bool Selected
    {
        get => isSelected;
        set
        {
            isSelected = value;
            Utility.SetActive(SelectedIndicator, value);
        }
    }

    public bool SelectedAsIngredient
    {
        get => isSelected;
        set
        {
            isSelected = value;
            Utility.SetActive(SelectedAsIngredientIndicator, value);
        }
    }

    protected override void OnCreate()
    {
        if (TooltipButton is TooltipButton tooltip)
            tooltip.Layout = Bg;
        this.Hear<NonEquipmentCardSelectedMessage>(told =>
        {
            // An empty card gives null here, which equals no server id, so it is never the named
            // one.
            var isNamed = ItemObject?.ServerId == told.ServerId;
            // With multiple selection only the named card changes. With single selection a choice
            // also clears the others: when 9 is told as selected, card 9 goes on and card 7 goes
            // off. A message that deselects is ignored in that mode.
            if (isMultiSelectable && isNamed)
                Selected = told.Selected;
            else if (!isMultiSelectable && told.Selected)
                Selected = isNamed;
        });
    }

    public override void OnClick()
    {
        if (IsDisabled || !isMyAsset)
            return;
        onClickCallback?.Invoke(this);
        // An empty card can get here too, because SetData marks it as the player's own even
        // without an item. It has no server id to send, hence the separate message.
        MessagingSystem.Instance.TriggerMessage(ItemObject is ItemObject item ? new ClickNonEquipmentCardMessage(item.ServerId)
            : new ClickEmptyNonEquipmentCardMessage());
    }

    public override void SetData(ItemObject? item, bool isMultiSelect, RewardTag rewardTag)
    {
        // Only this overload sets the mode; the one with a callback leaves it as it was. Passing
        // null below also drops an earlier callback.
        isMultiSelectable = isMultiSelect;
        SetData(item, null, rewardTag);
    }

    public void SetData(ItemObject? item, Action<UINonEquipmentCard>? onClick, RewardTag rewardTag)
    {
        if (item == null)
            SetEmpty();
        else
            SetUI(ParcelType.Item, item.UniqueId, item.StackCount, rewardTag, false);
        // Has to come after SetUI, which sets it to false; the other way round the card would
        // ignore clicks.
        isMyAsset = true;
        ItemObject = item;
        onClickCallback = onClick;
    }

    public override void SetEmpty()
    {
        base.SetEmpty();
        // Without this the tooltip would keep the key of the parcel shown before.
        if (TooltipButton is TooltipButton tooltip)
            tooltip.ParcelKey = ParcelKeyPair.Empty;
    }

    /// <summary>`ownedParcel` marks a full stack.</summary>
    public void SetUI(ParcelType parcelType, long parcelId, long amount, RewardTag rewardTag, bool ownedParcel)
    {
        isMyAsset = false;
        Utility.SetActive(UIItemNormal, true);
        Utility.SetActive(UIItemEmpty, false);
        SetDisable(false);
        // These parts are set for every parcel before the furniture branch, so a card that showed
        // furniture earlier keeps no trace of it.
        Utility.SetActive(StarGradeObject, parcelType == ParcelType.Furniture);
        Utility.SetActive(ExpireDateObject, false);
        Utility.SetActive(interactionFurniture, false);
        // Comes before SetParcelTexture, which also receives Bg; placed after it, this would
        // overwrite a background set there.
        UIService.SetCardRarityBgSprite(Bg, Rarity.N);
        var parcel = new ParcelInfo(parcelType, parcelId, amount);
        UIService.SetParcelTexture(ItemImage, Bg, parcel, out _);
        if (parcelType == ParcelType.Furniture && DataManager.Need<CafeData>().TryGetFurniture(parcelId, out var furniture))
        {
            Utility.SetText(StarGradeText, $"{furniture.StarGradeInit}");
            // The mark shows when at least one of the four state lists has an entry.
            Utility.SetActive(interactionFurniture,
                furniture.CafeCharacterStateAddLength + furniture.CafeCharacterStateReqLength + furniture.CafeCharacterStateMakeLength
                    + furniture.CafeCharacterStateOnlyLength > 0);
        }
        // The table is read only for an owned item, and an id without a row never counts as full.
        var isFull = ownedParcel && parcelType == ParcelType.Item && DataManager.Need<ItemData>().TryGetData(parcelId, out var row)
            && amount >= row.StackableMax;
        // An amount of 5 reads "x5", and 0 or less reads as nothing. With a limit of 999, a full
        // stack of 999 is red and has no "x". Memory lobbies show no amount at all.
        Utility.SetText(AmountText, parcelType == ParcelType.MemoryLobby || amount < 1 ? "" : isFull ? $"[ff0000]{amount}" : $"x{amount}");
        if (ParcelRewardTag != null)
            ParcelRewardTag.Refresh(rewardTag, parcelType, parcelId);
        if (TooltipButton is TooltipButton tooltip)
            tooltip.ParcelKey = parcel.Key;
        SetExpirationTimer(parcelType, parcelId, rewardTag);
    }

    /// <summary>
    /// Reads the count anew from the bound item without redrawing the rest. The number stands
    /// without the "x" of SetUI, and a card without an item shows 0.
    /// </summary>
    public void Refrash() => Utility.SetText(AmountText, $"{ItemObject?.StackCount ?? 0}");
}

public sealed class UINonEquipmentList_1D : UIAssetObjectList_1D<ItemObject>
{
    protected override void OnCreate()
    {
        base.OnCreate();
        this.Hear<NonEquipmentCardSelectedMessage>(told =>
            CardSelection.Follow(CurSelected, IsMultiSelectable, told.ServerId, told.Selected));
    }

    protected override List<ItemObject> GetDataList() => ZorvAccount.Instance.ItemInventory.GetList(true, true);
}

public sealed class UINonEquipmentList_2D : UIAssetObjectList_2D<ItemObject>
{
    protected override void OnCreate()
    {
        base.OnCreate();
        this.Hear<NonEquipmentCardSelectedMessage>(told =>
        {
            // The selection is updated before SetUI, so that the redraw works from the new one.
            CardSelection.Follow(CurSelected, IsMultiSelectable, told.ServerId, told.Selected);
            SetUI();
        });
    }

    protected override List<ItemObject> GetDataList() => ZorvAccount.Instance.ItemInventory.GetList(true, true);
}
