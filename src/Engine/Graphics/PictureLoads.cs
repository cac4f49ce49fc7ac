namespace Zorv.Engine;

/// <summary>Pictures that a renderer needs by address, held until it lets go. One that is missing stays null.</summary>
internal sealed class PictureLoads
{
    private LoadOperation[] loads = [];
    private Texture?[] replaced = [], seen = [];

    public int Count => loads.Length;

    public Texture? this[int index]
    {
        get
        {
            if (index >= loads.Length)
                return null;
            // Kept here as well: a change of scenes may give back references that others hold.
            if (loads[index].Result is Texture loaded)
                seen[index] = loaded;
            return replaced[index] is { IsDestroyed: false } other ? other : seen[index] is { IsDestroyed: false } own ? own : null;
        }
        set
        {
            if (index < replaced.Length)
                replaced[index] = value;
        }
    }

    public void Ask(IEnumerable<string> addresses)
    {
        var before = loads;
        loads = [.. addresses.Select(AssetLoader.Load)];
        replaced = new Texture?[loads.Length];
        seen = new Texture?[loads.Length];
        foreach (var load in before)
            load.Release();
    }

    public void Release() => Ask([]);
}
