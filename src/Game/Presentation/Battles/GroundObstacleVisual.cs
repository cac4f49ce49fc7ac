/*
 * Shows one cover of a battle. Init ties it to its logic obstacle, sizes the collider and gathers
 * the renderers and materials that flashes, highlights and the final fade work on, so it has to
 * run before the rest. ApplyStateChanged then chooses which of three models is seen, tells
 * characters who hid there, and starts the removal. Hits go to the effect player and the hit
 * flash, and their words to the floaters of the battle's actor component.
 */
using System.Collections;
using ParticleInterrupt = Zorv.Presentation.ParticleManager.ParticleInterrupt;

namespace Zorv.Presentation;

/// <summary>Something to hide behind: whole, destroyed, gone.</summary>
public sealed class GroundObstacleVisual : EntityVisual, IHighlitable
{
    /// <summary>
    /// Heights of the collider: the low one for a cover that can be jumped over, the high one for
    /// the others.
    /// </summary>
    private const float Low = 1, High = 2.5f;

    // Its template sets these.

    public SceneObject? PreObject, IdleObject, DestroyedObject;
    public SceneObject? EnemyPointsParent, PlayerPointsParent;
    public FxShake? FxShake;
    public AudioPlayer? AudioPlayer;

    /// <summary>
    /// Both are made in Init and used without a check afterwards.
    /// </summary>
    private EffectPlayer effectPlayer = null!;
    private HitFlash hitFlash = null!;
    private List<Material> destroyShaderAnimationMats = [];

    public GroundObstacle? GroundObstacle { get; private set; }

    public BattleActorComponent? BattleActorComponent { get; private set; }

    public bool IsDummy { get; private set; }

    public List<Renderer> IdleObjectRenderer { get; private set; } = [];

    public List<Renderer> DestroyObjectRenderer { get; private set; } = [];

    public List<EntityHighlightInfo>? SelectSkillTargetHighlightInfos { get; private set; }

    public List<EntityHighlightInfo>? InSkillRangeHighlightInfos { get; private set; }

    public bool SkillHighlighted { get; set; }

    /// <summary>
    /// Null without an actor component, and then no floaters are shown.
    /// </summary>
    private UIDamageFloater? Floaters => BattleActorComponent?.Parent.Floaters;

    public void Init(GroundObstacle obstacle, BattleActorComponent? battleActorComponent)
    {
        BattleEntity = obstacle;
        GroundObstacle = obstacle;
        IsDummy = obstacle.IsDummy;
        BattleActorComponent = battleActorComponent;
        // With a layer of 0 or less the tree keeps the layers it has.
        if (Layer.Obstacle > 0)
            SceneObject.SetLayerOfTree(Layer.Obstacle);
        // The first change of state shows the right one.
        Show(PreObject, false);
        Show(IdleObject, false);
        Show(DestroyedObject, false);
        var box = SceneObject.GetOrAddComponent<BoxCollider>();
        box.Center = MathHelper.ConvertToVisual(obstacle.Data!.Offset);
        // The logic's size is flat: its X becomes the width and its Y the depth, while the height
        // comes from JumpAble. A size of 2 by 3 that can be jumped over gives a box of 2 by 1 by
        // 3.
        box.Size = new(obstacle.Data.Size.X, obstacle.Data.JumpAble ? Low : High, obstacle.Data.Size.Y);
        IdleObjectRenderer = RenderersOf(IdleObject);
        DestroyObjectRenderer = RenderersOf(DestroyedObject);
        // The flash works on the whole model's materials only; those of the destroyed model are
        // kept apart for the fade.
        hitFlash = new HitFlash(this, MaterialsOf(IdleObjectRenderer));
        destroyShaderAnimationMats = MaterialsOf(DestroyObjectRenderer);
        SelectSkillTargetHighlightInfos = EntityVisualService.MakeHighlightInfo(IdleObjectRenderer,
            EntityVisualService.SelectSkillTartgetShaderData);
        InSkillRangeHighlightInfos = EntityVisualService.MakeHighlightInfo(IdleObjectRenderer, EntityVisualService.InSkillRangeShaderData);
        effectPlayer = new EffectPlayer(this);
        if (obstacle.Battle is Battle battle)
            SceneObject.GetComponentInChildren<LogicEffectMaterialMapping>(includeInactive: true)?.Initialize(battle, obstacle);
    }

