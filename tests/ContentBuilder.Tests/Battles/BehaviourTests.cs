/*
 * Runs headless battles frame by frame and checks what fighters, cover and bosses do by themselves
 * or under a forced order. The test runner builds the class anew for each test case, so each one
 * gets its own battle from the field initializer and three fighters from the constructor. A test
 * sets state directly on these objects, steps with Wait or Suffer where the battle's own update
 * has to react, and then asserts; several tests assert without a step because the effect must be
 * immediate. Boss tests build a boss with Boss and replace its behaviour rows with Teach, except
 * the last, which spawns one through the battle.
 */
using Zorv.Battles;
using Zorv.Core;
using Zorv.Data;
using Zorv.Tables;
using Fighter = Zorv.Battles.Character;
using TableCatalog = Zorv.Tables.TableCatalog;

namespace Zorv.ContentBuilder.Tests.Battles;

/// <summary>What characters do on their own, in cover and under orders. Both sides are still far apart.</summary>
[Collection("design tables")]
public class BehaviourTests
{
    /// <summary>
    /// Field initializers run before the constructor body, so the battle already exists when the
    /// constructor steps it. Auto use is off here; a test that needs other settings begins a battle
    /// of its own.
    /// </summary>
    private readonly HeadlessBattle run = Fights.Begin("Harbour_1", autoUse: false);
    private readonly Fighter ren, kaya, visor;

    public BehaviourTests()
    {
        // The frame counts in the tests start after these ten steps, so a change here shifts the
        // moment at which each of them sets in.
        Wait(10);
        kaya = run.Battle.PlayerGroup.ActiveCharacters[0];
        ren = run.Battle.PlayerGroup.ActiveCharacters[1];
        visor = run.Battle.EnemyGroup.ActiveCharacters[0];
    }

    private void Wait(int frames)
    {
        for (var frame = 0; frame < frames; frame++)
            run.Step();
    }

    /// <summary>
    /// The frames are how long the status lasts, not how long the method waits. It runs a single
    /// step, so that the status has been through one update when the caller goes on.
    /// </summary>
    private void Suffer(Fighter target, HeroStatus status, int frames)
    {
        target.AddStatus(new StatusParams(status, frames, null, false));
        Wait(1);
    }

    /// <summary>
    /// Lowering is stretched to 20 frames so that the stun surely falls into it: two steps in, ren
    /// is idle and locked. The whole test takes 2 + 1 + 8 + 5 = 16 steps, so simply waiting out the
    /// 20 frames cannot make it pass.
    /// </summary>
    [Fact]
    public void Who_is_stunned_while_lowering_the_weapon_walks_on_afterwards()
    {
        ((NewNormalAttackAction)ren.SkillProcessor.FindSkillAction(SkillSlot.NormalAttack01,
            false)!).AnimationFrames["AttackReadyEndDuration"] = 20;
        ren.IsWeaponMounted = true;
        ren.IsForceIdle = true;
        Wait(2);
        Assert.Equal((BehaviorType.Idle, true), (ren.CurrentBehavior, ren.ActionLock.IsLocked));
        Suffer(ren, HeroStatus.Stunned, 5);
        ren.IsWeaponMounted = false;
        // One step in Suffer and these eight outlast the stun of five frames. Ren must still be
        // idle, because the forced idle has not been lifted yet.
        Wait(8);
        Assert.Equal(BehaviorType.Idle, ren.CurrentBehavior);
        ren.IsForceIdle = false;
        // With the forced idle gone, a lock left behind by the broken-off lowering is what would
        // still hold ren in place.
        Wait(5);
        Assert.NotEqual(BehaviorType.Idle, ren.CurrentBehavior);
    }

