/*
 * Walks a list of timed entries once a frame and spawns those that are due and whose condition
 * holds. For each due entry Update first lets the base class decide its aim, then tests the
 * condition, sets the facing and calls the factory with itself as the spawner. The spawn rule says
 * whether the rest of the frame, or of the whole timeline, is dropped after a success. It ends
 * when Elapsed reaches the duration, or early when the invoker's action is interrupted and the
 * data ask for that.
 */
using System.Globalization;

namespace Zorv.Battles;

/// <summary>Spawns the entities of a timeline, each in its frame and under its condition.</summary>
public sealed class SkillEntityTimelineSpawner : AimingSpawner
{
    public enum ComparisonOperator
    {
        /// <summary>The skill is missing.</summary>
        None,
        Equal,
        NotEqual,
        Less,
        LessOrEqual,
        Greater,
        GreaterOrEqual,
    }

    private readonly IEntitySpawnable? spawnable;
    private readonly int entitySkillRange;

    public SkillEntityTimelineSpawner(EntityId id, BattleEntity invoker, int skillId, SkillSlot skillSlot, int extraCostUsed,
        SkillEntitySpawnerValue value, IEntitySpawnable? spawnable, long range, BattleEntity? skillCommandSelectedTarget,
        Vec2 skillCommandSelectedPosition)
        : base(id, invoker, skillId, skillSlot, value.Duration, extraCostUsed, value, value.EntityTimeline.Select(entry => entry.Entity),
            range, skillCommandSelectedTarget, skillCommandSelectedPosition)
    {
        SpawnerValue = value;
        this.spawnable = spawnable;
        // Without a limit it becomes -1 here, and the entities are tuned to that.
        entitySkillRange = unchecked((int)range);
        if (value.RemoveEntityIfSkillCancel && invoker is Character character)
        {
            // The character may outlive the spawner, and its event would keep the spawner
            // reachable and call it after its end. So the end of the spawner removes both
            // handlers.
            character.ActionInterrupted += Executer_ActionInterrupted;
            Expired += StopFollowing;
        }
    }

    public SkillEntitySpawnerValue SpawnerValue { get; }

    public EntitySpawnRule EntitySpawnRule => SpawnerValue.SpawnRule;

    public List<(int Frame, SkillEntitySpawnerValue.SpawnCondition Condition, SkillEntityValue Entity)> EntityTimeline =>
        SpawnerValue.EntityTimeline;

    public override Vec2 GetInitialTargetPosition() => Position;

    /// <summary>
    /// Reads SpawnerValue and the outer spawner, which are set after the base constructor, so it
    /// gives a proper answer only once construction is done.
    /// </summary>
    protected override IReadOnlyList<BattleEntity>? FindInitialTargets() =>
        SpawnerValue.OverrideSkillStartTimingWithSpawnerSpawn || spawnable is null ? base.FindInitialTargets()
        : spawnable.FindTargets(SpawnerValue);

    private void Executer_ActionInterrupted(object? sender, ActionChangedEventArgs e) => InterruptEntityTimelineSpawner();

    public void InterruptEntityTimelineSpawner()
    {
        // Elapsed is moved to the end before the event, so that listeners already see an expired
        // spawner and a later Update does nothing.
        Expire();
        OnExpired();
    }

    private void StopFollowing(object? sender, EventArgs e)
    {
        ((Character)Executer).ActionInterrupted -= Executer_ActionInterrupted;
        Expired -= StopFollowing;
    }

    public override void Update(Battle battle)
    {
        ArgumentNullException.ThrowIfNull(battle);
        if (IsExpired)
            return;
        // Kept aside because Expire changes Elapsed inside the loop, while the factory needs the
        // frame in which the entry was due.
        var frame = Elapsed;
        for (var i = 0; i < EntityTimeline.Count; i++)
        {
            var (due, condition, value) = EntityTimeline[i];
            if (due != frame)
                continue;
            // Comes before the condition, so it also runs for entries that are then refused.
            DecideAtSpawn(battle, value);
            if (!CheckSpawnCondition(condition, battle))
                continue;
            FaceAtSpawn(battle, value);
            SkillEntityFactory.SpawnSkillEntity(value, battle, SkillId, this, SkillSlot, SpawnerValue.SkillLevel, entitySkillRange, frame,
                Executer, this);
            // SpawnOnlyOne ends the whole timeline with the first success. SpawnAll goes on
            // through the frame, and any other rule takes one entry a frame and continues in later
            // frames. A refused entry doesn't count, so the next one due gets its chance.
            if (EntitySpawnRule == EntitySpawnRule.SpawnOnlyOne)
                Expire();
            if (EntitySpawnRule != EntitySpawnRule.SpawnAll)
                break;
        }
        // After Expire with a duration of int.MaxValue this wraps to a negative number, which
        // IsExpired also takes as the end.
        Elapsed = unchecked(Elapsed + 1);
        if (IsExpired)
            OnExpired();
    }