    private static void Show(SceneObject? model, bool isShown)
    {
        if (model != null)
            model.SetActive(isShown);
    }

    /// <summary>
    /// Init has already hidden the models when it calls this, so inactive children must be included
    /// or the lists would come out empty.
    /// </summary>
    private static List<Renderer> RenderersOf(SceneObject? model) =>
        model != null ? [.. model.GetComponentsInChildren<MeshRenderer>(includeInactive: true)] : [];

    /// <summary>
    /// Distinct keeps a material that several renderers share from being animated more than once in
    /// the same pass.
    /// </summary>
    private static List<Material> MaterialsOf(List<Renderer> renderers) =>
        [.. renderers.Select(static renderer => renderer.OwnMaterial).Distinct()];

    public void SetGameObjectName()
    {
    }

    public void ApplyStateChanged(BattleActorComponent battleActorComponent)
    {
        var state = GroundObstacle!.State;
        Show(PreObject, state == ObstacleState.Pre);
        Show(IdleObject, state == ObstacleState.Idle);
        // Three states share the destroyed model: it stays in view through Remain, and in Remove
        // until the routine has run out.
        Show(DestroyedObject, state is ObstacleState.Destroy or ObstacleState.Remain or ObstacleState.Remove);
        // Only a cover that is active in the scene starts the removal routine.
        if (state == ObstacleState.Remove && SceneObject.ActiveInHierarchy)
            StartRoutine(CoRemoveObstacle(GroundObstacle.Data!.RemainTime));
        if (state != ObstacleState.Idle)
            ApplyDestroyed(battleActorComponent);
    }

    /// <summary>A character that hid behind it learns that she no longer does, unless another obstacle covers her there.</summary>
    public void ApplyDestroyed(BattleActorComponent battleActorComponent)
    {
        // No list of occupants counts as an empty one, and a character without an actor is passed
        // over.
        foreach (var hidden in (GroundObstacle!.OccupyingCharacters ?? []).Where(static hidden => hidden.LinkedObstacle is null))
            battleActorComponent.FindActor(hidden.EntityId)?.CoverObstacleDestroyed();
    }

    private IEnumerator CoRemoveObstacle(float time)
    {
        yield return new WaitSeconds(time);
        // A cover with sub-obstacles skips the fade, as does one without fade data or materials.
        // With a remain time of 2, it stands for two seconds, fades if it can, and is then
        // released.
        if (GroundObstacle!.ObstacleSaveData?.SubObstacles is not { Count: > 0 }
            && EntityVisualService.DestroyShaderAnimationData is ShaderBaseAnimationData fading && destroyShaderAnimationMats.Count > 0)
            yield return StartRoutine(fading.CoPlay(destroyShaderAnimationMats, () =>
            {
                // A renderer may have been destroyed since Init gathered it, hence the check on
                // each.
                foreach (var renderer in DestroyObjectRenderer)
                    if (renderer != null)
                        renderer.CastsShadow = false;
            }));
        // Reached with or without a fade, so the cover is switched off either way.
        Release();
    }

    private void Release()
    {
        SceneObject.SetActive(false);
        // The path is built from the unique name, so that name must match the resource the cover
        // was loaded from.
        if (GameMain.IsLowMemoryDevice)
            ResourceService.Release("Obstacle/New/" + GroundObstacle!.Data!.UniqueName);
    }

    // Hits.

