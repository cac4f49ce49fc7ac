/*
 * Fills the folders that the client downloads from: table archives, zipped bundles, media files,
 * page pictures and plain files. Each public method can run by itself, and tells from an asset's
 * address whether it has to carry it; story pictures go out both in a bundle and as media. Tables,
 * Bundles and Media first put the files in place, then list them with size and CRC, and write the
 * hash of that list last. Files are copied and zips created without overwriting, so the target
 * folders have to be free of an earlier build's output.
 */
using System.IO.Compression;
using System.Text;
using System.Text.RegularExpressions;
using Zorv.Assets;
using Zorv.Core;

namespace Zorv.ContentBuilder;

/// <summary>Lays content out as the client asks for it: the files, then their catalog, then the catalog's hash.</summary>
public static partial class Publication
{
    /// <summary>
    /// Group 1 is the value up to the next blank: "Texture=cards/a" gives "cards/a". Ready takes
    /// these values as what a screen needs.
    /// </summary>
    [GeneratedRegex(@"\b(?:Mesh|Texture|Controller)=(\S+)")]
    private static partial Regex Drawn();

    /// <summary>
    /// Written into each zip entry in place of the time of the build, which would otherwise change
    /// a bundle's bytes and CRC although its content stayed the same.
    /// </summary>
    private static readonly DateTimeOffset Date = new(2020, 1, 1, 0, 0, 0, TimeSpan.Zero);

    /// <summary>Groups of drawings that nothing before the title's end needs.</summary>
    private static readonly string[] Later = ["boss-", "cafe-templates", "cards", "character-", "conquest-", "covers", "figure-", "listeners",
        "map-", "memory-", "place-", "shoot", "story-pictures", "streets"];

    /// <summary>
    /// "bg BG_Harbor" and "picture Harbor" both give "Harbor". The prefix is dropped here, and
    /// IsFirst puts it back when it compares media addresses.
    /// </summary>
    [GeneratedRegex(@"^\s*(?:(?:bg|fade) BG_|picture )(\w+)", RegexOptions.Multiline)]
    private static partial Regex ShownInStory();

    /// <summary>Characters, places and pictures of the two prologues: a new player may put off the rest.</summary>
    private static readonly string[] InPrologue = ["Juno", "Kaya", "Saffi", "Wen", "Visor", "Pailer", "Sentry",
        .. ShownInStory().Matches(File.ReadAllText(Path.Combine(Sources.Content, "world", "story", "first_tide.txt")))
            .Select(static shown => shown.Groups[1].Value).Distinct()];

    /// <summary>
    /// A bundle comes first unless its name begins like one of Later, and even then when it ends in
    /// a prologue name. "character-Juno.bundle" begins with "character-" but ends in
    /// "-Juno.bundle", so it is first; "screens.bundle" is first because nothing in Later fits it.
    /// </summary>
    private static bool IsFirst(string bundle) =>
        !Later.Any(bundle.StartsWith) || InPrologue.Any(name => bundle.EndsWith($"-{name}.bundle", StringComparison.Ordinal));

    /// <summary>
    /// The last two conditions belong together, as &amp;&amp; binds tighter than ||: a voice is
    /// first only if its address also contains a prologue name followed by "_". Music is first
    /// whatever its name.
    /// </summary>
    private static bool IsFirst(BuiltAsset media) => media.Address.StartsWith("Audio/BGM/", StringComparison.Ordinal)
        || InPrologue.Any(name => media.Address.EndsWith($"BG_{name}", StringComparison.Ordinal)
            || media.Address == StoryPictures.Folder + name
            || media.Address.StartsWith("Audio/VOC_", StringComparison.Ordinal)
            && media.Address.Contains($"{name}_", StringComparison.Ordinal));

    /// <summary>Stories show them from files, other screens from bundles.</summary>
    private static readonly string[] StoryFolders = ["UIs/03_Scenario/01_Background/", StoryPictures.Folder];

    private static bool IsStoryPicture(BuiltAsset asset) =>
        StoryFolders.Any(folder => asset.Address.StartsWith(folder, StringComparison.Ordinal));

    /// <summary>
    /// These kinds are compressed already, so deflating them again would cost time and save next to
    /// nothing; they are stored as they are.
    /// </summary>
    private static readonly string[] Packed = ["png", "ogg"];

    /// <summary>
    /// The keys of includes are file names of archives in the archives folder, and the values are
    /// listed in the catalog as what each archive holds. Size and CRC are taken from the copy, so
    /// they describe the file that is served.
    /// </summary>
    public static void Tables(string folder, string archives, Dictionary<string, List<string>> includes)
    {
        Directory.CreateDirectory(folder);
        var catalog = new TableCatalog { Table = [] };
        foreach (var (name, paths) in includes)
        {
            var path = Path.Combine(folder, name);
            File.Copy(Path.Combine(archives, name), path);
            catalog.Table.Add(name, new()
            {
                Name = name,
                Size = new FileInfo(path).Length,
                Crc = CRCService.Compute(path, 1 << 17),
                IsPrologue = true,
                Includes = paths
            });
        }
        Close(folder, "TableCatalog", JsonService.SerializePlainObject(catalog));
    }

