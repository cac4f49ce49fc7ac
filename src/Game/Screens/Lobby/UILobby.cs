/*
 * Runs the home screen from loading to leaving. Co_Loading prepares the saved records and the
 * student, shows the attendance boards and syncs the open conditions; OnOpened then refreshes the
 * signs and puts that student in place, and OnEndOpenAnimation sends the requests that need a
 * server. The answers come back as messages to handlers registered in OnCreate. The flag
 * isAnyEventOpen is gathered in steps: loading resets it, ShowSeasons and the reward answer add to
 * it, and with that answer the button for event notices appears. CoShowNewDay repeats the
 * refreshing while the lobby stays open.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>
/// Home: every other screen leads back to it, and it does the same each time that it opens. A student stands in it; around her are the ways
/// out, with a badge where something waits.
/// </summary>
public sealed partial class UILobby : UIBase, IScreenshotScreen
{
    /// <summary>
    /// Raised rewards for one of these light the work sign. AcademySchedule is left out because it
    /// has a sign of its own.
    /// </summary>
    private static readonly EventTargetType[] WorkEvents =
        [EventTargetType.WeekDungeon, EventTargetType.Chaser, EventTargetType.Campaign_Normal, EventTargetType.Campaign_Hard,
            EventTargetType.SchoolDungeon, EventTargetType.AccountLevelExpIncrease];

    /// <summary>
    /// Optional bindings may stay null, so each use goes through Wire or a null test.
    /// </summary>
    [Bind(Optional = true)]
    public ZorvButton? AcademyButton, CharacterInventoryButton, TSSInventoryButton, EquipmentInventoryButton, NonEquipmentInventoryButton,
    ShopButton, RecruitmentButton, FormationButton, CraftButton,
        CafeButton, NoticeButton, StageSelectButton, ClanButton, EventNoticeButton, ScreenshotModeButton;

    [Bind(Optional = true)] public UILobbyAccountInfo? accountInfo;
    [Bind(Optional = true)] public UILobbyGachaTag? gachaTag;
    [Bind(Optional = true)] public UISmallBannerScrollViewController? smallBanners;
    [Bind(Optional = true)] public Label? timeLabel;
    [Bind(Optional = true)] public SceneObject? EventNoticeObject;
    [Bind(Optional = true)] public SceneObject? academyScheduleEventRewardIndicator;
    [Bind(Optional = true)] public SceneObject[] raidOpenIndicatorList = [];
    [Bind(Optional = true)] public SceneObject[] eliminateRaidOpenIndicatorList = [];
    [Bind(Optional = true)] public SceneObject[] timeattackOpenIndicatorList = [];
    [Bind(Optional = true)] public SceneObject[] workEventRewardIncreaseIndicatorList = [];

    [Bind(Optional = true)] public UILobbyScreenshotMode? ScreenshotMode;

    private OpenConditionButtonController[] openConditionButtons = [];
    /// <summary>
    /// The latest run of CoHide, kept so that a second tap can't start another while it is still
    /// going.
    /// </summary>
    private Routine? hiding;

    /// <summary>A raid, a season or more rewards: something that the notice of events tells of.</summary>
    private bool isAnyEventOpen;

    /// <summary>One answer for each opening.</summary>
    private bool isWaitingForRewardIncrease;

    /// <summary>Opens that were reported and not yet confirmed.</summary>
    private Dictionary<string, int>? reportedOpens;

    protected override void OnCreate()
    {
        base.OnCreate();
        Wire(AcademyButton, static () => OpenNamed(nameof(UIAcademyLobby)));
        Wire(CharacterInventoryButton, static () => UIManager.Instance.OpenAsync<UICharacterCollection>());
        Wire(TSSInventoryButton, static () => OpenNamed(nameof(UITSSCollection)));
        Wire(EquipmentInventoryButton, static () => OpenNamed(nameof(UIEquipmentInventory)));
        Wire(NonEquipmentInventoryButton, static () => OpenNamed(nameof(UINonEquipmentInventory)));
        Wire(ShopButton, static () => OpenNamed(nameof(UIShop)));
        Wire(RecruitmentButton, static () => UIManager.Instance.OpenAsync<UIGacha>(static screen => screen.Init(0)));
        Wire(FormationButton, static () =>
            UIManager.Instance.OpenAsync<UIFormation>(static screen =>
                screen.Init(UIFormation.From.Lobby, -1, null, default, null, -1, false)));
        Wire(CraftButton, static () => OpenNamed(nameof(UICraftDurationList)));
        Wire(CafeButton, static () => OpenNamed(nameof(UICafe)));
        Wire(ClanButton, static () => OpenNamed(nameof(UIClanLobby)));
        Wire(EventNoticeButton, static () => OpenNamed(nameof(UIPopup_EventNotice)));
        Wire(StageSelectButton, OpenWork);
        Wire(NoticeButton, OpenNotice);
        Wire(ScreenshotModeButton, EnterScreenshotMode);
        Wire(RotateSpineButton, () => ChangeLobbySpine(UILobbyService.RotateLobbySpineLoadInfo(), false));
        Wire(PrevCharacterSpineButton, () => Step(static () => UILobbyService.PrevLobbySpineLoadInfo()));
        Wire(NextCharacterSpineButton, () => Step(static () => UILobbyService.NextLobbySpineLoadInfo()));
        Wire(MemoryLobbySkipButton, OnClickMemoryLobbySkip);
        // Gathered once, inactive ones too; a button added later would not be checked.
        openConditionButtons = [.. GetComponentsInChildren<OpenConditionButtonController>(includeInactive: true)];
        // These two are heard even while the lobby is hidden, for the player may have moved on
        // before the answer comes: one settles the reported opens, the other gives touch back.
        this.Hear<ContentLogUIOpenStatisticsResponseMessage>(HandleContentLogUIOpenStatisticResponseMessage, evenHidden: true);
        this.Hear<ItemAutoSynthResponseMessage>(HandleItemAutoSynthResponseMessage, evenHidden: true);
        this.Hear<EventRewardIncreaseResponseMessage>(HandleEventRewardIncreaseResponseMessage);
        this.Hear<AccountNicknameResponseMessage>(_ => RefreshAccountInfo());
        this.Hear<NewDayMessage>(_ => StartRoutine(CoShowNewDay()));
        this.Hear<OnEndStepTutorialMessege>(_ => GoOnAfterGuide());
    }

    private static void Wire(ZorvButton? button, Action tapped) => button?.onClick.Add(tapped);

    /// <summary>Asked before anything is sent to the server for it.</summary>
    private static void OpenNamed(string screen)
    {
        // The name is looked up first, so a way to a screen that isn't built ends in a popup.
        if (UIManager.IsBuilt(screen))
            new ByNameUIOpener(screen).OpenUI();
        else
            UIManager.Instance.OpenPopupForUnderConstruction();
    }

    // Loading, behind the cover.

    public override IEnumerator Co_Loading()
    {
        yield return base.Co_Loading();
        // On the way in from the title these may still be open; otherwise the loop finds nothing
        // to close.
        foreach (var before in new[] { nameof(UITitle), nameof(UITitleVideoPlay), nameof(UIPatchDownload) })
            if (UIManager.Instance.IsOpened(before))
                UIManager.Instance.Close(before);
        // Records first: the default student is chosen from them, and both the fetch below and
        // OnOpened use that choice.
        LoadRecords();
        LobbySpineLoadInfo = UILobbyService.DefaultLobbySpineLoadInfo();
        ResourceService.ignoreReleaseAssets.Clear();
        // It needs no answer of the server, and comes while those are waited for.
        var picture = UIManager.Instance.StartRoutine(UILobbyContainer.CoFetch(LobbySpineLoadInfo));
        // May last as long as the player looks at her stamps. The fetch runs on under UIManager
        // meanwhile, and its end is awaited last.
        yield return CoAttend();
        if (LobbySpineLoadInfo.Memory)
            BGMPlayer.Instance.Stop();
        Utility.SetActive(academyScheduleEventRewardIndicator, false);
        if (EventNoticeObject != null)
        {
            // Everything later only adds to this flag, so without the reset a season that has
            // ended would still count on the next visit.
            isAnyEventOpen = false;
            EventNoticeObject.SetActive(false);
        }
        yield return ZorvAccount.Instance.OpenCondition.CheckEventOpenConditionsAndSync();
        yield return picture;
    }

    /// <summary>A battle has taken the room and its student out of the memory. One that is drawn by lot is known only later.</summary>
    public override void LoadWhileFading()
    {
        LoadRecords();
        if (ClientSaveDataRepository.Instance.Get<ClientOption>().RandomLobby != RandomLobby.Always)
            UIManager.Instance.StartRoutine(UILobbyContainer.CoFetch(UILobbyService.DefaultLobbySpineLoadInfo()));
    }

    /// <summary>Which student stands in the lobby is known only once the characters are.</summary>
    private static void LoadRecords()
    {
        var records = ClientSaveDataRepository.Instance;
        if (!records.Contains<ClientOption>())
            records.Initialize();
        // Validate is asked only once a selection is loaded, because of the short circuit; a
        // selection that fails it is loaded again.
        if (!records.Contains<LobbyCharacterSelectData>() || !Chosen.Validate())
            records.Load<LobbyCharacterSelectData>();
    }

    /// <summary>
    /// The player's stamps come first, before any guide in the lobby; but not before her first recruitment, nor on the way back into a battle.
    /// That is over when the board says so, isn't there or has been closed.
    /// </summary>
    private IEnumerator CoAttend()
    {
        var attendance = ZorvAccount.Instance.Attendance;
        attendance.RenewOnNewDay(ZorvAccount.Instance.AccountInfo.AccountDB);
        // The way back into a battle leads past the lobby, perhaps over a book's last night.
        attendance.AttendanceBookRewards.RemoveAll(static book => book.EndDate <= ServerClock.Now);
        // Leaving here keeps the remaining books in the account, so a later loading can still show
        // them.
        if (!attendance.ShouldAttendToday || !TutorialTask.IsGachaTutorialCompletionCheck() || !UIManager.IsBuilt(nameof(UIAttendance))
            || LoginTask.IsPassingLobby || TaskManager.Instance.GetTask<TutorialTask>() is { IsTutorialState: true })
            yield break;
        // The countdown comes first and on its own screen, whose name is the prefab from the
        // table. If there is no such book, no name or no screen built for it, only this board is
        // skipped and the attendance board can still follow.
        if (attendance.AttendanceBookRewards.Find(static book =>
            book.Type == AttendanceType.EventCountDown) is AttendanceBookReward countdown
            && DataManager.Need<AttendanceData>().GetExcel(countdown.UniqueId).CountdownPrefab is { Length: > 0 } name
            && UIManager.IsBuilt(name))
            yield return CoShowBoard<UICountdown>(name, screen => screen.SetAttendanceData(countdown, name),
                static board => board.Complete);
        if (this != null && attendance.AttendanceBookRewards.Exists(static book => book.Type != AttendanceType.EventCountDown))
            yield return CoShowBoard<UIAttendance>(nameof(UIAttendance), screen => screen.Set(attendance.AttendanceBookRewards),
                static board => board.Complete);
    }

    private IEnumerator CoShowBoard<T>(string name, Action<T> fill, Func<T, bool> isComplete) where T : UIBase
    {
        // Opened by name, since the countdown's prefab needn't be called like its type. The wait
        // and Close below must use the same name.
        var opening = UIManager.Instance.Open(fill, name: name);
        yield return opening;
        var board = opening.Value;
        while (board != null && !isComplete(board) && UIManager.Instance.IsOpened(name))
            yield return null;
        // The rest of the loading goes on behind the cover.
        if (this == null)
            yield break;
        // The fade comes before Close, so that the half-loaded lobby behind the board isn't seen.
        if (IsFadeOutIn)
            yield return UIManager.Instance.CoFadeInOrOut(false, null);
        UIManager.Instance.Close(name);
        UIManager.CanInputLayer[InputLayer.UIOpen] = false;
        MessagingSystem.Instance.TriggerMessage(new RedDotChangedMessage());
    }

    // Opening. Going back to the lobby does everything that the first time does.

    public override void OnOpened(bool isBack)
    {
        GameMain.EndPatchDownload = true;
        UIManager.Instance.RemoveUI<UIVideoPlay>(false);
        UIManager.Instance.RemoveUI<UITitle>(false);
        ResourceService.HasCampaign = false;
        UIManager.Instance.ClearHistory(true);
        Show(SpineIntroDisableList, true);
        ShowSeasons();
        // There is nothing to see before the first one.
        if (TSSInventoryButton != null)
            ShowWay(TSSInventoryButton.Transform.Parent!.SceneObject, ZorvAccount.Instance.TSSInventory.All.Any());
        ZorvAccount.Instance.RenewOnNewDay();
        // Armed before the request goes out in OnEndOpenAnimation, so that one answer at most is
        // taken for this opening.
        isWaitingForRewardIncrease = true;
        ZorvAccount.Instance.OpenCondition.Refresh();
        ManagementDataRepository.Instance.DownloadManagementData(null);
        IsAnimationEnd = false;
        HideTopBarOnOpenStart = true;
        UIManager.Instance.Reset3DCameraTransform();
        if (TopBar is UITop bar && bar != null)
            bar.PlayTween(true);
        MessagingSystem.Instance.TriggerMessage(new UIOpenMessage(this));
        if (IsFadeOutIn)
            UIManager.Instance.FadeInOrOut(true);
        if (gachaTag != null)
            gachaTag.RefreshTags();
        if (smallBanners != null)
            smallBanners.Initialize(true);
        RefreshAccountInfo();
        StartRoutine(CoClock());
        ChangeLobbySpine(LobbySpineLoadInfo, true);
        CheckOpenConditions();
    }

    /// <summary>
    /// As if the player came back now, but for the student and the way in. At four the lobby has mostly been left alone for a while, and what
    /// it hides then can begin nothing until a touch brings it back.
    /// </summary>
    private IEnumerator CoShowNewDay()
    {
        // Active banners are taken as the sign that the lobby is on show. A layout without banners
        // doesn't wait.
        yield return new WaitWhile(() => smallBanners != null && !smallBanners.SceneObject.ActiveInHierarchy);
        // Reset as in Co_Loading, since ShowSeasons can only turn it on. The button itself keeps
        // its state until the reward answer arrives.
        isAnyEventOpen = false;
        ShowSeasons();
        // The opening's answer has used this up; it must be armed again before AskForNews, or the
        // new day's answer would be ignored.
        isWaitingForRewardIncrease = true;
        ZorvAccount.Instance.OpenCondition.Refresh();
        if (gachaTag != null)
            gachaTag.RefreshTags();
        if (smallBanners != null)
            smallBanners.Initialize(true);
        CheckOpenConditions();
        foreach (var badge in GetComponentsInChildren<LobbyRedDot>())
            badge.SetRedDot();
        AskForNews();
    }

    private void CheckOpenConditions()
    {
        foreach (var button in openConditionButtons)
            if (button != null)
                button.Check(true);
    }

    /// <summary>One sign at most: raids go before the battle against time.</summary>
    private void ShowSeasons()
    {
        // Known only from the server's reward answer, so it goes dark until that comes.
        Show(workEventRewardIncreaseIndicatorList, false);
        var account = ZorvAccount.Instance;
        // A season shows only if it is running and the player has unlocked it; IsReached also
        // takes a null from Check as unlocked.
        var isRaid = account.RaidObject.RaidSeasonType == RaidSeasonType.Open && IsReached(OpenConditionContent.Raid);
        var isEliminateRaid = account.EliminateRaidObject.RaidSeasonType == RaidSeasonType.Open
            && IsReached(OpenConditionContent.EliminateRaid);
        var isTimeAttack = TimeAttackDungeonObject.IsSeasonOpen() && IsReached(OpenConditionContent.TimeAttackDungeon);
        // With the raid closed and the other two open, only the eliminate raid's sign is lit.
        Show(raidOpenIndicatorList, isRaid);
        Show(eliminateRaidOpenIndicatorList, isEliminateRaid && !isRaid);
        Show(timeattackOpenIndicatorList, isTimeAttack && !isRaid && !isEliminateRaid);
        // Asks for any of the three, not for the sign that won, and adds to what is already known.
        isAnyEventOpen |= isRaid || isEliminateRaid || isTimeAttack;
    }

    /// <summary>A sign for something that the player can't enter yet would only lead to its lock.</summary>
    private static bool IsReached(OpenConditionContent content) =>
        ZorvAccount.Instance.OpenCondition.Check(content) is null or { Condition: OpenCondition.Open };

    /// <summary>The ways beside it close up.</summary>
    private static void ShowWay(SceneObject? way, bool isShown)
    {
        Utility.SetActive(way, isShown);
        // The parent's Flow closes the gap or makes room. A missing way, parent or Flow ends the
        // chain without effect.
        way?.Transform.Parent?.SceneObject.GetComponent<Flow>()?.Arrange();
    }

    private static void Show(SceneObject[] things, bool isShown)
    {
        foreach (var thing in things)
            Utility.SetActive(thing, isShown);
    }

    private IEnumerator CoClock()
    {
        // Ends when there is no label. MinValue reads 0:00, so at midnight the times already
        // match, and the test for empty text is what writes the first one.
        for (var shown = DateTime.MinValue; timeLabel != null;)
        {
            var now = ServerClock.Now;
            if ((now.Hour, now.Minute) != (shown.Hour, shown.Minute) || timeLabel.Text == "")
                timeLabel.Text = UIService.DateTimeStringShortTime(shown = now);
            // Asked each second, so a day that begins while the lobby stands is noticed without
            // leaving it.
            ZorvAccount.Instance.RenewOnNewDay();
            yield return WaitRealSeconds.One;
        }
    }

    public override void OnEndOpenAnimation()
    {
        base.OnEndOpenAnimation();
        // A sample of the screen has no server.
        if (ZorvAccount.Instance.AccountInfo.SessionKey == null)
            return;
        AskForNews();
        if (UIManager.Instance.OpenUIRecordLog.Count > 0)
        {
            // A copy is sent and kept, so opens counted while the request is under way aren't
            // mistaken for reported ones.
            NetworkTaskManager.Send(new ContentLogUIOpenStatisticsNetworkTask
            {
                OpenCountPerPrefab = reportedOpens = new Dictionary<string, int>(UIManager.Instance.OpenUIRecordLog),
            });
        }
    }

    private static void AskForNews()
    {
        NetworkTaskManager.Send<MailCheckNetworkTask>();
        NetworkTaskManager.Send<EventRewardIncreaseNetworkTask>();
        NetworkTaskManager.Send<ClanCheckNetworkTask>();
        NetworkTaskManager.Send<FriendCheckNetworkTask>();
    }

    private void HandleContentLogUIOpenStatisticResponseMessage(ContentLogUIOpenStatisticsResponseMessage message)
    {
        // Without a response the log keeps its counts, and they go out with the next report.
        if (message.Response != null && reportedOpens != null)
            UIManager.Instance.ForgetOpens(reportedOpens);
        reportedOpens = null;
    }

    private void HandleEventRewardIncreaseResponseMessage(EventRewardIncreaseResponseMessage message)
    {
        // A further answer in the same visit is ignored until an opening or a new day arms this
        // again.
        if (!isWaitingForRewardIncrease)
            return;
        isWaitingForRewardIncrease = false;
        var events = ZorvAccount.Instance.EventInfo.GetActivatedEventRewardIncreaseTypes().Where(EventTargets.IsOpen).ToArray();
        var (isWork, isAcademy) = (events.Any(WorkEvents.Contains), events.Contains(EventTargetType.AcademySchedule));
        Show(workEventRewardIncreaseIndicatorList, isWork);
        Utility.SetActive(academyScheduleEventRewardIndicator, isAcademy);
        isAnyEventOpen |= isWork || isAcademy;
        // Nothing above shows the button earlier, so even an open raid brings it up no sooner than
        // this answer.
        ShowWay(EventNoticeObject, isAnyEventOpen && UIManager.IsBuilt(nameof(UIPopup_EventNotice)));
    }

    public void RefreshAccountInfo()
    {
        if (accountInfo != null)
            accountInfo.RefreshAll();
    }

    // Buttons.

    private static void OpenWork() => UIManager.Instance.OpenAsync<UILobbyAnimation>();

    private static void OpenNotice()
    {
        var (notices, events) = CurrentNotices();
        // Unlike CoNotices, this also opens with nothing current: 0 notices and 0 events give 0,
        // while 0 and 2 give 1.
        UIManager.Instance.OpenAsync<UINotice>(screen => screen.Initialized(false, notices.Length == 0 && events.Length > 0 ? 1 : 0, null));
    }

    public bool CanEnterScreenshotMode => true;

    public void EnterScreenshotMode()
    {
        // Passes when no run exists or the last is done. The pattern also fails on a missing
        // ScreenshotMode, which is why CoHide may use it without a test.
        if (hiding is not { IsDone: false } && ScreenshotMode is { IsOpen: false })
            hiding = StartRoutine(CoHide());
    }

    /// <summary>The opening animation backwards; its end alone counts as hidden.</summary>
    private IEnumerator CoHide()
    {
        // Held until the coroutine ends, so no tap lands on buttons that are on their way out.
        using var hold = InputProtecter.Hold(InputLayer.Animation);
        yield return CoOpenAnimation(true, null, false);
        // What can't be seen can't be touched either.
        Show(SpineIntroDisableList, false);
        ScreenshotMode!.Open();
    }

    public void LeaveScreenshotMode()
    {
        UIManager.CanInputLayer[InputLayer.UIOpen] = false;
        // Shown before the animation, or it would play with these still hidden.
        Show(SpineIntroDisableList, true);
        StartRoutine(CoOpenAnimation(false, null, false));
    }

    /// <summary>The lobby never closes on the back key.</summary>
    public override void OnAndroidBackButton() => UIManager.Instance.OpenQuitPopup();

    /// <summary>A student that shows what she remembers.</summary>
    public void SampleMemory(long lobby)
    {
        // Sample has to come first, because it sets the default student; an unknown id leaves that
        // one standing.
        Sample();
        if (DataManager.Need<MemoryLobbyData>().TryGet(lobby, out var row))
            LobbySpineLoadInfo = UILobbyService.MemoryLobbySpineLoadInfo(row, 0);
    }

    public override void Sample()
    {
        var account = SampleAccount.Fill().AccountInfo;
        ZorvAccount.Instance.Mission.Initialize();
        ZorvAccount.Instance.Mission.SyncGuideMissionSeasons(
            new()
            {
                GuideMissionSeasonDBs = [new() { SeasonId = 1, LoginCount = 3, StartDate = ServerClock.Now },
                new() { SeasonId = 2, StartDate = ServerClock.Now }]
            });
        account.Nickname = "Mina";
        // Only made if missing, with the level already on the account, and before the conditions
        // are refreshed.
        account.AccountDB ??= new AccountDB { Level = account.Level };
        ZorvAccount.Instance.OpenCondition.Refresh();
        // Runs on each call, so it follows the inventory as it is then.
        AssetHost.OwnedCharacterIds = static () => ZorvAccount.Instance.CharacterInventory.All.Select(static student => student.UniqueId);
        LoadRecords();
        LobbySpineLoadInfo = UILobbyService.DefaultLobbySpineLoadInfo();
        // Every language but Jp gets the ko pages, such as Pages/Harbour_ko.
        var words = GameSetting.Language == Language.Jp ? "ja" : "ko";
        GetComponentInChildren<UILobbyEventScrollController>(includeInactive: true)?
            .Sample($"Pages/Harbour_{words}", $"Pages/PickUp_{words}");
    }
}
