/*
 * Shows a projectile that the battle treats as a character, and flies it to its end point.
 * Initialize replaces the base version with a shorter one, and CreateEntities adds a movement
 * component aimed at a temporary target object. That component moves each frame until it passes
 * the goal, then calls Arrive, which plays the splash, and EndAction, which destroys the figure.
 * The battle can end the flight sooner through ApplyActionChanged. Both ways may meet, so
 * isExpired and the cleared callback keep splash and removal to one time.
 */
using System.Numerics;
using FacingTargetType = Zorv.Presentation.VisualSkillEntityData.FacingTargetType;

namespace Zorv.Presentation;

/// <summary>A missile that can be shot down: a fighter to the battle, a flight to the eye.</summary>
public sealed class NonTargetDestructibleProjectileVisual : CharacterVisual
{
    /// <summary>In metres. The battle may be a step ahead of the flight: one that is over so near its goal has arrived.</summary>
    private const float Near = 0.6f;

    /// <summary>
    /// Stands in when the template has no curves: the flight then stays at height 0.
    /// </summary>
    private static readonly Curve Even = Curve.Constant(0);

    /// <summary>Its height on the way, one of them for each.</summary>
    public Curve[] UpCurveList = [];

    private CharacterBoundProjectileMovementComponent? movementData;
    private SceneObject? tempTarget;
    private bool isExpired;

    private NonTargetBounceDestructibleProjectile? Projectile => (Character as ProjectileBoundCharacter)?.ProjectileBound;

    /// <summary>
    /// Doesn't call the base method, so there are no timelines, animator, camera registration or
    /// battle events here. ForceSyncTransform must come before CreateEntities, which takes the
    /// current position as the start of the flight.
    /// </summary>
    public override void Initialize(Character character, BattleActorComponent battleActorComponent)
    {
        isExpired = false;
        Character = character;
        BattleEntity = character;
        BattleActorComponent = battleActorComponent;
        Transform.Face(character.Direction);
        ForceSyncTransform();
        FindRenderers();
        ShowSigns(character);
        PrepareMaterials();
        ShowCover(character.GetLinkedObstacle());
        CreateEntities(battleActorComponent);
    }

    protected override void CreateEntities(BattleActorComponent battleActorComponent)
    {
        // Without a projectile nothing moves, and movementData stays null; a Dead action then just
        // destroys the figure.
        if (Projectile is not NonTargetBounceDestructibleProjectile projectile)
            return;
        tempTarget = new SceneObject("Target");
        tempTarget.Transform.Position = MathHelper.ConvertToVisual(End(projectile));
        movementData = SceneObject.AddComponent<CharacterBoundProjectileMovementComponent>();
        movementData.CharacterBound = Character!;
        movementData.TargetTransform = tempTarget.Transform;
        movementData.UpCurve = UpCurveList.Length > 0 ? SceneRandom.Pick(UpCurveList) : Even;
        movementData.FacingTargetType = EffectPlayer.FindEntityEffect(projectile.SkillId,
            projectile.SkillEntityName)?.SkillEntity?.FacingType ?? FacingTargetType.Target;
        movementData.StartPosition = Transform.Position;
        movementData.OnArrivedCallback = ProcessArrived;
        movementData.EndAction = ExpireVisual;
    }

    /// <summary>
    /// Start (2, 0), direction (3, 4) and distance 10: the direction is normalized to (0.6, 0.8),
    /// so the end is (8, 8).
    /// </summary>
    private static Vec2 End(NonTargetBounceDestructibleProjectile projectile) =>
        projectile.StartPos + projectile.Direction.Normalized * projectile.ExpireDistance;

    /// <summary>
    /// Called through Arrive. A skill without a splash effect ends silently.
    /// </summary>
    public void ProcessArrived()
    {
        if (Projectile is not NonTargetBounceDestructibleProjectile projectile
            || EffectPlayer.FindEntityEffect(projectile.SkillId,
                projectile.SkillEntityName) is not { SplashEffect: VisualEffectData splash })
            return;
        CharacterEffectPlayer?.PlayEffect(splash, new EffectScene(this)
        {
            TargetPosition = MathHelper.ConvertToVisual(End(projectile)),
            Body = projectile,
            EntityPosition = MathHelper.ConvertToVisual(projectile.Position2D),
            EntityForward = MathHelper.ConvertToVisual(projectile.Direction),
            Destination = Transform.Position,
        }, new ParticleManager.ParticleInterrupt(),
        interruptByCaster: BattleActorComponent?.FindActor(projectile.InvokerId)?.CharacterEffectPlayer);
    }

