using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>From the banner to the results, with a server that settles the draw.</summary>
[Collection(World.Collection)]
public sealed class RecruitRoadTests : PlayerAtHome
{
    private const int PickUp = 2;
    private const long Point = 9001;

    private void GoOnUntil(Func<bool> condition)
    {
        for (var i = 0; i < 300 && !condition(); i++)
        {
            world.Until(static () => UIManager.CanInputLayer.CanInput, 20);
            if (condition())
                return;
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
        Assert.Equal((gems - price, 10),
            (account.GetCurrentCurrency(CurrencyTypes.Gem), account.ItemInventory.FindItem(Point)!.StackCount));
        GoOnUntil(static () => Stands<UIGacha>() && !UIManager.Instance.IsOpened<UIGachaResult>());

        var kept = Ask<CharacterListResponse>(new CharacterListRequest(), account.AccountInfo.SessionKey).CharacterDBs!;
        Assert.Equal(kept.Select(static student => student.UniqueId).Order(),
            account.CharacterInventory.All.Select(static student => student.UniqueId).Order());
        // Too little is left to pay another draw with.
        The<UIGacha>().Tap("tenGacha.button");
        Await(Stands<UIPopup_System>);
        Assert.False(UIManager.Instance.IsOpened<UIGachaDirecting>());
    }
}
