/*
 * Effects are fired by hand into a running battle, and the tests read what they did to hit points,
 * stats and statuses. xUnit makes a new instance for each test case, so each starts with its own
 * battle on the same stage, stepped ten frames by the constructor. Send turns effect data into an
 * effect, pushes it and steps one frame; Wait steps further. Time passes only through these steps,
 * so the frames a test counts include the one inside Send. Some tests put statuses on a fighter
 * directly, where the order of death, parry and return matters.
 */
using Zorv.Battles;
using Zorv.Core;
using Zorv.Tables;
using Fighter = Zorv.Battles.Character;

namespace Zorv.ContentBuilder.Tests.Battles;

/// <summary>What skills do to those they hit. Both sides are still far apart, so nothing else disturbs them.</summary>
[Collection("design tables")]
public class CombatTests
{
    /// <summary>
    /// Frames in one second. Durations in effect data are in milliseconds, so 1000 there runs out
    /// after about this many steps, while StatusParams takes its duration in frames.
    /// </summary>
    private const int Second = LogicGameTime.LogicFramePerSecond;

    /// <summary>
    /// Automatic skill use is off, so the students play no skill cards on their own while a test
    /// measures.
    /// </summary>
    private readonly HeadlessBattle run = Fights.Begin("Harbour_1", autoUse: false);
    private readonly Fighter ren, kaya, visor, pailer;

    public CombatTests()
    {
        Wait(10);
        // The places in these lists decide whom the tests mean by each name. Another team order or
        // another first wave on the stage would change the fighters, and with them the armour and
        // side that the tests count on.
        kaya = run.Battle.PlayerGroup.ActiveCharacters[0];
        ren = run.Battle.PlayerGroup.ActiveCharacters[1];
        visor = run.Battle.EnemyGroup.ActiveCharacters[0];
        pailer = run.Battle.EnemyGroup.ActiveCharacters[2];
    }

    private void Wait(int frames)
    {
        for (var frame = 0; frame < frames; frame++)
            run.Step();
    }

    /// <summary>Takes hold in the next frame.</summary>
    private void Send(LogicEffectData data, Fighter from, Fighter to, string skill = "Ren_Normal",
        SkillSlot slot = SkillSlot.NormalAttack01)
    {
        // The caller's object is written to, so the same data can be sent again, as the parry and
        // mark tests do. Damage_over_time_ticks finds its own hits by the group "Trial". Rates are
        // in ten-thousandths, so 10000 applies without chance.
        data.GroupId = "Trial";
        data.TemplateId = "Trial";
        data.Level = 1;
        data.ApplyRate = 10000;
        // The key of the skill may be too large for an int; unchecked keeps its bits instead of
        // throwing. The skill need not belong to the sender: Ren_Normal stands in for Visor's
        // shots too.
        run.Battle.Push(data.ToLogicEffectValue()
            .CreateEffect(new EffectSource(from, to, to, "Trial", unchecked((int)SkillDataFile.KeyOf(skill)), slot, 0,
            to.Position2D, from.Position2D, Vec2.Zero, null))!);
        run.Step();
    }

    /// <summary>
    /// Without critical hits, and with defence and bullet type off unless asked for, only the
    /// stability draw changes the amount. A penetration rate of 10000 lets the whole defence power
    /// count, as the first test's expected factor shows.
    /// </summary>
    private static DamageEffectData Damage(long amount, bool defence = false, bool bullets = false) => new()
    {
        Category = LogicEffectCategory.Attack,
        CriticalCheck = DamageCriticalType.Never,
        Amount = amount,
        ApplyDefense = defence,
        DefensePenetrationRate = 10000,
        ApplyBulletType = bullets,
    };

    /// <summary>
    /// Adds half of the target's own attack power (5000 of 10000) for 1000 ms; for this end
    /// condition the time is given as text. It must be dispellable for the dispel test.
    /// </summary>
    private static StatChangeEffectData Stronger(int channel = 0) => new()
    {
        Category = LogicEffectCategory.Buff,
        StatType = StatType.AttackPower,
        TargetCoefficientAmount = 5000,
        Dispellable = true,
        Channel = channel,
        EndCondition = EndCondition.Duration,
        EndConditionArgumentFirst = "1000",
        RemoveCondition = EndCondition.None,
    };

