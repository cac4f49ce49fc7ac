/*
 * Loads the campaign tables and answers questions about chapters, stages, rewards and strategy
 * maps. LoadDataFromTables indexes the raw rows, then DataPreprocessing builds the chapter, stage
 * and strategy infos from them, so the steps must run in that order. Lookups named after a row
 * read the first set, those named Info or Data the second. Walking from stage to stage asks the
 * chapter info first and goes on to the neighbouring chapter only at the end of its list.
 */
namespace Zorv.Data;

/// <summary>The main campaign: its chapters and stages in the order of play, and what stands on its maps.</summary>
public partial class CampaignData : DataBase, IRawDataReader
{
    /// <summary>
    /// The raw rows by id, or by group where a key has several rows. LoadDataFromTables replaces
    /// these dictionaries as a whole.
    /// </summary>
    private Dictionary<long, CampaignChapterExcel> chapterDictionary = [];
    private Dictionary<long, CampaignChapterRewardExcel> chapterRewardDictionary = [];
    private Dictionary<long, CampaignStageExcel> stageDictionary = [];
    private Dictionary<long, List<CampaignStageRewardExcel>> stageRewardDictionary = [];
    private Dictionary<long, CampaignUnitExcel> unitDictionary = [];
    private Dictionary<long, CampaignStrategyObjectExcel> strategyObjectDictionary = [];
    private Dictionary<long, StrategyObjectBuffDefineExcel> strategyBuffDefineDictionary = [];
    private Dictionary<long, List<InformationStrategyObjectExcel>> informationDictionary = [];
    /// <summary>
    /// From here on the fields are derived and stay empty until DataPreprocessing has run.
    /// </summary>
    private Dictionary<long, CampaignChapterInfo> chapterInfoDictionary = [];
    private Dictionary<long, CampaignStageInfo> stageInfoDictionary = [];
    private Dictionary<long, StrategyObjectData> strategyObjectDataDictionary = [];
    private Dictionary<long, FixedStrategyInfo> fixedStrategyInfoDict = [];
    /// <summary>
    /// Kept sorted by id, since GetNextMainNormalStageInfo takes the first stage with a greater id.
    /// </summary>
    private List<CampaignStageInfo> mainNormalStages = [];

    /// <summary>
    /// Chapters in the order of their table rows. This order, not the size of the ids, decides
    /// which chapter comes before or after another.
    /// </summary>
    public List<long> ChapterUniqueIds { get; private set; } = [];

    public IEnumerable<CampaignChapterInfo> AllChapters => chapterInfoDictionary.Values;

    /// <summary>Set by tools only: then maps are read together with their stages.</summary>
    public string RawDataPath { get; set; } = "";

    /// <summary>
    /// A table read by LoadDataFromTables or DataPreprocessing belongs in this list too.
    /// </summary>
    protected override void LoadAllTablesFromAsset()
    {
        LoadTableFromAsset<CampaignChapterExcelTable>();
        LoadTableFromAsset<CampaignChapterRewardExcelTable>();
        LoadTableFromAsset<CampaignStageExcelTable>();
        LoadTableFromAsset<CampaignStageRewardExcelTable>();
        LoadTableFromAsset<CampaignStrategyObjectExcelTable>();
        LoadTableFromAsset<CampaignUnitExcelTable>();
        LoadTableFromAsset<StrategyObjectBuffDefineExcelTable>();
        LoadTableFromAsset<InformationStrategyObjectExcelTable>();
        LoadTableFromAsset<FixedStrategyExcelTable>();
    }

