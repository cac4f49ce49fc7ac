/*
 * Leads from a group id and level to a value, from the value to an effect, and completes that
 * effect with its ability's multipliers. The first two steps answer null when there is nothing to
 * make, but PostProcess throws on null, so a check belongs in between. DamageByHitEffect uses the
 * last step alone, for each answer it builds.
 */
namespace Zorv.Battles;

public static class LogicEffectFactory
{
    /// <summary>A level that the group lacks becomes its highest one.</summary>
    public static LogicEffectValue? CreateLogicEffectValue(string? groupId, int skillLevel)
    {
        var store = LogicEffectDataRepository.Instance;
        if (groupId == null || !store.Has(groupId))
            return null;
        // Relies on a group that the store has also holding an entry at its GetMaxLevel.
        return (store.Find((groupId, skillLevel)) ?? store.Find((groupId, store.GetMaxLevel(groupId))))!.ToLogicEffectValue();
    }

    /// <summary>
    /// Null also comes from values that do not override CreateEffect.
    /// </summary>
    public static LogicEffect? CreateFromValue(LogicEffectValue? value, in EffectSource source) =>
        value == null || value.IsDisabled ? null : value.CreateEffect(source);

    /// <summary>Completes a new effect with the rates and conditional multipliers of the ability that made it.</summary>
    public static void PostProcess(Battle battle, LogicEffect? newEffect, BasisPoint damageDistributeRate, List<AbilityModifier>? modifiers,
        BasisPoint periodMultiplierRate)
    {
        ArgumentNullException.ThrowIfNull(newEffect);
        switch (newEffect)
        {
            case DamageEffect damage:
                // Zero counts as not set and leaves the effect's own multiplier in place.
                if (damageDistributeRate != BasisPoint.Zero)
                    damage.DamageMultiplier = damageDistributeRate;
                AddMatching(damage.AddDamageModifier);
                damage.PeriodMultiplier = periodMultiplierRate;
                break;
            case DamageOverTimeEffect overTime:
                overTime.DamageMultiplier = damageDistributeRate;
                AddMatching(overTime.AddDamageModifier);
                break;
            case DamageByHitEffect byHit:
                // Only stored here, zero included; CreateAnswer passes it through the DamageEffect
                // case later.
                byHit.DamageMultiplier = damageDistributeRate;
                AddMatching(byHit.AddDamageModifier);
                break;
            case HealEffect heal:
                heal.PeriodMultiplier = periodMultiplierRate;
                break;
        }

        void AddMatching(Action<DamageModifier> add)
        {
            if (modifiers == null)
                return;
            foreach (var modifier in modifiers)
                if (modifier is DamageModifier damage && damage.IsMatch(battle, newEffect.Invoker, newEffect.Target))
                    add(damage);
        }
    }
}
