/*
 * Holds the results that belong to particular battle modes, mostly as plain data to be serialized.
 * RaidSummary does more: WriteBossResult turns the state of a running raid battle into a
 * RaidBossResult and upserts it into RaidBossResults, from which its totals are computed on
 * demand.
 */
using Newtonsoft.Json;

namespace Zorv.Battles;

public class ArenaSummary
{
    public long ArenaMapId;
    public long EnemyAccountId;
    public long EnemyAccountLevel;
}

public class RaidSummary(long raidSeasonId, RaidBossResultCollection? raidBossResults)
{
    public long RaidSeasonId { get; set; } = raidSeasonId;
    [OmitEmpty] public RaidBossResultCollection? RaidBossResults { get; set; } = raidBossResults;

    [JsonIgnore] public long GivenDamage => RaidBossResults?.TotalDamage ?? 0;
    [JsonIgnore] public long TotalGroggyCount => RaidBossResults?.TotalGroggyCount ?? 0;
    /// <summary>
    /// -1 when there is no result collection, since 0 could be a real index.
    /// </summary>
    [JsonIgnore] public int RaidBossIndex => RaidBossResults?.LastIndex ?? -1;

    public void WriteBossResult(SingleRaidBattle? battle)
    {
        if (battle == null)
            return;
        // Without a collection the result is dropped; none is created here, so one must be
        // supplied for results to be kept.
        RaidBossResults?.Upsert(new RaidBossResult(battle.RaidBossIndex, battle.CurrentBossPlayerDamage, battle.CurrentBossPlayerGroggy, battle.RaidBossAIPhase)
        {
            EndHpRateRawValue = battle.RaidBossHPRate,
            GroggyRateRawValue = battle.GroggyProgressRate,
            GroggyCount = battle.GroggyCount,
            SubPartsHPs = battle.SubPartsHPs.IsNullOrEmpty() ? null : [.. battle.SubPartsHPs],
        });
    }

    public void WriteBossResult(MultiRaidBattle? battle)
    {
        if (battle == null)
            return;
        // A multi raid passes -1 where the single raid passes the boss's AI phase, and leaves
        // SubPartsHPs unset.
        RaidBossResults?.Upsert(new RaidBossResult(battle.RaidBossIndex, battle.CurrentBossPlayerDamage, battle.CurrentBossPlayerGroggy, -1)
        {
            EndHpRateRawValue = battle.RaidBossHPRate,
            GroggyRateRawValue = battle.GroggyProgressRate,
            GroggyCount = battle.GroggyCount,
        });
    }
}

public class WeekDungeonSummary
{
    public WeekDungeonType DungeonType;
    public List<FindGiftSummary>? FindGifts;

    /// <summary>
    /// Adds up the clears of all entries, so 2 and 3 give 5; without a list it is 0.
    /// </summary>
    [JsonIgnore] public int TotalFindGiftClearCount => FindGifts?.Sum(gift => gift.ClearCount) ?? 0;
}

public class FindGiftSummary(string uniqueName, int clearCount)
{
    public string UniqueName { get; set; } = uniqueName;
    public int ClearCount { get; set; } = clearCount;
}

/// What the server needs to settle a hex-map battle that the player skips.
public class TacticSkipSummary
{
    public long StageId;
    public long Group01HexaUnitId;
    public long Group02HexaUnitId;
}
