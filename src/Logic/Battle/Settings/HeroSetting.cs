/*
 * Carries one combatant's identity, level, place in the formation, skill levels and equipment from
 * HeroSettingFactory into a battle. Much of it has a "not set" value that the reader must honour:
 * -1 for ids and line index, or a skill slot without an entry. The JSON attributes keep those
 * values apart from a real 0.
 */
using Newtonsoft.Json;
using Newtonsoft.Json.Converters;

namespace Zorv.Battles;

/// <summary>One combatant as it enters a battle.</summary>
public class HeroSetting(long heroId, long aiId) : IEquatable<HeroSetting>
{
    public HeroSetting() : this(-1, -1)
    {
    }

    /// <summary>Invalid asks the battle for one.</summary>
    public EntityId EntityId;
    public long ServerId;
    [System.ComponentModel.DefaultValue(-1L)] public long HeroId = heroId;
    public int Grade;
    /// <summary>The ranks of all characters that are the same person.</summary>
    public Dictionary<long, long>? FavorRankInfo;
    public int FavorRank;
    public int Level = 1;
    /// <summary>Below 1, the character's own.</summary>
    [System.ComponentModel.DefaultValue(-1L)] public long AIId = aiId;
    public FormationLine Line = FormationLine.Students;
    /// <summary>
    /// -1 means that no place is chosen yet. Since 0 is a real place, -1 is declared as the
    /// default, so a serializer that omits defaults still writes 0.
    /// </summary>
    [System.ComponentModel.DefaultValue(-1)] public int LineIndex = -1;
    /// <summary>
    /// Written even at its type's default: a rate of 0 that was left out would read back as One,
    /// the initializer's value.
    /// </summary>
    [JsonProperty(DefaultValueHandling = DefaultValueHandling.Include)] public BasisPoint InitialHPRate = BasisPoint.One;
    [OmitEmpty, JsonProperty(ItemConverterType = typeof(StringEnumConverter))] public List<HeroStatus> PermanentStatus = [];
    [OmitEmpty] public Dictionary<SkillSlot, int>? SkillLevelTable = [];
    [OmitEmpty] public List<EquipmentSetting> EquipmentSettings = [];
    public WeaponSetting WeaponSetting;
    public GearSetting GearSetting;

    public bool IsCharacterWeaponEquipped => WeaponSetting.IsValid;

    public void SetInitialHPRate(long rawValue) => InitialHPRate = new BasisPoint(rawValue);

    /// <summary>
    /// A missing table or slot reads as level 1, so the factory may leave slots out.
    /// </summary>
    public int GetSkillLevel(SkillSlot slot) => SkillLevelTable != null && SkillLevelTable.TryGetValue(slot, out var level) ? level : 1;

    public override string ToString() => $"{EntityId}:{ServerId}/{HeroId},{Level},{Grade}";

    /// <summary>
    /// Compares identity only: a change of level, grade, skills or equipment leaves two settings
    /// equal.
    /// </summary>
    public bool Equals(HeroSetting? other) =>
        ReferenceEquals(this, other) || (other is not null && EntityId == other.EntityId && ServerId == other.ServerId);

    public override bool Equals(object? other) => Equals(other as HeroSetting);

    public override int GetHashCode() => HashFold.Of(EntityId.GetHashCode(), ServerId.GetHashCode(), HeroId.GetHashCode(), Level, Grade);

    public static bool operator ==(HeroSetting? a, HeroSetting? b) => a is null ? b is null : a.Equals(b);

    public static bool operator !=(HeroSetting? a, HeroSetting? b) => !(a == b);
}
