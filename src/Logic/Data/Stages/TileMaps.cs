namespace Zorv.Data;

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
