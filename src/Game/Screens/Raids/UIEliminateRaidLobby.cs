/*
 * Runs a raid lobby with two views, a chart of the season's bosses and a list of one boss's rooms,
 * of which Change shows one at a time. Both read the account's shared raid object, where
 * SelectTargetIndex names the boss of the list. Co_Loading fetches the server's answer and the
 * backgrounds before OnOpened chooses the first view. When a room or season ends, CoEndRoom asks
 * the server again and the visible view is refreshed, or the chart replaces it. List rows note
 * newly opened stages while they are filled, and CoSettle plays their unlocking later.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>A chart with the season's three bosses, and behind each of them his difficulties.</summary>
public sealed class UIEliminateRaidLobby : UIBase
{
    private const string EnterMap = "UIAni_EliminateRaidLobby_UISelect", EnterMapOff = "UIAni_EliminateRaidLobby_UISelect_Off",
        EnterList = "UIAni_EliminateRaidLobby_UIList", Zoom = "UIAni_EliminateRaidLobby_Zoom",
        MapToList = "UIAni_EliminateRaidLobby_Forward", ListToMap = "UIAni_EliminateRaidLobby_Backward";

    [Bind] public UIEliminateRaidLobby_MapView mapView = null!;
    [Bind] public UIEliminateRaidLobby_ListView listView = null!;
    [Bind] public Transform FX_Root = null!;
    [Bind] public ClipPlayer EnterAnimation = null!, ZoomAnimation = null!, FrontUIAnimation = null!;

    private readonly Dictionary<string, SceneObject> grounds = [];
    /// <summary>
    /// The running change of views; a new change stops it, so that two don't play over each other.
    /// </summary>
    private Routine? changing;

    private static EliminateRaidObject Raid => ZorvAccount.Instance.EliminateRaidObject;

    public override List<string>? needStackUIs => [nameof(UILobby), nameof(UIWork)];

    /// <summary>Until the first view stands.</summary>
    public bool OnEnterLobby { get; private set; }

    /// <summary>
    /// Without the server's lobby answer the season counts as closed, whatever the raid object's
    /// own type says.
    /// </summary>
    private static RaidSeasonType SeasonType => Raid.RaidLobbyInfo == null ? RaidSeasonType.Close : Raid.RaidSeasonType;

    protected override void OnCreate()
    {
        base.OnCreate();
        this.Hear<UIEliminateRaidRoomEnd>(_ => UIManager.Instance.StartRoutine(CoEndRoom()));
    }

    protected override void OnEnable()
    {
        StartRoutine(DayWatch.CoTell());
        StartRoutine(RaidSeasonWatch.CoWatch(Raid, CoEndRoom));
    }

    public override IEnumerator Co_Loading()
    {
        ZorvAccount.Instance.ActivateRaidObject(ContentType.EliminateRaid);
        yield return base.Co_Loading();
        yield return NetworkTaskManager.Send(new EliminateRaidLobbyNetworkTask { onEnter = true });
        yield return CoLoadGrounds();
        // Both views stay hidden until OnOpened has led to ShowMapView or ShowListView.
        mapView.SceneObject.SetActive(false);
        listView.SceneObject.SetActive(false);
    }

    /// <summary>Those of another season go. What doesn't come is missing, no more.</summary>
    private IEnumerator CoLoadGrounds()
    {
        var season = Raid.EliminateRaidSeasonInfo;
        string[] wanted = [.. new[] { season?.LobbyScreenBGPath, season?.LobbyTableBGPath }.OfType<string>().Where(static path => path != "")];
        // Grounds loaded earlier are kept and switched on or off, so a season that comes back
        // needs no second load.
        foreach (var (path, ground) in grounds)
            ground.SetActive(wanted.Contains(path));
        // The filter is evaluated path by path as the loop runs. If both paths are the same, the
        // second is skipped once the first has been stored. The loop walks the array, so adding to
        // the dictionary inside it is allowed.
        foreach (var path in wanted.Where(path => !grounds.ContainsKey(path)))
        {
            var load = new Answer<Template?>(done => ResourceService.LoadAsync(path, done));
            yield return load;
            // A failed load stores nothing, so the next loading of the lobby tries that path
            // again.
            if (load.Value is not Template template)
                continue;
            grounds[path] = template.Create(FX_Root);
            grounds[path].SetLayerOfTree(SceneObject.Layer);
        }
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        UIManager.Instance.RecordLogEnterUI(Name);
        OnEnterLobby = true;
        // In an open season the first view comes from Begin, which is handed over for both
        // callbacks of the scenario. In other seasons there is neither a scenario nor a result
        // popup here, and the chart is shown at once.
        if (SeasonType == RaidSeasonType.Open)
            ShowContentScenarioOnOpen(ConstData.CombatData.EliminateRaidOpenScenarioId, null, Begin, Begin);
        else
            ShowMapView(SeasonType);
    }

    private void Begin()
    {
        // A room still being played takes the player straight to the list of its boss.
        if (Raid.RaidLobbyInfo?.PlayingRaidDB is RaidDB room)
            ShowListView(Raid.GetSeasonBossIndex(room.BossGroup ?? ""));
        else
            ShowMapView(RaidSeasonType.Open);
        OpenNewRanking();
        TaskManager.Instance.GetOrAddTask<TutorialTask>().CallCheckTutorial(nameof(UIEliminateRaidLobby));
    }

    // Views.

    public void ShowMapView(RaidSeasonType seasonType)
    {
        UIManager.Instance.Close<UIPopup_RaidEnter>();
        mapView.Refresh(seasonType);
        // The arguments are worked out before Change clears OnEnterLobby, so player and clip
        // match. On entering, EnterAnimation plays EnterMap for an open or settling season and
        // EnterMapOff for others; coming from the list, FrontUIAnimation plays ListToMap.
        Change(mapView, true, OnEnterLobby ? EnterAnimation : FrontUIAnimation,
            !OnEnterLobby ? ListToMap : seasonType is RaidSeasonType.Open or RaidSeasonType.Settlement ? EnterMap : EnterMapOff);
    }

    public void ShowListView(int bossIndex)
    {
        // Set before Refresh, which takes the model, ticket, record and rooms from this index. The
        // zoom clip is chosen by it too.
        Raid.SelectTargetIndex = bossIndex;
        listView.SceneObject.SetActive(true);
        listView.Refresh();
        Change(listView, false, OnEnterLobby ? EnterAnimation : FrontUIAnimation, OnEnterLobby ? EnterList : MapToList);
    }

    private void Change(Behaviour view, bool isMap, ClipPlayer front, string clip)
    {
        StopRoutine(changing);
        // Kept for CoChange before the flag is cleared, since later changes must play the clips
        // between views and not those of entering.
        var isFirst = OnEnterLobby;
        OnEnterLobby = false;
        mapView.SceneObject.SetActive(isMap);
        listView.SceneObject.SetActive(!isMap);
        changing = StartRoutine(CoChange(isMap, isFirst, front, clip));
    }

    private IEnumerator CoChange(bool isMap, bool isFirst, ClipPlayer front, string clip)
    {
        // Held until the method ends, so input is also blocked while the list plays an unlocking
        // or starts its scroll.
        using var hold = InputProtecter.Hold(InputLayer.Animation);
        // A chart shown first has no list to zoom back from, so its zoom is left out. Clip names
        // count from 1: index 0 plays the clip ending in Zoom1.
        if (!isMap || !isFirst)
            Utility.PlayAnimation(ZoomAnimation, $"{Zoom}{Raid.SelectTargetIndex + 1}", isMap);
        yield return Utility.Play(front, clip, false, null);
        // The list settles after the front clip, so an unlocking isn't played while the view is
        // still coming in.
        if (!isMap)
            yield return listView.CoSettle();
    }

    // Results.

    public void OpenNewRanking()
    {
        // Read before ForgetResultPopup, so that call can't change the answer used below.
        var isDue = Raid.NeedResultPopup;
        Raid.ForgetResultPopup();
        if (isDue)
            UIManager.Instance.OpenAsync<UIPopup_EliminateRaidNewRecord>();
    }

    public void RefreshAllRanking()
    {
        mapView.RefreshRanking();
        listView.RefreshRanking();
    }

    public void RefreshByRoomEnd()
    {
        // The list can stay while the season is open. If the season has ended under it, neither of
        // the first two branches fits and the player is taken to the chart.
        if (listView.SceneObject.ActiveSelf && SeasonType == RaidSeasonType.Open)
            listView.RefreshByRoomEnd();
        else if (mapView.SceneObject.ActiveSelf)
            mapView.Refresh(SeasonType);
        else
            ShowMapView(SeasonType);
    }

    /// <summary>
    /// Unlike the request in Co_Loading, this one leaves onEnter unset. The lobby is looked up
    /// after the answer, so nothing is refreshed if it has been closed meanwhile.
    /// </summary>
    private static IEnumerator CoEndRoom() =>
        RaidSeasonWatch.CoEndRoom<UIEliminateRaidLobby>(new EliminateRaidLobbyNetworkTask(), static lobby =>
        {
            lobby.RefreshByRoomEnd();
            lobby.OpenNewRanking();
        });

    public override void OnClosed()
    {
        // Puts the zoom back to its first frame, because a chart shown first on the next opening
        // plays no zoom that would do it.
        Utility.SampleAnimation(ZoomAnimation, Zoom + "1", 0);
        base.OnClosed();
    }

    public override void Sample() => RaidSamples.FillEliminate();

    public override void SampleLoading() => RaidSamples.FillEliminate();
}

/// <summary>
/// The chart: it shows the boss cards unless the season is closed, and hands a clicked card's index
/// to the lobby.
/// </summary>
public sealed class UIEliminateRaidLobby_MapView : Behaviour
{
    [Bind] public UIEliminateRaidTargetBoss[] targetBosses = [];
    [Bind] public UIEliminateRaidSeasonInfo seasonInfoUI = null!;
    [Bind] public SceneObject SeasonCloseObject = null!;

    public void Refresh(RaidSeasonType seasonType)
    {
        // None is treated like Close. During settlement the cards stay visible, and each covers
        // itself with a lock.
        var isClosed = seasonType is RaidSeasonType.Close or RaidSeasonType.None;
        foreach (var boss in targetBosses)
        {
            boss.SceneObject.SetActive(!isClosed);
            if (!isClosed)
                boss.Refresh(seasonType, OnClickTargetBoss);
        }
        seasonInfoUI.Refresh();
        SeasonCloseObject.SetActive(isClosed);
    }

    public void RefreshRanking() => seasonInfoUI.RefreshRankingOnly();

    public void OnClickTargetBoss(UIEliminateRaidTargetBoss card) =>
        GetComponentInParent<UIEliminateRaidLobby>()?.ShowListView(card.BossGroupIndex);
}

/// <summary>
/// The rooms of the boss at SelectTargetIndex, with his model, ticket and record. The lobby sets
/// the index, calls Refresh and runs CoSettle once its clip is over.
/// </summary>
public sealed class UIEliminateRaidLobby_ListView : Behaviour
{
    [Bind] public UIEliminateRaidBossGroupInfo bossGroupInfo = null!;
    [Bind] public ZorvButton GoToMapButton = null!;
    [Bind] public Widget SpineRenderQueue = null!;
    [Bind] public Transform SpinePosRoot = null!;
    [Bind] public Sprite TicketImage = null!;
    [Bind] public Label TicketCount = null!;
    [Bind] public UIEliminateRaidSeasonInfo seasonInfoUI = null!;
    [Bind] public UIEliminateRaidRoomScrollViewController ScrollView = null!;

    private PortraitSpineCharacter? bossSpine;
    /// <summary>
    /// The path asked for last, whether or not its model has arrived; late loads are checked
    /// against it.
    /// </summary>
    private string spinePath = "";

    private static EliminateRaidObject Raid => ZorvAccount.Instance.EliminateRaidObject;

    protected override void OnCreate()
    {
        GoToMapButton.onClick.Add(() => GetComponentInParent<UIEliminateRaidLobby>()?.ShowMapView(RaidSeasonType.Open));
        this.Hear<CurrencyUpdateMessage>(_ => ShowTicket(TicketImage, TicketCount, Raid.SelectTargetIndex));
    }

    /// <summary>Each boss has a ticket of his own.</summary>
    internal static void ShowTicket(Sprite image, Label count, int bossIndex)
    {
        // The ticket is the first entry cost of the boss's first stage. Without one, the label and
        // image keep what they had.
        if (Raid.GetSeasonBossFirstDifficultyStage(bossIndex)?.GetEnterCost().ParcelInfos.FirstOrDefault() is not ParcelInfo ticket)
            return;
        // The second number is the currency's charge limit, so 3 tickets of at most 6 read 3/6. It
        // is 0 if the currency has no row.
        var most = DataManager.Need<CurrencyData>().TryGetValue(ticket.Key.Id, out var row) ? row.ChargeLimit : 0;
        count.Text = $"{ZorvAccount.Instance.GetCurrentAssetCount(ticket)}/{most}";
        UIService.SetParcelInfoCostSprite(image, ticket);
    }

    public void Refresh()
    {
        // A boss without a stage or model gives an empty path, which removes the old model and
        // loads nothing.
        LoadSpine(Raid.GetSeasonBossFirstDifficultyStage(Raid.SelectTargetIndex)?.BossSpinePath ?? "");
        ShowTicket(TicketImage, TicketCount, Raid.SelectTargetIndex);
        bossGroupInfo.SetInfo(Raid.GetSeasonBossName(Raid.SelectTargetIndex));
        seasonInfoUI.Refresh();
        RefreshList();
    }

    private void LoadSpine(string path)
    {
        if (path == spinePath)
            return;
        spinePath = path;
        if (bossSpine != null)
            Destroy(bossSpine.SceneObject);
        bossSpine = null;
        if (path != "")
            Utility.InstanceWithLoadAsync<PortraitSpineCharacter>(path, SpinePosRoot, boss =>
            {
                if (boss == null)
                    return;
                // The load ends some time later, when another boss may have been chosen. If A's
                // model arrives while spinePath already names B, it is destroyed and B's is left
                // alone.
                if (path != spinePath)
                {
                    Destroy(boss.SceneObject);
                    return;
                }
                bossSpine = boss;
                if (boss.GetComponent<UIViewRenderQueueOrder>() is UIViewRenderQueueOrder order)
                    order.TargetWidget = SpineRenderQueue;
                boss.InitForEliminateRaid();
            });
    }

    public void RefreshRanking() => seasonInfoUI.RefreshRankingOnly();

    public void RefreshList() => ScrollView.Show(Raid, [Raid.GetSeasonBossName(Raid.SelectTargetIndex)]);

    public void RefreshByRoomEnd()
    {
        Refresh();
        // No change of views runs here, so the list has to start its own settling.
        StartRoutine(CoSettle());
    }

    /// <summary>Shows what has just been opened, or where the player fought last.</summary>
    public IEnumerator CoSettle()
    {
        // While a room exists the list is neither scrolled nor are unlockings played; they stay
        // noted for a later visit.
        if (Raid.IsRoomExist())
            yield break;
        if (ScrollView.NeedPlayUnlockAnimation)
        {
            yield return ScrollView.CoPlayUnlockAnimation();
            yield break;
        }
        // Falls back to Normal if nothing has been saved yet.
        var last = ClientSaveDataRepository.Instance.Get<EliminateRaidSaveData>().lastPlayedDifficultyIndexDic?
            .GetValueOrDefault(Raid.SelectTargetIndex) ?? Difficulty.Normal;
        // The difficulty's number serves as the row's index, so rows must stand in the order of
        // the Difficulty values. Normal needs no scrolling.
        if (last > Difficulty.Normal)
            ScrollView.MoveTo((int)last, true, 8, true);
    }
}

public sealed class UIEliminateRaidSeasonInfo : Behaviour
{
    [Bind] public Label SeasonDescription = null!, SeasonPeriodTypeLabel = null!, Ranking = null!, RankingPoint = null!;
    [Bind] public Picture TierIcon = null!;
    [Bind] public ZorvButton SeasonRewardInfo = null!;

    private static EliminateRaidObject Raid => ZorvAccount.Instance.EliminateRaidObject;

    protected override void OnCreate() => SeasonRewardInfo.onClick.Add(static () =>
    {
        if (Raid.RaidSeasonInfo != null)
            UIManager.Instance.OpenAsync<UIPopup_RaidRank>();
    });

    public void Refresh()
    {
        var lobby = Raid.RaidLobbyInfo;
        // A missing lobby becomes None and ends in the last arm, which is why the arms above may
        // use lobby without a check. A closed season with no later start date also shows just a
        // dash.
        var (description, period) = (lobby == null ? RaidSeasonType.None : Raid.RaidSeasonType) switch
        {
            RaidSeasonType.Open => ("UI_EliminateRaid_Lobby_SeasonDate",
                $"{RaidTexts.Moment(lobby!.SeasonStartDate)} ~ {RaidTexts.Moment(lobby.SeasonEndDate)}"),
            RaidSeasonType.Settlement => ("UI_EliminateRaid_CalculateSeason_Text",
                $"{RaidTexts.Moment(lobby!.SeasonEndDate)} ~ {RaidTexts.Moment(lobby.SettlementEndDate)}"),
            RaidSeasonType.Close when RaidTexts.HasNextSeason(lobby!) => ("UI_EliminateRaid_NextSeason_Text",
                ScreenLooks.Localize("UI_ELIMINATERAID_SEASON_OFF_TIME_MESSAGE", RaidTexts.Day(lobby!.NextSeasonStartDate))),
            _ => ("", "-"),
        };
        SeasonDescription.Text = description == "" ? "" : ScreenLooks.Localize(description);
        SeasonPeriodTypeLabel.Text = period;
        RefreshRankingOnly();
    }

    /// <summary>
    /// Kept apart from Refresh so that a new ranking can be shown without rewriting the season's
    /// texts. Without a lobby answer, rank, points and tier are set to 0.
    /// </summary>
    public void RefreshRankingOnly()
    {
        UIService.SetRaidRank(Ranking, Raid.RaidLobbyInfo?.Ranking ?? 0);
        UIService.SetRaidRankPoint(RankingPoint, Raid.RaidLobbyInfo?.TotalRankingPoint ?? 0);
        UIService.SetRaidRankTierTexture(TierIcon, Raid.RaidLobbyInfo?.Tier ?? 0);
    }
}

/// <summary>A boss on the chart.</summary>
public sealed class UIEliminateRaidTargetBoss : Behaviour
{
    [Bind] public UIEliminateRaidBossGroupInfo eliminateBossGroup = null!;
    [Bind] public SceneObject lockCover = null!, timeObject = null!, TicketObject = null!;
    [Bind] public Label lockCoverLabel = null!, timeLabel = null!, TicketCount = null!;
    [Bind] public ZorvButton lockCoverButton = null!, button = null!;
    [Bind] public Sprite TicketImage = null!;

    /// <summary>
    /// The boss's place in the season's list, counted from 0. A click passes it on as the lobby's
    /// SelectTargetIndex.
    /// </summary>
    public int BossGroupIndex;

    private readonly RaidRoomClock clock = new();
    private Action<UIEliminateRaidTargetBoss>? onclickCallback;
    private RaidSeasonType seasonOpenType;

    private static EliminateRaidObject Raid => ZorvAccount.Instance.EliminateRaidObject;

    protected override void OnCreate()
    {
        button.onClick.Add(() => onclickCallback?.Invoke(this));
        // The cover has two reasons, so the toast is chosen at the click: another boss's room in
        // an open season, otherwise the settlement.
        lockCoverButton.onClick.Add(() => UIFormation.Toast(seasonOpenType == RaidSeasonType.Open ? "EliminateRaid_ProgressAnotherRaid"
            : "EliminateRaid_CalculateSeason_NotJoin"));
        this.Hear<CurrencyUpdateMessage>(_ => SetTicket());
    }

    public void Refresh(RaidSeasonType seasonType, Action<UIEliminateRaidTargetBoss> onClick)
    {
        var group = Raid.GetSeasonBossName(BossGroupIndex);
        seasonOpenType = seasonType;
        onclickCallback = onClick;
        eliminateBossGroup.SetInfo(group);
        var isOpen = seasonType == RaidSeasonType.Open;
        TicketObject.SetActive(isOpen);
        // Has to run before the cover is set, since that reads the room the clock was given here.
        SetTime(isOpen ? group : "");
        SetTicket();
        // In an open season the cover means that a room exists but isn't this boss's. With a room
        // against the second boss, the first and third are covered and the second stays free.
        lockCover.SetActive(!isOpen || clock.Room == null && Raid.IsRoomExist());
        lockCoverLabel.Text = ScreenLooks.Localize(isOpen ? "UI_EliminateRaid_Lobby_AnotherBossProgress"
            : "UI_EliminateRaid_CalculateSeason_BossStatus");
    }

    public void SetTicket() => UIEliminateRaidLobby_ListView.ShowTicket(TicketImage, TicketCount, BossGroupIndex);

    public void SetTime(string bossGroup)
    {
        var room = Raid.RaidLobbyInfo?.PlayingRaidDB;
        clock.Show(timeLabel, timeObject, room?.BossGroup == bossGroup ? room : null, ContentType.EliminateRaid);
    }

    protected override void Update() => clock.Update();
}

/// <summary>The difficulties of one boss.</summary>
public sealed class UIEliminateRaidRoomScrollViewController : RaidRoomList
{
    private IEnumerable<UIEliminateRaidRoomScrollViewElement> Opened =>
        UIElements.OfType<UIEliminateRaidRoomScrollViewElement>().Where(static row => row.NeedUnlockAni);

    public bool NeedPlayUnlockAnimation => Opened.Any();

    /// <summary>
    /// Call it only while NeedPlayUnlockAnimation is true, because Min throws on an empty set of
    /// rows.
    /// </summary>
    public IEnumerator CoPlayUnlockAnimation()
    {
        // Copied first, because CheckUnlockAni takes stages out of Waiting and Opened would give a
        // different answer halfway through.
        UIEliminateRaidRoomScrollViewElement[] rows = [.. Opened];
        MoveToIndex(rows.Min(static row => row.myIndex), false, 8);
        foreach (var row in rows)
            yield return row.CheckUnlockAni();
    }
}

public sealed class UIEliminateRaidRoomScrollViewElement : RaidRoomRow
{
    /// <summary>Opened since the player was last here; noted when it was shown.</summary>
    private static readonly HashSet<long> Waiting = [];

    [Bind] public SceneObject ClearMark = null!;

    protected override RaidObjectBase Raid => ZorvAccount.Instance.EliminateRaidObject;

    protected override string LockKey => "UI_EliminateRaid_Dim_Lock";

    /// <summary>
    /// Waiting is shared by the rows and keyed by stage, so the note survives when a row is filled
    /// with another stage. A stage with a room of its own doesn't play.
    /// </summary>
    public bool NeedUnlockAni => Room == null && Waiting.Contains(StageId);

    public override void SetData(long id)
    {
        base.SetData(id);
        if (IsNewest(id) && Raid.NeedUnlockAni(id))
            Waiting.Add(id);
        // Repeated at each filling while the stage waits, so the row still looks locked when its
        // unlocking begins.
        if (NeedUnlockAni)
            PrepareLock();
        ClearMark.SetActive(Room == null && Raid.RaidLobbyInfo?.SweepPointByRaidUniqueId?.ContainsKey(id) == true);
    }

    /// <summary>The hardest that can be fought: what was opened last.</summary>
    private bool IsNewest(long id) => DataManager.Need<RaidData>().TryGetStage(ContentType.EliminateRaid, id, out var stage)
        && Raid.RaidLobbyInfo?.PlayableHighestDifficulty?.GetValueOrDefault(stage.RaidBossGroup) == stage.Difficulty;

    public IEnumerator CheckUnlockAni()
    {
        // Removed before playing, so a row filled again during the animation isn't locked once
        // more.
        Waiting.Remove(StageId);
        yield return PlayUnlock();
    }
}
