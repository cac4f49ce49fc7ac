/*
 * Gives a character a pool of hit points tied to an effect marker. The constructor sizes the pool
 * and starts a coroutine that polls the marker, then calls the owner's RemoveShield. Stop ends
 * both early.
 */
using System.Collections;

namespace Zorv.Battles;

/// <summary>Takes damage in a character's place for as long as its marker lasts.</summary>
public sealed class ShieldInfo
{
    private readonly Character owner;
    private IEnumerator? conditionChecker;

    public ShieldInfo(Character owner, ExpirableObjectHolder<DotAbility> dotAbility, ShieldEffect shieldEffect)
    {
        this.owner = owner;
        DotAbility = dotAbility;
        ShieldEffect = shieldEffect;
        // The stats are read once, here, so later stat changes leave the pool alone; a missing
        // target or invoker adds 0.
        CurrentHP = MaxHP = shieldEffect.BaseAmount
            + shieldEffect.TargetCoefficientAmount * (shieldEffect.Target?.CurrentStat[shieldEffect.TargetStatType] ?? 0)
            + shieldEffect.CasterCoefficientAmount * (shieldEffect.Invoker?.CurrentStat[shieldEffect.CasterStatType] ?? 0);
        conditionChecker = CheckEndCondition();
        CoroutineManager.Instance.StartCoroutine(conditionChecker);
    }

    public long CurrentHP { get; set; }
    public long MaxHP { get; }
    public ExpirableObjectHolder<DotAbility> DotAbility { get; }
    public ShieldEffect ShieldEffect { get; }
    public int Channel => ShieldEffect.Channel;
    public int SkillId => DotAbility.Value.SkillId;

    public void Stop()
    {
        if (conditionChecker is null)
            return;
        CoroutineManager.Instance.StopCoroutine(conditionChecker);
        // Cleared before Expire, so a second Stop returns at the guard.
        conditionChecker = null;
        DotAbility.Expire();
    }

    private IEnumerator CheckEndCondition()
    {
        while (!DotAbility.IsExpired)
            yield return WaitForPreUpdate.Next;
        owner.RemoveShield();
    }
}
