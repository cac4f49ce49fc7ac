using System.Numerics;

namespace Zorv.Engine;

/// <summary>Blurs a picture, or a part of it, in passes that halve it. They run when the next frame is drawn.</summary>
public sealed class ScreenBlur(int passes) : IDisposable
{
    private static readonly List<ScreenBlur> Asked = [];

    private readonly Material first = new("blur"), halving = new("blur");
    private readonly Texture?[] buffers = new Texture?[Math.Max(1, passes)];
    private Texture? source;
    private int width, height;

    /// <summary>The last and smallest picture; null before the first blur.</summary>
    public Texture? Result { get; private set; }

    /// <summary>
    /// `part` is left, bottom, width and height as shares of the picture; `size` is how many pixels it covers on the screen.
    /// </summary>
    public void Ask(Texture picture, Vector4 part, Vector2 size)
    {
        source = picture;
        width = Math.Max(1, (int)MathF.Round(size.X));
        height = Math.Max(1, (int)MathF.Round(size.Y));
        first.Set("_Part", part);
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
        var (across, up) = (width, height);
        for (var i = 0; i < buffers.Length; i++)
        {
            // Even sizes keep the samples between the pixels.
            across = Even((across + 1) / 2);
            up = Even((up + 1) / 2);
            UIRenderPass.Fit(ref buffers[i], across, up, TextureKind.Target);
            device.SetTarget(buffers[i]!.Handle, 0, 0, across, up);
            RenderPipeline.Blit(device, last, i == 0 ? first : halving);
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
