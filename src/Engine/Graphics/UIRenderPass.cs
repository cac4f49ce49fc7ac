using System.Numerics;

namespace Zorv.Engine;

/// <summary>How the interface comes over the game's picture.</summary>
public sealed class UIRenderPassSettings : Asset
{
    /// <summary>Keeps the game's picture as "_BeforeUIColorTexture", for things of the interface that blur it.</summary>
    public bool GrabRTBeforeUI { get; set; }

    /// <summary>Below 2 the interface is as large as the window's picture.</summary>
    public int UIRenderWidth { get; set; }
    public int UIRenderHeight { get; set; }

    /// <summary>Keeps the narrowest picture's width on a taller screen and leaves room for bars.</summary>
    public bool NeedsTopBottomLetterBox { get; set; }
    public float MostNarrowAspectRatio { get; set; } = 1.3333334f;
}

/// <summary>Lays the interface over what the cameras saw: copy, interface layers, bloom, letter box.</summary>
public sealed class UIRenderPass
{
    private const int MostLevels = 16;

    private readonly DrawingPass models = new(), bars = new();
    private readonly Material copy = new("copy");
    private readonly Bloom bloom = new();
    private Texture? output, unbloomed, grabbed;

    public UIRenderPassSettings PassSettings { get; set; } = new();

    public ZorvBloomSettings BloomSettings { get; set; } = new();

    private static int LayerOf(string name, int otherwise) => Layers.IndexOf(name) is >= 0 and var layer ? layer : otherwise;

    public static int InterfaceMask => 1 << LayerOf("UI", InterfaceRenderer.DefaultLayer) | AlwaysVisibleMask;

    private static int AlwaysVisibleMask => Layers.Mask("UIAlwaysVisible");

    private static int LetterBoxMask => Layers.Mask("LetterBox");

    /// <summary>Screens that hide the interface take its layers out.</summary>
    public int VisibleLayers { get; set; } = Layers.All;

    /// <summary>Everything that only this pass draws.</summary>
    public static int OwnMask => InterfaceMask | LetterBoxMask;

    /// <summary>What the interface's frame shows at an aspect: `top` is its upper edge, 1 without a letter box.</summary>
    public Matrix4x4 GetProjectionMatrixByAspect(float aspect, out float top)
    {
        var narrow = PassSettings.MostNarrowAspectRatio;
        var isBoxed = PassSettings.NeedsTopBottomLetterBox && aspect < narrow;
        top = isBoxed ? narrow / aspect : 1;
        // Everything on the interface's layers is near enough to be seen.
        return Projections.Flat(isBoxed ? narrow : aspect, top, -20, 20);
    }

    internal (int Width, int Height) Size =>
        PassSettings is { UIRenderWidth: >= 2, UIRenderHeight: >= 2 } own ? (own.UIRenderWidth, own.UIRenderHeight)
        : (Screen.Width, Screen.Height);

    /// <summary>Nothing needs the finished picture in a texture, so everything may be drawn straight into the window.</summary>
    internal bool IsDirect => !BloomSettings.Enable && Size == (Screen.Width, Screen.Height);

    /// <summary>The interface lets nothing of the game's picture through, and no copy of it is wanted.</summary>
    internal bool Hides(int cameraMask)
    {
        if (PassSettings.GrabRTBeforeUI)
            return false;
        var (width, height) = Size;
        var projection = GetProjectionMatrixByAspect((float)width / height, out _);
        return InterfaceCover.Find(InterfaceRenderer.Sorted(), MaskFor(cameraMask), HalfSeen(projection)).Batch >= 0;
    }

    private int MaskFor(int cameraMask) => InterfaceMask & (cameraMask & VisibleLayers | AlwaysVisibleMask);

    private static Vector2 HalfSeen(in Matrix4x4 projection) => new(1 / projection.M11, 1 / projection.M22);

