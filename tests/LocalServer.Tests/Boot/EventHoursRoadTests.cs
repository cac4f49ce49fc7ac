/*
 * Takes one player across two closing times of a fair without leaving it. At 04:00 on 20 March the
 * stage list loses its enter button while the shop still sells; at 04:00 on 24 March the shop
 * brings a popup that leads home. Come moves the field that the game's clock reads and the
 * client's own time together, and Buy proves in between that the stalls are open.
 */
using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>The fair ends while its player stands in it: first its stages, four days later its stalls.</summary>
[Collection(World.Collection)]
public sealed class EventHoursRoadTests : PlayerAtHome
{
    private const long Fair = 81803, Coins = 8180;

    private DateTime now = new(2026, 3, 20, 3, 59, 30);

    [Fact]
    public void Stages_close_first_and_stalls_lead_home_when_all_is_over()
    {
        game.Clock = () => now;
        GoHome(static call =>
        {
            WinAll(call);
            call.Ledger.Give([new ParcelInfo(ParcelType.Item, Coins, 5000)]);
        });
        HearNews();
        OpenEvent(Fair);
        var panel = The<UIEventLobby>().GetComponentInChildren<UIEventLobbyContentController_StageList>()!;
        var enter = panel.GetComponentsInChildren<ZorvButton>().First(static button => button.Name == "EnterButton");
        Assert.True(enter.SceneObject.ActiveInHierarchy);

        // From 03:59:30 this is a step of 35 seconds, to just past the hour.
        Come(new(2026, 3, 20, 4, 0, 5));
        world.Frames(150);
        Assert.False(enter.SceneObject.ActiveInHierarchy);
        The<UIEventLobby>().Tap("menuController.menuItems[1].button");
        Await(Stands<UIEventShop>);
        Buy();
        world.Frames(120);
        The<UIRewardPopup>().Tap("continueButton");
        Await(static () => !UIManager.Instance.IsOpened<UIRewardPopup>() && UIManager.CanInputLayer.CanInput);

        // The stalls ask for the new day's share, and are told.
        Come(new(2026, 3, 24, 4, 0, 5));
        Await(Stands<UIPopup_System>);
        Assert.Contains("끝난", The<UIPopup_System>().Read("MessageLabels[0]"), StringComparison.Ordinal);
        The<UIPopup_System>().Tap("ConfirmButton");
        Await(static () => IsHome() && UIManager.Instance.OpenUIList is [UILobby, ..]);
    }

    /// <summary>Both clocks have come so far.</summary>
    private void Come(DateTime moment)
    {
        // The field moves what game.Clock returns. The client is told directly, so no request is
        // needed to bring it the new time.
        now = moment;
        ClientTimeWatch.TakeServerTime(now.Ticks);
        world.Frames(90);
    }

    private void Buy()
    {
        The<UIEventShop>().Tap("nonRefreshableShopProductList.shopListElementList[7].Button");
        // Not each product asks for a count, so either popup ends the wait. The caller goes on
        // with the reward popup.
        Await(static () => Stands<UIShop_Popup_Input_Count>() || Stands<UIPopup_System>());
        if (Stands<UIShop_Popup_Input_Count>())
            The<UIShop_Popup_Input_Count>().Tap("okButtonType01");
        Await(static () => Stands<UIRewardPopup>() || Stands<UIPopup_System>());
    }
}