    protected override void LoadDataFromTables()
    {
        // ToDictionary throws on a repeated id, so a duplicate row stops the loading instead of
        // replacing the first.
        chapterDictionary = DataManager.GetTable<CampaignChapterExcelTable>().Rows().ToDictionary(row => row.Id);
        ChapterUniqueIds = [.. chapterDictionary.Keys];
        chapterRewardDictionary = DataManager.GetTable<CampaignChapterRewardExcelTable>().Rows().ToDictionary(row => row.Id);
        stageDictionary = DataManager.GetTable<CampaignStageExcelTable>().Rows().ToDictionary(row => row.Id);
        // Several rows share a group, one for each reward, so they are kept as lists.
        stageRewardDictionary = DataManager.GetTable<CampaignStageRewardExcelTable>().Rows().ListsBy(row => row.GroupId);
        unitDictionary = DataManager.GetTable<CampaignUnitExcelTable>().Rows().ToDictionary(row => row.Id);
        strategyObjectDictionary = DataManager.GetTable<CampaignStrategyObjectExcelTable>().Rows().ToDictionary(row => row.Id);
        strategyBuffDefineDictionary = DataManager.GetTable<StrategyObjectBuffDefineExcelTable>().Rows()
            .ToDictionary(row => row.StrategyObjectBuffID);
        informationDictionary = DataManager.GetTable<InformationStrategyObjectExcelTable>().Rows().ListsBy(row => row.StageId);
    }

    public override void DataPreprocessing()
    {
        // Each chapter takes the raw row of the one before it, not its info, so it does not matter
        // in which order the infos are built. The first chapter looks up -1 and so has no
        // predecessor.
        chapterInfoDictionary = chapterDictionary.ToDictionary(pair => pair.Key,
            pair => new CampaignChapterInfo(GetChapter(PreviousChapterUniqueId(pair.Key)), pair.Value,
            GetChapterReward(pair.Value.ChapterRewardId), GetChapterReward(pair.Value.ChapterHardRewardId),
            GetChapterReward(pair.Value.ChapterVeryHardRewardId), stageDictionary));

        // Finds the chapter of each stage. ContainsStage leaves out ids that a chapter merely
        // records, such as deprecated ones, and Distinct keeps an id listed twice in a chapter
        // from counting twice.
        var chapterOf = chapterInfoDictionary.Values.SelectMany(chapter => chapter.StageUniqueIdsAll.Where(chapter.ContainsStage).Distinct()
            .Select(stage => (stage, chapter)))
            .FirstBy(entry => entry.stage, entry => entry.chapter);
        stageInfoDictionary = [];
        // A deprecated stage gets an info without a chapter, so old ids can still be looked up. A
        // stage in use that no chapter lists gets none: GetStage finds it, but GetStageInfo
        // returns null. RawDataPath is handed over here and has to be set before.
        foreach (var (id, row) in stageDictionary)
            if (row.Deprecated)
                stageInfoDictionary.Add(id, new CampaignStageInfo(row));
            else if (chapterOf.TryGetValue(id, out var chapter))
                stageInfoDictionary.Add(id,
                    new CampaignStageInfo(chapter, GetChapterInfo(PreviousChapterUniqueId(chapter.UniqueId)), row,
                        GetStageReward(row.CampaignStageRewardId), RawDataPath));
        mainNormalStages = [.. stageInfoDictionary.Values
            .Where(stage => stage is { StageDifficulty: StageDifficulty.Normal, ContentType: ContentType.CampaignMainStage })
            .OrderBy(stage => stage.UniqueId)];

        strategyObjectDataDictionary = strategyObjectDictionary.ToDictionary(pair => pair.Key, pair => new StrategyObjectData(pair.Value));
        // No raw rows are kept for these, so the table must still be available from DataManager at
        // this point.
        fixedStrategyInfoDict = DataManager.GetTable<FixedStrategyExcelTable>().Rows()
            .ToDictionary(row => row.Id, row => new FixedStrategyInfo(row));
    }

    // Chapters.

    public CampaignChapterExcel? GetChapter(long uniqueId) => chapterDictionary.Optional(uniqueId);

    public CampaignChapterRewardExcel? GetChapterReward(long uniqueId) => chapterRewardDictionary.Optional(uniqueId);

