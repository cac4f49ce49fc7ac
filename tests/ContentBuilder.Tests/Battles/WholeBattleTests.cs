/*
 * Plays sample battles to their end, or to a chosen frame, and checks who wins, for what reason
 * and when. Most tests get a started run from Fights.Begin, which can vary stage, team, type and
 * setting, and then take the summary from Finish or watch each frame through StepWhile. Where
 * something must happen before the start, a HeadlessBattle is made by hand. Two tests play
 * nothing: one compares raid tables with stage files, the other feeds grids to GroundFactory. The
 * tables must be loaded before any stage is looked up.
 */
using Zorv.Battles;
using Zorv.Core;
using Zorv.Data;
using Zorv.Tables;
using TableCatalog = Zorv.Tables.TableCatalog;

namespace Zorv.ContentBuilder.Tests.Battles;

[Collection("design tables")]
public class WholeBattleTests
{
    public static TheoryData<string> Stages()
    {
        // xUnit asks for this data before the test body runs, so the tables have to be loaded here
        // already.
        SampleBattle.LoadTables();
        // A great opponent is worn down by several teams.
        return [.. SampleBattle.Stages().Select(known => known.Stage).Where(stage => !stage.StartsWith("Arena", StringComparison.Ordinal)
            && !stage.StartsWith("Raid_", StringComparison.Ordinal))];
    }

    [Theory]
    [MemberData(nameof(Stages))]
    public void A_good_team_wins_with_its_skills_and_a_weak_one_loses(string stage)
    {
        var won = Fights.Begin(stage).Finish();
        Assert.True(won is { IsPlayerWin: true, EndType: BattleEndType.Clear }, $"{stage}: {won.EndType}");
        // On a map several fights follow one another: each is short.
        var isShort = stage.StartsWith("Map_", StringComparison.Ordinal);
        // In seconds: a map fight may take 8 to 120, any other 25 to 120. A win that comes too
        // quickly fails as well.
        Assert.InRange(won.Seconds(), isShort ? 8 : 25, 120);
        // Uses by fighters and supporters are added up, so it doesn't matter who of the team
        // acted.
        Assert.True(won.Group01Summary!.Heroes.Concat(won.Group01Summary.Supporters).Sum(hero => hero.ExSkillUseCount) >= (isShort ? 1 : 3),
            "hardly any skill was used");

        // The weak team is only tried on the longer stages.
        if (isShort)
            return;
        var lost = Fights.Begin(stage, team: Fights.WeakTeam).Finish();
        Assert.True(lost is { IsPlayerWin: false, EndType: BattleEndType.AllNearlyDead }, $"{stage}: {lost.EndType}");
        Assert.All(lost.Group01Summary!.Heroes, hero => Assert.True(hero.IsDead));
    }

    [Theory]
    [InlineData("Street_2", BattleTypes.WeekDungeonBlood)]
    [InlineData("Street_2", BattleTypes.EventContent)]
    [InlineData("Harbour_Boss", BattleTypes.SingleRaid)]
    [InlineData("Harbour_Boss", BattleTypes.MultiRaid)]
    [InlineData("Harbour_Boss", BattleTypes.WorldRaid)]
    public void Other_kinds_of_battle_are_won_as_well(string stage, BattleTypes type)
    {
        var run = Fights.Begin(stage, type: type);
        var wasGroggy = false;
        // Being groggy passes, and the summary isn't asked about it, so each frame is looked at
        // and |= keeps what was seen once.
        run.StepWhile(battle =>
        {
            wasGroggy |= battle.AllAliveCharacters.Exists(character => character.HasStatus(HeroStatus.Groggy));
            return battle.GameState != BattleLogicState.Finished;
        });
        Assert.Equal((true, BattleEndType.Clear), (run.Battle.BattleSummary.IsPlayerWin, run.Battle.BattleSummary.EndType));
        // In a raid of many the server adds up their points.
        Assert.Equal(run.Battle is SingleRaidBattle, wasGroggy);
        // The damage must equal the boss's full strength exactly: a last blow that exceeds what he
        // has left may not add more, and no hit may go missing.
        if (run.Battle is RaidBattle raid)
            Assert.Equal(run.Battle.EnemyGroup.ActiveCharacters.Find(enemy => enemy is RaidBossCharacter)!.MaxHitPoint,
                raid.CurrentBossPlayerDamage);
    }

