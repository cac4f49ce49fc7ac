/*
 * Opens the box tier-up popup over a prepared account and reads its labels, buttons and error
 * message. Both tests go through the private Open, which writes the box stack and the gold before
 * the popup is set up, so these two arguments decide what it offers.
 */
using Zorv.Engine.Testing;
using World = Zorv.Engine.Testing.World;

namespace Zorv.Game.Tests.Ui;

/// <summary>Three boxes and some gold make a larger one.</summary>
[Collection(World.Collection)]
public sealed class BoxTierUpTests(SampleWorld sample) : SampleScreenTest(sample)
{
    private const long Box = 3101;

    private UIGachaBoxTierUp Open(long boxes, long gold)
    {
        SampleAccount.Fill();
        ZorvAccount.Instance.ItemInventory.Sync([new ItemDB { ServerId = 1, UniqueId = Box, StackCount = boxes }], true);
        ZorvAccount.Instance.CurrencyInfo.DBCache!.CurrencyDict[CurrencyTypes.Gold] = gold;
        return Open<UIGachaBoxTierUp>(static popup => popup.Set(1));
    }

    [Fact]
    public void No_more_are_offered_than_the_boxes_suffice_for()
    {
        // One step takes three boxes and 1,000 gold. Seven boxes give 7 / 3 = 2 steps with one box
        // left over, while the gold would pay for fifty, so the boxes set the limit.
        var popup = Open(7, 50_000);
        Assert.Equal(("1", "1,000", false, true),
            (popup.CountLabel.Text, popup.CostLabel.Text, popup.MinusButton.IsActive, popup.PlusButton.IsActive));
        popup.OnClickMax();
        popup.OnClickPlus();
        Assert.Equal(("2", "2,000", true, false),
            (popup.CountLabel.Text, popup.CostLabel.Text, popup.MinusButton.IsActive, popup.MaxButton.IsActive));
    }

    /// <summary>
    /// Each case is one short: 999 gold against a cost of 1,000, then two boxes where three are
    /// needed.
    /// </summary>
    [Theory]
    [InlineData(3, 999, "물빛 동전")]
    [InlineData(2, 5000, "상자")]
    public void What_is_short_is_told(long boxes, long gold, string expected)
    {
        Open(boxes, gold).OnClickTierUp();
        Assert.True(World.Until(() => Manager.IsOpened<UIPopup_System>(), 5));
        Assert.Contains(expected, Manager.Get<UIPopup_System>()!.Read("MessageLabels[0]"), StringComparison.Ordinal);
    }
}
