using System.Numerics;

namespace Zorv.Engine;

public enum BlendMode
{
    /// <summary>Covers what is behind it.</summary>
    None,
    Normal,
    Additive,
    Multiply,
}

/// <summary>Named values for a shader. Names that the shader doesn't know keep their values.</summary>
public class MaterialProperties
{
    private static readonly Dictionary<string, int> Ids = new(StringComparer.Ordinal);

    private readonly Dictionary<int, Vector4> values = [];
    private readonly Dictionary<int, Texture?> textures = [];

    /// <summary>For every material, where it sets no value of its own.</summary>
    public static MaterialProperties Global { get; } = new();

    /// <summary>Rises with every change.</summary>
    public int Version { get; private set; }

    /// <summary>A name's number, the same for the whole run.</summary>
    public static int IdOf(string name)
    {
        lock (Ids)
        {
            if (!Ids.TryGetValue(name, out var id))
                Ids[name] = id = Ids.Count;
            return id;
        }
    }

    public void Set(string name, float value) => Set(IdOf(name), new Vector4(value, 0, 0, 0));

    public void Set(string name, Vector4 value) => Set(IdOf(name), value);

    public void Set(string name, Color value) => Set(IdOf(name), value.ToVector());

    public void Set(string name, Texture? value)
    {
        textures[IdOf(name)] = value;
        Version++;
    }

    public void Set(int id, Vector4 value)
    {
        if (values.TryGetValue(id, out var old) && old == value)
            return;
        values[id] = value;
        Version++;
    }

    /// <summary>0 for a name without a value.</summary>
    public float GetFloat(string name) => GetVector(name).X;

    public Vector4 GetVector(string name) => values.GetValueOrDefault(IdOf(name));

    public Color GetColor(string name) => Color.FromVector(GetVector(name));

    public Texture? GetTexture(string name) => textures.GetValueOrDefault(IdOf(name)) is { } texture && texture != null ? texture : null;

    public bool Has(string name) => values.ContainsKey(IdOf(name)) || textures.ContainsKey(IdOf(name));

    public bool TryGet(int id, out Vector4 value) => values.TryGetValue(id, out value);

    public bool TryGet(int id, out Texture? value) => textures.TryGetValue(id, out value);

    public void Clear()
    {
        values.Clear();
        textures.Clear();
        Version++;
    }

    internal void CopyFrom(MaterialProperties other)
    {
        foreach (var (id, value) in other.values)
            values[id] = value;
        foreach (var (id, texture) in other.textures)
            textures[id] = texture;
        Version++;
    }
}

/// <summary>A shader with its values, and how it joins what is drawn already.</summary>
public sealed class Material : MaterialProperties
{
    public const int Geometry = 2000, Transparent = 3000;

    private static readonly string[] Shaders = ["toon", "unlit", "particle", "sprite", "skeleton", "line", "copy", "bloom", "blur", "glitch", "glitchplane"];

    private int queue = -1;

    public Material(string shader)
    {
        if (!Shaders.Contains(shader))
            throw new ArgumentException($"There is no shader '{shader}'; there are {string.Join(", ", Shaders)}.", nameof(shader));
        Shader = shader;
        IsSolid = shader is "toon" or "unlit" or "glitchplane";
        Blend = shader is "copy" or "bloom" or "blur" || IsSolid ? BlendMode.None : BlendMode.Normal;
        WritesDepth = TestsDepth = IsSolid;
        TestsDepth |= shader is "particle" or "line" or "sprite" or "skeleton";
        CullsBack = IsSolid;
    }

    public string Shader { get; }

    private bool IsSolid { get; }

    /// <summary>Lower ones are drawn first; -1 takes the shader's own place.</summary>
    public int Queue
    {
        get => queue >= 0 ? queue : IsSolid && Blend == BlendMode.None ? Geometry : Transparent;
        set
        {
            if (queue == value)
                return;
            queue = value;
            Renderer.Regroup();
        }
    }

    public BlendMode Blend
    {
        get => blend;
        set
        {
            if (blend == value)
                return;
            blend = value;
            Renderer.Regroup();
        }
    }

    private BlendMode blend;

    public bool WritesDepth { get; set; }
    public bool TestsDepth { get; set; }
    public bool CullsBack { get; set; }

    /// <summary>Shared by everything that needs nothing special.</summary>
    public static Material Sprite { get; } = new("sprite");
    public static Material Text { get; } = new("sprite");
    public static Material Skeleton { get; } = new("skeleton");
    public static Material Particle { get; } = new("particle");
    public static Material Line { get; } = new("line");
    public static Material Toon { get; } = new("toon");

    public Material Copy()
    {
        var copy = new Material(Shader) { queue = queue, Blend = Blend, WritesDepth = WritesDepth, TestsDepth = TestsDepth, CullsBack = CullsBack };
        copy.CopyFrom(this);
        return copy;
    }
}
