/*
 * Runs what happens when the event lobby opens. OnOpened sets the buttons, panel and period, then
 * takes one way: a mini event's story, the change between main event and sub-event, a story of the
 * day, or straight on. The ways are meant to end in DefaultOnOpenedHandling, which refreshes the
 * screen and starts CoWelcome, a routine that brings guide, new picture and greeting in turn. It
 * relies on loading having settled seasonInfo, eventChange and the panel.
 */
using System.Collections;

namespace Zorv.Screens;

// What a player is told when she comes: a story whose day has come, how all of it is played, a new picture.
public sealed partial class UIEventLobby
{
    private Routine? welcome;

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        if (seasonInfo == null)
            return;
        ResourceService.HasCampaign = false;
        var id = seasonInfo.EventContentId;
        // Shown as soon as one of the event's currency types has a character bonus; without such a
        // type there is nothing for the bonus screen to list.
        bonusCharacterButton.SceneObject.SetActive(Events.GetEventCurrencyItemTypesByEventContentId(id)
            .Any(type => Events.HasCharacterBonusForEventContentItemType(id, type)));
        playGuideButton.SceneObject.SetActive(Events.TryGetPlayGuide(id, out _));
        if (contentController != null)
            contentController.SetActiveContent(IsActivated(seasonInfo, ServerClock.Now));
        ShowPeriod();
        // The first case that fits wins, so a due change goes before a story of the day, which
        // then isn't looked up in this opening.
        if (IsMiniEvent)
            ShowContentScenarioOnOpen("MiniEvent_Enter", null, DefaultOnOpenedHandling, DefaultOnOpenedHandling);
        else if (eventChange)
            PresentChange();
        else if (EventStories.OfToday(seasonInfo) is long[] groups)
            PlayStoryOnOpen(groups, () => Account.ScenarioHistory.SyncEventGroupHistoryDB(id, groups[0]), DefaultOnOpenedHandling);
        else
            DefaultOnOpenedHandling();
        if (UIManager.Instance.IsLoaded<UIAcademyLocation>())
            UIManager.Instance.Get<UIAcademyLocation>()!.Clean();
        Account.EventContentLocation.Clear();
    }

    /// <summary>Events that stay have none.</summary>
    private void ShowPeriod()
    {
        var isShown = seasonInfo.EventContentReleaseType == EventContentReleaseType.None;
        // Flattened to zero height instead of being switched off, so the object itself stays
        // active.
        periodRoot.LocalScale = new(1, isShown ? 1 : 0, 1);
        if (isShown)
            periodLabel.Text = EventTexts.Period(seasonInfo, ServerClock.Now);
    }

    private void DefaultOnOpenedHandling()
    {
        var id = seasonInfo.EventContentId;
        eventCharacterSpine.InitCategoryAndSeasonInfo(DialogCategory.UIEventLobby, seasonInfo, true);
        // Hidden first, so that a stamp shown for another event doesn't stay when this one isn't
        // completed.
        completeStampTexture.SceneObject.SetActive(false);
        if (IsCompleted)
            ShowCompleteStamp(false);
        if (contentController != null)
            contentController.Initialize(id);
        RefreshMenu();
        RefreshEnterMiniGameButton();
        // Zero redraws the gauge without adding to what was spent.
        RefreshEventApChargeGauge(0);
        RefreshEventSubStageListInfo();
        quickButton.RefreshCollectionButton();
        subEventPlayTime.SetActive(currentSubEvent);
        // An earlier welcome may still be waiting for a popup to close; stopping it keeps two from
        // running side by side.
        StopRoutine(welcome);
        welcome = StartRoutine(CoWelcome(id));
    }

    /// <summary>
    /// One after the other, behind the rewards of a story: how all is played, then a new picture or the way to a story. The student greets
    /// when nothing covers her any more.
    /// </summary>
    private IEnumerator CoWelcome(long id)
    {
        yield return CoUntilWatched();
        if (UIEventPlayGuide.IsNew(id, EventContentType.Stage))
        {
            yield return CoShowGuide();
            yield return CoUntilWatched();
        }
        if (!ShowNewPicture())
            Account.ContentsShortcut.ShowMoveToScenarioShortcutPopup(ContentType.EventContent, id);
        // ShowNewPicture doesn't wait for its popup, so the greeting has to be held back here.
        yield return CoUntilWatched();
        eventCharacterSpine.OnOpened(DialogCategory.UIEventLobby, seasonInfo);
    }

    /// <summary>
    /// The check comes after the yield, so at least one frame passes even when the lobby is already
    /// in view.
    /// </summary>
    private IEnumerator CoUntilWatched()
    {
        do
            yield return null;
        while (!IsWatched);
    }

    /// <summary>
    /// A world raid goes by the flag that CoAskForRaid set while loading. Other events need each of
    /// their stages noted in the client's save data; an event without stages doesn't count as
    /// completed.
    /// </summary>
    private bool IsCompleted
    {
        get
        {
            var id = seasonInfo.EventContentId;
            if (Events.TryGetSeasonInfo(id, EventContentType.WorldRaidEntrance, out _))
                return worldRaidAllCleared;
            var noted = ClientSaveDataRepository.Instance.Get<EventContentStageProgressSaveData>();
            var stages = Events.StageInfos.Where(stage => stage.EventContentId == id).ToList();
            return stages.Count > 0 && stages.TrueForAll(stage => noted.Contains(id, stage.UniqueId));
        }
    }

    private void RefreshEnterMiniGameButton()
    {
        // Without a rhythm row the button is hidden, and neither its red dot nor its condition is
        // looked at.
        var song = Rows.Find(static row => row.EventContentType == EventContentType.MiniGameRhythm);
        miniGameOpenCondition.SceneObject.SetActive(song != null);
        if (song == null)
            return;
        enterMiniGameReddot.SetActive(
            Account.EventContentMiniGameMission.ShowRedDotByCategory(seasonInfo.EventContentId, MissionCategory.All, false));
        miniGameOpenCondition.SetContentType(song.OpenConditionContent);
        miniGameOpenCondition.Check(true);
    }

    /// <summary>Of several, the latest. While it is shown, nothing else is offered.</summary>
    private bool ShowNewPicture()
    {
        var (id, pictures) = (seasonInfo.EventContentId, Account.EventContentCollection);
        // CoWelcome reads false as leave to offer the way to a story instead.
        if (pictures.GetAddedCollectionList(id) is not { Count: > 0 } added || ServerClock.Now >= seasonInfo.ExtensionTime)
            return false;
        var latest = added.MaxBy(static piece => piece.ReceiveDate)!.UniqueId;
        if (Events.TryGetCollectionInfos(id, out var infos) && infos.Find(info => info.Id == latest) is EventContentCollectionInfo shown)
            UIManager.Instance.OpenAsync<UIEventCGObjectPopup>(popup =>
            {
                popup.SetData(shown, null);
                // Clears the whole list, not just the picture shown: of three new ones the latest
                // is presented, and the other two aren't announced at the next opening.
                pictures.ClearAddedCollectionList(id);
            });
        return true;
    }
}
