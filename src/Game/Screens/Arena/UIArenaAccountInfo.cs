/*
 * Shows the player's own place in the arena and keeps its times and gathering reward up to date.
 * Initialize says whether the arena is open and calls Refresh, which rewrites everything from the
 * account; after that a routine calls ShowTimes once a second. Between the server's answers the
 * time reward is only projected here, always from the amount and time stored in the account. When
 * the season runs out, the routine closes the panel and asks for the lobby again, and the answer
 * is expected to come back through Initialize. Buttons only send requests, whose answers arrive as
 * messages.
 */
using System.Collections;
using System.Globalization;

namespace Zorv.Screens;

/// <summary>The player's own place: what it earns, when the next fight may begin, and the ways to ranking, history and defence.</summary>
public sealed class UIArenaAccountInfo : Behaviour
{
    private const string Nothing = "- / -", NoTime = "--:--";

    [Bind] public UICharacterCard characterCard = null!;
    [Bind] public Picture rankIcon = null!;
    [Bind]
    public Label levelLabel = null!, nameLabel = null!, rankLabel = null!, timeRewardLabel = null!, cumulativeTimeRewardLabel = null!,
        dailyRewardTimeLabel = null!, ticketAmountLabel = null!, coolTimeLabel = null!;
    [Bind(Optional = true)] public Slider? expGauge;
    [Bind(Optional = true)] public Label? expLabel;
    [Bind(Optional = true)] public SceneObject? normalLevelExp, maxLevelExp;
    [Bind] public ZorvButton rankInfoButton = null!, historyButton = null!, formationButton = null!;
    [Bind] public ButtonActivator timeRewardButton = null!, dailyRewardButton = null!;
    [Bind] public ClipPlayer rankFx = null!;

    /// <summary>
    /// Each step matches the smallest unit its format shows, so a text is rebuilt once a second for
    /// the cool time and once a minute for the daily one.
    /// </summary>
    private readonly Countdown coolTime = new(@"mm\:ss", TimeSpan.TicksPerSecond), dailyTime = new(@"hh\:mm", TimeSpan.TicksPerMinute);
    private bool isArenaOpen, earnsDaily;
    /// <summary>
    /// DateTime.MinValue when no running season matches the account's, which the routine takes as
    /// ended.
    /// </summary>
    private DateTime seasonEnd;
    /// <summary>
    /// Whole minutes since the server's last count for which the projection was last made. Setting
    /// it to 0 makes ShowTimes project anew.
    /// </summary>
    private long countedMinutes;
    private Routine? rankRoutine;

    private static ZorvAccount Account => ZorvAccount.Instance;

    private static ArenaObject Arena => Account.ArenaObject;

    private static ArenaData Data => DataManager.Need<ArenaData>();

    private static long TimeRewardMaxAmount => ConstData.ArenaData.TimeRewardMaxAmount;

    /// <summary>What has gathered by now.</summary>
    public long CurrentTimeReward
    {
        get;
        private set
        {
            // Label and button follow from the value, so they are set here and can't drift from
            // it. With nothing gathered the button is off.
            field = value;
            Write(cumulativeTimeRewardLabel, isArenaOpen ? $"{value:N0} / {TimeRewardMaxAmount:N0}" : Nothing);
            timeRewardButton.IsActive = value > 0;
            timeRewardButton.SetButtonColliderActive(value > 0);
        }
    }

    protected override void OnCreate()
    {
        rankInfoButton.onClick.Add(static () => UIManager.Instance.OpenAsync<UIPopup_ArenaRank>(static popup => popup.Initialize()));
        historyButton.onClick.Add(static () => UIManager.Instance.OpenAsync<UIPopup_ArenaHistory>());
        formationButton.onClick.Add(static () =>
        {
            // Stops the lobby from fetching a new list while the team is being set, since a new
            // list could close the formation.
            if (UIManager.Instance.GetOpened<UIArena>() is UIArena lobby)
                lobby.AutoRefresh = false;
            UIManager.Instance.OpenAsync<UIPopup_ArenaFormation>();
        });
        timeRewardButton.onClick.Add(static () => NetworkTaskManager.Send<ArenaCumulativeTimeRewardNetworkTask>());
        dailyRewardButton.onClick.Add(static () => NetworkTaskManager.Send<ArenaDailyRewardNetworkTask>());
        // Clears the shown amount and the counted minutes together, so that the next projection
        // isn't skipped as already done.
        this.Hear<ArenaCumulativeTimeRewardResponseMessage>(_ => CurrentTimeReward = countedMinutes = 0);
        this.Hear<ArenaDailyRewardResponseMessage>(_ => SetDaily(false));
        this.Hear<ArenaOpponentListResponseMessage>(_ => PlayRankFx());
        this.Hear<CurrencyUpdateMessage>(_ => ShowTickets());
        rankFx.SceneObject.SetActive(false);
    }

