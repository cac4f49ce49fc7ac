/*
 * Keeps the accounts of a raid: what each member gave to each boss, what one battle did to the
 * bosses, and which debuffs members share. RaidCollection adds Upsert to KeyedCollection, and the
 * collections derived from it supply the key and their own sums or lookups. Damage given through
 * RaidMemberCollection finds the member by account id, and the member then upserts a RaidDamage
 * for the boss index. RaidDamage entries are replaced whole, while a RaidMemberDescription is
 * changed in place and so is shared by whoever holds it.
 */
using System.Collections.ObjectModel;
using Newtonsoft.Json;

namespace Zorv.Battles;

/// <summary>Damage and groggy points given to one boss.</summary>
public readonly struct RaidDamage(int index, long givenDamage, long givenGroggyPoint) : IEquatable<RaidDamage>
{
    public static readonly RaidDamage Invalid = new(-1, 0, 0);

    public int Index { get; } = index;
    public long GivenDamage { get; } = givenDamage;
    public long GivenGroggyPoint { get; } = givenGroggyPoint;

    public static bool operator ==(RaidDamage a, RaidDamage b) => a.Equals(b);

    public static bool operator !=(RaidDamage a, RaidDamage b) => !a.Equals(b);

    public bool Equals(RaidDamage other) =>
        Index == other.Index && GivenDamage == other.GivenDamage && GivenGroggyPoint == other.GivenGroggyPoint;

    public override bool Equals(object? other) => other is RaidDamage damage && Equals(damage);

    public override int GetHashCode() => Index;
}

/// <summary>In the order in which entries came; one that changes moves to the end.</summary>
public abstract class RaidCollection<TKey, TItem> : KeyedCollection<TKey, TItem> where TKey : notnull
{
    /// <summary>
    /// Keeps the first item of each key and skips later ones, on which a plain Add would throw
    /// ArgumentException.
    /// </summary>
    protected void AddFirstOfEach(IEnumerable<TItem> items)
    {
        foreach (var item in items)
            if (!Contains(GetKeyForItem(item)))
                Add(item);
    }

    /// <summary>False when an equal entry is there already.</summary>
    public bool Upsert(TItem item)
    {
        if (TryGetValue(GetKeyForItem(item), out var old))
        {
            // Equality is the item's own, so what its Equals leaves out can't bring about a
            // replacement: a member that differs in name alone is dropped and the old one stays.
            if (Equals(old, item))
                return false;
            // Add throws on a key that is present, so the old entry goes first. Either step breaks
            // off a foreach running over this collection.
            Remove(GetKeyForItem(item));
        }
        Add(item);
        return true;
    }
}

public class RaidDamageCollection : RaidCollection<int, RaidDamage>
{
    public RaidDamageCollection()
    {
    }

    public RaidDamageCollection(IEnumerable<RaidDamage> damages) => AddFirstOfEach(damages);

    protected override int GetKeyForItem(RaidDamage item) => item.Index;

    public int MaxIndex => this.Aggregate(0, (max, damage) => Math.Max(max, damage.Index));
    public long TotalDamage => this.Sum(damage => damage.GivenDamage);
    public long TotalGroggyPoint => this.Sum(damage => damage.GivenGroggyPoint);
    /// <summary>
    /// The highest index counts as current, whatever the order of entries: with 500 at index 0 and
    /// 70 at index 2 this is 70, while TotalDamage is 570. An empty collection gives 0.
    /// </summary>
    public long CurrentDamage => TryGet(MaxIndex, out var damage) ? damage.GivenDamage : 0;
    public long CurrentGroggyPoint => TryGet(MaxIndex, out var damage) ? damage.GivenGroggyPoint : 0;

    public bool TryGet(int index, out RaidDamage damage)
    {
        if (TryGetValue(index, out damage))
            return true;
        // After a miss TryGetValue leaves the default, whose Index of 0 would pass for a real
        // entry.
        damage = RaidDamage.Invalid;
        return false;
    }
}

public class RaidMemberDescription : IEquatable<RaidMemberDescription>
{
    public RaidMemberDescription() : this(0)
    {
    }

    public RaidMemberDescription(long accountId) : this(accountId, 0, "")
    {
    }

    public RaidMemberDescription(long accountId, long characterId, string name)
    {
        AccountId = accountId;
        CharacterId = characterId;
        AccountName = name;
    }

    public RaidMemberDescription(long accountId, long characterId, string name, long damage) : this(accountId, characterId, name) =>
        AddDamage(0, damage);

