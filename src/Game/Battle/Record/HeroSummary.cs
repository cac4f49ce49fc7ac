/*
 * Collects what one unit goes through in a battle and decides which parts of it reach the JSON
 * text. Building a summary from a Character or SupportActor runs Init, which copies levels, gear
 * and opening stats and subscribes to the unit's events. Those events raise SkillCount while the
 * battle runs, and Finalize, called with the same unit at the end, adds the closing values.
 * DetailFlag steers both the ShouldSerialize methods and the stat snapshots. Equality comes in two
 * strengths, with and without the hit point trace, and HeroSummaryCollection finds summaries by
 * BattleEntityId.
 */
using System.Collections.ObjectModel;
using Newtonsoft.Json;

namespace Zorv.Battles;

/// Decides what is written to the text. Everything is recorded whatever it says, but for the stat snapshots.
[Flags]
public enum HeroSummaryDetailFlag
{
    None = 0,
    BattleProperty = 2,
    BattleStatistics = 4,
    NumericLogs = 8,
    StatSnapshot = 16,
    /// <summary>
    /// 2 + 4 + 8 = 14, while All is 14 + 16 = 30, so a snapshot has to be asked for explicitly.
    /// </summary>
    Default = BattleProperty | BattleStatistics | NumericLogs,
    All = Default | StatSnapshot,
}

/// What one unit did and suffered in a battle.
public partial class HeroSummary : IEquatable<HeroSummary>
{
    /// <summary>
    /// Bounds the search in FindRateFor, which ends with its last candidate if none fits.
    /// </summary>
    private const int HpRateTries = 1000;

    public static readonly IEqualityComparer<HeroSummary> HeroSummaryAlmostEqualityComparer = new AlmostEqualityComparer();

    public long ServerId;
    public EntityId BattleEntityId;
    public long HeroId;
    public int Grade;
    public int Level;
    public int ExSkillLevel;
    public int PublicSkillLevel;
    public int PassiveSkillLevel;
    public int ExtraPassiveSkillLevel;
    public StatSnapshotCollection? StatSnapshotCollection;
    /// <summary>
    /// Raw value of a BasisPoint, as is HPRateAfter; neither is a count of hit points.
    /// </summary>
    public long HPRateBefore;
    public long HPRateAfter;
    public int CrowdControlCount;
    public int CrowdControlDuration;
    public int EvadeCount;
    public int DamageImmuneCount;
    public int CrowdControlImmuneCount;
    public int DeadFrame;
    public TacticEntityType TacticEntityType;
    /// <summary>
    /// Not part of the text, so a summary read back through the parameterless constructor carries
    /// Default, whatever it was written with.
    /// </summary>
    [JsonIgnore] public HeroSummaryDetailFlag DetailFlag;
    public List<BattleNumericLog> GivenNumericLogs;
    public List<BattleNumericLog> TakenNumericLogs;
    public List<BattleNumericLog> ObstacleBattleNumericLogs;
    public List<EquipmentSetting>? Equipments;
    public WeaponSetting? CharacterWeapon;
    /// <summary>
    /// Holds changes, not every frame: a missing frame has the value of the nearest earlier entry.
    /// It is left out of the text, yet Equals compares it, so compare a summary that was read back
    /// with HeroSummaryAlmostEqualityComparer.
    /// </summary>
    [JsonIgnore] public Dictionary<int, long> HitPointByFrame;
    public Dictionary<SkillSlot, int> SkillCount;
    [OmitEmpty] public KillLogCollection KillLog;
    [JsonIgnore] public Dictionary<int, string>? FullSnapshot;

    private long prevHitPoint;
    /// <summary>
    /// Set by Init(SupportActor) because the StateChanged handler has to ask the support for its
    /// current behavior.
    /// </summary>
    private SupportActor? supportCache;

    public HeroSummary() : this(EntityId.Invalid)
    {
    }

    public HeroSummary(EntityId id) : this(id, -1, -1, HeroSummaryDetailFlag.Default)
    {
    }

