namespace Zorv.Engine;

public enum LoadStatus
{
    None,
    Succeeded,
    Failed,
}

/// <summary>
/// The loading of one address, shared by all callers that asked for it. Each of them holds one reference until it is released.
/// </summary>
public sealed class LoadOperation : IWaitable
{
    private readonly List<Action<LoadOperation>> listeners = [];

    internal int References;
    internal Task<object>? Work;
    internal AssetEntry? Entry;
    internal LoadOperation[] Dependencies = [];

    /// <summary>Made, but still waiting for what it refers to.</summary>
    internal object? Made;

    /// <summary>Gives it what it refers to, as far as that is there.</summary>
    internal Action? FillFields;

    internal LoadOperation(string address) => Address = address;

    public string Address { get; }

    public LoadStatus Status { get; private set; }

    public bool IsDone => Status != LoadStatus.None;

    public object? Result { get; private set; }

    public Exception? Error { get; private set; }

    /// <summary>False once the last reference was given back.</summary>
    public bool IsValid => References > 0;

    /// <summary>Called once, on the main thread; at once when the load is done already.</summary>
    public event Action<LoadOperation> Completed
    {
        add
        {
            if (IsDone)
                value(this);
            else
                listeners.Add(value);
        }
        remove => listeners.Remove(value);
    }

    /// <summary>The result as what the caller needs: of a template also its root object or a component of that.</summary>
    public T? As<T>() where T : class => (T?)As(typeof(T));

    public object? As(Type type) => type.IsInstanceOfType(Result) ? Result
        : Result is not Template template || template == null ? null
        : type == typeof(SceneObject) ? template.Root
        : template.Root.Components.FirstOrDefault(type.IsInstanceOfType);

    /// <summary>Gives back one reference.</summary>
    public void Release() => AssetLoader.Release(this);

    internal void Finish(object? result, Exception? error)
    {
        if (IsDone)
            return;
        Result = result;
        Error = error;
        Work = null;
        Made = null;
        FillFields = null;
        Status = error == null ? LoadStatus.Succeeded : LoadStatus.Failed;
        foreach (var listener in listeners.ToArray())
        {
            try
            {
                listener(this);
            }
            catch (Exception failure)
            {
                Log.Error($"After the load of '{Address}'", failure);
            }
        }
        listeners.Clear();
    }

    internal bool DependsOn(LoadOperation other)
    {
        foreach (var dependency in Dependencies)
            if (dependency == other || !dependency.IsDone && dependency.DependsOn(other))
                return true;
        return false;
    }

    internal void Forget() => Result = null;

    /// <summary>Neither it nor anything that it needs has been made yet.</summary>
    internal bool IsUnmade => !IsDone && Made == null && Array.TrueForAll(Dependencies, static other => other.IsUnmade);
}

/// <summary>Several loads that are waited for together.</summary>
public sealed class LoadGroup(IReadOnlyList<LoadOperation> operations) : IWaitable
{
    public IReadOnlyList<LoadOperation> Operations => operations;

    public bool IsDone => operations.All(static operation => operation.IsDone);

    public LoadStatus Status =>
        !IsDone ? LoadStatus.None
        : operations.All(static operation => operation.Status == LoadStatus.Succeeded) ? LoadStatus.Succeeded : LoadStatus.Failed;

    public bool IsValid => operations.Any(static operation => operation.IsValid);

    public List<T> Results<T>() where T : class => [.. operations.Select(static operation => operation.As<T>()).OfType<T>()];

    public void Release()
    {
        foreach (var operation in operations)
            operation.Release();
    }
}
