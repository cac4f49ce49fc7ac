/*
 * Shows the furniture in the player's inventory by category, kind and sorting, and lets a piece be
 * looked at or placed. UIFurnitureSort hands the sorted pieces to a callback, and SetTabs filters
 * them by the chosen tabs and cuts them into rows, which UIFurnitureRow and its cards draw.
 * Choosing another tab filters the list at hand without sorting again. A card decides whether its
 * piece may be placed, then Place closes the screen and sends a TryFurniturePlaceMessage.
 * UIFurnitureDetail shows a single piece and the students who use it.
 */
namespace Zorv.Screens;

/// <summary>A piece of that kind is to be tried in the room.</summary>
public sealed class TryFurniturePlaceMessage(long furnitureId) : BaseMessage
{
    /// <summary>Of the tables, not of the server.</summary>
    public long FurnitureId { get; } = furnitureId;
}

/// <summary>The furniture that the player has and that doesn't stand in the room.</summary>
public sealed class UIFurnitureInventory : UIBase
{
    /// <summary>
    /// The order is that of the tabs: main tab i stands for entry i, and sub tab i for kind i of
    /// the chosen entry. There must be no more main tabs than entries. Each entry has All among its
    /// kinds, since a change of category falls back on it.
    /// </summary>
    private static readonly (FurnitureCategory Category, FurnitureSubCategory[] Kinds)[] categoryTable =
    [
        (FurnitureCategory.Furnitures, [FurnitureSubCategory.All, FurnitureSubCategory.Table, FurnitureSubCategory.Closet,
            FurnitureSubCategory.Chair, FurnitureSubCategory.Bed, FurnitureSubCategory.FurnitureEtc]),
        (FurnitureCategory.Decorations, [FurnitureSubCategory.All, FurnitureSubCategory.Prop, FurnitureSubCategory.HomeAppliance,
            FurnitureSubCategory.WallDecoration, FurnitureSubCategory.FloorDecoration, FurnitureSubCategory.DecorationEtc]),
        (FurnitureCategory.Interiors, [FurnitureSubCategory.All, FurnitureSubCategory.Floor, FurnitureSubCategory.Background,
            FurnitureSubCategory.Wallpaper]),
    ];

    [Bind] public UIFurnitureList_2D Grid = null!;
    [Bind] public SceneObject ItemEmptyIndicator = null!;
    [Bind] public UIFurnitureSort UIFurnitureSort = null!;
    [Bind] public Label countLabel = null!;
    [Bind] public UIFurnitureTab[] mainTabs = [];
    [Bind] public UIFurnitureTab[] subTabs = [];

    /// <summary>
    /// The last result of the sorting, across all categories; SetTabs filters it into a new list
    /// and leaves this one whole.
    /// </summary>
    private List<FurnitureObject> sortedList = [];

    public FurnitureCategory CurrentCategory { get; private set; }

    public FurnitureSubCategory CurrentSubCategory { get; private set; } = FurnitureSubCategory.All;

    protected override void OnCreate()
    {
        base.OnCreate();
        for (var i = 0; i < mainTabs.Length; i++)
        {
            var category = categoryTable[i].Category;
            mainTabs[i].button.onClick.Add(() => Choose(category, FurnitureSubCategory.All));
        }
        for (var i = 0; i < subTabs.Length; i++)
        {
            // The loop variable is shared by all the handlers, which would otherwise see its final
            // value, subTabs.Length. The kind is looked up at the click and not here, because it
            // depends on the category chosen by then.
            var place = i;
            subTabs[i].button.onClick.Add(() => Choose(CurrentCategory, Kinds[place]));
        }
    }

    /// <summary>
    /// Looked up on each use, so it follows CurrentCategory. For a category outside the table Find
    /// gives a default tuple whose Kinds is null, so CurrentCategory has to be one of the table's.
    /// </summary>
    private FurnitureSubCategory[] Kinds => Array.Find(categoryTable, each => each.Category == CurrentCategory).Kinds;

    /// <summary>Opened from the cafe it begins anew; after a placement it comes back as it was.</summary>
    public void SetData()
    {
        // Only the choice is set here; the tabs and the grid are drawn when the sorting calls back
        // after OnOpened.
        CurrentCategory = FurnitureCategory.Furnitures;
        CurrentSubCategory = FurnitureSubCategory.All;
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        var saved = ClientSaveDataRepository.Instance.Get<FurnitureSortingSaveData>();
        // The inventory is read at each opening, so changes made in the room show up on return.
        // Pieces without a table row and stacks of 0 are left out before sorting.
        UIFurnitureSort.Initialize(ZorvAccount.Instance.FurnitureInventory.Find(FurnitureLocation.Inventory)
            .FindAll(static piece => piece.HasRow && piece.StackCount > 0), FurnitureSortingService.FurnitureListSortingList,
            (sorted, _) =>
            {
                sortedList = sorted;
                SetTabs();
            }, saved.SortingRule, saved.SortingOrder);
    }