    public HeroSummary(EntityId id, long heroId, long serverId, HeroSummaryDetailFlag detail)
    {
        // -1 stands for "not dead"; frame 0 is a valid death, hence the >= 0 in IsDead.
        DeadFrame = -1;
        BattleEntityId = id;
        HeroId = heroId;
        ServerId = serverId;
        KillLog = [];
        SkillCount = [];
        HitPointByFrame = [];
        prevHitPoint = long.MinValue;
        GivenNumericLogs = [];
        TakenNumericLogs = [];
        ObstacleBattleNumericLogs = [];
        DetailFlag = detail;
        // The snapshot writers rely on this: with the flag set they use the collection without a
        // null check. Pass StatSnapshot in here; setting it on DetailFlag later leaves the
        // collection null and makes them throw.
        if (detail.HasFlag(HeroSummaryDetailFlag.StatSnapshot))
            StatSnapshotCollection = [];
    }

    /// <summary>
    /// Init is already run here. A second call would subscribe the handler again and count each
    /// skill use twice.
    /// </summary>
    public HeroSummary(Character character) : this(character.EntityId, character.CharacterId, character.ServerId, character.SummaryDetail)
    {
        Level = character.Level;
        Grade = character.Grade;
        Init(character);
    }

    public HeroSummary(SupportActor support) : this(support.EntityId, support.CharacterId, support.ServerId, support.SummaryDetail)
    {
        Level = support.Level;
        Grade = support.Grade;
        Init(support);
    }

    [JsonIgnore] public bool IsDead => DeadFrame >= 0;
    [JsonIgnore] public int ExSkillUseCount => SkillCount.Where(entry => SkillService.IsExSkill(entry.Key)).Sum(entry => entry.Value);
    /// <summary>
    /// Counts kills, not victims: a unit killed twice adds 2.
    /// </summary>
    [JsonIgnore] public int KillCount => KillLog.Count;

    /// <summary>
    /// True as soon as one bit overlaps. With Default, 14 &amp; 4 = 4 lets the statistics through,
    /// and 14 &amp; 16 = 0 holds the snapshots back.
    /// </summary>
    private bool Writes(HeroSummaryDetailFlag detail) => (DetailFlag & detail) != 0;

    /// <summary>
    /// Json.NET finds these methods by name, ShouldSerialize plus the member's name, and asks them
    /// before writing. Rename a field without its method and the field is written unconditionally.
    /// Reading ignores them.
    /// </summary>
    public bool ShouldSerializeGrade() => Writes(HeroSummaryDetailFlag.BattleProperty);
    public bool ShouldSerializeLevel() => Writes(HeroSummaryDetailFlag.BattleProperty);
    public bool ShouldSerializeExSkillLevel() => Writes(HeroSummaryDetailFlag.BattleProperty);
    public bool ShouldSerializePublicSkillLevel() => Writes(HeroSummaryDetailFlag.BattleProperty);
    public bool ShouldSerializePassiveSkillLevel() => Writes(HeroSummaryDetailFlag.BattleProperty);
    public bool ShouldSerializeExtraPassiveSkillLevel() => Writes(HeroSummaryDetailFlag.BattleProperty);
    public bool ShouldSerializeStatSnapshotCollection() => StatSnapshotCollection is { Count: > 0 } && Writes(HeroSummaryDetailFlag.StatSnapshot);
    public bool ShouldSerializeHPRateBefore() => Writes(HeroSummaryDetailFlag.BattleStatistics);
    public bool ShouldSerializeHPRateAfter() => Writes(HeroSummaryDetailFlag.BattleStatistics);
    public bool ShouldSerializeCrowdControlCount() => Writes(HeroSummaryDetailFlag.BattleStatistics);
    public bool ShouldSerializeCrowdControlDuration() => Writes(HeroSummaryDetailFlag.BattleStatistics);
    public bool ShouldSerializeEvadeCount() => Writes(HeroSummaryDetailFlag.BattleStatistics);
    public bool ShouldSerializeDamageImmuneCount() => Writes(HeroSummaryDetailFlag.BattleStatistics);
    public bool ShouldSerializeCrowdControlImmuneCount() => Writes(HeroSummaryDetailFlag.BattleStatistics);
    /// <summary>
    /// The log lists and SkillCount must not be null, since their Count is read before the flag is
    /// looked at; Equipments and StatSnapshotCollection may be.
    /// </summary>
    public bool ShouldSerializeGivenNumericLogs() => GivenNumericLogs.Count > 0 && Writes(HeroSummaryDetailFlag.NumericLogs);
    public bool ShouldSerializeTakenNumericLogs() => TakenNumericLogs.Count > 0 && Writes(HeroSummaryDetailFlag.NumericLogs);
    public bool ShouldSerializeObstacleBattleNumericLogs() => ObstacleBattleNumericLogs.Count > 0 && Writes(HeroSummaryDetailFlag.NumericLogs);
    public bool ShouldSerializeEquipments() => Equipments is { Count: > 0 } && Writes(HeroSummaryDetailFlag.BattleProperty);
    public bool ShouldSerializeCharacterWeapon() => CharacterWeapon is { IsValid: true } && Writes(HeroSummaryDetailFlag.BattleProperty);
    /// <summary>
    /// Skill counts go with NumericLogs, not with BattleStatistics.
    /// </summary>
    public bool ShouldSerializeSkillCount() => SkillCount.Count > 0 && Writes(HeroSummaryDetailFlag.NumericLogs);

