/*
 * Counts hits on one entity and turns them into further effects. StackDamageProcessor.Add builds a
 * StackDamageInfo, which subscribes to the battle's hit and marker-removal events in its
 * constructor. Hits raise the count until Fire pushes the configured effects and expires the
 * marker. The removal event then unsubscribes the charge and takes it off the processor's list.
 */
namespace Zorv.Battles;

/// <summary>
/// A charge on its owner: counts the hits of one effect and goes off at a number of them, or when another effect sets it off.
/// </summary>
public sealed class StackDamageInfo
{
    private readonly Battle battle;
    private readonly BattleEntity invoker;
    private readonly BattleEntity owner;
    private readonly StackDamageEffect stackDamageEffect;
    private readonly StackDamageProcessor stackDamageProcessor;

    public StackDamageInfo(Battle battle, BattleEntity invoker, BattleEntity owner, ExpirableObjectHolder<DotAbility> dotAbility,
        StackDamageEffect stackDamageEffect, StackDamageProcessor stackDamageProcessor)
    {
        this.battle = battle;
        this.invoker = invoker;
        this.owner = owner;
        DotAbility = dotAbility;
        this.stackDamageEffect = stackDamageEffect;
        this.stackDamageProcessor = stackDamageProcessor;
        battle.DotAbilityRemoved += Battle_DotAbilityRemoved;
        battle.LogicEffectProcessor.LogicEffectHit += OnLogicEffectHit;
    }

    public int Channel => DotAbility.Value.Channel;
    public string GroupId => stackDamageEffect.GroupId;
    public int CurrentStackCount { get; private set; }
    public ExpirableObjectHolder<DotAbility> DotAbility { get; }

    private void OnLogicEffectHit(object? sender, LogicEffectHitEventArgs e)
    {
        // Hits that come after the marker expired are ignored; as Fire expires it, a spent charge
        // counts no further.
        if (e.TargetId != owner.EntityId || DotAbility.IsExpired || !e.IsHit)
            return;
        var value = stackDamageEffect.Value;
        // Counting comes before the trigger test, so the hit that completes the stack already
        // fires: with ActuateStackCount 3, the third counted hit does. A value below 1 turns the
        // threshold off and leaves ActuateGroupId as the only trigger.
        if (e.GroupId == value.StackCountGroupId)
            CurrentStackCount++;
        else if (e.GroupId != value.ActuateGroupId)
            return;
        if (e.GroupId == value.ActuateGroupId || (value.ActuateStackCount >= 1 && CurrentStackCount >= value.ActuateStackCount))
            Fire(e.BulletPosition, e.BulletDirection, e.BulletEntity);
    }

    private void Fire(Vec2 bulletPosition, Vec2 bulletDirection, Entity? bulletEntity)
    {
        foreach (var (groupId, minStackCount, defaultRate, ratePerStack) in stackDamageEffect.Value.ApplyLogifEffectList)
        {
            if (string.IsNullOrEmpty(groupId) || minStackCount > CurrentStackCount)
                continue;
            var effect = LogicEffectFactory.CreateFromValue(LogicEffectFactory.CreateLogicEffectValue(groupId,
                stackDamageEffect.Value.Level),
                new EffectSource(invoker, owner, owner, stackDamageEffect.SkillEntityName, stackDamageEffect.SkillId,
                    stackDamageEffect.SkillSlot, stackDamageEffect.ExtraCostUsed, owner.Position2D, bulletPosition, bulletDirection,
                    bulletEntity));
            if (effect is null)
                continue;
            // The rate grows with the stack: a default of 5000 and 1000 per stack give 8000 at 3
            // stacks.
            LogicEffectFactory.PostProcess(battle, effect, new BasisPoint(defaultRate + ratePerStack * CurrentStackCount), null,
                BasisPoint.One);
            battle.Push(effect, 1);
        }
        // Expires even when the loop pushed nothing: the trigger itself spends the charge.
        DotAbility.Expire();
    }

    private void Battle_DotAbilityRemoved(object? sender, DotEventArgs e)
    {
        // The channel alone would also accept the removal of another marker on it, so the own
        // marker must have expired too. Until the unsubscribing below, the battle's events keep
        // this object reachable.
        if (e.Channel != Channel || !DotAbility.IsExpired)
            return;
        // Does nothing if Add has already displaced this charge from the list.
        stackDamageProcessor.Remove(this);
        battle.DotAbilityRemoved -= Battle_DotAbilityRemoved;
        battle.LogicEffectProcessor.LogicEffectHit -= OnLogicEffectHit;
    }
}

public sealed class StackDamageProcessor
{
    private readonly List<StackDamageInfo> stackDamageInfoList = [];

    /// <summary>Takes the place of what runs for the same group. What is displaced counts on until its own marker ends.</summary>
    public void Add(Battle battle, BattleEntity invoker, BattleEntity owner, ExpirableObjectHolder<DotAbility> dotAbility,
        StackDamageEffect stackDamageEffect)
    {
        var info = new StackDamageInfo(battle, invoker, owner, dotAbility, stackDamageEffect, this);
        stackDamageInfoList.RemoveAll(running => running.GroupId == stackDamageEffect.GroupId);
        stackDamageInfoList.Add(info);
    }

    /// <summary>
    /// Add keeps at most one entry per group, so the first match is the only one; null when the
    /// group isn't listed.
    /// </summary>
    public StackDamageInfo? GetStackDamageInfo(string logicEffectGroupId) =>
        stackDamageInfoList.Find(info => info.GroupId == logicEffectGroupId);

    public void Remove(StackDamageInfo toRemove) => stackDamageInfoList.Remove(toRemove);
}
