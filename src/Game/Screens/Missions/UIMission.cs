/*
 * Lists missions by category and claims their rewards. UIMissionTab holds the chosen category;
 * switching it calls back into UIMission, which has the account refill its current mission list
 * and hands that to the scroll controller. Answers from the server only mark the list stale, and
 * the next Update redraws it. Reward answers also go to UIMissionSpineCharacter, which speaks and
 * then shows the reward, or straight to the reward when there is no character. The EndRewardUI
 * message then lets the daily fixed mission be claimed if "receive all" left it for last.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>What there is to do, by its kind, with a student that rejoices over each thing done.</summary>
public sealed class UIMission : UIBase
{
    [Bind] public SceneObject empty = null!;
    [Bind(Optional = true)] public ZorvButton? backButton;
    [Bind] public ButtonActivator receiveAllButton = null!;
    [Bind] public UIMissionTab missionTabUI = null!;
    [Bind] public UIMissionScrollController scrollController = null!;
    [Bind(Optional = true)] public FixedMissionWidget? fixedMissionWidget;
    [Bind(Optional = true)] public UIMissionSpineCharacter? missionSpineCharacter;

    /// <summary>An answer is told several times; the list is drawn once a frame.</summary>
    private bool isStale;

    /// <summary>All was asked for, and the day's standing mission comes last.</summary>
    private bool isFixedNext;

    private static MissionObject Missions => ZorvAccount.Instance.Mission;

    public MissionCategory CurrentCategory => missionTabUI.Current;

    /// <summary>
    /// Null when the category has nothing visible, so callers test for it.
    /// </summary>
    private static MissionContentBase? Fixed => Missions.GetVisibleMissionContents(MissionCategory.DailyFixed).FirstOrDefault();

    protected override void OnCreate()
    {
        base.OnCreate();
        backButton?.onClick.Add(OnBackButtonClicked);
        receiveAllButton.onClick.Add(OnClickReceiveAll);
        this.Hear<MissionListResponseMessage>(_ => isStale = true);
        this.Hear<MissionRewardResponseMessage>(HandleMissionRewardResponseMessage);
        this.Hear<MissionMultipleRewardResponseMessage>(HandleMissionMultipleRewardResponseMessage);
        // The flag is dropped after the first EndRewardUI, so a reward shown later for something
        // else does not claim the fixed mission.
        this.Hear<EndRewardUI>(_ =>
        {
            if (isFixedNext)
                ReceiveFixed();
            isFixedNext = false;
        });
    }

    public void OnBackButtonClicked() => OnBack();

    /// <summary>
    /// The character is loaded before the screen opens. Only the fixed mission is drawn here; the
    /// list waits for the tab switch made after opening.
    /// </summary>
    public override IEnumerator Co_Loading()
    {
        yield return base.Co_Loading();
        if (missionSpineCharacter != null)
            yield return missionSpineCharacter.CoLoad();
        RefreshFixed();
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        UIManager.Instance.RecordLogEnterUI(Name);
        if (missionSpineCharacter != null)
            missionSpineCharacter.OnOpened();
        // Begin is given for both callbacks, so the list is filled whichever of them is called.
        // Switching to All is what first fills it, through ResetScroll, and it also happens when
        // the player comes back to this screen.
        ShowContentScenarioOnOpen("Mission_Enter", missionSpineCharacter == null ? null : missionSpineCharacter.spineContainer, Begin,
            Begin);

        void Begin()
        {
            missionTabUI.SwitchTab(MissionCategory.All);
            missionTabUI.RefreshRedDots();
        }
    }

    protected override void Update()
    {
        // What was done yesterday can't be claimed any more.
        ZorvAccount.Instance.RenewOnNewDay();
        if (!isStale)
            return;
        // Cleared before the redraw, so that an answer told during it marks the list again and is
        // not lost.
        isStale = false;
        RefreshScroll();
    }

    /// <summary>
    /// The account must refresh first: CurrentMissionContent is shared, and both the list drawn
    /// here and IsAnyOfListDone read it. Asked for earlier, the button would answer for the
    /// category shown before.
    /// </summary>
    public void RefreshItems()
    {
        Missions.RefreshCurrentMissions(CurrentCategory);
        var list = Missions.CurrentMissionContent;
        scrollController.ClearItems();
        empty.SetActive(list.Count == 0);
        // The fixed mission is not among the list's entries, so it has to be asked about
        // separately, or the button would stay off when it alone is done.
        receiveAllButton.IsActive = IsAnyOfListDone || IsFixedDone;
        scrollController.AddItems(list);
    }

    /// <summary>The list stays where the player has moved it.</summary>
    public void RefreshScroll()
    {
        RefreshItems();
        RefreshFixed();
    }

    /// <summary>
    /// Used when the category changes, where the old scroll position means nothing for the new
    /// entries. The fixed mission does not depend on the category and is left alone.
    /// </summary>
    public void ResetScroll()
    {
        RefreshItems();
        scrollController.ResetScroll();
    }

    private void RefreshFixed()
    {
        if (fixedMissionWidget != null)
            fixedMissionWidget.Refresh(Fixed);
    }

    /// <summary>
    /// Done means complete but not yet in the history, where claimed missions are.
    /// </summary>
    private static bool IsAnyOfListDone =>
        Missions.CurrentMissionContent.Exists(static mission => mission is { IsVisible: true, Complete: true, IsHistory: false });

    private static bool IsFixedDone => Fixed is { Complete: true, IsHistory: false };

    /// <summary>The day's standing mission is in no list: it is asked for by itself, once the others' rewards have been seen.</summary>
    public void OnClickReceiveAll()
    {
        // With two missions done in the list and the fixed one done too, the two are requested now
        // and the fixed one waits for EndRewardUI. With none done in the list no such message
        // would follow, so the fixed one is requested at once.
        isFixedNext = IsAnyOfListDone;
        if (isFixedNext)
            Missions.RequestMissionRewards(CurrentCategory, -1);
        else
            ReceiveFixed();
    }

    private static void ReceiveFixed()
    {
        // Tested again at the moment of claiming, as the state may have changed while the other
        // rewards were on show. Passing the test also means that Fixed is not null.
        if (IsFixedDone)
            Fixed!.RequestMissionReward();
    }

    /// <summary>
    /// The fixed mission's answer is told from the others by its id, because its dialog is waited
    /// for over several frames and so needs a routine.
    /// </summary>
    private void HandleMissionRewardResponseMessage(MissionRewardResponseMessage message)
    {
        isStale = true;
        if (missionSpineCharacter == null)
            UIMissionSpineCharacter.ShowRewardUI(message.ParcelResult);
        else if (Fixed?.Id == message.MisisonId)
            StartRoutine(missionSpineCharacter.CoHandleCompleteDailyFixedMission(message.ParcelResult));
        else
            missionSpineCharacter.HandleCompleteMission(message.ParcelResult);
    }

    private void HandleMissionMultipleRewardResponseMessage(MissionMultipleRewardResponseMessage message)
    {
        isStale = true;
        if (missionSpineCharacter == null)
            UIMissionSpineCharacter.ShowRewardUI(message.ParcelResult);
        else
            missionSpineCharacter.HandleCompleteMission(message.ParcelResult);
    }

    /// <summary>
    /// Fills the account with made-up progress: 1001 and 3001 are complete, 1005 is already in the
    /// history, and the others carry only a count. Initialize comes before both syncs, which add to
    /// what it sets up.
    /// </summary>
    public override void Sample()
    {
        SampleAccount.Fill();
        Missions.Initialize();
        Missions.SyncProgressMissions(
            [.. new (long Id, long Count)[] { (1001, 1), (1002, 2), (1003, 0), (2001, 3), (2002, 8), (3001, 5), (3021, 6), (1901, 1) }
            .Select(static mission =>
                new MissionProgressDB { MissionUniqueId = mission.Id, Complete = mission.Id is 1001 or 3001,
                    ProgressParameters = new() { [0] = mission.Count } })], true, false);
        Missions.SyncHistoryMissions([1005], false);
        RefreshFixed();
    }
}

/// <summary>The kinds of missions as a bar of tabs.</summary>
public sealed class UIMissionTab : Behaviour
{
    [Bind] public ZorvButton allTab = null!;
    [Bind] public ZorvButton dailyTab = null!;
    [Bind] public ZorvButton weeklyTab = null!;
    [Bind] public ZorvButton achievementTab = null!;
    [Bind] public ZorvButton eventTab = null!;

    private UIMissionTabElement[] tabElements = [];
    private UIMission? mission;

    public MissionCategory Current { get; private set; } = MissionCategory.All;

    protected override void OnCreate()
    {
        // Inactive elements are gathered too, so that a tab shown later already has its state and
        // its red dot.
        tabElements = [.. GetComponentsInChildren<UIMissionTabElement>(includeInactive: true)];
        // Null when the bar stands outside a UIMission; switching then only repaints the tabs.
        mission = GetComponentInParent<UIMission>();
        allTab.onClick.Add(() => SwitchTab(MissionCategory.All));
        dailyTab.onClick.Add(() => SwitchTab(MissionCategory.Daily));
        weeklyTab.onClick.Add(() => SwitchTab(MissionCategory.Weekly));
        achievementTab.onClick.Add(() => SwitchTab(MissionCategory.Achievement));
        eventTab.onClick.Add(() => SwitchTab(MissionCategory.Challenge));
        this.Hear<RedDotChangedMessage>(_ => RefreshRedDots(), evenHidden: true);
    }

    public void SwitchTab(MissionCategory category)
    {
        // Set before ResetScroll, which reads it back through CurrentCategory to choose what to
        // list.
        Current = category;
        foreach (var tab in tabElements)
            tab.SwitchTab(category);
        if (mission != null)
            mission.ResetScroll();
    }

    public void RefreshRedDots()
    {
        foreach (var tab in tabElements)
            tab.RefreshTabRedDot();
    }
}

/// <summary>
/// One tab of the bar, which compares the chosen category with its own MyCategory and shows either
/// TabOn or TabOff. Its red dot is asked from the account for that same category, whether or not
/// the tab is chosen.
/// </summary>
public sealed class UIMissionTabElement : Behaviour
{
    public MissionCategory MyCategory;
    [Bind] public SceneObject TabOn = null!;
    [Bind] public SceneObject TabOff = null!;
    [Bind] public SceneObject MissionTabRedDot = null!;

    public void SwitchTab(MissionCategory category)
    {
        TabOn.SetActive(category == MyCategory);
        TabOff.SetActive(category != MyCategory);
    }

    public void RefreshTabRedDot() => MissionTabRedDot.SetActive(ZorvAccount.Instance.Mission.ShowRedDotByCategory(MyCategory, 0));
}

/// <summary>The student beside the list.</summary>
public sealed class UIMissionSpineCharacter : Behaviour
{
    [Bind(Optional = true)] public ZorvButton? skipButton;
    [Bind] public SpineChatDialogContainer spineContainer = null!;

    /// <summary>
    /// Set by the skip button and polled by the fixed mission's routine, which resets it first so
    /// that an earlier skip does not cut the next dialog short.
    /// </summary>
    private bool isSkipped;

    private ChatDialog? Chat => spineContainer.ChatDialog;

    protected override void OnCreate() => skipButton?.onClick.Add(OnClickSkip);

    /// <summary>Behind the cover of the screen that opens.</summary>
    public IEnumerator CoLoad()
    {
        yield return new Answer(spineContainer.InitSpine);
    }

    public void OnOpened() => ShowSkip(false);

    public void OnClickSkip()
    {
        isSkipped = true;
        ShowSkip(false);
    }

    private void ShowSkip(bool isShown)
    {
        if (skipButton != null)
            skipButton.SceneObject.SetActive(isShown);
    }

    /// <summary>
    /// The dialog is started but not waited for, so the reward opens over it at once. Without a
    /// chat the reward is still shown.
    /// </summary>
    public void HandleCompleteMission(ParcelResultDB? result)
    {
        if (Chat != null)
            Chat.StartDialog(DialogCondition.Buy, true);
        ShowRewardUI(result);
    }

    /// <summary>The day's standing mission is worth a word of its own; the reward comes after it.</summary>
    public IEnumerator CoHandleCompleteDailyFixedMission(ParcelResultDB? result)
    {
        isSkipped = false;
        if (Chat != null)
            Chat.StartDialog(DialogCondition.Interaction, true);
        ShowSkip(true);
        // Checked once a frame until the dialog ends or is skipped. Without a chat the pattern
        // fails at once and the reward follows directly.
        while (!isSkipped && Chat is { IsPlaying: true })
            yield return null;
        ShowSkip(false);
        ShowRewardUI(result);
    }

    /// <summary>
    /// Static, so that UIMission can show a reward when it has no character. With a null result the
    /// sequence and the new character ids are null too.
    /// </summary>
    public static void ShowRewardUI(ParcelResultDB? result) =>
        UIService.ShowRewardUI(UIService.ParcelResultDBToParcelInfos(result), result?.DisplaySequence, result?.CharacterNewUniqueIds);
}
