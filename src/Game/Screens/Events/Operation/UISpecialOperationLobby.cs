/*
 * Runs the lobby of an investigation: its buttons, stage list, progress bar, speaking student and
 * the clues that show behind the board's button. SetData gives the season, Co_Loading fetches
 * progress, pictures, missions and clues, and OnOpened either hands over to a story of the day or
 * goes straight to Show, which fills the screen from the account. The stage list and point totals
 * that Show works out are also what the info popup receives. Once the season's trigger stage was
 * cleared, IsShifted changes the background and brings out the board's button and the clue pages.
 */
using System.Collections;
using System.Globalization;

namespace Zorv.Screens;

/// <summary>An investigation: what the player finds in battles opens its story, step by step, and fills a board of clues.</summary>
public sealed class UISpecialOperationLobby : UIBase, IEventLobby
{
    [Bind]
    public ZorvButton storyButton = null!, missionButton = null!, recollectionButton = null!, collectionButton = null!,
        openStoryStageInfoButton = null!;
    [Bind] public SpineChatDialogContainerEvent eventCharacterSpine = null!;
    [Bind] public Picture bannerTexture = null!, bgTexture = null!;
    [Bind] public Label periodLabel = null!, openStoryStageInfoSliderLabel = null!;
    [Bind] public UIEventLobbyContentController_StageList specialItemStageList = null!;
    [Bind] public SceneObject missionReddot = null!, recollectionReddot = null!, collectionReddot = null!, recollectionDisable = null!;
    [Bind] public Slider openStoryStageInfoSlider = null!;
    [Bind] public Flow entries = null!;
    [Bind] public Transform spineOffsetTransform = null!, dialogOffsetTransform = null!;

    /// <summary>Behind the board's button: one page for each clue of the season.</summary>
    [Bind] public ClipPlayer[] collectionFxPages = [];
    [Bind] public ClipPlayer collectionFxOpening = null!;
    [Bind] public SceneObject collectionFxEmpty = null!;

    /// <summary>
    /// Kept so that Show can stop the loop of the opening before; the loop has no end of its own
    /// once a clue was found.
    /// </summary>
    private Routine? pageLoopRoutine;
    private EventContentSeasonInfo seasonInfo = null!;
    private List<EventContentStageInfo> storyStageInfoList = [];
    private long eventCurrentPoint, eventMaxPoint;
    /// <summary>
    /// Reset at each opening, so the student greets once for each.
    /// </summary>
    private bool hasSpoken;

    private static EventContentData Events => DataManager.Need<EventContentData>();

    private static ZorvAccount Account => ZorvAccount.Instance;

    private long Id => seasonInfo.EventContentId;

    /// <summary>
    /// Looked up at each read, so a sync that came in between is seen. It can be null, which the
    /// readers here take as no progress.
    /// </summary>
    private EventContentObject? Progress => Account.EventContentInfo[Id];

    private bool IsShifted => Progress?.IsClearedEver(seasonInfo.ShiftTriggerStageId) == true;

    /// <summary>
    /// Can be read before SetData: without a season the answer is just the plain lobby.
    /// </summary>
    public override List<string>? needStackUIs => seasonInfo?.EventContentReleaseType == EventContentReleaseType.Permanent
        ? [nameof(UILobby), nameof(UIEventArchive)] : [nameof(UILobby)];

