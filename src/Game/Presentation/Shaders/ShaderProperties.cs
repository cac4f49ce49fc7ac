/*
 * Holds single shader settings, a keyword or a typed property value, that can be written to a
 * material. `ShaderPresetData` keeps lists of them as a look, and also fills new ones with a
 * material's present values, so that the same `ApplyValue` both puts a look on and takes it off.
 */
using System.Numerics;

namespace Zorv.Presentation;

/// <summary>A switch of a shader, on or off.</summary>
public sealed class ShaderKeywordInfo
{
    public string KeywordName { get; set; } = "";
    public bool KeywordEnable { get; set; }

    /// <summary>
    /// Unlike `ApplyValue`, this needs a material; `ShaderPresetData.Apply` has checked for null
    /// before it gets here.
    /// </summary>
    public void Apply(Material mat) => mat.SetKeyword(KeywordName, KeywordEnable);
}

/// <summary>A value for one property. Materials without that property are left alone.</summary>
public abstract class ShaderPropertyInfo : IComparable<ShaderPropertyInfo>
{
    /// <summary>Its place in the shader's own list.</summary>
    public int ShaderPropertyIndex { get; set; } = -1;

    public string PropertyName { get; set; } = "";
    public bool IsHidden { get; set; }

    /// <summary>
    /// Sorts by place in the shader. An info whose index was left at -1 comes before those with a
    /// place, and null counts as lower still.
    /// </summary>
    public virtual int CompareTo(ShaderPropertyInfo? other) => ShaderPropertyIndex.CompareTo(other?.ShaderPropertyIndex ?? int.MinValue);

    public abstract void ApplyValue(Material? mat);

    /// <summary>
    /// True also proves that the material isn't null, which the `!` in the overrides relies on.
    /// </summary>
    protected bool IsIn(Material? mat) => mat != null && mat.Has(PropertyName);
}

public sealed class ShaderFloatInfo : ShaderPropertyInfo
{
    public float Value { get; set; }
    public bool IsRange { get; set; }
    public float RangeMin { get; set; }
    public float RangeMax { get; set; }

    public override void ApplyValue(Material? mat)
    {
        if (IsIn(mat))
            mat!.Set(PropertyName, Value);
    }
}

public sealed class ShaderVectorInfo : ShaderPropertyInfo
{
    public Vector4 Value { get; set; }

    public override void ApplyValue(Material? mat)
    {
        if (IsIn(mat))
            mat!.Set(PropertyName, Value);
    }
}

public sealed class ShaderColorInfo : ShaderPropertyInfo
{
    public Color Value { get; set; }

    public override void ApplyValue(Material? mat)
    {
        if (IsIn(mat))
            mat!.Set(PropertyName, Value);
    }
}

public sealed class ShaderTextureInfo : ShaderPropertyInfo
{
    public Texture? Value { get; set; }
    public bool useST { get; set; }
    public Vector2 ScaleValue { get; set; } = Vector2.One;
    public Vector2 OffsetValue { get; set; }

    public override void ApplyValue(Material? mat)
    {
        if (!IsIn(mat))
            return;
        // A null texture is written too, so a look can clear a slot, and undoing can bring back an
        // empty one.
        mat!.Set(PropertyName, Value);
        // Without `useST` the material keeps its own scale and offset, and `ShaderPresetData.Read`
        // doesn't note them either.
        if (!useST)
            return;
        mat.SetTextureScale(PropertyName, ScaleValue);
        mat.SetTextureOffset(PropertyName, OffsetValue);
    }
}
