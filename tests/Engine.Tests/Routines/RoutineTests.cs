using System.Collections;

namespace Zorv.Engine.Tests;

public class RoutineTests
{
    private sealed class Runner : Behaviour;

    private sealed class Load : IWaitable
    {
        public bool IsDone { get; set; }
    }

    /// Frames last 0.1 s at half speed, so a scaled second takes twenty of them.
    [Theory]
    [InlineData("null", 1)]
    [InlineData("value", 1)]
    [InlineData("seconds", 10)]
    [InlineData("real", 5)]
    [InlineData("end", 1)]
    [InlineData("routine", 3)]
    [InlineData("nested", 3)]
    [InlineData("empty nested", 0)]
    [InlineData("load", 4)]
    [InlineData("predicate", 4)]
    [InlineData("ended routine", 0)]
    public void Every_yield_ends_in_its_frame(string kind, int frames)
    {
        using var game = new TestGame();
        Time.Scale = 0.5f;
        var runner = new SceneObject("runner").Add<Runner>();
        var load = new Load();
        object? awaited = kind switch
        {
            "value" => 3,
            "seconds" => Wait.Seconds(0.5f),
            "real" => Wait.RealSeconds(0.5f),
            "end" => Wait.EndOfFrame,
            "routine" => runner.StartRoutine(ThreeFrames()),
            "nested" => ThreeFrames(),
            "empty nested" => Array.Empty<object>().GetEnumerator(),
            "load" => load,
            "predicate" => Wait.Until(() => load.IsDone),
            "ended routine" => runner.StartRoutine(Array.Empty<object>().GetEnumerator()),
            _ => null,
        };
        var endedIn = -1;
        var start = Time.Frame;
        runner.StartRoutine(Body());
        for (var i = 0; i < 20 && endedIn < 0; i++)
        {
            if (i == 3)
                load.IsDone = true;
            game.Step(0.1);
        }
        Assert.Equal(frames, endedIn);

        IEnumerator Body()
        {
            yield return awaited;
            endedIn = Time.Frame - start;
        }
    }

    private static IEnumerator ThreeFrames()
    {
        yield return null;
        yield return null;
        yield return null;
    }

    [Theory]
    [InlineData("deactivate", true)]
    [InlineData("destroy", true)]
    [InlineData("disable", false)]
    [InlineData("stop", true)]
    public void Routines_stop_with_their_object(string act, bool stops)
    {
        using var game = new TestGame();
        var node = new SceneObject("node");
        var runner = node.Add<Runner>();
        int steps = 0, released = 0;
        var routine = runner.StartRoutine(Body());
        Assert.Equal(1, steps);
        var waiter = new SceneObject("waiter").Add<Runner>().StartRoutine(WaitFor(routine));
        switch (act)
        {
            case "deactivate": node.Active = false; break;
            case "destroy": node.DestroyNow(); break;
            case "disable": runner.Enabled = false; break;
            case "stop": runner.StopRoutine(routine); break;
        }
        game.Step();
        Assert.Equal(stops ? 1 : 2, steps);
        Assert.Equal((stops, stops ? 1 : 0, stops), (routine.IsDone, released, waiter.IsDone));

        IEnumerator Body()
        {
            try
            {
                while (true)
                {
                    steps++;
                    yield return null;
                }
            }
            finally
            {
                released++;
            }
        }
    }

    private static IEnumerator WaitFor(Routine other)
    {
        yield return other;
    }

    [Fact]
    public void An_exception_ends_one_routine_and_whoever_waits_goes_on()
    {
        using var game = new TestGame();
        var runner = new SceneObject("runner").Add<Runner>();
        var bad = runner.StartRoutine(Outer());
        var waiter = runner.StartRoutine(WaitFor(bad));
        game.Step();
        Assert.True(bad.IsDone && waiter.IsDone);
        Assert.Single(game.Errors);

        static IEnumerator Outer()
        {
            yield return Inner();
        }

        static IEnumerator Inner()
        {
            yield return null;
            throw new InvalidOperationException("broken");
        }
    }

    [Fact]
    public void An_inactive_object_refuses_routines()
    {
        using var game = new TestGame();
        var node = new SceneObject("node") { Active = false };
        Assert.True(node.Add<Runner>().StartRoutine(ThreeFrames()).IsDone);
        Assert.Single(game.Errors);
    }
}
