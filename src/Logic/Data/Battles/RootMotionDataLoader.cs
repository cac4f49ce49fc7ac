namespace Zorv.Data;

/// <summary>All root motions of a folder at once, by model name; for tools that check them.</summary>
public sealed class RootMotionDataLoader
{
    private readonly Dictionary<string, RootMotionFlat> dataTable = [];

    public static RootMotionDataLoader Instance { get; } = new();

    public IDictionary<string, RootMotionFlat> DataTable => dataTable;

    public void LoadAllBinaryFilesFromPath(string rootPath)
    {
        dataTable.Clear();
        foreach (var file in Directory.EnumerateFiles(Path.Combine(rootPath, "RootMotion"), "*.bytes", SearchOption.AllDirectories))
            dataTable.Add(Path.GetFileNameWithoutExtension(file), DataManager.ParseFlatData<RootMotionFlat>(File.ReadAllBytes(file)));
    }
}
