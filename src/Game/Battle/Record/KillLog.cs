/*
 * Records who was killed and when, and converts the record to and from JSON. KillLogCollection is
 * a plain list in order of insertion that allows duplicates; its attribute makes Json.NET use
 * KillLogCollectionConverter wherever the collection appears. The converter writes one compact
 * object but reads that form as well as an array of KillLog values.
 */
using System.Globalization;
using Newtonsoft.Json;

namespace Zorv.Battles;

public readonly struct KillLog(int frame, EntityId entityId) : IEquatable<KillLog>
{
    public int Frame { get; } = frame;
    public EntityId EntityId { get; } = entityId;

    public bool Equals(KillLog other) => Frame == other.Frame && EntityId == other.EntityId;

    public override bool Equals(object? other) => other is KillLog log && Equals(log);

    public override int GetHashCode() => EntityId.GetHashCode() ^ (Frame * 397);
}

[JsonConverter(typeof(KillLogCollectionConverter))]
public class KillLogCollection : List<KillLog>
{
    /// <summary>
    /// Frame first, whereas the JSON has the id as name and the frame as value.
    /// </summary>
    public void Add(int frame, EntityId target) => Add(new KillLog(frame, target));
}

/// One member per kill, unit id to frame. A unit that was killed twice stands twice under the same key, so the object is read
/// member by member.
public class KillLogCollectionConverter : JsonConverter<KillLogCollection>
{
    public override bool CanRead => true;
    public override bool CanWrite => true;

    public override void WriteJson(JsonWriter writer, KillLogCollection? value, JsonSerializer serializer)
    {
        if (value == null)
        {
            writer.WriteNull();
            return;
        }
        writer.WriteStartObject();
        foreach (var kill in value)
        {
            // Only UniqueId is written, and ReadJson rebuilds the EntityId from that number alone.
            writer.WritePropertyName(kill.EntityId.UniqueId.ToString(CultureInfo.InvariantCulture));
            writer.WriteValue(kill.Frame);
        }
        writer.WriteEndObject();
    }

    public override KillLogCollection? ReadJson(JsonReader reader, Type objectType, KillLogCollection? existingValue, bool hasExistingValue,
        JsonSerializer serializer)
    {
        // Kills are appended to a collection that is handed in, so entries already there remain.
        var kills = existingValue ?? [];
        switch (reader.TokenType)
        {
            case JsonToken.StartArray:
                kills.AddRange(serializer.Deserialize<List<KillLog>>(reader) ?? []);
                return kills;
            case JsonToken.StartObject:
                // Each round starts on a member's name and must end on the last token of its
                // value, so that the next Read finds another name or the closing brace.
                // {"7":120,"7":300} gives two kills of unit 7; a dictionary would keep only the
                // last.
                while (reader.Read() && reader.TokenType == JsonToken.PropertyName)
                {
                    var isUnit = int.TryParse((string)reader.Value!, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var id);
                    // Moves from the name to its value, which both branches below expect.
                    reader.Read();
                    // Members whose name is no int, or whose value is no integer, are passed over;
                    // Skip also steps across a nested object or array. A frame beyond the range of
                    // int throws.
                    if (isUnit && reader.TokenType == JsonToken.Integer)
                        kills.Add(Convert.ToInt32(reader.Value, CultureInfo.InvariantCulture), new EntityId(id));
                    else
                        reader.Skip();
                }
                return kills;
            default:
                throw new JsonSerializationException($"A kill log is an array or an object, not {reader.TokenType} ({reader.Path}).");
        }
    }
}
