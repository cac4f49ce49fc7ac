/*
 * Turns the voice, music, interface sound and camera tables into dictionaries and answers lookups
 * against them. Each class names its tables in LoadAllTablesFromAsset, and LoadDataFromTables then
 * reads their rows back through DataManager, so the first has to come before the second. Until
 * both have run, the dictionaries are empty and lookups find nothing. Music takes two steps: a
 * screen or a raid phase leads to a row with a music id, and that id leads to the music itself.
 * Voices and animator sounds are found directly by hash or event.
 */
namespace Zorv.Data;

/// <summary>Voices, and the sounds that belong to the states of an animator. Names are looked up by their hash.</summary>
public class AudioData : DataBase
{
    private Dictionary<uint, VoiceExcel> voiceTable = [];
    private Dictionary<VoiceEvent, VoiceCommonExcel> commonTable = [];
    private Dictionary<string, VoiceSkillUseExcel> skillUseTable = [];
    private Dictionary<uint, VoiceLogicEffectExcel> logicEffectTable = [];
    private Dictionary<uint, VoiceLogicEffectExcel> logicEffectSelfTable = [];
    /// <summary>
    /// Outer key: the hash of the animator controller's name. Inner key: the hash of a state within
    /// that controller. The same state hash can therefore stand under several controllers.
    /// </summary>
    private Dictionary<uint, Dictionary<uint, AudioAnimatorExcel>> audioAnimatorTable = [];

    public IEnumerable<VoiceSkillUseExcel> SkillUseExcels => skillUseTable.Values;
    public IEnumerable<VoiceLogicEffectExcel> LogicEffectExcels => logicEffectTable.Values;
    public IEnumerable<VoiceLogicEffectExcel> LogicEffectSelfExcels => logicEffectSelfTable.Values;

    protected override void LoadAllTablesFromAsset()
    {
        LoadTableFromAsset<AudioAnimatorExcelTable>();
        LoadTableFromAsset<VoiceExcelTable>();
        LoadTableFromAsset<VoiceSkillUseExcelTable>();
        LoadTableFromAsset<VoiceLogicEffectExcelTable>();
        LoadTableFromAsset<VoiceCommonExcelTable>();
    }

    protected override void LoadDataFromTables()
    {
        // ToDictionary throws on a repeated key, so two rows for one VoiceEvent stop the load
        // here, before the tables below are filled.
        commonTable = DataManager.GetTable<VoiceCommonExcelTable>().Rows().ToDictionary(row => row.VoiceEvent);
        voiceTable = DataManager.GetTable<VoiceExcelTable>().Rows().ToDictionary(row => row.NameHash);
        // Rows are first gathered per controller, then each gathered list becomes a dictionary
        // with a single row per state. Grouping by state alone would mix up controllers that share
        // a state name.
        audioAnimatorTable = DataManager.GetTable<AudioAnimatorExcelTable>().Rows().ListsBy(row => row.ControllerNameHash)
            .ToDictionary(group => group.Key, group => group.Value.LastBy(row => row.StateNameHash));
        skillUseTable = DataManager.GetTable<VoiceSkillUseExcelTable>().Rows().ToDictionary(row => row.Name);
        // The split by Self lets one LogicEffectNameHash occur once in each half; twice within a
        // half throws. A lookup gives an empty sequence for a missing key, so a table without any
        // row of one kind still loads.
        var effects = DataManager.GetTable<VoiceLogicEffectExcelTable>().Rows().ToLookup(row => row.Self);
        logicEffectTable = effects[false].ToDictionary(row => row.LogicEffectNameHash);
        logicEffectSelfTable = effects[true].ToDictionary(row => row.LogicEffectNameHash);
    }

    public override bool ValidateData() => true;

    /// <summary>
    /// An unknown hash gives the default value of VoiceExcel and no exception. GetVoiceCommon
    /// differs in that its result tells a hit from a miss.
    /// </summary>
    public VoiceExcel GetVoiceData(uint voiceHash) => voiceTable.GetValueOrDefault(voiceHash);

    public bool GetVoiceCommon(VoiceEvent voiceEvent, out VoiceCommonExcel excel) => commonTable.TryGetValue(voiceEvent, out excel);

    /// <summary>
    /// Null means that the controller has no sounds. What comes back is the stored dictionary
    /// itself, so a caller that changes it changes the table for later callers.
    /// </summary>
    public Dictionary<uint, AudioAnimatorExcel>? GetAniStateAudioTable(uint controllerNameHash) =>
        audioAnimatorTable.GetValueOrDefault(controllerNameHash);

    /// <summary>
    /// The name is hashed just as it is given, with no trimming or change of case here.
    /// </summary>
    public Dictionary<uint, AudioAnimatorExcel>? GetAniStateAudioTable(string controllerName) =>
        GetAniStateAudioTable(XXHashService.CalculateHash(controllerName));
}

