using System.Numerics;

namespace Zorv.Engine;

/// <summary>
/// A picture of the screen's size, taken when the next frame is drawn: of what a camera sees, or of some things of the interface
/// without all that lies around them.
/// </summary>
public sealed class ScreenCapture : IDisposable
{
    private static readonly List<ScreenCapture> Asked = [];

    private readonly Camera? camera;
    private readonly SceneObject[] things = [];
    private Texture? picture;

    public ScreenCapture(Camera camera)
    {
        this.camera = camera;
        Asked.Add(this);
    }

    public ScreenCapture(IEnumerable<SceneObject> things)
    {
        this.things = [.. things];
        Asked.Add(this);
    }

    /// <summary>Null until it is taken.</summary>
    public Texture? Result { get; private set; }

    internal static void RunAsked(IGraphicsDevice device)
    {
        foreach (var capture in Asked)
            capture.Run(device);
        Asked.Clear();
    }

    private void Run(IGraphicsDevice device)
    {
        UIRenderPass.Fit(ref picture, Screen.Width, Screen.Height, TextureKind.Target);
        if (camera != null)
            RenderPipeline.Draw(device, camera, picture!.Handle, Screen.Width, Screen.Height, isFirst: true);
        else
            DrawThings(device);
        Result = picture;
    }

    /// <summary>Widgets are parts of batches that hold their neighbours too; other things stand between them by their queue.</summary>
    private void DrawThings(IGraphicsDevice device)
    {
        var view = new ViewPoint(default, Vector3.UnitX, Vector3.UnitY, Vector3.UnitZ);
        var steps = new List<(int Queue, int First, Action Draw)>();
        foreach (var thing in things)
        {
            if (thing == null)
                continue;
            foreach (var widget in thing.GetComponentsInChildren<Widget>())
                for (var i = 0; i < widget.PlacedQuads.Count; i++)
                {
                    var ((batch, first), quads) = (widget.Places[i], widget.PlacedQuads[i]);
                    steps.Add((batch.Queue, first, () => device.Draw(batch.Call(device, first, quads))));
                }
            foreach (var renderer in thing.GetComponentsInChildren<Renderer>())
                if (renderer.ActiveAndEnabled)
                    steps.Add((renderer.CurrentMaterial.Queue, 0, () => renderer.Draw(device, view)));
        }
        device.SetTarget(picture!.Handle, 0, 0, picture.Width, picture.Height);
        device.Clear(Color.Clear, depth: true);
        var projection = RenderPipeline.InterfacePass.GetProjectionMatrixByAspect(Screen.Aspect, out _);
        device.SetView(projection, default, projection.M22);
        foreach (var step in steps.OrderBy(static step => step.Queue).ThenBy(static step => step.First))
            step.Draw();
    }

    public void Dispose()
    {
        Asked.Remove(this);
        EngineObject.DestroyNow(picture);
        picture = null;
        Result = null;
    }
}