    public void Init(Character character)
    {
        ExSkillLevel = character.GetSkillLevel(SkillSlot.ExSkill01);
        PublicSkillLevel = character.GetSkillLevel(SkillSlot.PublicSkill01);
        PassiveSkillLevel = character.GetSkillLevel(SkillSlot.Passive01);
        ExtraPassiveSkillLevel = character.GetSkillLevel(SkillSlot.ExtraPassive01);
        // Read now because the rate moves during the battle; Finalize derives HPRateAfter
        // separately.
        HPRateBefore = character.HitPointRate.RawValue;
        character.ActionChanged += SkillActor_ActionChanged;
        WriteProperties(character.Equipments, character.TacticEntityType, character.WeaponSetting);
        WriteStatsAtInit(character);
    }

    /// <summary>
    /// Unlike the Character overload, this one leaves HPRateBefore at its old value and listens to
    /// StateChanged as well, through which public skills are counted.
    /// </summary>
    public void Init(SupportActor support)
    {
        ExSkillLevel = support.GetSkillLevel(SkillSlot.ExSkill01, false);
        PublicSkillLevel = support.GetSkillLevel(SkillSlot.PublicSkill01, false);
        PassiveSkillLevel = support.GetSkillLevel(SkillSlot.Passive01, false);
        ExtraPassiveSkillLevel = support.GetSkillLevel(SkillSlot.ExtraPassive01, false);
        support.ActionChanged += SkillActor_ActionChanged;
        support.StateChanged += SkillActor_StateChanged;
        supportCache = support;
        WriteProperties(support.Equipments, support.TacticEntityType, support.WeaponSetting);
        WriteStatsAtInit(support);
    }

    private void WriteProperties(IReadOnlyList<Equipment>? equipments, TacticEntityType kind, WeaponSetting weapon)
    {
        // Without equipment the field stays null. Null entries are dropped, so a list of nothing
        // but nulls becomes an empty one, which ShouldSerializeEquipments leaves out.
        if (equipments is { Count: > 0 })
            Equipments = [.. equipments.Where(equipment => equipment is not null).Select(equipment => equipment.ToEquipmentSetting())];
        TacticEntityType = kind;
        if (weapon.IsValid)
            CharacterWeapon = weapon;
    }

    private void WriteStatsAtInit(BattleEntity entity)
    {
        if (!Writes(HeroSummaryDetailFlag.StatSnapshot))
            return;
        // The types come from DefaultStat but the values from CurrentStat, so Start includes
        // whatever already alters the stat. Sorting fixes the order of the entries, as the
        // collection keeps them in the order they were added.
        foreach (var stat in entity.DefaultStat.Types.Where(StatSnapshotCollection.ShouldWriteStatType).Order())
            StatSnapshotCollection!.WriteAtInit(stat, entity.CurrentStat[stat]);
    }

