/*
 * Drives the sweep controls inside a stage popup. An Initialize overload picks the SweepBase for
 * the content, and the private Initialize shows either a lock or the controls. The count lives in
 * the sweeper: buttons set it there, and HandleSweepCountChanged, given to each sweeper as its
 * callback, redraws labels, buttons and prices and then raises OnSweepCountChanged. OnClickStart
 * begins the sweep, and the response handlers open the reward animation. Currency and item updates
 * refresh the sweeper.
 */
using System.Collections;
using System.Globalization;

namespace Zorv.Screens;

/// <summary>Within the popup of a stage: how many runs, what they cost, and the start. Closed until the stage is mastered.</summary>
public sealed class StageSweep : Behaviour
{
    /// <summary>Steps a second while a finger rests on a count button.</summary>
    public float sweepCountAccumSpeed = 5;

    [Bind] public SceneObject lockObject = null!, dayLockObject = null!, controls = null!;
    [Bind(Optional = true)] public Label? lockLabel, currencyLabel;
    [Bind] public ZorvButton startButton = null!;
    [Bind] public ButtonActivator plusButton = null!, minusButton = null!;
    [Bind(Optional = true)] public ButtonActivator? minButton, maxButton;
    [Bind] public Label countLabel = null!;
    [Bind(Optional = true)] public UIAdmissionDisplay? admissionDisplay, ticketOfTwoAdmissionDisplay, hardAdmissionDisplay;

    /// <summary>
    /// Null until an Initialize overload has run. The properties below then answer 0 or None, and
    /// the buttons do nothing.
    /// </summary>
    private SweepBase? sweeper;
    /// <summary>
    /// The repeat started by the last press, shared by the plus and minus buttons.
    /// </summary>
    private Routine? longPressRoutine;

    /// <summary>With the new number of runs.</summary>
    public event Action<long>? OnSweepCountChanged;

    public long SweepCount => sweeper?.SweepCount ?? 0;

    public long MaxSweepCount => sweeper?.MaxSweepCount ?? 0;

    public ContentType MyContent => sweeper?.ContentType ?? ContentType.None;

    /// <summary>
    /// The event type is tested first because it is also a CampaignStageInfo and would otherwise
    /// lose its event rules.
    /// </summary>
    public void Initialize(CampaignStageInfo stageInfo, CampaignStageHistoryDB? stageHistory) =>
        Initialize(stageInfo is EventContentStageInfo ofEvent ? new EventContentStageSweep(ofEvent, stageHistory, HandleSweepCountChanged)
            : new CampaignStageSweep(stageInfo, stageHistory, HandleSweepCountChanged));

    /// <summary>
    /// The static type of the history alone tells this overload from the school dungeon's, so a
    /// missing record must still be passed as a typed null.
    /// </summary>
    public void Initialize(long weekDungeonId, WeekDungeonStageHistoryDB? stageHistory) =>
        Initialize(new WeekDungeonSweep(weekDungeonId, stageHistory, HandleSweepCountChanged));

    public void Initialize(long schoolDungeonId, SchoolDungeonStageHistoryDB? stageHistory) =>
        Initialize(new SchoolDungeonSweep(schoolDungeonId, stageHistory, HandleSweepCountChanged));

    public void InitializeTimeAttack() => Initialize(new TimeAttackDungeonSweep(HandleSweepCountChanged));

    /// <summary>Streets of the section shooter.</summary>
    public void Initialize(long eventContentId, long shootingStageId) =>
        Initialize(new MiniGameShootingSweep(eventContentId, shootingStageId, HandleSweepCountChanged));

    /// <summary>
    /// The label explains why the sweep may be locked. The raid type is looked at first, so an
    /// eliminate raid shows its own condition even while a room is open.
    /// </summary>
    public void Initialize(long raidStageId, bool isPlaying, ContentType raid)
    {
        Initialize(new RaidSweep(raidStageId, isPlaying, HandleSweepCountChanged, raid));
        lockLabel?.Text = ScreenLooks.Localize(raid == ContentType.EliminateRaid ? "UI_EliminateRaid_DetailPopup_SweepCondition"
            : isPlaying ? "UI_RAID_SWEEP_EXIST_ROOM" : "UI_RAID_SWEEP_NEED_MANUAL_CLEAR");
    }

