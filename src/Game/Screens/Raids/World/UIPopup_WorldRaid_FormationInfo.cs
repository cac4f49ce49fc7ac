/*
 * Shows which students a raid boss admits or turns away, as sortable rows of cards. SetData gives
 * the group and has to run before OnOpened, where each popup picks its students and passes them to
 * the shared Show. That sets up the sort bar, whose callback cuts the sorted students into rows
 * for the scroll view. For admitted students there is also a school filter: a toggle sends a
 * message, and the popup answers it by building its list again.
 */
namespace Zorv.Screens;

/// <summary>Cards of students, five a row. They come from the tables, owned or not.</summary>
public sealed class UIWorldRaidStudentRow : ScrollViewElement<FormationCharEditInfo>
{
    [Bind] public UICharacterCard[] Cards = [];
    [Bind] public Label[] SortLabels = [];

    public override void SetData(FormationCharEditInfo item)
    {
        // Past the end of a short row the student is null, so the card is hidden and its label
        // emptied; a row of two leaves cards 2 to 4 off. SortLabels needs at least as many entries
        // as Cards.
        for (var i = 0; i < Cards.Length; i++)
        {
            var student = item.Characters.ElementAtOrDefault(i)?.Character;
            Cards[i].SceneObject.SetActive(student != null);
            SortLabels[i].Text = student == null ? "" : CharacterSortText.Of(student, item.SortingRule);
            if (student != null)
                Cards[i].SetData(student, true, RewardTag.Default);
        }
    }
}

/// <summary>Students under a sort bar, as the two popups show them.</summary>
public abstract class UIPopup_WorldRaidStudents : UIBase
{
    /// <summary>
    /// Has to agree with the number of cards in a row: a row with fewer cards would leave students
    /// out. Twelve students make rows of 5, 5 and 2.
    /// </summary>
    private const int ColumnCount = 5;

    /// <summary>
    /// Both the choices on the sort bar and the test in Show for whether a saved rule can be used
    /// here.
    /// </summary>
    private static readonly SortingRule[] sortingRuleList =
    [
        SortingRule.Name, SortingRule.School, SortingRule.StreetBattleAdaptation, SortingRule.OutdoorBattleAdaptation,
        SortingRule.IndoorBattleAdaptation, SortingRule.BulletType, SortingRule.ArmorType, SortingRule.TacticRole, SortingRule.WeaponType,
        SortingRule.AttackRange,
    ];

    [Bind] public FormationCharEditScrollViewController CharacterScrollView = null!;
    [Bind] public UICharacterSort UICharacterSort = null!;

    protected long GroupId { get; private set; }

    public void SetData(long currentGroupId) => GroupId = currentGroupId;

    private static WorldRaidSaveData Saved => ClientSaveDataRepository.Instance.Get<WorldRaidSaveData>();

    /// <summary>
    /// An unknown group, or one without a list, gives an empty set: the one popup then shows
    /// nobody, the other every released student.
    /// </summary>
    protected HashSet<long> AvailableCharacterIds =>
        (DataManager.Need<WorldRaidData>().TryGetGroupInfo(GroupId, out var group) ? group.AvailableCharacterIds : null) ?? [];

    /// <summary>
    /// Runs lazily and creates new character objects each time it is enumerated, so callers should
    /// turn it into a collection once.
    /// </summary>
    protected static IEnumerable<CharacterObject> Released => DataManager.Need<CharacterData>().GetStudentsData()
        .Where(static row => row.ProductionStep == ProductionStep.Release && row.IsPlayableCharacter)
        .Select(static row => new CharacterObject(CharacterDBFactory.Create(row.Id)));

    protected void Show(List<CharacterObject> students)
    {
        // The saved rule may be one that this bar doesn't offer. It is then replaced in the save
        // data as well, because the lines below read it back from there.
        if (!sortingRuleList.Contains(Saved.GetSortingRule()))
            Saved.SetSortingOption(SortingRule.Name, SortingOrder.Descending);
        // Opens on the main squad if the list is empty or has even one main student, and on
        // support only when all are support, so that the first view isn't needlessly empty.
        UICharacterSort.Initialize(students, sortingRuleList, OnSort, Saved.GetSortingRule(), Saved.GetSortingOrder(),
            students.Count == 0 || students.Exists(static student => student.SquadType == SquadType.Main) ? SquadType.Main : SquadType.Support, null);
    }