    protected override void OnCreate()
    {
        base.OnCreate();
        storyButton.onClick.Add(() =>
        {
            // Story history is asked for by the original event's id here, while stages, missions
            // and clues go by the id of this run.
            if (Account.ScenarioHistory.AnyEventGroupHistoryDBs(seasonInfo.OriginalEventContentId))
                new ScenarioChapterUIOpener(ScenarioModeReplayTypes.Event, seasonInfo.OriginalEventContentId).OpenUI();
        });
        missionButton.onClick.Add(() => Enter(EventContentType.Mission));
        recollectionButton.onClick.Add(() => Enter(EventContentType.Recollection));
        collectionButton.onClick.Add(() =>
        {
            // beforeLoading hands over the season in time for the board's Co_Loading, which fills
            // the pieces.
            if (Account.EventContentInfo.CheckCloseTime(seasonInfo))
                UIManager.Instance.OpenAsync<UISpecialOperationCollection>(beforeLoading: screen => screen.SetData(seasonInfo));
        });
        // The fields are read at the click, so the popup gets what the latest Show worked out.
        openStoryStageInfoButton.onClick.Add(() => UIManager.Instance.OpenAsync<UISpecialOperationInfoPopup>(popup =>
            popup.SetData(storyStageInfoList, eventCurrentPoint, eventMaxPoint)));
        specialItemStageList.onDialogPlayCondition = Speak;
        // Mission answers can change the red dot while the lobby is open.
        this.Hear<MissionListResponseMessage>(_ => RefreshButtons());
    }

    /// <summary>
    /// Passes null on when the event has no season of this type.
    /// </summary>
    private void Enter(EventContentType type) => EventWays.Enter(Events.TryGetSeasonInfo(Id, type, out var season) ? season : null);

    public void SetData(EventContentSeasonInfo seasonInfo) => this.seasonInfo = seasonInfo;

    public override IEnumerator Co_Loading()
    {
        if (seasonInfo == null)
        {
            yield return base.Co_Loading();
            yield break;
        }
        // Comes first, because IsShifted reads the progress to choose the background.
        yield return NetworkTaskManager.Send(new EventContentAdventureListNetworkTask { EventContentId = Id });
        // The file name ends in the game's language. Value is read only after the yield on the
        // same Answer further down.
        var banner = new Answer<Texture?>(done => ResourceService.LoadAsync($"{seasonInfo.MainBannerImagePath}_{GameSetting.Language}", done));
        var ground = new Answer<Texture?>(done =>
            ResourceService.LoadAsync(IsShifted ? seasonInfo.ShiftMainBgImagePath : seasonInfo.MainBgImagePath, done));
        yield return EventStudent.CoFetch(eventCharacterSpine,
            () => eventCharacterSpine.SetRandomCharacter(seasonInfo, DialogCategory.UISpecialOperationLobby));
        // The offset belongs to the student that was just chosen at random, so it can't be looked
        // up before the fetch is done.
        Events.TryGetSpineDialogOffsetExcel(Id, EventContentType.Stage, eventCharacterSpine.CharacterId, out var place);
        EventStudent.Place(spineOffsetTransform, dialogOffsetTransform, place);
        yield return banner;
        bannerTexture.Texture = banner.Value;
        yield return ground;
        bgTexture.Texture = ground.Value;
        yield return base.Co_Loading();
        // Missions and clues are asked for only when the event has a season of that type.
        if (Events.TryGetSeasonInfo(Id, EventContentType.Mission, out _))
            yield return Account.EventContentMission.Co_RequestMissionList(Id, false);
        if (Events.TryGetSeasonInfo(Id, EventContentType.Collection, out _))
            yield return Account.EventContentCollection.Co_RequestEventContentCollectionList(Id);
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        if (seasonInfo == null)
            return;
        hasSpoken = false;
        periodLabel.SceneObject.SetActive(seasonInfo.EventContentReleaseType == EventContentReleaseType.None);
        periodLabel.Text = EventTexts.Period(seasonInfo, ServerClock.Now);
        // With a story due, Show goes along as a callback instead of being called here. What is
        // recorded is the first group, under the id of this run.
        if (EventStories.OfToday(seasonInfo) is long[] groups)
            PlayStoryOnOpen(groups, () => Account.ScenarioHistory.SyncEventGroupHistoryDB(Id, groups[0]), Show);
        else
            Show();
    }