    public void ApplyHitResult(AttackEventArgs snapshot)
    {
        // A hit without an attacker goes on with the invalid id, so the lookups below still have
        // an id to ask for.
        var attacker = snapshot.Attacker?.EntityId ?? EntityId.Invalid;
        var isMiss = snapshot.HitResultType == FontType.Miss;
        PlayHit(attacker, snapshot.SkillId, snapshot.SkillEntityName, snapshot.HitPosition, snapshot.BulletPosition,
            snapshot.BulletDirection, snapshot.BulletEntity, isMiss);
        // A miss still plays its hit effect, marked as a miss, but the cover does not flash.
        if (!isMiss)
            hitFlash.Play(SkillHighlighted);
        // The word for a blocked shot appears only while somebody is using the cover.
        if (GroundObstacle!.IsOccupied)
            Floaters?.OnBlocked(this);
        if (FxShake is { Enabled: true })
            FxShake.Play();
    }

    private void PlayHit(EntityId attacker, int skillId, string entityName, Vec2 hitPosition, Vec2 bulletPosition, Vec2 bulletDirection,
        Entity? bullet, bool isMiss)
    {
        // Needs the actor component, which Init also accepts as null: whoever reports hits must
        // have passed one.
        var all = BattleActorComponent!;
        effectPlayer.PlayHitEffect(skillId, entityName, all.FindEntityVisual(attacker), this, PlaceOf(hitPosition),
            new ParticleInterrupt(), PlaceOf(bulletPosition), MathHelper.ConvertToVisual(bulletDirection), DestinationOf(all, bullet),
            isMiss, GroundObstacle!.BodyRadius, SkillUser.InterruptOf(all, attacker));
    }

    public void ApplyLogicEffectHit(LogicEffectHitEventArgs damageEffect)
    {
        // HitFlash keeps its own pause between flashes, so effects that hit in quick succession do
        // not each light the cover up.
        hitFlash.Play(SkillHighlighted);
        var all = BattleActorComponent!;
        var (caster, destination) = (all.FindEntityVisual(damageEffect.AttackerId), DestinationOf(all, damageEffect.BulletEntity));
        // Frames become seconds here; the cast to float keeps the fraction. At 30 frames a second,
        // 45 frames would give 1.5 and not 1.
        effectPlayer.PlayLogicEffect(damageEffect.SkillId, damageEffect.GroupId, caster, this, null, PlaceOf(damageEffect.HitPosition),
            destination, damageEffect.DurationFrame / (float)LogicGameTime.LogicFramePerSecond, damageEffect.DotIndex,
            SkillUser.InterruptOf(all, damageEffect.AttackerId));
        // The ordinary hit effect follows the logic effect, and is never marked as a miss.
        PlayHit(damageEffect.AttackerId, damageEffect.SkillId, damageEffect.SkillEntityName, damageEffect.HitPosition,
            damageEffect.BulletPosition, damageEffect.BulletDirection, damageEffect.BulletEntity, false);
        if (damageEffect.Effect is AccumulateEffect accumulation)
            effectPlayer.PlayAccumulateEffect(accumulation, caster, this, destination);
    }

    public void ApplyLogicEffectResist(StatusResistEventArgs statusResist)
    {
        // Only immunity is shown; other kinds of resistance pass without a word.
        if (statusResist.HasImmune)
            Floaters?.OnStatusRegisted(this, FontType.Immune, 0);
    }

    // Aimed at.

    public void OnSkillTargetHighlight()
    {
        // Stopping a flash resets the materials of the whole model, which the highlight also works
        // on, so it has to happen before the highlight is put on.
        hitFlash.Stop();
        EntityVisualService.OnHighlight(this, EntityVisualService.SelectSkillTartgetShaderData, SelectSkillTargetHighlightInfos);
    }

    public void OnInSkillRangeHighlight()
    {
        // The same order as above, for the same reason.
        hitFlash.Stop();
        EntityVisualService.OnHighlight(this, EntityVisualService.InSkillRangeShaderData, InSkillRangeHighlightInfos);
    }

    public void OffHighlight() => EntityVisualService.OffHighlight(this);

    public void OnSkillTargetDamageAttribute(bool isShow, DamageAttribute damageAttribute) =>
        Floaters?.ShowDamageAttributeFloater(isShow, this, damageAttribute);
}
