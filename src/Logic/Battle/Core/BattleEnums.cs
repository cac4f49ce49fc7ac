/*
 * Names the battle's phases, end reasons, sides, group statistics and life gains; the sides alone
 * are bit flags, so one value can hold several of them.
 */
namespace Zorv.Battles;

public enum BattleLogicState
{
    None = 0,
    Preparing = 1,
    InProgress = 2,
    Finished = 3,
    Paused = 4,
}

/// <summary>
/// Battle's own DecideWinner gives the win to the player's group for Clear alone; with any other
/// value it goes to the enemy's group.
/// </summary>
public enum BattleEndType
{
    None = 0,
    AllNearlyDead = 1,
    TimeOut = 2,
    EscortFailed = 3,
    Clear = 4,
}

/// <summary>A side of the battle. Group01 is the player's.</summary>
[Flags]
public enum GroupTag
{
    None = 0,
    Group01 = 1,
    Group02 = 1 << 1,
    Group03 = 1 << 2,
    Group04 = 1 << 3,
    Group05 = 1 << 4,
    Group06 = 1 << 5,
    Group07 = 1 << 6,
    Group08 = 1 << 7,
    Group09 = 1 << 8,
    Group10 = 1 << 9,
    Group11 = 1 << 10,
    Group12 = 1 << 11,
    Group13 = 1 << 12,
    Group14 = 1 << 13,
    Group15 = 1 << 14,
    Group16 = 1 << 15,
}

public enum GroupStatTypes
{
    None = 0,
    MaxHitPoint = 1,
    CurrentHitPoint = 2,
    PhysicalAttack = 3,
    AliveHeroes = 4,
    DeadHeroes = 5,
    KillCount = 6,
    BestCondition = 7,
    GradeSum = 8,
    LevelSum = 9,
    CardCastCount = 10,
}

public enum LifeGainType
{
    None = 0,
    Heal = 1,
    Recover = 2,
}
