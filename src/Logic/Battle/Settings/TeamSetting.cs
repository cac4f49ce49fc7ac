/*
 * Describes one side of a battle: its starters, supporters, tactical support, buffs and range
 * correction. A factory or caller creates it empty, adds heroes and sets the rest before the
 * BattleSetting is used. Several members are kept out of JSON, so a side that was read back needs
 * them set again. StatCorrection holds the ground's effect on ranges, and the small classes at the
 * end carry ground passives and arena data.
 */
using Newtonsoft.Json;

namespace Zorv.Battles;

/// <summary>One side as it enters a battle. Later changes don't reach a battle that runs.</summary>
public class TeamSetting : IEquatable<TeamSetting>
{
    public long AccountId;
    public long TeamId;
    public string TeamName = "";
    /// <summary>
    /// Not in JSON, so a team that was read back has the enum's zero value. ArenaBattleSetting sets
    /// Group02 on the right side itself.
    /// </summary>
    [JsonIgnore] public GroupTag GroupTag;
    public long LeaderCharacterServerId;
    [JsonIgnore] public FormationData.FormationLocationKey FormationLocationKey;
    public int EchelonNumber;
    [OmitEmpty] public readonly List<HeroSetting> Starters = [];
    [OmitEmpty] public readonly List<HeroSetting> Supporters = [];
    [OmitEmpty] public List<GroundPassiveSetting>? GroundPassives;
    public HeroSetting? TacticalSupportSystemSetting;
    [JsonIgnore] public string? TSSSkillGroupId;
    [JsonIgnore] public int TSSSkillLevel;
    /// <summary>In milliseconds; below 1, the skill's own.</summary>
    [JsonIgnore] public long OverrideTSSStartCoolTime;
    public int RemainTSSCount;
    public ArenaSetting? ArenaSetting;
    public SkillCardHand? SkillCardHand;
    public List<long>? SkillCardMulliganCharacterIds;
    [OmitEmpty] public List<string>? HexaBuffs;
    /// <summary>
    /// Starts out equal to StatCorrection.Empty, because a struct field is zeroed. It must be
    /// assigned before ranges are worked out from it.
    /// </summary>
    [JsonIgnore] public StatCorrection StatCorrection;
    [JsonIgnore] public int HandCount;

    /// <summary>
    /// Doesn't count TacticalSupportSystemSetting, which is kept outside both lists.
    /// </summary>
    [JsonIgnore] public int TotalCharacterCount => Starters.Count + Supporters.Count;

    /// <summary>
    /// Ignores null, so the result of HeroSettingFactory.CreateFromPreset, null for an unknown
    /// character, can be passed straight in.
    /// </summary>
    public void AddStarter(HeroSetting? hero)
    {
        if (hero is not null)
            Starters.Add(hero);
    }

    public void AddSupporter(HeroSetting? hero)
    {
        if (hero is not null)
            Supporters.Add(hero);
    }

    /// <summary>
    /// The key isn't in JSON, so this has to run again for a side that was read back.
    /// </summary>
    public void InitFormationKey(long formationGroupId) => FormationLocationKey = new(formationGroupId);

    /// <summary>An existing list stays the same object.</summary>
    public void InitHexaBuffs(IEnumerable<string>? buffNames)
    {
        // Copied before the clearing below: if the caller passes HexaBuffs itself, or a query over
        // it, clearing first would lose the names.
        var names = buffNames?.ToList();
        HexaBuffs?.Clear();
        // The old list was already emptied, so whoever still holds it sees no buffs either.
        if (names == null)
            HexaBuffs = null;
        else if (HexaBuffs == null)
            HexaBuffs = names;
        else
            HexaBuffs.AddRange(names);
    }

