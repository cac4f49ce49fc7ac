using Zorv.Assets;
using Zorv.Battles;
using Zorv.Core;
using Zorv.Data;
using Zorv.Tables;

namespace Zorv.ContentBuilder;

/// Battles of the sample world for those who need no client around them: the command line, tests and measurements.
public static class SampleBattle
{
    public static readonly string[] RecommendedTeam = ["Kaya", "Ren", "Saffi", "Mirae", "Juno", "Pell"];

    private static readonly Lock Gate = new();
    private static bool isLoaded;

    /// Builds the tables without any art and loads them as the game does.
    public static void LoadTables()
    {
        lock (Gate)
        {
            if (isLoaded)
                return;
            var folder = Path.Combine(Sources.Cache, "battle", $"{Environment.ProcessId}");
            try
            {
                DataFiles.Pack(new WorldTables(), folder);
                DataManager.Initialize();
                TableLoader.Instance.InitializeTableReader(new BundleLogicDataReader(new TableArchiveFolder(folder)));
                GameTables.LoadAll();
                LogicEffectDataRepository.Instance.LoadNow("LogicEffectData.json");
                GroundObstacleDataRepository.Instance.LoadNow("ObstacleData.json");
                // Whatever a battle asks for later is read now, so that the folder can go.
                foreach (var skill in SkillFile.ReadAll())
                    NewSkillDataRepository.Instance.FindSkill(skill.Group, 1);
                Grounds = DataManager.Need<GroundData>();
            }
            finally
            {
                AppDomain.CurrentDomain.ProcessExit += (_, _) =>
                {
                    if (Directory.Exists(folder))
                        Directory.Delete(folder, true);
                };
            }
            isLoaded = true;
        }
    }

    private static GroundData Grounds { get; set; } = null!;

    /// The grounds of the world by the names of their stages.
    public static IEnumerable<(string Stage, GroundExcel Ground)> Stages() =>
        DataManager.GetTable<GroundExcelTable>().Rows().Select(ground => (ground.StageFileName(0), ground));

    /// Null when there is no such stage. Students are as experienced as the enemies unless told otherwise.
    public static BattleSetting? Create(string stage, int seed, IEnumerable<string>? team = null, int level = 0)
    {
        LoadTables();
        if (Stages().FirstOrDefault(known => known.Stage.Equals(stage, StringComparison.OrdinalIgnoreCase)).Ground is not { IsEmpty: false } ground)
            return null;
        var setting = new BattleSetting(BattleTypes.Adventure, ground)
        {
            RandomSeed = seed,
            BattleDurationInFrame = 180 * LogicGameTime.LogicFramePerSecond,
            LeftTeam = TeamSettingFactory.CreateEmpty(GroupTag.Group01, 1, 1, "Students"),
            RightTeam = TeamSettingFactory.CreateEmpty(GroupTag.Group02, 2, 2, "Enemies"),
        };
        setting.LeftTeam.StatCorrection = TeamSettingFactory.CreateStatCorrection(ground, true);
        setting.RightTeam.StatCorrection = TeamSettingFactory.CreateStatCorrection(ground, false);
        setting.LeftTeam.InitFormationKey(ground.FormationGroupId);
        setting.LeftTeam.HandCount = (int)ConstData.CombatData.SkillHandCount;
        var characters = DataManager.Need<CharacterData>();
        foreach (var name in team ?? RecommendedTeam)
        {
            var row = characters.GetCharacterData(name);
            var hero = HeroSettingFactory.Create(row.Id, row.DefaultStarGrade, level > 0 ? level : (int)ground.LevelMinion, 1, 1, 1, 1, 0, 0);
            hero.ServerId = setting.LeftTeam.TotalCharacterCount + 1;
            if (row.SquadType == SquadType.Support)
            {
                setting.LeftTeam.AddSupporter(hero);
                continue;
            }
            (hero.Line, hero.LineIndex) = (FormationLine.Students, setting.LeftTeam.Starters.Count);
            setting.LeftTeam.AddStarter(hero);
        }
        return setting;
    }
}
