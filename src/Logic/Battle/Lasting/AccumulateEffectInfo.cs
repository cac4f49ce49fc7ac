/*
 * Builds up damage or healing that an entity takes and turns the sum into logic effects.
 * AccumulateEffectProcessor creates a charge for each marker and keeps the one that is current in
 * its channel. The charge subscribes itself to the battle's events in its constructor, so the
 * processor never passes amounts on. Each event runs through the Add of the charge, which may call
 * Fire as soon as a threshold is met. Charges that wait for their time are fired from the removal
 * of the marker instead, and that removal is also what detaches the listeners.
 */
namespace Zorv.Battles;

/// <summary>
/// A charge on its owner: sums the damage or the healing he takes and releases effects once it is full or has run its time.
/// </summary>
public sealed class AccumulateEffectInfo
{
    private readonly Battle battle;
    private readonly BattleEntity invoker;
    private readonly BattleEntity owner;
    private readonly AccumulateEffectProcessor accumulateEffectProcessor;

    public AccumulateEffectInfo(Battle battle, BattleEntity invoker, BattleEntity owner, ExpirableObjectHolder<DotAbility> dotAbility,
        AccumulateEffect accumulateEffect, AccumulateEffectProcessor accumulateEffectProcessor)
    {
        this.battle = battle;
        this.invoker = invoker;
        this.owner = owner;
        this.accumulateEffectProcessor = accumulateEffectProcessor;
        DotAbility = dotAbility;
        AccumulateEffect = accumulateEffect;
        StartedFrame = battle.CurrentFrame;
        AccumulationLimitStat = accumulateEffect.LimitSourceStat == StatType.None ? 0
            : invoker.CurrentStat[accumulateEffect.LimitSourceStat];
        // Without a source stat the first term is 0 and LimitAmount alone decides. If that is 0
        // too, the result is below 1 and the charge has no cap.
        var limit = accumulateEffect.LimitSourceStatRate * AccumulationLimitStat + accumulateEffect.LimitAmount;
        AccumulationAmountLimit = limit < 1 ? long.MaxValue : limit;
        battle.DotAbilityRemoved += Battle_DotAbilityRemoved;
        if (accumulateEffect.AccumulateType == AccumulateEffect.AccumulateCheckType.Damage)
            battle.LogicEffectProcessor.AttackProcessed += OnAttackProcessed;
        else
            battle.LogicEffectProcessor.LifeGain += OnLifeGain;
    }

    public int Channel => DotAbility.Value.Channel;
    public string GroupId => AccumulateEffect.GroupId;
    public ExpirableObjectHolder<DotAbility> DotAbility { get; }
    public AccumulateEffect AccumulateEffect { get; }
    public int StartedFrame { get; }
    public long AccumulationAmountLimit { get; }
    /// <summary>The invoker's stat that the limit was made from.</summary>
    public long AccumulationLimitStat { get; }
    public long LastAmount { get; private set; }
    public long AddedAmount { get; private set; }
    public long CurrentAmount { get; private set; }

    private void OnAttackProcessed(object? sender, AttackEventArgs e)
    {
        if (e.Target == owner)
            Add(e.Attacker, e.Damage);
    }

    private void OnLifeGain(object? sender, LifeGainEventArgs e)
    {
        if (e.TargetId == owner.EntityId)
            Add(battle.FindBattleEntity(e.InvokerId), e.Amount);
    }

    private void Add(BattleEntity? source, long amount)
    {
        // An expired marker stops the count even before its removal is announced. A source that
        // can't be found is dropped, because its side can't be told.
        if (DotAbility.IsExpired || source is null)
            return;
        // Sides are seen from the invoker, not from the owner. On a charge placed on an enemy,
        // hits by the invoker's own group count as Ally.
        var side = source.GroupTag == invoker.GroupTag ? TargetSideId.Ally : TargetSideId.Enemy;
        if ((AccumulateEffect.AccumulateCasterTargetSideFilter & side) == 0)
            return;
        LastAmount = CurrentAmount;
        AddedAmount = amount;
        // Rate first, cap second: with a limit of 1000 and 900 held, a gain worth 300 after the
        // rate leaves 1000. LastAmount is then 900, and AddedAmount keeps the gain as it came,
        // before rate and cap.
        CurrentAmount = Math.Min(AccumulationAmountLimit, CurrentAmount + AccumulateEffect.AccumulateRate * amount);
        // The threshold is compared with the capped sum, so it can be met only if
        // AccumulationAmountLimit is at least ExecuteConditionAmount.
        if (AccumulateEffect.ExecuteConditionType == AccumulateEffect.ExecuteCondition.OverAccumulateAmount
            && CurrentAmount >= AccumulateEffect.ExecuteConditionAmount)
            Fire();
    }

