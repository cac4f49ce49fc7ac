/*
 * Fills the episode popup with either a replayed event scene or an event stage that tells a story,
 * and starts it. Both SetData methods first call ForgetEvent, so at most one of
 * eventContentScenarioExcel and eventContentStageInfo is set. With neither, PlayEvent answers
 * false and starts nothing. Stages alone show a price, kept up to date by currency messages, and
 * buttons to neighbouring stages. Those buttons close the popup and ask the event lobby to show
 * the other stage.
 */
using System.Globalization;

namespace Zorv.Screens;

// Scenes of events, seen again, and stages of events that only tell a story.
public sealed partial class UIScenarioMode_EpisodePopup
{
    [Bind] public ZorvButton playWithCurrencyButton = null!;
    [Bind] public UIAdmissionDisplay costAdmissionDisplay = null!;
    [Bind] public ZorvButton prevEventContentStageButton = null!, nextEventContentStageButton = null!;

    private EventContentScenarioExcel eventContentScenarioExcel;
    private EventContentStageInfo? eventContentStageInfo;
    private bool isSeen;

    protected override void OnCreate()
    {
        base.OnCreate();
        this.Hear<CurrencyUpdateMessage>(_ => ShowStageCost());
        prevEventContentStageButton.onClick.Add(() => MoveToPrevNextStage(false));
        nextEventContentStageButton.onClick.Add(() => MoveToPrevNextStage(true));
    }

    private void ForgetEvent()
    {
        eventContentScenarioExcel = default;
        eventContentStageInfo = null;
        playWithCurrencyButton.SceneObject.SetActive(false);
        costAdmissionDisplay.SceneObject.SetActive(false);
        // With the stage gone both neighbours are null, so this hides the buttons.
        ShowNeighbours();
    }

    // From one story of an event to what stands beside it on the event's list.

    private void ShowNeighbours()
    {
        prevEventContentStageButton.SceneObject.SetActive(Neighbour(false) != null);
        nextEventContentStageButton.SceneObject.SetActive(Neighbour(true) != null);
    }

    /// <summary>
    /// Null when no stage is shown, when EventNeighbour finds none, or when the one it finds is not
    /// open. The buttons and the move share this test.
    /// </summary>
    private EventContentStageInfo? Neighbour(bool isNext) => eventContentStageInfo is EventContentStageInfo shown
        && UIPopup_StageInfo.EventNeighbour(shown.EventContentId, shown.UniqueId, isNext) is EventContentStageInfo stage
        && UIPopup_StageInfo.IsOpen(stage) ? stage : null;

    private void MoveToPrevNextStage(bool isNext)
    {
        if (Neighbour(isNext) is not EventContentStageInfo stage)
            return;
        UIManager.Instance.Close(this);
        EventLobbyUIOpener.Opened?.ShowStageSelectInfo(stage, Account.EventContentInfo[stage.EventContentId]?.GetHistory(stage.UniqueId));
    }

    public void SetDataEventRecollection(EventContentScenarioExcel excel, bool hasHistory)
    {
        ForgetEvent();
        eventContentScenarioExcel = excel;
        isSeen = hasHistory;
        // D2 pads to two digits: 3 becomes 03.
        episodeNumber.Text = excel.RecollectionNumber.ToString("D2", CultureInfo.InvariantCulture);
        episodeTitle.Text = UIRecollectionListUnit.TitleOf(excel);
        ShowEvent(excel.EventContentId);
        List<ParcelInfo> rewards = [];
        for (var i = 0; i < excel.RewardParcelTypeLength; i++)
            if (excel.RewardParcelType(i) != ParcelType.None)
                rewards.Add(new(excel.RewardParcelType(i), excel.RewardId(i), excel.RewardAmount(i)));
        SetRewards(rewards, hasHistory);
        playButton.SceneObject.SetActive(true);
        playButtonDisabled.SetActive(false);
    }

