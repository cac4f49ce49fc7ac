/*
 * Holds one unit's battle record, decides which parts of it go into JSON, and compares records.
 * The detail flag given at construction steers the output: Json.NET asks the matching
 * ShouldSerialize method before it writes a property, and most of those test the flag. Two
 * equalities share AlmostEquals; the full one also compares hit points by frame, while the public
 * comparer leaves them out. HeroSummaryCollection keys records by BattleEntityId, so that id
 * should be settled before a record is added.
 */
using System.Collections.ObjectModel;
using Newtonsoft.Json;

namespace Zorv.Battles;

/// <summary>What one unit brought into the battle and did in it. The names and their order are the server's.</summary>
public sealed partial class HeroSummary : IEquatable<HeroSummary>
{
    /// <summary>Like equality, without the hit points of each frame.</summary>
    public static readonly IEqualityComparer<HeroSummary> HeroSummaryAlmostEqualityComparer = new AlmostEqualityComparer();

    /// <summary>
    /// Json.NET builds a record through this constructor, so one read from JSON has the default
    /// detail flag, whatever flag it was written with.
    /// </summary>
    public HeroSummary() : this(EntityId.Invalid)
    {
    }

    public HeroSummary(EntityId id) : this(id, -1, -1, HeroSummaryDetailFlag.Default)
    {
    }

    /// <summary>
    /// StatSnapshotCollection stays null without its flag, and that null is what switches off stat
    /// recording at the start and end of the battle.
    /// </summary>
    public HeroSummary(EntityId id, long heroId, long serverId, HeroSummaryDetailFlag detail)
    {
        BattleEntityId = id;
        HeroId = heroId;
        ServerId = serverId;
        DetailFlag = detail;
        if (detail.HasFlag(HeroSummaryDetailFlag.StatSnapshot))
            StatSnapshotCollection = [];
    }

    public long ServerId { get; set; }
    public EntityId BattleEntityId { get; set; }
    public long HeroId { get; set; }
    public int Grade { get; set; }
    public int Level { get; set; }
    public int ExSkillLevel { get; set; }
    public int PublicSkillLevel { get; set; }
    public int PassiveSkillLevel { get; set; }
    public int ExtraPassiveSkillLevel { get; set; }
    public StatSnapshotCollection? StatSnapshotCollection { get; set; }

    // Raw basis points.
    public long HPRateBefore { get; set; }
    /// <summary>
    /// Set when a character is finalized, and raised where rounding down would lose hit points; it
    /// stays 0 for a support.
    /// </summary>
    public long HPRateAfter { get; set; }

    public int CrowdControlCount { get; set; }
    public int CrowdControlDuration { get; set; }
    public int EvadeCount { get; set; }
    public int DamageImmuneCount { get; set; }
    public int CrowdControlImmuneCount { get; set; }

    /// <summary>-1 while alive.</summary>
    public int DeadFrame { get; set; } = -1;
    public TacticEntityType TacticEntityType { get; set; }

    /// <summary>
    /// Fixed at construction, because it decides both what is recorded and what is written.
    /// </summary>
    [JsonIgnore]
    public HeroSummaryDetailFlag DetailFlag { get; }

    public List<BattleNumericLog> GivenNumericLogs { get; } = [];
    public List<BattleNumericLog> TakenNumericLogs { get; } = [];

    /// <summary>What the cover took behind which the unit stood.</summary>
    public List<BattleNumericLog> ObstacleBattleNumericLogs { get; } = [];
    public List<EquipmentSetting>? Equipments { get; set; }
    public WeaponSetting? CharacterWeapon { get; set; }

    /// <summary>The first frame, and every frame in which they changed.</summary>
    [JsonIgnore]
    public Dictionary<int, long> HitPointByFrame { get; } = [];

    /// <summary>
    /// A slot appears with its first counted use, so a missing key means zero.
    /// </summary>
    public Dictionary<SkillSlot, int> SkillCount { get; } = [];

