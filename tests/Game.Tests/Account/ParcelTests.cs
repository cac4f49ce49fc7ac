/*
 * Checks how parcels, currency values, wallets and costs behave as plain values: rounding, printed
 * text, equality, merging and JSON round trips. Tests that need table rows go through two helpers,
 * where Snapshot turns stored currencies into a wallet and Cost builds a ParcelCost. Both write
 * rows into the in-memory tables and load them before building their object, since loaded tables
 * are static state and not passed along. The tables are disposed after each test, so no rows are
 * meant to reach the next one.
 */
using Zorv.Game.Tests.Data;

namespace Zorv.Game.Tests.Accounts;

/// <summary>
/// xUnit doesn't run tests of one collection in parallel, so classes that load different rows into
/// the static tables can't disturb each other as long as they carry this same name.
/// </summary>
[Collection("Static game data")]
public sealed class ParcelTests : IDisposable
{
    private readonly TablesInMemory tables = new();

    public void Dispose() => tables.Dispose();

    /// <summary>
    /// A multiplier of 10000 stands for one. 3 at 15000 is 4.5 and becomes 4, while -3 gives -4.5
    /// and becomes -4, which rounding down would have made -5.
    /// </summary>
    [Theory]
    [InlineData(3, 15000, 4)]
    [InlineData(-3, 15000, -4)]
    [InlineData(1, 5000, 0)]
    [InlineData(7, 10000, 7)]
    public void Multiplied_amounts_are_cut_toward_zero(long amount, long multiplier, long expected) =>
        Assert.Equal(expected, new ParcelInfo(ParcelType.Item, 1, amount) { Multiplier = new BasisPoint(multiplier) }.MultipliedAmount);

    [Fact]
    public void Parcels_tell_what_they_are()
    {
        Assert.Equal("Type[None] ID[0] Amount[0] Prob[0.00%]", new ParcelInfo().ToString());
        Assert.Equal("Type[Item] ID[2001] Amount[3] Prob[50.00%]", new ParcelInfo(ParcelType.Item, 2001, 3, 5000).ToString());
        Assert.Equal("ParcelInfos :Type[CharacterExp] ID[10005] Amount[500] / ", new CharacterExpTransaction(10005, 500).ToString());
        Assert.Equal("Parcel AccountExp. [Amount:120]", new AccountExpTransaction(120).ToString());
    }

    [Fact]
    public void A_missing_multiplier_reads_as_one_and_a_missing_chance_as_none()
    {
        // A null source leaves the multiplier at zero, so 5 counts as 0. After the round trip the
        // same 5 counts in full, because a text without a multiplier is read as one, while the
        // chance stays zero.
        var nothing = new ParcelInfo((ParcelInfo?)null) { Amount = 5 };
        Assert.Equal(0, nothing.MultipliedAmount);
        var read = JsonService.DeserializePlainObject<ParcelInfo>(JsonService.SerializePlainObject(nothing))!;
        Assert.Equal((5, BasisPoint.Zero), (read.MultipliedAmount, read.Probability));
    }

    [Fact]
    public void Gems_are_one_total()
    {
        var value = new CurrencyValue(new Dictionary<CurrencyTypes, long> { [CurrencyTypes.GemPaid] = 10, [CurrencyTypes.GemBonus] = 5 });
        Assert.Equal((15, 15), (value.Gem, value.GetValue(CurrencyTypes.Gem)));
        // Gem is an entry of its own beside the paid and bonus ones and adds to the total: 10 + 5
        // + 1 = 16. Max is refused as a key, so it reads 0 and three entries remain.
        value.SetValue(CurrencyTypes.Gem, 1);
        value.SetValue(CurrencyTypes.Max, 9);
        Assert.Equal((16, 0, 3), (value.Gem, value.GetValue(CurrencyTypes.Max), value.Values.Count));
    }

    [Fact]
    public void Eliminate_tickets_and_zeros_make_no_difference()
    {
        var (one, other) = (new CurrencyValue(), new CurrencyValue());
        // Neither the ticket nor the zero may enter the comparison or the hash code; if the two
        // disagreed, equal values would get lost in hashed collections.
        one.SetValue(CurrencyTypes.EliminateTicketB, 4);
        one.SetValue(CurrencyTypes.Gold, 0);
        Assert.True(one == other && one.GetHashCode() == other.GetHashCode());
        other.SetValue(CurrencyTypes.MasterCoin, 1);
        Assert.True(one != other);
    }

