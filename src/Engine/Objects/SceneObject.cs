using System.Diagnostics.CodeAnalysis;

namespace Zorv.Engine;

/// A node of a scene: a name, a tag, a layer, a switch, a transform and components.
/// A tree that belongs to no scene is a template: its hooks never run until it is cloned.
public sealed class SceneObject : EngineObject
{
    private static readonly Dictionary<string, List<SceneObject>> tagged = [];

    private readonly List<Component> components = [];
    private string tag = "";
    private bool active = true;

    /// Creates the object in the active scene, or below a parent.
    public SceneObject(string name = "SceneObject", Transform? parent = null) : this(name, parent, parent == null ? Scene.Active : null) { }

    private SceneObject(string name, Transform? parent, Scene? scene)
    {
        Name = name;
        Transform = new Transform { SceneObject = this };
        components.Add(Transform);
        if (parent != null)
            Transform.Attach(parent);
        else
            scene?.Add(this);
        ActiveInTree = parent != null ? parent.SceneObject.ActiveInTree : scene != null;
        Transform.Refresh();
    }

    /// The root of a template: it stands in no scene.
    public static SceneObject Detached(string name) => new(name, null, (Scene?)null);

    public Transform Transform { get; }

    public int Layer { get; set; }

    public string Tag
    {
        get => tag;
        set
        {
            if (tag == value)
                return;
            if (tagged.TryGetValue(tag, out var old))
                old.Remove(this);
            tag = value;
            if (value != "" && !IsDestroyed)
                (tagged.TryGetValue(value, out var list) ? list : tagged[value] = []).Add(this);
        }
    }

    /// The scene of the object's root; none for a template.
    public Scene? Scene => Transform.Root.SceneObject.RootScene;

    internal Scene? RootScene { get; set; }

    /// The object's own switch. It is active only when its parents are, too.
    public bool Active
    {
        get => active;
        set
        {
            if (active == value || IsDestroyed)
                return;
            active = value;
            RefreshTree();
        }
    }

    public bool ActiveInTree { get; private set; }

    public IReadOnlyList<Component> Components => components;

    public T Add<T>() where T : Component => (T)Add(typeof(T));

    public Component Add(Type type)
    {
        var component = Cloning.Create(type);
        Attach(component);
        component.Refresh();
        return component;
    }

    public T GetOrAdd<T>() where T : Component => Get<T>() ?? Add<T>();

    public T? Get<T>() where T : class
    {
        foreach (var component in components)
            if (component is T wanted)
                return wanted;
        return null;
    }

    public Component? Get(Type type)
    {
        foreach (var component in components)
            if (type.IsInstanceOfType(component))
                return component;
        return null;
    }

    public bool TryGet<T>([NotNullWhen(true)] out T? component) where T : class => (component = Get<T>()) is not null;

    public List<T> GetAll<T>() where T : class => [.. components.OfType<T>()];

    public T? GetInParents<T>(bool inactive = false) where T : class
    {
        for (var node = Transform; node is not null; node = node.Parent)
            if ((inactive || node.SceneObject.ActiveInTree) && node.SceneObject.Get<T>() is { } found)
                return found;
        return null;
    }

    /// The first in hierarchy order, beginning with this object itself.
    public T? GetInChildren<T>(bool inactive = false) where T : class
    {
        if (!inactive && !ActiveInTree)
            return null;
        if (Get<T>() is { } own)
            return own;
        for (var i = 0; i < Transform.Count; i++)
            if (Transform[i].SceneObject.GetInChildren<T>(inactive) is { } found)
                return found;
        return null;
    }

    public List<T> GetAllInChildren<T>(bool inactive = false) where T : class
    {
        var found = new List<T>();
        GetAllInChildren(found, inactive);
        return found;
    }

    /// Adds to the caller's list, in hierarchy order, beginning with this object itself.
    public void GetAllInChildren<T>(List<T> found, bool inactive = false) where T : class
    {
        if (!inactive && !ActiveInTree)
            return;
        foreach (var component in components)
            if (component is T wanted)
                found.Add(wanted);
        for (var i = 0; i < Transform.Count; i++)
            Transform[i].SceneObject.GetAllInChildren(found, inactive);
    }

    /// The first active object of that name in the loaded scenes.
    public static SceneObject? Find(string name)
    {
        foreach (var scene in Scene.Loaded)
            foreach (var root in scene.Roots)
                if (FindBelow(root, name) is { } found)
                    return found;
        return null;

        static SceneObject? FindBelow(SceneObject node, string name)
        {
            if (!node.ActiveInTree)
                return null;
            if (node.Name == name)
                return node;
            for (var i = 0; i < node.Transform.Count; i++)
                if (FindBelow(node.Transform[i].SceneObject, name) is { } found)
                    return found;
            return null;
        }
    }

    /// The first component of that type in the loaded scenes, in hierarchy order.
    public static T? FindFirst<T>(bool inactive = false) where T : class
    {
        foreach (var scene in Scene.Loaded)
            foreach (var root in scene.Roots)
                if (root.GetInChildren<T>(inactive) is { } found)
                    return found;
        return null;
    }

    /// Every component of that type in the loaded scenes, in hierarchy order.
    public static List<T> FindAll<T>(bool inactive = false) where T : class
    {
        var found = new List<T>();
        foreach (var scene in Scene.Loaded)
            foreach (var root in scene.Roots)
                root.GetAllInChildren(found, inactive);
        return found;
    }

    /// The active objects with a tag.
    public static IEnumerable<SceneObject> Tagged(string tag) =>
        tagged.TryGetValue(tag, out var list) ? list.Where(item => item.ActiveInTree) : [];

    /// Keeps the object's whole tree when its scene is unloaded.
    public void SurviveLoads() => Scene.Kept.Add(Transform.Root.SceneObject);

    /// Sets the layer of the object and of everything below it.
    public void SetLayerOfTree(int layer)
    {
        Layer = layer;
        for (var i = 0; i < Transform.Count; i++)
            Transform[i].SceneObject.SetLayerOfTree(layer);
    }

    internal void Attach(Component component)
    {
        component.SceneObject = this;
        components.Add(component);
    }

    internal void Remove(Component component) => components.Remove(component);

    /// Settles activity in the whole tree first, then calls the hooks, so that every hook sees the final state.
    internal void RefreshTree()
    {
        var parent = Transform.Parent;
        var now = active && (parent is not null ? parent.SceneObject.ActiveInTree : RootScene != null);
        if (now == ActiveInTree)
            return;
        var changed = Lists<Component>.Rent();
        Mark(now, changed);
        foreach (var component in changed)
        {
            component.Refresh();
            if (!component.SceneObject.ActiveInTree)
                component.StopWork();
        }
        Lists<Component>.Return(changed);
    }

    private void Mark(bool now, List<Component> changed)
    {
        ActiveInTree = now;
        changed.AddRange(components);
        for (var i = 0; i < Transform.Count; i++)
        {
            var child = Transform[i].SceneObject;
            if (child.active && child.ActiveInTree != now)
                child.Mark(now, changed);
        }
    }

    protected override void Dispose()
    {
        Active = false;
        var all = new List<Component>();
        GetAllInChildren(all, true);
        foreach (var component in all)
            component.CallDestroy();
        Transform.Detach();
        foreach (var component in all)
        {
            component.MarkDestroyed();
            if (component is Transform { SceneObject: var node })
            {
                node.Tag = "";
                node.IsDestroyed = true;
            }
        }
    }

    internal static void Reset() => tagged.Clear();
}
