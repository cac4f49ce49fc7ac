/*
 * Draws a piece of equipment as an owned item, as a reward or price known by table id, or as a
 * character's slot. SetData and SetUI both reset the card through Begin and end in ShowRow, which
 * draws what the two have in common. A slot takes a further step: SetEquipmentMountingSlot must
 * come after them, because Begin forgets the slot index and hides the slot's marks. Touches go out
 * as messages, and EquipmentCardSelectedMessage comes back to cards and lists alike. The lists at
 * the end supply the player's equipment, one of them filtered by category.
 */
namespace Zorv.Ui;

/// <summary>
/// Sent by an owned card that holds a piece; the id is the server id, not the table id.
/// </summary>
public sealed class ClickEquipmentCardMessage(long serverId) : BaseMessage
{
    public long ServerId { get; } = serverId;
}

/// <summary>
/// Sent by an owned card without a piece, so there is no id to carry.
/// </summary>
public sealed class ClickEmptyEquipmentCardMessage : BaseMessage;

/// <summary>Tells all cards and lists which piece is chosen. The id is a server id.</summary>
public sealed class EquipmentCardSelectedMessage(long uniqueId, bool selected) : BaseMessage
{
    public long UniqueId { get; } = uniqueId;

    public bool Selected { get; } = selected;
}

/// <summary>A character's slot was touched, worn or not.</summary>
public sealed class EquipmentSlotClickMessage(int slotIndex, long uniqueId) : BaseMessage
{
    public int SlotIndex { get; } = slotIndex;

    public long UniqueId { get; } = uniqueId;
}

/// <summary>One piece of equipment: owned, named by its table id as a reward or price, or a slot of a character.</summary>
public sealed class UIEquipmentCard : UIAssetCard<EquipmentObject>
{
    /// <summary>
    /// Slots count from 0, so -1 can't be mistaken for one.
    /// </summary>
    private const int NoSlot = -1;

    [Bind(Optional = true)] public Picture[] ItemImages = [];
    [Bind(Optional = true)] public Label? LevelText, TierText, CountText, SlotOpenLevelText;
    [Bind(Optional = true)] public SceneObject? LockItemObject, NonMountItemObject, CardTier;

    /// <summary>Invites to put something on.</summary>
    [Bind(Optional = true)] public SceneObject? plus;

    /// <summary>Blinks where something could be worn.</summary>
    [Bind(Optional = true)] public TweenAlpha? Dim;
    [Bind(Optional = true)] public Sprite? Bg;
    [Bind(Optional = true)] public List<Picture> GearBGs = [];

    /// <summary>
    /// Called for owned cards in addition to the click message, and before it.
    /// </summary>
    private Action<UIEquipmentCard>? onClickCallback;
    private int slotIndex = NoSlot;
    /// <summary>
    /// Table id of what is drawn, or 0 after SetData with no item. Slots send it along with their
    /// index.
    /// </summary>
    private long uniqueId;

    public EquipmentObject? ItemObject { get; private set; }

    public bool isMyAsset { get; private set; }

    protected override void OnCreate()
    {
        if (TooltipButton is TooltipButton tooltip)
            tooltip.Layout = Bg;
        this.Hear<EquipmentCardSelectedMessage>(OnSelected);
    }

    private void OnSelected(EquipmentCardSelectedMessage told)
    {
        // An empty card compares null with the id and gets false, so in single selection any
        // message clears its highlight.
        var isNamed = ItemObject?.ServerId == told.UniqueId;
        if (!isMultiSelectable)
            Selected = isNamed;
        else if (isNamed)
            Selected = told.Selected;
    }

    public void SetCallbackListener(Action<UIEquipmentCard>? callback) => onClickCallback = callback;

    public override void OnClick()
    {
        if (IsDisabled)
            return;
        if (isMyAsset)
        {
            onClickCallback?.Invoke(this);
            MessagingSystem.Instance.TriggerMessage(ItemObject is EquipmentObject piece ? new ClickEquipmentCardMessage(piece.ServerId)
                : new ClickEmptyEquipmentCardMessage());
        }
        // Independent of the branch above: a slot filled through SetData sends its click message
        // first and then this one.
        if (slotIndex != NoSlot)
            MessagingSystem.Instance.TriggerMessage(new EquipmentSlotClickMessage(slotIndex, uniqueId));
    }

    /// <summary>
    /// Clears what an earlier use may have left, above all the slot state, before new content is
    /// drawn.
    /// </summary>
    private void Begin(bool isOwned, bool isFilled)
    {
        isMyAsset = isOwned;
        slotIndex = NoSlot;
        Utility.SetActive(UIItemNormal, isFilled);
        Utility.SetActive(UIItemEmpty, !isFilled);
        // Only slots have these.
        Utility.SetActive(LockItemObject, false);
        Utility.SetActive(NonMountItemObject, false);
        Utility.SetText(SlotOpenLevelText, "");
        SetDisable(false);
    }

    public override void SetData(EquipmentObject? item, bool isMultiSelect, RewardTag rewardTag)
    {
        ItemObject = item;
        isMultiSelectable = isMultiSelect;
        Begin(true, item != null);
        if (item == null)
        {
            // Lists and slots use their cards again.
            uniqueId = 0;
            // Without this the tooltip would still describe the piece that the card showed before.
            if (TooltipButton is TooltipButton tooltip)
                tooltip.ParcelKey = ParcelKeyPair.Empty;
            return;
        }
        Utility.SetActive(EquippedIndicator, item.IsBounded);
        // Level and count exclude each other: a bound piece shows its level, while an unbound
        // stack of 12 shows x12 and no level.
        Utility.SetText(LevelText, item.IsBounded ? UIService.GetParcelLevelText(item.Level) : "");
        Utility.SetText(CountText, item.IsBounded ? "" : $"x{item.StackCount}");
        ShowRow(item.UniqueId, item.TextureDir, item.Category, item.Tier, item.Rarity, rewardTag);
    }

