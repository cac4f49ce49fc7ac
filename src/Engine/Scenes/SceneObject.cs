/*
 * Builds the tree that a scene consists of and carries activity, lookup and destruction through
 * it. Each object holds its components, while its transform holds the links to parent and
 * children, so walks over the tree go through transforms. `SetActive` leads to `RefreshActive`,
 * which marks the affected objects and then calls `ActiveChanged` on their components, where
 * behaviours run their hooks. `Remove` deactivates the tree, ends its components and marks them
 * destroyed last. A static table, shared by all objects, lists the active ones by tag.
 */
namespace Zorv.Engine;

/// <summary>A node of a scene: a name, a place, and components that do the work.</summary>
public sealed class SceneObject : EngineObject
{
    /// <summary>
    /// An object is listed while it is active and its tag isn't empty. `WithTag` returns the list
    /// itself, so a loop that retags or deactivates what it finds needs a copy.
    /// </summary>
    private static readonly Dictionary<string, List<SceneObject>> Tagged = [];

    private readonly List<Component> components = [];
    private string tag = "";
    private bool activeSelf = true;

    public SceneObject(string name = "") : this(name, Scenes.Active)
    {
    }

    public SceneObject(string name, Scene scene)
    {
        Name = name;
        Scene = scene;
        Transform = new Transform();
        Attach(Transform);
        scene.AddRoot(this);
        ActiveInHierarchy = !scene.IsTemplate;
    }

    /// <summary>Made below a parent, in its scene.</summary>
    public SceneObject(string name, Transform parent)
    {
        Name = name;
        Scene = parent.SceneObject.Scene;
        Transform = new Transform();
        Attach(Transform);
        Transform.SetParent(parent, keepWorld: false);
        ActiveInHierarchy = parent.SceneObject.ActiveInHierarchy;
    }

    public Transform Transform { get; }

    public Scene Scene { get; internal set; }

    public string Tag
    {
        get => tag;
        set
        {
            if (tag == value)
                return;
            // Comes first, while the field still holds the old tag, because `ListTag` picks the
            // list by it. Going from "A" to "B" on an active object removes it from the list of A,
            // then adds it to that of B.
            ListTag(false);
            tag = value;
            ListTag(ActiveInHierarchy);
        }
    }

    /// <summary>The active objects with a tag.</summary>
    public static IReadOnlyList<SceneObject> WithTag(string tag) =>
        Tagged.TryGetValue(tag, out var list) ? list : [];

    private void ListTag(bool listed)
    {
        if (tag == "")
            return;
        if (!listed)
            Tagged.GetValueOrDefault(tag)?.Remove(this);
        else if (Tagged.TryGetValue(tag, out var list))
            list.Add(this);
        else
            Tagged[tag] = [this];
    }

    public int Layer
    {
        get => layer;
        set
        {
            if (layer == value)
                return;
            layer = value;
            Renderer.Regroup();
        }
    }

    private int layer;

    /// <summary>Its own flag; see `ActiveInHierarchy` for what counts.</summary>
    public bool ActiveSelf => activeSelf;

    public bool ActiveInHierarchy { get; private set; }

    public IReadOnlyList<Component> Components => components;

    /// <summary>The same for loops that run in every picture.</summary>
    internal List<Component> Parts => components;

    public void SetActive(bool active)
    {
        if (activeSelf == active)
            return;
        activeSelf = active;
        RefreshActive();
    }

    /// <summary>Settles activity in the whole tree first, so that every hook sees the final state.</summary>
    internal void RefreshActive()
    {
        var parent = Transform.Parent;
        // With its own flag on under an inactive parent, an object gets true && true && false:
        // `SetActive(true)` then runs no hook until the parent is activated.
        var active = activeSelf && !Scene.IsTemplate && (parent is null || parent.SceneObject.ActiveInHierarchy);
        if (active == ActiveInHierarchy)
            return;
        var changed = Lent<Component>.Take();
        Mark(active, changed);
        // The list is a snapshot, so hooks may add or destroy components during the loop; one
        // destroyed by an earlier hook is skipped. A hook that switches another object takes a
        // different lent list, as this one is returned only afterwards.
        foreach (var component in changed)
            if (!component.IsDestroyed)
                component.ActiveChanged();
        Lent<Component>.Return(changed);
    }

    private void Mark(bool active, List<Component> changed)
    {
        ActiveInHierarchy = active;
        ListTag(active);
        changed.AddRange(components);
        for (var i = 0; i < Transform.ChildCount; i++)
        {
            var child = Transform.GetChild(i).SceneObject;
            // A child whose own flag is off is inactive before and after, with all below it, so
            // the walk stops there.
            if (child.activeSelf && child.ActiveInHierarchy != active)
                child.Mark(active, changed);
        }
    }

    public T AddComponent<T>() where T : Component, new() => (T)AddComponent(new T());

    public Component AddComponent(Type type) => AddComponent(Copier.Create(type));

