/*
 * Turns table rows into one stage object holding entry cost, limits, prerequisites, rewards and
 * map. The row constructor copies plain values; the chapter constructor runs it first, then adds
 * what depends on the chapter, on neighbouring stages and on the reward rows. Derived stages start
 * from the empty constructor, fill the properties themselves and call the protected
 * SetCommonLimits and SetRewards. The order of assignments matters, because those helpers read
 * properties that were set earlier. Texts, chapter and map are looked up through DataManager and
 * MapFiles only when asked for.
 */
namespace Zorv.Data;

/// <summary>A stage with its entry, limits and rewards: of the campaign, and what every other content's stages derive from.</summary>
public class CampaignStageInfo
{
    /// <summary>
    /// One shared, mutable instance marked by -1 in both ids, so nothing may write to it.
    /// </summary>
    public static readonly CampaignStageInfo Invalid = new() { StoryUniqueId = -1, ChapterUniqueId = -1 };

    public long[]? EnterScenarioID;
    public long[]? ClearScenarioID;

    /// <summary>
    /// Leaves the nullable members null, so a derived constructor has to fill whatever its callers
    /// will read.
    /// </summary>
    public CampaignStageInfo()
    {
    }

    /// <summary>A deprecated stage, which belongs to no chapter.</summary>
    public CampaignStageInfo(CampaignStageExcel row)
    {
        UniqueId = row.Id;
        DevName = row.Name;
        StageNumber = row.StageNumber;
        IsDeprecated = row.Deprecated;
        // Zero in the row means no scenario is required and gives an empty array, not null; 501
        // gives [501].
        PrerequisiteScenarioIds = row.CleardScenarioId is not 0 and var scenario ? [scenario] : [];
        StrategyMap = row.StrategyMap;
        BackgroundBG = row.StrategyMapBG;
        StrategyEnvironment = row.StrategyEnvironment;
        StageTopography = row.StageTopography;
        MaxTurn = row.MaxTurn;
        MaxEchelonCount = row.StageEnterEchelonCount;
        RecommandLevel = row.RecommandLevel;
        ContentType = row.ContentType;
        GroundId = row.GroundId;
        FixedEchelonId = row.FixedEchelonId;
        StageEnterCostAmount = row.StageEnterCostAmount;
        EnterParcelInfo = new ParcelInfo(row.StageEnterCostType, row.StageEnterCostId, row.StageEnterCostAmount);
    }

    /// <summary>
    /// The chained constructor has already set UniqueId, ContentType, StageNumber, StrategyMap and
    /// EnterParcelInfo when this body starts, and the steps below read them.
    /// </summary>
    public CampaignStageInfo(CampaignChapterInfo chapter, CampaignChapterInfo? previousChapter, CampaignStageExcel row,
        IEnumerable<CampaignStageRewardExcel>? rewards, string rawDataRoot) : this(row)
    {
        ChapterNumber = chapter.Order;
        ChapterUniqueId = chapter.UniqueId;
        // Has to come before Prerequisites, which chooses its rule by this difficulty.
        StageDifficulty = chapter.DifficultyOf(UniqueId);
        // The number is the last two digits of the id: a tutorial stage with id 1000103 gets 3.
        // Stages of other content types get 0.
        TutorialStageNumber = ContentType == ContentType.CampaignTutorialStage ? UniqueId % 100 : 0;
        EnterScenarioID = row.GetEnterScenarioGroupIdArray();
        ClearScenarioID = row.GetClearScenarioGroupIdArray();
        // Collected into a set, so a stage that needs nothing has an empty set here, while
        // LimitedStageInfo leaves the property null.
        PrerequisiteStageUniqueIds = [.. Prerequisites(chapter, previousChapter)];
        SetCommonLimits();
        StarConditionTurnCount = row.StarConditionTurnCount;
        StarConditionSTacticRackCount = row.StarConditionTacticRankSCount;
        RewardUniqueId = row.CampaignStageRewardId;
        TacticRewardExp = row.TacticRewardExp;
        BattleDuration = row.BattleDuration;
        BGMId = row.BGMId;
        SetRewards((rewards ?? [])
            .Select(reward => (reward.StageRewardParcelType, reward.StageRewardId, (long)reward.StageRewardAmount,
                (long)reward.StageRewardProb,
            reward.RewardTag, reward.IsDisplayed)));
        // With a raw data folder the map is read at once from there, and the getter then returns
        // it without asking MapFiles. Extra stages and stages without a label are passed over.
        if (rawDataRoot.Length > 0 && StageNumber!.Length > 0 && ContentType != ContentType.CampaignExtraStage)
            HexaTileMap = HexaTileMap.LoadHexaMapData(RawMaps.PathOf(rawDataRoot, "HexaMap", StrategyMap!));
    }

