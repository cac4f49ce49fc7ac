namespace Zorv.Assets;

/// <summary>
/// The configuration delivered with the application: settings by name, names and values enciphered under the name, the whole under the
/// file's.
/// </summary>
public static class GameMainConfigFile
{
    public const string Resource = "GameMainConfig";

    public static byte[] Write(IReadOnlyDictionary<string, string> settings)
    {
        var enciphered = settings.ToDictionary(setting => Encipher(setting.Key, setting.Key),
            setting => Encipher(setting.Value, setting.Key));
        return Convert.FromBase64String(Encipher(JsonService.Serialize(enciphered), Resource));
    }

    /// <summary>Null where the file lacks the setting.</summary>
    public static Func<string, string?> Read(byte[] file)
    {
        var text = TableEncryptionService.Convert(Convert.ToBase64String(file), TableEncryptionService.CreateKey(Resource));
        var settings = JsonService.Deserialize<Dictionary<string, string>>(text)
            ?? throw new InvalidDataException("The configuration is empty.");
        return name => settings.GetValueOrDefault(Encipher(name, name)) is string value
            ? TableEncryptionService.Convert(value, TableEncryptionService.CreateKey(name)) : null;
    }

    private static string Encipher(string text, string name) =>
        TableEncryptionService.Encrypt(text, TableEncryptionService.CreateKey(name));
}
