/*
 * Holds editable presets for a character, its weapon and its equipment, where cloning the
 * character also clones its parts so that the copy can be changed without touching the source.
 */
namespace Zorv.Network;

/// <summary>
/// Members are single bits, so Conquest | Mission gives 3 and a further member would need 4.
/// </summary>
[Flags]
public enum CheatFlags
{
    None = 0,
    Conquest = 1,
    Mission = 2,
}

public class CheatEquipmentCustomPreset(int tier, int level)
{
    public int Tier { get; set; } = tier;
    public int Level { get; set; } = level;

    public CheatEquipmentCustomPreset Clone() => new(Tier, Level);
}

public class CheatWeaponCustomPreset(int starGrade, int level)
{
    public int StarGrade { get; set; } = starGrade;
    public int Level { get; set; } = level;

    public CheatWeaponCustomPreset Clone() => new(StarGrade, Level);
}

public class CheatCharacterCustomPreset
{
    public long UniqueId { get; set; }
    public int StarGrade { get; set; }
    public int Level { get; set; }
    public int ExSkillLevel { get; set; }
    public int PublicSkillLevel { get; set; }
    public int PassiveSkillLevel { get; set; }
    public int ExPassiveSkillLevel { get; set; }
    public CheatEquipmentCustomPreset?[] Equipments { get; set; } =
        new CheatEquipmentCustomPreset?[ConstData.CommonData.CharacterEquipmentGearSlot];
    public CheatWeaponCustomPreset? Weapon { get; set; }

    public CheatCharacterCustomPreset Clone()
    {
        var copy = (CheatCharacterCustomPreset)MemberwiseClone();
        // MemberwiseClone copied only the array reference, so without this step both presets would
        // share slots. Empty slots stay null and the length is kept: [A, null] becomes [copy of A,
        // null].
        copy.Equipments = Array.ConvertAll(Equipments, equipment => equipment?.Clone());
        copy.Weapon = Weapon?.Clone();
        return copy;
    }
}
