/*
 * Trades boxes up through the interface as a player would, then compares the account and the bag
 * with what the trade must cost and give. Windows open asynchronously, so each tap follows a wait
 * for the window it belongs to.
 */
using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>From the bag to a larger box, made by the server.</summary>
[Collection(World.Collection)]
public sealed class BoxRoadTests : PlayerAtHome
{
    private const long Box = 3101, LargeBox = 3103;

    [Fact]
    public void Three_boxes_become_a_larger_one_and_leave_the_bag()
    {
        GoHome();
        var account = ZorvAccount.Instance;
        var gold = account.GetCurrentCurrency(CurrencyTypes.Gold);
        UIManager.Instance.OpenAsync<UINonEquipmentInventory>();
        Await(Stands<UINonEquipmentInventory>);
        var bag = The<UINonEquipmentInventory>();
        bag.OnClickItem(bag.ScrollView.SelectMany(static row => row.InventoryItems).First(static entry => entry?.UniqueId == Box)!);
        bag.Tap(nameof(bag.tierUpButton));
        Await(Stands<UIGachaBoxTierUp>);
        The<UIGachaBoxTierUp>().Tap(nameof(UIGachaBoxTierUp.TierUpButton));
        // Standing is not enough here: the continue button is tapped once the popup has also
        // stopped playing.
        Await(static () => Stands<UIRewardPopup>() && !The<UIRewardPopup>().IsPlaying);
        The<UIRewardPopup>().Tap("continueButton");
        // Nothing is left to go on with.
        Await(static () => !UIManager.Instance.IsOpened<UIGachaBoxTierUp>() && Stands<UINonEquipmentInventory>());
        // The gold was read before the bag was opened, so the tuple demands that exactly 1000 was
        // spent.
        Assert.Equal((0, 1, gold - 1000),
            (account.ItemInventory.GetCountSum(Box), account.ItemInventory.GetCountSum(LargeBox),
                account.GetCurrentCurrency(CurrencyTypes.Gold)));
        Assert.DoesNotContain(bag.ScrollView.SelectMany(static row => row.InventoryItems), static entry => entry?.UniqueId == Box);
    }
}
