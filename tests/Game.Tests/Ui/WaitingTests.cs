/*
 * Makes waits fail at different points and checks that the routine ends and input is free again. A
 * case from Waits runs inside Hold, which keeps a layer of its own, so both the inner and the
 * outer hold must be let go. BrokenTask stands for a network call without a server, and Fault
 * supplies the error looked for in the log.
 */
using System.Collections;
using Zorv.Engine.Testing;

namespace Zorv.Game.Tests;

/// <summary>Whatever goes wrong around a wait, the routine ends and the player can touch the screens again.</summary>
[Collection(World.Collection)]
public sealed class WaitingTests : ScreenTest
{
    private sealed class BrokenTask : AbstractNetworkTask
    {
        /// <summary>
        /// Set by the callback that fills the task, before Execute reads it; otherwise the call
        /// succeeds and finishes at once, within Execute.
        /// </summary>
        public bool IsRefused { get; set; }

        public override void Execute()
        {
            if (IsRefused)
                throw new InvalidOperationException("nothing to send");
            State = TaskState.Success;
            Finish();
        }
    }

    private static Exception Fault => new InvalidOperationException("on purpose");

    /// <summary>Each asks something, and something fails: the question, what it calls, or what is done with the answer.</summary>
    public static TheoryData<string, Func<WaitingTests, IEnumerator>> Waits => new()
    {
        { "behind a call", static _ => BehindCall() },
        { "behind an answer", static test => BehindAnswer(test) },
        { "behind an answer that brings nothing", static test => BehindEmptyAnswer(test) },
        { "a question that can't be asked", static _ => Yield(static () => new Answer<int>(static _ => throw Fault)) },
        { "a call that can't be sent",
            static _ => Yield(static () => NetworkTaskManager.Send<BrokenTask>(static task => task.IsRefused = true)) },
        { "a call that can't be filled", static _ => Yield(static () => NetworkTaskManager.Send<BrokenTask>(static _ => throw Fault)) },
        { "a call's callback", static _ => Yield(static () => NetworkTaskManager.Send<BrokenTask>(done: static _ => throw Fault)) },
        { "a screen that can't be filled", static test => Yield(() => test.Manager.Open<UIFirst>(static _ => throw Fault)) },
        { "what a screen does as soon as it stands",
            static test => Yield(() => test.Manager.Open<UIFirst>(null, static _ => throw Fault)) },
        { "behind a worker's task", static _ => BehindWorker() },
    };

    /// <summary>
    /// The cases carry delegates, which can't be serialized, so they are not listed one by one at
    /// discovery.
    /// </summary>
    [Theory]
    [MemberData(nameof(Waits), DisableDiscoveryEnumeration = true)]
    public void A_fault_around_a_wait_leaves_no_input_layer_blocked(string what, Func<WaitingTests, IEnumerator> wait)
    {
        Screens.Add("ui/UIFirst", "ui", "screen UIFirst\n  plain ground  size=400x400\n");
        var routine = Manager.StartRoutine(Hold());
        // A routine dropped by the fault without being marked done would fail here, not hang the
        // run.
        Assert.True(World.Until(() => routine!.IsDone, 3), $"{what}: the routine waits for ever.");
        World.Frames(3);
        Assert.True(UIManager.CanInputLayer.CanInput, $"{what}: {UIManager.CanInputLayer.GetInputLayerString()}");
        Assert.Contains(World.Lines, static line => line.Contains("on purpose") || line.Contains("no server to ask"));

        IEnumerator Hold()
        {
            // The fault arises in the nested routine, not in this iterator. The layer is freed
            // only if the runner resumes or disposes this one too.
            using var hold = InputProtecter.Hold(InputLayer.Temp1);
            yield return wait(this);
        }
    }

    [Fact]
    public void Two_that_hold_a_layer_both_have_to_let_go()
    {
        var first = InputProtecter.Hold(InputLayer.Temp1);
        var second = InputProtecter.Hold(InputLayer.Temp1);
        first.Dispose();
        // Letting go twice must count once, or the hold of second would be used up and the layer
        // freed too early.
        first.Dispose();
        Assert.False(UIManager.CanInputLayer.CanInput);
        second.Dispose();
        Assert.True(UIManager.CanInputLayer.CanInput);
    }

    /// <summary>
    /// Calls the question from inside the routine, so that a throw while asking happens during the
    /// run and not while the cases are being built.
    /// </summary>
    private static IEnumerator Yield(Func<IWaitable> ask)
    {
        yield return ask();
    }

    private static IEnumerator BehindCall()
    {
        using var hold = InputProtecter.Hold(InputLayer.Network);
        var call = NetworkTaskManager.Send<BrokenTask>();
        yield return call;
        Assert.True(call.IsDone);
        // The call itself went well; the fault comes after the wait, while the Network layer is
        // still held.
        throw Fault;
    }

    private static IEnumerator BehindWorker()
    {
        using var hold = InputProtecter.Hold(InputLayer.Network);
        // The return type is written out because a lambda that only throws gives none to infer,
        // and Result is needed below.
        var work = Task.Run(static int () => throw Fault);
        yield return work;
        // Reading Result of a failed task throws an AggregateException whose message includes the
        // inner one, so the comparison is never made.
        Assert.Equal(0, work.Result);
    }

    private static IEnumerator BehindAnswer(WaitingTests test)
    {
        using var hold = InputProtecter.Hold(InputLayer.Network);
        // GetAsync delivers the screen through a callback, and the wait goes on when that arrives;
        // UIFirst must have been registered by then.
        var first = new Answer<UIFirst?>(test.Manager.GetAsync);
        yield return first;
        Assert.NotNull(first.Value);
        throw Fault;
    }

    private static IEnumerator BehindEmptyAnswer(WaitingTests test)
    {
        using var hold = InputProtecter.Hold(InputLayer.Network);
        yield return new Answer(done => test.Manager.StartRoutine(Later(done)));
        throw Fault;
    }

    /// <summary>
    /// Answers one frame late, so the routine really has to wait before its fault.
    /// </summary>
    private static IEnumerator Later(Action done)
    {
        yield return null;
        done();
    }
}
