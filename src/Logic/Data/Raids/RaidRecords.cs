/*
 * Holds the records that raid rows are turned into: stages, seasons, season rewards and ranking
 * rewards. The raid and the eliminate raid have separate row types, so public constructors take
 * the concrete row and pass it on through a shared interface, or the content type is handed in
 * beside the row. What differs between the modes is then set on top, such as the entry cost, the
 * open flag or the list of bosses. The properties can be set, but ContentType and the ids serve as
 * lookup keys once a record is stored and should then stay as they are.
 */
namespace Zorv.Data;

/// <summary>One boss at one difficulty, of the raid or the eliminate raid.</summary>
public class RaidStageInfo
{
    /// <summary>
    /// Set only for the eliminate raid and null for raid stages. GetEnterCost reads it just in the
    /// eliminate branch, which holds as long as ContentType keeps its constructed value.
    /// </summary>
    private readonly ParcelCost? _enterCost;

    /// <summary>
    /// The raid passes its rows through the shared constructor and then marks every stage as open,
    /// while the eliminate raid reads that from its row.
    /// </summary>
    public RaidStageInfo(RaidStageExcel excel, IEnumerable<RaidStageRewardExcel>? stageRewards)
        : this(ContentType.Raid, excel, stageRewards?.Select(row => (IRaidStageRewardExcel)row)) =>
        IsOpen = true;

    public RaidStageInfo(EliminateRaidStageExcel excel, IEnumerable<EliminateRaidStageRewardExcel>? stageRewards)
        : this(ContentType.EliminateRaid, excel, stageRewards?.Select(row => (IRaidStageRewardExcel)row))
    {
        // Has to come after the shared constructor, which copies the row's own value and would
        // otherwise win.
        DifficultyOpenCondition = true;
        IsOpen = excel.IsOpen;
        BossSpinePath = excel.BossSpinePath;
        // The type None means a free stage: the cost is then an empty ParcelCost, and the row's id
        // and amount are ignored.
        _enterCost = excel.RaidEnterCostType == ParcelType.None ? new ParcelCost()
            : new ParcelCost(new ParcelInfo(excel.RaidEnterCostType, excel.RaidEnterCostId, excel.RaidEnterCostAmount));
    }

    /// <summary>
    /// Copies what both modes have in common. IsOpen, BossSpinePath and _enterCost are left for the
    /// public constructors.
    /// </summary>
    private RaidStageInfo(ContentType contentType, IRaidStageExcel row, IEnumerable<IRaidStageRewardExcel>? stageRewards)
    {
        ContentType = contentType;
        Id = row.Id;
        UseBossIndex = row.UseBossIndex;
        UseBossAIPhaseSync = row.UseBossAIPhaseSync;
        RaidBossGroup = row.RaidBossGroup;
        PortraitPath = row.PortraitPath;
        BGPath = row.BGPath;
        RaidCharacterId = row.RaidCharacterId;
        BossCharacterIds = row.GetBossCharacterIdArray();
        Difficulty = row.Difficulty;
        DifficultyOpenCondition = row.DifficultyOpenCondition;
        MaxPlayerCount = row.MaxPlayerCount;
        RaidRoomLifeTime = row.RaidRoomLifeTime;
        BattleDuration = row.BattleDuration;
        GroundId = row.GroundId;
        EnterTimeLine = row.EnterTimeLine;
        TacticEnvironment = row.TacticEnvironment;
        DefaultClearScore = row.DefaultClearScore;
        MaximumScore = row.MaximumScore;
        PerSecondMinusScore = row.PerSecondMinusScore;
        HPPercentScore = row.HPPercentScore;
        MinimumAcquisitionScore = row.MinimumAcquisitionScore;
        MaximumAcquisitionScore = row.MaximumAcquisitionScore;
        RaidRewardGroupId = row.RaidRewardGroupId;
        BattleReadyTimelinePath = row.GetBattleReadyTimelinePathArray();
        BattleReadyTimelinePhaseStart = row.GetBattleReadyTimelinePhaseStartArray();
        BattleReadyTimelinePhaseEnd = row.GetBattleReadyTimelinePhaseEndArray();
        VictoryTimelinePath = row.VictoryTimelinePath;
        PhaseChangeTimelinePath = row.PhaseChangeTimelinePath;
        TimeLinePhase = row.TimeLinePhase;
        EnterScenarioKey = row.EnterScenarioKey;
        ClearScenarioKey = row.ClearScenarioKey;
        InitSupplyCount = row.InitSupplyCount;
        BossBGInfoKey = row.BossBGInfoKey;
        // No reward rows, or null, leave both lists empty. The lists exist already, since property
        // initializers run before the constructor body.
        foreach (var reward in stageRewards ?? [])
        {
            var parcel = new ParcelInfo(reward.ClearStageRewardParcelType, reward.ClearStageRewardParcelUniqueID,
                reward.ClearStageRewardAmount, reward.ClearStageRewardProb);
            // Every reward is given, but a hidden one is left out of what is displayed. Three
            // rewards with one hidden make three entries here and two in DisplayReward.
            ClearStageReward.Add(parcel);
            if (!reward.IsClearStageRewardHideInfo)
                DisplayReward.Add(parcel);
        }
    }