    private void Show()
    {
        eventCharacterSpine.InitCategoryAndSeasonInfo(DialogCategory.UISpecialOperationLobby, seasonInfo, false);
        // Comes before the list is set up, because Speak, which the list calls, reads whether the
        // board's red dot is active.
        RefreshButtons();
        specialItemStageList.Initialize(Id);
        specialItemStageList.SetActiveContent(UIEventLobby.IsActivated(seasonInfo, ServerClock.Now));
        storyStageInfoList = [.. Events.StageInfos.Where(stage =>
            stage.EventContentId == Id && stage.StageDifficulty == StageDifficulty.Normal)];
        // Max throws on an empty sequence of numbers, so an event without ordinary stages gets a
        // 0, which the bar below takes as empty.
        eventMaxPoint = storyStageInfoList.Select(static stage => stage.OpenEventPoint).DefaultIfEmpty(0).Max();
        eventCurrentPoint = Math.Max(0, Progress?.StagePoint ?? 0);
        // The bar stops at full while the label shows the true numbers: 420 of 400 gives 1 and
        // "420/400".
        openStoryStageInfoSlider.Value = eventMaxPoint < 1 ? 0 : Math.Min(1, (float)eventCurrentPoint / eventMaxPoint);
        openStoryStageInfoSliderLabel.Text = string.Create(CultureInfo.InvariantCulture, $"{eventCurrentPoint}/{eventMaxPoint}");
        // Show runs at each opening. Without the stop, two loops would switch the same pages on
        // and off against each other.
        StopRoutine(pageLoopRoutine);
        pageLoopRoutine = StartRoutine(CoShowPages());
    }

    /// <summary>The clues that were found look out from behind the board's button, one after the other.</summary>
    private IEnumerator CoShowPages()
    {
        // A clue's place in the season's table chooses its page: the clue at index 2 shows page 2.
        // A clue that the table lacks gives -1 and is dropped, as is one beyond the last page. The
        // order is that of the account's list, and a missing list counts as empty.
        var found = Events.TryGetCollectionInfos(Id, out var clues) ? (Account.EventContentCollection.GetCollectionList(Id) ?? [])
            .Select(piece => clues.FindIndex(clue => clue.Id == piece.UniqueId)).Where(index => index >= 0 && index < collectionFxPages.Length)
            .Select(index => collectionFxPages[index]).ToList() : [];
        // A loop that was stopped midway may have left a page active, so all are hidden first.
        foreach (var page in collectionFxPages)
            page.SceneObject.SetActive(false);
        // The empty sign is for a board that is reachable but has no clue to show. Before the
        // shift neither sign nor pages appear.
        collectionFxEmpty.SetActive(IsShifted && found.Count == 0);
        if (!IsShifted || found.Count == 0)
            yield break;
        while (!IsAnimationEnd)
            yield return null;
        yield return CoShow(collectionFxOpening);
        // Goes round without end: three pages give 0, 1, 2, 0 and so on. Count is at least 1 here
        // because of the exit above, so the remainder never divides by zero.
        for (var i = 0; ; i = (i + 1) % found.Count)
            yield return CoShow(found[i]);
    }

    private static IEnumerator CoShow(ClipPlayer effect)
    {
        effect.SceneObject.SetActive(true);
        // An effect without clips is not played but still switched on and off.
        if (effect.Clips is [var clip, ..])
            yield return Utility.Play(effect, clip.Name, false, null);
        // Gives up a frame even when there is no clip, so that the endless loop above can't spin
        // without a pause.
        yield return null;
        effect.SceneObject.SetActive(false);
    }

    private void RefreshButtons()
    {
        missionButton.SceneObject.SetActive(Events.TryGetSeasonInfo(Id, EventContentType.Mission, out _));
        missionReddot.SetActive(Account.EventContentMission.ShowRedDotByCategory(Id, MissionCategory.All, false));
        var hasRecollections = Events.TryGetSeasonInfo(Id, EventContentType.Recollection, out _);
        recollectionButton.SceneObject.SetActive(hasRecollections);
        recollectionDisable.SetActive(!hasRecollections);
        recollectionReddot.SetActive(hasRecollections && Account.ScenarioHistory.ShowEventContentRecollectionReddot(Id));
        // Laid out once the mission and recollection buttons are switched, so that the arrangement
        // follows what is shown.
        entries.Arrange();
        collectionButton.SceneObject.SetActive(IsShifted);
        var seen = ClientSaveDataRepository.Instance.Get<OpenedEventContentCollection>();
        // The dot shows while a found clue is missing from the save data, the same test by which
        // the board calls a piece new. It goes out when CoUnlock has entered the last of them and
        // the buttons are refreshed.
        collectionReddot.SetActive(Account.EventContentCollection.GetCollectionList(Id)?
            .Exists(piece => !seen.Contains(piece.EventContentId, piece.UniqueId)) == true);
    }

