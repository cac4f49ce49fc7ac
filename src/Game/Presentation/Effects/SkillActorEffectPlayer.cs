/*
 * Turns what a skill does in the battle into things on the screen. Public `Play` methods look up
 * the looks of the skill or its entity; for bullets, beams and areas they gather who, where and
 * which way in an `EffectScene` and start a coroutine on the owner's visual. Bullets and beams may
 * first have to load a prefab and wait for its delay, after which they check again that both ends
 * of their way are known. Then they, like areas, go on to `CoPlayEntityEffect`, which plays the
 * effects in turn.
 */
using System.Collections;
using System.Numerics;
using ParticleInterrupt = Zorv.Presentation.ParticleManager.ParticleInterrupt;

namespace Zorv.Presentation;

/// <summary>Also shows what a skill lets loose: bullets, beams and areas, from the shot to the last spark.</summary>
public class SkillActorEffectPlayer(Battle battle, EntityVisual ownerVisual) : EffectPlayer(ownerVisual)
{
    /// <summary>Effects follow each other without a gap.</summary>
    private const float Overlap = 0.05f;

    /// <summary>
    /// Loaded bullet prefabs by path, so that later shots with the same path need no loading.
    /// </summary>
    private readonly Dictionary<string, NormalAttackVisual> normalAttackVisualCacheDictionary = [];

    public Battle Battle { get; } = battle;

    // Effects at frames of an action.

    public void PlaySkillActionEffects(BattleActorComponent actorComponent, BehaviorType behaviorType, int skillId)
    {
        if (FindVisual(skillId)?.ActionEffects is { Count: > 0 } effects)
            Battle.Follow(CoPlayActionEffects(actorComponent, behaviorType, effects));
    }

    private IEnumerator CoPlayActionEffects(BattleActorComponent actorComponent, BehaviorType behaviorType, List<ActionEffect> effects)
    {
        var (owner, targets) = (Owner, Owner.TargetContainer);
        // `effects` must be in order of frames, because only the next one is looked at: one for
        // frame 5 behind one for frame 20 would wait until 20. With `Elapsed` at 12, those for 10
        // and 12 play in the same pass and one for 15 waits.
        for (var next = 0; next < effects.Count;)
        {
            // Checked again after each wait, so effects not yet due are dropped when the owner
            // goes over to another kind of action.
            if (owner.CurrentAction is not HeroAction action || action.BehaviorType != behaviorType)
                yield break;
            // An action is known only when its first frame has gone by: what was due by then plays now.
            if (effects[next].Frame > action.Elapsed)
            {
                yield return WaitForPreUpdate.Next;
                continue;
            }
            // Read when the effect is due, not when the action began, so it goes to where the aim
            // is by then. With no targets nothing plays, and the effect still counts as done.
            var place = MathHelper.ConvertToVisual(targets.TargetPosition);
            foreach (var target in targets.Targets)
                if (actorComponent.FindEntityVisual(target.EntityId) is EntityVisual visual && visual != null)
                    PlayEffect(effects[next].StartEffect,
                        new EffectScene(OwnerVisual, visual)
                        {
                            TargetPosition = place,
                            Destination = place,
                            EntityForward = OwnerVisual.Transform.Forward
                        }, new ParticleInterrupt());
            next++;
        }
    }

    // Bullets.

    public void PlayProjectile(BattleActorComponent all, ProjectileSpawnedEventArgs snapshot, CharacterVisual? target,
        IInterruptEffect? interrupt)
    {
        // The length of the flight and, for a bullet that aims at a point, that point. One that
        // follows a fighter has no goal here; a kind not listed shows nothing.
        var projectile = snapshot.Projectile;
        (float Way, Vec2? Goal)? flight = projectile switch
        {
            TargetPositionProjectile { Destination: var destination } => ((destination - projectile.StartPos).Magnitude, destination),
            TargetCharacterProjectile { Target: var hit } => ((hit.Position2D - projectile.Position2D).Magnitude, null),
            NonTargetProjectile { ExpireDistance: var far } => (far, projectile.Position2D + projectile.Direction * far),
            _ => null,
        };
        if (flight is not (var way, var goal))
            return;
        // Frames until the hit: the projectile's own count if it is at least 1, otherwise way over
        // speed. A way of 6 at speed 12 and 30 frames a second gives 15; the fraction is cut off,
        // and a speed of 0 gives 0 instead of a division by zero.
        var frames = projectile.FrameToHit >= 1 ? (int)projectile.FrameToHit
            : projectile.Speed > 0 ? (int)(way / projectile.Speed * snapshot.FramePerSecond) : 0;
        // The target goes along only when there is no goal, since it would win over the point as
        // the destination.
        PlayBulletShotEffect(all, snapshot.ProjectileId, snapshot.SkillId, projectile.SkillEntityName, frames, projectile.FireDelay,
            goal is null ? target : null, MathHelper.ConvertToVisual(projectile.Direction),
            goal is Vec2 point ? MathHelper.ConvertToVisual(point) : null, projectile, MathHelper.ConvertToVisual(projectile.Position2D),
            interrupt);
    }

