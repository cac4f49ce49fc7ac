using System.Collections;

namespace Zorv.Core;

/// <summary>Runs a step routine and keeps the last value of one type that it yielded, for the routine that waits for it.</summary>
public sealed class CoroutineWithData<T> : IWaitable
{
    private readonly IEnumerator _target;

    public CoroutineWithData(Behaviour owner, IEnumerator target)
    {
        _target = target;
        Routine = owner.StartRoutine(Run());
    }

    /// <summary>Null when the owner could not run it.</summary>
    public Routine? Routine { get; }

    public T? Result { get; private set; }

    public bool IsDone => Routine is not { IsDone: false };

    private IEnumerator Run()
    {
        try
        {
            var isFree = true;
            while (_target.MoveNext())
            {
                // A result is mostly the last that comes, so it costs no frame; only one straight after another does.
                if (_target.Current is T result and not IWaitable and not IEnumerator)
                {
                    Result = result;
                    if (isFree)
                    {
                        isFree = false;
                        continue;
                    }
                }
                yield return _target.Current;
                isFree = true;
            }
        }
        finally
        {
            (_target as IDisposable)?.Dispose();
        }
    }
}
