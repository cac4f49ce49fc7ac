/*
 * Records who was killed at which frame and converts the list to and from compact JSON.
 * HeroSummary holds a KillLogCollection; the attribute on that type sends it through the
 * converter, which writes an object of unit ids and frames. Reading accepts that object or a plain
 * array.
 */
using System.Globalization;
using Newtonsoft.Json;

namespace Zorv.Battles;

public readonly struct KillLog(int frame, EntityId entityId) : IEquatable<KillLog>
{
    public int Frame { get; } = frame;

    public EntityId EntityId { get; } = entityId;

    public bool Equals(KillLog other) => Frame == other.Frame && EntityId == other.EntityId;

    public override bool Equals(object? obj) => obj is KillLog other && Equals(other);

    public override int GetHashCode() => EntityId.GetHashCode() ^ unchecked(Frame * 397);
}

/// <summary>
/// Without the converter, Json.NET would write this type as an array, since it is a list.
/// </summary>
[JsonConverter(typeof(KillLogCollectionConverter))]
public sealed class KillLogCollection : List<KillLog>
{
    public void Add(int frame, EntityId target) => Add(new KillLog(frame, target));
}

/// <summary>
/// One object whose keys are the killed units and whose values the frames. A unit that dies twice has its key twice, so it is read
/// token by token.
/// </summary>
public sealed class KillLogCollectionConverter : JsonConverter<KillLogCollection>
{
    public override bool CanRead => true;

    public override bool CanWrite => true;

    public override void WriteJson(JsonWriter writer, KillLogCollection? value, JsonSerializer serializer)
    {
        if (value is null)
        {
            writer.WriteNull();
            return;
        }
        writer.WriteStartObject();
        foreach (var kill in value)
        {
            // Unit 7 killed at frame 120 becomes "7":120. Only UniqueId is written, and ReadJson
            // rebuilds the id from it.
            writer.WritePropertyName(kill.EntityId.UniqueId.ToString(CultureInfo.InvariantCulture));
            writer.WriteValue(kill.Frame);
        }
        writer.WriteEndObject();
    }

    public override KillLogCollection ReadJson(JsonReader reader, Type objectType, KillLogCollection? existingValue, bool hasExistingValue,
        JsonSerializer serializer)
    {
        // HeroSummary.KillLog has no setter, so kills must be added to the list it already holds.
        var kills = existingValue ?? [];
        switch (reader.TokenType)
        {
            case JsonToken.StartArray:
                kills.AddRange(serializer.Deserialize<List<KillLog>>(reader) ?? []);
                return kills;
            case JsonToken.StartObject:
                // Each pass must consume one whole value, so that the next Read lands on a name or
                // the closing brace. {"7":120,"7":300,"x":[1]} gives two kills of unit 7 and skips
                // the array. A null frame is read as 0.
                while (reader.Read() && reader.TokenType == JsonToken.PropertyName)
                    if (int.TryParse((string)reader.Value!, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var id))
                        kills.Add(reader.ReadAsInt32() ?? 0, new EntityId(id));
                    else
                        reader.Skip();
                return kills;
            default:
                throw new JsonSerializationException(
                    $"A kill log must be an object or an array, not {reader.TokenType}, at '{reader.Path}'.");
        }
    }
}
