namespace Zorv.Engine;

/// <summary>A tree built once from a template's text. Nothing in it runs; make copies with `Create`.</summary>
public sealed class Template : Asset
{
    internal Template(SceneObject root, List<string> faults, List<AssetReference> assets)
    {
        (Root, Faults, Assets) = (root, faults, assets);
        Name = root.Name;
    }

    public SceneObject Root { get; }

    /// <summary>What the author should mend, each with its file and line. The tree works without it.</summary>
    public IReadOnlyList<string> Faults { get; }

    /// <summary>What the tree needs from elsewhere.</summary>
    public IReadOnlyList<AssetReference> Assets { get; }

    public SceneObject Create(Transform? parent = null)
    {
        var copy = SceneObject.Instantiate(Root, parent);
        copy.Name = Root.Name;
        return copy;
    }

    protected override void Release() => DestroyNow(Root);
}

/// <summary>A field in a template that holds loaded assets.</summary>
public sealed record AssetReference(object Owner, Type Type, IReadOnlyList<string> Addresses, Action<object> Assign)
{
    /// <summary>Sets the field once all its assets are there; what is missing stays out.</summary>
    internal void Fill(IReadOnlyList<LoadOperation> loads)
    {
        var wanted = TemplateValues.ElementOf(Type) ?? Type;
        var found = loads.Select(load => load.As(wanted)).OfType<object>().ToArray();
        if (wanted != Type)
            Assign(TemplateValues.Collect(Type, wanted, found));
        else if (found.Length > 0)
            Assign(found[0]);
    }
}