    public long UniqueId { get; set; }
    public string? DevName { get; set; }
    public long ChapterNumber { get; set; }

    /// <summary>Its label inside the chapter.</summary>
    public string? StageNumber { get; set; }
    public long TutorialStageNumber { get; set; }
    public long[]? PrerequisiteScenarioIds { get; set; }
    public int RecommandLevel { get; set; }
    public string? StrategyMap { get; set; }
    public string? BackgroundBG { get; set; }
    public long StoryUniqueId { get; set; }
    public long ChapterUniqueId { get; set; }
    public StageTopography StageTopography { get; set; }
    public int StageEnterCostAmount { get; set; }
    public int MaxTurn { get; set; }
    public int MaxEchelonCount { get; set; }
    public StageDifficulty StageDifficulty { get; set; }
    public HashSet<long>? PrerequisiteStageUniqueIds { get; set; }
    public long DailyPlayLimit { get; set; }
    public TimeSpan PlayTimeLimit { get; set; }
    public long PlayTurnLimit { get; set; }
    public ParcelCost? EnterCost { get; set; }
    public ParcelCost? PurchasePlayCountHardStageCost { get; set; }

    /// <summary>Read when it is first asked for; none for a stage that is a single battle.</summary>
    public HexaTileMap? HexaTileMap
    {
        // Only these three content types have a map to look for. A failed search leaves null in
        // the field, so the next read searches again; a found map is kept.
        get => field ??= ContentType is ContentType.CampaignMainStage or ContentType.EventContentMainStage or ContentType.StoryStrategyStage
            ? MapFiles.Find("HexaMap", StrategyMap, HexaTileMap.Read) : null;
        set;
    }
    public long StarConditionTurnCount { get; set; }
    public long StarConditionSTacticRackCount { get; set; }
    public long RewardUniqueId { get; set; }
    public long TacticRewardPlayerExp { get; set; }
    public long TacticRewardExp { get; set; }
    public List<(ParcelInfo Parcel, RewardTag Tag)>? StageReward { get; set; }
    public List<(ParcelInfo Parcel, RewardTag Tag)>? DisplayReward { get; set; }
    public StrategyEnvironment StrategyEnvironment { get; set; }
    public ContentType ContentType { get; set; }
    public long GroundId { get; set; }
    public long BattleDuration { get; set; }
    public long BGMId { get; set; }
    public long FixedEchelonId { get; set; }
    public ParcelInfo? EnterParcelInfo { get; set; }
    public bool IsDeprecated { get; set; }

    /// <summary>
    /// Depends on StageDifficulty alone and is separate from DailyPlayLimit, which SetCommonLimits
    /// fills with int.MaxValue.
    /// </summary>
    public long DailyPlayCountLimit => StageDifficulty == StageDifficulty.Hard ? ConstData.CommonData.HardStageCount : 0;

    public bool IsEventContent =>
        ContentType is ContentType.EventContentMainStage or ContentType.EventContentSubStage or ContentType.EventContentMainGroundStage
        or ContentType.EventContentStoryStage;

    public virtual string GetStageName() => DataManager.Need<LocalizeData>().GetText("Stagename_" + DevName);

    /// <summary>"3-5"; the label alone when the stage belongs to no chapter.</summary>
    public virtual string GetStageNumber() => Chapter is CampaignChapterInfo chapter ? $"{chapter.Order}-{StageNumber}" : StageNumber ?? "";