    /// <summary>
    /// The loss must lie between the weakest and the strongest draw. With a stability point of 120
    /// and a rate of 2000, weakest would be 1 - 0.5 + 0.2 = 0.7, so a plain shot of 500 may take
    /// 348 to 501.
    /// </summary>
    [Fact]
    public void Defence_and_armour_change_what_a_shot_does()
    {
        // Both are of level 5, whose factor is 120. The draw may take away a part of the power, which is the same for every shot of hers.
        var weakest = 1 - 120.0 / (120 + ren.CurrentStat[StatType.StabilityPoint]) + ren.CurrentStat[StatType.StabilityRate] / 10000.0;
        // The share of a shot that defence lets through: a defence power of 40 would give 120 /
        // 160 = 0.75.
        var defended = 120.0 / (120 + pailer.CurrentStat[StatType.DefensePower]);
        foreach (var (target, defence, bullets, factor) in new[]
        {
            (visor, false, false, 1.0),
            (pailer, true, false, defended),
            (pailer, false, true, 2.0), // piercing shots against heavy armour
            (visor, false, true, 1.0),
            (pailer, true, true, 2 * defended),
        })
        {
            // Read anew for each case, as the shots add up on the same two targets.
            var before = target.HitPoint;
            Send(Damage(500, defence, bullets), ren, target);
            // The margins of 2 and 1 leave room for rounding on the way to whole hit points.
            Assert.InRange(before - target.HitPoint, (long)(500 * weakest * factor) - 2, (long)(500 * factor) + 1);
        }
    }

    /// <summary>
    /// The first shot takes at most 200 of the shield's 300, so at least 100 are left to soften the
    /// second, which can then cost no more than 900 hit points.
    /// </summary>
    [Fact]
    public void A_shield_breaks_before_hit_points_are_lost_and_ends_with_its_time()
    {
        var full = visor.HitPoint;
        ShieldEffectData Shield() => new() { Category = LogicEffectCategory.Buff, BaseAmount = 300, Duration = 1000 };
        Send(Shield(), visor, visor);
        Send(Damage(200), ren, visor);
        Assert.Equal(full, visor.HitPoint);
        Send(Damage(1000), ren, visor);
        Assert.InRange(full - visor.HitPoint, 500, 1000 - 100);

        var left = visor.HitPoint;
        Send(Shield(), visor, visor);
        // One frame more than the shield's 1000 ms. The first shield was broken above, so a loss
        // of at least 80 from the next shot shows that the second one has run out unused.
        Wait(Second + 1);
        Send(Damage(100), ren, visor);
        Assert.InRange(left - visor.HitPoint, 80, 100);
    }

    /// <summary>
    /// The wound must be deeper than 300, or the first heal would already be cut off at the maximum
    /// and the exact difference would not show.
    /// </summary>
    [Fact]
    public void Heals_fill_up_to_the_brim()
    {
        Send(Damage(1000), visor, ren);
        var hurt = ren.HitPoint;
        Send(new HealEffectData { Category = LogicEffectCategory.Heal, Amount = 300 }, kaya, ren);
        Assert.Equal(300, ren.HitPoint - hurt);
        Send(new HealEffectData { Category = LogicEffectCategory.Heal, Amount = 100_000 }, kaya, ren);
        Assert.Equal(ren.MaxHitPoint, ren.HitPoint);
    }

    [Fact]
    public void A_buff_lasts_its_time_or_until_it_is_dispelled()
    {
        var usual = kaya.CurrentStat[StatType.AttackPower];
        Send(Stronger(), ren, kaya);
        Wait(1);
        Assert.Equal(usual * 1.5, kaya.CurrentStat[StatType.AttackPower], 1.0);
        // With the frame in Send and the one waited before, this makes Second - 3 frames: just
        // inside the buff's time. The eight frames that follow lead to Second + 5, just past it.
        Wait(Second - 5);
        Assert.NotEqual(usual, kaya.CurrentStat[StatType.AttackPower]);
        Wait(8);
        Assert.Equal(usual, kaya.CurrentStat[StatType.AttackPower]);

        // The check comes only four frames after this buff was sent, far too early for its time to
        // have ended it, so the dispel must have done it.
        Send(Stronger(), ren, kaya);
        Wait(1);
        Send(new DispelEffectData { Category = LogicEffectCategory.Debuff, DispelTarget = LogicEffectCategory.Buff, DispelCount = 9 },
            visor, kaya);
        Wait(1);
        Assert.Equal(usual, kaya.CurrentStat[StatType.AttackPower]);
    }

