/*
 * Keeps the device's settings in memory and stores them as JSON in the persistent folder. Load
 * reads the global file and lays the local one over it key by key; LoadOrDefault falls back to
 * built-in values when the local file gives nothing. Until one of them has filled configs, setters
 * do nothing and lookups report nothing found. Set and Clear change memory only, so a change
 * reaches the disk with SaveGlobal or SaveLocal, and each of these writes the whole merged state.
 */
using Newtonsoft.Json;

namespace Zorv.App;

/// <summary>Settings of this device: three maps by key, in two files of which the local one wins.</summary>
public sealed class GameConfig
{
    public const string MusicMixerVolume = "MusicUserSettingsVolume";
    public const string FxMixerVolume = "FxUserSettingsVolume";
    public const string VoiceMixerVolume = "VoiceUserSettingsVolume";
    public const string EXSkillMusicVolume = "EXSkillMusicSettingVolume";

    private const string LastServer = "LastServer", LastLoginName = "LastLoginName";

    private static readonly (string Key, string Text)[] Defaults =
    [
        (LastServer, ""), (LastLoginName, ""),
        ("PathBattleData", "/_ZorvTableData/Resources/JsonData/Battle/"), ("PathGameData", "/_ZorvTableData/Resources/BytesData/"),
        ("PathGroundData", "/_ZorvTableData/Resources/BytesData/Ground/"),
        ("PathStageData", "/_ZorvTableData/Resources/BytesData/GroundStage/"),
    ];

    private GameConfigData? configs;

    public bool IsLoaded => configs != null;

    public static GameConfig Instance { get; } = new();

    private static string GlobalPath => Path.Combine(GameMain.PersistentDataPath, "GlobalConfig.json");

    private static string LocalPath => Path.Combine(GameMain.PersistentDataPath, "LocalConfig.json");

    /// <summary>False when the local file is missing or makes no sense.</summary>
    public bool Load()
    {
        // Kept even if the local file then fails, so IsLoaded can be true after Load returned
        // false.
        configs = Read(GlobalPath);
        if (Read(LocalPath) is not GameConfigData local)
            return false;
        if (configs == null)
            configs = local;
        else
            configs.Take(local);
        return true;
    }

    private static GameConfigData? Read(string path)
    {
        try
        {
            // An empty file also gives null and counts as missing. Only broken JSON is caught: a
            // file that can't be opened throws to the caller, and LoadOrDefault then writes no
            // defaults over it.
            return File.Exists(path) ? JsonConvert.DeserializeObject<GameConfigData>(File.ReadAllText(path)) : null;
        }
        catch (JsonException error)
        {
            Log.Warning($"{path} begins anew: {error.Message}");
            return null;
        }
    }

    public void LoadOrDefault()
    {
        if (!Load())
            LoadDefault();
    }

    public void LoadDefault()
    {
        // Drops global values that were read, too. It has to come first, because Set does nothing
        // while configs is null.
        configs = new();
        foreach (var (key, text) in Defaults)
            Set(key, text);
        Set("Language", GameMain.Language.ToString());
        Set("PrologueScenario", 990000000);
        Set("PrologueWatched", false);
        foreach (var volume in new[] { MusicMixerVolume, FxMixerVolume, VoiceMixerVolume })
            Set(volume, 0);
        SaveGlobal();
        SaveLocal();
    }

    public void SaveGlobal() => Save(GlobalPath);

    public void SaveLocal() => Save(LocalPath);

    /// <summary>The device's id, which may be among them, is all that a login with it needs.</summary>
    private void Save(string path) => SafeFile.TryReplace(path, JsonService.SerializePlainObject(configs), isSecret: true);

    /// <summary>
    /// Each type has its own map, so Set("a", 1) and then Set("a", "x") leave both values under one
    /// key; Clear removes both.
    /// </summary>
    public void Set(string key, string value) => configs?.StringTable[key] = value;

    public void Set(string key, long value) => configs?.NumberTable[key] = value;

    public void Set(string key, bool value) => configs?.BoolTable[key] = value;

    public void Clear(string key)
    {
        configs?.StringTable.Remove(key);
        configs?.NumberTable.Remove(key);
        configs?.BoolTable.Remove(key);
    }

    public bool TryGetValue(string key, out long value)
    {
        value = -1;
        return configs?.NumberTable.TryGetValue(key, out value) == true;
    }

    public bool TryGetValue(string key, out string value)
    {
        var found = configs?.StringTable.GetValueOrDefault(key);
        value = found ?? "";
        return found != null;
    }

    public bool TryGetValue(string key, out bool value)
    {
        value = false;
        return configs?.BoolTable.TryGetValue(key, out value) == true;
    }

    /// <summary>
    /// A missing key and a stored 0 look the same here; TryGetValue tells them apart.
    /// </summary>
    public long FindNumber(string key) => configs?.NumberTable.GetValueOrDefault(key) ?? 0;

    public string FindString(string key) => configs?.StringTable.GetValueOrDefault(key) ?? "";

    /// <summary>The folder that a setting names, or the same path below the files delivered with the application.</summary>
    public string FindDataPath(string key, string fileName)
    {
        var folder = FindString(key);
        if (string.IsNullOrWhiteSpace(folder))
            return "";
        var path = Path.Combine(folder, fileName);
        // Joined with + because path may begin with a slash, as the default folders do, and
        // Path.Combine would then drop the first part. The result isn't checked for existence.
        return File.Exists(path) ? path : GameMain.StreamingAssetsPath + path;
    }

    public bool ContainsKey(string key) =>
        configs != null && (configs.StringTable.ContainsKey(key) || configs.NumberTable.ContainsKey(key)
            || configs.BoolTable.ContainsKey(key));

    /// <summary>
    /// Null means that nothing is loaded, "" that no text matches, since the default pair has a
    /// null key. With several matches the first in key order wins.
    /// </summary>
    public string? FindFirstKey(string value) =>
        configs == null ? null : configs.StringTable.FirstOrDefault(pair => string.Equals(pair.Value, value, StringComparison.Ordinal)).Key
        ?? "";

    public void SetLastServer(string name) => Set(LastServer, name);

    public string FindLastServer() => FindString(LastServer);

    public void SetLastLoginName(string name) => Set(LastLoginName, name);

    public string FindLastLoginName() => FindString(LastLoginName);

    public static bool IsValidUserTitleVideoAudio(string[]? parts) => parts is { Length: 4 };
}

/// <summary>
/// The shape of the JSON files: renaming a property cuts it off from the values already stored.
/// Json.NET fills the existing maps, so they need no setter.
/// </summary>
public sealed class GameConfigData
{
    public SortedDictionary<string, long> NumberTable { get; } = [];
    public SortedDictionary<string, string> StringTable { get; } = [];
    public SortedDictionary<string, bool> BoolTable { get; } = [];

    /// <summary>
    /// Keys in both take the other's value and the rest stay: {A=1, B=2} with {B=3} gives {A=1,
    /// B=3}.
    /// </summary>
    internal void Take(GameConfigData other)
    {
        foreach (var (key, value) in other.StringTable)
            StringTable[key] = value;
        foreach (var (key, value) in other.NumberTable)
            NumberTable[key] = value;
        foreach (var (key, value) in other.BoolTable)
            BoolTable[key] = value;
    }
}
