/*
 * Checks when the engine calls a component's hooks, how copies and parents behave, and what a
 * change of scene leaves alive. Teller writes its hooks into the static Calls with its Id in
 * front, and Said returns what has gathered and empties the list, so an assertion covers just the
 * calls since the one before. The constructor empties the list too, because xUnit makes a new
 * instance per test while the static list stays. Tests move time on with world.Frames and then
 * compare the whole string, so a missing, extra or misplaced call fails them.
 */
using System.Numerics;
using Zorv.Engine.Testing;

namespace Zorv.Engine.Tests;

/// <summary>
/// xUnit doesn't run the classes of one collection in parallel, which the static Calls and Scenes
/// rely on.
/// </summary>
[Collection(World.Collection)]
public sealed class SceneTests : IDisposable
{
    private static readonly List<string> Calls = [];
    private readonly World world = new();

    public SceneTests() => Calls.Clear();

    public void Dispose() => world.Dispose();

    private class Teller : Behaviour
    {
        public string Id = "";
        public Teller? Friend;
        [Authored] private int secret;
        public int Secret { get => secret; set => secret = value; }

        private void Say(string what) => Calls.Add(Id + what);
        protected override void OnCreate() => Say("create");
        protected override void OnEnable() => Say("enable");
        protected override void OnStart() => Say("start");
        protected override void Update() => Say("frame");
        protected override void LateUpdate() => Say("late");
        protected override void OnDisable() => Say("disable");
        protected override void OnDestroy() => Say("destroy");
    }

    private static string Said()
    {
        var all = string.Join(' ', Calls);
        Calls.Clear();
        return all;
    }

    [Fact]
    public void Hooks_come_in_order()
    {
        var obj = new SceneObject("a");
        var teller = obj.AddComponent<Teller>();
        Assert.Equal("create enable", Said());
        world.Frames(2);
        Assert.Equal("start frame late frame late", Said());
        obj.SetActive(false);
        // Both changes act at once, and no second start follows, since the component has started
        // already.
        obj.SetActive(true);
        world.Frames(1);
        Assert.Equal("disable enable frame late", Said());
        teller.Enabled = false;
        world.Frames(1);
        Assert.Equal("disable", Said());
        EngineObject.Destroy(obj);
        // Destroy leaves the object alive until the next frame has run. No second disable comes
        // then, because the component was off already.
        Assert.True(obj.Alive());
        world.Frames(1);
        Assert.Equal("destroy", Said());
        // The variables still hold their objects, so == has to treat a destroyed one as null.
        Assert.True(obj == null && teller == null);
    }

    [Fact]
    public void An_inactive_object_waits_with_its_creation()
    {
        var parent = new SceneObject("parent");
        parent.SetActive(false);
        var child = new SceneObject("child");
        child.Transform.SetParent(parent.Transform);
        child.AddComponent<Teller>();
        // The child is active itself but its parent isn't, so even create waits until the parent
        // is switched on.
        world.Frames(1);
        Assert.Equal("", Said());
        parent.SetActive(true);
        Assert.Equal("create enable", Said());
        EngineObject.DestroyNow(parent);
        Assert.Equal("disable destroy", Said());
    }

    [Fact]
    public void A_copy_refers_to_itself()
    {
        var root = new SceneObject("root", Scenes.Templates);
        var first = root.AddComponent<Teller>();
        var leaf = new SceneObject("leaf", Scenes.Templates);
        leaf.Transform.SetParent(root.Transform);
        first.Friend = leaf.AddComponent<Teller>();
        first.Id = "x";
        first.Secret = 7;
        first.Friend.Friend = first;
        world.Frames(1);
        Assert.Equal("", Said());

        // The component stands for its whole tree: root and leaf are both copied, and the copy of
        // first comes back. The leaf's Id is empty, so its hooks have no prefix.
        var copy = SceneObject.Instantiate(first);
        Assert.Equal("xcreate xenable create enable", Said());
        Assert.Equal(("root(Clone)", "x", 7), (copy.Name, copy.Id, copy.Secret));
        // Fields copied as they are would lead back to the templates; references within the tree
        // must lead to the copies.
        Assert.True(copy.Friend != first.Friend && copy.Friend!.Friend == copy && copy.Friend.Transform.Parent == copy.Transform);
    }

    private class Breaker : Behaviour
    {
        protected override void Update() => throw new InvalidOperationException("broken");
    }

    private class Spawner : Behaviour
    {
        protected override void Update()
        {
            // Turning itself off leaves it at one newcomer. The Id is set after AddComponent has
            // run create and enable, so those two come without the prefix.
            Enabled = false;
            SceneObject.AddComponent<Teller>().Id = "new ";
        }
    }

    [Fact]
    public void A_failing_hook_stops_nobody_and_newcomers_start_before_they_are_drawn()
    {
        var obj = new SceneObject();
        obj.AddComponent<Breaker>();
        obj.AddComponent<Spawner>();
        world.Frames(1);
        // The newcomer misses Update in the frame that makes it, but gets start and late.
        Assert.Equal("create enable new start new late", Said());
        Assert.Contains("broken", Assert.Single(world.Lines));
        world.Frames(1);
        Assert.Equal("new frame new late", Said());
    }

    [Fact]
    public void Places_follow_their_parents()
    {
        var parent = new SceneObject();
        var child = new SceneObject();
        child.Transform.Position = new Vector3(1, 0, 0);
        parent.Transform.LocalEuler = new Vector3(0, 90, 0);
        child.Transform.SetParent(parent.Transform);
        Assert.True(Vector3.Distance(child.Transform.Position, new Vector3(1, 0, 0)) < 1e-5f);
        parent.Transform.Position = new Vector3(0, 5, 0);
        Assert.True(Vector3.Distance(child.Transform.Position, new Vector3(1, 5, 0)) < 1e-5f);
        parent.Transform.LocalEuler = new Vector3(0, 180, 0);
        // From 90 to 180 degrees is another quarter turn about y, which takes the offset (1, 0, 0)
        // to (0, 0, -1).
        Assert.True(Vector3.Distance(child.Transform.Position, new Vector3(0, 5, -1)) < 1e-5f);
        Assert.Throws<InvalidOperationException>(() => parent.Transform.SetParent(child.Transform));
    }

    [Fact]
    public void Scenes_replace_each_other_but_for_what_is_kept()
    {
        Scenes.Register("next", () => new SceneObject("inside"));
        var gone = new SceneObject("gone");
        var kept = new SceneObject("kept");
        Scenes.Keep(kept);
        Scenes.Load("next");
        Assert.True(gone == null && kept.Alive());
        Assert.Equal("inside", Assert.Single(Scenes.Active.Roots).Name);
    }

    private class Leaver : Behaviour
    {
        protected override void OnDestroy() => new SceneObject("left behind").AddComponent<Teller>();
    }

    [Fact]
    public void What_is_made_while_a_scene_goes_goes_with_it()
    {
        new SceneObject().AddComponent<Leaver>();
        // The Teller made in OnDestroy is created and enabled, then destroyed with the old scene
        // before it could start.
        Scenes.Load("next", static () => { }, SceneMode.Single);
        world.Frames(1);
        Assert.Equal("create enable disable destroy", Said());
    }
}
