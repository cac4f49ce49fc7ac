using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Zorv.Battles;

/// <summary>Where skill definitions lie and how they are enciphered. The content builder writes them by the same rules.</summary>
public static class SkillDataFile
{
    /// <summary>The patcher has laid each group as a file of its own beside the archives.</summary>
    public static bool AreUnpacked { get; set; }

    /// <summary>Those files belong to the client: a thread with tables of its own reads its own archives.</summary>
    private static bool ReadsUnpacked => AreUnpacked && DataManager.OwnReader == null;

    public static uint KeyOf(string groupName) => XXHashService.CalculateHash(groupName);

    public static string PassPhrase(uint groupKey) =>
        Convert.ToBase64String(TableEncryptionService.XOR($"{groupKey}", BitConverter.GetBytes(groupKey)));

    public static string? ReadGroup(uint groupKey)
    {
        string text;
        if (ReadsUnpacked)
        {
            var path = Path.Combine(Folders.Persistent, "LevelSkill", $"{groupKey}.bytes");
            text = File.Exists(path) ? File.ReadAllText(path) : "";
        }
        else
        {
            text = TableService.Load($"RawData/Table/LevelSkill/{groupKey}", ".bytes");
        }
        if (string.IsNullOrEmpty(text))
            return null;
        try
        {
            return StringCipher.Decrypt(text, PassPhrase(groupKey));
        }
        catch (Exception error) when (ReadsUnpacked && error is System.Security.Cryptography.CryptographicException or FormatException)
        {
            // Without their marker all of them are unpacked anew at the next start.
            foreach (var marker in Directory.EnumerateFiles(Path.Combine(Folders.Persistent, "LevelSkill"), "*.dat"))
                File.Delete(marker);
            throw;
        }
    }

    /// <summary>A file of `RawData/Table/Battle`.</summary>
    public static string ReadBattleFile(string fileName) =>
        TableService.Load("RawData/Table/Battle/" + Path.GetFileNameWithoutExtension(fileName), ".json");
}

/// <summary>
/// What a battle asks besides the tables: the client's for the whole process, and one for each set of tables that a thread was lent. So
/// the server in the same process fights while the client clears and loads its own.
/// </summary>
public sealed class BattleDefinitions
{
    private static BattleDefinitions shared = new();

    public static BattleDefinitions Current => DataManager.OwnBattles ?? shared;

    public NewSkillDataRepository Skills { get; } = new();

    public LogicEffectDataRepository Effects { get; } = new();

    public GroundObstacleDataRepository Obstacles { get; } = new();

    public VisualEffectDataRepository Looks { get; } = new();

    /// <summary>On workers, beside the tables. What was begun ahead with them is taken over.</summary>
    public static void LoadShared()
    {
        if (DataManager.TakeBattlesAhead() is { Effects.FileName: not "" } begun)
            shared = begun;
        else
            shared.Load();
    }

    public void Load()
    {
        Looks.Load("SkillVisualEffectData.json");
        Effects.Load("LogicEffectData.json");
        Obstacles.Load("ObstacleData.json");
    }

    /// <summary>What a battle without a picture needs. Skills are read when they are first asked for.</summary>
    public void LoadForSimulation()
    {
        if (Effects.IsLoaded)
            return;
        Obstacles.LoadNow("ObstacleData.json");
        Effects.LoadNow("LogicEffectData.json");
    }
}

/// <summary>The skill definitions, by group. Groups are read when they are first asked for.</summary>
public sealed class NewSkillDataRepository
{
    private readonly Dictionary<int, uint> skillIdToGroupKeyDic = [];
    private readonly Dictionary<uint, List<NewSkillActionData>> skillActionDataDic = [];
    private readonly Dictionary<uint, List<PassiveSkillData>> passiveSkillDataDic = [];
    private readonly Dictionary<uint, List<ManualSkillData>> manualSkillDataDic = [];
    private readonly HashSet<uint> asked = [];

    public static NewSkillDataRepository Instance => BattleDefinitions.Current.Skills;

    public int Count => skillActionDataDic.Count + passiveSkillDataDic.Count + manualSkillDataDic.Count;

    public void Clear()
    {
        skillIdToGroupKeyDic.Clear();
        skillActionDataDic.Clear();
        passiveSkillDataDic.Clear();
        manualSkillDataDic.Clear();
        asked.Clear();
    }

