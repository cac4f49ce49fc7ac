using Zorv.Engine;

namespace Zorv.ContentBuilder;

/// <summary>Pictures, models and sounds of the sample content. What changed since the last start is built first.</summary>
public sealed class BuiltContent : AssetSource
{
    private readonly Dictionary<string, AssetEntry> entries = [];

    public BuiltContent()
    {
        foreach (var asset in ArtBuilder.Build())
        {
            var address = asset.Address.ToLowerInvariant();
            entries[address] = new AssetEntry(address, asset.Kind, asset.File) { Dependencies = asset.Needs };
        }
    }

    public override AssetEntry? Find(string address) => entries.GetValueOrDefault(address);

    public override IEnumerable<AssetEntry> WithLabel(string label) => [];

    public override byte[] Read(AssetEntry entry) => File.ReadAllBytes(entry.Location);
}
