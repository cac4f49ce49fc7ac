namespace Zorv.Engine;

/// A part of a scene object. The engine's own parts (cameras, renderers, colliders, animators) derive from it directly;
/// scripted ones derive from Behaviour.
public abstract class Component : EngineObject
{
    private bool enabled = true;

    internal readonly HookSet Hooks;
    internal bool IsCreated, IsRunning, IsStarted;
    internal int AnimateSlot = -1, FrameSlot = -1, LateSlot = -1;

    protected Component() => Hooks = HookSet.Of(GetType());

    public SceneObject SceneObject { get; internal set; } = null!;

    public Transform Transform => SceneObject.Transform;

    public override string Name
    {
        get => SceneObject is null ? "" : SceneObject.Name;
        set => SceneObject.Name = value;
    }

    /// The component's own switch. It runs while this is set and its object is active.
    public bool Enabled
    {
        get => enabled;
        set
        {
            if (enabled == value)
                return;
            enabled = value;
            Refresh();
        }
    }

    public bool IsActiveAndEnabled => enabled && !IsDestroyed && SceneObject is { ActiveInTree: true };

    public T? Get<T>() where T : class => SceneObject.Get<T>();
    public T Add<T>() where T : Component => SceneObject.Add<T>();
    public T GetOrAdd<T>() where T : Component => SceneObject.GetOrAdd<T>();
    public T? GetInChildren<T>(bool inactive = false) where T : class => SceneObject.GetInChildren<T>(inactive);
    public T? GetInParents<T>(bool inactive = false) where T : class => SceneObject.GetInParents<T>(inactive);
    public List<T> GetAllInChildren<T>(bool inactive = false) where T : class => SceneObject.GetAllInChildren<T>(inactive);
    public void GetAllInChildren<T>(List<T> found, bool inactive = false) where T : class => SceneObject.GetAllInChildren(found, inactive);

    /// Once, when the object is first active, before anything else.
    protected virtual void OnCreate() { }

    protected virtual void OnEnable() { }

    /// Each frame after the step routines: clips, skeletons, particles.
    protected virtual void OnAnimate() { }

    protected virtual void OnDisable() { }

    /// Once, and only for a component whose creation hook has run.
    protected virtual void OnDestroy() { }

    /// On a fresh copy, after its authored fields were copied and before its creation hook.
    protected virtual void OnCloned(Component original) { }

    internal void CallCloned(Component original) => OnCloned(original);

    internal void CallAnimate() => OnAnimate();

    /// Brings the component to the state that its switch and its object ask for. Calling it again changes nothing.
    internal void Refresh()
    {
        if (IsDestroyed || SceneObject is null)
            return;
        if (!IsCreated && SceneObject.ActiveInTree)
        {
            IsCreated = true;
            if (Hooks.Has(Hook.Create))
                Guard.Run(this, static component => component.OnCreate());
        }
        // The creation hook may have switched the component or its object off again.
        var shouldRun = IsActiveAndEnabled && IsCreated;
        if (shouldRun == IsRunning)
            return;
        IsRunning = shouldRun;
        if (shouldRun)
        {
            Phases.Join(this);
            if (Hooks.Has(Hook.Enable))
                Guard.Run(this, static component => component.OnEnable());
        }
        else
        {
            Phases.Leave(this);
            if (Hooks.Has(Hook.Disable))
                Guard.Run(this, static component => component.OnDisable());
        }
    }

    internal virtual void StopWork() { }

    /// The hooks of a whole tree run before any part of it counts as destroyed.
    internal void CallDestroy()
    {
        StopWork();
        if (IsCreated && Hooks.Has(Hook.Destroy))
            Guard.Run(this, static component => component.OnDestroy());
    }

    internal void MarkDestroyed() => IsDestroyed = true;

    protected sealed override void Dispose()
    {
        // An object can't be without its transform.
        if (this is Transform)
        {
            SceneObject.DestroyNow();
            return;
        }
        if (ReferenceEquals(SceneObject, null))
        {
            IsDestroyed = true;
            return;
        }
        enabled = false;
        Refresh();
        CallDestroy();
        IsDestroyed = true;
        SceneObject.Remove(this);
    }
}
