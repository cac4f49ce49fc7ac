namespace Zorv.Rules;

/// <summary>The gifts that enemies of a battle ground carry.</summary>
public static class GroundModuleService
{
    private static IEnumerable<FindGiftModuleData>? FindModules(long groundId) =>
        GroundModuleRepository.Instance.GetModuleData(DataManager.Need<GroundData>().Get(groundId)
            .StageFileName(0))?.OfType<FindGiftModuleData>();

    public static long GetTotalFindGiftEnemyCount(long groundId) => FindModules(groundId)?.Sum(static module => (long)module.MaxCount) ?? 0;

    /// <summary>By the gifts' name, how many of them the ground holds.</summary>
    public static Dictionary<string, long> GetFindGiftEnemyCounts(long groundId) =>
        (FindModules(groundId) ?? []).GroupBy(static module => module.UniqueId)
        .ToDictionary(static gifts => gifts.Key, static gifts => gifts.Sum(static module => (long)module.MaxCount));

    public static long GetTotalClearedEnemyCount(IEnumerable<FindGiftSummary> summaries)
    {
        ArgumentNullException.ThrowIfNull(summaries);
        return summaries.Sum(static gift => (long)gift.ClearCount);
    }

    /// <summary>By the name of the enemy, what she gives; null for a ground without such data.</summary>
    public static Dictionary<string, List<ParcelInfo>>? FindGroundModuleRewards(long stageId, ContentType contentType)
    {
        var found = new Dictionary<string, List<ParcelInfo>>();
        if (FindModules(StageService.GetGroundId(StageUnionType.FromStageUniqueId(contentType,
            stageId))) is not IEnumerable<FindGiftModuleData> modules)
            return null;
        foreach (var module in modules)
            if (DataManager.Need<GroundData>().TryGetModuleReward(module.UniqueId, out var rewards, displayedOnly: false))
                found[module.UniqueId] = rewards!.ConvertAll(static reward => reward.Parcel);
        return found;
    }
}