    /// <summary>The fallen make room.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_fight_that_fills_without_end_is_ended(bool theyFall)
    {
        var battle = run.Battle;
        var point = battle.Ground.Stage.Sections[0].AllEnemySpawnPoints[0];
        // Eight waves of 50 make 400 spawns. When they are to fall, all living enemies but the
        // first take damage equal to their full hit points after each wave. ToArray takes a copy
        // first, so the loop does not walk a list that the damage may change.
        Action fill = () =>
        {
            for (var wave = 0; wave < 8; wave++)
            {
                for (var i = 0; i < 50; i++)
                    battle.GroundEntitySpawner.SpawnEntity(point, 0, static _ => { });
                Wait(2);
                // The fight goes on while one of them stands.
                foreach (var fallen in theyFall ? battle.EnemyGroup.AliveCharacters.Skip(1).ToArray() : [])
                    fallen.ApplyDamage(fallen.MaxHitPoint, null!, FontType.Damage);
                Wait(2);
            }
        };
        if (theyFall)
        {
            fill();
            // The 400 spawned and those who were there before are still counted as active,
            // although nearly all have fallen. The same number standing must raise the exception,
            // so the limit cannot be a limit on this count.
            Assert.True(battle.AllActiveCharacters.Count > 400);
        }
        else
            Assert.Contains("fight at once", Assert.Throws<BattleException>(fill).Message);
    }

    [Fact]
    public void Supporters_who_bring_more_supporters_come_to_an_end()
    {
        var side = run.Battle.PlayerGroup;
        Assert.Throws<DataException>(() =>
        {
            // The same supporter is added again and again until the exception comes. The bound of
            // 400 only makes the test end, and fail, if it does not come.
            for (var i = 0; i < 400; i++)
                side.AddSupporter(run.Battle, side.Supporters[0]);
        });
    }

    [Fact]
    public void Who_has_risen_again_did_not_fall()
    {
        // A battle of 60 frames lets Finish reach the summary soon after the fall and the return.
        var brief = Fights.Begin("Harbour_1", change: setting => setting.BattleDurationInFrame = 60);
        brief.StepWhile(battle => battle.CurrentFrame < 10);
        var fallen = brief.Battle.PlayerGroup.ActiveCharacters[1];
        fallen.AddStatus(new StatusParams(HeroStatus.Dead, int.MaxValue, null, false));
        // DeadFrame stays below zero until the fall has been recorded. Taking the status away
        // earlier would leave nothing for the summary to get wrong.
        brief.StepWhile(_ => fallen.DeadFrame < 0);
        fallen.RemoveStatus(HeroStatus.Dead);
        Assert.All(brief.Finish().Group01Summary!.Heroes, hero => Assert.False(hero.IsDead));
    }

