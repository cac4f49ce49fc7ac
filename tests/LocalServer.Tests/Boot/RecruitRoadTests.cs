/*
 * Recruits students in four ways and checks price, results and what is left: ten for gems, one
 * that a new day makes free, a newcomer's ten, and one chosen by ticket. Each test prepares the
 * account in GoHome, opens UIGacha on a given banner and taps through the popups. GoOnUntil passes
 * over the animations in between by the back key until the wanted screen stands. Afterwards the
 * client's account is compared with the state before the draw, and in the first test with the
 * server's own list.
 */
using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>From the banner to the results, with a server that settles the draw.</summary>
[Collection(World.Collection)]
public sealed class RecruitRoadTests : PlayerAtHome
{
    /// <summary>
    /// PickUp is the banner that UIGacha opens on; Point is the item of which each drawn student
    /// brings one.
    /// </summary>
    private const int PickUp = 2;
    private const long Point = 9001;

    /// <summary>
    /// Makes up to 300 rounds of waiting for input, pressing back and letting 25 frames pass. The
    /// last Await gives the condition one more chance and fails the test if it still doesn't hold.
    /// </summary>
    private void GoOnUntil(Func<bool> condition)
    {
        for (var i = 0; i < 300 && !condition(); i++)
        {
            world.Until(static () => UIManager.CanInputLayer.CanInput, 20);
            // Asked again, because the condition may have come true during the wait, and a further
            // key press could then close the very screen that was wanted.
            if (condition())
                return;
            // Back at the banners there is nothing to pass over: the key would lead home.
            if (UIManager.Instance.OpenUIList[^1] is not UIGacha)
                Input.ReportKey(Key.Back);
            world.Frames(25);
        }
        Await(condition);
    }

    [Fact]
    public void Ten_students_cost_what_the_button_says_and_are_there_after_a_new_login()
    {
        const int price = 1200;
        GoHome();
        var account = ZorvAccount.Instance;
        var gems = account.GetCurrentCurrency(CurrencyTypes.Gem);
        UIManager.Instance.OpenAsync<UIGacha>(static screen => screen.Init(PickUp));
        Await(Stands<UIGacha>);
        // N0 writes the price with group separators, as the label does: 1,200 where the culture
        // uses commas.
        Assert.Equal($"{price:N0}", The<UIGacha>().Read("tenGacha.costLabel"));
        The<UIGacha>().Tap("tenGacha.button");
        Await(Stands<UIPopup_System>);
        The<UIPopup_System>().Tap("OkButton");
        Await(static () => UIManager.Instance.IsOpened<UIGachaDirecting>());

        GoOnUntil(Stands<UIGachaResult>);
        Assert.Equal(10, The<UIGachaResult>().GetComponentsInChildren<UIGachaItem>().Count);
        // The banners stay below, but no tap on the results meets their buttons.
        Assert.DoesNotContain(UIManager.Instance.Get<UIGacha>()!.GetComponentsInChildren<ZorvButton>(), static button =>
            InterfaceInput.Find(InterfaceRoot.WorldToScreen(button.Transform.Position))?.GetComponentInParent<UIGacha>() != null);
        // Ten students cost 1200 gems in all and bring ten points.
        Assert.Equal((gems - price, 10),
            (account.GetCurrentCurrency(CurrencyTypes.Gem), account.ItemInventory.FindItem(Point)!.StackCount));
        GoOnUntil(static () => Stands<UIGacha>() && !UIManager.Instance.IsOpened<UIGachaResult>());

        // Asks the server directly and compares sorted ids, since the two lists needn't share an
        // order; a student missing or doubled on either side shows.
        var kept = Ask<CharacterListResponse>(new CharacterListRequest(), account.AccountInfo.SessionKey).CharacterDBs!;
        Assert.Equal(kept.Select(static student => student.UniqueId).Order(),
            account.CharacterInventory.All.Select(static student => student.UniqueId).Order());
        // Too little is left to pay another draw with.
        The<UIGacha>().Tap("tenGacha.button");
        Await(Stands<UIPopup_System>);
        Assert.False(UIManager.Instance.IsOpened<UIGachaDirecting>());
    }

