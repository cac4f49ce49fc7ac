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
        pieces.Remove([.. pieces.All.Select(static piece => piece.ServerId)]);
        MessagingSystem.Instance.TriggerMessage(new CharacterWeaponExpGrowthResponseMessage());
        Assert.True(World.Until(() => !popup.levelupDot.ActiveSelf, 1));
    }
}
