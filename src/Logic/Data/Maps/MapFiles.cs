namespace Zorv.Data;

/// <summary>
/// The map files of every mode, on the client as on the server: each is read once for a set of tables. What comes from here is shared,
/// so play goes on copies of it.
/// </summary>
public static class MapFiles
{
    /// <summary>Below the raw data: "HexaMap", "ConquestMap". Null when there is no such map or it can't be read, which is logged.</summary>
    public static T? Find<T>(string folder, string? name, Func<string, T> read) where T : class
    {
        if (string.IsNullOrEmpty(name))
            return null;
        if (DataManager.Maps.TryGetValue((folder, name), out var known))
            return (T)known;
        try
        {
            return (T)DataManager.Maps.GetOrAdd((folder, name), read(TableService.Load($"RawData/{folder}/{name}", ".json")));
        }
        catch (Exception fault)
        {
            Log.Error($"The map {folder}/{name} can't be read", fault);
            return null;
        }
    }
}
