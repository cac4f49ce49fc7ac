/*
 * Checks the growth rules against the sample tables: feeding experience, tier and rank recipes,
 * craft nodes, and the payment for them. A preview method is called first and its answer compared
 * with what the applying method then writes, so the two must not drift apart. The last test keeps
 * one set of stocks and one purse through 10,000 random requests, so that each round starts from
 * what earlier ones left. The tables live in static state: the constructor loads them for each
 * test, Dispose resets them, and the shared collection keeps such tests from running side by side.
 */
using Zorv.ContentBuilder;

namespace Zorv.Game.Tests.Rules;

/// <summary>The sample world, grown by the rules alone: what they preview is what they settle.</summary>
[Collection("Static game data")]
public sealed class SampleWorldGrowthTests : IDisposable
{
    /// <summary>
    /// Ids of rows in the sample tables. Ren's id is used for the character, for her weapon and for
    /// the recipe that crafts her.
    /// </summary>
    private const long Hat = 1000, Ren = 10001;

    private static readonly DateTime Noon = new(2024, 5, 8, 12, 0, 0);

    public SampleWorldGrowthTests() => SampleBattle.LoadTables();

    public void Dispose() => DataManager.Initialize();

    /// <summary>
    /// A purse with gold only. The last update and the moment of the snapshot are both Noon, so no
    /// time lies between them.
    /// </summary>
    private static CurrencySnapshot Purse(long gold) =>
        new(new AccountCurrencyDB
        {
            AccountLevel = 1,
            CurrencyDict = new() { [CurrencyTypes.Gold] = gold },
            UpdateTimeDict = new() { [CurrencyTypes.Gold] = Noon }
        }, Noon);

    [Fact]
    public void Everything_can_grow()
    {
        // A hat reaches level 10 and becomes one of tier 2.
        var hat = new EquipmentDB { ServerId = 1, UniqueId = Hat };
        // The exact amount is fed, so the hat lands on level 10 with 0 points over. The tier
        // recipe is asked for only after that, on the hat that has reached its last level.
        Assert.True(EquipmentDBService.TryGetRequierdExpCurToMaxLevel(hat, out var need));
        EquipmentDBService.ApplyExpFeed(hat, need);
        Assert.Equal((10, 0), (hat.Level, hat.Exp));
        Assert.True(EquipmentDBService.TryGetTierUpRecipe(hat, out var recipe));
        AssertAffordable(recipe.RecipeIngredientId);
        Assert.True(EquipmentDBService.TryGetNextTierEquipmentId(Hat, out var next) && DataManager.Need<EquipmentItemData>()
            .GetData(next).TierInit == 2);

        // A weapon stops one point short of the level after its star's last.
        var weapon = new WeaponDB { UniqueId = Ren };
        // Far more than the weapon can take. Unlike the hat, which was fed exactly, it keeps
        // experience at its last level: the requirement of that level minus one.
        WeaponDBService.ApplyExpFeed(weapon, 100_000_000);
        Assert.Equal(DataManager.Need<WeaponData>().GetMaxLevelByStarGrade(Ren, 1), weapon.Level);
        Assert.Equal(DataManager.Need<WeaponData>().GetRequiredExpToLevelUp(weapon.Level) - 1, weapon.Exp);

        Assert.True(CafeService.TryGetRankUpAndRecipeData(new CafeDB { CafeRank = 1 }, out recipe));
        AssertAffordable(recipe.RecipeIngredientId);

        // A student comes by her own pieces.
        Assert.True(DataManager.Need<RecipeData>().TryGetCraftData(Ren, out recipe));
        AssertAffordable(recipe.RecipeIngredientId);
        Assert.Equal(Ren, RecipeService.CreateCraftResultParcel(new PseudoRandom(1), recipe.ResultInfos)!.Single().Key.Id);
        // Both calls differ only in the first argument, and false must leave more pieces to
        // collect than true.
        Assert.True(CharacterDBService.CalcRemainDoviruCountForMaxGrade(false, Ren, 3,
            1) > CharacterDBService.CalcRemainDoviruCountForMaxGrade(true, Ren, 3, 1));
        Assert.True(GachaService.HasFragmentItemByDuplicationReward(Ren));
    }

