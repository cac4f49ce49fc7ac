using System.IO.Hashing;
using System.Text;
using Newtonsoft.Json;

namespace Zorv.App;

internal sealed record Guest(string Uid, string Token, bool IsRemembered);

/// <summary>
/// The only key to a guest's account. It is kept twice, with a checksum, and only the user may read it: with it any reader is that player.
/// </summary>
internal static class GuestFile
{
    private const string Name = "guest-account.json";

    private sealed record Page(Guest? Account, string? Sum);

    /// <summary>The second one outlives the folder of what was downloaded.</summary>
    private static string[] Paths =>
        [Path.Combine(GameMain.PersistentDataPath, Name), Path.Combine(Path.GetDirectoryName(GameMain.PersistentDataPath)!, Name)];

    /// <summary>There was an account, and neither file tells which.</summary>
    public static bool IsDamaged => Array.Exists(Paths, File.Exists) && Load() == null;

    public static Guest? Load()
    {
        var found = Array.ConvertAll(Paths, Read);
        if (Array.Find(found, static guest => guest != null) is not Guest known)
            return null;
        if (Array.Exists(found, static guest => guest == null))
        {
            Log.Warning("One of the guest account's two files was damaged or gone, and is written anew.");
            TrySave(known);
        }
        return known;
    }

    public static void Save(Guest guest)
    {
        foreach (var path in Paths)
        {
            // A damaged one may still help somebody to find the account.
            if (File.Exists(path) && Read(path) == null)
                File.Move(path, path + ".damaged", overwrite: true);
            SafeFile.Replace(path, JsonConvert.SerializeObject(new Page(guest, SumOf(guest))), isSecret: true);
        }
    }

    /// <summary>For good: the account can't be found again.</summary>
    public static void Forget()
    {
        foreach (var path in Paths)
            File.Delete(path);
    }

    private static void TrySave(Guest guest)
    {
        try
        {
            Save(guest);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"The guest account can't be written: {error.Message}");
        }
    }

    private static Guest? Read(string path)
    {
        try
        {
            if (!File.Exists(path))
                return null;
            var text = File.ReadAllText(path);
            if (JsonConvert.DeserializeObject<Page>(text) is { Account: Guest known } page)
                return page.Sum == SumOf(known) ? known : null;
            // The first versions wrote no checksum.
            return JsonConvert.DeserializeObject<Guest>(text) is { Uid.Length: > 0, Token.Length: > 0 } old ? old : null;
        }
        catch (Exception error) when (error is JsonException or IOException or UnauthorizedAccessException)
        {
            Log.Warning($"{path} can't be read: {error.Message}");
            return null;
        }
    }

    private static string SumOf(Guest guest) =>
        Convert.ToHexStringLower(XxHash128.Hash(Encoding.UTF8.GetBytes($"{guest.Uid} {guest.Token} {guest.IsRemembered}")));
}
