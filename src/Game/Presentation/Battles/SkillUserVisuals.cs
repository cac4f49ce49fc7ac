/*
 * Shows skill use for two kinds of battle actors that don't fight on the field: one is only a
 * position for effects, the other is a support student with a body, voice and timelines.
 * Initialize has to run first in both, as it sets the effect player and the battle component that
 * the Apply methods use. Action changes go to the effect player with the skill id of the current
 * action. Projectiles, beams and normal attacks pass through shared static helpers, while auras
 * and areas go straight to the effect player. The support student starts hidden, is kept behind
 * her group, and is shown when seated in a vehicle.
 */
namespace Zorv.Presentation;

/// <summary>Uses skills without being there: only effects are seen.</summary>
public sealed class SkillActorVisual : EntityVisual, ISkillUserVisual
{
    private SkillActorEffectPlayer effectPlayer = null!;
    private BattleActorComponent battleActorComponent = null!;

    public SkillActor? SkillActor { get; private set; }

    /// <summary>
    /// Position and facing are set once here, and nothing else in this class moves the object.
    /// BattleEntity must be set too, because the shared normal attack helper reads the shooter's
    /// position from it through the effect player's owner.
    /// </summary>
    public void Initialize(BattleActorComponent battleActorComponent, SkillActor skillActor)
    {
        this.battleActorComponent = battleActorComponent;
        SkillActor = skillActor;
        BattleEntity = skillActor;
        SceneObject.Name = "SkillActor";
        effectPlayer = new SkillActorEffectPlayer(skillActor.Battle, this);
        Transform.Position = MathHelper.ConvertToVisual(skillActor.Position2D);
        Transform.Face(skillActor.Direction);
    }

    public void ApplyActionChanged(ActionChangedEventArgs snapshot, BattleActorComponent battleActorComponent)
    {
        // The behaviour comes from the snapshot but the skill id from the actor's current action,
        // so this has to run while that action is still current. Any other kind of action plays
        // nothing.
        if (SkillActor!.CurrentAction is NewSkillAction action)
            effectPlayer.PlaySkillActionEffects(battleActorComponent, snapshot.Behavior, action.SkillId);
    }

    public void ApplyProjectileSpawned(ProjectileSpawnedEventArgs snapshot, CharacterVisual? target) =>
        SkillUser.Projectile(effectPlayer, battleActorComponent, snapshot, target);

    public void ApplyBeamSpawned(BeamEventArgs snapshot, CharacterVisual? target) =>
        SkillUser.Beam(effectPlayer, battleActorComponent, snapshot, target);

    public void ApplyNormalAttackSpawned(NormalAttackSpawnedEventArgs snapshot, CharacterVisual? target) =>
        SkillUser.NormalAttack(effectPlayer, battleActorComponent, snapshot, target);

    public void ApplyAuraSpawned(AuraEventArgs snapshot) =>
        effectPlayer.PlayAura(battleActorComponent, snapshot, SkillUser.InterruptOf(battleActorComponent, snapshot.InvokerId));

    /// <summary>
    /// The area is tied to the figure of its position source. Without a source the lookup is made
    /// with EntityId.Invalid.
    /// </summary>
    public void ApplyAreaSpawned(EffectAreaSpawnedEventArgs snapshot) =>
        effectPlayer.PlayArea(snapshot, battleActorComponent.FindEntityVisual(snapshot.Area.PositionSource?.EntityId ?? EntityId.Invalid),
            null);
}

/// <summary>What skill users that don't stand on the ground have in common.</summary>
internal static class SkillUser
{
    /// <summary>
    /// Gives null when no figure is found for the id, so callers pass on an optional interrupt
    /// source.
    /// </summary>
    public static IInterruptEffect? InterruptOf(BattleActorComponent all, EntityId id) => all.FindActor(id)?.CharacterEffectPlayer;

    /// <summary>
    /// Only a NonTargetProjectile is given its invoker's effect player as interrupt source; other
    /// projectiles get null.
    /// </summary>
    public static void Projectile(SkillActorEffectPlayer player, BattleActorComponent all, ProjectileSpawnedEventArgs snapshot,
        CharacterVisual? target) =>
        player.PlayProjectile(all, snapshot, target,
            snapshot.Projectile is NonTargetProjectile ? InterruptOf(all, snapshot.InvokerId) : null);

    public static void Beam(SkillActorEffectPlayer player, BattleActorComponent all, BeamEventArgs snapshot, CharacterVisual? target)
    {
        // The snapshot carries only the id, so the beam itself is looked up in the battle. If it
        // isn't found there, nothing is shown.
        if (player.Battle.FindBeam(snapshot.BeamId) is Battles.Beam beam)
            player.PlayBeamShotEffect(beam, all, snapshot.BeamId, snapshot.SkillId, snapshot.SkillEntityName, 0, 0, target,
                MathHelper.ConvertToVisual(snapshot.TargetPosition), null);
    }

