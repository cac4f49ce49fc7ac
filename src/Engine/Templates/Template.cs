namespace Zorv.Engine;

/// A tree built once from a template's text. Nothing in it runs; make copies with `Create`.
public sealed class Template : Asset
{
    internal Template(SceneObject root, List<string> faults)
    {
        (Root, Faults) = (root, faults);
        Name = root.Name;
    }

    public SceneObject Root { get; }

    /// What the author should mend, each with its file and line. The tree works without it.
    public IReadOnlyList<string> Faults { get; }

    public SceneObject Create(Transform? parent = null)
    {
        var copy = SceneObject.Instantiate(Root, parent);
        copy.Name = Root.Name;
        return copy;
    }

    protected override void Release() => DestroyNow(Root);
}
