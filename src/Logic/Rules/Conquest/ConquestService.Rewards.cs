namespace Zorv.Rules;

// What land costs and pays. The screens show what is computed here, and the server settles it.
public static partial class ConquestService
{
    public static RewardTag[] GetManageRewardTags() => [RewardTag.ConquestManageDefault, RewardTag.ConquestManageEvent];

    public static RewardTag[] GetBattleRewardTags(bool isFirstClear, bool isFirstThreeStar)
    {
        List<RewardTag> tags = [RewardTag.Default, RewardTag.Event];
        if (isFirstClear)
            tags.Add(RewardTag.FirstClear);
        if (isFirstThreeStar)
            tags.Add(RewardTag.ThreeStar);
        return [.. tags];
    }

    public static RewardTag GetUpgradeBaseRewardTag(long targetLevel) => targetLevel switch
    {
        2 => RewardTag.ConquestFootholdUpgrade2,
        3 => RewardTag.ConquestFootholdUpgrade3,
        _ => throw new ArgumentOutOfRangeException(nameof(targetLevel), $"tile level can not be upgrade to {targetLevel}"),
    };

    public static RewardTag GetCalculateRewardTag(long currentLevel, bool isEroded) => currentLevel switch
    {
        _ when isEroded => RewardTag.ConquestErosionPenalty,
        1 => RewardTag.ConquestCalculateDefault,
        2 => RewardTag.ConquestCalculateLevel2,
        3 => RewardTag.ConquestCalculateLevel3,
        _ => throw new ArgumentOutOfRangeException(nameof(currentLevel), $"tile level can not be {currentLevel}"),
    };

    public static IEnumerable<ConquestRewardExcel>? GetConquestRewardByTags(long rewardId, RewardTag[]? targetTags) =>
        rewardId != 0 && targetTags is { Length: > 0 }
        && DataManager.Need<ConquestData>().TryGetConquestRewardExcelList(rewardId, out var rows)
            ? rows.Where(row => targetTags.Contains(row.RewardTag)) : null;

    public static ParcelInfo ToParcel(ConquestRewardExcel row) =>
        new(row.RewardParcelType, row.RewardId, row.RewardAmount, (long)row.RewardProb);

    /// <summary>All that the land has earned; null when a table or a map lacks something, or when there is no land.</summary>
    public static List<ParcelInfo>? GetCalculateRewards(long eventContentId, IEnumerable<ConquestTile>? conquestTiles,
        IEnumerable<ConquestTileDB>? conquestTileDBs, IEnumerable<ConquestEventObjectDB>? eventObjectDBs)
    {
        if (!DataManager.Need<ConquestData>().TryGetConquestEventExcel(eventContentId, out var row))
            return null;
        var tiles = (conquestTiles ?? []).DistinctBy(static tile => tile.TileUniqueId).ToDictionary(static tile => tile.TileUniqueId);
        var eroded = row.UseErosion ? (eventObjectDBs ?? [])
            .Where(static record => record is { ObjectType: ConquestEventObjectType.Erosion, IsAlive: true })
            .Select(static record => record.TileUniqueId).ToList() : [];
        var rewards = new List<ParcelInfo>();
        foreach (var record in conquestTileDBs ?? [])
            if (!eroded.Contains(record.TileUniqueId))
            {
                var tag = GetCalculateRewardTag(record.Level, false);
                if (!tiles.TryGetValue(record.TileUniqueId, out var tile)
                    || (tile.ConquestTileExcel.ConquestRewardId > 0 && !Add(rewards, tile, tag)))
                    return null;
            }
        foreach (var id in eroded)
            if (!tiles.TryGetValue(id, out var tile) || !Add(rewards, tile, RewardTag.ConquestErosionPenalty))
                return null;
        return ParcelService.Summarize(rewards, true)?.FindAll(static reward => reward.MultipliedAmount > 0);
    }

    private static bool Add(List<ParcelInfo> rewards, ConquestTile tile, RewardTag tag)
    {
        if (GetConquestRewardByTags(tile.ConquestTileExcel.ConquestRewardId, [tag]) is not IEnumerable<ConquestRewardExcel> rows)
            return false;
        rewards.AddRange(rows.Where(static row => row.RewardProb == BasisPoint.Multiplier)
            .Select(static row => new ParcelInfo(row.RewardParcelType, row.RewardId, row.RewardAmount)));
        return true;
    }

    /// <summary>The place for what a single tile may add. So far none does.</summary>
    public static ParcelInfo ApplyCalculateBonusReward(ConquestTileDB? db, ConquestTile? tile, ParcelInfo rewardInfo) =>
        db != null && tile != null ? rewardInfo.Clone() : rewardInfo;

    // Prices.

    /// <summary>A team that comes upon an enemy by surprise also pays for the way, unless the tile is the player's.</summary>
    public static ParcelInfo EntryCost(ConquestTileDB? record, ConquestTile tile, ConquestUnitExcel unit, bool isManaged)
    {
        if (isManaged)
            return new(unit.ManageEchelonStageEnterCostType, unit.ManageEchelonStageEnterCostId, unit.ManageEchelonStageEnterCostAmount);
        var way = unit.EnemyType == ConquestEnemyType.UnexpectedEvent && record is not { TileState: not TileState.None }
            ? tile.ConquestTileExcel.ConquestCostAmount : 0;
        return new(unit.StageEnterCostType, unit.StageEnterCostId, unit.StageEnterCostAmount + way);
    }

    /// <summary>What raises a base from its level to the next; null when there is none.</summary>
    public static ParcelInfo? UpgradeCost(ConquestTileExcel tile, long level) => level switch
    {
        1 => new(tile.Upgrade2CostType, tile.Upgrade2CostId, tile.Upgrade2CostAmount),
        2 => new(tile.Upgrade3CostType, tile.Upgrade3CostId, tile.Upgrade3CostAmount),
        _ => null,
    };

    /// <summary>What students of the tile's schools add to one reward of an operation; null when it is less than one piece.</summary>
    public static ParcelInfo? GetManageBonus(ConquestGroupBonusExcelData? bonus, int studentCount, ParcelInfo reward)
    {
        var element = bonus?.BonusElements.FirstOrDefault(element => element.BonusParcelId == reward.Key.Id
            && element.BonusParcelType == reward.Key.Type);
        var (count, rate) = element?.GetMaxBonusWithStudentCount(studentCount) ?? default;
        var amount = (long)(rate.ToFloat() * reward.Amount);
        return count == 0 || amount < 1 ? null : new ParcelInfo(reward.Key, amount);
    }

    /// <summary>Which of a unit's goals a battle has met, star by star.</summary>
    public static List<bool> GetStars(ConquestUnitExcel unit, bool isWin, TimeSpan endTime, int heroCount, int aliveCount) =>
        [.. unit.GetStarGoalArray().Zip(unit.GetStarGoalAmountArray(),
            (goal, amount) => isWin && CampaignService.IsMet(goal, amount, isWin, endTime, heroCount, aliveCount))];
}
