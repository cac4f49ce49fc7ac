/*
 * Entry screen of the shooting minigame, with normal and hard as tabs. Open checks that the season
 * is available, requests today's state and opens the screen with the season already set. OnOpened
 * reads both histories from the account and brings the lock, tab, background and cost in line.
 * Changing the tab turns the background and replaces StageInfo, from which the cost display and
 * the start check take their numbers. Start leads to the student selection, Skip to the sweep
 * popup.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>From here the streets of lanterns are entered, and today's best run is repeated.</summary>
public sealed class UIMiniGameShootingLobby : UIBase
{
    private const string HardClip = "UIAni_MiniGameShootingLobby_Hard";

    [Bind] public ZorvButton RewardInfo = null!, Skip = null!, Start = null!, Mission = null!, GuideButton = null!;
    [Bind] public SceneObject RedDot = null!, Lock = null!;
    [Bind] public BoolTabController TabController = null!;
    [Bind] public ClipPlayer HardAnimation = null!;
    [Bind] public UIAdmissionDisplay Cost = null!;

    private EventContentSeasonInfo? eventContentInfo;
    /// <summary>
    /// Null where the account has no history for that difficulty. Read in OnOpened, so they are as
    /// old as the last opening.
    /// </summary>
    private MiniGameShootingHistoryDB? normalHistory, hardHistory;
    private Routine? turning;

    /// <summary>Of the difficulty that is chosen.</summary>
    public MiniGameShootingStageInfo? StageInfo { get; private set; }

    public override List<string>? needStackUIs => [nameof(UILobby), nameof(UIEventLobby)];

    private static ZorvAccount Account => ZorvAccount.Instance;

    private long EventContentId => eventContentInfo?.EventContentId ?? 0;

    /// <summary>Asks what was reached today, then opens. A refusal was told by the request; `refused` goes elsewhere then.</summary>
    public static void Open(long contentId, Action<UIBase>? callback = null, Action? refused = null)
    {
        if (DataManager.Need<EventContentData>().TryGetSeasonInfo(contentId, EventContentType.MiniGameShooting, out var season)
            && BannerWays.IsOpen(season.OpenConditionContent))
            UIManager.Instance.StartRoutine(CoOpen(season, callback, refused));
        else
            refused?.Invoke();
    }

    private static IEnumerator CoOpen(EventContentSeasonInfo season, Action<UIBase>? callback, Action? refused)
    {
        // Begins loading the screen while the request is still travelling, so the two waits
        // overlap.
        UIManager.LoadAhead(nameof(UIMiniGameShootingLobby));
        var today = NetworkTaskManager.Send(new MiniGameShootingLobbyNetworkTask { EventContentId = season.EventContentId });
        yield return today;
        // The answer isn't read here: OnOpened takes the histories from the account, which is why
        // opening has to wait for the request.
        if (today.IsAnswered)
            UIManager.Instance.OpenAsync<UIMiniGameShootingLobby>(null, callback, refused: refused,
                beforeLoading: lobby => lobby.SetData(season));
        else
            refused?.Invoke();
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        RewardInfo.onClick.Add(static () => UIManager.Instance.OpenAsync<UIPopup_MiniGameShootingStageReward>());
        Skip.onClick.Add(OnClickSkip);
        Start.onClick.Add(OnClickStart);
        Mission.onClick.Add(() =>
            UIManager.Instance.OpenAsync<UIMinigameShootingMission>(beforeLoading: screen => screen.SetData(eventContentInfo!)));
        GuideButton.onClick.Add(OnClickGuide);
        TabController.OnChanged += OnToggleChanged;
        // The cost can be an item or a currency, so either kind of change redraws the amount
        // owned.
        this.Hear<SyncItemInventoryMessage>(_ => ShowCost());
        this.Hear<CurrencyUpdateMessage>(_ => ShowCost());
        this.Hear<RedDotChangedMessage>(_ => RefreshMissionReddot());
    }

    public void SetData(EventContentSeasonInfo info) => eventContentInfo = info;

    public override IEnumerator Co_Loading()
    {
        yield return base.Co_Loading();
        MiniGameShootingData.Load();
    }

    protected override IEnumerator CreateStackUI() => EventWays.CoPutUnder(needStackUIs!, EventContentId);

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        normalHistory = Account.MiniGameShootingObject.GetHistory(ConstData.MiniGameShootingData.NormalStageId);
        hardHistory = Account.MiniGameShootingObject.GetHistory(ConstData.MiniGameShootingData.HardStageId);
        // Sweeping needs a history in at least one difficulty, the same condition OnClickSkip
        // checks.
        Lock.SetActive(normalHistory == null && hardHistory == null);
        // A fresh opening starts on normal; coming back from another screen keeps the tab the
        // player had.
        if (!isBack)
            TabController.SetTab(false);
        // A turn still running would move the background on after it is set below: 1 for hard, 0
        // for normal.
        StopRoutine(turning);
        Utility.SampleAnimation(HardAnimation, HardClip, TabController.Current ? 1 : 0);
        RefreshInfo();
        RefreshMissionReddot();
    }

    /// <summary>
    /// The guide waits for the opening animation, and opens by itself only while it counts as new
    /// for this event.
    /// </summary>
    public override void OnEndOpenAnimation()
    {
        base.OnEndOpenAnimation();
        if (UIEventPlayGuide.IsNew(EventContentId, EventContentType.MiniGameShooting))
            OnClickGuide();
    }

    public void RefreshInfo()
    {
        var stages = ConstData.MiniGameShootingData;
        // If the stage isn't found, StageInfo and the displayed cost stay as they were.
        if (!MiniGameShootingData.Load().TryGetShootingStageInfo(TabController.Current ? stages.HardStageId : stages.NormalStageId,
            out var stage))
            return;
        StageInfo = stage;
        ShowCost();
    }

    private void ShowCost()
    {
        // Displays the first cost alone, while OnClickStart checks all of them. A stage without
        // costs leaves the display unchanged.
        if (StageInfo?.Cost.ParcelInfos.FirstOrDefault() is ParcelInfo cost)
            Cost.SetCost(Account.GetCurrentAssetCount(cost), 1, cost.Amount, cost, 0);
    }

    public void RefreshMissionReddot() =>
        RedDot.SetActive(Account.EventContentMiniGameMission.ShowRedDotByCategory(EventContentId, MissionCategory.All, false));

    public void OnToggleChanged(bool on, bool current)
    {
        // A change is reported with `on` false as well, which is ignored here. Changes before the
        // screen counts as open are left to OnOpened, which sets the background itself.
        if (!on || !UIManager.Instance.IsOpened<UIMiniGameShootingLobby>())
            return;
        StopRoutine(turning);
        turning = StartRoutine(CoTurn(current));
        RefreshInfo();
    }

    private IEnumerator CoTurn(bool isHard)
    {
        using var hold = InputProtecter.Hold(InputLayer.Animation);
        // There is one clip for both directions: forwards to hard, backwards to normal. If its
        // state isn't found, there is nothing to reverse and the plain Play is used.
        yield return isHard || HardAnimation[HardClip] is not ClipState back ? Utility.Play(HardAnimation, HardClip, false, null)
            : Utility.ReverseNonTimeScale(HardAnimation, back.Clip, null);
    }

    /// <summary>The fee is taken by the result.</summary>
    private void OnClickStart()
    {
        if (StageInfo == null)
            return;
        // Each cost is checked by itself, so that the message can name the first one that is
        // missing.
        if (StageInfo.Cost.ParcelInfos.FirstOrDefault(static cost => !Account.HasEnoughObject([cost])) is ParcelInfo missing)
            MissingCost.Tell("AccountCurrencyCannotAffordCost", missing);
        else
            UIManager.Instance.OpenAsync<UIMiniGameShootingCharSelect>(screen => screen.SetData(EventContentId, TabController.Current));
    }

    /// <summary>The difficulty in which the player came farther.</summary>
    private void OnClickSkip()
    {
        // The button stays clickable while locked, and answers with the reason.
        if (normalHistory == null && hardHistory == null)
        {
            MissingCost.Tell("UI_MINIGAMESHOOTING_LOCK_SWEEP");
            return;
        }
        // A missing history counts as 0 and a tie goes to normal: 3 against 3 sweeps normal, 3
        // against 4 sweeps hard.
        var isHard = (normalHistory?.ArriveSection ?? 0) < (hardHistory?.ArriveSection ?? 0);
        UIManager.Instance.OpenAsync<UIPopup_MiniGameShootingSweep>(popup => popup.SetData(EventContentId, isHard));
    }

    private void OnClickGuide() => UIEventPlayGuide.Open(EventContentId, EventContentType.MiniGameShooting);

    public override void SampleLoading() => SetData(ShootingSample.Season);
}
