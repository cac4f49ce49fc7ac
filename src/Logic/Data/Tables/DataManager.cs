using System.Collections.Concurrent;
using System.Runtime.ExceptionServices;

namespace Zorv.Data;

/// <summary>A fault in the static game data. It names the table and the row.</summary>
public class DataException(string message, Exception? cause = null) : Exception(message, cause);

/// <summary>
/// All static game data: parsed tables while accessors load, and the accessors that answer from then on.
/// Both are keyed by the hash of a type's simple name. Accessors are visited in the order in which they came.
/// </summary>
public static class DataManager
{
    /// <summary>One whole set of tables and accessors.</summary>
    public sealed class Registry
    {
        internal Dictionary<uint, object> Tables = [];
        internal readonly OrderedDictionary<uint, IData> Accessors = [];
        internal readonly GroundModuleRepository GroundModules = new();
        internal readonly ConcurrentDictionary<(string Folder, string Name), object> Maps = [];
        internal BattleDefinitions Battles = new();

        /// <summary>Where a set that was loaded aside came from; later reads of its users go there, too.</summary>
        internal ILogicDataReader? Reader;
    }

    private static Registry shared = new();
    private static Registry? ahead;

    /// <summary>Filled instead of the shared one by a thread that loads beside the running game.</summary>
    [ThreadStatic] private static Registry? own;

    private static Registry Current => own ?? shared;

    internal static GroundModuleRepository GroundModules => Current.GroundModules;

    private static Dictionary<uint, object> tableDic => Current.Tables;

    private static OrderedDictionary<uint, IData> dataDic => Current.Accessors;

    internal static ConcurrentDictionary<(string Folder, string Name), object> Maps => Current.Maps;

    internal static ILogicDataReader? OwnReader => own?.Reader;

    internal static BattleDefinitions? OwnBattles => own?.Battles;

    private static uint KeyOf(Type type) => XXHashService.CalculateHash(type.Name);

    /// <summary>Of an accessor. That of a table is asked only while tables load.</summary>
    private static class Key<T>
    {
        public static readonly uint Value = KeyOf(typeof(T));
    }

    public static void Initialize() => (shared, ahead) = (new(), null);

    /// <summary>
    /// Runs the loaders and the preprocessing of what they load, and leaves half the cores to what begins beside them. This thread alone
    /// sees it, until `TakeAhead`.
    /// </summary>
    public static Registry LoadAside(params IEnumerable<IReadOnlyList<Action>> waves)
    {
        var made = new Registry { Reader = TableLoader.Instance.Reader };
        using var scope = Use(made);
        foreach (var loaders in waves)
            LoadSideBySide(loaders, Math.Max(1, Environment.ProcessorCount / 2));
        DataPreprocessing();
        return made;
    }

    /// <summary>
    /// On all cores, or on as many as are named. Each loader finds the accessors that were there before, and none of those that load beside
    /// it. All come in the order of their loaders.
    /// </summary>
    public static void LoadSideBySide(IReadOnlyList<Action> loaders, int cores = -1)
    {
        var whole = Current;
        var parts = new Registry[loaders.Count];
        var reader = TableLoader.Instance.Reader;
        var errors = new ExceptionDispatchInfo?[loaders.Count];
        Parallel.For(0, parts.Length, new ParallelOptions { MaxDegreeOfParallelism = cores }, i =>
        {
            var part = parts[i] = new() { Battles = whole.Battles };
            foreach (var (key, accessor) in whole.Accessors)
                part.Accessors.Add(key, accessor);
            using var reads = TableLoader.ReadAside(reader);
            using var scope = Use(part);
            try
            {
                loaders[i]();
            }
            catch (Exception error)
            {
                errors[i] = ExceptionDispatchInfo.Capture(error);
            }
        });
        errors.FirstOrDefault(error => error != null)?.Throw();
        foreach (var part in parts)
        {
            foreach (var (key, table) in part.Tables)
                whole.Tables[key] = table;
            foreach (var (key, accessor) in part.Accessors)
                whole.Accessors.TryAdd(key, accessor);
        }
    }

    /// <summary>
    /// This thread asks that set until the result is disposed, whatever the others load or clear. No wait may come in between.
    /// </summary>
    public static Scope Use(Registry registry)
    {
        var before = own;
        own = registry;
        return new Scope(before);
    }

    public readonly struct Scope(Registry? before) : IDisposable
    {
        public void Dispose() => own = before;
    }

    /// <summary>Accessors that stand in `made` are taken from there when their turn to load comes.</summary>
    public static void TakeAhead(Registry made)
    {
        ahead = made;
        foreach (var (key, table) in made.Tables)
            shared.Tables[key] = table;
    }

    /// <summary>Once: if they are damaged, the next attempt reads them anew.</summary>
    internal static BattleDefinitions? TakeBattlesAhead()
    {
        var made = ahead?.Battles;
        ahead?.Battles = new();
        return made;
    }

