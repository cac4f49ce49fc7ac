/*
 * Finds the script lines of a story and the names, effects, emotions and strategy stages that go
 * with them. On load it notes which of the script tables holds each group and indexes the small
 * tables by hash. GetScenarioGroup later uses that note to read one table, group its lines and
 * translate those of the wanted group. The lines of the table read last are kept in lastRead until
 * another table is needed or the data is loaded again. Lookups that take a string hash it first,
 * while those that take a uint expect the hash.
 */
namespace Zorv.Data;

/// <summary>
/// The stories. Their lines are the bulk of all tables: only the place of each group is kept, and its table is read again when it is
/// played.
/// </summary>
public class ScenarioData : DataBase, IRawDataReader
{
    /// <summary>A line's index is its place in the sheet that its table came from.</summary>
    private const int excelIndexBias = 3;

    /// <summary>
    /// The order counts: when two tables hold the same group id, the earlier entry here is the one
    /// that is played. A new script table has to be added here to be loaded and searched.
    /// </summary>
    private static readonly ScriptTable[] scriptTables =
    [
        ScriptTable.Of<ScenarioScriptContentExcelTable, ScenarioScriptContentExcel>(),
        ScriptTable.Of<ScenarioScriptEvent1ExcelTable, ScenarioScriptEvent1Excel>(),
        ScriptTable.Of<ScenarioScriptEvent2ExcelTable, ScenarioScriptEvent2Excel>(),
        ScriptTable.Of<ScenarioScriptEvent3ExcelTable, ScenarioScriptEvent3Excel>(),
        ScriptTable.Of<ScenarioScriptEvent4ExcelTable, ScenarioScriptEvent4Excel>(),
        ScriptTable.Of<ScenarioScriptEvent5ExcelTable, ScenarioScriptEvent5Excel>(),
        ScriptTable.Of<ScenarioScriptFavor1ExcelTable, ScenarioScriptFavor1Excel>(),
        ScriptTable.Of<ScenarioScriptFavor2ExcelTable, ScenarioScriptFavor2Excel>(),
        ScriptTable.Of<ScenarioScriptFavor3ExcelTable, ScenarioScriptFavor3Excel>(),
        ScriptTable.Of<ScenarioScriptFavor4ExcelTable, ScenarioScriptFavor4Excel>(),
        ScriptTable.Of<ScenarioScriptFavor5ExcelTable, ScenarioScriptFavor5Excel>(),
        ScriptTable.Of<ScenarioScriptGroup1ExcelTable, ScenarioScriptGroup1Excel>(),
        ScriptTable.Of<ScenarioScriptGroup2ExcelTable, ScenarioScriptGroup2Excel>(),
        ScriptTable.Of<ScenarioScriptGroup3ExcelTable, ScenarioScriptGroup3Excel>(),
        ScriptTable.Of<ScenarioScriptGroup4ExcelTable, ScenarioScriptGroup4Excel>(),
        ScriptTable.Of<ScenarioScriptGroup5ExcelTable, ScenarioScriptGroup5Excel>(),
        ScriptTable.Of<ScenarioScriptMain1ExcelTable, ScenarioScriptMain1Excel>(),
        ScriptTable.Of<ScenarioScriptMain2ExcelTable, ScenarioScriptMain2Excel>(),
        ScriptTable.Of<ScenarioScriptMain3ExcelTable, ScenarioScriptMain3Excel>(),
        ScriptTable.Of<ScenarioScriptMain4ExcelTable, ScenarioScriptMain4Excel>(),
        ScriptTable.Of<ScenarioScriptMain5ExcelTable, ScenarioScriptMain5Excel>(),
    ];

