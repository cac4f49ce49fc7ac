namespace Zorv.Engine;

/// Blurs a picture in passes that halve it. They run when the next frame is drawn.
public sealed class ScreenBlur(int passes) : IDisposable
{
    private const float HalvingPass = 2;

    private static readonly List<ScreenBlur> Asked = [];
    private static readonly Material Halving = MakeHalving();

    private readonly Texture?[] buffers = new Texture?[Math.Max(1, passes)];
    private Texture? source;

    /// The last and smallest picture; null before the first blur.
    public Texture? Result { get; private set; }

    private static Material MakeHalving()
    {
        var material = new Material("bloom");
        material.Set("_Pass", HalvingPass);
        return material;
    }

    public void Ask(Texture picture)
    {
        source = picture;
        if (!Asked.Contains(this))
            Asked.Add(this);
    }

    internal static void RunAsked(IGraphicsDevice device)
    {
        foreach (var blur in Asked)
            blur.Run(device);
        Asked.Clear();
    }

    private void Run(IGraphicsDevice device)
    {
        if (source is not { IsDestroyed: false } last)
            return;
        for (var i = 0; i < buffers.Length; i++)
        {
            // Even sizes keep the samples between the pixels.
            var (width, height) = (Even((last.Width + 1) / 2), Even((last.Height + 1) / 2));
            UIRenderPass.Fit(ref buffers[i], width, height, TextureKind.Target);
            device.SetTarget(buffers[i]!.Handle, 0, 0, width, height);
            RenderPipeline.Blit(device, last, Halving);
            last = buffers[i]!;
        }
        Result = last;

        static int Even(int size) => size + size % 2;
    }

    public void Dispose()
    {
        Asked.Remove(this);
        foreach (var buffer in buffers)
            EngineObject.DestroyNow(buffer);
        Array.Clear(buffers);
        Result = null;
    }
}
