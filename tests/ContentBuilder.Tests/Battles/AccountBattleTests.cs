/*
 * Sets up each kind of battle through the client's own factory, from an account with six students
 * and the same team in every echelon, and checks the settings or fights them without a screen.
 * Create maps a short name to a factory call, and most tests start from it. The account is a
 * singleton: the constructor fills it after the tables are loaded, tests may replace single teams,
 * and Dispose empties it again. Some expectations rest on ids in the sample tables, so a change
 * there can fail tests here.
 */
using Zorv.Accounts;
using Zorv.App;
using Zorv.Assets;
using Zorv.Battles;
using Zorv.Data;
using Zorv.Rules;
using Zorv.Screens;
using Zorv.Tables;

namespace Zorv.ContentBuilder.Tests.Battles;

/// <summary>Every kind of battle as the client sets it up from the account's own teams.</summary>
[Collection("design tables")]
public sealed class AccountBattleTests : IDisposable
{
    /// <summary>
    /// Server ids as the constructor hands them out, counting from 1. Lost belongs to no student of
    /// the account.
    /// </summary>
    private const long Ren = 1, Kaya = 2, Mirae = 3, Saffi = 4, Juno = 5, Pell = 6, Lost = 99;

    private static ZorvAccount Account => ZorvAccount.Instance;

    public AccountBattleTests()
    {
        SampleBattle.LoadTables();
        Account.Initialize();
        // The order decides the server ids: 10001 gets 1 and is Ren, 10003 gets 2 and is Kaya, up
        // to 10010, which gets 6 and is Pell.
        long[] students = [10001, 10003, 10004, 10005, 10009, 10010];
        foreach (var (i, id) in students.Index())
            Account.CharacterInventory.Add(CharacterDBFactory.Create(i + 1, id, 5, 25, 0, 1, 0, 1, 1, 1, 1, 1, false, false, false,
                [0, 0, 0]));
        // A team for every type of echelon, so that no kind of battle finds its own one missing.
        foreach (var type in Enum.GetValues<EchelonType>())
            Account.EchelonInfo.Sync(Team(type, Ren, Kaya, Mirae, Saffi));
    }

    public void Dispose() => Account.Initialize();

    /// <summary>
    /// The first of the main students leads, so at least one must be given. A 0 among them is an
    /// empty slot. The two supporters are the same in each team.
    /// </summary>
    private static EchelonDB Team(EchelonType type, params long[] main) => new()
    {
        EchelonType = type,
        EchelonNumber = 1,
        LeaderServerId = main[0],
        MainSlotServerIds = [.. main],
        SupportSlotServerIds = [Juno, Pell],
    };

    /// <summary>
    /// Builds a new setting with each call, so that two battles of one kind share no setting. A
    /// kind that isn't listed throws.
    /// </summary>
    private static BattleSetting Create(string kind)
    {
        var campaign = DataManager.Need<CampaignData>();
        var raid = new RaidDB { UniqueId = 30101 };
        // A boss with a single point of health left. The second boss of the raid is given no
        // health here, only its index.
        var boss = new RaidBattleDB { CurrentBossHP = 1, CurrentBossAIPhase = 0 };
        return kind switch
        {
            "map" => BattleSettingFactory.CreateAdventure(campaign.GetStageInfo(1011101)!, Unit(),
                new HexaUnit { EntityId = 9, Id = 50001 }),
            "sub-stage" => BattleSettingFactory.CreateSubAdventure(campaign.GetStageInfo(1011102)!, 1),
            "event" => BattleSettingFactory.CreateSubAdventure(DataManager.Need<EventContentData>().StageInfos
                .First(static stage => stage.GroundId != 0), 1),
            "lesson" => BattleSettingFactory.CreateTutorialAdventure(1010001),
            "story" => BattleSettingFactory.CreateOtherBattle(20, 1012, BattleTypes.ScenarioMode, EchelonType.Scenario, 1, null),
            "daily dungeon" => BattleSettingFactory.CreateOtherBattle(33001, 1021, BattleTypes.WeekDungeonChaserA,
                EchelonType.WeekDungeonChaserA, 1, null),
            "school dungeon" => BattleSettingFactory.CreateOtherBattle(35001, 1023, BattleTypes.SchoolDungeonA, EchelonType.SchoolDungeonA,
                1, null),
            "arena" => BattleSettingFactory.CreateArena(Rival(1), Rival(2), 7),
            "raid" => BattleSettingFactory.CreateSingleRaid(raid, boss, 1, null),
            "raid, second boss" => BattleSettingFactory.CreateSingleRaid(raid, new() { RaidBossIndex = 1, CurrentBossAIPhase = 0 }, 1,
                null),
            "raid on three grounds" => BattleSettingFactory.CreateEliminateRaid(new() { UniqueId = 31101 }, boss, 1, null),
            "world raid" => BattleSettingFactory.CreateWorldRaidSetting(new() { UniqueId = 36301, GroupId = 3 }, false, true, boss, 1,
                null),
            "world raid with a lent team" =>
                BattleSettingFactory.CreateWorldRaidSetting(new() { UniqueId = 36209, GroupId = 2 }, false, true, boss, 1, null),
            "time attack" => BattleSettingFactory.CreateTimeAttackSetting(new() { SeasonId = 1 }, 32101, 1, 1, null, null),
            "conquest" => BattleSettingFactory.CreateConquestBattle(815102, 815002, 1, 801, null, 0, false),
            _ => throw new ArgumentOutOfRangeException(nameof(kind)),
        };
    }

