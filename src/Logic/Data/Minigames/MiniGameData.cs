/*
 * Turns the tables for rhythm stages, songs, missions and play guides into dictionaries that
 * answer by id or by event. LoadDataFromTables builds the stages, songs and guides completely, but
 * keeps the missions as bare rows. DataPreprocessing then joins each mission row with the season
 * of its event, so EventContentData has to be loaded before it runs. Until it has run for the
 * first time, mission lookups find nothing, while stage and song lookups already answer.
 */
using System.Diagnostics.CodeAnalysis;

namespace Zorv.Data;

/// <summary>The rhythm game's songs and stages, and the missions of all minigames.</summary>
public class MiniGameData : DataBase
{
    private Dictionary<long, MiniGameRhythmData> miniGameRhythmDic = [];
    /// <summary>
    /// Kept as rows because the season dates that a mission needs are not at hand until
    /// DataPreprocessing.
    /// </summary>
    private Dictionary<long, MiniGameMissionExcel> missionExcelDic = [];
    private Dictionary<long, MiniGameMissionInfo> missionInfoDic = [];
    private Dictionary<long, List<MiniGameMissionInfo>> missionInfoByEventId = [];
    private Dictionary<long, List<EventContentPlayGuideInfo>> playGuideExcelDic = [];
    private Dictionary<long, List<MiniGameRhythmBgmInfo>> minigameRhythmBgmDic = [];
    /// <summary>
    /// Holds the same song objects as minigameRhythmBgmDic, here without the grouping by event.
    /// </summary>
    private List<MiniGameRhythmBgmInfo> allRhythmBgmInfo = [];

    public IEnumerable<MiniGameMissionExcel> MiniGameMissionExcels => missionExcelDic.Values;
    public IEnumerable<MiniGameMissionInfo> MissionInfos => missionInfoDic.Values;
    public IEnumerable<MiniGameRhythmData> RhythmData => miniGameRhythmDic.Values;

    protected override void LoadAllTablesFromAsset()
    {
        LoadTableFromAsset<MiniGameRhythmExcelTable>();
        LoadTableFromAsset<MiniGameMissionExcelTable>();
        LoadTableFromAsset<MiniGameRhythmBgmExcelTable>();
        LoadTableFromAsset<MiniGamePlayGuideExcelTable>();
    }

    protected override void LoadDataFromTables()
    {
        // ToDictionary throws on a repeated UniqueId, so a faulty table stops the load here.
        miniGameRhythmDic = DataManager.GetTable<MiniGameRhythmExcelTable>().Rows()
            .ToDictionary(row => row.UniqueId, row => new MiniGameRhythmData(row));
        missionExcelDic = DataManager.GetTable<MiniGameMissionExcelTable>().Rows().ToDictionary(row => row.Id);
        // Sorted before the grouping, since nothing sorts the lists of the single events
        // afterwards.
        playGuideExcelDic = DataManager.GetTable<MiniGamePlayGuideExcelTable>().Rows().Select(row => new EventContentPlayGuideInfo(row))
            .OrderBy(guide => guide.DisplayOrder)
            .ListsBy(guide => guide.EventContentId);
        // A lookup answers an unknown key with an empty sequence, so a song without stages is
        // still made, with no difficulties. A stage whose song is missing stays reachable by its
        // own id only.
        var stages = miniGameRhythmDic.Values.ToLookup(stage => stage.RhythmBgmId);
        allRhythmBgmInfo = [.. DataManager.GetTable<MiniGameRhythmBgmExcelTable>().Rows()
            .Select(row => new MiniGameRhythmBgmInfo(row, stages[row.RhythmBgmId]))];
        minigameRhythmBgmDic = allRhythmBgmInfo.ListsBy(song => song.Excel.EventContentId);
    }

    public override void DataPreprocessing()
    {
        var events = DataManager.Get<EventContentData>()
            ?? throw new DataException("DataPreprocessing Event Mission, EventContent Data Empty.");
        var seasons = events.SeasonExcels.FirstBy(row => row.EventContentId);
        // A mission whose event has no season row stops the whole step with an exception, rather
        // than being left out.
        missionInfoDic = missionExcelDic.ToDictionary(pair => pair.Key, pair => new MiniGameMissionInfo(pair.Value,
            seasons.Optional(pair.Value.EventContentId)
                ?? throw new DataException("DataPreprocessing Event Mission, EventContentId Data Empty.")));
        missionInfoByEventId = missionInfoDic.Values.ListsBy(mission => mission.EventContentId);
    }

    public bool TryGetMiniGame(long uniqueId, [NotNullWhen(true)] out MiniGameStageData? data)
    {
        // An out argument must have exactly the dictionary's value type, so TryGetValue can't fill
        // one of the base type; the value is fetched and then widened.
        data = miniGameRhythmDic.GetValueOrDefault(uniqueId);
        return data != null;
    }

    public bool TryGetMiniGameRhythm(long uniqueId, [NotNullWhen(true)] out MiniGameRhythmData? data) =>
        miniGameRhythmDic.TryGetValue(uniqueId, out data);

    public MiniGameMissionInfo? Get(long uniqueId) => missionInfoDic.GetValueOrDefault(uniqueId);

    public bool TryGetMissionInfo(long uniqueId, [NotNullWhen(true)] out MiniGameMissionInfo? info) =>
        missionInfoDic.TryGetValue(uniqueId, out info);

    /// <summary>
    /// Hands out the stored list itself, so a caller that changes it changes later answers too.
    /// </summary>
    public bool TryGetMissionInfoByEventContentId(long eventContentId, [NotNullWhen(true)] out List<MiniGameMissionInfo>? infos) =>
        missionInfoByEventId.TryGetValue(eventContentId, out infos);

    public bool TryGetPlayGuide(long eventContentId, [NotNullWhen(true)] out List<EventContentPlayGuideInfo>? playGuide) =>
        playGuideExcelDic.TryGetValue(eventContentId, out playGuide);

    /// <summary>
    /// Searches the songs of the given event only; a song listed under another event is not found.
    /// FindBgmInfo searches across events.
    /// </summary>
    public bool TryGetBgmInfo(long eventContentId, long rhythmBgmId, [NotNullWhen(true)] out MiniGameRhythmBgmInfo? bgmInfo)
    {
        bgmInfo = GetBgmInfoList(eventContentId).Find(song => song.Excel.RhythmBgmId == rhythmBgmId);
        return bgmInfo != null;
    }

    /// <summary>
    /// An unknown event gives a new empty list, so callers need no null check; a known one gives
    /// the stored list.
    /// </summary>
    public List<MiniGameRhythmBgmInfo> GetBgmInfoList(long eventContentId) => minigameRhythmBgmDic.GetValueOrDefault(eventContentId) ?? [];

    public List<MiniGameRhythmBgmInfo> GetAllBgmInfoList() => allRhythmBgmInfo;

    /// <summary>The first event that has the song wins.</summary>
    public MiniGameRhythmBgmInfo? FindBgmInfo(long rhythmBgmId) =>
        minigameRhythmBgmDic.Values.SelectMany(songs => songs).FirstOrDefault(song => song.Excel.RhythmBgmId == rhythmBgmId);

    public override bool ValidateExcel()
    {
        // Repeats within the table have already failed in ToDictionary; here the remaining ids are
        // handed to the validator under this data's name.
        foreach (var id in miniGameRhythmDic.Keys)
            DataValidator.Validate_AddUniqueId(this, id);
        return true;
    }
}
