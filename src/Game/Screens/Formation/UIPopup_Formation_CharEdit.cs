/*
 * Runs the popup in which a team is put together, from loading and opening to its info panel,
 * leader and mulligan choice. Initialize, Begin and InitializeFromPreset only store what is to be
 * edited; OnOpened then fills the cards from it and starts the sorted list. From there on the
 * cards, their leader marks and editingMulliganUniqueIds are the edited state, and the stored team
 * or preset stays as it was. Co_Loading drops any earlier preset, so InitializeFromPreset has to
 * run after it and before OnOpened.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>Chooses the members of a team, or of a saved formation. Nothing is changed before it is confirmed.</summary>
public partial class UIPopup_Formation_CharEdit : UIBase
{
    /// <summary>
    /// The width of a row in both the large and the small list, and also the length to which OnSort
    /// pads the last row.
    /// </summary>
    private const int columnCount = 6;

    public static readonly int MyFilterTabIndex = 0, AssistFilterTabIndex = 1;

    [Bind] public FormationCharEditScrollViewController ScrollView = null!, ScrollViewSmall = null!;
    [Bind] public ZorvToggle changeScrollViewSizeToggle = null!;
    [Bind] public UICharacterSort UICharacterSort = null!;
    /// <summary>
    /// The number of cards decides how many members a team can take. The stored team or preset must
    /// have at least as many places, as SetEchelonSlots reads one for each card.
    /// </summary>
    [Bind] public UICharacterCard[] MainCharacter = [], SupportCharacter = [];
    [Bind] public SceneObject CharacterInfoEmpty = null!;
    [Bind] public UICharacterInfo CharacterInfo = null!;
    [Bind] public SceneObject fullTeamText = null!;
    /// <summary>
    /// Optional parts are null where a layout lacks them, so every use has to allow for that.
    /// </summary>
    [Bind(Optional = true)] public SceneObject? DisableButton, MulliganLockObject, MulliganDisable;
    [Bind] public ZorvButton OkButton = null!;
    [Bind(Optional = true)]
    public ZorvButton? CharacterDetailButton, AutoTeamSettingButton, MulliganButton, EnemyInfoButton,
        AdvantageButton, groupBuffButton;
    [Bind(Optional = true)] public SceneObject[] StageTopographyOn = [];
    [Bind(Optional = true)] public IntTabController? myOrAssistFilterTab;
    [Bind(Optional = true)] public Label? assistUseCountLabel, assistConquestUseLabel;
    [Bind(Optional = true)] public SceneObject? assistMemberCountCheck;

    /// <summary>Lit while somebody in the team counts.</summary>
    [Bind(Optional = true)] public SceneObject? groupBuffOn;

    /// <summary>
    /// Holds UniqueIds, not ServerIds. DisableSlot takes out the id of a member who leaves, so the
    /// list doesn't name students who are gone.
    /// </summary>
    private readonly List<long> editingMulliganUniqueIds = [];
    /// <summary>
    /// The team as it was when editing began. Changes go to the cards, and this one is read to fill
    /// them and to tell the edited team from the others.
    /// </summary>
    protected EchelonObject echelon { get; private set; } = new();
    /// <summary>
    /// The UniqueIds in the order in which the list last showed them, handed to the detail screen
    /// so that it can follow the same order.
    /// </summary>
    private List<long> listed = [];
    /// <summary>
    /// Used up by the first OnSort, which sets it back to 0.
    /// </summary>
    private long startCharacterServerId;
    private SquadType startSquadType;
    private EchelonPresetDB? presetDB;
    private Action<EchelonPresetDB>? savePresetCallback;

    public EchelonType EchelonType { get; private set; } = EchelonType.Adventure;

    /// <summary>The team's number; 0 for a saved formation.</summary>
    public long EchelonId { get; private set; }

    /// <summary>
    /// Decides throughout the class whether members are looked up by UniqueId or ServerId, and
    /// whether marks, checks and assists apply.
    /// </summary>
    public bool FromPreset => presetDB != null;

    protected static ZorvAccount Account => ZorvAccount.Instance;

    private static UIFormation? Formation => UIManager.Instance.Get<UIFormation>();

    /// <summary>The team on the formation screen; null when another one is edited.</summary>
    protected virtual UIEchelonInfo? View => FromPreset || Formation is not UIFormation screen ? null : screen.UIEchelonInfo;

    protected virtual bool HasAssists => View is { IsFromUIContainsAssist: true };

    protected bool IsAssistTab => HasAssists && myOrAssistFilterTab?.Current == AssistFilterTabIndex;

    private IEnumerable<UICharacterCard> Cards => MainCharacter.Concat(SupportCharacter);

    /// <summary>
    /// Evaluated anew on each use, so it reflects the cards at that moment. Empty cards are
    /// skipped, and positions are lost with them.
    /// </summary>
    protected IEnumerable<CharacterObject> Members => Cards.Select(static card => card.CharacterObject).OfType<CharacterObject>();

    public List<long> allCharacterServerId => [.. Members.Select(static who => who.ServerId)];

    protected override void OnCreate()
    {
        base.OnCreate();
        // Has to be set before the toggle's handler is attached, because the handler reads the
        // rows of the current view.
        CurrentScrollView = ScrollView;
        // Its first value is none that the player chose.
        changeScrollViewSizeToggle.Initialize();
        changeScrollViewSizeToggle.OnChanged += OnChangeScrollViewSizeToggle;
        OkButton.onClick.Add(OnClickOk);
        CharacterDetailButton?.onClick.Add(OnClickCharacterDetail);
        AutoTeamSettingButton?.onClick.Add(OnClickAutoTeamSetting);
        MulliganButton?.onClick.Add(OnClickMulligan);
        EnemyInfoButton?.onClick.Add(OnClickEnemyInfo);
        AdvantageButton?.onClick.Add(static () => UIManager.Instance.OpenAsync<UIAdvantageIndexPopup>());
        groupBuffButton?.onClick.Add(OnClickGroupBuff);
        Wire(MainCharacter, SquadType.Main);
        Wire(SupportCharacter, SquadType.Support);
        if (myOrAssistFilterTab != null)
            myOrAssistFilterTab.OnChanged += OnMyOrAssistFilterTabChanged;

        void Wire(UICharacterCard[] cards, SquadType squad)
        {
            for (var i = 0; i < cards.Length; i++)
            {
                // Each handler needs its own copy. The loop variable is shared by all of them and
                // would equal cards.Length by the time a card is touched.
                var index = i;
                cards[i].SceneObject.GetOrAddComponent<ZorvButton>().onClick.Add(() => OnClickSlot(squad, index));
            }
        }
    }

    public void Initialize(EchelonType echelonType, long echelonId, long startCharacter, SquadType startSquadType) =>
        Begin(echelonType, echelonId, Account.EchelonInfo.GetEchelon(echelonType, echelonId), startCharacter, startSquadType);

    /// <summary>
    /// Stores values only; nothing on the screen changes until OnOpened reads them.
    /// </summary>
    protected void Begin(EchelonType echelonType, long echelonId, EchelonObject team, long startCharacter, SquadType startSquadType)
    {
        EchelonType = echelonType;
        EchelonId = echelonId;
        startCharacterServerId = startCharacter;
        // Vehicles have no tab of their own.
        this.startSquadType = startSquadType == SquadType.TSS ? SquadType.None : startSquadType;
        echelon = team;
    }

    /// <summary>`callback` gets the changed formation; saving it is the caller's part.</summary>
    public void InitializeFromPreset(EchelonPresetDB echelonPresetDB, Action<EchelonPresetDB>? callback)
    {
        // A preset belongs to no stage and has no team number, so neutral values replace whatever
        // an earlier use left behind.
        EchelonType = EchelonType.Adventure;
        EchelonId = 0;
        startCharacterServerId = 0;
        startSquadType = SquadType.Main;
        presetDB = echelonPresetDB;
        savePresetCallback = callback;
    }

    public void SetMyOrAssistFilterTab(int tabIndex) => myOrAssistFilterTab?.SetTab(tabIndex);

    public override IEnumerator Co_Loading()
    {
        // Cleared before HasAssists is asked, since View is null for as long as a preset is set. A
        // preset from the last use would otherwise hide the assists and turn the next team into a
        // preset as well.
        presetDB = null;
        savePresetCallback = null;
        yield return base.Co_Loading();
        // Emptied before the toggle is set, so that a change of size doesn't carry old rows into
        // the other view.
        CurrentScrollView.ClearItems();
        changeScrollViewSizeToggle.Value = ListSettings is { SmallScrollView: true };
        Utility.SetActive(myOrAssistFilterTab, HasAssists);
        Utility.SetActive(assistUseCountLabel, HasAssists);
        if (!HasAssists)
            yield break;
        // The list of lenders must have arrived before OnOpened passes it to the sorter.
        yield return RequestAllAssistList();
        SetMyOrAssistFilterTab(MyFilterTabIndex);
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        if (HasAssists && myOrAssistFilterTab != null)
        {
            UICharacterSort.ClanAssistInitialize(Account.ClanAssistInventory.assistList);
            UICharacterSort.ClanMyOrAssistFilterTab(myOrAssistFilterTab);
        }
        // Arena teams and the managing of conquest have no mulligan, so the button is hidden there
        // altogether.
        Utility.SetActive(MulliganButton, EchelonType is not (EchelonType.ArenaAttack or EchelonType.ArenaDefence
            or EchelonType.ConquestManage));
        Utility.SetActive(MulliganLockObject,
            Account.OpenCondition.Check(OpenConditionContent.Mulligan) is { Condition: not OpenCondition.Open });
        Utility.SetActive(EnemyInfoButton, Enemies != null);
        PersonalityIds.Clear();
        SetAutoCharacters();
        // The cards come first: the mulligan marks, the personality ids, the group buff and the
        // mulligan button below are all worked out from the members on them.
        SetEchelonSlots();
        SetMulligan(FromPreset ? presetDB!.MulliganUniqueIds ?? [] : echelon.MulliganUniqueIds);
        SetPersonalityIds();
        RefreshGroupBuff();
        RefreshMulliganButton();
        // The rules of an event are put before the general ones and stay empty for other teams.
        List<SortingRule> ofEvent = [];
        if (EventContentId is long id)
            EventContentService.AppendEventSortingRule(id, true, ref ofEvent);
        // Comes after the cards are filled, because OnSort asks them who is selected. Vehicles are
        // listed too, though OnClickItem doesn't take them.
        UICharacterSort.Initialize([.. Account.CharacterInventory.All, .. Account.TSSInventory.All],
            [.. ofEvent, .. CharacterSortingService.CharacterEchelonSortingList], OnSort,
            EventContentId != null ? Saved<CharacterEchelonEventSortingSaveData>() : Saved<CharacterEchelonSortingSaveData>(), startSquadType,
            EventContentId);
    }

    /// <summary>Of the stage that the team is for: its coins are reasons to choose somebody, too.</summary>
    private long? EventContentId => EchelonType == EchelonType.EventContent && View is UIEchelonInfo view
        && DataManager.Need<EventContentData>().TryGetStageInfo(view.StageId, out var stage) ? stage.EventContentId : null;

    /// <summary>
    /// Null when the player has never saved a sorting of this kind.
    /// </summary>
    private static CharacterSortingSaveData? Saved<T>() where T : CharacterSortingSaveData, new() =>
        ClientSaveDataRepository.Instance.Contains<T>() ? ClientSaveDataRepository.Instance.Get<T>() : null;

    public override void OnClosed()
    {
        base.OnClosed();
        // Tells the formation screen that this popup no longer covers it.
        if (Formation is UIFormation screen)
            screen.UIEchelonInfo.OpenCharacterDetailOrFormationPopup = false;
    }

    // The cards of the team.

    protected virtual void SetEchelonSlots()
    {
        // A preset names kinds of students, so the player's own copy is looked up. A team names
        // single copies, which may also be borrowed. The leader marks follow afterwards, since
        // SetCharacterCard switches them off.
        Fill(MainCharacter, i => FromPreset ? OwnedOf(presetDB!.StrikerUniqueIds[i]) : MemberOf(echelon.MainServerId[i]));
        Fill(SupportCharacter, i => FromPreset ? OwnedOf(presetDB!.SpecialUniqueIds[i]) : MemberOf(echelon.SupportServerId[i]));
        foreach (var card in MainCharacter)
            SetLeaderMark(card, card.CharacterObject is CharacterObject who && (FromPreset ? who.UniqueId == presetDB!.LeaderUniqueId
                : who.ServerId == echelon.LeaderServerId));
        ChooseLeader();

        void Fill(UICharacterCard[] cards, Func<int, CharacterObject?> who)
        {
            for (var i = 0; i < cards.Length; i++)
                SetCharacterCard(cards[i], who(i));
        }
    }

    /// <summary>
    /// Gives null for an empty place and for a student the player doesn't have, so her card stays
    /// empty.
    /// </summary>
    private static CharacterObject? OwnedOf(long uniqueId) =>
        uniqueId == 0 ? null : Account.CharacterInventory.FindObjectsSameUniqueId(uniqueId)?[0];

    /// <summary>
    /// The player's own students are searched first, then the lent ones. An id found in neither
    /// gives null, as can happen when a lender has withdrawn a student.
    /// </summary>
    protected static CharacterObject? MemberOf(long serverId) =>
        serverId == 0 ? null : Account.CharacterInventory.Find(serverId) ?? Account.ClanAssistInventory.FindAssist(serverId);

    /// <summary>Null empties the card.</summary>
    private void SetCharacterCard(UICharacterCard card, CharacterObject? character)
    {
        // All marks go first, so that none is left from the previous member. This includes the
        // leader mark: after filling cards, ChooseLeader has to run or the team may have no
        // leader.
        card.DisableAllMark();
        SetLeaderMark(card, false);
        card.SetData(character, false, RewardTag.Default);
        if (character == null || FromPreset)
            return;
        Utility.SetActive(card.UsingMark, IsUsing(character.ServerId));
        Utility.SetActive(card.ReadyMark, IsReady(character.ServerId));
        Utility.SetActive(card.BlackListMark, IsBlackList(character));
        Utility.SetActive(card.AssistMark, character.AssistDB != null);
    }

    protected virtual void SetLeaderMark(UICharacterCard targetCard, bool on) => Utility.SetActive(targetCard.LeaderMark, on);

    /// <summary>
    /// The mark itself is the only record of who leads; saving reads it from here. Code that shows
    /// or hides LeaderMark therefore changes the team's leader.
    /// </summary>
    private static bool IsLeader(UICharacterCard card) => card.LeaderMark is { ActiveSelf: true };

    /// <summary>The first of the player's own leads when there is no leader.</summary>
    private void ChooseLeader()
    {
        // An existing leader is kept. If only borrowed students are on the main cards nobody is
        // marked, and Edited then stores 0.
        if (!Array.Exists(MainCharacter, IsLeader)
            && Array.Find(MainCharacter, static card => card.CharacterObject is { AssistDB: null }) is UICharacterCard first)
            SetLeaderMark(first, true);
    }

    private void SetMulligan(IReadOnlyList<long> uniqueIds)
    {
        // The list is cleared before the new ids are added, so the caller must not pass this same
        // list. OnClickMulligan hands the popup a copy for that reason.
        editingMulliganUniqueIds.Clear();
        editingMulliganUniqueIds.AddRange(uniqueIds);
        foreach (var card in Cards)
            card.SetMulliganMark(card.CharacterObject is CharacterObject who && uniqueIds.Contains(who.UniqueId));
    }

    /// <summary>Without anybody there is nothing to choose from.</summary>
    private void RefreshMulliganButton()
    {
        // While the function is locked the button stays touchable even for an empty team, as a
        // touch then explains what is missing.
        var isOff = MulliganLockObject is not { ActiveSelf: true } && !Members.Any();
        Utility.SetActive(MulliganDisable, isOff);
        MulliganButton?.isColliderEnabled = !isOff;
    }

    private void OnClickMulligan()
    {
        // The lock is checked first, so its reason appears even when the team has no members.
        if (Account.OpenCondition.Check(OpenConditionContent.Mulligan) is { Condition: not OpenCondition.Open, Reason: var reason })
            Account.OpenCondition.ShowOpenConditionLockPopup(OpenConditionContent.Mulligan, reason);
        else if (Members.Any())
            UIManager.Instance.OpenAsync<UIPopup_Mulligan>(popup =>
                popup.SetData([.. MainCharacter.Select(static card => card.CharacterObject)],
                    [.. SupportCharacter.Select(static card => card.CharacterObject)], [.. editingMulliganUniqueIds], SetMulligan));
    }

    // The stage.

    private Action<UIEnemyInfoPopup>? Enemies => View is UIEchelonInfo view ? FormationStage.EnemiesOf(view.FromUI, view.StageId) : null;

    private void OnClickEnemyInfo()
    {
        // The button is hidden without enemies, but the stage is asked again here, since Enemies
        // is worked out on each call.
        if (Enemies is Action<UIEnemyInfoPopup> fill)
            UIManager.Instance.OpenAsync(fill);
    }

    private Dictionary<School, int>? BuffedSchools => View?.CountBuffedSchools(Members);

    protected virtual void RefreshGroupBuff()
    {
        var schools = BuffedSchools;
        // Null means that the stage has no such buff and hides the button. An empty result keeps
        // the button but leaves it unlit.
        Utility.SetActive(groupBuffButton, schools != null);
        Utility.SetActive(groupBuffOn, schools is { Count: > 0 });
    }

    private void OnClickGroupBuff()
    {
        if (View is not UIEchelonInfo view || BuffedSchools is not Dictionary<School, int> schools)
            return;
        // Conquest has its own popup for this. For other stages nothing opens when there are no
        // group buffs to show.
        if (view.FromUI == UIFormation.From.Conquest)
            UIPopup_ConquestRecommandSchool.OpenForBattle(view.StageId, schools);
        else if (SkillService.GetWeekDungeonGroupBuffs(view.StageId) is { Count: > 0 } buffs)
            UIManager.Instance.OpenAsync<UIGroupBuffPopup>(popup => popup.SetFormationTab(view.StageId, buffs, schools));
    }

    // What speaks against a student.

    public virtual bool IsUsing(long serverId) => View?.IsUsing(serverId) == true;

    /// <summary>
    /// Without a View the comparison with true gives false, so in a preset no student is ever held
    /// back. IsUsing and IsBlackList work the same way.
    /// </summary>
    public virtual bool IsReady(long serverId) => View?.IsReady(serverId) == true;

    public virtual bool IsBlackList(CharacterObject character) => View?.IsForbiddenCharacter(character) == true;

    /// <summary>Why a student that is shown dark can't be chosen, or what she does meanwhile.</summary>
    public virtual string Explain(string key) => DataManager.Need<LocalizeData>().GetText(key);

    /// <summary>
    /// A single member who is in use, ready elsewhere or forbidden is enough to block the whole
    /// team.
    /// </summary>
    protected virtual bool ShouldOkButtonBeDisabled() =>
        !FromPreset && Members.Any(who => IsUsing(who.ServerId) || IsReady(who.ServerId) || IsBlackList(who));

    public void RefreshOkButton()
    {
        // A layout without the disabled button keeps the normal one always on. Otherwise exactly
        // one of the two is shown.
        if (DisableButton == null)
            return;
        var isOff = ShouldOkButtonBeDisabled();
        OkButton.SceneObject.SetActive(!isOff);
        DisableButton.SetActive(isOff);
    }

    public void SetCharacterInfo(CharacterObject? character)
    {
        CharacterInfo.SetData(character);
        CharacterInfoEmpty.SetActive(character == null);
        // Lit only for a student who could join but finds every card of her squad taken. With one
        // card still free, or when she is in the team already, it stays dark.
        fullTeamText.SetActive(character != null && !ContainsSlot(character) && CanAddCharacter(character)
            && Array.TrueForAll(CardsOf(character.SquadType), static card => card.CharacterObject != null));
        // The position in the array is the numeric value of StageTopography, so at most one icon
        // lights up and the order of the bound objects has to match the enum. With no student or
        // no stage all are off.
        for (var i = 0; i < StageTopographyOn.Length; i++)
            StageTopographyOn[i].SetActive(character != null && View is { FromUI: not UIFormation.From.Lobby }
                && Formation!.StageTopography == (StageTopography)i);
    }

    /// <summary>The guide waits for the first team: nothing leads away from it.</summary>
    public bool IsFirstLesson => TaskManager.Instance.GetTask<TutorialTask>()?.IsTutorialAdventureBattleStateCheck() == true;

    private void OnClickCharacterDetail()
    {
        if (IsFirstLesson || CharacterInfo.CharacterObject is not CharacterObject who)
            return;
        // A borrowed student isn't in the player's inventory, where the detail screen's student is
        // looked up, so a message is shown instead.
        if (who.AssistDB != null)
            UIManager.Instance.OpenAsync<UIPopup_System>(static popup =>
                popup.InitializeWithKey("UI_FORMATION_BUTTON_ECHELONEDIT", "AssistCharacterNotShowDetailInfo", "BUTTON_OK", null));
        else
            OpenCharacterDetail(who.ServerId);
    }

    /// <summary>The edit is dropped: a student that grows comes back to the team as it was.</summary>
    public virtual void OpenCharacterDetail(long serverId)
    {
        if (Account.CharacterInventory.Find(serverId) is not CharacterObject who)
            return;
        // Both popups are closed before the detail screen opens. The edit lives only on the cards,
        // so closing without Save leaves the account's team as it was.
        UIManager.Instance.Close(this);
        UIManager.Instance.Close<UIPopup_Formation_Preset>();
        UICharacterDetail.Open(who.UniqueId, listed, null);
    }

    public override void Sample()
    {
        // The sample account has to be filled first, because Initialize reads its first adventure
        // team at once.
        SampleAccount.FillTeam();
        Initialize(EchelonType.Adventure, 1, SampleAccount.FirstStudent, SquadType.Main);
    }
}
