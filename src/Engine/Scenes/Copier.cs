using System.Collections.Concurrent;

namespace Zorv.Engine;

/// <summary>
/// Marks what an author sets and copies take over, besides public fields and automatic properties: private fields, and
/// properties with code of their own, which are then copied through that code. On a plain class it makes every copy of a
/// component own a copy of that object, too.
/// </summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property | AttributeTargets.Class | AttributeTargets.Struct)]
public class AuthoredAttribute : Attribute;

/// <summary>
/// Copies a tree of scene objects. Constructors run; then public fields, automatic properties with a public setter and what
/// bears `Authored` are copied. Readonly fields and delegates stay as the constructor left them.
/// </summary>
internal static class Copier
{
    private static readonly ConcurrentDictionary<Type, bool> Addable = [];

    public static SceneObject Copy(SceneObject source, Transform? parent)
    {
        if (source == null)
            throw new ArgumentException("A destroyed object can't be copied.", nameof(source));
        var copies = new Copies();
        // Built where nothing runs, so that every hook finds the whole tree in place.
        var copy = CopyNode(source, null, copies);
        foreach (var (from, to) in copies.Components)
        {
            AuthoredFields.Copy(from, to, copies);
            to.CopiedFrom(from);
        }
        copy.Name = source.Name + "(Clone)";
        if (parent is not null)
            copy.Transform.SetParent(parent, keepWorld: false);
        else
            Scenes.Move(copy, Scenes.Active);
        return copy;
    }

    public static Component Create(Type type) =>
        Addable.GetOrAdd(type, static key =>
            !key.IsAbstract && key.IsSubclassOf(typeof(Component)) && key.GetConstructor(Type.EmptyTypes) != null)
            ? (Component)Activator.CreateInstance(type)! : throw new ArgumentException($"{type.Name} is no component that can be added.");

    private static SceneObject CopyNode(SceneObject source, Transform? parent, Copies copies)
    {
        var copy = parent is null ? new SceneObject(source.Name, Scenes.Templates) : new SceneObject(source.Name, parent);
        copy.Tag = source.Tag;
        copy.Layer = source.Layer;
        copy.SetActive(source.ActiveSelf);
        copy.Transform.CopyFrom(source.Transform);
        copies.Add(source, copy);
        copies.Add(source.Transform, copy.Transform);
        foreach (var component in source.Components)
        {
            if (component is Transform)
                continue;
            var twin = Create(component.GetType());
            copy.Attach(twin);
            if (component is Behaviour { Enabled: false })
                ((Behaviour)twin).Enabled = false;
            copies.Add(component, twin);
            copies.Components.Add((component, twin));
        }
        for (var i = 0; i < source.Transform.ChildCount; i++)
            CopyNode(source.Transform.GetChild(i).SceneObject, copy.Transform, copies);
        return copy;
    }
}

/// <summary>Which object of a copied tree stands for which of the original. The compiled copiers call its operations.</summary>
internal sealed class Copies
{
    private readonly Dictionary<EngineObject, EngineObject> twins = new(ReferenceEqualityComparer.Instance);

    public List<(Component From, Component To)> Components { get; } = [];

    public void Add(EngineObject original, EngineObject copy) => twins.Add(original, copy);

    public T? Redirect<T>(T? value) where T : class =>
        value is EngineObject key && twins.TryGetValue(key, out var twin) ? (T)(object)twin : value;

    public object? RedirectAny(object? value) => Redirect(value);

    public T[]? Array<T>(T[]? values) => values is null ? null : System.Array.ConvertAll(values, Element);

    public List<T>? List<T>(List<T>? values) => values?.ConvertAll(Element);

    /// <summary>A plain object marked `Authored`: copied field by field.</summary>
    public T Plain<T>(T value) => value is null ? value : (T)AuthoredFields.CopyPlain(value, this);

    private T Element<T>(T value) => value switch
    {
        null => value,
        EngineObject item => (T)(object)Redirect(item)!,
        _ when AuthoredFields.IsPlain(value.GetType()) => Plain(value),
        _ => value,
    };
}
