/*
 * Fits interface objects to the shape of the screen, and one kind of object to a camera's field of
 * view. The ScreenFitScaler family multiplies a factor into the local scale and remembers it, so
 * that Discard can divide it out again before Refresh applies a new one; a subclass supplies the
 * number through FindFactor. UIManualScaleByAspect keeps the same rule of taking back first, for
 * scales and offsets. WidgetToFullscreen sets absolute sizes instead, and has to switch off and
 * undo the SafeAreaScaler on its own object before it measures. These classes refresh on enabling
 * and on a manager's screen event, whereas MoveUIByFov looks at its camera in Update.
 */
using System.Numerics;

namespace Zorv.Ui;

/// <summary>Scales its object to the screen by a factor that it can take back.</summary>
public abstract class ScreenFitScaler : Behaviour
{
    /// <summary>
    /// The factor that LocalScale contains at present, 1 when there is none. Code that sets
    /// LocalScale outright in between makes the next Discard divide by something that is no longer
    /// in it.
    /// </summary>
    private float factor = 1;

    /// <summary>
    /// Asked by Refresh once the old factor is out of the scale. The result must not be 0, because
    /// Discard divides by it.
    /// </summary>
    protected abstract float FindFactor();

    /// <summary>Only the outermost of its kind scales.</summary>
    private bool IsNested
    {
        get
        {
            // Starts at the parent, so the object does not find itself, and compares exact types:
            // a SafeAreaScaler below a UIPlaceExtender still scales. Two nested factors of 1.2
            // would otherwise multiply to 1.44.
            for (var at = Transform.Parent; at is not null; at = at.Parent)
                foreach (var component in at.SceneObject.Components)
                    if (component.GetType() == GetType())
                        return true;
            return false;
        }
    }

    /// <summary>
    /// With the factor back at 1, a second call divides by 1 and changes nothing.
    /// </summary>
    public void Discard()
    {
        Transform.LocalScale /= factor;
        factor = 1;
    }

    public void Refresh()
    {
        // Comes before the nesting test, so an object that has been moved below another scaler of
        // its type loses its old factor too.
        Discard();
        if (IsNested)
            return;
        factor = FindFactor();
        Transform.LocalScale *= factor;
    }

    protected override void OnEnable()
    {
        Refresh();
        UIManager.Instance.OnScreenConfigChanged += Refresh;
    }

    /// <summary>
    /// Leaves the scale as it is; whoever needs the plain scale calls Discard, as
    /// WidgetToFullscreen does.
    /// </summary>
    protected override void OnDisable()
    {
        if (UIManager.IsAlive)
            UIManager.Instance.OnScreenConfigChanged -= Refresh;
    }

    /// <summary>Of the part of the screen that content may use.</summary>
    protected static float EffectiveAspect => Screen.Aspect / ScreenService.SafeAreaScaleFactor;
}

/// <summary>Keeps its object inside the safe area.</summary>
public sealed class SafeAreaScaler : ScreenFitScaler
{
    protected override float FindFactor()
    {
        // The wanted aspect exceeds that of the screen only where SafeAreaScaleFactor is below 1
        // and the screen is narrower than the standard. The division by what the indicator bar
        // leaves comes on top: a bar ratio of 0.05 turns 1 into about 1.053.
        var wanted = Math.Min(ScreenService.StandardAspectRatio, EffectiveAspect);
        return (wanted > Screen.Aspect ? wanted / Screen.Aspect : 1) / (1 - ScreenService.IndicatorBarRatio);
    }
}

/// <summary>Lets a background cover screens that are wider or narrower than it was drawn for.</summary>
public sealed class UIBackgroundExtender : ScreenFitScaler
{
    protected override float FindFactor()
    {
        // Between the narrow limit and the standard the factor is 1. Outside, it is the ratio to
        // the border that was passed: with a standard of 1.6, an aspect of 2 gives 1.25. Beyond
        // the widest aspect it grows no further.
        var wide = Math.Min(ScreenService.MostWideAspectRatio, EffectiveAspect);
        return wide > ScreenService.StandardAspectRatio ? wide / ScreenService.StandardAspectRatio
            : wide < ScreenService.MostNarrowAspectRatioDefault ? ScreenService.MostNarrowAspectRatioDefault / wide : 1;
    }
}