    /// <summary>Exactly the price is enough, and one piece less is not.</summary>
    private static void AssertAffordable(long ingredientId)
    {
        // The recipe's own cost becomes the player's stock, so the first check runs at the exact
        // limit. Clones are taken because one stack is lowered below, which must not change the
        // cost itself. The recipe must ask for at least one item, or items[0] throws.
        var cost = RecipeService.CraftCost(ingredientId)!;
        var items = cost.ItemDBs.ConvertAll(item => item.Clone());
        Assert.True(RecipeService.CheckRecipeIngredient(ingredientId, Purse(cost.Currency.Gold), null, items, null));
        items[0].StackCount--;
        Assert.False(RecipeService.CheckRecipeIngredient(ingredientId, Purse(cost.Currency.Gold), null, items, null));
    }

    [Fact]
    public void Every_preview_is_what_is_written()
    {
        // The seed is fixed, so a failing amount comes up again on the next run.
        var random = new PseudoRandom(7);
        foreach (var row in DataManager.Need<EquipmentItemData>().EquipmentExcels.Where(row => row.Wear))
            for (var level = 1; level <= row.MaxLevel; level++)
            {
                var (piece, plus) = (new EquipmentDB { UniqueId = row.Id, Tier = (int)row.TierInit, Level = level }, random.Next(1, 5000));
                // The preview has to come before the feed, because ApplyExpFeed changes the level
                // and experience that the preview starts from.
                Assert.True(EquipmentDBService.TryGetCalcLevelAndExpAfterFeedExp(piece, plus, out var newLevel, out var newExp, out _));
                EquipmentDBService.ApplyExpFeed(piece, plus);
                Assert.Equal((newLevel, newExp), (piece.Level, piece.Exp));
            }
        for (var level = 1; level <= 60; level++)
        {
            var (ren, plus) = (new CharacterDB { UniqueId = Ren, Level = level }, random.Next(1, 100000));
            // When the preview refuses, nothing is fed and there is nothing to compare. The weapon
            // below is still checked at that level.
            if (CharacterDBService.TryGetLevelAndExpAfterFeed(ren, plus, 60, out var newLevel, out var newExp, out _))
            {
                CharacterDBService.ApplyExpFeed(ren, plus, 60);
                Assert.Equal((newLevel, newExp), (ren.Level, ren.Exp));
            }
            // Weapons are held at level 50, so rounds 51 to 60 repeat that level with other
            // amounts.
            var weapon = new WeaponDB { UniqueId = Ren, StarGrade = 3, Level = Math.Min(level, 50) };
            WeaponDBService.GetLevelAndExpAfterFeed(weapon, plus, out newLevel, out newExp, out _);
            WeaponDBService.ApplyExpFeed(weapon, plus);
            Assert.Equal((newLevel, newExp), (weapon.Level, weapon.Exp));
        }
    }

    [Fact]
    public void A_thousand_nodes_give_the_same_on_both_sides()
    {
        // The generators differ in seed but the chains must be equal, entry by entry. The outcome
        // may therefore depend on the seed stored in the node, and not on the state of the
        // generator passed in.
        Assert.Equal(Chain(new PseudoRandom(1)), Chain(new PseudoRandom(99)));

        static List<(long Node, long Result, ParcelInfo? Reward)> Chain(IPseudoRandomService random)
        {
            var (chain, given) = (new List<(long, long, ParcelInfo?)>(), 0);
            for (var seed = 0; seed < 1000; seed++)
            {
                // The tier cycles through 0, 1 and 2, and the leaf node made below is one tier
                // higher: seed 5 gives tier 2, then 3. GenerateLeafNodeIds must run first, since
                // it fills the LeafNodeIds read there.
                CraftNodeDB[] nodes = [new() { NodeId = 1, NodeTier = (CraftNodeTier)(seed % 3), NodeLevel = 1, NodeRandomSeed = seed }];
                CraftService.GenerateLeafNodeIds(nodes, random);
                var node = new CraftNodeDB
                {
                    NodeId = nodes[0].LeafNodeIds[0],
                    NodeTier = (CraftNodeTier)(seed % 3 + 1),
                    NodeRandomSeed = seed,
                    NodeRandomSequence = 5
                };
                node.MakeRewardParcelInfo(random);
                given += node.RewardParcelInfo?.Amount > 0 ? 1 : 0;
                chain.Add((node.NodeId, node.ResultId, node.RewardParcelInfo));
            }
            // Each of the 1000 nodes must give a positive amount; two chains of missing rewards
            // would otherwise count as equal.
            Assert.Equal(1000, given);
            return chain;
        }
    }

