/*
 * Moves, turns and scales effects in relation to cameras or targets, and winds up trails in slow
 * motion. The billboards turn towards a camera that was chosen at creation, FxFollower eases
 * towards a place in its target's frame, and FxKeepScreenSpaceSize derives its scale from the
 * height of the camera's view at its own distance. These work in the late update, whereas
 * FxTrailTimeScale works in the ordinary one. The follower and the size keeper depend on values
 * stored earlier, so their setup has to come before the frame work.
 */
using System.Numerics;

namespace Zorv.Presentation;

/// <summary>Faces the main camera.</summary>
public class FxBillboard : Behaviour
{
    /// <summary>Only turns about the vertical.</summary>
    public bool FixedY;
    public Transform? TargetTransform;

    protected override LateStage LateStage => LateStage.Followers;

    protected override void OnCreate()
    {
        // Looked up once: if another camera becomes the main one later, TargetTransform has to be
        // set by hand.
        TargetTransform = Camera.Main?.Transform;
        LookAtTarget();
    }

    protected override void LateUpdate() => LookAtTarget();

    public void LookAtTarget()
    {
        if (TargetTransform == null)
            return;
        var target = TargetTransform.Position;
        // Lifting or lowering the target to this object's own height takes the tilt out: from
        // height 1, a camera at height 3 is looked at as if it were at 1.
        Transform.LookAt(FixedY ? target with { Y = Transform.Position.Y } : target);
    }
}

/// <summary>Faces a chosen camera.</summary>
public sealed class FxBillBoardChooseCamera : FxBillboard
{
    public RenderUtility.CameraFindType CameraFindMode;

    /// <summary>For when none is found.</summary>
    public Camera? TargetCamera;

    /// <summary>
    /// Leaves out the base method on purpose of the result: that would put the main camera in place
    /// of the chosen one. With neither a found nor a given camera the target is null, and
    /// LookAtTarget does nothing.
    /// </summary>
    protected override void OnCreate()
    {
        SetTargetCamera(RenderUtility.FindCamera(this, CameraFindMode) is Camera found && found != null ? found : TargetCamera);
        LookAtTarget();
    }

    /// <summary>
    /// Both are set together because turning uses only TargetTransform; setting TargetCamera alone
    /// would not change where this looks.
    /// </summary>
    public void SetTargetCamera(Camera? camera) => (TargetCamera, TargetTransform) = (camera, camera == null ? null : camera.Transform);
}

/// <summary>Trails behind a target, such as a halo over a head, and comes to rest at its place there.</summary>
public sealed class FxFollower : Behaviour
{
    public Transform? FollowTarget;
    public Vector3 TargetRelativePosition;
    public Quaternion TargetRelativeRotation = Quaternion.Identity;

    /// <summary>In the target's frame: it never stays farther behind.</summary>
    public Vector3 ClampMinOffset = -Vector3.One, ClampMaxOffset = Vector3.One;

    /// <summary>Shares of the way that is left, covered in each frame.</summary>
    public float FollowPositionPower = 0.1f, FollowRotationPower = 0.07f;

    /// <summary>Stays upright.</summary>
    public bool FixYRotation;
    public Vector3 LocalForward = Vector3.UnitZ;
    public Quaternion InitialRotation = Quaternion.Identity;

    /// <summary>
    /// Where the follower stood in the world after the last frame. It is kept apart from the
    /// Transform, so that a moving parent does not shift the starting point of the next step.
    /// </summary>
    private Vector3 prevPosition;
    private Quaternion prevRotation = Quaternion.Identity;

    protected override void OnEnable() => SetToTargetImmediately();

    /// <summary>
    /// Placed once more, which also serves a FollowTarget that was given after enabling.
    /// </summary>
    protected override void OnStart() => SetToTargetImmediately();

    public void SetToTargetImmediately()
    {
        if (FollowTarget == null)
            return;
        Transform.Position = FollowTarget.ToWorld(TargetRelativePosition);
        Transform.Rotation = FollowTarget.Rotation * TargetRelativeRotation;
        prevPosition = Transform.Position;
        prevRotation = Transform.Rotation;
    }

    protected override void LateUpdate()
    {
        if (FollowTarget == null)
            return;
        // Seen from the target's present frame, its own movement appears as lag. If it has moved 5
        // along X and the place of rest is 0, the old place is at -5, and a power of 0.1 brings it
        // to -4.5.
        var place = Vector3.Lerp(FollowTarget.ToLocal(prevPosition), TargetRelativePosition, Math.Clamp(FollowPositionPower, 0, 1));
        // The default limits then cut -4.5 to -1. They count from the target's origin, not from
        // the place of rest, so TargetRelativePosition must lie between them to be reached.
        Transform.Position = prevPosition = FollowTarget.ToWorld(Vector3.Clamp(place, ClampMinOffset, ClampMaxOffset));
        Transform.Rotation = prevRotation = Quaternion.Lerp(prevRotation, Goal(FollowTarget), Math.Clamp(FollowRotationPower, 0, 1));
    }