    private void Fire()
    {
        foreach (var groupId in AccumulateEffect.ExecuteLogicEffectGroupIdList)
        {
            var value = LogicEffectFactory.CreateLogicEffectValue(groupId, AccumulateEffect.Level);
            // Only values marked as accumulated receive the sum; others in the same list keep the
            // amount from their own data.
            if (value is DamageEffectValue { IsAccumulatedDamage: true } damage)
                damage.SetAmount(CurrentAmount);
            else if (value is HealEffectValue { IsAccumulatedHeal: true } heal)
                heal.SetAmount(CurrentAmount);
            // The invoker stays the caster and the owner is the target. There is no bullet path,
            // so hit and bullet position are both the owner's, and the direction runs from the
            // invoker to him.
            var effect = LogicEffectFactory.CreateFromValue(value,
                new EffectSource(invoker, owner, owner, AccumulateEffect.SkillEntityName, AccumulateEffect.SkillId,
                AccumulateEffect.SkillSlot, AccumulateEffect.ExtraCostUsed, owner.Position2D, owner.Position2D,
                owner.Position2D - invoker.Position2D, AccumulateEffect.BulletEntity));
            if (effect is not null)
                battle.Push(effect, 1);
        }
        // Once the marker is expired, Add returns early, so a full charge isn't released again by
        // the next hit.
        DotAbility.Expire();
    }

    /// <summary>
    /// Any marker of the channel that leaves the owner ends the charge, so that a replaced one goes with its successor at the latest.
    /// </summary>
    private void Battle_DotAbilityRemoved(object? sender, DotEventArgs e)
    {
        if (e.Channel != Channel || e.TargetId != owner.EntityId)
            return;
        // Only a marker that ran its whole time releases here. Started in frame 100 with a
        // duration of 300, it fires from frame 400 on; one that expired in frame 350 or was
        // dispelled gives nothing. The cast to long keeps the sum from wrapping for very long
        // durations.
        if (DotAbility is { IsExpired: true, IsDispelled: false }
            && AccumulateEffect.ExecuteConditionType == AccumulateEffect.ExecuteCondition.OverDuration
            && battle.CurrentFrame >= (long)StartedFrame + DotAbility.DurationFrame)
            Fire();
        // Finds nothing when a successor has already displaced this charge from the list, which
        // does no harm.
        accumulateEffectProcessor.Remove(this);
        battle.DotAbilityRemoved -= Battle_DotAbilityRemoved;
        // Only one of these two was attached, depending on the type; detaching the other has no
        // effect.
        battle.LogicEffectProcessor.AttackProcessed -= OnAttackProcessed;
        battle.LogicEffectProcessor.LifeGain -= OnLifeGain;
    }
}

public sealed class AccumulateEffectProcessor
{
    private readonly List<AccumulateEffectInfo> accumulateInfoList = [];

    /// <summary>
    /// Takes the place of what runs in the channel for the same type of skill. What is displaced counts on until its own marker ends.
    /// </summary>
    public void Add(Battle battle, BattleEntity invoker, BattleEntity owner, ExpirableObjectHolder<DotAbility> dotAbility,
        AccumulateEffect accumulateEffect)
    {
        var info = new AccumulateEffectInfo(battle, invoker, owner, dotAbility, accumulateEffect, this);
        // The sweep runs before the new charge joins the list, since that one would match the same
        // test and be removed with the rest.
        accumulateInfoList.RemoveAll(running => running.Channel == accumulateEffect.Channel
            && SkillService.IsSkillTypeEquals(running.DotAbility.Value.SkillSlot, dotAbility.Value.SkillSlot));
        accumulateInfoList.Add(info);
    }

    /// <summary>
    /// Compares by reference, so an equal effect from another cast isn't found. The result is null
    /// once the charge was displaced or has ended.
    /// </summary>
    public AccumulateEffectInfo? GetAccumulateEffectInfo(AccumulateEffect effect) =>
        accumulateInfoList.Find(info => ReferenceEquals(info.AccumulateEffect, effect));

    public void Remove(AccumulateEffectInfo toRemove) => accumulateInfoList.Remove(toRemove);
}
