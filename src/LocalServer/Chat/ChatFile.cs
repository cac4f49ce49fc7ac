using Newtonsoft.Json;
using Zorv.Core;
using Zorv.Engine;

namespace Zorv.LocalServer;

/// <summary>The last lines of each room, beside the accounts and as private as they are.</summary>
internal static class ChatFile
{
    /// <summary>A chat whose old lines can't be read begins anew.</summary>
    public static Dictionary<string, List<string>> Read(string? path)
    {
        try
        {
            return path != null && File.Exists(path)
                ? JsonService.DeserializePlainObject<Dictionary<string, List<string>>>(File.ReadAllText(path)) ?? [] : [];
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException or JsonException)
        {
            Log.Warning($"The chat's old lines: {error.Message}");
            return [];
        }
    }

    public static void Write(string? path, Dictionary<string, List<string>> rooms)
    {
        if (path == null)
            return;
        try
        {
            var beside = path + ".new";
            AccountFiles.Prepare(beside);
            File.WriteAllText(beside, JsonService.SerializePlainObject(rooms));
            File.Move(beside, path, overwrite: true);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"The chat's lines can't be kept: {error.Message}");
        }
    }
}
