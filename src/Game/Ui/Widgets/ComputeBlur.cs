using System.Collections;

namespace Zorv.Ui;

/// Shows a blurred picture of what lies behind a popup.
public sealed class ComputeBlur : Behaviour
{
    public enum SourceType
    {
        SourceTexture,

        /// The frame before the interface was drawn.
        GrabTexture,
        CaptureScreen,
        TargetObjects,
    }

    private const string BeforeInterface = "_BeforeUIColorTexture";

    public Texture? source;
    public Picture? textureUI;
    public SourceType sourceType = SourceType.GrabTexture;
    public bool blurPerFrame;

    /// Each step halves the picture.
    public int iteration = 4;

    private ScreenBlur? blur;

    protected override void OnEnable()
    {
        textureUI ??= GetComponent<Picture>();
        if (textureUI == null)
            return;
        if (sourceType != SourceType.SourceTexture)
            GraphicsManager.Instance.RequestUseGrabTexture(this);
        StartRoutine(CoBlur());
    }

    protected override void OnDisable()
    {
        if (sourceType != SourceType.SourceTexture && GraphicsManager.IsAlive)
            GraphicsManager.Instance.FinishUseGrabTexture(this);
        if (textureUI != null)
            textureUI.Texture = null;
        blur?.Dispose();
        blur = null;
    }

    private IEnumerator CoBlur()
    {
        do
        {
            // The picture is there once a frame was drawn with it.
            for (var i = 0; i < 2 && Found == null; i++)
                yield return null;
            if (Found is not { } picture)
                yield break;
            blur ??= new ScreenBlur(iteration);
            blur.Ask(picture);
            yield return null;
            textureUI!.Texture = blur.Result;
        }
        while (blurPerFrame);
    }

    private Texture? Found => sourceType == SourceType.SourceTexture ? source : MaterialProperties.Global.GetTexture(BeforeInterface);
}

/// A frame before the interface, torn now and then by a glitch.
public sealed class GlitchRGB : Behaviour
{
    public Picture? texture;
    public float intensity = 1, interval = 1;
    public bool drawBackground = true;

    private float elapsedTime, intensityValue;

    protected override void OnEnable()
    {
        elapsedTime = 0;
        texture ??= GetComponent<Picture>();
        if (texture == null || !drawBackground)
            return;
        GraphicsManager.Instance.RequestUseGrabTexture(this);
        texture.Drawing = material =>
        {
            material.Set("_PlayTime", elapsedTime);
            material.Set("_GlitchIntensity", intensityValue);
        };
    }

    protected override void OnDisable()
    {
        if (GraphicsManager.IsAlive)
            GraphicsManager.Instance.FinishUseGrabTexture(this);
        if (texture != null)
            texture.Drawing = null;
    }

    protected override void Update()
    {
        if (texture != null && texture.Texture == null && drawBackground)
            texture.Texture = MaterialProperties.Global.GetTexture("_BeforeUIColorTexture");
        elapsedTime += Time.Delta;
        var value = Utility.Ran.NextSingle() * intensity * Math.Max(interval + 1, 1);
        intensityValue = value <= intensity ? value : 0;
    }
}
