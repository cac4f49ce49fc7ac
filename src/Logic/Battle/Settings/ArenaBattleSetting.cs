namespace Zorv.Battles;

/// <summary>Sets up an arena fight from its record alone, so that client and server fight the same one.</summary>
public static class ArenaBattleSetting
{
    public static BattleSetting Create(ArenaBattleDB record) =>
        Create(record.AttackingUserDB!, record.DefendingUserDB!, record.Seed);

    /// <summary>The defender's map is the ground, and the server's seed decides: it plays the same battle.</summary>
    public static BattleSetting Create(ArenaUserDB attacker, ArenaUserDB defender, long seed)
    {
        var ground = DataManager.Need<GroundData>()
            .Get(DataManager.Need<ArenaData>().GetArenaMapExcel(defender.TeamSettingDB.MapId).GroundId);
        var setting = new BattleSetting
        {
            BattleType = BattleTypes.Arena,
            RandomSeed = unchecked((int)seed),
            BattleDurationInFrame = BattleService.MilliSecondToLogicFrame(ArenaData.ArenaConst.BattleDuration),
        };
        setting.InitGround(ground, 0);
        setting.LeftTeam = TeamSettingFactory.CreateArena(attacker, ground);
        setting.RightTeam = TeamSettingFactory.CreateArena(defender, ground);
        setting.RightTeam.GroupTag = GroupTag.Group02;
        return setting;
    }
}