    /// <summary>
    /// Health is a rate in ten-thousandths: Kaya enters with half of hers, and Mirae with none.
    /// </summary>
    private static HexaUnit Unit() =>
        new() { EntityId = 1, IsPlayer = true, HpInfos = new() { [Ren] = 10000, [Kaya] = 5000, [Mirae] = 0, [Saffi] = 10000 } };

    /// <summary>
    /// Both sides of the arena get the account's own attack team. They differ in account id and
    /// nickname only.
    /// </summary>
    private static ArenaUserDB Rival(long id)
    {
        var user = new ArenaUserDB { AccountServerId = id, Level = 25, NickName = $"{id}", TeamSettingDB = { MapId = 1 } };
        user.TeamSettingDB.Sync(Account.EchelonInfo.GetEchelon(EchelonType.ArenaAttack, 1).DB);
        return user;
    }

    [Theory]
    [InlineData("map")]
    [InlineData("sub-stage")]
    [InlineData("event")]
    [InlineData("lesson")]
    [InlineData("story")]
    [InlineData("daily dungeon")]
    [InlineData("school dungeon")]
    [InlineData("arena")]
    [InlineData("raid")]
    [InlineData("raid, second boss")]
    [InlineData("raid on three grounds")]
    [InlineData("world raid")]
    [InlineData("world raid with a lent team")]
    [InlineData("time attack")]
    [InlineData("conquest")]
    public void Each_kind_is_fought_to_its_end_alike_for_one_seed(string kind)
    {
        var ends = new List<(BattleEndType, int, long?)>();
        // Sets up and fights the same battle twice with one seed. A source of chance outside the
        // seed would show as a different end, frame or damage.
        for (var i = 0; i < 2; i++)
        {
            var setting = Create(kind);
            setting.RandomSeed = 5;
            // Makes sure that the stage has a time limit before the battle is run.
            Assert.True(setting.BattleDurationInFrame > 0);
            var summary = HeadlessBattle.Run(setting);
            ends.Add((summary.EndType, summary.EndFrame, summary.Group01Summary?.TotalDamageGivenApplied));
        }
        Assert.NotEqual(BattleEndType.None, ends[0].Item1);
        // A missing summary gives null, which isn't greater than 0, so it fails here as well.
        Assert.True(ends[0].Item3 > 0);
        Assert.Equal(ends[0], ends[1]);
    }

    /// <summary>Else one story would ask for a handful of defeats, and nothing that is owned helps there.</summary>
    [Fact]
    public void The_team_that_a_story_lends_beats_its_boss()
    {
        // Fetches the boss's full health, since the single point that Create gives would make the
        // victory prove nothing.
        Assert.True(DataManager.Need<WorldRaidData>().TryGetLocalBossMaxHP(36209, 0, out var strength));
        var setting = BattleSettingFactory.CreateWorldRaidSetting(new() { UniqueId = 36209, GroupId = 2 }, false, true,
            new() { CurrentBossHP = strength, CurrentBossAIPhase = 0 }, 1, null);
        // Started by hand rather than through Run, because automatic skill use is switched on
        // between the start and the finish.
        var run = new HeadlessBattle(setting);
        run.Start();
        run.Input.SetAutoUse(true);
        Assert.True(run.Finish().IsPlayerWin);
    }

