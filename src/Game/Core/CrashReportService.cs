/*
 * Builds the JSON text that describes an uncaught failure. CreateMessage joins the caller's
 * message and stack trace with account and build details, then asks the three Generate methods for
 * the state of the scene, application and machine at that moment. Each of those returns a fresh
 * object, which is written to a string before it goes under info, so a reader has to parse the
 * report first and each info entry again. Nothing is stored or sent here.
 */
using System.Globalization;
using System.Runtime.InteropServices;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Zorv.Core;

/// <summary>What is told about a failure that was never caught.</summary>
public static class CrashReportService
{
    public static string CreateMessage(string message, string stackTrace) => Write(new JObject
    {
        ["message"] = message,
        ["stack_trace"] = stackTrace,
        ["user"] = new JObject
        {
            ["account_server_id"] = AssetHost.AccountServerId().ToString(CultureInfo.InvariantCulture),
            ["last_login_name"] = GameConfig.Instance.FindLastLoginName(),
        },
        ["build"] = new JObject
        {
            ["revision"] = $"{Persistent.BuildVcsRevisionNumber}({Persistent.BuildVcsStreamName})",
            ["server"] = GameConfig.Instance.FindLastServer(),
            ["server_info"] = GameMain.ServerInfo,
        },
        // Texts, not objects: the log's index must not grow with every device.
        ["info"] = new JObject
        {
            ["scene"] = Write(GenerateSceneInfo()),
            ["application"] = Write(GenerateApplicationInfo()),
            ["system"] = Write(GenerateSystemInfo()),
        },
    });

    /// <summary>
    /// Without indentation the report stays on one line, because JSON escapes the line breaks of a
    /// stack trace.
    /// </summary>
    private static string Write(JObject document) => document.ToString(Formatting.None);

    public static JObject GenerateSceneInfo()
    {
        // The handle below is an identity hash, so it can only be compared within one run. A
        // build_index of -1 means that the active scene is not in Scenes.All.
        var scene = Scenes.Active;
        return new JObject
        {
            ["handle"] = System.Runtime.CompilerServices.RuntimeHelpers.GetHashCode(scene),
            ["path"] = scene.Name,
            ["name"] = scene.Name,
            ["is_loaded"] = scene.IsLoaded,
            ["build_index"] = Scenes.All.ToList().IndexOf(scene),
            ["is_dirty"] = false,
            ["root_count"] = scene.Roots.Count,
            ["is_sub_scene"] = false,
        };
    }

    public static JObject GenerateApplicationInfo() => new()
    {
        ["version"] = Entry.Version,
        ["engine_version"] = typeof(GameLoop).Assembly.GetName().Version?.ToString() ?? "",
        ["persistent_data_path"] = GameMain.PersistentDataPath,
        ["streaming_asstes_path"] = GameMain.StreamingAssetsPath,
        ["system_language"] = CultureInfo.InstalledUICulture.EnglishName,
        ["platform"] = Machine.Platform,
        ["company_name"] = "Zorv",
        ["product_name"] = Entry.Title,
    };

    public static JObject GenerateSystemInfo()
    {
        // Each format name gets the same value, which tells whether a graphics device exists and
        // not what that device supports.
        var formats = new JObject();
        foreach (var format in Enum.GetNames<TextureKind>())
            formats[format] = Graphics.Device != null;
        return new JObject
        {
            ["device_model"] = RuntimeInformation.OSDescription,
            // The machine's own name often is its owner's.
            ["device_name"] = Machine.Platform,
            ["device_unique_identifier"] = Machine.DeviceFingerprint,
            ["system_memory_size"] = Machine.MemoryMegabytes,
            ["processor_count"] = Environment.ProcessorCount,
            ["processor_type"] = RuntimeInformation.ProcessArchitecture.ToString(),
            ["device_type"] = "Desktop",
            ["supports_render_texture_format"] = formats,
        };
    }
}