    /// <summary>
    /// Maps a group id to the table that holds its lines, so one lookup tells which table to read.
    /// </summary>
    private Dictionary<long, ScriptTable> groupTypes = [];
    /// <summary>
    /// The key is the hash of the character's name as FindCharacter computes it, not the text.
    /// </summary>
    private Dictionary<uint, ScenarioCharacterNameExcel> nameDictionary = [];
    private Dictionary<uint, ScenarioBGEffectExcel> bgEffectTable = [];
    private Dictionary<uint, ScenarioBGNameExcel> bgNameTable = [];
    private Dictionary<uint, ScenarioEffectExcel> effectTable = [];
    private Dictionary<uint, ScenarioCharacterEmotionExcel> emotionTable = [];
    private Dictionary<uint, ScenarioTransitionExcel> transitionTable = [];
    private Dictionary<uint, ScenarioCharacterSituationSet> situationTable = [];
    private Dictionary<long, StoryStrategyStageInfo> _storyStrategyStageInfoDict = [];
    /// <summary>
    /// The table read last, with its lines grouped by group id. Each line carries its zero-based
    /// place in the whole table, taken before the grouping. Both parts are null until the first
    /// read.
    /// </summary>
    private (ScriptTable? Table, ILookup<long, (IScenarioScriptExcel Row, int Index)>? Lines) lastRead;

    public string RawDataPath { get; set; } = "";

    protected override void LoadAllTablesFromAsset()
    {
        // Each entry loads its own table type through this object, because the list hides the
        // types.
        foreach (var table in scriptTables)
            table.Load(this);
        LoadTableFromAsset<ScenarioBGEffectExcelTable>();
        LoadTableFromAsset<ScenarioBGNameExcelTable>();
        LoadTableFromAsset<ScenarioEffectExcelTable>();
        LoadTableFromAsset<ScenarioCharacterEmotionExcelTable>();
        LoadTableFromAsset<ScenarioCharacterNameExcelTable>();
        LoadTableFromAsset<ScenarioCharacterSituationSetExcelTable>();
        LoadTableFromAsset<ScenarioTransitionExcelTable>();
        LoadTableFromAsset<StoryStrategyExcelTable>();
        LoadTableFromAsset<ScenarioModeExcelTable>();
    }

    protected override void LoadDataFromTables()
    {
        // Lines kept from before the load must not answer for the new tables, so the cache is
        // dropped together with the group index.
        lastRead = default;
        groupTypes = [];
        // Groups gives one id per row, so the same id comes many times; TryAdd ignores the repeats
        // and keeps the first table that named the group.
        foreach (var table in scriptTables)
            foreach (var group in table.Groups())
                groupTypes.TryAdd(group, table);
        nameDictionary = DataManager.GetTable<ScenarioCharacterNameExcelTable>().Rows().LastBy(row => row.CharacterName);
        bgEffectTable = DataManager.GetTable<ScenarioBGEffectExcelTable>().Rows().LastBy(row => row.Name);
        bgNameTable = DataManager.GetTable<ScenarioBGNameExcelTable>().Rows().LastBy(row => row.Name);
        effectTable = DataManager.GetTable<ScenarioEffectExcelTable>().Rows().LastBy(row => row.Name);
        emotionTable = DataManager.GetTable<ScenarioCharacterEmotionExcelTable>().Rows().LastBy(row => row.Name);
        transitionTable = DataManager.GetTable<ScenarioTransitionExcelTable>().Rows().LastBy(row => row.Name);
        // Each row is wrapped once here, and lookups hand out that same object.
        situationTable = DataManager.GetTable<ScenarioCharacterSituationSetExcelTable>().Rows()
            .LastBy(row => row.Name, row => new ScenarioCharacterSituationSet(row));

        // Turns the link around: mode rows point at strategy stages, and here each stage id leads
        // to its mode row. Rows with StrategyId 0 belong to no strategy stage and are skipped. Two
        // rows that name the same stage stop the load with an exception, since the stage could
        // take only one of them.
        var modes = new Dictionary<long, ScenarioModeExcel>();
        foreach (var row in DataManager.GetTable<ScenarioModeExcelTable>().Rows())
            if (row.StrategyId is not 0 and var strategy && !modes.TryAdd(strategy, row))
                throw new DataException($"ScenarioModeExcelTable : StrategyId {strategy} 가 중복됩니다");
        // A stage that no mode row points at is still created, with a null mode.
        _storyStrategyStageInfoDict = DataManager.GetTable<StoryStrategyExcelTable>().Rows().FirstBy(row => row.Id)
            .ToDictionary(pair => pair.Key, pair => new StoryStrategyStageInfo(pair.Value, modes.Optional(pair.Key), ""));
    }

