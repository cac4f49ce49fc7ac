/*
 * Reads the ground grids and stage scripts below a root folder into two dictionaries keyed by file
 * name without extension. Only LoadAllTablesFromFile fills them; loading from assets throws. Each
 * file is parsed through Try, so that one bad file costs its own entry and not the whole load.
 */
using System.Diagnostics.CodeAnalysis;

namespace Zorv.Data;

/// <summary>Every ground grid and stage script below a folder, by scene. For tools: the game reads those of the battle at hand.</summary>
public class GridAndStageData : DataBase
{
    private readonly Dictionary<string, GroundGrid> GroundGridDict = [];
    private readonly Dictionary<string, StageSaveData> StageSaveDataDict = [];

    public bool TryGetGroundGridData(string sceneName, [NotNullWhen(true)] out GroundGrid? groundGrid) =>
        GroundGridDict.TryGetValue(sceneName, out groundGrid);

    public bool TryGetStageSaveData(string sceneName, [NotNullWhen(true)] out StageSaveData? stageSaveData) =>
        StageSaveDataDict.TryGetValue(sceneName, out stageSaveData);

    protected override void LoadAllTablesFromAsset() => throw new NotSupportedException("Grids and stages are read from a folder.");

    /// <summary>Files that can't be read are told and left out. Of two for one scene, the first stays.</summary>
    protected override void LoadAllTablesFromFile(string rootPath)
    {
        foreach (var file in FilesOf(rootPath, "Grid", ".bytes"))
            if (Try(file, () => GroundFactory.MakeGrid(File.ReadAllBytes(file))) is GroundGrid grid)
            {
                // The layer has the grid's file name in a sibling folder and is optional. It is
                // loaded into the finished grid, hence after MakeGrid.
                var layer = Path.Combine(rootPath, "NodeLayer", Path.GetFileName(file));
                // The result is dropped on purpose of the flow: a layer that fails is logged, and
                // the grid is stored all the same.
                if (File.Exists(layer))
                    Try(layer, () => AddLayer(grid, layer));
                GroundGridDict.TryAdd(Path.GetFileName(file).Replace(".bytes", ""), grid);
            }
        foreach (var file in FilesOf(rootPath, "Stage", ".json"))
            if (Try(file, () => GroundFactory.ParseStage(TextFileHelper.Load(file))) is StageSaveData stage)
                StageSaveDataDict.TryAdd(Path.GetFileName(file).Replace(".json", ""), stage);
    }

    /// <summary>
    /// A missing folder counts as empty. The extension must match in case too, so ".JSON" is passed
    /// over.
    /// </summary>
    private static IEnumerable<string> FilesOf(string rootPath, string folder, string extension) =>
        Path.Combine(rootPath, folder) is var path && Directory.Exists(path)
        ? Directory.EnumerateFiles(path).Where(file => Path.GetExtension(file) == extension) : [];

    /// <summary>
    /// Returns the grid only because Try needs a function with a result.
    /// </summary>
    private static GroundGrid AddLayer(GroundGrid grid, string file)
    {
        GroundFactory.LoadLayer(grid, File.ReadAllBytes(file));
        return grid;
    }

    /// <summary>
    /// Turns the listed parsing faults into a log entry and null. Others, such as an IOException
    /// from a locked file, pass through and end the load.
    /// </summary>
    private static T? Try<T>(string file, Func<T> read) where T : class
    {
        try
        {
            return read();
        }
        catch (Exception fault) when (fault is DataException or Newtonsoft.Json.JsonException or IndexOutOfRangeException
            or ArgumentException or OverflowException)
        {
            DataValidator.WriteErrorLog($"{file} can't be read: {fault.Message}");
            return null;
        }
    }

    /// <summary>
    /// Nothing is left to do, since LoadAllTablesFromFile stores its results directly.
    /// </summary>
    protected override void LoadDataFromTables()
    {
    }

    public override bool ValidateExcel() => false;
}
