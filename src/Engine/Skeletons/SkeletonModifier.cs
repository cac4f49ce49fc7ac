using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Zorv.Engine;

/// <summary>Adds to a skeleton's data each time it is read. In text it is an object whose `kind` names its class.</summary>
[JsonConverter(typeof(Converter))]
public abstract class SkeletonModifier
{
    public string Name { get; set; } = "";

    public abstract void Apply(SkeletonData data);

    private sealed class Converter : JsonConverter<SkeletonModifier>
    {
        public override void WriteJson(JsonWriter writer, SkeletonModifier? value, JsonSerializer serializer)
        {
            writer.WriteStartObject();
            writer.WritePropertyName("kind");
            writer.WriteValue(value!.GetType().Name);
            foreach (var property in Contract(serializer, value.GetType()).Properties)
            {
                writer.WritePropertyName(property.PropertyName!);
                serializer.Serialize(writer, property.ValueProvider!.GetValue(value));
            }
            writer.WriteEndObject();
        }

        public override SkeletonModifier ReadJson(JsonReader reader, Type type, SkeletonModifier? existing, bool hasExisting, JsonSerializer serializer)
        {
            var text = JObject.Load(reader);
            var kind = ContentTypes.Find<SkeletonModifier>((string?)text["kind"] ?? "") ??
                throw new JsonSerializationException($"\"{text["kind"]}\" is no kind of skeleton modifier at {reader.Path}");
            var made = (SkeletonModifier)Activator.CreateInstance(kind)!;
            foreach (var property in Contract(serializer, kind).Properties)
                if (text[property.PropertyName!] is { } value)
                    property.ValueProvider!.SetValue(made, value.ToObject(property.PropertyType!, serializer));
            return made;
        }

        private static Newtonsoft.Json.Serialization.JsonObjectContract Contract(JsonSerializer serializer, Type type) =>
            (Newtonsoft.Json.Serialization.JsonObjectContract)serializer.ContractResolver.ResolveContract(type);
    }
}
