/*
 * Numbers the places in which a combatant can hold a skill, so that a level can be stored per
 * slot. HeroSettingFactory does arithmetic on these values, so the members of a run must stay
 * consecutive.
 */
namespace Zorv.Battles;

/// <summary>Groups of ten are addressed as their first value plus 0 to 9.</summary>
public enum SkillSlot
{
    None = 0,
    NormalAttack01 = 1, NormalAttack02, NormalAttack03, NormalAttack04, NormalAttack05, NormalAttack06, NormalAttack07, NormalAttack08,
    NormalAttack09, NormalAttack10,
    ExSkill01 = 11, ExSkill02, ExSkill03, ExSkill04, ExSkill05, ExSkill06, ExSkill07, ExSkill08, ExSkill09, ExSkill10,
    Passive01 = 21, Passive02, Passive03, Passive04, Passive05, Passive06, Passive07, Passive08, Passive09, Passive10,
    ExtraPassive01 = 31, ExtraPassive02, ExtraPassive03, ExtraPassive04, ExtraPassive05, ExtraPassive06, ExtraPassive07, ExtraPassive08,
    ExtraPassive09, ExtraPassive10,
    Support01 = 41, Support02, Support03, Support04, Support05, Support06, Support07, Support08, Support09, Support10,
    /// <summary>
    /// This single slot shifts what follows: the runs up to here start at 1, 11, 21, 31 and 41, but
    /// the next one at 52. A slot's kind can't be found by dividing by ten.
    /// </summary>
    EnterBattleGround = 51,
    LeaderSkill01 = 52, LeaderSkill02, LeaderSkill03, LeaderSkill04, LeaderSkill05, LeaderSkill06, LeaderSkill07, LeaderSkill08,
    LeaderSkill09, LeaderSkill10,
    Equipment01 = 62, Equipment02, Equipment03, Equipment04, Equipment05, Equipment06, Equipment07, Equipment08, Equipment09, Equipment10,
    PublicSkill01 = 72, PublicSkill02, PublicSkill03, PublicSkill04, PublicSkill05, PublicSkill06, PublicSkill07, PublicSkill08,
    PublicSkill09, PublicSkill10,
    GroupBuff01 = 82,
    HexaBuff01 = 83,
    EventBuff01 = 84, EventBuff02, EventBuff03,
    MoveAttack01 = 87,
    MetamorphNormalAttack = 88,
    GroundPassive01 = 89, GroundPassive02, GroundPassive03, GroundPassive04, GroundPassive05, GroundPassive06, GroundPassive07,
    GroundPassive08, GroundPassive09,
    GroundPassive10,
    /// <summary>
    /// One more than the last slot, GroundPassive10 = 98, so an array of this length can be indexed
    /// by slot. Raise it when slots are added at the end.
    /// </summary>
    Count = 99,
}
