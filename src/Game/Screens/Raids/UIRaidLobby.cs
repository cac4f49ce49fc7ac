/*
 * Runs the seasonal raid's lobby, its list of bosses and the rows in it. Co_Loading fetches the
 * lobby's data, OnOpened draws it, and then a story, the results of the last room and the
 * unlocking of new difficulties follow one another. NewRankingCheck ties the last steps together:
 * loading sets it to false, a newly opened row waits for it in CoUnlock, and the list sets it to
 * true in CheckUnlock or after it has moved to that row. RaidRoomList and RaidRoomRow hold what
 * doesn't depend on the kind of raid, which they take from the raid object.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>The season's boss at all his difficulties, and how far the player has come with him.</summary>
public sealed class UIRaidLobby : UIBase
{
    [Bind] public Label SeasonFrom = null!, SeasonTo = null!, TicketCount = null!, Ranking = null!, RankingPoint = null!;
    [Bind] public Sprite TicketImage = null!;
    [Bind] public Picture TierIcon = null!, place = null!;
    [Bind] public RaidListScollViewController ScrollView = null!;
    [Bind] public SceneObject EmptyObject = null!, SettlementObject = null!, SeaonOffObject = null!, SeaonOnObject = null!;
    [Bind] public SceneObject SpineObject = null!, TitleObject = null!;
    [Bind] public Label CloseCenterLabel = null!, SettlementCenterLabel = null!;
    [Bind] public SpineChatDialogContainer SpineDialog = null!;
    [Bind] public ZorvButton SeasonRewardInfo = null!;

    private static RaidObject Raid => ZorvAccount.Instance.RaidObject;

    /// <summary>
    /// The season's first boss at Normal stands for the whole season: his background and his entry
    /// cost are shown. Null when there is no season or it lists no boss.
    /// </summary>
    private static RaidStageInfo? FirstStage => Raid.RaidSeasonInfo?.OpenRaidBossGroup.FirstOrDefault() is string group
        ? DataManager.Need<RaidData>().GetStage(ContentType.Raid, group, Difficulty.Normal) : null;

    public override List<string>? needStackUIs => [nameof(UILobby), nameof(UIWork)];

    /// <summary>The list has decided what it opens; until then its rows stay locked.</summary>
    public bool NewRankingCheck { get; set; }

    protected override void OnCreate()
    {
        base.OnCreate();
        SeasonRewardInfo.onClick.Add(OnClickSeasonReward);
        this.Hear<CurrencyUpdateMessage>(_ => ShowTickets());
        // Runs on the UIManager and not on this screen, so it isn't one of the screen's own
        // routines.
        this.Hear<UIRaidRoomEnd>(_ => UIManager.Instance.StartRoutine(CoEndRoom()));
    }

    protected override void OnEnable()
    {
        StartRoutine(DayWatch.CoTell());
        StartRoutine(RaidSeasonWatch.CoWatch(Raid, CoEndRoom));
    }

    public override IEnumerator Co_Loading()
    {
        ZorvAccount.Instance.ActivateRaidObject(ContentType.Raid);
        // Has to be false before the rows are built, or a newly opened one would play its
        // animation at once, before the results.
        NewRankingCheck = false;
        yield return base.Co_Loading();
        // Sent before the spine is loaded and awaited after it, so the two waits overlap. The
        // screen opens when both are done, and Refresh then finds the lobby's data.
        var ask = NetworkTaskManager.Send<RaidLobbyNetworkTask>();
        yield return new Answer(SpineDialog.InitSpine);
        yield return ask;
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        UIManager.Instance.RecordLogEnterUI(Name);
        Refresh();
        // Outside an open season there is just the chat: no story, no results, no tutorial.
        if (Raid.RaidLobbyInfo == null || Raid.RaidSeasonType != RaidSeasonType.Open)
        {
            PlaySpineChatOnOpen(SpineDialog);
            return;
        }
        ShowContentScenarioOnOpen(ConstData.CombatData.RaidOpenScenarioId, SpineDialog, () =>
        {
            // The story has hidden the rows, which waited to be opened.
            RefreshList();
            Begin();
        }, Begin);
    }

    private void Begin()
    {
        // The popup is merely asked for here, so the tutorial check follows at once and doesn't
        // wait until it is closed.
        OpenNewRanking();
        OpenTutorialCheck();
    }

    public static void OpenTutorialCheck() => TaskManager.Instance.GetOrAddTask<TutorialTask>().CallCheckTutorial(nameof(UIRaidLobby));

    /// <summary>Also when the season has ended meanwhile.</summary>
    public override void Refresh()
    {
        // Without lobby data the season counts as closed, whatever the raid object says of its
        // type.
        var (season, lobby) = (Raid.RaidLobbyInfo == null ? RaidSeasonType.Close : Raid.RaidSeasonType, Raid.RaidLobbyInfo);
        var isOpen = season == RaidSeasonType.Open;
        foreach (var part in new[] { SpineObject, SeaonOnObject, TitleObject })
            part.SetActive(isOpen);
        // The off part also covers the settlement; inside it either the settlement or the empty
        // notice is shown. In settlement, for example, SeaonOffObject and SettlementObject are on
        // and EmptyObject is off.
        SeaonOffObject.SetActive(!isOpen);
        SettlementObject.SetActive(season == RaidSeasonType.Settlement);
        EmptyObject.SetActive(!isOpen && season != RaidSeasonType.Settlement);
        RefreshRanking();
        ShowSeason(season, lobby);
        ShowPlace(place, FirstStage);
        ShowTickets();
        if (isOpen)
            RefreshList();
        else
            ScrollView.ClearItems();
    }

    /// <summary>Where the boss is fought; between the seasons, the Undertow's place.</summary>
    public static void ShowPlace(Picture place, RaidStageInfo? stage) =>
        UIService.SetUITexture(place, stage?.BGPath, "UIs/02_Tactics/06_Raid/Bg_Raidboss_Undertow");

    private void ShowSeason(RaidSeasonType season, RaidLobbyInfoDB? lobby)
    {
        SpineDialog.DialogCategory = season is RaidSeasonType.Open or RaidSeasonType.Settlement ? DialogCategory.UIRaidLobbySeasonOn
            : DialogCategory.UIRaidLobbySeasonOff;
        if (lobby == null)
        {
            SeasonFrom.Text = "";
            SeasonTo.Text = "-";
            CloseCenterLabel.Text = ScreenLooks.Localize("UI_Raid_Closed");
            return;
        }
        // An open season shows its own span; after it, the span runs from the season's end to the
        // end of the settlement.
        var (from, to) = season == RaidSeasonType.Open ? (lobby.SeasonStartDate, lobby.SeasonEndDate)
            : (lobby.SeasonEndDate, lobby.SettlementEndDate);
        SeasonFrom.Text = RaidTexts.Moment(from);
        SeasonTo.Text = "~ " + RaidTexts.Moment(to);
        // Built from the two labels just written, "~ " included, so it has to come before they are
        // overwritten for a closed season.
        SettlementCenterLabel.Text = ScreenLooks.Localize("UI_Raid_SettleData", SeasonFrom.Text, SeasonTo.Text);
        if (season is RaidSeasonType.Open or RaidSeasonType.Settlement)
            return;
        var hasNext = RaidTexts.HasNextSeason(lobby);
        SeasonFrom.Text = "";
        SeasonTo.Text = hasNext ? ScreenLooks.Localize("UI_RAID_SEASON_OFF_TIME_MESSAGE", RaidTexts.Day(lobby.NextSeasonStartDate)) : "-";
        // A text given for the next season in the management data comes first, then the date of
        // that season, and last the plain notice that the raid is closed.
        CloseCenterLabel.Text = ManagementDataRepository.Instance.Data?.RaidPeriodDisplay?
            .FirstOrDefault(told => told.SeasonId == lobby.NextSeasonId)?.Text
            ?? (hasNext ? ScreenLooks.Localize("UI_RAID_CloseData", RaidTexts.Moment(lobby.NextSeasonStartDate))
                : ScreenLooks.Localize("UI_Raid_Closed"));
    }

    private void ShowTickets()
    {
        // When no stage is known, one raid ticket stands in as the cost, so the count and the icon
        // can still be shown. Two tickets with a maximum of six read "2/6".
        var ticket = FirstStage?.GetEnterCost().ParcelInfos.FirstOrDefault() ?? new ParcelInfo(CurrencyTypes.RaidTicket, 1);
        TicketCount.Text = $"{ZorvAccount.Instance.GetCurrentAssetCount(ticket)}/{ConstData.CombatData.MaxRaidTicketCount}";
        UIService.SetParcelInfoCostSprite(TicketImage, ticket);
    }

    /// <summary>
    /// Without a lobby, rank, points and tier are passed on as 0.
    /// </summary>
    public void RefreshRanking()
    {
        UIService.SetRaidRank(Ranking, Raid.RaidLobbyInfo?.Ranking ?? 0);
        UIService.SetRaidRankPoint(RankingPoint, Raid.RaidLobbyInfo?.TotalRankingPoint ?? 0);
        UIService.SetRaidRankTierTexture(TierIcon, Raid.RaidLobbyInfo?.Tier ?? 0);
    }

    public void RefreshList() => ScrollView.Show(Raid, Raid.RaidSeasonInfo?.OpenRaidBossGroup ?? []);

    /// <summary>What the last room brought, if that wasn't shown yet. Newly opened difficulties wait until it was seen.</summary>
    public void OpenNewRanking()
    {
        // Both flags are read before ForgetResultPopup, which is there to keep the same result
        // from being shown twice. A new best goes before an ordinary result. If a popup does open,
        // the unlock check isn't made here: rows stay locked until CheckUnlockAni is called.
        var (isBest, isDue) = (Raid.ArrivalNewBestRanking, Raid.NeedResultPopup);
        Raid.ForgetResultPopup();
        if (isBest)
            UIManager.Instance.OpenAsync<UIPopup_RaidNewRecord_Default>(static popup => popup.Initialize(), refused: CheckUnlockAni);
        else if (isDue)
            UIManager.Instance.OpenAsync<UIPopup_RaidNewRecord>(static popup => popup.Initialize(), refused: CheckUnlockAni);
        else
            CheckUnlockAni();
    }

    public void CheckUnlockAni() => ScrollView.CheckUnlock(this);

    public void OnClickSeasonReward()
    {
        if (Raid.RaidSeasonInfo != null)
            UIManager.Instance.OpenAsync<UIPopup_RaidRank>();
    }

    /// <summary>
    /// Used for the message of a room's end and also handed to the season watch. The lobby is
    /// redrawn first, since OpenNewRanking may go on to look for newly opened rows in the list.
    /// </summary>
    private static IEnumerator CoEndRoom() => RaidSeasonWatch.CoEndRoom<UIRaidLobby>(new RaidLobbyNetworkTask(), static lobby =>
    {
        lobby.Refresh();
        lobby.OpenNewRanking();
    });

    public override void Sample() => RaidSamples.Fill();
}

/// <summary>What the two raids' lists have in common: bosses, one row a difficulty.</summary>
public abstract class RaidRoomList : ScrollViewController<long>
{
    /// <summary>The boss whose room is open stands first.</summary>
    public void Show(RaidObjectBase raid, IEnumerable<string> groups)
    {
        // Null without an open room; then no id matches and the order stays that of the groups.
        var playing = raid.RaidLobbyInfo?.PlayingRaidDB?.UniqueId;
        ClearItems();
        // The sort is stable, and true comes before false when descending: stages 1, 2, 3 with a
        // room at 3 become 3, 1, 2.
        AddItems(groups.SelectMany(group => DataManager.Need<RaidData>().GetStageList(raid.RaidContentType, group))
            .Select(static stage => stage.Id).OrderByDescending(id => id == playing));
        ResetScroll();
    }
}

/// <summary>All bosses of the season.</summary>
public sealed class RaidListScollViewController : RaidRoomList
{
    /// <summary>
    /// The seconds for which input is held after the list has begun to move to a new row, and the
    /// strength of the spring that moves it.
    /// </summary>
    private const float UnlockSeconds = 2, SpringStrength = 8;

    private static RaidObject Raid => ZorvAccount.Instance.RaidObject;

    /// <summary>Shows what has just been opened; otherwise the hardest boss that can be fought.</summary>
    public void CheckUnlock(UIRaidLobby lobby)
    {
        // Of several newly opened rows the last is sought out. If there is none, the flag is true
        // at once. While a room is open the list isn't moved, as that boss already stands on top.
        var opened = Items.FindLastIndex(Raid.NeedUnlockAni);
        lobby.NewRankingCheck = opened < 0;
        if (opened >= 0)
            StartRoutine(CoShowUnlock(lobby, opened));
        else if (Raid.RaidLobbyInfo?.PlayingRaidDB == null)
            StartRoutine(CoShowRow(HardestOpen()));
    }

    /// <summary>Of several bosses that are open so far, the first.</summary>
    private int HardestOpen()
    {
        var open = Raid.RaidLobbyInfo?.PlayableHighestDifficulty;
        var raids = DataManager.Need<RaidData>();
        // Keeps for each boss the row at his highest playable difficulty, then takes the hardest.
        // The sort is stable, so if rows 2 and 5 are equally hard, row 2 wins. With no match, or
        // no lobby, the result is 0, the top row.
        return Items.Index().Select(row => (row.Index, Stage: raids.GetStage(ContentType.Raid, row.Item)))
            .Where(row => row.Stage != null && open?.GetValueOrDefault(row.Stage.RaidBossGroup) == row.Stage.Difficulty)
            .OrderByDescending(static row => row.Stage!.Difficulty).Select(static row => row.Index).FirstOrDefault();
    }

    private IEnumerator CoShowUnlock(UIRaidLobby lobby, int row)
    {
        // Held until the routine ends, so the player can't scroll away during the move and the two
        // seconds after it.
        using var hold = InputProtecter.Hold(InputLayer.Temp4);
        yield return null;
        yield return null;
        yield return null;
        Show(row, true);
        // Comes after the move, so the waiting row plays its animation where it can be seen, while
        // input is still held.
        lobby.NewRankingCheck = true;
        yield return new WaitRealSeconds(UnlockSeconds);
    }

    private IEnumerator CoShowRow(int row)
    {
        using var hold = InputProtecter.Hold(InputLayer.Temp4);
        yield return null;
        Show(row, false);
        yield return null;
    }

    /// <summary>A row that is seen whole stays where it is.</summary>
    private void Show(int row, bool useSpring)
    {
        // The row's lower edge less the panel's height, reckoned from the top of the list and not
        // from where it is scrolled to. With rows of 100 and a panel of 350, row 4 needs 150,
        // while row 2 gives -50 and nothing moves.
        if ((row + 1) * ItemSize - ScrollView.Panel.Height is var way && way > 0)
            Move(way, useSpring, SpringStrength);
    }
}

/// <summary>What the two raids' rows have in common: a boss, the way to him, and the moment in which he is opened.</summary>
public abstract class RaidRoomRow : ScrollViewElement<long>
{
    [Bind] public SceneObject PracticeObject = null!;
    [Bind] public UIRaidBossInfo RaidBossInfo = null!;
    [Bind] public ZorvButton EnterButton = null!, ReEnterButton = null!;
    [Bind] public ClipPlayer UnlockAnimation = null!;

    protected abstract RaidObjectBase Raid { get; }

    protected abstract string LockKey { get; }

    public long StageId { get; private set; }

    /// <summary>
    /// The player's open room, but just in the row of its own stage; null in the others. It decides
    /// between the two enter buttons and whether health is shown.
    /// </summary>
    protected RaidDB? Room { get; private set; }

    protected override void OnCreate()
    {
        EnterButton.onClick.Add(RaidEnter);
        ReEnterButton.onClick.Add(RaidEnter);
    }

    public override void SetData(long id)
    {
        StageId = id;
        Room = Raid.RaidLobbyInfo?.PlayingRaidDB is RaidDB room && room.UniqueId == id ? room : null;
        PracticeObject.SetActive(Room is { IsPractice: true });
        RaidBossInfo.SetData(Raid.RaidContentType, id, Room, Room != null);
        EnterButton.SceneObject.SetActive(Room == null);
        ReEnterButton.SceneObject.SetActive(Room != null);
    }

    /// <summary>
    /// SetData has already shown the row as playable, so this puts the lock and the dimming back
    /// and sets the clip to its first frame, ready for PlayUnlock.
    /// </summary>
    protected void PrepareLock()
    {
        RaidBossInfo.Dim.SetActive(true);
        RaidBossInfo.ShowLock(true);
        RaidBossInfo.LockLabel.Text = ScreenLooks.Localize(LockKey);
        PrepareAnimation();
    }

    private void PrepareAnimation()
    {
        if (UnlockAnimation.Clip is AnimationClip clip)
            Utility.SampleAnimation(UnlockAnimation, clip.Name, 0);
    }

    protected IEnumerator PlayUnlock()
    {
        // Saved before the clip starts, so that a row which is reused or closed halfway has its
        // stage on record all the same.
        var saves = ClientSaveDataRepository.Instance.Get<RaidStageUnlockSaveData>();
        (saves.AlreadyUnlock ??= []).Add(StageId);
        saves.Save();
        PrepareLock();
        if (UnlockAnimation.Clip is AnimationClip clip)
            yield return Utility.Play(UnlockAnimation, clip.Name, false, null);
        // Goes back to the clip's first frame, so a row that is used again doesn't keep the look
        // of its end. Then the lock and the dimming are taken off for good.
        PrepareAnimation();
        RaidBossInfo.ShowLock(false);
        RaidBossInfo.Dim.SetActive(false);
    }

    public void RaidEnter()
    {
        // Copied, because the popup is set up later and the row may show another boss by then.
        var (id, content) = (StageId, Raid.RaidContentType);
        if (DataManager.Need<RaidData>().TryGetStage(content, id, out _))
            UIManager.Instance.OpenAsync<UIPopup_RaidEnter>(popup => popup.Initialize(id, content));
    }
}

public sealed class UIRaidRoomList_New : RaidRoomRow
{
    private Routine? waiting;

    protected override RaidObjectBase Raid => ZorvAccount.Instance.RaidObject;

    protected override string LockKey => "UI_Raid_Dim_Lock";

    public override void SetData(long id)
    {
        // A row may be given another boss while it still waits. The old wait has to end before
        // StageId changes, or it would play for the new stage and save that one as unlocked.
        StopRoutine(waiting);
        base.SetData(id);
        if (Raid.NeedUnlockAni(id))
            waiting = StartRoutine(CoUnlock());
    }

    /// <summary>After the results, and when the list has come to it.</summary>
    private IEnumerator CoUnlock()
    {
        PrepareLock();
        var lobby = GetComponentInParent<UIRaidLobby>();
        // A row that has no UIRaidLobby above it finds null here, doesn't wait and plays at once.
        while (lobby is { NewRankingCheck: false })
            yield return null;
        yield return PlayUnlock();
    }
}
