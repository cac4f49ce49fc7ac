/*
 * Keeps what one side of a battle did: its units in three collections and the history of its
 * skill-card cost. BattleSummary creates a GroupSummary for each side, adds unit summaries as
 * units appear and sends cost changes to SkillCostSummary. The derived properties compute their
 * answer from the collections at each call, so during a battle they follow its current state. They
 * are kept out of the JSON.
 */
using System.Collections.ObjectModel;
using Newtonsoft.Json;

namespace Zorv.Battles;

/// <summary>One side of a battle's record.</summary>
public sealed class GroupSummary : IEquatable<GroupSummary>
{
    public GroupSummary() : this(0)
    {
    }

    public GroupSummary(long teamId) => TeamId = teamId;

    public long TeamId { get; set; }

    /// <summary>Only a player's side has a leader, supporters and automatic skills.</summary>
    public EntityId LeaderEntityId { get; set; }

    [OmitEmpty]
    public HeroSummaryCollection Heroes { get; } = [];

    [OmitEmpty]
    public HeroSummaryCollection Supporters { get; } = [];

    [OmitEmpty]
    public HeroSummaryCollection TSSs { get; } = [];

    public bool UseAutoSkill { get; set; }

    public int TssUseCount { get; set; }

    public SkillCostSummary SkillCostSummary { get; set; } = new();

    /// <summary>
    /// Looks among the heroes first, then the supporters; 0 when the leader is in neither, as on a
    /// side without one.
    /// </summary>
    [JsonIgnore]
    public long LeaderCharacterId =>
        Heroes.TryGetValue(LeaderEntityId, out var hero) || Supporters.TryGetValue(LeaderEntityId, out hero) ? hero.HeroId : 0;

    /// <summary>
    /// DeadFrame is negative until a kill is recorded for the unit, so a death in frame 0 counts as
    /// dead.
    /// </summary>
    [JsonIgnore]
    public int AliveCount => Heroes.Count(hero => hero.DeadFrame < 0);

    /// <summary>
    /// The check for an empty collection is needed because Max and Min throw on an empty sequence
    /// of int.
    /// </summary>
    [JsonIgnore]
    public int StrikerMaxLevel => Heroes.Count == 0 ? 0 : Heroes.Max(hero => hero.Level);

    [JsonIgnore]
    public int StrikerMinLevel => Heroes.Count == 0 ? 0 : Heroes.Min(hero => hero.Level);

    [JsonIgnore]
    public int SupporterMaxLevel => Supporters.Count == 0 ? 0 : Supporters.Max(hero => hero.Level);

    [JsonIgnore]
    public int SupporterMinLevel => Supporters.Count == 0 ? 0 : Supporters.Min(hero => hero.Level);

    /// <summary>
    /// With no heroes StrikerMaxLevel is 0 and the supporters decide: 0 and 35 give 35.
    /// </summary>
    [JsonIgnore]
    public int MaxCharacterLevel => Supporters.Count == 0 ? StrikerMaxLevel : Math.Max(StrikerMaxLevel, SupporterMaxLevel);

    /// <summary>0 for a side of supporters alone.</summary>
    [JsonIgnore]
    public int MinCharacterLevel => Supporters.Count == 0 ? StrikerMinLevel : Math.Min(StrikerMinLevel, SupporterMinLevel);

    /// <summary>Support units don't count.</summary>
    [JsonIgnore]
    public long TotalDamageGivenApplied => Heroes.Concat(Supporters).Sum(hero => hero.TotalDamageGivenToAll(true));

    /// <summary>
    /// Finds the best single unit, TSSs included, by its summed damage to this kind of target.
    /// DefaultIfEmpty makes the answer 0 for a side without units, where Max would throw.
    /// </summary>
    public long GetHighestDamageGiven(BattleEntityType kind, bool applied) =>
        GetAllCharacterSummary().Select(hero => hero.SumAllDamageGiven(kind, applied)).DefaultIfEmpty().Max();

