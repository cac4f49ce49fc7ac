/*
 * Finds the records of an entity's effects, decides whether and where each one shows, and passes
 * it to the ParticleManager. The PlayEffect that takes a record asks EffectPlacement for a place
 * and plays the effect free in the world or bound to a bone; the one that takes a name goes
 * straight to a bone of the owner. A ParticleInterrupt is the handle on a running effect. Effects
 * can be ended early through the list of handles with a parent, or through a causer's event, to
 * which EndWith subscribes.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Presentation;

/// <summary>Tells when the causer of effects turns to something else.</summary>
public interface IInterruptEffect
{
    public event EventHandler? OnInterruptedByCasterActionChange;
}

/// <summary>Plays what skills look like on and around the one it belongs to.</summary>
public partial class EffectPlayer(EntityVisual ownerVisual) : IInterruptEffect
{
    /// <summary>Stands for the time that the effect's record gives.</summary>
    protected const float OwnTime = -1;

    private readonly List<ParticleManager.ParticleInterrupt> particleIntrruptWithParentList = [];

    public event EventHandler? OnInterruptedByCasterActionChange;

    public EntityVisual OwnerVisual { get; } = ownerVisual;

    protected BattleEntity Owner => OwnerVisual.BattleEntity!;

    private static VisualEffectDataRepository Repository => VisualEffectDataRepository.Instance;

    public static SkillVisualData? FindVisual(int skillId) => Repository.Find(skillId);

    /// <summary>
    /// A null name is turned away first, since dictionaries reject null keys. An unknown skill or
    /// name gives null as well.
    /// </summary>
    public static EntityEffect? FindEntityEffect(int skillId, string? entityName) =>
        entityName is null ? null : FindVisual(skillId)?.EntityEffectTable.GetValueOrDefault(entityName);

    public static LogicEffectVisual? FindLogicEffectVisual(int skillId, string? logicEffectName) =>
        logicEffectName is null ? null : FindVisual(skillId)?.LogicEffectVisualTable.GetValueOrDefault(logicEffectName);

    /// <summary>0 to 9 within its kind of skill; -1 for everything else.</summary>
    public static int GetSkillIndex(BehaviorType behavior) => HeroService.IsSkillUseBehavior(behavior) ? ((int)behavior - 1) % 10 : -1;

    /// <summary>
    /// Handlers set by EndWith interrupt their effect and unsubscribe while this call runs. That
    /// works because the delegate being invoked is immutable.
    /// </summary>
    public void ProcessInterruptEffectByActionChange() => OnInterruptedByCasterActionChange?.Invoke(this, EventArgs.Empty);

    /// <summary>
    /// Drops the handlers without calling them, so effects bound to this player run on and no
    /// longer react to a change of action.
    /// </summary>
    public void ClearInterruptEffectByActionChangeListener() => OnInterruptedByCasterActionChange = null;

    /// <summary>Nothing that hangs from her stays when she is hidden.</summary>
    public void InterruptAndClearParticleIntrruptWithParentList()
    {
        foreach (var effect in particleIntrruptWithParentList)
            if (effect is { Finished: false, Interrupted: false, Removed: false })
                effect.Interrupt();
        particleIntrruptWithParentList.Clear();
    }

    /// <summary>Shows one effect. One that can't be placed or has no picture shows nothing.</summary>
    public void PlayEffect(VisualEffectData? effectData, EffectScene scene, ParticleManager.ParticleInterrupt? interrupt,
        float overrideDuration = OwnTime, IInterruptEffect? interruptByCaster = null)
    {
        // The && binds tighter than ||, so the last test gives up when both managers are gone, not
        // when one is.
        if (effectData is null || string.IsNullOrEmpty(effectData.PrefabPath) || !IsShown(effectData.PrefabPath) || !ParticleManager.IsAlive
            && !UIManager.IsAlive)
            return;
        // The copy leaves the caller's scene unchanged, which matters because one scene may serve
        // several effects.
        if (effectData.EffectPositionFixed && scene.Spread != 0)
            scene = scene with { Spread = 0 };
        var setting = effectData.PositionSetting;
        var (position, forward, parent) = EffectPlacement.GetPositionSettingApplied(setting, scene);
        // A hidden target suppresses any effect with a parent, a hidden caster those placed by
        // Invoker. Effects without a parent still show.
        if (parent is not null && (setting.PositionSource == EffectPositionSource.Invoker && IsHidden(scene.Caster)
            || IsHidden(scene.Target)))
            return;
        if (parent is not null && interrupt != null)
            Remember(interrupt);
        // OwnTime arrives unchanged, so comparing floats exactly works. With a record of 2
        // seconds, -1 gives 2, while 0 is passed on as 0.
        var duration = overrideDuration == OwnTime ? effectData.DurationSecond : overrideDuration;
        // A bone alone does not bind the effect: unless the setting attaches it or keeps its
        // direction, it plays at a world position. The other call takes an offset, so (5,1,2) with
        // the bone at (4,1,2) passes (1,0,0).
        if (parent is null || setting is { IsAttachToTarget: false, IsKeepDirectionUnchanged: false })
            ParticleManager.Instance.PlayEffect(effectData.PrefabPath, position, forward, interrupt, duration, effectData.StartDelaySecond);
        else
            ParticleManager.Instance.PlayEffect(effectData.PrefabPath, parent, setting.IsKeepDirectionUnchanged, position - parent.Position,
                forward, interrupt, setting.IsAttachToTarget, duration, effectData.StartDelaySecond);
        if (effectData.RemoveWhenSkillCancel)
            EndWith(interruptByCaster, interrupt);
        // Needs the handle, because KeepAligned reaches the created effect through it.
        if (setting.AlignDirection != AlignDirection.None && interrupt != null
            && (setting is { IsAttachToTarget: true, IsKeepDirectionUnchanged: false } || setting.UpdateDirectionEveryFrame))
            TaskManager.Instance.StartRoutine(KeepAligned(setting, scene, parent, interrupt));
    }

    /// <summary>By its name, hanging from a bone of hers until its last particle is gone.</summary>
    public void PlayEffect(string effectName, EffectBone parentBone, ParticleManager.ParticleInterrupt interruptLoop,
        IInterruptEffect? interruptByCaster)
    {
        // None becomes Body here, because GetBoneTransform answers None with the transform of the
        // whole visual.
        if (effectName == "" || !IsShown(effectName)
            || EffectPlacement.GetBoneTransform(parentBone == EffectBone.None ? EffectBone.Body : parentBone,
                OwnerVisual) is not Transform bone)
            return;
        ParticleManager.Instance.PlayEffect(effectName, bone, false, Vector3.Zero, bone.Forward, interruptLoop, true);
        EndWith(interruptByCaster, interruptLoop);
    }

    private bool IsShown(string effectName) =>
        DataManager.Need<SkillData>()
        .IsShowEffectByTacticEntityEffectFilter(effectName, OwnerVisual.BattleEntity?.TacticEntityType ?? TacticEntityType.None);

    private static bool IsHidden(EntityVisual? visual) => visual is CharacterVisual { HasHideCharacterLogicEffect: true };

    private void Remember(ParticleManager.ParticleInterrupt interrupt)
    {
        // Finished handles are dropped on each addition, which keeps the list from growing with
        // all that was ever played.
        particleIntrruptWithParentList.RemoveAll(static effect => effect.Finished);
        particleIntrruptWithParentList.Add(interrupt);
    }

    private static void EndWith(IInterruptEffect? caster, ParticleManager.ParticleInterrupt? interrupt)
    {
        if (caster is null || interrupt is null)
            return;
        // The handler takes itself off after firing, so a later change of action does not
        // interrupt the same handle again.
        caster.OnInterruptedByCasterActionChange += End;

        void End(object? sender, EventArgs e)
        {
            interrupt.Interrupt();
            caster.OnInterruptedByCasterActionChange -= End;
        }
    }

    private static IEnumerator KeepAligned(PositionSetting setting, EffectScene scene, Transform? parent,
        ParticleManager.ParticleInterrupt interrupt)
    {
        // The effect object may not exist yet, so the routine waits frame by frame until it
        // appears or the handle finishes.
        while (interrupt is { Effect: null, Finished: false })
            yield return null;
        if (interrupt.Finished || interrupt.Interrupted || interrupt.Effect == null)
            yield break;
        // From here the component does the aligning and the routine ends. A missing caster or
        // target goes in as a null transform, a missing target position as zero.
        interrupt.Effect.AddComponent<EffectLookAt>()
            .Initialize(setting.AlignDirection, scene.Caster != null ? scene.Caster.Transform : null,
                scene.Target != null ? scene.Target.Transform : null, scene.TargetPosition ?? Vector3.Zero, parent, scene.Body,
                setting.AlignRotationOffset);
    }
}
