/*
 * Evaluates decision trees built from leaves that call delegates, decorators that gate or change
 * one child, and composites that pick among several. BehaviorTree starts at its RootSelector, and
 * parents call Behave on their children, not Run, so a child that throws reaches its parent as an
 * ordinary Failure. Some nodes keep a counter, a time or a child position between evaluations.
 * Such an instance belongs in one place of one tree, because sharing it would mix the progress of
 * its users.
 */
using System.Runtime.CompilerServices;

namespace Zorv.Battles;

public enum BehaviorResult
{
    /// <summary>
    /// Being zero, this is also what Result shows on a node or tree that hasn't been evaluated yet.
    /// </summary>
    Failure = 0,
    Success = 1,
    Running = 2,
}

/// <summary>
/// A node of a decision tree. What throws counts as failed, so that one broken rule doesn't stop a character from acting; the log tells of
/// it.
/// </summary>
public abstract class BehaviorNode
{
    public BehaviorResult Result { get; set; }

    public BehaviorResult Behave()
    {
        // Clears the last outcome first, so code that reads Result while the node is running
        // doesn't see a stale Success.
        Result = BehaviorResult.Failure;
        // The node is passed as an argument, so the lambda captures nothing and needs no new
        // delegate for each evaluation.
        return Result = Guard(this, static node => node.Run());
    }

    protected abstract BehaviorResult Run();

    protected static BehaviorResult Guard(BehaviorNode node, Func<BehaviorNode, BehaviorResult> run)
    {
        try
        {
            return run(node);
        }
        catch (Exception error)
        {
            Log.Error($"Decision {node}", error);
            return BehaviorResult.Failure;
        }
    }
}

/// <summary>
/// The compiler fills text with the source of the delegate argument, so that the log line written
/// by Guard shows which rule threw.
/// </summary>
public sealed class BehaviorAction(Func<BehaviorResult> action, [CallerArgumentExpression(nameof(action))] string text = "") : BehaviorNode
{
    protected override BehaviorResult Run() => action();

    public override string ToString() => $"[BehaviorAction]: BehaviorResult {text}";
}

public sealed class Conditional(Func<bool> condition, [CallerArgumentExpression(nameof(condition))] string text = "") : BehaviorNode
{
    protected override BehaviorResult Run() => condition() ? BehaviorResult.Success : BehaviorResult.Failure;

    public override string ToString() => $"[Conditional]: bool {text}";
}

// Decorators.

public sealed class DecoratorInverter(BehaviorNode behavior) : BehaviorNode
{
    public BehaviorNode Behavior { get; } = behavior;

    /// <summary>
    /// A child that throws has already become Failure in its own Behave, so it comes out of here as
    /// Success. Conditions that may throw need care under an inverter.
    /// </summary>
    protected override BehaviorResult Run() => Behavior.Behave() switch
    {
        BehaviorResult.Success => BehaviorResult.Failure,
        BehaviorResult.Running => BehaviorResult.Running,
        _ => BehaviorResult.Success,
    };
}

/// <summary>Lets the child run once after every so many evaluations.</summary>
public sealed class DecoratorCounter(int maxCount, BehaviorNode behavior) : BehaviorNode
{
    private int counter;

    public BehaviorNode Behavior { get; } = behavior;

    protected override BehaviorResult Run()
    {
        // With maxCount 3, three evaluations return Running and the fourth runs the child,
        // whatever the child then returns. With 0 the child runs each time.
        if (counter < maxCount)
        {
            counter++;
            return BehaviorResult.Running;
        }
        counter = 0;
        return Behavior.Behave();
    }
}

public sealed class DecoratorRandom(float probability, Func<float> randomFunction, BehaviorNode behavior) : BehaviorNode
{
    /// <summary>
    /// A draw equal to the probability still runs the child. A miss gives Running, not Failure, so
    /// a Selector above stops here instead of trying its next child.
    /// </summary>
    protected override BehaviorResult Run() => randomFunction() <= probability ? behavior.Behave() : BehaviorResult.Running;
}

public sealed class DecoratorTimer(TimeSpan waitTime, Func<TimeSpan> totalTimeFunction, BehaviorNode behavior) : BehaviorNode
{
    private TimeSpan lastBehaveTime;

    protected override BehaviorResult Run()
    {
        var now = totalTimeFunction();
        // The last time starts at zero, so the first run also waits until the total time reaches
        // waitTime. After that the wait counts from the start of the previous run, even if that
        // run failed.
        if (now - lastBehaveTime < waitTime)
            return BehaviorResult.Running;
        lastBehaveTime = now;
        return behavior.Behave();
    }
}

// Composites.

public abstract class BehaviorComposite(BehaviorNode[]? children) : BehaviorNode
{
    /// <summary>
    /// Copies the array, so later changes to it don't reach the node; a null array gives an empty
    /// list.
    /// </summary>
    public List<BehaviorNode> Behaviors { get; } = [.. children ?? []];

    public void Add(BehaviorNode node) => Behaviors.Add(node);
}