    /// <summary>The fall of the last boss that is named wins. One more after him would turn the victory into a defeat.</summary>
    [Fact]
    public void Each_raid_names_all_bosses_whom_its_stage_sends()
    {
        SampleBattle.LoadTables();
        var (raids, characters) = (DataManager.Need<RaidData>(), DataManager.Need<CharacterData>());
        // Raids and world raids keep their bosses differently, one as a list of ids and one as a
        // length. Both are brought to the same tuple so that one loop can check them.
        var named = raids.GetAllStageInfos(ContentType.Raid).Concat(raids.GetAllStageInfos(ContentType.EliminateRaid))
            .Select(static stage => (stage.Id, stage.GroundId, Count: stage.BossCharacterIds.Length))
            .Concat(DataManager.Need<WorldRaidData>().GetStageList()
                .Select(static stage => (stage.Id, stage.GroundId, Count: stage.BossCharacterIdLength)));
        foreach (var (id, ground, count) in named)
        {
            var stage = GroundFactory.LoadStage(DataManager.Need<GroundData>().Get(ground).StageFileName(0));
            // Counts spawn points whose character is a boss by the character table. Sections
            // without spawn groups count as empty, and ordinary enemies are left out.
            var sent = stage.Sections!.SelectMany(static section => section.EnemySpawnPointGroupList ?? [])
                .SelectMany(static group => group.SpawnPoints).OfType<SpawnPoint>()
                .Count(point => characters.GetCharacterData(point.SpawnData.SpawnTemplateId!).TacticEntityType == TacticEntityType.Boss);
            Assert.True(sent == count, $"the raid {id} names {count} bosses, and {sent} come");
        }
    }

    /// <summary>Without strength, but not yet fallen when the time is over, he would be beaten in a fight that is lost.</summary>
    [Fact]
    public void A_boss_falls_in_time_or_still_stands()
    {
        // The first fight has the stage's own time limit and tells in which frame it ends. The
        // four limits from last - 3 to last then cut the same fight off around the boss's fall.
        // This only works while the same seed gives the same course.
        var last = Fight(0).CurrentFrame;
        for (var limit = last - 3; limit <= last; limit++)
        {
            var battle = Fight(limit);
            // Both must agree for each limit: no strength left means won, and any strength left
            // means lost.
            var hasFallen = battle.EnemyGroup.ActiveCharacters.Find(static enemy => enemy is RaidBossCharacter)!.HitPoint == 0;
            Assert.True(hasFallen == battle.BattleSummary.IsPlayerWin, $"{battle.BattleSummary.EndType} after {limit} of {last} frames");
        }

        static Battle Fight(int limit)
        {
            // The limit is written into the setting before the battle is made from it. 0 keeps the
            // stage's own.
            var setting = SampleBattle.Create("Raid_Tide_10", 1, level: 90, type: BattleTypes.SingleRaid)!;
            if (limit > 0)
                setting.BattleDurationInFrame = limit;
            var run = new HeadlessBattle(setting);
            run.Start();
            run.Input.SetAutoUse(true);
            run.Finish();
            return run.Battle;
        }
    }

    [Fact]
    public void In_the_arena_equal_teams_win_by_turns()
    {
        // Eight seeds, of which the player's side has to win at least one and at most seven, so
        // neither side may win them all.
        var results = Enumerable.Range(1, 8).Select(seed => Fights.Begin("Arena_1", seed).Finish()).ToList();
        Assert.All(results, result => Assert.NotEqual(BattleEndType.TimeOut, result.EndType));
        Assert.InRange(results.Count(result => result.IsPlayerWin), 1, 7);
    }

