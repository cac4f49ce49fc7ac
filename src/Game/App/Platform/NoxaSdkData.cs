/*
 * Loads the library's settings and its error texts from two packaged JSON assets and keeps them in
 * one shared instance. `Init` fills `Config` by matching property names to JSON keys, checks the
 * URLs, then loads the error table. Unusable settings make it return false, whereas a missing or
 * broken error table is just logged, because texts have a fallback. `NoxaDebug` writes according
 * to `IsShowLog`, which `NoxasdkEvent` sets from the library's init answer.
 */
using Newtonsoft.Json.Linq;

namespace Zorv.App;

/// <summary>
/// Each property name is also a required JSON key, case included: adding or renaming one here
/// without changing the asset makes `Init` fail.
/// </summary>
public sealed class SDKConfigJsonData
{
    public string VERSION { get; set; } = "";
    public int Environment { get; set; }
    public bool IsShowDebugLog { get; set; }
    public string TestURL { get; set; } = "";
    public string ReleaseURL { get; set; } = "";
    public string SDK_URL { get; set; } = "";
    public bool IsSandbox { get; set; }
    public string FBAppID { get; set; } = "";
    public string TWKey { get; set; } = "";
    public string HS_ApiKey { get; set; } = "";
    public string HS_Domain { get; set; } = "";
    public string HS_AndroidAppID { get; set; } = "";
    public string HS_IOSAppID { get; set; } = "";
}

/// <summary>
/// What the publisher's library is told: its settings, and texts for its error codes. Both are delivered with the application.
/// </summary>
public sealed class NoxaSdkData
{
    public const string SettingsAssetName = "SDKConfigSettings";
    public const string ErrorAssetName = "SDKErrorMsgConfig";

    private const string Prefix = "[NoxaSDK]: ";
    /// <summary>
    /// Matches the values 0 to 3 of `LanguageType`, which index the rows of `ErrorMSG`.
    /// </summary>
    private const int LanguageCount = 4;

    public static NoxaSdkData Instance { get; } = new();

    /// <summary>
    /// Sent along with `SDKInit`, so it has to be set before `Init` of the library is called.
    /// </summary>
    public bool IS_DEVICE_NEW_CREATE { get; set; }

    public bool IsShowLog { get; set; }

    public SDKConfigJsonData Config { get; } = new();

    /// <summary>By code: one text for each of the library's languages. Null until it was loaded.</summary>
    public Dictionary<int, string[]>? ErrorMSG { get; private set; }

    /// <summary>True when the settings are usable.</summary>
    public bool Init()
    {
        const string name = $"Assets/NoxaSDK/Resources/{SettingsAssetName}.json";
        var text = ResourceService.Load<string>(SettingsAssetName);
        if (string.IsNullOrEmpty(text))
        {
            Log.Error(Prefix + name + (text == null ? " is not exits" : " IsNullOrEmpty"));
            return false;
        }
        // Its values stay out of the log: some are keys.
        Log.Message(Prefix + "Load SDKConfig: ");
        try
        {
            Read(JObject.Parse(text));
        }
        catch (Exception error)
        {
            Log.Error($"{Prefix}{SettingsAssetName}.json exception : {error.Message}\n{error.StackTrace}");
            return false;
        }
        // Both URLs must be filled in, though by now `Config` already holds the values read.
        if (Config.TestURL == "" || Config.ReleaseURL == "")
        {
            Log.Error($"{Prefix}{SettingsAssetName}.json have not URL ConfInfo，please check");
            return false;
        }
        LoadSDKErrorMsgConfig();
        return true;
    }

    /// <summary>
    /// Throws on the first missing key, which `Init` catches and logs; properties set before that
    /// keep their new values. Text properties accept any JSON value through `ToString`, so 12
    /// becomes "12".
    /// </summary>
    private void Read(JObject settings)
    {
        foreach (var property in typeof(SDKConfigJsonData).GetProperties())
        {
            var value = settings[property.Name] ?? throw new InvalidDataException($"{property.Name} is missing.");
            property.SetValue(Config, property.PropertyType == typeof(string) ? value.ToString() : value.ToObject(property.PropertyType));
        }
    }

    public void LoadSDKErrorMsgConfig()
    {
        var text = ResourceService.Load<string>(ErrorAssetName);
        if (string.IsNullOrEmpty(text))
        {
            Log.Error($"{Prefix}{ErrorAssetName}.json{(text == null ? " is not exits" : " IsNullOrEmpty")}");
            return;
        }
        try
        {
            var entries = JArray.Parse(text);
            // Replaced before the rows are read, so after a failure halfway the table keeps the
            // rows read so far.
            ErrorMSG = [];
            foreach (var entry in entries.Cast<JArray>().Where(static entry => entry.Count > 0))
            {
                // The first element is the code and the rest are texts in language order. [7, "a",
                // "b"] gives row 7 = "a", "b", "", "". A fifth text would run past the row and end
                // the loading.
                var row = Enumerable.Repeat("", LanguageCount).ToArray();
                for (var i = 1; i < entry.Count; i++)
                    row[i - 1] = entry[i].ToString();
                // With a repeated code the later entry wins.
                ErrorMSG[entry[0].ToObject<int>()] = row;
            }
        }
        catch (Exception error)
        {
            Log.Error($"{Prefix}{ErrorAssetName}.json exception : {error.Message}\n{error.StackTrace}");
        }
    }
}

/// <summary>The library's own log, silent until the library asks for it. It never carries tokens or codes.</summary>
public static class NoxaDebug
{
    /// <summary>
    /// `bforce` writes even while the log is silent. The call below names `Engine.Log` in full
    /// because plain `Log` means this method here.
    /// </summary>
    public static void Log(string log, bool bforce = false)
    {
        if (bforce || NoxaSdkData.Instance.IsShowLog)
            Engine.Log.Message("[NoxaSDK]:" + log);
    }
}