/// <summary>Lets a place that was drawn for wide screens fill high ones too, with all the characters in it.</summary>
public sealed class UIPlaceExtender : ScreenFitScaler
{
    private const float DrawnFor = 1.8f;

    /// <summary>
    /// An aspect of 1.5 gives 1.2, and 1.8 or more gives 1. Math.Clamp throws if its lower limit is
    /// above the upper one, so the narrow limit must not exceed DrawnFor.
    /// </summary>
    protected override float FindFactor() => DrawnFor / Math.Clamp(EffectiveAspect, ScreenService.MostNarrowAspectRatioDefault, DrawnFor);
}

/// <summary>Shrinks what would be higher than the window.</summary>
public sealed class UIHeightFit : ScreenFitScaler
{
    /// <summary>What the object needs, and what of the window belongs to others.</summary>
    public float Height, Taken;

    /// <summary>
    /// Never enlarges. A need of 1000 in a window of 720, of which 100 are taken, gives 0.62. A
    /// Height of 0 counts as not set. New values for Height or Taken show at the next Refresh.
    /// </summary>
    protected override float FindFactor() =>
        InterfaceRoot.Current is InterfaceRoot window && Height > 0 ? Math.Min(1, (window.VisibleHeight - Taken) / Height) : 1;
}

/// <summary>Scales and moves chosen objects, the more the further the screen is from the standard.</summary>
public sealed class UIManualScaleByAspect : Behaviour
{
    [Authored]
    public sealed class OffsetInfo
    {
        public Transform? Transform;
        /// <summary>
        /// AddFactor is no setting: Refresh stores there the rounded offset it has added, for
        /// Discard to subtract.
        /// </summary>
        public Vector3 MostWideAdd, MostNarrowAdd, AddFactor;
    }

    public float mostWideScale = 1, mostNarrowScale = 1.15f;
    public Transform[] scaleTransforms = [];
    public OffsetInfo[] offsetSettings = [];

    private float scaleFactor = 1;

    protected override void OnEnable()
    {
        Refresh();
        GraphicsManager.Instance.OnScreenResolutionChanged += Refresh;
    }

    protected override void OnDisable()
    {
        Discard();
        if (GraphicsManager.IsAlive)
            GraphicsManager.Instance.OnScreenResolutionChanged -= Refresh;
    }

    /// <summary>
    /// The arrays must hold the same objects until Discard has run, or a new one is divided by a
    /// factor it never received.
    /// </summary>
    public void Refresh()
    {
        Discard();
        var aspect = Screen.Aspect / ScreenService.SafeAreaScaleFactor;
        var isWide = aspect > ScreenService.StandardAspectRatio;
        // Runs from 0 at the standard aspect to 1 at the widest or narrowest one and stays 1
        // beyond. Halfway to the narrowest, a mostNarrowScale of 1.15 gives 1 + 0.15 * 0.5 =
        // 1.075.
        var share = isWide
            ? Math.Min((aspect - ScreenService.StandardAspectRatio) / (ScreenService.MostWideAspectRatio
                - ScreenService.StandardAspectRatio), 1)
            : Math.Min((ScreenService.StandardAspectRatio - aspect) / (ScreenService.StandardAspectRatio
                - ScreenService.MostNarrowAspectRatioDefault), 1);
        scaleFactor = 1 + ((isWide ? mostWideScale : mostNarrowScale) - 1) * Math.Max(share, 0);
        foreach (var node in scaleTransforms)
            node.LocalScale *= scaleFactor;
        foreach (var offset in offsetSettings)
        {
            if (offset.Transform is not Transform node)
                continue;
            var add = isWide ? offset.MostWideAdd : offset.MostNarrowAdd;
            offset.AddFactor = new Vector3(MathF.Round(share * add.X), MathF.Round(share * add.Y), 0);
            node.LocalPosition += offset.AddFactor;
        }
    }

    public void Discard()
    {
        foreach (var node in scaleTransforms)
            node.LocalScale /= scaleFactor;
        scaleFactor = 1;
        foreach (var offset in offsetSettings)
        {
            if (offset.Transform is Transform node)
                node.LocalPosition -= offset.AddFactor;
            offset.AddFactor = default;
        }
    }
}

