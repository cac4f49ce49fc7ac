namespace Zorv.Core;

/// <summary>Ready-made copies of one template, handed out and taken back instead of being made and destroyed each time.</summary>
public class ComponentPool<T> where T : Component
{
    private readonly Queue<T> pool = [];
    private T? t;
    private SceneObject? parent;
    private bool defaultActivate;

    /// <summary>Copies that wait.</summary>
    public int Count => pool.Count;

    /// <summary>Loads the template first. Without one nothing is made, and the callback stays out.</summary>
    public virtual void Initialize(string path, int count, SceneObject parent, Action? callback) =>
        ResourceService.LoadAsync<T>(path, template =>
        {
            if (template == null)
                return;
            Initialize(template, count, parent);
            callback?.Invoke();
        });

    public void Initialize(T t, int count, SceneObject parent)
    {
        this.t = t;
        this.parent = parent;
        defaultActivate = t.SceneObject.ActiveSelf;
        for (var i = 0; i < count; i++)
            AddObject();
    }

    public virtual void AddObject()
    {
        if (t == null || parent == null)
            return;
        // Copies are made asleep and wake up when they are handed out.
        if (defaultActivate)
            t.SceneObject.SetActive(false);
        var copy = SceneObject.Instantiate(t, parent.Transform);
        copy.SceneObject.Name = copy.SceneObject.Name.Replace("(Clone)", "");
        AddObject(copy);
    }

    /// <summary>Also gives a copy back.</summary>
    public virtual void AddObject(T? poolObject)
    {
        if (parent == null || poolObject == null)
            return;
        poolObject.Transform.SetParent(parent.Transform);
        SetActive(poolObject, false);
        pool.Enqueue(poolObject);
    }

    public virtual void SetActive(T poolObject, bool active) => poolObject.SceneObject.SetActive(active);

    public T? GetObject()
    {
        if (pool.Count == 0)
            AddObject();
        while (pool.TryDequeue(out var copy))
        {
            // One that was destroyed while it waited is dropped.
            if (copy == null)
            {
                if (pool.Count == 0)
                    AddObject();
                continue;
            }
            if (defaultActivate)
                copy.SceneObject.SetActive(true);
            return copy;
        }
        return null;
    }

    /// <summary>Copies that are out are left alone.</summary>
    public void Clear(int left)
    {
        while (pool.Count > left)
            if (pool.Dequeue() is var copy && copy != null)
                EngineObject.Destroy(copy.SceneObject);
    }

    /// <summary>The holder is empty at once, and copies that are out go as well.</summary>
    public void ForceDestroyChilds()
    {
        if (parent == null)
            return;
        // Destruction comes late in the frame: none that waits may be handed out before.
        pool.Clear();
        while (parent.Transform.ChildCount > 0)
        {
            var child = parent.Transform.GetChild(0);
            child.SetParent(null);
            EngineObject.Destroy(child.SceneObject);
        }
    }
}

/// <summary>Its template comes with the application, so the pool is ready when the call returns.</summary>
public class SyncComponentPool<T> : ComponentPool<T> where T : Component
{
    public override void Initialize(string path, int count, SceneObject parent, Action? callback)
    {
        if (ResourceService.Load<T>(path) is not T template || template == null)
            return;
        Initialize(template, count, parent);
        callback?.Invoke();
    }
}