    /// <summary>The student greets, or speaks of what has opened; the list tells when.</summary>
    private void Speak(bool stageOpen, StageDifficulty difficulty)
    {
        // Needs all three: a stage that opened, ordinary difficulty and at least one point. At 0
        // points the student just greets.
        var isStory = stageOpen && difficulty == StageDifficulty.Normal && eventCurrentPoint > 0;
        // A greeting is given once for each opening, but news of the story may be spoken again
        // after it.
        if (hasSpoken && !isStory)
            return;
        // The story goes before new clues, and these before the plain greeting.
        var condition = isStory ? DialogCondition.StoryOpen : collectionReddot.ActiveSelf ? DialogCondition.CollectionOpen : DialogCondition.Enter;
        hasSpoken = true;
        eventCharacterSpine.PlayDialogOnPurchase(DialogCategory.UISpecialOperationLobby, condition);
    }

    public override void PlayBGM()
    {
        if (seasonInfo != null)
            PlayBGMByEventId(seasonInfo.OriginalEventContentId);
    }

    // For others.

    public StageSelectListItem? GetStageListItem(long stageUniqueId) => specialItemStageList.GetStageListItem(stageUniqueId);

    public void RefreshContent()
    {
        RefreshButtons();
        specialItemStageList.RefreshContent();
    }

    public void ShowStageSelectInfo(CampaignStageInfo stageInfo, CampaignStageHistoryDB? stageHistory) =>
        EventWays.ShowStage(stageInfo, stageHistory);

    /// <summary>
    /// Started on the manager and not on this screen, so the routine isn't tied to a lobby that
    /// another event's lobby may replace.
    /// </summary>
    public void OpenShortcutPopup(EventContentSeasonInfo targetSeason, EventContentStageInfo targetStage) =>
        UIManager.Instance.StartRoutine(CoOpenShortcutPopup(targetSeason, targetStage));

    private IEnumerator CoOpenShortcutPopup(EventContentSeasonInfo targetSeason, EventContentStageInfo targetStage)
    {
        // Holds input until the routine ends, on the early exit as well.
        using var hold = InputProtecter.Hold(InputLayer.UIOpen);
        // A stage of another event needs that event's lobby. The bridge opens first, then the new
        // lobby gets the same call, and as its Id matches there, it takes the path below.
        if (targetSeason.EventContentId != Id)
        {
            yield return UIManager.Instance.Open<UIBridge>();
            new EventLobbyUIOpener(targetSeason).OpenUI(lobby => lobby.OpenShortcutPopup(targetSeason, targetStage));
            yield break;
        }
        // The stage and its tab wait until the list has finished refreshing.
        while (specialItemStageList.IsRefreshing)
            yield return null;
        ShowStageSelectInfo(targetStage, Progress?.GetHistory(targetStage.UniqueId));
        OpenShortcutTab(targetStage.StageDifficulty);
    }

    public void OpenShortcutTab(StageDifficulty difficulty)
    {
        // None stands for no wish and leaves the tab as it is.
        if (difficulty != StageDifficulty.None)
            specialItemStageList.SetStageDifficultyTab(difficulty);
    }

    public override void SampleLoading()
    {
        SampleAccount.Fill();
        if (SampleEvent.Season(EventContentType.Stage, SampleEvent.Operation) is not EventContentSeasonInfo season)
            return;
        SetData(season);
        SampleEvent.FillStages(season.EventContentId);
        SampleEvent.FillPictures(season.EventContentId);
    }
}