    public void SetUI(long parcelId, long count, RewardTag rewardTag)
    {
        Begin(false, true);
        // Set before the lookup, so the id is kept even if the table has no such row.
        uniqueId = parcelId;
        if (!DataManager.Need<EquipmentItemData>().TryGetEquipmentData(parcelId, out var row))
            return;
        Utility.SetActive(EquippedIndicator, false);
        Utility.SetText(LevelText, "");
        // A count below 1 leaves the text empty, for uses where no amount applies.
        Utility.SetText(CountText, count >= 1 ? $"x{count}" : "");
        ShowRow(parcelId, row.Icon, row.EquipmentCategory, row.TierInit, row.Rarity, rewardTag);
    }

    private void ShowRow(long id, string? icon, EquipmentCategory category, long tier, Rarity rarity, RewardTag rewardTag)
    {
        uniqueId = id;
        foreach (var image in ItemImages)
            UIService.SetEquipmentParcelTexture(image, icon);
        foreach (var image in GearBGs)
            image.SceneObject.SetActive(false);
        // Categories that count as experience material show no tier badge.
        Utility.SetActive(CardTier, !EquipmentService.IsExpCategory(category));
        Utility.SetText(TierText, UIService.GetParcelTierText(tier));
        if (ParcelRewardTag != null)
            ParcelRewardTag.Refresh(rewardTag, ParcelType.Equipment, id);
        if (TooltipButton is TooltipButton tooltip)
            tooltip.ParcelKey = new(ParcelType.Equipment, id);
        UIService.SetCardRarityBgSprite(Bg, rarity);
    }

    /// <summary>Makes a filled card into a character's slot, counted from 0.</summary>
    public void SetEquipmentMountingSlot(CharacterObject character, int index)
    {
        slotIndex = index;
        // A slot ends in one of three looks: locked with its opening level, open but empty with
        // the non-mount mark, or equipped with the normal look.
        var (isLocked, isEquipped) = (character.IsLockEquipSlot(index), character.IsEquipped(index));
        Utility.SetActive(LockItemObject, isLocked);
        Utility.SetText(SlotOpenLevelText, isLocked ? $"Lv.{ConstData.CommonData.EquipmentSlotOpenLevel(index)}" : "");
        Utility.SetActive(NonMountItemObject, !isEquipped && !isLocked);
        Utility.SetActive(UIItemNormal, isEquipped);
        // Overwrites the level text from SetData with a coloured one: yellow if the piece can go
        // up a tier, white if not.
        if (ItemObject is EquipmentObject piece && isEquipped && LevelText != null)
            LevelText.Text = (piece.CanTierUp() ? "[FFFF00]" : "[FFFFFF]") + UIService.GetParcelLevelText(piece.Level);
    }
}

/// <summary>
/// Strip of the player's equipment, which follows selection messages so that rows filled later show
/// the current choice.
/// </summary>
public sealed class UIEquipmentList_1D : UIAssetObjectList_1D<EquipmentObject>
{
    protected override void OnCreate()
    {
        base.OnCreate();
        this.Hear<EquipmentCardSelectedMessage>(told => CardSelection.Follow(CurSelected, IsMultiSelectable, told.UniqueId, told.Selected));
    }

    protected override List<EquipmentObject> GetDataList() => ZorvAccount.Instance.EquipmentInventory.GetList(true, true);
}

/// <summary>
/// Grid of the player's equipment. It is left open for UIEquipmentChangeList_2D, which replaces
/// only the data source and keeps the message handling.
/// </summary>
public class UIEquipmentList_2D : UIAssetObjectList_2D<EquipmentObject>
{
    protected override void OnCreate()
    {
        base.OnCreate();
        this.Hear<EquipmentCardSelectedMessage>(told =>
        {
            CardSelection.Follow(CurSelected, IsMultiSelectable, told.UniqueId, told.Selected);
            // Brings the counter up to date; the cards change their highlight by themselves.
            SetUI();
        });
    }

    protected override List<EquipmentObject> GetDataList() => ZorvAccount.Instance.EquipmentInventory.GetList(true, true);
}

/// <summary>What fits a slot, with the piece that is worn there now in front.</summary>
public sealed class UIEquipmentChangeList_2D : UIEquipmentList_2D
{
    /// <summary>
    /// Read each time the list is filled, so set it before SetData; a later change shows only after
    /// the next fill.
    /// </summary>
    public List<EquipmentCategory> SelectedCategories = [];

    protected override List<EquipmentObject> GetDataList()
    {
        var pieces = ZorvAccount.Instance.EquipmentInventory;
        var list = pieces.GetList(true, new EquipmentInventoryObject.EquipmentFilter(null, null, null, SelectedCategories, true));
        // The grid stores the new selection before it asks for data, so the first id is the piece
        // passed to SetData. If the filter yields 4 and 9 and piece 2 is worn, the result is 2, 4,
        // 9. A worn piece that the filter already returned keeps its place and isn't doubled, and
        // an empty selection or an unknown id adds nothing.
        if (CurSelected.Count > 0 && pieces.Find(CurSelected[0]) is EquipmentObject worn
            && !list.Exists(piece => piece.ServerId == worn.ServerId))
            list.Insert(0, worn);
        return list;
    }
}
