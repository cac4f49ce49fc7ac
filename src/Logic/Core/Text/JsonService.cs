/*
 * Wraps Newtonsoft.Json in fixed presets, so that a caller chooses a policy for type names, nulls
 * and defaults by choosing a method. Calls on text end in JsonConvert, and calls on files feed a
 * JsonSerializer from the stream. Create gives the presets the same closed type binder and the
 * same vector and date converters, while a RecordContractResolver decides which members are
 * written. Reader and writer should use the same preset, because type names and left-out defaults
 * differ between them.
 */
using System.Collections;
using System.Collections.Concurrent;
using System.Globalization;
using System.Reflection;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Newtonsoft.Json.Serialization;

namespace Zorv.Core;

/// <summary>The five ways in which packets, records, save files and data files become JSON and come back.</summary>
public static class JsonService
{
    /// <summary>
    /// The presets are shared, mutable objects: altering one at run time alters later calls that
    /// use it.
    /// </summary>
    public static readonly JsonSerializerSettings PlainObjectSerializeSetting =
        Create(TypeNameHandling.None, NullValueHandling.Ignore, DefaultValueHandling.Ignore);

    /// <summary>
    /// Populate also writes default values, and on reading it sets members the text lacks to their
    /// declared default, over what the constructor gave them.
    /// </summary>
    public static readonly JsonSerializerSettings PlainObjectSerializeSettingPopulateDefaultValue =
        Create(TypeNameHandling.None, NullValueHandling.Ignore, DefaultValueHandling.Populate);

    /// <summary>
    /// Needs a resolver of its own, because contracts are cached per resolver and hold the
    /// ShouldSerialize tests. With the shared one, conditions would still drop members here.
    /// </summary>
    public static readonly JsonSerializerSettings PlainObjectDefaultValueIncludeSerializeSetting =
        Create(TypeNameHandling.None, NullValueHandling.Include, DefaultValueHandling.Include, new RecordContractResolver(false));

    /// <summary>
    /// Objects puts "$type" on objects even where the declared class already says enough, so an
    /// abstract root can be rebuilt.
    /// </summary>
    public static readonly JsonSerializerSettings DataWithAbstractClassSerializeSetting =
        Create(TypeNameHandling.Objects, NullValueHandling.Ignore, DefaultValueHandling.Ignore);

    /// <summary>
    /// Auto writes "$type" only where the actual class differs from the declared one.
    /// </summary>
    public static readonly JsonSerializerSettings DefaultSerializeSetting =
        Create(TypeNameHandling.Auto, NullValueHandling.Ignore, DefaultValueHandling.Ignore);

    /// <summary>
    /// DateParseHandling.None leaves date-like strings as text, so ServerDateConverter sees the
    /// offset as it was sent. MaxDepth makes reading throw beyond 512 levels of nesting. The binder
    /// is consulted only when a preset handles type names.
    /// </summary>
    private static JsonSerializerSettings Create(TypeNameHandling typeNames, NullValueHandling nulls, DefaultValueHandling defaults,
        IContractResolver? resolver = null) => new()
        {
            TypeNameHandling = typeNames,
            NullValueHandling = nulls,
            DefaultValueHandling = defaults,
            ContractResolver = resolver ?? RecordContractResolver.Shared,
            SerializationBinder = WireTypes.Binder,
            Culture = CultureInfo.InvariantCulture,
            DateParseHandling = DateParseHandling.None,
            MaxDepth = 512,
            Converters = { new VectorConverter(), new ServerDateConverter() },
        };

    public static string SerializePlainObject<T>(T source) => Serialize(source, PlainObjectSerializeSetting);

    public static string SerializePlainObjectPopulateDefaultValue<T>(T source) =>
        Serialize(source, PlainObjectSerializeSettingPopulateDefaultValue);

    public static string SerializePlainObjectDefaultValueInclude<T>(T source) =>
        Serialize(source, PlainObjectDefaultValueIncludeSerializeSetting);

    public static string SerializeClass<T>(T source) => Serialize(source, DataWithAbstractClassSerializeSetting);

    public static string Serialize<T>(T source) => Serialize(source, DefaultSerializeSetting);

