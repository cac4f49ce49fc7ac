/*
 * Checks the loader from address to finished asset: waited for at once or spread over frames,
 * counted, freed, and tied to other assets. The entries live in memory and hold their contents as
 * the location. Several of them name each other or themselves, to show that such loads still end.
 * Slow wraps a source and holds back chosen reads, which lets a test look at a template whose
 * parts have not come yet.
 */
using System.Text;
using Zorv.Engine.Testing;

namespace Zorv.Engine.Tests;

[Collection(World.Collection)]
public sealed class LoadingTests : IDisposable
{
    private readonly World world = new();
    /// <summary>
    /// The awkward cases are deliberate: "ren" depends on itself, a, b and c form a ring, hero and
    /// villain name each other, and hero's clips include "gone", which has no entry.
    /// "moves/sleepwalk" stands before "walk" and ends in the same letters, so a loose match for
    /// "walk" would pick the wrong clip.
    /// </summary>
    private readonly AssetSource source = new Memory(
        new("ui/row", "ui", "node row\n  + TestCaption Text=hello\n  use Piece"),
        new("ui/parts/piece", "ui", "node piece"),
        new("ui/broken", "ui", "nothing here"),
        new("walk", "clip", new AnimationClip { Name = "Walk" }.Write()),
        new("moves/sleepwalk", "clip", new AnimationClip { Name = "Sleepwalk" }.Write()),
        new("ren", "animator", new AnimatorController
        {
            States = [new() { Name = "Go",
            ClipName = "walk" }]
        }.Write())
        { Dependencies = ["moves/sleepwalk", "walk", "ren"] },
            new("a", "txt", "a") { Dependencies = ["b"], Labels = ["ring"] }, new("b", "txt", "b") { Dependencies = ["c"] },
        new("c", "txt", "c") { Dependencies = ["a"], Labels = ["ring"] },
        new("hit", "particles", new ParticleEffectData { Name = "Hit", Emitters = [new()] }.Write()),
        new("hero", "ui", "node hero\n  + ParticleEffect Data=hit\n  + ClipPlayer clips=walk,gone\n  + TestTwin Twin=@villain"),
        new("villain", "ui", "node villain\n  + TestTwin Twin=@hero"),
        new("odd", "exe", ""),
        new("town", "ui", "node town\n  node house\n  node tree"));

    public LoadingTests()
    {
        // The templates name components such as TestCaption and TestTwin by class, so their
        // assembly must be known before the first load.
        ContentTypes.Add(typeof(TestRow).Assembly);
        AssetLoader.Source = source;
    }

    public void Dispose() => world.Dispose();

    private sealed class Memory(params AssetEntry[] entries) : AssetSource
    {
        /// <summary>
        /// The comparison minds capitals, so "UI/Row" and "REN" can be found only if the loader
        /// evens out the address itself.
        /// </summary>
        public override AssetEntry? Find(string address) => entries.FirstOrDefault(entry => entry.Address == address);
        public override IEnumerable<AssetEntry> WithLabel(string label) => entries.Where(entry => entry.Labels.Contains(label));
        public override byte[] Read(AssetEntry entry) => Encoding.UTF8.GetBytes(entry.Location);
    }

    [Theory]
    [InlineData("UI/Row", LoadStatus.Succeeded)]
    [InlineData("a", LoadStatus.Succeeded)]
    [InlineData("ren", LoadStatus.Succeeded)]
    [InlineData("hero", LoadStatus.Succeeded)]
    [InlineData("villain", LoadStatus.Succeeded)]
    [InlineData("gone", LoadStatus.Failed)]
    [InlineData("odd", LoadStatus.Failed)]
    [InlineData("ui/broken", LoadStatus.Failed)]
    public void Every_load_ends_waited_for_or_not(string address, LoadStatus status)
    {
        Assert.Equal(status, AssetLoader.LoadNow(address).Status);
        // Without the reset the second load could be answered by the first one's result. The
        // source is then set again before loading.
        GameLoop.Reset();
        AssetLoader.Source = source;
        var (operation, calls) = (AssetLoader.Load(address), 0);
        operation.Completed += _ => calls++;
        Assert.True(world.Until(() => operation.IsDone));
        // Two more frames give a second call of Completed the chance to show; calls must stay at
        // 1, for failed loads too.
        world.Frames(2);
        Assert.Equal((status, 1), (operation.Status, calls));
    }

    [Fact]
    public void References_are_counted_and_a_sweep_frees_the_rest()
    {
        var first = AssetLoader.LoadNow("ren");
        // States name their clip by text, and the loader has put the clip itself in place by now.
        Assert.Equal("Walk", first.As<AnimatorController>()!.States[0].Clip!.Name);
        // A second load returns the same operation and adds a reference, which makes two.
        Assert.Same(first, AssetLoader.Load("REN"));
        first.Release();
        AssetLoader.UnloadUnused();
        // One release left one reference, so the sweep spared it. The Load in this line makes it
        // two again, and the two releases below bring it to none.
        Assert.True(first.IsValid && AssetLoader.Load("ren") == first);
        first.Release();
        first.Release();
        Assert.False(first.IsValid);
        var walk = AssetLoader.Load("walk");
        walk.Release();
        AssetLoader.UnloadUnused();
        Assert.Null(walk.Result);
        // A freed asset isn't handed out again; the address is loaded afresh under a new
        // operation.
        Assert.NotSame(first, AssetLoader.LoadNow("ren"));
    }