    // Scripts.

    public bool HasScenarios(long groupId) => groupTypes.ContainsKey(groupId);

    /// <summary>
    /// New records at every call; null for an unknown group. The table read last is kept, as stories are played one after another.
    /// </summary>
    public IEnumerable<ScenarioScriptInfo>? GetScenarioGroup(long groupId)
    {
        // Null means that no script table has the group, which HasScenarios tells without reading
        // a table.
        if (!groupTypes.TryGetValue(groupId, out var table))
            return null;
        // Reading and grouping a table is the costly step, so it is done only when the wanted
        // group lies in a table other than the last one. Asking in turn for groups from two tables
        // reads a table at each call.
        if (lastRead.Table != table)
            lastRead = (table, table.Read(this).Select((row, index) => (row, index)).ToLookup(line => line.row.GroupId));
        // The reported index counts from the start of the table, not of the group: the table's
        // first line gets 0 + 3 = 3, the line at place 10 gets 13. Lines that translate to null
        // are dropped, so a group can give fewer records than it has rows. ToArray finishes the
        // work now, so the result does not depend on what lastRead holds later.
        return lastRead.Lines![groupId].Select(line => ScenarioScriptInfo.TranslateScript(line.Row, line.Index + excelIndexBias))
            .OfType<ScenarioScriptInfo>().ToArray();
    }

    // What the player of stories shows.

    public string GetScenarioCharacterName(string key) => FindCharacter(key) is ScenarioCharacterNameExcel row
        ? Player.Current.Language == Language.Kr ? row.NameKR : row.NameJP : "NO NAME in ScennarioCharacterNameExcel : " + key;

    /// <summary>
    /// Korean has its own column, and all other languages get the Japanese one. An unknown key
    /// gives a message with the key in it, not an empty text, so callers can't test for emptiness.
    /// </summary>
    public string GetScenarioCharacterNickname(string key) => FindCharacter(key) is ScenarioCharacterNameExcel row
        ? Player.Current.Language == Language.Kr ? row.NicknameKR : row.NicknameJP : "NO NICKNAME in ScennarioCharacterNameExcel : " + key;

    /// <summary>
    /// An unknown character gives an empty text here and for the prefab, unlike the name and
    /// nickname.
    /// </summary>
    public string GetScenarioCharacterSmallPortrait(string key) => FindCharacter(key)?.SmallPortrait ?? "";

    public string GetScenarioCharacterPrefab(string key) => FindCharacter(key)?.SpinePrefabName ?? "";

    public ScenarioCharacterShapes GetScenarioCharacterShape(string key) => FindCharacter(key)?.Shape ?? ScenarioCharacterShapes.None;

    public bool HasScenarioCharacter(string key) => FindCharacter(key) != null;

    /// <summary>
    /// The one place where a character's text key becomes a hash; all character lookups by text
    /// pass through it. Null when the name is unknown.
    /// </summary>
    private ScenarioCharacterNameExcel? FindCharacter(string key) => nameDictionary.Optional(XXHashService.CalculateHash(key));

    public bool TryGetBgNameExcel(uint key, out ScenarioBGNameExcel excel) => bgNameTable.TryGetValue(key, out excel);

    public bool TryGetBgEffectExcel(uint key, out ScenarioBGEffectExcel excel) => bgEffectTable.TryGetValue(key, out excel);

    public bool TryGetEffectExcel(uint key, out ScenarioEffectExcel excel) => effectTable.TryGetValue(key, out excel);

    public bool HasEffectExcel(uint key) => effectTable.ContainsKey(key);

    /// <summary>
    /// For callers without an instance: it asks the registered ScenarioData and answers false when
    /// there is none.
    /// </summary>
    public static bool HasEffect(uint key) => DataManager.Get<ScenarioData>()?.HasEffectExcel(key) == true;

