namespace Zorv.Data;

public interface IData
{
    public void Initialize();
    public void DataPreprocessing();
}

/// <summary>The base of the accessors: each loads its tables, then builds the lookups from which it answers.</summary>
public abstract class DataBase : IData
{
    private string? rootPath;

    public List<long>? Validate_UniqueIds { get; private set; }

    public void Initialize()
    {
        rootPath = null;
        Validate_UniqueIds ??= [];
        LoadAllTablesFromAsset();
        LoadDataFromTables();
    }

    /// <summary>From a folder of loose table files.</summary>
    public void Initialize(string rootPath)
    {
        this.rootPath = rootPath;
        Validate_UniqueIds ??= [];
        LoadAllTablesFromFile(rootPath);
        LoadDataFromTables();
    }

    /// <summary>Once all accessors are there: what needs others.</summary>
    public virtual void DataPreprocessing()
    {
    }

    protected virtual void LoadAllTablesFromFile(string rootPath) => LoadAllTablesFromAsset();

    protected abstract void LoadAllTablesFromAsset();

    /// <summary>The only moment at which `DataManager.GetTable` answers.</summary>
    protected abstract void LoadDataFromTables();

    public virtual bool ValidateExcel() => true;

    public virtual bool ValidateData() => false;

    protected void LoadTableFromAsset<T>() where T : struct, ITableRoot => DataManager.AddTable<T>(Read(typeof(T).Name, rootPath));

    protected void LoadTableFromPath<T>(string rootPath) where T : struct, ITableRoot =>
        DataManager.AddTable<T>(Read(typeof(T).Name, rootPath));

    /// <summary>For a table that is read again when it is needed: the registry never sees it.</summary>
    protected T ReadTable<T>() where T : struct, ITableRoot => DataManager.ParseFlatData<T>(Read(typeof(T).Name, rootPath));

    // Not generic: it would be compiled anew for each of 300 tables.
    private static byte[] Read(string name, string? folder)
    {
        if (folder != null)
            return TableEncryptionService.XOR(name, File.ReadAllBytes(Path.Combine(folder, name + ".bytes")));
        var bytes = TableService.LoadBytes("RawData/Table/Excel/" + name, ".bytes", true)
            ?? throw new DataException($"The table file of {name} is missing.");
        // The reader may keep the array, which must stay as it was stored.
        return TableEncryptionService.XOR(name, (byte[])bytes.Clone());
    }
}
