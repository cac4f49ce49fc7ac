/*
 * Fills the common stage description from a story strategy row and, if there is one, from the
 * scenario mode to which it belongs. The constructor copies the values and may load the hexa map;
 * fixed echelons, permitted characters and the stage name are looked up in other accessors on each
 * read.
 */
using System.Globalization;

namespace Zorv.Data;

/// <summary>A battle on a strategy map that belongs to an episode of the story.</summary>
public class StoryStrategyStageInfo : CampaignStageInfo
{
    public string FirstClearReportEventName;

    private readonly string stageNameLocalizeKey;

    public StoryStrategyStageInfo(StoryStrategyExcel row, ScenarioModeExcel? mode, string rawDataRoot)
    {
        UniqueId = row.Id;
        FixedStrategyId = row.Id;
        DevName = row.Name;
        WhiteListId = row.WhiteListId;
        FirstClearReportEventName = row.FirstClearReportEventName;
        stageNameLocalizeKey = row.Localize;
        BattleDuration = row.BattleDuration;
        StrategyMap = row.StrategyMap;
        BackgroundBG = row.StrategyMapBG;
        MaxTurn = row.MaxTurn;
        MaxEchelonCount = row.StageEnterEchelonCount;
        StageTopography = row.StageTopography;
        RecommandLevel = row.RecommandLevel;
        StrategyEnvironment = row.StrategyEnvironment;
        ContentType = row.ContentType;
        BGMId = row.BGMId;
        ClearScenarioID = [];
        DisplayReward = [];
        // ConstData must be registered by now, or this throws; a loader that builds these stages
        // can't run beside the one for ConstData.
        PlayTimeLimit = TimeSpan.FromSeconds(ConstData.CommonData.AdventureStrategyPlayTimeLimitInSeconds);
        // An empty root means no map is wanted. With a root, a missing map file makes PathOf
        // throw.
        if (rawDataRoot.Length > 0)
            HexaTileMap = HexaTileMap.LoadHexaMapData(RawMaps.PathOf(rawDataRoot, "HexaMap", StrategyMap));
        if (mode is ScenarioModeExcel episode)
        {
            ScenarioModeId = episode.ModeId;
            StageNumber = episode.EpisodeId.ToString(CultureInfo.InvariantCulture);
            PrerequisiteScenarioIds = episode.GetClearedModeIdArray();
        }
    }

    public long FixedStrategyId { get; set; }
    public long ScenarioModeId { get; set; }
    public long WhiteListId { get; set; }

    /// <summary>
    /// Null when CampaignData is not loaded or knows no strategy with this id.
    /// </summary>
    public FixedEchelonData[]? FixedEchelonDataList =>
        DataManager.Get<CampaignData>()?.GetFixedStrategyInfo(FixedStrategyId)?.FixedEchelonDataList;

    public HashSet<long>? StoryWhiteListCharacterIds => DataManager.Get<CharacterData>()?.GetWhiteListCharacterIds(WhiteListId);

    public override string GetStageName() => DataManager.Need<LocalizeData>().GetText(stageNameLocalizeKey);

    public override string GetStageNumber() => StageNumber ?? "";
}
