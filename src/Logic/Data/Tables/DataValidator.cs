/*
 * Holds the static state and the shared checks with which table data is validated. Checks hand
 * their findings to WriteErrorLog, which passes them to Sink together with the current Step, so
 * Sink and Step have to be set before the checks run; with no Sink the lines are dropped. The
 * overall result and ErrorLogs are kept apart from that path: they change only through
 * SetValidateResult, Initialize and AppendErrorLog.
 */
namespace Zorv.Data;

/// <summary>Collects what the accessors find wrong with the tables. The content builder listens; the game itself does not.</summary>
public static partial class DataValidator
{
    /// <summary>
    /// Starts as true and is only ever combined by AND: results true, false, true leave it false.
    /// </summary>
    private static bool _validateResult = true;

    /// <summary>Receives every line, with the accessor being checked.</summary>
    public static Action<string?, string>? Sink { get; set; }

    public static string RawDataPath { get; set; } = "";
    public static string TableBasePath { get; set; } = "";
    public static bool DevStream { get; set; }
    public static string? Step { get; set; }
    public static List<string>? ErrorLogs { get; private set; }

    public static void Initialize() => ErrorLogs = [];

    public static void SetRawDataPath(string path) => RawDataPath = path;

    public static void SetTableBasePath(string path) => TableBasePath = path;

    /// <summary>
    /// The comparison is case-sensitive: "Develop" turns the flag on, "develop" does not.
    /// </summary>
    public static void SetDevStream(string dev) => DevStream = dev.Contains("Dev", StringComparison.Ordinal);

    public static void SetStep(string step) => Step = step;

    /// <summary>A failure stays.</summary>
    public static void SetValidateResult(bool result) => _validateResult &= result;

    public static bool GetValidateResult() => _validateResult;

    /// <summary>
    /// Creates the list on first use, so Initialize need not come first; calling Initialize later
    /// starts an empty list.
    /// </summary>
    public static void AppendErrorLog(string errorLog) => (ErrorLogs ??= []).Add(errorLog);

    public static void WriteLog(string str) => Sink?.Invoke(Step, str);

    public static void WriteErrorLog(string str) => Sink?.Invoke(Step, str);

    public static void Validate_AddUniqueId(DataBase database, long uniqueId)
    {
        // The caller must have given the database its id collection, since null would throw at the
        // lookup.
        var ids = database.Validate_UniqueIds!;
        // Looked up before the add, because afterwards the id would be found every time.
        if (ids.Contains(uniqueId))
            WriteErrorLog($"UniqueId({uniqueId}) Duplicated");
        ids.Add(uniqueId);
        SetValidateResult(true);
    }

    /// <summary>
    /// Both bounds are allowed values: with 1 to 10, only 0 and below or 11 and above are reported.
    /// </summary>
    public static void Validate_RangeValue(long value, long min, long max, string logStr)
    {
        if (value < min || value > max)
            WriteErrorLog($"{value}: is overflow data. in {logStr}");
    }

    public static bool Validate_Path(string path)
    {
        if (File.Exists(path))
            return true;
        WriteErrorLog("File not exists. FileName= " + path);
        return false;
    }

    public static bool ValidateCheckRelation<T>(IDictionary<long, T> dic, long relationId, string columnName)
    {
        if (!dic.ContainsKey(relationId))
            WriteErrorLog($"{typeof(T).Name} {columnName}: {relationId} is InvalidData");
        return true;
    }

    /// <summary>
    /// Only looks and does not add; the caller records the id after a true result, as
    /// ValidateUniqueIds does.
    /// </summary>
    public static bool ValidateUniqueId<T>(ICollection<T> ids, T uniqueId, string idName)
    {
        if (!ids.Contains(uniqueId))
            return true;
        WriteErrorLog($"{idName}: {uniqueId} is not uniqueId. It's duplicated.");
        return false;
    }

    /// <summary>Reports every id that stands there twice, under the name that `idName` gives it.</summary>
    public static void ValidateUniqueIds<T>(IEnumerable<T> ids, Func<T, string> idName)
    {
        // The first occurrence is recorded and each further one reported, so 5, 5, 5 gives two
        // lines.
        var seen = new HashSet<T>();
        foreach (var id in ids)
            if (ValidateUniqueId(seen, id, idName(id)))
                seen.Add(id);
    }
}
