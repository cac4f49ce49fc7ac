/*
 * Tests how UIService.AutoMaterialSelect spreads feed materials over a growing thing. Growing and
 * Book stand in for the game's assets and answer only what the choice asks: missing experience and
 * price on one side, stock and experience per unit on the other.
 */
using Zorv.Engine.Testing;

namespace Zorv.Game.Tests.Ui;

[Collection(World.Collection)]
public sealed class MaterialTests
{
    private sealed class Growing(long missing, long pricePerExp) : AssetObjectBase
    {
        public override long GetTotalExpBaseLevelToMaxLevel() => missing;
        public override long GetLevelUpCurrencyRequiredCost(long feedExp) => feedExp * pricePerExp;
    }

    private sealed class Book(long exp, long stock) : AssetObjectBase
    {
        public override long StackCount => stock;
        public override long LevelUpFeedExp => exp;
    }

    /// <summary>
    /// Stock reads as experience x count. For 1000 missing, one 500 and five 100 fit exactly, while
    /// units of 300 need four and waste 200. With a price of 1 per point, 1000 gold pays for two
    /// units of 500.
    /// </summary>
    [Theory]
    [InlineData(1000, "500x1 100x10", 9999, "1 5", "the rest is filled exactly")]
    [InlineData(1050, "500x3 100x0", 9999, "3 0", "one too many, for nothing smaller is there")]
    [InlineData(1000, "300x10", 9999, "4", "the last unit may waste some")]
    [InlineData(5000, "500x5", 1000, "2", "no more than the gold buys")]
    [InlineData(1000, "100x10 500x1", 9999, "1 5", "the largest go first")]
    public void Materials_are_chosen_with_little_waste(long missing, string stock, long gold, string expected, string why)
    {
        using var world = new World();
        var target = new Growing(missing, 1);
        var materials = stock.Split(' ').Select(text => text.Split('x')).Select(parts =>
        {
            var slot = new SceneObject("slot").AddComponent<UIExpendables>();
            slot.SetData(new Book(long.Parse(parts[0]), long.Parse(parts[1])), ParcelKeyPair.Empty, null);
            return slot;
        }).ToList();
        // The list comes back sorted with the largest first. That is why the last case, given as
        // 100 and then 500, still reads "1 5".
        UIService.AutoMaterialSelect(target, ref materials, gold);
        Assert.True(expected == string.Join(' ', materials.Select(slot => slot.InputCount)),
            $"{why}: {string.Join(' ', materials.Select(slot => slot.InputCount))}");
        Assert.False(UIService.IsOverInputMaterial(materials, target));
    }
}