    /// <summary>
    /// An ordinary method that the owner has to call; the parameter keeps it from being the garbage
    /// collector's finalizer. Until then DeadFrame is not taken from the character, so IsDead can't
    /// be relied on during the battle.
    /// </summary>
    public void Finalize(Character character)
    {
        // Takes effect only on the character that Init was given, as the subscription lives on
        // that object.
        character.ActionChanged -= SkillActor_ActionChanged;
        CrowdControlCount = character.CrowdControlCount;
        CrowdControlDuration = character.CrowdControlDuration;
        DeadFrame = character.DeadFrame;
        // Measured against the maximum at the end of the battle, which may differ from the one at
        // the start.
        HPRateAfter = FindRateFor(character.HitPoint, character.CurrentStat[StatType.MaxHP]).RawValue;
        WriteStatsAtEnd(character);
    }

    /// <summary>
    /// Copies no hit point rate, death frame or crowd control figures, so those keep their earlier
    /// values.
    /// </summary>
    public void Finalize(SupportActor support)
    {
        support.ActionChanged -= SkillActor_ActionChanged;
        WriteStatsAtEnd(support);
    }

    /// The smallest rate that gives back at least the hit points left: the next battle starts from it.
    private static BasisPoint FindRateFor(long hitPoint, long maxHitPoint)
    {
        var rate = BasisPoint.Zero;
        // Division rounds down, so the plain rate may give back too little. Each try adds one hit
        // point to the numerator until the product reaches hitPoint. Were the multiplier 10000 and
        // products cut to whole numbers, 10000 of 30000 would give 3333, worth 9999; adding 1
        // still gives 3333, and adding 2 gives 3334, worth 10002, which is returned.
        for (var more = 0; more < HpRateTries; more++)
        {
            // A maximum of 0 yields rate 0 instead of a division by zero.
            rate = new BasisPoint(maxHitPoint == 0 ? 0 : (hitPoint + more) * BasisPoint.Multiplier / maxHitPoint);
            if (maxHitPoint * rate >= hitPoint)
                break;
        }
        return rate;
    }

    private void WriteStatsAtEnd(BattleEntity entity)
    {
        if (!Writes(HeroSummaryDetailFlag.StatSnapshot))
            return;
        // Walks the current stats, so one that was absent at the start gets an entry here with
        // Start 0, and one that has vanished since keeps End 0.
        foreach (var stat in entity.CurrentStat.Types)
            if (StatSnapshotCollection.ShouldWriteStatType(stat))
                StatSnapshotCollection!.WriteAtFinalize(stat, entity.CurrentStat[stat]);
    }

    /// A unit reports every phase of an action, and each report counts.
    public void SkillActor_ActionChanged(object? sender, ActionChangedEventArgs args)
    {
        // Other behaviors, such as normal attacks, pass uncounted.
        if (HeroService.IsExSkillUseBehavior(args.Behavior) || HeroService.IsPublicSkillUseBehavior(args.Behavior))
            CountSkill(SkillService.FindSkillSlot(args.Behavior));
    }

    public void SkillActor_StateChanged(object? sender, SupportSkillEventArgs args)
    {
        if (args.State != SupportSkillState.Used || supportCache == null)
            return;
        // The event says that a skill was used but not which one here, so the slot depends on what
        // the support is doing while the event is raised.
        var slot = SkillService.FindSkillSlot(supportCache.CurrentBehavior);
        if (SkillService.IsPublicSkill(slot))
            CountSkill(slot);
    }

    /// <summary>
    /// A slot not seen before counts from 0, so its first use stores 1.
    /// </summary>
    private void CountSkill(SkillSlot slot) => SkillCount[slot] = SkillCount.GetValueOrDefault(slot) + 1;