    [Fact]
    public void Time_runs_out()
    {
        // The end must come in frame 300 itself, neither one earlier nor one later.
        var summary = Fights.Begin("Street_1", change: setting => setting.BattleDurationInFrame = 300).Finish();
        Assert.Equal((false, BattleEndType.TimeOut, 300), (summary.IsPlayerWin, summary.EndType, summary.EndFrame));
    }

    /// <summary>A script can stop the timer for good.</summary>
    [Fact]
    public void A_battle_that_never_ends_is_given_up()
    {
        var run = Fights.Begin("Street_1");
        // With the timer stopped, only the longest allowed battle is left to end the run.
        run.Battle.GameTime.SetTimeout(true);
        run.Step();
        Assert.False(run.IsOver);
        // The clock is set ahead by hand instead of playing that long. Both frames get the same
        // value, one past the limit.
        run.Battle.GameTime.CurrentFrame = run.Battle.GameTime.TimeoutFrame = HeadlessBattle.LongestBattle + 1;
        Assert.True(run.IsOver);
    }

    [Fact]
    public void A_battle_that_ends_before_it_begins_is_over()
    {
        var run = new HeadlessBattle(SampleBattle.Create("Street_1", 1)!);
        // Start is bypassed here so that the end can come between preparing and beginning. Begin
        // must not wake the finished battle again.
        run.Battle.Prepare();
        run.Battle.EndBattle(BattleEndType.Clear);
        run.Battle.Begin();
        Assert.True(run.IsOver);
    }

    /// <summary>A rider gives up with the others, and so does a student that a skill calls back meanwhile.</summary>
    [Theory]
    [InlineData("Juno")]
    [InlineData("Rover")]
    [InlineData("Pell")]
    public void Giving_up_loses(string helper)
    {
        // The third member decides the case: with Rover somebody rides, with Pell a fallen student
        // is called back, and with Juno neither happens.
        var run = Fights.Begin("Street_1", team: ["Kaya", "Ren", helper]);
        var group = run.Battle.PlayerGroup;
        group.PlayerSkillCardManager.IsAutoUseSummonTSS = true;
        run.StepWhile(battle => battle.CurrentFrame < 100);
        // She falls about 100 frames before the team gives up, so that the call back is still
        // under way at that moment.
        if (helper == "Pell")
            group.ActiveCharacters[1].ApplyDamage(long.MaxValue, null, FontType.Damage);
        run.StepWhile(battle => battle.CurrentFrame < 200);
        Assert.Equal(helper == "Rover", group.ActiveCharacters.Exists(student => student.IsInteractWithTSS));
        // Listening starts only now, so a revival before frame 200 would be missed and Pell's case
        // would fail. It has to come after giving up.
        var isCalledBack = false;
        run.Battle.CharacterRevived += (_, _) => isCalledBack = true;
        run.Input.GiveUp();
        var summary = run.Finish();
        Assert.Equal((false, true, helper == "Pell"), (summary.IsPlayerWin, summary.IsAbort, isCalledBack));
        // Giving up takes effect within about 120 frames, even when somebody returns meanwhile.
        Assert.InRange(summary.EndFrame, 200, 320);
    }

    [Fact]
    public void Both_sides_take_cover_reload_and_change_their_targets()
    {
        // Gathered over both stages together, so it is enough if each side takes cover and reloads
        // in one of them.
        var (covered, reloaded) = (new HashSet<GroupTag>(), new HashSet<GroupTag>());
        foreach (var stage in new[] { "Street_1", "Harbour_1" })
        {
            var run = Fights.Begin(stage);
            var targets = new Dictionary<Zorv.Battles.Character, HashSet<EntityId>>();
            run.StepWhile(battle =>
            {
                foreach (var character in battle.AllAliveCharacters)
                {
                    // TryAdd succeeds only when a character is seen for the first time. That gives
                    // one handler each, also to those who arrive later, instead of a new one every
                    // frame.
                    if (targets.TryAdd(character, []))
                        character.AmmoReloaded += (_, _) => reloaded.Add(character.GroupTag);
                    if (character.LinkedObstacle is not null)
                        covered.Add(character.GroupTag);
                    if (character.MainTarget is BattleEntity target)
                        targets[character].Add(target.EntityId);
                }
                return battle.GameState != BattleLogicState.Finished;
            });
            // Checked for each stage by itself: every student must have aimed at three or more
            // different targets.
            Assert.All(run.Battle.PlayerGroup.ActiveCharacters,
                student => Assert.True(targets[student].Count > 2, $"{student.EntityId} kept to {targets[student].Count} targets"));
        }
        // A hash set promises no order, hence the sorting before the comparison.
        Assert.Equal([GroupTag.Group01, GroupTag.Group02], covered.Order());
        Assert.Equal([GroupTag.Group01, GroupTag.Group02], reloaded.Order());
    }

