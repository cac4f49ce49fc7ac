using System.Reflection;

namespace Zorv.Engine;

/// The component classes that content may name. Only those of assemblies that the program has listed can be made.
public static class ComponentTypes
{
    private static readonly Dictionary<string, Type?> ByName = new(StringComparer.Ordinal);
    private static readonly HashSet<Assembly> Listed = [];

    static ComponentTypes() => Add(typeof(Component).Assembly);

    public static void Add(Assembly assembly)
    {
        lock (ByName)
        {
            if (!Listed.Add(assembly))
                return;
            foreach (var type in assembly.GetTypes())
            {
                if (type.IsAbstract || type.ContainsGenericParameters || !type.IsSubclassOf(typeof(Component)))
                    continue;
                // Two classes of one name can only be told apart by their full names.
                ByName[type.Name] = ByName.ContainsKey(type.Name) ? null : type;
                ByName[type.FullName!] = type;
            }
        }
    }

    public static Type? Find(string name)
    {
        lock (ByName)
            return ByName.GetValueOrDefault(name);
    }
}
