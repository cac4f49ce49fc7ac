/*
 * Checks that the store of accounts survives damage to its file, keeps its files private and
 * forgets idle visitors. Most tests begin with Play, which leaves one account and, by opening the
 * store a second time, a copy to recover from. The damage tests take a snapshot with Keep, then
 * per round restore it, spoil the main file, open the store and let AssertWhole look. AssertWhole
 * also writes to the store, so a round must start from a restored snapshot. The stores must be
 * closed before the files are replaced or the folder is deleted.
 */
using System.Security.Cryptography;
using System.Text;
using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>The file of all accounts, after whatever may happen to a file.</summary>
[Collection(World.Collection)]
public sealed class AccountStoreTests : IDisposable
{
    /// <summary>
    /// The test framework makes a new object per test, so no test sees another's files.
    /// </summary>
    private readonly string folder = Directory.CreateTempSubdirectory("zorv-accounts-").FullName;

    private string StorePath => Path.Combine(folder, "server", "accounts.db");

    public void Dispose() => Directory.Delete(folder, recursive: true);

    /// <summary>As a first evening leaves it, with the copy that the next start makes.</summary>
    private long Play()
    {
        // The first IsOwner for an unknown name registers it with that secret, and the session
        // needs the name; so the calls come in this order. The long comment gives the damage tests
        // something to compare letter by letter.
        long account;
        using (var store = new AccountStore(StorePath))
        {
            Assert.True(store.IsOwner("guest", "secret"));
            account = store.CreateAccount(store.StartSession("guest")).Account;
            store.Write(account, "account", new AccountDB { Nickname = "Mina", Comment = new string('x', 9000) });
        }
        // Opening anew is what makes the copy. Without this second round the damage tests would
        // have nothing to restore from.
        using (var store = new AccountStore(StorePath))
            Assert.Equal(AccountsFound.Whole, store.Found);
        return account;
    }

    /// <summary>A byte turned at any place, a file cut anywhere, emptied, lost or filled with something else.</summary>
    private static string Damage(string file, int seed)
    {
        // The seed settles both the kind of damage and the place, so a failure that names its seed
        // can be looked into. Of 300 seeds, 30 each delete, empty or overwrite the file, 60 cut it
        // and 150 change a byte.
        var luck = new Random(seed);
        var bytes = File.ReadAllBytes(file);
        // Smaller than the length, so a cut loses at least one byte.
        var place = luck.Next(bytes.Length);
        switch (seed % 10)
        {
            case 0:
                File.Delete(file);
                return "gone";
            case 1:
                File.WriteAllBytes(file, []);
                return "empty";
            case 2:
                File.WriteAllText(file, new string('?', 5000));
                return "something else";
            case 3 or 4:
                File.WriteAllBytes(file, bytes[..place]);
                return $"cut at {place}";
            default:
                // The mask is 1 to 255 and never 0, so the byte is sure to change.
                bytes[place] ^= (byte)luck.Next(1, 256);
                File.WriteAllBytes(file, bytes);
                return $"byte {place} of {bytes.Length}";
        }
    }

    [Fact]
    public void A_file_that_is_handed_over_gives_its_account_to_a_device_that_never_saw_it()
    {
        var account = Play();
        using var store = new AccountStore(StorePath);
        Assert.True(store.IsOwner("stranger", "other"));
        Assert.Equal(0, store.StartSession("stranger").Account);
        // Before this an unknown name gets a session without an account, which is 0. Afterwards
        // the next unknown name receives the existing one, while the old name still needs its own
        // secret.
        store.IsHandedOver = true;
        Assert.True(store.IsOwner("heir", "new"));
        Assert.Equal(account, store.StartSession("heir").Account);
        Assert.False(store.IsOwner("guest", "not the secret"));
    }

    [Fact]
    public void No_damage_loses_an_account_or_passes_unnoticed()
    {
        var account = Play();
        var restore = Keep();
        for (var seed = 0; seed < 300; seed++)
        {
            restore();
            var damage = Damage(StorePath, seed);
            // Disposed at the end of each round, before the next restore deletes the files.
            using var store = new AccountStore(StorePath);
            AssertWhole(store, account, $"{seed}: {damage}");
        }
    }

