using Newtonsoft.Json;
using Newtonsoft.Json.Serialization;

namespace Zorv.Engine;

/// <summary>
/// Fields that hold assets. Their text is an address, or a list of them, that is looked up once the whole file is read;
/// a data asset may also stand there itself.
/// </summary>
internal sealed class AddressConverter(Type type) : JsonConverter
{
    public override bool CanWrite => false;

    public override bool CanConvert(Type objectType) => true;

    public override void WriteJson(JsonWriter writer, object? value, JsonSerializer serializer) => throw new NotSupportedException();

    public override object? ReadJson(JsonReader reader, Type objectType, object? existing, JsonSerializer serializer)
    {
        var element = TemplateValues.ElementOf(type);
        if (element == null)
            return reader.TokenType switch
            {
                JsonToken.Null => null,
                JsonToken.String => Later(reader, serializer, (string)reader.Value! is "" ? [] : [(string)reader.Value!]),
                _ => Here(reader, type, serializer),
            };
        if (reader.TokenType != JsonToken.StartArray)
            throw new JsonSerializationException($"{reader.Path} needs a list.");
        var (addresses, items) = (new List<string>(), new List<object?>());
        while (reader.Read() && reader.TokenType != JsonToken.EndArray)
        {
            if (reader.TokenType == JsonToken.String)
                addresses.Add((string)reader.Value!);
            else
                items.Add(Here(reader, element, serializer));
        }
        if (addresses.Count > 0 && items.Count > 0)
            throw new JsonSerializationException($"{reader.Path} mixes addresses and objects.");
        return addresses.Count > 0 ? Later(reader, serializer, [.. addresses]) : TemplateValues.Collect(type, element, items);
    }

    private static object? Here(JsonReader reader, Type type, JsonSerializer serializer) =>
        type.IsAssignableTo(typeof(DataAsset)) && reader.TokenType == JsonToken.StartObject
            ? serializer.Deserialize(reader, type)
            : throw new JsonSerializationException($"{reader.Path} needs the address of a {type.Name}.");

    private static Pending Later(JsonReader reader, JsonSerializer serializer, string[] addresses) =>
        serializer.Context.Context is List<AssetReference> references
            ? new Pending(references, addresses)
            : throw new JsonSerializationException($"{reader.Path} names an asset, but nothing here loads any.");

    /// <summary>Passed from the reader of a value to the field that it is for.</summary>
    private sealed record Pending(List<AssetReference> References, string[] Addresses);

    /// <summary>Sets a field at once, or notes that its asset must be loaded first.</summary>
    public sealed class Field(Type type, IValueProvider field) : IValueProvider
    {
        public object? GetValue(object target) => field.GetValue(target);

        public void SetValue(object target, object? value)
        {
            if (value is not Pending pending)
                field.SetValue(target, value);
            else if (pending.Addresses.Length > 0)
                pending.References.Add(new AssetReference(target, type, pending.Addresses, asset => field.SetValue(target, asset)));
        }
    }
}