    [Fact]
    public void Transactions_add_invert_and_travel()
    {
        var cost = new CurrencyTransaction(CurrencyTypes.Gold, 100);
        Assert.Equal("Parcel Currency. [CurrencyValues:((CurrencyType:Gold,Value:100))]", cost.ToString());
        Assert.True((cost + cost.Inverse).IsEmpty && cost.Inverse.Inverse == cost);
        // Subtracting from an empty transaction goes below zero, so a transaction can hold a debt.
        Assert.Equal(-5, (new CurrencyTransaction() - new CurrencyTransaction(CurrencyTypes.Gold, 5)).Gold);

        var text = JsonService.SerializePlainObject(cost);
        Assert.Contains("""{"Values":{"Gold":100}""", text);
        Assert.Equal(cost, JsonService.DeserializePlainObject<CurrencyTransaction>(text));
    }

    private CurrencySnapshot Snapshot(params (CurrencyTypes Type, long Amount)[] amounts)
    {
        // The single level row must match the AccountLevel of 1 set below. Naming a currency twice
        // in the arguments makes ToDictionary throw.
        tables.With("AccountLevel", new { Level = 1L, APAutoChargeMax = 100L })
            .With("AcademyTicket", new { LocationRankSum = 0L, ScheduleTicktetMax = 3L });
        tables.Load<AccountExpInfoData>();
        tables.Load<AcademyData>();
        tables.Load<CurrencyData>();
        var stored = new AccountCurrencyDB
        {
            AccountLevel = 1,
            CurrencyDict = amounts.ToDictionary(pair => pair.Type, pair => pair.Amount)
        };
        return stored.CreateSnapshot(new DateTime(2024, 3, 11));
    }

    [Fact]
    public void Costs_are_paid_from_the_gem_total()
    {
        var wallet = Snapshot((CurrencyTypes.GemPaid, 100), (CurrencyTypes.GemBonus, 50), (CurrencyTypes.Gold, 7));
        Assert.True(wallet.CanAffordCost(null));
        Assert.True(wallet.CanAffordCost(new(CurrencyTypes.Gem, 150)));
        Assert.False(wallet.CanAffordCost(new(CurrencyTypes.Gem, 151)));
        // 120 paid gems are affordable with only 100 of them, because the 50 bonus gems count too.
        // Gold has no such partner and fails at 8 against 7.
        Assert.True(wallet.CanAffordCost(new(CurrencyTypes.GemPaid, 120)));
        Assert.False(wallet.CanAffordCost(new(CurrencyTypes.Gold, 8)));
        Assert.False(wallet.CanAffordCost(new(CurrencyTypes.EliminateTicketA, 1)));

        wallet.Clone().SetValue(CurrencyTypes.Gold, 0);
        // The wallet's Gem property stays at paid plus bonus, 150, whereas GetValue also counts
        // the separate Gem entry and gives 155. The gold of 7 shows that the clone above had its
        // own values.
        wallet.SetValue(CurrencyTypes.Gem, 5);
        Assert.Equal((7, 150, 155), (wallet.Gold, wallet.Gem, wallet.GetValue(CurrencyTypes.Gem)));
    }

    [Fact]
    public void What_is_rewarded_at_once_may_be_negative_but_gems_may_not()
    {
        ParcelInfo[] gold = [new(CurrencyTypes.Gold, 50), new(CurrencyTypes.GemPaid, 50)];
        // A debt in gold is an error unless gold is among the parcels rewarded at the same time.
        // The same list names paid gems too, yet that excuses no gem debt, and when both kinds are
        // negative the paid one is reported. Eliminate tickets are not checked.
        Assert.Equal(WebAPIErrorCode.AccountCurrencyCannotAffordCost, Snapshot((CurrencyTypes.Gold, -10)).CheckNegativeAsset(null));
        Assert.Equal(WebAPIErrorCode.None, Snapshot((CurrencyTypes.Gold, -10)).CheckNegativeAsset(gold));
        Assert.Equal(WebAPIErrorCode.AccountGemPaidCannotAffordCost, Snapshot((CurrencyTypes.GemBonus, -1), (CurrencyTypes.GemPaid, -1))
            .CheckNegativeAsset(gold));
        Assert.Equal(WebAPIErrorCode.AccountGemBonusCannotAffordCost, Snapshot((CurrencyTypes.GemBonus, -1)).CheckNegativeAsset(gold));
        Assert.Equal(WebAPIErrorCode.None, Snapshot((CurrencyTypes.EliminateTicketC, -5)).CheckNegativeAsset(null));
    }

