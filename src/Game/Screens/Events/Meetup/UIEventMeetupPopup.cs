/*
 * Lets the player pick a student to meet during an event, spend a ticket on the meeting and watch
 * the story that follows. SetData must give the season before the popup opens, because the list is
 * filled on opening. A tapped row leads either to a message naming a stage condition or, with a
 * ticket in hand, to the confirm popup, whose callback starts CoMeet. CoMeet reports the story to
 * the server, plays the animation and hands the answer to CoTell, which tells the story, shows the
 * rewards and syncs the collection.
 */
using System.Collections;
using System.Globalization;

namespace Zorv.Screens;

/// <summary>Which student to spend an hour of the event with. Each student tells something once, for a ticket.</summary>
public sealed class UIEventMeetupPopup : UIBase
{
    [Bind] public ClipPlayer meetupAnimation = null!;
    [Bind] public Picture characterThumbnailTexture = null!;
    [Bind] public UIEventMeetupList meetupList = null!;

    private EventContentSeasonInfo seasonInfo = null!;
    /// <summary>
    /// isMeeting is true only while CoMeet waits for the animation. In that time OnBack sets
    /// isSkipped, which ends the wait. Both start at false on each opening.
    /// </summary>
    private bool isSkipped, isMeeting;

    private static EventContentData Events => DataManager.Need<EventContentData>();

    protected override void OnCreate()
    {
        base.OnCreate();
        meetupList.MeetupCharacterSelected += OnMeetupCharacterSelected;
    }

    public void SetData(EventContentSeasonInfo seasonInfo) => this.seasonInfo = seasonInfo;

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        isMeeting = false;
        isSkipped = false;
        // Time 0 puts the first clip back in its starting pose, and the picture is emptied, so a
        // reopened popup shows nothing of the last meeting. The animation needs at least one clip.
        Utility.SampleAnimation(meetupAnimation, meetupAnimation.Clips[0].Name, 0);
        characterThumbnailTexture.Texture = null;
        // The rows belong to the event's first run.
        if (seasonInfo != null)
            meetupList.Initialize(seasonInfo.OriginalEventContentId);
    }

    /// <summary>What lies over it closes first.</summary>
    public override void OnAndroidBackButton()
    {
        // A sorting popup that is missing or inactive does not match, and the button then acts on
        // this popup as usual.
        if (meetupList.sortingPopup is { SceneObject.ActiveInHierarchy: true } sorting)
            sorting.Close();
        else
            base.OnAndroidBackButton();
    }

    /// <summary>In the middle of the way there, straight to the story.</summary>
    public override void OnBack()
    {
        // Nothing closes here during the animation: CoMeet sees the flag, starts the story and
        // closes the popup itself.
        if (isMeeting)
            isSkipped = true;
        else
            base.OnBack();
    }

    private void OnMeetupCharacterSelected(EventMeetupCharacter entry)
    {
        var stages = entry.EventContentMeetupData.ActiveConditionEventContentStageIds;
        if (entry.IsLocked)
        {
            // Unknown stage ids become null and are passed over, as are stages of other events.
            // With ids 1, 2 and 3, where 1 is unknown, 2 belongs to event 10 and 3 to event 20, a
            // season with EventContentId 20 names stage 3.
            var missing = stages.Select(static id => Events.TryGetStageInfo(id, out var stage) ? stage : null)
                .FirstOrDefault(stage => stage?.EventContentId == seasonInfo.EventContentId);
            // If no listed stage belongs to this event, the tap on a locked student does nothing.
            if (missing != null)
                UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.Initialize(ScreenLooks.Localize(
                    "POPUP_MESSAGE_EVENT_MEETUP_STAGE_CONDITION", ScreenLooks.Localize(seasonInfo.Name),
                    ScreenLooks.Localize($"UI_EVENT_LOCKSTAGE_TEXT_{missing.StageDifficulty}".ToUpperInvariant()), missing.StageNumber ?? "",
                    missing.GetStageName()), null));
            return;
        }
        // Without a ticket row for the event, or with a count of zero, no popup opens. The meeting
        // itself starts only from the callback given here.
        if (Events.TryGetEventContentCurrencyItemExcel(seasonInfo.EventContentId, EventContentItemType.EventMeetUpTicket, out var ticket)
            && ZorvAccount.Instance.ItemInventory.GetCountSum(ticket.ItemUniqueId) > 0)
            UIManager.Instance.OpenAsync<UIEventMeetupConfirmPopup>(popup =>
                popup.SetData(seasonInfo, entry, () => StartRoutine(CoMeet(entry))));
    }

    private IEnumerator CoMeet(EventMeetupCharacter entry)
    {
        // A student without a story group stops here, before anything is sent to the server.
        if (!Events.TryGetMeetupScenarioInfos(entry.EventContentMeetupData.Id, out var story) || story.ScenarioGroupId.Count == 0)
            yield break;
        UIService.SetCharacterCollectionTexture(characterThumbnailTexture, entry.CharacterExcel.CollectionTexturePath);
        // Only the first group is reported, though CoTell plays them all. Syncing and the reward
        // popup are turned off because CoTell does both once the story has been told.
        var task = new EventContentScenarioGroupHistoryUpdateNetworkTask
        {
            EventContentId = story.EventContentId,
            ScenarioGroupUniqueId = story.ScenarioGroupId[0],
            ScenarioType = ScenarioContentType.EventContentMeetup,
            ImmediateSyncEventContentCollection = false,
            ShowRewardPopup = false,
        };
        // Input is held just for the request. It is free again before the animation starts, or the
        // player could not skip it.
        using (InputProtecter.Hold(InputLayer.Temp1))
            yield return NetworkTaskManager.Request(task);
        // Without the expected answer there is nothing to reward, so the popup closes and no story
        // plays.
        if (task.Response is not EventContentScenarioGroupHistoryUpdateResponse answer)
        {
            UIManager.Instance.Close(this);
            yield break;
        }
        if (UIManager.Instance.Get<UIEventLobby>() is UIEventLobby lobby)
        {
            lobby.RefreshMenu();
            lobby.RefreshEventMeetupTicket(false);
        }
        isMeeting = true;
        meetupAnimation.Play(meetupAnimation.Clips[0].Name);
        var clip = meetupAnimation.Wait();
        // The wait ends with the clip or with the skip, whichever comes first, so a skipped clip
        // need not finish.
        yield return new WaitUntil(() => clip.IsDone || isSkipped);
        isMeeting = false;
        // UIManager runs the story because this popup closes on the next line and should not have
        // to outlive it. The group ids are copied into an array for the task.
        UIManager.Instance.StartRoutine(CoTell([.. story.ScenarioGroupId], answer));
        UIManager.Instance.Close(this);
    }

    private static IEnumerator CoTell(long[] groups, EventContentScenarioGroupHistoryUpdateResponse answer)
    {
        // The routine rests here until the scenario task calls done. Only then does the story
        // screen close and the reward display begin, and the collection is synced after that
        // display has ended.
        yield return new Answer(done =>
            TaskManager.Instance.GetOrAddTask<ScenarioTask>().StartScenarioGroupContinuous(groups, done, 0, true));
        UIManager.Instance.Close(nameof(UIScenarioNew));
        UIManager.Instance.FadeInOrOut(true);
        yield return UIEventDraw.CoShowRewards(answer.ParcelResultDB);
        ZorvAccount.Instance.EventContentCollection.Sync(answer.EventContentCollectionDBs, true, true);
    }

    public override void SampleLoading()
    {
        SampleAccount.Fill();
        if (SampleEvent.Season(EventContentType.EventMeetup, SampleEvent.Shrine) is not EventContentSeasonInfo season)
            return;
        SampleEvent.FillStages(season.EventContentId);
        SetData(season);
    }
}

