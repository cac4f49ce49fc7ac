/*
 * Answers what spawned entities ask of their spawner from three tables keyed by logic name, which
 * a subclass has to fill before it spawns anything. A name missing there gives null, negative
 * infinity or the fallback direction instead of an exception. Entities with the same logic name
 * share one entry.
 */
namespace Zorv.Battles;

/// <summary>Keeps for each of its entities, by logic name, what it aims at, where it appears and which way it faces.</summary>
public abstract class PlanningSpawner(EntityId id, BattleEntity invoker, int skillId, SkillSlot skillSlot, int duration, int extraCostUsed,
    BattleEntity? skillCommandSelectedTarget, Vec2 skillCommandSelectedPosition)
    : SpawningEntity(id, invoker, skillId, skillSlot, duration, extraCostUsed, skillCommandSelectedTarget, skillCommandSelectedPosition)
{
    protected readonly OrderedDictionary<string, List<BattleEntity>> skillEntityTargetTable = [];
    protected readonly Dictionary<string, Vec2> skillEntityPositionTable = [];
    protected readonly Dictionary<string, Vec2> skillEntityDirectionTable = [];

    public override List<BattleEntity>? FindTargets(SkillEntityValue value) =>
        skillEntityTargetTable.TryGetValue(value.LogicName, out var targets) ? targets : null;

    public override BattleEntity? FindTarget(SkillEntityValue value) => FindTargets(value) is { Count: > 0 } targets ? targets[0] : null;

    public override Vec2 FindSpawnPosition(Battle battle, SkillEntityValue value) =>
        skillEntityPositionTable.GetValueOrDefault(value.LogicName, Vec2.NegativeInfinity);

    public override Vec2 FindSpawnDirection(Battle battle, SkillEntityValue value) =>
        skillEntityDirectionTable.GetValueOrDefault(value.LogicName, FallbackDirection);

    /// <summary>
    /// Gives the entry's list emptied, for the subclass to refill. An existing list is cleared and
    /// kept, so whoever holds it from FindTargets sees the change too.
    /// </summary>
    protected List<BattleEntity> ResetTargets(SkillEntityValue value)
    {
        if (skillEntityTargetTable.TryGetValue(value.LogicName, out var targets))
            targets.Clear();
        else
            skillEntityTargetTable[value.LogicName] = targets = [];
        return targets;
    }
}
