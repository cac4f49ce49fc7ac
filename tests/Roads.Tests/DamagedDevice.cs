using Zorv.Engine.Testing;

namespace Zorv.Roads.Tests;

/// <summary>
/// `./test --trouble Damage [NUMBER]`: one file after another of a device and of its accounts is cut, emptied, lost or changed by a byte.
/// Each time the player comes into the lobby, with the account that she had.
/// </summary>
[Collection(World.Collection)]
public sealed class DamagedDevice
{
    private const int Cases = 300;

    [Fact(Explicit = true)]
    public void A_damaged_file_costs_nobody_the_account()
    {
        if (TroubleShare.Named is not ("" or "Damage"))
            return;
        var only = int.TryParse(TroubleShare.Only, out var given) ? given : -1;
        var share = new TroubleShare();
        var past = Ending.Of("NewPlayer").Folder;
        for (var number = 0; number < Cases; number++)
        {
            if (only >= 0 ? number != only : !share.Holds(number))
                continue;
            var copy = Directory.CreateTempSubdirectory("zorv-damaged-").FullName;
            DeviceFiles.Copy(past, copy);
            var damage = Damage(copy, new Random(number));
            var fault = FaultOf(copy);
            Directory.Delete(copy, recursive: true);
            share.Tell($"Damage {number} {damage}", fault);
        }
        share.End();
    }

    private static string Damage(string folder, Random luck)
    {
        var files = Directory.GetFiles(folder, "*", SearchOption.AllDirectories).Order(StringComparer.Ordinal).ToArray();
        // Each kind of file as often as any other: there are hundreds of recordings.
        var kinds = files.GroupBy(static file => (Path.GetDirectoryName(file), Path.GetExtension(file))).ToArray();
        var file = kinds[luck.Next(kinds.Length)].ToArray() is var same ? same[luck.Next(same.Length)] : "";
        var bytes = File.ReadAllBytes(file);
        var (name, place) = (Path.GetRelativePath(folder, file), luck.Next(Math.Max(1, bytes.Length)));
        // Other devices have the same one.
        File.Delete(file);
        switch (luck.Next(4))
        {
            case 0:
                return $"{name}: lost";
            case 1:
                File.WriteAllBytes(file, []);
                return $"{name}: empty";
            case 2 when bytes.Length > 0:
                bytes[place] ^= (byte)luck.Next(1, 256);
                File.WriteAllBytes(file, bytes);
                return $"{name}: byte {place}";
            default:
                File.WriteAllBytes(file, bytes[..place]);
                return $"{name}: cut at {place}";
        }
    }

    private static string? FaultOf(string past)
    {
        var trouble = new Trouble(null, default);
        trouble.Strike();
        using var device = new Device(trouble, past);
        var fault = TroubleWalk.Walk(device, trouble, Road.Load("NewPlayer"));
        var account = ZorvAccount.Instance.AccountInfo;
        return fault ?? ((account.AccountServerId, account.Nickname) == (1, "Mina") ? null
            : $"  She is {account.Nickname} of account {account.AccountServerId} now.");
    }
}
