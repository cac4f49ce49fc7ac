using System.Globalization;
using Newtonsoft.Json;

namespace Zorv.Engine;

/// <summary>Small values that stay on the device, in one file that is replaced whole.</summary>
public static class Settings
{
    private static SortedDictionary<string, string>? values;
    private static bool changed;

    private static string FilePath => Path.Combine(Folders.Persistent, "settings.json");

    private static SortedDictionary<string, string> Values => values ??= Read();

    public static bool Has(string key) => Values.ContainsKey(key);

    public static string Get(string key, string otherwise = "") => Values.GetValueOrDefault(key, otherwise);

    public static int Get(string key, int otherwise) =>
        int.TryParse(Get(key), NumberStyles.Integer, CultureInfo.InvariantCulture, out var value) ? value : otherwise;

    public static float Get(string key, float otherwise) =>
        float.TryParse(Get(key), NumberStyles.Float, CultureInfo.InvariantCulture, out var value) ? value : otherwise;

    public static void Set(string key, string value)
    {
        Values[key] = value;
        changed = true;
    }

    public static void Set(string key, int value) => Set(key, value.ToString(CultureInfo.InvariantCulture));

    public static void Set(string key, float value) => Set(key, value.ToString(CultureInfo.InvariantCulture));

    public static void Delete(string key) => changed |= Values.Remove(key);

    /// <summary>What can't be written now goes with the next save.</summary>
    public static void Save()
    {
        if (changed)
            changed = !SafeFile.TryReplace(FilePath, JsonConvert.SerializeObject(Values, Formatting.Indented));
    }

    /// <summary>Forgets what was read, so that the next use reads the file.</summary>
    public static void Reload() => (values, changed) = (null, false);

    private static SortedDictionary<string, string> Read()
    {
        try
        {
            if (File.Exists(FilePath))
                return JsonConvert.DeserializeObject<SortedDictionary<string, string>>(File.ReadAllText(FilePath)) ?? [];
        }
        catch (Exception error)
        {
            Log.Error("The settings can't be read and start anew", error);
            KeepDamaged();
        }
        return [];
    }

    /// <summary>Beside, because the next save replaces the file. A full disk or a stranger's file must not end the start.</summary>
    private static void KeepDamaged()
    {
        try
        {
            File.Copy(FilePath, FilePath + ".damaged", overwrite: true);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"The damaged settings can't be kept: {error.Message}");
        }
    }
}