    private void Choose(FurnitureCategory category, FurnitureSubCategory kind)
    {
        // Both values change before the redraw, since a kind of the old category would match
        // nothing in the new one.
        CurrentCategory = category;
        CurrentSubCategory = kind;
        SetTabs();
    }

    private void SetTabs()
    {
        for (var i = 0; i < mainTabs.Length; i++)
            mainTabs[i].Show($"FurnitureCategory_{categoryTable[i].Category}", categoryTable[i].Category == CurrentCategory);
        for (var i = 0; i < subTabs.Length; i++)
        {
            // Interiors has four kinds and the other categories six, so with six sub tabs the last
            // two vanish for Interiors. The same bound keeps the index below within Kinds.
            subTabs[i].SceneObject.SetActive(i < Kinds.Length);
            if (i < Kinds.Length)
                subTabs[i].Show($"FurnitureSubCategory_{Kinds[i]}", Kinds[i] == CurrentSubCategory);
        }
        // The category has to match even under All, which only lifts the condition on the kind.
        var shown = sortedList.FindAll(piece => piece.Category == CurrentCategory
            && (CurrentSubCategory == FurnitureSubCategory.All || piece.SubCategory == CurrentSubCategory));
        Grid.ClearItems();
        // Each list item is a row of up to ColumnCount pieces: 12 pieces make rows of 5, 5 and 2.
        Grid.AddItems(shown.Chunk(UIFurnitureList_2D.ColumnCount));
        Grid.ResetScroll();
        // Counts the entries, not the copies: a stack of three adds one.
        countLabel.Text = $"{shown.Count}";
        ItemEmptyIndicator.SetActive(shown.Count == 0);
    }

    /// <summary>The room takes the piece over once this screen is gone.</summary>
    public void Place(FurnitureObject piece)
    {
        OnBack();
        // Only the UniqueId travels, so the receiver learns the kind of furniture and not which
        // object of the inventory it was.
        MessagingSystem.Instance.TriggerMessage(new TryFurniturePlaceMessage(piece.UniqueId));
    }

    public override void Sample() => SampleCafe.Fill();
}

public sealed class UIFurnitureTab : Behaviour
{
    [Bind] public ZorvButton button = null!;
    [Bind] public SceneObject On = null!;
    [Bind] public SceneObject Off = null!;
    [Bind] public Label[] names = [];

    /// <summary>
    /// Exactly one of On and Off is active, and all the labels get the same text, so the caption is
    /// right in either state.
    /// </summary>
    public void Show(string caption, bool isOn)
    {
        On.SetActive(isOn);
        Off.SetActive(!isOn);
        foreach (var name in names)
            name.Text = ScreenLooks.Localize(caption);
    }
}

public sealed class UIFurnitureList_2D : ScrollViewController<FurnitureObject[]>
{
    /// <summary>
    /// Must not exceed the number of cards in a UIFurnitureRow, which draws no more pieces than it
    /// has cards.
    /// </summary>
    public const int ColumnCount = 5;
}

public sealed class UIFurnitureRow : ScrollViewElement<FurnitureObject[]>
{
    [Bind] public UIFurnitureCard[] cards = [];

    public override void SetData(FurnitureObject[] item)
    {
        for (var i = 0; i < cards.Length; i++)
        {
            // The last row can be short: with two pieces the first two cards are filled and the
            // rest hidden. They are switched on again when the row gets a fuller item.
            cards[i].SceneObject.SetActive(i < item.Length);
            if (i < item.Length)
                cards[i].SetData(item[i]);
        }
    }
}

public sealed class UIFurnitureCard : Behaviour
{
    [Bind] public UISmallParcelCard card = null!;
    [Bind] public Label NameLabel = null!;
    [Bind] public Label comfortLabel = null!;
    [Bind] public ZorvButton InfoButton = null!;
    [Bind] public ZorvButton PlaceButton = null!;
    [Bind] public SceneObject interactionMark = null!;

    /// <summary>
    /// The piece last given to SetData. The button handlers are added once and read this field, so
    /// they follow the card to its new piece.
    /// </summary>
    private FurnitureObject piece = null!;

    protected override void OnCreate()
    {
        InfoButton.onClick.Add(() => UIManager.Instance.OpenAsync<UIFurnitureDetail>(popup => popup.SetData(piece)));
        PlaceButton.onClick.Add(OnClickPlace);
    }

