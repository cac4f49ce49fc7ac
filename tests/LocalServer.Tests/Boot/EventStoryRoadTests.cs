/*
 * Follows events whose stages and stories depend on each other: a stage that is only told, a
 * battle that has to be lost, a chapter that links to its event, and the archive of an earlier
 * run. Where a test needs earlier progress, it is written into the server's books inside GoHome,
 * and the client then goes through its screens. Stories move on because the wait conditions touch
 * them at each check, so these conditions drive the game as well as watch it.
 */
using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>Events and the stories that belong to them.</summary>
[Collection(World.Collection)]
public sealed class EventStoryRoadTests : PlayerAtHome
{
    private const long Event = 831, Letter = 83106;

    [Fact]
    public void A_stage_that_is_only_told_is_told_to_the_end_and_pays_once()
    {
        GoHome(static call =>
        {
            WinAll(call);
            // Range counts from 83101 to 83105, so all five stages before Letter, 83106, are won
            // and Letter is the next.
            call.Change(Books.Event(Event)).Histories.AddRange(Enumerable.Range(83101, 5).Select(stage =>
                new CampaignStageHistoryDB { StageUniqueId = stage, ClearTurnRecord = 1, FirstClearRewardReceive = call.Now }));
            call.Ledger.Give([new ParcelInfo(ParcelType.Item, 8310, 100)]);
        });
        HearNews();
        DataManager.Need<EventContentData>().TryGetSeasonInfo(Event, EventContentType.Stage, out var season);
        new EventLobbyUIOpener(season!).OpenUI();
        // Clears whatever comes before the lobby: a story is touched, and a reward or guide is
        // left through the topmost screen's back button. The lobby must be on top at the end,
        // because it can stand while something still covers it.
        Await(static () =>
        {
            if (UIManager.Instance.Get<UIScenarioNew>() is { IsStanding: true } story)
                story.OnTouch();
            else if (Stands<UIRewardPopup>() || Stands<UIEventPlayGuide>())
                UIManager.Instance.OpenUIList[^1].OnAndroidBackButton();
            return Stands<UISpecialOperationLobby>() && UIManager.Instance.OpenUIList[^1] is UISpecialOperationLobby;
        }, 120);
        DataManager.Need<EventContentData>().TryGetStageInfo(Letter, out var stage);
        UIManager.Instance.OpenAsync<UIScenarioMode_EpisodePopup>(popup => popup.SetDataEventContentStoryStage(stage!, false));
        Await(Stands<UIScenarioMode_EpisodePopup>);
        // To the stage before it, and back.
        The<UIScenarioMode_EpisodePopup>().Tap("prevEventContentStageButton");
        // The stage before opens in a popup of another class, so leafing there and back has to
        // replace one kind of screen with the other.
        Await(static () => UIManager.CanInputLayer.CanInput && UIManager.Instance.OpenUIList[^1] is UIPopup_StageInfo);
        ((UIPopup_StageInfo)UIManager.Instance.OpenUIList[^1]).Tap("nextStageButton");
        Await(Stands<UIScenarioMode_EpisodePopup>);
        // Read before playing, so that the exact difference of 40 afterwards shows that the reward
        // was paid once.
        var gems = ZorvAccount.Instance.GetCurrentCurrency(CurrencyTypes.GemBonus);
        The<UIScenarioMode_EpisodePopup>().Tap("playWithCurrencyButton");
        Await(static () =>
        {
            if (UIManager.Instance.Get<UIScenarioNew>() is { IsStanding: true } story)
                story.OnTouch();
            return Stands<UIRewardPopup>();
        }, 120);
        Assert.Equal(gems + 40, ZorvAccount.Instance.GetCurrentCurrency(CurrencyTypes.GemBonus));
        Assert.True(ZorvAccount.Instance.EventContentInfo[Event]!.IsClearedEver(Letter));
        Assert.False(TaskManager.Instance.HasTask<EventContentStoryStageTask>());
    }

