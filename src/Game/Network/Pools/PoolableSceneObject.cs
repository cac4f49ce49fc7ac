/*
 * Wraps one copy of a template so that it can be used again and again instead of being destroyed.
 * TemplatePool drives it: Create makes the copy, Spawn and Despawn alternate for as long as it is
 * reused, and Release ends it. The life cycle chosen at creation decides whether the copy is kept
 * across scenes and where it rests. After Release go is null, and Spawn and Despawn then do
 * nothing.
 */
using System.Numerics;

namespace Zorv.Network;

public enum SceneObjectLifecycle
{
    None = 0,

    /// <summary>Survives scene changes, and rests below the registry.</summary>
    Game = 1,

    /// <summary>Ends with its scene.</summary>
    Scene = 2,
}

/// <summary>A component that is told when its object is handed out and handed back.</summary>
public interface IPoolableComponent
{
    public void Spawned();

    public void Despawned();
}

/// <summary>
/// Empty bodies let a component override only the half it needs; HttpGameSession overrides both to
/// clear itself.
/// </summary>
public abstract class PoolableComponent : Behaviour, IPoolableComponent
{
    public virtual void Spawned()
    {
    }

    public virtual void Despawned()
    {
    }
}

public sealed class PoolableSceneObject
{
    private PoolableSceneObject(SceneObject go, SceneObjectLifecycle lifeCycle) => (this.go, this.lifeCycle) = (go, lifeCycle);

    /// <summary>Null after its release.</summary>
    public SceneObject? go { get; private set; }

    public SceneObjectLifecycle lifeCycle { get; }

    public static PoolableSceneObject Create(SceneObject template, SceneObjectLifecycle lifeCycle)
    {
        var copy = SceneObject.Instantiate(template);
        if (lifeCycle == SceneObjectLifecycle.Game)
            Scenes.Keep(copy);
        return new PoolableSceneObject(copy, lifeCycle);
    }

    public void Spawn(SceneObject template, Vector3 position, Quaternion rotation, Vector3 scale)
    {
        if (go == null)
            return;
        // With no parent, the local values set below are also the world values.
        go.Transform.SetParent(null);
        foreach (var part in Parts(go))
            part.Spawned();
        go.Transform.LocalScale = scale;
        go.Transform.LocalPosition = position;
        go.Transform.LocalRotation = rotation;
        // Only direct children get the template's pose back, paired by index up to the smaller
        // count: with three in the template and two left here, two are reset.
        for (var i = 0; i < Math.Min(template.Transform.ChildCount, go.Transform.ChildCount); i++)
        {
            var (from, to) = (template.Transform.GetChild(i), go.Transform.GetChild(i));
            to.LocalScale = from.LocalScale;
            to.LocalPosition = from.LocalPosition;
            to.LocalRotation = from.LocalRotation;
        }
    }

    public void Despawn()
    {
        if (go == null)
            return;
        // The components are told before the move, while the object still has its parent.
        foreach (var part in Parts(go))
            part.Despawned();
        go.Transform.SetParent(lifeCycle == SceneObjectLifecycle.Game ? TemplatePoolingSingletonComponent.Instance.ObjectPoolRoot : null);
    }

    public void Release()
    {
        if (go != null)
        {
            go.SetActive(false);
            go.Transform.SetParent(null);
            EngineObject.Destroy(go);
        }
        // The null is the mark by which TemplatePool drops this item from its lists.
        go = null;
    }

    private static List<IPoolableComponent> Parts(SceneObject owner)
    {
        List<IPoolableComponent> parts = [];
        owner.GetComponents(parts);
        return parts;
    }
}