    /// <summary>
    /// Kaya shares, then gets a buff herself, and Ren must gain from it. Ren's share must end with
    /// the buff's own 1000 ms, whether the sharing ends by time, by hits or not at all; the 5000 ms
    /// of the first case outlast the test.
    /// </summary>
    [Theory]
    [InlineData(EndCondition.Duration, "5000", "")]
    [InlineData(EndCondition.None, "", "")]
    [InlineData(EndCondition.HitCount, "Normal,Ex", "2")]
    public void Who_shares_her_buffs_does_so_however_the_sharing_ends(EndCondition end, string first, string second)
    {
        var usual = ren.CurrentStat[StatType.AttackPower];
        Send(new ForceApplyStatChangeToAllyEffectData
        {
            Category = LogicEffectCategory.Buff,
            CategoryCondition = LogicEffectCategory.Buff,
            Range = 100_000,
            Channel = 1,
            EndCondition = end,
            EndConditionArgumentFirst = first,
            EndConditionArgumentSecond = second,
        }, kaya, kaya);
        Send(Stronger(2), kaya, kaya);
        Wait(3);
        Assert.True(ren.CurrentStat[StatType.AttackPower] > usual);
        Wait(Second + 3);
        Assert.Equal(usual, ren.CurrentStat[StatType.AttackPower]);
    }

    /// <summary>
    /// The place is noted once the stun has begun, since Ren may still move before. The next look
    /// comes Second - 2 frames after the push and the last one at Second + 6, on either side of the
    /// 1000 ms.
    /// </summary>
    [Fact]
    public void The_stunned_stand_still_for_their_time_unless_they_are_immune()
    {
        StatusAddEffectData Status(HeroStatus status) =>
            new() { Category = LogicEffectCategory.Debuff, TargetStatus = status, Duration = 1000 };
        Send(Status(HeroStatus.Stunned), visor, ren);
        Wait(1);
        var place = ren.Position2D;
        Assert.Equal(BehaviorType.Stunned, ren.CurrentBehavior);
        Wait(Second - 4);
        Assert.Equal((BehaviorType.Stunned, place), (ren.CurrentBehavior, ren.Position2D));
        Wait(8);
        Assert.NotEqual(BehaviorType.Stunned, ren.CurrentBehavior);

        // The immunity must be on her before the stun arrives. Kaya serves here because she has
        // not been stunned before.
        Send(Status(HeroStatus.ImmuneStunned), kaya, kaya);
        Wait(1);
        Send(Status(HeroStatus.Stunned), visor, kaya);
        Wait(1);
        Assert.NotEqual(BehaviorType.Stunned, kaya.CurrentBehavior);
    }

    /// <summary>Whichever frame the next parry comes in, and were it the one in which the last one ends.</summary>
    [Fact]
    public void A_parry_holds_for_as_long_as_it_is_renewed()
    {
        // The same data is sent twice a round, and each Send makes a new effect from it. Parameter
        // names the skill type that she is immune to.
        var parry = new StatusAddWithStringParameterEffectData
        {
            Category = LogicEffectCategory.Buff,
            TargetStatus = HeroStatus.ImmuneDamageBySkillType,
            Parameter = "Normal",
            Duration = 1000,
        };
        // Eight gaps, from four frames before the first parry's end to three after it, so the
        // renewal also falls on the very frame of the end. Half a second after the renewal the
        // first parry has run out in all of them, yet the immunity must hold; a second later it
        // must be gone, which also gives the next round a clean start.
        for (var gap = Second - 4; gap < Second + 4; gap++)
        {
            Send(parry, kaya, kaya, slot: SkillSlot.PublicSkill01);
            Wait(gap);
            Send(parry, kaya, kaya, slot: SkillSlot.PublicSkill01);
            Wait(Second / 2);
            Assert.True(kaya.HasImmune(SkillType.Normal), $"renewed after {gap} frames");
            Wait(Second);
            Assert.False(kaya.HasImmune(SkillType.Normal));
        }
    }

