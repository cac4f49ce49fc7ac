/*
 * Holds the event lobby's bound parts, its loading, and what other screens call on it. SetData
 * names the event first; Co_Loading then settles whether main event or sub-event is shown, loads
 * panel, pictures and student, and asks the server about the contents on offer. seasonInfo is the
 * event on show and may be swapped for the sub-event, while mainEventSeasonInfo stays the one it
 * belongs to. contentController, the panel in the middle, is built during loading and is null
 * before that or when its asset doesn't come, so code that uses it tests for null.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>An event's own place: what it is about in the middle, all else that it offers around it, and a student that looks after it.</summary>
public sealed partial class UIEventLobby : UIBase, IEventLobby
{
    /// <summary>
    /// Positions in ChangeUIAni.Clips. The same numbers go to the panel's SetOpenAnimationClip, so
    /// the clips of lobby and panel have to keep one order.
    /// </summary>
    private const int OPEN_ANIMATION_CLIP_INDEX = 0, MAIN_TO_SUB_ANIMATION_CLIP_INDEX = 1, SUB_TO_MAIN_ANIMATION_CLIP_INDEX = 2;
    private const string PanelFolder = "ui/uiassetobject/uieventlobby_list_";

    [Bind] public ZorvButton playGuideButton = null!, bonusCharacterButton = null!;
    [Bind] public SpineChatDialogContainerEvent eventCharacterSpine = null!;
    [Bind] public Picture bannerTexture = null!, bgTexture = null!;
    [Bind] public Transform periodRoot = null!, contentControllerRoot = null!;
    [Bind] public Label periodLabel = null!;
    [Bind] public UIEventLobbyMenuController menuController = null!;
    [Bind] public UIEventLobbyQuickButton quickButton = null!;
    [Bind] public Widget completeStampTexture = null!;
    [Bind] public ZorvButton enterMiniGameButton = null!;
    [Bind] public SceneObject enterMiniGameReddot = null!;
    [Bind] public OpenConditionButtonController miniGameOpenCondition = null!;
    [Bind] public Transform spineOffsetTransform = null!, dialogOffsetTransform = null!;

    private UIEventLobbyContentController? contentController;
    /// <summary>
    /// Null until SetData has run, despite the types; what may be called earlier, such as
    /// Co_Loading, PlayBGM and needStackUIs, tests seasonInfo first.
    /// </summary>
    private EventContentSeasonInfo seasonInfo = null!, mainEventSeasonInfo = null!;
    private Routine? activityCheck;
    /// <summary>
    /// EnterSubEvent uses up comeInBanner; CoAskForRaid sets worldRaidAllCleared, and IsCompleted
    /// reads it.
    /// </summary>
    private bool comeInBanner, worldRaidAllCleared;

    private static EventContentData Events => DataManager.Need<EventContentData>();

    private static ZorvAccount Account => ZorvAccount.Instance;

    private bool IsMiniEvent => seasonInfo.EventContentType == EventContentType.MiniEvent;

    /// <summary>All that the event offers.</summary>
    private List<EventContentSeasonInfo> Rows =>
        [.. Events.SeasonInfos.Where(season => season.EventContentId == seasonInfo.EventContentId)];

    /// <summary>
    /// May be asked before an event is set, in which case the main lobby alone is named.
    /// </summary>
    public override List<string>? needStackUIs => seasonInfo?.EventContentReleaseType == EventContentReleaseType.Permanent
        ? [nameof(UILobby), nameof(UIEventArchive)] : [nameof(UILobby)];

    protected override void OnCreate()
    {
        base.OnCreate();
        playGuideButton.onClick.Add(() => StartRoutine(CoShowGuide()));
        // The handlers read seasonInfo at the click instead of keeping a copy, so they follow a
        // change between main event and sub-event.
        bonusCharacterButton.onClick.Add(() =>
            UIManager.Instance.OpenAsync<UIEventBonusChar>(screen => screen.SetData(seasonInfo.EventContentId)));
        enterMiniGameButton.onClick.Add(() => EventWays.OpenSong(seasonInfo.EventContentId));
        // The reward popup may or may not be open; the panel is refreshed either way, so that both
        // agree with the server's answer.
        this.Hear<EventContentReceiveStageTotalRewardResponseMessage>(_ =>
        {
            UIManager.Instance.GetOpened<UIEventRewardPopup>()?.RefreshRewardPopup();
            if (contentController != null)
                contentController.RefreshContentReward();
        });
        this.Hear<MissionListResponseMessage>(_ => menuController.SetReddot(EventContentType.Mission,
            Account.EventContentMission.ShowRedDotByCategory(seasonInfo.EventContentId, MissionCategory.All, false)));
        this.Hear<EventContentScenarioGroupHistoryUpdateResponseMessage>(_ => menuController.UpdateReddot());
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        // Co_CheckActivated has no end of its own, so an earlier one is stopped before another
        // starts.
        StopRoutine(activityCheck);
        activityCheck = StartRoutine(Co_CheckActivated());
    }

    protected override void OnDisable()
    {
        StopRoutine(activityCheck);
        subEventBgFireObject.SetActive(false);
        base.OnDisable();
    }

    /// <summary>Before it opens.</summary>
    public void SetData(EventContentSeasonInfo seasonInfo, bool comeInBanner)
    {
        this.seasonInfo = seasonInfo;
        this.comeInBanner = comeInBanner;
        // An event that isn't a sub-event is its own main event. A sub-event with MainEventId 7
        // takes the first row whose EventContentId is 7, or stands for itself if there is none.
        mainEventSeasonInfo = !seasonInfo.SubEvent ? seasonInfo
            : Events.SeasonInfos.FirstOrDefault(season => season.EventContentId == seasonInfo.MainEventId) ?? seasonInfo;
    }

    /// <summary>
    /// Both ends count: at exactly OpenTime or CloseTime the event is still active.
    /// </summary>
    public static bool IsActivated(EventContentSeasonInfo season, DateTime now) => season.OpenTime <= now && now <= season.CloseTime;

    // Loading.

    public override IEnumerator Co_Loading()
    {
        if (seasonInfo == null)
        {
            yield return base.Co_Loading();
            yield break;
        }
        Account.OpenCondition.NeedToCheckEventHistoryForScenarioMode = true;
        // Has to come before the loads below: it may replace seasonInfo, from which their
        // addresses are made, and it picks the clip that PutPanel passes on.
        yield return Co_EventChangeCheckRequest();
        if (contentController != null)
        {
            Destroy(contentController.SceneObject);
            // Cleared at once, so that the check running each second doesn't reach for the
            // destroyed panel. One frame passes before the new one is asked for.
            contentController = null;
            yield return null;
        }
        // All at once, then one after the other. What doesn't come is missing, no more.
        var panel = new Answer<UIEventLobbyContentController?>(done => ResourceService.LoadAsync(PanelAddress(), done));
        var banner = new Answer<Texture?>(done => ResourceService.LoadAsync($"{seasonInfo.MainBannerImagePath}_{GameSetting.Language}", done));
        var ground = new Answer<Texture?>(done => ResourceService.LoadAsync(seasonInfo.MainBgImagePath, done));
        yield return EventStudent.CoFetch(eventCharacterSpine,
            () => eventCharacterSpine.SetRandomCharacter(seasonInfo, DialogCategory.UIEventLobby));
        // Looked up after the student was fetched, since the offset depends on the CharacterId
        // chosen there.
        Events.TryGetSpineDialogOffsetExcel(seasonInfo.EventContentId, EventContentType.Stage, eventCharacterSpine.CharacterId, out var place);
        EventStudent.Place(spineOffsetTransform, dialogOffsetTransform, place);
        yield return panel;
        // Without a template contentController stays null and the lobby opens without a panel.
        if (panel.Value != null)
            PutPanel(panel.Value);
        yield return banner;
        bannerTexture.Texture = banner.Value;
        yield return ground;
        bgTexture.Texture = ground.Value;
        yield return quickButton.CoLoadTextures(seasonInfo);
        yield return base.Co_Loading();
        // Loading waits for the answers, so the red dots and the stamp that OnOpened sets can rest
        // on them.
        yield return CoAskServer();
    }

    private string PanelAddress()
    {
        // The first type that fits decides, whatever else the event offers. Rows of Stage and
        // Conquest with OriginalEventContentId 12 lead to the name ending in conquest_12. If none
        // of the three types is there, it depends on whether EventItemId is a known item.
        var types = Rows.Select(static row => row.EventContentType).ToHashSet();
        return PanelFolder + (types.Contains(EventContentType.Conquest) ? $"conquest_{seasonInfo.OriginalEventContentId}"
            : types.Contains(EventContentType.WorldRaidEntrance) ? $"worldraid_{seasonInfo.OriginalEventContentId}"
            : types.Contains(EventContentType.MiniEvent) ? "minievent"
            : DataManager.Need<ItemData>().TryGetData(seasonInfo.EventItemId, out _) ? "stage_eventitem" : "stage_normal");
    }

    private void PutPanel(UIEventLobbyContentController template)
    {
        // The panel is a copy of the loaded template, so the next loading can destroy it without
        // touching the asset.
        contentController = SceneObject.Instantiate(template, contentControllerRoot);
        contentController.ContentCompleted += () => ShowCompleteStamp(true);
        // Passes on a main-to-sub or sub-to-main clip, which has index 1 or 2. The plain opening
        // clip gives 0 and an unknown one -1; both leave the panel's own clip alone.
        if (ChangeUIAni != null && ChangeUIAni.Clip is AnimationClip clip && ChangeUIAni.Clips.ToList().IndexOf(clip) is > 0 and var index)
            contentController.SetOpenAnimationClip(index);
    }

    /// <summary>One after the other. One that fails was told, and the lobby shows what was known before.</summary>
    private IEnumerator CoAskServer()
    {
        var id = seasonInfo.EventContentId;
        // What is won in a sub-event counts for the event that it belongs to.
        if (seasonInfo.SubEvent)
            yield return NetworkTaskManager.Send(new EventContentAdventureListNetworkTask { EventContentId = seasonInfo.MainEventId });
        if (!IsMiniEvent)
            yield return NetworkTaskManager.Send(new EventContentAdventureListNetworkTask { EventContentId = id });
        // A season row stands for one content, so the server is asked just about what this event
        // has. Types without a case need no request here.
        foreach (var row in Rows)
            switch (row.EventContentType)
            {
                case EventContentType.Mission:
                    yield return Account.EventContentMission.Co_RequestMissionList(id, false);
                    break;
                case EventContentType.BoxGacha:
                    yield return NetworkTaskManager.Send(new EventContentBoxGachaShopListNetworkTask { EventContentId = id });
                    break;
                case EventContentType.Collection:
                    yield return Account.EventContentCollection.Co_RequestEventContentCollectionList(id);
                    break;
                case EventContentType.MiniGameRhythm or EventContentType.MiniGameShooting:
                    yield return Account.EventContentMiniGameMission.Co_RequestMissionList(id, false);
                    break;
                // The guarded case has to stand above the plain one, which takes the conquests
                // that aren't part of the main story.
                case EventContentType.Conquest when seasonInfo.EventContentReleaseType == EventContentReleaseType.MainStory:
                    yield return NetworkTaskManager.Send(new ConquestMainstoryCheckNetworkTask { EventContentId = id });
                    break;
                case EventContentType.Conquest:
                    yield return NetworkTaskManager.Send(new ConquestCheckNetworkTask { EventContentId = id });
                    break;
                case EventContentType.DiceRace:
                    yield return Account.EventContentDiceRaceObject.Co_RequestEventContentDiceRaceLobby(id);
                    break;
                case EventContentType.WorldRaidEntrance:
                    yield return CoAskForRaid(id);
                    break;
            }
    }

    /// <summary>The stamp is for those that have beaten every boss of the story.</summary>
    private IEnumerator CoAskForRaid(long id)
    {
        // Reset first, so an unknown raid or a failed request leaves no stamp from an earlier
        // loading.
        worldRaidAllCleared = false;
        if (!DataManager.Need<WorldRaidData>().TryGetSeasonInfoByEventContentId(id, out var raid))
            yield break;
        var ask = NetworkTaskManager.Send(new WorldRaidLobbyNetworkTask { SeasonId = raid.SeasonId });
        yield return ask;
        // Each boss group needs a record that is both of the story and cleared at some time. With
        // groups 1 and 2 and a cleared record for group 1 alone, the result is false.
        if (ask.IsAnswered && Account.WorldRaidObject.PlayingLocalBossDBs is { Count: > 0 } bosses)
            worldRaidAllCleared = raid.RaidBossGroup.All(group =>
                bosses.Exists(boss => boss.GroupId == group.GroupId && boss is { IsScenario: true, IsCleardEver: true }));
    }

    // What stands in the middle, and the stamp on it.

    private IEnumerator Co_CheckActivated()
    {
        // Looks once a second, so a panel left open past CloseTime changes without the lobby being
        // opened again. OnDisable stops the loop.
        while (true)
        {
            if (contentController != null)
                contentController.SetActiveContent(IsActivated(seasonInfo, ServerClock.Now));
            yield return new WaitSeconds(1);
        }
    }

    /// <summary>
    /// Returns at once; the stamp appears later, when the routine gets past its wait. The panel's
    /// ContentCompleted comes here with the tween, DefaultOnOpenedHandling without it.
    /// </summary>
    public void ShowCompleteStamp(bool playTween) => StartRoutine(Co_ShowCompleteStamp(playTween));

    private IEnumerator Co_ShowCompleteStamp(bool playTween)
    {
        // Lets a running opening or change animation finish before the stamp shows.
        yield return ChangeUIAni.Wait();
        completeStampTexture.SceneObject.SetActive(true);
        foreach (var tween in completeStampTexture.SceneObject.Components.OfType<Tween>())
            if (playTween)
            {
                // Wound back first, since an earlier showing may have left the tween at its end.
                tween.ResetToBeginning();
                tween.PlayForward();
            }
            else
            {
                // Jumps to the finished look and switches the tween off, so that it doesn't play
                // by itself.
                tween.Sample(1);
                tween.Enabled = false;
            }
        if (playTween && completeStampTexture.GetComponent<UIAudioPlay>() is UIAudioPlay sound)
            sound.Play();
    }

    /// <summary>The panel in the middle opens and closes with the lobby.</summary>
    public override IEnumerator CoOpenAnimation(bool close, Action? endAction, bool isBack)
    {
        // Started before the base animation so that both run together, and waited for after it.
        var panel = contentController != null ? contentController.PlayOpenAnimation(!close) : null;
        // The base gets null in place of endAction, which would otherwise be called while the
        // panel may still be moving; it is invoked below when both are done.
        yield return base.CoOpenAnimation(close, null, isBack);
        if (panel != null)
            yield return panel;
        endAction?.Invoke();
    }

    public override void PlayBGM()
    {
        if (seasonInfo != null)
            PlayBGMByEventId(seasonInfo.OriginalEventContentId);
    }

    // For others.

    public StageSelectListItem? GetStageListItem(long stageUniqueId) =>
        (contentController as UIEventLobbyContentController_StageList)?.GetStageListItem(stageUniqueId);

    public void RefreshContent()
    {
        quickButton.RefreshCollectionButton();
        if (contentController != null)
            contentController.RefreshContent();
        // Asks the server for the points again; when they arrive, RefreshPoints redraws the
        // panel's rewards a second time.
        Refresh();
    }

    public void RefreshMenu()
    {
        menuController.ResetWidth();
        menuController.SetData(seasonInfo);
    }

    public void UpdateMenuReddot() => menuController.UpdateReddot();

    public void RefreshEventMeetupTicket(bool setItemIconSprite) => quickButton.RefreshEventMeetupTicket(setItemIconSprite);

    public override void Refresh()
    {
        base.Refresh();
        // A sub-event refreshes the main event's points as well as its own, the same pair that
        // CoAskServer asks for. A mini event has none of its own to ask for.
        if (seasonInfo.SubEvent)
            RefreshPoints(seasonInfo.MainEventId);
        if (!IsMiniEvent)
            RefreshPoints(seasonInfo.EventContentId);
    }

    private void RefreshPoints(long eventContentId) =>
        NetworkTaskManager.Send(new EventContentAdventureListNetworkTask { EventContentId = eventContentId }, task =>
        {
            // The answer comes later, when the panel may be gone, so it is tested here and not
            // before sending. A failed request leaves the rewards as they were.
            if (task.IsAnswered && contentController != null)
                contentController.RefreshContentReward();
        });

    public void ShowStageSelectInfo(CampaignStageInfo stageInfo, CampaignStageHistoryDB? stageHistory) =>
        EventWays.ShowStage(stageInfo, stageHistory);

    /// <summary>
    /// Run by UIManager and not by this lobby, so that the routine can go on when another screen
    /// takes the lobby's place.
    /// </summary>
    public void OpenShortcutPopup(EventContentSeasonInfo targetSeason, EventContentStageInfo targetStage) =>
        UIManager.Instance.StartRoutine(CoOpenShortcutPopup(targetSeason, targetStage));

    private IEnumerator CoOpenShortcutPopup(EventContentSeasonInfo targetSeason, EventContentStageInfo targetStage)
    {
        // Keeps the player from pressing anything while screens change or the list is still
        // refreshing.
        using var hold = InputProtecter.Hold(InputLayer.UIOpen);
        if (targetSeason.EventContentId != seasonInfo.EventContentId)
        {
            // The same screen opens on another event: an empty one has to stand between the two.
            yield return UIManager.Instance.Open<UIBridge>();
            // Hands the same request to the lobby that opens for the target event, and ends here,
            // since this routine belongs to the old event.
            new EventLobbyUIOpener(targetSeason).OpenUI(lobby => lobby.OpenShortcutPopup(targetSeason, targetStage));
            yield break;
        }
        // The panel is looked up anew each frame, and the null test ends the wait if it is
        // destroyed meanwhile. A panel without a stage list isn't waited for.
        while (contentController is UIEventLobbyContentController_StageList { IsRefreshing: true } list && list != null)
            yield return null;
        // The history is null when the account has no entry for the event, and is passed on as
        // such.
        ShowStageSelectInfo(targetStage, Account.EventContentInfo[targetStage.EventContentId]?.GetHistory(targetStage.UniqueId));
        OpenShortcutTab(targetStage.StageDifficulty);
    }

    /// <summary>
    /// Does nothing for None or when the panel has no stage list, so callers needn't check which
    /// kind of panel is shown.
    /// </summary>
    public void OpenShortcutTab(StageDifficulty difficulty)
    {
        if (difficulty != StageDifficulty.None && contentController is UIEventLobbyContentController_StageList list)
            list.SetStageDifficultyTab(difficulty);
    }

    /// <summary>
    /// Serves both the guide button and CoWelcome. It ends without waiting for the guide to be
    /// closed, which is why CoWelcome waits once more after it.
    /// </summary>
    private IEnumerator CoShowGuide()
    {
        // Loaded before one looks: rewards that come meanwhile are seen.
        yield return new Answer<UIEventPlayGuide?>(UIManager.Instance.GetAsync);
        yield return CoUntilWatched();
        UIEventPlayGuide.Open(seasonInfo.EventContentId, EventContentType.Stage);
    }

    /// <summary>
    /// Fills a sample account and event in place of real data. Without a sample season it returns
    /// before SetData, and Co_Loading then does just the base part if no event was set earlier.
    /// </summary>
    public override void SampleLoading()
    {
        SampleAccount.Fill();
        if (SampleEvent.Season(EventContentType.Stage) is not EventContentSeasonInfo season)
            return;
        // Has to come after the account is filled and before loading starts; true stands for
        // coming in by the banner, so a sub-event would present its change.
        SetData(season, true);
        SampleEvent.FillStories(season);
        SampleEvent.FillStages(season.EventContentId);
        SampleEvent.FillMissions(season.EventContentId);
    }
}
