namespace Zorv.Data;

/// <summary>The units of a stage's hexagonal map. Only tools with the raw data read maps together with their stages.</summary>
[WireNamespace("Zorv.Campaign")]
public sealed class HexaTileMap
{
    /// <summary>The width of a cell and the way from row to row, each widened by a gap, and the height at which things stand.</summary>
    public static readonly float XOffset = 1.732f;
    public static readonly float YOffset = 1.5f;
    public static readonly float EmptyOffset = 0.03f;
    public static readonly float Up = 1;

    public List<HexaUnit> hexaUnitList = [];

    public static HexaTileMap LoadHexaMapData(string filePath) =>
        JsonService.DeserializeClass<HexaTileMap>(File.ReadAllText(filePath)) ?? throw new InvalidDataException($"{filePath} holds no map");
}

public sealed record ConquestTileMap(string Name, string Json)
{
    public static ConquestTileMap LoadMapData(string filePath, string fileName) => new(fileName, File.ReadAllText(filePath));
}

internal static class RawMaps
{
    public static string PathOf(string rawDataRoot, string folder, string name) =>
        PlaceOf(rawDataRoot, folder, name) is var path && DataValidator.Validate_Path(path) ? path
        : throw new InvalidDataException($"json file {path} not exists");

    /// <summary>
    /// Where a map file lies, if there is one: below the raw data, beside the table files. Names come from tables and stay in their folder.
    /// </summary>
    public static string PlaceOf(string rawDataRoot, string folder, string name) => name == Path.GetFileName(name)
        ? $"{rawDataRoot.Replace(@"\BytesData", "").Replace("/BytesData", "")}/{folder}/{name}.json"
        : throw new InvalidDataException($"{name} is no plain file name");
}

/// <summary>A tile of the conquest, as far as its conditions ask: which it is, and the unit on it.</summary>
public sealed record ConquestTile(long TileUniqueId, long? ConquestUnitId)
{
    public long ConquestTilePresetId { get; init; }
}