    public void SetDataEventContentStoryStage(EventContentStageInfo stageInfo, bool isFirstClearRewardReceived)
    {
        ForgetEvent();
        eventContentStageInfo = stageInfo;
        episodeNumber.Text = stageInfo.GetStageNumber();
        episodeTitle.Text = stageInfo.GetStageName();
        ShowEvent(stageInfo.EventContentId);
        // Rewards tagged FirstClear drop out once received, while the others stay. A null list
        // counts as empty.
        SetRewards([.. (stageInfo.DisplayReward ?? []).Where(reward => !isFirstClearRewardReceived || reward.Tag != RewardTag.FirstClear)
            .Select(static reward => reward.Parcel)], false);
        playButton.SceneObject.SetActive(false);
        playButtonDisabled.SetActive(false);
        playWithCurrencyButton.SceneObject.SetActive(true);
        // Must follow the assignment of the stage, as ForgetEvent has already hidden these
        // buttons.
        ShowNeighbours();
        ShowStageCost();
    }

    /// <summary>No scene of an event has a battle.</summary>
    private void ShowEvent(long eventContentId)
    {
        // Title, text and picture are looked up under the id that FirstRunOf gives, not under the
        // event's own.
        var first = UIRecollectionListUnit.FirstRunOf(eventContentId);
        StoryPictures.SetEvent(chapterImage, first);
        chapterTitle.Text = UIService.GetScenarioModeChapterTitle(ScenarioModeTypes.Replay, ScenarioModeReplayTypes.Event, first, 0);
        chapterDescription.Text = UIService.GetScenarioModeChapterInfo(ScenarioModeTypes.Replay, ScenarioModeReplayTypes.Event, first, 0);
        SetBattle(false);
    }

    private void ShowStageCost()
    {
        if (eventContentStageInfo is not EventContentStageInfo stage)
            return;
        // A parcel of type None counts as no price, the same as null, and hides the display.
        var cost = stage.EnterParcelInfo is { Key.Type: not ParcelType.None } parcel ? parcel : null;
        costAdmissionDisplay.SceneObject.SetActive(cost != null);
        if (cost != null)
            costAdmissionDisplay.SetCost(Account.GetCurrentAssetCount(cost), 1, stage.StageEnterCostAmount, cost, 0);
    }

    /// <summary>
    /// Checks the price and tells the player about a shortage, but spends nothing itself.
    /// </summary>
    private bool CanPayStage()
    {
        // A stage without a price passes, and so does having exactly enough: 10 held for a cost of
        // 10 will do, 9 will not.
        if (eventContentStageInfo?.EnterParcelInfo is not { Key.Type: not ParcelType.None } cost
            || Account.GetCurrentAssetCount(cost) >= cost.Amount)
            return true;
        // Missing action points bring up an offer, while other shortages just get a message.
        if (cost.Key.Type == ParcelType.Currency && cost.Key.Id == (long)CurrencyTypes.ActionPoint)
            MissingCost.OfferActionPoints();
        else
            MissingCost.Tell("AccountCurrencyCannotAffordCost");
        return false;
    }

    /// <summary>False for an episode of the story browser.</summary>
    private bool PlayEvent()
    {
        if (eventContentStageInfo is EventContentStageInfo stage)
        {
            TaskManager.Instance.GetOrAddTask<EventContentStoryStageTask>().StartEventContentStoryStage(stage.UniqueId, stage.EventContentId);
            return true;
        }
        if (eventContentScenarioExcel.IsEmpty)
            return false;
        // The callback runs later, when the popup may hold other data, so it uses these copies
        // rather than the fields.
        var (excel, wasSeen) = (eventContentScenarioExcel, isSeen);
        // Zero ids are dropped, and the first that remains is the group under which the history is
        // synced.
        long[] groups = [.. excel.GetScenarioGroupIdArray().Where(static id => id != 0)];
        TaskManager.Instance.GetOrAddTask<ScenarioTask>().StartScenarioGroupContinuous(groups, () =>
        {
            UIManager.Instance.Close(nameof(UIScenarioNew));
            UIManager.Instance.FadeInOrOut(true);
            // A scene already in the history when the popup was filled is not synced again.
            if (!wasSeen)
                Account.ScenarioHistory.SyncEventGroupHistoryDB(excel.EventContentId, groups[0]);
        }, 0, true);
        return true;
    }
}
