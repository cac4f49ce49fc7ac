using System.Numerics;
using Newtonsoft.Json;

namespace Zorv.Engine;

public enum BlendMode
{
    /// <summary>Covers what is behind it.</summary>
    None,
    Normal,
    Additive,
    Multiply,
}

/// <summary>
/// A shader with its values, and how it joins what is drawn already. That, too, is kept as values, so that looks and fades
/// which know only names can change it: "_SrcBlend" and "_DstBlend" hold factors (0 nothing, 1 all, 2 what is there, 5 alpha,
/// 10 the rest of alpha), "_ZWrite" is 1 for what hides things behind it.
/// </summary>
public sealed class Material : MaterialProperties
{
    public const int Background = 1000, Geometry = 2000, Transparent = 3000;

    /// <summary>Ends the names of copies.</summary>
    public const string InstanceMark = " (Instance)";

    private const float Zero = 0, One = 1, Destination = 2, RestOfAlpha = 10;

    private static readonly int SourceBlend = IdOf("_SrcBlend"), DestinationBlend = IdOf("_DstBlend"), DepthWriting = IdOf("_ZWrite");

    private ShaderProgram shader;
    private int queue = -1;
    private BlendMode blend;

    public Material() : this("toon")
    {
    }

    public Material(string shader)
    {
        this.shader = ShaderProgram.Find(shader);
        Name = shader;
        Renew();
        Follow();
    }

    /// <summary>The values stay, as far as the other shader knows them.</summary>
    public string Shader
    {
        get => shader.Name;
        set
        {
            if (shader.Name == value)
                return;
            shader = ShaderProgram.Find(value);
            Renew();
            Changed(0);
        }
    }

    /// <summary>Lower ones are drawn first; -1 takes the shader's own place.</summary>
    public int Queue
    {
        get => queue >= 0 ? queue : shader.IsSolid && Blend == BlendMode.None ? Geometry : Transparent;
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
            Set(SourceBlend, value == BlendMode.Multiply ? Destination : One);
            Set(DestinationBlend, value switch { BlendMode.None => Zero, BlendMode.Additive => One, _ => RestOfAlpha });
        }
    }

    /// <summary>Its shader covers what is behind it, as long as nothing fades it.</summary>
    public bool IsSolid => shader.IsSolid;

    public bool WritesDepth
    {
        get => writesDepth;
        set => Set(DepthWriting, value ? 1 : 0);
    }

    private bool writesDepth;

    public bool TestsDepth { get; set; }
    public bool CullsBack { get; set; }

    /// <summary>The picture that it shows where its renderer brings none.</summary>
    public Texture? MainTexture
    {
        get => GetTexture("_MainTex");
        set => Set("_MainTex", value);
    }

    /// <summary>For files.</summary>
    [JsonProperty]
    private Dictionary<string, float> Floats
    {
        set => Fill(value, static number => new Vector4(number, 0, 0, 0));
    }

    [JsonProperty]
    private Dictionary<string, Color> Colors
    {
        set => Fill(value, static color => color.ToVector());
    }

    [JsonProperty]
    private Dictionary<string, Vector4> Vectors
    {
        set => Fill(value, static vector => vector);
    }

    private void Fill<T>(Dictionary<string, T> named, Func<T, Vector4> convert)
    {
        foreach (var (name, value) in named)
            Set(name, convert(value));
    }

    /// <summary>Shared by everything that needs nothing special.</summary>
    public static Material Sprite { get; } = new("sprite");
    public static Material Text { get; } = new("sprite");
    public static Material Skeleton { get; } = new("skeleton");
    public static Material Particle { get; } = new("particle");
    public static Material Line { get; } = new("line");
    public static Material Toon { get; } = new("toon");

    public override bool Has(int id) =>
        shader.Properties.ContainsKey(id) || id == SourceBlend || id == DestinationBlend || id == DepthWriting || base.Has(id);

    public Material Copy()
    {
        var copy = new Material(Shader) { Name = Name, queue = queue, TestsDepth = TestsDepth, CullsBack = CullsBack };
        copy.CopyFrom(this);
        return copy;
    }

    private protected override Vector4 Usual(int id)
    {
        if (id == SourceBlend)
            return new Vector4(One, 0, 0, 0);
        if (id == DestinationBlend)
            return new Vector4(shader.IsSolid || shader.IsCopy ? Zero : RestOfAlpha, 0, 0, 0);
        if (id == DepthWriting)
            return new Vector4(shader.IsSolid ? 1 : 0, 0, 0, 0);
        return shader.Properties.TryGetValue(id, out var property) ? property.Usual : default;
    }

    private protected override void Changed(int id)
    {
        base.Changed(id);
        if (id == 0 || id == SourceBlend || id == DestinationBlend || id == DepthWriting)
            Follow();
    }

    private void Renew()
    {
        TestsDepth = shader.IsSolid || !shader.IsCopy && shader.Define == "";
        CullsBack = shader.IsSolid;
    }

    private void Follow()
    {
        writesDepth = GetVector(DepthWriting).X > 0.5f;
        var (from, to) = (GetVector(SourceBlend).X, GetVector(DestinationBlend).X);
        var now = (from, to) switch
        {
            (Destination, _) => BlendMode.Multiply,
            (_, One) => BlendMode.Additive,
            (_, Zero) => BlendMode.None,
            _ => BlendMode.Normal,
        };
        if (blend == now)
            return;
        blend = now;
        Renderer.Regroup();
    }
}
