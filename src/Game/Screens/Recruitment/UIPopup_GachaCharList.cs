/*
 * Lists the characters a select ticket can be exchanged for and lets the player pick one. SetData
 * stores the ticket and must come before OnOpened, which clears the choice and builds the list.
 * RefreshCharacterList gathers the candidates from the ticket's recipe and gives them to the sort
 * control, whose callback OnSort lays them out in rows. A click on a slot goes through
 * SetSelectedCharacter, which keeps the info panel and buttons in step with the choice, and
 * confirming opens UIPopup_GachaChar_Select with the ticket, the character and the bonus list.
 */
namespace Zorv.Screens;

/// <summary>The students among which the holder of a ticket chooses one.</summary>
public sealed class UIPopup_GachaCharList : UIBase
{
    private const int columnCount = 5;

    [Bind] public ZorvToggle displayHaveNotCharacterOnlyToggle = null!;
    [Bind] public UICharacterInfo characterInfo = null!;
    [Bind] public ZorvButton characterDetailButton = null!, cancelButton = null!, confirmButton = null!;
    [Bind] public SceneObject characterInfoEmptyRoot = null!, characterListEmptyRoot = null!, confirmButtonDisabledRoot = null!;
    [Bind] public UICharacterSort characterSort = null!;
    [Bind] public UIAssistScrollViewController characterListScrollView = null!;

    private long ticketId;
    private List<PickupDuplicateBounsExcelData>? pickupList;
    /// <summary>
    /// False until the first list for a ticket is built. Until then the toggle is ignored and the
    /// sort control's settings aren't read.
    /// </summary>
    private bool characterSortInitialized;
    private CharacterObject? selectedCharacter;
    /// <summary>
    /// Ids in the order last shown; the detail page gets them as its list of characters.
    /// </summary>
    private List<long> displayedCharacterIdList = [];

    protected override void OnCreate()
    {
        base.OnCreate();
        displayHaveNotCharacterOnlyToggle.OnChanged += OnChangedDisplayHaveNotCharacterOnlyToggle;
        characterDetailButton.onClick.Add(OnClickCharacterDetailButton);
        cancelButton.onClick.Add(OnBack);
        confirmButton.onClick.Add(OnClickConfirmButton);
        characterListScrollView.Initialize(OnClickCharacterListSlot, OnLongPressCharacterListSlot);
    }

    /// <summary>`pickupList` holds what students bring that are here already, beside their usual pieces.</summary>
    public void SetData(long ticketId, List<PickupDuplicateBounsExcelData>? pickupList)
    {
        this.ticketId = ticketId;
        this.pickupList = pickupList;
        // A new ticket starts again with the default sorting.
        characterSortInitialized = false;
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        SetSelectedCharacter(null);
        // Changing the value here may raise OnChanged. On a first opening the handler ignores it,
        // as the sorting isn't initialized yet, and the list is built by the call below.
        displayHaveNotCharacterOnlyToggle.Value = false;
        RefreshCharacterList(false);
    }

    private void OnChangedDisplayHaveNotCharacterOnlyToggle(ZorvToggle sender, bool activated)
    {
        if (characterSortInitialized)
            RefreshCharacterList(activated);
    }

    /// <summary>Begins in the order of names, and stays as the player has sorted it.</summary>
    private void RefreshCharacterList(bool displayHaveNotCharacterOnly)
    {
        // After the first time the control's present settings are read and passed back to it,
        // since Initialize below takes them anew and would otherwise lose the player's sorting.
        var (rule, order, squad) = characterSortInitialized
            ? (characterSort.SortingRule, characterSort.SortingOrder, characterSort.SquadType)
            : (SortingRule.Name, CharacterSortingService.GetDefaultSortingOrder(SortingRule.Name, false), SquadType.None);
        characterSortInitialized = true;
        var candidates = FindCandidates();
        if (displayHaveNotCharacterOnly)
            candidates.RemoveAll(static who => ZorvAccount.Instance.CharacterInventory.HasObjectWithSameUniqueId(who.UniqueId));
        characterSort.Initialize(candidates, CharacterSortingService.CharacterSelectSortingList, OnSort, rule, order, squad, null);
    }