    [Fact]
    public void No_request_leaves_a_debt()
    {
        var random = new PseudoRandom(3);
        // Equipment takes server ids 1 to 30 and items 31 to 60. They must not overlap, because
        // both go into one dictionary by id. Some stocks are locked or bound to a character, to
        // give the rules something to refuse.
        var equipment = Enumerable.Range(1, 30).Select(id => new EquipmentDB
        {
            ServerId = id,
            UniqueId = 1000 * random.Next(1, 10) + random.Next(0, 4),
            StackCount = random.Next(1, 200),
            IsLocked = random.Next(5) == 0,
            BoundCharacterServerId = random.Next(5) == 0 ? 9 : 0,
        }).ToList();
        var items = Enumerable.Range(31, 30)
            .Select(id => new ItemDB
            {
                ServerId = id,
                UniqueId = new[] { 10, 11, 12, 13, 100, 103, 500 }[random.Next(7)],
                StackCount = random.Next(1, 200),
                IsLocked = random.Next(5) == 0
            }).ToList();
        // The dictionary holds the same objects as the two lists, so a count lowered in TrySettle
        // is what the services see in the next round.
        var stocks = equipment.Concat<ConsumableItemBaseDB>(items).ToDictionary(stock => stock.ServerId);
        var purse = Purse(5_000_000);
        var (accepted, refused) = (0, 0);
        for (var i = 0; i < 10_000; i++)
        {
            // Requests are bad on purpose: ids reach below 1 and above 60, where no stock exists,
            // and counts may be zero or negative. An id drawn twice keeps its last count.
            var request = new Dictionary<long, long>();
            for (var n = random.Next(1, 4); n > 0; n--)
                request[random.Next(-1, 64)] = random.Next(-3, 12);
            // Joining calls ToString on each stock, so a change is noticed only where that text
            // shows it.
            var before = (string.Join(' ', stocks.Values), purse.Gold);
            if (!TrySettle(i % 4, request))
            {
                refused++;
                Assert.Equal(before, (string.Join(' ', stocks.Values), purse.Gold));
                continue;
            }
            accepted++;
            Assert.True(purse.Gold >= 0 && stocks.Values.All(stock => stock.StackCount >= 0), string.Join(' ', request));
            Assert.True(request.All(pair => pair.Value > 0 && stocks.ContainsKey(pair.Key)), string.Join(' ', request));
        }
        // Guards against an empty success: if nearly everything were refused, or nearly everything
        // accepted, the checks in the loop would prove little.
        Assert.True(accepted > 200 && refused > 2000, $"{accepted} accepted, {refused} refused");

        // Settles a request in the order rules, price, affordability, payment. A guard that fails
        // falls through to default and refuses. Nothing may be deducted before the last refusal,
        // because the caller compares stocks and gold with their state before the call.
        bool TrySettle(int kind, Dictionary<long, long> request)
        {
            var price = 0L;
            switch (kind)
            {
                case 0 when EquipmentDBService.TryGetConsumeExpSumAndOtherInfo(equipment[0], equipment, request, out var gain, out _,
                    out _):
                    price = EquipmentDBService.LevelUpCurrencyRequired(gain);
                    break;
                case 1 when CharacterDBService.TryGetConsumeExpSumAndOtherInfo(request, out var gain, out _,
                    items).Item1 == WebAPIErrorCode.None:
                    price = CharacterDBService.LevelUpCurrencyRequired(gain);
                    break;
                case 2 when CraftService.CalcCraftNodeExp(CraftType.Craft, new ConsumeRequestDB(request), items, null, equipment) >= 0:
                    price = 1000;
                    break;
                case 3 when CraftService.ValidateAndCalcShiftingCraftCount(3, new ConsumeRequestDB(request), items, null, equipment,
                    out var copies):
                    price = 5000 * copies;
                    break;
                default:
                    return false;
            }
            var cost = new ParcelCost(new ParcelInfo(CurrencyTypes.Gold, price));
            if (!ParcelService.CanAffordCost(purse, equipment, items, null, cost, null, request, out _))
                return false;
            CurrencyService.GetCurrencyValuesAfterPayCost(purse.CurrencyValues, cost.Currency);
            foreach (var (id, count) in request)
                stocks[id].StackCount -= count;
            return true;
        }
    }
}
