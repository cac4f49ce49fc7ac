/*
 * Gives the animator states fixed numbers, so that code can refer to a state without writing its
 * name as text.
 */
namespace Zorv.Presentation;

/// <summary>The states of the battle characters' animators, by their names in the animators. 0 is no state.</summary>
public enum AnimatorStateName
{
    /// <summary>
    /// The members' spelling is part of the match with the animators, odd spellings included.
    /// </summary>
    Idle = 1, AttackStart = 2, AttackIng = 3, AttackDelay = 4, AttackEnd = 5, Reload = 6, Callsign = 7,
    MoveEnd = 8, MoveIng = 9, MoveJump = 10, MoveCallsign = 11, RearrangeStart = 12, RearrangeIdle = 13, RearrangeReaction = 14,
    VitalPanic = 15, VitalDyingIng = 16, VitalReatreat = 17, VitalDeath = 18, VictoryStart = 19, VictoryEnd = 20,
    /// <summary>
    /// The numbers 25 to 29 are unused.
    /// </summary>
    Exs1 = 21, MoveIngStart = 22, MoveIngEnd = 23, MoveEndRootMotion = 24, MoveAttack = 30, AttackReadyStart = 31, AttackReadyEnd = 32,
    Appear = 33,
    Exs2 = 34, Exs3 = 35, PublicSkill1 = 36, PublicSkill2 = 37, PublicSkill3 = 38, TSSInteractIdle = 39, TSSInteractAttack = 40,
    VitalDeathGroggy = 41, VitalHit = 42, MoveLeft = 43, MoveRight = 44,
    /// <summary>
    /// The numbered skills aren't contiguous: Exs1 is 21, Exs2 is 34 and Exs4 is 45, so a state
    /// can't be computed by adding to Exs1.
    /// </summary>
    Exs4 = 45, Exs5 = 46, Exs6 = 47, Exs7 = 48, Exs8 = 49, Exs9 = 50, Exs10 = 51,
    PublicSkill4 = 52, PublicSkill5 = 53, PublicSkill6 = 54, PublicSkill7 = 55, PublicSkill8 = 56, PublicSkill9 = 57, PublicSkill10 = 58,
}
