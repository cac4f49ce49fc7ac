using System.Collections.Concurrent;
using System.Globalization;
using System.Reflection;

namespace Zorv.Engine;

/// <summary>
/// A field that the template fills: with the nearest node below its owner that has the field's name and a component of its type.
/// Arrays and lists take the nodes `name[0]`, `name[1]` and so on, or all nodes `name[]` in order.
/// </summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class BindAttribute : AuthoredAttribute
{
    /// <summary>May stay empty.</summary>
    public bool Optional { get; set; }
}

/// <summary>Fills the `Bind` fields of every component in a tree.</summary>
internal static class Binding
{
    private static readonly ConcurrentDictionary<Type, Field[]> Known = [];

    private sealed record Field(string Name, FieldInfo Info, Type Wanted, bool IsMany, bool IsOptional);

    /// <summary>`names` holds the nodes that are bound under another name than their own; `faults` gets what stays empty.</summary>
    public static void Fill(SceneObject root, IReadOnlyDictionary<SceneObject, string> names, Action<SceneObject, string> fault)
    {
        foreach (var component in root.GetComponentsInChildren<Component>(includeInactive: true))
        {
            foreach (var field in FieldsOf(component.GetType()))
            {
                var value = field.IsMany ? FindMany(component, field, names) : FindOne(component, field, field.Name, names);
                if (value != null)
                    field.Info.SetValue(component, value);
                else if (!field.IsOptional && field.Info.GetValue(component) is null or System.Collections.ICollection { Count: 0 })
                    fault(component.SceneObject,
                        $"{component.GetType().Name}.{field.Name} stays empty: below '{component.Name}' is no {field.Wanted.Name} of that name.");
            }
        }
    }

    private static object? FindOne(Component owner, Field field, string name, IReadOnlyDictionary<SceneObject, string> names)
    {
        object? found = null;
        Visit(owner, field.Name, node => NameOf(node, names) == name && (found = ValueOf(node, field.Wanted)) != null);
        return found;
    }

    private static object? FindMany(Component owner, Field field, IReadOnlyDictionary<SceneObject, string> names)
    {
        var found = new List<(int Index, object Value)>();
        Visit(owner, field.Name, node =>
        {
            var name = NameOf(node, names);
            if (name.Length > field.Name.Length + 1 && name.StartsWith(field.Name, StringComparison.Ordinal)
                && name[field.Name.Length] == '[' && name[^1] == ']'
                && ValueOf(node, field.Wanted) is object value)
                found.Add((int.TryParse(name.AsSpan(field.Name.Length + 1, name.Length - field.Name.Length - 2),
                    CultureInfo.InvariantCulture, out var index) ? index : found.Count, value));
            return false;
        });
        return found.Count == 0 ? null
            : TemplateValues.Collect(field.Info.FieldType, field.Wanted, found.OrderBy(static item => item.Index)
                .Select(static item => item.Value).ToArray());
    }

    /// <summary>
    /// Level by level, so that the nearest comes first. Below a node whose own component has a field of that name, the nodes are that
    /// component's.
    /// </summary>
    private static void Visit(Component owner, string field, Func<SceneObject, bool> isFound)
    {
        // What stands beside the owner is nearer than anything below.
        if (isFound(owner.SceneObject))
            return;
        var queue = new Queue<Transform>();
        queue.Enqueue(owner.Transform);
        while (queue.TryDequeue(out var at))
        {
            for (var i = 0; i < at.ChildCount; i++)
            {
                var child = at.GetChild(i);
                if (isFound(child.SceneObject))
                    return;
                if (!child.SceneObject.Components.Any(component => FieldsOf(component.GetType()).Any(other => other.Name == field)))
                    queue.Enqueue(child);
            }
        }
    }

    private static string NameOf(SceneObject node, IReadOnlyDictionary<SceneObject, string> names) =>
        names.GetValueOrDefault(node, node.Name);

    private static object? ValueOf(SceneObject node, Type type) =>
        type == typeof(SceneObject) ? node : node.Components.FirstOrDefault(type.IsInstanceOfType);

    private static Field[] FieldsOf(Type type) => Known.GetOrAdd(type, static type =>
    {
        var fields = new List<Field>();
        foreach (var field in AuthoredFields.Of(type))
        {
            var name = field.Name[0] == '<' ? field.Name[1..field.Name.IndexOf('>')] : field.Name;
            var bind = field.GetCustomAttribute<BindAttribute>()
                ?? (field.Name[0] == '<' ? field.DeclaringType!.GetProperty(name,
                    BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic)?.GetCustomAttribute<BindAttribute>() : null);
            if (bind == null)
                continue;
            var element = TemplateValues.ElementOf(field.FieldType);
            fields.Add(new Field(name, field, element ?? field.FieldType, element != null, bind.Optional));
        }
        return [.. fields];
    });
}