    private List<CharacterObject> FindCandidates()
    {
        // The ticket must exist, its use must result in a recipe, and that recipe must be found.
        // If one of these fails the list is empty, and OnSort then shows the empty notice.
        if (!DataManager.Need<ItemData>().TryGetData(ticketId, out var ticket) || ticket.UsingResultParcelType != ParcelType.Recipe
            || !DataManager.Need<RecipeData>().TryGetCraftData(ticket.UsingResultId, out var recipe))
            return [];
        // The objects are built anew from data rows at each refresh, not taken from the inventory.
        // That is why a selection is compared by UniqueId and not by reference.
        var students = new List<CharacterObject>();
        foreach (var choice in recipe.ResultInfos)
            if (choice.Key.Type == ParcelType.Character
                && DataManager.Need<CharacterData>().TryGetCharacterData(choice.Key.Id, out var row))
                students.Add(new CharacterObject(row));
        return students;
    }

    /// <summary>The chosen student stays in sight, in the first place.</summary>
    private void OnSort(List<CharacterObject> sorted, SortingRule rule)
    {
        // A filter may have removed the chosen character. The choice is dropped before the rows
        // are built, so that confirm can't act on someone who is no longer listed.
        if (selectedCharacter is CharacterObject before && !sorted.Exists(who => who.UniqueId == before.UniqueId))
            SetSelectedCharacter(null);
        // True sorts after false, hence the descending order, and the sort is stable: A, B, C with
        // C chosen becomes C, A, B.
        var ordered = sorted.OrderByDescending(IsChosen).ToList();
        displayedCharacterIdList = ordered.ConvertAll(static who => who.UniqueId);
        characterListScrollView.ClearItems();
        // One scroll item holds a row of up to five, so 12 characters make rows of 5, 5 and 2.
        characterListScrollView.AddItems(ordered.Chunk(columnCount).Select(row => new ClanAssistCharEditInfo
        {
            Characters = [.. row.Select(who => new ClanAssistCharacter { Character = who, IsSelect = IsChosen(who) })],
            SortingRule = rule,
        }));
        characterListScrollView.ResetScroll();
        characterListEmptyRoot.SetActive(ordered.Count == 0);
    }

    /// <summary>
    /// With nobody selected the right side is null, and the comparison is false for everyone.
    /// </summary>
    private bool IsChosen(CharacterObject who) => who.UniqueId == selectedCharacter?.UniqueId;

    private void OnClickCharacterListSlot(UIAssistSetSlot slot)
    {
        // A click on the chosen slot takes the choice back. The new state is read first because
        // the reset on the next line clears the selection marks.
        var isChosen = !slot.IsSelect;
        characterListScrollView.ResetSelectState();
        slot.SetSelect(isChosen);
        SetSelectedCharacter(isChosen ? slot.slotInfo?.Character : null);
    }

    private void OnLongPressCharacterListSlot(UIAssistSetSlot slot)
    {
        if (slot.slotInfo is ClanAssistCharacter place)
            ShowCharacterDetail(place.Character.UniqueId);
    }

    /// <summary>
    /// The one place that changes the selection. Info panel, empty notice and both buttons are set
    /// with it, so confirm and detail are active only while someone is chosen.
    /// </summary>
    private void SetSelectedCharacter(CharacterObject? character)
    {
        selectedCharacter = character;
        characterInfo.SetData(character);
        characterInfoEmptyRoot.SetActive(character == null);
        Utility.SetActive(characterDetailButton, character != null);
        Utility.SetActive(confirmButton, character != null);
        confirmButtonDisabledRoot.SetActive(character == null);
    }

    private void OnClickCharacterDetailButton()
    {
        if (selectedCharacter is CharacterObject who)
            ShowCharacterDetail(who.UniqueId);
    }

    /// <summary>
    /// Reached by a long press, which needs no selection, and by the detail button. The page opens
    /// with the whole shown list, then this popup closes.
    /// </summary>
    private void ShowCharacterDetail(long characterId)
    {
        UICharacterDetail.Open(characterId, displayedCharacterIdList, null, true);
        UIManager.Instance.Close(this);
    }

    /// <summary>
    /// This popup stays open beneath the confirmation, which closes both when the ticket's response
    /// arrives.
    /// </summary>
    private void OnClickConfirmButton()
    {
        if (selectedCharacter is CharacterObject who)
            UIManager.Instance.OpenAsync<UIPopup_GachaChar_Select>(popup => popup.SetData(ticketId, who.UniqueId, pickupList));
    }

    public override void Sample()
    {
        SampleAccount.Fill();
        SetData(SampleTicket, null);
    }

    /// <summary>The first ticket that lets its holder choose a student.</summary>
    internal static long SampleTicket
    {
        get
        {
            var items = DataManager.Need<ItemData>();
            return items.Ids.FirstOrDefault(id => items.TryGetData(id, out var row) && row.GachaTicket == GachaTicketType.SelectRecruit);
        }
    }
}