    public bool ContainsChapter(long uniqueId) => chapterDictionary.ContainsKey(uniqueId);

    /// <summary>
    /// The list itself, not a copy; changing it would change the order of chapters.
    /// </summary>
    public List<long> GetChapterIdAll() => ChapterUniqueIds;

    /// <summary>-1 when there is none.</summary>
    public long PreviousChapterUniqueId(long chapterUniqueId) =>
        ChapterUniqueIds.IndexOf(chapterUniqueId) is > 0 and var at ? ChapterUniqueIds[at - 1] : -1;

    /// <summary>
    /// With chapters 1, 2 and 3, the one after 2 is 3, while 3 and an unknown 9 both give -1.
    /// </summary>
    public long NextChapterUniqueId(long chapterUniqueId) =>
        ChapterUniqueIds.IndexOf(chapterUniqueId) is >= 0 and var at && at + 1 < ChapterUniqueIds.Count ? ChapterUniqueIds[at + 1] : -1;

    /// <summary>
    /// Null for an unknown id, -1 included, so the result of the previous and next lookups can be
    /// passed in unchecked.
    /// </summary>
    public CampaignChapterInfo? GetChapterInfo(long campaignChapterUniqueId) =>
        chapterInfoDictionary.GetValueOrDefault(campaignChapterUniqueId);

    /// <summary>0 for a difficulty without a reward.</summary>
    public long GetChapterStarCount(long chapterId, StageDifficulty difficulty) =>
        (GetChapterInfo(chapterId) ?? throw new DataException("Can not find campaign chapter info"))
        .GetChapterRewardInfo(difficulty)?.CampaignChapterStar ?? 0;

    /// <summary>
    /// Extra and deprecated stages are not counted. An unknown chapter or difficulty gives 0.
    /// </summary>
    public int GetStageCountWithContentType(long chapterId, StageDifficulty difficulty, ContentType contentType) =>
        GetChapterInfo(chapterId)?.GetNonExtraStageIds(difficulty)?.Count(id => GetStageInfo(id)?.ContentType == contentType) ?? 0;

    // Stages.

    public CampaignStageExcel? GetStage(long uniqueId) => stageDictionary.Optional(uniqueId);

    /// <summary>
    /// A new list of all rows, including deprecated stages and those outside any chapter.
    /// </summary>
    public List<CampaignStageExcel> GetAllStage() => [.. stageDictionary.Values];

    public List<CampaignStageRewardExcel>? GetStageReward(long uniqueId) => stageRewardDictionary.GetValueOrDefault(uniqueId);

    public CampaignStageInfo? GetStageInfo(long campaignStageUniqueId) => stageInfoDictionary.GetValueOrDefault(campaignStageUniqueId);

    public CampaignStageInfo? GetFirstStageInfo() => stageInfoDictionary.Values.FirstOrDefault();

    /// <summary>
    /// Null when the stage has no info or its chapter is unknown.
    /// </summary>
    public CampaignStageInfo? GetNextStageInfo(long stageId)
    {
        if (GetStageInfo(stageId) is not CampaignStageInfo stage
            || GetChapterInfo(stage.ChapterUniqueId) is not CampaignChapterInfo chapter)
            return null;
        var next = chapter.GetNextStageUniqueId(stageId);
        // At the end of the road the next chapter's first stage of the same difficulty follows.
        // With normal stages 101 and 102, extra stage 151 and 201 in the next chapter, 102 leads
        // to 151 and 151 to 201. Only one chapter ahead is tried; if it has no such stage, 0 is
        // looked up.
        return GetStageInfo(next >= 0 ? next
            : GetChapterInfo(NextChapterUniqueId(chapter.UniqueId))?.GetNonExtraStageIds(stage.StageDifficulty)?.FirstOrDefault() ?? 0);
    }