    [Fact]
    public void Cover_is_kept_from_point_to_point_and_lost_to_the_next_who_comes()
    {
        var obstacle = run.Battle.GroundObstacles.First(obstacle => obstacle.PlayerPoints.Count > 1);
        var (first, second) = (obstacle.PlayerPoints[0].GroundNode, obstacle.PlayerPoints[1].GroundNode);
        // Both points belong to one obstacle, so leaving the second for the first must not cut the
        // link that the first call made.
        ren.SetNearestGroundNode(second);
        ren.SetNearestGroundNode(first);
        Assert.Equal((obstacle, null), (ren.LinkedObstacle, kaya.LinkedObstacle));
        // Kaya steps on the very node where ren stands. The cover passes to her and ren loses it,
        // though he has not moved.
        kaya.SetNearestGroundNode(first);
        Assert.Equal((null, obstacle), (ren.LinkedObstacle, kaya.LinkedObstacle));
        // Destruction cuts kaya's link at once, but she stays in the obstacle's list until she
        // moves to another node. Ren, who comes to a point of the wreck afterwards, gets no link
        // and is not added to the list.
        obstacle.DestroyObstacle();
        ren.SetNearestGroundNode(second);
        Assert.Equal((null, null), (ren.LinkedObstacle, kaya.LinkedObstacle));
        // The wreck forgets a fighter that walks on.
        Assert.Equal([kaya], obstacle.OccupyingCharacters);
        // When the last fighter leaves the wreck, the list becomes null and not empty, so whoever
        // reads it must allow for null.
        kaya.SetNearestGroundNode(second);
        Assert.Null(obstacle.OccupyingCharacters);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void Who_stands_behind_two_covers_keeps_the_one_that_is_left(int destroyed)
    {
        var crates = run.Battle.GroundObstacles.FindAll(obstacle => obstacle.PlayerPoints.Count > 0);
        // Giving both points the same node is what puts one fighter behind two covers.
        crates[1].PlayerPoints[0].GroundNode = crates[0].PlayerPoints[0].GroundNode;
        kaya.SetNearestGroundNode(crates[0].PlayerPoints[0].GroundNode);
        crates[destroyed].DestroyObstacle();
        // The index 1 - destroyed names the other cover: 0 gives 1, and 1 gives 0. Whichever cover
        // kaya is linked to at first, one of the two cases destroys that one and the other case
        // destroys the spare.
        Assert.Equal(crates[1 - destroyed], kaya.LinkedObstacle);
        crates[1 - destroyed].DestroyObstacle();
        Assert.Null(kaya.LinkedObstacle);
    }

    [Fact]
    public void A_vehicle_cuts_no_corner_beside_what_is_closed_to_it()
    {
        var grid = run.Battle.Ground.Grid;
        var start = ren.NearestGroundNode!;
        // Seen from the start, the way runs through (0, 0), (0, 2), (1, 4) and (1, 6). With
        // nothing closed, all between the ends can be dropped.
        List<GroundNode> way = [start, grid[start.X, start.Y + 2]!, grid[start.X + 1, start.Y + 4]!, grid[start.X + 1, start.Y + 6]!];
        List<GroundNode> Shortened(bool isVehicle) => AStarSearch.OptimizePath(way, ren, grid, null, isVehicle)!;
        Assert.Equal([start, way[3]], Shortened(true));
        // The node at (1, 1) lies beside the straight line, which is only a sixth of a node aside
        // at that height. A fighter on foot may still go straight, while the vehicle has to keep
        // the bend at (0, 2).
        grid[start.X + 1, start.Y + 1]!.TSSBlocked = true;
        Assert.Equal([start, way[3]], Shortened(false));
        Assert.Contains(way[1], Shortened(true));
    }

    [Fact]
    public void A_rover_breaks_only_the_crates_in_its_way()
    {
        var battle = run.Battle;
        var row = DataManager.Need<CharacterData>().GetCharacterData("Rover");
        var rover = battle.SpawnTSSCharacter(new Vec2(0, 1), HeroSettingFactory.Create(row.Id, 3, 1, 1, 1, 1, 1, 0, 0), ren, null);
        // The rover is set down on each obstacle in turn, not driven there, so that no route can
        // spare it one of them.
        foreach (var obstacle in battle.GroundObstacles)
        {
            rover.SetPosition(obstacle.Position2D);
            rover.SetNearestGroundNode(obstacle.NearestGroundNode);
        }
        // Distinct leaves one pair for each name and outcome. Three pairs therefore mean that
        // obstacles of one name all fared alike: had a single crate survived, a fourth pair would
        // appear.
        Assert.Equal([("Cover_Barrier", false), ("Cover_Crates", true), ("Cover_Sandbags", false)],
            battle.GroundObstacles.Select(obstacle => (obstacle.Name, obstacle.IsDestroyed)).Distinct().Order());
    }

    [Fact]
    public void Shots_pass_over_a_wreck_at_once()
    {
        var obstacle = run.Battle.Ground.Stage.CurMapSection!.Obstacles[0];
        ren.TargetContainer.SetTarget(BehaviorType.NormalAttack01, visor, null);
        // The two nodes lie 1.5 before and 1.5 behind the obstacle along its own direction, so the
        // line between them crosses it.
        var (grid, way) = (run.Battle.Ground.Grid, obstacle.Direction * 1.5f);
        var (near, far) = (grid.NearestNode(obstacle.Position2D - way)!, grid.NearestNode(obstacle.Position2D + way)!);
        var height = obstacle.Data!.ObstacleHeightType;
        try
        {
            // The height is written to the obstacle's data and not to the obstacle itself. It is
            // put back in the finally block, even when an assertion fails, so that no other reader
            // of that data finds it changed.
            obstacle.Data.ObstacleHeightType = ObstacleHeightType.High;
            Assert.False(ren.PathFinder.IsLineOfFireBetweenPositions(near, far, null));
            obstacle.DestroyObstacle();
            // No step is run after the destruction, so a line of fire that is only renewed by the
            // next update would fail here.
            Assert.True(ren.PathFinder.IsLineOfFireBetweenPositions(near, far, null));
        }
        finally
        {
            obstacle.Data.ObstacleHeightType = height;
        }
    }

    [Fact]
    public void An_order_given_in_the_middle_of_a_jump_is_followed()
    {
        var goal = run.Battle.Ground.Grid.NearestNode(ren.Position2D + new Vec2(2, 0))!;
        // The test does not clear the flag itself. The order has to bring ren to the goal within
        // five steps all the same.
        ren.IsOnJump = true;
        ren.SetCurrentForceMoveCommandInfo(new ForceMoveCommandInfo(run.Battle, goal, ForceMoveCommandInfo.PrioritySkill, true, true, false,
            Vec2.Zero));
        Wait(5);
        Assert.Equal(goal, ren.NearestGroundNode);
    }

    [Fact]
    public void Cover_that_drives_off_frees_the_ground()
    {
        var grid = run.Battle.Ground.Grid;
        var place = grid.NearestNode(ren.Position2D + new Vec2(0, 4))!;
        // The second coordinate of the ground position becomes the third of the space position,
        // and the height between them is 0.
        var cover = run.Battle.SpawnTSSObstacle("Cover_Crates", new Vec3(place.Position2D.X, 0, place.Position2D.Y), new Vec3(0, 0, 1),
            true);
        var goal = grid.NearestNode(place.Position2D + new Vec2(0, 6))!;
        Assert.NotEqual(GroundNodeType.WalkAble, place.NodeType);
        // The cover is sent to a node six further on. The old node must be free when the call
        // returns, as no step follows.
        cover.SetNearestGroundNodeAndDirection(run.Battle, goal, new Vec2(0, 1), 100);
        Assert.Equal(GroundNodeType.WalkAble, place.NodeType);
    }

    [Fact]
    public void A_skill_that_both_forms_share_gains_its_range_once()
    {
        var action = ren.SkillProcessor.FindSkillAction(SkillSlot.ExSkill01, false)!;
        // The same action object is now registered for both forms. A correction applied once for
        // each entry would add 200 instead of 100.
        ren.RegisterAction(action, true, false);
        var range = action.Range;
        ren.ApplySkillRangeCorrection(new StatCorrection(0, BasisPoint.One, 0, BasisPoint.One, 100, BasisPoint.One, false));
        Assert.Equal(range + 100, action.Range);
    }

    [Fact]
    public void Of_two_skills_that_are_ready_one_is_used_and_the_other_waits()
    {
        var pack = ren.SkillProcessor.FindSkillPack(SkillSlot.PublicSkill01, false)!;
        // The second slot gets the action of the first, so that both become ready together.
        ren.RegisterSkill(SkillSlot.PublicSkill02, false, NewSkillDataRepository.Instance.FindActive(pack.Excel.GroupId, 1)!, pack.Action,
            1, true);
        var checks = new[] { pack.AutoUseCheck!, ren.SkillProcessor.FindSkillPack(SkillSlot.PublicSkill02, false)!.AutoUseCheck! };
        // Stepping stops after the first step in which either check has counted a use. Had both
        // skills been used in that step, the counts would be 1 and 1.
        run.StepWhile(_ => checks.All(check => check.CurrentTriggerCount == 0));
        Assert.Equal([1, 0], checks.Select(check => check.CurrentTriggerCount));
    }

    // Bosses. Theirs are built by hand: the sample world has one with few rows.

    private T Boss<T>(Func<EntityId, CharacterExcel, BattleEntityStat, CharacterAIExcel, T> create) where T : RaidBossCharacter
    {
        // The caller's function picks the type of boss and its last argument, while the row, the
        // statistics and the behaviour data are the same for all.
        var row = DataManager.Need<CharacterData>().GetCharacterData("Lanternking");
        var boss = create(run.Battle.Provider.NextId(BattleEntityType.Character), row,
            BattleEntityStatFactory.CreateCharacterStat(row.Id, 1, 1), DataManager.Need<CharacterData>().GetAIData(row.CharacterAIId));
        boss.SetBattleCache(run.Battle);
        boss.InitHitPoint();
        return boss;
    }

    private static void Teach(Fighter boss,
        params (long Phase, ExternalBTTrigger Trigger, string Argument, ExternalBehavior Behavior, string BehaviorArgument)[] rows)
    {
        // The rows go through the table builder and the parser, so the boss gets real row objects,
        // as it would from the design tables.
        var table = DataManager.ParseFlatData<BossExternalBTExcelTable>(TableFile.Build(TableCatalog.Find("BossExternalBT")!,
            [.. rows.Select(row => new Dictionary<string, object?>
        {
            ["AIPhase"] = row.Phase, ["ExternalBTNodeType"] = ExternalBTNodeType.Sequence, ["ExternalBTTrigger"] = row.Trigger,
            ["TriggerArgument"] = row.Argument,
            ["BehaviorRate"] = 10000L, ["ExternalBehavior"] = row.Behavior, ["BehaviorArgument"] = row.BehaviorArgument,
        })]));
        // The boss's own table is emptied in place, so only the rows given here can act.
        var known = boss.ExternalBTExcelsByArgumentByTriggerByPhaseTable!;
        known.Clear();
        foreach (var row in table.Rows())
        {
            known.TryAdd(row.AIPhase, []);
            known[row.AIPhase].TryAdd(row.ExternalBTTrigger, []);
            // Phase and trigger entries are shared between rows, but Add throws if two rows agree
            // in phase, trigger and argument. Each row stands in a group of its own.
            known[row.AIPhase][row.ExternalBTTrigger].Add(row.TriggerArgument, [[row]]);
        }
    }

    [Fact]
    public void What_hits_the_others_hits_the_dummy_once()
    {
        var dummy = Boss((id, row, stat, ai) => new DummyRaidBossCharacter(run.Battle, id, row, stat, ai, 0));
        dummy.ConnectedCharacters.Add(visor);
        var (before, full) = (visor.HitPoint, dummy.HitPoint);
        run.Battle.Push(new DamageEffectData
        {
            GroupId = "Trial",
            TemplateId = "Trial",
            Level = 1,
            ApplyRate = 10000,
            Category = LogicEffectCategory.Attack,
            Amount = 500
        }
            .ToLogicEffectValue().CreateEffect(new EffectSource(ren, visor, visor, "Trial", 0, SkillSlot.NormalAttack01, 0,
                visor.Position2D, ren.Position2D, Vec2.Zero, null))!);
        // The pushed effect is carried out in this step. The first assertion makes sure that visor
        // lost anything at all, or else the second could hold as 0 = 0; a dummy hit twice would
        // lose double.
        Wait(1);
        Assert.True(before > visor.HitPoint);
        Assert.Equal(before - visor.HitPoint, full - dummy.HitPoint);
    }

    [Fact]
    public void Rows_that_fill_the_gauge_they_watch_come_to_an_end()
    {
        var boss = Boss((id, row, stat, ai) => new RaidBossCharacter(run.Battle, id, row, stat, ai, 0));
        Teach(boss, (0, ExternalBTTrigger.CheckActiveGaugeOver, "0", ExternalBehavior.AddActiveGauge, "1"));
        // Each added point sets off the same row again, and this must stop by itself. The setter
        // does it without a step. Setting 0 a second time shows that the row can still act after
        // the first run was cut off.
        foreach (var gauge in new[] { 0, 0 })
        {
            boss.CurrentActiveGauge = gauge;
            Assert.InRange(boss.CurrentActiveGauge, 1, 200);
        }
    }

    [Fact]
    public void A_boss_who_returns_to_a_phase_keeps_its_old_clock_too()
    {
        var boss = Boss((id, row, stat, ai) => new RaidBossCharacter(run.Battle, id, row, stat, ai, 1));
        Teach(boss, (0, ExternalBTTrigger.CheckPeriod, "1000", ExternalBehavior.AddActiveGauge, "1"),
            (0, ExternalBTTrigger.None, "", ExternalBehavior.ForceChangePhase, "1, 0"),
            (1, ExternalBTTrigger.None, "", ExternalBehavior.ForceChangePhase, "0, 0"));
        // The boss begins in phase 1 and goes to 0, 1 and 0 again, so it enters phase 0 twice.
        for (var change = 0; change < 3; change++)
            boss.TriggerEventReceived(ExternalBTTrigger.None, null);
        Assert.Equal(0, boss.AIPhase);
        // After a second and two frames each period has passed once. The clock from the first
        // entry and the one from the second add a point each, which makes 2.
        Wait(LogicGameTime.LogicFramePerSecond + 2);
        Assert.Equal(2, boss.CurrentActiveGauge);
    }

    /// <summary>The boss hears that he is hit, and so when he must change his ways.</summary>
    [Fact]
    public void A_boss_who_is_called_back_acts_and_hears_again()
    {
        var battle = run.Battle;
        var point = (SpawnPoint)battle.Ground.Stage.Sections[0].AllEnemySpawnPoints[0];
        // The template has to be changed before the spawn. This boss comes through the spawner,
        // because it must stand in the enemy group to be found and revived.
        point.SpawnData.SpawnTemplateId = "Lanternking";
        battle.GroundEntitySpawner.SpawnEntity(point, 0, static _ => { });
        Wait(2);
        var boss = battle.EnemyGroup.AliveCharacters.First(IsBoss);
        // The status lasts practically without end, so it is the command and not the passing of
        // time that brings the boss back.
        Suffer(boss, HeroStatus.Dead, int.MaxValue);
        Assert.False(boss.Alive);
        new ReviveCommand(GroupTag.Group01, boss.EntityId).Execute(battle);
        Wait(2);
        Assert.True(boss.Alive);
        var phase = boss.AIPhase;
        // Seven tenths are taken by multiplying first: 1000 gives 700, and 300 remain. The effect
        // pushed next is the hit the boss must hear of to choose another phase.
        boss.ApplyDamage(boss.HitPoint * 7 / 10, null, FontType.Damage);
        battle.Push(new DamageEffectData
        {
            GroupId = "Trial",
            TemplateId = "Trial",
            Level = 1,
            ApplyRate = 10000,
            Category = LogicEffectCategory.Attack,
            Amount = 500
        }
            .ToLogicEffectValue().CreateEffect(new EffectSource(ren, boss, boss, "Trial", 0, SkillSlot.NormalAttack01, 0, boss.Position2D,
                ren.Position2D, Vec2.Zero, null))!);
        Wait(2);
        Assert.NotEqual(phase, boss.AIPhaseToChange);

        static bool IsBoss(Fighter fighter) => fighter.ExternalBTExcelsByArgumentByTriggerByPhaseTable is not null;
    }
}