    private bool CheckSpawnCondition(SkillEntitySpawnerValue.SpawnCondition condition, Battle battle)
    {
        var subject = Executer;
        if (condition.ConditionCheckTarget == EntitySpawnConditionCheckTarget.Target)
        {
            // Without a target the entry is refused, even if its condition is None.
            if (PrimaryTargets is not { Count: > 0 } targets)
                return false;
            subject = targets[0];
        }
        // A missing parameter becomes empty text, which reads as the number 0 and as a list
        // without armour types. Both hit point limits include the value itself.
        var parameter = condition.ConditionParameter ?? "";
        return condition.Condition switch
        {
            EntitySpawnCondition.None => true,
            EntitySpawnCondition.HPRateUnder => subject.HitPointRate.RawValue <= NumberIn(parameter),
            EntitySpawnCondition.HPRateOver => subject.HitPointRate.RawValue >= NumberIn(parameter),
            EntitySpawnCondition.IncludeLogicEffectTemplateId => subject.HasLogicEffectTemplateId(parameter),
            EntitySpawnCondition.ExcludeLogicEffectTemplateId => !subject.HasLogicEffectTemplateId(parameter),
            EntitySpawnCondition.Rate => battle.PseudoRandom.Next(0, (int)BasisPoint.Multiplier) < NumberIn(parameter),
            EntitySpawnCondition.IncludeArmorType => HasArmorType(parameter, subject.ArmorType),
            EntitySpawnCondition.ExcludeArmorType => !HasArmorType(parameter, subject.ArmorType),
            EntitySpawnCondition.SkillLevel => CheckSkillLevel(parameter.Split(','), subject),
            _ => false,
        };
    }

    private static int NumberIn(string text) =>
        int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out var number) ? number : 0;

    private static bool HasArmorType(string list, ArmorType armorType)
    {
        // Names that can't be read are skipped, so a list of nothing else fails the include
        // condition and passes the exclude one.
        foreach (var part in list.Split(','))
            if (Enum.TryParse<ArmorType>(part, out var listed) && listed == armorType)
                return true;
        return false;
    }

    /// <summary>Slot, operator, level.</summary>
    private static bool CheckSkillLevel(string[] parts, BattleEntity subject)
    {
        // An unreadable operator falls back to None, the zero value, and then asks whether the
        // skill is missing. A missing or unreadable level counts as 0.
        Enum.TryParse<SkillSlot>(parts[0], out var slot);
        Enum.TryParse<ComparisonOperator>(parts.ElementAtOrDefault(1), out var comparison);
        var parameter = NumberIn(parts.ElementAtOrDefault(2) ?? "");
        // A missing skill ranks below all real levels. With Less and 3, level 2 passes and so does
        // a missing skill; with GreaterOrEqual and 3, both fail.
        var level = FindSkillLevel(subject, slot) ?? int.MinValue;
        return comparison switch
        {
            ComparisonOperator.None => level == int.MinValue,
            ComparisonOperator.Equal => level == parameter,
            ComparisonOperator.NotEqual => level != parameter,
            ComparisonOperator.Less => level < parameter,
            ComparisonOperator.LessOrEqual => level <= parameter,
            ComparisonOperator.Greater => level > parameter,
            ComparisonOperator.GreaterOrEqual => level >= parameter,
            _ => false,
        };
    }

    /// <summary>
    /// Active skills are searched first, and passive ones only if the slot yields nothing there.
    /// Entities of other kinds have no level and count as missing the skill.
    /// </summary>
    private static int? FindSkillLevel(BattleEntity subject, SkillSlot slot) => subject switch
    {
        Character character => character.SkillProcessor.FindSkillPack(slot, false)?.Level
            ?? character.PassiveSkillProcessor.Find(slot)?.Level,
        SkillActor actor => actor.SkillProcessor.FindSkillPack(slot, false)?.Level
            ?? (actor as SupportActor)?.PassiveSkillProcessor.Find(slot)?.Level,
        _ => null,
    };
}