    private Quaternion Goal(Transform target)
    {
        if (!FixYRotation)
            return target.Rotation * TargetRelativeRotation;
        // Flattening the target's forward direction leaves only its heading. When it points
        // straight up or down no heading is left, and InitialRotation alone is used.
        var ahead = Vector3.TransformNormal(LocalForward, target.World) with { Y = 0 };
        return ahead == Vector3.Zero ? InitialRotation : Angles.Look(ahead) * InitialRotation;
    }
}

/// <summary>Keeps its size on the screen, or covers it, however far the camera is.</summary>
public sealed class FxKeepScreenSpaceSize : Behaviour
{
    public enum ResizeType
    {
        Off,
        FullScreen,
        Relative,

        /// <summary>Covers the screen without being stretched.</summary>
        FitWithFixedRatio,
    }

    /// <summary>
    /// The scale for each unit of view height, measured by Initialize. A scale of 2 at a view
    /// height of 10 is stored as 0.2 and becomes 4 where the view is 20 high.
    /// </summary>
    private Vector3 relativeLocalScaleToFrustumHeight = Vector3.One;

    public Camera? Camera;
    public RenderUtility.CameraFindType FindCameraMode;
    public ResizeType ResizeMode;
    public bool ApplyCameraScale;
    public bool InitializeOnEnable { get; set; } = true;

    protected override LateStage LateStage => LateStage.Followers;

    protected override void OnEnable()
    {
        if (InitializeOnEnable)
            Initialize();
    }

    protected override void OnStart() => RefreshTransform();

    protected override void LateUpdate() => RefreshTransform();

    public void FindCamera() => Camera = RenderUtility.FindCamera(this, FindCameraMode);

    /// <summary>
    /// Must run while the object has its intended scale, because RefreshTransform overwrites that
    /// later. With InitializeOnEnable off, somebody else has to call it or set Camera.
    /// </summary>
    public void Initialize()
    {
        if (Camera == null)
            FindCamera();
        if (Camera != null)
            relativeLocalScaleToFrustumHeight = Transform.LocalScale / GetFrustumHeight();
    }

    /// <summary>Grows on screens that are narrower than any layout, so that their width stays covered.</summary>
    public float GetFrustumHeight() =>
        HeightAt(Camera!) * Math.Max(1, ScreenService.MostNarrowAspectRatioDefault / ScreenService.ScreenAspectRatio);

    private float HeightAt(Camera camera) =>
        RenderUtility.GetFrustumHeight(camera, Vector3.Distance(camera.Transform.Position, Transform.Position));

    public void RefreshTransform()
    {
        if (Camera == null || ResizeMode == ResizeType.Off)
            return;
        var scale = ResizeMode switch
        {
            ResizeType.FullScreen => new Vector3(GetFrustumHeight() * Camera.CurrentAspect, GetFrustumHeight(), Transform.LocalScale.Z),
            ResizeType.Relative => relativeLocalScaleToFrustumHeight * GetFrustumHeight(),
            _ => Covering(Camera),
        };
        // Dividing cancels a scale that a child of the camera would inherit. Outside Relative, Z
        // is this object's own scale read back in each frame; dividing it too would shrink it
        // again and again, from 1 to 0.5 to 0.25 under a camera scale of 2. Relative computes Z
        // afresh and can divide it.
        if (ApplyCameraScale)
            scale = ResizeMode == ResizeType.Relative ? scale / Camera.Transform.WorldScale
                : scale / (Camera.Transform.WorldScale with { Z = 1 });
        Transform.LocalScale = scale;
    }

    private Vector3 Covering(Camera camera)
    {
        var aspect = ScreenService.ScreenAspectRatio;
        // Cameras other than the game camera are held to the range of supported layouts; the game
        // camera covers the real screen shape.
        if (UIManager.IsAlive && camera != UIManager.Instance.GameCamera)
            aspect = Math.Clamp(aspect, ScreenService.MostNarrowAspectRatioDefault, ScreenService.MostWideAspectRatio);
        var height = HeightAt(camera);
        var (width, ratio) = (height * aspect, relativeLocalScaleToFrustumHeight.X / relativeLocalScaleToFrustumHeight.Y);
        // Whichever side falls short is enlarged. For a view of 16 by 10, a ratio of 2 gives 20 by
        // 10 and a ratio of 1 gives 16 by 16. The stored X and Y must not be 0.
        return new Vector3(Math.Max(width, ratio * height), Math.Max(height, width / ratio), Transform.LocalScale.Z);
    }
}

/// <summary>A trail is wound up while time runs slowly, and begins anew afterwards.</summary>
public sealed class FxTrailTimeScale : Behaviour
{
    public float killUnderTimeScale = 0.3333f;

    private Trail? trail;
    private TrailRenderer? line;

    protected override void OnCreate() => (trail, line) = (GetComponent<Trail>(), GetComponent<TrailRenderer>());

    protected override void Update()
    {
        if (trail == null)
            return;
        var isSlow = Time.Scale <= killUnderTimeScale;
        trail.IsEmitting = !isSlow;
        // A point a frame, from its end.
        if (isSlow)
            trail.DropOldest();
        // In slow motion the line stays visible while at least two points are left to draw
        // between; at normal speed it is shown at once.
        if (line != null)
            line.Enabled = !isSlow || trail.Points.Count > 1;
    }
}
