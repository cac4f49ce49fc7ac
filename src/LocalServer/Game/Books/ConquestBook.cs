using Newtonsoft.Json;

namespace Zorv.LocalServer;

/// <summary>All that an account holds in one conquest.</summary>
public sealed class ConquestBook
{
    public ConquestInfoDB Info { get; set; } = new();

    public List<ConquestTileDB> Tiles { get; set; } = [];

    public List<ConquestTreasureBoxDB> Boxes { get; set; } = [];

    public List<ConquestUnexpectedEnemyDB> Surprises { get; set; } = [];

    public List<ConquestErosionDB> Erosions { get; set; } = [];

    /// <summary>One for each base that was ever manned.</summary>
    public List<ConquestEchelonDB> Teams { get; set; } = [];

    /// <summary>The highest open step; -1 while none is.</summary>
    public Dictionary<StageDifficulty, int> Steps { get; set; } = [];

    /// <summary>By map, the events that are shown once and were.</summary>
    public Dictionary<ulong, HashSet<long>> Shown { get; set; } = [];

    public bool WasEntered { get; set; }

    /// <summary>What has happened to the land since the last visit, and waits for the map to show it.</summary>
    public List<ConquestDisplayInfo> ToShow { get; set; } = [];

    /// <summary>The day for which the counters stand.</summary>
    public DateTime Day { get; set; }

    /// <summary>The day up to which single tiles were eroded.</summary>
    public DateTime ErodedUntil { get; set; }

    [JsonIgnore] public IEnumerable<ConquestEventObjectDB> Objects => [.. Boxes, .. Surprises, .. Erosions];
}
