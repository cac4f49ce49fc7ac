using System.Globalization;

namespace Zorv.Data;

/// <summary>Every data file below "RawData/" comes through here.</summary>
public static class TableService
{
    /// <summary>The accessors are loaded anew at the next start-up while this is set.</summary>
    public static bool HasChanged { get; set; } = true;

    public static byte[]? LoadBytes(string key, string extension, bool showFailedPopup = false) =>
        TableLoader.Instance.ReadBinary(key, extension);

    public static string Load(string key, string extension) => TableLoader.Instance.ReadText(key, extension);

    public static void ClearCache() => TableLoader.Instance.ClearCache();

    /// <summary>The password of an archive follows from its name.</summary>
    public static string CreatePassword(string key, int length)
    {
        if (length % 4 != 0)
            Log.Warning("Recommend  Multiples of 4");
        return Convert.ToBase64String(new MersenneTwister((int)XXHashService.CalculateHash(key)).NextBytes(length * 3 / 4));
    }
}

public interface ILogicDataReader
{
    public byte[]? ReadBinary(string name, string extension);
    public string ReadText(string name, string extension);
    public void BuildCache();
    public void ClearCache();
}

public sealed class TableLoader
{
    private ILogicDataReader? _logicDataReader;

    private TableLoader()
    {
    }

    public static TableLoader Instance { get; } = new();

    /// <summary>Wins on a thread that loads beside the running game.</summary>
    [ThreadStatic] private static ILogicDataReader? own;

    /// <summary>What this thread reads from.</summary>
    public ILogicDataReader Reader => own ?? DataManager.OwnReader ?? (_logicDataReader ??= new BundleLogicDataReader());

    /// <summary>All reads of this thread go to the reader, until the result is disposed.</summary>
    public static IDisposable ReadAside(ILogicDataReader reader)
    {
        var before = own;
        own = reader;
        return new Aside(before);
    }

    private sealed class Aside(ILogicDataReader? before) : IDisposable
    {
        public void Dispose() => own = before;
    }

    /// <summary>One whose cache is built already.</summary>
    public void UseTableReader(ILogicDataReader reader) => _logicDataReader = reader;

    public ILogicDataReader InitializeTableReader(PatchOption option) => _logicDataReader = option.UseTable
        ? new BundleLogicDataReader()
        : new RawFileLogicDataReader(Folders.Persistent, "LooseData");

    public void InitializeTableReader(ILogicDataReader reader)
    {
        _logicDataReader = reader;
        reader.BuildCache();
    }

    public byte[]? ReadBinary(string relativePathWithName, string extension) => Reader.ReadBinary(relativePathWithName, extension);

    public string ReadText(string relativePathWithName, string extension) => Reader.ReadText(relativePathWithName, extension);

    public void BuildCache() => _logicDataReader?.BuildCache();

    public void ClearCache() => _logicDataReader?.ClearCache();
}

/// <summary>Loose files below a folder.</summary>
public sealed class RawFileLogicDataReader(string path) : ILogicDataReader
{
    public RawFileLogicDataReader(string dataRoot, string relativePath) : this(PathHelper.Combine(dataRoot, relativePath))
    {
    }

    public string _dataRoot { get; } = path;

    public byte[]? ReadBinary(string name, string ext) => ReadBinary(PathHelper.Combine(_dataRoot, CombineFileName(name, ext)));

    public string ReadText(string name, string ext) => ReadText(Path.Combine(_dataRoot, CombineFileName(name, ext)));

    public byte[]? ReadBinary(string path) => File.Exists(path) ? File.ReadAllBytes(path) : null;

    public string ReadText(string path) => File.Exists(path) ? File.ReadAllText(path) : "";

    public string CombineFileName(string name, string extension) => PathHelper.CombineFileName(name, extension);

    public void BuildCache()
    {
    }

    public void ClearCache()
    {
    }
}

/// <summary>Dates as tables give them.</summary>
public static class FlatDataService
{
    public static DateTime ConvertDate(int year, int month, int day) => new(year, month, day);

    public static bool IsToday(DateTime date, int month, int day) => date.Month == month && date.Day == day;

    public static bool InProgress(DateTime date, DateTime startDate, DateTime endDate) => startDate <= date && date <= endDate;

    /// <summary>"2/29" gives month 2, day 29.</summary>
    public static bool ConvertToMonthAndDay(string? monthAndDay, out int month, out int day)
    {
        month = 0;
        day = 0;
        var parts = (monthAndDay ?? "").Split('/');
        return parts.Length == 2
            && int.TryParse(parts[0], NumberStyles.Integer, CultureInfo.InvariantCulture, out month)
            && int.TryParse(parts[1], NumberStyles.Integer, CultureInfo.InvariantCulture, out day);
    }
}