    private void OnSort(List<CharacterObject> sortedCharacters, SortingRule rule)
    {
        CharacterScrollView.ClearItems();
        CharacterScrollView.AddItems(sortedCharacters.Chunk(ColumnCount).Select(row => new FormationCharEditInfo
        {
            IsCanNotUsePopup = true,
            SortingRule = rule,
            Characters = [.. row.Select(static student => new FormationCharacter { Character = student, BlackList = true })],
        }));
        CharacterScrollView.ResetScroll();
        // Keeps the bar's current choice, with which Show begins next time.
        Saved.SetSortingOption(UICharacterSort.SortingRule, UICharacterSort.SortingOrder);
    }

    /// <summary>
    /// Takes the second boss of the sample season, so the sample needs at least two.
    /// </summary>
    public override void Sample() => SetData(WorldRaidSamples.Fill().RaidBossGroup[1].GroupId);
}

/// <summary>A school was switched on or off.</summary>
public sealed class WorldRaidSchoolFilterClickMessage : BaseMessage;

/// <summary>Students that a boss admits, by their schools.</summary>
public sealed class UIPopup_WorldRaid_FormationInfo : UIPopup_WorldRaidStudents
{
    [Bind] public UIWorldRaidSchoolFilterScrollViewController SchoolFilterScrollView = null!;

    /// <summary>
    /// Filled by OnOpened and kept for the toggles. A school without students gives an empty
    /// sequence, not an error.
    /// </summary>
    private ILookup<School, CharacterObject>? availableCharactersDic;

    protected override void OnCreate()
    {
        base.OnCreate();
        this.Hear<WorldRaidSchoolFilterClickMessage>(_ => RefreshCharacterScrollView());
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        // Read once, since the property looks the group up on every access and the filter below
        // asks for each student.
        var admitted = AvailableCharacterIds;
        availableCharactersDic = Released.Where(student => admitted.Contains(student.UniqueId)).ToLookup(static student => student.CharacterExcel.School);
        // Only schools with an admitted student are offered. Sorting them also decides which one
        // Fill switches on first.
        SchoolFilterScrollView.Fill([.. availableCharactersDic.Select(static school => school.Key).Order()]);
        // Needed here because Fill sends no message.
        RefreshCharacterScrollView();
    }

    private void RefreshCharacterScrollView() =>
        Show([.. SchoolFilterScrollView.GetSchoolFilters().SelectMany(school => availableCharactersDic?[school] ?? [])]);
}

/// <summary>Students that a boss doesn't admit.</summary>
public sealed class UIPopup_WorldRaidCannotUseChar : UIPopup_WorldRaidStudents
{
    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        var admitted = AvailableCharacterIds;
        Show([.. Released.Where(student => !admitted.Contains(student.UniqueId))]);
    }
}

/// <summary>Schools that can be switched on and off; one always stays.</summary>
public sealed class UIWorldRaidSchoolFilterScrollViewController : ScrollViewController<School>
{
    private readonly HashSet<School> chosen = [];

    public void Fill(List<School> schools)
    {
        chosen.Clear();
        // Take copes with an empty list, where nothing is chosen; otherwise the first school
        // starts switched on.
        chosen.UnionWith(schools.Take(1));
        ClearItems();
        AddItems(schools);
        ResetScroll();
    }

    /// <summary>
    /// Follows the order of the list, not the order in which schools were switched on.
    /// </summary>
    public IEnumerable<School> GetSchoolFilters() => Items.Where(chosen.Contains);

    public bool IsFilterOn(School school) => chosen.Contains(school);

    public void Toggle(School school)
    {
        // Remove gives false if the school was off, and it is then added. With A and B on,
        // toggling A leaves B and sends the message. With only A on, A is removed and put straight
        // back, and no message goes out because nothing has changed.
        if (!chosen.Remove(school))
            chosen.Add(school);
        if (chosen.Count == 0)
            chosen.Add(school);
        else
            MessagingSystem.Instance.TriggerMessage(new WorldRaidSchoolFilterClickMessage());
        Refresh();
    }
}

public sealed class UIWorldRaidSchoolFilterScrollViewElement : ScrollViewElement<School>
{
    [Bind] public ZorvButton FilterToggle = null!;
    [Bind] public SceneObject On = null!;
    [Bind] public Picture FilterTexture = null!;
    [Bind] public Label FilterLabel = null!;

    private School school;

    protected override void OnCreate()
    {
        base.OnCreate();
        // Registered once, but reads the field at the time of the click, so a reused row toggles
        // the school it shows now.
        FilterToggle.onClick.Add(() => (controller as UIWorldRaidSchoolFilterScrollViewController)?.Toggle(school));
    }

    public override void SetData(School item)
    {
        school = item;
        UIService.LoadSchoolIcon(item, FilterTexture);
        FilterLabel.Text = ScreenLooks.Localize($"SchoolName_{item}");
        On.SetActive(controller is UIWorldRaidSchoolFilterScrollViewController list && list.IsFilterOn(item));
    }
}
