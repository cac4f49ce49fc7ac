/*
 * Lists the touchable areas of the open screens under names that a road step can use. For each
 * screen it first walks the fields by reflection and notes a path for each part found, then looks
 * up each touch area there. An area that no field leads to is named from its nearest named
 * ancestor, and that name is tried out on the screen before it is taken.
 */
using System.Collections;
using System.Reflection;
using Zorv.Engine.Testing;

namespace Zorv.Roads.Tests;

/// <summary>What can be touched now, by the names under which a road finds it.</summary>
internal static class Places
{
    /// <summary>
    /// Bounds the walk through fields and the entries read from each list.
    /// </summary>
    private const int MostSteps = 5, MostItems = 12;

    public static IEnumerable<string> Now => UIManager.Instance.OpenUIList.Where(static screen => screen.IsAnimationEnd).SelectMany(Of);

    private static IEnumerable<string> Of(UIBase screen)
    {
        var names = new Dictionary<SceneObject, string>();
        // Breadth first, so a part reached by several ways keeps a path with the fewest steps.
        // TryAdd also ends cycles: an object already named isn't entered again.
        var due = new Queue<(object Owner, string Path, int Steps)>([(screen, "", 0)]);
        while (due.TryDequeue(out var at))
            foreach (var (name, value) in FieldsOf(at.Owner))
                foreach (var (path, part) in PartsOf(at.Path == "" ? name : $"{at.Path}.{name}", value))
                    if (part != null && part.Transform.IsChildOf(screen.Transform) && names.TryAdd(part.SceneObject, path)
                        && at.Steps < MostSteps)
                        due.Enqueue((part, path, at.Steps + 1));
        foreach (var area in screen.GetComponentsInChildren<TouchArea>())
            if (area.Enabled && InterfaceCheck.FaultOf(area) == null)
                yield return $"{screen.Name}.{names.GetValueOrDefault(area.SceneObject) ?? NameFrom(screen, names, area.Transform)}";
    }

    /// <summary>By what the template calls it, and by its row where others are called the same.</summary>
    private static string NameFrom(UIBase screen, Dictionary<SceneObject, string> names, Transform part)
    {
        // Climbs until a named ancestor gives a name that leads back to this part, trying the
        // shortest first: "Button", "grid.Button", then "grid[2].Button". If none does, the bare
        // name is returned all the same.
        for (var at = part; at.Parent is Transform above && !ReferenceEquals(at, screen.Transform); at = above)
            if (names.TryGetValue(above.SceneObject, out var path))
                foreach (var name in new[] { part.Name, $"{path}.{part.Name}",
                    $"{path}[{ScreenDriver.Rows(above).ToList().IndexOf(at)}].{part.Name}" })
                    if (IsCalled(screen, name, part))
                        return name;
        return part.Name;
    }

    private static bool IsCalled(UIBase screen, string name, Transform part)
    {
        // These exceptions count as a name that leads nowhere, so the next candidate gets its
        // turn.
        try
        {
            return screen.Part(name).SceneObject == part.SceneObject;
        }
        catch (Exception error) when (error is ArgumentException or FormatException or TargetInvocationException)
        {
            return false;
        }
    }

    private static IEnumerable<(string Name, object? Value)> FieldsOf(object owner)
    {
        // Reflection doesn't return a base class's private fields, so each type is asked for its
        // own, up to the engine's classes. A name with '<' belongs to a compiler-made field, such
        // as the one behind an auto-property.
        for (var type = owner.GetType(); type != null && type.Namespace != typeof(Behaviour).Namespace; type = type.BaseType)
            foreach (var field in type.GetFields(
                BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly))
                if (!field.Name.StartsWith('<'))
                    yield return (field.Name, field.GetValue(owner));
    }

    /// <summary>
    /// Lists are unfolded recursively, so a list in a list gives "rows[0][1]"; other values give
    /// nothing.
    /// </summary>
    private static IEnumerable<(string Path, Component? Part)> PartsOf(string path, object? value) => value switch
    {
        SceneObject node when node != null => [(path, node.Transform)],
        Component part when part != null => [(path, part)],
        IList list => Enumerable.Range(0, Math.Min(list.Count, MostItems)).SelectMany(i => PartsOf($"{path}[{i}]", list[i])),
        _ => [],
    };
}
