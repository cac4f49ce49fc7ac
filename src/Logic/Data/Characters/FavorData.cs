/*
 * Works out how favour grows and what each level of it gives to a character. Level rows hold the
 * experience needed per curve, and reward rows are turned into FavorLevelReward objects, found by
 * character and then by level. Levelup spends experience along the character's curve up to the
 * maximum that CharacterData allows for the star grade, so it needs that data to be loaded as
 * well. The stat methods only read the rewards and don't depend on Levelup.
 */
namespace Zorv.Data;

/// <summary>What a character gives on reaching one favour level.</summary>
public class FavorLevelReward
{
    public FavorLevelReward()
    {
    }

    public FavorLevelReward(FavorLevelRewardExcel row)
    {
        CharacterId = row.CharacterId;
        FavorLevel = row.FavorLevel;
        // Type and value are read from the same position i, so the two columns must run in
        // parallel. A position of type None is an unused slot and adds nothing.
        for (var i = 0; i < row.StatTypeLength; i++)
            if (row.StatType(i) != EquipmentOptionType.None)
                AddedStats.Add((row.StatType(i), row.StatValue(i)));
        // Type, id and amount again share one position, and slots of type None are skipped.
        for (var i = 0; i < row.RewardParcelTypeLength; i++)
            if (row.RewardParcelType(i) != ParcelType.None)
                RewardParcels.Add(new ParcelInfo(row.RewardParcelType(i), row.RewardParcelId(i), row.RewardAmount(i)));
    }

    public long CharacterId { get; set; }
    public long FavorLevel { get; set; }
    public List<(EquipmentOptionType Type, long Value)> AddedStats { get; set; } = [];
    public List<ParcelInfo> RewardParcels { get; set; } = [];
}

public class FavorData : DataBase
{
    /// <summary>
    /// The outer key is the character, the inner one the favour level.
    /// </summary>
    private Dictionary<long, Dictionary<long, FavorLevelReward>> rewardTable = [];

    public Dictionary<long, FavorLevelExcel> LevelTable { get; set; } = [];

    protected override void LoadAllTablesFromAsset()
    {
        LoadTableFromAsset<FavorLevelExcelTable>();
        LoadTableFromAsset<FavorLevelRewardExcelTable>();
    }

    protected override void LoadDataFromTables()
    {
        LevelTable = DataManager.GetTable<FavorLevelExcelTable>().Rows().ToDictionary(row => row.Level);
        // Rewards are grouped by character first and then keyed by level within each group, which
        // is the order in which FindLevelReward looks them up.
        rewardTable = DataManager.GetTable<FavorLevelRewardExcelTable>().Rows().Select(row => new FavorLevelReward(row))
            .ListsBy(reward => reward.CharacterId)
            .ToDictionary(group => group.Key, group => group.Value.LastBy(reward => reward.FavorLevel));
    }

    public bool TryGetFavorLevelExcel(long level, out FavorLevelExcel row) => LevelTable.TryGetValue(level, out row);

    public bool HasLevelExcel(long favorLevel) => LevelTable.ContainsKey(favorLevel);

    /// <summary>-1 when there is no such level or curve.</summary>
    public long GetRequiredExpToLevelup(long favorLevel, int expType) =>
        expType > 0 && LevelTable.TryGetValue(favorLevel, out var row) && row.ExpTypeLength >= expType ? row.ExpType(expType - 1) : -1;

    public bool TryGetLevelReward(long characterId, long favorLevel, out FavorLevelReward? reward)
    {
        reward = FindLevelReward(characterId, favorLevel);
        return reward != null;
    }

    /// <summary>
    /// Null both for a character without rewards and for a level at which the character gets none.
    /// </summary>
    public FavorLevelReward? FindLevelReward(long characterId, long favorLevel) =>
        rewardTable.GetValueOrDefault(characterId)?.GetValueOrDefault(favorLevel);