    /// <summary>A window opens beside the first loads: reading all of them twice would hold up the start.</summary>
    [Fact]
    public void A_new_device_makes_anew_only_what_was_made()
    {
        var made = AssetLoader.LoadNow("walk");
        var underWay = AssetLoader.Load("hero");
        // At this moment "walk" is finished and "hero" is not. Creating the device drops the
        // first, so asking again gives another operation, and leaves the second running.
        using var device = new RecordingDevice();
        Assert.NotSame(made, AssetLoader.Load("walk"));
        Assert.Same(underWay, AssetLoader.Load("hero"));
    }

    [Fact]
    public void Templates_give_their_components_and_scenes_their_objects()
    {
        var caption = AssetLoader.LoadNow("ui/row").As<TestCaption>()!;
        Assert.Equal("hello", SceneObject.Instantiate(caption).Text);
        // The "use Piece" in the row has brought in the node of "ui/parts/piece" as a child.
        Assert.NotNull(caption.Transform.Find("piece"));

        var gone = new SceneObject("gone");
        var left = AssetLoader.LoadScene("town");
        // Unloading before the load is done still lets the operation end, but with no scene, and
        // the objects already present stay.
        left.Unload();
        Assert.True(world.Until(() => left.IsDone));
        Assert.True(left.Scene == null && gone != null);
        var scene = AssetLoader.LoadScene("town");
        Assert.True(world.Until(() => scene.IsDone));
        // The children of the "town" node become the roots of the scene; town itself isn't among
        // them.
        Assert.Equal(["house", "tree"], Scenes.Active.Roots.Select(root => root.Name));
        // The variable is never set to null, so this relies on SceneObject's own ==, which counts
        // a destroyed object as null. A finished scene load has removed the earlier objects.
        Assert.True(gone == null);
        // Entries a and c carry the label. b comes along as a dependency and isn't counted.
        Assert.Equal(2, AssetLoader.LoadLabel("ring").Operations.Count);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_template_brings_the_assets_it_names(bool now)
    {
        var load = now ? AssetLoader.LoadNow("hero") : AssetLoader.Load("hero");
        Assert.True(world.Until(() => load.IsDone));
        // In a circle the load may be done before its partner is tied in, so this waits on. The
        // outcome isn't checked here; a missing twin fails further down.
        world.Until(() => load.As<TestTwin>()!.Twin is not null);
        var hero = SceneObject.Instantiate(load.As<SceneObject>()!);
        Assert.Equal("Hit", hero.GetComponent<ParticleEffect>()!.Data!.Name);
        // Of "walk,gone" the clip without an entry is left out, with no empty place in the list.
        Assert.Equal("Walk", Assert.Single(hero.GetComponent<ClipPlayer>()!.Clips).Name);
        var villain = hero.GetComponent<TestTwin>()!.Twin!;
        Assert.Equal("villain", villain.Name);
        // The copy's Twin leads to the villain's template, and from there back to the hero's
        // template, not to the copy.
        Assert.Same(load.As<TestTwin>(), villain.Twin);
    }

    /// <summary>Reads nothing before it is told to.</summary>
    private sealed class Slow(AssetSource source) : AssetSource
    {
        /// <summary>
        /// Addresses whose reads must wait. It is also the lock that Read and LetGo share.
        /// </summary>
        public readonly HashSet<string> Held = [];

        public override AssetEntry? Find(string address) => source.Find(address);
        public override IEnumerable<AssetEntry> WithLabel(string label) => source.WithLabel(label);

        public override byte[] Read(AssetEntry entry)
        {
            // Wait gives up the lock while it sleeps, so LetGo can get in, and the loop looks
            // again after waking. The reading thread is blocked meanwhile, so a held address must
            // not be asked for with LoadNow on the thread that is to call LetGo.
            lock (Held)
                while (Held.Contains(entry.Address))
                    Monitor.Wait(Held);
            return source.Read(entry);
        }

        public void LetGo()
        {
            // PulseAll throws unless the lock is held. The set is emptied first, so the woken
            // readers find nothing to wait for.
            lock (Held)
            {
                Held.Clear();
                Monitor.PulseAll(Held);
            }
        }
    }

    [Fact]
    public void A_template_is_whole_before_anybody_gets_it()
    {
        var slow = new Slow(new Memory(
            new("hit", "particles", new ParticleEffectData { Name = "Hit" }.Write()),
            new("early", "ui", "node early\n  + ParticleEffect Data=hit"),
            new("late", "ui", "node late\n  + TestTwin Twin=@early\n  + ParticleEffect Data=hit")));
        AssetLoader.Source = slow;
        // Added before any load starts, so no reader is using the set yet and the lock isn't
        // needed.
        slow.Held.Add("hit");
        // The other template hears of the effect first and ends the later one's wait.
        AssetLoader.Load("early");
        // Twenty frames with 5 ms between them give the background reading time to reach the held
        // "hit".
        for (var i = 0; i < 20; i++, Thread.Sleep(5))
            world.Frames(1);
        var late = AssetLoader.Load("late");
        ParticleEffectData? seen = null;
        // The data is noted at the moment of completion. Reading it after the wait would also pass
        // if the effect were filled in too late.
        late.Completed += done => seen = done.As<ParticleEffect>()!.Data;
        for (var i = 0; i < 20; i++, Thread.Sleep(5))
            world.Frames(1);
        slow.LetGo();
        Assert.True(world.Until(() => late.IsDone));
        Assert.Equal("Hit", seen?.Name);
    }
}

public sealed class TestTwin : Behaviour
{
    public TestTwin? Twin;
}
