/*
 * Makes the battle for a setting: Create loads the skill data first, then lets CreateKind choose
 * the class by battle type.
 */
namespace Zorv.Battles;

public static class BattleFactory
{
    /// <summary>The kind of battle that belongs to the setting's type.</summary>
    public static Battle Create(BattleSetting setting)
    {
        // No frame is to wait for a file.
        NewSkillDataRepository.Instance.LoadSkillData(setting);
        return CreateKind(setting);
    }

    /// <summary>
    /// Several types can share a class: EliminateRaid runs as a SingleRaidBattle. A type without an
    /// arm doesn't fail but becomes an AdventureBattle, so a new kind needs its own arm.
    /// </summary>
    private static Battle CreateKind(BattleSetting setting) => setting.BattleType switch
    {
        BattleTypes.WeekDungeonChaserA or BattleTypes.WeekDungeonBlood or BattleTypes.WeekDungeonChaserB
            or BattleTypes.WeekDungeonChaserC or BattleTypes.WeekDungeonFindGift => new WeekDungeonBattle(setting),
        BattleTypes.EventContent or BattleTypes.Conquest => new EventBattle(setting),
        BattleTypes.SingleRaid or BattleTypes.EliminateRaid => new SingleRaidBattle(setting),
        BattleTypes.MultiRaid => new MultiRaidBattle(setting),
        BattleTypes.Arena => new ArenaBattle(setting),
        BattleTypes.WorldRaid => new WorldRaidBattle(setting),
        _ => new AdventureBattle(setting),
    };
}
