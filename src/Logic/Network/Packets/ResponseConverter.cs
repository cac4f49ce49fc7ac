/*
 * Builds a table from Protocol value to answer class by reflection on first use, then reads each
 * answer in two steps: load the JSON as a tree to see its Protocol, and turn that tree into the
 * class found.
 */
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Zorv.Network;

/// <summary>Reads an answer as the class that its "Protocol" names; one without a class gives none.</summary>
public class ResponseConverter : JsonConverter<ResponsePacket>
{
    /// <summary>
    /// DistinctBy must come before ToDictionary, which throws on a repeated key. Three classes
    /// return Common_Cheat, for example, and only the first that GetTypes yields is kept. Lazy runs
    /// the scan once, on the first lookup.
    /// </summary>
    private static readonly Lazy<Dictionary<Protocol, Type>> Classes = new(() => typeof(ResponsePacket).Assembly.GetTypes()
        .Where(static type => !type.IsAbstract && type.IsSubclassOf(typeof(ResponsePacket)))
        .DistinctBy(ProtocolOf).ToDictionary(ProtocolOf));

    /// <summary>
    /// With this false, Json.NET writes answers in its default way and does not call WriteJson.
    /// </summary>
    public override bool CanWrite => false;

    /// <summary>
    /// Protocol is an instance member, so an object is needed to read it. A concrete answer class
    /// without a public parameterless constructor throws here and makes the whole table fail.
    /// </summary>
    private static Protocol ProtocolOf(Type type) => ((ResponsePacket)Activator.CreateInstance(type)!).Protocol;

    public override ResponsePacket? ReadJson(JsonReader reader, Type objectType, ResponsePacket? existingValue, bool hasExistingValue,
        JsonSerializer serializer)
    {
        if (reader.TokenType == JsonToken.Null)
            return null;
        // Consumes the entire value, so the reader is left in the right place even when the result
        // is null.
        var answer = JToken.Load(reader);
        // TryParse accepts a name or a number, and returns false for a missing field. An undefined
        // number also parses, but then finds no class, so it too ends as null. Arrays and plain
        // values stop at the JObject test.
        return answer is JObject && Enum.TryParse<Protocol>((string?)answer[nameof(ResponsePacket.Protocol)], out var protocol)
            && Classes.Value.TryGetValue(protocol, out var type)
            ? (ResponsePacket?)answer.ToObject(type, serializer) : null;
    }

    public override void WriteJson(JsonWriter writer, ResponsePacket? value, JsonSerializer serializer) =>
        throw new NotSupportedException();
}
