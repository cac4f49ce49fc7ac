/*
 * Shows hits and lasting skill effects and keeps the lasting ones in step with the battle. The
 * public methods look up a visual record, play what is due at once and start coroutines for the
 * rest. A ParticleInterrupt links these: the loop effect is played with it,
 * CoCheckLogicEffectDispel interrupts it when the battle's effect goes, and the coroutines for the
 * end and removed effects watch its flags. Stacked and accumulating effects instead poll the
 * target's processors and swap pictures when the count or filled share changes.
 */
using System.Collections;
using System.Numerics;
using ParticleInterrupt = Zorv.Presentation.ParticleManager.ParticleInterrupt;

namespace Zorv.Presentation;

/// <summary>Hits, and effects that last: they begin, stay, pile up and end in step with the battle.</summary>
public partial class EffectPlayer
{
    /// <summary>Lies over a hit that counts more, so that one sees it before one reads it.</summary>
    internal const string CriticalHit = "Common/FX_Common_Hit_Critical";

    /// <summary>The effects that pile up on a target, each shown once.</summary>
    private readonly HashSet<(EntityId Target, string Group)> shownStacks = [];

    /// <summary>
    /// Looked up anew on each use, and null when there is no battle task.
    /// </summary>
    private static Battle? Battle => TaskManager.Instance.GetTask<ZorvBattleTask>()?.Battle;

    public void PlayHitEffect(int skillId, string? entityName, EntityVisual? casterVisual, EntityVisual? targetVisual,
        Vector3 targetPosition, ParticleInterrupt interruptLoop, Vector3 bulletPosition, Vector3 bulletDirection, Vector3 bulletDestination,
        bool isMiss, float randomPositionRadius, IInterruptEffect? interruptByCaster)
    {
        if (FindEntityEffect(skillId, entityName) is not EntityEffect looks)
            return;
        // A miss wins over the material. A material not listed gives null, for which PlayEffect
        // shows nothing.
        var effect = isMiss ? looks.MissEffect : MaterialOf(targetVisual) switch
        {
            EntityMaterialType.Wood => looks.HitWoodEffect,
            EntityMaterialType.Stone => looks.HitStoneEffect,
            EntityMaterialType.Flesh => looks.HitFleshEffect,
            EntityMaterialType.Metal => looks.HitMetalEffect,
            _ => null,
        };
        PlayEffect(effect, new EffectScene(casterVisual, targetVisual)
        {
            TargetPosition = targetPosition,
            EntityPosition = bulletPosition,
            EntityForward = bulletDirection,
            Destination = bulletDestination,
            Spread = randomPositionRadius,
        }, interruptLoop, OwnTime, interruptByCaster);
    }

    /// <summary>
    /// A missing target, or a visual whose entity is null, counts as flesh, so a hit on it still
    /// picks an effect.
    /// </summary>
    private static EntityMaterialType MaterialOf(EntityVisual? visual) => visual switch
    {
        CharacterVisual { Character: Character fighter } => fighter.MaterialType,
        GroundObstacleVisual { GroundObstacle: GroundObstacle cover } => cover.MaterialType,
        _ => EntityMaterialType.Flesh,
    };

