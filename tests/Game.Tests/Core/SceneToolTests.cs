/*
 * Runs the scene helpers inside a small engine world: the component pool, the coroutine wrapper,
 * the clip starters and the holder of asset addresses. xunit builds the class anew for each test
 * case, so each gets its own world, which Dispose takes down. Frames pass only when a test calls
 * world.Frames, so anything that takes time has to be stepped before it is checked.
 */
using System.Collections;
using Zorv.Engine.Testing;

namespace Zorv.Game.Tests.Core;

[Collection(World.Collection)]
public sealed class SceneToolTests : IDisposable
{
    private readonly World world = new();

    public void Dispose() => world.Dispose();

    private sealed class Mark : Behaviour;

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_pool_hands_out_copies_as_its_template_stood(bool isActive)
    {
        var template = new SceneObject("Mark").AddComponent<Mark>();
        template.SceneObject.SetActive(isActive);
        var holder = new SceneObject("Holder");
        var pool = new ComponentPool<Mark>();
        pool.Initialize(template, 2, holder);
        // Initialize makes both copies at once under the holder and leaves the template itself
        // switched off, whatever its state was.
        Assert.Equal((2, 2, false), (pool.Count, holder.Transform.ChildCount, template.SceneObject.ActiveSelf));

        // The third request exceeds the two copies made in advance, so the pool has to make
        // another.
        var (first, second, third) = (pool.GetObject()!, pool.GetObject()!, pool.GetObject()!);
        Assert.All([first, second, third], copy => Assert.Equal(("Mark", isActive), (copy.Name, copy.SceneObject.ActiveSelf)));
        pool.AddObject(first);
        Assert.False(first.SceneObject.ActiveSelf);

        // This reaches the copies that were handed out as well as the one given back. The pool
        // must stay usable, and the next request must not return a destroyed copy.
        pool.ForceDestroyChilds();
        Assert.Equal(0, holder.Transform.ChildCount);
        var fresh = pool.GetObject()!;
        // The destroyed copies are checked only after two frames have passed.
        world.Frames(2);
        Assert.True(fresh.IsNotNull() && first.IsNull() && second.IsNull() && third.IsNull());
    }

    /// <summary>
    /// Null and a text among the yielded values must not disturb the int result. The four yields
    /// take two frames, and the run may not count as done before the second has passed.
    /// </summary>
    [Fact]
    public void A_routine_leaves_the_last_value_it_yielded()
    {
        static IEnumerator Work()
        {
            yield return null;
            yield return 3;
            yield return "other";
            yield return 4;
        }
        var run = new CoroutineWithData<int>(new SceneObject("Owner").AddComponent<Mark>(), Work());
        for (var frame = 1; frame <= 2; frame++)
        {
            Assert.False(run.IsDone);
            world.Frames(1);
        }
        Assert.Equal((true, 4), (run.IsDone, run.Result));
    }

    private static AnimationClip Rise(string name) => new() { Name = name, Length = 1 };

    [Fact]
    public void Clips_play_together_or_while_time_stands_still()
    {
        // The clips are added before the component that starts them, and in the second case the
        // player hangs below the object that gets the component, so it has to be looked for among
        // the children.
        var together = new SceneObject("Together").AddComponent<ClipPlayer>();
        together.Add(Rise("a"));
        together.Add(Rise("b"));
        together.SceneObject.AddComponent<AnimationPlaySameTime>();
        var still = new SceneObject("Still");
        var player = new SceneObject("Child").AddComponent<ClipPlayer>();
        player.Transform.SetParent(still.Transform);
        player.Add(Rise("c"));
        still.AddComponent<AnimationPlayUnscaled>();
        world.Frames(1);
        Assert.True(together.IsPlaying("a") && together.IsPlaying("b"));

        Time.Scale = 0;
        // Four frames of 0.125 make 0.5 of a clip one second long, although scaled time stands
        // still; the upper bound leaves no room for a fifth.
        world.Frames(4, 0.125f);
        Assert.InRange(player["c"]!.NormalizedTime, 0.5f, 0.6f);
        // Thirteen frames would make 1.625, but the clip must stop at its end, at most about one
        // frame beyond it.
        world.Frames(9, 0.125f);
        Assert.InRange(player["c"]!.NormalizedTime, 1f, 1.13f);
    }

    [Fact]
    public void Addresses_are_given_back_together()
    {
        Directory.CreateDirectory(Path.Combine(world.Folder, "content"));
        File.WriteAllText(Path.Combine(world.Folder, "content", "note.txt"), "text");
        AssetLoader.Source = new FolderSource(Path.Combine(world.Folder, "content"));
        var holder = new AddressKeyHolder();
        // The switch is static, so the finally block turns it back even when an assertion fails,
        // and later tests find it off.
        GameMain.UseDownloadAssetBundles = true;
        try
        {
            ResourceService.LoadSync<object>("note");
            holder.Add("NOTE");
            holder.Add("note");
            Assert.Contains("note", ResourceService.HandleTable);
            holder.Release();
            Assert.DoesNotContain("note.txt", ResourceService.HandleTable);
        }
        finally
        {
            GameMain.UseDownloadAssetBundles = false;
        }
    }
}