    public static void NormalAttack(SkillActorEffectPlayer player, BattleActorComponent all, NormalAttackSpawnedEventArgs snapshot,
        CharacterVisual? target)
    {
        // The shot's direction is the target's position minus the shooter's, so without a target
        // there is nothing to compute and no bullet is shown.
        if (target != null)
            player.PlayBulletShotEffect(all, snapshot.ProjectileId, snapshot.SkillId, snapshot.SkillEntityName, snapshot.TargetDelay, 0,
                target, target.Transform.Position - player.OwnerVisual.BattleEntity!.PositionVisual, null, null, null, null);
    }
}

/// <summary>A student that helps from afar: seen in her own scene and when she rides along.</summary>
public class SupportActorVisual : EntityVisual, ISkillUserVisual, ISideEntity
{
    /// <summary>In metres behind the middle of her side.</summary>
    private const float Behind = 5;

    /// <summary>
    /// Whatever is set here before Initialize wins: Initialize looks for a director on its own
    /// object only while this is null.
    /// </summary>
    public TimelineDirector? PlayableDirector;
    public List<Timeline>? PublicSkillPlayableAssetList, ExSkillPlayableAssetList, ExSkillCutInPlayableAssetList;

    private SkillActorEffectPlayer effectPlayer = null!;
    private BattleActorComponent battleActorComponent = null!;
    private Animator? animator;
    private SkillTimelinePlayer? exSkillPlayer;

    public SupportActor? SupportActor { get; private set; }

    /// <summary>
    /// False as long as no support actor has been set, so before Initialize she counts as not on
    /// the player's side.
    /// </summary>
    public bool IsPlayerSide => SupportActor is SupportActor supporter && supporter.GroupTag == supporter.Battle.PlayerGroup.GroupTag;

    public List<Renderer> Renderers { get; private set; } = [];

    /// <summary>
    /// Only the first renderer is asked, which is enough as long as visibility is changed through
    /// SetVisibility, which treats them alike. With no renderers the answer is false.
    /// </summary>
    public bool IsVisible => Renderers is [var first, ..] && first != null && first.Enabled;

    /// <summary>Of the same student as a fighter.</summary>
    internal void TakeLooks(CharacterVisual? fighter)
    {
        // Without a fighter, her own director and timelines stay as they are. Otherwise call this
        // before Initialize, because Initialize binds the skill player to the director it finds by
        // then.
        if (fighter == null)
            return;
        PlayableDirector = fighter.PlayableDirector;
        Floater = fighter.Floater;
        PublicSkillPlayableAssetList = fighter.PublicSkillPlayableAssetList;
        ExSkillPlayableAssetList = fighter.ExSkillPlayableAssetList;
        ExSkillCutInPlayableAssetList = fighter.ExSkillCutInPlayableAssetList;
    }

    public virtual void Initialize(SupportActor supportActor, BattleActorComponent battleActorComponent)
    {
        this.battleActorComponent = battleActorComponent;
        SupportActor = supportActor;
        BattleEntity = supportActor;
        effectPlayer = new SkillActorEffectPlayer(supportActor.Battle, this);
        // Collected once, so renderers added below the object later are not reached by
        // SetVisibility.
        Renderers = SceneObject.GetComponentsInChildren<Renderer>();
        animator = GetComponent<Animator>();
        animator?.SetBool("ApplyIK", false);
        if (PlayableDirector == null)
            PlayableDirector = GetComponent<TimelineDirector>();
        if (PlayableDirector != null)
        {
            // The player sits on the director's object, which is the fighter's when the looks were
            // taken from one. An existing component is reused, not doubled.
            exSkillPlayer = PlayableDirector.SceneObject.GetOrAddComponent<SkillTimelinePlayer>();
            exSkillPlayer.Initialize(supportActor.GroupTag, this, PlayableDirector, showsBanner: true, isSupporter: true);
        }
        SetVisibility(false);
    }

    protected override void Update()
    {
        // While she has a parent, such as a vehicle's seat, the parent carries her; setting a
        // position here would pull her off it.
        if (SupportActor is not { Battle.GameState: BattleLogicState.InProgress } supporter || Transform.Parent is not null)
            return;
        // With the group's centre at (2, 20), she stands at (2, 15) on the player's side and at
        // (2, 25) on the other, so each side's supporters are behind it.
        Transform.Position = MathHelper.ConvertToVisual(supporter.CharacterGroup.Center + new Vec2(0, IsPlayerSide ? -Behind : Behind));
    }

    public void SetVisibility(bool isVisible)
    {
        foreach (var renderer in Renderers)
            if (renderer != null)
                renderer.Enabled = isVisible;
    }

