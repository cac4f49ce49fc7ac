namespace Zorv.Network;

/// <summary>What a battle has given, by the reason for it.</summary>
internal static class RewardsByTag
{
    /// <summary>What was given for a reason of its own is taken out of the rest, which comes last. None of the lists is empty.</summary>
    public static Dictionary<RewardTag, List<ParcelInfo>> Of(List<ParcelInfo>? all,
        params (RewardTag Tag, List<ParcelInfo>? Parcels)[] reasons)
    {
        var rewards = new Dictionary<RewardTag, List<ParcelInfo>>();
        foreach (var (tag, parcels) in reasons)
        {
            if (parcels is not { Count: > 0 })
                continue;
            rewards[tag] = parcels;
            all = ParcelService.SubtractParcelInfos(all, parcels);
        }
        if (all is { Count: > 0 })
            rewards[RewardTag.Default] = [.. all];
        return rewards;
    }
}