    /// <summary>
    /// The key in RaidMemberCollection, which doesn't notice a change, so it must stay as it is
    /// while the member is in one.
    /// </summary>
    public long AccountId { get; set; }
    public string? AccountName { get; set; }
    public long CharacterId { get; set; }
    [OmitEmpty] public RaidDamageCollection? DamageCollection { get; set; } = [];

    [JsonIgnore] public long DamageGiven => DamageCollection?.TotalDamage ?? 0;
    [JsonIgnore] public long GroggyGiven => DamageCollection?.TotalGroggyPoint ?? 0;

    public long GetDamage(int index) => Entry(index).GivenDamage;

    public long GetGroggy(int index) => Entry(index).GivenGroggyPoint;

    /// <summary>
    /// Reads both amounts and writes them back as a new entry, because a RaidDamage can't be
    /// changed: (2, 100, 5) with 50 more damage becomes (2, 150, 5). A first hit on an index starts
    /// from zeros.
    /// </summary>
    public void AddDamage(int index, long damage) => Set(index, GetDamage(index) + damage, GetGroggy(index));

    public void AddGroggyPoint(int index, long points) => Set(index, GetDamage(index), GetGroggy(index) + points);

    public void SetDamage(int index, long damage) => Set(index, damage, GetGroggy(index));

    public void SetGroggyPoint(int index, long points) => Set(index, GetDamage(index), points);

    /// <summary>
    /// A missing entry counts as zeros, so that callers can add to it. Its Index isn't the one
    /// asked for; callers take only the amounts.
    /// </summary>
    private RaidDamage Entry(int index) => DamageCollection != null && DamageCollection.TryGet(index, out var damage) ? damage : default;

    /// <summary>
    /// With DamageCollection null nothing is stored.
    /// </summary>
    private void Set(int index, long damage, long points) => DamageCollection?.Upsert(new RaidDamage(index, damage, points));

    /// <summary>
    /// The new collection holds copies of the struct entries, so damage added to the clone doesn't
    /// reach this member. A null collection becomes an empty one.
    /// </summary>
    public RaidMemberDescription Clone() => new(AccountId, CharacterId, AccountName!) { DamageCollection = new(DamageCollection ?? []) };

    public static RaidMemberDescription Clone(RaidMemberDescription description) => description.Clone();

    /// <summary>The name doesn't count.</summary>
    public bool Equals(RaidMemberDescription? other) => ReferenceEquals(this, other) || (other is not null && AccountId == other.AccountId
        && CharacterId == other.CharacterId && EnumerableService.AreEqual(DamageCollection, other.DamageCollection));

    public override bool Equals(object? other) => Equals(other as RaidMemberDescription);

    public override int GetHashCode() => (int)AccountId;

    public static bool operator ==(RaidMemberDescription? a, RaidMemberDescription? b) => a is null ? b is null : a.Equals(b);

    public static bool operator !=(RaidMemberDescription? a, RaidMemberDescription? b) => !(a == b);
}

public class RaidMemberCollection : RaidCollection<long, RaidMemberDescription>
{
    public RaidMemberCollection()
    {
    }

    public RaidMemberCollection(RaidMemberDescription member) => Add(member);

    /// <summary>
    /// Of two differing members with the same account the later stays, whereas RaidDamageCollection
    /// keeps the first of each key.
    /// </summary>
    public RaidMemberCollection(IEnumerable<RaidMemberDescription>? members) => UpsertAll(members);

    protected override long GetKeyForItem(RaidMemberDescription item) => item.AccountId;

    public long TotalDamage => this.Sum(member => member.DamageGiven);

    /// <summary>
    /// An index comes up once for each member who has an entry for it, so a RaidDamageCollection
    /// built from this would keep just the first member's share.
    /// </summary>
    public IEnumerable<RaidDamage> RaidDamages => this.SelectMany(member => member.DamageCollection ?? []);

    public long GetTotalDamage(int index) => this.Sum(member => member.GetDamage(index));

    public long GetTotalGroggy(int index) => this.Sum(member => member.GetGroggy(index));

    public long GetDamage(long accountId) => TryGetValue(accountId, out var member) ? member.DamageGiven : 0;

    public long GetDamage(long accountId, int index) => TryGetValue(accountId, out var member) ? member.GetDamage(index) : 0;

    public bool AddDamage(long accountId, int index, long damage) => Change(accountId, member => member.AddDamage(index, damage));

    public bool AddGroggy(long accountId, int index, long points) => Change(accountId, member => member.AddGroggyPoint(index, points));

