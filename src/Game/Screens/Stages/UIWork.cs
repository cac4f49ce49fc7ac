/*
 * Runs the work screen, from which the player enters the campaign, stories, raids, arena and
 * dungeons, along with its background scenes, chapter display and ticket dots. Co_Loading picks
 * one scene by TargetSpineId and syncs the open conditions before the base class loads. OnOpened
 * refreshes dots, season marks and lock states, and hides the event marks until a reply brings
 * them back. The week, chase and school dungeon buttons share Enter, which requests the stage list
 * and checks the open condition before a screen opens.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>Between the lobby and everything that is fought.</summary>
public sealed class UIWork : UIBase
{
    [Bind]
    public ZorvButton missionButton = null!, storyButton = null!, raidButton = null!, arenaButton = null!, weekDungeonButton = null!,
        chaseDungeonButton = null!;
    [Bind(Optional = true)] public ZorvButton? schoolDungeonButton, timeattackDungeonButton, eliminateRaidButton;
    [Bind(Optional = true)]
    public List<SceneObject> campaignEventRewardIncreaseIndicatorList = [], chaserEventRewardIncreaseIndicatorList = [],
    weekEventRewardIncreaseIndicatorList = [],
        schoolEventRewardIncreaseIndicatorList = [], timeattackOpenIndicatorList = [], raidOpenIndicatorList = [],
        eliminateRaidOpenIndicatorList = [], arenaOpenIndicatorList = [];

    [Bind(Optional = true)] public List<UIWorkSpineSet> spineSets = [];
    [Bind(Optional = true)] public UISmallBannerScrollViewController? smallBanners;

    private UIWorkStageNameDisplay? stageNameDisplay;

    /// <summary>Whose scene is shown; set before the screen loads. An unknown one shows the first.</summary>
    public long TargetSpineId { get; set; }

    /// <summary>
    /// Stays 0 until InitSpine has found a valid set; afterwards it is the id of the scene that is
    /// shown, which can differ from the one first asked for.
    /// </summary>
    public long LoadedSpineId { get; private set; }

    public UIWorkStageNameDisplay? StageNameDisplay => UIService.GetComponentInChildren(this, ref stageNameDisplay);

    private static ZorvAccount Account => ZorvAccount.Instance;

    protected override void OnCreate()
    {
        base.OnCreate();
        missionButton.onClick.Add(static () => UIManager.Instance.OpenAsync<UIStageSelect>());
        storyButton.onClick.Add(static () => UIManager.Instance.OpenAsync(nameof(UIScenarioMode_ModeSelect)));
        raidButton.onClick.Add(static () => UIManager.Instance.OpenAsync<UIRaidLobby>());
        arenaButton.onClick.Add(OnClickArena);
        weekDungeonButton.onClick.Add(() => StartRoutine(co_EnterUIWeekDungeonLobby(ContentType.WeekDungeon)));
        chaseDungeonButton.onClick.Add(() => StartRoutine(co_EnterUIWeekDungeonLobby(ContentType.Chaser)));
        schoolDungeonButton?.onClick.Add(() => StartRoutine(co_EnterSchoolDungeonLobby()));
        timeattackDungeonButton?.onClick.Add(() => StartRoutine(Account.TimeAttackObject.Co_EnterTimeAttackDungeonLobby()));
        eliminateRaidButton?.onClick.Add(static () => UIManager.Instance.OpenAsync<UIEliminateRaidLobby>());
    }

    public override IEnumerator Co_Loading()
    {
        // The region's picture loads beside the student.
        StageNameDisplay?.Refresh();
        // The steps are yielded one after another, so the scene is set up before the conditions
        // are synced, and the base class loads last.
        yield return InitSpine();
        yield return Account.OpenCondition.CheckEventOpenConditionsAndSync();
        yield return base.Co_Loading();
    }

    private IEnumerator InitSpine()
    {
        // Sorting by id makes the fallback predictable: with valid ids 3, 1 and 2 and a target of
        // 9, set 1 is shown.
        UIWorkSpineSet[] valid = [.. spineSets.Where(static set => set.IsValid).OrderBy(static set => set.Id)];
        if (valid.Length == 0)
            yield break;
        var shown = valid.FirstOrDefault(set => set.Id == TargetSpineId) ?? valid[0];
        // Written back, so that an unknown target is replaced by the id really in use.
        TargetSpineId = shown.Id;
        // Switches the chosen scene on and the others off. The filter on IsValid has already ruled
        // out a null Scene.
        foreach (var set in valid)
            set.Scene!.SceneObject.SetActive(set == shown);
        var container = shown.Scene!.GetComponentInChildren<SpineChatDialogContainer>(includeInactive: true);
        // GetOrAddComponent keeps a second loading of the same scene from stacking these
        // components.
        shown.Scene.SceneObject.GetOrAddComponent<SafeAreaScaler>();
        shown.Scene.SceneObject.GetOrAddComponent<UIBackgroundExtender>();
        // Set before the check for a dialog container, so a scene without one counts as loaded
        // too.
        LoadedSpineId = TargetSpineId;
        if (container == null)
            yield break;
        yield return new Answer(container.InitSpine);
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        UIManager.Instance.RecordLogEnterUI(Name);
        Account.OpenCondition.Refresh();
        GetComponentInChildren<UIWorkTicketReddot>()?.SetRedDot();
        foreach (var badge in GetComponentsInChildren<LobbyRedDot>())
            badge.SetRedDot();
        ResourceService.HasCampaign = false;
        // Answers false for each event type, which clears marks left from an earlier opening until
        // the new reply is in.
        ShowRewardIncreases(static _ => false);
        Show(raidOpenIndicatorList, Account.RaidObject.RaidSeasonType == RaidSeasonType.Open);
        Show(eliminateRaidOpenIndicatorList, Account.EliminateRaidObject.RaidSeasonType == RaidSeasonType.Open);
        Show(timeattackOpenIndicatorList, TimeAttackDungeonObject.IsSeasonOpen());
        Show(arenaOpenIndicatorList, Account.ArenaObject.IsSeasonOpen);
        // Detaching first leaves a single registration if the screen is opened again before the
        // last reply came.
        MessagingSystem.Instance.DetachListener<EventRewardIncreaseResponseMessage>(HandleEventRewardIncreaseResponseMessage);
        MessagingSystem.Instance.AttachListener<EventRewardIncreaseResponseMessage>(HandleEventRewardIncreaseResponseMessage);
        // Sent only after the listener is attached, so the reply cannot arrive unheard.
        NetworkTaskManager.Send<EventRewardIncreaseNetworkTask>();
        // Includes inactive buttons, so that one hidden at the moment is checked as well.
        foreach (var controller in GetComponentsInChildren<OpenConditionButtonController>(includeInactive: true))
            controller.Check(true);
        // Repeated here although loading did it already, so that stages cleared since then count
        // when the player comes back.
        StageNameDisplay?.Refresh();
        if (smallBanners != null)
            smallBanners.Initialize(fromLobby: false);
    }

    private static void Show(List<SceneObject> marks, bool on)
    {
        foreach (var mark in marks)
            mark.SetActive(on);
    }

    /// <summary>Once for each opening.</summary>
    public bool HandleEventRewardIncreaseResponseMessage(BaseMessage message)
    {
        // Detaches before any check, so the listener is gone even when the message is then
        // ignored. The next OnOpened attaches it again.
        MessagingSystem.Instance.DetachListener<EventRewardIncreaseResponseMessage>(HandleEventRewardIncreaseResponseMessage);
        // The reply can arrive after the screen has been destroyed, when there are no marks left
        // to switch.
        if (SceneObject == null || message is not EventRewardIncreaseResponseMessage)
            return false;
        ShowRewardIncreases(static type => Account.EventInfo.GetActivatedEventRewardIncrease(type) != null);
        return true;
    }

    /// <summary>
    /// Takes the test as a function, so the same mapping from event type to mark list serves both
    /// for clearing the marks and for showing the active ones.
    /// </summary>
    private void ShowRewardIncreases(Func<EventTargetType, bool> isActive)
    {
        // One set of marks stands for both difficulties, so an increase on either of them lights
        // it.
        Show(campaignEventRewardIncreaseIndicatorList,
            isActive(EventTargetType.Campaign_Normal) || isActive(EventTargetType.Campaign_Hard));
        Show(chaserEventRewardIncreaseIndicatorList, isActive(EventTargetType.Chaser));
        Show(weekEventRewardIncreaseIndicatorList, isActive(EventTargetType.WeekDungeon));
        Show(schoolEventRewardIncreaseIndicatorList, isActive(EventTargetType.SchoolDungeon));
    }

    /// <summary>The request opens the screen by itself.</summary>
    public static void OnClickArena()
    {
        // The request goes out only if the arena screen is built; otherwise the player gets the
        // under-construction popup and nothing is sent.
        if (UIManager.IsBuilt(nameof(UIArena)))
            NetworkTaskManager.Send<ArenaEnterLobbyNetworkTask>();
        else
            UIManager.Instance.OpenPopupForUnderConstruction();
    }

    /// <summary>Whichever way leads there: the stars of its stages are asked for before.</summary>
    public static IEnumerator co_EnterUIWeekDungeonLobby(ContentType category) =>
        Enter(new WeekDungeonListNetworkTask(),
            category == ContentType.Chaser ? OpenConditionContent.WeekDungeon_Chase : OpenConditionContent.WeekDungeon,
            (UIWeekDungeonLobby screen) => screen.Initialize(category));

    /// <summary>
    /// The screen type is named explicitly, because a null fill gives nothing to infer it from.
    /// </summary>
    public static IEnumerator co_EnterSchoolDungeonLobby() =>
        Enter<UISchoolDungeonLobby>(new SchoolDungeonListNetworkTask(), OpenConditionContent.SchoolDungeon,
            null);

    /// <summary>
    /// Requests the list, then checks the condition, then opens, in that order. The fill action, if
    /// there is one, is handed to OpenAsync to set up the new screen.
    /// </summary>
    private static IEnumerator Enter<T>(AbstractNetworkTask list, OpenConditionContent content, Action<T>? fill) where T : UIBase
    {
        yield return NetworkTaskManager.Request(list);
        // A failed request ends the routine here, with neither a lock popup nor a screen.
        if (list.Outcome != TaskState.Success)
            yield break;
        // Matches any condition other than Open and takes its reason along for the popup.
        if (Account.OpenCondition.Check(content) is { Condition: not OpenCondition.Open, Reason: var reason })
            Account.OpenCondition.ShowOpenConditionLockPopup(content, reason);
        else
            UIManager.Instance.OpenAsync(fill);
    }

    public override void Sample()
    {
        var account = SampleAccount.Fill().AccountInfo;
        // An AccountDB that is already filled is kept; a new one gets only the level.
        account.AccountDB ??= new AccountDB { Level = account.Level };
    }

    /// <summary>Nothing is locked.</summary>
    public override void SampleOpened()
    {
        // Inactive controllers are included, while those of event content banners keep their own
        // content type.
        foreach (var controller in GetComponentsInChildren<OpenConditionButtonController>(includeInactive: true)
            .Where(static controller => controller is not EventContentBannerOpenConditionController))
            controller.SetContentType(OpenConditionContent.None);
    }
}

/// <summary>One of the scenes that the work screen can show; stories bring their own.</summary>
public sealed class UIWorkSpineSet : Behaviour
{
    public long Id;
    public UIWorkNavigatorScene? Scene;

    /// <summary>
    /// InitSpine skips a set whose Id was left at 0 or that has no scene, so neither can become the
    /// fallback.
    /// </summary>
    public bool IsValid => Id != 0 && Scene != null;
}

/// <summary>The student that stands there ready greets the player.</summary>
public sealed class UIWorkNavigatorScene : SpineScenePlayer
{
    protected override void OnAnimationSet()
    {
        base.OnAnimationSet();
        // Only an actor in the "Stand" state goes on to greet; for any other state, or with no
        // actor, the base behaviour is all that happens.
        if (CurrentActor is not { StateName: "Stand" } standing)
            return;
        standing.GetComponentInChildren<SpineBase>()?.ReturnToIdle();
        standing.GetComponentInChildren<SpineChatDialogContainer>()?.OnOpened();
    }
}

/// <summary>The chapter that the player is working through.</summary>
public sealed class UIWorkStageNameDisplay : Behaviour
{
    [Bind] public Label stageNameLabel = null!, stageNumberLabel = null!;

    /// <summary>Shows the chapter's region.</summary>
    public Picture? picture;

    public void Refresh()
    {
        SceneObject.SetActive(true);
        var campaign = DataManager.Need<CampaignData>();
        var histories = ZorvAccount.Instance.CampaignInfo.StageHistoryDBs;
        CampaignStageInfo? last = null;
        // Walks the cleared stages from the highest id down and stops at the first main stage.
        // With 30 cleared as a side stage and 20 and 10 as main stages, it stops at 20. If there
        // is no main stage, the lookup of the lowest cleared id is what remains.
        foreach (var history in histories.Where(static history => history.IsClearedEver)
            .OrderByDescending(static history => history.StageUniqueId))
        {
            last = campaign.GetStageInfo(history.StageUniqueId);
            if (last?.ContentType == ContentType.CampaignMainStage)
                break;
        }
        // With nothing found, the first stage is used; otherwise the next main stage, or the last
        // one itself when none follows. So stage is not null whenever last is not, which the check
        // below relies on.
        var stage = last == null ? campaign.GetFirstStageInfo() : campaign.GetNextMainNormalStageInfo(last.UniqueId) ?? last;
        // The next chapter opens with the last stage of this one, which may be no main stage.
        if (last != null && !CampaignService.GetOpenChapters([stage!.ChapterUniqueId], histories).Any())
            stage = last;
        // An unknown chapter falls back to the first one in the data. With no stage at all,
        // chapter stays null, both labels become empty and the picture gets a null path.
        var chapter = stage == null ? null : campaign.GetChapterInfo(stage.ChapterUniqueId) ?? campaign.AllChapters.FirstOrDefault();
        stageNumberLabel.Text = stage?.GetInProgressChapter() ?? "";
        stageNameLabel.Text = chapter == null ? "" : ScreenLooks.Localize($"Chaptername_{chapter.DevName}");
        UIService.SetChapterTexture(picture, chapter?.NormalImagePath);
    }
}

/// <summary>Dots where tickets wait.</summary>
public sealed class UIWorkTicketReddot : Behaviour
{
    [Bind] public Sprite ChaserReddot = null!, SchoolDungeonReddot = null!;

    /// <summary>
    /// Currency changes update the dots while the screen stays open; OnEnable covers the moment it
    /// appears.
    /// </summary>
    protected override void OnCreate() => this.Hear<CurrencyUpdateMessage>(_ => SetRedDot());

    protected override void OnEnable() => SetRedDot();

    /// <summary>The screen asks again once it knows what has opened since.</summary>
    public void SetRedDot()
    {
        ChaserReddot.SceneObject.SetActive(RedDotService.ShowChaserYellowDot());
        SchoolDungeonReddot.SceneObject.SetActive(RedDotService.ShowSchooldungeonYellowDot());
    }
}
