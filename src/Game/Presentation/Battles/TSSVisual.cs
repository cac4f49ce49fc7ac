/*
 * Shows a support vehicle in battle and keeps the rider on its seat in step with it. Each action
 * change first stops a running timeline, then tries a skill timeline or a special reaction, and
 * falls back to the plain animation when neither took over. The rider is then told of the same
 * behaviour, so both change pose together. The seat is used from two sides: the rider's visual
 * calls Seat to be placed, while the vehicle remembers whom to animate.
 */
using System.Numerics;

namespace Zorv.Presentation;

/// <summary>A vehicle that supports a team, with a seat for one of them.</summary>
public class TSSVisual : CharacterVisual
{
    /// <summary>For forms in which its rider may not look out of it.</summary>
    public List<AnimatorController>? HatchCloseAnimationControlOfFormList;
    public Transform? CharacterSeat;
    public ForwardVector CharacterSeatForward;

    /// <summary>
    /// Null while nobody rides; set and cleared by ApplyInteractionWithTSS.
    /// </summary>
    private CharacterVisual? characterToInteract;

    /// <summary>Its rider takes part in its fight.</summary>
    internal static bool IsFighting(BehaviorType behavior, ActionState state) =>
        HeroService.IsSkillUseBehavior(behavior) || behavior == BehaviorType.Idle || behavior == BehaviorType.MoveToFormationBeacon
        && state == ActionState.Phase01;

    public override void Initialize(Character character, BattleActorComponent battleActorComponent)
    {
        base.Initialize(character, battleActorComponent);
        // Added to the offset that the base has set up, so this must come after base.Initialize.
        if (character.IsAirUnit)
            heightOffsetVector += new Vector3(0, MathHelper.ToMeter(Battle!.Setting.TSSAirUnitHeight), 0);
        // The closed set is used only if it has entries and the ground is found and says the hatch
        // isn't open. In any other case the usual animations stay.
        if (Animator != null && HatchCloseAnimationControlOfFormList is { Count: > 0 } closed
            && DataManager.Need<GroundData>().TryGetValue(Battle!.Setting.GroundUniqueId, out var ground) && !ground.TSSHatchOpen)
        {
            AnimationControlOfFormList = closed;
            Animator.Controller = closed[0];
            // Built anew because the animator has just been given another controller.
            AnimationController = new CharacterAnimationController(Animator, this);
        }
        if (GetComponent<ZorvRotateBodyIK>() is ZorvRotateBodyIK turning)
            turning.Enabled = false;
    }

    /// <summary>
    /// Replaces the base method without calling it, so movement is all that is added here.
    /// </summary>
    protected override void CreateEntities(BattleActorComponent battleActorComponent) => AddMovement(battleActorComponent);

    protected override HPWidgetBase LoadHpBar(UIHPBar bars) =>
        Character is TSSCharacter ? bars.LoadTacticSupportHpBar(this) : base.LoadHpBar(bars);

    protected override void RegisterWithCamera()
    {
        // A vehicle that can't move is not registered, so the camera doesn't take it into account
        // through this hook.
        if (Character!.IsMobile)
            base.RegisterWithCamera();
    }

    public override void ReleaseAddressable()
    {
        if (GameMain.IsLowMemoryDevice && Character is not null)
            ResourceService.Release("Arms/" + Row.ModelPrefabName);
    }

    // What it does.

    public override void ApplyActionChanged(ActionChangedEventArgs snapshot)
    {
        if (PlayableDirector is { State: DirectorState.Playing } director)
            director.Stop();
        // Comes after the timeline is stopped, so a scene ends even for a vehicle that is already
        // dead.
        if (isDeadCalled || Character is not Character vehicle)
            return;
        var (behavior, state) = (snapshot.Behavior, snapshot.ActionState);
        // True means that a timeline or a reaction already shows the action; false asks for the
        // plain animation below.
        var isShown = HeroService.IsSkillUseBehavior(behavior) ? UseSkill(vehicle, snapshot) : ReactTo(vehicle, snapshot);
        if (CombatEmoji != null)
            CombatEmoji.Play(behavior, state);
        if (!isShown)
        {
            if (Animator != null)
                Animator.Enabled = true;
            AnimationController?.PlayAnimation(behavior, state, 0, false);
        }
        // Done for skills, reactions and plain animations alike, so the rider never keeps the pose
        // of an earlier action.
        if (characterToInteract != null)
            characterToInteract.PlayTSSInteractAnimation(behavior, state);
        if (AudioController is EntityAudioController audio && AudioService.ConvertToSkillSlot((int)behavior, out var slot))
            audio.PlayVoiceBySkillUse(slot);
    }

