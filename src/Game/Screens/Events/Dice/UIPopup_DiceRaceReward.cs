/*
 * Shows the lap rewards of a dice race and claims all due ones with one request. SetData must run
 * before OnOpened, since the event id it stores picks the season, the account lookup and the
 * request. RefreshRewardPopup fills the list from the account's record. A successful claim syncs
 * that record first, then refills the list and calls onReceived, so the opener can update itself.
 * Each row reads the same record to mark its reward as received or due.
 */
namespace Zorv.Screens;

/// <summary>What each lap of a dice race brings, and one button for all that waits.</summary>
public sealed class UIPopup_DiceRaceReward : UIBase
{
    [Bind] public ZorvButton diceRaceRewardReceiveButton = null!;
    [Bind] public SceneObject diceRaceRewardReceiveDisableButton = null!;
    [Bind] public UIDiceRaceRewardScrollController diceRaceRewardScrollController = null!;
    [Bind] public Label diceRaceDateLabel = null!, diceraceLapCountLabel = null!;

    private Action? onReceived;
    private long eventContentId;

    private static EventContentDiceRaceObject Account => ZorvAccount.Instance.EventContentDiceRaceObject;

    protected override void OnCreate()
    {
        base.OnCreate();
        diceRaceRewardReceiveButton.onClick.Add(() =>
            NetworkTaskManager.Send(new DiceRaceLapRewardNetworkTask { EventContentId = eventContentId }, task =>
            {
                // Without a record in the response nothing changes: the popup keeps its list and
                // the opener isn't called.
                if (task.Response?.DiceRaceDB is not EventContentDiceRaceDB record)
                    return;
                Account.Sync(record);
                RefreshRewardPopup();
                onReceived?.Invoke();
            }));
    }

    public void SetData(long eventContentId, Action? onReceived) => (this.eventContentId, this.onReceived) = (eventContentId, onReceived);

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        if (!DataManager.Need<EventContentData>().TryGetSeasonInfo(eventContentId, EventContentType.DiceRace, out var season))
            return;
        diceRaceDateLabel.Text = ScreenLooks.Localize("UI_DiceRace_RewardPopup_ExtensionTime_Text", EventTexts.Day(season.OpenTime),
            EventTexts.Day(season.ExtensionTime));
        RefreshRewardPopup();
    }

    /// <summary>What is due comes first, what was received last. Some rewards are a surprise until so many laps are done.</summary>
    private void RefreshRewardPopup()
    {
        var canReceive = Account.DiceRaceLapRewardRedDot(eventContentId, out _, out var rewards);
        // No record yet counts as zero laps run and zero received.
        var (laps, received) = (Account.EventContentDiceRace?.LapCount ?? 0, Account.EventContentDiceRace?.ReceiveRewardLapCount ?? 0);
        diceraceLapCountLabel.Text = ScreenLooks.Localize("UI_DiceRace_RewardPopup_ListDesc", laps);
        diceRaceRewardReceiveButton.SceneObject.SetActive(canReceive);
        diceRaceRewardReceiveDisableButton.SetActive(!canReceive);
        diceRaceRewardScrollController.ClearItems();
        // With 4 laps run and 2 received, 3, 4 and later laps come first and 1 and 2 last, because
        // false sorts before true. Unreceived rewards need a DisplayLapFinishCount of at most 4 to
        // be listed; received ones are listed regardless.
        diceRaceRewardScrollController.AddItems((rewards ?? [])
            .Where(reward => reward.RequiredLapCount <= received || reward.DisplayLapFinishCount <= laps)
            .OrderBy(reward => reward.RequiredLapCount <= received).ThenBy(static reward => reward.RequiredLapCount));
        diceRaceRewardScrollController.ResetScroll();
    }

    public override void SampleLoading()
    {
        SampleAccount.Fill();
        if (SampleEvent.Season(EventContentType.DiceRace) is not EventContentSeasonInfo season)
            return;
        SetData(season.EventContentId, null);
        Account.Sync(new() { EventContentId = season.EventContentId, LapCount = 4, ReceiveRewardLapCount = 2 });
    }
}

public sealed class UIDiceRaceRewardScrollController : ScrollViewController<EventContentDiceRaceLapRewardInfo>
{
    protected override void OnCreate()
    {
        base.OnCreate();
        // Rows pass the scroll view on to their cards, so this is done once per row, not with each
        // new reward.
        foreach (var row in UIElements)
            row.SetDragScrollView(ScrollView);
    }
}

public sealed class UIDiceRaceRewardScrollElement : ScrollViewElement<EventContentDiceRaceLapRewardInfo>
{
    [Bind] public Label titleLabel = null!;
    [Bind] public UISmallParcelCard[] rewardParcelCards = [];
    [Bind] public SceneObject disableRoot = null!, rewardTag = null!;

    public override void SetData(EventContentDiceRaceLapRewardInfo reward)
    {
        var record = ZorvAccount.Instance.EventContentDiceRaceObject.EventContentDiceRace;
        // A missing record makes this comparison and the one for the tag false, so the row then
        // shows neither mark.
        var isReceived = record?.ReceiveRewardLapCount >= reward.RequiredLapCount;
        titleLabel.Text = ScreenLooks.Localize("UI_DiceRace_Finish_Desc", reward.RequiredLapCount);
        UIEventRewardScrollElement.Show(rewardParcelCards, reward.Rewards);
        disableRoot.SetActive(isReceived);
        // With 4 laps run and 2 received, the row for lap 2 has disableRoot on, lap 3 gets the tag
        // and lap 5 neither.
        rewardTag.SetActive(!isReceived && record?.LapCount >= reward.RequiredLapCount);
    }

    public override void SetDragScrollView(ScrollView scrollView)
    {
        foreach (var card in rewardParcelCards)
            card.SetDragScrollView(scrollView);
    }
}
