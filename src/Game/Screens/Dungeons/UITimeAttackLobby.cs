/*
 * Runs the time attack lobby: it shows the season, the records and the open room, and leads to
 * creating, fighting, giving up and sweeping. Co_Loading asks the server for new state when a sync
 * is due, then OnOpened draws through Refresh and shows the result of a previous room. The data
 * lives in TimeAttackObject and the season tables; the screen keeps only its list items and the
 * countdown. The countdown and the room buttons watch NeedSync and send the player to the lobby
 * once it is set. Sweep answers, OnCreateRoom and OnGiveUp draw everything again.
 */
using System.Collections;
using System.Globalization;

namespace Zorv.Screens;

/// <summary>
/// The season's race against time. A room takes a few battles, each with other students, and pays for all points together.
/// What is shown may be over at any moment; every button looks at that first.
/// </summary>
public sealed class UITimeAttackLobby : UIBase
{
    [Bind] public Label typeLabel = null!, seasonEnd = null!, ticketLabel = null!, seasonBestRecordLabel = null!, todayBestRecordLabel = null!, currentRecordLabel = null!, lifeTimeLabel = null!;
    [Bind] public Picture iconTexture = null!;
    [Bind] public Grid difficultyGrid = null!;
    [Bind] public UITimeAttack_DifficultyListItem difficultyPref = null!;
    [Bind] public SceneObject closedRoot = null!, openedRoot = null!, isPracticeDisplay = null!;
    [Bind] public SceneObject[] playCounts = [];
    [Bind] public ZorvButton createButton = null!, practiceButton = null!, sweepButton = null!, giveupButton = null!, rewardInfoButton = null!;

    private readonly List<UITimeAttack_DifficultyListItem> items = [];
    private Routine? timer;

    public override List<string>? needStackUIs => [nameof(UILobby), nameof(UIWork)];

    private static ZorvAccount Account => ZorvAccount.Instance;

    private static TimeAttackDungeonObject State => Account.TimeAttackObject;

    private static TimeAttackDungeonData Table => DataManager.Need<TimeAttackDungeonData>();

    /// <summary>
    /// Looked up anew at each read against the server's time, so it can turn null between two
    /// reads; methods that need it more than once keep it in a local.
    /// </summary>
    private static TimeAttackDungeonSeasonInfo? Season => Table.GetCurrentSeasonInfo(AssetHost.ServerTime());

    protected override void OnCreate()
    {
        base.OnCreate();
        createButton.onClick.Add(() => CreateRoom(false));
        practiceButton.onClick.Add(() => CreateRoom(true));
        sweepButton.onClick.Add(Sweep);
        giveupButton.onClick.Add(GiveUp);
        rewardInfoButton.onClick.Add(ShowSeasonRewards);
        this.Hear<CurrencyUpdateMessage>(_ => ShowTickets());
        this.Hear<TimeAttackDungeonSweepResponseMessage>(_ => Refresh());
    }

    public override IEnumerator Co_Loading()
    {
        yield return base.Co_Loading();
        if (!State.NeedSync)
            yield break;
        var isOver = false;
        NetworkTaskManager.Request(NetworkTaskManager.CreateTask<TimeAttackDungeonLobbyNetworkTask>(), _ => isOver = true);
        // Holds the loading until the answer's callback has run, so that the screen isn't drawn
        // with the state from before the sync.
        while (!isOver)
            yield return null;
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        UIManager.Instance.RecordLogEnterUI(Name);
        Refresh();
        if (State.PreviousRoomDB is { } previous)
            ShowResult(previous);
    }

    public override void Refresh()
    {
        // Read once, so that all parts below draw the same season even if it ends in between.
        var season = Season;
        typeLabel.Text = season == null ? ScreenLooks.Localize("UI_TimeAttack_Closed") : "";
        seasonEnd.Text = season == null ? "" : "~ " + season.EndDate.ToString("MM/dd HH:mm", CultureInfo.InvariantCulture);
        if (season != null && Table.TryGetTimeAttackDungeonExcel(season.DungeonId, out var dungeon))
        {
            typeLabel.Text = DataManager.Need<LocalizeEtcData>().GetName(dungeon.LocalizeEtcKey);
            UIService.SetUITexture(iconTexture, dungeon.IconPath, "");
        }
        ShowDifficulties(season);
        ShowTickets();
        ShowRoom(season);
    }