    public KillLogCollection KillLog { get; } = [];

    /// <summary>For diagnostics, by frame.</summary>
    [JsonIgnore]
    public Dictionary<int, string>? FullSnapshot { get; private set; }

    /// <summary>
    /// Frame 0 is a valid death frame, hence the test against zero and not for a positive number.
    /// </summary>
    [JsonIgnore]
    public bool IsDead => DeadFrame >= 0;

    [JsonIgnore]
    public int KillCount => KillLog.Count;

    /// <summary>
    /// Adds up every slot that counts as an Ex skill. The figures come from action events, phase
    /// changes included, so this can exceed the number of times the skill was started.
    /// </summary>
    [JsonIgnore]
    public int ExSkillUseCount
    {
        get
        {
            var count = 0;
            foreach (var (slot, uses) in SkillCount)
                if (SkillService.IsExSkill(slot))
                    count += uses;
            return count;
        }
    }

    /// <summary>
    /// True when any bit is shared, unlike HasFlag, which needs all of them; a detail of zero gives
    /// false.
    /// </summary>
    private bool Has(HeroSummaryDetailFlag detail) => (DetailFlag & detail) != 0;

    /// <summary>
    /// Json.NET finds these methods by name, ShouldSerialize plus the property's name. Renaming a
    /// property without its method drops the condition silently, and the property is then written
    /// for every flag. They govern writing only, not reading.
    /// </summary>
    public bool ShouldSerializeGrade() => Has(HeroSummaryDetailFlag.BattleProperty);
    public bool ShouldSerializeLevel() => Has(HeroSummaryDetailFlag.BattleProperty);
    public bool ShouldSerializeExSkillLevel() => Has(HeroSummaryDetailFlag.BattleProperty);
    public bool ShouldSerializePublicSkillLevel() => Has(HeroSummaryDetailFlag.BattleProperty);
    public bool ShouldSerializePassiveSkillLevel() => Has(HeroSummaryDetailFlag.BattleProperty);
    public bool ShouldSerializeExtraPassiveSkillLevel() => Has(HeroSummaryDetailFlag.BattleProperty);
    /// <summary>
    /// Needs both the flag and content, so an empty collection is left out and not written as an
    /// empty array.
    /// </summary>
    public bool ShouldSerializeStatSnapshotCollection() =>
        Has(HeroSummaryDetailFlag.StatSnapshot) && StatSnapshotCollection is { Count: > 0 };
    public bool ShouldSerializeHPRateBefore() => Has(HeroSummaryDetailFlag.BattleStatistics);
    public bool ShouldSerializeHPRateAfter() => Has(HeroSummaryDetailFlag.BattleStatistics);
    public bool ShouldSerializeCrowdControlCount() => Has(HeroSummaryDetailFlag.BattleStatistics);
    public bool ShouldSerializeCrowdControlDuration() => Has(HeroSummaryDetailFlag.BattleStatistics);
    public bool ShouldSerializeEvadeCount() => Has(HeroSummaryDetailFlag.BattleStatistics);
    public bool ShouldSerializeDamageImmuneCount() => Has(HeroSummaryDetailFlag.BattleStatistics);
    public bool ShouldSerializeCrowdControlImmuneCount() => Has(HeroSummaryDetailFlag.BattleStatistics);
    public bool ShouldSerializeGivenNumericLogs() => Has(HeroSummaryDetailFlag.NumericLogs) && GivenNumericLogs.Count > 0;
    public bool ShouldSerializeTakenNumericLogs() => Has(HeroSummaryDetailFlag.NumericLogs) && TakenNumericLogs.Count > 0;
    public bool ShouldSerializeObstacleBattleNumericLogs() => Has(HeroSummaryDetailFlag.NumericLogs) && ObstacleBattleNumericLogs.Count > 0;
    public bool ShouldSerializeEquipments() => Has(HeroSummaryDetailFlag.BattleProperty) && Equipments is { Count: > 0 };
    /// <summary>
    /// The pattern also fails on null, so a record without a weapon writes no key.
    /// </summary>
    public bool ShouldSerializeCharacterWeapon() => Has(HeroSummaryDetailFlag.BattleProperty) && CharacterWeapon is { IsValid: true };
    /// <summary>
    /// Skill counts go out with the numeric logs, not with the battle statistics.
    /// </summary>
    public bool ShouldSerializeSkillCount() => Has(HeroSummaryDetailFlag.NumericLogs) && SkillCount.Count > 0;
    /// <summary>
    /// Depends on no flag: any kill is written at every level of detail.
    /// </summary>
    public bool ShouldSerializeKillLog() => KillLog.Count > 0;

