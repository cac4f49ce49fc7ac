/*
 * Prepares the settings of a battle from the sample world's tables; running the battle is left to
 * the caller. Create loads the tables if need be, finds the ground, settles the type of battle,
 * builds both teams and adds what a raid needs. The tables live in DataManager and other shared
 * repositories, so LoadTables works under a lock and loads again when somebody has replaced them.
 * Stages only reads, so LoadTables has to come before it.
 */
using Zorv.Assets;
using Zorv.Battles;
using Zorv.Data;
using Zorv.Tables;

namespace Zorv.ContentBuilder;

/// <summary>Battles of the sample world without a client around them: for the command line, tests and measurements.</summary>
public static class SampleBattle
{
    /// <summary>
    /// Fights on the left when the caller names no team, and on the right in the arena.
    /// </summary>
    public static readonly string[] RecommendedTeam = ["Kaya", "Ren", "Saffi", "Mirae", "Juno", "Pell"];

    private static readonly Lock Gate = new();
    /// <summary>
    /// The ground data that the last load here left in DataManager. It is compared by reference:
    /// another object there means that other tables were loaded since.
    /// </summary>
    private static GroundData? grounds;

    /// <summary>Builds the tables without any art and loads them as the game does.</summary>
    public static void LoadTables()
    {
        // Callers on several threads wait here, so one of them loads and the others find the
        // tables ready.
        lock (Gate)
        {
            // A game that ran in this process has left the skills that it downloaded, or none.
            if (SkillDataFile.AreUnpacked)
            {
                SkillDataFile.AreUnpacked = false;
                NewSkillDataRepository.Instance.Clear();
            }
            // Checking a world puts others in their place.
            if (grounds != null && DataManager.Get<GroundData>() == grounds)
                return;
            var folder = WorldBuilder.PackTables();
            DataManager.Initialize();
            TableLoader.Instance.InitializeTableReader(new BundleLogicDataReader(new TableArchiveFolder(folder)));
            GameTables.LoadAll();
            VisualEffectDataRepository.Instance.LoadNow("SkillVisualEffectData.json");
            LogicEffectDataRepository.Instance.LoadNow("LogicEffectData.json");
            GroundObstacleDataRepository.Instance.LoadNow("ObstacleData.json");
            GroundModuleRepository.Instance.Load("");
            // Set last, so a load that failed halfway is not taken for a finished one and the next
            // call tries again.
            grounds = DataManager.Need<GroundData>();
        }
    }

    /// <summary>The grounds of the world by the names of their stages. Of several on one stage the first counts: events fight there again.</summary>
    public static IEnumerable<(string Stage, GroundExcel Ground)> Stages() =>
        DataManager.GetTable<GroundExcelTable>().Rows().OrderBy(static ground => ground.Id)
            .Select(static ground => (ground.StageFileName(0), ground))
            .DistinctBy(static known => known.Item1, StringComparer.OrdinalIgnoreCase);

    /// <summary>
    /// By a stage's name or a ground's number; null when there is neither. Students are as experienced as the enemies unless told
    /// otherwise. In the arena the recommended team defends.
    /// </summary>
    public static BattleSetting? Create(string stage, int seed, IEnumerable<string>? team = null, int level = 0,
        BattleTypes type = BattleTypes.None)
    {
        LoadTables();
        // A text that reads as a number is taken for a ground's Id, never for a stage's name. The
        // Id also reaches grounds that Stages drops because an earlier one has the same stage.
        var ground = long.TryParse(stage, out var number)
            ? DataManager.GetTable<GroundExcelTable>().Rows().FirstOrDefault(known => known.Id == number)
            : Stages().FirstOrDefault(known => known.Stage.Equals(stage, StringComparison.OrdinalIgnoreCase)).Ground;
        // When nothing is found, FirstOrDefault gives an empty row and not null, so emptiness is
        // what has to be asked for.
        if (ground.IsEmpty)
            return null;
        // Only arena and adventure are told apart by the stage's name; a caller who wants a raid
        // has to pass its type.
        if (type == BattleTypes.None)
            type = ground.StageFileName(0).StartsWith("Arena", StringComparison.Ordinal) ? BattleTypes.Arena : BattleTypes.Adventure;
        // The 180 seconds hold unless a raid brings its own duration below. The right team gets
        // level 0, which means the ground's own level, so defenders in the arena don't follow the
        // level asked for the students. Outside the arena it has no members.
        var setting = new BattleSetting(type, ground)
        {
            RandomSeed = seed,
            BattleDurationInFrame = 180 * LogicGameTime.LogicFramePerSecond,
            LeftTeam = Team(ground, GroupTag.Group01, 1, "Students", team ?? RecommendedTeam, level),
            RightTeam = Team(ground, GroupTag.Group02, 2, "Enemies", type == BattleTypes.Arena ? RecommendedTeam : [], 0),
        };
        // Stays null when the type has no raid bit or no raid is fought on this ground. The battle
        // is still made then: a raid gets stage 0, and the usual duration stays.
        var raid = (type & BattleTypes.Raid) != 0 ? RaidOn(ground.Id) : null;
        if ((type & BattleTypes.Raid) != 0)
            setting.StageId = raid?.Id ?? 0;
        if (raid?.BattleDuration > 0)
            setting.BattleDurationInFrame = BattleService.MilliSecondToLogicFrame(raid.BattleDuration);
        // The index counts from zero, so three bosses give 2. A world raid gets these settings
        // too, and BossesOn then finds its count without a raid stage.
        if ((type & BattleTypes.Raid) != 0 || type == BattleTypes.WorldRaid)
            setting.RaidSetting = new RaidSetting
            {
                LastBossIndex = BossesOn(ground, raid) - 1,
                RaidMembers =
                new RaidMemberCollection(new RaidMemberDescription { AccountId = setting.LeftTeam.AccountId })
            };
        return setting;
    }

