namespace Zorv.Data;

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