    /// <summary>
    /// Expects the hash of the effect's name and returns an empty text when it is unknown.
    /// </summary>
    public string GetCharacterEffect(uint hashKey) => effectTable.TryGetValue(hashKey, out var row) ? row.EffectName : "";

    public bool HasCharacterEmotionExcel(uint key) => emotionTable.ContainsKey(key);

    /// <summary>
    /// Hashes the text and asks the overload above, so both give the same answer for the same name.
    /// </summary>
    public bool HasCharacterEmotionExcel(string strKey) => HasCharacterEmotionExcel(XXHashService.CalculateHash(strKey));

    public static bool HasCharacteEmotion(uint key) => DataManager.Get<ScenarioData>()?.HasCharacterEmotionExcel(key) == true;

    public string GetCharacterEmotion(uint hashKey) => emotionTable.TryGetValue(hashKey, out var row) ? row.EmoticonName : "";

    public bool HasTransition(uint key) => transitionTable.ContainsKey(key);

    public bool TryGetTransition(uint key, out ScenarioTransitionExcel excel) => transitionTable.TryGetValue(key, out excel);

    public bool HasSituationInfo(uint hashKey) => situationTable.ContainsKey(hashKey);

    public bool TryGetSituaionInfo(uint hashKey, out ScenarioCharacterSituationSet? info) => situationTable.TryGetValue(hashKey, out info);

    public bool TryGetStoryStrategyStageInfo(long storyStrategyId, out StoryStrategyStageInfo? info) =>
        _storyStrategyStageInfoDict.TryGetValue(storyStrategyId, out info);

    /// <summary>
    /// The array is new at each call, but the stage objects in it are the stored ones; changing one
    /// changes it for everybody.
    /// </summary>
    public StoryStrategyStageInfo[] GetAllStoryStrategyStageInfo() => [.. _storyStrategyStageInfoDict.Values];

    /// <summary>Stories are always downloaded whole.</summary>
    public bool TryGetSplitDownloadList(long groupId, out ScenarioSplitDonwloadData? data)
    {
        data = null;
        return false;
    }

    public override bool ValidateExcel()
    {
        // A ScenarioModeId of 0 marks a stage without a usable mode. It is only logged: the method
        // returns true and the stage stays available.
        foreach (var stage in _storyStrategyStageInfoDict.Values.Where(stage => stage.ScenarioModeId == 0))
            DataValidator.WriteErrorLog($"Stage {stage.UniqueId} does not have proper ScenarioModeId: {stage.ScenarioModeId}");
        return true;
    }

    /// <summary>
    /// Three delegates that hide the table and row types, so that tables of different types fit
    /// into one array. Load brings in the table, Groups lists the ids of its rows, and Read fetches
    /// the lines again for playing.
    /// </summary>
    private sealed record ScriptTable(Action<ScenarioData> Load, Func<IEnumerable<long>> Groups,
        Func<ScenarioData, IEnumerable<IScenarioScriptExcel>> Read)
    {
        /// <summary>
        /// Groups takes the table that DataManager holds, while Read goes through ReadTable of the
        /// given ScenarioData. The rows are structs, and the cast to the interface boxes each one,
        /// which is why Read is kept for the moment of playing.
        /// </summary>
        public static ScriptTable Of<TTable, TRow>() where TTable : struct, ITable<TRow>, ITableRoot where TRow : struct,
            IScenarioScriptExcel => new(
            data => data.LoadTableFromAsset<TTable>(),
            () => DataManager.GetTable<TTable>().Rows().Select(row => row.GroupId),
            data => data.ReadTable<TTable>().Rows().Select(row => (IScenarioScriptExcel)row));
    }
}

/// <summary>What a story needs beyond the first download.</summary>
public class ScenarioSplitDonwloadData
{
    /// <summary>
    /// Runs parallel to PopupFileNames: entry i of both lists comes from the same Add call, so
    /// adding to one list alone breaks the pairing.
    /// </summary>
    public List<uint> BGNames = [];
    public List<string> PopupFileNames = [];

    public void Add(uint bgName, string popupFileNames)
    {
        BGNames.Add(bgName);
        PopupFileNames.Add(popupFileNames);
    }
}
