/*
 * Flies a bullet from its start to its target along curves, then hides and destroys it. Initialize
 * places the bullet, makes a target object at the end point and hands both to a
 * NormalAttackMovementComponent, which moves the bullet each frame. On arrival that component
 * calls back into Expire, which may also be called from outside to end the flight early. Expire
 * reports the destination, fires the arrival callback if it is still due, and leaves the delayed
 * clean-up to a longer-lived object.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Presentation;

/// <summary>A bullet on its way. When it arrives the battle has long decided; it only shows where.</summary>
public sealed class NormalAttackVisual : Behaviour
{
    [Authored]
    public sealed class GameObjectToHide
    {
        public SceneObject? ObjectToHide;
        public float HideDelaySecond;
    }

    /// <summary>Between being hidden and being gone.</summary>
    private static readonly WaitSeconds lastSecond = new(1);

    /// <summary>
    /// Used when the template has no curves: the first covers the way evenly from 0 to 1, the
    /// second adds no offset.
    /// </summary>
    private static readonly Curve Straight = Curve.Linear((0, 0), (1, 1)), Even = Curve.Constant(0);

    /// <summary>Each shot takes one of each kind: how high, how far aside, how far along the way.</summary>
    public Curve[] UpCurveList = [], RightCurveList = [], ForwardCurveList = [];

    /// <summary>Smoke may stay when the bullet is gone.</summary>
    public List<GameObjectToHide>? ObjectToHideWhenDestroyed;

    /// <summary>
    /// How far from the target the chosen curves end.
    /// </summary>
    private Vector3 curveOffset;
    /// <summary>
    /// An object of the bullet's own that marks the end point, so the bullet must also destroy it.
    /// </summary>
    private SceneObject? tempTarget;
    private NormalAttackMovementComponent? movementData;
    private bool isExpired;
    private string resourcePath = "";
    private BattleActorComponent? battleActorComponent;
    private EntityId entityId;

    /// <summary>
    /// When the target object is gone, the bullet's own position takes its place.
    /// </summary>
    public Vector3 Destination => (tempTarget != null ? tempTarget.Transform.Position : Transform.Position) + curveOffset;

    public void Initialize(BattleActorComponent battleActorComponent, Battle battle, EntityId entityId, EffectScene scene,
        VisualSkillEntityData visualData, int frameDuration, int fireDelay, Action? onArrived)
    {
        this.battleActorComponent = battleActorComponent;
        this.entityId = entityId;
        resourcePath = "Projectile/" + visualData.PrefabPath;
        var (start, forward, holder) = EffectPlacement.GetPositionSettingApplied(visualData.StartPositionSetting, scene);
        Transform.Position = start;
        Transform.Face(forward);
        if (visualData.StartPositionSetting.IsAttachToTarget && holder is not null)
            Transform.SetParent(holder);
        var (end, _, anchor) = EffectPlacement.GetPositionSettingApplied(visualData.EndPositionSetting, scene);
        // Under an anchor the end point moves along with it, and the bullet bends after it;
        // without one it stays where it is put.
        tempTarget = anchor is null ? new SceneObject("BulletTarget") : new SceneObject("BulletTarget", anchor);
        tempTarget.Transform.Position = end;
        // Has to come last: it measures the way between the start and the target set above.
        CreateMovementEntity(battle.GameTime.FramePerSecond, frameDuration, visualData, fireDelay, onArrived);
    }

    private void CreateMovementEntity(float framePerSecond, int frameDuration, VisualSkillEntityData visualData, int fireDelay,
        Action? onArrived)
    {
        movementData = SceneObject.AddComponent<NormalAttackMovementComponent>();
        movementData.ForwardCurve = Pick(ForwardCurveList, Straight);
        movementData.RightCurve = Pick(RightCurveList, Even);
        movementData.UpCurve = Pick(UpCurveList, Even);
        var way = tempTarget!.Transform.Position - Transform.Position;
        // The curves' values at the end of the flight, less the 1 that brings a bullet right to
        // its target. An up curve ending at 0.5 with the usual others gives (0, 0.5, 0); the usual
        // curves alone give zero.
        curveOffset = new Vector3(movementData.RightCurve.At(1), movementData.UpCurve.At(1), movementData.ForwardCurve.At(1) - 1);
        // The offset is turned to lie along the way, unless start and end are so close that there
        // is no direction.
        if (way.LengthSquared() > 1e-10f)
            curveOffset = Vector3.Transform(curveOffset, Angles.Look(way));
        movementData.Target = tempTarget.Transform;
        movementData.FacingType = visualData.FacingType;
        movementData.StartPosition = Transform.Position;
        // Frames become seconds: 15 frames at 30 a second give 0.5.
        movementData.Duration = frameDuration / framePerSecond;
        movementData.FireDelay = fireDelay / framePerSecond;
        movementData.DestroyDelay = visualData.DestroyDelaySecond;
        movementData.OnArrivedCallback = onArrived;
        movementData.EndAction = Expire;

        static Curve Pick(Curve[] curves, Curve usual) => curves.Length > 0 ? SceneRandom.Pick(curves) : usual;
    }

    /// <summary>The shot has arrived, or the battle has taken it away.</summary>
    public void Expire()
    {
        // The flight's own end and a call from outside can both get here; only the first counts.
        if (isExpired || movementData is not NormalAttackMovementComponent movement)
            return;
        isExpired = true;
        // The destination is read while the target object still exists.
        battleActorComponent!.SetDestoryedBulletDestination(entityId, Destination);
        // Fires the callback for a bullet ended early; after a normal arrival it has already been
        // used up and nothing happens.
        movement.Arrive();
        Destroy(tempTarget, movement.DestroyDelay);
        var delay = movement.DestroyDelay;
        foreach (var part in ObjectToHideWhenDestroyed ?? [])
        {
            if (part.ObjectToHide == null)
                continue;
            StartRoutine(Hide(part));
            // The bullet must outlast its slowest part. With a destroy delay of 0.5 and a part
            // hidden after 2, it waits 2.5 seconds.
            delay = Math.Max(delay, part.HideDelaySecond + movement.DestroyDelay);
        }
        // Outlives the bullet's own activity.
        (GameMain.IsAlive ? (Behaviour)GameMain.Instance : TaskManager.Instance).StartRoutine(Release(delay));
    }

    private static IEnumerator Hide(GameObjectToHide part)
    {
        yield return new WaitSeconds(part.HideDelaySecond);
        if (part.ObjectToHide != null)
            part.ObjectToHide.SetActive(false);
    }

    private IEnumerator Release(float delay)
    {
        yield return new WaitSeconds(delay);
        // The bullet may have been destroyed during the wait, and this routine, run by another
        // object, goes on regardless.
        if (this != null)
        {
            SceneObject.SetActive(false);
            yield return lastSecond;
            if (this != null)
                Destroy(SceneObject);
        }
        // Done even when the bullet is already gone, so that its resource is still released.
        if (GameMain.IsLowMemoryDevice)
            ResourceService.Release(resourcePath);
    }

    protected override void OnDestroy()
    {
        // Covers a bullet destroyed before Expire or before the target's own delay has run out.
        if (tempTarget != null)
            Destroy(tempTarget);
    }
}

/// <summary>Where a bullet is on its way.</summary>
public sealed class NormalAttackMovementComponent : Behaviour
{
    /// <summary>
    /// Compared with a squared length, so steps of 0.01 or shorter do not turn the bullet.
    /// </summary>
    private const float Turned = 0.0001f;

    public Transform? Target { get; set; }
    public Curve UpCurve { get; set; } = null!;
    public Curve RightCurve { get; set; } = null!;
    public Curve ForwardCurve { get; set; } = null!;
    public Vector3 StartPosition { get; set; }
    public VisualSkillEntityData.FacingTargetType FacingType { get; set; }

    // In seconds.
    public float Duration { get; set; }
    public float DestroyDelay { get; set; }
    public float FireDelay { get; set; }

    public Action? OnArrivedCallback { get; set; }
    public Action? EndAction { get; set; }

    /// <summary>
    /// Seconds since the first Update, the fire delay included.
    /// </summary>
    private float timer;
    private bool isMoveEnd;
    /// <summary>
    /// Taken from the last step flown, and used to carry the bullet on after its arrival.
    /// </summary>
    private Vector3 velocity;

    /// <summary>Once a bullet.</summary>
    public void Arrive()
    {
        // Cleared before the call, so that a callback that leads back here cannot fire twice.
        var callback = OnArrivedCallback;
        OnArrivedCallback = null;
        callback?.Invoke();
    }

    protected override void Update()
    {
        // The time is compared before it is added, so the frame that passes the delay still waits
        // and the flight begins with the next.
        if (FireDelay > timer)
        {
            timer += Time.Delta;
            return;
        }
        timer += Time.Delta;
        if (isMoveEnd)
        {
            // The shot flies on until it is out of sight.
            if (timer < FireDelay + Duration + DestroyDelay)
                Transform.Position += velocity * Time.Delta;
            return;
        }
        // A lost target ends the flight as an arrival does. A duration of 0 never passes this
        // test, so the division below is not reached with it.
        if (Target != null && timer < Duration + FireDelay)
        {
            Fly(Target.Position, (timer - FireDelay) / Duration);
            return;
        }
        // Set first, so that later frames only drift on, and do not arrive again.
        isMoveEnd = true;
        Arrive();
        EndAction?.Invoke();
    }

    /// <summary>Bends after a target that runs.</summary>
    private void Fly(Vector3 goal, float share)
    {
        // Measured from the start to where the target is now, so each frame lies on a fresh path.
        // From the origin to (0, 0, 10), a share of 0.25 with an up curve at 2 gives (0, 2, 2.5).
        var way = goal - StartPosition;
        // Sideways follows the way, but height is along the world's Y, even for a shot that
        // climbs.
        var right = way.LengthSquared() > 1e-10f ? Vector3.Transform(Vector3.UnitX, Angles.Look(way)) : Vector3.UnitX;
        var next = StartPosition + way * ForwardCurve.At(share) + Vector3.UnitY * UpCurve.At(share) + right * RightCurve.At(share);
        var step = next - Transform.Position;
        // A frame without time keeps the earlier velocity and avoids a division by zero.
        if (Time.Delta > 0)
            velocity = step / Time.Delta;
        Transform.Position = next;
        if (FacingType == VisualSkillEntityData.FacingTargetType.Target)
            Transform.Face(goal - next);
        else if (FacingType == VisualSkillEntityData.FacingTargetType.Trajectory && step.LengthSquared() > Turned)
            Transform.Face(step);
    }
}
