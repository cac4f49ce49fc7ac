namespace Zorv.Engine;

/// <summary>A tree built once from a template's text. Nothing in it runs; make copies with `Create`.</summary>
public sealed class Template : Asset, IRefersToAssets
{
    internal Template(SceneObject root, List<string> faults, List<AssetReference> assets)
    {
        Root = root;
        Faults = faults;
        Assets = assets;
        Name = root.Name;
    }

    public SceneObject Root { get; }

    /// <summary>What the author should mend, each with its file and line. The tree works without it.</summary>
    public IReadOnlyList<string> Faults { get; }

    /// <summary>What the tree needs from elsewhere.</summary>
    public IReadOnlyList<AssetReference> Assets { get; }

    IReadOnlyList<AssetReference> IRefersToAssets.References => Assets;

    public SceneObject Create(Transform? parent = null)
    {
        var copy = SceneObject.Instantiate(Root, parent);
        copy.Name = Root.Name;
        return copy;
    }

    protected override void Release() => DestroyNow(Root);
}
