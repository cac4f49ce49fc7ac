/*
 * Copies a tree in two passes. CopyNodes first builds every object and component and records each
 * pair in a CloneMap; only then does Copy fill in the fields, through a copier that FieldCopier
 * compiles per type and that asks the map where references should point. Place then attaches the
 * finished copy to a parent or the active scene and refreshes it, while CloneDetached leaves that
 * last step out.
 */
using System.Collections.Concurrent;
using System.Linq.Expressions;
using System.Numerics;
using System.Reflection;

namespace Zorv.Engine;

/// Marks a private field that belongs to what an author sets, so that copies take it over. On a plain class it makes
/// every copy of a component own a copy of that object, too.
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Class | AttributeTargets.Struct)]
public class AuthoredAttribute : Attribute;

/// Copies of object trees, made from templates and from live trees alike. Constructors run; then public fields, properties
/// with a public setter and [Authored] fields are copied, and references inside the tree point into the copy.
/// Readonly fields, events and delegates stay as the constructor left them.
public static class Cloning
{
    private static readonly ConcurrentDictionary<Type, Func<Component>> factories = new();

    /// Below a parent the copy keeps its local placement; without one it goes to the active scene.
    public static SceneObject Clone(this SceneObject original, Transform? parent = null) => Place(Copy(original, out _), parent);

    public static SceneObject Clone(this SceneObject original, Vector3 position, Quaternion rotation, Transform? parent = null)
    {
        var copy = Copy(original, out _);
        // The arguments are in world space. With a parent turned 90 degrees around y and the same
        // turn asked for, the local rotation comes out as identity.
        copy.Transform.LocalPosition = parent == null ? position : parent.ToLocal(position);
        copy.Transform.LocalRotation = parent == null ? rotation : Quaternion.Inverse(parent.Rotation) * rotation;
        return Place(copy, parent);
    }

    /// Copies the component's whole object and answers with the copy's component.
    public static T Clone<T>(this T original, Transform? parent = null) where T : Component
    {
        var copy = Copy(original.SceneObject, out var map);
        var answer = map.Redirect(original)!;
        Place(copy, parent);
        return answer;
    }

    /// A copy that stands in no scene, for building templates from templates.
    public static SceneObject CloneDetached(this SceneObject original, Transform? parent = null)
    {
        var copy = Copy(original, out _);
        // Undoes the "(Clone)" suffix that Copy gave the root, so templates keep their names.
        copy.Name = original.Name;
        if (parent != null)
            copy.Transform.Attach(parent);
        return copy;
    }

    /// <summary>
    /// The constructor call is compiled once per type and then reused. An unfit type throws inside
    /// the factory, so nothing is cached and the next call throws again.
    /// </summary>
    internal static Component Create(Type type) => factories.GetOrAdd(type, static key =>
        key.IsAbstract || !key.IsSubclassOf(typeof(Component)) || key.GetConstructor([]) == null
            ? throw new ArgumentException($"{key.Name} is no component that can be added")
            : Expression.Lambda<Func<Component>>(Expression.New(key)).Compile())();

    private static SceneObject Copy(SceneObject original, out CloneMap map)
    {
        // The overloaded operator catches destroyed objects as well as null.
        if (original == null)
            throw new ArgumentException("A destroyed object can't be copied");
        map = new CloneMap();
        var copy = CopyNodes(original, map);
        copy.Name = original.Name + "(Clone)";
        // The map is complete by now, so a reference to a sibling or child further down already
        // finds its twin. OnCloned runs right after a component's own fields are copied;
        // components later in the list still hold their constructor values then.
        foreach (var (from, to) in map.Components)
        {
            FieldCopier.Of(from.GetType())(from, to, map);
            to.CallCloned(from);
        }
        return copy;
    }

    private static SceneObject CopyNodes(SceneObject original, CloneMap map)
    {
        var copy = SceneObject.Detached(original.Name);
        (copy.Layer, copy.Tag, copy.Active) = (original.Layer, original.Tag, original.Active);
        copy.Transform.CopyPlacement(original.Transform);
        map.Add(original, copy);
        map.Add(original.Transform, copy.Transform);
        foreach (var component in original.Components)
        {
            // The detached copy already has its own transform, which took over the placement
            // above.
            if (component is Transform)
                continue;
            var twin = Create(component.GetType());
            copy.Attach(twin);
            // Has to be set here, because the field copier stops below Component and never sees
            // its private switch.
            twin.Enabled = component.Enabled;
            map.Add(component, twin);
            map.Components.Add((component, twin));
        }
        foreach (var child in original.Transform)
            CopyNodes(child.SceneObject, map).Transform.Attach(copy.Transform);
        return copy;
    }

    private static SceneObject Place(SceneObject copy, Transform? parent)
    {
        // A destroyed parent compares equal to null, so the copy then goes to the active scene.
        if (parent != null)
            copy.Transform.Attach(parent);
        else
            Scene.Active.Add(copy);
        copy.RefreshTree();
        return copy;
    }
}

/// Which object of a copy stands for which of the original.
internal sealed class CloneMap
{
    /// <summary>
    /// Keys compare by reference and hash by Id, so destroyed objects stay distinct here too.
    /// </summary>
    private readonly Dictionary<EngineObject, EngineObject> twins = [];

    public List<(Component From, Component To)> Components { get; } = [];

    public void Add(EngineObject original, EngineObject copy) => twins.Add(original, copy);

    /// <summary>
    /// Whatever has no twin comes back unchanged: null, an asset, or an object outside the copied
    /// tree, which original and copy then share.
    /// </summary>
    public T? Redirect<T>(T? value) where T : class => value is EngineObject key && twins.TryGetValue(key, out var twin) ? (T)(object)twin : value;

