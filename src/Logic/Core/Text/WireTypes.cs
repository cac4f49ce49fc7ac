using System.Collections.Frozen;
using System.Reflection;
using Newtonsoft.Json;
using Newtonsoft.Json.Serialization;

namespace Zorv.Core;

/// <summary>
/// The namespace under which a class and the classes derived from it appear as "$type" in JSON, whatever ours is.
/// Only classes marked so can be named there.
/// </summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Struct)]
public sealed class WireNamespaceAttribute(string name) : Attribute
{
    public string Name { get; } = name;
}

/// <summary>The closed list of classes that outside text may ask for.</summary>
public static class WireTypes
{
    public const string Module = "Tessaline";
    public const string ServerModule = "ZorvShared";

    private const string Collections = "System.Collections.Generic.";
    private const string BaseModule = "mscorlib";

    /// <summary>
    /// Each pair of brackets makes a class, and the runtime keeps it; a hostile text could name thousands within each other.
    /// </summary>
    private const int DeepestName = 4;

    /// <summary>Where account records stand that name no other place.</summary>
    private const string Records = "Zorv.GameLogic.DBModel";

    /// <summary>Marked classes, account records, and the enumerations by which they keep tables.</summary>
    private static readonly FrozenDictionary<string, Type> Types = typeof(WireTypes).Assembly.GetTypes()
        .Concat(typeof(TableCatalog).Assembly.GetTypes().Where(static type => type.IsEnum))
        .Where(static type => !type.IsAbstract && !type.IsGenericTypeDefinition && PlaceOf(type) != null)
        .DistinctBy(NameOf)
        .ToFrozenDictionary(NameOf);

    private static readonly Type[] Values =
        [typeof(bool), typeof(byte), typeof(int), typeof(uint), typeof(long), typeof(ulong), typeof(float), typeof(double), typeof(string),
            typeof(DateTime)];

    public static IReadOnlyCollection<Type> Listed => Types.Values;

    /// <summary>By the name in front of the module's.</summary>
    public static Type? Find(string name) => Types.GetValueOrDefault(name);

    public static ISerializationBinder Binder { get; } = new ClosedBinder();

    public static string NameOf(Type type)
    {
        var place = PlaceOf(type) ?? throw new JsonSerializationException($"{type.Name} has no wire name.");
        return place.Length == 0 ? OwnNameOf(type) : $"{place}.{OwnNameOf(type)}";
    }

    private static string? PlaceOf(Type type)
    {
        if (type.GetCustomAttribute<WireNamespaceAttribute>() is WireNamespaceAttribute marked)
            return marked.Name;
        if (type is { IsEnum: true, IsPublic: true })
            return "Zorv.Data";
        return IsAccountRecord(type) ? Records : null;
    }

    /// <summary>Plain data: no more than its members can come from a text.</summary>
    private static bool IsAccountRecord(Type type) => type.IsPublic && type.Namespace == typeof(ParcelInfo).Namespace
        && (type.IsValueType || type.GetConstructor(Type.EmptyTypes) != null);

    private static string OwnNameOf(Type type) => type.DeclaringType is Type owner ? $"{OwnNameOf(owner)}+{type.Name}" : type.Name;

    private static string FullNameOf(Type type)
    {
        if (Values.Contains(type))
            return $"{type.FullName}, {BaseModule}";
        if (!type.IsGenericType)
            return $"{NameOf(type)}, {Module}";
        return $"{Collections}{type.Name}[{string.Join(',', type.GetGenericArguments().Select(a => $"[{FullNameOf(a)}]"))}], {BaseModule}";
    }

    /// <summary>Lists and dictionaries of registered classes and plain values may be named too.</summary>
    private static Type Resolve(string name, int depth)
    {
        if (depth > DeepestName)
            throw new JsonSerializationException($"The class name goes deeper than {DeepestName}.");
        if (Types.TryGetValue(name, out var type))
            return type;
        if (Values.FirstOrDefault(value => value.FullName == name) is Type plain)
            return plain;
        if (name.StartsWith(Collections, StringComparison.Ordinal) && name.IndexOf('[') is var open and > 0 && name[^1] == ']')
        {
            var arguments = Arguments(name[(open + 1)..^1]).Select(argument => Resolve(argument, depth + 1)).ToArray();
            switch (name[Collections.Length..open])
            {
                case "Dictionary`2" when arguments.Length == 2: return typeof(Dictionary<,>).MakeGenericType(arguments);
                case "List`1" when arguments.Length == 1: return typeof(List<>).MakeGenericType(arguments);
            }
        }
        throw new JsonSerializationException($"The class '{name}' is not one that JSON may name.");
    }

    /// <summary>"[A, module],[B, module]" to the names A and B.</summary>
    private static IEnumerable<string> Arguments(string list)
    {
        int depth = 0, start = 0;
        for (var i = 0; i < list.Length; i++)
        {
            if (list[i] == '[' && depth++ == 0)
                start = i + 1;
            else if (list[i] == ']' && --depth == 0)
            {
                var argument = list[start..i];
                var module = argument.LastIndexOf(", ", StringComparison.Ordinal);
                yield return argument.LastIndexOf(']') < module ? argument[..module] : argument;
            }
        }
    }

    private sealed class ClosedBinder : ISerializationBinder
    {
        public Type BindToType(string? assemblyName, string typeName) => Resolve(typeName, 1);

        public void BindToName(Type serializedType, out string? assemblyName, out string? typeName)
        {
            var full = FullNameOf(serializedType);
            var module = full.LastIndexOf(", ", StringComparison.Ordinal);
            typeName = full[..module];
            assemblyName = full[(module + 2)..];
        }
    }
}
