/*
 * Checks the weapon growth popup against a filled sample account: when a tab's dot goes out, and
 * which star places are shown. SampleAccount.Fill has to come before Open, since the popup takes
 * its state from the account.
 */
using World = Zorv.Engine.Testing.World;

namespace Zorv.Game.Tests.Ui;

[Collection(World.Collection)]
public sealed class WeaponGrowthTests(SampleWorld sample) : SampleScreenTest(sample)
{
    [Fact]
    public void A_tab_calls_no_longer_once_its_last_parts_are_used_up()
    {
        SampleAccount.Fill();
        var popup = Open<UIPopup_WeaponGrowth>(static popup => popup.Sample());
        Assert.True(popup.levelupDot!.ActiveSelf);
        var pieces = ZorvAccount.Instance.EquipmentInventory;
        // The ids are gathered into a collection of their own first, so nothing is still reading
        // the inventory while Remove changes it.
        pieces.Remove([.. pieces.All.Select(static piece => piece.ServerId)]);
        MessagingSystem.Instance.TriggerMessage(new CharacterWeaponExpGrowthResponseMessage());
        Assert.True(World.Until(() => !popup.levelupDot.ActiveSelf, 1));
    }

    [Fact]
    public void No_place_is_kept_for_a_star_that_does_not_exist()
    {
        SampleAccount.Fill();
        var popup = Open<UIPopup_WeaponGrowth>(static popup => popup.Sample());
        popup.tabController.SetTab(UIPopup_WeaponGrowth.TRANSCENDENCE);
        var panel = popup.transcendenceGrowth;
        Assert.Equal([true, true, true, true, false], panel.curStarPlaces.Select(static place => place.ActiveSelf));
        Assert.Equal([true, true, true, true, false], panel.nextStarPlaces.Select(static place => place.ActiveSelf));
    }
}