    public bool Load(string path)
    {
        Clear();
        return true;
    }

    /// <summary>The definition whose band holds the level; none when the group or the level is not there.</summary>
    public SkillLogicData? FindSkill(string groupName, int level)
    {
        var key = Ask(groupName);
        return skillActionDataDic.TryGetValue(key, out var actions) ? Pick(actions, level)
            : passiveSkillDataDic.TryGetValue(key, out var passives) ? Pick(passives, level)
            : Pick(manualSkillDataDic.GetValueOrDefault(key), level);
    }

    public NewSkillActionData? FindActive(string groupName, int level = 0) =>
        Pick(skillActionDataDic.GetValueOrDefault(Ask(groupName)), level);

    public PassiveSkillData? FindPassive(string groupName, int level = 0) =>
        Pick(passiveSkillDataDic.GetValueOrDefault(Ask(groupName)), level);

    public ManualSkillData? FindManual(string groupName, int level) => Pick(manualSkillDataDic.GetValueOrDefault(Ask(groupName)), level);

    public bool IsSkillLevelValid(string groupName, int level)
    {
        var key = Ask(groupName);
        return (skillActionDataDic.GetValueOrDefault(key)?.Exists(skill => skill.MaxLevel >= level)
            ?? passiveSkillDataDic.GetValueOrDefault(key)?.Exists(skill => skill.MaxLevel >= level)
            ?? manualSkillDataDic.GetValueOrDefault(key)?.Exists(skill => skill.MaxLevel >= level)) == true;
    }

    public uint FindSkillGroupKey(int skillId) =>
        TryFindSkillGroupKey(skillId, out var key) ? key : throw new KeyNotFoundException($"No loaded skill group has the id {skillId}.");

    public bool TryFindSkillGroupKey(int skillId, out uint groupKey) => skillIdToGroupKeyDic.TryGetValue(skillId, out groupKey);

    private uint Ask(string groupName)
    {
        var key = SkillDataFile.KeyOf(groupName);
        if (!asked.Contains(key))
            LoadLevelSkillDataGroup(key);
        return key;
    }

    private static T? Pick<T>(List<T>? bands, int level) where T : SkillLogicData
    {
        if (bands is not { Count: > 1 })
            return bands?.FirstOrDefault();
        foreach (var band in bands)
            if (band.MaxLevel >= level)
                return band;
        return null;
    }

    /// <summary>A file that can't be parsed fails each time: it isn't marked as read.</summary>
    public bool LoadLevelSkillDataGroup(uint groupKey)
    {
        string? text;
        try
        {
            text = SkillDataFile.ReadGroup(groupKey);
        }
        catch (FileNotFoundException)
        {
            text = null;
        }
        var isWhole = text != null && Convert(text, $"skill group file {groupKey}");
        asked.Add(groupKey);
        return isWhole;
    }

    /// <summary>What stands before a skill of an unknown class stays. Of a text that can't be parsed nothing does.</summary>
    public bool Convert(string text, string source = "skill data")
    {
        var serializer = JsonSerializer.Create(JsonService.DataWithAbstractClassSerializeSetting);
        // Spawners within spawners go deeper than the reader allows by itself.
        using var reader = new JsonTextReader(
            new StringReader(text.Replace(WireTypes.ServerModule, WireTypes.Module, StringComparison.Ordinal)))
        {
            MaxDepth = serializer.MaxDepth,
            DateParseHandling = DateParseHandling.None,
        };
        var elements = JArray.Load(reader);
        var skills = new List<SkillLogicData>();
        foreach (var element in elements)
        {
            if (!IsKnown(element))
            {
                Log.Warning($"The {source} holds a skill of the unknown class '{element["$type"]}' ('{element["GroupName"]}'). It and what follows are left out.");
                break;
            }
            try
            {
                skills.Add(element.ToObject<SkillLogicData>(serializer)!);
            }
            catch (JsonException error)
            {
                throw new DataException($"The {source} can't be read at skill {skills.Count + 1} ('{element["GroupName"]}'): {error.Message}", error);
            }
        }
        foreach (var skill in skills)
            Add(skill);
        return skills.Count == elements.Count;
    }

    private static bool IsKnown(JToken skill)
    {
        var name = $"{skill["$type"]}".Split(',')[0];
        return WireTypes.Find(name) is Type type
            && (typeof(NewSkillActionData).IsAssignableFrom(type) || typeof(PassiveSkillData).IsAssignableFrom(type)
            || typeof(ManualSkillData).IsAssignableFrom(type));
    }

