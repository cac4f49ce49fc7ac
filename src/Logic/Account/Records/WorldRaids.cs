/*
 * Plain data records for world raids, with little logic of their own. GroupId is the key that
 * recurs through most of them, and WorldRaidBossListInfoDB joins one world boss record with a list
 * of local ones. WorldRaidSnapshot gathers three lists as they stand when it is built. The two
 * subclasses of ContentsValueChangeDB are told apart by the ContentsChangeType each returns.
 */
namespace Zorv.Accounts;

public class WorldRaidLocalBossDB
{
    public long SeasonId { get; set; }
    public long GroupId { get; set; }
    public long UniqueId { get; set; }
    public bool IsScenario { get; set; }
    public bool IsCleardEver { get; set; }
    public long TacticMscSum { get; set; }
    public RaidBattleDB? RaidBattleDB { get; set; }

    /// <summary>
    /// A battle alone is not enough: while TacticMscSum is 0 this stays false, and it turns true
    /// once AccumulateClearTime has added, say, 1500.
    /// </summary>
    public bool IsContinue => RaidBattleDB != null && TacticMscSum != 0;

    public void AccumulateClearTime(long milliseconds) => TacticMscSum += milliseconds;

    /// <summary>
    /// The battle is cloned too, not shared. A property added to this class must be added here as
    /// well, or clones carry its default.
    /// </summary>
    public WorldRaidLocalBossDB Clone() => new()
    {
        SeasonId = SeasonId,
        GroupId = GroupId,
        UniqueId = UniqueId,
        IsScenario = IsScenario,
        IsCleardEver = IsCleardEver,
        TacticMscSum = TacticMscSum,
        RaidBattleDB = RaidBattleDB?.Clone(),
    };
}

public class WorldRaidWorldBossDB
{
    public long GroupId { get; set; }
    public long HP { get; set; }
    public long Participants { get; set; }
}

public class WorldRaidBossListInfoDB
{
    public long GroupId { get; set; }
    public WorldRaidWorldBossDB? WorldBossDB { get; set; }
    public List<WorldRaidLocalBossDB>? LocalBossDBs { get; set; }
}

public class WorldRaidClearHistoryDB
{
    public long SeasonId { get; set; }
    public long GroupId { get; set; }
    public DateTime RewardReceiveDate { get; set; }
}

public class WorldRaidSnapshot
{
    public WorldRaidSnapshot(IEnumerable<WorldRaidLocalBossDB>? worldRaidLocalBossDBs,
        IEnumerable<WorldRaidClearHistoryDB>? worldRaidClearHistoryDBs, IEnumerable<CampaignStageHistoryDB>? campaignStageHistoryDBs)
    {
        // ToList gives the snapshot lists of its own, but the records in them are the same
        // objects, so a later change to one shows here. Null stays null.
        WorldRaidLocalBossDBs = worldRaidLocalBossDBs?.ToList();
        WorldRaidClearHistoryDBs = worldRaidClearHistoryDBs?.ToList();
        CampaignStageHistoryDBs = campaignStageHistoryDBs?.ToList();
    }

    public List<WorldRaidLocalBossDB>? WorldRaidLocalBossDBs { get; set; }
    public List<WorldRaidClearHistoryDB>? WorldRaidClearHistoryDBs { get; set; }
    public List<CampaignStageHistoryDB>? CampaignStageHistoryDBs { get; set; }
}

public class WorldRaidBossGroup : ContentsValueChangeDB
{
    public WorldRaidBossGroup(long id, string bossSpawnTime, string eliminateTime)
    {
        GroupId = id;
        // A text that can't be parsed raises no error; the time becomes DateTime.MinValue.
        BossSpawnTime = TimeService.TryParse(bossSpawnTime, out var spawn) ? spawn : default;
        EliminateTime = TimeService.TryParse(eliminateTime, out var end) ? end : default;
    }

    public override ContentsChangeType ContentsChangeType => ContentsChangeType.WorldRaidBossGroupDate;
    public long GroupId { get; set; }
    public DateTime BossSpawnTime { get; set; }
    public DateTime EliminateTime { get; set; }
}

public class WorldRaidBossDamageRatio : ContentsValueChangeDB
{
    public override ContentsChangeType ContentsChangeType => ContentsChangeType.WorldRaidBossDamageRatio;
    public BasisPoint DamageRatio { get; set; }
}
