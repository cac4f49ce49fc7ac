/*
 * Describes one side of a battle: its units in three collections, figures derived from them, and
 * the history of its skill cost. BattleSummary creates a GroupSummary per side, fills the
 * collections and writes cost events into SkillCostSummary as they occur. The derived members are
 * computed anew from the collections on each read and are not serialized.
 */
using System.Collections.ObjectModel;
using Newtonsoft.Json;

namespace Zorv.Battles;

/// One side of a battle record.
public class GroupSummary(long teamId) : IEquatable<GroupSummary>
{
    public GroupSummary() : this(0)
    {
    }

    public long TeamId = teamId;
    public EntityId LeaderEntityId;
    [OmitEmpty] public HeroSummaryCollection Heroes = [];
    [OmitEmpty] public HeroSummaryCollection Supporters = [];
    [OmitEmpty] public HeroSummaryCollection TSSs = [];
    public bool UseAutoSkill;
    public int TssUseCount;
    public SkillCostSummary SkillCostSummary = new();

    /// <summary>
    /// The leader may stand in either collection; an id found in neither gives 0.
    /// </summary>
    [JsonIgnore] public long LeaderCharacterId => Heroes.TryGetValue(LeaderEntityId, out var leader) || Supporters.TryGetValue(LeaderEntityId, out leader)
        ? leader.HeroId : 0;
    [JsonIgnore] public int AliveCount => Heroes.Count(hero => hero.DeadFrame < 0);
    [JsonIgnore] public int StrikerMaxLevel => MaxLevel(Heroes);
    [JsonIgnore] public int StrikerMinLevel => MinLevel(Heroes);
    [JsonIgnore] public int SupporterMaxLevel => MaxLevel(Supporters);
    [JsonIgnore] public int SupporterMinLevel => MinLevel(Supporters);
    /// <summary>
    /// The same guard matters more for the minimum below: with no supporters MinLevel gives 0, so
    /// strikers at 70 and 80 would yield 0 instead of 70.
    /// </summary>
    [JsonIgnore] public int MaxCharacterLevel => Supporters.Count > 0 ? Math.Max(StrikerMaxLevel, SupporterMaxLevel) : StrikerMaxLevel;
    [JsonIgnore] public int MinCharacterLevel => Supporters.Count > 0 ? Math.Min(StrikerMinLevel, SupporterMinLevel) : StrikerMinLevel;

    /// Support units are not counted.
    [JsonIgnore] public long TotalDamageGivenApplied => Heroes.Concat(Supporters).Sum(hero => hero.TotalDamageGivenToAll(true));

    /// <summary>
    /// Max throws on an empty sequence of numbers, so an empty or null collection is answered with
    /// 0 first.
    /// </summary>
    private static int MaxLevel(HeroSummaryCollection? heroes) => heroes.IsNullOrEmpty() ? 0 : heroes.Max(hero => hero.Level);

    private static int MinLevel(HeroSummaryCollection? heroes) => heroes.IsNullOrEmpty() ? 0 : heroes.Min(hero => hero.Level);

    /// <summary>
    /// Includes the TSSs, which TotalDamageGivenApplied leaves out.
    /// </summary>
    public List<HeroSummary> GetAllCharacterSummary() => [.. Heroes, .. Supporters, .. TSSs];

    /// <summary>
    /// Compares the units' damage sums, not single hits. DefaultIfEmpty supplies a 0 so that Max
    /// doesn't throw for a side without units.
    /// </summary>
    public long GetHighestDamageGiven(BattleEntityType kind, bool applied) =>
        GetAllCharacterSummary().Select(hero => hero.SumAllDamageGiven(kind, applied)).DefaultIfEmpty().Max();

    /// <summary>
    /// Covers only Heroes, keyed by unique id; a hero without a snapshot stays in with a null
    /// value.
    /// </summary>
    public Dictionary<long, Dictionary<int, string>?> GetFullSnapshot() =>
        Heroes.Where(hero => hero != null).ToDictionary(hero => (long)hero.BattleEntityId.UniqueId, hero => hero.FullSnapshot);

    public virtual bool Equals(GroupSummary? other) => ReferenceEquals(this, other) || (other is not null && TeamId == other.TeamId
        && EnumerableService.AreEqual(Heroes, other.Heroes) && EnumerableService.AreEqual(Supporters, other.Supporters)
        && EnumerableService.AreEqual(TSSs, other.TSSs));

    public override bool Equals(object? other) => Equals(other as GroupSummary);

    public override int GetHashCode() => (int)TeamId;
}

/// How one side's skill-card cost went.
public class SkillCostSummary
{
    public float InitialCost;
    public CostRegenSnapshotCollection CostPerFrameSnapshots = [];
    public List<SkillCostAddSnapshot> CostAddSnapshots = [];
    public List<SkillCostUseSnapshot> CostUseSnapshots = [];

    public void SetInitialSkillCost(float cost) => InitialCost = cost;

    /// <summary>
    /// Appends on each call, so several additions in one frame stay separate entries.
    /// </summary>
    public void WriteIfCostAdded(long frame, float added) => CostAddSnapshots.Add(new(frame, added));

    public void WriteIfCostUsed(long frame, long characterId, float used, string? groupId, int skillLevel) =>
        CostUseSnapshots.Add(new(frame, used, characterId, skillLevel));

    public void WriteIfCostPerFrameChanged(long frame, float regen) => CostPerFrameSnapshots.WriteIfChanged(frame, regen);
}

public record struct SkillCostRegenSnapshot(long Frame, float Regen);

public record struct SkillCostAddSnapshot(long Frame, float Added);

public record struct SkillCostUseSnapshot(long Frame, float Used, long CharId, int Level);

public class CostRegenSnapshotCollection : KeyedCollection<long, SkillCostRegenSnapshot>
{
    /// <summary>
    /// Starts with a regen of 0, so an opening value of 0 is not recorded as a change.
    /// </summary>
    private SkillCostRegenSnapshot last;

    protected override long GetKeyForItem(SkillCostRegenSnapshot item) => item.Frame;

    /// The first change in a frame stands.
    public void WriteIfChanged(long frame, float regen)
    {
        // Contains keeps Add from throwing on a repeated frame. A dropped value leaves last alone:
        // after 0.5 and 0.7 in frame 10 only 0.5 is kept, and 0.7 reported again in frame 11 is
        // recorded there.
        if (regen != last.Regen && !Contains(frame))
            Add(last = new(frame, regen));
    }
}