    /// <summary>
    /// The copy gets an array of its own, so replacing an element in one leaves the other alone.
    /// </summary>
    public T[]? Array<T>(T[]? values)
    {
        if (values == null)
            return null;
        var copy = new T[values.Length];
        for (var i = 0; i < copy.Length; i++)
            copy[i] = Element(values[i]);
        return copy;
    }

    public List<T>? List<T>(List<T>? values)
    {
        if (values == null)
            return null;
        var copy = new List<T>(values.Count);
        foreach (var value in values)
            copy.Add(Element(value));
        return copy;
    }

    /// A plain object marked [Authored]: copied field by field, references redirected.
    public T Plain<T>(T value) => value == null ? value : (T)FieldCopier.CopyPlain(value, this);

    /// <summary>
    /// Decides by the runtime type of each element, unlike FieldCopier.Value, which goes by the
    /// declared type. Nested arrays and lists fall through to the last case and stay shared.
    /// </summary>
    private T Element<T>(T value) => value switch
    {
        EngineObject item => (T)(object)Redirect(item)!,
        null => value,
        _ when FieldCopier.IsPlain(value.GetType()) => Plain(value),
        _ => value,
    };
}

/// Copies the authored fields of one type; compiled at its first use.
internal static class FieldCopier
{
    private const BindingFlags Own = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    private static readonly ConcurrentDictionary<Type, Action<object, object, CloneMap>> copiers = new();
    private static readonly MethodInfo cloneMethod = typeof(object).GetMethod("MemberwiseClone", BindingFlags.Instance | BindingFlags.NonPublic)!;

    public static Action<Component, Component, CloneMap> Of(Type type) => copiers.GetOrAdd(type, Compile);

    /// <summary>
    /// The mark isn't inherited: a class derived from a marked one needs its own.
    /// </summary>
    public static bool IsPlain(Type type) => !type.IsSubclassOf(typeof(EngineObject)) && type.IsDefined(typeof(AuthoredAttribute), false);

    public static object CopyPlain(object value, CloneMap map)
    {
        // No constructor runs. The shallow clone takes over all fields, readonly ones and
        // delegates included; the compiled copier then overwrites the authored ones with
        // redirected values. Plain objects aren't entered in the map, so one held by two fields
        // becomes two copies.
        var copy = cloneMethod.Invoke(value, null)!;
        copiers.GetOrAdd(value.GetType(), Compile)(value, copy, map);
        return copy;
    }

    /// The fields that an author sets, base classes first.
    public static IEnumerable<FieldInfo> AuthoredFields(Type type)
    {
        var levels = new Stack<Type>();
        // Goes up level by level because reflection on a derived type doesn't return private
        // fields of its bases. Stopping at Component and Behaviour keeps run state such as slots
        // and routines out of the copy.
        for (var level = type; level != null && level != typeof(Component) && level != typeof(Behaviour) && level != typeof(object); level = level.BaseType)
            levels.Push(level);
        return levels.SelectMany(level => level.GetFields(Own)).Where(field =>
            !field.IsInitOnly && !typeof(Delegate).IsAssignableFrom(field.FieldType)
            && (field.IsPublic || field.IsDefined(typeof(AuthoredAttribute)) || IsOfOpenProperty(field)));
    }

    /// <summary>
    /// Recognises auto-properties by their backing field: "&lt;Speed&gt;k__BackingField" yields
    /// "Speed", whose getter and setter must both be public. The copier writes the field directly,
    /// so no setter runs. A property with a hand-written body is copied only if the field behind it
    /// qualifies by itself.
    /// </summary>
    private static bool IsOfOpenProperty(FieldInfo field) =>
        field.Name.StartsWith('<') && field.Name.EndsWith(">k__BackingField", StringComparison.Ordinal)
        && field.DeclaringType!.GetProperty(field.Name[1..field.Name.IndexOf('>')], Own) is { GetMethod.IsPublic: true, SetMethod.IsPublic: true };

    private static Action<object, object, CloneMap> Compile(Type type)
    {
        var from = Expression.Parameter(typeof(object));
        var to = Expression.Parameter(typeof(object));
        var map = Expression.Parameter(typeof(CloneMap));
        // Unbox refers to the struct inside its box, so the assignments reach the copy itself and
        // not a temporary value.
        var source = type.IsValueType ? Expression.Unbox(from, type) : Expression.Convert(from, type);
        var target = type.IsValueType ? Expression.Unbox(to, type) : Expression.Convert(to, type);
        var steps = AuthoredFields(type).Select(field =>
            (Expression)Expression.Assign(Expression.Field(target, field), Value(Expression.Field(source, field), field.FieldType, map))).ToList();
        // Makes the block void, also for a type without authored fields.
        steps.Add(Expression.Empty());
        return Expression.Lambda<Action<object, object, CloneMap>>(Expression.Block(steps), from, to, map).Compile();
    }

    /// <summary>
    /// Chosen once, from the declared type. A marked plain object in a field declared as object or
    /// an interface is only redirected, so it stays shared, as do dictionaries and arrays of higher
    /// rank.
    /// </summary>
    private static Expression Value(Expression value, Type type, Expression map)
    {
        if (type.IsArray && type.GetArrayRank() == 1)
            return Expression.Call(map, nameof(CloneMap.Array), [type.GetElementType()!], value);
        if (type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>))
            return Expression.Call(map, nameof(CloneMap.List), type.GetGenericArguments(), value);
        if (type.IsSubclassOf(typeof(EngineObject)) || type == typeof(EngineObject) || type.IsInterface || type == typeof(object))
            return Expression.Call(map, nameof(CloneMap.Redirect), [type], value);
        return IsPlain(type) ? Expression.Call(map, nameof(CloneMap.Plain), [type], value) : value;
    }
}