    public void WriteHitPoint(int frame, long value)
    {
        // Skips repeats: 100, 100, 80 on frames 0, 1, 2 stores frames 0 and 2. The Count test
        // makes sure the first value is stored whatever it is.
        if (HitPointByFrame.Count > 0 && value == prevHitPoint)
            return;
        // A second change within the same frame replaces the first.
        HitPointByFrame[frame] = value;
        prevHitPoint = value;
    }

    /// A trace for whoever compares two runs; the battle itself never asks for it.
    public void WriteFullSnapshot(int currentFrame, Character? hero)
    {
        if (hero == null)
            return;
        FullSnapshot ??= [];
        // The first trace of a frame stays and later ones are dropped, the reverse of
        // WriteHitPoint. A hero without a target shows negative infinity as the target position.
        if (hero.IsAlive)
            FullSnapshot.TryAdd(currentFrame, $"Position : {hero.Position2D} / targetPosition : {hero.CurrentTarget?.Position2D ?? Vec2.NegativeInfinity} "
                + $"/ HitPoint : {hero.HitPoint} / Current :  {hero.CurrentBehavior}-{hero.CurrentAction}-{hero.CurrentAction?.CurrentPhase}-{hero.CurrentAction?.ElapsedFrame}");
    }

    /// <summary>
    /// AlmostEquals is false for null, so the hit points of other are reached only when it exists.
    /// </summary>
    public virtual bool Equals(HeroSummary? other) => ReferenceEquals(this, other)
        || (AlmostEquals(other) && EnumerableService.AreEqual(HitPointByFrame, other!.HitPointByFrame));

    /// <summary>
    /// Levels, gear, hit point rates, ServerId and obstacle logs don't count: summaries that differ
    /// only there are equal. A new field has to be added here to matter.
    /// </summary>
    private bool AlmostEquals(HeroSummary? other) => other is not null && BattleEntityId == other.BattleEntityId && HeroId == other.HeroId
        && DeadFrame == other.DeadFrame && CrowdControlCount == other.CrowdControlCount && CrowdControlDuration == other.CrowdControlDuration
        && EnumerableService.AreEqual(KillLog, other.KillLog) && EnumerableService.AreEqual(SkillCount, other.SkillCount)
        && EnumerableService.AreEqual(GivenNumericLogs, other.GivenNumericLogs) && EnumerableService.AreEqual(TakenNumericLogs, other.TakenNumericLogs);

    public override bool Equals(object? other) => Equals(other as HeroSummary);

    /// <summary>
    /// Built from a field that equality compares. Changing BattleEntityId while the summary is a
    /// key in a hash table makes it unfindable.
    /// </summary>
    public override int GetHashCode() => BattleEntityId.UniqueId;

    public static bool operator ==(HeroSummary? a, HeroSummary? b) => a is null ? b is null : a.Equals(b);

    public static bool operator !=(HeroSummary? a, HeroSummary? b) => !(a == b);

    /// Leaves the course of the hit points out.
    private sealed class AlmostEqualityComparer : IEqualityComparer<HeroSummary>
    {
        /// <summary>
        /// Stricter than Equals in one respect: both must have the same runtime type.
        /// </summary>
        public bool Equals(HeroSummary? a, HeroSummary? b) => ReferenceEquals(a, b)
            || (a is not null && b is not null && a.GetType() == b.GetType() && a.AlmostEquals(b));

        public int GetHashCode(HeroSummary summary) => summary.GetHashCode() ^ (summary.BattleEntityId.InstanceId * 397);
    }
}

/// <summary>
/// Adding a second summary with the same id throws. The key is taken when the item is added, so
/// BattleEntityId must not change while the summary is in here.
/// </summary>
public class HeroSummaryCollection(IEqualityComparer<EntityId> comparer) : KeyedCollection<EntityId, HeroSummary>(comparer)
{
    public HeroSummaryCollection() : this(new EntityIdComparer())
    {
    }

    protected override EntityId GetKeyForItem(HeroSummary item) => (item ?? throw new ArgumentNullException(nameof(item))).BattleEntityId;
}
