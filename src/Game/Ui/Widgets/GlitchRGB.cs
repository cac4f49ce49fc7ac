namespace Zorv.Ui;

/// <summary>The frame before the interface, torn now and then by a glitch: on a plane of the scene, or on a picture.</summary>
public sealed class GlitchRGB : Behaviour
{
    public MeshRenderer? plane;
    public Picture? texture;

    /// <summary>Of the strongest glitch.</summary>
    public float intensity = 1;

    /// <summary>One frame out of this and one more has a glitch.</summary>
    public float interval = 1;

    public bool drawBackground = true;

    private Material? material;
    private float elapsedTime, intensityValue;

    protected override void OnCreate()
    {
        texture ??= GetComponent<Picture>();
        if (plane != null)
            plane.Material = material = new Material("glitchplane");
        else if (texture != null)
            texture.Material = material = new Material("glitch");
    }

    protected override void OnEnable()
    {
        elapsedTime = 0;
        if (material != null && drawBackground)
            GraphicsManager.Instance.RequestUseGrabTexture(this);
    }

    protected override void OnDisable()
    {
        if (GraphicsManager.IsAlive)
            GraphicsManager.Instance.FinishUseGrabTexture(this);
    }

    protected override void Update()
    {
        if (material == null)
            return;
        if (drawBackground && MaterialProperties.Global.GetTexture("_BeforeUIColorTexture") is Texture background)
            ShowBackground(background);
        material.Set("_PlayTime", elapsedTime);
        material.Set("_GlitchIntensity", intensityValue);
        elapsedTime += Time.Delta;
        var value = Utility.Ran.NextSingle() * intensity * Math.Max(interval + 1, 1);
        intensityValue = value <= intensity ? value : 0;
    }

    /// <summary>Another one after the window has changed its size.</summary>
    private void ShowBackground(Texture background)
    {
        if (plane != null)
            plane.Texture = background;
        else if (!ReferenceEquals(texture!.Texture, background))
            texture.Texture = background;
    }
}
