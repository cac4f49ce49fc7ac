/*
 * Keeps the abilities that last on one entity from attachment, through their hit frames, to the
 * report of their end. The Attach overloads differ in which running abilities they end first, and
 * a successful one finishes in Append, which lists the holder and tells the battle. Ending and
 * dropping are separate steps: Expire only marks a holder, and RemoveExpired later takes it from
 * the list and reports it. Code that wants live abilities must therefore test IsExpired, as Update
 * does. Effect areas have their own list with the same split. Clear ends, drops and reports
 * everything in one call.
 */
namespace Zorv.Battles;

/// <summary>The abilities that last on one entity, and the effect areas that it carries with it.</summary>
public sealed class DotProcessor(BattleEntity owner)
{
    /// <summary>
    /// Filled by AttachArea, stepped by Update and rid of ended areas by RemoveExpired, which names
    /// each one to the battle by its EntityId.
    /// </summary>
    private readonly List<EffectArea> attachedEffectAreas = [];

    /// <summary>In the order of attachment; ended ones stay until the entity drops them.</summary>
    public List<ExpirableObjectHolder<DotAbility>> ExpirableAbilities { get; } = [];

    // Attachment.

    public ExpirableObjectHolder<DotAbility> Attach(Battle battle, DotAbility dotAbility,
        DamageOverTimeEffectData.DamageOverTimeRemoveCondition removeCondition, int removeConditionArgument)
    {
        // This must come before Append: the newcomer matches its own channel and skill type, so
        // once listed it could end itself.
        ExpireReplacedBy(dotAbility);
        return Append(battle, new ExpirableObjectHolder<DotAbility>(dotAbility, dotAbility.EndConditionArgument, owner, removeCondition,
            removeConditionArgument));
    }

    /// <summary>
    /// Replaces like the overload above, but takes an EndCondition. One that counts a character's
    /// acts ends the holder at once if the owner is no Character; the holder is still listed and
    /// announced, and goes at the next RemoveExpired.
    /// </summary>
    public ExpirableObjectHolder<DotAbility> Attach(Battle battle, DotAbility dotAbility, EndCondition endCondition,
        string? endConditionArgumentFirst, string? endConditionArgumentSecond)
    {
        ExpireReplacedBy(dotAbility);
        return Append(battle, dotAbility, endCondition, endConditionArgumentFirst, endConditionArgumentSecond);
    }

    /// <summary>Null when the running stack is full and doesn't yield.</summary>
    public ExpirableObjectHolder<DotAbility>? Attach(Battle battle, DotAbility dotAbility, bool checkSkillType,
        List<AbilityModifier>? abilityModifierList = null)
    {
        // Rivals share the channel, don't come from a manual skill and, if asked, have the same
        // skill type. The limit is the running ability's, not the newcomer's: below zero it is
        // left alone, at zero it is replaced, above zero it is touched only when its stack is
        // full. With a limit of 3, three alike running and ExpireOldIfStackCountOver set,
        // CountSame gives 3 for the first, which ends; for the second it gives 2, so the others
        // stay and the newcomer makes three again.
        for (var i = 0; i < ExpirableAbilities.Count; i++)
        {
            var running = ExpirableAbilities[i].Value;
            if (running.Channel != dotAbility.Channel || SkillService.IsManualSkill(running.SkillSlot)
                || (checkSkillType && !SkillService.IsSkillTypeEquals(running.SkillSlot, dotAbility.SkillSlot)))
                continue;
            if (running.StackSameEffectCount < 0 || (running.StackSameEffectCount > 0 && CountSame(running) < running.StackSameEffectCount))
                continue;
            if (running.StackSameEffectCount > 0 && !running.ExpireOldIfStackCountOver)
                return null;
            ExpirableAbilities[i].Expire();
        }
        return Append(battle, new ExpirableObjectHolder<DotAbility>(dotAbility, dotAbility.EndCondition, dotAbility.EndConditionArgument,
            owner));
    }

