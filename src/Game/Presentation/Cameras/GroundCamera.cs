/*
 * Works in LateUpdate: the current logic yields a target position, the rail turns it into a
 * position for the look target, the look target is moved toward that, and the camera is put behind
 * it at `camDistance` along `dirCamToTarget`. `Place` is where these shared values become a
 * position and a rotation. Rail points have to be set before `Initialize`, which reads the first
 * of them, chooses between a jump and a glide, and enables the component. Battle framing is the
 * usual logic, and a focus on chosen characters can replace it. `OnBattleFinished` sets the
 * distance back to 0, so the next `Initialize` jumps.
 */
using System.Numerics;

namespace Zorv.Presentation;

/// <summary>
/// Moves the game's camera through a battle. A logic says where to look; the rail of the stage's section says from which side
/// and how near; the look target follows smoothly, and the distance grows until all that matter are seen.
/// </summary>
public sealed partial class GroundCamera : Behaviour
{
    /// <summary>
    /// `locationLerpSpeed` multiplies `AccCamMove` into units a second. `LongestZoom` caps the
    /// wanted change of distance, so zooming covers at most 3 times `zoomSpeed` units a second.
    /// </summary>
    private const float locationLerpSpeed = 2, LongestZoom = 3, RangedAspect = 1.7777778f;

    private static readonly Vector2 defaultCenter = new(0.35f, 0.4f);

    private readonly List<CameraLogicBase> cameraLogics = [];
    private readonly List<CameraInfo> cameraInfos = [];
    private CameraLogicBase currentCameraLogic = null!;
    private BattleCamera battleCamera = null!;
    private RenderingAreaController? renderingAreaController;
    /// <summary>
    /// `targetPosition` is what the logic asks for, `railPosition` is where the look target goes.
    /// `placedDirection` and `placedTurn` belong together: the turn is computed from exactly that
    /// direction.
    /// </summary>
    private Vector3 targetPosition, railPosition, dirCamToTarget, placedDirection;
    private Quaternion placedTurn;
    private float leftMargin = 0.09f, bottomMargin = 0.05f, zoomSpeed = 1, maxCameraSpeed = 3;

    /// <summary>0 until the camera has been placed.</summary>
    private float camDistance;
    /// <summary>
    /// The angle as it was asked for, before any widening for a boxed battle. Each refresh starts
    /// from it, so repeated refreshes don't widen the picture further.
    /// </summary>
    private float fovCache = ScreenService.StandardFieldOfView;
    private bool moveInstantly, needsRotateLerp, ignoreEnemies, useRailPointCompensation;

    /// <summary>What the camera looks at; one is made where none is set.</summary>
    public SceneObject Target = null!;

    /// <summary>Whose characters are the player's.</summary>
    public GroupTag GroupTag = GroupTag.Group01;

    public Vector2 viewportCenter = defaultCenter;

    /// <summary>A share of the screen: nearer than that, the look target slows down.</summary>
    public float centerThreshold = 0.05f;

    /// <summary>Units a second, each second.</summary>
    public float smoothMovementFactor = 1;

    public Camera MainCamera { get; private set; } = null!;
    public float MinDistance { get; private set; }
    public float MaxDistance { get; private set; }

    /// <summary>Half the units that the look target moves a second.</summary>
    public float AccCamMove { get; set; } = 1;

    public bool IsLetterBoxInBattle => CameraHelper.IsLetterBoxInBattle;

    protected override LateStage LateStage => LateStage.Camera;

    protected override void OnCreate()
    {
        MainCamera = GetComponent<Camera>()!;
        Target = Target == null ? new SceneObject("CameraLookTarget", Transform.Root) : Target;
        MinDistance = MaxDistance = Vector3.Distance(Transform.Position, Target.Transform.Position);
        dirCamToTarget = Transform.Forward;
        battleCamera = new BattleCamera(this);
        cameraLogics.AddRange([battleCamera, new FocusCamera(this)]);
        currentCameraLogic = battleCamera;
    }

    protected override void OnStart() => UIManager.Instance.OnScreenConfigChanged += RefreshFieldOfView;

    protected override void OnDestroy()
    {
        if (UIManager.IsAlive)
            UIManager.Instance.OnScreenConfigChanged -= RefreshFieldOfView;
    }

    /// <summary>After `SetRailPoints`: takes the framing from the camera's row and goes to the new rail.</summary>
    public void Initialize(long index, float maxCameraSpeed, float rotationSpeed, float zoomSpeed)
    {
        // The order matters: `LoadTable` has to see whether `camDistance` is still 0 before
        // `InitCameraLocation` fills it, and the logic gets its properties only when the direction
        // is known.
        this.maxCameraSpeed = maxCameraSpeed;
        this.zoomSpeed = zoomSpeed;
        LoadTable(index);
        currentCameraLogic = battleCamera;
        InitCameraLocation();
        // The new rail's direction: by the old one no enemy would count as within reach of the picture.
        battleCamera.SetProperties(new CameraProperties(viewportCenter, ignoreEnemies, dirCamToTarget, leftMargin, bottomMargin));
        RefreshFieldOfView();
        AudioListenerManager.Instance.CameraLookTarget = Target.Transform;
        Enabled = true;
    }

