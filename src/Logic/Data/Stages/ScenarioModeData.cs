/*
 * Answers what the story browser asks about episodes: their order, visibility, prerequisites and
 * rewards. Loading indexes the mode rows by id first, since rewards, prerequisites and the sorted
 * visible lists are all derived from that index. Most browsing queries go through Visible, which
 * gives the sorted rows of one type without the hidden ones. Queries that need hidden rows read
 * the full dictionary. Rows are structs, so a failed search shows as an empty row, tested with
 * IsEmpty, and not as null.
 */
using System.Diagnostics.CodeAnalysis;

namespace Zorv.Data;

public class ScenarioModeRewardInfo(ScenarioModeRewardExcel row)
{
    public long ScenarioModeRewardId { get; } = row.ScenarioModeRewardId;
    public RewardTag RewardTag { get; } = row.RewardTag;
    public ParcelInfo RewardParcel { get; } = new(row.RewardParcelType, row.RewardParcelId, row.RewardParcelAmount, (long)row.RewardProb);
    public bool IsDisplayed { get; } = row.IsDisplayed;
}

/// <summary>
/// The episodes of the story browser: volumes of chapters of episodes, for each type of story. Replays have no such order, so most answers
/// for them are none.
/// </summary>
public class ScenarioModeData : DataBase
{
    private Dictionary<long, ScenarioModeExcel> scenarioModeExcelDictionary = [];
    /// <summary>
    /// Keyed by mode id, although the table groups rewards by reward id; modes that share a reward
    /// id share one list.
    /// </summary>
    private Dictionary<long, List<ScenarioModeRewardExcel>> scenarioModeRewardDictionary = [];
    private Dictionary<long, List<long>> scenarioModePrerequisiteIds = [];
    /// <summary>
    /// Holds no hidden rows and is sorted by volume, chapter and episode. The methods for the
    /// first, next and previous entry rely on that order.
    /// </summary>
    private Dictionary<ScenarioModeTypes, List<ScenarioModeExcel>> visibleByType = [];
    private long? LofVolumeId;

    public Dictionary<long, (StageDifficulty Difficulty, int Step, long Condition)> EventConquestConditions { get; private set; } = [];
    public Dictionary<long, (long Group, long Boss)> EventWorldRaidBossIds { get; private set; } = [];

    /// <summary>
    /// A new list at each access, hidden rows included; ModeExcels leaves them out and filters anew
    /// at each enumeration.
    /// </summary>
    public List<ScenarioModeExcel> ScenarioModeExcels => [.. scenarioModeExcelDictionary.Values];
    public IEnumerable<ScenarioModeExcel> ModeExcels => scenarioModeExcelDictionary.Values.Where(row => !row.Hide);

    protected override void LoadAllTablesFromAsset()
    {
        LoadTableFromAsset<ScenarioModeExcelTable>();
        LoadTableFromAsset<ScenarioModeRewardExcelTable>();
    }

    protected override void LoadDataFromTables()
    {
        // Dropping rows of type None before grouping means that a group made only of such rows
        // does not exist, so its mode counts as having no rewards.
        var rewards = DataManager.GetTable<ScenarioModeRewardExcelTable>().Rows().Where(row => row.RewardParcelType != ParcelType.None)
            .ListsBy(row => row.ScenarioModeRewardId);
        var rows = DataManager.GetTable<ScenarioModeExcelTable>().Rows().ToList();
        scenarioModeExcelDictionary = rows.LastBy(row => row.ModeId);
        scenarioModeRewardDictionary = scenarioModeExcelDictionary.Where(pair => rewards.ContainsKey(pair.Value.ScenarioModeRewardId))
            .ToDictionary(pair => pair.Key, pair => rewards[pair.Value.ScenarioModeRewardId]);
        // Taken from the rows themselves, not from the dictionary by mode id, and keyed by event
        // below.
        var ofEvents = rows.Where(row => row.EventContentId > 0).ToList();
        EventConquestConditions = ofEvents.Where(row => row.EventContentType == EventContentType.Conquest)
            .LastBy(row => row.EventContentId, row => (row.MapDifficulty, row.StepIndex, row.EventContentCondition));
        EventWorldRaidBossIds = ofEvents.Where(row => row.EventContentType == EventContentType.WorldRaid)
            .LastBy(row => row.EventContentId, row => (row.EventContentConditionGroup, row.EventContentCondition));
        // Prerequisites walks scenarioModeExcelDictionary, so that has to be filled by now.
        scenarioModePrerequisiteIds = scenarioModeExcelDictionary.Keys.ToDictionary(id => id, Prerequisites);
        visibleByType = ModeExcels.OrderBy(row => row.VolumeId).ThenBy(row => row.ChapterId).ThenBy(row => row.EpisodeId)
            .ListsBy(row => row.ModeType);
    }

