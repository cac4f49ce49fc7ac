/*
 * Shows how long the player has played during a campaign, which goals that has met, and lets her
 * claim their rewards one by one or all at once. Co_Loading asks the server for the session and
 * the list, OnOpened fills the rows from the account's shared model, and CoTick then redraws once
 * a second. ShowTime is the centre of it: the tick and the receipt message both lead there, and it
 * passes the refresh on to each row. The lobby's badge reads the same model on a slower beat of
 * its own.
 */
using System.Collections;
using System.Globalization;

namespace Zorv.Screens;

/// <summary>What playing gives while such a campaign runs: a gauge with a part for each goal, and their rewards.</summary>
public sealed class UICumulativeTime : UIBase
{
    [Bind] public CumulativeTimeRows rows = null!;
    [Bind] public ZorvButton allReceiptButton = null!;
    [Bind] public SceneObject allReceiptButton_Dis = null!;
    [Bind] public Slider timeGauge = null!;
    [Bind] public Label timeLabel = null!;
    [Bind] public Label timeToNextLabel = null!;
    [Bind] public SceneObject completeSprite = null!;

    private static CumulativeTimeObject Model => ZorvAccount.Instance.CumulativeTimeRewardInfo;

    protected override void OnCreate()
    {
        base.OnCreate();
        allReceiptButton.onClick.Add(() =>
        {
            // The inventory check comes before the request and shows its own message, so nothing
            // is sent when it refuses.
            if (ZorvAccount.Instance.CheckInventoryToEnterAndShowMessage(null))
                Model.RequestReceiveAllRewards();
        });
        // Redraws as soon as the receipt is in, rather than at the next tick.
        this.Hear<CumulativeTimeRewardReceiptResponseMessage>(_ => ShowTime());
    }

    public override IEnumerator Co_Loading()
    {
        yield return base.Co_Loading();
        // Without a session there is no server to ask, and the screen keeps what Sample has put
        // into the model.
        if (ZorvAccount.Instance.AccountInfo.SessionKey == null)
            yield break;
        yield return NetworkTaskManager.Send<SessionInfoNetworkTask>();
        yield return NetworkTaskManager.Send<CumulativeTimeRewardListNetworkTask>();
        // No campaign came back with the list: the popup tells so, and its callback closes this
        // screen.
        if (Model.RewardInfo == null)
            UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
                popup.InitializeWithKey("Alert_OpenPeriod_Over", () => UIManager.Instance.Close(this)));
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        // OnOpened also runs on the way back to this screen, so the old rows go first or they
        // would stand there twice.
        rows.ClearItems();
        rows.AddItems(Model.Contents);
        rows.ResetScroll();
        StartRoutine(CoTick());
    }

    private IEnumerator CoTick()
    {
        // Ends by itself once the model has no campaign, and never draws if there was none at
        // opening.
        while (Model.RewardInfo != null)
        {
            ShowTime();
            yield return new WaitRealSeconds(1);
        }
    }

    private void ShowTime()
    {
        var played = Model.CurrentTotalElapsedTime;
        timeLabel.Text = Format("UI_Cumulative_Elapsed", played);
        // Time to the nearest goal not yet met: with 4200 s played and goals at 2700 and 5400 s,
        // 1200 s are left. When all are met, or there are none, the default is the played time
        // itself and the result is zero.
        var left = Model.Contents.Where(content => content.ContentTime > played).Select(static content => content.ContentTime)
            .DefaultIfEmpty(played).Min() - played;
        timeToNextLabel.Text = Format("UI_Cumulative_Left", left);
        timeGauge.Value = ShareOf(Model.Contents.Select(static content => content.ContentTime.TotalSeconds), played.TotalSeconds);
        completeSprite.SetActive(timeGauge.Value >= 1);
        foreach (var row in rows.UIElements)
            ((UICumulativeTimeContent)row).CheckContentState();
        // Two objects share the place of one button: the live one while something can be claimed,
        // its disabled twin otherwise.
        allReceiptButton.SceneObject.SetActive(Model.ShowRedDot);
        allReceiptButton_Dis.SetActive(!Model.ShowRedDot);
    }

    /// <summary>Days aren't told.</summary>
    private static string Format(string key, TimeSpan time) =>
        ScreenLooks.Localize(key, time.Hours, time.Minutes, time.Seconds);

    /// <summary>Each goal takes an equal part of the gauge, however long it is.</summary>
    public static float ShareOf(IEnumerable<double> goals, double played)
    {
        // For goals at 900, 2700, 5400, 9000 and 12600 s and 4200 s played, the parts are 1, 1,
        // 1500 / 2700 = 0.56, 0 and 0, so the gauge stands at 2.56 / 5 = 0.51.
        var (share, before, count) = (0.0, 0.0, 0);
        foreach (var goal in goals.Order())
        {
            // A goal equal to the one before has no length to divide by, so its part counts as
            // full.
            share += goal > before ? Math.Clamp((played - before) / (goal - before), 0, 1) : 1;
            before = goal;
            count++;
        }
        return count == 0 ? 0 : (float)(share / count);
    }

    /// <summary>
    /// 4200 s lies past the goals at 900 and 2700 s and short of 5400 s, and only the first is in
    /// the history, so the sample holds a claimed goal, a met one and some still ahead.
    /// </summary>
    public override void Sample()
    {
        SampleAccount.Fill();
        Model.SyncSessionInfo(4200);
        Model.SyncList(new()
        {
            UniqueId = 1,
            EndDate = ServerClock.Now.AddDays(3),
            RewardsByTimeCondition = new()
            {
                [900] = new(ParcelType.Currency, (long)CurrencyTypes.ActionPoint, 20),
                [2700] = new(ParcelType.Item, 11, 3),
                [5400] = new(ParcelType.Currency, (long)CurrencyTypes.Gold, 20000),
                [9000] = new(ParcelType.Item, 501, 1),
                [12600] = new(ParcelType.Currency, (long)CurrencyTypes.Gem, 30),
            },
        }, [new() { TimeCondition = 900 }]);
    }
}

