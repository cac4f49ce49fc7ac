/*
 * Lists the fights found in the game's tables, each as a name, a recommended level and a function
 * that builds its setting. All first loads the tables and fills the account, because the settings
 * name a team by its number and that team must exist by then. The lists for campaign and events,
 * and part of the stories, go through Stage, which turns a stage into one fight or into one per
 * enemy on its map; the others read their table's rows directly. Begin builds the setting when
 * called, so a caller may change what it gets and begin the same offer again.
 */
using Zorv.ContentBuilder;

namespace Zorv.LocalServer.Tests.Fights;

/// <summary>A fight that the world offers, as the client sets it up, and the level that it recommends.</summary>
internal sealed record Offer(string Name, long Level, Func<BattleSetting> Begin, bool IsToLose = false)
{
    /// <summary>
    /// The echelon number that Recruit stores and that the settings ask for; both must stay the
    /// same. It also serves as the entity of the player's unit on a map.
    /// </summary>
    private const int Team = 1;

    /// <summary>
    /// Keyed by the server numbers 1 to 4, the main slots that Recruit fills. The player units on
    /// the maps share this one dictionary.
    /// </summary>
    private static readonly Dictionary<long, long> fresh = Enumerable.Range(1, 4).ToDictionary(static id => (long)id, static _ => 10_000L);

    /// <summary>Of fights that come again each month, the first.</summary>
    public static List<Offer> All()
    {
        Recruit();
        return [.. Campaign(), .. Stories(), .. Dungeons(), .. Races(), .. Events(), .. Land()];
    }

    /// <summary>The recommended six stand ready for everything.</summary>
    private static void Recruit()
    {
        // The order matters: tables before the account, and the account initialised before
        // anything is added to it.
        SampleBattle.LoadTables();
        var account = ZorvAccount.Instance;
        account.Initialize();
        // Server numbers are the place in the team plus one, so the six get 1 to 6. The slots
        // below count on that: 1 to 4 are the main ones, 5 and 6 the supporters.
        foreach (var (i, name) in SampleBattle.RecommendedTeam.Index())
            account.CharacterInventory.Add(CharacterDBFactory.Create(i + 1, DataManager.Need<CharacterData>().GetCharacterData(name).Id, 5, 1, 0,
                1, 0, 1, 1, 1, 1, 1, false, false, false, null));
        // The same team is stored under each echelon type, so whichever type a setting looks up
        // finds it.
        foreach (var type in Enum.GetValues<EchelonType>())
            account.EchelonInfo.Sync(new EchelonDB
            {
                EchelonType = type,
                EchelonNumber = Team,
                LeaderServerId = 1,
                MainSlotServerIds = [1, 2, 3, 4],
                SupportSlotServerIds = [5, 6],
            });
    }

    private static IEnumerable<Offer> Campaign()
    {
        var campaign = DataManager.Need<CampaignData>();
        // OfType drops the rows whose stage info is null or of another kind.
        return campaign.GetAllStage().Select(row => campaign.GetStageInfo(row.Id)).OfType<CampaignStageInfo>().SelectMany(static stage =>
        {
            var name = $"{stage.GetStageNumber()}{(stage.StageDifficulty == StageDifficulty.Hard ? " hard" : "")}";
            return stage.ContentType == ContentType.CampaignTutorialStage
                ? [new($"lesson {stage.TutorialStageNumber}", stage.RecommandLevel, () => BattleSettingFactory.CreateTutorialAdventure(stage.UniqueId))]
                : Stage(name, stage);
        });
    }

    /// <summary>One fight, or all that stand on its map.</summary>
    private static IEnumerable<Offer> Stage(string name, CampaignStageInfo stage)
    {
        // A stage with a ground of its own is a single fight. A fixed echelon, where the stage has
        // one, takes the place of the recruited team.
        if (stage.GroundId != 0)
            return [new(name, stage.RecommandLevel,
                () => BattleSettingFactory.CreateSubAdventure(stage, stage.FixedEchelonId != 0 ? stage.FixedEchelonId : Team))];
        // An enemy that stands on the map several times is offered once. A stage without a map
        // offers nothing.
        var units = stage.HexaTileMap?.hexaUnitList.Where(static unit => !unit.IsPlayer && unit.Id > 0).DistinctBy(static unit => unit.Id);
        return (units ?? []).Select(unit =>
        {
            var enemy = new HexaUnit { EntityId = 9, Id = unit.Id };
            // Must run before the name is read from CampaignUnitExcel on the next line.
            enemy.InitExcel();
            return new Offer($"{name} {enemy.CampaignUnitExcel.Name}", stage.RecommandLevel, () =>
            {
                var player = new HexaUnit { EntityId = Team, IsPlayer = true, HpInfos = fresh };
                return stage.ContentType == ContentType.StoryStrategyStage ? BattleSettingFactory.CreateStoryStrategy(stage, player, enemy)
                    : BattleSettingFactory.CreateAdventure(stage, player, enemy);
            });
        });
    }

