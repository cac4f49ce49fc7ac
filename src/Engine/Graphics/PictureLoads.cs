namespace Zorv.Engine;

/// Pictures that a renderer needs by address, held until it lets go. One that is missing stays null.
internal sealed class PictureLoads
{
    private LoadOperation[] loads = [];
    private Texture?[] replaced = [];

    public int Count => loads.Length;

    public Texture? this[int index]
    {
        get => index < replaced.Length && replaced[index] is { IsDestroyed: false } other ? other
            : index < loads.Length && loads[index].Result is Texture { IsDestroyed: false } loaded ? loaded
            : null;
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
        foreach (var load in before)
            load.Release();
    }

    public void Release() => Ask([]);
}
