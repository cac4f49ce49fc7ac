/*
 * Builds the folder that the patch tests serve. `Bundle`, `Media` and `Table` only remember
 * contents in memory and return the object for chaining; `Publish` writes them all out, together
 * with catalogs whose sizes and checksums fit. Each catalog gets a `.hash` beside it, by which a
 * device sees that something changed. Tests may also call `Catalog` alone to put a wrong one in
 * place, which the next `Publish` overwrites.
 */
using System.IO.Compression;
using System.IO.Hashing;
using System.Text;

namespace Zorv.LocalServer.Tests;

/// <summary>A small content folder as the server has it. Each `Publish` is a new version.</summary>
internal sealed class PublishedContent
{
    private readonly Dictionary<string, byte[]> bundles = [], media = [];
    private readonly Dictionary<string, (string Name, byte[] Content)[]> tables = [];

    /// <summary>
    /// Archives set since the last `Publish`, which takes each name out as it writes the file.
    /// </summary>
    private readonly HashSet<string> changed = [];

    public string Folder { get; } = Directory.CreateTempSubdirectory("published").FullName;

    public PublishedContent Bundle(string name, string text, bool isEarly = false)
    {
        // The prefix is part of the name from here on, and `Publish` tells by it which bundles are
        // inbuilt. Setting the same name again replaces the content.
        bundles[(isEarly ? "early-" : "") + name] = Encoding.UTF8.GetBytes(text);
        return this;
    }

    public PublishedContent Media(string path, string text)
    {
        media[path] = Encoding.UTF8.GetBytes(text);
        return this;
    }

    public PublishedContent Table(string archive, params (string Name, string Text)[] files)
    {
        changed.Add(archive);
        tables[archive] = [.. files.Select(file => (file.Name, Encoding.UTF8.GetBytes(file.Text)))];
        return this;
    }

    public void Publish()
    {
        foreach (var (name, content) in bundles) Write("Android/" + name, content);
        Catalog("Android/bundleDownloadInfo", new BundleDownloadInfo
        {
            BundleFiles = [.. bundles.Select(file => new BundleFile
        {
            Name = file.Key, Size = file.Value.Length, Crc = Crc32.HashToUInt32(file.Value), IsInbuild = file.Key.StartsWith("early"),
        })]
        });

        var assets = new AssetCatalog
        {
            Assets = [new() { Address = "note", Kind = "txt", Bundle = "notes.bundle",
            Entry = "note.txt" }]
        }.Write();
        // `File.Create` makes no folders; `Android` exists by now because the catalog above was
        // written into it.
        using (var zip = new ZipArchive(File.Create(Path.Combine(Folder, "Android/catalog_Android.zip")), ZipArchiveMode.Create))
        using (var entry = new StreamWriter(zip.CreateEntry("catalog.json").Open())) entry.Write(assets);
        // The hash is that of the text inside the zip, not of the zip's own bytes.
        Write("Android/catalog_Android.hash", Encoding.UTF8.GetBytes(XXHashService.CalculateHash64(assets).ToString()));

        var catalog = new Zorv.Assets.TableCatalog { Table = [] };
        foreach (var (name, files) in tables)
        {
            var path = Path.Combine(Folder, "TableBundles", name);
            // Enciphering salts anew each time, so an unchanged archive is left alone.
            if (changed.Remove(name)) TableArchive.Write(path, name, files);
            // Size and checksum are taken from the file on disk, since the enciphered archive
            // differs from the contents given.
            catalog.Table[name] = new()
            {
                Name = name,
                Size = new FileInfo(path).Length,
                Crc = CRCService.Compute(path, 4096),
                IsPrologue = true,
                Includes = [.. files.Select(file => "rawdata/" + file.Name)]
            };
        }
        Catalog("TableBundles/TableCatalog", catalog);

        foreach (var (path, content) in media) Write("MediaResources/" + path, content);
        // The key is the path in small letters without its ending, `audio/bgm/theme` for
        // `Audio/BGM/Theme.ogg`. Two media that differ only in case or ending would collide and
        // throw.
        Catalog("MediaResources/MediaCatalog", new MediaCatalog
        {
            Table = media.ToDictionary(file => Path.ChangeExtension(file.Key, null).ToLowerInvariant(), file => new Media
            {
                path = file.Key,
                fileName = Path.GetFileName(file.Key),
                bytes = file.Value.Length,
                Crc = Crc32.HashToUInt32(file.Value),
            })
        });
    }

    public void Catalog(string path, object document) => Catalog(path, JsonService.SerializePlainObject(document));

    /// <summary>
    /// The text isn't checked, and its hash always fits, so a test can publish nonsense that looks
    /// intact.
    /// </summary>
    public void Catalog(string path, string text)
    {
        Write(path + ".json", Encoding.UTF8.GetBytes(text));
        Write(path + ".hash", Encoding.UTF8.GetBytes(XXHashService.CalculateHash64(text).ToString()));
    }

    private void Write(string path, byte[] content)
    {
        var full = Path.Combine(Folder, path);
        Directory.CreateDirectory(Path.GetDirectoryName(full)!);
        File.WriteAllBytes(full, content);
    }
}