/// <summary>Background music, by its id, by screen and by the phase of a raid.</summary>
public class BGMData : DataBase
{
    private Dictionary<long, BGMExcel> bgmTable = [];
    /// <summary>
    /// The event is part of the key so that one screen can have different music in different
    /// events.
    /// </summary>
    private Dictionary<(uint UiName, long EventContentId), BGMUIExcel> uiTable = [];
    private Dictionary<(long StageId, long Phase), BGMRaidExcel> raidTable = [];

    protected override void LoadAllTablesFromAsset()
    {
        LoadTableFromAsset<BGMExcelTable>();
        LoadTableFromAsset<BGMUIExcelTable>();
        LoadTableFromAsset<BGMRaidExcelTable>();
    }

    protected override void LoadDataFromTables()
    {
        bgmTable = DataManager.GetTable<BGMExcelTable>().Rows().FirstBy(row => row.Id);
        uiTable = DataManager.GetTable<BGMUIExcelTable>().Rows().FirstBy(row => (row.UIPrefab, row.EventContentId));
        raidTable = DataManager.GetTable<BGMRaidExcelTable>().Rows().FirstBy(row => (row.StageId, row.PhaseIndex));
    }

    public override bool ValidateData() => true;

    public BGMExcel? GetBGMExcel(long bgmId) => bgmTable.Optional(bgmId);

    /// <summary>
    /// Null comes from either step: no row for this screen and event, or a row whose BGMId isn't in
    /// bgmTable. With a row for event 5 that holds BGMId 12, asking for event 5 gives music 12, and
    /// asking for event 6 gives null.
    /// </summary>
    public BGMExcel? GetBGMExcelByUIName(string uiName, long eventContentId) =>
        OfScreen(uiName, eventContentId) is BGMUIExcel row ? GetBGMExcel(row.BGMId) : null;

    public BGMExcel? GetBGM2ndExcelByUIName(string uiName, long eventContentId) =>
        OfScreen(uiName, eventContentId) is BGMUIExcel row ? GetBGMExcel(row.BGMId2nd) : null;

    public BGMExcel? GetBGM3rdExcelByUIName(string uiName, long eventContentId) =>
        OfScreen(uiName, eventContentId) is BGMUIExcel row ? GetBGMExcel(row.BGMId3rd) : null;

    /// <summary>
    /// Shared first step of the three lookups by screen. Both parts of the key have to match; there
    /// is no second try with another event id.
    /// </summary>
    private BGMUIExcel? OfScreen(string uiName, long eventContentId) =>
        uiTable.Optional((XXHashService.CalculateHash(uiName), eventContentId));

    /// <summary>
    /// Works like the lookup by screen, with stage and phase as the key. A phase without its own
    /// row gives null and doesn't take over the music of an earlier phase.
    /// </summary>
    public BGMExcel? GetBGMExcelByRaidData(long stageId, long phaseIndex) =>
        raidTable.TryGetValue((stageId, phaseIndex), out var row) ? GetBGMExcel(row.BGMId) : null;
}

public class SoundData : DataBase
{
    private Dictionary<string, SoundUIExcel> soundUITable = [];

    protected override void LoadAllTablesFromAsset() => LoadTableFromAsset<SoundUIExcelTable>();

    protected override void LoadDataFromTables() =>
        soundUITable = DataManager.GetTable<SoundUIExcelTable>().Rows().LastBy(row => row.SoundUniqueId);

    /// <summary>
    /// An unknown name gives the empty text, so callers needn't check for null.
    /// </summary>
    public string GetSoundUIPath(string uniqueName) => soundUITable.TryGetValue(uniqueName, out var row) ? row.Path : "";

    /// <summary>
    /// Hands over the numeric ID of each row, which is separate from SoundUniqueId, the text by
    /// which sounds are looked up.
    /// </summary>
    public override bool ValidateExcel()
    {
        foreach (var row in soundUITable.Values)
            DataValidator.Validate_AddUniqueId(this, row.ID);
        return true;
    }
}

public class CameraData : DataBase
{
    private Dictionary<long, CameraExcel> dic = [];

    protected override void LoadAllTablesFromAsset() => LoadTableFromAsset<CameraExcelTable>();

    /// <summary>
    /// Two cameras with one UniqueId make ToDictionary throw while loading, ahead of any
    /// validation.
    /// </summary>
    protected override void LoadDataFromTables() => dic = DataManager.GetTable<CameraExcelTable>().Rows().ToDictionary(row => row.UniqueId);

    public bool TryGetValue(long id, out CameraExcel excel) => dic.TryGetValue(id, out excel);

    public override bool ValidateExcel()
    {
        foreach (var id in dic.Keys)
            DataValidator.Validate_AddUniqueId(this, id);
        return true;
    }
}
