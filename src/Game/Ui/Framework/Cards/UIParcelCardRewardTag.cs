/*
 * Switches on the badge that matches a reward's tag, switches off the others, and ranks tags for
 * display. The Refresh that takes a parcel may first replace the tag with Event, then hands over
 * to the plain Refresh, which sets the badges. ShowChance has to be called after either of them,
 * because the plain Refresh hides the chance badge.
 */
namespace Zorv.Ui;

/// <summary>The badge that tells why a reward is given.</summary>
public sealed class UIParcelCardRewardTag : Behaviour
{
    /// <summary>Rewards of an earlier tag are shown first.</summary>
    public static readonly IReadOnlyList<RewardTag> Priority =
    [
        RewardTag.FirstClear, RewardTag.ThreeStar, RewardTag.StrategyObject, RewardTag.Event, RewardTag.ProductMonthly,
        RewardTag.ProductWeekly, RewardTag.ProductBiweekly, RewardTag.Rare,
        RewardTag.Default, RewardTag.EventBonus, RewardTag.TimeWeight, RewardTag.ConquestErosionPenalty,
    ];

    [Bind(Optional = true)] public SceneObject? firstClearRewardTag, strategyObjectRewardTag, threeStarRewardTag;
    [Bind(Optional = true)] public SceneObject? productMonthlyRewardTag, productWeeklyRewardTag, productBiweeklyRewardTag;
    [Bind(Optional = true)]
    public SceneObject? rareRewardTag, eventBonusRewardTag, timeWeightRewardTag, rewardPenaltyTag, gemBonusTag,
        gemPaidTag, chanceRewardTag;

    /// <summary>-1 for a tag that has no place.</summary>
    public static int GetPriority(RewardTag tag)
    {
        // The index is the rank: FirstClear gives 0, Event 3 and Default 8. GemBonus and GemPaid
        // aren't listed and give -1, which a plain ascending sort would put before FirstClear.
        for (var i = 0; i < Priority.Count; i++)
            if (Priority[i] == tag)
                return i;
        return -1;
    }

    /// <summary>Things that expire belong to an event, and that shows on them instead.</summary>
    public void Refresh(RewardTag rewardTag, ParcelType parcelType, long parcelId)
    {
        // Only these tags give way. FirstClear, for example, stays even on an item that expires.
        var isReplaced = rewardTag is RewardTag.Default or RewardTag.ProductMonthly or RewardTag.Rare or RewardTag.ProductWeekly
            or RewardTag.ProductBiweekly;
        // Only items found in the table with an expiry date are changed. A Rare item that expires
        // becomes Event, and as no badge below stands for Event, the tag badges all go off.
        Refresh(isReplaced && parcelType == ParcelType.Item && DataManager.Need<ItemData>()
            .TryGetValue(parcelId, out var item) && item.ExpirationDateTime != "" ? RewardTag.Event : rewardTag);
    }

    /// <summary>For what a victory may bring or not; a badge that tells more stays.</summary>
    public void ShowChance(RewardTag rewardTag) => chanceRewardTag?.SetActive(rewardTag == RewardTag.Default);

    public void Refresh(RewardTag rewardTag)
    {
        // Hidden on every refresh, so that a card used again doesn't keep the chance badge of its
        // last reward.
        chanceRewardTag?.SetActive(false);
        Show(firstClearRewardTag, RewardTag.FirstClear);
        Show(strategyObjectRewardTag, RewardTag.StrategyObject);
        Show(threeStarRewardTag, RewardTag.ThreeStar);
        Show(productMonthlyRewardTag, RewardTag.ProductMonthly);
        Show(productWeeklyRewardTag, RewardTag.ProductWeekly);
        Show(productBiweeklyRewardTag, RewardTag.ProductBiweekly);
        Show(rareRewardTag, RewardTag.Rare);
        Show(eventBonusRewardTag, RewardTag.EventBonus);
        Show(timeWeightRewardTag, RewardTag.TimeWeight);
        Show(rewardPenaltyTag, RewardTag.ConquestErosionPenalty);
        Show(gemBonusTag, RewardTag.GemBonus);
        Show(gemPaidTag, RewardTag.GemPaid);

        void Show(SceneObject? badge, RewardTag tag)
        {
            // A layout may lack some badges, and those are skipped. The others are set on or off
            // each time, so at most one of them is lit.
            if (badge != null)
                badge.SetActive(rewardTag == tag);
        }
    }
}
