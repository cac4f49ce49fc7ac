/*
 * Describes a combatant before the battle: who it is, its level, gear and skill levels, and the
 * hit point rate it starts with. SkillSlot numbers the skills and serves as the key of
 * SkillLevelTable here and of SkillCount in HeroSummary.
 */
using Newtonsoft.Json;
using Newtonsoft.Json.Converters;

namespace Zorv.Battles;

/// Groups of ten are addressed as their first value plus 0 to 9.
public enum SkillSlot
{
    None = 0,
    /// <summary>
    /// Later names count up from the explicit first one, so ExSkill01 + 3 = 14 is ExSkill04.
    /// Inserting a name inside a group shifts those after it and breaks such sums.
    /// </summary>
    NormalAttack01 = 1, NormalAttack02, NormalAttack03, NormalAttack04, NormalAttack05, NormalAttack06, NormalAttack07, NormalAttack08, NormalAttack09, NormalAttack10,
    ExSkill01 = 11, ExSkill02, ExSkill03, ExSkill04, ExSkill05, ExSkill06, ExSkill07, ExSkill08, ExSkill09, ExSkill10,
    Passive01 = 21, Passive02, Passive03, Passive04, Passive05, Passive06, Passive07, Passive08, Passive09, Passive10,
    ExtraPassive01 = 31, ExtraPassive02, ExtraPassive03, ExtraPassive04, ExtraPassive05, ExtraPassive06, ExtraPassive07, ExtraPassive08, ExtraPassive09, ExtraPassive10,
    Support01 = 41, Support02, Support03, Support04, Support05, Support06, Support07, Support08, Support09, Support10,
    EnterBattleGround = 51,
    LeaderSkill01 = 52, LeaderSkill02, LeaderSkill03, LeaderSkill04, LeaderSkill05, LeaderSkill06, LeaderSkill07, LeaderSkill08, LeaderSkill09, LeaderSkill10,
    Equipment01 = 62, Equipment02, Equipment03, Equipment04, Equipment05, Equipment06, Equipment07, Equipment08, Equipment09, Equipment10,
    PublicSkill01 = 72, PublicSkill02, PublicSkill03, PublicSkill04, PublicSkill05, PublicSkill06, PublicSkill07, PublicSkill08, PublicSkill09, PublicSkill10,
    GroupBuff01 = 82,
    HexaBuff01 = 83,
    EventBuff01 = 84, EventBuff02, EventBuff03,
    MoveAttack01 = 87,
    MetamorphNormalAttack = 88,
    GroundPassive01 = 89, GroundPassive02, GroundPassive03, GroundPassive04, GroundPassive05, GroundPassive06, GroundPassive07, GroundPassive08, GroundPassive09,
    GroundPassive10,
    /// <summary>
    /// Not the number of names but one past the highest slot, GroundPassive10 at 89 + 9 = 98. A new
    /// slot beyond that has to raise it.
    /// </summary>
    Count = 99,
}

/// One combatant as it enters a battle.
public class HeroSetting(long heroId, long aiId) : IEquatable<HeroSetting>
{
    public HeroSetting() : this(-1, -1)
    {
    }

    /// Invalid asks the battle for one.
    public EntityId EntityId;
    public long ServerId;
    /// <summary>
    /// The attribute tells Json.NET that -1, not 0, is the default. If it is set to leave defaults
    /// out, a missing id comes back as -1 through the parameterless constructor, so the two must
    /// agree.
    /// </summary>
    [System.ComponentModel.DefaultValue(-1L)] public long HeroId = heroId;
    public int Grade;
    /// The ranks of all characters who are the same person.
    public Dictionary<long, long>? FavorRankInfo;
    public int FavorRank;
    public int Level = 1;
    /// Below 1, the character's own.
    [System.ComponentModel.DefaultValue(-1L)] public long AIId = aiId;
    public FormationLine Line = FormationLine.Students;
    [System.ComponentModel.DefaultValue(-1)] public int LineIndex = -1;
    /// <summary>
    /// Starts at the full rate unless SetInitialHPRate lowers it.
    /// </summary>
    public BasisPoint InitialHPRate = BasisPoint.One;
    /// <summary>
    /// Statuses are written by name, so renaming a HeroStatus value breaks stored text while
    /// renumbering does not.
    /// </summary>
    [OmitEmpty, JsonProperty(ItemConverterType = typeof(StringEnumConverter))] public List<HeroStatus> PermanentStatus = [];
    [OmitEmpty] public Dictionary<SkillSlot, int>? SkillLevelTable = [];
    [OmitEmpty] public List<EquipmentSetting> EquipmentSettings = [];
    public WeaponSetting WeaponSetting;
    public GearSetting GearSetting;

    public bool IsCharacterWeaponEquipped => WeaponSetting.IsValid;

    /// <summary>
    /// Expects the raw value of a BasisPoint, the form in which HeroSummary keeps HPRateAfter.
    /// </summary>
    public void SetInitialHPRate(long rawValue) => InitialHPRate = new BasisPoint(rawValue);

    /// <summary>
    /// A missing table or slot means level 1, not 0; a level that is in the table is returned as it
    /// is, even 0.
    /// </summary>
    public int GetSkillLevel(SkillSlot slot) => SkillLevelTable != null && SkillLevelTable.TryGetValue(slot, out var level) ? level : 1;

    /// <summary>
    /// Server 5, hero 10, level 20 and grade 3 print as the entity id followed by :5/10,20,3.
    /// </summary>
    public override string ToString() => $"{EntityId}:{ServerId}/{HeroId},{Level},{Grade}";

    public bool Equals(HeroSetting? other) => ReferenceEquals(this, other) || (other is not null && EntityId == other.EntityId && ServerId == other.ServerId);

    public override bool Equals(object? other) => Equals(other as HeroSetting);

    public override int GetHashCode() => HashFold.Of(EntityId.GetHashCode(), ServerId.GetHashCode(), HeroId.GetHashCode(), Level, Grade);

    /// <summary>
    /// Handles null on the left itself, since calling Equals on it would throw; null on the right
    /// is left to Equals, which returns false.
    /// </summary>
    public static bool operator ==(HeroSetting? a, HeroSetting? b) => a is null ? b is null : a.Equals(b);

    public static bool operator !=(HeroSetting? a, HeroSetting? b) => !(a == b);
}