    /// <summary>They stand in the rows, in the indexes that find these, and in the descriptions of the tables.</summary>
    [Fact]
    public void A_changed_letter_in_a_name_or_a_token_stops_no_login()
    {
        var account = Play();
        string token;
        using (var store = new AccountStore(StorePath))
            token = store.StartSession("guest").Token;
        var restore = Keep();
        var bytes = File.ReadAllBytes(StorePath);
        // The token is searched for by its SHA-256 hash, which is the form expected in the file.
        byte[][] words = ["account"u8.ToArray(), "owner"u8.ToArray(), "guest"u8.ToArray(), SHA256.HashData(Encoding.UTF8.GetBytes(token))];
        // Gives the first byte of each match, wherever it occurs.
        var places = Enumerable.Range(0, bytes.Length).Where(place => words.Any(word => bytes.AsSpan(place).StartsWith(word))).ToArray();
        Assert.NotEmpty(places);
        foreach (var place in places)
        {
            restore();
            var changed = bytes.ToArray();
            // Turning this bit makes another small letter of the first one in a word: "guest"
            // becomes "euest" and "account" becomes "ccount". The text stays readable, so its form
            // alone doesn't betray the damage.
            changed[place] ^= 2;
            File.WriteAllBytes(StorePath, changed);
            using var store = new AccountStore(StorePath);
            var session = store.FindSession(token);
            // Losing the session is allowed, as the player can log in again. A session with
            // another name or account is not.
            Assert.True(session == null || session == new ServerSession(token, "guest", account), $"byte {place}: {session}");
            AssertWhole(store, account, $"byte {place}");
        }
    }

    /// <summary>Brings the files back as they are now.</summary>
    private Action Keep()
    {
        var server = Path.GetDirectoryName(StorePath)!;
        var kept = Directory.GetFiles(server).ToDictionary(static file => file, File.ReadAllBytes);
        // Deletes what is there first, so that files which a round has added don't reach the next
        // one.
        return () =>
        {
            foreach (var file in Directory.GetFiles(server))
                File.Delete(file);
            foreach (var (file, bytes) in kept)
                File.WriteAllBytes(file, bytes);
        };
    }

    private static void AssertWhole(AccountStore store, long account, string damage)
    {
        Assert.True(store.Read<AccountDB>(account, "account") is { Nickname: "Mina", Comment: var comment }
            && comment == new string('x', 9000), $"{damage}: {store.Found}");
        Assert.True(store.IsOwner("guest", "secret") && !store.IsOwner("guest", "other"), damage);
        Assert.Equal(account, store.StartSession("guest").Account);
        Assert.True(store.IsOwner("friend", "secret"), damage);
        // The next number must follow directly, so the count of accounts has survived as well as
        // the account.
        Assert.Equal(account + 1, store.CreateAccount(store.StartSession("friend")).Account);
    }

    [Fact]
    public void Without_a_copy_the_accounts_begin_anew_and_say_so()
    {
        Directory.CreateDirectory(Path.GetDirectoryName(StorePath)!);
        File.WriteAllText(StorePath, new string('?', 5000));
        using (var store = new AccountStore(StorePath))
            Assert.Equal((AccountsFound.None, true), (store.Found, store.IsOwner("guest", "secret")));
        // The unreadable file is set aside with its content, not thrown away.
        Assert.StartsWith("???", File.ReadAllText(StorePath + ".damaged"));
    }

    [Fact]
    public void The_files_are_the_users_alone()
    {
        if (OperatingSystem.IsWindows())
            return;
        Play();
        // Stays open during the check, so files that exist just while the store is in use are
        // looked at too.
        using var store = new AccountStore(StorePath);
        store.Write(1, "more", new AccountDB());
        Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute,
            File.GetUnixFileMode(Path.GetDirectoryName(StorePath)!));
        foreach (var file in Directory.GetFiles(Path.GetDirectoryName(StorePath)!))
            Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(file));
    }

    [Fact]
    public void Whoever_comes_without_ever_making_an_account_is_forgotten()
    {
        var account = Play();
        using var store = new AccountStore(StorePath);
        for (var i = 0; i < 300; i++)
        {
            Assert.True(store.IsOwner($"device {i}", "x"));
            store.StartSession($"device {i}");
        }
        // A known name has a known secret; a forgotten one takes the next.
        Assert.Equal((true, false, false),
            (store.IsOwner("device 0", "other"), store.IsOwner("device 299", "other"), store.IsOwner("guest", "other")));
        Assert.Equal(account, store.StartSession("guest").Account);
    }
}