    [Fact]
    public void A_draw_that_the_new_day_has_made_free_costs_nothing_though_its_price_is_still_shown()
    {
        const int daily = 3;
        var now = new DateTime(2026, 12, 10, 3, 59, 0);
        game.Clock = () => now;
        // The daily free draw is entered as used at 3:59, so the screen opens with a price.
        GoHome(call => call.Change(Books.Shops).FreeRecruits.Add(new() { UniqueId = 2, RecruitCount = 1, LastUpdateDate = now }));
        UIManager.Instance.OpenAsync<UIGacha>(static screen => screen.Init(daily));
        Await(Stands<UIGacha>);
        Assert.True(The<UIGacha>().Shows("oneGacha.price"));
        // The day turns between 3:59 and 4:01. The server reads the changed variable through its
        // clock, but the client has to be told separately; the screen isn't opened again, so it
        // still shows the price.
        now = now.AddMinutes(2);
        ClientTimeWatch.TakeServerTime(now.Ticks);
        The<UIGacha>().Tap("oneGacha.button");
        // This popup, and not the question about paying, shows that the draw counts as free.
        Await(Stands<UIPopup_1stFreeGacha>);
    }

    [Fact]
    public void A_newcomers_invitation_brings_ten_students_once()
    {
        const int newcomers = 6;
        GoHome();
        var gems = ZorvAccount.Instance.GetCurrentCurrency(CurrencyTypes.Gem);
        UIManager.Instance.OpenAsync<UIGacha>(static screen => screen.Init(newcomers));
        Await(Stands<UIGacha>);
        The<UIGacha>().Tap("newGacha.button");
        Await(Stands<UIPopup_System>);
        The<UIPopup_System>().Tap("OkButton");
        // The animation must be over as well, because the state of the retry button is read right
        // after.
        GoOnUntil(static () => Stands<UIGachaResult>() && The<UIGachaResult>().IsAnimationEnd);
        var results = The<UIGachaResult>();
        Assert.Equal((10, false), (results.GetComponentsInChildren<UIGachaItem>().Count, results.retryButton.SceneObject.ActiveSelf));
        Assert.Equal(gems, ZorvAccount.Instance.GetCurrentCurrency(CurrencyTypes.Gem));

        GoOnUntil(static () => Stands<UIGacha>() && !UIManager.Instance.IsOpened<UIGachaResult>());
        Assert.Equal(newcomers, The<UIGacha>().SelectedGachaTab.Id);
        // The invitation is used up: its banner stays selected, but the button takes no more taps.
        Assert.False(The<UIGacha>().newGacha.button.isColliderEnabled);
    }

    [Fact]
    public void An_invitation_without_a_name_brings_whom_the_player_chooses()
    {
        const long ticket = 9204;
        GoHome(static call => call.Ledger.Give([new ParcelInfo(ParcelType.Item, ticket, 1)]));
        UIManager.Instance.OpenAsync<UIGacha>(static screen => screen.Init(7));
        Await(Stands<UIGacha>);
        // The space before the digit matters: a count of 11 would not pass.
        Assert.EndsWith(" 1", The<UIGacha>().Read("threeStarSelect.heldLabel"));
        The<UIGacha>().Tap("threeStarSelect.button");
        Await(Stands<UIPopup_GachaCharList>);
        world.Frames(10);
        // A new student of the second row, which is in sight too.
        var chosen = The<UIPopup_GachaCharList>().GetComponentsInChildren<UIAssistSetSlot>().Skip(5).First(static place =>
            place.slotInfo is { Character.UniqueId: var id } && !ZorvAccount.Instance.CharacterInventory.HasObjectWithSameUniqueId(id));
        // Noted before the tap, as the id is needed after the list has closed. The student wasn't
        // owned before, so finding the id later proves the gain.
        var student = chosen.slotInfo!.Character.UniqueId;
        chosen.Tap("button");
        Await(static () => The<UIPopup_GachaCharList>().Shows("confirmButton"));
        The<UIPopup_GachaCharList>().Tap("confirmButton");
        Await(Stands<UIPopup_GachaChar_Select>);
        The<UIPopup_GachaChar_Select>().Tap("confirmButton");
        GoOnUntil(Stands<UIRewardPopup>);
        Assert.True(ZorvAccount.Instance.CharacterInventory.HasObjectWithSameUniqueId(student));

        // UIGacha must be the topmost screen, since it also stays open below the others.
        GoOnUntil(static () => Stands<UIGacha>() && UIManager.Instance.OpenUIList[^1] is UIGacha);
        Assert.EndsWith(" 0", The<UIGacha>().Read("threeStarSelect.heldLabel"));
        // Without a ticket the same button must lead to a message instead of the list of students.
        The<UIGacha>().Tap("threeStarSelect.button");
        Await(Stands<UIPopup_System>);
        Assert.False(UIManager.Instance.IsOpened<UIPopup_GachaCharList>());
    }
}