    /// <summary>
    /// What the skill's own record says about an effect on somebody. A `dotIndex` above 0 is one beat of an effect that is there already.
    /// </summary>
    public void PlayLogicEffect(int skillId, string? logicEffectGroupId, EntityVisual? casterVisual, EntityVisual targetVisual,
        IEntityBody? bulletBody, Vector3 targetPosition, Vector3 bulletDestination, float logicEffectDurationSecond, int dotIndex,
        IInterruptEffect? interruptByCaster)
    {
        if (FindLogicEffectVisual(skillId, logicEffectGroupId) is not LogicEffectVisual looks)
            return;
        var scene = new EffectScene(casterVisual, targetVisual)
        {
            TargetPosition = targetPosition,
            Body = bulletBody,
            EntityForward = ForwardOf(casterVisual),
            Destination = bulletDestination,
        };
        // Add returns false for a pair already present, so later beats start no second watcher.
        // CoCheckStackEffect takes the pair out again when it ends.
        if (looks.StackCountEffectList is { Count: > 0 } stacks
            && shownStacks.Add((targetVisual.BattleEntity!.EntityId, logicEffectGroupId!)))
            Battle.Follow(CoCheckStackEffect(scene, logicEffectGroupId!, stacks));
        // Played on the first application and on later beats alike; what follows the dotIndex test
        // belongs to the first application.
        if (casterVisual != null)
            PlayEffect(looks.ApplyEffect, scene, new ParticleInterrupt(), logicEffectDurationSecond, interruptByCaster);
        if (dotIndex != 0)
            return;
        if (casterVisual != null)
            PlayEffect(looks.StartEffect, scene, new ParticleInterrupt());
        if (looks is { LoopEffect: null, EndEffect: null, RemovedEffect: null })
            return;
        // One handle serves the whole loop: the watcher interrupts it, the loop effect is played
        // with it, and the end and removed coroutines read it. Giving one of them a handle of its
        // own would cut that link.
        var loop = new ParticleInterrupt();
        Battle.Follow(CoCheckLogicEffectDispel(skillId, logicEffectGroupId!, dotIndex, loop));
        if (casterVisual == null)
            return;
        PlayEffect(looks.LoopEffect, scene, loop, logicEffectDurationSecond, interruptByCaster);
        // End and removed pictures are told apart by loop.Removed: this coroutine plays if it is
        // unset once the wait is over, the one below if it is set.
        if (looks.EndEffect is VisualEffectData end)
            Battle.Follow(CoPlayEndLogicEffectDelayed(end, scene, logicEffectDurationSecond, loop));
        if (looks.RemovedEffect is VisualEffectData removed)
            Battle.Follow(CoPlayWhenOver(loop, isRemoved => Show(isRemoved, () => PlayEffect(removed, scene, new ParticleInterrupt()))));
    }

    private static Vector3 ForwardOf(EntityVisual? caster) => caster != null ? caster.Transform.Forward : Vector3.Zero;

    private static void Show(bool isWanted, Action show)
    {
        if (isWanted)
            show();
    }

    /// <summary>What many skills' effects have in common.</summary>
    public void PlayCommonLogicEffect(LogicEffectHitEventArgs logicEffect, IInterruptEffect? interruptByCaster)
    {
        // Statuses and changed stats have players of their own.
        if (logicEffect.Effect is StatusAddEffect or StatChangeEffect || IsHidden(OwnerVisual)
            || string.IsNullOrEmpty(logicEffect.CommonVisualId)
            || DataManager.Need<SkillData>()
            .FindLogicEffectCommonVisualExcel(logicEffect.CommonVisualId) is not LogicEffectCommonVisualExcel row)
            return;
        // A later beat shows the apply picture alone; enter, loop and end belong to index 0.
        if (logicEffect.DotIndex != 0)
        {
            Play(row.ParticleApplyPath, row.ParticleApplySocket, new ParticleInterrupt());
            return;
        }
        Play(row.ParticleEnterPath, row.ParticleEnterSocket, new ParticleInterrupt());
        var loop = new ParticleInterrupt();
        Battle.Follow(CoCheckLogicEffectDispel(logicEffect.SkillId, logicEffect.GroupId, logicEffect.DotIndex, loop));
        Play(row.ParticleLoopPath, row.ParticleLoopSocket, loop, interruptByCaster);
        // Once the loop is interrupted or finished, one of the two is played, removed or end. Path
        // and socket must be chosen by the same flag.
        Battle.Follow(CoPlayWhenOver(loop,
            isRemoved => Play(isRemoved ? row.ParticleRemovedPath : row.ParticleEndPath,
                isRemoved ? row.ParticleRemovedSocket : row.ParticleEndSocket, new ParticleInterrupt())));
    }

