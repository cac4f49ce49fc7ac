/*
 * Shows the season panel of the raid lobby: the boss list and reward buttons, the next season's
 * date and the ticket counter. Initialize must come first, since it stores the lobby through which
 * the season and the zones are read; without it Refresh and the clicks do nothing. Refresh sets
 * each button and its dimmed twin, and the clicks then go by those twins. The ticket panel keeps
 * itself current, from currency messages and a check each second.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>Over the season's place: the ticket, the list of its bosses, and what they leave behind.</summary>
public sealed class UIWorldRaidLobbySeasonInfo : Behaviour
{
    [Bind] public UIWorldRaidEnterParcel EnterParcel = null!;
    [Bind] public ZorvButton BossListButton = null!, RewardButton = null!;
    [Bind] public SceneObject BossListButtonAble = null!, BossListButtonDisable = null!, RewardButtonDim = null!, RewardReddot = null!, OverSign = null!;
    [Bind] public Label NextSeasonLabel = null!;

    private UIWorldRaidLobby? uiWorldRaidLobby;

    private static WorldRaidObject Raid => ZorvAccount.Instance.WorldRaidObject;

    private WorldRaidSeasonInfo? SeasonInfo => uiWorldRaidLobby != null ? uiWorldRaidLobby.SeasonInfo : null;

    /// <summary>
    /// Lazy: each enumeration asks the zones again, so the answer follows their balloons. Empty
    /// before Initialize.
    /// </summary>
    private IEnumerable<long> ActiveBosses => (uiWorldRaidLobby != null ? uiWorldRaidLobby.WorldRaidZones : []).SelectMany(static zone => zone.GetActiveBossList());

    protected override void OnCreate()
    {
        BossListButton.onClick.Add(OnClickBossList);
        RewardButton.onClick.Add(OnClickReward);
    }

    public void Initialize(UIWorldRaidLobby lobby)
    {
        uiWorldRaidLobby = lobby;
        var season = lobby.SeasonInfo!;
        EnterParcel.SceneObject.SetActive(!season.HideWorldRaidTicketUI);
        if (!season.HideWorldRaidTicketUI)
            EnterParcel.SetData(season);
    }

    public void Refresh()
    {
        if (SeasonInfo is not WorldRaidSeasonInfo season)
            return;
        var now = ServerClock.Now;
        // A closed season still lists its bosses if it may be played outside its time, but some
        // zone must have one that can be reached.
        var hasBosses = (season.IsSeasonOpen(now) || season.CanPlayNotSeasonTime) && ActiveBosses.Any();
        BossListButtonAble.SetActive(hasBosses);
        BossListButtonDisable.SetActive(!hasBosses);
        // Two conditions: the season hands out rewards now, and at least one of its groups has a
        // visible clear reward. A group without data counts as having none.
        var hasRewards = season.CanReceiveReward(now) && season.RaidBossGroup.Exists(static boss =>
            DataManager.Need<WorldRaidData>().TryGetGroupInfo(boss.GroupId, out var group) && group.VisibleClearRewards.Count > 0);
        RewardButton.SceneObject.SetActive(hasRewards);
        RewardButtonDim.SetActive(!hasRewards);
        RewardReddot.SetActive(Raid.CheckClearRewardReddot(season));
        OverSign.SetActive(season.IsOver(now));
        NextSeasonLabel.Text = FindNextSeason(now) is WorldRaidSeasonInfo next
            ? ScreenLooks.Localize("UI_WorldRaid_Next", RaidTexts.Moment(next.EventContentOpenTime)) : "";
    }

    /// <summary>
    /// The nearest opening that is still ahead; null when no later season is known, which blanks
    /// the label.
    /// </summary>
    private static WorldRaidSeasonInfo? FindNextSeason(DateTime now) => DataManager.Need<WorldRaidData>().WorldRaidSeasonInfos
        .Where(season => season.EventContentOpenTime > now).MinBy(static season => season.EventContentOpenTime);

    public void RefreshEnterParcel() => EnterParcel.RefreshCount();

    public void OnClickBossList()
    {
        if (SeasonInfo is not WorldRaidSeasonInfo season)
            return;
        if (BossListButtonDisable.ActiveSelf)
        {
            WorldRaidObject.ShowToastOnClick("WORLDBOSSLIST_NOSPAWNBOSS");
            return;
        }
        // Copied at the click, because the popup opens later and the zones may have changed by
        // then.
        List<long> groups = [.. ActiveBosses];
        UIManager.Instance.OpenAsync<UIPopup_WorldRaidBosslist>(popup => popup.SetInfo(season), popup =>
        {
            popup.SetData(groups);
            if (uiWorldRaidLobby != null)
                uiWorldRaidLobby.TellHealth();
        });
    }

    public void OnClickReward()
    {
        if (SeasonInfo is WorldRaidSeasonInfo season && !RewardButtonDim.ActiveSelf)
            UIManager.Instance.OpenAsync<UIPopup_WorldRaidReward>(popup => popup.SetInfo(season));
    }
}

/// <summary>How many tickets there are, and when the next one comes.</summary>
public sealed class UIWorldRaidEnterParcel : Behaviour
{
    [Bind] public Sprite ParcelIcon = null!;
    [Bind] public Label ParcelCount = null!, ParcelTimer = null!;
    [Bind] public Transform ParcelTimerTransform = null!;

    private WorldRaidSeasonInfo? seasonInfo;
    private long prevCount;

    private static ParcelInfo? Ticket => ZorvAccount.Instance.WorldRaidObject.WorldRaidEnterParcelInfo;

    /// <summary>
    /// Zero without a ticket, so the label can be written before the raid data is there.
    /// </summary>
    private static long Count => Ticket is ParcelInfo ticket ? ZorvAccount.Instance.GetCurrentAssetCount(ticket) : 0;

    private static CurrencyExcel Currency => DataManager.Need<CurrencyData>().TryGetValue(Ticket?.Key.Id ?? 0, out var row) ? row : default;

    protected override void OnCreate() => this.Hear<CurrencyUpdateMessage>(_ => RefreshCount());

    /// <summary>
    /// The first round may come before SetData; seasonInfo is null then, and ShowTimer keeps the
    /// countdown hidden.
    /// </summary>
    protected override void OnEnable() => StartRoutine(CoTimer());

    public void SetData(WorldRaidSeasonInfo currentSeasonInfo)
    {
        seasonInfo = currentSeasonInfo;
        UIService.SetParcelInfoCostSprite(ParcelIcon, Ticket);
        RefreshCount();
        ShowTimer();
    }

    public void RefreshCount()
    {
        prevCount = Count;
        ParcelCount.Text = $"{prevCount}/{(Currency is { IsEmpty: false } row ? row.ChargeLimit : 0)}";
    }

    /// <summary>Nothing tells that a ticket has come by itself.</summary>
    private IEnumerator CoTimer()
    {
        while (true)
        {
            // Must come before ShowTimer, which compares prevCount with the limit: a ticket that
            // fills the stock has to end the countdown in the same round.
            if (Count != prevCount)
                RefreshCount();
            ShowTimer();
            yield return WaitRealSeconds.One;
        }
    }

    /// <summary>Tickets of a certain hour have no countdown.</summary>
    private void ShowTimer()
    {
        // The floor of 1000 ms keeps the whole seconds passed to TimeToNext at 1 or more; 500 ms
        // would become 0, and the remainder there would divide by zero.
        var isAwaited = seasonInfo?.IsSeasonOpen(ServerClock.Now) == true && Currency is { IsEmpty: false, AutoChargeMsc: >= 1000 } row
            && prevCount < row.ChargeLimit;
        // Hidden by a width of 0, so the object itself stays active.
        ParcelTimerTransform.LocalScale = new(isAwaited ? 1 : 0, 1, 1);
        if (isAwaited)
            ParcelTimer.Text = RaidTexts.Clock(TimeToNext(Currency.AutoChargeMsc / 1000));
    }

    private static TimeSpan TimeToNext(long refill)
    {
        var since = ZorvAccount.Instance.CurrencyInfo.DBCache?.UpdateTimeDict.GetValueOrDefault((CurrencyTypes)Ticket!.Key.Id) ?? ServerClock.Now;
        // With a refill of 3600 s and 4000 s since the update, 4000 % 3600 = 400 and 3200 s are
        // left. The result stays between 1 and the refill. Math.Max covers an update time ahead of
        // the clock, which would otherwise give more than a full refill.
        return TimeSpan.FromSeconds(refill - Math.Max(0, (long)(ServerClock.Now - since).TotalSeconds) % refill);
    }
}