    /// <summary>
    /// Together with Id it forms the key in RaidData, and it also picks the branch in GetEnterCost.
    /// </summary>
    public ContentType ContentType { get; set; }
    public long Id { get; set; }
    public bool UseBossIndex { get; set; }
    public bool UseBossAIPhaseSync { get; set; }
    /// <summary>
    /// Stages with the same group and content type are one boss at several difficulties, which is
    /// how RaidData finds the highest of them.
    /// </summary>
    public string RaidBossGroup { get; set; }
    public string PortraitPath { get; set; }
    public string BGPath { get; set; }
    public long RaidCharacterId { get; set; }
    /// <summary>
    /// The length gives the boss count, and the last boss index is one less.
    /// </summary>
    public long[] BossCharacterIds { get; set; }
    public Difficulty Difficulty { get; set; }
    /// <summary>
    /// Taken from the row for the raid, and true for each eliminate raid stage.
    /// </summary>
    public bool DifficultyOpenCondition { get; set; }
    public long MaxPlayerCount { get; set; }
    public int RaidRoomLifeTime { get; set; }
    public long BattleDuration { get; set; }
    /// <summary>
    /// Boss health is computed from this and BossCharacterIds once and then cached by stage, so a
    /// later change to either has no effect on it.
    /// </summary>
    public long GroundId { get; set; }
    public string EnterTimeLine { get; set; }
    public TacticEnvironment TacticEnvironment { get; set; }
    public long DefaultClearScore { get; set; }
    public long MaximumScore { get; set; }
    public long PerSecondMinusScore { get; set; }
    public long HPPercentScore { get; set; }
    public long MinimumAcquisitionScore { get; set; }
    public long MaximumAcquisitionScore { get; set; }
    public long RaidRewardGroupId { get; set; }
    public string[] BattleReadyTimelinePath { get; set; }
    public int[] BattleReadyTimelinePhaseStart { get; set; }
    public int[] BattleReadyTimelinePhaseEnd { get; set; }
    public string VictoryTimelinePath { get; set; }
    public string PhaseChangeTimelinePath { get; set; }
    public long TimeLinePhase { get; set; }
    public uint EnterScenarioKey { get; set; }
    public uint ClearScenarioKey { get; set; }
    public int InitSupplyCount { get; set; }
    public uint BossBGInfoKey { get; set; }
    public List<ParcelInfo> ClearStageReward { get; set; } = [];
    /// <summary>
    /// The part of ClearStageReward that may be shown to players.
    /// </summary>
    public List<ParcelInfo> DisplayReward { get; set; } = [];
    public bool IsOpen { get; set; }
    /// <summary>
    /// Filled only for the eliminate raid; empty for raid stages.
    /// </summary>
    public string BossSpinePath { get; set; } = "";

    /// <summary>Every stage of the raid takes the same ticket; those of the eliminate raid have their own price.</summary>
    public ParcelCost GetEnterCost() => ContentType switch
    {
        ContentType.EliminateRaid => _enterCost!,
        ContentType.Raid => new ParcelCost(new ParcelInfo(ConstData.CommonData.RaidEnterCostType, ConstData.CommonData.RaidEnterCostId,
            ConstData.CommonData.RaidTicketCost)),
        _ => throw new NotSupportedException($"Unexpected content type {ContentType}"),
    };
}

/// <summary>
/// A season of the raid, and the base for the eliminate raid's seasons.
/// </summary>
public class RaidSeasonInfo
{
    public RaidSeasonInfo(RaidSeasonManageExcel excel) : this((IRaidSeasonManageExcel)excel, excel.GetOpenRaidBossGroupArray())
    {
    }

    /// <summary>
    /// The boss groups come as a separate argument because the raid row has an array of them, while
    /// the eliminate row has three single columns.
    /// </summary>
    protected RaidSeasonInfo(IRaidSeasonManageExcel row, string[] openRaidBossGroup)
    {
        Id = row.SeasonId;
        SeasonDisplay = row.SeasonDisplay;
        OpenRaidBossGroup = openRaidBossGroup;
        SeasonStart = RowValues.Date(row.SeasonStartData, DateTime.MinValue);
        SeasonEnd = RowValues.Date(row.SeasonEndData, DateTime.MinValue);
        SettlementEndDate = RowValues.Date(row.SettlementEndDate, DateTime.MinValue);
        RankingRewardGroupId = row.RankingRewardGroupId;
        MaxSeasonRewardGauage = row.MaxSeasonRewardGauage;
        // Two parallel lists become one dictionary: reward ids 11 and 12 with gauges 100 and 300
        // give 11 to 100 and 12 to 300. The gauge list sets the count, so the id list must be as
        // long, and a reward id that occurs twice makes Add throw.
        for (var i = 0; i < row.StackedSeasonRewardGaugeLength; i++)
            SeasonRewardDamageTable.Add(row.SeasonRewardId(i), row.StackedSeasonRewardGauge(i));
    }

