/*
 * Builds arena battles and brings a stored battle back from its text. New ones are passed on to
 * ArenaBattleSetting. A stored one is read first, then its ground is set up, and then Restore
 * works out for both teams the values that depend on the ground and the constants.
 */
namespace Zorv.App;

public static partial class BattleSettingFactory
{
    public static BattleSetting CreateArena(ArenaBattleDB arenaBattleDB) => ArenaBattleSetting.Create(arenaBattleDB);

    public static BattleSetting CreateArena(ArenaUserDB playerUserDB, ArenaUserDB opponentUserDB, long seed) =>
        ArenaBattleSetting.Create(playerUserDB, opponentUserDB, seed);

    /// <summary>
    /// Brings a stored battle back to life: what follows from its ground, its constants and its units is not in the text.
    /// </summary>
    public static BattleSetting CreateFromJson(string serialized)
    {
        var setting = JsonService.DeserializePlainObject<BattleSetting>(serialized)
            ?? throw new ArgumentException("The text holds no battle.", nameof(serialized));
        var isArena = setting.BattleType == BattleTypes.Arena;
        // An arena battle takes its ground from the map noted in the left team's ArenaSetting, so
        // the text must hold both; other kinds use the stored GroundUniqueId.
        var ground = GroundOf(!isArena ? setting.GroundUniqueId : DataManager.Need<ArenaData>()
            .GetArenaMapExcel(setting.LeftTeam!.ArenaSetting!.ArenaMapUniqueId).GroundId);
        setting.InitGround(ground, 0);
        Restore(setting.LeftTeam!, GroupTag.Group01, isPlayer: true);
        // In the arena the right side is a player's team too, so it gets the player's stat
        // correction.
        Restore(setting.RightTeam!, GroupTag.Group02, isPlayer: isArena);
        return setting;

        void Restore(TeamSetting team, GroupTag tag, bool isPlayer)
        {
            team.GroupTag = tag;
            team.StatCorrection = TeamSettingFactory.CreateStatCorrection(ground, isPlayer);
            team.HandCount = (int)ConstData.CombatData.SkillHandCount;
            team.InitFormationKey(ground.FormationGroupId);
            SetTSSSkill(team);
            if (isArena && team.TacticalSupportSystemSetting != null)
                team.OverrideTSSStartCoolTime = ConstData.ArenaData.TSSStartCoolTime;
        }
    }
}