/// <summary>
/// ShowTime casts the elements of this list to UICumulativeTimeContent, so its row template has to
/// carry that type.
/// </summary>
public sealed class CumulativeTimeRows : ScrollViewController<CumulativeTimeContentObject>;

/// <summary>One goal, and what it gives.</summary>
public sealed class UICumulativeTimeContent : ScrollViewElement<CumulativeTimeContentObject>
{
    private static readonly Color inactiveColor = Styles.ParseColor("E9EEF2");

    [Bind] public Label targetTimeLabel = null!;
    [Bind] public Label amountLabel = null!;
    [Bind] public ZorvButton receiveButton = null!;
    [Bind] public Sprite backSprite = null!;
    [Bind] public SceneObject coverSprite = null!;
    [Bind] public SceneObject receiptMark = null!;
    [Bind] public UICharacterCard characterCard = null!;
    [Bind] public UIEquipmentCard equipmentCard = null!;
    [Bind] public UINonEquipmentCard nonEquipmentCard = null!;

    /// <summary>
    /// Null until SetData has run; the refresh and the button both do nothing until then.
    /// </summary>
    private CumulativeTimeContentObject? content;

    protected override void OnCreate()
    {
        base.OnCreate();
        receiveButton.onClick.Add(OnReceiveButtonClicked);
    }

    public override void SetData(CumulativeTimeContentObject item)
    {
        content = item;
        var time = item.ContentTime;
        // Parts that are zero are left out and seconds are not told: 5400 s gives only the hour
        // part with 1 and the minute part with 30.
        targetTimeLabel.Text = Part("UI_CUMULATIVETIME_CONTENT_DAY", time.Days) + Part("UI_CUMULATIVETIME_CONTENT_HOUR", time.Hours)
            + Part("UI_CUMULATIVETIME_CONTENT_MIN", time.Minutes);
        amountLabel.Text = string.Create(CultureInfo.InvariantCulture, $"x{item.Reward?.Amount:N0}");
        if (item.Reward is ParcelInfo reward)
            FillParcelCard(reward);
        CheckContentState();
    }