    protected override void OnEnable()
    {
        StartRoutine(CoUpdatePerSecond());
        StartRoutine(DayWatch.CoTell());
    }

    public void Initialize(bool isOpen)
    {
        isArenaOpen = isOpen;
        Refresh();
    }

    public void Refresh()
    {
        var account = Account.AccountInfo;
        nameLabel.Text = account.Nickname;
        levelLabel.Text = ArenaTexts.Number(account.Level);
        Utility.SetActive(maxLevelExp, account.IsMaxLevelExp());
        Utility.SetActive(normalLevelExp, !account.IsMaxLevelExp());
        expLabel?.Text = account.GetCurrentExpString();
        expGauge?.Value = account.GetCurrentExpRatio();
        ArenaTexts.ShowPortrait(characterCard, Arena.RepresentCharacterUniqueId);
        foreach (var button in new[] { rankInfoButton, historyButton, formationButton })
            button.isColliderEnabled = isArenaOpen;
        // Starts from the amount the server last stored; ShowTimes at the end of this method adds
        // what has gathered since.
        CurrentTimeReward = isArenaOpen ? Arena.CumulativeTimeReward : 0;
        if (isArenaOpen)
            ArenaTexts.ShowRankIcon(rankIcon, Arena.Rank);
        rankLabel.Text = isArenaOpen ? ArenaTexts.Rank(Arena.Rank) : ScreenLooks.Localize("Arena_Lobby_UserRank", "-");
        // Only the first parcel of the place's reward is shown, and a place without one gets the
        // text for zero.
        timeRewardLabel.Text = !isArenaOpen ? ScreenLooks.Localize("Arena_Lobby_UserInformation_TimeRewardTime_SeasonClosed")
            : Data.GetTimeRewardParcelInfoList(Arena.Rank) is [var perMinute, ..]
            ? ScreenLooks.Localize("Arena_TimeReward_PerMin", perMinute.Amount) : ScreenLooks.Localize("Arena_TimeReward_PerMin_Zero");
        earnsDaily = Data.GetDailyRewardParcelInfoList(Arena.Rank) is { Count: > 0 };
        seasonEnd = Data.TryGetSeasonExcel(ServerClock.Now, out var season) && season.UniqueId == Arena.SeasonId
            ? ArenaTexts.EndOf(season) : DateTime.MinValue;
        // Without this ShowTimes would take the current minute as done, and the stored amount set
        // above would stand until the next one.
        countedMinutes = 0;
        ShowTickets();
        ShowTimes();
    }

    private void ShowTickets()
    {
        var cost = ArenaData.ArenaConstEnterParcelInfo;
        // A ticket may be an item or a currency, each with its own limit. The -1 means that no
        // limit was found, and then an open arena leaves the label alone.
        var most = cost.Key.Type switch
        {
            ParcelType.Item when DataManager.Need<ItemData>().TryGetValue(cost.Key.Id, out var item) => item.StackableMax,
            ParcelType.Currency when DataManager.Need<CurrencyData>().TryGetValue(cost.Key.Id, out var currency) => currency.ChargeLimit,
            _ => -1,
        };
        if (!isArenaOpen)
            Write(ticketAmountLabel, Nothing);
        else if (most >= 0)
            Write(ticketAmountLabel, $"{Account.GetCurrentAssetCount(cost)}/{most}");
    }

    // Once a second.

