using System.Numerics;

namespace Zorv.Engine;

public sealed class ZorvBloomSettings : Asset
{
    public bool Enable { get; set; }
    public float Intensity { get; set; } = 1;
    public float Threshold { get; set; } = 1;
    public float SoftKnee { get; set; } = 0.5f;
    public float Clamp { get; set; } = 65472;
    public int Diffusion { get; set; } = 7;
    public float AnamorphicRatio { get; set; }
    public Color Color { get; set; } = Color.White;
}

/// <summary>The bright parts of a picture, ever smaller and back again, as a glow to lay over it.</summary>
internal sealed class Bloom
{
    private const int MostLevels = 16;

    private readonly Material material = new("bloom");
    private readonly Texture?[] down = new Texture?[MostLevels], up = new Texture?[MostLevels];

    /// <summary>How far the samples of the glow lie apart when it is laid over the picture.</summary>
    public float SampleScale { get; private set; }

    /// <summary>
    /// `share` is how large the glow begins, against the usual half; `strength` is what it is multiplied by. A `plain` one is no brighter
    /// than white, which is quicker to read without a graphics card.
    /// </summary>
    public Texture Spread(IGraphicsDevice device, Texture source, ZorvBloomSettings settings, float share = 1, float strength = 1,
        bool isPlain = false)
    {
        var ratio = Math.Clamp(settings.AnamorphicRatio, -1, 1);
        var width = Math.Max(1, (int)MathF.Floor(source.Width * share / (2 - Math.Max(0, -ratio))));
        var height = Math.Max(1, (int)MathF.Floor(source.Height * share / (2 - Math.Max(0, ratio))));
        (var levels, SampleScale) = UIRenderPass.BloomLevels(width, height, settings.Diffusion);
        var threshold = ToLinear(settings.Threshold);
        var knee = threshold * settings.SoftKnee + 0.00001f;
        material.Set("_SampleScale", SampleScale);
        material.Set("_Threshold", new Vector4(threshold, threshold - knee, 2 * knee, 0.25f / knee));
        material.Set("_Params", ToLinear(settings.Clamp));

        var last = source;
        for (var i = 0; i < levels; i++)
        {
            UIRenderPass.Fit(ref down[i], width, height, TextureKind.BrightTarget);
            UIRenderPass.Fit(ref up[i], width, height, isPlain && i == 0 ? TextureKind.Target : TextureKind.BrightTarget);
            Run(device, last, down[i]!, i == 0 ? "bloombright" : "bloomsmaller");
            last = down[i]!;
            width = Math.Max(1, width / 2);
            height = Math.Max(1, height / 2);
        }
        for (var i = levels - 2; i >= 0; i--)
        {
            material.Set("_BloomTex", down[i]);
            material.Set("_Strength", i == 0 ? strength : 1);
            Run(device, last, up[i]!, "bloomlarger");
            last = up[i]!;
        }
        return last;
    }

    /// <summary>The picture with its glow.</summary>
    public void Draw(IGraphicsDevice device, Texture source, Texture destination, ZorvBloomSettings settings)
    {
        var glow = Spread(device, source, settings);
        material.Set("_Bloom_Settings", new Vector4(SampleScale, MathF.Pow(2, settings.Intensity / 10) - 1, 0, 0));
        material.Set("_Bloom_Color",
            new Vector4(ToLinear(settings.Color.R), ToLinear(settings.Color.G), ToLinear(settings.Color.B), settings.Color.A));
        material.Set("_BloomTex", glow);
        Run(device, source, destination, "bloom");
    }

    private void Run(IGraphicsDevice device, Texture from, Texture to, string shader)
    {
        material.Shader = shader;
        device.SetTarget(to.Handle, 0, 0, to.Width, to.Height);
        RenderPipeline.Blit(device, from, material);
    }

    private static float ToLinear(float value) => value <= 0.04045f ? value / 12.92f : MathF.Pow((value + 0.055f) / 1.055f, 2.4f);
}