    private static IEnumerable<Offer> Stories() =>
    [
        .. DataManager.Need<ScenarioData>().GetAllStoryStrategyStageInfo().SelectMany(static stage => Stage($"story {stage.UniqueId}", stage)),
        .. DataManager.GetTable<ScenarioModeExcelTable>().Rows().Where(static row => row.GroundId > 0 && row.StrategyId <= 0)
            .Select(static row => new Offer($"story {row.ModeId}", GroundLevel(row.GroundId), () => Other(row.ModeId, row.GroundId, "ScenarioMode", "Scenario"),
                row.IsDefeatBattle)),
    ];

    private static long GroundLevel(long ground) => DataManager.Need<GroundData>().Get(ground).LevelMinion;

    private static IEnumerable<Offer> Dungeons() =>
    [
        .. DataManager.GetTable<WeekDungeonExcelTable>().Rows().Select(static row => new Offer($"{row.WeekDungeonType} {row.StageId}",
            row.RecommandLevel, () => Other(row.StageId, row.GroundId, $"WeekDungeon{row.WeekDungeonType}"))),
        .. DataManager.GetTable<SchoolDungeonStageExcelTable>().Rows().Select(static row => new Offer($"{row.DungeonType} {row.StageId}",
            row.RecommandLevel, () => Other(row.StageId, row.GroundId, $"SchoolDungeon{$"{row.DungeonType}"[^1]}"))),
    ];

    /// <summary>
    /// Finds both enum values by name when the fight begins, so a name that an enum lacks throws
    /// there and not while the offers are listed. Without a team the echelon type has the battle
    /// type's name. For school dungeons the last letter of the dungeon's type completes it: a type
    /// that ends in A gives SchoolDungeonA.
    /// </summary>
    private static BattleSetting Other(long stage, long ground, string type, string? team = null) => BattleSettingFactory.CreateOtherBattle(
        stage, ground, Enum.Parse<BattleTypes>(type), Enum.Parse<EchelonType>(team ?? type), Team, null);

    private static IEnumerable<Offer> Races() => DataManager.GetTable<TimeAttackDungeonGeasExcelTable>().Rows().Select(static row =>
        new Offer($"race {row.TimeAttackDungeonType} {row.Difficulty}", row.RecommandLevel,
            () => BattleSettingFactory.CreateTimeAttackSetting(new() { SeasonId = 1 }, row.Id, 1, Team, null, null)));

    /// <summary>
    /// Stages that agree in ground, map, level and echelon would be the same fight, so the first
    /// stands for them. Stage knows nothing of defeats, hence the copy with IsToLose.
    /// </summary>
    private static IEnumerable<Offer> Events() => DataManager.Need<EventContentData>().StageInfos
        .DistinctBy(static stage => (stage.GroundId, stage.StrategyMap, stage.RecommandLevel, stage.FixedEchelonId))
        .SelectMany(static stage => Stage($"event {stage.EventContentId} {stage.StageDifficulty} {stage.StageNumber}", stage)
            .Select(offer => offer with { IsToLose = stage.IsDefeatBattle }));

    private static IEnumerable<Offer> Land() => DataManager.GetTable<ConquestUnitExcelTable>().Rows()
        .Where(static row => row.GroundId > 0).DistinctBy(static row => (row.GroundId, row.RecommandLevel, row.FixedEchelonId))
        .Select(static row => new Offer($"land {row.Id} {row.Name}", row.RecommandLevel,
            () => BattleSettingFactory.CreateConquestBattle(row.Id, row.GroundId, Team, 0, null, 0, false)));
}
