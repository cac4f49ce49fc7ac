/*
 * Lists an event's point rewards with a bar for the player's progress and a single claim button.
 * SetData supplies the season and the claim action, and OnOpened then draws the list and the bar
 * from EventPoints. Claiming is left to the caller's action, after which RefreshRewardPopup can be
 * called to redraw the list and the buttons. The scroll controller passes its rows the scroll
 * view, and each row fills its title, cards and received mark from one reward.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>What the event's points bring: each step, how far the player is, and one button for all that waits.</summary>
public sealed class UIEventRewardPopup : UIBase
{
    [Bind] public ZorvButton eventItemRewardReceiveButton = null!;
    [Bind] public SceneObject eventItemRewardReceiveDisableButton = null!, eventItemRewardBoxEnable = null!, eventRewardTotalComplete = null!;
    [Bind] public UIEventRewardScrollController eventRewardScrollController = null!;
    [Bind] public Slider eventItemRewardPointSlider = null!;

    /// <summary>Over the same bar: where the next reward waits.</summary>
    [Bind] public Slider eventItemRewardProgressTarget = null!;
    [Bind] public Label eventItemCurrPointLabel = null!, eventItemMaxPointLabel = null!, eventItemTargetPointLabel = null!;
    [Bind] public UISmallParcelCard[] eventItemRewardParcelCards = [];
    [Bind] public Flow targetRewardGrid = null!;

    /// <summary>
    /// Null until SetData has run, whatever its type says; OnOpened checks for that and draws
    /// nothing.
    /// </summary>
    private EventContentSeasonInfo seasonInfo = null!;
    private Action? OnEventItemRewardReceive;

    protected override void OnCreate()
    {
        base.OnCreate();
        // Reads the field at the time of the click, so an action set by a later SetData is the one
        // that runs.
        eventItemRewardReceiveButton.onClick.Add(() => OnEventItemRewardReceive?.Invoke());
    }

    /// <summary>The caller claims; its answer refreshes the list.</summary>
    public void SetData(EventContentSeasonInfo seasonInfo, Action OnEventItemRewardReceive)
    {
        this.seasonInfo = seasonInfo;
        this.OnEventItemRewardReceive = OnEventItemRewardReceive;
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        if (seasonInfo == null)
            return;
        RefreshRewardPopup();
        SetRewardPointInfo();
    }

    /// <summary>
    /// Needs SetData first, as it reads the season without a check. Where the event has no points
    /// to tell of, the popup stays as it is.
    /// </summary>
    public void RefreshRewardPopup()
    {
        if (EventPoints.Of(seasonInfo.EventContentId) is not EventPoints points)
            return;
        eventRewardTotalComplete.SetActive(points.IsAllReceived);
        // The two buttons take turns in the same role, so they must be switched with opposite
        // values.
        eventItemRewardReceiveButton.SceneObject.SetActive(points.CanClaim);
        eventItemRewardReceiveDisableButton.SetActive(!points.CanClaim);
        var open = points.Rewards.FindAll(reward => !points.Received.Contains(reward.RewardUniqueId));
        eventRewardScrollController.ClearItems();
        // Rewards still open come first, received ones after them, both in their given order. Of
        // A, B, C and D with A and C received, the list reads B, D, A, C.
        eventRewardScrollController.AddItems(open.Concat(points.Rewards.Except(open)));
        eventRewardScrollController.ResetScroll();
        // Finds the last open reward the points already cover: with steps at 100, 200 and 300 and
        // 250 points that is index 1. No match gives -1, and index 0 is at the top after
        // ResetScroll, so neither needs a move.
        if (open.FindLastIndex(reward => points.Points >= reward.RequiredEventItemAmount) is > 0 and var reached)
            eventRewardScrollController.MoveToIndex(reached, true, 8);
    }

    private void SetRewardPointInfo()
    {
        if (EventPoints.Of(seasonInfo.EventContentId) is not EventPoints points)
            return;
        eventItemRewardBoxEnable.SetActive(points.Shown >= points.Most);
        eventItemRewardPointSlider.Value = points.Share;
        // The check keeps an event without points from dividing by zero, and the cast keeps whole
        // numbers from rounding down to 0. A target of 300 out of 1200 puts the mark at 0.25.
        eventItemRewardProgressTarget.Value = points.Most < 1 ? 0 : (float)points.Target.RequiredEventItemAmount / points.Most;
        eventItemCurrPointLabel.Text = Number(points.Shown);
        eventItemMaxPointLabel.Text = Number(points.Most);
        // Below the highest step the text speaks of the next reward, from there on of the last.
        eventItemTargetPointLabel.Text = ScreenLooks.Localize(points.Shown < points.Most ? "UI_Event_Points_Next" : "UI_Event_Points_Last",
            points.Target.RequiredEventItemAmount);
        UIEventRewardScrollElement.Show(eventItemRewardParcelCards, points.Target.RewardParcels);
        targetRewardGrid.Arrange();
    }

    private static string Number(long value) => value.ToString("N0", CultureInfo.InvariantCulture);

    public override void SampleLoading()
    {
        SampleAccount.Fill();
        if (SampleEvent.Season(EventContentType.Stage) is not EventContentSeasonInfo season)
            return;
        SampleEvent.FillStages(season.EventContentId);
        SetData(season, static () => { });
    }
}

/// <summary>
/// Walks the rows after the base class has set itself up, and hands each one the scroll view, which
/// the row passes on to its cards.
/// </summary>
public sealed class UIEventRewardScrollController : ScrollViewController<EventContentStageTotalRewardInfo>
{
    protected override void OnCreate()
    {
        base.OnCreate();
        foreach (var row in UIElements)
            row.SetDragScrollView(ScrollView);
    }
}

public sealed class UIEventRewardScrollElement : ScrollViewElement<EventContentStageTotalRewardInfo>
{
    [Bind] public Label titleLabel = null!;
    [Bind] public UISmallParcelCard[] rewardParcelCards = [];
    [Bind] public SceneObject disableRoot = null!;

    /// <summary>
    /// Shared by the rows and by the popup's own target reward. With 4 cards and 2 parcels, the
    /// first two are filled and the others hidden; parcels beyond the last card are not shown.
    /// </summary>
    public static void Show(UISmallParcelCard[] cards, List<ParcelInfo> parcels)
    {
        for (var i = 0; i < cards.Length; i++)
        {
            cards[i].SceneObject.SetActive(i < parcels.Count);
            if (i < parcels.Count)
                cards[i].Init(parcels[i], RewardTag.Default);
        }
    }

    public override void SetData(EventContentStageTotalRewardInfo reward)
    {
        // The title is made from the name of the item that counts the points, so without that item
        // the row is logged and left untouched.
        if (!DataManager.Need<EventContentData>()
            .TryGetEventCurrencyItemExcel(reward.EventContentId, EventContentItemType.EventPoint, out var coin))
        {
            Log.Error($"Event {reward.EventContentId} has rewards for points, but no item that counts them.");
            return;
        }
        titleLabel.Text = string.Create(CultureInfo.InvariantCulture,
            $"{DataManager.Need<LocalizeEtcData>().GetName(coin.LocalizeEtcId)} {reward.RequiredEventItemAmount:N0}");
        Show(rewardParcelCards, reward.RewardParcels);
        // An account without data for this event gives null, which the comparison turns into not
        // received.
        disableRoot.SetActive(ZorvAccount.Instance.EventContentInfo[reward.EventContentId]?.AlreadyReceiveRewardIdList
            .Contains(reward.RewardUniqueId) == true);
    }

    public override void SetDragScrollView(ScrollView scrollView)
    {
        foreach (var card in rewardParcelCards)
            card.SetDragScrollView(scrollView);
    }
}
