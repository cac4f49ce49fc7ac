namespace Zorv.Battles;

/// <summary>What a lasting effect makes of one type of bullets, in ten thousandths.</summary>
public readonly record struct BulletFactorChange(long AddDamageRate, long MultiplyDamageRate, int Channel, SkillSlot SkillSlot);

/// <summary>How a fighter's bullets do against each armour, and what lasting effects make of it.</summary>
public static class BulletFactors
{
    private const string DefaultGroup = "default";

    public static IReadOnlyDictionary<(BulletType, ArmorType), BulletArmorFactor> Of(string? groupId) =>
        DataManager.Need<CharacterData>().GetBulletArmorDamageFactor(string.IsNullOrEmpty(groupId) ? DefaultGroup : groupId);

    /// <summary>Only rates add up; a pair that was lacking comes in as a plain one. Those without such equipment share the table.</summary>
    public static IReadOnlyDictionary<(BulletType, ArmorType), BulletArmorFactor> WithEquipments(
        IReadOnlyDictionary<(BulletType, ArmorType), BulletArmorFactor> shared, List<Equipment>? equipments)
    {
        Dictionary<(BulletType, ArmorType), BulletArmorFactor>? table = null;
        foreach (var equipment in equipments ?? [])
        {
            if (string.IsNullOrEmpty(equipment.DamageFactorGroupId))
                continue;
            table ??= new(shared);
            foreach (var (key, factor) in DataManager.Need<CharacterData>().GetBulletArmorDamageFactor(equipment.DamageFactorGroupId))
                table[key] = table.TryGetValue(key, out var own)
                    ? own with { DamageRate = own.DamageRate + factor.DamageRate }
                    : factor with { Attribute = DamageAttribute.Normal };
        }
        return table ?? shared;
    }

    public static void RemoveChannel(OrderedDictionary<SkillSlot, List<(BulletType BulletType, int Channel)>> overrides, int channel) =>
        RemoveFirst(overrides, entry => entry.Channel == channel);

    public static void RemoveChannel(OrderedDictionary<BulletType, List<BulletFactorChange>> overrides, int channel, SkillSlot skillSlot) =>
        RemoveFirst(overrides, entry => entry.Channel == channel && !SkillService.IsManualSkill(entry.SkillSlot)
        && SkillService.IsSkillTypeEquals(entry.SkillSlot, skillSlot));

    /// <summary>One of each list; emptied lists go.</summary>
    private static void RemoveFirst<TKey, T>(OrderedDictionary<TKey, List<T>> table, Predicate<T> isMeant) where TKey : notnull
    {
        for (var i = table.Count - 1; i >= 0; i--)
        {
            var entries = table.GetAt(i).Value;
            var found = entries.FindIndex(isMeant);
            if (found < 0)
                continue;
            entries.RemoveAt(found);
            if (entries.Count == 0)
                table.RemoveAt(i);
        }
    }
}
