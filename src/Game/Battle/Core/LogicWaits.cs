using System.Collections;

namespace Zorv.Battles;

/// Yielded by a logic routine that goes on in the given pre-update pass from now.
public class WaitForPreUpdate(int waitCount)
{
    /// Waits hold no state of their own, so the common one is shared.
    public static readonly WaitForPreUpdate Next = new(1);

    public int WaitCount { get; protected set; } = waitCount;
}

/// Yielded by a logic routine that goes on in the given late-update pass from now.
public class WaitForLateUpdate(int waitCount)
{
    public static readonly WaitForLateUpdate Next = new(1);

    public int WaitCount { get; protected set; } = waitCount;
}

public sealed class WaitForSeconds(float seconds) : WaitForPreUpdate(CountOf(seconds))
{
    /// A frame counts as its whole milliseconds, 33 in a battle, and the steps are those of single precision:
    /// five seconds are 151 frames, and doubles would give other counts for some lengths.
    private static int CountOf(float seconds)
    {
        var milliseconds = seconds * 1000f;
        var frames = milliseconds / CoroutineManager.Instance.SecondPerFrame.Milliseconds;
        return Truncate.ToInt32(Math.Round((double)frames, 4, MidpointRounding.ToEven));
    }
}

/// Starts another routine and waits until it has left the runner.
public sealed class WaitForCoroutine : WaitForPreUpdate
{
    public WaitForCoroutine(IEnumerator coroutine) : base(0)
    {
        Coroutine = coroutine;
        CoroutineManager.Instance.StartCoroutine(coroutine);
    }

    public IEnumerator Coroutine { get; }
}