    public virtual void ApplyActionChanged(ActionChangedEventArgs snapshot, BattleActorComponent battleActorComponent)
    {
        // Stops a timeline that still plays before anything new starts, even when the new action
        // is no skill.
        if (PlayableDirector is { State: DirectorState.Playing } director)
            director.Stop();
        // Timelines, dialog and effects need both a skill action and its data. The voice below is
        // outside this condition and depends on the behaviour alone.
        if (SupportActor!.CurrentAction is NewSkillAction action
            && SupportActor.SkillProcessor.FindSkillPack(action.SkillId, false) is SkillDataPack pack)
        {
            if (HeroService.IsExSkillUseBehavior(snapshot.Behavior))
                PlayExSkill(Entry(ExSkillPlayableAssetList, snapshot.Behavior), Entry(ExSkillCutInPlayableAssetList, snapshot.Behavior),
                    pack);
            else if (HeroService.IsPublicSkillUseBehavior(snapshot.Behavior))
                PlayPublicSkill(pack);
            effectPlayer.PlaySkillActionEffects(battleActorComponent, snapshot.Behavior, action.SkillId);
        }
        if (AudioController is EntityAudioController audio && AudioService.ConvertToSkillSlot((int)snapshot.Behavior, out var slot))
            audio.PlayVoiceBySkillUse(slot);
    }

    /// <summary>
    /// A missing list or an index outside it gives null instead of throwing: with two timelines,
    /// index 2 yields null, and the skill player is called without that timeline.
    /// </summary>
    private static Timeline? Entry(List<Timeline>? timelines, BehaviorType behavior) =>
        timelines is not null && EffectPlayer.GetSkillIndex(behavior) is var index && index >= 0 && index < timelines.Count
        ? timelines[index] : null;

    /// <summary>Seen only while her scene plays.</summary>
    protected virtual void PlayExSkill(Timeline? skillPlayAsset, Timeline? skillCutInAsset, SkillDataPack skillData) =>
        exSkillPlayer?.PlayExSkill(skillPlayAsset, skillCutInAsset, SupportActor!.CharacterId, skillData, false,
            () => SetVisibility(false));

    /// <summary>
    /// A public skill has no scene here, only a dialog, and even that is left out when there is no
    /// battle UI. The last argument tells whether she belongs to the enemy group.
    /// </summary>
    protected void PlayPublicSkill(SkillDataPack skillData) =>
        battleActorComponent.Parent.UIBattle?.ShowPublicSkillDialog(SupportActor!.CharacterId, skillData.Excel.LocalizeSkillId,
        SupportActor.GroupTag == SupportActor.Battle.EnemyGroup.GroupTag);

    public void ApplyInteractionWithTSS(CharacterInteractWithTSSEventArgs snapshot)
    {
        if (battleActorComponent.FindActor(snapshot.TSSEntityId) is not TSSVisual vehicle)
            return;
        if (!snapshot.IsInteract)
        {
            // Without a parent, Update places her behind her group again while the battle is in
            // progress.
            Transform.SetParent(null);
            SetVisibility(false);
            return;
        }
        // Seated before she is made visible, so that she doesn't appear at her old place. The pose
        // is then taken from what the vehicle is doing right now, as its next action change may be
        // some time off.
        vehicle.Seat(Transform);
        SetVisibility(true);
        PlayTSSInteractAnimation(vehicle.Character!.CurrentBehavior, vehicle.Character.CurrentActionState);
        AudioController?.OnTSS();
    }

    public void PlayTSSInteractAnimation(BehaviorType tssBehavior, ActionState actionState)
    {
        // Skill use and Idle count as fighting in every state, MoveToFormationBeacon only in
        // Phase01. The vehicle calls this again at its action changes, so the rider's pose
        // follows.
        var isFighting = TSSVisual.IsFighting(tssBehavior, actionState);
        if (!isFighting)
            animator?.SetBool("ApplyIK", false);
        animator?.CrossFadeSeconds(isFighting ? "Base Layer.TSSInteractAttack" : "Base Layer.TSSInteractIdle", 0);
    }

    public void ApplyProjectileSpawned(ProjectileSpawnedEventArgs snapshot, CharacterVisual? target) =>
        SkillUser.Projectile(effectPlayer, battleActorComponent, snapshot, target);

    public void ApplyBeamSpawned(BeamEventArgs snapshot, CharacterVisual? target) =>
        SkillUser.Beam(effectPlayer, battleActorComponent, snapshot, target);

    public void ApplyNormalAttackSpawned(NormalAttackSpawnedEventArgs snapshot, CharacterVisual? target) =>
        SkillUser.NormalAttack(effectPlayer, battleActorComponent, snapshot, target);

    public void ApplyAuraSpawned(AuraEventArgs snapshot) =>
        effectPlayer.PlayAura(battleActorComponent, snapshot, SkillUser.InterruptOf(battleActorComponent, snapshot.InvokerId));

    /// <summary>
    /// No figure is passed for the area here, so the effect player has only the snapshot to place
    /// it by.
    /// </summary>
    public void ApplyAreaSpawned(EffectAreaSpawnedEventArgs snapshot) => effectPlayer.PlayArea(snapshot, null, null);
}
