/*
 * Steps sample battles frame by frame and counts how often rules and passives fire, and who is
 * called back after a fall. Each test sets up a battle, attaches a hand-made rule or passive or
 * brings about a death, steps until a condition no longer holds, and then compares what event
 * handlers have gathered. Handlers must be attached before the frames they are to count. The tests
 * share no fields, and the xUnit collection keeps them from running beside other classes of the
 * same collection.
 */
using Zorv.Battles;
using Zorv.Data;
using Zorv.Tables;

namespace Zorv.ContentBuilder.Tests.Battles;

/// <summary>What makes skills act by themselves, and what effects make of other effects.</summary>
[Collection("design tables")]
public class SkillTriggerTests
{
    [Fact]
    public void Somebody_who_was_there_first_is_heard_once()
    {
        // Built by hand and not yet started, so that the check and the handlers below exist before
        // the first frame.
        var run = new HeadlessBattle(SampleBattle.Create("Harbour_1", 1)!);
        var helper = run.Battle.PlayerGroup.Supporters[0];
        // TryCount is 2, so the check must hold after two attacks by allies. If an ally were heard
        // twice, the first shot would count as two and the check would hold one shot too early.
        var check = SkillService.CreateAutoUseCheck(run.Battle, helper, new TimelineSkillActionData
        {
            GroupName = "Trial",
            AutoUseRule = new()
            {
                ConditionType = AutoUseConditionType.OnAttackIng,
                ConditionCheckTarget = ModifierCheckTarget.CasterAlly,
                TryCount = 2,
                TriggerRate = 10000,
                MaxTriggerCount = -1,
            },
        }, 1, true, false)!;
        // An independent count of shots to hold against the check: one for each change to Phase04
        // within a normal attack.
        var shots = 0;
        foreach (var fighter in run.Battle.PlayerGroup.ActiveCharacters)
            fighter.ActionChanged += (_, args) => shots += args.ActionState == ActionState.Phase04
                && HeroService.IsNormalAttackBehavior(args.Behavior) ? 1 : 0;
        run.Start();
        run.StepWhile(_ => shots == 0);
        // Comparing both values at once also rules out two shots in the same frame, which would
        // make the false meaningless.
        Assert.Equal((1, false), (shots, check.CheckCondition()));
        run.StepWhile(_ => shots == 1);
        Assert.True(check.CheckCondition());
    }

    /// <summary>Enemy supporters leave with the last fighter of their AI group and come back with the next one.</summary>
    [Fact]
    public void A_supporter_who_comes_back_has_each_passive_once()
    {
        var run = Fights.Begin("Harbour_1", autoUse: false);
        var battle = run.Battle;
        // Three fighters are needed: the first is to fall, and the third takes over his AI group
        // later.
        run.StepWhile(_ => battle.EnemyGroup.ActiveCharacters.Count < 3);
        var (first, next) = (battle.EnemyGroup.ActiveCharacters[0], battle.EnemyGroup.ActiveCharacters[2]);
        var setting = HeroSettingFactory.Create(DataManager.Need<CharacterData>().GetCharacterData("Juno").Id, 1, 1, 1, 1, 1, 1, 0, 0);
        var helper = EntityFactory.CreateSupporter(battle, battle.EnemyGroup, setting, null!, false, false, 0);
        helper.RegisterPassive(new PassiveSkill(helper, 1, new PassiveSkillData
        {
            SkillId = 1,
            Duration = -1,
            TriggerCondition = new() { Event = PassiveTriggerEvent.Battle_Polling },
        }, (0, 0), SkillSlot.Passive09));
        // Counts only the passive made above, whatever else the helper may trigger.
        var triggered = 0;
        helper.PassiveTriggered += (_, args) => triggered += args.SkillId == 1 ? 1 : 0;
        first.AIGroupId = helper.AIGroupId = 7;
        battle.AddSupporter(helper);

        // A polling passive fires once a frame, so one step gives exactly 1. A passive registered
        // again on the return would give 2 below.
        run.Step();
        Assert.Equal(1, triggered);
        first.AddStatus(new StatusParams(HeroStatus.Dead, int.MaxValue, first, false));
        run.StepWhile(_ => battle.EnemyGroup.Supporters.Contains(helper));
        next.AIGroupId = 7;
        // The next fighter is on the field already, so his arrival is announced by hand. His group
        // has to be set first, as it is what brings the helper back.
        battle.OnBattleEntitySpawned(new BattleEntitySpawnedEventArgs(battle.EnemyGroup, next));
        Assert.Contains(helper, battle.EnemyGroup.Supporters);
        triggered = 0;
        run.Step();
        Assert.Equal(1, triggered);
    }

    [Fact]
    public void Who_falls_again_has_her_last_words_once()
    {
        var run = Fights.Begin("Harbour_1", autoUse: false);
        run.Step();
        var kaya = run.Battle.PlayerGroup.ActiveCharacters[0];
        var lastWords = new PassiveSkill(kaya, 1, new PassiveSkillData
        {
            SkillId = 1,
            Duration = -1,
            MaxTriggerCount = -1,
            TriggerCondition = new() { Event = PassiveTriggerEvent.BattleEntity_Died },
            TriggerSourceFindRule = new(TargetSortRule.Empty, EssentialCandidateRule.Default with { TargetSide = TargetSideId.Self },
                OptionalCandidateRule.Default),
        }, (0, 0), SkillSlot.Passive09);
        kaya.RegisterPassive(lastWords);
        kaya.PassiveSkillProcessor.InitExecutions(run.Battle, lastWords);
        kaya.EnablePassive(run.Battle);
        var triggered = 0;
        kaya.PassiveTriggered += (_, args) => triggered += args.SkillId == 1 ? 1 : 0;
        // The count runs on over all rounds: 1, 2, 3. Were the passive added again at a revival,
        // the second death would already give 3.
        for (var death = 1; death <= 3; death++)
        {
            kaya.AddStatus(new StatusParams(HeroStatus.Dead, int.MaxValue, kaya, false));
            run.Step();
            Assert.Equal(death, triggered);
            // Without this step back to life the next round would bring no new death to react to.
            kaya.RemoveStatus(HeroStatus.Dead);
            run.Step();
            Assert.True(kaya.Alive);
        }
    }

    /// <summary>There is only one call a battle, and a double would be gone again in a moment.</summary>
    [Fact]
    public void Nobody_calls_a_fallen_double_back()
    {
        var run = Fights.Begin("Street_2", team: ["Nari", "Kaya", "Pell"]);
        var group = run.Battle.PlayerGroup;
        var called = new List<Zorv.Battles.Character>();
        run.Battle.CharacterRevived += (_, args) => called.Add(args.Character);
        run.StepWhile(_ => !group.AliveCharacters.Exists(member => member is SummonedCharacter));
        group.AliveCharacters.Find(member => member is SummonedCharacter)!.ApplyDamage(long.MaxValue, null, FontType.Damage);
        // The double's fall gets 330 frames to cause a call. The real member who falls afterwards
        // shows that the call works and had not been used up.
        var until = run.Battle.CurrentFrame + 330;
        run.StepWhile(battle => battle.CurrentFrame < until);
        Assert.Empty(called);
        group.ActiveCharacters[1].ApplyDamage(long.MaxValue, null, FontType.Damage);
        run.StepWhile(_ => called.Count == 0);
        Assert.Equal([group.ActiveCharacters[1]], called);
    }
}
