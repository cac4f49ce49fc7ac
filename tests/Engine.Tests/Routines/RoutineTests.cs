/*
 * Pins down when routines go on: how many frames a yielded value costs, in which order waiting
 * routines resume, and what ends them. The tests start iterators on a Behaviour, let World run a
 * set number of frames and compare a log, a counter or Time.FrameCount. The first step runs inside
 * StartRoutine, later ones during frames. Host only carries routines, while Load is a wait that a
 * test completes by hand and Broken one that throws when asked.
 */
using System.Collections;
using Zorv.Engine.Testing;

namespace Zorv.Engine.Tests;

[Collection(World.Collection)]
public sealed class RoutineTests : IDisposable
{
    /// <summary>
    /// Has to stay above host: field initializers run in textual order, and the host object needs a
    /// world to be made in.
    /// </summary>
    private readonly World world = new();
    private readonly Host host = new SceneObject("host").AddComponent<Host>();

    public void Dispose() => world.Dispose();

    private class Host : Behaviour;

    private sealed class Broken : IWaitable
    {
        public bool IsDone => throw new InvalidOperationException("broken");
    }

    private sealed class Load : IWaitable
    {
        public bool IsDone { get; set; }
    }

    /// <summary>
    /// The number is the value of Time.FrameCount when the routine goes on. At half speed 0.1
    /// scaled seconds take 0.2 real ones, so 12 frames instead of 6. A wait that throws counts as
    /// over, so the routine goes on at 0, still inside StartRoutine, just as after an empty nested
    /// routine.
    /// </summary>
    public static TheoryData<string, object?, int> Yields => new()
    {
        { "nothing", null, 1 },
        { "a plain value", 42, 1 },
        { "scaled seconds at half speed", new WaitSeconds(0.1f), 12 },
        { "real seconds", new WaitRealSeconds(0.1f), 6 },
        { "a predicate", new WaitUntil(() => Time.FrameCount >= 4), 4 },
        { "something broken", new Broken(), 0 },
        { "an empty routine", Array.Empty<int>().GetEnumerator(), 0 },
        { "a nested routine of two steps", new[] { 1, 2 }.GetEnumerator(), 2 },
    };

    [Theory, MemberData(nameof(Yields))]
    public void Every_yield_waits_as_long_as_it_should(string what, object? value, int frames)
    {
        Time.Scale = 0.5f;
        (value as IEnumerator)?.Reset();
        // Stands for a routine that has not gone on, as 0 is a valid result.
        var done = -1;
        host.StartRoutine(Body());
        // A step slightly longer than 1/60 s makes 6 frames exceed 0.1 s and 12 exceed 0.2 s, so
        // rounding cannot cost an extra frame. The limit of 20 ends the loop if the routine stays
        // stuck.
        for (var i = 0; i < 20 && done < 0; i++)
            world.Frames(1, 1 / 59.9f);
        Assert.True(done == frames, $"{what}: {done} frames instead of {frames}");

        IEnumerator Body()
        {
            yield return value;
            done = Time.FrameCount;
        }
    }

    [Fact]
    public void The_first_step_runs_at_once_and_the_end_of_frame_comes_last()
    {
        var steps = "";
        host.StartRoutine(Body());
        Assert.Equal("a", steps);
        // Draw is a static event, so the handler is taken off again after the frame. The expected
        // "adb" puts the end of the frame behind drawing.
        GameLoop.Draw += Draw;
        world.Frames(1);
        GameLoop.Draw -= Draw;
        Assert.Equal("adb", steps);

        void Draw() => steps += "d";
        IEnumerator Body()
        {
            steps += "a";
            yield return WaitEndOfFrame.Instance;
            steps += "b";
        }
    }

    [Fact]
    public void Waiters_go_on_in_the_frame_in_which_the_other_ends()
    {
        var load = new Load();
        var log = "";
        var inner = host.StartRoutine(Inner())!;
        host.StartRoutine(Outer());
        world.Frames(2);
        // Completes the wait between two frames. The next one must finish inner and also resume
        // outer, which waits on inner and not on load.
        load.IsDone = true;
        world.Frames(1);
        Assert.Equal("inner outer", log);

        IEnumerator Inner()
        {
            yield return load;
            log += "inner ";
        }
        IEnumerator Outer()
        {
            yield return inner;
            log += "outer";
        }
    }

