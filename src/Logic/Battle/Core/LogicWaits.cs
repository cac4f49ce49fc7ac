using System.Collections;

namespace Zorv.Battles;

/// <summary>Yielded by a logic routine that goes on in the given pre-update pass from now.</summary>
public class WaitForPreUpdate(int waitCount)
{
    /// <summary>Waits hold no state of their own, so the common one is shared.</summary>
    public static readonly WaitForPreUpdate Next = new(1);

    public int WaitCount { get; protected set; } = waitCount;
}

/// <summary>Yielded by a logic routine that goes on in the given late-update pass from now.</summary>
public class WaitForLateUpdate(int waitCount)
{
    public static readonly WaitForLateUpdate Next = new(1);

    public int WaitCount { get; protected set; } = waitCount;
}

public sealed class WaitForSeconds(float seconds) : WaitForPreUpdate(CountOf(seconds))
{
    /// <summary>
    /// A frame counts as its whole milliseconds, 33 in a battle, and the steps are those of single precision:
    /// five seconds are 151 frames, and doubles would give other counts for some lengths.
    /// </summary>
    private static int CountOf(float seconds)
    {
        var milliseconds = seconds * 1000f;
        var frames = milliseconds / CoroutineManager.Instance.SecondPerFrame.Milliseconds;
        return Truncate.ToInt32(Math.Round((double)frames, 4, MidpointRounding.ToEven));
    }
}

/// <summary>Starts another routine and waits until it has left the runner.</summary>
public sealed class WaitForCoroutine : WaitForPreUpdate
{
    public WaitForCoroutine(IEnumerator coroutine) : base(0)
    {
        Coroutine = coroutine;
        CoroutineManager.Instance.StartCoroutine(coroutine);
    }

    public IEnumerator Coroutine { get; }
}