    private void ShowDifficulties(TimeAttackDungeonSeasonInfo? season)
    {
        // No season gives an empty list, and ids without data drop out at OfType, so there can be
        // fewer rows than ids.
        var difficulties = (season?.DifficultyGeasIds ?? []).Select(Table.GetTimeAttackDungeonGeasInfo).OfType<TimeAttackDungeonGeasInfo>().ToList();
        // Rows are only added and then reused: after five difficulties, a season with three hides
        // the last two.
        while (items.Count < difficulties.Count)
            items.Add(Utility.InstanceWithTemplate(difficultyPref, difficultyGrid.Transform));
        for (var i = 0; i < items.Count; i++)
        {
            items[i].SceneObject.SetActive(i < difficulties.Count);
            if (i < difficulties.Count)
                items[i].SetData(difficulties[i], State.AnyPlayableRoom, Enter);
        }
        difficultyGrid.Reposition();
        difficultyGrid.GetComponentInParent<ScrollView>()!.ResetPosition();
    }

    private void ShowTickets() => ticketLabel.Text = DataManager.Need<CurrencyData>().GetCurrencyCurrencyOverDayMax(CurrencyTypes.TimeAttackDungeonTicket);

    private static string Points(long points) => points.ToString("N0", CultureInfo.InvariantCulture);

    private void ShowRoom(TimeAttackDungeonSeasonInfo? season)
    {
        var room = State.GetPlayableRoom();
        seasonBestRecordLabel.Text = Points(State.SeasonBestRecord);
        todayBestRecordLabel.Text = Points(State.FindTodayBestScoreForUI());
        currentRecordLabel.Text = Points(room?.TotalPointSum ?? 0);
        closedRoot.SetActive(room == null);
        openedRoot.SetActive(room != null);
        // Stopped before the early return as well: a countdown left from a closed room would run
        // to its end and send the player to the lobby.
        StopRoutine(timer);
        if (room == null || season == null)
            return;
        isPracticeDisplay.SetActive(room.IsPractice);
        for (var i = 0; i < playCounts.Length; i++)
            playCounts[i].SetActive(i < room.PlayCount);
        // The room ends at its creation plus the season's lifetime: made at 10:00:00 with 3600
        // seconds, it ends at 11:00:00.
        timer = StartRoutine(CoCount(room.CreateDate.AddSeconds(season.RoomLifeTimeInSeconds)));
    }

    private IEnumerator CoCount(DateTime end)
    {
        // Ends when the time is up or when a sync falls due, whichever comes first, and both lead
        // to the lobby. What is left is worked out from the server's time on each pass, so late
        // ticks don't add up.
        while (end - AssetHost.ServerTime() is var left && left > TimeSpan.Zero && !State.NeedSync)
        {
            lifeTimeLabel.Text = left.ToString(@"hh\:mm\:ss", CultureInfo.InvariantCulture);
            yield return new WaitRealSeconds(1);
        }
        lifeTimeLabel.Text = "--:--:--";
        TimeAttackDungeonObject.SendToLobbyForSync();
    }

    /// <summary>The server has closed something meanwhile, and the player is led back.</summary>
    private static bool IsOver()
    {
        // Callers have to stop on true, since the player is then already being sent to the lobby.
        if (State.NeedSync)
            TimeAttackDungeonObject.SendToLobbyForSync();
        return State.NeedSync;
    }

    // Rooms.

