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
