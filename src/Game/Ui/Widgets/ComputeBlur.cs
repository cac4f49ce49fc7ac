using System.Collections;
using System.Numerics;

namespace Zorv.Ui;

/// <summary>Shows a blurred picture of what lies behind a popup.</summary>
public sealed class ComputeBlur : Behaviour
{
    public enum SourceType
    {
        SourceTexture,

        /// <summary>The frame before the interface was drawn.</summary>
        GrabTexture,

        /// <summary>What the current camera sees when the blur begins.</summary>
        CaptureScreen,

        /// <summary>`targets` alone.</summary>
        TargetObjects,
    }

    private const string BeforeInterface = "_BeforeUIColorTexture";

    public Texture? source;
    public Picture? textureUI;
    public SourceType sourceType = SourceType.GrabTexture;
    public bool blurPerFrame;

    /// <summary>Each step halves the picture.</summary>
    public int iteration = 4;

    public SceneObject[] targets = [];

    private ScreenBlur? blur;
    private ScreenCapture? capture;

    protected override void OnCreate()
    {
        textureUI ??= GetComponent<Picture>();
        CheckSafeAreaScale();
    }

    /// <summary>A notch must not leave a sharp edge beside the picture.</summary>
    public void CheckSafeAreaScale()
    {
        if (MathF.Abs(ScreenService.SafeAreaScaleFactor - 1) > 1e-6f)
            GetOrAddComponent<SafeAreaScaler>();
    }

    protected override void OnEnable()
    {
        if (textureUI == null || sourceType == SourceType.TargetObjects && targets.Length == 0)
        {
            Enabled = false;
            return;
        }
        if (sourceType == SourceType.GrabTexture)
            GraphicsManager.Instance.RequestUseGrabTexture(this);
        else if (sourceType == SourceType.TargetObjects)
            capture = new ScreenCapture(targets);
        else if (sourceType == SourceType.CaptureScreen && UIManager.Instance.CurrentCamera is Camera camera)
            capture = new ScreenCapture(camera);
        StartRoutine(CoBlur());
    }

    protected override void OnDisable()
    {
        FinishGrab();
        if (textureUI != null)
            textureUI.Texture = null;
        blur?.Dispose();
        capture?.Dispose();
        blur = null;
        capture = null;
    }

    private void FinishGrab()
    {
        if (sourceType == SourceType.GrabTexture && GraphicsManager.IsAlive)
            GraphicsManager.Instance.FinishUseGrabTexture(this);
    }

    private IEnumerator CoBlur()
    {
        do
        {
            // The picture is there once a frame was drawn with it.
            for (var i = 0; i < 2 && Found == null; i++)
                yield return null;
            if (Found is not Texture picture)
                yield break;
            var (part, size) = Region;
            (blur ??= new ScreenBlur(iteration)).Ask(picture, part, size);
            yield return null;
            textureUI!.Texture = blur.Result;
        }
        while (blurPerFrame);
        // No other copy of the frame is needed.
        FinishGrab();
    }

    private Texture? Found => sourceType switch
    {
        SourceType.SourceTexture => source,
        SourceType.GrabTexture => MaterialProperties.Global.GetTexture(BeforeInterface),
        _ => capture?.Result,
    };

    /// <summary>
    /// Where the widget lies on the screen, in shares of it, and its size in pixels. A texture of its own is taken whole.
    /// </summary>
    private (Vector4 Part, Vector2 Size) Region
    {
        get
        {
            var corners = textureUI!.WorldCorners;
            var (from, to) = (InterfaceRoot.WorldToScreen(corners[0]), InterfaceRoot.WorldToScreen(corners[2]));
            var (size, screen) = (Vector2.Max(to - from, Vector2.One), new Vector2(Screen.Width, Screen.Height));
            return (sourceType == SourceType.SourceTexture ? new Vector4(0, 0, 1, 1)
                : new Vector4(from / screen, size.X / screen.X, size.Y / screen.Y), size);
        }
    }
}
