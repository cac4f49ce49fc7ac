/*
 * Filters a list of characters by squad, sorts it by the chosen rule and hands the result to its
 * screen through a callback. Initialize stores the list, the callback and the starting choice;
 * later tab changes, rule changes and RefreshSortList meet in the private Sort. That method
 * settles the rule, stores and saves the choice, refreshes the bar, then builds the list from
 * whichever source is current. Initialize must come before the first sort, since an empty
 * sortingList would turn the rule into Level.
 */
namespace Zorv.Ui;

/// <summary>The bar above a list of characters, with a tab a squad. During an event its currencies are rules too.</summary>
public sealed class UICharacterSort : UISortBar
{
    /// <summary>The tab of the player's own characters, where others lend theirs.</summary>
    private const int OwnTab = 0;

    [Bind] public SquadTypeTabController filterTab = null!;

    /// <summary>
    /// Both are kept by reference, so a change the caller makes to its list shows at the next Sort.
    /// </summary>
    private List<CharacterObject> allCharacters = [], allclanAssistCharacters = [];
    private Action<List<CharacterObject>, SortingRule>? onSort;
    private CharacterSortingSaveData? characterSortingSaveData;
    private IntTabController? myOrAssistFilterTab;
    private long? eventContentId;
    private bool isPrepared;

    /// <summary>None shows all squads.</summary>
    public SquadType SquadType { get; set; }

    public SquadTypeTabController FilterTab => filterTab;

    protected override long? EventContentId => eventContentId;

    protected override void OnCreate()
    {
        base.OnCreate();
        Prepare();
    }

    /// <summary>A bar that was hidden so far is filled before it is created.</summary>
    private void Prepare()
    {
        // OnCreate and Initialize both come here, in either order; a second subscription would
        // sort, save and report twice for one tab change.
        if (isPrepared)
            return;
        isPrepared = true;
        filterTab.OnChanged += (on, squad) =>
        {
            if (on)
                Sort(SortingRule, SortingOrder, squad);
        };
    }

    /// <summary>Begins as it was left, and saves every change in the same record.</summary>
    public void Initialize(List<CharacterObject> allCharacters, IReadOnlyList<SortingRule> sortingList,
        Action<List<CharacterObject>, SortingRule>? onSort, CharacterSortingSaveData? characterSortingSaveData, SquadType startSquadType,
        long? eventContentId)
    {
        // The record has to be in place first, as the call below can already sort and save into
        // it.
        this.characterSortingSaveData = characterSortingSaveData;
        Initialize(allCharacters, sortingList, onSort, characterSortingSaveData?.SortingRule ?? SortingRule.StarGrade,
            characterSortingSaveData?.SortingOrder ?? SortingOrder.Descending, startSquadType, eventContentId);
    }

    public void Initialize(List<CharacterObject> allCharacters, IReadOnlyList<SortingRule> sortingList,
        Action<List<CharacterObject>, SortingRule>? onSort, SortingRule startRule, SortingOrder startOrder, SquadType startSquadType,
        long? eventContentId)
    {
        this.allCharacters = allCharacters;
        this.sortingList = sortingList;
        this.onSort = onSort;
        this.eventContentId = eventContentId;
        SortingRule = startRule;
        SortingOrder = startOrder;
        Prepare();
        // With the squad unchanged the list is sorted directly. Otherwise no Sort is called here,
        // and the first list comes from the OnChanged handler that Prepare has attached, which is
        // why Prepare runs before SetTab.
        if (startSquadType == SquadType)
        {
            Sort(startRule, startOrder, startSquadType);
            return;
        }
        SquadType = startSquadType;
        filterTab.SetTab(startSquadType);
    }

    public void ClanAssistInitialize(List<CharacterObject> allclanAssistCharacters) =>
        this.allclanAssistCharacters = allclanAssistCharacters;

    public void ClanMyOrAssistFilterTab(IntTabController myOrAssistFilterTab) => this.myOrAssistFilterTab = myOrAssistFilterTab;

    public void RefreshSortList()
    {
        if (sortingList.Count > 0)
            Sort(SortingRule, SortingOrder, SquadType);
    }

    protected override void Sort(SortingRule rule, SortingOrder order) => Sort(rule, order, SquadType);

    private void Sort(SortingRule rule, SortingOrder order, SquadType squad)
    {
        // A saved rule may come from a list that offers more.
        if (!sortingList.Contains(rule))
        {
            rule = SortingRule.Level;
            order = SortingOrder.Descending;
        }
        // Set before ShowChoice and IsEventRule, which read the property and not the rule
        // parameter.
        SortingRule = rule;
        SortingOrder = order;
        SquadType = squad;
        if (characterSortingSaveData is CharacterSortingSaveData choice)
        {
            choice.SortingRule = rule;
            choice.SortingOrder = order;
            ClientSaveDataRepository.Instance.Save(choice);
        }
        ShowChoice();
        var source = myOrAssistFilterTab == null || myOrAssistFilterTab.Current == OwnTab ? allCharacters : allclanAssistCharacters;
        // FindAll builds a new list, so sorting leaves the order of the source list alone.
        var list = source.FindAll(character => squad == SquadType.None || character.SquadType == squad);
        if (IsEventRule)
        {
            var content = eventContentId ?? 0;
            CharacterSortingService.Sort(content, rule, order, ref list);
            // Characters with a bonus move to the front, and both groups keep their sorted order:
            // A 0, B 20, C 0, D 10 becomes B, D, A, C. A group without members is simply empty.
            var hasBonus = list.ToLookup(character => CharacterSortingService.GetEventBonus(content, rule, character.UniqueId) > 0);
            list = [.. hasBonus[true], .. hasBonus[false]];
        }
        else
        {
            CharacterSortingService.Sort(rule, order, ref list, ContentLockType.None);
        }
        onSort?.Invoke(list, rule);
    }

    private bool IsEventRule => CharacterSortingService.EventItemSortingRuleToEventContentItemType(SortingRule) != null;

    protected override string RuleName =>
        IsEventRule && eventContentId != null ? UIPopup_Sort.NameOfCurrency(SortingRule, eventContentId) : base.RuleName;
}