    /// <summary>Everything that must be cleared before, however far back. A circle in the table ends where it began.</summary>
    private List<long> Prerequisites(long modeId)
    {
        // Holds the ids found so far and also stops the walk: an id is pushed only when it is new.
        // If 3 needs 2 and 2 needs 1, mode 3 gets [1, 2]. If 1 needs 3 again, the start id is
        // refused and the walk ends. An id without a row is listed but leads no further.
        var known = new HashSet<long>();
        var open = new Stack<long>([modeId]);
        while (open.TryPop(out var id))
            if (scenarioModeExcelDictionary.TryGetValue(id, out var row))
                foreach (var before in row.GetClearedModeIdArray())
                    if (before != 0 && before != modeId && known.Add(before))
                        open.Push(before);
        // Sorted by id, which need not be the order in which the modes are played.
        return [.. known.Order()];
    }

    /// <summary>
    /// Null stands for Replay alone; another type without visible rows gives an empty list. Callers
    /// that use ?. pass this difference on.
    /// </summary>
    private List<ScenarioModeExcel>? Visible(ScenarioModeTypes type) =>
        type == ScenarioModeTypes.Replay ? null : visibleByType.GetValueOrDefault(type) ?? [];

    public bool TryGetModeExcel(long modeId, out ScenarioModeExcel excel) => scenarioModeExcelDictionary.TryGetValue(modeId, out excel);

    /// <summary>
    /// Throws for an unknown id, and so does GetEpisodeLocalizeKey, which uses it; TryGetModeExcel
    /// is the form for ids that may be missing.
    /// </summary>
    public ScenarioModeExcel GetScenarioMode(long modeId) => scenarioModeExcelDictionary[modeId];

    public List<ScenarioModeExcel> GetModeExcels(long volumeId, long chapterId) =>
        [.. scenarioModeExcelDictionary.Values.Where(row => row.VolumeId == volumeId && row.ChapterId == chapterId)];

    public IEnumerable<ScenarioModeExcel>? GetExcels(ScenarioModeTypes type) => Visible(type);

    /// <summary>
    /// With hidden rows included the result comes straight from the dictionary: it is not sorted by
    /// episode, and Replay gives a sequence instead of null.
    /// </summary>
    public IEnumerable<ScenarioModeExcel>? GetExcels(ScenarioModeTypes type, long volumeId, bool includeHidden) => includeHidden
        ? scenarioModeExcelDictionary.Values.Where(row => row.ModeType == type && row.VolumeId == volumeId)
        : Visible(type)?.Where(row => row.VolumeId == volumeId);

    public IEnumerable<ScenarioModeExcel>? GetExcels(ScenarioModeTypes type, long volumeId, long chapterId) =>
        Visible(type)?.Where(row => row.VolumeId == volumeId && row.ChapterId == chapterId);

    public IEnumerable<long>? GetVolumeIds(ScenarioModeTypes type, ScenarioModeReplayTypes replayType) =>
        Visible(type)?.Select(row => row.VolumeId).Distinct();

    /// <summary>
    /// The rows are sorted, so the chapter ids of a volume come out ascending, which the next and
    /// previous lookups need.
    /// </summary>
    public IEnumerable<long>? GetChapterIds(ScenarioModeTypes type, long volumeId, bool onlyOpen) =>
        Visible(type)?.Where(row => row.VolumeId == volumeId && (!onlyOpen || row.Open)).Select(row => row.ChapterId).Distinct();

    public IEnumerable<long>? GetModeIds(ScenarioModeTypes type, ScenarioModeReplayTypes replayType, long volumeId, long chapterId) =>
        GetExcels(type, volumeId, chapterId)?.Select(row => row.ModeId);

    /// <summary>
    /// Has to search the full dictionary, because the visible lists contain no hidden row.
    /// </summary>
    public bool HasHiddenModeId(ScenarioModeTypes type, ScenarioModeReplayTypes replayType, long volumeId, long chapterId) =>
        type != ScenarioModeTypes.Replay
        && scenarioModeExcelDictionary.Values.Any(row => row.Hide && row.ModeType == type && row.VolumeId == volumeId
            && row.ChapterId == chapterId);

    /// <summary>
    /// The first open episode of the volume. Throws when there is none, which includes Replay; the
    /// overload with a chapter does not look at Open.
    /// </summary>
    public ScenarioModeExcel GetFirstEpisode(ScenarioModeTypes type, long volumeId) =>
        (Visible(type) ?? []).First(row => row.VolumeId == volumeId && row.Open);

    public ScenarioModeExcel GetFirstEpisode(ScenarioModeTypes type, long volumeId, long chapterId) =>
        (GetExcels(type, volumeId, chapterId) ?? []).First();

    /// <summary>
    /// With chapters 1, 2 and 4, the one after 2 is 4, and after 4 comes 0 for none.
    /// </summary>
    public long GetNextChapterId(ScenarioModeTypes type, long volumeId, long currentChapter) =>
        GetChapterIds(type, volumeId, false)?.FirstOrDefault(id => id > currentChapter) ?? 0;

    /// <summary>
    /// Takes the last of the smaller ids, hence the nearest: with chapters 1, 2 and 4, the one
    /// before 4 is 2, and before 1 it is 0.
    /// </summary>
    public long GetPrevChapterId(ScenarioModeTypes type, long volumeId, long currentChapter) =>
        GetChapterIds(type, volumeId, false)?.LastOrDefault(id => id < currentChapter) ?? 0;

