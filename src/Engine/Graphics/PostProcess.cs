namespace Zorv.Engine;

/// <summary>What is done to the finished picture of the game before the interface comes over it.</summary>
internal static class PostProcess
{
    private const float Glow = 0.35f;

    private static readonly ZorvBloomSettings Bright = new() { Threshold = 0.97f, SoftKnee = 0.4f, Diffusion = 8 };
    private static readonly Bloom Bloom = new();
    private static readonly Material Copy = new("copy"), Post = new("post");

    /// <summary>Lays the picture under the interface.</summary>
    public static Material Material { get; private set; } = Copy;

    /// <summary>After the last camera has drawn into `game`.</summary>
    public static void Prepare(IGraphicsDevice device, Texture game, bool hasGlow, bool isSmoothed)
    {
        Material = hasGlow || isSmoothed ? Post : Copy;
        Post.Set("_Glow", hasGlow ? 1 : 0);
        Post.Set("_Air", Lighting.Air);
        var isExact = (game.Width, game.Height) == RenderPipeline.InterfacePass.Size;
        Post.Shader = isSmoothed ? "smoothpost" : isExact ? "exactpost" : "post";
        if (!hasGlow)
            return;
        var glow = Bloom.Spread(device, game, Bright, share: 0.5f, strength: Glow, isPlain: !Machine.HasGraphicsCard);
        if (!ReferenceEquals(Post.GetTexture("_BloomTex"), glow))
            Post.Set("_BloomTex", glow);
    }
}
