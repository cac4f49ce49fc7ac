/*
 * Converts damage or healing received by one entity into damage dealt to others. The base class
 * holds the marker and runs a coroutine that watches duration and marker, while the two subclasses
 * listen to the battle's attack or life gain event and push a TransferredDamageEffect for each one
 * that qualifies. When the time is up, the coroutine only asks the owner to remove the conversion.
 * The teardown itself is in Stop, which detaches the listener, ends the coroutine and expires the
 * marker.
 */
using System.Collections;

namespace Zorv.Battles;

/// <summary>What turns something that happens to its owner into damage elsewhere, until its time or its marker ends.</summary>
public abstract class DamageConversionInfo
{
    private readonly int duration;
    /// <summary>
    /// Null once Stop has run, which is how a second call is recognised.
    /// </summary>
    private IEnumerator? conditionChecker;

    private protected DamageConversionInfo(Battle battle, BattleEntity owner, ExpirableObjectHolder<DotAbility> dotAbility, int duration)
    {
        Battle = battle;
        Owner = owner;
        DotAbility = dotAbility;
        this.duration = duration;
        conditionChecker = CheckEndCondition();
        CoroutineManager.Instance.StartCoroutine(conditionChecker);
    }

    private protected Battle Battle { get; }
    private protected BattleEntity Owner { get; }
    public ExpirableObjectHolder<DotAbility> DotAbility { get; }
    public int SkillId => DotAbility.Value.SkillId;

    public void Stop()
    {
        // Runs on every call, even a repeated one, so implementations must allow being called when
        // nothing is attached any more.
        StopListening();
        if (conditionChecker is null)
            return;
        CoroutineManager.Instance.StopCoroutine(conditionChecker);
        // Cleared before the marker expires: should that lead back into Stop, the call returns at
        // the null check.
        conditionChecker = null;
        DotAbility.Expire();
    }

    private IEnumerator CheckEndCondition()
    {
        var elapsed = 0;
        // The coroutine is started by the base constructor, before the subclass has stored its
        // effect or subscribed. Waiting first puts the earliest check, and so the earliest
        // RemoveFromOwner, behind that.
        yield return WaitForPreUpdate.Next;
        // A duration below 1 sets no time limit, and only the marker ends the loop. With a
        // duration of 3 the checks see elapsed at 0, 1 and 2 and go on waiting; the fourth sees 3
        // and leaves.
        while (!(duration > 0 && elapsed >= duration) && !DotAbility.IsExpired)
        {
            elapsed++;
            yield return WaitForPreUpdate.Next;
        }
        RemoveFromOwner();
    }

    private protected abstract void StopListening();

    private protected abstract void RemoveFromOwner();

    /// <summary>Without data for the group the damage arrives all the same, only without a name.</summary>
    private protected static LogicEffectValue FindValue(string? groupId, int level) =>
        LogicEffectFactory.CreateLogicEffectValue(groupId, level)
        ?? new TransferredDamageEffectValue(new TransferredDamageEffectData { ApplyRate = BasisPoint.Multiplier });
}

/// <summary>Passes a copy of the damage that its owner takes on to its caster.</summary>
public sealed class DamageTransferEffectInfo : DamageConversionInfo
{
    public DamageTransferEffectInfo(Battle battle, BattleEntity owner, ExpirableObjectHolder<DotAbility> dotAbility,
        DamageTransferEffect damageTransferEffect)
        : base(battle, owner, dotAbility, damageTransferEffect.DurationFrame)
    {
        DamageTransferEffect = damageTransferEffect;
        battle.LogicEffectProcessor.AttackProcessed += OnAttackProcessed;
    }

    public DamageTransferEffect DamageTransferEffect { get; }
    public int Channel => DamageTransferEffect.Channel;
    public string? TransferredDamageEffectGroupId => DamageTransferEffect.TransferredDamageEffectGroupId;
    public int TransferredDamageEffectLevel => DamageTransferEffect.TransferredDamageEffectLevel;