    /// <summary>
    /// A new list at each call, so changing it leaves the side's own collections alone.
    /// </summary>
    public List<HeroSummary> GetAllCharacterSummary() => [.. Heroes, .. Supporters, .. TSSs];

    /// <summary>
    /// Covers heroes only. The keys are the units' unique ids, and ToDictionary throws if two
    /// heroes share one. A hero's value may be null.
    /// </summary>
    public Dictionary<long, Dictionary<int, string>?> GetFullSnapshot() =>
        Heroes.ToDictionary(hero => (long)hero.BattleEntityId.UniqueId, hero => hero.FullSnapshot);

    /// <summary>
    /// Compares the team and its units; leader, automatic skills, TSS count and cost history are
    /// left out.
    /// </summary>
    public bool Equals(GroupSummary? other) => ReferenceEquals(this, other) || other is not null && TeamId == other.TeamId
        && EnumerableService.AreEqual(Heroes, other.Heroes)
        && EnumerableService.AreEqual(Supporters, other.Supporters)
        && EnumerableService.AreEqual(TSSs, other.TSSs);

    public override bool Equals(object? obj) => Equals(obj as GroupSummary);

    /// <summary>
    /// Keeps the low 32 bits of the id without an overflow error: 4294967297 gives 1. Equal sides
    /// have equal team ids, so this agrees with Equals.
    /// </summary>
    public override int GetHashCode() => unchecked((int)TeamId);
}

/// <summary>The history of a side's skill-card cost. Its lists are written even when empty.</summary>
public sealed class SkillCostSummary
{
    public float InitialCost { get; set; }

    public CostRegenSnapshotCollection CostPerFrameSnapshots { get; } = [];

    public List<SkillCostAddSnapshot> CostAddSnapshots { get; } = [];

    public List<SkillCostUseSnapshot> CostUseSnapshots { get; } = [];

    public void SetInitialSkillCost(float cost) => InitialCost = cost;

    /// <summary>
    /// Every call adds an entry, even several in the same frame; only changes of the regeneration
    /// are filtered.
    /// </summary>
    public void WriteIfCostAdded(long frame, float added) =>
        CostAddSnapshots.Add(new SkillCostAddSnapshot { Frame = frame, Added = added });

    public void WriteIfCostUsed(long frame, long characterId, float used, string groupId, int skillLevel) =>
        CostUseSnapshots.Add(new SkillCostUseSnapshot { Frame = frame, Used = used, CharId = characterId, Level = skillLevel });

    public void WriteIfCostPerFrameChanged(long frame, float regen) => CostPerFrameSnapshots.WriteIfChanged(frame, regen);
}

public struct SkillCostRegenSnapshot
{
    public long Frame { get; set; }

    /// <summary>Regained per frame from this frame on.</summary>
    public float Regen { get; set; }
}

public struct SkillCostAddSnapshot
{
    public long Frame { get; set; }
    public float Added { get; set; }
}

public struct SkillCostUseSnapshot
{
    public long Frame { get; set; }
    public float Used { get; set; }
    public long CharId { get; set; }
    public int Level { get; set; }
}

/// <summary>
/// The history of the cost regained per frame, keyed by frame, with entries only where the value
/// changed.
/// </summary>
public sealed class CostRegenSnapshotCollection : KeyedCollection<long, SkillCostRegenSnapshot>
{
    /// <summary>
    /// Starts with a Regen of 0, so a first value of 0 is not written.
    /// </summary>
    private SkillCostRegenSnapshot lastWritten;

    /// <summary>The first change in a frame stands.</summary>
    public void WriteIfChanged(long frame, float regen)
    {
        // A skipped value does not become lastWritten. With 0.5 and then 0.7 in frame 10, only 0.5
        // is kept; 0.7 reported again in frame 11 still differs from it and is written. The
        // Contains check also keeps Add from throwing on a repeated frame.
        if (regen == lastWritten.Regen || Contains(frame))
            return;
        lastWritten = new SkillCostRegenSnapshot { Frame = frame, Regen = regen };
        Add(lastWritten);
    }

    protected override long GetKeyForItem(SkillCostRegenSnapshot item) => item.Frame;
}