    private static void CreateRoom(bool isPractice)
    {
        if (IsOver())
            return;
        // The button was pressed for a state that doesn't hold: a room is open already, or the
        // season is closed. No request goes out; the sync time is reset and the player goes back
        // to the lobby.
        if (State.AnyPlayableRoom || !TimeAttackDungeonObject.IsSeasonOpen())
        {
            State.ResetSyncTime();
            TimeAttackDungeonObject.SendToLobbyForSync();
            return;
        }
        // Practice costs no ticket, so only a real room is checked.
        if (!isPractice && !State.IsTicketAvailable)
        {
            MissingCost.Tell("POPUP_TEXT_NOT_ENOUGH_CURRENCY_TimeAttackDungeon");
            return;
        }
        UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.InitializeOkCancelWithKey(isPractice ? "UI_TimeAttack_Practice_Ask" : "UI_TimeAttack_Create_Ask", () =>
        {
            var task = NetworkTaskManager.CreateTask<TimeAttackDungeonCreateBattleNetworkTask>();
            task.IsPractice = isPractice;
            NetworkTaskManager.Request(task);
        }, null));
    }

    public void OnCreateRoom() => Refresh();

    private static void GiveUp()
    {
        // The room is held from the click on, so the question and the request mean the same room
        // even if the state changes while the popup is open.
        if (IsOver() || State.GetPlayableRoom() is not { } room)
            return;
        UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.InitializeOkCancelWithKey(room.IsPractice ? "UI_TImeAttackDungeon_GiveUp_Simulator" : "UI_TImeAttackDungeon_GiveUp_RewardCheck", () =>
        {
            var task = NetworkTaskManager.CreateTask<TimeAttackDungeonGiveUpNetworkTask>();
            task.RoomId = room.RoomId;
            NetworkTaskManager.Request(task);
        }, null));
    }

    public void OnGiveUp(TimeAttackDungeonRoomDB? room)
    {
        // Drawn first, so that the lobby behind the result is already up to date. A null room
        // leaves it at that, with no result to show.
        Refresh();
        if (room != null)
            ShowResult(room);
    }

    private static void ShowResult(TimeAttackDungeonRoomDB room)
    {
        // Read out before ClearPrevious, because the popup's callback can run later, when the
        // state no longer holds them.
        var (rewards, isBest) = (State.PreviousRoomRewards ?? [], State.AchieveSeasonBestRecord);
        State.ClearPrevious();
        UIManager.Instance.OpenAsync<UIPopup_TimeAttackResult>(popup => popup.SetData(room, rewards, isBest));
    }

    private static void Sweep()
    {
        if (IsOver())
            return;
        if (State.CanSweep())
            UIManager.Instance.OpenAsync<UIPopup_TimeAttackSweep>();
        else
            MissingCost.Tell(State.IsTicketAvailable ? "UI_PopupTimeAttackDungeon_RequireInstantCondition" : "POPUP_TEXT_NOT_ENOUGH_CURRENCY_TimeAttackDungeon");
    }

    private static void ShowSeasonRewards()
    {
        if (Season is { } season && Table.TryGetSeasonRewardInfo(season.RewardId, out var rewards))
            UIManager.Instance.OpenAsync<UIPopup_Sweep_ResultItemAll>(popup => popup.SetData(ScreenLooks.Localize("UI_TimeAttack_Rewards"), Table.GetRewardsFromTotalPointSum(season.Id, rewards.RewardMaxPoint)));
    }

    // Battles.

    /// <summary>Whoever has fought in this room rests until it is closed.</summary>
    private static void Enter(TimeAttackDungeonGeasInfo difficulty)
    {
        if (IsOver() || State.GetPlayableRoom() is not { } room || Season is not { } season)
            return;
        UIManager.Instance.OpenAsync<UIFormation>(formation =>
        {
            formation.SubStageCostAmount = "";
            // AssistUse is read when the battle is requested, not when the formation opens, so
            // what the player chooses there counts. The ids of the characters used in this room go
            // along, so that the formation knows who has already fought.
            formation.Init(UIFormation.From.TimeAttackDungeon, difficulty.Id, (_, number) => State.RequestStartBattle(room, number, formation.UIEchelonInfo.AssistUse, difficulty.Id, season.DungeonId),
                DataManager.Need<GroundData>().Get(difficulty.GroundId).StageTopography, [.. room.GetUsedCharacterDBIds()], -1, room.IsPractice);
        });
    }

    public override void Sample()
    {
        SampleAccount.Fill();
        State.Sync(new TimeAttackDungeonLobbyResponse { SeasonBestRecord = 184200, RoomDBs = [] });
    }
}

/// <summary>One difficulty of the season. It can be entered while a room is open.</summary>
public sealed class UITimeAttack_DifficultyListItem : Behaviour
{
    [Bind] public Label difficultyNumberLabel = null!, difficultyNameLabel = null!, levelLabel = null!, pointLabel = null!;
    [Bind] public ButtonActivator enterButton = null!;

    private TimeAttackDungeonGeasInfo? difficulty;
    private Action<TimeAttackDungeonGeasInfo>? enter;

    /// <summary>
    /// Added once and reading the fields at the click, so SetData can give a reused row another
    /// difficulty without a second handler. Both fields are set together, so difficulty isn't null
    /// once enter exists.
    /// </summary>
    protected override void OnCreate() => enterButton.onClick.Add(() => enter?.Invoke(difficulty!));

    public void SetData(TimeAttackDungeonGeasInfo geas, bool isPlaying, Action<TimeAttackDungeonGeasInfo> onEnter)
    {
        (difficulty, enter) = (geas, onEnter);
        difficultyNumberLabel.Text = $"{geas.Difficulty:D2}";
        difficultyNameLabel.Text = DataManager.Need<LocalizeEtcData>().GetName(geas.LocalizeEtcKey);
        levelLabel.Text = UIService.GetParcelLevelText(geas.RecommandLevel);
        // The two parts are shown as one sum: 100000 and 50000 read as 150,000.
        pointLabel.Text = string.Format(ScreenLooks.Localize("UI_TimeAttack_Points"), (geas.ClearDefaultPoint + geas.ClearTimeWeightPoint).ToString("N0", CultureInfo.InvariantCulture));
        enterButton.IsActive = isPlaying;
    }
}