    private void Initialize(SweepBase next)
    {
        // Stored before next.Initialize, so that a count callback raised during it finds the new
        // sweeper and not the last one.
        sweeper = next;
        next.Initialize();
        // The day lock is considered for an open sweep alone. So one of the three objects is
        // shown: the lock if closed, the day lock if open but locked today, the controls
        // otherwise.
        var isLockedToday = next.IsOpen() && next is EventContentStageSweep ofEvent && ofEvent.IsSubEventStageDayClear();
        lockObject.SetActive(!next.IsOpen());
        dayLockObject.SetActive(isLockedToday);
        controls.SetActive(next.IsOpen() && !isLockedToday);
    }

    protected override void OnCreate()
    {
        startButton.onClick.Add(OnClickStart);
        Prepare(plusButton, 1);
        Prepare(minusButton, -1);
        minButton?.onClick.Add(() => sweeper?.SweepCount = 1);
        maxButton?.onClick.Add(() => sweeper?.SweepCount = MaxSweepCount);
        this.Hear<ContentSweepResponseMessage>(HandleSweep);
        this.Hear<TimeAttackDungeonSweepResponseMessage>(HandleSweep);
        this.Hear<MiniGameShootingSweepResponseMessage>(HandleSweep);
        this.Hear<RaidSweepResponseMessage>(message => ShowRaid(message.Response?.ParcelResultDB, message.Response?.Rewards));
        this.Hear<EliminateRaidSweepResponseMessage>(message =>
        {
            // Started on UIManager and not on this component, because it waits for a second answer
            // before it shows anything.
            if (message.Response is EliminateRaidSweepResponse answer)
                UIManager.Instance.StartRoutine(CoShowEliminateRaid(answer));
        });
        // Currency and items pay for runs, so a change in either may alter what can be afforded.
        this.Hear<CurrencyUpdateMessage>(_ => sweeper?.Refresh());
        this.Hear<SyncItemInventoryMessage>(_ => sweeper?.Refresh());
    }

    private void Prepare(ButtonActivator button, int step)
    {
        button.onClick.Add(() => Step(step));
        button.onPress.Add(() =>
        {
            // The former repeat is stopped first; otherwise two routines would step the count at
            // once.
            StopRoutine(longPressRoutine);
            longPressRoutine = StartRoutine(CoRepeat(button, step));
        });
    }

    /// <summary>A new screen is hidden once before it is filled: the shortcut that brings it still needs its target.</summary>
    protected override void OnDisable()
    {
        if (sweeper != null)
            TooltipTargetParcel.Clear();
    }

    // The count.

    /// <summary>Down to a single run; the last one is given up by not starting.</summary>
    private void Step(int step)
    {
        // The lower bound is kept here: from 1, a step of -1 stays at 1, and from 0 it gives 1.
        // For the upper end, HandleSweepCountChanged turns the plus button off at the maximum.
        if (sweeper != null)
            sweeper.SweepCount = Math.Max(1, SweepCount + step);
    }

    private IEnumerator CoRepeat(ButtonActivator button, int step)
    {
        // Half a second passes before repeating, so a short tap counts as one click. At the
        // default speed of 5, steps then follow every 0.2 seconds until the button can no longer
        // trigger.
        yield return new WaitSeconds(0.5f);
        while (button.CanTrigger)
        {
            Step(step);
            yield return new WaitSeconds(1 / sweepCountAccumSpeed);
        }
    }

    private void HandleSweepCountChanged(long count)
    {
        // Without a sweeper or a cost nothing is redrawn, and listeners of OnSweepCountChanged are
        // not told either. Past this line there is at least one cost, which ShowPrices relies on.
        if (sweeper is not { ParcelCosts: [var first, ..] costs } sweep)
            return;
        // When action points come first and a second cost follows, the label shows the second: for
        // points and a ticket, the ticket.
        var shown = costs.Count > 1 && first.Key is { Type: ParcelType.Currency, Id: (long)CurrencyTypes.ActionPoint } ? costs[1] : first;
        countLabel.Text = count.ToString(CultureInfo.InvariantCulture);
        // Uses the reduced price, so 8 a run for 3 runs shows 24 even if the listed amount is 10.
        currencyLabel?.Text = (sweep.GetReduceAmount(shown) * count).ToString(CultureInfo.InvariantCulture);
        // At the maximum, plus and max go off; at 1 or below, minus and min do.
        plusButton.IsActive = count < MaxSweepCount;
        minusButton.IsActive = count > 1;
        maxButton?.IsActive = count < MaxSweepCount;
        minButton?.IsActive = count > 1;
        ShowPrices(sweep, costs, count);
        // Raised last, when the labels and buttons already match the new count.
        OnSweepCountChanged?.Invoke(count);
    }