    [Fact]
    public void The_boss_changes_his_ways_when_half_of_his_strength_is_gone()
    {
        var run = Fights.Begin("Harbour_Boss");
        // Stays 0 if no phase ever changes, which fails the range below. With several changes the
        // last one counts.
        long strengthLeft = 0;
        run.Battle.CharacterPhaseChanged += (_, args) => strengthLeft = run.Battle.FindCharacter(args.EntityId)!.HitPointRate.RawValue;
        var summary = run.Finish();
        Assert.InRange(strengthLeft, 3000, 6000);
        // At least one enemy must have used an EX skill twice or more.
        Assert.Contains(summary.Group02Summary!.Heroes, enemy => enemy.ExSkillUseCount >= 2);
    }

    /// <summary>The second column of a grid of two by two is column 1.</summary>
    [Theory]
    [InlineData(2, 2, 1, null)]
    [InlineData(2, 2, 1, "0 wide", 0f)]
    [InlineData(2, 2, 2, "Node 0 lies at (2, 0)")]
    [InlineData(0, 2, 0, "0 by 2 cells")]
    [InlineData(70_000, 70_000, 0, "70000 by 70000 cells")]
    public void A_grid_says_what_is_wrong_with_it(int columns, int rows, int x, string? expected, float gap = 1)
    {
        // The single node always lies in row 0, so only its column can be out of range: of two
        // columns, 1 is the last and 2 is refused. In the largest case 70000 times 70000 is
        // 4,900,000,000, which in 32 bits would wrap to 605,032,704 and look like a possible size.
        var node = new Dictionary<string, object?> { ["X"] = x, ["Y"] = 0 };
        // The row is packed into a table's bytes, so MakeGrid gets its input in the form it reads.
        var bytes = TableFile.Build(TableCatalog.All.First(table => table.Root.Name == "GroundGridFlat"),
            [new Dictionary<string, object?> { ["X"] = columns, ["Y"] = rows, ["Gap"] = gap, ["Nodes"] = new[] { node } }]);
        // No expected message means the grid is good, and the node must then be found at its own
        // place.
        if (expected is null)
            Assert.NotNull(GroundFactory.MakeGrid(bytes)[x, 0]);
        else
            Assert.Contains(expected, Assert.Throws<DataException>(() => GroundFactory.MakeGrid(bytes)).Message);
    }

    [Theory]
    [InlineData("Harbour_Boss", "Lanternking_Public_Damage")]
    [InlineData("Harbour_Boss", "Lanternking_Public_Burn")]
    [InlineData("Raid_Tide_15", "Undertow_Public_Flood")]
    [InlineData("Raid_Bell_15", "Bellwarden_Public_Stun")]
    public void A_bosss_own_skill_reaches_somebody(string stage, string effect)
    {
        var run = Fights.Begin(stage, team: SampleBattle.RecommendedTeam);
        var isHit = false;
        // A hit counts only if it landed and came from the named effect, so other damage by the
        // boss doesn't pass the test.
        run.Battle.LogicEffectProcessor.LogicEffectHit += (_, args) => isHit |= args.IsHit && args.Effect.GroupId == effect;
        // The end of the battle also stops the loop, so a skill that never lands fails the test
        // instead of stepping on.
        run.StepWhile(battle => !isHit && battle.GameState != BattleLogicState.Finished);
        Assert.True(isHit);
    }
}
