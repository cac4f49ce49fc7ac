/*
 * Follows a world raid season with two bosses from the tables to what the player sees: the state
 * of each boss, the notice of a locked season, and the health bar of a stage. Load builds the
 * whole season and returns it, and each test calls it first, because the later lookups go to the
 * loaded WorldRaidData. WorldRaidProgress then combines the season, the server's boss list, the
 * player's stage history and a date.
 */
using Zorv.Game.Tests.Data;

namespace Zorv.Game.Tests.Accounts;

/// <summary>How far a player is with two bosses: the first has a last part of his own, the second waits for him.</summary>
[Collection("Static game data")]
public sealed class WorldRaidTests : IDisposable
{
    /// <summary>
    /// First and Second are boss group ids; Story is the id of a stage within the first group.
    /// </summary>
    private const long First = 1, Second = 2, Story = 19;

    private readonly TablesInMemory tables = new();

    public void Dispose() => tables.Dispose();

    private WorldRaidSeasonInfo Load()
    {
        // Each stage has three bosses. Their health of 1000, 2000 and 3000 adds up to the 6000
        // that the health test expects.
        static object Stage(long id, long group, bool isStory = false) => new
        {
            Id = id,
            WorldRaidBossGroupId = group,
            IsRaidScenarioBattle = isStory,
            GroundId = 4L,
            BossCharacterId = new[] { 90L, 91L, 92L },
        };
        tables.WithConstants().With("Currency", new { ID = 1L, CurrencyType = "Gold" })
            .With("Ground", new { Id = 4L, LevelBoss = 1L }).With("Character", new { Id = 90L }, new { Id = 91L }, new { Id = 92L })
            .With("CharacterStat", new { CharacterId = 90L, MaxHP1 = 1000L }, new { CharacterId = 91L, MaxHP1 = 2000L },
                new { CharacterId = 92L, MaxHP1 = 3000L })
            .With("EventContentSeason", new
            {
                EventContentId = 814L,
                EventContentType = "WorldRaid",
                EventContentOpenTime = "2024-01-10",
                EventContentCloseTime = "2024-01-20",
                ExtensionTime = "2024-01-25",
            })
            .With("WorldRaidSeasonManage", new
            {
                SeasonId = 7L,
                EventContentId = 814L,
                EnterTicket = "Gold",
                OpenRaidBossGroupId = new[] { First, Second },
                BossSpawnTime = new[] { "2024-01-12", "2024-01-12" },
                EliminateTime = new[] { "2024-01-18", "2024-01-18" },
            })
            .With("WorldRaidBossGroup", new { Id = 1L, WorldRaidBossGroupId = First },
                new { Id = 2L, WorldRaidBossGroupId = Second, AnotherBossKilled = new[] { First } })
            .With("WorldRaidStage", Stage(11, First), Stage(Story, First, isStory: true), Stage(21, Second));
        // World raid rows name Gold, ground 4, characters 90 to 92 and event 814, so the data
        // behind those names is loaded first.
        tables.Load<CurrencyData>();
        tables.Load<GroundData>();
        tables.Load<CharacterData>();
        tables.Load<EventContentData>();
        var raids = tables.Load<WorldRaidData>();
        raids.DataPreprocessing();
        return raids.TryGetSeasonInfo(7, out var season) ? season : throw new InvalidOperationException();
    }

    /// <summary>
    /// Both bosses appear on the 12th and their time ends on the 18th; the event closes on the
    /// 20th. The second boss also needs the first one beaten, story stage included. On the 13th
    /// with no health left the first is at "story", and the second stays "ahead" until that stage
    /// is won. On the 19th the first reaches "story" with 500 health left, because his time is up.
    /// </summary>
    [Theory]
    [InlineData(11, 500, false, "ahead", "ahead", "neither has come")]
    [InlineData(13, 500, false, "up", "ahead", "the second waits, although his time has come")]
    [InlineData(13, 0, false, "story", "ahead", "his last part counts, too")]
    [InlineData(13, 0, true, "beaten", "up", "now the way is free")]
    [InlineData(19, 500, false, "story", "ahead", "his time is over before he has fallen")]
    [InlineData(21, 500, true, "beaten", "beaten", "after the season nobody is fought")]
    public void A_boss_goes_on_with_his_health_his_time_and_those_before_him(int day, long health, bool isStoryWon, string first, string second,
        string why)
    {
        var season = Load();
        // The second boss has 500 health in every row, so a change in his state comes from the
        // date or from the first boss.
        WorldRaidBossListInfoDB Boss(long group, long left) =>
            new() { GroupId = group, WorldBossDB = new() { HP = left }, LocalBossDBs = [new() { GroupId = group }] };
        // The only history entry is the story stage, so the row's flag alone decides whether the
        // last part has been won.
        var progress = new WorldRaidProgress(season, [Boss(First, health), Boss(Second, 500)],
            [new() { GroupId = First, UniqueId = Story, IsScenario = true, IsCleardEver = isStoryWon }], new DateTime(2024, 1, day));
        Assert.True((first, second) == (StateOf(First), StateOf(Second)), why);

        // The order of the questions matters, since the first one answered with yes names the
        // state. "beaten" is simply what remains, so it also covers a boss with health left after
        // the season.
        string StateOf(long id)
        {
            DataManager.Need<WorldRaidData>().TryGetGroupInfo(id, out var group);
            return progress.IsAhead(group!) ? "ahead" : progress.IsUp(group!) ? "up" : progress.IsStoryBossAlive(group!) ? "story" : "beaten";
        }
    }

    /// <summary>An account at the row's own level stays outside.</summary>
    [Fact]
    public void A_locked_season_tells_the_first_level_that_opens_it()
    {
        var season = Load();
        // These rows are added after the season has loaded but before the two loads below that
        // read them. The notice is found by the hash of its name, and its {0} takes the level.
        tables.With("WorldRaidCondition", new { Id = 3L, AfterWhenDate = "", AccountLevel = 90L })
            .With("LocalizeCode", new { Key = XXHashService.CalculateHash("OPEN_CONDITION_NOTICE_001"), Kr = "Lv.{0}", Jp = "Lv.{0}" });
        tables.Load<LocalizeData>();
        Assert.True(tables.Load<OpenConditionData>().TryGetWorldRaidConditionInfo(3, out var condition));
        // The row's level itself is not enough: 90 fails and 91 passes. That is why the notice
        // says 91 and not the 90 of the table.
        Assert.Equal((false, true), (condition!.IsLevelReached(90), condition.IsLevelReached(91)));
        Assert.Equal(OpenCondition.Lock, WorldRaidObject.CheckWorldRaidOpenCondition(season, condition, out var missing));
        Assert.Equal(["Lv.91"], missing);
    }

    [Fact]
    public void Health_is_that_of_all_bosses_of_a_stage()
    {
        Load();
        DataManager.Need<WorldRaidData>().TryGetStageInfo(11, out var stage);
        var boss = new WorldRaidLocalBossDB { RaidBattleDB = new() { RaidBossIndex = 1, CurrentBossHP = 500 } };
        // The index counts from 0, so the boss with 1000 has fallen, the second has 500 left and
        // the third is unhurt: 500 + 3000 = 3500 of 6000.
        WorldRaidObject.GetLocalBossHp(boss, stage!, out var whole, out var left);
        Assert.Equal((6000, 3500), (whole, left));
        // Without a local boss nobody has fought yet, and the full health is left.
        WorldRaidObject.GetLocalBossHp(null, stage!, out _, out left);
        Assert.Equal(6000, left);
    }
}
