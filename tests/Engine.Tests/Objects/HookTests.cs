/*
 * Checks which hooks a Behaviour gets, in what order and in which frame, as its object is added,
 * switched, stepped or destroyed. Witness writes its hooks into the static list calls, and the
 * tests compare that list with the order they expect. The list is shared, so a test that reads it
 * clears it before the part it measures. The remaining tests look at equality with null after
 * destruction and at the memory used by idle frames.
 */
namespace Zorv.Engine.Tests;

public class HookTests
{
    /// <summary>
    /// Static, so that witnesses made inside Spawner, to which the test holds no reference, write
    /// to the same list.
    /// </summary>
    private static readonly List<string> calls = [];

    private sealed class Witness : Behaviour
    {
        public string Label = "";
        /// <summary>
        /// Picks the hook that is to throw, by the word passed to Tell, such as "frame" for
        /// OnFrame.
        /// </summary>
        public string Fails = "";

        protected override void OnCreate() => Tell("create");
        protected override void OnEnable() => Tell("enable");
        protected override void OnStart() => Tell("start");
        protected override void OnFrame() => Tell("frame");
        protected override void OnAnimate() => Tell("animate");
        protected override void OnLateFrame() => Tell("late");
        protected override void OnDisable() => Tell("disable");
        protected override void OnDestroy() => Tell("destroy");
        protected override void OnQuit() => Tell("quit");

        private void Tell(string hook)
        {
            // Recorded before the throw, so a failing hook still shows up in the list.
            calls.Add(Label + hook);
            if (Fails == hook)
                throw new InvalidOperationException(hook);
        }
    }

    /// <summary>
    /// The joined calls must equal the expected text exactly, so an extra hook fails a row as
    /// surely as a missing one. For "add off on step" the list grows by create enable, then
    /// disable, then enable, then start frame animate late: the second activation brings no second
    /// create.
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
        using var game = new TestGame();
        calls.Clear();
        var node = new SceneObject("node");
        Witness? witness = null;
        foreach (var act in acts.Split(' '))
        {
            switch (act)
            {
                case "add": witness = node.Add<Witness>(); break;
                case "on": node.Active = true; break;
                case "off": node.Active = false; break;
                // Needs an earlier add in the same row, since witness is null until then.
                case "enable": witness!.Enabled = true; break;
                case "disable": witness!.Enabled = false; break;
                case "now": node.DestroyNow(); break;
                case "later": node.Destroy(); break;
                case "quit": GameLoop.Quit(); break;
                case "step": game.Step(); break;
            }
        }
        Assert.True(expected == string.Join(' ', calls), $"{why}: {string.Join(' ', calls)}");
        Assert.Empty(game.Errors);
    }

    /// <summary>
    /// The exception in one object's OnFrame must not keep the other from its frame, and it must be
    /// kept as exactly one error. The label tells the two apart: one writes "frame", the other
    /// "good frame".
    /// </summary>
    [Fact]
    public void A_failing_hook_ends_alone()
    {
        using var game = new TestGame();
        calls.Clear();
        new SceneObject("bad").Add<Witness>().Fails = "frame";
        new SceneObject("good").Add<Witness>().Label = "good ";
        game.Step();
        Assert.Contains("good frame", calls);
        Assert.Single(game.Errors);
    }

    [Fact]
    public void Switching_a_parent_reaches_only_what_is_on()
    {
        using var game = new TestGame();
        var top = new SceneObject("top");
        var on = new SceneObject("on", top.Transform).Add<Witness>();
        var off = new SceneObject("off", top.Transform) { Active = false };
        off.Add<Witness>();
        // Drops the create and enable of the active child, so only the effects of the parent's
        // switch are compared. The witness under off wrote nothing, as its object was inactive
        // when it was added.
        calls.Clear();
        top.Active = false;
        Assert.Equal(["disable"], calls);
        Assert.False(on.SceneObject.ActiveInTree);
        top.Active = true;
        Assert.Equal(["disable", "enable"], calls);
    }

    /// <summary>
    /// Adds an object and removes itself in the middle of its own hook, so the set of behaviours
    /// changes while the frame is going over it.
    /// </summary>
    private sealed class Spawner : Behaviour
    {
        protected override void OnFrame()
        {
            new SceneObject("spawned").Add<Witness>();
            DestroyNow();
        }
    }

    /// <summary>
    /// The three witnesses are made while the frame hooks are being called. They miss that hook in
    /// this step but still get start and late in it, hence three of each and no "frame".
    /// </summary>
    [Fact]
    public void Objects_come_and_go_during_a_pass()
    {
        using var game = new TestGame();
        calls.Clear();
        for (var i = 0; i < 3; i++)
            new SceneObject("spawner").Add<Spawner>();
        game.Step();
        Assert.Equal(3, SceneObject.FindAll<Witness>().Count);
        Assert.Empty(SceneObject.FindAll<Spawner>());
        Assert.Equal(3, calls.Count(call => call == "start"));
        Assert.Equal(3, calls.Count(call => call == "late"));
        Assert.DoesNotContain("frame", calls);
    }

    [Fact]
    public void A_destroyed_object_equals_null()
    {
        using var game = new TestGame();
        var node = new SceneObject("node");
        var child = new SceneObject("child", node.Transform).Add<Witness>();
        Assert.True(child.Alive() && node != null);
        node!.DestroyNow();
        // The variables still hold their references; it is the comparison with == that reports a
        // destroyed object as null. So the members can still be read on the next line, and they
        // equal null too.
        Assert.True(node == null && child == null && !child.Alive());
        Assert.True(child!.SceneObject == null && child.Transform == null);
    }

    [Fact]
    public void An_idle_frame_allocates_nothing()
    {
        using var game = new TestGame();
        for (var i = 0; i < 100; i++)
            new SceneObject("node").Add<Idler>().StartRoutine(Idler.Wait());
        // Lets one-time costs such as JIT compilation and growing lists fall before the
        // measurement.
        for (var i = 0; i < 50; i++)
            game.Step();
        // Counts only bytes allocated on this thread, so work done on another one would go
        // unnoticed.
        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < 100; i++)
            game.Step();
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }

    private sealed class Idler : Behaviour
    {
        public int Frames;

        protected override void OnFrame() => Frames++;

        /// <summary>
        /// Has no end, so the routine is still being resumed in the measured frames. Yielding null
        /// boxes nothing, so the iterator adds no bytes of its own.
        /// </summary>
        public static System.Collections.IEnumerator Wait()
        {
            while (true)
                yield return null;
        }
    }
}
