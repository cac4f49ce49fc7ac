/*
 * Tries Seal on real folders in a temporary directory: damage to a closed folder must be noticed,
 * old leftovers swept, and builders racing for one folder must leave a single whole one. Close
 * comes once a folder is filled; IsWhole then only judges it, while Check also removes one that
 * fails. xUnit makes a new instance for each test, so none sees another's folder.
 */
namespace Zorv.ContentBuilder.Tests;

public sealed class SealTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("seal").FullName;

    public void Dispose()
    {
        // The damage test ends with the folder already removed by Seal.Check, and deleting a
        // missing one would throw.
        if (Directory.Exists(folder))
            Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public void Any_damage_to_a_built_folder_is_seen_and_makes_room_for_a_new_one()
    {
        for (var i = 0; i < 10; i++)
        {
            Directory.CreateDirectory(Path.Combine(folder, $"{i % 3}"));
            // File 0 comes out empty, so the loop below can only delete it: it has no byte to cut
            // off or change.
            File.WriteAllText(Path.Combine(folder, $"{i % 3}", $"{i}.txt"), new string((char)('a' + i), 100 * i));
        }
        Seal.Close(folder);
        Assert.True(Seal.IsWhole(folder));
        var files = Directory.GetFiles(folder, "*", SearchOption.AllDirectories);
        var luck = new Random(1);
        for (var i = 0; i < 300; i++)
        {
            var file = files[luck.Next(files.Length)];
            var bytes = File.ReadAllBytes(file);
            var damaged = bytes.ToArray();
            if (bytes.Length == 0 || i % 4 == 0)
                File.Delete(file);
            else if (i % 4 == 1)
                File.WriteAllBytes(file, bytes[..luck.Next(bytes.Length)]);
            else
            {
                // XOR with 1 to 255 changes the byte for certain; a 0 would leave the file whole
                // and fail the test.
                damaged[luck.Next(bytes.Length)] ^= (byte)luck.Next(1, 256);
                File.WriteAllBytes(file, damaged);
            }
            Assert.False(Seal.IsWhole(folder), $"{i}: {file}");
            // Puts back deleted files too, so each round starts from a whole folder with one fault
            // to find.
            File.WriteAllBytes(file, bytes);
        }
        Assert.True(Seal.Check(folder));
        File.Delete(files[0]);
        Assert.False(Seal.Check(folder));
        Assert.False(Directory.Exists(folder));
    }

    [Fact]
    public void What_a_killed_builder_left_goes_in_time()
    {
        string[] names = ["world", "world.17", "world.18"];
        foreach (var name in names)
        {
            var made = Directory.CreateDirectory(Path.Combine(folder, name));
            // Age alone doesn't condemn a folder: "world" is as old as "world.17" but has no
            // number behind its name, and "world.18" is fresh.
            made.LastWriteTimeUtc = DateTime.UtcNow.AddHours(name == "world.18" ? 0 : -5);
        }
        Seal.Sweep(folder);
        Assert.Equal(["world", "world.18"], Directory.GetDirectories(folder).Select(Path.GetFileName).Order());
    }

    [Fact]
    public void Of_many_builders_of_one_folder_the_first_leaves_its_own_and_the_others_nothing()
    {
        var wanted = Path.Combine(folder, "wanted");
        Parallel.For(0, 30, builder =>
        {
            var unfinished = $"{wanted}.{builder}";
            Directory.CreateDirectory(unfinished);
            File.WriteAllText(Path.Combine(unfinished, "drawing"), "the same in all");
            Seal.Publish(unfinished, wanted);
        });
        Assert.True(Seal.IsWhole(wanted));
        Assert.Equal([wanted], Directory.GetDirectories(folder));
    }
}