    /// <summary>
    /// T is not handed to Json.NET, so under Auto a root of a derived class gets no "$type", though
    /// its members still do where they differ.
    /// </summary>
    public static string Serialize<T>(T source, JsonSerializerSettings setting) => JsonConvert.SerializeObject(source, setting);

    public static object? DeserializePlainObject(Type t, string source) => Deserialize(t, source, PlainObjectSerializeSetting);

    public static T? DeserializePlainObject<T>(string source) => Deserialize<T>(source, PlainObjectSerializeSetting);

    public static T? DeserializePlainObjectPopulateDefaultValue<T>(string source) =>
        Deserialize<T>(source, PlainObjectSerializeSettingPopulateDefaultValue);

    public static T? DeserializePlainObjectDefaultValueInclude<T>(string source) =>
        Deserialize<T>(source, PlainObjectDefaultValueIncludeSerializeSetting);

    public static T? DeserializeClass<T>(string text) => DeserializeClass<T>(typeof(T), text);

    /// <summary>
    /// The server's shared classes bear its own module name; here they are the client's. Texts that hold the name change too.
    /// </summary>
    public static T? DeserializeClass<T>(Type t, string text)
    {
        ArgumentNullException.ThrowIfNull(text);
        // The module name is changed only on the way in, as SerializeClass already writes the
        // client's. The result is cast, so `t` must be T or assignable to it.
        return (T?)Deserialize(t, text.Replace(WireTypes.ServerModule, WireTypes.Module, StringComparison.Ordinal),
            DataWithAbstractClassSerializeSetting);
    }

    public static T? Deserialize<T>(string text) => Deserialize<T>(text, DefaultSerializeSetting);

    public static T? Deserialize<T>(string text, JsonSerializerSettings setting) => (T?)Deserialize(typeof(T), text, setting);

    /// <summary>
    /// Empty text gives null for a reference type. Malformed text, or more content after the first
    /// value, throws.
    /// </summary>
    public static object? Deserialize(Type t, string text, JsonSerializerSettings setting) =>
        JsonConvert.DeserializeObject(text, t, setting);

    public static T? DeserializePlainObjectFromFile<T>(string path) => DeserializeFromFile<T>(path, PlainObjectSerializeSetting);

    /// <summary>
    /// The module name is not replaced here. The binder resolves by class name and ignores the
    /// module, so either one is accepted.
    /// </summary>
    public static T? DeserializeClassFromFile<T>(string path) => DeserializeFromFile<T>(path, DataWithAbstractClassSerializeSetting);

    public static T? DeserializeFromFile<T>(string path, JsonSerializerSettings setting)
    {
        // Closing the reader also closes the stream beneath it. Others may read the file
        // meanwhile, but not write it.
        using var reader = new JsonTextReader(new StreamReader(new FileStream(path, FileMode.Open, FileAccess.Read, FileShare.Read)));
        return (T?)JsonSerializer.Create(setting).Deserialize(reader, typeof(T));
    }

    public static bool IsValidJson(string? strInput)
    {
        var text = strInput?.Trim();
        // Only objects and arrays count: a bare 5 is legal JSON but gives false, as do null and
        // blanks. The end brackets prove nothing about what lies between, so Parse still has to
        // run.
        if (string.IsNullOrEmpty(text) || !(text[0] == '{' && text[^1] == '}' || text[0] == '[' && text[^1] == ']'))
            return false;
        try
        {
            JToken.Parse(text);
            return true;
        }
        catch (JsonReaderException error)
        {
            Console.WriteLine(error.Message);
        }
        catch (Exception error)
        {
            Console.WriteLine(error);
        }
        return false;
    }

    /// <summary>Members of base classes come before those of the classes derived from them.</summary>
    public sealed class BaseFirstContractResolver : DefaultContractResolver
    {
        public static BaseFirstContractResolver Instance { get; } = new();

        /// <summary>
        /// The number of ancestors is the sort key: a class directly under object has 2, its child
        /// 3. The sort is stable, so members of one class keep the order the base method gave them.
        /// </summary>
        protected override IList<JsonProperty> CreateProperties(Type type, MemberSerialization memberSerialization) =>
            [.. base.CreateProperties(type, memberSerialization).OrderBy(property => property.DeclaringType!.BaseTypesAndSelf().Count())];
    }
}