    /// <summary>
    /// Buffs, leader, group tag and range correction don't count, so sides that differ only there
    /// are equal.
    /// </summary>
    public bool Equals(TeamSetting? other) =>
        ReferenceEquals(this, other) || (other is not null && AccountId == other.AccountId && TeamId == other.TeamId
        && TeamName == other.TeamName && EnumerableService.AreEqual(Starters, other.Starters)
        && EnumerableService.AreEqual(Supporters, other.Supporters)
        && TacticalSupportSystemSetting == other.TacticalSupportSystemSetting);

    public override bool Equals(object? other) => Equals(other as TeamSetting);

    /// <summary>
    /// Leaves out the hero lists, so adding a hero keeps the hash while it can change equality.
    /// Equal teams still hash alike, since Equals compares these three values too.
    /// </summary>
    public override int GetHashCode() => HashFold.Of(AccountId.GetHashCode(), TeamId.GetHashCode(), HashFold.Text(TeamName));

    public static bool operator ==(TeamSetting? a, TeamSetting? b) => a is null ? b is null : a.Equals(b);

    public static bool operator !=(TeamSetting? a, TeamSetting? b) => !(a == b);
}

/// <summary>
/// How a ground changes a side's ranges: (value + base) × rate. `Empty` makes every range 0, so a side always needs its own.
/// </summary>
public readonly struct StatCorrection(long sightRangeBase, BasisPoint sightRangeRate, long weaponRangeBase, BasisPoint weaponRangeRate,
    long skillRangeBase, BasisPoint skillRangeRate, bool sightRangeMax) : IEquatable<StatCorrection>
{
    /// <summary>
    /// A default struct skips the constructor, so its rates are 0: a range of 1000 becomes (1000 +
    /// 0) × 0 = 0. With Default it becomes (1000 + 0) × 1 = 1000.
    /// </summary>
    public static readonly StatCorrection Empty = default;
    public static readonly StatCorrection Default = new(0, BasisPoint.One, 0, BasisPoint.One, 0, BasisPoint.One, false);

    public long SightRangeBase { get; } = sightRangeBase;
    public BasisPoint SightRangeRate { get; } = sightRangeRate;
    public long WeaponRangeBase { get; } = weaponRangeBase;
    public BasisPoint WeaponRangeRate { get; } = weaponRangeRate;
    public long SkillRangeBase { get; } = skillRangeBase;
    public BasisPoint SkillRangeRate { get; } = skillRangeRate;
    public bool SightRangeMax { get; } = sightRangeMax;

    [JsonIgnore] public bool IsEmpty => Equals(Empty);

    public bool Equals(StatCorrection other) => SightRangeBase == other.SightRangeBase && SightRangeRate == other.SightRangeRate
        && WeaponRangeBase == other.WeaponRangeBase && WeaponRangeRate == other.WeaponRangeRate
        && SkillRangeBase == other.SkillRangeBase && SkillRangeRate == other.SkillRangeRate;

    public override bool Equals(object? other) => other is StatCorrection correction && Equals(correction);

    public override int GetHashCode() =>
        HashFold.Of(SightRangeBase.GetHashCode(), SightRangeRate.GetHashCode(), WeaponRangeBase.GetHashCode(),
        WeaponRangeRate.GetHashCode(), SkillRangeBase.GetHashCode(), SkillRangeRate.GetHashCode());

    public static bool operator ==(StatCorrection a, StatCorrection b) => a.Equals(b);

    public static bool operator !=(StatCorrection a, StatCorrection b) => !a.Equals(b);
}

/// <summary>
/// SkillLevel starts at 0 and has no fallback here, unlike HeroSetting.GetSkillLevel, which answers
/// 1 for an unset slot.
/// </summary>
public class GroundPassiveSetting
{
    public string? SkillGroupId;
    public int SkillLevel;
}

/// <summary>
/// TeamSetting's equality doesn't look at this, so two sides that differ only in these values are
/// equal.
/// </summary>
public class ArenaSetting
{
    public long TeamLevel;
    public long RepresentCharacterId;
    public long ArenaMapUniqueId;
}