    /// <summary>The first in the chain began first, as a screen does that asks for what others have to ask for in turn.</summary>
    [Fact]
    public void A_chain_of_waits_ends_in_one_frame_and_no_step_follows_another_in_it()
    {
        var (load, loaded, log) = (new Load(), new Load(), "");
        // Started in the reverse of the order in which they can go on, so one pass in starting
        // order would not be enough. Third sets loaded, which frees Second, whose entry in the log
        // then satisfies the predicate of First.
        host.StartRoutine(First());
        host.StartRoutine(Second());
        host.StartRoutine(Third());
        world.Frames(2);
        load.IsDone = true;
        world.Frames(1);
        Assert.Equal("third second first", log);
        world.Frames(1);
        Assert.Equal("third second first later", log);

        IEnumerator First()
        {
            yield return new WaitUntil(() => log.EndsWith("second", StringComparison.Ordinal));
            log += " first";
            // True from the outset, yet it still holds the routine until the next frame, which is
            // why "later" is missing from the first comparison.
            yield return new WaitUntil(static () => true);
            log += " later";
        }
        IEnumerator Second()
        {
            yield return loaded;
            log += " second";
        }
        IEnumerator Third()
        {
            yield return load;
            log += "third";
            loaded.IsDone = true;
        }
    }

    [Fact]
    public void Failure_or_deactivation_ends_a_routine_and_frees_who_waits()
    {
        var other = new SceneObject("other").AddComponent<Host>();
        var freed = 0;
        // Fail throws in its second step, which frees its waiter within the first two frames.
        // Endless has no end of its own and keeps its waiter until the object is switched off.
        var failing = other.StartRoutine(Fail());
        var endless = other.StartRoutine(Endless());
        host.StartRoutine(WaitOn(failing!));
        host.StartRoutine(WaitOn(endless!));
        world.Frames(2);
        Assert.Equal(1, freed);
        // Disabling the behaviour leaves its routines running. Deactivating its object ends them,
        // and StartRoutine then returns null.
        other.Enabled = false;
        world.Frames(2);
        Assert.False(endless!.IsDone);
        other.SceneObject.SetActive(false);
        world.Frames(1);
        Assert.Equal(2, freed);
        Assert.Null(other.StartRoutine(Endless()));
        Assert.Contains(world.Lines, line => line.Contains("oops"));

        IEnumerator Fail()
        {
            yield return null;
            throw new InvalidOperationException("oops");
        }
        IEnumerator Endless()
        {
            while (true)
                yield return null;
        }
        IEnumerator WaitOn(Routine routine)
        {
            yield return routine;
            freed++;
        }
    }

    [Fact]
    public void An_idle_frame_allocates_nothing()
    {
        host.StartRoutine(Wait());
        for (var i = 0; i < 100; i++)
            new SceneObject().AddComponent<Host>();
        world.Frames(50);
        var before = GC.GetAllocatedBytesForCurrentThread();
        // Calls the loop directly, so the count has no share of World.Frames in it. The 50 frames
        // before it have taken the one-time costs.
        for (var i = 0; i < 100; i++)
            GameLoop.Frame(0.01f);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);

        IEnumerator Wait()
        {
            while (true)
                yield return null;
        }
    }

    private sealed class Starter : Behaviour
    {
        public readonly List<int> Frames = [];

        /// <summary>
        /// Runs within frame 1, and the first step of Count with it, which records 1. The null then
        /// leads to frame 2 and the wait of zero seconds to frame 3; resuming in the same frame
        /// would record a number twice.
        /// </summary>
        protected override void OnStart() => StartRoutine(Count());

        private IEnumerator Count()
        {
            for (var i = 0; i < 3; i++)
            {
                Frames.Add(Time.FrameCount);
                yield return i == 0 ? null : new WaitSeconds(0);
            }
        }
    }

    [Fact]
    public void A_routine_started_within_a_frame_waits_for_the_next()
    {
        var starter = new SceneObject().AddComponent<Starter>();
        world.Frames(4);
        Assert.Equal([1, 2, 3], starter.Frames);
    }

    [Fact]
    public void A_routine_that_stops_itself_releases_what_it_holds_once()
    {
        var released = new List<string>();
        var routine = host.StartRoutine(Body());
        world.Frames(2);
        Assert.True(routine!.IsDone);
        Assert.Equal(["off", "released"], released);

        IEnumerator Body()
        {
            yield return null;
            try
            {
                // Ends the routine while its own step is running. The step still runs on to the
                // next yield; only then, with the iterator suspended inside the try, does
                // disposing it run the finally block, and that must happen once.
                host.SceneObject.SetActive(false);
                released.Add("off");
                yield return null;
                released.Add("never");
            }
            finally
            {
                released.Add("released");
            }
        }
    }

    [Fact]
    public void A_nested_routine_that_stops_the_outer_one_goes_with_it()
    {
        var isLeft = false;
        Routine? outer = null;
        outer = host.StartRoutine(Outer());
        world.Frames(4);
        Assert.False(isLeft);

        IEnumerator Outer()
        {
            // The first step runs inside StartRoutine, before outer is assigned. This yield moves
            // Inner to a later frame, when the variable holds the routine to stop.
            yield return null;
            yield return Inner();
        }
        IEnumerator Inner()
        {
            // Stops the routine that is waiting for this one. The current step ends at the yield
            // below and must not be resumed.
            host.StopRoutine(outer);
            yield return null;
            isLeft = true;
        }
    }
}
