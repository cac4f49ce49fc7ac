/*
 * Checks how ResourceService counts and releases what it loads, with small text files as assets.
 * The constructor writes the files, points AssetLoader at them and empties the service's static
 * tables, which outlive a single test. Load asks for an address and runs the world until the
 * answer is there. The tests then read HandleTable to see what is still held after releases,
 * preloads and a change of scenes.
 */
using Zorv.Engine.Testing;

namespace Zorv.Game.Tests.Assets;

/// <summary>What is loaded by address, what holds it, and what a change of scenes lets go.</summary>
[Collection(World.Collection)]
public sealed class ResourceTests : IDisposable
{
    private const string Hint = "uis/01_common/12_loading/loadingimage_1", Click = "audio/sfx_ui/ui_button_touch";

    private readonly World world = new();

    public ResourceTests()
    {
        // A file's text is its own address, so a test can tell from the answer which file was
        // read.
        foreach (var address in new[] { "note", "map", "ui/uishop", "ui/uifirst", Hint, Click })
            File.WriteAllText(Directory.CreateDirectory(Path.GetDirectoryName(Path.Combine(world.Folder, "files", address))!).FullName
                + $"/{Path.GetFileName(address)}.txt", address);
        AssetLoader.Source = new FolderSource(Path.Combine(world.Folder, "files"));
        ResourceService.HandleTable.Clear();
        ResourceService.PreloadTable.Clear();
    }

    public void Dispose()
    {
        ResourceService.HandleTable.Clear();
        ResourceService.ignoreReleaseAssets.Clear();
        // Back to a hook that names no screen to keep, as the one set by a test would reach into
        // the next.
        AssetHost.RemoveAllScreens = static (_, _) => [];
        world.Dispose();
    }

    /// <summary>
    /// A missing asset is answered with null, so a flag of its own tells an answer from none.
    /// </summary>
    private string? Load(string? address)
    {
        var (isAnswered, text) = (false, (string?)"");
        ResourceService.LoadAsync<string>(address, given => (isAnswered, text) = (true, given));
        Assert.True(world.Until(() => isAnswered));
        return text;
    }

    [Fact]
    public void Every_load_holds_one_reference_but_the_one_that_was_made_ahead()
    {
        Assert.Null(Load(null));
        Assert.Null(Load("nowhere"));
        // Two spellings, one entry with two references. The first release leaves the handle valid,
        // and only the second removes it.
        Assert.Equal(("note", "note"), (Load("Note"), Load("NOTE")));
        ResourceService.Release("note");
        Assert.True(ResourceService.HandleTable["note"].IsValid);
        ResourceService.Release("Note");
        Assert.Empty(ResourceService.HandleTable);

        var isAhead = false;
        ResourceService.LoadForPreload<string>("Map", _ => isAhead = true);
        Assert.True(world.Until(() => isAhead));
        // Takes over the reference made by the preload and adds none, so a single release is
        // enough to empty the table.
        Load("map");
        Assert.Empty(ResourceService.PreloadTable);
        ResourceService.Release("map");
        Assert.Empty(ResourceService.HandleTable);
    }

    [Fact]
    public void Scenes_tell_the_console_how_they_came_and_went()
    {
        File.WriteAllText(Path.Combine(world.Folder, "files", "town.ui"), "node Town\n  node house");
        AssetLoader.Source = new FolderSource(Path.Combine(world.Folder, "files"));
        // What other tests have left would be told, too.
        ResourceService.ClearAddressLoadedSceneHandles();
        var before = world.Lines.Count;
        foreach (var (address, isThere) in new[] { ("Town", true), ("nowhere", false) })
        {
            var scene = ResourceService.LoadSceneAssetAsync(address, SceneMode.Additive);
            Assert.True(world.Until(() => scene.IsDone));
            Assert.Equal(isThere, scene.Scene != null);
        }
        ResourceService.ClearAddressLoadedSceneHandles();
        // Town gives two lines when it comes and one when it goes. The scene that failed gives one
        // line and has nothing to unload.
        Assert.Equal("Town, Success Load Scene, Failed Load Scene, Success UnLoad Scene",
            string.Join(", ", world.Lines.Skip(before).Where(static line => line.StartsWith("Message: ", StringComparison.Ordinal))
                .Select(static line => line["Message: ".Length..])));
    }

    [Fact]
    public void A_change_of_scenes_keeps_what_the_kept_screens_need()
    {
        foreach (var address in new[] { "note", "map", "ui/uishop", "ui/uifirst", Hint, Click }) Load(address);
        // A second reference, which must not save the note from a release of everything.
        Load("note");
        ResourceService.RegisteBattleIgnoreReleaseAssets("Map");
        AssetHost.RemoveAllScreens = static (_, _) => ["UIFirst"];
        Run(ResourceService.ReleaseAllUI(null, false));
        // The map stays because it was registered, and uifirst because the hook names its screen.
        // Hint and Click stay without being named by the test. The shop and the twice loaded note
        // are gone.
        Assert.Equal(["map", "ui/uifirst", Hint, Click], ResourceService.HandleTable.Keys);
        // With true, even the registered and the kept assets go.
        Run(ResourceService.co_ReleaseAll(null, true));
        Assert.Empty(ResourceService.HandleTable);
        Assert.Equal("note", Load("note"));

        void Run(System.Collections.IEnumerator routine)
        {
            var running = ResourceLoader.Instance.StartRoutine(routine)!;
            Assert.True(world.Until(() => running.IsDone));
        }
    }
}
