namespace Zorv.Presentation;

/// <summary>
/// A look that materials can take on: highlighted, greyed out, seen only within a frame. Read what it will change before
/// applying it, and give that back to undo it.
/// </summary>
public sealed class ShaderPresetData : DataAsset
{
    /// <summary>Null keeps the material's own. It isn't among what `Read` remembers.</summary>
    public string? Shader { get; set; }

    public ShaderKeywordInfo[] Keywords { get; set; } = [];
    public ShaderFloatInfo[] Floats { get; set; } = [];
    public ShaderVectorInfo[] Vectors { get; set; } = [];
    public ShaderColorInfo[] Colors { get; set; } = [];
    public ShaderTextureInfo[] Textures { get; set; } = [];

    private IEnumerable<ShaderPropertyInfo> Properties => [.. Floats, .. Vectors, .. Colors, .. Textures];

    public void Apply(Material? mat, bool applyShader)
    {
        if (mat == null)
            return;
        // First, so that everything else lands on the new one.
        if (Shader is string shader && applyShader)
            mat.Shader = shader;
        Apply(mat, Keywords, Properties);
    }

    public void Apply(IEnumerable<Material?>? mats, bool applyShader)
    {
        foreach (var mat in mats ?? [])
            Apply(mat, applyShader);
    }

    /// <summary>Gives back what `Read` has found.</summary>
    public static void Apply(Material? mat, IEnumerable<ShaderKeywordInfo>? keywords, IEnumerable<ShaderPropertyInfo>? properties)
    {
        if (mat == null)
            return;
        foreach (var keyword in keywords ?? [])
            keyword.Apply(mat);
        foreach (var property in properties ?? [])
            property.ApplyValue(mat);
    }

    /// <summary>The material's present values of everything that this look changes; null for a missing material.</summary>
    public void Read(Material? mat, out ShaderKeywordInfo[]? keywords, out ShaderPropertyInfo[]? properties)
    {
        keywords = null;
        properties = null;
        if (mat == null)
            return;
        keywords = Array.ConvertAll(Keywords,
            keyword => new ShaderKeywordInfo
            {
                KeywordName = keyword.KeywordName,
                KeywordEnable = mat.IsKeywordEnabled(keyword.KeywordName)
            });
        properties = [.. Properties.Where(property => mat.Has(property.PropertyName)).Select(property => Now(mat, property))];
    }

    private static ShaderPropertyInfo Now(Material mat, ShaderPropertyInfo property)
    {
        var name = property.PropertyName;
        return property switch
        {
            ShaderFloatInfo => new ShaderFloatInfo { PropertyName = name, Value = mat.GetFloat(name) },
            ShaderVectorInfo => new ShaderVectorInfo { PropertyName = name, Value = mat.GetVector(name) },
            ShaderColorInfo => new ShaderColorInfo { PropertyName = name, Value = mat.GetColor(name) },
            ShaderTextureInfo { useST: true } => new ShaderTextureInfo
            {
                PropertyName = name,
                Value = mat.GetTexture(name),
                useST = true,
                ScaleValue = mat.GetTextureScale(name),
                OffsetValue = mat.GetTextureOffset(name),
            },
            _ => new ShaderTextureInfo { PropertyName = name, Value = mat.GetTexture(name) },
        };
    }
}