    /// <summary>One bundle for each group of drawings, and one for the screens.</summary>
    public static void Bundles(string folder, IReadOnlyList<BuiltAsset> assets)
    {
        Directory.CreateDirectory(folder);
        var art = Path.Combine(Sources.Cache, "art");
        var lines = new List<AssetLine>();
        // Pages are left out, and so are media except story pictures; screens and ready assets
        // join from the content folder. Each group writes a zip of its own, so groups can run in
        // parallel and share only the list of lines. ToArray runs the whole query, which is why
        // that list is full when the catalog is made from it.
        var files = assets.Where(asset => !IsOnPages(asset)).Where(asset => !IsMedia(asset) || IsStoryPicture(asset)).Concat(Screens())
            .GroupBy(asset => BundleOf(asset, art)).AsParallel().Select(group =>
        {
            var path = Path.Combine(folder, group.Key);
            // The zip has to be closed before its size and CRC are read below, because its
            // directory is written on closing.
            using (var zip = ZipFile.Open(path, ZipArchiveMode.Create))
                foreach (var asset in group.OrderBy(asset => asset.Address, StringComparer.Ordinal))
                {
                    var entry = zip.CreateEntry($"{asset.Address}.{asset.Kind}",
                        Packed.Contains(asset.Kind) ? CompressionLevel.NoCompression : CompressionLevel.Fastest);
                    entry.LastWriteTime = Date;
                    using var stream = entry.Open();
                    stream.Write(File.ReadAllBytes(asset.File));
                    BuildProgress.Step();
                }
            // Groups finish on several threads and in no fixed order, so adding is locked and the
            // lines are sorted by address later.
            lock (lines)
                lines.AddRange(group.Select(asset => new AssetLine
                {
                    Address = asset.Address.ToLowerInvariant(),
                    Kind = asset.Kind,
                    Bundle = group.Key,
                    Entry = $"{asset.Address}.{asset.Kind}",
                    Needs = asset.Needs.Length == 0 ? null : [.. asset.Needs.Select(need => need.ToLowerInvariant())],
                    // A folder's files can be asked for together.
                    Labels = asset.Address.LastIndexOf('/') is var cut and > 0 ? [asset.Address[..cut].ToLowerInvariant()] : null,
                }));
            return new BundleFile
            {
                Name = group.Key,
                Size = new FileInfo(path).Length,
                Crc = CRCService.Compute(path, 1 << 17),
                IsInbuild = IsFirst(group.Key)
            };
        }).ToArray();
        Close(folder, "bundleDownloadInfo",
            JsonService.SerializePlainObject(
                new BundleDownloadInfo { BundleFiles = [.. files.OrderBy(file => file.Name, StringComparer.Ordinal)] }));

        // The hash is taken from this text and not from the zip around it, so it doesn't depend on
        // how the text was compressed. That is also why Close, which writes plain JSON, isn't used
        // here.
        var text = new AssetCatalog { Assets = [.. lines.OrderBy(line => line.Address, StringComparer.Ordinal)] }.Write();
        using (var zip = ZipFile.Open(Path.Combine(folder, "catalog_Android.zip"), ZipArchiveMode.Create))
        {
            var entry = zip.CreateEntry("catalog.json");
            entry.LastWriteTime = Date;
            using var stream = entry.Open();
            stream.Write(Encoding.UTF8.GetBytes(text));
        }
        File.WriteAllText(Path.Combine(folder, "catalog_Android.hash"), HashOf(text));
    }

    /// <summary>Music, voices and story pictures are played from files of their own.</summary>
    public static void Media(string folder, IReadOnlyList<BuiltAsset> assets)
    {
        Directory.CreateDirectory(folder);
        var catalog = new MediaCatalog { Table = [] };
        // The first screens know the title's music by this name.
        var title = assets.Where(asset => asset.Address == "Audio/BGM/Theme_Title")
            .Select(asset => asset with { Address = "Audio/BGM/Theme_01" });
        // The title's music is copied twice, under its own address and as Theme_01. No built asset
        // may have the address Audio/BGM/Theme_01 itself, or the second one would throw.
        foreach (var asset in assets.Where(IsMedia).Concat(title))
        {
            var path = $"{asset.Address}.{asset.Kind}";
            var file = Path.Combine(folder, path);
            Directory.CreateDirectory(Path.GetDirectoryName(file)!);
            File.Copy(asset.File, file);
            // The key is in small letters while path keeps the case of the file on disk. Any kind
            // other than ogg and png is listed as video.
            catalog.Table.Add(asset.Address.ToLowerInvariant(), new()
            {
                path = path,
                fileName = Path.GetFileName(path),
                bytes = new FileInfo(file).Length,
                Crc = CRCService.Compute(file, 1 << 17),
                mediaType = asset.Kind == "ogg" ? MediaType.Audio : asset.Kind == "png" ? MediaType.Texture : MediaType.Video,
                isChanged = IsFirst(asset),
            });
        }
        // The client names its copy after the file's bare name.
        foreach (var twice in catalog.Table.Values.GroupBy(media => media.fileName).Where(same => same.Count() > 1))
            throw new FormatException($"two media files are called {twice.Key}");
        // Comes after the check for equal file names, so a clash leaves no catalog behind.
        Close(folder, "MediaCatalog", JsonService.SerializePlainObject(catalog));
    }

