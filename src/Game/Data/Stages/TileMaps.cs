namespace Zorv.Data;

/// A stage's hexagonal map as its file holds it. Only tools with the raw data read maps together with their stages.
public sealed record HexaTileMap(string Json)
{
    public static HexaTileMap LoadHexaMapData(string filePath) => new(File.ReadAllText(filePath));
}

public sealed record ConquestTileMap(string Name, string Json)
{
    public static ConquestTileMap LoadMapData(string filePath, string fileName) => new(fileName, File.ReadAllText(filePath));
}

internal static class RawMaps
{
    /// A map file below the raw data, which lies beside the table files. Names come from tables and stay in their folder.
    public static string PathOf(string rawDataRoot, string folder, string name)
    {
        if (name != Path.GetFileName(name))
            throw new InvalidDataException($"{name} is no plain file name");
        var path = $"{rawDataRoot.Replace(@"\BytesData", "").Replace("/BytesData", "")}/{folder}/{name}.json";
        return DataValidator.Validate_Path(path) ? path : throw new InvalidDataException($"json file {path} not exists");
    }
}

/// A tile of the conquest, as far as its conditions ask: which it is, and the unit on it.
public sealed record ConquestTile(long TileUniqueId, long? ConquestUnitId)
{
    public long ConquestTilePresetId { get; init; }
}

public sealed record TBGHexaMapData(string Json)
{
    public static TBGHexaMapData LoadHexaMapData(string text) => new(text);
}
