namespace Zorv.Presentation;

/// <summary>
/// Gives one renderer values of its own: in a material copy where the player's options ask for that, else over the material that
/// it shares. The picture is the same. Two numbers and two colours may be moved by animations.
/// </summary>
public abstract class ShaderInstanceControllerBase : Behaviour
{
    [Authored]
    public sealed class AnimatableFloat
    {
        public string Name = "";
        public float Value;
    }

    [Authored]
    public sealed class AnimatableColor
    {
        public string Name = "";
        public Color Value = Color.White;
    }

    private Material? original;

    public AnimatableFloat AnimateFloat0 = new(), AnimateFloat1 = new();
    public AnimatableColor AnimateColor0 = new(), AnimateColor1 = new();

    /// <summary>What is written to; null without a renderer.</summary>
    private MaterialProperties? target;

    public float AnimatableFloat0 { get => AnimateFloat0.Value; set => AnimateFloat0.Value = value; }
    public float AnimatableFloat1 { get => AnimateFloat1.Value; set => AnimateFloat1.Value = value; }
    public Color AnimatableColor0 { get => AnimateColor0.Value; set => AnimateColor0.Value = value; }
    public Color AnimatableColor1 { get => AnimateColor1.Value; set => AnimateColor1.Value = value; }

    public bool IsMatInstance => target is Material own && !ReferenceEquals(own, original);

    protected override void OnCreate()
    {
        if (GetComponent<Renderer>() is not Renderer renderer)
            return;
        original = renderer.CurrentMaterial;
        target = GraphicsManager.IsAlive && GraphicsManager.Instance.UsePipelineBatcher ? renderer.OwnMaterial
            : renderer.Overrides ??= new MaterialProperties();
        Push();
    }

    protected override void LateUpdate() => Push();

    protected override void OnDestroy()
    {
        if (IsMatInstance)
            Destroy((Material)target!);
    }

    /// <summary>Equal values cost nothing.</summary>
    private void Push()
    {
        Write(AnimateFloat0.Name, AnimateFloat0.Value);
        Write(AnimateFloat1.Name, AnimateFloat1.Value);
        Write(AnimateColor0.Name, AnimateColor0.Value);
        Write(AnimateColor1.Name, AnimateColor1.Value);
    }

    /// <summary>A name that the shader doesn't know is left alone.</summary>
    private bool Knows(string name) => name != "" && target != null && original?.Has(name) == true;

    protected void Write(string name, float value)
    {
        if (Knows(name))
            target!.Set(name, value);
    }

    private void Write(string name, Color value)
    {
        if (Knows(name))
            target!.Set(name, value);
    }

    protected void Write(string name, Texture? value)
    {
        if (Knows(name))
            target!.Set(name, value);
    }

    protected float Read(string name) => !Knows(name) ? 0 : target!.Has(name) ? target.GetFloat(name) : original!.GetFloat(name);

    protected Texture? ReadTexture(string name) => Knows(name) ? target!.GetTexture(name) ?? original!.GetTexture(name) : null;
}

/// <summary>How full something is. On a widget, that is a filled sprite.</summary>
public sealed class ShaderGaugeController : ShaderInstanceControllerBase
{
    public string gaugePropertyName = "", gradationPropertyName = "";

    private Sprite? Gauge => GetComponent<Sprite>() is Sprite { Type: SpriteType.Filled } sprite ? sprite : null;

    public float FillAmount
    {
        get => Gauge?.FillAmount ?? Read(gaugePropertyName);
        set
        {
            if (Gauge is Sprite sprite)
                sprite.FillAmount = value;
            else
                Write(gaugePropertyName, Math.Clamp(value, 0, 1));
        }
    }

    public float Gradation { get => Read(gradationPropertyName); set => Write(gradationPropertyName, Math.Clamp(value, 0, 1)); }
}

public sealed class ShaderTextureController : ShaderInstanceControllerBase
{
    public string texturePropertyName = "_MainTex";

    public Texture? Texture { get => ReadTexture(texturePropertyName); set => Write(texturePropertyName, value); }
}

/// <summary>Remembers with which materials the renderers below it began, and destroys the copies that they wear in the end.</summary>
public sealed class MaterialInstanceMonitor : Behaviour
{
    private readonly Dictionary<Renderer, Material> matAssetsDic = [];

    public Action? OnDestroyCallback { get; set; }

    protected override void OnCreate()
    {
        foreach (var renderer in GetComponentsInChildren<Renderer>(includeInactive: true))
            matAssetsDic[renderer] = renderer.CurrentMaterial;
    }

    public bool IsMaterialInstanced(Renderer? rend, int matIndex) =>
        rend != null && matIndex == 0 && matAssetsDic.TryGetValue(rend, out var asset) && !ReferenceEquals(rend.CurrentMaterial, asset);

    public void ResetMaterialsToAssets(Renderer? rend)
    {
        if (!IsMaterialInstanced(rend, 0))
            return;
        DestroyCopy(rend!.CurrentMaterial);
        rend.Material = matAssetsDic[rend];
    }

    protected override void OnDestroy()
    {
        foreach (var (renderer, asset) in matAssetsDic)
            if (renderer is not null && !ReferenceEquals(renderer.CurrentMaterial, asset))
                DestroyCopy(renderer.CurrentMaterial);
        OnDestroyCallback?.Invoke();
    }

    /// <summary>A switcher may have put on a material that others share.</summary>
    private static void DestroyCopy(Material worn)
    {
        if (worn != null && worn.Name.EndsWith(Material.InstanceMark, StringComparison.Ordinal))
            Destroy(worn);
    }
}
