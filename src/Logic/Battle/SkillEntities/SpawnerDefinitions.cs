/*
 * Defines entities that carry other entities: areas on a timeline, entities with conditions,
 * summon groups and weighted projectiles. The value constructors convert the nested definitions
 * with the conversion of the entity around them, so level, index and primary targeting rules are
 * shared. The values only hold what may be spawned; timing, conditions and chances are kept as
 * data and not acted on here. A missing nested definition is dropped, except in the projectile
 * list, where it stands for firing nothing.
 */
namespace Zorv.Battles;

public sealed class AreaSpawnerData : LevelSkillEntityData
{
    public int Duration;
    /// <summary>
    /// Null is read as an empty timeline when converted.
    /// </summary>
    [OmitEmpty] public List<AreaTimelineData>? EntityTimeline;

    internal override SkillEntityValue Convert(in EntityConversion conversion) => new AreaSpawnerValue(this, conversion);
}

public sealed class AreaSpawnerValue : SkillEntityValue
{
    public AreaSpawnerValue(AreaSpawnerData data, in EntityConversion conversion) : base(data, conversion)
    {
        Duration = data.Duration;
        // Entries without an area, or whose definition converts to something else, are left out.
        // The value's timeline can therefore be shorter than the definition's, and positions in
        // the two need not match.
        foreach (var entry in data.EntityTimeline ?? [])
            if (Nested<AreaEntityValue>(entry.AreaData, conversion) is AreaEntityValue area)
                EntityTimeline.Add((entry.Frame, entry.SpawnCheckLogicEffetTemplateId, area));
    }

    public int Duration { get; }
    public List<(int Frame, string? SpawnCheckLogicEffectTemplateId, AreaEntityValue Area)> EntityTimeline { get; } = [];

    /// <summary>
    /// Passes the rate on to the areas; without this, only the spawner itself would carry it and
    /// the hits of its areas would keep full damage.
    /// </summary>
    public override void SetDamageDistributeRate(long rate)
    {
        base.SetDamageDistributeRate(rate);
        foreach (var entry in EntityTimeline)
            entry.Area.SetDamageDistributeRate(rate);
    }
}

public enum EntitySpawnRule
{
    /// <summary>
    /// Being the first member, with value 0, this is the rule of a definition that does not name
    /// one.
    /// </summary>
    SpawnAll,
    SpawnOnlyOne,
    SpawnOnlyOnePerFrame,
}

public sealed class SkillEntitySpawnerData : LevelSkillEntityData
{
    public int Duration;
    public EntitySpawnRule SpawnRule;
    public bool RemoveEntityIfSkillCancel;
    public bool OverrideSkillStartTimingWithSpawnerSpawn;
    [OmitEmpty] public List<SkillEntitySpawnerTimelineData>? EntityTimeline;

    internal override SkillEntityValue Convert(in EntityConversion conversion) => new SkillEntitySpawnerValue(this, conversion);
}

public sealed class SkillEntitySpawnerValue : SkillEntityValue
{
    /// <summary>
    /// What an entry demands before its entity may spawn. It is copied as written, and nothing in
    /// the constructor tests it.
    /// </summary>
    public sealed record SpawnCondition(EntitySpawnCondition Condition, string? ConditionParameter,
        EntitySpawnConditionCheckTarget ConditionCheckTarget);

    public SkillEntitySpawnerValue(SkillEntitySpawnerData data, in EntityConversion conversion) : base(data, conversion)
    {
        // The base value does not keep the level, so it is stored here for code that works with
        // the spawner later.
        SkillLevel = conversion.Level;
        Duration = data.Duration;
        SpawnRule = data.SpawnRule;
        RemoveEntityIfSkillCancel = data.RemoveEntityIfSkillCancel;
        OverrideSkillStartTimingWithSpawnerSpawn = data.OverrideSkillStartTimingWithSpawnerSpawn;
        // Calls `Convert` directly instead of `Nested`, because any kind of entity may stand here,
        // even another spawner. Entries without an entity are skipped.
        foreach (var entry in data.EntityTimeline ?? [])
            if (entry.Entity?.Convert(conversion) is SkillEntityValue entity)
            {
                // Each entry brings its own rate: with 5000 and 0, the first entity carries 5000
                // and the second leaves its damage alone. A rate set later on the spawner does not
                // replace these.
                entity.SetDamageDistributeRate(entry.DamageDistributeRate);
                EntityTimeline.Add((entry.Frame,
                    new SpawnCondition(entry.SpawnCondition, entry.SpawnConditionParameter, entry.SpawnConditionCheckTarget), entity));
            }
    }

