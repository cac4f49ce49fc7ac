namespace Zorv.Engine;

/// <summary>
/// Screens and scenes that can be opened by name and kept as a picture: how a person or a script looks at the game without a display.
/// </summary>
public static class Shots
{
    private static readonly SortedDictionary<string, Shot> Known = new(StringComparer.OrdinalIgnoreCase);

    private sealed record Shot(Action SetUp, Func<bool>? IsReady);

    /// <summary>The one to show, for pictures that can show one alone.</summary>
    public static string? Who { get; set; }

    public static IEnumerable<string> Names => Known.Keys;

    /// <summary>`setUp` opens it in an empty world; `isReady` tells when there is something to see.</summary>
    public static void Register(string name, Action setUp, Func<bool>? isReady = null) => Known[name] = new Shot(setUp, isReady);

    /// <summary>False for a name that isn't registered.</summary>
    public static bool Open(string name)
    {
        if (!Known.TryGetValue(name, out var shot))
            return false;
        shot.SetUp();
        return true;
    }

    public static bool IsReady(string name) => Known[name].IsReady?.Invoke() ?? true;
}