    private bool UseSkill(Character vehicle, ActionChangedEventArgs snapshot)
    {
        var slot = SkillService.FindSkillSlot(snapshot.Behavior);
        if (HeroService.IsNormalAttackBehavior(snapshot.Behavior))
        {
            // False without a director or timeline, which makes the caller play the plain attack
            // animation.
            if (PlayableDirector == null || TimelineOf(slot, NormalAttackSkillPlayableAssetList) is not Timeline attack)
                return false;
            PlaySkillTimeline(attack, snapshot);
            return true;
        }
        // The form counts in the lookup, as one slot can hold another skill after a change of
        // form. Without a matching skill action, neither timeline nor effects are started here.
        if (vehicle.SkillProcessor.FindSkillPack(slot, vehicle.IsFormConversed) is not { Action: NewSkillAction action } pack)
            return false;
        var isShown = HeroService.IsExSkillUseBehavior(snapshot.Behavior)
            ? PlayExSkill(TimelineOf(slot, ExSkillPlayableAssetList), TimelineOf(slot, ExSkillCutInPlayableAssetList), pack)
            : PlayPublicSkill(TimelineOf(slot, PublicSkillPlayableAssetList), pack);
        // Effects are played even if no timeline was, so the result is kept and returned only
        // afterwards.
        CharacterEffectPlayer?.PlaySkillActionEffects(BattleActorComponent!, snapshot.Behavior, action.SkillId);
        return isShown;
    }

    private protected override bool ReactTo(Character fighter, ActionChangedEventArgs snapshot)
    {
        switch (snapshot.Behavior)
        {
            case BehaviorType.Dead when AnimationController is null:
                base.ReactTo(fighter, snapshot);
                // No movement tells when it may vanish.
                PlayDeadShader();
                return true;
            // The condition on the next label belongs to EnterGround alone; the four behaviours
            // here go to the base in every action state.
            case BehaviorType.Dead or BehaviorType.Paralysis or BehaviorType.Emp or BehaviorType.Purify:
            case BehaviorType.EnterGround when snapshot.ActionState == ActionState.Default:
                return base.ReactTo(fighter, snapshot);
            // Only the HP bar is hidden; false still lets the plain animation play.
            case BehaviorType.Dying:
                ShowHpBar(false);
                return false;
            default:
                return false;
        }
    }

    // Its seat.

    public override void ApplyInteractionWithTSS(CharacterInteractWithTSSEventArgs snapshot)
    {
        // Getting off clears the rider, so later actions no longer reach it. A rider whose figure
        // isn't found is treated like an empty seat.
        characterToInteract = snapshot.IsInteract ? BattleActorComponent!.FindActor(snapshot.EntityId) : null;
        if (characterToInteract != null)
            characterToInteract.PlayTSSInteractAnimation(Character!.CurrentBehavior, Character.CurrentActionState);
    }

    /// <summary>Puts somebody onto the seat, looking as it does.</summary>
    internal void Seat(Transform rider)
    {
        // Without a seat of its own, the vehicle's root serves as one.
        var seat = CharacterSeat != null ? CharacterSeat : Transform;
        // The parent has to be set first: the zero position is local and would otherwise be
        // measured from the old parent.
        rider.SetParent(seat);
        rider.LocalPosition = Vector3.Zero;
        rider.Face(AxisOf(seat, CharacterSeatForward));
    }

    /// <summary>
    /// Turns a model's axis setting into a world direction, for parts that weren't modelled looking
    /// along Forward. Turrets use it as well.
    /// </summary>
    internal static Vector3 AxisOf(Transform node, ForwardVector axis) => axis switch
    {
        ForwardVector.Right => node.Right,
        ForwardVector.Up => node.Up,
        ForwardVector.Back => -node.Forward,
        ForwardVector.Left => -node.Right,
        ForwardVector.Down => -node.Up,
        _ => node.Forward,
    };
}
