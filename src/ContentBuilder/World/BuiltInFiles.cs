/*
 * Fills the folder that is delivered with the application. The longer Write picks the early assets
 * and what they need, copies them under their addresses, and then hands over to the shorter Write.
 * That one copies content/builtin, builds the first texts from the tables and replaces the JSON
 * configuration by its binary form. Files names the inputs on disk, not the results.
 */
using Newtonsoft.Json;
using Zorv.Assets;
using TableCatalog = Zorv.Tables.TableCatalog;

namespace Zorv.ContentBuilder;

/// <summary>
/// What is delivered with the application: its configuration, its first texts, and whatever the title shows before anything was downloaded.
/// </summary>
public static class BuiltInFiles
{
    private static readonly string Folder = Path.Combine(Sources.Content, "builtin");

    /// <summary>Drawings and sounds that the boot screens use.</summary>
    private static readonly string[] Early = ["Audio/BGM/Theme_Title", "Audio/SFX_Common/UI_", "Audio/AudioMixer/",
        "Audio/DefaultAudioSources/", "UI/", "Video/Recruit_2"];

    /// <summary>Configuration and texts as they stand in content/builtin.</summary>
    public static IEnumerable<string> Delivered => Directory.EnumerateFiles(Folder, "*", SearchOption.AllDirectories);

    public static IEnumerable<string> Files => Delivered.Concat(Publication.Screens().Select(screen => screen.File));

    public static void Write(string folder, WorldTables tables, IReadOnlyList<BuiltAsset> assets)
    {
        // The comparison heeds case and the closing slash: "UI/" takes "UI/Logo" but not
        // "UIs/Logo".
        var early = assets.Concat(Publication.Screens())
            .Where(asset => Early.Any(start => asset.Address.StartsWith(start, StringComparison.Ordinal))).ToList();
        // One step is followed: what a needed asset needs in turn is not looked up here. Case is
        // ignored, unlike in the prefixes above.
        var needs = early.SelectMany(asset => asset.Needs).ToHashSet(StringComparer.OrdinalIgnoreCase);
        foreach (var asset in early.Union(assets.Where(asset => needs.Contains(asset.Address))))
            Copy(asset.File, Path.Combine(folder, $"{asset.Address}.{asset.Kind}"));
        Write(folder, tables);
    }

    /// <summary>Configuration and first texts alone.</summary>
    public static void Write(string folder, WorldTables tables)
    {
        foreach (var file in Delivered)
            Copy(file, Path.Combine(folder, Path.GetRelativePath(Folder, file)));

        var texts = TableCatalog.Find("LocalizeCodeInBuild")!;
        Directory.CreateDirectory(Path.Combine(folder, "Table"));
        File.WriteAllBytes(Path.Combine(folder, "Table", "LocalizeCodeInBuildExcelTable.bytes"), tables.Write(texts));

        var settings = JsonConvert.DeserializeObject<Dictionary<string, string>>(
            File.ReadAllText(Path.Combine(Folder, "GameMainConfig.json")))!;
        // The loop above has copied this JSON along with the rest, so it can only be removed after
        // it. The settings were read from the source folder, not from this copy.
        File.Delete(Path.Combine(folder, "GameMainConfig.json"));
        File.WriteAllBytes(Path.Combine(folder, "GameMainConfig.bytes"), GameMainConfigFile.Write(settings));
    }

    private static void Copy(string from, string to)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(to)!);
        File.Copy(from, to, overwrite: true);
    }
}
