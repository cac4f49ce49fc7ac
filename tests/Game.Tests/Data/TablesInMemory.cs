namespace Zorv.Game.Tests.Data;

/// <summary>
/// Game data for one test: the tables it names with the rows it gives, and every other table empty.
/// Tests that use it share the collection "Static game data": there is one registry a process.
/// </summary>
public sealed class TablesInMemory : ILogicDataReader, IDisposable
{
    private readonly Dictionary<string, object[]> rows = [];
    private readonly Dictionary<string, string> texts = [];

    public TablesInMemory()
    {
        DataManager.Initialize();
        TableLoader.Instance.InitializeTableReader(this);
    }

    /// <summary>A row is an object whose properties are the fields that matter.</summary>
    public TablesInMemory With(string table, params object[] rows)
    {
        this.rows[table] = rows;
        return this;
    }

    /// <summary>The text of a data file, by the last part of its name.</summary>
    public TablesInMemory WithText(string name, string text)
    {
        texts[name] = text;
        return this;
    }

    /// <summary>The single-row tables, which must not be empty.</summary>
    public TablesInMemory WithConstants(object? common = null)
    {
        foreach (var table in TableCatalog.All.Where(table => table.Name.StartsWith("Const") || table.Name == "ObstacleFireLineCheck"))
            With(table.Name, new { });
        return With("ConstCommon", common ?? new { });
    }

    public T Load<T>() where T : DataBase, new()
    {
        DataManager.LoadDataFromAsset<T>();
        return DataManager.Need<T>();
    }

    public byte[]? ReadBinary(string name, string extension)
    {
        var table = TableCatalog.All.FirstOrDefault(table => table.Root.Name == Path.GetFileName(name));
        return table == null ? null : TableFile.Write(table, rows.GetValueOrDefault(table.Name, []).Select(Fields));
    }

    private static Dictionary<string, object?> Fields(object row) =>
        row.GetType().GetProperties().ToDictionary(field => field.Name, field => field.GetValue(row));

    public string ReadText(string name, string extension) => texts.GetValueOrDefault(Path.GetFileName(name), "");

    public void BuildCache()
    {
    }

    public void ClearCache()
    {
    }

    public void Dispose()
    {
        DataManager.Initialize();
        TableLoader.Instance.InitializeTableReader(new PatchOption(true, true, true, false, false));
    }
}