    [Fact]
    public void A_mark_draws_fire_for_as_long_as_it_is_renewed()
    {
        // The rounds go as for the parry, but the mark is looked up in the table of the marked
        // fighter's own group. The table must be empty after a round, or the next one would pass
        // on a leftover entry.
        var mark = new StatusAddWithParameterEffectData
        {
            Category = LogicEffectCategory.Debuff,
            TargetStatus = HeroStatus.ConcentratedTarget,
            Parameter = 100_000,
            Duration = 1000,
        };
        // Keeps damage from felling the bearer of the mark in the course of the eight rounds.
        visor.AddStatus(new StatusParams(HeroStatus.ImmuneDamageAll, false));
        for (var gap = Second - 4; gap < Second + 4; gap++)
        {
            Send(mark, kaya, visor);
            Wait(gap);
            Send(mark, kaya, visor);
            Wait(Second / 2);
            Assert.True(visor.CharacterGroup.ConcentratedTargetTable.ContainsKey(visor), $"renewed after {gap} frames");
            Wait(Second);
            Assert.Empty(visor.CharacterGroup.ConcentratedTargetTable);
        }
    }

    /// <summary>Whatever else runs out on its bearer, and were it in the frame before.</summary>
    [Fact]
    public void A_taunt_is_over_when_its_time_is()
    {
        // Counts how often the end of a taunt is announced. One is due per round, so the sum after
        // a round is gap + 3: 1 after the first, with gap -2, and 5 after the last.
        var told = 0;
        visor.StatusRemoved += (_, e) => told += e.Status == HeroStatus.Taunted ? 1 : 0;
        for (var gap = -2; gap <= 2; gap++)
        {
            // Blind runs out from two frames after the taunt to two frames before it, so the ends
            // meet once in the middle round. Neither may hide the other's end.
            visor.AddStatus(new StatusParams(HeroStatus.Blind, Second, kaya, false));
            visor.AddStatus(new StatusParams(HeroStatus.Taunted, Second + gap, kaya, false));
            Wait(Second / 2);
            Assert.Equal(kaya, visor.LastTaunt);
            Wait(Second);
            Assert.Null(visor.LastTaunt);
            Assert.Equal(gap + 3, told);
        }
    }

    /// <summary>
    /// 2000 ms at a period of 500 give four ticks, or five if one falls on both the start and the
    /// end. The three seconds outlast the effect, and the handler is in place before it is sent.
    /// </summary>
    [Fact]
    public void Damage_over_time_ticks()
    {
        var ticks = 0;
        run.Battle.LogicEffectProcessor.LogicEffectHit += (_, args) => ticks += args.Effect.GroupId == "Trial" ? 1 : 0;
        Send(new DamageOverTimeEffectData
        {
            Category = LogicEffectCategory.Debuff,
            Amount = 100,
            Duration = 2000,
            Period = 500,
            DefensePenetrationRate = 10000
        }, ren, pailer);
        Wait(3 * Second);
        Assert.InRange(ticks, 4, 5);
    }

    /// <summary>
    /// Both shots are far above the hit points of anybody here. A dying student already counts as
    /// not alive, though she is not dead yet.
    /// </summary>
    [Fact]
    public void Enemies_fall_at_once_and_students_lie_down_first()
    {
        Send(Damage(1_000_000), ren, visor);
        Send(Damage(1_000_000), visor, ren);
        Wait(1);
        Assert.Equal((true, true), (visor.HasStatus(HeroStatus.Dead), ren.HasStatus(HeroStatus.Dying)));
        Assert.False(ren.Alive);
        // Not longer: a helper may call her back.
        for (var i = 0; i < 4 * Second && !ren.HasStatus(HeroStatus.Dead); i++)
            Wait(1);
        Assert.True(ren.HasStatus(HeroStatus.Dead));
        Assert.DoesNotContain(ren, run.Battle.AllAliveCharacters);
    }