    /// <summary>
    /// Uses the overload that doesn't count stacks, so a second one of the same channel and skill
    /// type ends the first, unless that came from a manual skill.
    /// </summary>
    public void Attach(Battle battle, DamageOverTimeEffect damageOverTimeEffect) =>
        Attach(battle, DotAbility.ToDotAbility(damageOverTimeEffect), damageOverTimeEffect.Value.RemoveCondition,
            damageOverTimeEffect.Value.RemoveConditionArgument);

    /// <summary>
    /// The result is dropped, so a heal that meets a full, unyielding stack is not attached and the
    /// caller isn't told.
    /// </summary>
    public void Attach(Battle battle, HealOverTimeEffect healOverTime) => Attach(battle, DotAbility.ToDotAbility(healOverTime), true);

    public void Attach(Battle battle, ConfrontationGaugeRecoverOverTimeEffect effect) =>
        Attach(battle, DotAbility.ToDotAbility(effect), true);

    public void Attach(Battle battle, ShieldHealOverTimeEffect shieldHealOverTime) =>
        Attach(battle, DotAbility.ToDotAbility(shieldHealOverTime), true);

    public void Attach(Battle battle, DamagedLimitEffect effect)
    {
        // Matches by effect type alone, whatever the channel or skill. After Append it would end
        // the new limit as well.
        ExpireAll<DamagedLimitEffect>();
        Append(battle, DotAbility.ToDotAbility(effect), effect.EndCondition, effect.EndConditionArgumentFirst,
            effect.EndConditionArgumentSecond);
    }

    public void Attach(Battle battle, HealedLimitEffect effect)
    {
        ExpireAll<HealedLimitEffect>();
        Append(battle, DotAbility.ToDotAbility(effect), effect.EndCondition, effect.EndConditionArgumentFirst,
            effect.EndConditionArgumentSecond);
    }

    /// <summary>Ends the limits on damage, not earlier multipliers.</summary>
    public void Attach(Battle battle, DamagedMultiplierbyDamageOverTimeEffect effect)
    {
        ExpireAll<DamagedLimitEffect>();
        // The effect's removal condition goes in as the end condition, so meeting it sets
        // IsExpired but not IsRemoved.
        Append(battle, DotAbility.ToDotAbility(effect), effect.RemoveCondition, effect.RemoveConditionArgument, null);
    }

    public ExpirableObjectHolder<DotAbility>? Attach(Battle battle, DummyEffect dummyEffect, bool checkSkillType) =>
        Attach(battle, DotAbility.ToDotAbility(dummyEffect), checkSkillType);

    public ExpirableObjectHolder<DotAbility> Attach(Battle battle, DummyEffect dummyEffect, EndCondition endCondition,
        string? endConditionArgumentFirst, string? endConditionArgumentSecond) =>
        Attach(battle, DotAbility.ToDotAbility(dummyEffect), endCondition, endConditionArgumentFirst, endConditionArgumentSecond);

    public void AttachArea(EffectArea area) => attachedEffectAreas.Add(area);

    private ExpirableObjectHolder<DotAbility> Append(Battle battle, DotAbility dotAbility, EndCondition endCondition, string? first,
        string? second) =>
        Append(battle, new ExpirableObjectHolder<DotAbility>(dotAbility, endCondition, first, second, EndCondition.None, null, null,
            owner));

    private ExpirableObjectHolder<DotAbility> Append(Battle battle, ExpirableObjectHolder<DotAbility> holder)
    {
        // Listed before the event, so a handler that questions this processor already finds the
        // new ability.
        ExpirableAbilities.Add(holder);
        battle.OnDotAbilityAttached(new DotEventArgs(holder.Value));
        return holder;
    }

    private void ExpireReplacedBy(DotAbility newcomer)
    {
        // Going by index matters: Expire runs handlers and stop actions, and if one of them
        // attached an ability, a foreach would throw.
        for (var i = 0; i < ExpirableAbilities.Count; i++)
            if (ExpirableAbilities[i].Value is var running && running.Channel == newcomer.Channel
                && !SkillService.IsManualSkill(running.SkillSlot)
                && SkillService.IsSkillTypeEquals(running.SkillSlot, newcomer.SkillSlot))
                ExpirableAbilities[i].Expire();
    }