    /// <summary>
    /// Puts the chapter's order into the localized format text, or 0 when no chapter is found.
    /// </summary>
    public string GetInProgressChapter() =>
        string.Format(DataManager.Need<LocalizeData>().GetText("UI_CAMPAIGN_AREA_PROGRESS"), Chapter?.Order ?? 0);

    /// <summary>
    /// Looked up at each access by ChapterUniqueId, so it follows later changes of that id. Null
    /// when the campaign data is not there, which the callers handle.
    /// </summary>
    private CampaignChapterInfo? Chapter => DataManager.Get<CampaignData>()?.GetChapterInfo(ChapterUniqueId);

    /// <summary>
    /// Reads EnterParcelInfo, so constructors assign that first; called earlier, it would leave the
    /// stage with an empty cost.
    /// </summary>
    protected void SetCommonLimits()
    {
        // The cost is built from a clone and not from the stage's own EnterParcelInfo. A missing
        // parcel or one of type None becomes an empty ParcelCost, so EnterCost is not null after
        // this call.
        EnterCost = EnterParcelInfo is { Key.Type: not ParcelType.None } cost ? new ParcelCost(cost.Clone()) : new ParcelCost();
        PurchasePlayCountHardStageCost =
            DataManager.Get<ServiceActionData>()?.GetParcelCost(ServiceActionType.HardAdventurePlayCountRecover);
        DailyPlayLimit = int.MaxValue;
        PlayTimeLimit = TimeSpan.FromSeconds(ConstData.CommonData.AdventureStrategyPlayTimeLimitInSeconds);
    }

    /// <summary>What is given for the first clear or for three stars is always shown.</summary>
    protected void SetRewards(IEnumerable<(ParcelType Type, long Id, long Amount, long Probability, RewardTag Tag, bool IsDisplayed)> rows)
    {
        // Both lists are replaced, so a second call does not add to the first. Rows of type None
        // are skipped. A hidden row tagged ThreeStar lands in both lists, a hidden row with a tag
        // other than the two named below only in StageReward.
        StageReward = [];
        DisplayReward = [];
        foreach (var row in rows.Where(row => row.Type != ParcelType.None))
        {
            var reward = (new ParcelInfo(row.Type, row.Id, row.Amount, row.Probability), row.Tag);
            StageReward.Add(reward);
            if (row.IsDisplayed || row.Tag is RewardTag.FirstClear or RewardTag.ThreeStar)
                DisplayReward.Add(reward);
        }
    }

    /// <summary>The stage before it; at the start of a list the last one of the chapter before, and of the easier list.</summary>
    private IEnumerable<long> Prerequisites(CampaignChapterInfo chapter, CampaignChapterInfo? previous)
    {
        // An id below 1 means that no stage stands before this one in its list; only then do the
        // rules for the start of a list apply.
        if (chapter.GetPreviousStageUniqueId(UniqueId) is >= 1 and var before)
            return [before];
        // The first extra stage waits for the last normal stage of its own chapter.
        if (chapter.ContainsNormalExtraStage(UniqueId))
            return chapter.NormalStageUniqueIds.TakeLast(1);
        // Hard and VeryHard can yield two ids: the first Hard stage of chapter 3 needs the last
        // Normal stage of chapter 3 and the last Hard stage of chapter 2. TakeLast(1) on an empty
        // list adds nothing, and a missing previous chapter adds nothing either.
        return StageDifficulty switch
        {
            StageDifficulty.Normal => previous?.NormalStageUniqueIds.TakeLast(1) ?? [],
            StageDifficulty.Hard => chapter.NormalStageUniqueIds.TakeLast(1).Concat(previous?.HardStageUniqueIds.TakeLast(1) ?? []),
            StageDifficulty.VeryHard => chapter.HardStageUniqueIds.TakeLast(1).Concat(previous?.VeryHardStageUniqueIds.TakeLast(1) ?? []),
            _ => [],
        };
    }
}