    /// <summary>
    /// True as soon as a reward row exists for exactly this rank, even if that row gives parcels
    /// and no stats.
    /// </summary>
    public bool HasCharacterFavorStat(long characterId, long favorRank) => FindLevelReward(characterId, favorRank) != null;

    /// <summary>The sum of what all levels up to the rank add; null when that is nothing.</summary>
    public Dictionary<EquipmentOptionType, long>? GetCharacterFavorStat(long characterId, long favorRank)
    {
        // The dictionary is created with the first stat found, which keeps null for a sum of
        // nothing. If levels 2 and 5 add 10 and 20 to the same stat, rank 4 gives 10 and rank 5
        // gives 30.
        Dictionary<EquipmentOptionType, long>? sums = null;
        foreach (var reward in rewardTable.GetValueOrDefault(characterId)?.Values.Where(reward => reward.FavorLevel <= favorRank) ?? [])
            foreach (var (type, value) in reward.AddedStats)
                (sums ??= [])[type] = sums.GetValueOrDefault(type) + value;
        return sums;
    }

    /// <summary>
    /// Without CharacterData the result is false and the maximum 0, so callers need no check of
    /// their own.
    /// </summary>
    public static bool TryGetMaxFavorLevel(long characterId, long starGrade, out long maxFavorLevel)
    {
        maxFavorLevel = 0;
        return DataManager.Get<CharacterData>()?.TryGetMaxFavorLevel(characterId, (int)starGrade, out maxFavorLevel) ?? false;
    }

    /// <summary>
    /// CharacterData must be available here; without it the call throws, where TryGetMaxFavorLevel
    /// returns false.
    /// </summary>
    public static long GetMaxFavorLevelByCharacterStarGrade(long characterId, long starGrade) =>
        DataManager.Get<CharacterData>()!.GetMaxFavorLevel(characterId, (int)starGrade);

    /// <summary>What is left over at the highest level is lost.</summary>
    public bool Levelup(long characterId, long characterStartGrade, long currentLevel, long currentExp, long feedExp, out long finalLevel,
        out long finalExp)
    {
        // These are the results when nothing is left to spend. A failure further down leaves
        // finalExp at 0, so the out values count only when the method returns true.
        finalLevel = currentLevel;
        finalExp = 0;
        if (DataManager.Get<CharacterData>() is not CharacterData characters || !characters.TryGetCharacterData(characterId, out var row)
            || !TryGetMaxFavorLevel(characterId, characterStartGrade, out var maximum))
            return false;
        // Pays for one level per round. If level 1 needs 100 and level 2 needs 150, 30 held plus
        // 120 fed makes 150: level 2 is reached and the remaining 50 become finalExp. A sum that
        // is used up exactly ends the loop with 0.
        for (var exp = currentExp + feedExp; exp > 0;)
        {
            var required = GetRequiredExpToLevelup(finalLevel, row.FavorLevelupType);
            // No row or no curve for this level. It is tested before the maximum, so the highest
            // level needs a row too, or feeding a character at that level fails.
            if (required == -1)
                return false;
            // Returning without setting finalExp is what drops the surplus at the highest level.
            if (finalLevel >= maximum)
                return true;
            if (exp < required)
            {
                finalExp = exp;
                return true;
            }
            finalLevel++;
            exp -= required;
        }
        return true;
    }

    public override bool ValidateExcel()
    {
        // One level row is enough for the check, as it shows which curves have a value. Each
        // released student must point to a curve that isn't 0 there; with no level rows at all,
        // each of them is logged.
        var first = LevelTable.Values.FirstOrDefault();
        foreach (var row in DataManager.Get<CharacterData>()?.GetStudentsData().Where(row => row.ProductionStep == ProductionStep.Release)
            ?? [])
            if (first.IsEmpty || RowIndexes.At(first.ExpType, first.ExpTypeLength, row.FavorLevelupType) == 0)
                DataValidator.WriteErrorLog($"Character Excel {row.Id} FavorLevelupType is Empty or FavorLevel Excel ExpType is Empty");
        return true;
    }
}