    private void ExpireAll<T>() where T : LogicEffect
    {
        for (var i = 0; i < ExpirableAbilities.Count; i++)
            if (ExpirableAbilities[i].Value.LogicEffectToDispel is T)
                ExpirableAbilities[i].Expire();
    }

    /// <summary>
    /// Counts live holders with the same template and the same limit, the given ability included
    /// while it lives. One template with two different limits makes two separate stacks.
    /// </summary>
    private int CountSame(DotAbility ability)
    {
        var count = 0;
        foreach (var holder in ExpirableAbilities)
            if (!holder.IsExpired && holder.Value.LogicEffectToDispel?.TemplateId == ability.LogicEffectToDispel?.TemplateId
                && holder.Value.StackSameEffectCount == ability.StackSameEffectCount)
                count++;
        return count;
    }

    /// <summary>
    /// Goes by reference, so an equal but separate ability from another attachment keeps running.
    /// </summary>
    public void ExpireDotAbility(DotAbility dotAbility)
    {
        for (var i = 0; i < ExpirableAbilities.Count; i++)
            if (ReferenceEquals(ExpirableAbilities[i].Value, dotAbility))
                ExpirableAbilities[i].Expire();
    }

    /// <summary>
    /// Only ends what the skill left here; the removal events wait for RemoveExpired.
    /// </summary>
    public void MarkRemove(int skillId)
    {
        for (var i = 0; i < ExpirableAbilities.Count; i++)
            if (ExpirableAbilities[i].Value.SkillId == skillId)
                ExpirableAbilities[i].Expire();
    }

    // Frames.

    public void Update(Battle battle)
    {
        // Count is read anew on each pass, so an ability that Apply attaches is visited in the
        // same frame. Ended holders may still be listed and must not hit again.
        for (var i = 0; i < ExpirableAbilities.Count; i++)
            if (ExpirableAbilities[i] is { IsExpired: false } holder && holder.Value.IsHitFrame(battle, holder.Elapsed))
                holder.Value.Apply(battle);
        for (var i = 0; i < attachedEffectAreas.Count; i++)
            attachedEffectAreas[i].Update(battle);
    }

    /// <summary>An ability ended here by its own check is told of at once, and again when the next call drops it.</summary>
    public void RemoveExpired(Battle battle)
    {
        // This test spares the copy in frames where nothing has ended.
        if (ExpirableAbilities.Exists(static holder => holder.IsExpired || IsOverByCheck(holder)))
        {
            var holders = ExpirableAbilities.ToArray();
            // Drops only what had ended before this point. The copy keeps those holders for the
            // reports and lets handlers change the list meanwhile.
            ExpirableAbilities.RemoveAll(static holder => holder.IsExpired);
            foreach (var holder in holders)
            {
                if (!holder.IsExpired && IsOverByCheck(holder))
                    holder.Expire();
                if (holder.IsExpired)
                    ReportRemoved(battle, holder.Value);
            }
        }
        // Reported before the drop, since the id is read from the listed area.
        for (var i = 0; i < attachedEffectAreas.Count; i++)
            if (attachedEffectAreas[i].IsExpired)
                battle.OnSkillEntityRemoved(new SkillEntityRemovedEventArgs(attachedEffectAreas[i].EntityId));
        attachedEffectAreas.RemoveAll(static area => area.IsExpired);
    }

    /// <summary>
    /// No effect, or no check on it, means not over. RemoveExpired can call the check twice for one
    /// holder, in its first test and in its loop, so the check must bear repetition.
    /// </summary>
    private static bool IsOverByCheck(ExpirableObjectHolder<DotAbility> holder) =>
        holder.Value.LogicEffectToDispel?.ExpirationCheck?.Invoke() == true;