    /// <summary>On an active object the creation and enable hooks run before this returns.</summary>
    public Component AddComponent(Component component)
    {
        Attach(component);
        // On an inactive object nothing is called now; `RefreshActive` reaches the component
        // through the list once the object is activated.
        if (ActiveInHierarchy)
            component.ActiveChanged();
        return component;
    }

    internal void Attach(Component component)
    {
        component.SceneObject = this;
        components.Add(component);
    }

    internal void Detach(Component component) => components.Remove(component);

    public T? GetComponent<T>() where T : class
    {
        foreach (var component in components)
            if (component is T found)
                return found;
        return null;
    }

    public T GetOrAddComponent<T>() where T : Component, new() => GetComponent<T>() ?? AddComponent<T>();

    public void GetComponents<T>(List<T> into) where T : class
    {
        foreach (var component in components)
            if (component is T found)
                into.Add(found);
    }

    public void SetLayerOfTree(int layer)
    {
        Layer = layer;
        for (var i = 0; i < Transform.ChildCount; i++)
            Transform.GetChild(i).SceneObject.SetLayerOfTree(layer);
    }

    /// <summary>The first in hierarchy order, itself included.</summary>
    public T? GetComponentInChildren<T>(bool includeInactive = false) where T : class
    {
        if (!includeInactive && !ActiveInHierarchy)
            return null;
        if (GetComponent<T>() is T own)
            return own;
        for (var i = 0; i < Transform.ChildCount; i++)
            if (Transform.GetChild(i).SceneObject.GetComponentInChildren<T>(includeInactive) is T found)
                return found;
        return null;
    }

    public void GetComponentsInChildren<T>(List<T> into, bool includeInactive = false) where T : class
    {
        if (!includeInactive && !ActiveInHierarchy)
            return;
        GetComponents(into);
        for (var i = 0; i < Transform.ChildCount; i++)
            Transform.GetChild(i).SceneObject.GetComponentsInChildren(into, includeInactive);
    }

    public List<T> GetComponentsInChildren<T>(bool includeInactive = false) where T : class
    {
        var found = new List<T>();
        GetComponentsInChildren(found, includeInactive);
        return found;
    }

    public T? GetComponentInParent<T>() where T : class
    {
        for (var at = Transform; at is not null; at = at.Parent)
            if (at.SceneObject.GetComponent<T>() is T found)
                return found;
        return null;
    }

    /// <summary>Calls the public operation of that name on every component that has one, as clips and buttons ask for.</summary>
    public bool Call(string operation, object? argument = null)
    {
        var called = false;
        // Runs by index because an operation may add components, which would make a `foreach`
        // throw; those added are called as well. `|=` makes the call even when `called` is already
        // true. An operation that threw has been logged and still counts as called.
        for (var i = 0; i < components.Count; i++)
            called |= Operations.Call(components[i], operation, argument);
        return called;
    }

    internal override void Remove()
    {
        if (IsDestroyed || IsDying)
            return;
        IsDying = true;
        // Done before the components are marked as dying, so disable hooks run while none of the
        // tree has ended; `End` later finds the behaviours no longer running.
        SetActive(false);
        var (all, left) = (new List<Component>(), Lent<Component>.Take());
        // The hooks of the end may put others below, which go as well.
        for (var round = 0; round < 3; round++)
        {
            // Each round walks the tree afresh and drops what earlier rounds have ended. If a
            // destroy hook in round one attaches a child, round two finds only the child's
            // components; with nothing new the loop stops.
            left.Clear();
            GetComponentsInChildren(left, includeInactive: true);
            left.RemoveAll(static component => component.IsDying);
            if (left.Count == 0)
                break;
            // Marked before the first hook: one that destroys others of the tree must not end them twice.
            foreach (var component in left)
                component.IsDying = component.SceneObject.IsDying = true;
            foreach (var component in left)
                component.End();
            all.AddRange(left);
        }
        Lent<Component>.Return(left);
        Transform.Detach();
        Scene.RemoveRoot(this);
        foreach (var component in all)
        {
            component.MarkDestroyed();
            // The transform leads to its node, so each object of the tree is marked through the
            // one transform it has.
            if (component is not Transform { SceneObject: var node })
                continue;
            node.IsDestroyed = true;
        }
    }

    /// <summary>
    /// A copy of the whole tree: constructors run, authored fields are copied, references inside the tree lead to the copy.
    /// </summary>
    public static SceneObject Instantiate(SceneObject source, Transform? parent = null) => Copier.Copy(source, parent);

    /// <summary>
    /// Finds the twin by position: copying attaches components in the source's order, with the
    /// transform first in both. A source at index 2 gives the copy's component at index 2.
    /// </summary>
    public static T Instantiate<T>(T source, Transform? parent = null) where T : Component =>
        (T)Copier.Copy(source.SceneObject, parent).components[source.SceneObject.components.IndexOf(source)];
}