    private void Add(SkillLogicData skill)
    {
        var key = SkillDataFile.KeyOf(skill.GroupName);
        skillIdToGroupKeyDic[skill.SkillId] = key;
        asked.Add(key);
        switch (skill)
        {
            case NewSkillActionData action:
                Add(skillActionDataDic, key, action);
                break;
            case PassiveSkillData passive:
                Add(passiveSkillDataDic, key, passive);
                break;
            case ManualSkillData manual:
                Add(manualSkillDataDic, key, manual);
                break;
        }
    }

    private static void Add<T>(Dictionary<uint, List<T>> table, uint key, T skill) where T : SkillLogicData
    {
        if (!table.TryGetValue(key, out var bands))
            table[key] = bands = [];
        var at = bands.FindIndex(band => band.CompareTo(skill) > 0);
        bands.Insert(at < 0 ? bands.Count : at, skill);
    }

    /// <summary>Reads all that a battle is known to need, so that no frame waits for a file.</summary>
    public void LoadSkillData(BattleSetting setting)
    {
        foreach (var team in (TeamSetting?[])[setting.LeftTeam, setting.RightTeam])
            foreach (var hero in team?.Starters.Concat(team.Supporters) ?? [])
                LoadSkillData(hero.HeroId, hero.WeaponSetting.StarGrade, hero.GearSetting.Tier,
                    team!.LeaderCharacterServerId == hero.ServerId);
        var stage = GroundFactory.LoadStage(setting.GroundStageName);
        foreach (var name in (List<string>)GroundFactory.MakePreloadTable(stage)["Tactic"])
            if (name.Length > 0)
                LoadSkillData(DataManager.Get<CharacterData>()!.GetCharacterData(name).Id, 0, 0, false);
    }

    public void LoadSkillData(long characterId, int weaponStarGrade, int gearTier, bool isLeader)
    {
        foreach (var row in DataManager.Get<CharacterData>()!.GetCharacterSkillListDatas(characterId, weaponStarGrade, gearTier))
        {
            IEnumerable<string> groups = row.IsFormConversion ? []
                : [.. row.GetPassiveSkillGroupIdArray(), .. row.GetExtraPassiveSkillGroupIdArray(), .. isLeader
                    ? row.GetLeaderSkillGroupIdArray() : []];
            foreach (var group in groups.Concat(row.GetNormalSkillGroupIdArray()).Concat(row.GetExSkillGroupIdArray())
                .Concat(row.GetPublicSkillGroupIdArray()))
                Need(group, row);
        }
    }

    /// <summary>The fight goes on without it, and somebody may stand idle: the log says why.</summary>
    private void Need(string group, CharacterSkillListExcel row)
    {
        if (group.Length > 0 && group is not (SkillService.NoSkill or SkillService.EmptySlot) && FindSkill(group, 0) is null)
            Log.Warning($"The skill list of character {row.CharacterId} names the skill '{group}', but no LevelSkill/{SkillDataFile.KeyOf(group)}.bytes defines it.");
    }
}

/// <summary>A data file read once at start-up, on a worker. `IsLoaded` or `Failure` ends the wait for it.</summary>
public abstract class JsonDataRepository<TKey, TValue> where TKey : notnull where TValue : class
{
    private Dictionary<TKey, TValue> dataTable = [];
    private volatile bool isLoaded;

    public bool IsLoaded => isLoaded;
    public Exception? Failure { get; private set; }
    public string FileName { get; private set; } = "";
    public int Count => dataTable.Count;
    public bool HasValue => Count > 0;

    protected IEnumerable<KeyValuePair<TKey, TValue>> Entries => dataTable;

    public TValue? Find(TKey key) => dataTable.GetValueOrDefault(key);

    public void Add(TKey key, TValue value) => dataTable[key] = value;

    public virtual void Clear() => dataTable = [];

    /// <summary>False when the file can't even be read.</summary>
    public virtual bool Load(string fileName)
    {
        isLoaded = false;
        Failure = null;
        FileName = fileName;
        string text;
        try
        {
            text = SkillDataFile.ReadBattleFile(fileName);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Failure = error;
            return false;
        }
        var reader = TableLoader.Instance.Reader;
        Task.Run(() =>
        {
            using var reads = TableLoader.ReadAside(reader);
            try
            {
                dataTable = Convert(text);
                isLoaded = true;
            }
            catch (Exception error)
            {
                Log.Error($"The data file {fileName} can't be read.", error);
                Failure = error;
            }
        });
        return true;
    }

