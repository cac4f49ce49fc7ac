namespace Zorv.Engine;

/// A part of a scene object.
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

    /// The object's activity changed, or the component came to an active object.
    internal virtual void ActiveChanged()
    {
    }

    internal override void Remove()
    {
        if (IsDestroyed)
            return;
        IsDestroyed = true;
        Removed();
        SceneObject.Detach(this);
    }

    private protected virtual void Removed()
    {
    }
}

/// Copied when a tree is instanced, although not public.
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public class AuthoredAttribute : Attribute;
