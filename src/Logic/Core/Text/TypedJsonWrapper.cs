using Newtonsoft.Json;

namespace Zorv.Core;

/// <summary>Carries a value of abstract element classes inside a packet, as JSON text with type names.</summary>
public class TypedJsonWrapper<T>
{
    private T? instance;

    public TypedJsonWrapper()
    {
    }

    public TypedJsonWrapper(T value) => JsonWithType = JsonService.SerializeClass(value);

    public string? JsonWithType { get; set; }

    [JsonIgnore]
    public T? Instance => instance ??= string.IsNullOrEmpty(JsonWithType) ? default : JsonService.DeserializeClass<T>(JsonWithType);

    public static implicit operator TypedJsonWrapper<T>(T value) => new(value);
}
