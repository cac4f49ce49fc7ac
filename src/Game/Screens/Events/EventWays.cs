/*
 * Leads from an event's season row to the screen that shows its content. Enter checks that the
 * season is still open and then picks by content type, while the other methods serve callers that
 * already know which content they want. Where a screen needs data from the server, a coroutine
 * fetches it first and opens the screen afterwards. These coroutines are started on UIManager, as
 * a static class has no routines of its own. CoPutUnder instead loads screens by name and puts
 * them on the stack.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>Where the contents of an event are. What isn't there yet says so.</summary>
internal static class EventWays
{
    /// <summary>Stories stay open when all else has closed.</summary>
    public static void Enter(EventContentSeasonInfo? season)
    {
        // The && binds tighter than the ||: a null season returns at once, and the close check is
        // skipped for Recollection and EventMeetup.
        if (season == null || season.EventContentType is not (EventContentType.Recollection or EventContentType.EventMeetup)
            && !ZorvAccount.Instance.EventContentInfo.CheckCloseTime(season))
            return;
        var id = season.EventContentId;
        // A content type without a case opens nothing.
        switch (season.EventContentType)
        {
            case EventContentType.Mission:
                UIManager.Instance.OpenAsync<UIEventMission>(beforeLoading: screen => screen.SetData(season));
                break;
            case EventContentType.Shop:
                UIManager.Instance.OpenAsync<UIEventShop>(beforeLoading: screen => screen.SetData(season));
                break;
            case EventContentType.Recollection:
                UIManager.Instance.OpenAsync<UIRecollectionList>(screen => screen.SetData(id));
                break;
            case EventContentType.EventLocation:
                UIManager.Instance.StartRoutine(CoOpenPlace(season));
                break;
            case EventContentType.BoxGacha:
                // The screen opens if the account already holds progress for this box; otherwise
                // the shop list is requested and no screen is opened from here.
                if (ZorvAccount.Instance.EventContentInfo.TryGetBoxGachaProgress(id, out _))
                    UIManager.Instance.OpenAsync<UIEventBoxGacha>(beforeLoading: screen => screen.SetData(id));
                else
                    NetworkTaskManager.Send(new EventContentBoxGachaShopListNetworkTask { EventContentId = id });
                break;
            case EventContentType.CardShop:
                UIManager.Instance.OpenAsync<UIEventCardShop>(beforeLoading: screen => screen.SetData(id));
                break;
            case EventContentType.FortuneGachaShop:
                UIEventFortuneGachaShop.OpenEventFortuneGachaShop(id);
                break;
            case EventContentType.EventMeetup:
                // Takes the id of the original event, where the other cases pass this season or
                // its own id.
                UIManager.Instance.OpenAsync<UIScenarioMode_EventMeetup>(screen => screen.EventContentId = season.OriginalEventContentId);
                break;
            case EventContentType.DiceRace:
                UIManager.Instance.OpenAsync<UISportsDiceRace>(beforeLoading: screen => screen.SetData(season));
                break;
            case EventContentType.MiniGameShooting:
                OpenStreets(season);
                break;
        }
    }

    /// <summary>
    /// The location's state is requested before the screen opens, so that SetData doesn't run ahead
    /// of it.
    /// </summary>
    private static IEnumerator CoOpenPlace(EventContentSeasonInfo season)
    {
        yield return ZorvAccount.Instance.EventContentLocation.Co_RequestEventContentLocationGetInfo(season.EventContentId);
        UIManager.Instance.OpenAsync<UIAcademyLocation>(screen => screen.SetData(season));
    }

    /// <summary>Screens for the way back from a game; the event's lobby only where the event has one.</summary>
    public static IEnumerator CoPutUnder(IEnumerable<string> names, long eventContentId)
    {
        // The lobby is built from the event's Stage season; null here means that the event has
        // none.
        var hub = DataManager.Need<EventContentData>().SeasonInfos.FirstOrDefault(season =>
            season.EventContentId == eventContentId && season.EventContentType == EventContentType.Stage);
        // One screen is loaded and added before the next begins, so the stack gets them in the
        // order of the names.
        foreach (var name in names)
        {
            // Skips a lobby without a Stage season, a screen that isn't built and one already on
            // the stack under that name. The first test is what lets hub be used as non-null
            // below.
            if (name == nameof(UIEventLobby) && hub == null || !UIManager.IsBuilt(name)
                || UIManager.Instance.UIStack.Exists(screen => screen.Name == name))
                continue;
            var load = new Answer<UIBase?>(done => UIManager.Instance.GetAsync(name, done));
            yield return load;
            // The lobby gets its season before it joins the stack, where it may be shown without
            // passing through Enter.
            if (load.Value is UIEventLobby lobby)
                lobby.SetData(hub!, false);
            // A screen that failed to load is left out, and the rest still follow.
            if (load.Value != null)
                UIManager.Instance.AddToStack(load.Value);
        }
    }

    /// <summary>Behind their close only what was done there can be fetched.</summary>
    public static void OpenStreets(EventContentSeasonInfo season)
    {
        // The moment of CloseTime itself counts as closed. From then on the missions open if the
        // season's open condition holds, and otherwise nothing does.
        if (ServerClock.Now < season.CloseTime)
            UIMiniGameShootingLobby.Open(season.EventContentId);
        else if (BannerWays.IsOpen(season.OpenConditionContent))
            UIManager.Instance.StartRoutine(CoOpenGoals(season));
    }

    private static IEnumerator CoOpenGoals(EventContentSeasonInfo season)
    {
        // The mission list has to be fetched before the screen that shows it is opened.
        yield return ZorvAccount.Instance.EventContentMiniGameMission.Co_RequestMissionList(season.EventContentId, false);
        UIManager.Instance.OpenAsync<UIMinigameShootingMission>(beforeLoading: screen => screen.SetData(season));
    }

    public static void OpenSong(long eventContentId)
    {
        // Does nothing when the event has no MiniGameRhythm season.
        if (DataManager.Need<EventContentData>().TryGetSeasonInfo(eventContentId, EventContentType.MiniGameRhythm, out var song))
            UIManager.Instance.OpenAsync<UIMinigameRhythmLobbyBase>(beforeLoading: screen => screen.Initialize(song, false));
    }

    public static void OpenRaid(WorldRaidSeasonInfo raid)
    {
        // Before the opening, a popup tells the time left, which is the opening time less the
        // server's clock; two hours ahead gives two hours. After it the raid's own lobby opens.
        if (raid.IsSeasonBeforeOpenPeriod(ServerClock.Now))
            UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.Initialize(ScreenLooks.Localize("POPUP_TEXT_WORLDRAIDSEASON_NOTOPENDYET",
                UIService.GetRemainTimeText(raid.EventContentOpenTime - ServerClock.Now)), null));
        else
            ZorvAccount.Instance.WorldRaidObject.OpenWorldRaidLobby(raid, null);
    }

    /// <summary>What a stage asks and gives, before it is entered.</summary>
    public static void ShowStage(CampaignStageInfo stage, CampaignStageHistoryDB? history)
    {
        // Other kinds of stage show nothing.
        switch (stage.ContentType)
        {
            case ContentType.EventContentMainStage or ContentType.EventContentMainGroundStage:
                UIManager.Instance.OpenAsync<UIPopup_StageInfo_New>(popup => popup.SetData(stage, history));
                break;
            case ContentType.EventContentSubStage:
                UIManager.Instance.OpenAsync<UIPopup_StageInfo_Sub>(popup => popup.SetData(stage, history));
                break;
            // The popup takes an EventContentStageInfo, so a story stage of another class matches
            // no case. A stage without history counts as one whose first reward hasn't been
            // received.
            case ContentType.EventContentStoryStage when stage is EventContentStageInfo story:
                UIManager.Instance.OpenAsync<UIScenarioMode_EpisodePopup>(popup =>
                    popup.SetDataEventContentStoryStage(story, history?.FirstClearRewardReceive != null));
                break;
        }
    }
}