/// <summary>A ticket is spent only when the player has seen the student that it is for.</summary>
public sealed class UIEventMeetupConfirmPopup : UIBase
{
    [Bind] public ZorvButton closeButton = null!, cancelButton = null!, okButton = null!;
    [Bind] public Picture characterThumbnailTexture = null!;
    [Bind] public Label desceriptionLabel = null!, currTicketCountLabel = null!, nextTicketCountLabel = null!;
    [Bind] public Sprite ticketIconSprite = null!;

    /// <summary>
    /// Held from SetData until the OK button is pressed. The close and cancel buttons leave it
    /// uncalled, so no meeting starts.
    /// </summary>
    private Action? confirmedCallback;

    protected override void OnCreate()
    {
        base.OnCreate();
        closeButton.onClick.Add(OnBack);
        cancelButton.onClick.Add(OnBack);
        okButton.onClick.Add(() =>
        {
            confirmedCallback?.Invoke();
            UIManager.Instance.Close(this);
        });
    }

    public void SetData(EventContentSeasonInfo seasonInfo, EventMeetupCharacter entry, Action confirmedCallback)
    {
        this.confirmedCallback = confirmedCallback;
        UIService.SetCharacterCollectionTexture(characterThumbnailTexture, entry.CharacterExcel.CollectionTexturePath);
        desceriptionLabel.Text = TextUtil.ReplacePostposition(
            ScreenLooks.Localize($"POPUP_MESSAGE_EVENT_MEETUP_CONFIRM_USE_TICKET_{seasonInfo.OriginalEventContentId}", entry.Name));
        // Without a ticket row the method ends here, and the icon and both counts keep what they
        // had.
        if (!DataManager.Need<EventContentData>()
            .TryGetEventCurrencyItemExcel(seasonInfo.EventContentId, EventContentItemType.EventMeetUpTicket, out var ticket))
            return;
        UIService.SetItemSprite(ticketIconSprite, ticket.Id);
        // A sum below zero is shown as 0. With 3 tickets the labels read 3 and 2, with 1 they read
        // 1 and 0, and with none they read 0 and a dash.
        var owned = Math.Max(0, ZorvAccount.Instance.ItemInventory.GetCountSum(ticket.Id));
        currTicketCountLabel.Text = owned.ToString(CultureInfo.InvariantCulture);
        nextTicketCountLabel.Text = owned < 1 ? "-" : (owned - 1).ToString(CultureInfo.InvariantCulture);
    }

    public override void SampleLoading()
    {
        SampleAccount.Fill();
        // Takes the first row that can be turned into a student, since Create may give null, and
        // passes a callback that does nothing.
        if (SampleEvent.Season(EventContentType.EventMeetup, SampleEvent.Shrine) is EventContentSeasonInfo season
            && DataManager.Need<EventContentData>().TryGetMeetupDatas(season.OriginalEventContentId, out var rows)
            && rows.ConvertAll(EventMeetupCharacter.Create).Find(static one => one != null) is EventMeetupCharacter entry)
            SetData(season, entry, static () => { });
    }
}