    /// <summary>Its condition may be met from the start.</summary>
    [Theory]
    [InlineData("0", StageTopography.Outdoor)]
    [InlineData("9", StageTopography.Indoor)]
    public void The_stage_takes_its_own_terrain_back(string reloads, StageTopography expected)
    {
        // Sets the stage's own terrain to Outdoor, which must come back when the override ends. A
        // count of 0 reloads is met at once, while 9 can't be reached in the one frame that Send
        // steps, so Indoor still holds.
        run.Battle.Setting.StageTopography = StageTopography.Outdoor;
        Send(new OverrideStageTopographyEffectData
        {
            StageTopography = StageTopography.Indoor,
            EndCondition = EndCondition.ReloadCount,
            EndConditionArgumentFirst = reloads,
        }, ren, visor);
        Assert.Equal(expected, run.Battle.StageTopography);
    }

    [Fact]
    public void A_parry_that_came_too_late_is_none_after_she_was_called_back()
    {
        // Made by hand instead of by Send, because the status has to be put on her after she is
        // dead.
        var parry = new StatusAddWithStringParameterEffectData
        {
            TargetStatus = HeroStatus.ImmuneDamageBySkillType,
            Parameter = "Normal",
            Duration = 1000,
        }.ToLogicEffectValue().CreateEffect(new EffectSource(kaya, kaya, kaya, "Trial", 1, SkillSlot.PublicSkill01, 0, Vec2.Zero, Vec2.Zero,
            Vec2.Zero, null));
        // Death without an end of its own: it lasts until RemoveStatus, which is the calling back.
        // The two seconds between are twice the parry's time, so she must return without it.
        kaya.AddStatus(new StatusParams(HeroStatus.Dead, int.MaxValue, visor, false));
        kaya.AddStatus(new StatusParams((StatusAddEffect)parry!));
        Wait(2 * Second);
        kaya.RemoveStatus(HeroStatus.Dead);
        Wait(1);
        Assert.Equal((true, false), (kaya.Alive, kaya.HasImmune(SkillType.Normal)));
    }

    /// <summary>
    /// The effect answers a hit on its bearer with damage of its own, so a shot counts twice: two
    /// hits after the first. After death and return only the shot itself may count, which makes
    /// three; four would mean that the effect had lived on. Its 20 seconds rule out that it simply
    /// expired.
    /// </summary>
    [Fact]
    public void Nothing_that_lasted_on_her_works_on_after_she_was_called_back()
    {
        Send(new DamageByHitEffectData
        {
            Category = LogicEffectCategory.Debuff,
            TriggerType = HitTriggerType.Damaged,
            Amount = 100,
            Duration = 20_000,
            MaxDamageRate = 10000,
            DefensePenetrationRate = 10000,
        }, visor, kaya, "Visor_Public");
        var hits = 0;
        run.Battle.LogicEffectProcessor.DamageProcessed += (_, args) => hits += args.TargetId == kaya.EntityId ? 1 : 0;
        Send(Damage(10), visor, kaya);
        Wait(3);
        Assert.Equal(2, hits);
        kaya.AddStatus(new StatusParams(HeroStatus.Dead, int.MaxValue, visor, false));
        Wait(1);
        kaya.RemoveStatus(HeroStatus.Dead);
        Wait(1);
        Send(Damage(10), visor, kaya);
        Wait(3);
        Assert.Equal(3, hits);
    }

    /// <summary>
    /// The link to a cover must survive in a state that moving on can undo. Ren's node serves as
    /// the place away from the cover, so it must not belong to one itself.
    /// </summary>
    [Fact]
    public void Who_is_called_back_behind_a_cover_leaves_it_when_she_goes_on()
    {
        var cover = run.Battle.GroundObstacles.First(obstacle => obstacle.PlayerPoints.Count > 0);
        kaya.SetNearestGroundNode(cover.PlayerPoints[0].GroundNode);
        Assert.Equal(cover, kaya.LinkedObstacle);
        kaya.AddStatus(new StatusParams(HeroStatus.Dead, int.MaxValue, visor, false));
        Wait(1);
        kaya.RemoveStatus(HeroStatus.Dead);
        Wait(1);
        Assert.True(kaya.Alive);
        kaya.SetNearestGroundNode(ren.NearestGroundNode);
        Assert.Null(kaya.LinkedObstacle);
    }