    [Fact]
    public void A_battle_that_is_meant_to_be_lost_tells_how_the_story_goes_on_and_counts()
    {
        const long Lost = 83107, After = 8310702;
        GoHome(static call =>
        {
            WinAll(call);
            // One stage more than in the test above: 83101 to 83106 are won, and 83107 is the one
            // to lose.
            call.Change(Books.Event(Event)).Histories.AddRange(Enumerable.Range(83101, 6).Select(stage =>
                new CampaignStageHistoryDB { StageUniqueId = stage, ClearTurnRecord = 1, FirstClearRewardReceive = call.Now }));
            call.Ledger.Give([new ParcelInfo(ParcelType.Item, 8310, 100)]);
            // The stage is entered without the formation screen, so a team for events must already
            // exist. It is a copy of the account's first team under another type.
            call.Change(Books.Echelons).Add(new EchelonDB(call.Read(Books.Echelons)[0]) { EchelonType = EchelonType.EventContent });
        });
        HearNews();
        // No event lobby is opened here that could load the event. Its entry is null until this
        // answer arrives, and the last assertion reads it.
        NetworkTaskManager.Send(new EventContentAdventureListNetworkTask { EventContentId = Event });
        Await(static () => ZorvAccount.Instance.EventContentInfo[Event] != null);
        DataManager.Need<EventContentData>().TryGetStageInfo(Lost, out var stage);
        TaskManager.Instance.GetOrAddTask<EventContentTask>().RequestEnterMainGroundStage(stage!, 1);
        Await(Stands<UIBattle>, 60);
        Assert.EndsWith($" {stage!.GetStageNumber()}", The<UIBattle>().Read("StageLabel"), StringComparison.Ordinal);
        Await(static () => Stands<UIDefeat>() && The<UIDefeat>().showResultButton.SceneObject.ActiveInHierarchy, 120);
        The<UIDefeat>().Tap("showResultButton");
        Await(static () => UIManager.Instance.Get<UIScenarioNew>() is { IsStanding: true });
        // The story comes straight after the defeat; a reward must not stand in front of it.
        Assert.False(Stands<UIRewardPopup>());
        Await(static () =>
        {
            if (UIManager.Instance.Get<UIScenarioNew>() is { IsStanding: true } story)
                story.OnTouch();
            return The<UIDefeat>().confirmButton.SceneObject.ActiveInHierarchy;
        }, 120);
        // Although the battle was lost, both the story's group and the stage itself must be
        // recorded.
        Assert.True(ZorvAccount.Instance.ScenarioHistory.AnyEventGroupHistoryDB(Event, After));
        Assert.True(ZorvAccount.Instance.EventContentInfo[Event]!.IsClearedEver(Lost));
    }

    [Fact]
    public void A_chapter_leads_to_its_event()
    {
        GoHome(WinAll);
        HearNews();
        new ScenarioChapterUIOpener(ScenarioModeTypes.Main, ScenarioModeReplayTypes.None, 1, 1).OpenUI();
        Await(Stands<UIScenarioMode_MainChapter>);
        The<UIScenarioMode_MainChapter>().detail.eventContentButton.Tap();
        // A system popup may come up on the way and is confirmed whenever it is seen, until the
        // event's lobby stands.
        Await(static () =>
        {
            if (Stands<UIPopup_System>())
                The<UIPopup_System>().OkButton.Tap();
            return Stands<UIEventLobby>();
        }, 60);
    }

    /// <summary>A player that has won a stage of an earlier run may read its stories.</summary>
    [Fact]
    public void A_run_that_was_played_opens_its_stories_in_the_archive()
    {
        const long Fair = 818, FirstRun = 81801, FirstStory = 81811;
        // The clear belongs to the first run, 81801, while the archive is asked for the event 818.
        // One won stage of the run has to be enough for its stories.
        GoHome(static call => call.Change(Books.Event(FirstRun)).Histories.Add(new()
        {
            StageUniqueId = 8180101,
            ClearTurnRecord = 1,
            FirstClearRewardReceive = call.Now
        }));
        HearNews();
        // Without this check the test could pass on a story that was known from the start. Only
        // opening the archive may bring it.
        Assert.False(ZorvAccount.Instance.ScenarioHistory.AnyEventGroupHistoryDB(Fair, FirstStory));
        new ScenarioChapterUIOpener(ScenarioModeReplayTypes.Event, Fair).OpenUI();
        Await(Stands<UIScenarioMode_Chapter>);
        Assert.True(ZorvAccount.Instance.ScenarioHistory.AnyEventGroupHistoryDB(Fair, FirstStory));
    }
}
