/*
 * Fights a stage with a group buff on the player's side. PrepareGroup sets the buff up and applies
 * it to the group before the base class goes on; SpawnTSSCharacter applies it to each unit that
 * joins by that way.
 */
namespace Zorv.Battles;

/// <summary>The weekly dungeons: members of one school strengthen the player's side, support units called in later included.</summary>
public sealed class WeekDungeonBattle : Battle
{
    private CharacterGroup enemyGroup = null!;

    public WeekDungeonBattle(BattleSetting setting) : base(setting) => StartRecording();

    public override CharacterGroup EnemyGroup => enemyGroup;

    protected override void InitGroups(BattleSetting battleSetting)
    {
        enemyGroup = InitPlayerAgainstStage(battleSetting);
        AnnounceGroups();
    }

    protected override void PrepareGroup()
    {
        PlayerGroup.InitGroupBuff(this);
        PlayerGroup.ApplyGroupBuff(this);
        base.PrepareGroup();
    }

    public override TSSCharacter SpawnTSSCharacter(Vec2 direction, HeroSetting setting, BattleEntity executer,
        IList<GroundPassiveSetting>? groundPassiveSettings)
    {
        var unit = base.SpawnTSSCharacter(direction, setting, executer, groundPassiveSettings);
        // The buff given in PrepareGroup reached only the group of that moment, so the new unit
        // gets it singly.
        PlayerGroup.ApplyGroupBuff(this, unit);
        return unit;
    }
}
