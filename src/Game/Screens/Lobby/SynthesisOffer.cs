namespace Zorv.Screens;

/// <summary>A player with far too many plain things is offered something better for them.</summary>
public static class SynthesisOffer
{
    private static List<AutoSynthInfo> Rules => SortingService.GetSortedAutoSynthItems(DataManager.Need<ItemData>().AutoSynthInfos, true);

    /// <summary>In the order in which the server settles them: what one rule makes counts for the next.</summary>
    public static List<ParcelExchangeData> Find()
    {
        var made = new Dictionary<ParcelKeyPair, long>();
        var offers = new List<ParcelExchangeData>();
        foreach (var rule in Rules)
        {
            var key = rule.RequireParcel.Key;
            var owned = CountOwned(key);
            if (owned < 1)
                continue;
            var held = owned + made.GetValueOrDefault(key);
            var size = Math.Max(1, rule.RequireParcel.Amount);
            // Whole batches, rounded up as far as the stock goes.
            var times = Math.Min(held / size, (held - rule.SynthEndAmount + size - 1) / size);
            if (held < rule.SynthStartAmount || times < 1)
                continue;
            var result = ResultOf(rule, times);
            made[result.Key] = made.GetValueOrDefault(result.Key) + result.Amount;
            offers.Add(new(new(key, times * size), result, new(key, held)));
        }
        return offers;
    }

    private static long CountOwned(ParcelKeyPair key) => key.Type switch
    {
        ParcelType.Item => ZorvAccount.Instance.ItemInventory.FindItem(key.Id)?.StackCount ?? 0,
        ParcelType.Equipment => ZorvAccount.Instance.EquipmentInventory.FindEquipment(key.Id, false)?.StackCount ?? 0,
        _ => 0,
    };

    private static ParcelInfo ResultOf(AutoSynthInfo rule, long times) =>
        new(rule.ResultParcel.Key, times * Math.Max(1, rule.ResultParcel.Amount));

    /// <summary>What the server has done, when that is something else than what was offered; else null.</summary>
    public static List<ParcelExchangeData>? FindDifference(List<ParcelExchangeData> offers, ParcelResultDB? answer)
    {
        var after = (answer?.ItemDBs?.Values.Select(static item => new ParcelInfo(ParcelType.Item, item.UniqueId, item.StackCount)) ?? [])
            .Concat(answer?.EquipmentDBs?.Values.Select(static piece =>
                new ParcelInfo(ParcelType.Equipment, piece.UniqueId, piece.StackCount)) ?? []);
        var done = new List<ParcelExchangeData>();
        var isSame = true;
        foreach (var left in after)
        {
            if (offers.Find(offer => offer.ToExchange.Key == left.Key) is not { Original: ParcelInfo before } offer
                || Rules.Find(rule => rule.RequireParcel.Key == left.Key) is not AutoSynthInfo rule)
                continue;
            var used = before.Amount - left.Amount;
            var size = Math.Max(1, rule.RequireParcel.Amount);
            done.Add(new(new(left.Key, used), ResultOf(rule, (used + size - 1) / size)));
            isSame &= offer.ToExchange.Amount == used;
        }
        return isSame ? null : done;
    }
}
