using Zorv.Engine;

namespace Zorv.ContentBuilder;

/// <summary>
/// The sample content without its tables: what is drawn, and what stands ready in content/. What changed since the last start is built
/// first.
/// </summary>
public sealed class BuiltContent : AssetSource
{
    private static readonly Lazy<BuiltContent> first = new(static () => new());

    private readonly Dictionary<string, AssetEntry> entries = [];
    private readonly FolderSource delivered = new(Path.Combine(Sources.Content, "builtin"));

    public BuiltContent()
    {
        foreach (var asset in ArtBuilder.Build().Concat(Publication.Screens()))
        {
            var address = asset.Address.ToLowerInvariant();
            entries[address] = new AssetEntry(address, asset.Kind, asset.File) { Dependencies = asset.Needs };
        }
    }

    /// <summary>As it was when this process first asked: to look through everything takes half a second.</summary>
    public static BuiltContent First => first.Value;

    public override AssetEntry? Find(string address) => entries.GetValueOrDefault(address) ?? delivered.Find(address);

    public override IEnumerable<AssetEntry> WithLabel(string label) => [];

    public override byte[] Read(AssetEntry entry) => File.ReadAllBytes(entry.Location);
}