    private protected override void StopListening() => Battle.LogicEffectProcessor.AttackProcessed -= OnAttackProcessed;

    private protected override void RemoveFromOwner() => Owner.RemoveDamageTransferEffect();

    private void OnAttackProcessed(object? sender, AttackEventArgs e)
    {
        // Damage that was itself passed on is left out, or two entities linked to each other would
        // hand the same hit back and forth without end. Misses and immune hits carry nothing to
        // pass on.
        if (e.IsDamageTransfer || e.Target != Owner || e.HitResultType is FontType.Miss or FontType.Immune)
            return;
        // Roles turn round here: the owner who was hit deals the copy, and the caster of the
        // transfer receives it. Skill and bullet are still those of the attack that caused it.
        var source = new EffectSource(Owner, DamageTransferEffect.Invoker, DamageTransferEffect.Invoker, "", e.SkillId, e.SkillSlot,
            DamageTransferEffect.ExtraCostUsed, e.Target.Position2D, e.BulletPosition, e.BulletDirection, e.BulletEntity);
        // The whole damage goes in together with the ratio, and the category of the attack is
        // kept.
        Battle.Push(new TransferredDamageEffect(e.Damage, DamageTransferEffect.TransferRatio,
            FindValue(TransferredDamageEffectGroupId, TransferredDamageEffectLevel), e.Category, source, false, false), 1);
    }
}

/// <summary>Turns the healing of its owner into damage to all that carry a certain effect.</summary>
public sealed class HealConvertDamageEffectInfo : DamageConversionInfo
{
    public HealConvertDamageEffectInfo(Battle battle, BattleEntity owner, ExpirableObjectHolder<DotAbility> dotAbility,
        HealConvertDamageEffect healConvertDamageEffect)
        : base(battle, owner, dotAbility, healConvertDamageEffect.Duration)
    {
        HealConvertDamageEffect = healConvertDamageEffect;
        battle.LogicEffectProcessor.LifeGain += OnLifeGain;
    }

    public HealConvertDamageEffect HealConvertDamageEffect { get; }
    public int Channel => HealConvertDamageEffect.Channel;
    public string? TransferredHealDamageGroupID => HealConvertDamageEffect.TransferredHealDamageGroupID;

    private protected override void StopListening() => Battle.LogicEffectProcessor.LifeGain -= OnLifeGain;

    private protected override void RemoveFromOwner() => Owner.RemoveHealConvertDamageEffect();

    private void OnLifeGain(object? sender, LifeGainEventArgs e)
    {
        // An expired marker ends the conversion at once, without waiting for the coroutine to
        // notice. With no group to look for, nobody can be a carrier.
        if (e.TargetId != Owner.EntityId || DotAbility.IsExpired || HealConvertDamageEffect.DamageCheckGroupID is not string carried)
            return;
        var characters = Battle.AllAliveCharacters;
        for (var i = 0; i < characters.Count; i++)
        {
            // Every living carrier gets the full amount, not a share: a heal of 500 with three
            // carriers pushes three effects of 500, each with the ratio still to apply. Sides
            // aren't compared, and the owner isn't left out if he carries the effect himself.
            if (!characters[i].HasLogicEffect(carried))
                continue;
            var source = new EffectSource(Owner, characters[i], characters[i], "", e.SkillId, e.SkillSlot,
                HealConvertDamageEffect.ExtraCostUsed, e.HitPosition, e.BulletPosition, e.BulletDirection, e.BulletEntity);
            // Built on RawAmount, not on the Amount that AccumulateEffectInfo sums. A heal has no
            // attack category to hand on, so Attack is set, and the value is looked up at level 1.
            Battle.Push(new TransferredDamageEffect(e.RawAmount, HealConvertDamageEffect.TransferRatio,
                FindValue(TransferredHealDamageGroupID, 1), LogicEffectCategory.Attack, source, HealConvertDamageEffect.ApplyDamageRatio,
                HealConvertDamageEffect.ApplyDamageRatio2), 1);
        }
    }
}
