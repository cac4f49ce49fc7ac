/*
 * Gives cameras and surfaces three independent effects: one mirrors a camera's picture, one
 * renders a camera into a texture for a material and sizes a surface to match, and one puts a
 * blurred piece of the screen into a picture widget. Each sets itself up when it is enabled; the
 * last two then go on working in the late update. Disabling undoes the setup: the mirror returns
 * to normal, the texture is destroyed, the blur is disposed and the request for the grabbed
 * picture ends.
 */
using System.Numerics;

namespace Zorv.Presentation;

/// <summary>Mirrors what its camera shows.</summary>
public sealed class FxCameraFlip : Behaviour
{
    public bool flipHorizontal, flipVertical;

    protected override void OnEnable() => Flip(flipHorizontal, flipVertical);

    protected override void OnDisable() => Flip(false, false);

    private void Flip(bool isAcross, bool isUpright)
    {
        if (GetComponent<Camera>() is Camera camera)
            camera.Mirror = new Vector2(isAcross ? -1 : 1, isUpright ? -1 : 1);
    }
}

/// <summary>Shows what a camera sees on a surface, and makes the surface as large as another camera's view.</summary>
public sealed class FxRenderTexture : Behaviour
{
    private Texture? renderTexture;

    public Camera? Camera;
    public RenderUtility.CameraFindType FindCameraMode;
    public Renderer? TargetRenderer;
    public Material? Material;
    public string TexName = "_MainTex";

    /// <summary>A share of the screen's size.</summary>
    public float TexSize = 0.5f;
    public bool RenderOnUpdate;

    public Transform? ScaleTransform;

    /// <summary>Units a pixel, where no camera gives the size.</summary>
    public float TransformSize = 1;
    public bool DynamicScale;
    public Camera? ScaleCamera;
    public RenderUtility.CameraFindType FindScaleCameraMode;

    protected override LateStage LateStage => LateStage.Followers;

    protected override void OnEnable()
    {
        Camera = Camera == null ? RenderUtility.FindCamera(this, FindCameraMode) : Camera;
        Material = TargetRenderer == null ? Material : TargetRenderer.CurrentMaterial;
        if (Camera != null && Material != null && TexName != "")
        {
            // The size is fixed here until the next enable: with TexSize 0.5, a screen of 1920 by
            // 1080 gives 960 by 540.
            renderTexture = Texture.Target(Pixels(Screen.Width), Pixels(Screen.Height));
            Material.Set(TexName, renderTexture);
            Render();
        }
        InitScaleTransform();
    }

    private int Pixels(int screen) => Math.Max(1, (int)MathF.Round(TexSize * screen));

    protected override void LateUpdate()
    {
        if (DynamicScale)
            RefreshDynamicScale();
        if (RenderOnUpdate)
            Render();
    }

    protected override void OnDisable()
    {
        DestroyNow(renderTexture);
        // Render tests this field, so clearing it makes later calls do nothing until another
        // enable brings a new texture.
        renderTexture = null;
    }

    public void Render()
    {
        if (Camera != null && renderTexture != null)
            Camera.RenderInto(renderTexture);
    }

    private void InitScaleTransform()
    {
        // The camera is looked up only here, so DynamicScale switched on later has an effect only
        // where ScaleCamera is already set. The fixed scale is set once from pixels: TransformSize
        // 0.01 on 1920 by 1080 gives 19.2 by 10.8.
        if (DynamicScale)
        {
            ScaleCamera = ScaleCamera == null ? RenderUtility.FindCamera(this, FindScaleCameraMode) : ScaleCamera;
            RefreshDynamicScale();
        }
        else if (ScaleTransform != null && Camera != null)
            ScaleTransform.LocalScale = new Vector3(TransformSize * Screen.Width, TransformSize * Screen.Height,
                ScaleTransform.LocalScale.Z);
    }

    public void RefreshDynamicScale()
    {
        if (ScaleCamera == null || ScaleTransform == null)
            return;
        var height = RenderUtility.GetFrustumHeight(ScaleCamera, Vector3.Distance(ScaleCamera.Transform.Position, ScaleTransform.Position));
        ScaleTransform.LocalScale = new Vector3(height * ScaleCamera.CurrentAspect, height, ScaleTransform.LocalScale.Z);
    }
}

/// <summary>
/// A widget shows, blurred, the part of the game's picture that lies behind it. Hidden where the player wants no such passes.
/// </summary>
public sealed class FxComputeBlur : Behaviour
{
    private ScreenBlur? blur;
    private Picture? texture;
    private bool isSystemQualified, blurred;

    public bool blurPerFrame;

    /// <summary>Each pass halves the picture.</summary>
    public int iteration = 4;

    protected override LateStage LateStage => LateStage.Followers;

    protected override void OnCreate()
    {
        texture = GetComponent<Picture>();
        isSystemQualified = GraphicsManager.Instance.AllowPostProcessing;
        if (isSystemQualified)
            return;
        Log.Message("FxComputeBlur: System not qualified");
        if (texture != null)
            texture.Alpha = 0;
    }

    protected override void OnEnable()
    {
        if (!isSystemQualified || texture == null)
            return;
        GraphicsManager.Instance.RequestUseGrabTexture(this);
        // A blur that is not null also tells OnDisable that the request above was made and has to
        // be ended.
        blur = new ScreenBlur(iteration);
        blurred = false;
    }

    protected override void LateUpdate()
    {
        if (blur is null || texture == null)
            return;
        // Fetched in each frame and ahead of the test below, so that a single request still gets
        // its result shown when that comes in a later frame.
        if (blur.Result is Texture picture)
            texture.Texture = picture;
        // Without blurPerFrame one request is enough, but `blurred` stays false until the grabbed
        // texture exists, so the attempt is repeated till then.
        if (blurred && !blurPerFrame || MaterialProperties.Global.GetTexture("_BeforeUIColorTexture") is not Texture source)
            return;
        var camera = UIManager.Instance.DummyCamera;
        var (low, high) = (camera.WorldToViewport(texture.WorldCorners[0]), camera.WorldToViewport(texture.WorldCorners[2]));
        // Corners at (0.25, 0.25) and (0.75, 0.5) give the area (0.25, 0.25, 0.5, 0.25), which is
        // 960 by 270 pixels on a 1920 by 1080 screen.
        blur.Ask(source, new Vector4(low.X, low.Y, high.X - low.X, high.Y - low.Y),
            new Vector2((high.X - low.X) * Screen.Width, (high.Y - low.Y) * Screen.Height));
        blurred = true;
    }

    protected override void OnDisable()
    {
        if (blur is null)
            return;
        // The picture lets go of the result before the blur that made it is disposed.
        if (texture != null)
            texture.Texture = null;
        blur.Dispose();
        blur = null;
        if (GraphicsManager.IsAlive)
            GraphicsManager.Instance.FinishUseGrabTexture(this);
    }
}
