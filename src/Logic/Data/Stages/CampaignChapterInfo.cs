/*
 * Describes one campaign chapter: its stages sorted by difficulty, the stage that leads into it
 * and its star rewards. The constructor sends every list of ids through Stages, which drops
 * unknown ids, records the rest in StageUniqueIdsAll and returns those still in use. The lookups
 * then work on these lists alone: DifficultyOf finds the list a stage is in, and Neighbour steps
 * through it for the previous and next stage. They stay within the chapter and answer -1 at its
 * ends; crossing into another chapter is left to CampaignData.
 */
namespace Zorv.Data;

/// <summary>What a chapter gives for its stars.</summary>
public class CampaignChapterRewardInfo(CampaignChapterRewardExcel row)
{
    /// <summary>
    /// The id array sets the number of parcels, and type and amount are read at the same index, so
    /// the three columns must run in parallel.
    /// </summary>
    public List<ParcelInfo> ParcelInfos { get; set; } =
        [.. row.GetChapterRewardIdArray()
            .Select((id, i) => new ParcelInfo(row.ChapterRewardParcelType(i), id, row.ChapterRewardAmount(i)))];

    public long CampaignChapterStar { get; set; } = row.CampaignChapterStar;
}

/// <summary>A chapter and its stages in order, one list for each difficulty. Deprecated stages are only among all of them.</summary>
public class CampaignChapterInfo
{
    private readonly IReadOnlyDictionary<long, CampaignStageExcel> rows;

    public CampaignChapterInfo(CampaignChapterExcel? previous, CampaignChapterExcel row, CampaignChapterRewardExcel? normalReward,
        CampaignChapterRewardExcel? hardReward, CampaignChapterRewardExcel? veryHardReward,
        IReadOnlyDictionary<long, CampaignStageExcel> stages)
    {
        // Must come before the first call of Stages, which looks up every id in these rows.
        rows = stages;
        UniqueId = row.Id;
        DevName = row.Name;
        NormalImagePath = row.NormalImagePath;
        HardImagePath = row.HardImagePath;
        Order = row.Order;
        IsTacticSkip = row.IsTacticSkip;
        // The order of these four calls is also the order of the ids in StageUniqueIdsAll.
        NormalStageUniqueIds = Stages(row.GetNormalCampaignStageIdArray());
        NormalExtraStageUniqueIds = Stages(row.GetNormalExtraStageIdArray());
        HardStageUniqueIds = Stages(row.GetHardCampaignStageIdArray());
        VeryHardStageUniqueIds = Stages(row.GetVeryHardCampaignStageIdArray());
        // Takes the last normal stage still in use of the chapter before: from 101, 102 and a
        // deprecated 103 it is 102. Without a previous chapter, or without such a stage, the set
        // stays empty.
        if (previous is CampaignChapterExcel before)
            PrerequisiteStageUniqueIds = [.. Stages(before.GetNormalCampaignStageIdArray()).TakeLast(1)];
        // A difficulty without a reward row keeps null here, and GetChapterRewardInfo passes that
        // null on.
        NormalChapterRewardInfo = normalReward is CampaignChapterRewardExcel normal ? new CampaignChapterRewardInfo(normal) : null;
        HardChapterRewardInfo = hardReward is CampaignChapterRewardExcel hard ? new CampaignChapterRewardInfo(hard) : null;
        VeryHardChapterRewardInfo = veryHardReward is CampaignChapterRewardExcel veryHard ? new CampaignChapterRewardInfo(veryHard) : null;
    }

    public long UniqueId { get; set; }
    public string DevName { get; set; }
    public string NormalImagePath { get; set; }
    public string HardImagePath { get; set; }

    /// <summary>The chapter's number for players.</summary>
    public long Order { get; set; }
    public HashSet<long> PrerequisiteStageUniqueIds { get; set; } = [];
    public List<long> NormalStageUniqueIds { get; set; }
    public List<long> NormalExtraStageUniqueIds { get; set; }
    public List<long> HardStageUniqueIds { get; set; }
    public List<long> VeryHardStageUniqueIds { get; set; }
    /// <summary>
    /// Stages adds every known id it is given, deprecated ones and those of the previous chapter's
    /// normal stages included. Use ContainsStage to pick out the chapter's own playable stages.
    /// </summary>
    public List<long> StageUniqueIdsAll { get; set; } = [];
    public CampaignChapterRewardInfo? NormalChapterRewardInfo { get; set; }
    public CampaignChapterRewardInfo? HardChapterRewardInfo { get; set; }
    public CampaignChapterRewardInfo? VeryHardChapterRewardInfo { get; set; }
    public bool IsTacticSkip { get; set; }