    private ParcelCost Cost(ConsumeCondition condition, params ParcelInfo[] entries)
    {
        // Callers build their entries before this body runs, so in a test's first call a
        // ParcelInfo is made without these rows; they are in place by the time the ParcelCost is
        // constructed.
        tables.With("Currency", new { ID = 1L, CurrencyType = "Gold" });
        tables.Load<CurrencyData>();
        tables.Load<ItemData>();
        return new ParcelCost(entries, condition);
    }

    [Fact]
    public void A_cost_merges_its_entries_and_splits_them_by_kind()
    {
        // The two gold entries become one of 150. The list keeps the raw item amount of 3, but the
        // item record to be consumed carries the multiplied 3 * 2 = 6. Currency is left out of the
        // consumable records, and a cost that demands everything can't be split into alternatives.
        var cost = Cost(ConsumeCondition.And, new(CurrencyTypes.Gold, 100),
            new(ParcelType.Item, 7, 3) { Multiplier = BasisPoint.FromLong(2) }, new(ParcelType.Equipment, 8, 1));
        cost.Add(new ParcelInfo(CurrencyTypes.Gold, 50));
        Assert.Equal([150, 3, 1], cost.ParcelInfos.Select(info => info.Amount));
        Assert.Equal((150, 6, 1), (cost.Currency.Gold, cost.ItemDBs.Single().StackCount, cost.EquipmentDBs.Single().StackCount));
        Assert.True(cost is { HasItem: true, HasCurrency: true });
        Assert.Equal(["ItemDB", "EquipmentDB"], cost.ConsumableItemBaseDBs.Select(record => record.GetType().Name));
        Assert.Throws<InvalidOperationException>(cost.GetSubCost);

        // The factor applies to the raw amounts and the old multiplier is not carried over: the
        // item gives 3 * 3 = 9, not 18.
        var tripled = new ParcelCost(cost.ParcelInfos, 3);
        Assert.Equal([(450, 450), (9, 9), (3, 3)], tripled.ParcelInfos.Select(info => (info.Amount, info.MultipliedAmount)));

        var read = JsonService.DeserializePlainObject<ParcelCost>(JsonService.SerializePlainObject(cost))!;
        Assert.True(read == cost && read.Currency == cost.Currency);
    }

    /// <summary>
    /// Two entries of the same item would merge into one of 6, but the second has a chance of 5000,
    /// or 50%, and so must stay separate.
    /// </summary>
    [Fact]
    public void An_uncertain_entry_keeps_a_cost_from_merging() =>
        Assert.Equal(2, Cost(ConsumeCondition.And, new(ParcelType.Item, 7, 3), new(ParcelType.Item, 7, 3, 5000)).ParcelInfos.Count);

    [Fact]
    public void The_condition_of_a_cost_matters_from_three_entries_on()
    {
        ParcelInfo[] entries = [new(ParcelType.Item, 7, 3), new(ParcelType.Item, 8, 1), new(CurrencyTypes.Gold, 5)];
        // With two entries neither the condition nor the order makes a difference. Splitting an Or
        // cost yields one cost per entry, in the order of the entries.
        Assert.True(Cost(ConsumeCondition.And, entries[..2]) == Cost(ConsumeCondition.Or, [entries[1], entries[0]]));
        Assert.True(Cost(ConsumeCondition.And, entries) != Cost(ConsumeCondition.Or, entries));
        var parts = Cost(ConsumeCondition.Or, entries).GetSubCost();
        Assert.Equal([ParcelType.Item, ParcelType.Item, ParcelType.Currency], parts.Select(part => part.ParcelInfos.Single().Key.Type));
    }
}