/// <summary>The first child that doesn't fail decides.</summary>
public sealed class Selector(params BehaviorNode[] children) : BehaviorComposite(children)
{
    protected override BehaviorResult Run()
    {
        // Starts from the first child each time, so an earlier child can take over from one that
        // was running. No children means Failure.
        for (var i = 0; i < Behaviors.Count; i++)
            if (Behaviors[i].Behave() is var result and not BehaviorResult.Failure)
                return result;
        return BehaviorResult.Failure;
    }
}

/// <summary>Ends at the first failure. A running child doesn't stop those after it.</summary>
public sealed class Sequence(params BehaviorNode[] children) : BehaviorComposite(children)
{
    protected override BehaviorResult Run()
    {
        var isRunning = false;
        for (var i = 0; i < Behaviors.Count; i++)
        {
            var result = Behaviors[i].Behave();
            if (result == BehaviorResult.Failure)
                return result;
            // Remembers the running child while the rest are still evaluated: Success, Running,
            // Success gives Running, but a later Failure overrides it. An empty sequence succeeds.
            isRunning |= result == BehaviorResult.Running;
        }
        return isRunning ? BehaviorResult.Running : BehaviorResult.Success;
    }
}

/// <summary>Goes on at the child that was running.</summary>
public sealed class StatefulSelector(params BehaviorNode[] children) : BehaviorComposite(children)
{
    private int last;

    protected override BehaviorResult Run()
    {
        // The position is a field, so after Running the children that already failed aren't asked
        // again. Success or running out of children sets it back to 0.
        for (; last < Behaviors.Count; last++)
        {
            var result = Behaviors[last].Behave();
            if (result == BehaviorResult.Failure)
                continue;
            if (result == BehaviorResult.Success)
                last = 0;
            return result;
        }
        last = 0;
        return BehaviorResult.Failure;
    }
}

public sealed class StatefulSequence(params BehaviorNode[] children) : BehaviorComposite(children)
{
    private int last;

    protected override BehaviorResult Run()
    {
        // Children that succeeded are skipped while a later one is running, so their conditions
        // aren't checked again until the sequence ends or fails.
        for (; last < Behaviors.Count; last++)
        {
            var result = Behaviors[last].Behave();
            if (result == BehaviorResult.Success)
                continue;
            if (result == BehaviorResult.Failure)
                last = 0;
            return result;
        }
        last = 0;
        return BehaviorResult.Success;
    }
}

/// <summary>One child an evaluation: the next one is tried the next time.</summary>
public sealed class PartialSelector(params BehaviorNode[] children) : BehaviorComposite(children)
{
    private int selection;

    protected override BehaviorResult Run()
    {
        // The end is reported one evaluation late: two failing children give Running, Running,
        // then Failure with no child run, and the next evaluation starts over.
        if (selection >= Behaviors.Count)
        {
            selection = 0;
            return BehaviorResult.Failure;
        }
        var result = Behaviors[selection].Behave();
        selection = result switch
        {
            BehaviorResult.Failure => selection + 1,
            BehaviorResult.Success => 0,
            _ => selection,
        };
        return result == BehaviorResult.Failure ? BehaviorResult.Running : result;
    }
}

public sealed class PartialSequence(params BehaviorNode[] children) : BehaviorComposite(children)
{
    private int sequence;

    protected override BehaviorResult Run()
    {
        if (sequence >= Behaviors.Count)
        {
            sequence = 0;
            return BehaviorResult.Success;
        }
        // The mirror image of PartialSelector: each success gives Running and moves on by one, and
        // only the evaluation after the last child returns Success.
        var result = Behaviors[sequence].Behave();
        sequence = result switch
        {
            BehaviorResult.Success => sequence + 1,
            BehaviorResult.Failure => 0,
            _ => sequence,
        };
        return result == BehaviorResult.Success ? BehaviorResult.Running : result;
    }
}

public sealed class RandomSelector(IPseudoRandomService random, params BehaviorNode[] children) : BehaviorComposite(children)
{
    /// <summary>
    /// With no children the indexing throws, which Behave turns into a logged Failure.
    /// </summary>
    protected override BehaviorResult Run() => Behaviors[random.Next(0, Behaviors.Count)].Behave();
}

/// <summary>Chooses one branch, by a function or for good.</summary>
public sealed class RootSelector : BehaviorComposite
{
    public RootSelector(params BehaviorNode[] children) : base(children)
    {
    }

    public RootSelector(int index, params BehaviorNode[] children) : base(children) => BranchIndex = index;

    public RootSelector(Func<int> switchBehavior, params BehaviorNode[] children) : base(children)
    {
        ArgumentNullException.ThrowIfNull(switchBehavior);
        SwitchBehavior = switchBehavior;
        // Sets a branch before the first evaluation. This call isn't guarded, so an exception from
        // the function leaves the constructor.
        BranchIndex = switchBehavior();
    }

    public Func<int>? SwitchBehavior { get; }

    public int BranchIndex { get; set; }

    protected override BehaviorResult Run()
    {
        // With a function, any BranchIndex assigned from outside is overwritten here. An index
        // outside the list throws and becomes Failure.
        if (SwitchBehavior is not null)
            BranchIndex = SwitchBehavior();
        return Behaviors[BranchIndex].Behave();
    }
}

public sealed class BehaviorTree(RootSelector root)
{
    public BehaviorResult Result { get; private set; }

    public BehaviorResult Behave() => Result = root.Behave();
}