    /// <summary>
    /// A visual without a character has no group to compare, so it is registered as not belonging
    /// to the player's side.
    /// </summary>
    public void RegisterCharacter(CharacterVisual visual) => battleCamera.RegisterCharacter(visual, visual.Character?.GroupTag == GroupTag);

    public void ReleaseCharacter(CharacterVisual visual) => battleCamera.ReleaseCharacter(visual);

    public void IncludeTargets(IEnumerable<string> ids) => battleCamera.IncludeTargets(ids);

    public void ExcludeTargets(IEnumerable<string> ids) => battleCamera.ExcludeTargets(ids);

    /// <summary>Follows these until none is left, without regard to their enemies.</summary>
    public void ActivateFocusCamera(IEnumerable<CharacterVisual> characters, float minDistance, float maxDistance, bool instanceMove)
    {
        var focus = cameraLogics.OfType<FocusCamera>().First();
        focus.ClearTargets();
        foreach (var character in characters)
            focus.RegisterCharacter(character);
        // The middle of the screen replaces the battle's off-centre framing, while the margins
        // stay those of the camera's row.
        focus.SetProperties(new CameraProperties(new Vector2(0.5f), true, dirCamToTarget, leftMargin, bottomMargin));
        focus.SetDistance(minDistance, maxDistance);
        // Comes last, because switching updates the logic at once, and by then it needs its
        // characters and distances.
        SwitchCameraLogic(typeof(FocusCamera), instanceMove);
    }

    public void SwitchCameraLogic(Type cameraType, bool resetLocation)
    {
        // Only the exact type matches; a base type finds nothing, and then the current logic
        // stays.
        if (cameraLogics.Find(logic => logic.GetType() == cameraType) is not CameraLogicBase found)
            return;
        currentCameraLogic = found;
        if (resetLocation)
            ResetLocation();
        else
            UpdateCameraLogic();
    }

    /// <summary>Goes at once where it would have gone in time.</summary>
    public void ResetLocation()
    {
        if (cameraInfos.Count == 0)
            return;
        // Each step feeds the next: the logic's fresh target, its place on the rail, then the jump
        // there.
        UpdateCameraLogic();
        PutTargetOnRail(true);
        Target.Transform.Position = railPosition;
        camDistance = currentCameraLogic.MinDistance;
        AccCamMove = maxCameraSpeed;
        Place();
    }

    public void OnBattleFinished()
    {
        foreach (var logic in cameraLogics)
            logic.Release();
        // Marks the camera as not placed, so the next `Initialize` jumps even if its row asks for
        // a glide.
        camDistance = 0;
        renderingAreaController = null;
        CameraHelper.ForgetSection();
        Enabled = false;
        MessagingSystem.Instance.TriggerMessage(new StopCameraShakeMessage());
        RefreshFieldOfView();
    }

    public void SetRenderingArea(RenderingAreaController? controller) => renderingAreaController = controller == null ? null : controller;

    public void TurnOnCameraLogic()
    {
        Enabled = true;
        Place();
    }

    public void TurnOffCameraLogic() => Enabled = false;

    public void ApplyFieldOfView(float fov)
    {
        fovCache = fov;
        RefreshFieldOfView();
    }

    /// <summary>A boxed battle shows as much to its sides as the standard screen.</summary>
    public void RefreshFieldOfView()
    {
        if (MainCamera == null)
            return;
        var fov = fovCache;
        if (IsLetterBoxInBattle)
        {
            // Visible width goes with the tangent of half the angle times the aspect. Were the
            // standard aspect twice the screen's, 60 degrees would become about 98: tan 30 is
            // 0.577, doubled 1.155, whose angle is 49.1. `Math.Max` keeps wider screens from
            // narrowing the lens.
            var tangent = MathF.Tan(float.DegreesToRadians(fovCache / 2));
            fov = Math.Max(fov, 2 * float.RadiansToDegrees(
                MathF.Atan(ScreenService.StandardAspectRatio / ScreenService.ScreenAspectRatio * tangent)));
        }
        MainCamera.FieldOfView = fov;
        if (UIManager.IsAlive)
            UIManager.Instance.RefreshCamera();
    }

    protected override void LateUpdate()
    {
        UpdateCameraLogic();
        PutTargetOnRail(false);
        MoveSmoothly();
        if (IsLetterBoxInBattle)
            ZoomWithBattleLetterBox();
        else
            ZoomInOut();
    }

    private void LoadTable(long index)
    {
        // Without a row the earlier framing stays in force and `Initialize` carries on.
        if (DataManager.Get<CameraData>() is not CameraData cameras || !cameras.TryGetValue(index, out var row))
        {
            Log.Warning($"Camera data not found: {index}");
            return;
        }
        leftMargin = row.LeftMargin;
        bottomMargin = row.BottomMargin;
        moveInstantly = row.MoveInstantly || camDistance == 0;
        needsRotateLerp = row.MoveInstantlyRotationSave;
        ignoreEnemies = row.IgnoreEnemies;
        useRailPointCompensation = row.UseRailPointCompensation;
    }

