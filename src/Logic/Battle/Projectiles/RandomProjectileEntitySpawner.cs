/*
 * Draws an entry of a weighted list for each shot and has the factory fire it, with itself as the
 * spawner that the projectile asks. Init has to come before Update: it places the spawner, fills
 * the position and direction tables, sums the weights and reads how shots are shared among
 * targets. The duration is one frame, so the first Update fires everything and then reports the
 * end. Targets don't use the inherited table; they are asked of the outer spawner.
 */
namespace Zorv.Battles;

/// <summary>Fires projectiles picked by weight, all at once.</summary>
public sealed class RandomProjectileEntitySpawner(EntityId id, IEntitySpawnable spawnable, RandomProjectileEntitySpawnerValue value,
    int skillLevel, long skillRange, BattleEntity? skillCommandSelectedTarget, Vec2 skillCommandSelectedPosition)
    : PlanningSpawner(id, spawnable.Executer, spawnable.SkillId, spawnable.SkillSlot, 1, spawnable.ExtraCostUsed,
        skillCommandSelectedTarget, skillCommandSelectedPosition)
{
    private bool isDirectionSet;
    private Vec2 position;
    private int probTotal;
    private SkillToTargetDistributeType distributeType;
    private int targetIndex;

    public RandomProjectileEntitySpawnerValue SpawnerValue => value;

    public List<(int Weight, ProjectileEntityValue? Projectile)> EntityList => value.EntityList;

    /// <summary>Every pick flies at all targets; else the n-th pick flies at the n-th.</summary>
    private bool IsPickForAll =>
        distributeType is SkillToTargetDistributeType.EachToEachTarget or SkillToTargetDistributeType.AllToOneTarget;

    public override void Init(Battle battle, Vec2 position, Vec2? direction = null)
    {
        // Drawn once before the loops, so all entries are placed from the same scattered point.
        this.position = position + DrawOffset(battle, value.PositionRandomOffsetRange);
        skillEntityPositionTable.Clear();
        foreach (var (_, projectile) in EntityList)
            if (projectile is not null)
                skillEntityPositionTable[projectile.LogicName] = TransformCalculator.CalcAutoSpawnPosition(battle, Executer, projectile,
                    this.position, GetSkillCommandSelectedTarget(), GetSkillCommandSelectedPosition());
        skillEntityDirectionTable.Clear();
        foreach (var (_, projectile) in EntityList)
            if (projectile is not null)
                skillEntityDirectionTable[projectile.LogicName] = direction ?? CalcDirection(battle, projectile, this.position);
        probTotal = 0;
        foreach (var (weight, _) in EntityList)
            probTotal += weight;
        Elapsed = 0;
        targetIndex = 0;
        isDirectionSet = direction is not null;
        // An outer spawner of another kind gives None, which means one draw for each target.
        distributeType = (spawnable as SkillEntitySpawner)?.DistributeType ?? SkillToTargetDistributeType.None;
    }

    private Vec2 CalcDirection(Battle battle, ProjectileEntityValue projectile, Vec2 target) =>
        TransformCalculator.GetSpawnDirection(battle, Executer, projectile.SpawnDirectionType, target, position,
            projectile.SpawnWorldPosition);

    public override void Update(Battle battle)
    {
        ArgumentNullException.ThrowIfNull(battle);
        if (IsExpired)
            return;
        // Three targets mean three draws, and no targets mean no shot. The index moves on only
        // after the shot, because FindTargets reads it while the projectile is being made.
        if (IsPickForAll)
            SpawnProjectile(battle);
        else
            for (int i = 0, count = spawnable.FindTargets(value)?.Count ?? 0; i < count; i++)
            {
                SpawnProjectile(battle);
                targetIndex++;
            }
        Elapsed++;
        if (IsExpired)
            OnExpired();
    }

    private void SpawnProjectile(Battle battle)
    {
        if (SelectRandomProjectile(battle.PseudoRandom) is not ProjectileEntityValue projectile)
            return;
        // A direction given to Init holds for all shots. Otherwise it is worked out again for the
        // drawn entry, before the factory can ask for it.
        if (!isDirectionSet)
            skillEntityDirectionTable[projectile.LogicName] = CalcDirection(battle, projectile,
                skillEntityPositionTable[projectile.LogicName]);
        SkillEntityFactory.SpawnProjectile(battle, this, projectile, skillLevel, skillRange);
    }

    private ProjectileEntityValue? SelectRandomProjectile(IRandomService random)
    {
        // The running sum must exceed the draw: with weights 30 and 70, a draw of 29 takes the
        // first entry and 30 the second. An entry without a projectile is a blank, whose weight
        // counts but which fires nothing.
        var drawn = random.Next(0, probTotal);
        var sum = 0;
        foreach (var (weight, projectile) in EntityList)
        {
            sum += weight;
            if (sum > drawn)
                return projectile;
        }
        return null;
    }

    public override BattleEntity? FindTarget(SkillEntityValue value) => spawnable.FindTarget(SpawnerValue);

    public override List<BattleEntity>? FindTargets(SkillEntityValue value)
    {
        var targets = spawnable.FindTargets(SpawnerValue);
        // The remainder keeps the index inside the list: index 3 with three targets starts again
        // at the first. Without targets a single shot gets an empty list, not null.
        return IsPickForAll ? targets : targets is { Count: > 0 } ? [targets[targetIndex % targets.Count]] : [];
    }
}
