/*
 * Checks that KnownWorld finds a remembered world only while its files, its version and the record
 * itself still hold. The test changes one thing at a time, and its local functions check that the
 * world is forgotten and then remember it again, so each change is judged against a fresh record.
 */
namespace Zorv.ContentBuilder.Tests;

public sealed class KnownWorldTests : IDisposable
{
    private readonly string root = Directory.CreateTempSubdirectory("known").FullName;

    public void Dispose() => Directory.Delete(root, recursive: true);

    [Fact]
    public void A_world_is_read_anew_once_anything_of_it_has_changed()
    {
        var world = Directory.CreateDirectory(Path.Combine(root, "world", "served")).Parent!.FullName;
        var file = Path.Combine(world, "served", "drawing");
        File.WriteAllText(file, "as it was built");
        // Nothing is found before the first Remember, nor under another version after it.
        Assert.Null(new KnownWorld(root, "1").Find());
        Remember();
        Assert.Null(new KnownWorld(root, "2").Find());

        File.WriteAllText(file, "as it was spoilt");
        AssertForgotten();
        // The content stays as it is here and only the time of writing moves, which must be
        // enough.
        File.SetLastWriteTimeUtc(file, DateTime.UtcNow.AddMinutes(-1));
        AssertForgotten();
        File.WriteAllText(file + " more", "");
        AssertForgotten();
        File.Delete(file);
        AssertForgotten();
        // The power may have gone while the disk still wrote.
        File.SetLastWriteTimeUtc(Directory.GetFiles(root, "known-*")[0], DateTime.UtcNow.AddMilliseconds(-Environment.TickCount64).AddMinutes(-1));
        AssertForgotten();
        Directory.Delete(world, recursive: true);
        AssertForgotten();

        void Remember()
        {
            new KnownWorld(root, "1").Remember(world);
            Assert.Equal(world, new KnownWorld(root, "1").Find());
        }

        void AssertForgotten()
        {
            Assert.Null(new KnownWorld(root, "1").Find());
            // Once the world itself is deleted there is nothing left to remember.
            if (Directory.Exists(world))
                Remember();
        }
    }
}
