/*
 * Turns objects into JSON text and back through Json.NET. Write builds a token tree first and then
 * lays it out itself, so that short parts stay on one line. ShortContracts decides which
 * properties are written and how fields that hold assets are read, while the nested converters
 * handle vectors, quaternions and colours. The plain Read shares a serializer with Write; the one
 * that takes references makes its own at each call, to carry the caller's list.
 */
using System.Numerics;
using System.Runtime.Serialization;
using System.Text;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Newtonsoft.Json.Serialization;

namespace Zorv.Engine;

/// <summary>
/// The text form of clips, skeletons and particle effects: JSON in which vectors and curves are short arrays and colours are
/// hexadecimal, with one line for each thing that fits on one.
/// </summary>
public static class DataText
{
    /// <summary>
    /// Counts the token alone, without its indent, name or comma, so a finished line can be longer.
    /// </summary>
    private const int LineLength = 150;

    /// <summary>
    /// Shared by the serializers, since a resolver keeps the contracts it has worked out. It must
    /// stand before Serializer, whose initializer reads it through Settings.
    /// </summary>
    private static readonly ShortContracts Contracts = new() { NamingStrategy = new CamelCaseNamingStrategy() };

    private static readonly JsonSerializer Serializer = JsonSerializer.Create(Settings());

    public static string Write(object value)
    {
        var text = new StringBuilder();
        Write(JToken.FromObject(value, Serializer), text, 0);
        return text.Append('\n').ToString();
    }

    /// <summary>A fault in the text names its place.</summary>
    public static T Read<T>(string text)
    {
        // With no list in the context, a string in an asset field makes AddressConverter throw;
        // unknown names are passed over.
        using var reader = new JsonTextReader(new StringReader(text));
        return Serializer.Deserialize<T>(reader) ?? throw new FormatException($"An empty text is no {typeof(T).Name}.");
    }

    /// <summary>Fields that hold assets are noted in `references`; a name that no field has is a fault.</summary>
    internal static T Read<T>(string text, List<AssetReference> references)
    {
        var settings = Settings();
#pragma warning disable SYSLIB0050 // The one place where a serializer carries something along.
        // AddressConverter finds the list here, and its Field adds an entry for each asset field
        // that names an address.
        settings.Context = new StreamingContext(StreamingContextStates.File, references);
#pragma warning restore SYSLIB0050
        settings.MissingMemberHandling = MissingMemberHandling.Error;
        using var reader = new JsonTextReader(new StringReader(text));
        return JsonSerializer.Create(settings).Deserialize<T>(reader)
            ?? throw new FormatException($"An empty text is no {typeof(T).Name}.");
    }

    public static T Read<T>(ReadOnlySpan<byte> utf8) => Read<T>(Encoding.UTF8.GetString(utf8));

    /// <summary>
    /// New at each call, so that a reader can change its own without touching the shared
    /// serializer. Replace makes a list in the text take the place of the constructor's instead of
    /// adding to it.
    /// </summary>
    private static JsonSerializerSettings Settings() => new()
    {
        NullValueHandling = NullValueHandling.Ignore,
        ObjectCreationHandling = ObjectCreationHandling.Replace,
        ContractResolver = Contracts,
        Converters = [new NumbersConverter(), new ColorConverter(), new Newtonsoft.Json.Converters.StringEnumConverter()],
    };

    private static void Write(JToken token, StringBuilder text, int depth)
    {
        var line = token.ToString(Formatting.None);
        // An array of plain values stays on one line at any length; an object of plain values is
        // broken up once it exceeds the limit.
        if (token is not JContainer container || line.Length <= LineLength || token.Children().All(static child => child is JValue)
            && token is JArray)
        {
            text.Append(line);
            return;
        }
        var isObject = token is JObject;
        text.Append(isObject ? '{' : '[');
        var isFirst = true;
        foreach (var child in container.Children())
        {
            text.Append(isFirst ? "\n" : ",\n").Append(' ', depth * 2 + 2);
            isFirst = false;
            if (child is JProperty property)
                text.Append(JsonConvert.ToString(property.Name)).Append(": ");
            Write(child is JProperty { Value: var value } ? value : child, text, depth + 1);
        }
        text.Append('\n').Append(' ', depth * 2).Append(isObject ? '}' : ']');
    }