    public void Clear(Battle battle)
    {
        var holders = ExpirableAbilities.ToArray();
        // Emptied before the events, so handlers that question the processor don't find the old
        // abilities, and what they attach outlives the clearing.
        ExpirableAbilities.Clear();
        foreach (var holder in holders)
        {
            // What lasts as long as its marker would else work on after a revival.
            if (!holder.IsExpired)
                holder.Expire();
            // Holders that had ended but weren't dropped are reported too, because RemoveExpired
            // will no longer see them.
            ReportRemoved(battle, holder.Value);
        }
        foreach (var area in attachedEffectAreas)
            battle.OnSkillEntityRemoved(new SkillEntityRemovedEventArgs(area.EntityId));
        attachedEffectAreas.Clear();
    }

    private static void ReportRemoved(Battle battle, DotAbility ability)
    {
        // One removal raises two events: for the ability first, then for its effect if it has one.
        battle.OnDotAbilityRemoved(new DotEventArgs(ability));
        if (ability.LogicEffectToDispel is LogicEffect effect)
            battle.OnLogicEffectExpired(new LogicEffectExpiredEventArgs(effect));
    }

    // Questions. All but the last two also see what has ended and isn't dropped yet.

    public bool HasLogicEffectTemplateId(string templateId) => GetLogicEffectTemplateIdCount(templateId) > 0;

    public int GetLogicEffectTemplateIdCount(string templateId)
    {
        var count = 0;
        foreach (var holder in ExpirableAbilities)
            if (holder.Value.HasTemplateId(templateId))
                count++;
        return count;
    }

    /// <summary>
    /// An ability counts once, however often its group is listed; a null or empty list gives 0.
    /// Asked for groups A and B, with abilities of A, A and C, it returns 2.
    /// </summary>
    public int GetLogicEffectGroupIdCount(List<string>? groupIdList)
    {
        var count = 0;
        if (groupIdList is { Count: > 0 })
            foreach (var holder in ExpirableAbilities)
                if (groupIdList.Contains(holder.Value.LogicEffectToDispel?.GroupId!))
                    count++;
        return count;
    }

    public bool HasLogicEffect(string groupId)
    {
        foreach (var holder in ExpirableAbilities)
            if (holder.Value.LogicEffectToDispel is LogicEffect effect && effect.GroupId == groupId)
                return true;
        return false;
    }

    /// <summary>
    /// Skill and group must meet in one effect: skill 1 with group A beside skill 2 with group B is
    /// no match for skill 1 with group B.
    /// </summary>
    public bool HasLogicEffect(int skillId, string groupId)
    {
        foreach (var holder in ExpirableAbilities)
            if (holder.Value.LogicEffectToDispel is LogicEffect effect && effect.SkillId == skillId && effect.GroupId == groupId)
                return true;
        return false;
    }

    public bool HasLogicEffect(LogicEffectCategory category) => GetLogicEffectCategoryCount(category) > 0;

    public int GetLogicEffectCategoryCount(LogicEffectCategory category)
    {
        var count = 0;
        foreach (var holder in ExpirableAbilities)
            if (holder.Value.LogicEffectToDispel?.Category == category)
                count++;
        return count;
    }

    /// <summary>
    /// Of several live matches, the one attached first wins.
    /// </summary>
    public T? FindLogicEffect<T>() where T : LogicEffect
    {
        foreach (var holder in ExpirableAbilities)
            if (!holder.IsExpired && holder.Value.LogicEffectToDispel is T effect)
                return effect;
        return null;
    }

    /// <summary>
    /// Builds a new list on each call, so the caller may attach or end abilities while going
    /// through it.
    /// </summary>
    public List<T> FindLogicEffects<T>() where T : LogicEffect
    {
        var found = new List<T>();
        foreach (var holder in ExpirableAbilities)
            if (!holder.IsExpired && holder.Value.LogicEffectToDispel is T effect)
                found.Add(effect);
        return found;
    }
}
