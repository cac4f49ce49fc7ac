using System.Globalization;
using Newtonsoft.Json;

namespace Zorv.Engine;

/// The program's saved values by key, kept in one file that is replaced whole.
public static class Settings
{
    private static Dictionary<string, string>? values;
    private static bool isChanged;

    public static string File => Path.Combine(Folders.Persistent, "settings.json");

    private static Dictionary<string, string> Values => values ??= Load();

    public static bool Has(string key) => Values.ContainsKey(key);

    public static string Get(string key, string fallback = "") => Values.GetValueOrDefault(key, fallback);

    public static int GetInt(string key, int fallback = 0) =>
        int.TryParse(Get(key), NumberStyles.Integer, CultureInfo.InvariantCulture, out var value) ? value : fallback;

    public static float GetFloat(string key, float fallback = 0) =>
        float.TryParse(Get(key), NumberStyles.Float, CultureInfo.InvariantCulture, out var value) ? value : fallback;

    public static void Set(string key, string value)
    {
        if (Values.TryGetValue(key, out var old) && old == value)
            return;
        Values[key] = value;
        isChanged = true;
    }

    public static void Set(string key, int value) => Set(key, value.ToString(CultureInfo.InvariantCulture));
    public static void Set(string key, float value) => Set(key, value.ToString("R", CultureInfo.InvariantCulture));

    public static void Remove(string key) => isChanged |= Values.Remove(key);

    public static void Clear()
    {
        isChanged |= Values.Count > 0;
        Values.Clear();
    }

    /// Writes the file when something changed.
    public static void Save()
    {
        if (!isChanged)
            return;
        Folders.Replace(File, JsonConvert.SerializeObject(Values, Formatting.Indented));
        isChanged = false;
    }

    /// Forgets what is in memory and reads the file again at the next use.
    public static void Reload()
    {
        values = null;
        isChanged = false;
    }

    private static Dictionary<string, string> Load()
    {
        if (!System.IO.File.Exists(File))
            return [];
        try
        {
            return JsonConvert.DeserializeObject<Dictionary<string, string>>(System.IO.File.ReadAllText(File)) ?? [];
        }
        catch (JsonException error)
        {
            // Kept beside the new file, so that nothing the player had is lost.
            System.IO.File.Copy(File, File + ".damaged", true);
            Log.Error(error, $"{File} can't be read; its settings start anew");
            return [];
        }
    }
}