    /// <summary>
    /// Overridden by the eliminate season, so that code holding only the base type still gets the
    /// right key.
    /// </summary>
    public virtual ContentType ContentType => ContentType.Raid;
    public long Id { get; set; }

    /// <summary>The season's number for players.</summary>
    public long SeasonDisplay { get; set; }
    public DateTime SeasonStart { get; set; }
    public DateTime SeasonEnd { get; set; }
    public DateTime SettlementEndDate { get; set; }
    /// <summary>
    /// For the eliminate raid the position counts: GetEchelonType maps index 0 to the first
    /// echelon, 1 to the second, and everything else, a boss not found included, to the third.
    /// </summary>
    public string[] OpenRaidBossGroup { get; set; }
    /// <summary>
    /// Leads, together with ContentType, to the list of ranking rewards for this season.
    /// </summary>
    public long RankingRewardGroupId { get; set; }
    public long MaxSeasonRewardGauage { get; set; }

    /// <summary>Season rewards, and the gauge at which each is given.</summary>
    public Dictionary<long, long> SeasonRewardDamageTable { get; set; } = [];

    /// <summary>
    /// For a season from day 1 to 8 that settles until day 10, day 5 is Open, day 9 Settlement and
    /// day 11 Close; a time before the start is Close as well. Open is tested first, so it wins if
    /// both spans accept the same moment.
    /// </summary>
    public RaidSeasonType GetSeasonType(DateTime serverTime) =>
        TimeService.Between(serverTime, SeasonStart, SeasonEnd) ? RaidSeasonType.Open
        : TimeService.Between(serverTime, SeasonEnd, SettlementEndDate) ? RaidSeasonType.Settlement
        : RaidSeasonType.Close;
}

/// <summary>
/// The three columns are passed on in fixed order, because the position of a boss decides its
/// echelon.
/// </summary>
public class EliminateRaidSeasonInfo(EliminateRaidSeasonManageExcel excel)
    : RaidSeasonInfo(excel, [excel.OpenRaidBossGroup01, excel.OpenRaidBossGroup02, excel.OpenRaidBossGroup03])
{
    public override ContentType ContentType => ContentType.EliminateRaid;
    public string LobbyScreenBGPath { get; set; } = excel.LobbyScreenBGPath;
    public string LobbyTableBGPath { get; set; } = excel.LobbyTableBGPath;
}

/// <summary>
/// The content type is handed in, since both modes' rows come through the same interface and don't
/// tell it.
/// </summary>
public class RaidSeasonRewardInfo(ContentType contentType, IRaidStageSeasonRewardExcel row)
{
    public ContentType ContentType { get; set; } = contentType;
    public long Id { get; set; } = row.SeasonRewardId;
    /// <summary>
    /// Type, id and amount are read by index from parallel columns, and the length of the type
    /// column sets the count.
    /// </summary>
    public List<ParcelInfo> Reward { get; set; } = RowValues.Parcels(row.SeasonRewardParcelTypeLength, row.SeasonRewardParcelType,
        row.SeasonRewardParcelUniqueId, row.SeasonRewardAmount);
}

/// <summary>What a rank earns, counted from the top or in parts of all players.</summary>
public class RaidRankingRewardInfo(ContentType contentType, IRaidRankingRewardExcel row)
{
    public ContentType ContentType { get; set; } = contentType;
    public long Id { get; set; } = row.Id;
    public long GroupId { get; set; } = row.RankingRewardGroupId;
    public long RankStart { get; set; } = row.RankStart;
    /// <summary>
    /// Zero means that this entry sets no limit by absolute rank. The lookup tests only the ends,
    /// never RankStart, and so depends on the order of the entries.
    /// </summary>
    public long RankEnd { get; set; } = row.RankEnd;
    public long PercentRankStart { get; set; } = row.PercentRankStart;
    /// <summary>
    /// Zero means no limit by percentage. An entry fits when either end is reached, and the largest
    /// value in a group marks the default reward.
    /// </summary>
    public long PercentRankEnd { get; set; } = row.PercentRankEnd;
    /// <summary>
    /// Compared with the tier kept in a player's season history, to find what that past season
    /// earned.
    /// </summary>
    public int Tier { get; set; } = row.Tier;
    public List<ParcelInfo> Rewards { get; set; } = RowValues.Parcels(row.RewardParcelTypeLength, row.RewardParcelType,
        row.RewardParcelUniqueId, row.RewardParcelAmount);
}
