using System.Reflection;
using System.Reflection.Metadata;
using System.Reflection.Metadata.Ecma335;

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

    private static readonly List<Listing> Listed = [];
    private static readonly Dictionary<string, Type?> Found = new(StringComparer.Ordinal);

    /// <summary>An assembly's classes by name. Loading all takes as long as opening a window, so each waits until it is asked for.</summary>
    private sealed record Listing(Assembly Assembly, ILookup<string, int> Tokens)
    {
        public IEnumerable<Type> Find(string name) => Tokens[name].Select(token => Assembly.ManifestModule.ResolveType(token))
            .Where(static type => !type.IsAbstract && !type.ContainsGenericParameters
                && Families.Any(family => family.IsAssignableFrom(type)));
    }

    static ContentTypes() => Add(typeof(Component).Assembly);

    public static void Add(Assembly assembly)
    {
        lock (Found)
        {
            if (Listed.Exists(known => known.Assembly == assembly))
                return;
            Listed.Add(new Listing(assembly, ReadNames(assembly)));
            Found.Clear();
        }
    }

    private static unsafe ILookup<string, int> ReadNames(Assembly assembly)
    {
        if (!assembly.TryGetRawMetadata(out var start, out var length))
            throw new ArgumentException($"{assembly.GetName().Name} doesn't tell its classes.", nameof(assembly));
        var reader = new MetadataReader(start, length);
        return reader.TypeDefinitions.ToLookup(type => reader.GetString(reader.GetTypeDefinition(type).Name),
            static type => MetadataTokens.GetToken(type), StringComparer.Ordinal);
    }

    /// <summary>The class of that name within a family; null when there is none.</summary>
    public static Type? Find<TFamily>(string name) => Find(typeof(TFamily), name);

    public static Type? Find(Type family, string name)
    {
        lock (Found)
        {
            if (!Found.TryGetValue(name, out var type))
                Found[name] = type = Find(name);
            return type != null && type.IsAssignableTo(family) ? type : null;
        }
    }

    /// <summary>Two classes of one name can only be told apart by their full names. Whatever is added later takes no name away.</summary>
    private static Type? Find(string name)
    {
        var last = name[(name.LastIndexOfAny(['.', '+']) + 1)..];
        if (Listed.SelectMany(listing => listing.Find(last)).LastOrDefault(type => type.FullName == name) is Type whole)
            return whole;
        return Listed.Select(listing => listing.Find(name).Take(2).ToArray()).FirstOrDefault(static types => types.Length > 0) is [var only]
            ? only : null;
    }
}
