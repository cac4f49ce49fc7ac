using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>The ways to a month's fair beside its banner.</summary>
[Collection(World.Collection)]
public sealed class EventWayRoadTests : PlayerAtHome
{
    private const string Banner = "smallBanners.uiElements[#Event_818_].bannerButton";

    private DateTime now = new(2026, 3, 8, 12, 0, 0);

    private void Begin()
    {
        game.Clock = () => now;
        GoHome(static call =>
        {
            call.Ledger.Change(call.Ledger.Account).Level = 20;
            call.Change(Books.Purse).AccountLevel = 20;
            WinAll(call);
        });
        HearNews();
    }

    [Fact]
    public void Before_it_opens_the_banner_tells_when_and_afterwards_leads_in()
    {
        Begin();
        Await(static () => The<UILobby>().Shows(Banner));
        The<UILobby>().Tap(Banner);
        Await(Stands<UIEventPreviewPopup>);
        Assert.Contains("3", The<UIEventPreviewPopup>().Read("openLabel"), StringComparison.Ordinal);
        The<UIEventPreviewPopup>().OnBack();
        now = new(2026, 3, 10, 4, 0, 5);
        ComeAgain();
        HearNews();
        Await(static () => The<UILobby>().Shows(Banner));
        The<UILobby>().Tap(Banner);
        AwaitScreen<UIEventLobby>();
    }

    [Fact]
    public void A_dungeon_that_pays_double_is_two_touches_away()
    {
        now = new(2026, 3, 14, 12, 0, 0);
        Begin();
        Await(static () => The<UILobby>().Shows("EventNoticeButton"));
        The<UILobby>().Tap("EventNoticeButton");
        Await(Stands<UIPopup_EventNotice>);
        world.Frames(30);
        The<UIPopup_EventNotice>().GetComponentsInChildren<UIEventNoticeList>().First(static row => row.EnableShortcutButton.SceneObject.ActiveInHierarchy)
            .Tap("EnableShortcutButton");
        Await(static () => Stands<UIWeekDungeonLobby>() || Stands<UISchoolDungeonLobby>());
    }
}