    /// <summary>For the builder of the sample world, which needs no frames meanwhile.</summary>
    public void LoadNow(string fileName)
    {
        FileName = fileName;
        dataTable = Convert(SkillDataFile.ReadBattleFile(fileName));
        isLoaded = true;
    }

    protected abstract Dictionary<TKey, TValue> Convert(string text);
}

[WireNamespace("Zorv.Logic.Data")]
public class LogicEffectContainer : IEquatable<LogicEffectContainer>
{
    public string? StringId;
    public string GroupId = "";
    public string TemplateId = "";
    public int Level;
    public long ApplyRate;
    public LogicEffectData? EffectData;

    public bool Equals(LogicEffectContainer? other) => other is not null && GroupId == other.GroupId && Level == other.Level;

    public override bool Equals(object? other) => Equals(other as LogicEffectContainer);

    public override int GetHashCode() => HashFold.Of(HashFold.Text(GroupId), Level);
}

public sealed class LogicEffectDataRepository : JsonDataRepository<(string GroupId, int Level), LogicEffectData>
{
    private Dictionary<string, int> maxLevelCacheTable = [];
    private Dictionary<LogicEffectData, int> levels = [];

    public static LogicEffectDataRepository Instance => BattleDefinitions.Current.Effects;

    public bool Has(string groupId) => maxLevelCacheTable.ContainsKey(groupId);

    public int GetMaxLevel(string groupId) => maxLevelCacheTable.GetValueOrDefault(groupId, 1);

    /// <summary>-1 for a definition that the store doesn't hold.</summary>
    public int GetLevel(LogicEffectData data) => levels.GetValueOrDefault(data, -1);

    public override void Clear()
    {
        base.Clear();
        maxLevelCacheTable = [];
        levels = [];
    }

    protected override Dictionary<(string, int), LogicEffectData> Convert(string text)
    {
        var json = StringCipher.Decrypt(text, Path.GetFileNameWithoutExtension(FileName));
        var table = new Dictionary<(string, int), LogicEffectData>();
        var highest = new Dictionary<string, int>();
        foreach (var record in JsonService.DeserializeClass<List<LogicEffectContainer>>(json) ?? [])
        {
            if (record.EffectData is not LogicEffectData data)
                throw new DataException($"The logic effect '{record.GroupId}' of level {record.Level} defines nothing.");
            data.Level = record.Level;
            data.GroupId = record.GroupId;
            data.TemplateId = record.TemplateId;
            data.ApplyRate = record.ApplyRate;
            table[(record.GroupId, record.Level)] = data;
            highest[record.GroupId] = Math.Max(highest.GetValueOrDefault(record.GroupId, record.Level), record.Level);
        }
        maxLevelCacheTable = highest;
        levels = table.ToDictionary(entry => entry.Value, entry => entry.Key.Item2);
        return table;
    }
}

public sealed class GroundObstacleDataRepository : JsonDataRepository<uint, GroundObstacleData>
{
    public static GroundObstacleDataRepository Instance => BattleDefinitions.Current.Obstacles;

    public bool HasData(string obstacleId) => Find(XXHashService.CalculateHash(obstacleId)) != null;

    protected override Dictionary<uint, GroundObstacleData> Convert(string text) =>
        JsonService.DeserializeClass<List<GroundObstacleData>>(text)?.ToDictionary(obstacle => obstacle.NameHash) ?? [];
}

/// <summary>How a skill looks; the index file lists the files that hold the records.</summary>
public sealed class VisualEffectDataRepository : JsonDataRepository<int, SkillVisualData>
{
    public static VisualEffectDataRepository Instance => BattleDefinitions.Current.Looks;

    protected override Dictionary<int, SkillVisualData> Convert(string text)
    {
        var records = (JsonService.Deserialize<List<string>>(text) ?? [])
            .SelectMany(name => JsonService.DeserializeClass<List<SkillVisualData>>(SkillDataFile.ReadBattleFile(name)) ?? [])
            .ToDictionary(record => record.SkillIdToBind);
        foreach (var record in records.Values)
            record.BuildTables();
        return records;
    }
}