    /// <summary>`frameDuration` and `fireDelay` count logic frames.</summary>
    public void PlayBulletShotEffect(BattleActorComponent battleActorComponent, EntityId bulletEntityId, int skillId, string entityName,
        int frameDuration, int fireDelay, EntityVisual? targetVisual, Vector3 bulletEntityForward, Vector3? targetPosition,
        IEntityBody? bulletBody, Vector3? bulletEntityPosition, IInterruptEffect? interruptEffect)
    {
        // `&&` binds before `||`: a target or a position is enough, but with neither there is no
        // destination and nothing is shown.
        if (FindEntityEffect(skillId, entityName) is not EntityEffect looks || OwnerVisual == null || targetVisual == null
            && targetPosition is null)
            return;
        var scene = new EffectScene(OwnerVisual, targetVisual)
        {
            TargetPosition = targetPosition,
            Body = bulletBody,
            EntityPosition = bulletEntityPosition,
            EntityForward = bulletEntityForward,
            Destination = targetVisual != null ? targetVisual.Transform.Position : targetPosition!.Value,
        };
        // Without a prefab, or with an end of the way unknown, the effects play and no bullet
        // flies.
        if (looks.SkillEntity is { PrefabPath.Length: > 0 } flying && CanResolve(flying, scene))
            OwnerVisual.StartRoutine(CoShotBullet(battleActorComponent, bulletEntityId, looks, flying, scene, frameDuration, fireDelay,
                interruptEffect));
        else
            OwnerVisual.StartRoutine(CoPlayEntityEffect(looks, scene, interruptEffect, null));
    }

    /// <summary>Both ends of its way are known.</summary>
    private static bool CanResolve(VisualSkillEntityData flying, EffectScene scene)
    {
        return Has(flying.StartPositionSetting.PositionSource) && Has(flying.EndPositionSetting.PositionSource);

        // Tests just the sources that hang on something that can be missing; the rest count as
        // known.
        bool Has(EffectPositionSource source) => source switch
        {
            EffectPositionSource.Invoker => scene.Caster != null,
            EffectPositionSource.Target => scene.Target != null,
            EffectPositionSource.Position => scene.TargetPosition is not null,
            _ => true,
        };
    }

    private IEnumerator CoShotBullet(BattleActorComponent all, EntityId id, EntityEffect looks, VisualSkillEntityData flying,
        EffectScene scene, int frameDuration, int fireDelay, IInterruptEffect? interrupt)
    {
        if (!normalAttackVisualCacheDictionary.TryGetValue(flying.PrefabPath, out var template) || template == null)
        {
            var load = new Answer<NormalAttackVisual?>(done => ResourceService.LoadAsync("Projectile/" + flying.PrefabPath, done));
            yield return load;
            template = load.Value;
            if (template == null)
                yield break;
            normalAttackVisualCacheDictionary[flying.PrefabPath] = template;
        }
        var bullet = SceneObject.Instantiate(template);
        all.AddNormalAttackVisual(id, bullet);
        // Until `Initialize` is through, this coroutine has to clear the bullet away: leaving
        // early, by `yield break` or an exception, reaches `finally` and destroys it. Afterwards
        // it must be left alone, as it is in flight.
        var isFlying = false;
        try
        {
            if (flying.StartDelaySecond > 0)
            {
                // Hidden before it is shot.
                bullet.SceneObject.SetActive(false);
                yield return new WaitSeconds(flying.StartDelaySecond);
                // The bullet, the caster or the target may be gone after the wait; leaving here
                // lets `finally` remove a bullet that is still hidden.
                if (bullet == null || !CanResolve(flying, scene))
                    yield break;
                bullet.SceneObject.SetActive(true);
                // Its target may have gone on meanwhile.
                if (scene.Target != null)
                    scene = scene with { Destination = scene.Target.Transform.Position };
            }
            // The callback asks for `bullet.Destination` only when it runs, so the splash appears
            // at the destination the bullet has by then, not at the one it was shot with.
            bullet.Initialize(all, Battle, id, scene, flying, frameDuration, fireDelay,
                () => PlayEffect(looks.SplashEffect, scene with { Destination = bullet.Destination }, new ParticleInterrupt(), OwnTime,
                    interrupt));
            isFlying = true;
        }
        finally
        {
            if (!isFlying && bullet != null)
                EngineObject.Destroy(bullet.SceneObject);
        }
        // Comes after `Initialize`, because the destination is taken from the bullet; so the fire
        // effect, too, waits for the load and the delay.
        OwnerVisual.StartRoutine(CoPlayEntityEffect(looks, scene with { Destination = bullet.Destination }, interrupt, null));
    }