/// <summary>Gives its widget the size of the whole screen, or of one side of it.</summary>
public sealed class WidgetToFullscreen : Behaviour
{
    public enum FitType
    {
        Fullscreen,
        FitWidth,
        FitHeight,
    }

    public FitType fitType;

    private Widget? widget;
    private SafeAreaScaler? safeAreaScaler;

    protected override void OnCreate() => (widget, safeAreaScaler) = (GetComponent<Widget>(), GetOrAddComponent<SafeAreaScaler>());

    protected override void OnEnable()
    {
        Refresh();
        GraphicsManager.Instance.OnScreenResolutionChanged += Refresh;
    }

    protected override void OnDisable()
    {
        if (GraphicsManager.IsAlive)
            GraphicsManager.Instance.OnScreenResolutionChanged -= Refresh;
    }

    /// <summary>
    /// Rounds to a whole number and raises an odd one by 1: 720.6 becomes 721 and then 722.
    /// </summary>
    private static float Even(float value) => (int)MathF.Round(value) is var rounded && rounded % 2 != 0 ? rounded + 1 : rounded;

    public void Refresh()
    {
        if (widget == null || !UIManager.IsAlive)
            return;
        // Disabling does not undo the scale, hence the explicit Discard. The scaler is switched on
        // again once the new size is set.
        safeAreaScaler!.Enabled = false;
        safeAreaScaler.Discard();
        widget.Edges = default;
        // The proportions are read before SetSize changes them; a height below 1 counts as 1,
        // which keeps the division from meeting zero.
        var (device, shape, z) = (GraphicsManager.Instance.DeviceAspect, widget.Width / Math.Max(1, widget.Height),
            Transform.LocalPosition.Z);
        var wide = device / ScreenService.StandardAspectRatio;
        switch (fitType)
        {
            case FitType.Fullscreen:
                Transform.Position = new Vector3(0, 0, Transform.Position.Z);
                // One side keeps its standard length and the other grows: at 1.25 times the
                // standard aspect the width is 1.25 times StandardWidth.
                widget.SetSize(new Vector2(wide > 1 ? Even(wide * ScreenService.StandardWidth) : ScreenService.StandardWidth,
                    wide < 1 ? Even(ScreenService.StandardHeight / wide) : ScreenService.StandardHeight));
                break;
            case FitType.FitWidth:
                Transform.LocalPosition = new Vector3(0, 0, z);
                var width = Even(Math.Max(wide, 1) * ScreenService.StandardWidth);
                widget.SetSize(new Vector2(width, Even(width / shape)));
                break;
            case FitType.FitHeight:
                Transform.LocalPosition = new Vector3(0, 0, z);
                // Screens narrower than MostNarrowAspectRatio count as that narrow, which limits
                // the height; on wide ones the divisor is 1.
                var height = Even(ScreenService.StandardHeight / Math.Min(Math.Max(ScreenService.MostNarrowAspectRatio,
                    device) / ScreenService.StandardAspectRatio, 1));
                widget.SetSize(new Vector2(Even(shape * height), height));
                break;
        }
        safeAreaScaler.Enabled = true;
    }
}

/// <summary>Keeps the seen size of interface objects while a camera zooms.</summary>
public sealed class MoveUIByFov : Behaviour
{
    public Camera? MyCamera;
    public Transform? RootUI;

    private float initialDistance, initialFovTangent, currentFov;

    /// <summary>
    /// Tangent of half the angle: dividing by 360 instead of 180 halves the degrees while turning
    /// them into radians.
    /// </summary>
    private static float Tangent(float degrees) => MathF.Tan(degrees * MathF.PI / 360);

    protected override void OnCreate()
    {
        if (MyCamera != null && RootUI != null)
        {
            initialDistance = RootUI.LocalPosition.Z;
            initialFovTangent = Tangent(MyCamera.FieldOfView);
        }
    }

    public void Initialize() => (initialFovTangent, initialDistance) = (0.08748866f, 11.4f);

    protected override void Update()
    {
        if (MyCamera == null || RootUI == null || MyCamera.FieldOfView == currentFov)
            return;
        currentFov = MyCamera.FieldOfView;
        // Distance times tangent stays constant, which keeps the seen size: half the tangent
        // doubles the distance. X and Y are set to 0 on the way.
        RootUI.LocalPosition = new Vector3(0, 0, initialFovTangent / Tangent(currentFov) * initialDistance);
    }
}
