/*
 * Decides whether the lobby speaks of the main event or its sub-event, and presents the passage
 * between them. Co_EventChangeCheckRequest runs during loading and hands the server's change
 * record to TakeOver, which sets seasonInfo, currentSubEvent and eventChange for the rest of the
 * screen. When eventChange is set, OnOpened calls PresentChange for the story, animation and
 * reward. Later LobbyEventChange reopens the lobby when a sweep ends a turn, and Update counts
 * down the sub-event's time and sends the player home when it is over.
 */
using System.Collections;
using System.Globalization;

namespace Zorv.Screens;

// An event and its sub-event take turns: what is spent in one opens the other, until its entrances or its time run out.
public sealed partial class UIEventLobby
{
    [Bind] public SceneObject subEventApChargeGauge = null!, subEventPlayTime = null!, subEventBgFireObject = null!;
    [Bind] public Slider subEventApChargeSlider = null!;
    [Bind] public Label subEventApChargeLabel = null!, subEventPlayTimeLabel = null!;

    private EventContentChangeDB? eventContentChangeDB;
    private EventContentChangeInfo? currentSubEventChangeInfo;
    private bool currentSubEvent, eventChange, subRewardPopup;
    /// <summary>
    /// A scenario group id of 0 means that no story is due; PresentChange tests for it.
    /// </summary>
    private long apUseAmount, subRewardItemAmount, eventChangeScenarioGroupId;

    /// <summary>None for an event without a sub-event.</summary>
    public EventContentChangeDB? GetChangeDB() => eventContentChangeDB;

    /// <summary>
    /// Gives 0 when the event has no cost item, otherwise how many of that item the inventory
    /// holds.
    /// </summary>
    private static long Entrances(long eventContentId) =>
        Account.EventInfo.GetSubEventCostItemId(eventContentId) is > 0 and var item ? Account.ItemInventory.GetCountSum(item) : 0;

    private static List<EventContentChangeInfo> Steps(long eventContentId) =>
        Events.TryGetEventContentChangeInfo(eventContentId, out var steps) ? steps : [];

    /// <summary>Decides which of the two all else on the screen speaks of.</summary>
    private IEnumerator Co_EventChangeCheckRequest()
    {
        // Cleared before any early exit, so a lobby that loads another event keeps nothing of the
        // last one. A null record afterwards tells the other methods that there is no sub-event to
        // deal with.
        eventContentChangeDB = null;
        currentSubEventChangeInfo = null;
        currentSubEvent = eventChange = false;
        eventChangeScenarioGroupId = 0;
        // Searched from the main event, because seasonInfo may already be the sub-event.
        if (Events.SeasonInfos.FirstOrDefault(season => season.MainEventId == mainEventSeasonInfo.EventContentId) is not { } sub
            || seasonInfo.CloseTime < ServerClock.Now)
            yield break;
        var ask = NetworkTaskManager.Send(new EventContentSubEventLobbyNetworkTask { EventContentId = sub.EventContentId });
        yield return ask;
        if (ask.Response?.EventContentChangeDB is EventContentChangeDB change)
            TakeOver(change);
    }

    private void TakeOver(EventContentChangeDB change)
    {
        var memory = Account.EventInfo;
        eventContentChangeDB = change;
        // A record last updated on another day is set back to the main event's first step before
        // anything reads it. One with ChangeCount 3 and UseAmount 40 is taken as 1 and 0.
        if (!TimeService.IsSameDay(ServerClock.Now, change.LastUpdateDate))
        {
            change.ChangeFlag = false;
            change.UseAmount = 0;
            change.ChangeCount = 1;
        }
        // Has to stand before the next line, which overwrites the remembered turn that this
        // compares with.
        eventChange = memory.PerSubEvent != change.ChangeFlag;
        memory.PerSubEvent = currentSubEvent = change.ChangeFlag;
        apUseAmount = change.UseAmount;
        // Stays null when no step has this count, so readers have to allow for that.
        currentSubEventChangeInfo = Steps(change.EventContentId).Find(step => step.ChangeCount == change.ChangeCount);
        if (currentSubEvent)
            EnterSubEvent(change);
        else
            seasonInfo = mainEventSeasonInfo;
        // A player that still holds entrances hasn't really left.
        if (!currentSubEvent && Entrances(mainEventSeasonInfo.EventContentId) > 0)
            eventChange = false;
        else
            FindChangeStory(change);
        // Chosen while loading, before the panel exists: PutPanel reads this clip's index and
        // gives the panel the matching one.
        if (eventChange && ChangeUIAni != null)
            ChangeUIAni.Clip = ChangeUIAni.Clips[currentSubEvent ? MAIN_TO_SUB_ANIMATION_CLIP_INDEX : SUB_TO_MAIN_ANIMATION_CLIP_INDEX];
        // While a change is due the fire stays off; Co_PlayEventChangeAni lights it after the
        // animation.
        subEventBgFireObject.SetActive(!eventChange && currentSubEvent);
        // Kept for last, since EnterSubEvent needs the earlier count to find the steps passed
        // since then.
        memory.PerSubEventChangeCount = change.ChangeCount;
    }

