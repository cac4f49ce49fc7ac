/*
 * Turns a stack item into a chosen result of its recipe. SetData builds an entry for each result,
 * picks one, lays them out in rows of cards and prepares the count. A tap on a card runs its
 * entry's onPicked, which reaches the popup first, so that it moves the pick and fills the detail
 * pane, and then the entry itself, which marks its card. The entries hold the picked state; cards
 * only mirror it, since a reused row hands them other entries. The use button goes through a
 * mailbox check to OnClickExchange, which sends ticket, pick and count.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>Lets the player choose what her tickets shall become, and how many she gives.</summary>
public sealed class UIPopup_SelectItem : UIBase
{
    /// <summary>
    /// A row element needs at least this many cards, or the end of each chunk isn't shown. Ten
    /// results make rows of 4, 4 and 2.
    /// </summary>
    private const int columnCount = 4;

    [Bind(Optional = true)] public Label? NameText, DescText, amountDescLabel, amountCountLabel;
    [Bind] public Picture ItemImage = null!;
    [Bind] public Label countLabel = null!;
    [Bind] public ScrollView descScrollView = null!;
    [Bind] public SelectItemScrollController _scrollController = null!;
    [Bind] public UISelectItemCountController _countController = null!;

    private ItemObject? ticket;
    private SelectedItemInfo? pickedParcel;

    public void SetData(ItemObject itemObject, ParcelKeyPair targetObj)
    {
        // The ticket before this one must not be paid with.
        ticket = itemObject;
        pickedParcel = null;
        _scrollController.ClearItems();
        countLabel.Text = itemObject.StackCount.ToString(CultureInfo.InvariantCulture);
        Utility.SetText(amountDescLabel, ScreenLooks.Localize("UIPopup_Tooltip_Own_Amount", ""));
        var entries = DataManager.Need<RecipeData>().TryGetCraftData(itemObject.ItemExcel.UsingResultId, out var recipe)
            ? recipe.ResultInfos.ConvertAll(result => new SelectedItemInfo(result, OnPicked)) : [];
        // If the target is listed twice, the last match wins. Without a match the first result is
        // taken, so null means that there are no results.
        var first = entries.FindLast(entry => entry.Key == targetObj) ?? entries.FirstOrDefault();
        // No card listens yet at this point. Each one reads IsPicked when its row is filled, so
        // the first pick is still marked.
        first?.onPicked(first);
        _scrollController.AddItems(entries.Chunk(columnCount).Select(static row => new SelectItemScrollInfo(row)));
        _scrollController.ResetScroll();
        _countController.Init(itemObject, OnClickExchange);
        // Without a result there is nothing to exchange for, so the button takes no taps.
        _countController.UseButton.isColliderEnabled = first != null;
        if (first == null)
            ShowNothing();
    }

    private void OnPicked(SelectedItemInfo? entry)
    {
        // A second tap on the picked entry ends here, which leaves the description scrolled where
        // it was.
        if (entry == null || ReferenceEquals(entry, pickedParcel))
            return;
        var before = pickedParcel;
        pickedParcel = entry;
        // The old entry compares itself with the new one, finds that it isn't the same and drops
        // its mark. The new one needs no call here: its own OnPicked follows in the same delegate.
        before?.OnPicked(entry);
        SetUI(entry.Key);
    }

    private void ShowNothing()
    {
        foreach (var label in new[] { NameText, DescText, amountCountLabel })
            Utility.SetText(label, "");
        ItemImage.SceneObject.SetActive(false);
    }

    private void SetUI(ParcelKeyPair parcel)
    {
        var texts = DataManager.Need<LocalizeEtcData>();
        Utility.SetText(NameText, texts.GetName(parcel.Type, parcel.Id));
        Utility.SetText(DescText, texts.GetDescription(parcel.Type, parcel.Id));
        ItemImage.SceneObject.SetActive(true);
        UIService.SetParcelTexture(ItemImage, null, new ParcelInfo(parcel.Type, parcel.Id, 1), out _);
        // A null count becomes empty text, so a type that isn't counted shows no number, whereas
        // owning none shows 0.
        Utility.SetText(amountCountLabel, $"{Owned(parcel)}");
        // A new description would otherwise open where the one before it was scrolled to.
        descScrollView.ResetPosition();
    }

    /// <summary>What a student wears can't be counted on. Nothing for things that aren't kept in stacks.</summary>
    private static long? Owned(ParcelKeyPair parcel) => parcel.Type switch
    {
        ParcelType.Item => ZorvAccount.Instance.ItemInventory.GetCountSum(parcel.Id),
        ParcelType.Furniture => ZorvAccount.Instance.FurnitureInventory.GetCountSum(parcel.Id),
        ParcelType.Equipment => ZorvAccount.Instance.EquipmentInventory.GetEquipmentsInStorage().Where(piece => piece.UniqueId == parcel.Id)
            .Sum(static piece => piece.StackCount),
        _ => null,
    };

    private void OnClickExchange()
    {
        if (ticket == null || pickedParcel == null)
            return;
        NetworkTaskManager.Send(new ItemSelectTicketNetworkTask
        {
            ticketItem = ticket,
            SelectItemUniqueId = pickedParcel.Key.Id,
            ConsumeCount = (int)_countController.InputCount,
        });
        // Closes as soon as the request is handed over, without waiting for the answer.
        UIManager.Instance.Close(this);
    }

    public override void Sample()
    {
        SampleAccount.Fill();
        if (ZorvAccount.Instance.ItemInventory.All.FirstOrDefault(static item =>
            item.ItemExcel.UsingResultParcelType == ParcelType.Recipe) is ItemObject found)
            SetData(found, ParcelKeyPair.Empty);
    }
}

/// <summary>One thing that a ticket can become.</summary>
public sealed class SelectedItemInfo : RecipeResultInfo
{
    /// <summary>
    /// Combined delegates run in the order in which they are joined: the popup's handler unmarks
    /// the old entry, then this entry marks itself.
    /// </summary>
    public SelectedItemInfo(RecipeResultInfo result, Action<SelectedItemInfo> onPicked)
        : base(result.Key.Type, result.Key.Id, result.ResultAmountMin, result.ResultAmountMax) =>
        this.onPicked = onPicked + OnPicked;

    public bool IsPicked { get; private set; }

    public Action<SelectedItemInfo> onPicked { get; }

    /// <summary>Set by the card that shows it.</summary>
    public Action<bool>? HandleUIAction { get; set; }

    public void OnPicked(SelectedItemInfo picked)
    {
        // Compared by reference, not by key, so two results with the same key are never marked
        // together.
        IsPicked = ReferenceEquals(picked, this);
        HandleUIAction?.Invoke(IsPicked);
    }
}

public sealed class SelectItemScrollInfo(SelectedItemInfo[] items)
{
    public int Count => items.Length;

    /// <summary>
    /// Null past the end of a short row. With 2 items, indexes 2 and 3 give null and those cards
    /// are hidden.
    /// </summary>
    public SelectedItemInfo? Item(int index) => index < items.Length ? items[index] : null;
}

public sealed class SelectItemScrollController : ScrollViewController<SelectItemScrollInfo>;

public sealed class SelectItemScrollElement : ScrollViewElement<SelectItemScrollInfo>
{
    [Bind] public UIItemSelectionCard[] itemSelectionCards = [];

    public override void SetData(SelectItemScrollInfo row)
    {
        for (var i = 0; i < itemSelectionCards.Length; i++)
            itemSelectionCards[i].SetData(row.Item(i));
    }
}

public sealed class UIItemSelectionCard : Behaviour
{
    [Bind] public UIParcelCard itemCard = null!;
    [Bind] public ZorvButton selectButton = null!;

    private SelectedItemInfo? itemPickParcelInfo;

    protected override void OnCreate()
    {
        // Reads the field at the time of the tap, so one listener serves whatever entry the card
        // shows by then.
        selectButton.onClick.Add(() => itemPickParcelInfo?.onPicked(itemPickParcelInfo));
        // A tap picks; what the thing is stands beside the list.
        itemCard.characterCard.EnableInteraction(false);
        itemCard.equipmentCard.EnableInteraction(false);
        itemCard.itemCard.EnableInteraction(false);
    }

    /// <summary>
    /// Lets go of the old entry before taking the new one, but only if that entry still calls this
    /// card: another card may have taken it over meanwhile, and clearing its handler would leave
    /// that card's mark stale.
    /// </summary>
    public void SetData(SelectedItemInfo? entry)
    {
        // A row that comes round again must not follow what it showed before.
        if (itemPickParcelInfo is SelectedItemInfo before && before.HandleUIAction == HandleSelectCard)
            before.HandleUIAction = null;
        itemPickParcelInfo = entry;
        SceneObject.SetActive(entry != null);
        if (entry == null)
            return;
        itemCard.SetData(new ParcelInfo(entry.Key.Type, entry.Key.Id, entry.ResultAmountMin), RewardTag.Default);
        // The pick may have changed while no card showed this entry, so the mark is set from its
        // state and not left to the next change.
        HandleSelectCard(entry.IsPicked);
        entry.HandleUIAction = HandleSelectCard;
    }

    public void HandleSelectCard(bool isPicked) => itemCard.SelectedAsIngredient = isPicked;
}

/// <summary>How many tickets to give.</summary>
public sealed class UISelectItemCountController : UIMaxMinButtonController
{
    [Bind] public ZorvButton UseButton = null!;

    private Action? onClickExchange;

    protected override void OnCreate()
    {
        base.OnCreate();
        var uiParent = GetComponentInParent<UIBase>();
        // What the ticket gives may have to go to the mailbox.
        UseButton.onClick.Add(() => ZorvAccount.Instance.MailBox.CheckMailCountComesToSoftcap(onClickExchange, () =>
        {
            if (uiParent != null)
                UIManager.Instance.Close(uiParent);
        }));
    }

    /// <summary>
    /// Can be called again for another ticket: the button's listener is added once in OnCreate and
    /// reads the stored action at each tap. The buttons are set last because they depend on the
    /// numbers above. A stack of 12 starts at 1 and passes 12 as CanInputCount.
    /// </summary>
    public void Init(ItemObject item, Action onClickExchange)
    {
        this.onClickExchange = onClickExchange;
        InputCount = 1;
        minCount = 1;
        CanInputCount = item.StackCount;
        SetCountButtons();
    }
}
