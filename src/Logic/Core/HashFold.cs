namespace Zorv.Core;

/// <summary>Hash codes that are the same on every machine and in every run, as battle rules compare them.</summary>
public static class HashFold
{
    /// <summary>h = h × 397 xor next, from the first one on.</summary>
    public static int Of(params ReadOnlySpan<int> parts)
    {
        var hash = parts[0];
        foreach (var part in parts[1..])
            hash = unchecked(hash * 397) ^ part;
        return hash;
    }

    public static int Text(string? text) => string.IsNullOrEmpty(text) ? 0 : unchecked((int)XXHashService.CalculateHash(text));
}
