/*
 * Follows a Behaviour's hooks from creation to destruction, with World running the frames and
 * keeping the logged lines. Witness adds a word for each hook to the static list calls, which
 * outlives a test and is therefore cleared before it is measured. Spawner and Ender create, move
 * or destroy objects from inside their own hooks, which tests changes in the middle of a pass or
 * of a destruction.
 */
using Zorv.Engine.Testing;

namespace Zorv.Engine.Tests;

[Collection(World.Collection)]
public class HookTests
{
    private static readonly List<string> calls = [];

    private sealed class Witness : Behaviour
    {
        public string Label = "";
        public string Fails = "";

        protected override void OnCreate() => Tell("create");
        protected override void OnEnable() => Tell("enable");
        protected override void OnStart() => Tell("start");
        protected override void Update() => Tell("frame");
        protected override void Animate() => Tell("animate");
        protected override void LateUpdate() => Tell("late");
        protected override void OnDisable() => Tell("disable");
        protected override void OnDestroy() => Tell("destroy");
        protected override void OnQuit() => Tell("quit");

        private void Tell(string hook)
        {
            // Added before the throw, so the list shows that the hook was reached even when it
            // fails.
            calls.Add(Label + hook);
            if (Fails == hook)
                throw new InvalidOperationException(hook);
        }
    }

    /// <summary>
    /// The acts run from left to right on one object. In "add later step" the destruction waits:
    /// the step first gives start frame animate late, and only then disable and destroy. In "off
    /// add now" the list stays empty, since without OnCreate there is neither OnDisable nor
    /// OnDestroy.
    /// </summary>
    [Theory]
    [InlineData("add", "create enable", "an active object answers inside the call")]
    [InlineData("off add", "", "an inactive one waits")]
    [InlineData("off add on", "create enable", "until its first activation")]
    [InlineData("add step", "create enable start frame animate late", "a frame's order")]
    [InlineData("add step step", "create enable start frame animate late frame animate late", "start runs once")]
    [InlineData("add off on step", "create enable disable enable start frame animate late", "creation runs once")]
    [InlineData("add disable step enable step", "create enable disable enable start frame animate late", "the component's own switch")]
    [InlineData("add now", "create enable disable destroy", "destroyed at once")]
    [InlineData("add later step", "create enable start frame animate late disable destroy", "destroyed late in the frame")]
    [InlineData("off add now", "", "what was never created is never told of its end")]
    [InlineData("add quit", "create enable quit", "quitting")]
    public void Hooks_run_in_order(string acts, string expected, string why)
    {
        using var world = new World();
        calls.Clear();
        var node = new SceneObject("node");
        Witness? witness = null;
        foreach (var act in acts.Split(' '))
        {
            switch (act)
            {
                case "add": witness = node.AddComponent<Witness>(); break;
                case "on": node.SetActive(true); break;
                case "off": node.SetActive(false); break;
                // Rows that use enable or disable must name add first, because witness is null
                // before it.
                case "enable": witness!.Enabled = true; break;
                case "disable": witness!.Enabled = false; break;
                case "now": EngineObject.DestroyNow(node); break;
                case "later": EngineObject.Destroy(node); break;
                case "quit": GameLoop.Close(); break;
                case "step": world.Frames(1); break;
            }
        }
        Assert.True(expected == string.Join(' ', calls), $"{why}: {string.Join(' ', calls)}");
        // Catches an error that was logged without disturbing the order of the hooks.
        Assert.Empty(world.Lines);
    }

    /// <summary>
    /// One witness throws in Update. The other must still get its frame, and the failure must give
    /// exactly one logged line.
    /// </summary>
    [Fact]
    public void A_failing_hook_ends_alone()
    {
        using var world = new World();
        calls.Clear();
        new SceneObject("bad").AddComponent<Witness>().Fails = "frame";
        new SceneObject("good").AddComponent<Witness>().Label = "good ";
        world.Frames(1);
        Assert.Contains("good frame", calls);
        Assert.Single(world.Lines);
    }

