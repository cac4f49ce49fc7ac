/*
 * Draws one group in its single active frame and hands each of its entities to the factory method
 * for their type, with itself as the spawner. Place and facing are worked out when asked, from the
 * executer and the skill's selection, so Init has nothing to keep. Questions about targets aren't
 * answered here and throw in the base class.
 */
namespace Zorv.Battles;

/// <summary>Summons one of its groups, by chance, or none.</summary>
public sealed class SummonGroupSpawner(EntityId id, BattleEntity invoker, int skillId, SkillSlot skillSlot, int extraCostUsed,
    SummonGroupSpawnerValue value, BattleEntity? skillCommandSelectedTarget, Vec2 skillCommandSelectedPosition)
    : SpawningEntity(id, invoker, skillId, skillSlot, 1, extraCostUsed, skillCommandSelectedTarget, skillCommandSelectedPosition)
{
    public SummonGroupSpawnerValue SpawnerValue => value;

    public override void Init(Battle battle, Vec2 position, Vec2? direction = null)
    {
    }

    public override void Update(Battle battle)
    {
        ArgumentNullException.ThrowIfNull(battle);
        if (IsExpired)
            return;
        if (Elapsed == 0)
            foreach (var summon in SelectGroup(battle.PseudoRandom)?.SummonEntities ?? [])
                switch (summon)
                {
                    case CharacterEntityValue character: SkillEntityFactory.SpawnSummonedCharacter(battle, this, character, 0); break;
                    case ObstacleEntityValue obstacle: SkillEntityFactory.SpawnObstacle(battle, this, obstacle, 0); break;
                    case BattleItemEntityValue item: SkillEntityFactory.SpawnBattleItem(battle, this, item, 0); break;
                }
        Elapsed++;
        if (IsExpired)
            OnExpired();
    }

    private SummonGroupValue? SelectGroup(IRandomService random)
    {
        // The chances lie end to end, and the draw is lowered by each group passed over. With
        // chances of 3000 and 2000, a draw of 2999 takes the first group, 3500 becomes 500 and
        // takes the second, and 5000 or more summons nothing.
        long drawn = random.Next((int)BasisPoint.Multiplier);
        foreach (var group in value.GroupValues)
        {
            if (drawn < group.Chance.RawValue)
                return group;
            drawn -= group.Chance.RawValue;
        }
        return null;
    }

    public override Vec2 FindSpawnPosition(Battle battle, SkillEntityValue value) =>
        TransformCalculator.CalcAutoSpawnPosition(battle, Executer, value, GetSkillCommandSelectedTarget(),
            GetSkillCommandSelectedPosition());

    public override Vec2 FindSpawnDirection(Battle battle, SkillEntityValue value) =>
        TransformCalculator.CalcAutoSpawnDirection(battle, Executer, value);
}
