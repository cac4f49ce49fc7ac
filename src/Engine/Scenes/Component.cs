namespace Zorv.Engine;

/// <summary>A part of a scene object.</summary>
public abstract class Component : EngineObject
{
    public SceneObject SceneObject { get; internal set; } = null!;

    public Transform Transform => SceneObject.Transform;

    public override string Name
    {
        get => SceneObject is null ? GetType().Name : SceneObject.Name;
        set => SceneObject.Name = value;
    }

    public T? GetComponent<T>() where T : class => SceneObject.GetComponent<T>();

    public T AddComponent<T>() where T : Component, new() => SceneObject.AddComponent<T>();

    public T GetOrAddComponent<T>() where T : Component, new() => SceneObject.GetOrAddComponent<T>();

    public T? GetComponentInChildren<T>(bool includeInactive = false) where T : class =>
        SceneObject.GetComponentInChildren<T>(includeInactive);

    public List<T> GetComponentsInChildren<T>(bool includeInactive = false) where T : class =>
        SceneObject.GetComponentsInChildren<T>(includeInactive);

    public T? GetComponentInParent<T>() where T : class => SceneObject.GetComponentInParent<T>();

    /// <summary>On a fresh copy, once its authored fields are in place and before its creation hook.</summary>
    protected internal virtual void CopiedFrom(Component original)
    {
    }

    /// <summary>The object's activity changed, or the component came to an active object.</summary>
    internal virtual void ActiveChanged()
    {
    }

    /// <summary>The active object, or one above it, came under another parent or to another place among its siblings.</summary>
    internal virtual void ParentChanged()
    {
    }

    /// <summary>The hooks of the end. They run while nothing of the dying tree counts as destroyed yet.</summary>
    internal virtual void End()
    {
    }

    internal void MarkDestroyed() => IsDestroyed = true;

    internal override void Remove()
    {
        if (IsDestroyed || IsDying)
            return;
        // An object can't be without its transform.
        if (this is Transform)
        {
            SceneObject.Remove();
            return;
        }
        IsDying = true;
        End();
        IsDestroyed = true;
        SceneObject.Detach(this);
    }
}
