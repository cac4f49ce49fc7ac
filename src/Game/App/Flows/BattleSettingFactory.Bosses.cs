/*
 * Builds the settings of raids, world raids and time attacks. The builders look up the stage,
 * begin a setting through BeginBoss, make the left team and then call SetBossSides, which creates
 * the right side. The right side takes its id from the left team, so that team must be finished
 * first. The player's team starts at full health and may hold borrowed characters; a world raid
 * stage can lend a fixed team instead.
 */
namespace Zorv.App;

/// <summary>Battles against a boss. Everybody is fresh, and characters of other players may help.</summary>
public static partial class BattleSettingFactory
{
    public static BattleSetting CreateSingleRaid(RaidDB raidDB, RaidBattleDB raidBattle, int echelonNumber,
        AssistCharacterDB? assistCharacterDB) =>
        CreateRaid(BattleTypes.SingleRaid, ContentType.Raid, EchelonType.Raid, raidDB, raidBattle, echelonNumber, assistCharacterDB);

    public static BattleSetting CreatePracticeRaid(RaidDB raidDB, RaidBattleDB raidBattle, int echelonNumber) =>
        CreateRaid(BattleTypes.PracticeRaid, ContentType.Raid, EchelonType.Raid, raidDB, raidBattle, echelonNumber, null);

    public static BattleSetting CreateMultiRaid(RaidDB raidDB, RaidBattleDB raidBattle, int echelonNumber) =>
        CreateRaid(BattleTypes.MultiRaid, ContentType.Raid, EchelonType.Raid, raidDB, raidBattle, echelonNumber, null);

    public static BattleSetting CreateEliminateRaid(RaidDB raidDB, RaidBattleDB raidBattle, int echelonNumber,
        AssistCharacterDB? assistCharacterDB) =>
        CreateRaid(BattleTypes.EliminateRaid, ContentType.EliminateRaid, Account.EliminateRaidObject.GetEchelonType(), raidDB, raidBattle,
            echelonNumber, assistCharacterDB);

    /// <summary>
    /// The shared path of the four raid kinds, which differ in battle type, stage table and type of
    /// team. An unknown stage id throws before anything is built.
    /// </summary>
    private static BattleSetting CreateRaid(BattleTypes battleType, ContentType contentType, EchelonType echelonType, RaidDB raidDB,
        RaidBattleDB raidBattle, int echelonNumber, AssistCharacterDB? assistCharacterDB)
    {
        var stage = DataManager.Need<RaidData>().GetStage(contentType, raidDB.UniqueId)
            ?? throw new KeyNotFoundException($"There is no {contentType} stage {raidDB.UniqueId}.");
        // The phase follows from the boss's remaining health, its index and its AI phase. It goes
        // into the RaidSetting and, unless the stage counts by boss index, also into the ground as
        // its stage.
        var phase = BattleService.GetRaidBossPhaseForRaid(contentType, raidDB.UniqueId, raidBattle.CurrentBossHP, raidBattle.RaidBossIndex,
            raidBattle.CurrentBossAIPhase);
        var setting = BeginBoss(battleType, stage.GroundId, stage.Id, stage.BattleDuration,
            stage.UseBossIndex ? raidBattle.RaidBossIndex : phase);
        setting.RaidSetting = new RaidSetting(raidDB, raidBattle, phase);
        SetBossSides(setting, CreateBossTeam(setting, Account.EchelonInfo.GetEchelon(echelonType, echelonNumber), echelonNumber,
            List(assistCharacterDB)), raidDB.BossGroup ?? "");
        return setting;
    }

    /// <summary>
    /// The last boss's index is the number of bosses less one: three bosses give 2, and a stage
    /// with none gives 0 instead of -1.
    /// </summary>
    public static BattleSetting CreateWorldRaidSetting(WorldRaidLocalBossDB localDB, bool isPractice, bool isTicket,
        RaidBattleDB raidBattle, int echelonNumber, List<AssistCharacterDB>? assistCharacterDBs)
    {
        var stage = DataManager.Need<WorldRaidData>().GetStage(localDB.UniqueId);
        var phase = BattleService.GetRaidBossPhaseForWorldRaid(localDB.UniqueId, raidBattle.CurrentBossHP, raidBattle.RaidBossIndex,
            raidBattle.CurrentBossAIPhase);
        var setting = BeginBoss(BattleTypes.WorldRaid, stage.GroundId, stage.Id, stage.BattleDuration,
            stage.UseBossIndex ? raidBattle.RaidBossIndex : phase);
        // The bosses of this very stage: its group's story may have more of them, and then the last one's fall would not win.
        setting.RaidSetting = new RaidSetting(localDB, isPractice, isTicket, raidBattle, phase,
            Math.Max(0, stage.BossCharacterIdLength - 1));
        // A lent team has TeamId 0, so its enemy becomes team 1, and the assists are not used for
        // it.
        var team = stage.UseFixedEchelon ? CreateFixedTeam(setting, stage.FixedEchelonId, echelonNumber)
            : CreateBossTeam(setting, Account.EchelonInfo.GetEchelon(EchelonType.WorldRaid, echelonNumber), echelonNumber,
                assistCharacterDBs);
        // A row without passives leaves GroundPassives untouched, whereas a time attack then
        // writes an empty list.
        if (stage.AllyPassiveSkillLength > 0)
            team.GroundPassives = Passives(stage.AllyPassiveSkillLength, stage.AllyPassiveSkill, stage.AllyPassiveSkillLevel);
        SetBossSides(setting, team, $"{localDB.UniqueId}");
        return setting;
    }

