namespace Zorv.Presentation;

/// <summary>Somebody whose figure is still being loaded. What happens to her meanwhile waits here.</summary>
public sealed class AsyncVisualHandler<T> where T : EntityVisual
{
    public bool IsDone { get; private set; }

    /// <summary>Null until it came, and for good when it can't be loaded.</summary>
    public T? Result { get; private set; }

    public Action<T?>? Completed { get; set; }

    /// <summary>Each caller is told, whatever happens to the one before.</summary>
    internal void Finish(T? visual)
    {
        if (IsDone)
            return;
        Result = visual;
        IsDone = true;
        var waiting = Completed;
        Completed = null;
        foreach (var call in waiting?.GetInvocationList() ?? [])
            BattleActorComponent.Guard(visual, (Action<T?>)call);
    }

    internal void Find(Action<T?> action)
    {
        if (IsDone)
            action(Result != null ? Result : null);
        else
            Completed += action;
    }
}
