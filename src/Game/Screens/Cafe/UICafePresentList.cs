/*
 * Lets the player choose a gift, drag it to a student and decide how many to give.
 * UICafePresentList fills its slots with one page of gifts; a slot starts the giving in UICafe
 * when it is dragged, and on release hands the finger's position to the input handler.
 * UICafeGiveGiftPopup takes a gift and a student, limits the count and sends the request. A
 * GiveGiftResultMessage makes the list read the inventory again.
 */
using System.Numerics;

namespace Zorv.Screens;

/// <summary>The player's gifts in pages, from which one is dragged to a student.</summary>
public sealed class UICafePresentList : Behaviour
{
    [Bind] public ZorvButton prevButton = null!;
    [Bind] public ZorvButton nextButton = null!;
    [Bind] public SceneObject noGiftMessage = null!;
    [Bind] public SceneObject giftGuide = null!;
    [Bind] public UICafePresentSlot[] slots = [];

    /// <summary>
    /// Counted from 0, while MaxPage is the number of pages: the last page is MaxPage - 1.
    /// </summary>
    public int CurrentPage { get; private set; }

    public int MaxPage { get; private set; }

    protected override void OnCreate()
    {
        prevButton.onClick.Add(() => Turn(-1));
        nextButton.onClick.Add(() => Turn(1));
        // The stock has changed, but the player stays on the same page as long as it exists;
        // SetData is what goes back to the first.
        this.Hear<GiveGiftResultMessage>(_ => SetList());
    }

    private void Turn(int pages)
    {
        // May step outside the range for a moment; SetList brings it back before it is used.
        CurrentPage += pages;
        SetList();
    }

    public void SetData()
    {
        CurrentPage = 0;
        SetList();
    }

    /// <summary>The best gifts first.</summary>
    private void SetList()
    {
        // HasRow is tested before anything reads ItemExcel, both in the sort and later in the
        // popup.
        var gifts = ZorvAccount.Instance.ItemInventory.All
            .Where(static item => item.IsValid && item.HasRow && item.Category == ItemCategory.Favor)
            .OrderByDescending(static item => item.ItemExcel.StackableFunction).ToList();
        // Division rounded up: with 6 slots, 12 gifts make 2 pages and 13 make 3. No gifts make 0
        // pages.
        MaxPage = (gifts.Count + slots.Length - 1) / slots.Length;
        // The last page can vanish when its only gift is used up. The inner Max keeps the upper
        // bound at 0 when there are no pages, since Clamp throws if it lies below the lower one.
        CurrentPage = Math.Clamp(CurrentPage, 0, Math.Max(0, MaxPage - 1));
        noGiftMessage.SetActive(gifts.Count == 0);
        giftGuide.SetActive(gifts.Count > 0);
        // Past the end of the list this yields null, which empties the slot.
        for (var i = 0; i < slots.Length; i++)
            slots[i].SetData(gifts.ElementAtOrDefault(CurrentPage * slots.Length + i));
        prevButton.SceneObject.SetActive(CurrentPage > 0);
        nextButton.SceneObject.SetActive(CurrentPage < MaxPage - 1);
    }

    public void OnGiveGiftProcessEnd()
    {
        foreach (var slot in slots)
            slot.OnGiveGiftProcessEnd();
    }
}

/// <summary>One kind of gift. Dragged, its card follows the finger.</summary>
public sealed class UICafePresentSlot : Behaviour, ITouchHandler
{
    [Bind] public UISmallParcelCard card = null!;
    [Bind] public SceneObject emptyObject = null!;
    [Bind] public SceneObject selected = null!;

    private Vector3 home;
    private bool isDragged;

    public long ServerId { get; private set; }

    private static UICafe? Cafe => UIManager.Instance.GetOpened<UICafe>();

    /// <summary>
    /// Taken once, before any drag can move the card, and used as the place to return to.
    /// </summary>
    protected override void OnCreate() => home = card.Transform.LocalPosition;

    /// <summary>
    /// The slot may be hidden in the middle of a drag; the card must not be out of place when it is
    /// shown again.
    /// </summary>
    protected override void OnDisable() => PutBack();

    public void SetData(ItemObject? item)
    {
        // A refill can come while the card is being dragged, so the drag is ended before the slot
        // gets other content.
        PutBack();
        // 0 marks an empty slot, and OnDragStart refuses to drag it.
        ServerId = item?.ServerId ?? 0;
        card.SceneObject.SetActive(item != null);
        emptyObject.SetActive(item == null);
        if (item == null)
            return;
        card.Init(new ParcelInfo(ParcelType.Item, item.UniqueId, item.StackCount), RewardTag.Default);
        card.IsTooltipEnable = false;
    }

    void ITouchHandler.OnDragStart()
    {
        // A second gift cannot be started while one is being given.
        if (ServerId == 0 || Cafe is not { IsGiveGiftProcessStarted: false } cafe)
            return;
        isDragged = true;
        selected.SetActive(true);
        cafe.StartGiveGift(ServerId);
    }