    private void EnterSubEvent(EventContentChangeDB change)
    {
        var memory = Account.EventInfo;
        // Coming in by the banner presents the change even if the remembered turn is the same. The
        // flag is used up here, so the next loading doesn't repeat it.
        eventChange |= comeInBanner;
        comeInBanner = false;
        seasonInfo = Events.SeasonInfos.FirstOrDefault(season => season.EventContentId == change.EventContentId) ?? seasonInfo;
        if (!memory.ShowSubEventItemReward)
            return;
        // Adds the steps strictly between the remembered count and the present one, then the
        // present step. With 1 remembered and 4 now, that is steps 2, 3 and 4; with 4 and 4, just
        // step 4. A missing step or reward counts as 0.
        subRewardItemAmount = Steps(change.EventContentId)
            .Where(step => step.ChangeCount > memory.PerSubEventChangeCount && step.ChangeCount < change.ChangeCount)
            .Append(currentSubEventChangeInfo).Sum(static step => step?.RewardParcel?.Amount ?? 0);
        subRewardPopup = true;
        // Switched off so that the next loading doesn't add up the reward again; subRewardPopup
        // carries the news on to Co_PlayEventChangeAni.
        memory.ShowSubEventItemReward = false;
    }

    private void FindChangeStory(EventContentChangeDB change)
    {
        // Looks for the story by the direction just taken and the accumulated number of changes,
        // and gives up if stories can't be played, none is set, or the history already has it. An
        // unseen story raises eventChange even when the turn itself is unchanged.
        if (!ScenarioTask.CanPlay || !Events.TryGetOriginalEventContentId(change.EventContentId, out var original)
            || !Events.TryGetEventChangeScenarioInfo(original, currentSubEvent ? EventChangeType.MainSub : EventChangeType.SubMain,
                change.AccumulateChangeCount, out var story)
            || Account.ScenarioHistory.GroupCheckByScenarioGroupId(story.Value.ScenarioGroupId, change.EventContentId))
            return;
        eventChange = true;
        eventChangeScenarioGroupId = story.Value.ScenarioGroupId;
    }

    // The change, in front of the player.

    private void PresentChange()
    {
        var (story, id) = (eventChangeScenarioGroupId, eventContentChangeDB?.EventContentId ?? 0);
        if (story >= 1)
            PlayStoryOnOpen([story], () => Account.ScenarioHistory.SyncEventReturnSeasonGroupHistoryDB(id, story), Present);
        else
            Present();

        void Present() => StartRoutine(Co_PlayEventChangeAni());
    }

    private IEnumerator Co_PlayEventChangeAni()
    {
        // Input stays held until the routine ends, including at the early exit below.
        using var hold = InputProtecter.Hold(InputLayer.Temp1);
        DefaultOnOpenedHandling();
        yield return ChangeUIAni.Wait();
        // Back to the plain opening clip, or the next opening would play the passage again.
        if (ChangeUIAni != null)
            ChangeUIAni.Clip = ChangeUIAni.Clips[OPEN_ANIMATION_CLIP_INDEX];
        if (contentController != null)
            contentController.SetOpenAnimationClip(OPEN_ANIMATION_CLIP_INDEX);
        subEventBgFireObject.SetActive(currentSubEvent);
        eventChange = false;
        if (!seasonInfo.SubEvent || !subRewardPopup)
            yield break;
        subRewardPopup = false;
        // The item comes from the present step and the amount from the sum over several, so the
        // steps of one event have to reward the same item.
        if (currentSubEventChangeInfo?.RewardParcel is ParcelInfo reward)
            yield return UIManager.Instance.Open<UIRewardPopup>(popup => popup.Initialize([new ParcelInfo(reward.Key, subRewardItemAmount)]));
    }

    // What both show of the other.