    public void SetData(FurnitureObject item)
    {
        piece = item;
        card.Init(new ParcelInfo(ParcelType.Furniture, item.UniqueId, item.StackCount), RewardTag.Default);
        card.IsTooltipEnable = false;
        NameLabel.Text = item.Name;
        // The bonus of a single piece; the stack count goes to the card above and isn't multiplied
        // in.
        comfortLabel.Text = $"{item.FurnitureExcel.ComfortBonus}";
        interactionMark.SetActive(item.CanInteractFurniture);
    }

    private void OnClickPlace()
    {
        // Two cases end in a notice: a trophy collection when one of the same rarity stands
        // already, and an interior whose own kind is in place. Other pieces go on to the inventory
        // screen, even if the same kind is already in the room. The screen is found among the
        // card's parents, so a card that places has to sit under a UIFurnitureInventory.
        if (piece.FurnitureExcel.FurnitureFunctionType == FurnitureFunctionType.TrophyCollection
            && CafeInfoComponent.AnyPlacedTrophy(piece.Rarity))
            UIManager.Instance.OpenAsync<UIPopup_System>(static popup =>
                popup.InitializeWithKey("UI_Popup_TrophyCollection_RarityOver", null));
        else if (piece.IsInterior && CafeInfoComponent.AnyPlacedFurniture(piece.UniqueId))
            UIManager.Instance.OpenAsync<UIPopup_System>(static popup => popup.InitializeWithKey("UIPOPUP_CAFE_NOTIFY_TITLE_SAMEFURNITURE",
                "UIPOPUP_CAFE_NOTIFY_TITLE_SAMEFURNITURE_TEXT", "BUTTON_OK", null));
        else
            GetComponentInParent<UIFurnitureInventory>()!.Place(piece);
    }
}

/// <summary>A piece of furniture: what it is worth, to which set it belongs, and which students use it.</summary>
public sealed class UIFurnitureDetail : UIBase
{
    [Bind] public Picture furniturePicture = null!;
    [Bind] public Label furnitureName = null!;
    [Bind] public Label SetGroupName = null!;
    [Bind] public SceneObject SetNameDeco = null!;
    [Bind] public Label Stat = null!;
    [Bind] public Label sizeLabel = null!;
    [Bind] public Label Description = null!;
    [Bind] public SceneObject noCharactersToDisplay = null!;
    [Bind] public CafeStudentFaceList faceList = null!;

    public void SetData(FurnitureObject piece)
    {
        var table = DataManager.Need<CafeData>();
        UIService.SetFurnitureParcelTexture(furniturePicture, piece.TextureDir);
        furnitureName.Text = piece.Name;
        // A piece need not belong to a set; without one the name is blank and its decoration
        // hidden, and set isn't read.
        var hasSet = table.TryGetFurnitureGroup(piece.SetGroupId, out var set);
        SetGroupName.Text = hasSet ? DataManager.Need<LocalizeEtcData>().GetName(set.GroupNameLocalize) : "";
        SetNameDeco.SetActive(hasSet);
        Stat.Text = $"{ScreenLooks.Localize("Stat_Name_Comfort")} : {piece.FurnitureExcel.ComfortBonus}";
        // Interiors show no size; a piece of width 2 and height 3 reads 2 × 3.
        sizeLabel.Text = piece.IsInterior ? "" : $"{piece.Width} × {piece.Height}";
        Description.Text = piece.Description;
        // One student can appear under several states, so the ids are made distinct and put in
        // ascending order: 7, 3 and 3, 5 become 3, 5, 7. A state for which the table gives null
        // adds nobody.
        List<long> students = [.. piece.AvailableCharacterStates
            .SelectMany(offer => table.GetFurnitureInteractionCharacters(offer.State) ?? []).Distinct().Order()];
        faceList.ClearItems();
        faceList.AddItems(students);
        faceList.ResetScroll();
        noCharactersToDisplay.SetActive(students.Count == 0);
    }

    public override void Sample()
    {
        SampleCafe.Fill();
        // Takes a piece that students can interact with, so the face list is put to use; First
        // throws if the sample data holds none.
        SetData(ZorvAccount.Instance.FurnitureInventory.All.First(static piece => piece.CanInteractFurniture));
    }
}

public sealed class CafeStudentFaceList : ScrollViewController<long>;

public sealed class CafeStudentFace : ScrollViewElement<long>
{
    [Bind] public Picture face = null!;

    public override void SetData(long item)
    {
        if (DataManager.Need<CharacterData>().TryGetCharacterData(item, out var row))
            UIService.SetCharacterCollectionTexture(face, row.CollectionTexturePath);
    }
}
