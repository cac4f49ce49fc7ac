/*
 * Keeps two choices per battle type: whether skills fire by themselves and how fast the battle
 * runs. Each class holds a dictionary that Validate checks and SetDefaultData rebuilds whole.
 * Readers treat a missing type as off or normal speed. Setters change the table in memory; the one
 * save here happens when toggling meets a type the table lacks.
 */
namespace Zorv.Assets;

/// <summary>Whether skills are used by themselves, by the kind of battle.</summary>
public sealed class AutoSkillUse : ClientSaveData
{
    public Dictionary<BattleTypes, bool>? Table;

    public override bool Validate() => Table != null;

    /// <summary>
    /// Arena alone starts with true; the other listed types start with false.
    /// </summary>
    public override void SetDefaultData() => Table = new[]
    {
        BattleTypes.Adventure, BattleTypes.EventContent, BattleTypes.ScenarioMode, BattleTypes.WeekDungeonChaserA,
        BattleTypes.WeekDungeonChaserB, BattleTypes.WeekDungeonChaserC,
        BattleTypes.WeekDungeonBlood, BattleTypes.WeekDungeonFindGift, BattleTypes.Arena, BattleTypes.MultiRaid, BattleTypes.SingleRaid,
        BattleTypes.WorldRaid, BattleTypes.EliminateRaid,
    }.ToDictionary(static type => type, static type => type == BattleTypes.Arena);

    public bool GetAutoUseSkill(BattleTypes battleType) => Table?.GetValueOrDefault(battleType) == true;

    public void SetAutoUseSkill(BattleTypes battleType, bool autoUse) => (Table ??= [])[battleType] = autoUse;
}

public sealed class GameSpeedSaveData : ClientSaveData
{
    public Dictionary<BattleTypes, GameSpeedType>? GameSpeedTable = [];

    public enum GameSpeedType { NormalSpeed, FastSpeed, SlowSpeed }

    /// <summary>
    /// TutorialAdventure stands for a filled table: the empty one a new object starts with fails,
    /// and so does one that holds only other types.
    /// </summary>
    public override bool Validate() => GameSpeedTable?.ContainsKey(BattleTypes.TutorialAdventure) == true;

    public override void SetDefaultData() => GameSpeedTable = new[]
    {
        BattleTypes.Adventure, BattleTypes.Arena, BattleTypes.MultiRaid, BattleTypes.SingleRaid, BattleTypes.WorldRaid,
        BattleTypes.EliminateRaid, BattleTypes.Raid,
        BattleTypes.WeekDungeonChaserA, BattleTypes.WeekDungeonChaserB, BattleTypes.WeekDungeonChaserC, BattleTypes.WeekDungeonBlood,
        BattleTypes.WeekDungeonFindGift,
        BattleTypes.ScenarioMode, BattleTypes.TutorialAdventure, BattleTypes.EventContent,
    }.ToDictionary(static type => type, static _ => GameSpeedType.NormalSpeed);

    /// <summary>Normal, fast, slow, normal. The new speed reaches the file when the battle ends.</summary>
    public (GameSpeedType Type, float TimeScale) ToggleAndSetGameSpeedData(BattleTypes battleType)
    {
        var table = GameSpeedTable ??= [];
        // Succeeds only for a missing type, so the file gets NormalSpeed here, before the step
        // below.
        if (table.TryAdd(battleType, GameSpeedType.NormalSpeed))
            Save();
        // Relies on the enum values running from 0 to 2: SlowSpeed gives (2 + 1) % 3 = 0. A fourth
        // speed needs another divisor.
        table[battleType] = (GameSpeedType)(((int)table[battleType] + 1) % 3);
        return GetGameSpeed(battleType);
    }

    public (GameSpeedType Type, float TimeScale) GetGameSpeed(BattleTypes battleType)
    {
        var type = GameSpeedTable?.GetValueOrDefault(battleType) ?? GameSpeedType.NormalSpeed;
        var constants = ConstData.CombatData;
        // The constants count ten-thousandths: 10000 gives a time scale of 1.
        return (type, 0.0001f * type switch
        {
            GameSpeedType.SlowSpeed => constants.SlowTimeScale,
            GameSpeedType.FastSpeed => constants.FastTimeScale,
            _ => constants.NormalTimeScale,
        });
    }
}
