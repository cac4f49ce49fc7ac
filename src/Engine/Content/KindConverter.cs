/*
 * Writes an object with its class name first, under `kind`, and on reading uses that name to
 * choose the class to create. The values themselves go back through the calling serializer, so its
 * converters and context hold for them too.
 */
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Newtonsoft.Json.Serialization;

namespace Zorv.Engine;

/// <summary>Objects whose `kind` names their class, out of the closed list of `ContentTypes`.</summary>
internal sealed class KindConverter : JsonConverter
{
    private const string Kind = "kind";

    public override bool CanConvert(Type type) => true;

    public override void WriteJson(JsonWriter writer, object? value, JsonSerializer serializer)
    {
        writer.WriteStartObject();
        writer.WritePropertyName(Kind);
        writer.WriteValue(value!.GetType().Name);
        foreach (var property in ((JsonObjectContract)serializer.ContractResolver.ResolveContract(value.GetType())).Properties)
        {
            // A property without a ShouldSerialize is written.
            if (property.Ignored || !property.Readable || property.ShouldSerialize?.Invoke(value) == false)
                continue;
            writer.WritePropertyName(property.PropertyName!);
            serializer.Serialize(writer, property.ValueProvider!.GetValue(value));
        }
        writer.WriteEndObject();
    }

    /// <summary>Where only one class can stand, its name may be left out.</summary>
    public override object? ReadJson(JsonReader reader, Type type, object? existing, JsonSerializer serializer)
    {
        if (reader.TokenType == JsonToken.Null)
            return null;
        var place = reader.Path;
        var text = JObject.Load(reader);
        var name = (string?)text[Kind];
        // A concrete declared class stands in for a missing name; otherwise ContentTypes.Find
        // decides, and null from it is a fault.
        var found = name == null && !type.IsAbstract ? type : ContentTypes.Find(type, name ?? "");
        if (found == null)
            throw new JsonSerializationException($"\"{name}\" is no kind of {type.Name}{(place == "" ? "" : $" at {place}")}");
        // A serializer that treats unknown names as faults would otherwise stop at `kind`.
        text.Remove(Kind);
        var made = Activator.CreateInstance(found)!;
        using var values = text.CreateReader();
        // Filling a made object keeps the constructor's values wherever the text leaves a name
        // out.
        serializer.Populate(values, made);
        return made;
    }
}