    private static bool IsOnPages(BuiltAsset asset) => asset.Address.StartsWith("Pages/", StringComparison.Ordinal);

    /// <summary>Pictures of notices and banners: the operator's documents name them by their address.</summary>
    public static void Pages(string folder, IReadOnlyList<BuiltAsset> assets)
    {
        // No catalog lists these pictures, so their path alone has to be predictable: it is the
        // address in small letters, as in "pages/notice/a.png" for "Pages/Notice/A".
        foreach (var asset in assets.Where(IsOnPages))
        {
            var file = Path.Combine(folder, $"{asset.Address.ToLowerInvariant()}.{asset.Kind}");
            Directory.CreateDirectory(Path.GetDirectoryName(file)!);
            File.Copy(asset.File, file);
        }
    }

    private static readonly string PlainFolder = Path.Combine(Sources.Content, "served");

    /// <summary>
    /// Names searches these files too, so a refused word in a text served from here is found as
    /// well.
    /// </summary>
    public static IEnumerable<string> PlainFiles => Directory.EnumerateFiles(PlainFolder, "*", SearchOption.AllDirectories);

    /// <summary>What is served as it stands in content/served.</summary>
    public static void Plain(string folder)
    {
        foreach (var file in PlainFiles)
        {
            var to = Path.Combine(folder, Path.GetRelativePath(PlainFolder, file));
            Directory.CreateDirectory(Path.GetDirectoryName(to)!);
            File.Copy(file, to);
        }
    }

    /// <summary>
    /// Decides between Media and Bundles. Sounds under other addresses than these two are not media
    /// and go into a bundle.
    /// </summary>
    private static bool IsMedia(BuiltAsset asset) => asset.Address.StartsWith("Audio/BGM/", StringComparison.Ordinal)
        || asset.Address.StartsWith("Audio/VOC_", StringComparison.Ordinal) || IsStoryPicture(asset)
        || asset.Address.StartsWith("Video/", StringComparison.Ordinal);

    /// <summary>
    /// Drawings are grouped by the first folder below art, less its last hyphen and what follows:
    /// "character-Juno-x1/face.png" goes to "character-Juno.bundle". A folder without a hyphen
    /// would throw. Files from outside art share one bundle.
    /// </summary>
    private static string BundleOf(BuiltAsset asset, string art)
    {
        if (!asset.File.StartsWith(art, StringComparison.Ordinal))
            return "screens.bundle";
        var group = Path.GetRelativePath(art, asset.File).Split(Path.DirectorySeparatorChar)[0];
        return group[..group.LastIndexOf('-')] + ".bundle";
    }

    /// <summary>
    /// Screen templates and their parts lie in content/ui, other ready assets in content/assets; their path is their address.
    /// </summary>
    internal static IEnumerable<BuiltAsset> Screens() => Ready("ui", "UI/").Concat(Ready("assets", ""));

    /// <summary>
    /// "ui/Shop/Main.ui" becomes address "UI/Shop/Main" of kind "ui". Files without an extension
    /// are passed over, since cutting the dot off an empty extension would throw. Only .ui files
    /// are read for what they need; other assets need nothing.
    /// </summary>
    private static IEnumerable<BuiltAsset> Ready(string name, string start)
    {
        var folder = Path.Combine(Sources.Content, name);
        return Directory.EnumerateFiles(folder, "*.*", SearchOption.AllDirectories).Where(Path.HasExtension).Order(StringComparer.Ordinal)
            .Select(file => new BuiltAsset(start + Path.ChangeExtension(Path.GetRelativePath(folder, file), null).Replace('\\', '/'),
                Path.GetExtension(file)[1..], file, file.EndsWith(".ui", StringComparison.Ordinal)
                    ? [.. Drawn().Matches(File.ReadAllText(file)).Select(match => match.Groups[1].Value).Distinct()] : []));
    }

    /// <summary>The hash is compared as it is, so no line break follows it.</summary>
    private static void Close(string folder, string name, string catalog)
    {
        File.WriteAllText(Path.Combine(folder, name + ".json"), catalog);
        File.WriteAllText(Path.Combine(folder, name + ".hash"), HashOf(catalog));
    }

    /// <summary>
    /// Always sixteen hex digits in small letters, filled up with zeros: 255 would be
    /// "00000000000000ff".
    /// </summary>
    private static string HashOf(string text) => $"{XXHashService.CalculateHash64(text):x16}";
}