/// <summary>Makes assets of the engine whose constructors are not public.</summary>
public sealed class DataAssetContractResolver : DefaultContractResolver
{
    protected override JsonObjectContract CreateObjectContract(Type objectType)
    {
        var contract = base.CreateObjectContract(objectType);
        if (typeof(Asset).IsAssignableFrom(objectType) && !objectType.IsAbstract)
        {
            // Activator reaches a private constructor, but one without parameters must exist or it
            // throws. Abstract classes are passed over because they cannot be created.
            contract.DefaultCreator = () => Activator.CreateInstance(objectType, nonPublic: true)!;
            // Json.NET skips a creator marked non-public unless the settings permit it, so the
            // mark has to be cleared for the line above to take effect.
            contract.DefaultCreatorNonPublic = false;
        }
        return contract;
    }
}

/// <summary>Leaves a collection or text out of JSON while it is empty.</summary>
[AttributeUsage(AttributeTargets.Property | AttributeTargets.Field)]
public sealed class OmitEmptyAttribute : Attribute;

/// <summary>`honourConditions` false writes every member, whatever its ShouldSerialize operation or `OmitEmpty` say.</summary>
internal sealed class RecordContractResolver : DefaultContractResolver
{
    /// <summary>
    /// Reused so that contracts are built once, since each resolver instance keeps its own cache.
    /// </summary>
    public static readonly RecordContractResolver Shared = new(true);

    /// <summary>
    /// Static, so both kinds of resolver share the accessors. These only get and set values and do
    /// not depend on `honourConditions`.
    /// </summary>
    private static readonly ConcurrentDictionary<(Type?, string), IValueProvider> Providers = [];

    private readonly bool honourConditions;

    public RecordContractResolver(bool honourConditions)
    {
        this.honourConditions = honourConditions;
        IgnoreShouldSerializeMembers = !honourConditions;
    }

    /// <summary>One for all classes that inherit the member: each is compiled when it is first used.</summary>
    protected override IValueProvider CreateMemberValueProvider(MemberInfo member) =>
        Providers.GetOrAdd((member.DeclaringType, member.Name), _ => base.CreateMemberValueProvider(member));

    protected override JsonProperty CreateProperty(MemberInfo member, MemberSerialization memberSerialization)
    {
        var property = base.CreateProperty(member, memberSerialization);
        // This test replaces any that the base method found. Text must come before IEnumerable,
        // which it also is, and ICollection answers by count without starting an enumeration. Null
        // falls to the last case and is left out.
        if (honourConditions && member.IsDefined(typeof(OmitEmptyAttribute)))
            property.ShouldSerialize = owner => property.ValueProvider!.GetValue(owner) switch
            {
                string text => text.Length > 0,
                ICollection items => items.Count > 0,
                IEnumerable items => items.GetEnumerator().MoveNext(),
                _ => false,
            };
        return property;
    }
}

/// <summary>Always writes every component, which the omitting presets would not.</summary>
internal sealed class VectorConverter : JsonConverter
{
    /// <summary>
    /// A nullable vector is judged by the type inside it, so Vec2? is accepted just as Vec2 is.
    /// </summary>
    public override bool CanConvert(Type type) => Nullable.GetUnderlyingType(type) is Type inner ? CanConvert(inner)
        : type == typeof(Vec2) || type == typeof(Vec3)
            || type == typeof(System.Numerics.Vector2) || type == typeof(System.Numerics.Vector3)
            || type == typeof(System.Numerics.Vector4);

    public override void WriteJson(JsonWriter writer, object? value, JsonSerializer serializer)
    {
        float[] parts = value switch
        {
            Vec2 v => [v.X, v.Y],
            Vec3 v => [v.X, v.Y, v.Z],
            System.Numerics.Vector2 v => [v.X, v.Y],
            System.Numerics.Vector3 v => [v.X, v.Y, v.Z],
            System.Numerics.Vector4 v => [v.X, v.Y, v.Z, v.W],
            _ => [],
        };
        writer.WriteStartObject();
        for (var i = 0; i < parts.Length; i++)
        {
            // The letter is picked by position, so `parts` must stay in x, y, z, w order. Vec2(0,
            // 1) becomes {"x":0.0,"y":1.0}.
            writer.WritePropertyName("xyzw"[i].ToString());
            writer.WriteValue(parts[i]);
        }
        writer.WriteEndObject();
    }

