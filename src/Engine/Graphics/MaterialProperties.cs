using System.Collections.Concurrent;
using System.Numerics;

namespace Zorv.Engine;

/// <summary>Named values for a shader. Names that the shader doesn't know keep their values.</summary>
public class MaterialProperties : DataAsset
{
    private static readonly ConcurrentDictionary<string, int> Ids = new(StringComparer.Ordinal);
    private static int lastId;

    private readonly Dictionary<int, Vector4> values = [];
    private readonly Dictionary<int, Texture?> textures = [];

    /// <summary>For every material, where it sets no value of its own.</summary>
    public static MaterialProperties Global { get; } = new();

    /// <summary>Rises with every change.</summary>
    [Newtonsoft.Json.JsonIgnore]
    public int Version { get; private protected set; }

    /// <summary>A name's number, the same for the whole run and above 0.</summary>
    public static int IdOf(string name) =>
        Ids.TryGetValue(name, out var id) ? id : Ids.GetOrAdd(name, static _ => Interlocked.Increment(ref lastId));

    public void Set(string name, float value) => Set(IdOf(name), new Vector4(value, 0, 0, 0));

    public void Set(string name, Vector4 value) => Set(IdOf(name), value);

    public void Set(string name, Color value) => Set(IdOf(name), value.ToVector());

    public void Set(string name, Texture? value) => Set(IdOf(name), value);

    public void Set(int id, float value) => Set(id, new Vector4(value, 0, 0, 0));

    public void Set(int id, Texture? value)
    {
        textures[id] = value;
        Changed(id);
    }

    public void Set(int id, Vector4 value)
    {
        if (values.TryGetValue(id, out var old) && old == value)
            return;
        values[id] = value;
        Changed(id);
    }

    /// <summary>Takes a value out again, so that the shader's own holds.</summary>
    public void Remove(string name)
    {
        var id = IdOf(name);
        if (values.Remove(id) | textures.Remove(id))
            Changed(id);
    }

    /// <summary>0 for a name without a value.</summary>
    public float GetFloat(string name) => GetVector(IdOf(name)).X;

    public Vector4 GetVector(string name) => GetVector(IdOf(name));

    public Vector4 GetVector(int id) => values.TryGetValue(id, out var value) ? value : Usual(id);

    public Color GetColor(string name) => Color.FromVector(GetVector(IdOf(name)));

    public Texture? GetTexture(string name) => GetTexture(IdOf(name));

    public Texture? GetTexture(int id) => textures.GetValueOrDefault(id) is Texture texture && texture != null ? texture : null;

    public bool Has(string name) => Has(IdOf(name));

    /// <summary>A material also has what its shader takes.</summary>
    public virtual bool Has(int id) => values.ContainsKey(id) || textures.ContainsKey(id);

    /// <summary>A switch of the shader; one that it doesn't know is kept all the same.</summary>
    public void SetKeyword(string keyword, bool isOn) => Set(IdOf(keyword), isOn ? 1 : 0);

    public bool IsKeywordEnabled(string keyword) => GetFloat(keyword) > 0.5f;

    public void SetTextureScale(string name, Vector2 scale) => SetTexturePlace(name, scale, GetTextureOffset(name));

    public void SetTextureOffset(string name, Vector2 offset) => SetTexturePlace(name, GetTextureScale(name), offset);

    public Vector2 GetTextureScale(string name) => GetTexturePlace(name) is var place ? new Vector2(place.X, place.Y) : default;

    public Vector2 GetTextureOffset(string name) => GetTexturePlace(name) is var place ? new Vector2(place.Z, place.W) : default;

    private void SetTexturePlace(string name, Vector2 scale, Vector2 offset) => Set(PlaceOf(name), new Vector4(scale, offset.X, offset.Y));

    private Vector4 GetTexturePlace(string name) =>
        IdOf(PlaceOf(name)) is var id && values.TryGetValue(id, out var place) ? place : new Vector4(1, 1, 0, 0);

    /// <summary>Where the shader looks for a picture's scale and offset.</summary>
    private static string PlaceOf(string texture) => texture + "_ST";

    public bool TryGet(int id, out Vector4 value) => values.TryGetValue(id, out value);

    public bool TryGet(int id, out Texture? value) => textures.TryGetValue(id, out value);

    public void Clear()
    {
        values.Clear();
        textures.Clear();
        Changed(0);
    }

    public void CopyFrom(MaterialProperties other)
    {
        foreach (var (id, value) in other.values)
            values[id] = value;
        foreach (var (id, texture) in other.textures)
            textures[id] = texture;
        Changed(0);
    }

    private protected virtual Vector4 Usual(int id) => default;

    /// <summary>`id` is 0 when several have changed.</summary>
    private protected virtual void Changed(int id) => Version++;
}
