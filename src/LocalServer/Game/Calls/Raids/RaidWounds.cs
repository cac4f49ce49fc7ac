namespace Zorv.LocalServer;

/// <summary>What a battle takes from the bosses of a raid, of whom the next comes when one has fallen.</summary>
public static class RaidWounds
{
    /// <summary>Where the phase isn't kept, it follows from the boss's health.</summary>
    public static int FirstPhase(bool isPhaseKept) => isPhaseKept ? 0 : -1;

    /// <summary>
    /// At most what was left of each, by `left`, and of the next one only when he has fallen. `update` folds that into the battle's record.
    /// The damage knows nothing of what healed him: where it comes to more, the share of `healthOf` counts with which he stood at the end.
    /// </summary>
    public static long Take(RaidBattleDB battle, RaidBossResultCollection told, IReadOnlyList<long> left, Func<int, long> healthOf,
        bool isPhaseKept, Func<RaidBossResultCollection, bool> update)
    {
        var results = new RaidBossResultCollection();
        for (var index = battle.RaidBossIndex; index < left.Count && told.TryGet(index, out var result); index++)
        {
            var standing = healthOf(index) * new BasisPoint(Math.Clamp(result.EndHpRateRawValue, 0, BasisPoint.Multiplier));
            var dealt = Math.Clamp(Math.Min(result.GivenDamage, left[index] - standing), 0, left[index]);
            results.Add(new(index, dealt, Math.Clamp(result.GivenGroggyPoint, 0, int.MaxValue), result.AIPhase)
            {
                SubPartsHPs = result.SubPartsHPs
            });
            if (dealt < left[index])
                break;
        }
        if (!update(results))
            return 0;
        if (battle.CurrentBossHP == 0 && battle.RaidBossIndex + 1 < left.Count)
        {
            // The battle ended with his fall: the next one begins with the next boss.
            battle.CurrentBossHP = left[++battle.RaidBossIndex];
            battle.CurrentBossGroggy = 0;
            battle.CurrentBossAIPhase = FirstPhase(isPhaseKept);
        }
        return results.TotalDamage;
    }
}
