/*
 * Sorts rewards in one pass into three maps from a parcel, as type and id, to the stages that give
 * it; the tag of the reward picks the map.
 */
namespace Zorv.Data;

/// <summary>Which stages give a parcel, by the occasion on which they give it.</summary>
internal static class StageRewardTooltips
{
    public static void Collect(IEnumerable<(RewardTag Tag, ParcelType Type, long Id, IEnumerable<long> Stages)> rewards,
        out Dictionary<(ParcelType, long), List<long>> defaultRewards, out Dictionary<(ParcelType, long), List<long>> threeStarRewards,
        out Dictionary<(ParcelType, long), List<long>> firstClearRewards)
    {
        defaultRewards = [];
        threeStarRewards = [];
        firstClearRewards = [];
        foreach (var (tag, type, id, stages) in rewards)
        {
            // Tags other than these two all count as default.
            var map = tag switch
            {
                RewardTag.FirstClear => firstClearRewards,
                RewardTag.ThreeStar => threeStarRewards,
                _ => defaultRewards,
            };
            if (!map.TryGetValue((type, id), out var list))
                map[(type, id)] = list = [];
            // Appended without a check for duplicates: stages 5, 6 and then 6 give 5, 6, 6.
            list.AddRange(stages);
        }
    }
}