    /// <summary>
    /// Drops the folder from a table path, so Effect/Common/Hit becomes Common/Hit. Replace removes
    /// that text wherever it occurs, not at the start alone. An empty path shows nothing.
    /// </summary>
    internal void Play(string? path, EffectBone socket, ParticleInterrupt interrupt, IInterruptEffect? interruptByCaster = null)
    {
        if (!string.IsNullOrEmpty(path))
            PlayEffect(path.Replace("Effect/", ""), socket, interrupt, interruptByCaster);
    }

    /// <summary>Tells the loop when the battle's effect is over, or put on anew.</summary>
    private IEnumerator CoCheckLogicEffectDispel(int skillId, string name, int dotIndex, ParticleInterrupt loop)
    {
        if (Battle is not Battle battle)
            yield break;
        var (owner, isAnew) = (Owner, false);
        // Subscribed before the first wait, so a renewal during the waiting steps is noticed too.
        // The finally block unsubscribes on a normal exit and when the enumerator is disposed
        // midway.
        battle.LogicEffectProcessor.LogicEffectHit += OnHit;
        try
        {
            // It is entered within two steps, and may be taken away in the next.
            var change = owner.FindStatEffectExpirable(skillId, name, dotIndex);
            // The lookup runs once before and once after each of two steps, and ??= keeps the
            // first find. The object is held because its flags later tell why the effect ended.
            for (var step = 0; step < 2; step++)
            {
                yield return WaitForPreUpdate.Next;
                change ??= owner.FindStatEffectExpirable(skillId, name, dotIndex);
            }
            // Ends when the particle finishes by itself, when the same effect is applied again, or
            // when the owner no longer has it.
            while (!loop.Finished && !isAnew && owner.HasLogicEffect(skillId, name))
                yield return WaitForPreUpdate.Next;
            if (loop.Finished)
                yield break;
            // The "or" belongs to the pattern, so this reads: not anew, and either removed or
            // dispelled. A renewal ends the old loop plainly, and so does a change that was not
            // found, since null matches neither pattern.
            if (!isAnew && change is { IsRemoved: true } or { IsDispelled: true })
                loop.InterruptWithRemoved();
            else
                loop.Interrupt();
        }
        finally
        {
            battle.LogicEffectProcessor.LogicEffectHit -= OnHit;
        }

        // Index 0 marks a new application; a beat with index 3 leaves the flag alone. The |= keeps
        // it set once raised.
        void OnHit(object? sender, LogicEffectHitEventArgs e) =>
            isAnew |= e.DotIndex == 0 && e.TargetId == owner.EntityId && e.SkillId == skillId && e.GroupId == name;
    }

    private static IEnumerator CoPlayWhenOver(ParticleInterrupt loop, Action<bool> play)
    {
        // Finished counts as over too, so a loop that runs out by itself still leads to play.
        while (loop is { Interrupted: false, Finished: false })
            yield return WaitForPreUpdate.Next;
        play(loop.Removed);
    }

    private IEnumerator CoPlayEndLogicEffectDelayed(VisualEffectData effect, EffectScene scene, float seconds, ParticleInterrupt loop)
    {
        // Waits the full time unless the record ties the picture to the logic effect. With 5
        // seconds and an interrupt at 2, it comes at about 2 with RemoveWhenLogicEffectIsOff and
        // at 5 without.
        for (var end = Time.Now + seconds; Time.Now < end && !(effect.RemoveWhenLogicEffectIsOff && loop.Interrupted);)
            yield return WaitForPreUpdate.Next;
        if (!loop.Removed)
            PlayEffect(effect, scene, new ParticleInterrupt());
    }

