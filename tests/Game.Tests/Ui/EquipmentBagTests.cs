/*
 * Fills the account's storage with a chosen number of pieces, opens the equipment bag and checks
 * its rows, its selection and what it tells of the selected piece. The bag's list holds rows of up
 * to five entries, so Chosen looks through the rows for selected entries. Two further tests don't
 * fill the bag: one is led to it by the popup for a full storage, the other checks how values are
 * written.
 */
using Zorv.Engine.Testing;
using World = Zorv.Engine.Testing.World;

namespace Zorv.Game.Tests.Ui;

[Collection(World.Collection)]
public sealed class EquipmentBagTests(SampleWorld sample) : SampleScreenTest(sample)
{
    private const long Hat = 1000;

    /// <summary>The first kinds of the table in storage; one more hat is worn.</summary>
    private UIEquipmentInventory Open(int stored)
    {
        // The account is filled first and the pieces synced after it, so that the bag opens on
        // them. Server ids in storage begin at 10, clear of the worn hat's 1.
        SampleAccount.Fill();
        var pieces = DataManager.Need<EquipmentItemData>().Ids.Order().Take(stored)
            .Select(static (id, i) => new EquipmentDB { ServerId = 10 + i, UniqueId = id, Level = 1, StackCount = 12 })
            .Append(new EquipmentDB { ServerId = 1, UniqueId = Hat, Level = 5, BoundCharacterServerId = SampleAccount.FirstStudent });
        ZorvAccount.Instance.EquipmentInventory.Sync(pieces, true);
        return Open<UIEquipmentInventory>();
    }

    private static List<InventoryScrollItemInfo> Chosen(UIEquipmentInventory bag) =>
        [.. bag.ScrollView.SelectMany(static row => row.InventoryItems).OfType<InventoryScrollItemInfo>().Where(static entry => entry.IsSelect)];

    [Fact]
    public void Five_lie_side_by_side_and_one_is_told_of()
    {
        var bag = Open(11);
        // Eleven pieces make rows of 5, 5 and 1, where places without a piece are null and not
        // counted. The worn hat is synced too, but isn't listed.
        Assert.Equal([5, 5, 1], bag.ScrollView.Select(static row => row.InventoryItems.Count(static entry => entry != null)));
        var first = Assert.Single(Chosen(bag));
        Assert.Same(bag.ScrollView.Item(0)!.InventoryItems[0], first);

        World.Frames(5);
        var second = bag.ScrollView.Item(0)!.InventoryItems[1]!;
        bag.GetComponentsInChildren<UIInventoryItem>()[1].OnClick();
        Assert.Same(second, Assert.Single(Chosen(bag)));
        Assert.Equal((second.AssetObject!.Name, "x12", second.UniqueId),
            (bag.ItemInfo.NameText!.Text, bag.ItemInfo.AmountLabel!.Text, bag.shortcutButton.ParcelKey.Id));
        Assert.Equal([false, true, false], bag.GetComponentsInChildren<UIEquipmentCard>().Take(3).Select(static card => card.Selected));
    }

    [Fact]
    public void Without_anything_in_storage_it_says_so()
    {
        // The worn hat is still there, and must not keep the bag from being empty.
        var bag = Open(0);
        Assert.Empty(bag.ScrollView);
        Assert.Equal((true, true, false, false, false),
            (bag.ItemEmptyIndicator.ActiveSelf, bag.inventoryEmptyLabel!.ActiveSelf, bag.ItemInfo.SceneObject.ActiveSelf,
                bag.StatDisplay.ActiveSelf, bag.shortcutButton.SceneObject.ActiveSelf));
    }

    [Fact]
    public void What_found_no_room_leads_to_it()
    {
        SampleAccount.Fill();
        Open<UIPopup_InventoryFull>(static popup => popup.Initialize([new ParcelInfo(ParcelType.Equipment, Hat, 1)], null, null))
            .confirmButton.Tap();
        Assert.True(World.Until(() => Manager.IsOpened<UIEquipmentInventory>(), 5));
    }

    [Fact]
    public void Rates_are_told_in_percent()
    {
        // Rates come in ten-thousandths, so 1234 is 12.34% and 1000 is 10% without idle zeros,
        // while a base value is written as it is.
        Assert.Equal("12.34%", HeroStatTypeValueDisplay.TextOf(EquipmentOptionType.MaxHP_Coefficient, 1234));
        Assert.Equal("10%", HeroStatTypeValueDisplay.TextOf(EquipmentOptionType.AttackPower_Coefficient, 1000));
        Assert.Equal("57", HeroStatTypeValueDisplay.TextOf(EquipmentOptionType.MaxHP_Base, 57));
    }
}