    /// <summary>
    /// The chapter that a player of the volume goes on with: that of the first episode not yet cleared, else the first one.
    /// </summary>
    public long GetLastChapterByModeId(ScenarioModeTypes type, long volumeId, IEnumerable<long>? clearModeIds)
    {
        var cleared = clearModeIds?.ToHashSet() ?? [];
        var episodes = GetExcels(type, volumeId, false) ?? [];
        // If chapter 1 has modes 10 and 11 and chapter 2 has 20, clearing 10 and 11 leads to
        // chapter 2. With nothing cleared or everything cleared, next stays empty and the first
        // chapter is returned. A volume without visible episodes gives 0.
        var next = cleared.Count == 0 ? default : episodes.FirstOrDefault(row => !cleared.Contains(row.ModeId));
        return !next.IsEmpty ? next.ChapterId : episodes.Select(row => row.ChapterId).FirstOrDefault();
    }

    /// <summary>
    /// The first visible episode decides for the whole volume, and a volume without one is closed.
    /// Replay is answered before GetExcels, which would return null for it.
    /// </summary>
    public bool IsVolumeOpen(ScenarioModeTypes type, long volumeId) =>
        type == ScenarioModeTypes.Replay || (GetExcels(type, volumeId, false)!.FirstOrDefault() is { IsEmpty: false } first && first.Open);

    public bool HasVolume(ScenarioModeTypes type, long volumeId) => Visible(type)?.Exists(row => row.VolumeId == volumeId) == true;

    public Club GetClubByVolumeId(ScenarioModeTypes type, long volumeId) =>
        GetExcels(type, volumeId, false)?.FirstOrDefault() is { IsEmpty: false } first ? first.NeedClub : Club.None;

    /// <summary>
    /// The front scenarios of the first visible main episode; null when there is no such episode.
    /// </summary>
    public List<long>? GetFirstMainScenarioGroups() =>
        Visible(ScenarioModeTypes.Main) is [var first, ..] ? [.. first.GetFrontScenarioGroupIdArray()] : null;

    public bool TryGetScenarioModeExcelsWhenStageSelect([NotNullWhen(true)] out List<ScenarioModeExcel>? modeExcels)
    {
        // Main gives a list even when it has no rows, so FindAll can be called directly. An empty
        // result is turned into null to match the false that is returned.
        modeExcels = Visible(ScenarioModeTypes.Main)!.FindAll(row => row.ClearedStageId != 0);
        if (modeExcels.Count == 0)
            modeExcels = null;
        return modeExcels != null;
    }

    public string GetEpisodeLocalizeKey(long modeId)
    {
        var row = GetScenarioMode(modeId);
        return $"{row.ModeType}_Episode_Title_{row.VolumeId}_{row.ChapterId}_{row.EpisodeId}";
    }

    /// <summary>
    /// Each loaded mode has an entry, so a mode without prerequisites gives true and an empty list;
    /// false means that the mode is unknown.
    /// </summary>
    public bool TryGetPrerequisiteModeIds(long modeId, [NotNullWhen(true)] out List<long>? prerequisiteIds) =>
        scenarioModePrerequisiteIds.TryGetValue(modeId, out prerequisiteIds);

    public bool TryGetLofVolumeId(out long volumeId)
    {
        // The search stops once a volume has been found and kept. While none is found, each call
        // searches again and returns false with 0.
        if (LofVolumeId == null && scenarioModeExcelDictionary.Values.FirstOrDefault(row => row.Lof) is { IsEmpty: false } row)
            LofVolumeId = row.VolumeId;
        volumeId = LofVolumeId ?? 0;
        return LofVolumeId != null;
    }

    public bool TryGetRewardInfos(long modeId, [NotNullWhen(true)] out IEnumerable<ScenarioModeRewardInfo>? rewardExcels)
    {
        rewardExcels = scenarioModeRewardDictionary.GetValueOrDefault(modeId)?.ConvertAll(row => new ScenarioModeRewardInfo(row));
        return rewardExcels != null;
    }

    public bool TryGetRewards(long modeId, [NotNullWhen(true)] out List<ParcelInfo>? parcelInfos)
    {
        parcelInfos = scenarioModeRewardDictionary.GetValueOrDefault(modeId)?.ConvertAll(row =>
            new ScenarioModeRewardInfo(row).RewardParcel);
        return parcelInfos != null;
    }

    /// <summary>
    /// False also when the mode has rewards but none is displayed; parcelInfos is then an empty
    /// list, and it is null only when the mode has no rewards.
    /// </summary>
    public bool TryGetDisplayedRewards(long modeId, out List<ParcelInfo>? parcelInfos)
    {
        parcelInfos = scenarioModeRewardDictionary.GetValueOrDefault(modeId)?.FindAll(row => row.IsDisplayed)
            .ConvertAll(row => new ScenarioModeRewardInfo(row).RewardParcel);
        return parcelInfos is { Count: > 0 };
    }

    public override bool ValidateExcel()
    {
        foreach (var id in scenarioModeExcelDictionary.Keys)
            DataValidator.Validate_AddUniqueId(this, id);
        return true;
    }
}
