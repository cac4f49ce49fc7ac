/*
 * Carries the extra results of arena, raid, week dungeon and skipped battles. Most types are plain
 * data; RaidSummary also copies a boss fight's figures out of the running battle, and its totals
 * are computed from those results on each read, so they are not serialized.
 */
using Newtonsoft.Json;

namespace Zorv.Battles;

// What single modes add to a battle's record.

/// <summary>-1 stands for what the setting does not tell.</summary>
public sealed class ArenaSummary
{
    public long ArenaMapId { get; set; }
    public long EnemyAccountId { get; set; }
    public long EnemyAccountLevel { get; set; }
}

public sealed class RaidSummary(long raidSeasonId)
{
    public long RaidSeasonId { get; set; } = raidSeasonId;

    /// <summary>One for each boss fought.</summary>
    [OmitEmpty]
    public RaidBossResultCollection RaidBossResults { get; } = [];

    [JsonIgnore]
    public long GivenDamage => RaidBossResults.TotalDamage;

    [JsonIgnore]
    public long TotalGroggyCount => RaidBossResults.TotalGroggyCount;

    [JsonIgnore]
    public int RaidBossIndex => RaidBossResults.LastIndex;

    /// <summary>
    /// A null battle writes nothing. The part hit points are copied into a new list, so later
    /// changes in the battle don't reach the record, and an empty list becomes null.
    /// </summary>
    public void WriteBossResult(SingleRaidBattle? battle)
    {
        if (battle != null)
            Write(battle, battle.RaidBossAIPhase, battle.SubPartsHPs is { Count: > 0 } parts ? [.. parts] : null);
    }

    /// <summary>
    /// This kind of battle passes no AI phase and no part hit points, so -1 and null stand in their
    /// place.
    /// </summary>
    public void WriteBossResult(MultiRaidBattle? battle)
    {
        if (battle != null)
            Write(battle, -1, null);
    }

    /// <summary>
    /// Both overloads end here, so the figures common to them are read in one place, as they stand
    /// at the moment of the call.
    /// </summary>
    private void Write(RaidBattle battle, long aiPhase, List<long>? subPartsHPs) => RaidBossResults.Upsert(
        new RaidBossResult(battle.RaidBossIndex, battle.CurrentBossPlayerDamage, battle.CurrentBossPlayerGroggy, aiPhase)
        {
            EndHpRateRawValue = battle.RaidBossHPRate,
            GroggyRateRawValue = battle.GroggyProgressRate.RawValue,
            GroggyCount = battle.GroggyCount,
            SubPartsHPs = subPartsHPs!,
        });
}

public sealed class WeekDungeonSummary
{
    public WeekDungeonType DungeonType { get; set; }

    /// <summary>One for each ended hunt, none until the first.</summary>
    public List<FindGiftSummary>? FindGifts { get; set; }

    /// <summary>
    /// Gives 0 while FindGifts is null; hunts with 2 and 3 clears give 5.
    /// </summary>
    [JsonIgnore]
    public int TotalFindGiftClearCount => FindGifts?.Sum(gift => gift.ClearCount) ?? 0;
}

public sealed class FindGiftSummary(string uniqueName, int clearCount)
{
    public string UniqueName { get; set; } = uniqueName;
    public int ClearCount { get; set; } = clearCount;
}

/// <summary>Sent in place of a battle's record when the battle was skipped.</summary>
public sealed class TacticSkipSummary
{
    public long StageId { get; set; }
    public long Group01HexaUnitId { get; set; }
    public long Group02HexaUnitId { get; set; }
}
