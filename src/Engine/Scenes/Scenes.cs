namespace Zorv.Engine;

public sealed class Scene(string name, bool isTemplate = false)
{
    private readonly List<SceneObject> roots = [];

    public string Name { get; } = name;

    /// <summary>Objects of a template scene never run.</summary>
    public bool IsTemplate { get; } = isTemplate;

    public bool IsLoaded { get; internal set; }

    public IReadOnlyList<SceneObject> Roots => roots;

    /// <summary>Templates live as long as somebody refers to them.</summary>
    internal void AddRoot(SceneObject obj)
    {
        if (!IsTemplate)
            roots.Add(obj);
    }

    internal void RemoveRoot(SceneObject obj) => roots.Remove(obj);

    internal int IndexOf(SceneObject obj) => roots.IndexOf(obj);

    internal void MoveRoot(SceneObject obj, int index)
    {
        roots.Remove(obj);
        roots.Insert(Math.Clamp(index, 0, roots.Count), obj);
    }
}

public enum SceneMode
{
    Single,
    Additive,
}

/// <summary>The loaded scenes. One is active and receives new objects; what is kept survives every load.</summary>
public static class Scenes
{
    private static readonly Dictionary<string, Action> Builders = new(StringComparer.OrdinalIgnoreCase);
    private static readonly List<Scene> Loaded = [];

    /// <summary>Holds what survives scene loads.</summary>
    public static Scene Kept { get; private set; } = new("Kept") { IsLoaded = true };

    public static Scene Templates { get; private set; } = new("Templates", isTemplate: true);

    public static Scene Active { get; private set; } = Add(new Scene("Start"));

    /// <summary>
    /// Another scene is the active one. When it was just loaded, its light is set already, but none of its objects is there yet.
    /// </summary>
    public static event Action<Scene, Scene>? ActiveChanged;

    public static IReadOnlyList<Scene> All => Loaded;

    /// <summary>The scene's objects are made by `build` each time it is loaded.</summary>
    public static void Register(string name, Action build) => Builders[name] = build;

    public static bool IsKnown(string name) => Builders.ContainsKey(name);

    public static Scene Load(string name, SceneMode mode = SceneMode.Single) =>
        Load(name, Builders.GetValueOrDefault(name) ?? throw new ArgumentException($"There is no scene '{name}'.", nameof(name)), mode);

    /// <summary>Opens a scene whose objects `build` makes.</summary>
    public static Scene Load(string name, Action build, SceneMode mode)
    {
        if (mode == SceneMode.Single)
        {
            while (Loaded.Count > 0)
                Unload(Loaded[^1]);
            Lighting.Reset();
        }
        var scene = Add(new Scene(name));
        var before = Active;
        if (mode == SceneMode.Single)
            SetActive(scene);
        else
            Active = scene;
        try
        {
            build();
        }
        finally
        {
            if (mode == SceneMode.Additive)
                Active = before;
        }
        return scene;
    }

    public static void SetActive(Scene scene)
    {
        var before = Active;
        Active = scene;
        if (before != scene)
            ActiveChanged?.Invoke(before, scene);
    }

    public static void Unload(Scene scene)
    {
        // Those that go may leave new ones behind, which belong to the scene as well.
        for (var round = 0; round < 3 && scene.Roots.Count > 0; round++)
            foreach (var root in scene.Roots.ToArray())
                EngineObject.DestroyNow(root);
        scene.IsLoaded = false;
        Loaded.Remove(scene);
        // New objects must always have somewhere to go.
        if (Active == scene && Loaded.Count > 0)
            SetActive(Loaded[^1]);
    }

    /// <summary>The object survives every load, with all that hangs below it.</summary>
    public static void Keep(SceneObject obj) => Move(obj, Kept);

    /// <summary>Makes the object a root of another scene.</summary>
    public static void Move(SceneObject obj, Scene scene)
    {
        obj.Transform.SetParent(null);
        obj.Scene.RemoveRoot(obj);
        obj.Transform.MoveToScene(scene);
        scene.AddRoot(obj);
        obj.RefreshActive();
    }

    private static Scene Add(Scene scene)
    {
        scene.IsLoaded = true;
        Loaded.Add(scene);
        return scene;
    }

    /// <summary>The first active object of that name, in hierarchy order.</summary>
    public static SceneObject? Find(string name)
    {
        foreach (var scene in Everywhere())
            foreach (var root in scene.Roots)
                if (Below(root) is SceneObject found)
                    return found;
        return null;

        SceneObject? Below(SceneObject obj)
        {
            if (!obj.ActiveInHierarchy || obj.Name == name)
                return obj.ActiveInHierarchy ? obj : null;
            for (var i = 0; i < obj.Transform.ChildCount; i++)
                if (Below(obj.Transform.GetChild(i).SceneObject) is SceneObject found)
                    return found;
            return null;
        }
    }

    public static T? Find<T>(bool includeInactive = false) where T : class
    {
        foreach (var scene in Everywhere())
            foreach (var root in scene.Roots)
                if (root.GetComponentInChildren<T>(includeInactive) is T found)
                    return found;
        return null;
    }

    public static List<T> FindAll<T>(bool includeInactive = false) where T : class
    {
        var found = new List<T>();
        foreach (var scene in Everywhere())
            foreach (var root in scene.Roots)
                root.GetComponentsInChildren(found, includeInactive);
        return found;
    }

    private static IEnumerable<Scene> Everywhere() => Loaded.Append(Kept);

    internal static void Reset()
    {
        while (Loaded.Count > 0)
            Unload(Loaded[^1]);
        Unload(Kept);
        Kept = new Scene("Kept") { IsLoaded = true };
        Templates = new Scene("Templates", isTemplate: true);
        Active = Add(new Scene("Start"));
    }
}
