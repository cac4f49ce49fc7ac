namespace Zorv.Engine;

/// A set of root objects that is loaded and unloaded together. New objects go to the active scene.
public sealed class Scene
{
    private static readonly List<Scene> loaded = [];

    private Scene(string name) => Name = name;

    /// The scene of the objects that survive loads.
    public static Scene Kept { get; private set; } = Create("Kept");

    public static Scene Active { get; set; } = Create("Main");

    public static IReadOnlyList<Scene> Loaded => loaded;

    public string Name { get; }

    public bool IsLoaded => loaded.Contains(this);

    public IEnumerable<SceneObject> Roots
    {
        get
        {
            for (var i = 0; i < RootTransforms.Count; i++)
                yield return RootTransforms[i].SceneObject;
        }
    }

    internal List<Transform> RootTransforms { get; } = [];

    /// Makes an empty scene beside the others.
    public static Scene Create(string name)
    {
        var scene = new Scene(name);
        loaded.Add(scene);
        return scene;
    }

    public static Scene? Find(string name) => loaded.Find(scene => scene.Name == name);

    /// Destroys the scene's objects at once. When it was the active one, the scene loaded last takes its place.
    public void Unload()
    {
        if (this == Kept)
            throw new InvalidOperationException("The scene of kept objects can't be unloaded");
        while (RootTransforms.Count > 0)
            RootTransforms[^1].SceneObject.DestroyNow();
        loaded.Remove(this);
        if (Active == this)
            Active = loaded.FindLast(scene => scene != Kept) ?? Create("Main");
    }

    internal void Add(SceneObject root)
    {
        if (root.RootScene == this)
            return;
        root.RootScene?.Remove(root);
        root.RootScene = this;
        RootTransforms.Add(root.Transform);
    }

    internal void Remove(SceneObject root)
    {
        RootTransforms.Remove(root.Transform);
        root.RootScene = null;
    }

    internal static void Reset()
    {
        foreach (var scene in loaded.ToArray())
            while (scene.RootTransforms.Count > 0)
                scene.RootTransforms[^1].SceneObject.DestroyNow();
        loaded.Clear();
        Kept = Create("Kept");
        Active = Create("Main");
    }
}