    void ITouchHandler.OnDrag(Vector2 way)
    {
        // Added to the current position, so the value is taken as the step since the last call,
        // not the way from the start.
        if (isDragged)
            card.Transform.LocalPosition += new Vector3(way, 0);
    }

    void ITouchHandler.OnDragEnd()
    {
        // If the drag was already ended by a refill, by hiding or by the end of the giving, the
        // release does not look for a student.
        if (!isDragged)
            return;
        PutBack();
        // The first finger counts. When no touch is listed, the pointer's position is used.
        Cafe?.InputHandler?.CheckCharacterForDragFinish(Input.Touches is [var finger, ..] ? finger.Position : Input.Pointer);
    }

    private void PutBack()
    {
        if (!isDragged)
            return;
        isDragged = false;
        card.Transform.LocalPosition = home;
        selected.SetActive(false);
    }

    public void OnGiveGiftProcessEnd() => PutBack();
}

/// <summary>How many of a gift a student gets.</summary>
public sealed class UICafeGiveGiftPopup : UIBase
{
    [Bind] public Label info = null!;
    [Bind] public Label itemName = null!;
    [Bind] public Label itemCount = null!;
    [Bind] public Label favorLabel = null!;
    [Bind] public Picture texture = null!;
    [Bind] public Picture studentPicture = null!;
    [Bind] public ZorvButton cancel = null!;
    [Bind] public ZorvButton confirm = null!;
    [Bind] public UIMaxMinButtonController countInput = null!;

    private ItemObject? gift;
    private CharacterObject? student;

    public long SelectableMax { get; private set; }

    public long SelectedItemCount => countInput.InputCount;

    protected override void OnCreate()
    {
        base.OnCreate();
        cancel.onClick.Add(OnBack);
        confirm.onClick.Add(Give);
        this.Hear<ClickMaxMinButtonMessage>(_ => ShowFavor());
    }

    public void SetData(long itemServerId, CharacterObject character)
    {
        gift = ZorvAccount.Instance.ItemInventory.Find(itemServerId);
        student = character;
        if (gift == null)
            return;
        // Found anew for each pair, because both the effect of the gift and the experience still
        // missing depend on the student.
        SelectableMax = FindMax(gift, character);
        info.Text = ScreenLooks.Localize("UICafeGiftPopup_Guide_01", character.Name);
        UIService.SetItemParcelTexture(texture, gift.TextureDir);
        UIService.SetCharacterCollectionTexture(studentPicture, character.CharacterExcel.CollectionTexturePath);
        itemName.Text = gift.Name;
        itemCount.Text = $"{gift.StackCount}";
        countInput.CanInputCount = SelectableMax;
        countInput.minCount = 1;
        countInput.InputCount = 1;
        countInput.SetCountButtons();
        // Comes last, as it reads the count that was just set to 1.
        ShowFavor();
    }

    /// <summary>Enough for the next rank, and at least one.</summary>
    private static long FindMax(ItemObject gift, CharacterObject student)
    {
        // The experience that a single piece brings this student.
        var each = GiftLook.Coefficient(gift, student.UniqueId) * gift.ItemExcel.StackableFunction;
        var missing = DataManager.Need<FavorData>()
            .GetRequiredExpToLevelup(student.FavorRank, student.CharacterExcel.FavorLevelupType) - student.FavorExp;
        // Rounded up, then held between 1 and the stock: 50 missing at 20 each gives 3, but only 2
        // if the player has 2. A gift worth 0 gives 1, without a division. The Max keeps the upper
        // bound from falling below 1, where Clamp would throw.
        return Math.Clamp(each > 0 ? (missing + each - 1) / each : 1, 1, Math.Max(1, gift.StackCount));
    }

    private void ShowFavor()
    {
        // Count times coefficient times base value: 3 pieces at coefficient 2 and base 20 show
        // +120.
        if (gift != null && student != null)
            favorLabel.Text = $"+{SelectedItemCount * GiftLook.Coefficient(gift, student.UniqueId) * gift.ItemExcel.StackableFunction}";
    }

    private void Give()
    {
        if (gift == null || student == null)
            return;
        // The popup closes without waiting for the answer.
        NetworkTaskManager.Send(new CafeGiveGiftNetworkTask
        {
            CharacterUniqueId = student.UniqueId,
            ConsumeDB = new() { ConsumeServerIdAndCounts = new() { [gift.ServerId] = SelectedItemCount } }
        });
        OnBack();
    }

    public override void Sample()
    {
        SampleCafe.Fill();
        var gifts = ZorvAccount.Instance.ItemInventory.All.First(static item => item.HasRow && item.Category == ItemCategory.Favor);
        SetData(gifts.ServerId, ZorvAccount.Instance.CharacterInventory.All.First());
    }
}