    private IEnumerator CoCheckStackEffect(EffectScene scene, string group, List<StackCountVisualEffectData> stacks)
    {
        var target = scene.Target!.BattleEntity!;
        // The count starts at -1, which no real stack count equals, so the first pass shows the
        // current stack.
        var (shown, count) = (new List<ParticleInterrupt>(), -1);
        try
        {
            // The processor is asked afresh on each pass; a missing entry or an expired ability
            // ends the watch.
            while (target.StackDamageProcessor.GetStackDamageInfo(group) is { DotAbility: { IsExpired: false } holder } info)
            {
                if (info.CurrentStackCount != count)
                {
                    count = info.CurrentStackCount;
                    EndAll(shown);
                    // Rows match the exact count. With rows for 1 and 3, going from 1 to 2 ends
                    // the first picture and shows none until 3 is reached.
                    foreach (var stack in stacks.Where(stack => stack.StackCount == count))
                    {
                        var interrupt = new ParticleInterrupt();
                        shown.Add(interrupt);
                        // The target may have moved since the watch began, so its place and
                        // forward are read again.
                        PlayEffect(stack.StackEffect,
                            scene with
                            {
                                TargetPosition = scene.Target!.Transform.Position,
                                EntityForward = scene.Target.Transform.Forward
                            }, interrupt, holder.DurationFrame);
                    }
                }
                yield return WaitForLateUpdate.Next;
            }
        }
        finally
        {
            // Also reached when the coroutine is disposed early. If the pair stayed in
            // shownStacks, this group could not be shown on the target again.
            EndAll(shown);
            shownStacks.Remove((target.EntityId, group));
        }
    }

    private static void EndAll(List<ParticleInterrupt> shown)
    {
        foreach (var interrupt in shown)
            interrupt.Interrupt();
        // Emptied so that handles already ended are not interrupted again at the next change.
        shown.Clear();
    }

    public void PlayAccumulateEffect(AccumulateEffect effect, EntityVisual? casterVisual, EntityVisual targetVisual,
        Vector3 bulletDestination)
    {
        if (FindLogicEffectVisual(effect.SkillId, effect.GroupId)?.AccumulateEffectList is List<AccumulateVisualEffectData> bands
            && !IsHidden(OwnerVisual))
            Battle.Follow(CoPlayAccumulateEffect(new EffectScene(casterVisual, targetVisual)
            {
                EntityForward = ForwardOf(casterVisual),
                Destination = bulletDestination
            }, effect, bands));
    }

    private IEnumerator CoPlayAccumulateEffect(EffectScene scene, AccumulateEffect effect, List<AccumulateVisualEffectData> bands)
    {
        // The limit must be above 0 because the share below divides by it. The info is fetched
        // once, and its amount is read on each pass.
        if (scene.Target!.BattleEntity!.AccumulateEffectProcessor.GetAccumulateEffectInfo(
            effect) is not { AccumulationAmountLimit: > 0 } info)
            yield break;
        AccumulateVisualEffectData? last = null;
        ParticleInterrupt? shown = null;
        while (!info.DotAbility.IsExpired)
        {
            // Share of the limit, capped at 1 and scaled: 150 of 200 gives 0.75 times the
            // multiplier, 300 of 200 the multiplier itself.
            var rate = (long)MathF.Round(Math.Min(1, info.CurrentAmount / (float)info.AccumulationAmountLimit) * BasisPoint.Multiplier);
            // Both ends are included and the first match wins, so at a shared border the band
            // listed earlier is taken. Between bands the result is null.
            var band = bands.Find(each => each.AccumulateRateStart <= rate && rate <= each.AccumulateRateEnd);
            if (band != last)
            {
                // The new picture is started before the old one is interrupted. With no band,
                // PlayEffect returns at once and the old picture ends with nothing in its place.
                var next = band is null ? null : new ParticleInterrupt();
                PlayEffect(band?.AccumulateEffect, scene, next, band?.AccumulateEffect?.DurationSecond ?? 0);
                shown?.Interrupt();
                last = band;
                shown = next;
            }
            yield return WaitForLateUpdate.Next;
        }
        shown?.Interrupt();
    }
}