    public int SkillLevel { get; }
    public int Duration { get; }
    public EntitySpawnRule SpawnRule { get; }
    public bool RemoveEntityIfSkillCancel { get; }
    public bool OverrideSkillStartTimingWithSpawnerSpawn { get; }
    public List<(int Frame, SpawnCondition Condition, SkillEntityValue Entity)> EntityTimeline { get; } = [];
}

[WireNamespace("Zorv.Logic.Data")]
public class SummonGroupData
{
    public string GroupName = "";
    public long Rate;
    public List<LevelSummonEntityData>? SummonEntities;
}

/// <summary>
/// Takes only the name and chance from the data. `SummonGroupSpawnerValue` fills the list, because
/// converting summons needs the conversion, which is not passed in here.
/// </summary>
public sealed class SummonGroupValue(SummonGroupData data)
{
    public string Name { get; } = data.GroupName;
    /// <summary>
    /// A rate of 2500 stands for a quarter.
    /// </summary>
    public BasisPoint Chance { get; } = new(data.Rate);
    public List<SummonEntityValue> SummonEntities { get; } = [];
}

/// <summary>Spawns one of its groups, by chance.</summary>
public sealed class SummonGroupSpawnerData : LevelSkillEntityData
{
    [OmitEmpty] public List<SummonGroupData>? SummonGroups;

    internal override SkillEntityValue Convert(in EntityConversion conversion) => new SummonGroupSpawnerValue(this, conversion);
}

public sealed class SummonGroupSpawnerValue : SkillEntityValue
{
    public SummonGroupSpawnerValue(SummonGroupSpawnerData data, in EntityConversion conversion) : base(data, conversion)
    {
        foreach (var group in data.SummonGroups ?? [])
        {
            var value = new SummonGroupValue(group);
            foreach (var summon in group.SummonEntities ?? [])
                if (Nested<SummonEntityValue>(summon, conversion) is SummonEntityValue entity)
                    value.SummonEntities.Add(entity);
            // Added even when none of its summons could be converted, so the group and its chance
            // remain in the list.
            GroupValues.Add(value);
        }
    }

    public List<SummonGroupValue> GroupValues { get; } = [];
}

[WireNamespace("Zorv.Logic.Data")]
public class RandomProjectileEntityData
{
    /// <summary>A weight.</summary>
    public int SpawnProb;
    /// <summary>None fires nothing.</summary>
    public LevelProjectileEntityData? ProjectileData;
}

public sealed class LevelRandomProjectileEntitySpawnerData : LevelSkillEntityData
{
    public List<RandomProjectileEntityData>? EntityList;

    internal override SkillEntityValue Convert(in EntityConversion conversion) => new RandomProjectileEntitySpawnerValue(this, conversion);
}

public sealed class RandomProjectileEntitySpawnerValue : SkillEntityValue
{
    public RandomProjectileEntitySpawnerValue(LevelRandomProjectileEntitySpawnerData data, in EntityConversion conversion)
        : base(data, conversion)
    {
        // An entry without a projectile keeps its weight and a null. With weights of 30 for a
        // projectile and 70 for none, it fires 30 times in 100; dropping the null entry would make
        // it fire each time.
        foreach (var entry in data.EntityList ?? [])
            EntityList.Add((entry.SpawnProb, Nested<ProjectileEntityValue>(entry.ProjectileData, conversion)));
    }

    public List<(int Weight, ProjectileEntityValue? Projectile)> EntityList { get; } = [];

    /// <summary>
    /// Sets the rate on each projectile in the list, since which one will be chosen is not known
    /// yet; entries that fire nothing are passed over.
    /// </summary>
    public override void SetDamageDistributeRate(long rate)
    {
        base.SetDamageDistributeRate(rate);
        foreach (var entry in EntityList)
            entry.Projectile?.SetDamageDistributeRate(rate);
    }
}
