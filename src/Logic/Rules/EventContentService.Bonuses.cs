namespace Zorv.Rules;

/// <summary>Students of an event raise the coins that its stages pay.</summary>
public static partial class EventContentService
{
    /// <summary>
    /// By coin, in the order of the stage's rewards: how much more of it these students bring, and each debuff that the team took upon
    /// itself. The client shows the sum before the battle, the server pays it afterwards.
    /// </summary>
    public static Dictionary<long, BasisPoint> SumBonuses(EventContentStageInfo stage, IEnumerable<long> characterIds, int debuffs = 0)
    {
        var sums = new Dictionary<long, BasisPoint>();
        foreach (var (parcel, _) in CoinsOf(stage))
            sums.TryAdd(parcel.Key.Id, BasisPoint.Zero);
        if (sums.Count == 0 || Events is not EventContentData events)
            return sums;
        foreach (var id in characterIds)
            if (events.TryGetCharacterBonusExcel(stage.EventContentId, id, out var bonus))
                for (var i = 0; i < bonus.EventContentItemTypeLength; i++)
                    Add(bonus.EventContentItemType(i), bonus.BonusPercentage(i));
        if (debuffs > 0 && events.TryGetDebuffRewardExcel(stage.EventContentId, stage.UniqueId, out var ofDebuffs))
            Add(ofDebuffs.EventContentItemType, ofDebuffs.RewardPercentage * debuffs);
        return sums;

        void Add(EventContentItemType type, long share)
        {
            if (events.TryGetEventContentCurrencyItemExcel(stage.EventContentId, type, out var coin) && sums.ContainsKey(coin.ItemUniqueId))
                sums[coin.ItemUniqueId] += new BasisPoint(share);
        }
    }

    /// <summary>The handicaps among all that was taken on an event's map.</summary>
    public static List<long> FindDebuffs(CampaignMainStageSaveDB? save) =>
        [.. ((save as EventContentMainStageSaveDB)?.SelectedBuffDict ?? []).Values
            .Where(static id => Events?.TryGetBuffExcel(id, out var row) == true && !row.IsBuff)];

    /// <summary>Of the coins that she raises, the one of which the stage pays most, and by how much she raises it.</summary>
    public static (long Amount, long Share) BestBonusOf(EventContentStageInfo stage, long characterId)
    {
        (long Amount, long Share) best = default;
        if (Events is not EventContentData events || !events.TryGetCharacterBonusExcel(stage.EventContentId, characterId, out var bonus))
            return best;
        for (var i = 0; i < bonus.EventContentItemTypeLength; i++)
            if (events.TryGetEventContentCurrencyItemExcel(stage.EventContentId, bonus.EventContentItemType(i), out var coin))
                foreach (var (parcel, _) in CoinsOf(stage))
                    if (parcel.Key.Id == coin.ItemUniqueId && (parcel.Amount, bonus.BonusPercentage(i)).CompareTo(best) > 0)
                        best = (parcel.Amount, bonus.BonusPercentage(i));
        return best;
    }

    /// <summary>What they come to: parts of a coin aren't paid.</summary>
    public static List<ParcelInfo> GetBonusRewards(EventContentStageInfo stage, IEnumerable<long> characterIds, int debuffs = 0)
    {
        var sums = SumBonuses(stage, characterIds, debuffs);
        return [.. CoinsOf(stage).GroupBy(static coin => coin.Parcel.Key)
            .Select(coins => new ParcelInfo(coins.Key,
                coins.Sum(static coin => coin.Parcel.Amount) * sums[coins.Key.Id].RawValue / BasisPoint.Multiplier))
            .Where(static bonus => bonus.Amount > 0)];
    }

    private static IEnumerable<(ParcelInfo Parcel, RewardTag Tag)> CoinsOf(EventContentStageInfo stage) =>
        (stage.StageReward ?? []).Where(static reward => reward is { Tag: RewardTag.Event, Parcel.Key.Type: ParcelType.Item });
}