    // Beams.

    public void PlayBeamShotEffect(Beam beam, BattleActorComponent battleActorComponent, EntityId bulletEntityId, int skillId,
        string entityName, int frameDuration, int fireDelay, EntityVisual? targetVisual, Vector3? targetPosition,
        IInterruptEffect? interruptEffect)
    {
        if (FindEntityEffect(skillId, entityName) is not EntityEffect looks || OwnerVisual == null || targetVisual == null
            && targetPosition is null)
            return;
        var scene = Along(beam, new EffectScene(OwnerVisual, targetVisual)
        {
            TargetPosition = targetPosition,
            Body = beam,
            Destination = targetVisual != null ? targetVisual.Transform.Position : targetPosition!.Value,
        });
        if (looks.SkillEntity is { PrefabPath.Length: > 0 } shown && CanResolve(shown, scene))
            OwnerVisual.StartRoutine(CoShotBeam(beam, battleActorComponent, bulletEntityId, looks, shown, scene, frameDuration, fireDelay,
                interruptEffect));
        else
            OwnerVisual.StartRoutine(CoPlayEntityEffect(looks, scene, interruptEffect, null));
    }

    /// <summary>As it lies just now: it follows the target that it holds.</summary>
    private static EffectScene Along(Beam beam, EffectScene scene)
    {
        var body = beam.GetBody2D();
        return scene with
        {
            EntityPosition = MathHelper.ConvertToVisual(body.Position2D),
            EntityForward = MathHelper.ConvertToVisual(body.Forward)
        };
    }

    private IEnumerator CoShotBeam(Beam beam, BattleActorComponent all, EntityId id, EntityEffect looks, VisualSkillEntityData shown,
        EffectScene scene, int frameDuration, int fireDelay, IInterruptEffect? interrupt)
    {
        var load = new Answer<BeamVisual?>(done => ResourceService.LoadAsync("Projectile/" + shown.PrefabPath, done));
        yield return load;
        if (shown.StartDelaySecond > 0)
            yield return new WaitSeconds(shown.StartDelaySecond);
        // One that is over by now would never be told.
        if (load.Value is not BeamVisual template || !CanResolve(shown, scene) || Battle.FindBeam(id) is null)
            yield break;
        // Taken anew, as the beam may have moved or turned during the load and the delay.
        scene = Along(beam, scene);
        // Made only after the waits, so that, unlike a bullet, it needs no clearing away when the
        // shot is given up before.
        var visual = SceneObject.Instantiate(template);
        all.AddBeamVisual(id, visual);
        visual.Initialize(Battle, all, beam, scene, shown, frameDuration, fireDelay,
            () => PlayEffect(looks.SplashEffect, scene with { Destination = visual.Destination }, new ParticleInterrupt(), OwnTime,
                interrupt));
        OwnerVisual.StartRoutine(CoPlayEntityEffect(looks, scene with { Destination = visual.Destination }, interrupt, null));
    }

    // Areas.

    public void PlayArea(EffectAreaSpawnedEventArgs snapshot, EntityVisual? target, IInterruptEffect? interrupt) =>
        PlayAreaShotEffect(snapshot.SourceId, snapshot.Area.SkillEntityName, target,
            MathHelper.ConvertToVisual(snapshot.Area.GetBody2D().Position2D), snapshot.Area, interrupt, null);

