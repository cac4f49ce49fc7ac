/*
 * Writes a folder of whole and damaged ground files, loads it through DataManager and checks which
 * names answer. Grids and node layers are binary tables, stages are JSON, and the file name
 * without its extension is the key. A file that can't be read costs only its own name. The loaded
 * data goes to a registry shared by the process, so the class runs in the common collection and
 * resets the registry at the end.
 */
namespace Zorv.Game.Tests.Data;

[Collection("Static game data")]
public sealed class GridAndStageTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("grounds").FullName;

    public void Dispose()
    {
        DataManager.Initialize();
        Directory.Delete(folder, true);
    }

    private void Write(string path, byte[] bytes)
    {
        // WriteAllBytes doesn't create folders, so the subfolder has to be there first.
        Directory.CreateDirectory(Path.GetDirectoryName(Path.Combine(folder, path))!);
        File.WriteAllBytes(Path.Combine(folder, path), bytes);
    }

    private static byte[] Flat(string table, Dictionary<string, object?> fields) =>
        TableFile.Build(TableCatalog.All.First(known => known.Root.Name == table), [fields]);

    [Fact]
    public void A_folder_of_grounds_answers_by_scene_without_the_files_that_are_broken()
    {
        var node = new Dictionary<string, object?> { ["X"] = 0, ["Y"] = 0, ["NodeType"] = "WalkAble", ["OriginalNodeType"] = "WalkAble" };
        var grid = Flat("GroundGridFlat",
            new() { ["X"] = 1, ["Y"] = 1, ["Gap"] = 0.5f, ["Version"] = "1", ["Nodes"] = new object[] { node } });
        Write("Grid/Street.bytes", grid);
        Write("Grid/Park.bytes", grid);
        Write("Grid/Short.bytes", grid[..^20]);
        // The content is whole; only the extension in capitals keeps this grid from being found.
        Write("Grid/Loud.BYTES", grid);
        Write("NodeLayer/Street.bytes", Flat("GroundNodeLayerFlat", new() { ["Layers"] = new object[] { 3 } }));
        Write("Stage/Street_1.json", """{"Sections":[{"SectionID":7}]}"""u8.ToArray());
        Write("Stage/Broken.json", "{"u8.ToArray());
        // This is valid JSON, but it names a type of its own, and no stage may come of it.
        Write("Stage/Strange.json", """{"$type":"System.IO.FileInfo, mscorlib"}"""u8.ToArray());
        DataManager.LoadDataFromFile<GridAndStageData>(folder);

        var data = DataManager.Need<GridAndStageData>();
        Assert.True(data.TryGetGroundGridData("Street", out var street) && data.TryGetGroundGridData("Park", out _));
        // The grid's node is written without a layer; the 3 comes from the NodeLayer file of the
        // same name. Park has no such file and loads all the same.
        Assert.Equal(3, street.GroundNodes.Single()!.Layer);
        Assert.True(data.TryGetStageSaveData("Street_1", out var stage) && stage.Sections!.Single().SectionID == 7);
        Assert.All(["Short", "Loud"], name => Assert.False(data.TryGetGroundGridData(name, out _)));
        Assert.All(["Broken", "Strange"], name => Assert.False(data.TryGetStageSaveData(name, out _)));
        // Without a folder there is nothing to load from, so the plain Initialize refuses.
        Assert.Throws<NotSupportedException>(new GridAndStageData().Initialize);
    }
}