    private IEnumerator CoUpdatePerSecond()
    {
        while (true)
        {
            // The wait comes first because Refresh has already shown the times. It goes by real
            // seconds.
            yield return WaitRealSeconds.One;
            if (!isArenaOpen)
                continue;
            ShowTimes();
            if (ServerClock.Now < seasonEnd)
                continue;
            // The season has ended before the player's eyes: the answer shows the next one, or that there is none.
            isArenaOpen = false;
            // Sent once per end of season: the flag is now off, so later ticks stop early until
            // Initialize opens the arena again.
            NetworkTaskManager.Send<ArenaEnterLobbyNetworkTask>();
        }
    }

    /// <summary>The reward is projected by the rule with which the server will count it.</summary>
    private void ShowTimes()
    {
        // DateTime.MaxValue stands for no time to count to, which Countdown writes as dashes.
        coolTime.Show(coolTimeLabel, isArenaOpen ? Arena.BattleEnterActiveTime : DateTime.MaxValue);
        dailyTime.Show(dailyRewardTimeLabel, isArenaOpen ? Arena.DailyRewardActiveTime : DateTime.MaxValue);
        // Three things have to hold: the arena is open, the waiting time is over, and the player's
        // place earns a daily reward at all.
        SetDaily(isArenaOpen && Arena.DailyRewardActiveTime <= ServerClock.Now && earnsDaily);
        var since = Arena.ArenaPlayerInfoDB.TimeRewardLastUpdateTime;
        var minutes = (long)(ServerClock.Now - since).TotalMinutes;
        // The amount can only change with a whole minute, so 59 of 60 ticks end here. Within the
        // first minute the stored amount stands.
        if (!isArenaOpen || minutes < 1 || minutes == countedMinutes)
            return;
        countedMinutes = minutes;
        // Projected from the stored amount and its time, never from the amount on show, which
        // already holds earlier projections and would count minutes twice.
        if (ArenaDBService.CalculateCumulativeTimeReward(Arena.Rank, Arena.CumulativeTimeReward, ServerClock.Now, since) is ParcelInfo now
            && now.Amount != CurrentTimeReward)
            CurrentTimeReward = now.Amount;
    }

    /// <summary>Written when what it shows changes. Whole hours, or days, aren't shown.</summary>
    private sealed class Countdown(string format, long step)
    {
        /// <summary>
        /// No count is -1, so the first call writes the label.
        /// </summary>
        private long shown = -1;

        public void Show(Label label, DateTime time)
        {
            // No time and a time gone by both become 0, which shows dashes.
            var left = time == DateTime.MaxValue ? 0 : Math.Max(0, (time - ServerClock.Now).Ticks);
            // Numbers the running step from 1, leaving 0 for over. With a step of a second, 24.5
            // seconds give 25 and 23.9 give 24, so the label goes from 00:24 to 00:23. Without the
            // added 1 the last half second would already count as over.
            var now = left == 0 ? 0 : left / step + 1;
            if (now == shown)
                return;
            shown = now;
            label.Text = left == 0 ? NoTime : new TimeSpan(left).ToString(format, CultureInfo.InvariantCulture);
        }
    }

    private void SetDaily(bool canTake)
    {
        dailyRewardButton.IsActive = canTake;
        dailyRewardButton.SetButtonColliderActive(canTake);
    }

    private static void Write(Label label, string text)
    {
        // Refreshes often bring the same text, and the label isn't touched for it.
        if (label.Text != text)
            label.Text = text;
    }

    // A better or a worse place since the last visit.

    public void PlayRankFx()
    {
        // A hidden panel leaves at once, before it asks the account about a change.
        if (!SceneObject.ActiveInHierarchy)
            return;
        if (!Arena.NeedsToShowRankChangedFx)
            return;
        // An earlier run left going would switch the effect off in the middle of the new one.
        StopRoutine(rankRoutine);
        rankRoutine = StartRoutine(CoPlayRankFx());
        // The effect tells of a changed place, so the panel has to show the new one with it.
        Refresh();
    }

    private IEnumerator CoPlayRankFx()
    {
        rankFx.SceneObject.SetActive(true);
        // Without a clip there is nothing to wait for, and the effect is hidden again at once.
        if (rankFx.Clip is AnimationClip clip)
            yield return Utility.Play(rankFx, clip.Name, false, null);
        rankFx.SceneObject.SetActive(false);
    }
}
