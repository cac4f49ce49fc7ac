using System.Numerics;

namespace Zorv.Engine;

/// <summary>Draws a frame: the cameras into the game's picture, then the interface over it.</summary>
public static class RenderPipeline
{
    private static readonly Queue<FrameCapture> Captures = new();
    private static Texture? game;

    private static readonly QuadBatch Square = new()
    {
        QuadCount = 1,
        Vertices =
        [
            new() { Position = new(-1, -1, 0), Uv = new(0, 1), Color = uint.MaxValue },
            new() { Position = new(1, -1, 0), Uv = new(1, 1), Color = uint.MaxValue },
            new() { Position = new(1, 1, 0), Uv = new(1, 0), Color = uint.MaxValue },
            new() { Position = new(-1, 1, 0), Uv = new(0, 0), Color = uint.MaxValue },
        ],
    };

    /// <summary>Size of the game's picture; 0 takes the window's.</summary>
    public static int RenderWidth { get; set; }
    public static int RenderHeight { get; set; }

    /// <summary>Of that width and height, for moments in which time counts more than sharpness.</summary>
    public static float Share { get; set; } = 1;

    /// <summary>Draws the game's picture that many times as wide and as high, which smoothes edges.</summary>
    public static int Supersampling { get; set; } = 1;

    /// <summary>Every edge of the game's picture is drawn with four samples.</summary>
    public static bool HasSmoothEdges { get; set; } = true;

    /// <summary>Glow and colours for cameras that want them.</summary>
    public static bool AllowsPostProcessing { get; set; }

    /// <summary>Smoothes edges in the finished picture, which costs less than four samples.</summary>
    public static bool SmoothesPicture { get; set; }

    public static UIRenderPass InterfacePass { get; } = new();

    /// <summary>Draws nothing without a device.</summary>
    public static void Draw()
    {
        var device = Graphics.Device;
        if (device is null)
        {
            while (Captures.TryDequeue(out var missed))
                missed.Finish(0, 0, []);
            return;
        }
        Light.Shine();
        var cameras = Camera.All;
        var mask = Layers.All;
        for (var i = 0; i < cameras.Count; i++)
            if (cameras[i].TargetTexture is not { IsDestroyed: false })
                mask = cameras[i].CullingMask;
        // A menu that fills the window hides what the cameras see.
        var isHidden = InterfacePass.Hides(mask);
        var isDrawn = false;
        Captures.TryDequeue(out var capture);
        // The game's picture is a texture only where somebody copies from it.
        var (width, height) = (Math.Max(1, (int)((RenderWidth > 0 ? RenderWidth : Screen.Width) * Supersampling * Share)),
            Math.Max(1, (int)((RenderHeight > 0 ? RenderHeight : Screen.Height) * Supersampling * Share)));
        var hasGlow = AllowsPostProcessing && !isHidden && WantsPostProcessing(cameras);
        var isDirect = capture is null && !hasGlow && !SmoothesPicture && InterfacePass.IsDirect
            && !InterfacePass.PassSettings.GrabRTBeforeUI && width == Screen.Width && height == Screen.Height;
        if (!isDirect)
            UIRenderPass.Fit(ref game, width, height, HasSmoothEdges && Supersampling == 1 ? TextureKind.SmoothTarget : TextureKind.Target);
        for (var i = 0; i < cameras.Count; i++)
        {
            var camera = cameras[i];
            if (camera.TargetTexture is { IsDestroyed: false } own)
            {
                Draw(device, camera, own.Handle, own.Width, own.Height, isFirst: false);
                device.Resolve(own.Handle);
                continue;
            }
            if (isHidden)
                continue;
            Draw(device, camera, isDirect ? 0 : game!.Handle, width, height, isFirst: !isDrawn);
            isDrawn = true;
        }
        ShadowMap.Forget();
        if (isDrawn && !isDirect)
        {
            device.Resolve(game!.Handle);
            PostProcess.Prepare(device, game, hasGlow, SmoothesPicture);
        }
        InterfacePass.Draw(device, isDrawn && !isDirect ? game : null, isDrawn, mask, capture);
    }

    private static bool WantsPostProcessing(IReadOnlyList<Camera> cameras)
    {
        for (var i = 0; i < cameras.Count; i++)
            if (cameras[i] is { PostProcessing: true, TargetTexture: null })
                return true;
        return false;
    }

    internal static void Draw(IGraphicsDevice device, Camera camera, int target, int width, int height, bool isFirst)
    {
        if (!camera.Orthographic)
            ShadowMap.Draw(device, camera);
        if (isFirst)
        {
            device.SetTarget(target, 0, 0, width, height);
            device.Clear(Color.Black, depth: true);
        }
        var part = camera.Viewport;
        device.SetTarget(target, (int)(part.X * width), (int)(part.Y * height), (int)(part.Z * width), (int)(part.W * height));
        if (camera.Clear != CameraClear.Nothing)
            device.Clear(camera.Clear == CameraClear.Color ? camera.Background : null, depth: true);
        var projection = camera.Projection;
        // The processor's time goes with the number of triangles, a card's doesn't.
        var view = Machine.HasGraphicsCard ? camera.ViewPoint
            : camera.ViewPoint with { Pixels = projection.M22 * part.W * height / 2, IsOrthographic = camera.Orthographic };
        camera.Pass.Prepare(device, view, camera.CullingMask & ~UIRenderPass.OwnMask);
        var whole = camera.View * projection;
        device.SetView(whole, view.Position, projection.M22);
        var seen = new Frustum(whole);
        camera.Pass.Draw(device, view, seen, 0, Material.Transparent);
        // After all that may hide it: the ground of a battle fills the picture.
        if (camera.Clear == CameraClear.Sky)
        {
            Sky.Draw(device, camera);
            device.SetView(whole, view.Position, projection.M22);
        }
        camera.Pass.Draw(device, view, seen, Material.Transparent, int.MaxValue);
    }

    /// <summary>Fills the whole target with a texture, through a material.</summary>
    internal static void Blit(IGraphicsDevice device, Texture source, Material material)
    {
        device.SetView(Matrix4x4.Identity, default, 1);
        device.Draw(new DrawCall
        {
            Geometry = Square.Prepare(device),
            Count = 6,
            Material = material,
            Texture = source,
            World = Matrix4x4.Identity,
            Tint = Color.White
        });
    }

    /// <summary>Keeps the next finished frame, interface included.</summary>
    public static FrameCapture Capture()
    {
        var capture = new FrameCapture();
        Captures.Enqueue(capture);
        return capture;
    }
}

/// <summary>A picture of one frame. Without a device it ends empty.</summary>
public sealed class FrameCapture : IWaitable
{
    public bool IsDone { get; private set; }

    public PictureFile? Picture { get; private set; }

    internal void Finish(int width, int height, byte[] pixels)
    {
        Picture = pixels.Length > 0 ? new PictureFile(width, height, pixels) : null;
        IsDone = true;
    }
}