    // Tables.

    /// <summary>Always replaces an earlier table of the type.</summary>
    public static T AddTable<T>(byte[] bytes) where T : struct, ITableRoot
    {
        var table = ParseFlatData<T>(bytes);
        tableDic[KeyOf(typeof(T))] = table;
        return table;
    }

    /// <summary>The table refers to the given bytes; they are not copied.</summary>
    public static T ParseFlatData<T>(byte[] bytes) where T : struct, ITableRoot => (T)Parse(bytes, typeof(T));

    // Not generic: it would be compiled anew for each of 300 tables.
    private static object Parse(byte[] bytes, Type root)
    {
        var table = TableCatalog.Find(root)!;
        return TableCheck.Find(bytes, table) is string fault ? throw new DataException($"{root.Name} is damaged: {fault}.")
            : table.Open(bytes, BitConverter.ToInt32(bytes, 0));
    }

    /// <summary>Empty when there is none, as after start-up.</summary>
    public static T GetTable<T>() where T : struct => tableDic.TryGetValue(KeyOf(typeof(T)), out var table) ? (T)table : default;

    public static bool GetTable(string tableName, out object? flatbufferObject) =>
        tableDic.TryGetValue(XXHashService.CalculateHash(tableName), out flatbufferObject);

    /// <summary>The decoded file in an array of its own; null when there is no such table.</summary>
    public static byte[]? GetTableAsBytes<T>() where T : struct, ITableRoot =>
        HasTable<T>() ? GetTable<T>().ByteBuffer.ToFullArray() : null;

    public static bool HasTable<T>() where T : struct => tableDic.ContainsKey(KeyOf(typeof(T)));

    public static void ClearFlatTableObject() => (Current.Tables, ahead) = ([], null);

    // Accessors. One that is registered is never replaced.

    internal static IEnumerable<IData> All => dataDic.Values;

    public static void Add<T>() where T : class, IData, new()
    {
        if (own == null && ahead?.Accessors.TryGetValue(Key<T>.Value, out var made) == true)
        {
            dataDic.TryAdd(Key<T>.Value, made);
            return;
        }
        var data = new T();
        if (dataDic.ContainsKey(KeyOf(data.GetType())))
            return;
        data.Initialize();
        dataDic.Add(KeyOf(data.GetType()), data);
    }

    public static void LoadDataFromAsset<T>() where T : DataBase, new() => Add<T>();

    /// <summary>Null when it was never loaded: some accessors are loaded by the screens that need them.</summary>
    public static T? Get<T>() where T : DataBase => dataDic.TryGetValue(Key<T>.Value, out var data) ? (T)data : null;

    /// <summary>For callers that can't do without it.</summary>
    public static T Need<T>() where T : DataBase => Get<T>() ?? throw new DataException($"{typeof(T).Name} is not loaded.");

    public static bool Has<T>() where T : IData => dataDic.ContainsKey(Key<T>.Value);

    public static void ReloadDataFromAsset<T>() where T : DataBase, new()
    {
        if (dataDic.TryGetValue(Key<T>.Value, out var data))
            data.Initialize();
        else
            Add<T>();
    }

    public static void Remove<T>() where T : DataBase => dataDic.Remove(Key<T>.Value);

    public static void ClearDataTables(IReadOnlyCollection<Type>? exceptDataTableList)
    {
        var kept = (exceptDataTableList ?? []).Select(KeyOf).ToHashSet();
        foreach (var key in dataDic.Keys.Where(key => !kept.Contains(key)).ToArray())
            dataDic.Remove(key);
    }

    public static void DataPreprocessing()
    {
        foreach (var (key, data) in dataDic)
            if (own != null || ahead?.Accessors.ContainsKey(key) != true)
                data.DataPreprocessing();
    }

    public static void ValidateExcel()
    {
        foreach (var data in dataDic.Values)
            (data as DataBase)?.ValidateExcel();
    }

    /// <summary>For tools that read a folder of table files instead of the downloaded archives.</summary>
    public static void LoadDataFromFile<T>(string rootPath) where T : DataBase, new() => LoadDataFromFile(typeof(T), rootPath);

    public static void LoadDataFromFile(Type type, string rootPath)
    {
        DataValidator.SetStep(type.Name);
        try
        {
            if (Activator.CreateInstance(type) is not DataBase data)
                throw new ArgumentException($"{type.Name} is no accessor.", nameof(type));
            if (dataDic.ContainsKey(KeyOf(type)))
            {
                DataValidator.WriteErrorLog("Already exist in dataDic");
                return;
            }
            data.Initialize(rootPath);
            dataDic.Add(KeyOf(type), data);
        }
        catch (Exception error)
        {
            DataValidator.WriteErrorLog($"Exception:{error}");
            DataValidator.SetValidateResult(false);
        }
    }
}
