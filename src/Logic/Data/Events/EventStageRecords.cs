/*
 * Turns rows of the event tables into objects for an event's stages, its rewards for collected
 * items and its buff groups. The constructors read their rows once and resolve what a row alone
 * can't give: a stage takes its opening time from the season, and a buff group looks up its ids in
 * a dictionary of buff rows. The caller therefore has to have the season, the stage's reward rows
 * and the buffs ready first.
 */
using System.Globalization;

namespace Zorv.Data;

/// <summary>A stage of an event. It opens some days after the event does, and has star goals of its own.</summary>
public class EventContentStageInfo : CampaignStageInfo
{
    /// <summary>
    /// The rewards are used as they come, with no check against the row's reward id, so the caller
    /// must pass only those of this stage. The season serves just for the opening time.
    /// </summary>
    public EventContentStageInfo(EventContentSeasonInfo season, EventContentStageExcel row,
        IEnumerable<EventContentStageRewardExcel> rewards)
    {
        EventContentId = row.EventContentId;
        UniqueId = row.Id;
        DevName = row.Name;
        StageDifficulty = row.StageDifficulty;
        StageDisplay = row.StageDisplay;
        // Whole numbers are padded to two digits, so "3" becomes "03" and "12" stays. Text that
        // doesn't parse, such as "A1", is kept as it is, and null stays null until GetStageNumber
        // turns it into "".
        StageNumber = int.TryParse(row.StageNumber, NumberStyles.Integer, CultureInfo.InvariantCulture, out var number)
            ? number.ToString("00", CultureInfo.InvariantCulture) : row.StageNumber;
        PrevStageId = row.PrevStageId;
        OpenEventPoint = row.OpenEventPoint;
        OpenConditionScenarioId = row.OpenConditionScenarioId;
        // Counted from the season's opening: 0 with it, 1 at the next daily refresh.
        OpenDate = row.OpenDate is not 0 and var day
            ? TimeService.GetNextRefreshDate(season.OpenTime).AddDays(season.OpenTime == DateTime.MinValue ? 0 : day - 1) : season.OpenTime;
        InstantClear = row.InstantClear;
        BuffContentId = row.BuffContentId;
        ChallengeDisplay = row.ChallengeDisplay;
        IsDefeatBattle = row.IsDefeatBattle;
        // Goal and amount are parallel columns read by the same index. Add throws if a row names
        // the same goal type twice.
        for (var i = 0; i < row.StarGoalLength; i++)
            StarGoals.Add(row.StarGoal(i), row.StarGoalAmount(i));
        StrategyMap = row.StrategyMap;
        BackgroundBG = row.StrategyMapBG;
        StrategyEnvironment = row.StrategyEnvironment;
        StageTopography = row.StageTopography;
        MaxTurn = row.MaxTurn;
        MaxEchelonCount = row.StageEnterEchelonCount;
        RecommandLevel = row.RecommandLevel;
        ContentType = row.ContentType;
        GroundId = row.GroundID;
        BattleDuration = row.BattleDuration;
        BGMId = row.BGMId;
        FixedEchelonId = row.FixedEchelonId;
        EnterScenarioID = row.GetEnterScenarioGroupIdArray();
        ClearScenarioID = row.GetClearScenarioGroupIdArray();
        StageEnterCostAmount = row.StageEnterCostAmount;
        EnterParcelInfo = new ParcelInfo(row.StageEnterCostType, row.StageEnterCostId, row.StageEnterCostAmount);
        SetCommonLimits();
        // Has to follow SetCommonLimits, so that null is the final value for a stage without a
        // cost type, whatever that call leaves here. EnterParcelInfo still exists for such a
        // stage, with the type None.
        if (row.StageEnterCostType == ParcelType.None)
            EnterCost = null;
        // The limit comes from the shared event constants and not from the row, so it is the same
        // for all stages built here.
        PlayTimeLimit = TimeSpan.FromSeconds(ConstData.EventData.EventStrategyPlayTimeLimitInSeconds);
        StarConditionTurnCount = row.StarConditionTurnCount;
        StarConditionSTacticRackCount = row.StarConditionTacticRankSCount;
        RewardUniqueId = row.EventContentStageRewardId;
        SetRewards(rewards.Select(reward =>
            (reward.RewardParcelType, reward.RewardId, (long)reward.RewardAmount, (long)reward.RewardProb, reward.RewardTag,
                reward.IsDisplayed)));
    }