    public bool SetDamage(long accountId, int index, long damage) => Change(accountId, member => member.SetDamage(index, damage));

    /// <summary>
    /// Changes the member object itself, so its place in this collection stays. False means an
    /// unknown account; no member is made for it.
    /// </summary>
    private bool Change(long accountId, Action<RaidMemberDescription> change)
    {
        if (!TryGetValue(accountId, out var member))
            return false;
        change(member);
        return true;
    }

    public void Update(long accountId, int index, long damage, long points)
    {
        if (AddDamage(accountId, index, damage))
            AddGroggy(accountId, index, points);
    }

    public bool UpsertAll(IEnumerable<RaidMemberDescription>? members)
    {
        if (members.IsNullOrEmpty())
            return false;
        foreach (var member in members)
            Upsert(member);
        // True says that there were members to take in, even if each equalled the one already
        // here.
        return true;
    }

    /// <summary>From 1; 0 for an account that is no member.</summary>
    public int GetRank(long accountId) =>
        Ranked().TakeWhile(member => member.AccountId != accountId).Count() is var better && better < Count ? better + 1 : 0;

    public List<RaidMemberDescription> TakeGreatestDamage(int count) => [.. Ranked().Take(Math.Clamp(count, 0, Count))];

    /// <summary>The given member takes the last place when it is not among them.</summary>
    public List<RaidMemberDescription> TakeGreatestDamage(int count, long mustIncludeKey)
    {
        var greatest = TakeGreatestDamage(count);
        // Contains goes by Equals, which compares the account id, and ids are unique here. With A
        // 300, B 200, C 100, a count of 2 and C as the key, the result is A, C. With a count of 0
        // the list stays empty.
        if (greatest.Count > 0 && TryGetValue(mustIncludeKey, out var member) && !greatest.Contains(member))
            greatest[^1] = member;
        return greatest;
    }

    /// <summary>
    /// The sort is stable, so members with equal damage keep the collection's order and GetRank
    /// gives them different ranks. With 300, 200 and 100 the second has one member before it and
    /// gets rank 2; an unknown account passes all three, which isn't below Count, and gets 0.
    /// </summary>
    private IEnumerable<RaidMemberDescription> Ranked() => this.OrderByDescending(member => member.DamageGiven);
}

/// <summary>What one battle did to one boss.</summary>
public struct RaidBossResult(int index, long givenDamage, long givenGroggyPoint, long aiPhase) : IEquatable<RaidBossResult>
{
    public static readonly RaidBossResult Invalid = new(-1, 0, 0, 0);

    public RaidDamage RaidDamage { get; set; } = new(index, givenDamage, givenGroggyPoint);
    public long EndHpRateRawValue { get; set; }
    public long GroggyRateRawValue { get; set; }
    public int GroggyCount { get; set; }
    public List<long>? SubPartsHPs { get; set; }
    public long AIPhase { get; set; } = aiPhase;

    [JsonIgnore] public readonly int Index => RaidDamage.Index;
    [JsonIgnore] public readonly long GivenDamage => RaidDamage.GivenDamage;
    [JsonIgnore] public readonly long GivenGroggyPoint => RaidDamage.GivenGroggyPoint;

    /// <summary>
    /// SubPartsHPs and AIPhase don't count, so Upsert keeps the old result when just these differ.
    /// </summary>
    public readonly bool Equals(RaidBossResult other) => RaidDamage == other.RaidDamage && EndHpRateRawValue == other.EndHpRateRawValue
        && GroggyRateRawValue == other.GroggyRateRawValue && GroggyCount == other.GroggyCount;

    public override readonly bool Equals(object? other) => other is RaidBossResult result && Equals(result);

    public override readonly int GetHashCode() => Index;
}

public class RaidBossResultCollection : RaidCollection<int, RaidBossResult>
{
    public RaidBossResultCollection()
    {
    }

    public RaidBossResultCollection(IEnumerable<RaidBossResult> results) => AddFirstOfEach(results);

    protected override int GetKeyForItem(RaidBossResult item) => item.Index;

    public int LastIndex => this.Aggregate(0, (max, result) => Math.Max(max, result.Index));
    public long TotalDamage => this.Sum(result => result.GivenDamage);
    public long TotalGroggyPoint => this.Sum(result => result.GivenGroggyPoint);
    /// <summary>
    /// Widened to long before summing, since a Sum of ints throws OverflowException beyond the int
    /// range.
    /// </summary>
    public long TotalGroggyCount => this.Sum(result => (long)result.GroggyCount);
    public long CurrentDamage => TryGet(LastIndex, out var result) ? result.GivenDamage : 0;
    public long CurrentGroggyPoint => TryGet(LastIndex, out var result) ? result.GivenGroggyPoint : 0;