    /// <summary>Leaves out what a new object has anyway.</summary>
    private sealed class ShortContracts : DefaultContractResolver
    {
        protected override JsonProperty CreateProperty(System.Reflection.MemberInfo member, MemberSerialization serialization)
        {
            var property = base.CreateProperty(member, serialization);
            if (member.DeclaringType == typeof(EngineObject) || member.DeclaringType == typeof(Asset))
                property.Ignored |= member.Name != nameof(EngineObject.Name);
            if (property is { Ignored: false, Writable: true, PropertyType: Type held, ValueProvider: IValueProvider field }
                && IsAsset(held))
            {
                // The converter may return a note of addresses instead of an asset, which the
                // field's own setter couldn't take, so the wrapping Field catches it. Such fields
                // are read but never written.
                property.Converter = new AddressConverter(held);
                property.ValueProvider = new AddressConverter.Field(held, field);
                property.ShouldSerialize = static _ => false;
                return property;
            }
            // Structs, and classes without a public constructor that takes nothing, have no usual
            // value to compare with here.
            if (member.DeclaringType is not { IsClass: true } type
                || type.GetConstructor(Type.EmptyTypes) is not System.Reflection.ConstructorInfo make
                || property is not { Readable: true, ValueProvider: IValueProvider values })
                return property;
            // The usual value comes from a fresh object of the declaring class, made for each such
            // property while its contract is built, so constructors run here too.
            var usual = values.GetValue(make.Invoke(null));
            // If the usual value is 7, then 7 is left out and 5 is written. An empty collection is
            // written only where the usual value is no collection, such as null; Equals alone
            // would tell two empty lists apart.
            property.ShouldSerialize = owner => values.GetValue(owner) switch
            {
                System.Collections.ICollection { Count: 0 } => usual is not System.Collections.ICollection,
                var value => !Equals(value, usual),
            };
            return property;
        }

        /// <summary>A value that its text tells whole, such as a material, is none.</summary>
        private static bool IsAsset(Type type) =>
            (TemplateValues.ElementOf(type) ?? type).IsSubclassOf(typeof(EngineObject)) && !TemplateValues.CanParse(type);
    }

    private sealed class NumbersConverter : JsonConverter
    {
        public override bool CanConvert(Type type) =>
            type == typeof(Vector2) || type == typeof(Vector3) || type == typeof(Vector4) || type == typeof(Quaternion);

        public override void WriteJson(JsonWriter writer, object? value, JsonSerializer serializer)
        {
            float[] numbers = value switch
            {
                Vector2 v => [v.X, v.Y],
                Vector3 v => [v.X, v.Y, v.Z],
                Vector4 v => [v.X, v.Y, v.Z, v.W],
                Quaternion q => [q.X, q.Y, q.Z, q.W],
                _ => [],
            };
            serializer.Serialize(writer, numbers);
        }

        public override object ReadJson(JsonReader reader, Type type, object? existing, JsonSerializer serializer)
        {
            // A null counts as no numbers and fails the length check below.
            var n = serializer.Deserialize<float[]>(reader) ?? [];
            var wanted = type == typeof(Vector2) ? 2 : type == typeof(Vector3) ? 3 : 4;
            if (n.Length != wanted)
                throw new JsonSerializationException($"{n.Length} numbers instead of {wanted} at {reader.Path}");
            return wanted == 2 ? new Vector2(n[0], n[1])
                : wanted == 3 ? new Vector3(n[0], n[1], n[2])
                : type == typeof(Vector4) ? new Vector4(n[0], n[1], n[2], n[3])
                : new Quaternion(n[0], n[1], n[2], n[3]);
        }
    }

    private sealed class ColorConverter : JsonConverter<Color>
    {
        public override void WriteJson(JsonWriter writer, Color value, JsonSerializer serializer) => writer.WriteValue(value.ToString());

        /// <summary>
        /// A value that isn't a string, such as 112233 without quotes, counts as empty text and is
        /// refused.
        /// </summary>
        public override Color ReadJson(JsonReader reader, Type type, Color existing, bool hasExisting, JsonSerializer serializer) =>
            Color.TryParse(reader.Value as string, out var color) ? color
            : throw new JsonSerializationException($"\"{reader.Value}\" is no colour at {reader.Path}");
    }
}