    private static string Part(string key, int count) => count > 0 ? ScreenLooks.Localize(key, count) : "";

    private void FillParcelCard(ParcelInfo reward)
    {
        // At most one card is visible, chosen by the reward's type; a type not named here leaves
        // all three hidden.
        characterCard.SceneObject.SetActive(reward.Key.Type == ParcelType.Character);
        equipmentCard.SceneObject.SetActive(reward.Key.Type == ParcelType.Equipment);
        nonEquipmentCard.SceneObject.SetActive(reward.Key.Type is ParcelType.Currency or ParcelType.Item);
        switch (reward.Key.Type)
        {
            case ParcelType.Character:
                characterCard.SetUI(reward.Key.Type, reward.Key.Id, -1, false, RewardTag.Default);
                break;
            case ParcelType.Equipment:
                equipmentCard.SetUI(reward.Key.Id, reward.Amount, RewardTag.Default);
                break;
            default:
                nonEquipmentCard.SetUI(reward.Key.Type, reward.Key.Id, 0, RewardTag.Default, false);
                break;
        }
    }

    /// <summary>Nothing tells when a goal is met: the screen asks each second.</summary>
    public void CheckContentState()
    {
        if (content == null)
            return;
        // Active is the state that can be claimed and History the one already claimed; any other
        // state gets the cover, but neither button nor mark.
        var state = content.State;
        var isActive = state == CumulativeTimeContentObject.ProgressState.Active;
        coverSprite.SetActive(!isActive);
        backSprite.Color = isActive ? Color.White : inactiveColor;
        receiveButton.SceneObject.SetActive(isActive);
        var isTaken = state == CumulativeTimeContentObject.ProgressState.History;
        receiptMark.SetActive(isTaken);
        // Only a reward whose receipt was requested gets the animation; one that was claimed
        // earlier just shows its mark. The flag must be cleared below, or the tick would start the
        // stamp again each second.
        if (!isTaken || !content.IsReceiptRequested)
            return;
        // The stamp comes down once, before the player's eyes.
        content.IsReceiptRequested = false;
        foreach (var tween in receiptMark.Components.OfType<Tween>())
        {
            tween.PlayForward();
            tween.ResetToBeginning();
        }
    }

    private void OnReceiveButtonClicked()
    {
        if (content is not { IsRewarded: false } wanted)
            return;
        // Asked again at the touch, since the button reflects the state of the last refresh.
        if (wanted.State != CumulativeTimeContentObject.ProgressState.Active)
            UIManager.Instance.OpenMessagePopup("CUMULATIVE_TIME_REWARD_INSUFFICIENT_TIME");
        else if (ZorvAccount.Instance.CheckInventoryToEnterAndShowMessage(null))
            wanted.RequestReward();
    }
}

/// <summary>The lobby's way to the rewards, with a badge while one waits.</summary>
public sealed class UICumulativeTimeRedDot : Behaviour
{
    [Bind] public ZorvButton button = null!;
    [Bind] public SceneObject redDot = null!;

    protected override void OnCreate()
    {
        button.onClick.Add(static () => UIManager.Instance.OpenAsync<UICumulativeTime>());
        this.Hear<CumulativeTimeRewardReceiptResponseMessage>(_ => SetRedDot());
    }

    protected override void OnEnable()
    {
        // Shows what the model already knows, before the requests in CoWatch have been answered.
        SetRedDot();
        StartRoutine(CoWatch());
    }

    private IEnumerator CoWatch()
    {
        if (ZorvAccount.Instance.AccountInfo.SessionKey != null)
        {
            yield return NetworkTaskManager.Send<SessionInfoNetworkTask>();
            yield return NetworkTaskManager.Send<CumulativeTimeRewardListNetworkTask>();
        }
        // The server is asked once, before this loop; after that the badge is only worked out
        // again from the model, so a goal met in between may show up to a minute late.
        while (true)
        {
            SetRedDot();
            yield return new WaitSeconds(60);
        }
    }

    public void SetRedDot() => redDot.SetActive(ZorvAccount.Instance.CumulativeTimeRewardInfo.ShowRedDot);
}