    /// <summary>
    /// Without `game` the cameras have drawn into the window already, if there are any. `cameraMask` is what the last one draws.
    /// </summary>
    internal void Draw(IGraphicsDevice device, Texture? game, bool isDrawn, int cameraMask, FrameCapture? capture)
    {
        var (width, height) = Size;
        var isDirect = IsDirect && capture is null;
        if (PassSettings.GrabRTBeforeUI && game is not null)
            Grab(device, game);
        ScreenCapture.RunAsked(device);
        ScreenBlur.RunAsked(device);
        if (!isDirect)
            Fit(ref output, width, height,
                RenderPipeline.HasSmoothEdges && !BloomSettings.Enable ? TextureKind.SmoothTarget : TextureKind.Target);
        if (BloomSettings.Enable)
            Fit(ref unbloomed, width, height, TextureKind.Target);
        var target = isDirect ? 0 : (BloomSettings.Enable ? unbloomed! : output!).Handle;
        device.SetTarget(target, 0, 0, width, height);
        device.Clear(isDrawn ? null : Color.Black, depth: true);
        if (game is not null)
            RenderPipeline.Blit(device, game, PostProcess.Material);

        var projection = GetProjectionMatrixByAspect((float)width / height, out _);
        DrawLayers(device, models, MaskFor(cameraMask), projection);
        if (BloomSettings.Enable)
            bloom.Draw(device, unbloomed!, output!, BloomSettings);
        if (LetterBoxMask != 0)
        {
            // The bars lie over everything, and bloom has left a target whose depth was never set.
            device.Clear(null, depth: true);
            DrawLayers(device, bars, LetterBoxMask, projection);
        }
        if (isDirect)
            return;
        device.Resolve(output!.Handle);
        capture?.Finish(width, height, device.ReadPixels(output!.Handle, width, height));
        device.SetTarget(0, 0, 0, Screen.Width, Screen.Height);
        RenderPipeline.Blit(device, output!, copy);
    }

    /// <summary>Models and batches in turn, by queue; a model comes before a batch of the same one.</summary>
    private static void DrawLayers(IGraphicsDevice device, DrawingPass pass, int mask, in Matrix4x4 projection)
    {
        var view = new ViewPoint(default, Vector3.UnitX, Vector3.UnitY, Vector3.UnitZ);
        pass.Prepare(device, view, mask);
        device.SetView(projection, default, projection.M22);
        var batches = InterfaceRenderer.Sorted();
        var (cover, quad) = InterfaceCover.Find(batches, mask, HalfSeen(projection));
        var run = cover < 0 ? 0 : pass.Skip(batches[cover].Queue + 1);
        for (var i = Math.Max(0, cover); i < batches.Count; i++)
        {
            var batch = batches[i];
            if (batch.QuadCount == 0 || !Layers.Holds(mask, batch.Layer))
                continue;
            var before = run;
            run = pass.Draw(device, view, run, batch.Queue + 1);
            // Pictures lie flat, and models reach out of the plane: what comes later covers them all the same.
            if (run != before)
                device.Clear(null, depth: true);
            var first = i == cover ? quad : 0;
            device.Draw(batch.Call(device, first, batch.QuadCount - first));
        }
        pass.Draw(device, view, run);
    }

    private void Grab(IGraphicsDevice device, Texture game)
    {
        Fit(ref grabbed, game.Width, game.Height, TextureKind.Target);
        device.SetTarget(grabbed!.Handle, 0, 0, game.Width, game.Height);
        RenderPipeline.Blit(device, game, PostProcess.Material);
        if (!ReferenceEquals(MaterialProperties.Global.GetTexture("_BeforeUIColorTexture"), grabbed))
            MaterialProperties.Global.Set("_BeforeUIColorTexture", grabbed);
    }

    /// <summary>How many sizes the bloom goes through, and how far its samples lie apart.</summary>
    public static (int Levels, float SampleScale) BloomLevels(int width, int height, int diffusion)
    {
        var logs = MathF.Log2(Math.Max(width, height)) + Math.Min(diffusion, 10) - 10;
        return (Math.Clamp((int)MathF.Floor(logs), 1, MostLevels), 0.5f + logs - MathF.Floor(logs));
    }

    internal static void Fit(ref Texture? texture, int width, int height, TextureKind kind)
    {
        if (texture is { IsDestroyed: false, Handle: > 0 } && texture.Width == width && texture.Height == height && texture.Kind == kind)
            return;
        EngineObject.DestroyNow(texture);
        texture = Texture.Target(width, height, kind);
    }
}