    /// <summary>What was spent in the main event, and what opens the sub-event.</summary>
    private void RefreshEventApChargeGauge(int sweepCostAmount)
    {
        // Shown while the main event has its turn, is not yet closed, and a further step lies
        // ahead.
        var isShown = eventContentChangeDB != null && currentSubEventChangeInfo is { IsLast: false } && !currentSubEvent
            && ServerClock.Now < seasonInfo.CloseTime;
        subEventApChargeGauge.SetActive(isShown);
        if (!isShown)
            return;
        apUseAmount += sweepCostAmount;
        // Earlier steps count on both sides, so the bar runs over the whole way. With step costs
        // 100 and 200, ChangeCount 2 and 50 spent, paid is 100, the label reads 150/300 and the
        // slider stands at 0.5.
        var paid = Steps(eventContentChangeDB!.EventContentId)
            .Where(step => step.ChangeCount > 0 && step.ChangeCount < currentSubEventChangeInfo!.ChangeCount)
            .Sum(static step => step.ChangeCost?.Amount ?? 0);
        var (spent, needed) = (apUseAmount + paid, paid + (currentSubEventChangeInfo!.ChangeCost?.Amount ?? 0));
        // Without a cost the bar stays empty rather than dividing by zero. The bar stops at 1,
        // though the label may show more spent than needed.
        subEventApChargeSlider.Value = needed < 1 ? 0 : Math.Min(1, (float)spent / needed);
        subEventApChargeLabel.Text = string.Create(CultureInfo.InvariantCulture, $"{spent}/{needed}");
    }

    private void RefreshEventSubStageListInfo() => (contentController as UIEventLobbyContentController_StageList)?
        .SetSubEventStageList(currentSubEvent, Entrances(seasonInfo.EventContentId).ToString(CultureInfo.InvariantCulture));

    /// <summary>After a sweep, which may have used the last entrance or paid for the next change: the lobby then opens anew.</summary>
    public void LobbyEventChange(int sweepCostAmount)
    {
        if (eventContentChangeDB == null)
            return;
        if (currentSubEvent)
            RefreshEventSubStageListInfo();
        else
            RefreshEventApChargeGauge(sweepCostAmount);
        // Goes on in the sub-event once no entrance is left, and in the main event once a
        // sub-event reward is waiting to be shown.
        if (currentSubEvent ? Entrances(seasonInfo.EventContentId) != 0 : !Account.EventInfo.ShowSubEventItemReward)
            return;
        UIManager.Instance.Close<UIPopup_StageInfo_New>();
        UIManager.Instance.Close<UIPopup_StageInfo_Sub>();
        UIManager.Instance.Close(this);
        // Starts again from the main event; loading then asks the server whose turn it is.
        SetData(mainEventSeasonInfo, false);
        UIManager.Instance.OpenAsync<UIEventLobby>();
    }

    protected override void Update()
    {
        if (!currentSubEvent || eventContentChangeDB == null)
            return;
        if (!IsActivated(seasonInfo, ServerClock.Now))
        {
            SendHome("UI_Popup_EventContents_ChangeEvent_OpenPeriod_Over");
            return;
        }
        // The time runs from the record's last update: with a limit of 3600 seconds and an update
        // 30 minutes ago, 00:30:00 is left.
        var left = eventContentChangeDB.LastUpdateDate.AddSeconds(ConstData.EventData.SubEventChangeLimitSeconds) - ServerClock.Now;
        if (left <= TimeSpan.Zero)
            SendHome("UI_Popup_EventContents_ChangeEvent_LimitTime_ForceMove");
        else if (ShownLeft != (long)left.TotalSeconds)
            ShowLeft(left);
    }

    /// <summary>
    /// Holds the second last written, so the label changes once a second and not at each frame.
    /// Time left is above zero when compared, so -1 never matches and the first value gets written.
    /// </summary>
    private long ShownLeft { get; set; } = -1;

    private void ShowLeft(TimeSpan left)
    {
        ShownLeft = (long)left.TotalSeconds;
        subEventPlayTimeLabel.Text = left.ToString(@"hh\:mm\:ss", CultureInfo.InvariantCulture);
    }

    private void SendHome(string messageKey)
    {
        // Makes Update return early from the next frame on, so the popup is asked for once.
        currentSubEvent = false;
        subEventPlayTime.SetActive(false);
        UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
            popup.InitializeWithKey(messageKey, static () => UIManager.Instance.ToLobby(null)));
    }
}
