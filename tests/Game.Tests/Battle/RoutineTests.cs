/*
 * Runs coroutines by hand through a CoroutineManager and checks in which pass each step happens,
 * then checks the battle clock. The helper routines write to a shared log, and the tests compare
 * that log as a whole, so the order of entries matters as much as their content. xUnit creates the
 * class anew for each test case, so the manager and log start fresh, and the constructor makes
 * that manager current before the test body runs.
 */
using System.Collections;

namespace Zorv.Game.Tests.Battles;

public class RoutineTests
{
    private readonly CoroutineManager manager = new(new LogicGameTime().SecondPerFrame);
    private readonly List<string> log = [];

    public RoutineTests() => manager.MakeCurrent();

    /// <summary>
    /// The count is rounded down: 0.25 seconds is 250 / 33 = 7.57, giving 7, and 5 seconds is
    /// 151.5, giving 151. Anything shorter than one frame gives 0.
    /// </summary>
    [Theory]
    [InlineData(0.01f, 0)]
    [InlineData(0.033f, 1)]
    [InlineData(0.1f, 3)]
    [InlineData(0.25f, 7)]
    [InlineData(5f, 151)]
    [InlineData(10f, 303)]
    public void Seconds_are_counted_in_frames_of_33_milliseconds(float seconds, int frames) =>
        Assert.Equal(frames, new WaitForSeconds(seconds).WaitCount);

    [Theory]
    [InlineData(1, 1)]
    [InlineData(2, 2)]
    [InlineData(5, 5)]
    public void A_wait_of_n_goes_on_in_the_nth_pass(int count, int expected)
    {
        // Both lambdas capture this variable and not its value, so each log entry shows the pass
        // in which the routine went on.
        var passes = 0;
        manager.StartCoroutine(Once(new WaitForPreUpdate(count), () => log.Add($"early {passes}")));
        manager.StartCoroutine(Once(new WaitForLateUpdate(count), () => log.Add($"late {passes}")));
        // Eight passes go beyond the longest wait of 5, so a routine that resumed twice would show
        // up in the log.
        for (passes = 1; passes <= 8; passes++)
        {
            manager.Update();
            manager.LateUpdate();
        }
        Assert.Equal([$"early {expected}", $"late {expected}"], log);
    }

    [Fact]
    public void The_newest_goes_first_and_the_first_step_is_taken_at_once()
    {
        manager.StartCoroutine(Steps("a", 2));
        manager.StartCoroutine(Steps("b", 2));
        log.Add("-");
        manager.Update();
        Assert.Equal(["a0", "b0", "-", "b1", "a1"], log);
    }

    [Fact]
    public void One_routine_waits_for_another()
    {
        manager.StartCoroutine(Outer());
        for (var pass = 1; pass <= 5; pass++)
        {
            log.Add($"{pass}:");
            manager.Update();
        }
        // The inner routine takes its first step while the outer one is being started. It logs
        // again in pass 1, runs off its end in pass 2, and the outer routine goes on in pass 3.
        Assert.Equal(["inner0", "1:", "inner1", "2:", "3:", "after", "4:", "5:"], log);

        IEnumerator Outer()
        {
            yield return new WaitForCoroutine(Steps("inner", 2));
            log.Add("after");
        }
    }

    [Fact]
    public void A_stopped_routine_takes_no_further_step()
    {
        var routine = Steps("a", 5);
        manager.StartCoroutine(routine);
        // Both starts pass the same enumerator, which has one position. The second start must not
        // advance it, or a1 would be logged before the first Update.
        manager.StartCoroutine(routine);
        manager.Update();
        manager.StopCoroutine(routine);
        manager.Update();
        manager.Update();
        Assert.Equal(["a0", "a1"], log);
    }

    [Fact]
    public void Battle_time_stands_still_while_frames_go_on()
    {
        var clock = new LogicGameTime();
        for (var i = 0; i < 90; i++)
        {
            // The flag is set before each tick, so ticks 30 to 59 count as timeout: 90 frames in
            // all, 30 of them without game time.
            clock.SetTimeout(i is >= 30 and < 60);
            clock.Tick();
        }
        Assert.Equal((90, 30, 2f, 2), (clock.CurrentFrame, clock.TimeoutFrame, clock.TotalGameTimeSecond, clock.TotalSeconds));
        // The 60 remaining frames of 333,334 ticks make 20,000,040, slightly more than two
        // seconds.
        Assert.Equal(60 * 333_334, clock.TotalGameTime.Ticks);
        clock.Pause();
        clock.Tick();
        Assert.Equal(90, clock.CurrentFrame);
    }

    private IEnumerator Steps(string name, int count)
    {
        for (var i = 0; i < count; i++)
        {
            // Logging comes before the yield, so step 0 appears at the start. After the last step
            // one more pass is needed before the routine ends.
            log.Add(name + i);
            yield return WaitForPreUpdate.Next;
        }
    }

    private static IEnumerator Once(object wait, Action then)
    {
        yield return wait;
        then();
    }
}