    /// <summary>
    /// An ordinary raid on the ground goes before an eliminate raid; null when neither has it.
    /// </summary>
    private static RaidStageInfo? RaidOn(long groundId) =>
        DataManager.Need<RaidData>().GetRaidStageByGroundId(ContentType.Raid, groundId)
        ?? DataManager.Need<RaidData>().GetRaidStageByGroundId(ContentType.EliminateRaid, groundId);

    /// <summary>Only the last one's fall wins. A ground that no raid uses has a stage for each.</summary>
    private static int BossesOn(GroundExcel ground, RaidStageInfo? raid)
    {
        if (raid != null)
            return Math.Max(1, raid.BossCharacterIds.Length);
        // A world raid's stage counts by its bosses. If there is none, the ground's stage files
        // count: three of them mean three bosses. Never less than 1, so the last index can't fall
        // below zero.
        var shared = DataManager.GetTable<WorldRaidStageExcelTable>().Rows().FirstOrDefault(stage => stage.GroundId == ground.Id);
        return Math.Max(1, shared.IsEmpty ? ground.StageFileNameLength : shared.BossCharacterIdLength);
    }

    /// <summary>
    /// Sorts the members by squad type: TSS goes into a place of its own, Support helps from afar,
    /// and whoever is left becomes a starter. The same account number serves for both ids of the
    /// team.
    /// </summary>
    private static TeamSetting Team(GroundExcel ground, GroupTag tag, long account, string name, IEnumerable<string> members, int level)
    {
        var team = TeamSettingFactory.CreateEmpty(tag, account, account, name);
        team.StatCorrection = TeamSettingFactory.CreateStatCorrection(ground, tag == GroupTag.Group01);
        team.InitFormationKey(ground.FormationGroupId);
        team.HandCount = (int)ConstData.CombatData.SkillHandCount;
        var characters = DataManager.Need<CharacterData>();
        foreach (var member in members)
        {
            var row = characters.GetCharacterData(member);
            // A level of 0 or less falls back to the level of the ground's minions.
            var hero = HeroSettingFactory.Create(row.Id, row.DefaultStarGrade, level > 0 ? level : (int)ground.LevelMinion, 1, 1, 1, 1, 0,
                0);
            hero.ServerId = team.TotalCharacterCount + 1;
            // There is one such place, so a second TSS member would take it from the first.
            if (row.SquadType == SquadType.TSS)
            {
                hero.Line = FormationLine.TSS;
                hero.LineIndex = 0;
                team.TacticalSupportSystemSetting = hero;
                team.TSSSkillGroupId = characters.GetTacticSupportSystem(row.Id).SummonSkilllGroupId;
                team.TSSSkillLevel = 1;
                team.RemainTSSCount = 1;
                team.OverrideTSSStartCoolTime = ConstData.ArenaData.TSSStartCoolTime;
                continue;
            }
            if (row.SquadType == SquadType.Support)
            {
                team.AddSupporter(hero);
                continue;
            }
            hero.Line = FormationLine.Students;
            // Read before the hero is added, so starters are numbered 0, 1, 2 in the order in
            // which they were named.
            hero.LineIndex = team.Starters.Count;
            team.AddStarter(hero);
        }
        // Holds for the left team alone, which has account 1; the right team may well be empty, as
        // it is outside the arena.
        if (account == 1 && team.Starters.Count == 0)
            throw new ArgumentException($"{string.Join(" and ", members)} can only help from afar: a team needs somebody who fights.");
        // Checked after the loop because only starters take up places: six members of whom two are
        // supporters need just four.
        var places = DataManager.Need<FormationData>().GetLocationExcel(team.FormationLocationKey).SlotXLength;
        if (team.Starters.Count > places)
            throw new ArgumentException(
                $"{team.Starters.Count} of {string.Join(", ", members)} want to fight, but only {places} can; more may help from afar.");
        return team;
    }
}