    /// <summary>A team that is set by itself suits the enemies that wait there.</summary>
    [Theory]
    [InlineData("sub-stage", UIFormation.From.SubStage, 1011102)]
    [InlineData("daily dungeon", UIFormation.From.WeekDungeonChaserA, 33001)]
    [InlineData("school dungeon", UIFormation.From.SchoolDungeonA, 35001)]
    [InlineData("time attack", UIFormation.From.TimeAttackDungeon, 32101)]
    [InlineData("raid", UIFormation.From.Raid, 30101)]
    [InlineData("conquest", UIFormation.From.Conquest, 815102)]
    public void The_formation_knows_the_ground_of_the_battle(string kind, UIFormation.From from, long stage) =>
        Assert.Equal(Create(kind).GroundUniqueId, FormationStage.GroundOf(from, stage));

    /// <summary>A map has many fights: that of its first enemy speaks for all.</summary>
    [Fact]
    public void The_formation_knows_a_ground_for_every_map()
    {
        var campaign = DataManager.Need<CampaignData>();
        // Campaign, event and story stages are brought into one sequence of pairs. The casts give
        // the three parts the same tuple type, which Concat needs.
        var stages = campaign.GetAllStage().Select(row => (From: UIFormation.From.Campaign, Info: campaign.GetStageInfo(row.Id)))
            .Concat(DataManager.Need<EventContentData>().StageInfos.Select(static stage =>
                (UIFormation.From.EventContent, (CampaignStageInfo?)stage)))
            .Concat(DataManager.Need<ScenarioData>().GetAllStoryStrategyStageInfo().Select(static stage =>
                (UIFormation.From.StoryStrategy, (CampaignStageInfo?)stage)));
        // Stages without a strategy map are passed over. For the others the map's name is the
        // message if the ground isn't found.
        foreach (var (from, stage) in stages)
            if (stage?.StrategyMap is { Length: > 0 } map)
                Assert.True(DataManager.Need<GroundData>().TryGetValue(FormationStage.GroundOf(from, stage.UniqueId), out _), map);
    }

    /// <summary>Students are chosen for the coin of which the stage pays most, then by how much of it they bring.</summary>
    [Theory]
    [InlineData(10008, 40, 2000)]
    [InlineData(10006, 40, 500)]
    [InlineData(10002, 12, 1500)]
    [InlineData(10001, 0, 0)]
    public void A_team_for_an_event_begins_with_those_who_bring_its_coins(long student, long coins, long share)
    {
        // One stage serves all four cases, so the results differ by student alone. 10001 brings
        // nothing to it and gets 0 for both values.
        Assert.True(DataManager.Need<EventContentData>().TryGetStageInfo(8181701, out var stage));
        Assert.Equal((coins, share), EventContentService.BestBonusOf(stage, student));
    }

    [Fact]
    public void Who_has_no_health_left_or_is_lost_stays_out()
    {
        // Mirae's rate of 0 in Unit leaves her out, and the others start with the health they had
        // on the map.
        Assert.Equal([(Ren, 10000), (Kaya, 5000), (Saffi, 10000)],
            Create("map").LeftTeam!.Starters.Select(hero => (hero.ServerId, hero.InitialHPRate.RawValue)));
        Account.EchelonInfo.Sync(Team(EchelonType.Adventure, Ren, Lost, 0, Saffi));
        Account.EchelonInfo.Sync(Team(EchelonType.Raid, Ren, Lost, 0, Saffi));
        foreach (var kind in new[] { "sub-stage", "raid" })
            Assert.Equal([(Ren, 0), (Saffi, 3)], Create(kind).LeftTeam!.Starters.Select(hero => (hero.ServerId, hero.LineIndex)));
    }

