/*
 * Lists the students who raise an event's coin income and shows the chosen one in a profile.
 * OnOpened gathers the coins to sort by and the students, then sets rule, order and tab; Sort
 * turns them into rows of five and selects the first student. Rule, order, tab and list are shared
 * state: whoever changes one calls Sort afterwards. Clicks travel from a slot through the scroll
 * controller to the screen, which marks the selection on the EventBonusChar objects and refreshes
 * the rows.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>Which students bring more of an event's coins, and how much.</summary>
public sealed class UIEventBonusChar : UIBase
{
    [Bind] public UICharacterCard characterCard = null!;
    [Bind] public ZorvButton characterDetailButton = null!, sortButton = null!, orderButton = null!;
    [Bind] public SceneObject profile = null!, emptyRoot = null!, sortDisableRoot = null!, ascendingIconRoot = null!, descendingIconRoot = null!;
    [Bind] public Label characterNameLabel = null!, characterSchoolNameLabel = null!, characterTacticRoleLabel = null!;
    [Bind] public Picture characterSchoolIconTexture = null!;
    [Bind] public Sprite characterTacticRoleIcon = null!, characterArmorTypeBgSprite = null!, characterBulletTypeBgSprite = null!;
    [Bind] public Sprite[] characterStageTopographyIconTextures = [];
    [Bind] public Label characterArmorTypeLabel = null!, characterBulletTypeLabel = null!;
    [Bind] public UIEventBonusCharEffectItem[] characterEffectItems = [];
    [Bind] public SquadTypeTabController squadTypeTabController = null!;
    [Bind] public Label[] sortRuleLabels = [];
    [Bind] public EventBonusCharGroupScrollViewController charGroupScrollViewController = null!;

    /// <summary>
    /// Students of all squads, filled by ListCharacters when the screen opens; Sort filters it but
    /// doesn't change it.
    /// </summary>
    private readonly List<CollectionUnitObjectBase> characterList = [];
    /// <summary>
    /// What the current tab shows, in its final order. The detail screen takes its neighbours from
    /// here.
    /// </summary>
    private List<CollectionUnitObjectBase> displayedCharacterList = [];
    private List<SortingRule> sortingRuleList = [];
    private SortingRule sortingRule = SortingRule.EventItem;
    private SortingOrder currentSortingOrder = SortingOrder.Descending;
    /// <summary>
    /// Null when the current tab has no students.
    /// </summary>
    private EventBonusChar? selectedCharacter;
    private long eventContentId;

    private static EventContentData Events => DataManager.Need<EventContentData>();

    private static CharacterInventoryObject Students => ZorvAccount.Instance.CharacterInventory;

    protected override void OnCreate()
    {
        base.OnCreate();
        characterDetailButton.onClick.Add(() => OpenCharacterDetail(selectedCharacter));
        // The popup hands back the chosen rule through the callback; setting it only changes the
        // labels, so Sort has to follow.
        sortButton.onClick.Add(() => UIManager.Instance.OpenAsync<UIEventBonusSort>(popup =>
            popup.Initialize(eventContentId, sortingRuleList, sortingRule, rule =>
            {
                SetSortingRule(rule);
                Sort();
            })));
        orderButton.onClick.Add(() =>
        {
            SetSortingOrder(currentSortingOrder == SortingOrder.Ascending ? SortingOrder.Descending : SortingOrder.Ascending);
            Sort();
        });
        squadTypeTabController.OnChanged += (activated, _) =>
        {
            // The event also reports a tab being switched off, which must not sort.
            if (activated)
                Sort();
        };
        charGroupScrollViewController.SlotClicked += slot => SetSelectedCharacter(slot.EventBonusChar);
        charGroupScrollViewController.SlotLongPressed += slot => OpenCharacterDetail(slot.EventBonusChar);
    }

    /// <summary>
    /// Has to come before the screen opens, because OnOpened reads everything by this id.
    /// </summary>
    public void SetData(long eventContentId) => this.eventContentId = eventContentId;

    /// <summary>An event's coin by the rule that sorts by it; none when the event has no such coin.</summary>
    public static string CoinName(long eventContentId, SortingRule rule) =>
        CharacterSortingService.EventItemSortingRuleToEventContentItemType(rule) is EventContentItemType type
        && Events.TryGetEventCurrencyItemExcel(eventContentId, type, out var coin)
            ? DataManager.Need<LocalizeEtcData>().GetName(coin.LocalizeEtcId) : "-";

    /// <summary>From hundredths of a percent; parts of a percent are told where there are any.</summary>
    public static string Percent(long share) => string.Create(CultureInfo.InvariantCulture, $"+{share / 100m:0.##}%");

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        // Keeps the coins that some student has a bonus for, leaving out the meetup ticket. Each
        // becomes a rule by adding its number to EventItem, so type 2 gives EventItem + 2.
        // DefaultIfEmpty leaves at least one rule, which the [0] below relies on.
        sortingRuleList = [.. Events.GetEventCurrencyItemTypesByEventContentId(eventContentId)
            .Where(type => type != EventContentItemType.EventMeetUpTicket
                && Events.HasCharacterBonusForEventContentItemType(eventContentId, type))
            .Select(static type => SortingRule.EventItem + (int)type).Order().DefaultIfEmpty(SortingRule.EventItem)];
        // As the list has at least one rule, exactly one of these two is shown.
        sortButton.SceneObject.SetActive(sortingRuleList.Count > 1);
        sortDisableRoot.SetActive(sortingRuleList.Count == 1);
        ListCharacters();
        SetSortingRule(sortingRuleList[0]);
        SetSortingOrder(SortingOrder.Descending);
        // Comes last: sorting is reached through the tab's OnChanged, and it needs the list, rule
        // and order set above.
        squadTypeTabController.SetTab(SquadType.Main);
    }

    private void ListCharacters()
    {
        characterList.Clear();
        // The list was cleared first, so an event without bonus rows ends up empty and doesn't
        // keep the students of an earlier opening.
        if (!Events.TryGetCharacterBonusExcels(eventContentId, out var rows))
            return;
        var (characters, now) = (DataManager.Need<CharacterData>(), ServerClock.Now);
        foreach (var bonus in rows)
        {
            // Leaves out students without data and those whom the collection doesn't show at this
            // time.
            if (!characters.TryGetCharacterData(bonus.CharacterId, out var row) || !characters.IsCollectionVisible(row.Id, now))
                continue;
            // Built from the table first, so that students who aren't owned are listed too; an
            // owned one then gets the account's data.
            var unit = new CharacterCollectionUnitObject(row);
            if (Students.FindObjectsSameUniqueId(row.Id)?.FirstOrDefault() is CharacterObject owned)
                unit.SetData(owned);
            characterList.Add(unit);
        }
    }

    /// <summary>
    /// Changes rule and labels but not the list; the caller sorts.
    /// </summary>
    private void SetSortingRule(SortingRule rule)
    {
        sortingRule = rule;
        foreach (var label in sortRuleLabels)
            label.Text = CoinName(eventContentId, rule);
    }

    /// <summary>
    /// Like SetSortingRule, this leaves the sorting to the caller.
    /// </summary>
    private void SetSortingOrder(SortingOrder order)
    {
        currentSortingOrder = order;
        ascendingIconRoot.SetActive(order == SortingOrder.Ascending);
        descendingIconRoot.SetActive(order == SortingOrder.Descending);
    }

    /// <summary>Those that are here and bring something come first, whatever the order.</summary>
    private void Sort()
    {
        // FindAll makes a new list, so sorting it by ref leaves characterList as it was.
        var sorted = characterList.FindAll(unit => unit.SquadType == squadTypeTabController.Current);
        CharacterSortingService.Sort(eventContentId, sortingRule, currentSortingOrder, ref sorted);
        // False sorts before true and OrderBy is stable, so the service's order survives within
        // each group. With A owned at 20%, B not owned at 50% and C owned without a bonus, the
        // result is A, C, B in either direction.
        displayedCharacterList = [.. sorted.OrderBy(static unit => !unit.IsInCollection)
            .ThenBy(unit => CharacterSortingService.GetEventBonus(eventContentId, sortingRule, unit.UniqueId) <= 0)];
        charGroupScrollViewController.ClearItems();
        // Twelve students make rows of 5, 5 and 2.
        charGroupScrollViewController.AddItems(displayedCharacterList.Chunk(EventBonusCharGroup.Length)
            .Select(row => new EventBonusCharGroup([.. row.Select(unit => new EventBonusChar(eventContentId, unit))], sortingRule)));
        charGroupScrollViewController.ResetScroll();
        // Chunk makes no empty rows, so index 0 exists whenever there is a row; without rows the
        // selection becomes null.
        SetSelectedCharacter(charGroupScrollViewController.FirstOrDefault()?.Characters[0]);
    }

    private void SetSelectedCharacter(EventBonusChar? character)
    {
        selectedCharacter = character;
        // Compared by reference, so the character must be one of the objects in the current rows.
        // Sort makes new ones, which is why it selects again.
        foreach (var other in charGroupScrollViewController.SelectMany(static row => row.Characters))
            other.IsSelect = other == character;
        // The slots read IsSelect when their data is set, so the marks show only after this.
        charGroupScrollViewController.Refresh();
        profile.SetActive(character != null);
        emptyRoot.SetActive(character == null);
        if (character == null)
            return;
        var unit = character.CollectionObject;
        ShowCard(characterCard, unit, false);
        characterNameLabel.Text = unit.Name;
        characterSchoolNameLabel.Text = UIService.GetSchoolName(unit.School);
        UIService.LoadSchoolIcon(unit.School, characterSchoolIconTexture);
        UIService.SetTacticRoleLabel(unit.TacticRole, characterTacticRoleLabel);
        UIService.SetTacticRoleIcon(unit.TacticRole, characterTacticRoleIcon);
        // The icons are matched by position: street, outdoor, indoor. Math.Min lets a template
        // have fewer of them.
        var grounds = new[] { unit.StreetBattleAdaptation, unit.OutdoorBattleAdaptation, unit.IndoorBattleAdaptation };
        for (var i = 0; i < Math.Min(grounds.Length, characterStageTopographyIconTextures.Length); i++)
            UIService.SetUISprite(characterStageTopographyIconTextures[i],
                UIService.GetTerrainAdaptationStatSpriteName((TerrainAdaptationStat)grounds[i]) ?? "");
        UIService.SetCharacterArmorTypeBg(characterArmorTypeBgSprite, unit.ArmorType);
        UIService.SetCharacterBulletTypeBg(characterBulletTypeBgSprite, unit.BulletType);
        characterArmorTypeLabel.Text = UIService.GetArmorTypeName(unit.ArmorType);
        characterBulletTypeLabel.Text = UIService.GetBulletTypeName(unit.BulletType);
        ShowEffects(unit.UniqueId);
    }

    /// <summary>
    /// An owned student's card is filled from the account's object, any other from the id alone.
    /// Slots and profile share this.
    /// </summary>
    public static void ShowCard(UICharacterCard card, CollectionUnitObjectBase unit, bool isMultiSelect)
    {
        if (Students.FindObjectsSameUniqueId(unit.UniqueId)?.FirstOrDefault() is CharacterObject owned)
            card.SetData(owned, isMultiSelect, RewardTag.Default);
        else
            card.SetUI(ParcelType.Character, unit.UniqueId, -1, false, RewardTag.Default);
    }

    /// <summary>
    /// Positive bonuses are packed to the front: shares of 2000, 0 and 1500 fill the first two
    /// items with +20% and +15%, and the others are turned off. Bonuses beyond the number of items
    /// aren't shown.
    /// </summary>
    private void ShowEffects(long characterId)
    {
        List<(EventContentItemType Type, long Share)> bonuses = [];
        if (Events.TryGetCharacterBonusExcel(eventContentId, characterId, out var row))
            for (var i = 0; i < row.EventContentItemTypeLength; i++)
                if (row.BonusPercentage(i) > 0)
                    bonuses.Add((row.EventContentItemType(i), row.BonusPercentage(i)));
        for (var i = 0; i < characterEffectItems.Length; i++)
        {
            // Switched on before SetData, which may switch the item off again when the coin is
            // unknown.
            characterEffectItems[i].SceneObject.SetActive(i < bonuses.Count);
            if (i < bonuses.Count)
                characterEffectItems[i].SetData(eventContentId, bonuses[i].Type, bonuses[i].Share);
        }
    }

    /// <summary>
    /// Passes on two lists of ids: the students who are owned, or not owned, like the chosen one,
    /// and all that are displayed with the owned ones first.
    /// </summary>
    private void OpenCharacterDetail(EventBonusChar? character)
    {
        if (character == null)
            return;
        UIManager.Instance.Close(this);
        var (shown, all) = (character.CollectionObject, displayedCharacterList);
        UICharacterDetail.Open(shown.UniqueId,
            [.. all.Where(unit => unit.IsInCollection == shown.IsInCollection).Select(static unit => unit.UniqueId)],
            [.. all.OrderBy(static unit => !unit.IsInCollection).Select(static unit => unit.UniqueId)]);
    }

    public override void SampleLoading()
    {
        SampleAccount.Fill();
        if (SampleEvent.Season(EventContentType.Stage) is EventContentSeasonInfo season)
            SetData(season.EventContentId);
    }
}

/// <summary>
/// One line of the profile: a coin and the share by which the student raises it.
/// </summary>
public sealed class UIEventBonusCharEffectItem : Behaviour
{
    [Bind] public Sprite effectTargetIcon = null!;
    [Bind] public Label effectTargetLabel = null!, effectValueLabel = null!;

    public void SetData(long eventContentId, EventContentItemType itemType, long share)
    {
        // Without a row for the coin there is neither icon nor name, so the whole line hides
        // itself.
        if (!DataManager.Need<EventContentData>().TryGetEventCurrencyItemExcel(eventContentId, itemType, out var coin))
        {
            SceneObject.SetActive(false);
            return;
        }
        UIService.SetItemSprite(effectTargetIcon, coin.Id);
        effectTargetLabel.Text = ScreenLooks.Localize("EventContent_CharacterBonus_Effect",
            DataManager.Need<LocalizeEtcData>().GetName(coin.LocalizeEtcId));
        effectValueLabel.Text = UIEventBonusChar.Percent(share);
    }
}

/// <summary>One student of the list.</summary>
public sealed class EventBonusChar(long eventContentId, CollectionUnitObjectBase character)
{
    public long EventContentId { get; } = eventContentId;

    public CollectionUnitObjectBase CollectionObject { get; } = character;

    /// <summary>
    /// Kept here and not in the slot, so the mark stays with the student when slots change their
    /// contents.
    /// </summary>
    public bool IsSelect { get; set; }
}

/// <summary>A row of the list, and what it is sorted by.</summary>
public sealed record EventBonusCharGroup(EventBonusChar[] Characters, SortingRule SortingRule)
{
    /// <summary>
    /// A row's template needs at least this many slots, since UIEventBonusCharSlotGroup leaves out
    /// students beyond them.
    /// </summary>
    public const int Length = 5;
}

/// <summary>
/// Passes the clicks of all slots on as two events, so that the screen needn't know the slots.
/// </summary>
public sealed class EventBonusCharGroupScrollViewController : ScrollViewController<EventBonusCharGroup>
{
    public event Action<UIPopupEventBonusCharSlot>? SlotClicked, SlotLongPressed;

    protected override void OnCreate()
    {
        base.OnCreate();
        // Inactive slots are included because they may be switched on later, and this subscription
        // runs just once.
        foreach (var slot in GetComponentsInChildren<UIPopupEventBonusCharSlot>(includeInactive: true))
        {
            slot.Clicked += chosen => SlotClicked?.Invoke(chosen);
            slot.LongPressed += chosen => SlotLongPressed?.Invoke(chosen);
        }
    }
}

public sealed class UIEventBonusCharSlotGroup : ScrollViewElement<EventBonusCharGroup>
{
    [Bind] public UIPopupEventBonusCharSlot[] slots = [];

    public override void SetData(EventBonusCharGroup row)
    {
        // Slots past the end of a short row are hidden: with two students, those from index 2 on.
        for (var i = 0; i < slots.Length; i++)
        {
            slots[i].SceneObject.SetActive(i < row.Characters.Length);
            if (i < row.Characters.Length)
                slots[i].SetData(row.Characters[i], row.SortingRule);
        }
    }
}

public sealed class UIPopupEventBonusCharSlot : Behaviour
{
    [Bind] public ZorvButton slotButton = null!;
    [Bind] public UICharacterCard characterCard = null!;
    [Bind] public SceneObject selectObject = null!, formationMarkOnRoot = null!, dimmedroot = null!;
    [Bind] public Label formationMarkOnLabel = null!, sortLabel = null!;

    /// <summary>
    /// Null until the first SetData; the screen reads it when the slot is clicked.
    /// </summary>
    public EventBonusChar EventBonusChar { get; private set; } = null!;

    public event Action<UIPopupEventBonusCharSlot>? Clicked, LongPressed;

    protected override void OnCreate()
    {
        // The whole place is the button.
        characterCard.GetCollider().Enabled = false;
        slotButton.onClick.Add(() => Clicked?.Invoke(this));
        slotButton.onLongPress.Add(() => LongPressed?.Invoke(this));
    }

    /// <summary>
    /// Sets each part for both outcomes, because a slot may have shown another student before.
    /// </summary>
    public void SetData(EventBonusChar eventBonusChar, SortingRule sortingRule)
    {
        EventBonusChar = eventBonusChar;
        var unit = eventBonusChar.CollectionObject;
        UIEventBonusChar.ShowCard(characterCard, unit, true);
        dimmedroot.SetActive(!unit.IsInCollection);
        selectObject.SetActive(eventBonusChar.IsSelect);
        // The bonus for the coin now sorted by, not the student's total. A share of 250 reads
        // +2.5%, and zero or less reads as a dash.
        var share = CharacterSortingService.GetEventBonus(eventBonusChar.EventContentId, sortingRule, unit.UniqueId);
        sortLabel.Text = share > 0 ? UIEventBonusChar.Percent(share) : "-";
        // The team that she fights in for events.
        var team = !unit.IsInCollection ? -1 : ZorvAccount.Instance.EchelonInfo[EchelonType.EventContent]
            .FindIndex(echelon => echelon.DB?.AllCharacterServerIds.Contains(unit.ServerId) == true);
        // The index counts from 0 and the label from 1, so the first team reads 1. No team, or a
        // student who isn't owned, gives -1 and hides the mark.
        formationMarkOnRoot.SetActive(team >= 0);
        formationMarkOnLabel.Text = (team + 1).ToString(CultureInfo.InvariantCulture);
    }
}
