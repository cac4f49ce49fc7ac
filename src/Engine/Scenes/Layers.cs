namespace Zorv.Engine;

/// <summary>The 32 layers that cameras draw and queries ask for. The game names them once at its start.</summary>
public static class Layers
{
    private static readonly string[] names = ["Default", .. Enumerable.Repeat("", 31)];

    public static int All => -1;

    public static void SetName(int layer, string name) => names[layer] = name;

    public static string NameOf(int layer) => names[layer];

    /// <summary>-1 for an unknown name.</summary>
    public static int IndexOf(string name) => name == "" ? -1 : Array.IndexOf(names, name);

    public static int Mask(params ReadOnlySpan<string> layers)
    {
        var mask = 0;
        foreach (var name in layers)
            if (IndexOf(name) is >= 0 and var layer)
                mask |= 1 << layer;
        return mask;
    }

    public static bool Holds(int mask, int layer) => (mask & (1 << layer)) != 0;
}