    public long EventContentId { get; set; }
    public int StageDisplay { get; set; }
    public long PrevStageId { get; set; }
    /// <summary>
    /// A row value of 3 gives the first refresh after the season's opening plus two days. If the
    /// season's opening is DateTime.MinValue, no days are added and any value but 0 gives the
    /// refresh alone.
    /// </summary>
    public DateTime OpenDate { get; set; }
    public long OpenEventPoint { get; set; }
    public bool InstantClear { get; set; }
    public long BuffContentId { get; set; }
    public bool ChallengeDisplay { get; set; }
    public long OpenConditionScenarioId { get; set; }
    public bool IsDefeatBattle { get; set; }
    public Dictionary<StarGoalType, long> StarGoals { get; set; } = [];

    public override string GetStageNumber() => StageNumber ?? "";
}

/// <summary>What an event gives once its item has been collected in some amount.</summary>
public class EventContentStageTotalRewardInfo(EventContentStageTotalRewardExcel row)
{
    public long EventContentId { get; set; } = row.EventContentId;
    public long RewardUniqueId { get; set; } = row.Id;
    public long RequiredEventItemAmount { get; set; } = row.RequiredEventItemAmount;
    /// <summary>
    /// Built once from three parallel columns of the row: type, id and amount.
    /// </summary>
    public List<ParcelInfo> RewardParcels { get; set; } = RowValues.AllParcels(row.GetRewardParcelTypeArray(), row.RewardParcelId,
        row.RewardParcelAmount);
}

/// <summary>Up to two buffs and a debuff that an event's stage may draw.</summary>
public class EventContentBuffGroupData
{
    public EventContentBuffGroupData(EventContentBuffGroupExcel row, IReadOnlyDictionary<long, EventContentBuffExcel> buffs)
    {
        EventContentId = row.EventContentId;
        BuffContentId = row.BuffContentId;
        BuffGroupId = row.BuffGroupId;
        BuffGroupNameLocalizeCodeId = row.BuffGroupNameLocalizeCodeId;
        // Unchecked, so a value beyond the range of int wraps instead of throwing: 3,000,000,000
        // would become -1,294,967,296.
        BuffGroupProb = unchecked((int)row.BuffGroupProb);
        // The two buffs go in before the debuff, and BuffDatas keeps that order.
        Add(row.EventContentBuffId1, row.BuffNameLocalizeCodeId1, row.BuffDescriptionIconPath1);
        Add(row.EventContentBuffId2, row.BuffNameLocalizeCodeId2, row.BuffDescriptionIconPath2);
        Add(row.EventContentDebuffId, row.DebuffNameLocalizeCodeId, row.DeBuffDescriptionIconPath);

        void Add(long id, string name, string icon)
        {
            // An id without a buff row is skipped silently, so BuffDatas holds none to three
            // entries and an index doesn't tell the slot. Use IsBuff to tell a buff from a debuff.
            if (buffs.TryGetValue(id, out var buff))
                BuffDatas.Add(new EventContentBuffData(buff, name, icon));
        }
    }

    public long EventContentId { get; set; }
    /// <summary>
    /// Built anew on each read from the two ids. Pairs compare by value, so it can serve as a
    /// dictionary key, with the content id first.
    /// </summary>
    public KeyValuePair<long, long> BuffGroupKey => new(BuffContentId, BuffGroupId);
    public long BuffContentId { get; set; }
    public long BuffGroupId { get; set; }
    public string BuffGroupNameLocalizeCodeId { get; set; }
    public List<EventContentBuffData> BuffDatas { get; set; } = [];
    public int BuffGroupProb { get; set; }
}

/// <summary>
/// Joins a buff's own row with the name and icon that the group's row gives it, so one buff can
/// appear under different names in different groups.
/// </summary>
public class EventContentBuffData(EventContentBuffExcel row, string buffNameLocalizeCodeId, string buffDescriptionIconPath)
{
    public long BuffId { get; set; } = row.EventContentBuffId;
    public bool IsBuff { get; set; } = row.IsBuff;
    public string SkillGroupId { get; set; } = row.SkillGroupId;
    public string IconPath { get; set; } = row.IconPath;
    public string SpriteName { get; set; } = row.SpriteName;
    public string BuffNameLocalizeCodeId { get; set; } = buffNameLocalizeCodeId;
    public string BuffDescriptionLocalizeCodeId { get; set; } = row.BuffDescriptionLocalizeCodeId;
    public Tag CharacterTag { get; set; } = row.CharacterTag;
    public string BuffDescriptionIconPath { get; set; } = buffDescriptionIconPath;

    /// <summary>Which property of a character the buff looks at, and the values that qualify.</summary>
    public EventContentBuffFindRule EventContentBuffEnumType { get; set; } = row.EnumType;
    public List<string> EventContentBuffEnumValues { get; set; } = [.. row.GetEnumTypeValueArray()];
}
