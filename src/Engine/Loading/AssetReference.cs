namespace Zorv.Engine;

/// <summary>A field, read from a file, that holds loaded assets.</summary>
public sealed record AssetReference(object Owner, Type Type, IReadOnlyList<string> Addresses, Action<object> Assign)
{
    /// <summary>Sets the field once all its assets are there; what is missing stays out.</summary>
    internal void Fill(IReadOnlyList<LoadOperation> loads)
    {
        var wanted = TemplateValues.ElementOf(Type) ?? Type;
        var found = new List<object>(loads.Count);
        foreach (var load in loads)
        {
            if (load.As(wanted) is object asset)
                found.Add(asset);
            else if (load.Status == LoadStatus.Succeeded)
                Log.Warning($"'{load.Address}' is no {wanted.Name}, as {Owner.GetType().Name} wants it.");
        }
        if (wanted != Type)
            Assign(TemplateValues.Collect(Type, wanted, found));
        else if (found.Count > 0)
            Assign(found[0]);
    }
}