    private void ShowPrices(SweepBase sweep, List<ParcelInfo> costs, long count)
    {
        // A difficulty other than hard gives 0, which the next line takes as no limit. A hard
        // stage without a limit ends up the same way.
        var plays = sweep.Difficulty == StageDifficulty.Hard ? UIService.GetHardTotalPlayCounts(sweep.ContentType) : 0;
        var isLimited = plays > 0 && hardAdmissionDisplay != null;
        Utility.SetActive(hardAdmissionDisplay, isLimited);
        Utility.SetActive(admissionDisplay, !isLimited);
        Utility.SetActive(ticketOfTwoAdmissionDisplay, costs.Count > 1);
        // The last cost goes to the main display and the first to the extra one. With a single
        // cost both are the same entry, and the extra display is hidden.
        Show(isLimited ? hardAdmissionDisplay : admissionDisplay, costs[^1]);
        if (costs.Count > 1)
            Show(ticketOfTwoAdmissionDisplay, costs[0]);
        // Shows what would remain after this sweep: 3 plays in total, 1 used and 2 chosen leaves
        // 0.
        if (isLimited)
            hardAdmissionDisplay!.SetHardCount(plays, plays - sweep.HardStagePlayCount - count);

        // The last argument is the discount on one run: an amount of 10 reduced to 8 passes 2.
        void Show(UIAdmissionDisplay? display, ParcelInfo cost) =>
            display?.SetCost(ZorvAccount.Instance.GetCurrentAssetCount(cost), count, cost.Amount, cost,
                cost.Amount - sweep.GetReduceAmount(cost));
    }

    // The sweep.

    public void OnClickStart()
    {
        // CanSweep comes before the count check, so its own messages appear even at a count of 0.
        // It receives CloseScreen as the way to leave this popup.
        if (sweeper == null || !sweeper.CanSweep(CloseScreen) || SweepCount <= 0)
            return;
        // The tooltip's count is refreshed before the sweep begins to spend.
        TooltipTargetParcel.RefreshCurrentCount();
        sweeper.BeginSweep();
    }

    private void CloseScreen()
    {
        // Closes the screen around these controls unless it has IsAddStack set, in which case it
        // stays.
        if (GetComponentInParent<UIBase>() is { IsAddStack: false } screen)
            UIManager.Instance.Close(screen);
    }

    /// <summary>A refusal was told by the request.</summary>
    private void HandleSweep(ContentSweepResponseMessage message)
    {
        // The sweeper is captured now, since the screen opens later and this field may by then
        // hold another stage.
        if (sweeper is SweepBase swept && message.Response != null)
            UIManager.Instance.OpenAsync<UISweepAnimation>(screen => screen.Initialize(swept.ContentType, swept.StageId, message));
    }

    private void HandleSweep(TimeAttackDungeonSweepResponseMessage message)
    {
        if (message.Response != null)
            UIManager.Instance.OpenAsync<UISweepAnimation>(screen => screen.Initialize(message));
    }

    private void HandleSweep(MiniGameShootingSweepResponseMessage message)
    {
        // Missing rewards become an empty list, so the animation still opens; the raid handler
        // below opens nothing in that case.
        if (message.Response != null)
            UIManager.Instance.OpenAsync<UISweepAnimation>(screen => screen.Initialize(message.Response.ParcelResultDB, message.Response.Rewards ?? []));
    }

    /// <summary>The points of the sweep move the player in several charts, which only the lobby's answer tells.</summary>
    private static IEnumerator CoShowEliminateRaid(EliminateRaidSweepResponse answer)
    {
        // Waits for the lobby's answer, so that the ranking is redrawn from new data before the
        // rewards cover it.
        yield return NetworkTaskManager.Send<EliminateRaidLobbyNetworkTask>();
        UIManager.Instance.GetOpened<UIEliminateRaidLobby>()?.RefreshAllRanking();
        ShowRaid(answer.ParcelResultDB, answer.Rewards);
    }

    /// <summary>
    /// A message without a response arrives here as two nulls: an open raid lobby still refreshes
    /// its ranking, but no animation opens.
    /// </summary>
    private static void ShowRaid(ParcelResultDB? result, List<List<ParcelInfo>>? rewards)
    {
        UIManager.Instance.GetOpened<UIRaidLobby>()?.RefreshRanking();
        if (rewards != null)
            UIManager.Instance.OpenAsync<UISweepAnimation>(screen => screen.Initialize(result, rewards));
    }
}