    /// <summary>
    /// Jumps when asked to or when never placed. Otherwise the look target stays put and glides
    /// later, while the direction changes at once unless `needsRotateLerp` keeps the old one. The
    /// second test for 0 covers a missing row, which leaves `moveInstantly` untouched.
    /// </summary>
    private void InitCameraLocation()
    {
        if (cameraInfos.Count == 0)
        {
            Log.Warning("The camera has no rail and stays where it is.");
            return;
        }
        var first = cameraInfos[0];
        MinDistance = first.MinCameraDistance;
        MaxDistance = first.MaxCameraDistance;
        if (moveInstantly || camDistance == 0)
        {
            dirCamToTarget = first.CameraForward;
            Target.Transform.Position = targetPosition = railPosition = first.Position;
            camDistance = MinDistance;
            AccCamMove = maxCameraSpeed;
        }
        else if (!needsRotateLerp)
            dirCamToTarget = first.CameraForward;
        Place();
    }

    private void UpdateCameraLogic()
    {
        currentCameraLogic.Update();
        targetPosition = currentCameraLogic.TargetPosition;
    }

    private void Place()
    {
        var camera = MainCamera.Transform;
        // With direction (0, 0, 1), distance 10 and the target at the origin, the camera stands at
        // (0, 0, -10).
        camera.Position = Target.Transform.Position - camDistance * dirCamToTarget;
        // A direction without length gives no rotation, so the last one is kept.
        if (dirCamToTarget.LengthSquared() <= 1e-12f)
            return;
        // Mostly it only glides along.
        if (dirCamToTarget != placedDirection)
        {
            placedDirection = dirCamToTarget;
            placedTurn = Angles.Look(dirCamToTarget);
        }
        camera.Rotation = placedTurn;
    }

    /// <summary>Speeds up while the target is visibly elsewhere and slows down before it arrives.</summary>
    private void MoveSmoothly()
    {
        var target = Target.Transform;
        var apart = Vector3.Distance(MainCamera.WorldToViewport(railPosition), MainCamera.WorldToViewport(target.Position));
        var change = Time.Delta * smoothMovementFactor;
        AccCamMove += apart < centerThreshold ? -change : change;
        var way = railPosition - target.Position;
        // The speed never exceeds the way left, so the step shrinks near the end and can't
        // overshoot in frames shorter than half a second. With 4 units to go, speed 3 and a frame
        // of 0.02 s, it moves 3 * 0.02 * 2 = 0.12.
        AccCamMove = Math.Min(Math.Clamp(AccCamMove, 0, way.Length()), maxCameraSpeed);
        target.Position += CameraHelper.Unit(way) * (AccCamMove * Time.Delta * locationLerpSpeed);
        // Placed before zooming, so that the area is tested from where the camera now stands.
        Place();
    }

    /// <summary>Only as far away as the ground reaches.</summary>
    private void ZoomInOut()
    {
        var area = RenderingAreaController.FindValidArea(renderingAreaController, MainCamera);
        // On a screen narrower than 16:9 both distance limits grow: 4:3 gives 1.333. Without a
        // valid area they stay as they are.
        var scale = CameraConstraintArea.IsValid(area) ? Math.Max(RangedAspect / ScreenService.ScreenAspectRatio, 1) : 1;
        var change = FindZoom(scale);
        // The corners are looked at last: they take the longest.
        if (IsInReach(change) || !CameraConstraintArea.IsConstrained(MainCamera, area))
            Zoom(change);
        Place();
    }

    private void ZoomWithBattleLetterBox()
    {
        var change = FindZoom(1);
        if (IsInReach(change))
            Zoom(change);
        Place();
    }

    /// <summary>
    /// `GetMaxDistance` acts as a factor, and 0.5 means that the distance fits. At distance 10 with
    /// limits 8 and 20, 0.6 wants 12 and gives +2; 0.3 wants 6, is raised to 8 and gives -2. The
    /// lower limit wins if the two cross.
    /// </summary>
    private float FindZoom(float scale)
    {
        var logic = currentCameraLogic;
        return Math.Max(scale * logic.MinDistance,
            Math.Min(2 * logic.GetMaxDistance() * camDistance, scale * logic.MaxDistance)) - camDistance;
    }

    /// <summary>
    /// Coming nearer is allowed from any distance; going away only below the unscaled maximum.
    /// </summary>
    private bool IsInReach(float change) => change <= 0 || camDistance < currentCameraLogic.MaxDistance;

    /// <summary>
    /// The change shrinks as the goal nears, so the zoom eases out. At `zoomSpeed` 1 and 0.02 s, a
    /// change of 2 moves 0.04, and one of 10 is cut to 3 and moves 0.06.
    /// </summary>
    private void Zoom(float change) => camDistance += Math.Clamp(change, -LongestZoom, LongestZoom) * Time.Delta * zoomSpeed;
}