    public bool TryGet(int index, out RaidBossResult result)
    {
        if (TryGetValue(index, out result))
            return true;
        result = RaidBossResult.Invalid;
        return false;
    }

    public IEnumerable<RaidDamage> ToRaidDamageEnumerable() => this.Select(result => result.RaidDamage).ToArray();
}

/// <summary>A debuff that a raid member keeps on the boss, shared with the other members.</summary>
public readonly struct DebuffDescription : IEquatable<DebuffDescription>
{
    /// <summary>
    /// The properties have no setters, so Json.NET fills them through this constructor, matching
    /// parameters to properties by name; renaming one without the other loses its value.
    /// </summary>
    [JsonConstructor]
    public DebuffDescription(long accountId, string? logicEffectTemplateId, string? logicEffectGroupId, int logicEffectLevel,
        int durationFrame, SkillSlot skillSlot, int issuedTimestamp)
    {
        AccountId = accountId;
        // The template id is the key in RaidDebuffCollection, and a KeyedCollection throws on a
        // null key.
        LogicEffectTemplateId = logicEffectTemplateId ?? "";
        LogicEffectGroupId = logicEffectGroupId ?? "";
        LogicEffectLevel = logicEffectLevel;
        DurationFrame = durationFrame;
        SkillSlot = skillSlot;
        IssuedTimestamp = issuedTimestamp;
    }

    public DebuffDescription(DebuffDescription description, int timestamp)
        : this(description.AccountId, description.LogicEffectTemplateId, description.LogicEffectGroupId, description.LogicEffectLevel,
            description.DurationFrame, description.SkillSlot, timestamp)
    {
    }

    public long AccountId { get; }
    public string LogicEffectTemplateId { get; }
    public string LogicEffectGroupId { get; }
    public int LogicEffectLevel { get; }
    public int DurationFrame { get; }
    [JsonConverter(typeof(Newtonsoft.Json.Converters.StringEnumConverter))] public SkillSlot SkillSlot { get; }
    /// <summary>In whole seconds; -1 until it is stamped.</summary>
    public int IssuedTimestamp { get; }

    /// <summary>
    /// The timestamps are in seconds and the duration in frames, hence the division. If
    /// LogicFramePerSecond were 30, 90 frames issued at 100 would hold at 102 and be over at 103.
    /// </summary>
    public bool IsValid(int currentTimestamp) => currentTimestamp < IssuedTimestamp + DurationFrame / LogicGameTime.LogicFramePerSecond;

    /// <summary>
    /// DurationFrame and SkillSlot don't count, while a new IssuedTimestamp makes a different
    /// debuff, so one stamped again replaces the old one in TryAdd.
    /// </summary>
    public bool Equals(DebuffDescription other) => AccountId == other.AccountId && LogicEffectTemplateId == other.LogicEffectTemplateId
        && LogicEffectGroupId == other.LogicEffectGroupId && LogicEffectLevel == other.LogicEffectLevel
        && IssuedTimestamp == other.IssuedTimestamp;

    public override bool Equals(object? other) => other is DebuffDescription description && Equals(description);

    public override int GetHashCode() =>
        HashFold.Of((int)AccountId, HashFold.Text(LogicEffectTemplateId), HashFold.Text(LogicEffectGroupId), LogicEffectLevel,
            IssuedTimestamp);

    public static bool operator ==(DebuffDescription a, DebuffDescription b) => a.Equals(b);

    public static bool operator !=(DebuffDescription a, DebuffDescription b) => !a.Equals(b);
}

public class RaidDebuffCollection : RaidCollection<string, DebuffDescription>
{
    public RaidDebuffCollection()
    {
    }

    public RaidDebuffCollection(IEnumerable<DebuffDescription> debuffs)
    {
        // Template ids must differ here: Add throws ArgumentException on a second debuff with the
        // same one, where TryAdd would replace.
        foreach (var debuff in debuffs)
            Add(debuff);
    }

    /// <summary>
    /// The account is no part of the key, so the same template from two members shares one entry,
    /// and the later one takes it.
    /// </summary>
    protected override string GetKeyForItem(DebuffDescription item) => item.LogicEffectTemplateId;

    public bool TryAdd(DebuffDescription debuff) => Upsert(debuff);
}