    [Fact]
    public void Switching_a_parent_reaches_only_what_is_on()
    {
        using var world = new World();
        var top = new SceneObject("top");
        var on = new SceneObject("on", top.Transform).AddComponent<Witness>();
        var off = new SceneObject("off", top.Transform);
        // Switched off before the witness is added, so that witness is not created and stays out
        // of the log both when the parent goes off and when it comes back.
        off.SetActive(false);
        off.AddComponent<Witness>();
        calls.Clear();
        top.SetActive(false);
        Assert.Equal(["disable"], calls);
        Assert.False(on.SceneObject.ActiveInHierarchy);
        top.SetActive(true);
        Assert.Equal(["disable", "enable"], calls);
    }

    private sealed class Spawner : Behaviour
    {
        protected override void Update()
        {
            new SceneObject("spawned").AddComponent<Witness>();
            // Removes the component while its own Update is still running, so the pass must cope
            // with an entry that vanishes under it.
            DestroyNow(this);
        }
    }

    /// <summary>
    /// Each spawner leaves one witness behind. Made during the Update pass, it gets start and late
    /// in the same frame but has to wait for its first Update, so "frame" must be missing.
    /// </summary>
    [Fact]
    public void Objects_come_and_go_during_a_pass()
    {
        using var world = new World();
        calls.Clear();
        for (var i = 0; i < 3; i++)
            new SceneObject("spawner").AddComponent<Spawner>();
        world.Frames(1);
        Assert.Equal(3, Scenes.FindAll<Witness>().Count);
        Assert.Empty(Scenes.FindAll<Spawner>());
        Assert.Equal(3, calls.Count(call => call == "start"));
        Assert.Equal(3, calls.Count(call => call == "late"));
        Assert.DoesNotContain("frame", calls);
    }

    [Fact]
    public void A_destroyed_object_equals_null()
    {
        using var world = new World();
        var node = new SceneObject("node");
        var child = new SceneObject("child", node.Transform).AddComponent<Witness>();
        Assert.True(child.Alive() && node != null);
        EngineObject.DestroyNow(node);
        // A destroyed object compares equal to null although the variable still refers to it. That
        // reference is what lets the next line read SceneObject and Transform, which then equal
        // null as well.
        Assert.True(node == null && child == null && !child.Alive());
        Assert.True(child!.SceneObject == null && child.Transform == null);
    }

    /// <summary>
    /// Counts its endings and, while it is being destroyed, can move itself under Refuge and
    /// destroy Victim, so one destruction sets off another.
    /// </summary>
    private sealed class Ender : Behaviour
    {
        public EngineObject? Victim;
        public Transform? Refuge;
        public int Frames, Ends;

        protected override void Update() => Frames++;

        protected override void OnDestroy()
        {
            // Counted first, so a repeated call shows up even if a later line of this hook throws.
            Ends++;
            // A pattern test looks at the reference itself and does not use an overloaded ==, so a
            // Refuge that has been destroyed would still count as set.
            if (Refuge is not null)
                Transform.SetParent(Refuge);
            // Some of the enders leave Victim unset, so DestroyNow is also called with null here.
            DestroyNow(Victim);
        }
    }

    [Fact]
    public void What_ends_ends_once_and_for_good()
    {
        using var world = new World();
        var top = new SceneObject("top").AddComponent<Ender>();
        var (child, other) = (new SceneObject("child", top.Transform).AddComponent<Ender>(), new SceneObject("other", top.Transform)
            .AddComponent<Ender>());
        top.Victim = child.SceneObject;
        other.Victim = child;
        // Destroying top reaches both children anyway. On the way top destroys child's object and
        // other aims at child's component, so child is asked to end more than once and must still
        // count 1.
        EngineObject.DestroyNow(top.SceneObject);
        Assert.Equal((1, 1, 1), (top.Ends, child.Ends, other.Ends));

        var (runaway, refuge) = (new SceneObject("runaway").AddComponent<Ender>(), new SceneObject("refuge"));
        runaway.Refuge = refuge.Transform;
        runaway.Victim = refuge;
        // The runaway moves under refuge in its own OnDestroy and then destroys refuge, which
        // could reach it a second time through its new parent.
        EngineObject.DestroyNow(runaway.SceneObject);
        Assert.Equal(1, runaway.Ends);

        var single = new SceneObject("single").AddComponent<Ender>();
        EngineObject.DestroyNow(single);
        // Switches on a component that is already destroyed. Had this revived it, the two frames
        // below would have raised Frames above 0.
        single.Enabled = true;
        world.Frames(2);
        Assert.Equal(0, single.Frames);
    }
}
