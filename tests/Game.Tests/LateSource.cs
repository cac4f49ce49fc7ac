/*
 * Wraps another source and holds back the reading of one address, in any case, until Comes is set;
 * searches and other reads pass straight through.
 */
namespace Zorv.Game.Tests;

/// <summary>Reads one asset only when it is told to.</summary>
internal sealed class LateSource(AssetSource source, string address) : AssetSource
{
    public readonly ManualResetEventSlim Comes = new();

    public override AssetEntry? Find(string name) => source.Find(name);
    public override IEnumerable<AssetEntry> WithLabel(string label) => source.WithLabel(label);

    public override byte[] Read(AssetEntry entry)
    {
        // The wait blocks the reading thread without a limit, so another thread must set Comes.
        // Once set, it stays open.
        if (entry.Address.Equals(address, StringComparison.OrdinalIgnoreCase))
            Comes.Wait();
        return source.Read(entry);
    }
}