    public void ExpireVisual()
    {
        if (isExpired)
            return;
        // Set before Arrive, so that a call coming back in from there stops at the check above.
        // When the flight ended by itself, Arrive has already used its callback and does nothing
        // here.
        isExpired = true;
        movementData?.Arrive();
        Destroy(SceneObject);
    }

    /// <summary>The projectile flies, whatever else it is said to do, until it is shot down.</summary>
    public override void ApplyActionChanged(ActionChangedEventArgs snapshot)
    {
        if (snapshot.Behavior != BehaviorType.Dead)
            return;
        // With 0.5 m left it counts as a hit and the splash plays; with 3 m left, or without
        // movement, it vanishes with no splash.
        if (movementData != null && movementData.Rest < Near)
            ExpireVisual();
        else
            Destroy(SceneObject);
    }

    protected override void OnDestroy()
    {
        // The target is a separate object and no child of this one, so it wouldn't go along with
        // it.
        if (tempTarget != null)
            Destroy(tempTarget);
        base.OnDestroy();
    }
}

/// <summary>Flies as fast as the fighter it belongs to can move just now.</summary>
public sealed class CharacterBoundProjectileMovementComponent : Behaviour
{
    private bool isMoveEnd;

    public Character CharacterBound { get; set; } = null!;
    public Transform? TargetTransform { get; set; }
    public Curve UpCurve { get; set; } = null!;
    public Vector3 StartPosition { get; set; }
    public FacingTargetType FacingTargetType { get; set; }
    public Action? OnArrivedCallback { get; set; }
    public Action? EndAction { get; set; }

    /// <summary>Along the ground.</summary>
    public float Rest => TargetTransform != null ? Flat(TargetTransform.Position - Transform.Position).Length() : 0;

    private static Vector3 Flat(Vector3 way) => way with { Y = 0 };

    /// <summary>Once a flight.</summary>
    public void Arrive()
    {
        var callback = OnArrivedCallback;
        OnArrivedCallback = null;
        callback?.Invoke();
    }

    protected override void Update()
    {
        if (isMoveEnd)
            return;
        // A target that is missing or gone ends the flight at once, as an arrival.
        if (TargetTransform != null && !Fly(TargetTransform.Position))
            return;
        isMoveEnd = true;
        Arrive();
        EndAction?.Invoke();
    }

    /// <summary>True when it has passed its goal.</summary>
    private bool Fly(Vector3 goal)
    {
        // The way runs from the start and not from here, so the course stays a straight line. Rest
        // is measured before the step, to be compared afterwards.
        var (here, way, before) = (Transform.Position, Flat(goal - StartPosition), Rest);
        var total = way.Length();
        // The share of the way covered before this step: 7.5 m left of 10 gives 0.25. Start and
        // goal at the same spot would divide by zero, so that counts as 1.
        var progress = total > 0 ? 1 - before / total : 1;
        var step = total > 0 ? way / total * (MathHelper.ToMeter(CharacterBound.CurrentStat[StatType.MoveSpeed]) * Time.Delta)
            : Vector3.Zero;
        // The curve gives the height itself, not an addition to the current one.
        var next = new Vector3(here.X + step.X, UpCurve.At(progress), here.Z + step.Z);
        Transform.Position = next;
        // The target is faced with its height included, the trajectory along the step just made.
        // Other values leave the rotation alone.
        if (FacingTargetType == FacingTargetType.Target)
            Transform.Face(goal - next);
        else if (FacingTargetType == FacingTargetType.Trajectory)
            Transform.Face(next - here);
        // Rest is read again here, after the move. Passing the goal shows in the distance growing:
        // from 0.1 m left, a step of 0.3 m ends 0.2 m beyond it, so this is true. From 0.2 m the
        // same step leaves 0.1 m, and only the next one ends the flight. At speed 0 nothing grows
        // and it hovers.
        return before < Rest || total <= 0;
    }
}