    /// <summary>
    /// Compares identity, death, crowd control, kills, skill uses and the given and taken logs.
    /// Levels, equipment, hit point rates, stat snapshots and obstacle logs take no part, so
    /// records differing only there are equal. The cast fixes the type by which the AreEqual
    /// overload is chosen.
    /// </summary>
    private bool AlmostEquals(HeroSummary other) =>
        BattleEntityId == other.BattleEntityId && HeroId == other.HeroId && DeadFrame == other.DeadFrame
        && CrowdControlCount == other.CrowdControlCount && CrowdControlDuration == other.CrowdControlDuration
        && EnumerableService.AreEqual(KillLog, other.KillLog)
        && EnumerableService.AreEqual((IDictionary<SkillSlot, int>)SkillCount, other.SkillCount)
        && EnumerableService.AreEqual(GivenNumericLogs, other.GivenNumericLogs)
        && EnumerableService.AreEqual(TakenNumericLogs, other.TakenNumericLogs);

    /// <summary>
    /// Since &amp;&amp; binds tighter than ||, the same instance returns true at once, and a null
    /// other returns false before AlmostEquals reads it.
    /// </summary>
    public bool Equals(HeroSummary? other) => ReferenceEquals(this, other) || other is not null && AlmostEquals(other)
        && EnumerableService.AreEqual((IDictionary<int, long>)HitPointByFrame, other.HitPointByFrame);

    public override bool Equals(object? obj) => Equals(obj as HeroSummary);

    /// <summary>
    /// Uses only the id, which both equalities compare. Changing BattleEntityId while the record
    /// sits in a hash table would make it unfindable.
    /// </summary>
    public override int GetHashCode() => BattleEntityId.UniqueId;

    /// <summary>
    /// Tests with "is null" because == would call this operator again without end.
    /// </summary>
    public static bool operator ==(HeroSummary? a, HeroSummary? b) => a is null ? b is null : a.Equals(b);

    public static bool operator !=(HeroSummary? a, HeroSummary? b) => !(a == b);

    private sealed class AlmostEqualityComparer : IEqualityComparer<HeroSummary>
    {
        /// <summary>
        /// Two nulls are equal through the reference test; a single null is not equal to anything.
        /// </summary>
        public bool Equals(HeroSummary? x, HeroSummary? y) => ReferenceEquals(x, y) || x is not null && y is not null && x.AlmostEquals(y);

        /// <summary>
        /// Mixes in the instance id, which equal records share; the multiplication may wrap around
        /// without throwing.
        /// </summary>
        public int GetHashCode(HeroSummary summary) => summary.GetHashCode() ^ unchecked(summary.BattleEntityId.InstanceId * 397);
    }
}

/// <summary>
/// Adding a second record with the same id throws, as KeyedCollection allows each key once. The key
/// is read when the item is added, so a later change of BattleEntityId is not noticed.
/// </summary>
public sealed class HeroSummaryCollection(EntityIdComparer comparer) : KeyedCollection<EntityId, HeroSummary>(comparer)
{
    public HeroSummaryCollection() : this(new EntityIdComparer())
    {
    }

    protected override EntityId GetKeyForItem(HeroSummary item)
    {
        ArgumentNullException.ThrowIfNull(item);
        return item.BattleEntityId;
    }
}
