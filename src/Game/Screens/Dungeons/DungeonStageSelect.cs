/*
 * Shows the stages of one dungeon as a scrolling list and plays what the last battle has changed.
 * The base class draws the title, tickets, event note and list in ShowContents, while its two
 * subclasses supply the stages, the ticket, the event target and the texts. After drawing,
 * CoTellNews waits for the opening animation, then plays the new stars and after them the
 * unlocking of stages. Each unit draws one DungeonStage, and a click opens the entry popup,
 * explains the lock or leaves a closed dungeon. The dungeon's type should be set before opening; a
 * later change needs ShowContents again.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>The stages of one dungeon. A player that comes back from a battle sees the new stars and what they have opened.</summary>
public abstract class DungeonStageSelect : UIBase
{
    [Bind] public Label dungeonTitle = null!, description = null!, ticketLabel = null!;
    [Bind] public Sprite ticketSprite = null!;
    [Bind] public Picture dungeonTexture = null!, place = null!;
    [Bind(Optional = true)] public Label? openWeekDaysLabel, rewardEventInfo;
    [Bind(Optional = true)] public SceneObject? rewardEventDisplay;
    [Bind] public Grid grid = null!;
    [Bind] public UIWeekDungeonStageUnit stageUnit = null!;

    /// <summary>
    /// Grows to the longest list shown so far and never shrinks; units that aren't needed are
    /// hidden. Code that goes through it must therefore check which ones are active.
    /// </summary>
    private readonly List<UIWeekDungeonStageUnit> units = [];
    private ScrollView? scrollView;

    /// <summary>
    /// Looked up above the grid at first use and kept afterwards.
    /// </summary>
    private ScrollView Scroll => scrollView != null ? scrollView : scrollView = grid.GetComponentInParent<ScrollView>()!;

    /// <summary>
    /// Read anew at each drawing. The order matters: it is the order on screen, and the last
    /// reached stage in it counts as the newest.
    /// </summary>
    protected abstract IEnumerable<DungeonStage> Stages { get; }

    protected abstract CurrencyTypes Ticket { get; }

    protected abstract EventTargetType RewardTarget { get; }

    /// <summary>The stage whose stars the last battle has changed; 0 once that is told.</summary>
    protected abstract long LatestClear { get; }

    /// <summary>
    /// Gives the same stage as LatestClear and uses it up. ShowList only looks at LatestClear;
    /// CoTellNews takes it, so the stars are played once.
    /// </summary>
    protected abstract long TakeLatestClear();

    protected abstract void ShowTexts();

    protected override void OnCreate()
    {
        base.OnCreate();
        // The ticket count and the event note can change while the screen is open, so each is
        // redrawn alone when its message comes. The list and its scroll position aren't touched.
        this.Hear<CurrencyUpdateMessage>(_ => ShowTicket());
        this.Hear<EventRewardIncreaseResponseMessage>(_ => ShowRewardIncrease());
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        UIManager.Instance.RecordLogEnterUI(Name);
        // The contents are drawn without waiting for the answer. When it arrives, the response
        // message redraws the event note.
        NetworkTaskManager.Send<EventRewardIncreaseNetworkTask>();
        ShowContents();
    }

    protected void ShowContents()
    {
        ShowTexts();
        ShowTicket();
        ShowRewardIncrease();
        // Must come before CoTellNews: the list scrolls to LatestClear, which the routine uses up,
        // and the routine plays its animations on the units that are filled here.
        ShowList();
        StartRoutine(CoTellNews());
    }

    private void ShowTicket()
    {
        ticketLabel.Text = DataManager.Need<CurrencyData>().GetCurrencyCurrencyOverDayMax(Ticket);
        UIService.SetCurrencySprite(ticketSprite, Ticket);
    }

    private void ShowRewardIncrease() => DungeonNews.Show(rewardEventDisplay, rewardEventInfo, RewardTarget);

    private void ShowList()
    {
        var stages = Stages.ToList();
        // Adds only the units that are missing: with 3 units and 5 stages, two are made. If 4
        // stages follow, the fifth unit is hidden and waits for a longer list.
        while (units.Count < stages.Count)
            units.Add(Utility.InstanceWithTemplate(stageUnit, grid.Transform));
        for (var i = 0; i < units.Count; i++)
        {
            units[i].SceneObject.SetActive(i < stages.Count);
            if (i < stages.Count)
                units[i].SetData(stages[i]);
        }
        // The grid is laid out and the scroll view reset before the move below, whose distance is
        // counted in cells from the first stage.
        grid.Reposition();
        Scroll.Panel.UpdateAnchors();
        Scroll.ResetPosition();
        // To what was just played, or else to the newest.
        var shown = stages.FindIndex(stage => stage.Id == LatestClear);
        // Nothing is found when no clear is waiting to be told, or when it belongs to another
        // dungeon. If no stage is reached either, the index stays -1 and the move uses 0.
        if (shown < 0)
            shown = stages.FindLastIndex(static stage => stage.IsReached);
        // The target is the index times the cell height: the fifth stage has index 4, so cells of
        // 120 give 480.
        Utility.Move(Scroll, Math.Max(0, shown) * grid.Cell.Y, stages.Count, grid.Cell.Y, false, 0);
    }

    private IEnumerator CoTellNews()
    {
        // The animations would otherwise start while the screen itself is still opening.
        while (!IsAnimationEnd)
            yield return null;
        var shown = units.FindAll(static unit => unit.SceneObject.ActiveSelf);
        // The clear is taken even if no shown unit has that stage, so it won't be told on a later
        // visit. If one has it, the unlocking waits until its stars are done.
        if (TakeLatestClear() is > 0 and var cleared && shown.Find(unit => unit.StageId == cleared) is UIWeekDungeonStageUnit improved)
            yield return new WaitSeconds(improved.PlayClearAnimation());
        var opened = shown.FindAll(static unit => unit.NeedToPlayUnlocking());
        // Max calls PlayUnlockAnimation on each unit, which starts them all together, and the
        // longest time is waited for. The count is checked first because Max throws on an empty
        // list.
        if (opened.Count > 0)
            yield return new WaitSeconds(opened.Max(static unit => unit.PlayUnlockAnimation()));
    }

    /// <summary>The dungeon's picture, and its place without anybody behind the list.</summary>
    protected void ShowPlace(string dungeon)
    {
        // Both pictures share one name: for WeekDungeon_Image_ChaserA the second is
        // WeekDungeon_Image_ChaserA_Place.
        UIService.SetUITexture(dungeonTexture, $"UIs/01_Common/17_WeekDungeon/{dungeon}", "");
        UIService.SetUITexture(place, $"UIs/01_Common/17_WeekDungeon/{dungeon}_Place", "");
    }

    protected static void OpenEntry(bool isWeekDungeon, long stageId) =>
        UIManager.Instance.OpenAsync<UIWeekDungeonEnterPopup>(popup => popup.SetData(isWeekDungeon, stageId));
}

/// <summary>
/// Serves both the chases and the daily missions. IsChase separates them: it decides the event
/// target, the shop buttons, the story on opening and what the lobby below shows.
/// </summary>
public sealed class UIWeekDungeonStageSelect : DungeonStageSelect
{
    [Bind] public UIFavouredSchool[] SchoolBuffs = [];
    [Bind(Optional = true)] public UICategoryShopButton? categoryShopButton;

    /// <summary>What chases bring is spent here alone.</summary>
    [Bind(Optional = true)] public UICategoryShopButton? supplyShopButton;

    /// <summary>
    /// Which dungeon is shown. Stages, ticket and texts all follow from it, so a change while the
    /// screen is open shows only after ShowContents.
    /// </summary>
    private WeekDungeonType dungeonType = WeekDungeonType.ChaserA;

    private static WeekDungeonTask Task => TaskManager.Instance.GetOrAddTask<WeekDungeonTask>();

    private static WeekDungeonData Dungeons => DataManager.Need<WeekDungeonData>();

    private bool IsChase => dungeonType is WeekDungeonType.ChaserA or WeekDungeonType.ChaserB or WeekDungeonType.ChaserC;

    public override List<string>? needStackUIs => [nameof(UILobby), nameof(UIWork), nameof(UIWeekDungeonLobby)];

    protected override IEnumerable<DungeonStage> Stages =>
        Task.StagesOf(dungeonType).OrderBy(static row => row.Difficulty).Select(DungeonStage.Of);

    protected override CurrencyTypes Ticket => WeekDungeonData.GetCurrencyTypeForWeekDungeonType(dungeonType);

    protected override EventTargetType RewardTarget => IsChase ? EventTargetType.Chaser : EventTargetType.WeekDungeon;

    protected override long LatestClear => Task.LatestClearStageId;

    protected override long TakeLatestClear() => Task.TakeLatestClear();

    /// <summary>Chases were introduced in their lobby; each of the daily missions has a story of its own.</summary>
    public override void OnOpened(bool isBack)
    {
        // The base has already drawn the contents here. For a daily mission ShowContents is also
        // handed over as a callback, so it must bear being run more than once.
        base.OnOpened(isBack);
        if (!IsChase)
            ShowContentScenarioOnOpen($"WeekDungeon_{dungeonType}_Enter", null, ShowContents, null);
    }

    /// <summary>
    /// The first counts. None is open any more when a battle has ended after the change of the day; then the screen stays with what it
    /// showed.
    /// </summary>
    public void SetData(IEnumerable<WeekDungeonType> types) => dungeonType = types.Append(dungeonType).First();

    /// <summary>
    /// An id without a row leaves the type as it was.
    /// </summary>
    public void SetData(long weekDungeonId)
    {
        if (Dungeons.TryGetDungeonExcel(weekDungeonId, out var row))
            dungeonType = row.WeekDungeonType;
    }

    /// <summary>While it is open.</summary>
    public void ChangeWeekDungeonType(IEnumerable<WeekDungeonType> types, Action? onFinished)
    {
        // The type is set first because ShowContents reads it; onFinished is called once the
        // contents are drawn, without waiting for the animations.
        SetData(types);
        ShowContents();
        onFinished?.Invoke();
    }

    public void ApplyShortcut(long stageId) => OpenEntry(true, stageId);

    /// <summary>The lobby below must know which of its two contents it shows.</summary>
    protected override IEnumerator CreateStackUI()
    {
        // The base must finish first, since the lobby is looked for right after it. If there is
        // none, nothing is set.
        yield return base.CreateStackUI();
        if (UIManager.Instance.Get<UIWeekDungeonLobby>() is UIWeekDungeonLobby lobby)
            lobby.Initialize(IsChase ? ContentType.Chaser : ContentType.WeekDungeon);
    }

    protected override void ShowTexts()
    {
        dungeonTitle.Text = ScreenLooks.Localize($"WeekDungeon_Title_{dungeonType}");
        description.Text = ScreenLooks.Localize($"WeekDungeon_Description_{dungeonType}");
        openWeekDaysLabel?.Text = DungeonDays.Of(dungeonType);
        Utility.SetActive(categoryShopButton, IsChase);
        Utility.SetActive(supplyShopButton, IsChase);
        ShowPlace($"WeekDungeon_Image_{dungeonType}");
        // Several buffs can share one OriginBuffId; only the first of them counts, so a school
        // isn't listed again for each. Without buffs the list is empty.
        var schools = (SkillService.GetWeekDungeonGroupBuffs(dungeonType) ?? []).DistinctBy(static buff => buff.OriginBuffId)
            .Select(static buff => buff.School).ToList();
        // Slots beyond the schools get null and hide themselves: with one school and three slots,
        // the last two vanish. Schools beyond the slots aren't shown.
        for (var i = 0; i < SchoolBuffs.Length; i++)
            SchoolBuffs[i].SetData(i < schools.Count ? schools[i] : null);
    }

    public override void Sample()
    {
        SampleAccount.Fill();
        // Takes the first type that is open now; if none is, the current one stays.
        SetData(Dungeons.GetOpenWeekDungeonTypes(ServerClock.Now));
    }
}

/// <summary>
/// The list for one school. Its tickets and event target are the same for each school, so only the
/// stages, texts and pictures depend on DungeonType.
/// </summary>
public sealed class UISchoolDungeonStageSelect : DungeonStageSelect
{
    public SchoolDungeonType DungeonType { get; private set; } = SchoolDungeonType.SchoolA;

    private static SchoolDungeonTask Task => TaskManager.Instance.GetOrAddTask<SchoolDungeonTask>();

    private static SchoolDungeonData Dungeons => DataManager.Need<SchoolDungeonData>();

    public override List<string>? needStackUIs => [nameof(UILobby), nameof(UIWork), nameof(UISchoolDungeonLobby)];

    protected override IEnumerable<DungeonStage> Stages =>
        Dungeons.FindDungeons(DungeonType).OrderBy(static row => row.Difficulty).Select(DungeonStage.Of);

    protected override CurrencyTypes Ticket => CurrencyTypes.SchoolDungeonTotalTicket;

    protected override EventTargetType RewardTarget => EventTargetType.SchoolDungeon;

    protected override long LatestClear => Task.LatestClearStageId;

    protected override long TakeLatestClear() => Task.TakeLatestClear();

    /// <summary>
    /// Only stores the type; on a screen that is already open nothing is redrawn.
    /// </summary>
    public void SetData(SchoolDungeonType type) => DungeonType = type;

    /// <summary>A shortcut on the open screen must not leave the stages of another school there.</summary>
    public void SetData(long stageId)
    {
        // Unlike the week dungeons, an unknown stage doesn't keep the current type but falls back
        // to SchoolA.
        DungeonType = Dungeons.TryGetDungeonExcel(stageId, out var row) ? row.DungeonType : SchoolDungeonType.SchoolA;
        // Redraws only a screen that is open and has finished its opening animation. One that
        // isn't open yet draws itself in OnOpened.
        if (UIManager.Instance.IsOpened<UISchoolDungeonStageSelect>() && IsAnimationEnd)
            ShowContents();
    }

    public void ApplyShortcut(long stageId) => OpenEntry(false, stageId);

    protected override void ShowTexts()
    {
        dungeonTitle.Text = ScreenLooks.Localize($"UI_SchoolDungeon_Main_{DungeonType}");
        description.Text = ScreenLooks.Localize($"SchoolDungeon_Description_{DungeonType}");
        openWeekDaysLabel?.Text = ScreenLooks.Localize("UI_Dungeon_EveryDay");
        ShowPlace($"SchoolDungeon_Image_{DungeonType}");
    }

    public override void Sample() => SampleAccount.Fill();
}

/// <summary>A school whose students strengthen a whole team in this chase.</summary>
public sealed class UIFavouredSchool : Behaviour
{
    [Bind] public Picture SchoolIcon = null!;
    [Bind] public Label SchoolName = null!;

    public void SetData(School? school)
    {
        // Null hides the whole entry, and its old icon and name are left as they are.
        SceneObject.SetActive(school != null);
        if (school is not School shown)
            return;
        UIService.LoadSchoolIcon(shown, SchoolIcon);
        SchoolName.Text = UIService.GetSchoolNameInCollection(shown);
    }
}

/// <summary>A stage of a dungeon in the list.</summary>
public sealed class UIWeekDungeonStageUnit : Behaviour
{
    [Bind] public SceneObject able = null!, disable = null!;
    [Bind] public Label[] stageNumbers = [], stageNames = [];
    [Bind] public CampaignMissionDisplay[] stars = [];
    [Bind] public ZorvButton enterButton = null!, disableButton = null!;
    [Bind] public UISmallParcelCard[] gifts = [];
    [Bind] public StageClearIconPlayer clearIconPlayer = null!;
    [Bind] public StageOpenConditionController stageOpenConditionController = null!;

    /// <summary>
    /// Null until the first SetData; StageId is 0 then, which matches no clear, as only ids above 0
    /// are looked for.
    /// </summary>
    private DungeonStage? stage;

    public long StageId => stage?.Id ?? 0;

    protected override void OnCreate()
    {
        enterButton.onClick.Add(Enter);
        disableButton.onClick.Add(TellWhyLocked);
    }

    private void Enter()
    {
        if (stage is not DungeonStage chosen)
            return;
        // Asked again at the click, because the game's day may have changed since the unit was
        // drawn. A stage that has closed leads back out instead of opening the entry popup.
        if (chosen.IsOpen)
            UIManager.Instance.OpenAsync<UIWeekDungeonEnterPopup>(popup => popup.SetData(chosen.IsWeekDungeon, chosen.Id));
        else
            chosen.LeaveClosedDay();
    }

    /// <summary>
    /// Units are used again for other stages, so whatever the last one has set must be overwritten
    /// or hidden here.
    /// </summary>
    public void SetData(DungeonStage data)
    {
        stage = data;
        foreach (var label in stageNumbers)
            label.Text = data.Number;
        foreach (var label in stageNames)
            label.Text = data.Name;
        ShowGifts(data.Rewards);
        data.ShowGoals(stars);
        data.ShowClear(clearIconPlayer);
        // Reached and open are separate: a daily stage that is reached but closed today looks
        // able, yet its lock display stays hidden.
        able.SetActive(data.IsReached);
        disable.SetActive(!data.IsReached);
        // Its lock comes off on a day on which it can be entered.
        stageOpenConditionController.SceneObject.SetActive(data.IsOpen);
        // A closed stage isn't checked for unlocking. Its condition display is inactive, so
        // NeedToPlayUnlocking leaves it out as well.
        if (!data.IsOpen)
            return;
        if (data.IsWeekDungeon)
            stageOpenConditionController.CheckForWeekDungeon(data.Id);
        else
            stageOpenConditionController.CheckForSchoolDungeon(data.Id);
    }

    private void ShowGifts(List<(ParcelInfo Parcel, RewardTag Tag)> rewards)
    {
        // Cards without a reward are hidden, and rewards beyond the number of cards aren't shown.
        for (var i = 0; i < gifts.Length; i++)
        {
            gifts[i].SceneObject.SetActive(i < rewards.Count);
            if (i < rewards.Count)
                gifts[i].Init(rewards[i].Parcel, rewards[i].Tag);
        }
    }

    private void TellWhyLocked()
    {
        // Names the stage that must be won first. When there is none before this one, the click
        // does nothing.
        if (stage?.Before is DungeonStage before)
            UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.Initialize(ScreenLooks.Localize("POPUP_TITLE_NOTICE"),
                ScreenLooks.Localize("UI_WeekDungeon_Opencondition", before.Number, before.Name),
                ScreenLooks.Localize("BUTTON_OK"), null));
    }

    /// <summary>
    /// The condition display must be active too, since SetData hides it for closed stages and what
    /// it held for an earlier stage may remain.
    /// </summary>
    public bool NeedToPlayUnlocking() =>
        SceneObject.ActiveSelf && stageOpenConditionController is { SceneObject.ActiveSelf: true, NeedDirecting: true };

    // Each gives the seconds that it takes.

    public float PlayUnlockAnimation() => stageOpenConditionController.PlayAnimation();

    /// <summary>
    /// Starts the animation and returns at once; CoTellNews waits for the seconds given.
    /// </summary>
    public float PlayClearAnimation() => clearIconPlayer.Play();
}