    public override object? ReadJson(JsonReader reader, Type type, object? existing, JsonSerializer serializer)
    {
        // Null becomes null for a nullable type and the zero vector for a plain one.
        if (reader.TokenType == JsonToken.Null)
            return Nullable.GetUnderlyingType(type) != null ? null : Activator.CreateInstance(type);
        if (reader.TokenType != JsonToken.StartObject)
            throw new JsonSerializationException($"A vector must be an object, not {reader.TokenType}, at '{reader.Path}'.");
        float x = 0, y = 0, z = 0, w = 0;
        // Stops on the closing brace, where Json.NET expects a converter to leave the reader.
        // Components not named stay 0, and a repeated one takes its last value.
        while (reader.Read() && reader.TokenType == JsonToken.PropertyName)
        {
            var name = (string)reader.Value!;
            if (name is not ("x" or "y" or "z" or "w"))
            {
                // Steps over the whole value, nested objects included. Names are case-sensitive,
                // so "X" ends up here too.
                reader.Skip();
                continue;
            }
            // Moves the reader on to the value, which is why the name was saved first. A null
            // component counts as 0.
            var value = (float)(reader.ReadAsDouble() ?? 0);
            switch (name)
            {
                case "x": x = value; break;
                case "y": y = value; break;
                case "z": z = value; break;
                case "w": w = value; break;
            }
        }
        // Unwrapped so that the comparisons below also match nullable types. Components the type
        // lacks are dropped.
        type = Nullable.GetUnderlyingType(type) ?? type;
        return type == typeof(Vec2) ? new Vec2(x, y)
            : type == typeof(Vec3) ? new Vec3(x, y, z)
            : type == typeof(System.Numerics.Vector2) ? new System.Numerics.Vector2(x, y)
            : type == typeof(System.Numerics.Vector3) ? new System.Numerics.Vector3(x, y, z)
            : new System.Numerics.Vector4(x, y, z, w);
    }
}

/// <summary>
/// Every date is the server's own clock time: an offset or "Z" in the text is dropped, never converted to the device's zone.
/// </summary>
internal sealed class ServerDateConverter : JsonConverter
{
    public override bool CanConvert(Type type) => type == typeof(DateTime) || type == typeof(DateTime?);

    /// <summary>
    /// Writes no zone mark, whatever the Kind. The F digits drop trailing zeros, and the point as
    /// well when the fraction is zero: "2024-05-10T04:00:00".
    /// </summary>
    public override void WriteJson(JsonWriter writer, object? value, JsonSerializer serializer) =>
        writer.WriteValue(((DateTime)value!).ToString("yyyy-MM-ddTHH:mm:ss.FFFFFFF", CultureInfo.InvariantCulture));

    public override object? ReadJson(JsonReader reader, Type type, object? existing, JsonSerializer serializer)
    {
        if (reader.Value is DateTime date)
            return date;
        // Null and empty text mean no date: null where the type allows it, otherwise 0001-01-01.
        if (reader.TokenType == JsonToken.Null || reader.Value is "")
            return type == typeof(DateTime) ? default(DateTime) : null;
        // Cut before it is read: "never" and "forever" have no room for an offset.
        if (reader.Value is string text
            && DateTime.TryParse(WithoutOffset(text), CultureInfo.InvariantCulture, DateTimeStyles.AdjustToUniversal, out var parsed))
            return parsed;
        throw new JsonSerializationException($"'{reader.Value}' at '{reader.Path}' is not a date.");
    }

    /// <summary>
    /// An offset such as "+09:00" has its sign sixth from the end and a colon third from the end.
    /// The colon test protects plain dates: "2024-05-10" also has a '-' sixth from the end, but no
    /// colon.
    /// </summary>
    private static string WithoutOffset(string text) => text.EndsWith('Z') ? text[..^1]
        : text.Length > 6 && text[^6] is '+' or '-' && text[^3] == ':' ? text[..^6] : text;
}
