/*
 * Draws a beam of the battle between two anchors in the scene. Initialize places the anchors,
 * subscribes to the beam and must come first, as Update does nothing without a beam. Update then
 * stretches the model to the beam's present length and plays an animation when the phase changes.
 * When the beam expires, its end point is handed to the BattleActorComponent and the object
 * destroys itself; OnDestroy removes the handlers and the anchors.
 */
using System.Numerics;

namespace Zorv.Presentation;

/// <summary>A beam between two places, as long as the battle's own is just now.</summary>
public sealed class BeamVisual : Behaviour
{
    /// <summary>Stretched along its z axis.</summary>
    public Transform? TransformToScale;
    public Transform? TransformHead, TransformTail;
    public Animator? Animator;
    public string AnimationNameOnExpansion = "Base Layer.Expansion", AnimationNameOnKeeping = "Base Layer.Keeping",
        AnimationNameOnExtinction = "Base Layer.Extinction";

    /// <summary>
    /// Own objects that mark both ends. Hung on a transform they move with it, so the beam follows
    /// without asking for the places again.
    /// </summary>
    private SceneObject? tempStart, tempTarget;
    private Beam? beam;
    private Character? targetCharacter;
    /// <summary>
    /// Null at first, so that the first phase counts as a change and is played.
    /// </summary>
    private BeamPhase? shownPhase;
    private string resourcePath = "";
    private BattleActorComponent? battleActorComponent;

    public Vector3 Destination => tempTarget != null ? tempTarget.Transform.Position : Transform.Position;

    public void Initialize(Battle battle, BattleActorComponent battleActorComponent, Beam beam, EffectScene scene,
        VisualSkillEntityData visualData, int frameDuration, int fireDelay, Action? onArrived)
    {
        this.battleActorComponent = battleActorComponent;
        this.beam = beam;
        resourcePath = "Projectile/" + visualData.PrefabPath;
        // Since the shot its target may have moved on.
        scene = scene with
        {
            EntityForward = MathHelper.ConvertToVisual(beam.Direction),
            Destination = scene.Target != null ? scene.Target.Transform.Position : scene.Destination,
            ChainSpawner = beam.ChainBeamSpawner is BattleEntity spawner ? battleActorComponent.FindEntityVisual(spawner.EntityId) : null,
        };
        var (start, forward, holder) = EffectPlacement.GetPositionSettingApplied(visualData.StartPositionSetting, scene);
        Transform.Position = start;
        Transform.Face(forward);
        tempStart = Anchor("BeamStart", start, holder);
        var (end, _, anchor) = EffectPlacement.GetPositionSettingApplied(visualData.EndPositionSetting, scene);
        tempTarget = Anchor("BeamTarget", end, anchor);
        beam.Expired += Beam_Expired;
        // Null for a target that is no Character; then there is no death to listen for.
        targetCharacter = beam.TargetPositionEntity as Character;
        if (targetCharacter is not null)
            targetCharacter.Died += OnTargetDied;
        // Done at once, so that the beam does not appear at the prefab's own length before the
        // first Update.
        Stretch();
    }

    private static SceneObject Anchor(string name, Vector3 place, Transform? parent)
    {
        var anchor = parent is null ? new SceneObject(name) : new SceneObject(name, parent);
        anchor.Transform.Position = place;
        return anchor;
    }

    /// <summary>The beam goes on to where she fell.</summary>
    private void OnTargetDied(object? sender, KillEventArgs e)
    {
        // Taken off its parent, the anchor no longer depends on what becomes of her visual.
        if (tempTarget != null)
            tempTarget.Transform.SetParent(null);
        targetCharacter!.Died -= OnTargetDied;
        targetCharacter = null;
    }

    protected override void Update()
    {
        if (beam is null)
            return;
        Stretch();
        // Playing at each picture would start the animation over and over.
        if (Animator == null || shownPhase == beam.CurrentPhase)
            return;
        shownPhase = beam.CurrentPhase;
        Animator.Play(shownPhase switch
        {
            BeamPhase.Expansion => AnimationNameOnExpansion,
            BeamPhase.Keeping => AnimationNameOnKeeping,
            _ => AnimationNameOnExtinction,
        }, 0);
    }

    private void Stretch()
    {
        // Either anchor may be missing or gone; the beam then keeps its last shape.
        if (tempStart == null || tempTarget == null)
            return;
        var (from, to) = (tempStart.Transform.Position, tempTarget.Transform.Position);
        Transform.Position = from;
        Transform.Face(to - from);
        // Asking a scattering beam for its goal would draw from the battle's own chance.
        var goal = beam!.EntityValue.DestinationPositionRandomOffsetRange == 0 ? beam.TargetPosition : beam.TargetPositionEntity?.Position2D
            ?? beam.GetInitialTargetPosition();
        // The battle's length is carried over as a share of the way. With 8 to the goal, a body 2
        // long and 12 between the anchors, the length is 2 / 8 * 12 = 3. A way of 0 gives 0
        // instead of a division by zero.
        var whole = (goal - beam.StartPosition).Magnitude;
        var length = whole > 0 ? beam.Body.Collision.Size.Item2 / whole * Vector3.Distance(from, to) : 0;
        // The length serves directly as scale and as the head's place, so the model must be one
        // unit long for the two to meet.
        if (TransformToScale != null)
            TransformToScale.LocalScale = new Vector3(1, 1, length);
        if (TransformHead != null)
            TransformHead.LocalPosition = new Vector3(0, 0, length);
        if (TransformTail != null)
            TransformTail.LocalPosition = Vector3.Zero;
    }

    private void Beam_Expired(object? sender, BeamEventArgs? e)
    {
        beam!.Expired -= Beam_Expired;
        if (this == null)
            return;
        // Must precede Destroy, because Destination reads the target's anchor.
        battleActorComponent!.SetDestoryedBulletDestination(beam.EntityId, Destination);
        Destroy(SceneObject);
        if (GameMain.IsLowMemoryDevice)
            ResourceService.Release(resourcePath);
    }

    protected override void OnDestroy()
    {
        // Also covers an object that goes before its beam expires. Removing a handler that is
        // already gone does no harm.
        if (beam is not null)
            beam.Expired -= Beam_Expired;
        if (targetCharacter is not null)
            targetCharacter.Died -= OnTargetDied;
        // The anchors are not children of this object and would outlive it.
        Destroy(tempStart);
        Destroy(tempTarget);
    }
}