    private List<long> Stages(long[] ids)
    {
        // Ids of 0 and ids without a row are dropped. From 0, 101, 102 and 999, with 102
        // deprecated and 999 unknown, 101 and 102 are recorded and only 101 is returned.
        var known = ids.Where(id => id != 0 && rows.ContainsKey(id)).ToList();
        StageUniqueIdsAll.AddRange(known);
        return known.FindAll(id => !rows[id].Deprecated);
    }

    public bool ContainsNormalStage(long stageUniqueId) => NormalStageUniqueIds.Contains(stageUniqueId);

    public bool ContainsNormalExtraStage(long stageUniqueId) => NormalExtraStageUniqueIds.Contains(stageUniqueId);

    public bool ContainsHardStage(long stageUniqueId) => HardStageUniqueIds.Contains(stageUniqueId);

    public bool ContainsVeryHardStage(long stageUniqueId) => VeryHardStageUniqueIds.Contains(stageUniqueId);

    public bool ContainsStage(long stageUniqueId) => DifficultyOf(stageUniqueId) != StageDifficulty.None;

    /// <summary>
    /// Tries the hardest list first, so a stage found in several counts as the hardest of them.
    /// Extra stages count as normal, and a deprecated or foreign stage gives None.
    /// </summary>
    public StageDifficulty DifficultyOf(long stageUniqueId) => ContainsVeryHardStage(stageUniqueId) ? StageDifficulty.VeryHard
        : ContainsHardStage(stageUniqueId) ? StageDifficulty.Hard
        : ContainsNormalStage(stageUniqueId) || ContainsNormalExtraStage(stageUniqueId) ? StageDifficulty.Normal
        : StageDifficulty.None;

    /// <summary>-1 for the first of its list. The extra stages follow the normal ones.</summary>
    public long GetPreviousStageUniqueId(long stageUniqueId) => Neighbour(stageUniqueId, -1);

    public long GetNextStageUniqueId(long stageUniqueId) => Neighbour(stageUniqueId, 1);

    private long Neighbour(long stageUniqueId, int step)
    {
        // Normal and extra stages are joined into one road, the other difficulties have their own.
        // With normal stages 1 and 2 and extra stage 11, 11 follows 2 and 2 comes before 11.
        List<long>[] roads = [[.. NormalStageUniqueIds, .. NormalExtraStageUniqueIds], HardStageUniqueIds, VeryHardStageUniqueIds];
        if (Array.Find(roads, road => road.Contains(stageUniqueId)) is not List<long> own)
            return -1;
        var next = own.IndexOf(stageUniqueId) + step;
        // Stepping off either end gives -1, the same answer as for a stage that is not in the
        // chapter.
        return next >= 0 && next < own.Count ? own[next] : -1;
    }

    /// <summary>
    /// The extra stages end the normal road, so the last of them wins if there are some. An empty
    /// list or another difficulty gives 0.
    /// </summary>
    public long GetLastStageId(StageDifficulty stageDifficulty) => stageDifficulty switch
    {
        StageDifficulty.Normal when NormalExtraStageUniqueIds.Count > 0 => NormalExtraStageUniqueIds[^1],
        _ => GetNonExtraStageIds(stageDifficulty)?.LastOrDefault() ?? 0,
    };

    /// <summary>
    /// Hands out the chapter's own list, not a copy, so callers must not change it. Another
    /// difficulty gives null.
    /// </summary>
    public List<long>? GetNonExtraStageIds(StageDifficulty stageDifficulty) => stageDifficulty switch
    {
        StageDifficulty.Normal => NormalStageUniqueIds,
        StageDifficulty.Hard => HardStageUniqueIds,
        StageDifficulty.VeryHard => VeryHardStageUniqueIds,
        _ => null,
    };

    /// <summary>
    /// Null means that the difficulty has no reward. A value outside the three throws, unlike in
    /// GetNonExtraStageIds.
    /// </summary>
    public CampaignChapterRewardInfo? GetChapterRewardInfo(StageDifficulty stageDifficulty) => stageDifficulty switch
    {
        StageDifficulty.Normal => NormalChapterRewardInfo,
        StageDifficulty.Hard => HardChapterRewardInfo,
        StageDifficulty.VeryHard => VeryHardChapterRewardInfo,
        _ => throw new ArgumentOutOfRangeException(nameof(stageDifficulty), $"can not find reward info. difficulty : {stageDifficulty}"),
    };
}