    [Fact]
    public void A_side_that_fell_can_be_called_back()
    {
        var group = run.Battle.EnemyGroup;
        // The list is asked again after each shot, as the fallen drop out of it. The loop ends
        // when nobody on that side is alive.
        while (group.AliveCharacters.FirstOrDefault() is Fighter enemy)
            Send(Damage(1_000_000), ren, enemy);
        group.Revive();
        Wait(5);
        Assert.True(group.HasSurvivor);
        Assert.Equal(visor.MaxHitPoint, visor.HitPoint);
    }

    /// <summary>Mirae heals her side, so she finds somebody wherever she stands.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_fallen_are_not_told_to_use_their_skills_with_the_others(bool hasFallen)
    {
        var mirae = run.Battle.PlayerGroup.ActiveCharacters[3];
        if (hasFallen)
            mirae.AddStatus(new StatusParams(HeroStatus.Dead, int.MaxValue, visor, false));
        Wait(1);
        // Counts the frames in which she has a skill order, not the orders. The case in which she
        // lives must give at least one; it proves that the order would have come, so that none for
        // the fallen means something.
        var orders = 0;
        var group = run.Battle.PlayerGroup.SyncUseSkillManager;
        group.CreateSyncUseSkillGroup(1, 1);
        group.AddCharacterToSyncUseSkill(1, mirae, SkillSlot.ExSkill01);
        for (var frame = 0; frame < 2 * Second; frame++)
        {
            run.Step();
            orders += mirae.CurrentSkillCommandInfo is null ? 0 : 1;
        }
        Assert.Equal(hasFallen, orders == 0);
    }

    /// <summary>
    /// The stage's script can fire a buff for a whole side. Its sender belongs to the side, and nothing can last on him.
    /// </summary>
    [Fact]
    public void A_buff_from_the_stage_reaches_the_side()
    {
        // The test drives the actor itself: UseSkill once, then Update before the battle's own
        // step in each frame. Group02 is the side of the enemies, so the buff has to turn up on
        // Visor.
        var actor = EntityFactory.CreateSkillActor(run.Battle, GroupTag.Group02, "Juno_Ex", 1, 1, visor.Position2D, Vec2.Up, null!);
        actor.UseSkill(run.Battle);
        for (var frame = 0; frame < Second; frame++)
        {
            actor.Update(run.Battle);
            run.Step();
        }
        Assert.True(visor.HasLogicEffect("Juno_Ex_Up"));
    }

    /// <summary>
    /// A spawner that was given no place must yield an empty list. Null would fail too, since
    /// Assert.Empty doesn't accept it.
    /// </summary>
    [Fact]
    public void Nothing_flies_from_nowhere()
    {
        var shot = new LevelNontargetProjectileEntityData
        {
            ProjectileType = ProjectileTypes.Nontarget,
            ShapeType = ShapeType.Circle,
            Width = 10,
            Speed = 1000,
            DestinationType = SpawnPositionTypes.WorldPosition,
        }.ToSkillEntityValue(1, 0, TargetCandidateRule.Invalid, default);
        var unplaced = new SkillEntitySpawner(ren, shot, SkillSlot.ExSkill01, 1, 1, 0, Vec2.Zero, 0);
        Assert.Empty(SkillEntityFactory.SpawnProjectile(run.Battle, unplaced, (ProjectileEntityValue)shot, 1, 1000)!);
    }

    [Fact]
    public void Nobody_is_summoned_to_nowhere()
    {
        // The spawn rate of 10000 makes the summons certain, so a missing newcomer can't be put
        // down to chance.
        var summon = (CharacterEntityValue)new LevelCharacterEntityData { UniqueName = "Visor", SpawnRate = 10000 }.ToSkillEntityValue(1, 0,
            TargetCandidateRule.Invalid, default);
        var unplaced = new SkillEntitySpawner(ren, summon, SkillSlot.ExSkill01, 1, 1, 0, Vec2.Zero, 0);
        var before = run.Battle.AllActiveCharacters.Count;
        SkillEntityFactory.SpawnSummonedCharacter(run.Battle, unplaced, summon, 0);
        // Gives a newcomer two frames to join the list before the heads are counted again.
        Wait(2);
        Assert.Equal(before, run.Battle.AllActiveCharacters.Count);
    }
}
