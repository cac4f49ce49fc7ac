/*
 * Checks what is kept on disk: names that must not leave their folder, the secret file of the
 * device, the settings and the clearing of unfinished files. The tests work in Folders.Persistent,
 * plant files there directly, damaged, old or with wrong rights, and then look at how the storage
 * classes deal with them. Settings are kept in memory as well, so Reload has to come before a test
 * can see what the file holds.
 */
using Zorv.Engine.Testing;

namespace Zorv.Engine.Tests;

[Collection(World.Collection)]
public sealed class StorageTests : IDisposable
{
    private readonly World world = new();

    public void Dispose() => world.Dispose();

    [Theory]
    [InlineData("a/b.txt", true)]
    [InlineData("/a.txt", true)]
    [InlineData("a/../b.txt", true)]
    [InlineData("../b.txt", false)]
    [InlineData("a\\..\\..\\b.txt", false)]
    [InlineData("../data2/b.txt", false)]
    public void Names_stay_in_their_folder(string name, bool isInside)
    {
        if (isInside)
            Assert.StartsWith(Folders.Persistent + "/", Folders.Inside(Folders.Persistent, name), StringComparison.Ordinal);
        else
            Assert.Throws<UnauthorizedAccessException>(() => Folders.Inside(Folders.Persistent, name));
    }

    /// <summary>A device logs in with it.</summary>
    [Fact]
    public void No_other_user_of_the_machine_reads_what_names_it()
    {
        if (OperatingSystem.IsWindows())
            return;
        // Reading the id makes the file, so this comes before the look at its rights.
        var (made, file) = (Machine.DeviceId, Path.Combine(Folders.Persistent, "device-id"));
        Assert.True(SafeFile.IsSecret(file));
        // As the first versions wrote it.
        File.SetUnixFileMode(file, UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.GroupRead | UnixFileMode.OtherRead);
        // The tuple is evaluated from left to right: reading the id first makes the file secret
        // again, and the id stays the same.
        Assert.Equal((made, true), (Machine.DeviceId, SafeFile.IsSecret(file)));
    }

    [Fact]
    public void Settings_survive_a_restart_and_a_damaged_file_is_kept()
    {
        Settings.Set("name", "이름");
        Settings.Set("count", 3);
        Settings.Set("share", 0.25f);
        Settings.Save();
        Settings.Reload();
        Assert.Equal(("이름", 3, 0.25f, 7),
            (Settings.Get("name"), Settings.Get("count", 0), Settings.Get("share", 0f), Settings.Get("other", 7)));

        var file = Path.Combine(Folders.Persistent, "settings.json");
        File.WriteAllText(file, "{ half");
        Settings.Reload();
        Assert.False(Settings.Has("name"));
        Assert.Equal("{ half", File.ReadAllText(file + ".damaged"));
        Assert.Single(world.Lines);

        // Where nothing can be written, as on a full disk, the game still starts.
        File.Delete(file + ".damaged");
        // A folder now has the name of the copy, so no file can be written there.
        Directory.CreateDirectory(file + ".damaged");
        Settings.Reload();
        Assert.Equal(7, Settings.Get("count", 7));
    }

    /// <summary>As in a home folder that can't be written. The start of the game tells why, when its server writes there.</summary>
    [Fact]
    public void A_folder_that_cant_be_made_is_told_by_whoever_writes_there()
    {
        var file = Path.Combine(Folders.Persistent, "file");
        File.WriteAllText(file, "");
        // The persistent folder is now a path where a file lies, so it can't be made. Reading
        // falls back to the defaults, while writing throws.
        Folders.Use(file);
        Settings.Reload();
        Assert.Equal(7, Settings.Get("count", 7));
        Assert.ThrowsAny<IOException>(static () => SafeFile.Replace(Path.Combine(Folders.Persistent, "save"), "text"));
    }

    [Fact]
    public void Half_written_files_of_killed_processes_are_cleared_away_and_no_others()
    {
        string Make(string name, int hours)
        {
            var file = Path.Combine(Folders.Persistent, name);
            Directory.CreateDirectory(Path.GetDirectoryName(file)!);
            File.WriteAllText(file, "");
            File.SetLastWriteTimeUtc(file, DateTime.UtcNow.AddHours(-hours));
            return file;
        }
        var fetched = $"TTS.new/voices.zip.{Guid.NewGuid():N}.part";
        // Old enough, and named with two numbers or a GUID before the ending; one lies two folders
        // deep.
        string[] left = [Make("settings.json.17-3.new", 2), Make("saves/1/team.json.4711-12.new", 2), Make(fetched, 2)];
        // One has the right name but is fresh, and two are old but lack the numbers or the GUID.
        string[] kept = [Make("settings.json", 2), Make("settings.json.18-1.new", 0), Make("what is.new", 2), Make("first.part", 2)];
        var unpacked = Path.GetDirectoryName(Make($"Skills.{Guid.NewGuid():N}.part/7.bytes", 0))!;
        // Set after the file inside is made, as that renews the folder's time. The fresh file
        // doesn't save it: the folder's own age counts.
        Directory.SetLastWriteTimeUtc(unpacked, DateTime.UtcNow.AddHours(-2));
        SafeFile.Sweep(Folders.Persistent);
        Assert.DoesNotContain([.. left, unpacked], Path.Exists);
        Assert.All(kept, static file => Assert.True(File.Exists(file), file));
    }
}
