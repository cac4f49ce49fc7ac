/*
 * Kinds into which SkillService.GetSkillType sorts slots; the numbers skip 7.
 */
namespace Zorv.Battles;

public enum SkillType
{
    None = 0,
    Ex = 1,
    Passive = 2,
    Leader = 3,
    Normal = 4,
    ExtraPassive = 5,
    Public = 6,
    GroupBuff = 8,
    HexaBuff = 9,
    EventBuff = 10,
    TimeAttackGeasPassive = 11,
}