    /// <summary>
    /// The geasId picks the row for ground, time and passives and also serves as the stage id;
    /// dungeonId is just carried along in the TimeAttackSetting.
    /// </summary>
    public static BattleSetting CreateTimeAttackSetting(TimeAttackDungeonRoomDB timeAttackDB, long geasId, long dungeonId,
        int echelonNumber, AssistCharacterDB? assistCharacterDB, ClanAssistUseInfo? assistUserInfo)
    {
        if (!DataManager.Need<TimeAttackDungeonData>().TryGetGeasExcel(geasId, out var geas))
            throw new KeyNotFoundException($"There is no time attack stage {geasId}.");
        var setting = BeginBoss(BattleTypes.TimeAttack, geas.GroundId, geasId, geas.BattleDuration, 0);
        var team = CreateBossTeam(setting, Account.EchelonInfo.GetEchelon(EchelonType.TimeAttack, echelonNumber), echelonNumber,
            List(assistCharacterDB));
        // Must run before the passives are set, because RightTeam is made in here.
        SetBossSides(setting, team, $"{geasId}");
        team.GroundPassives = Passives(geas.AllyPassiveSkillIdLength, geas.AllyPassiveSkillId, geas.AllyPassiveSkillLevel);
        setting.RightTeam!.GroundPassives = Passives(geas.EnemyPassiveSkillIdLength, geas.EnemyPassiveSkillId, geas.EnemyPassiveSkillLevel);
        setting.TimeAttackSetting = new TimeAttackSetting
        {
            IsPractice = timeAttackDB.IsPractice,
            TimeAttackServerId = timeAttackDB.RoomId,
            TimeAttackSeasonId = timeAttackDB.SeasonId,
            GeasId = geasId,
            DungeonId = dungeonId,
        };
        setting.ClanAssistUseInfo = List(assistUserInfo);
        return setting;
    }

    private static BattleSetting BeginBoss(BattleTypes battleType, long groundId, long stageId, long duration, int groundStage)
    {
        var setting = Begin(battleType, GroundOf(groundId), stageId, duration, groundStage);
        setting.IsBoss = true;
        return setting;
    }

    /// <summary>
    /// The right side's id is the left one's plus one, so the two differ: team 3 meets team 4.
    /// </summary>
    private static void SetBossSides(BattleSetting setting, TeamSetting left, string bossName) =>
        SetSides(setting, left, left.TeamId + 1, bossName);

    /// <summary>
    /// Null stays null instead of becoming a list with a null in it.
    /// </summary>
    private static List<T>? List<T>(T? single) where T : class => single == null ? null : [single];

    /// <summary>
    /// Pairs skill i with level i: a count of 2 reads entries 0 and 1, and a count of 0 gives an
    /// empty list.
    /// </summary>
    private static List<GroundPassiveSetting> Passives(int count, Func<int, string> skill, Func<int, int> level) =>
        [.. Enumerable.Range(0, count).Select(i => new GroundPassiveSetting { SkillGroupId = skill(i), SkillLevel = level(i) })];

    /// <summary>The support unit may be called once. Its skill has no level here, which the battle reads as the first.</summary>
    private static TeamSetting CreateBossTeam(BattleSetting setting, EchelonObject echelon, int echelonNumber,
        IReadOnlyCollection<AssistCharacterDB>? assists)
    {
        // An echelonNumber of -1 is replaced by the value of Group01 as the team's id; other
        // numbers are used as they are.
        var team = CreateSide(setting, GroupTag.Group01, echelonNumber == -1 ? (long)GroupTag.Group01 : echelonNumber, "");
        team.AccountId = Account.AccountInfo.AccountServerId;
        team.EchelonNumber = (int)(echelon.DB?.EchelonNumber ?? 0);
        // The empty list in place of null matters: FindMember searches the borrowed characters
        // whenever assists is not null, even if it has no entries.
        AddMembers(team, echelon, AtFullHealth(echelon), assists ?? []);
        SetTSS(team, echelon);
        // SetTSS leaves the level at 1 when it finds the unit's row, so the reset to 0 has to come
        // after it.
        team.TSSSkillLevel = 0;
        team.RemainTSSCount = echelon.TacticSupportServerId != 0 ? 1 : 0;
        return team;
    }
}
