/*
 * Holds the weapon, gear and equipment that a combatant brings into battle, as small values of ids
 * and levels. The stats and skill names behind them aren't stored: WeaponSetting and GearSetting
 * look up their table row through DataManager at each call and work the answer out from it. Both
 * can also trace an upgraded skill group back to the one it replaced, and share IsReplacement to
 * tell a real pair from a blank one. A missing id, table or row gives null options or the
 * unchanged skill group, not an exception.
 */
using Newtonsoft.Json;

namespace Zorv.Battles;

/// <summary>A character's own weapon; id 0 means none.</summary>
public record struct WeaponSetting(long UniqueId, int StarGrade, int Level)
{
    private const string None = "None";

    [JsonIgnore] public readonly bool IsValid => UniqueId != 0;

    public override readonly int GetHashCode() => HashFold.Of(UniqueId.GetHashCode(), StarGrade, Level);

    private readonly bool TryGetRow(out CharacterWeaponExcel row)
    {
        // The && chain may stop before TryGetWeaponExcel fills the row, so it needs a value first.
        // Callers may use it only when the result is true.
        row = default;
        return IsValid && DataManager.Get<WeaponData>() is WeaponData weapons && weapons.TryGetWeaponExcel(UniqueId, out row);
    }

    /// <summary>Three scaled stats, then one per star grade.</summary>
    public readonly List<KeyValuePair<EquipmentOptionType, long>>? GetEquipmentOptions()
    {
        // Null means that there is no weapon or no row for it. A weapon that is found gives at
        // least the three scaled stats, even where they are 0.
        if (!TryGetRow(out var row))
            return null;
        List<KeyValuePair<EquipmentOptionType, long>> options =
        [
            new(EquipmentOptionType.AttackPower_Base, Scale(row.StatLevelUpType, row.AttackPower, row.AttackPower100, Level)),
            new(EquipmentOptionType.MaxHP_Base, Scale(row.StatLevelUpType, row.MaxHP, row.MaxHP100, Level)),
            new(EquipmentOptionType.HealPower_Base, Scale(row.StatLevelUpType, row.HealPower, row.HealPower100, Level)),
        ];
        // Star grade 3 reads entries 0, 1 and 2. The second bound stops a grade that is higher
        // than the row has entries, and blank entries are skipped without ending the loop.
        for (var i = 0; i < StarGrade && i < row.StatTypeLength; i++)
            if (row.StatType(i) != EquipmentOptionType.None && row.StatValue(i) != 0)
                options.Add(new(row.StatType(i), row.StatValue(i)));
        return options;

        static long Scale(StatLevelUpType type, long stat1, long stat100, int level) =>
            BattleEntityStatFactory.CalcEquipmentLevelStat(type, stat1, stat100, level, WeaponData.GetMaxLevel());
    }

    /// <summary>The skill group that the weapon's upgrade replaced, or the argument itself.</summary>
    public readonly string? GetOriginalSkillGroupId(string? skillGroupId)
    {
        if (skillGroupId == null || !TryGetRow(out var row))
            return skillGroupId;
        // The two lists are paired by index, and the shorter one ends the loop. With previous
        // "None", "A" and after "None", "B", the argument "B" gives "A". StarGrade isn't consulted
        // here.
        for (var i = 0; i < row.AfterSkillGroupIdLength && i < row.PreviousSkillGroupIdLength; i++)
            if (IsReplacement(row.PreviousSkillGroupId(i), row.AfterSkillGroupId(i)) && row.AfterSkillGroupId(i) == skillGroupId)
                return row.PreviousSkillGroupId(i);
        return skillGroupId;
    }

    /// <summary>
    /// A pair counts only when both sides name a group: an empty text or "None" on either side
    /// marks a slot that the upgrade leaves alone.
    /// </summary>
    internal static bool IsReplacement(string previous, string after) =>
        previous.Length > 0 && after.Length > 0 && previous != None && after != None;
}

/// <summary>A character's gear; id 0 means none.</summary>
public record struct GearSetting(long UniqueId, int Tier, int Level)
{
    [JsonIgnore] public readonly bool IsValid => UniqueId != 0;

    public override readonly int GetHashCode() => HashFold.Of(UniqueId.GetHashCode(), Tier, Level);

    public readonly List<KeyValuePair<EquipmentOptionType, long>>? GetGearOptions()
    {
        if (!IsValid || DataManager.Get<GearData>() is not GearData gears || !gears.TryGetGearExcel(UniqueId, out var row)
            || !gears.TryGetGearOptionDatasByCharacterId(row.CharacterId, out var entries))
            return null;
        var options = new List<KeyValuePair<EquipmentOptionType, long>>();
        // Tiers add up: a row of tier 2 takes the entries of tiers 1 and 2 but not 3. The tier
        // comes from the row that UniqueId finds, not from this setting's own Tier. Sorting by
        // tier fixes the order of the options.
        foreach (var entry in entries!.Where(entry => entry.StatType != EquipmentOptionType.None && entry.Tier <= row.Tier)
            .OrderBy(entry => entry.Tier))
        {
            var value = BattleEntityStatFactory.CalcEquipmentLevelStat(entry.StatLevelUpType, entry.MinStatValue, entry.MaxStatValue, Level,
                GearData.GetMaxLevel());
            // Unlike a weapon's scaled stats, a value of 0 or less is left out, so the list can be
            // empty without being null.
            if (value > 0)
                options.Add(new(entry.StatType, value));
        }
        return options;
    }

    /// <summary>The skill group that this or an earlier tier replaced, or the argument itself.</summary>
    public readonly string? GetOriginalSkillGroupId(string? skillGroupId)
    {
        if (skillGroupId == null || !IsValid || DataManager.Get<GearData>() is not GearData gears
            || !gears.TryGetGearExcel(UniqueId, out var row))
            return skillGroupId;
        // Searches the rows of the same character up to this row's tier, because a skill replaced
        // at tier 1 stays replaced at tier 2. No match gives an empty row, which the next test
        // turns into the unchanged argument.
        var replacing = gears.GetGearExcelsByCharacterId(row.CharacterId)
            .FirstOrDefault(other => other.Tier <= row.Tier && other.AfterSkillGroupId == skillGroupId);
        return !replacing.IsEmpty && WeaponSetting.IsReplacement(replacing.PreviousSkillGroupId, skillGroupId)
            ? replacing.PreviousSkillGroupId : skillGroupId;
    }
}

public readonly struct EquipmentSetting(long serverId, long uniqueId, int level, int tier) : IEquatable<EquipmentSetting>
{
    public long ServerId { get; } = serverId;
    public long UniqueId { get; } = uniqueId;
    public int Level { get; } = level;
    public int Tier { get; } = tier;

    [JsonIgnore] public bool IsValid => UniqueId != 0;

    /// <summary>The tier doesn't count.</summary>
    public bool Equals(EquipmentSetting other) => UniqueId == other.UniqueId && ServerId == other.ServerId && Level == other.Level;

    public override bool Equals(object? other) => other is EquipmentSetting setting && Equals(setting);

    /// <summary>
    /// Folds the same three values that Equals compares. Adding the tier here would let equal
    /// settings hash differently.
    /// </summary>
    public override int GetHashCode() => HashFold.Of(UniqueId.GetHashCode(), ServerId.GetHashCode(), Level);

    public override string ToString() => $"{ServerId}:{UniqueId}:{Level}";

    public static bool operator ==(EquipmentSetting a, EquipmentSetting b) => a.Equals(b);

    public static bool operator !=(EquipmentSetting a, EquipmentSetting b) => !a.Equals(b);
}