    /// <summary>Lasts as long as the battle's own; it may stay where its bearer fell.</summary>
    public void PlayAura(BattleActorComponent all, AuraEventArgs snapshot, IInterruptEffect? interrupt)
    {
        if (Battle.FindAura(snapshot.AuraId) is not Aura aura)
            return;
        // One handle for all effects played until the aura expires, so that a single call ends or
        // releases them together.
        var shown = new ParticleInterrupt();
        aura.Expired += OnExpired;
        if (aura.AttachSpawnTarget)
            aura.SpawnTargetDied += OnDied;
        PlayAreaShotEffect(snapshot.SkillId, snapshot.SkillEntityName, all.FindEntityVisual(snapshot.TargetId),
            MathHelper.ConvertToVisual(snapshot.TargetPosition), aura, interrupt, shown);

        // The interruption also ends the wait for the loop in `CoPlayEntityEffect`, which then
        // goes on to the end effect. Removing `OnDied` does nothing when it was not added or is
        // already gone.
        void OnExpired(object? sender, AuraEventArgs? e)
        {
            shown.Interrupt();
            aura.Expired -= OnExpired;
            aura.SpawnTargetDied -= OnDied;
        }

        // Only the tie to the bearer is cut; the handle is not interrupted before `OnExpired`.
        void OnDied(object? sender, AuraEventArgs? e)
        {
            shown.SetTransformParentRemoved();
            aura.SpawnTargetDied -= OnDied;
        }
    }

    /// <summary>
    /// With null for `particleInterrupt`, effects get a handle each and the wait for the loop goes
    /// by its duration alone; an aura passes its shared one.
    /// </summary>
    public void PlayAreaShotEffect(int skillId, string entityName, EntityVisual? targetVisual, Vector3 targetPosition, IEntityBody areaBody,
        IInterruptEffect? interruptEffect, ParticleInterrupt? particleInterrupt)
    {
        if (FindEntityEffect(skillId, entityName) is not EntityEffect looks || OwnerVisual == null
            || !OwnerVisual.SceneObject.ActiveInHierarchy)
            return;
        var body = areaBody.GetBody2D();
        OwnerVisual.StartRoutine(CoPlayEntityEffect(looks, new EffectScene(OwnerVisual, targetVisual)
        {
            TargetPosition = targetPosition,
            Body = areaBody,
            EntityPosition = targetPosition,
            EntityForward = MathHelper.ConvertToVisual(body.Forward),
            Destination = MathHelper.ConvertToVisual(body.Position2D),
        }, interruptEffect, particleInterrupt));
    }

    /// <summary>The shot, its beginning, what stays, its end.</summary>
    private IEnumerator CoPlayEntityEffect(EntityEffect looks, EffectScene scene, IInterruptEffect? interrupt, ParticleInterrupt? shared)
    {
        Play(looks.FireEffect);
        Play(looks.CreationEffect);
        // The wait stops 0.05 s short, so that the loop starts under the last of the beginning:
        // 1.2 s gives 1.15. `Math.Max` keeps a shorter beginning from giving a negative wait.
        if (looks.CreationEffect is { DurationSecond: > 0 and var beginning })
            yield return new WaitSeconds(Math.Max(0, beginning - Overlap));
        if (looks.LoopEffectAfterCreation is VisualEffectData loop)
        {
            Play(loop);
            // Counting starts at `Overlap`, so a loop of 2 s is left after about 1.95 s and the
            // end effect joins in before it is over. A duration below 0 sets no limit: then an
            // interruption of `shared` is what leads on to the end.
            for (var elapsed = Overlap; (loop.DurationSecond < 0 || loop.DurationSecond > elapsed)
                && shared is not { Interrupted: true }; elapsed += Time.Delta)
                yield return null;
        }
        // After an interruption the end effect gets a fresh handle, or it would hang on one that
        // is already over. If the loop ran out by time, the shared handle is kept, so that a later
        // expiry still reaches the end effect.
        if (looks.EndEffectAfterLoop is VisualEffectData end)
            PlayEffect(end, scene, shared is { Interrupted: false } ? shared : new ParticleInterrupt(), OwnTime, interrupt);

        void Play(VisualEffectData? effect) => PlayEffect(effect, scene, shared ?? new ParticleInterrupt(), OwnTime, interrupt);
    }
}

/// <summary>That of a fighter.</summary>
public sealed class CharacterEffectPlayer(Character character, EntityVisual ownerVisual)
    : SkillActorEffectPlayer(character.BattleCache, ownerVisual);
