/*
 * Keeps the equipment of one combatant and adds up its options by type in OptionTable. BatchEquip,
 * AddEquipment and RemoveEquipment change the list and then rebuild the whole table, so a change
 * made to Equipments directly leaves the table out of date. SumOf reads the table and sends the
 * sum through CalcEffectAppliedAmount, which lays the timed effects over it when asked. The table
 * itself holds no timed effect, so one that ends needs no rebuild.
 */
namespace Zorv.Battles;

public static class EquipmentFactory
{
    public static Equipment CreateEquipment(EquipmentSetting setting)
    {
        var items = DataManager.Need<EquipmentItemData>();
        items.TryGetEquipmentData(setting.UniqueId, out var row);
        return new Equipment(setting, items.GetEquipmentStatExcel(setting.UniqueId), row);
    }
}

/// <summary>What one combatant wears, and what its options come to.</summary>
public sealed class EquipmentProcessor
{
    private readonly List<ExpirableObjectHolder<EquipmentOptionChangeEffect>> timedEffects = [];

    public OrderedDictionary<EquipmentOptionType, long> OptionTable { get; } = [];

    public List<Equipment> Equipments { get; } = [];

    public void BatchEquip(IEnumerable<Equipment>? equipments)
    {
        ResetEquipments();
        if (equipments is null)
            return;
        Equipments.AddRange(equipments);
        BuildOptionTable();
    }

    public void AddEquipment(Equipment equipment)
    {
        Equipments.Add(equipment);
        BuildOptionTable();
    }

    public bool RemoveEquipment(long uniqueId)
    {
        // Every piece with this id goes, not just the first. When there is none, the table still
        // fits and is left alone.
        if (Equipments.RemoveAll(equipment => equipment.UniqueId == uniqueId) == 0)
            return false;
        BuildOptionTable();
        return true;
    }

    public void ResetEquipments()
    {
        Equipments.Clear();
        OptionTable.Clear();
    }

    private void BuildOptionTable()
    {
        // Summed from nothing each time: two pieces with 100 and 50 of one type leave a single
        // entry of 150.
        OptionTable.Clear();
        foreach (var equipment in Equipments)
            foreach (var option in equipment.Options)
                OptionTable[option.OptionType] = (OptionTable.TryGetValue(option.OptionType, out var sum) ? sum : 0) + option.Value;
    }

    /// <summary>
    /// A type that no piece carries gives 0 before timed effects are looked at.
    /// </summary>
    public long SumOf(EquipmentOptionType optionType) =>
        OptionTable.TryGetValue(optionType, out var value) ? CalcEffectAppliedAmount(optionType, value) : 0;

    public long CalcEffectAppliedAmount(EquipmentOptionType optionType, long equipmentValue)
    {
        if (timedEffects.Count == 0)
            return equipmentValue;
        // Base effects add to the value and Coefficient effects to the multiplier, which is
        // applied once at the end, so the order of the effects does not matter. A value of 100
        // with Base effects of 20 and -5 is 115 before scaling.
        var (amount, coefficient) = (equipmentValue, BasisPoint.Multiplier);
        foreach (var holder in timedEffects)
        {
            if (holder.Value.StatType != optionType)
                continue;
            if (holder.Value.EvalType == StatEvalType.Base)
                amount += holder.Value.Amount;
            else if (holder.Value.EvalType == StatEvalType.Coefficient)
                coefficient += holder.Value.Amount;
        }
        return Math.Max(0, amount * new BasisPoint(coefficient));
    }

    /// <summary>For so many frames.</summary>
    public void AddEffect(EquipmentOptionChangeEffect effect, int duration) =>
        timedEffects.Add(new ExpirableObjectHolder<EquipmentOptionChangeEffect>(effect, EndCondition.Duration, duration, effect.Target));

    public void RemoveExpired()
    {
        // Backwards, because a removal shifts the later entries down.
        for (var i = timedEffects.Count - 1; i >= 0; i--)
            if (timedEffects[i].IsExpired)
                timedEffects.RemoveAt(i);
    }

    public void ClearExpirable() => timedEffects.Clear();
}
