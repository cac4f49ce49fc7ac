using System.Reflection;

namespace Zorv.Engine;

/// <summary>
/// The classes that content may name: components, data assets, timeline clips and tracks, state behaviours, skeleton modifiers.
/// Only those of assemblies that the program has listed can be made.
/// </summary>
public static class ContentTypes
{
    private static readonly Type[] Families =
        [typeof(Component), typeof(DataAsset), typeof(TimelineClip), typeof(TimelineTrack), typeof(StateBehaviour),
            typeof(SkeletonModifier)];

    private static readonly Dictionary<string, Type?> ByName = new(StringComparer.Ordinal);
    private static readonly HashSet<Assembly> Listed = [];

    static ContentTypes() => Add(typeof(Component).Assembly);

    public static void Add(Assembly assembly)
    {
        lock (ByName)
        {
            if (!Listed.Add(assembly))
                return;
            foreach (var type in assembly.GetTypes())
            {
                if (type.IsAbstract || type.ContainsGenericParameters || !Families.Any(family => family.IsAssignableFrom(type)))
                    continue;
                // Two classes of one name can only be told apart by their full names. Whatever is added later takes no name away.
                if (!ByName.TryGetValue(type.Name, out var other))
                    ByName[type.Name] = type;
                else if (other?.Assembly == assembly)
                    ByName[type.Name] = null;
                ByName[type.FullName!] = type;
            }
        }
    }

    /// <summary>The class of that name within a family; null when there is none.</summary>
    public static Type? Find<TFamily>(string name) => Find(typeof(TFamily), name);

    public static Type? Find(Type family, string name)
    {
        lock (ByName)
            return ByName.GetValueOrDefault(name) is Type type && type.IsAssignableTo(family) ? type : null;
    }
}
