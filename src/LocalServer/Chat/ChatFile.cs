using Newtonsoft.Json;

namespace Zorv.LocalServer;

/// <summary>The last lines of each room, beside the accounts and as private as they are.</summary>
internal static class ChatFile
{
    /// <summary>A chat whose old lines can't be read begins anew; of single lines only those are kept that can.</summary>
    public static Dictionary<string, List<string>> Read(string? path)
    {
        try
        {
            var rooms = path != null && File.Exists(path)
                ? JsonService.DeserializePlainObject<Dictionary<string, List<string?>?>>(File.ReadAllText(path)) : null;
            return (rooms ?? []).ToDictionary(static room => room.Key, static room => (room.Value ?? []).OfType<string>().Where(IsLine).ToList());
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException or JsonException)
        {
            Log.Warning($"The chat's old lines: {error.Message}");
            return [];
        }
    }

    /// <summary>A time that can't be would end every visit of the club.</summary>
    private static bool IsLine(string line) => Reply.Decode(line) is Reply told
        && (IrcJsonMessage.Read(told.Trailing)?.SendTicks ?? 0) is >= 0 and var ticks && ticks <= DateTime.MaxValue.Ticks;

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