    [Fact]
    public void The_boss_index_picks_the_ground_and_the_stage_counts_its_own_bosses()
    {
        // The two raids differ in RaidBossIndex alone, 0 against 1, and that picks the first or
        // the second ground.
        Assert.Equal(("Raid_King_1_15", "Raid_King_2_15"), (Create("raid").GroundStageName, Create("raid, second boss").GroundStageName));
        // An index counted from 0: the stage of the first kind ends with its second boss, the one
        // with the lent team has a single boss.
        Assert.Equal((1, 0), (Create("world raid").RaidSetting!.LastBossIndex,
            Create("world raid with a lent team").RaidSetting!.LastBossIndex));
        // With the lent team the sides are numbered 0 and 1, with the account's own team 1 and 2.
        // Code that compares team ids can't count on one fixed number for the player.
        Assert.Equal((0, 1, 1, 2),
            (Create("world raid with a lent team").LeftTeam!.TeamId, Create("world raid with a lent team").RightTeam!.TeamId,
            Create("world raid").LeftTeam!.TeamId, Create("world raid").RightTeam!.TeamId));
    }

    [Fact]
    public void A_stage_without_its_row_has_no_time()
    {
        // Stage 1 stands for an id without a row. The factory still returns a setting, with a
        // duration of 0, instead of throwing.
        Assert.Equal(0, BattleSettingFactory.CreateOtherBattle(1, 1021, BattleTypes.WeekDungeonBlood, EchelonType.WeekDungeonBlood, 1,
            null).BattleDurationInFrame);
        Assert.Equal(0, BattleSettingFactory.CreateConquestBattle(1, 1021, 1, 801, null, 0, false).BattleDurationInFrame);
    }

    [Fact]
    public void A_stored_battle_is_fought_like_the_first()
    {
        foreach (var kind in new[] { "arena", "school dungeon" })
        {
            var setting = Create(kind);
            // Stored before either battle is run, so that nothing the fight changes in the setting
            // can reach the copy.
            var stored = BattleSettingFactory.CreateFromJson(Zorv.Core.JsonService.SerializePlainObject(setting));
            Assert.Equal(setting.LeftTeam!.HandCount, stored.LeftTeam!.HandCount);
            // Equal end frames show that the copy kept what steers the fight, including the seed
            // that the setting came with.
            Assert.Equal(HeadlessBattle.Run(setting).EndFrame, HeadlessBattle.Run(stored).EndFrame);
        }
    }

    /// <summary>Where a borrowed student stands is told by the kind of place and its number.</summary>
    [Fact]
    public void Borrowed_students_fight_for_a_tile()
    {
        // The lent student has server id 77, which isn't in the account's own inventory, and
        // UniqueId 10002, which none of the six has. So she can't be mistaken for one of them.
        var lent = new AssistCharacterDB
        {
            AssistCharacterServerId = 77,
            AccountId = 8,
            UniqueId = 10002,
            StarGrade = 5,
            Level = 30,
            EchelonType = EchelonType.Conquest
        };
        Account.ClanAssistInventory.Sync([lent], null);
        // She takes the second slot under her lent server id. The assist inventory is filled
        // first, so that the id can be resolved.
        Account.EchelonInfo.Sync(Team(EchelonType.Conquest, Ren, 77, Mirae, Saffi));
        var setting = BattleSettingFactory.CreateConquestBattle(815102, 815002, 1, 801, lent, 0, false);
        Assert.Equal([10001, 10002, 10004, 10005], setting.LeftTeam!.Starters.Select(hero => hero.HeroId));
        // Slot type 0 with index 1 is the second of the main slots, where 77 was put.
        Assert.Equal((0, 1), (setting.ClanAssistUseInfo!.Single().EchelonSlotType, setting.ClanAssistUseInfo!.Single().EchelonSlotIndex));

        // The list of teams that fought last keeps her place.
        var recent = FormationPresetSaveData.CreateDB(Account.EchelonInfo.GetEchelon(EchelonType.Conquest, 1));
        // The saved list holds hero ids, not server ids, so 77 has to come out as 10002 in the
        // second place.
        Assert.Equal([10001, 10002, 10004, 10005], recent.StrikerUniqueIds);
        Assert.Equal(10001, recent.LeaderUniqueId);
    }
}
