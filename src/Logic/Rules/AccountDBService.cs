/*
 * Calculates the account's experience, level and the action points that new levels bring, from the
 * level table and the common constants. It changes no records; callers store the results.
 */
namespace Zorv.Rules;

/// <summary>The account's own level.</summary>
public static class AccountDBService
{
    public static ParcelInfo GetAccountExpGainAmount(long costActionPoint) =>
        new(ParcelType.AccountExp, 0, costActionPoint * ConstData.CommonData.AccountExpRatio);

    /// <summary>At the highest level experience stops just below the next one; what is beyond overflows.</summary>
    public static (int Level, long Exp, long Overflow) CalcLevelAndExpAfterFeedExp(int accountLevel, long accountExp, long plusExp)
    {
        var level = accountLevel;
        var exp = accountExp + plusExp;
        var levels = DataManager.Need<AccountExpInfoData>();
        // Each row holds what its level needs to reach the next. Hitting it exactly gives the next
        // level with 0.
        while (exp >= 1 && level < ConstData.CommonData.AccountMaxLevel)
        {
            if (!levels.TryGetValue(level, out var row))
                return (level, 0, 0);
            if (exp < row.Exp)
                return (level, exp, 0);
            exp -= row.Exp;
            level++;
        }
        if (exp < 1)
            return (level, 0, 0);
        if (!levels.TryGetValue(level, out var last))
            throw new DataException($"Unable to find level data {level}");
        // With 100 in the last row and 150 left, 99 stay and 51 overflow.
        var cap = Math.Max(0, last.Exp - 1);
        return (level, Math.Min(cap, exp), Math.Max(0, exp - cap));
    }

    /// <summary>Each level that is reached fills the action points once more.</summary>
    public static bool TryGetLevelUpAPRewards(int beforeLevel, int afterLevel, out CurrencyTransaction rewards)
    {
        var points = 0L;
        // Starts above the old level: from 3 to 5 the rows 4 and 5 are added. A missing row adds
        // 0.
        for (var level = beforeLevel + 1; level <= afterLevel; level++)
            points += DataManager.Get<AccountExpInfoData>()?.TryGetValue(level, out var row) == true ? row.APAutoChargeMax : 0;
        rewards = points == 0 ? new() : new(CurrencyTypes.ActionPoint, points);
        return !rewards.IsEmpty;
    }
}