    public CampaignStageInfo? GetPreviousStageInfo(long stageId)
    {
        if (GetStageInfo(stageId) is not CampaignStageInfo stage
            || GetChapterInfo(stage.ChapterUniqueId) is not CampaignChapterInfo chapter)
            return null;
        var previous = chapter.GetPreviousStageUniqueId(stageId);
        // Mirrors the step forward: GetLastStageId includes the extra stages, so going back from
        // 201 leads to 151 and not to 102.
        return GetStageInfo(previous >= 0 ? previous
            : GetChapterInfo(PreviousChapterUniqueId(chapter.UniqueId))?.GetLastStageId(stage.StageDifficulty) ?? 0);
    }

    /// <summary>The last one when there is none after it.</summary>
    public CampaignStageInfo? GetNextMainNormalStageInfo(long campaignStageUniqueId) =>
        mainNormalStages.Find(stage => stage.UniqueId > campaignStageUniqueId) ?? mainNormalStages.LastOrDefault();

    /// <summary>
    /// Goes by what is cleared, not by a current stage: the first normal stage in table order that
    /// is missing from the given ids, of any content type. When all are cleared it is the last one,
    /// and null only if there are no normal stages.
    /// </summary>
    public CampaignStageInfo? GetNextNormalStageInfo2(IEnumerable<long> stageClearIDs)
    {
        var cleared = stageClearIDs.ToHashSet();
        var normal = stageInfoDictionary.Values.Where(stage => stage.StageDifficulty == StageDifficulty.Normal);
        return normal.FirstOrDefault(stage => !cleared.Contains(stage.UniqueId)) ?? normal.LastOrDefault();
    }

    public void GetParcelTooltipData(out Dictionary<(ParcelType, long), List<long>> defaultRewards,
        out Dictionary<(ParcelType, long), List<long>> threeStarRewards, out Dictionary<(ParcelType, long), List<long>> firstClearRewards)
    {
        // Several stages may share a reward group. If 101 and 102 both use group 7, each displayed
        // row of group 7 is passed on with both ids. A lookup gives an empty sequence for a group
        // that no stage uses, where a dictionary would throw.
        var stages = stageDictionary.Values.ToLookup(row => row.CampaignStageRewardId, row => row.Id);
        StageRewardTooltips.Collect(stageRewardDictionary.SelectMany(group => group.Value.Where(row => row.IsDisplayed)
            .Select(row => (row.RewardTag, row.StageRewardParcelType, row.StageRewardId, stages[group.Key]))), out defaultRewards,
            out threeStarRewards, out firstClearRewards);
    }

    // Strategy maps.

    public List<CampaignStrategyObjectExcel> GetStrategyObjectAll() => [.. strategyObjectDictionary.Values];

    public CampaignStrategyObjectExcel? GetStrategyObject(long index) => strategyObjectDictionary.Optional(index);

    /// <summary>
    /// When this returns false, excel holds the default value and must not be used.
    /// </summary>
    public bool TryGetStrategyObject(long id, out CampaignStrategyObjectExcel excel) => strategyObjectDictionary.TryGetValue(id, out excel);

    public bool TryGetStrategyObjectData(long id, out StrategyObjectData? strategyObjectData) =>
        strategyObjectDataDictionary.TryGetValue(id, out strategyObjectData);

    public StrategyObjectBuffDefineExcel? GetStrategyBuff(long index) => strategyBuffDefineDictionary.Optional(index);

    /// <summary>
    /// An unknown stage gives an empty list, never null, so callers can loop over it directly.
    /// </summary>
    public List<InformationStrategyObjectExcel> GetInformationPage(long stageId) => informationDictionary.GetValueOrDefault(stageId) ?? [];

    public CampaignUnitExcel? GetUnit(long index) => unitDictionary.Optional(index);

    public bool TryGetUnit(long index, out CampaignUnitExcel excel) => unitDictionary.TryGetValue(index, out excel);

    public FixedStrategyInfo? GetFixedStrategyInfo(long fixedStrategyId) => fixedStrategyInfoDict.GetValueOrDefault(fixedStrategyId);
}
