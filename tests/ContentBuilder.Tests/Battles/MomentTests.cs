/*
 * Plays stages whose scripts react to the fight and checks the reaction. The tests share a
 * pattern: begin a battle, step until a certain enemy stands there, interfere by felling or
 * protecting fighters, and step on. Standing finds living enemies by their kind, and Fell kills
 * them without damage. StepWhile fails when the battle grows too long, so a wait for an event is
 * also the check that it happens.
 */
using System.Collections;
using Zorv.Battles;
using Zorv.Core;
using Zorv.Data;
using Zorv.Tables;
using Fighter = Zorv.Battles.Character;

namespace Zorv.ContentBuilder.Tests.Battles;

/// <summary>Stages that answer what the player does.</summary>
[Collection("design tables")]
public class MomentTests
{
    /// <summary>
    /// FindAll makes a new list, so the result can be gone through while its enemies fall and leave
    /// the group's own list.
    /// </summary>
    private static List<Fighter> Standing(Battle battle, string kind)
    {
        var id = DataManager.Need<CharacterData>().GetCharacterData(kind).Id;
        return battle.EnemyGroup.AliveCharacters.FindAll(enemy => enemy.CharacterId == id);
    }

    private static void Fell(IEnumerable<Fighter> enemies)
    {
        // Death is put on directly and so doesn't depend on damage, armour or immunity to damage.
        // It lasts until somebody removes it.
        foreach (var enemy in enemies)
            enemy.AddStatus(new StatusParams(HeroStatus.Dead, int.MaxValue, enemy, false));
    }

    private static HeadlessBattle MeetPorter()
    {
        var run = Fights.Begin("Sand_Porter", autoUse: false);
        run.StepWhile(static battle => Standing(battle, "Porter").Count == 0);
        return run;
    }

    [Fact]
    public void A_porter_who_has_crossed_calls_his_friends()
    {
        var run = MeetPorter();
        // Nobody can be shot from here on, so the porter gets across. The wait for a Ragbag is the
        // check itself.
        foreach (var fighter in run.Battle.AllAliveCharacters.ToArray())
            fighter.AddStatus(new StatusParams(HeroStatus.ImmuneDamageAll, int.MaxValue, false));
        run.StepWhile(static battle => Standing(battle, "Ragbag").Count == 0);
    }

    [Fact]
    public void Who_stops_the_porter_meets_none_of_his_friends()
    {
        var run = MeetPorter();
        Fell(Standing(run.Battle, "Porter"));
        // The summary counts those who came on the enemies' side, the porter among them; his
        // friends would raise the number above seven.
        Assert.Equal(7, run.Finish().Group02Summary!.Heroes.Count);
    }

    /// <summary>Automatic play goes on to shoot at him.</summary>
    [Fact]
    public void The_bell_protects_its_warden_until_the_ropes_are_still()
    {
        var run = Fights.Begin("Raid_Bell_10", type: BattleTypes.SingleRaid);
        run.StepWhile(static battle => Standing(battle, "Ringer_10").Count < 2);
        var warden = run.Battle.EnemyGroup.AliveCharacters[0];
        var strength = warden.HitPoint;
        // Two ringers stand, so 240 frames of automatic fire must not cost the warden a single hit
        // point.
        for (var frame = 0; frame < 240; frame++)
            run.Step();
        Assert.Equal(strength, warden.HitPoint);
        Fell(Standing(run.Battle, "Ringer_10"));
        run.Step();
        // Three waits in a fixed order: the warden becomes groggy, then loses hit points, then
        // recovers. If one of these doesn't come, its wait fails.
        run.StepWhile(_ => !warden.HasStatus(HeroStatus.Groggy));
        run.StepWhile(_ => warden.HitPoint == strength);
        run.StepWhile(_ => warden.HasStatus(HeroStatus.Groggy));
    }

    [Fact]
    public void The_undertow_is_helpless_without_the_air_that_a_porter_brings()
    {
        var run = Fights.Begin("Raid_Tide_10", type: BattleTypes.SingleRaid);
        run.StepWhile(static battle => battle.GameState != BattleLogicState.Finished && Standing(battle, "Porter_10").Count == 0);
        var diver = run.Battle.EnemyGroup.AliveCharacters[0];
        // Noted while the porter still stands, as the measure for the doubled value after his
        // fall.
        var usual = diver.CurrentStat[StatType.DamagedRatio2Increase];
        Fell(Standing(run.Battle, "Porter_10"));
        for (var frame = 0; frame < 60; frame++)
            run.Step();
        Assert.True(diver.HasStatus(HeroStatus.Groggy));
        Assert.Equal(2 * usual, diver.CurrentStat[StatType.DamagedRatio2Increase]);
    }

    [Fact]
    public void The_kings_second_life_begins_unhurt_though_an_earlier_team_had_angered_him()
    {
        var run = Fights.Begin("Raid_King_1_10", type: BattleTypes.SingleRaid,
            change: static setting => setting.RaidSetting!.RaidBossInitialPhase = 1);
        run.StepWhile(static battle => Standing(battle, "Lanternking_10").Count == 0);
        var king = Standing(run.Battle, "Lanternking_10")[0];
        Fell([king]);
        // Waits for the raid to move on to its next boss. The fallen king must still be in phase
        // 1, which shows that the setting was used, while the raid's own phase has to be back at
        // 0.
        run.StepWhile(static battle => battle is SingleRaidBattle { RaidBossIndex: 0 });
        Assert.Equal((1, 0), (king.AIPhase, ((SingleRaidBattle)run.Battle).RaidBossAIPhase));
    }

    /// <summary>An enemy that has walked on, or is pushed aside by others, isn't found where the stage's script looks for her.</summary>
    [Theory]
    [InlineData("Wind_Mill", 1)]
    [InlineData("Tower_Cuckoo", 2)]
    public void Whom_nobody_stops_does_what_she_came_for(string stage, int seed)
    {
        var run = Fights.Begin(stage, seed);
        // Gathers the places that the stage's script watches, and below the kinds of enemy it
        // awaits there. A place must name its kind.
        var places = run.Battle.Ground.Stage.Sections.SelectMany(static section => section.EventList)
            .SelectMany(static one => one.Conditions).OfType<GroundConditionArea>().ToList();
        var awaited = places.Select(static place => DataManager.Need<CharacterData>().GetCharacterData(place.SpawnTemplateId!).Id).ToHashSet();
        run.StepWhile(battle =>
        {
            // The team can't be hurt from the start. The enemies can, until one of the awaited has
            // come; from then on nobody can stop her. This is repeated before each step because
            // newcomers lack the protection.
            var hasCome = battle.EnemyGroup.AliveCharacters.Exists(enemy => awaited.Contains(enemy.CharacterId));
            foreach (var fighter in battle.AllAliveCharacters.ToArray())
                if (!fighter.HasStatus(HeroStatus.ImmuneDamageAll) && (hasCome || fighter.GroupTag == battle.PlayerGroup.GroupTag))
                    fighter.AddStatus(new StatusParams(HeroStatus.ImmuneDamageAll, int.MaxValue, false));
            return places.Exists(static place => !place.Achieve) && battle.GameState != BattleLogicState.Finished;
        });
        Assert.All(places, static place => Assert.True(place.Achieve, $"{place.SpawnTemplateId} isn't at {place.Position}"));
    }

    /// <summary>She lies where the clock looks for her.</summary>
    [Fact]
    public void A_guard_who_has_fallen_wakes_no_sleepers()
    {
        var run = Fights.Begin("Below_Plate", autoUse: false);
        // Waits for a Bowler who is held idle, and fells the guards at that moment.
        run.StepWhile(static battle => !Standing(battle, "Bowler").Exists(static guard => guard.IsForceIdle));
        Fell(Standing(run.Battle, "Bowler"));
        // Nobody else can be shot during the 25 seconds, so the only fall is that of the guard,
        // and the sentries must sleep on.
        foreach (var fighter in run.Battle.AllAliveCharacters.ToArray())
            fighter.AddStatus(new StatusParams(HeroStatus.ImmuneDamageAll, int.MaxValue, false));
        for (var frame = 0; frame < 25 * LogicGameTime.LogicFramePerSecond; frame++)
            run.Step();
        Assert.All(Standing(run.Battle, "Sentry"), static sleeper => Assert.True(sleeper.IsForceIdle));
    }

    /// <summary>What the enemies' helpers from afar do hurts: none of them stands in the list of enemies.</summary>
    [Fact]
    public void Fire_follows_the_kings_breath_unless_his_bucket_falls()
    {
        // Two battles with the same stage and seed, which differ only in the fall of the bucket's
        // bearer. WorstFrame also moves both on by twenty seconds, so the covers may be looked at
        // only after it.
        var (burnt, doused) = (MeetBucket(), MeetBucket());
        Fell(Standing(doused.Battle, "Pailer_S20"));
        Assert.True(WorstFrame(burnt) > 2 * WorstFrame(doused));
        // With the bucket no cover is left standing; without it at least one is.
        Assert.DoesNotContain(burnt.Battle.Ground.Stage.CurMapSection!.Obstacles, static cover => !cover.IsDestroyed);
        Assert.Contains(doused.Battle.Ground.Stage.CurMapSection!.Obstacles, static cover => !cover.IsDestroyed);
    }

    private static HeadlessBattle MeetBucket()
    {
        var run = Fights.Begin("Raid_Street_S20", autoUse: false, type: BattleTypes.SingleRaid);
        run.StepWhile(static battle => Standing(battle, "Pailer_S20").Count == 0);
        // The enemies present are stunned for good, so that their own attacks don't blur the
        // comparison.
        foreach (var enemy in run.Battle.EnemyGroup.AliveCharacters)
            enemy.AddStatus(new StatusParams(HeroStatus.Stunned, int.MaxValue, false));
        return run;
    }

    /// <summary>How much the team lost at once within the next twenty seconds.</summary>
    private static long WorstFrame(HeadlessBattle run)
    {
        var worst = 0L;
        for (var frame = 0; frame < 20 * LogicGameTime.LogicFramePerSecond; frame++)
        {
            // A student who falls drops out of the second sum and so counts with all she had left.
            // Of three with 1000 each, one falls and another loses 200: 3000 - 1800 = 1200. Frames
            // in which healing outweighs the loss don't count.
            var before = run.Battle.PlayerGroup.AliveCharacters.Sum(static student => student.HitPoint);
            run.Step();
            worst = Math.Max(worst, before - run.Battle.PlayerGroup.AliveCharacters.Sum(static student => student.HitPoint));
        }
        return worst;
    }

    /// <summary>The screen tells how many are left.</summary>
    [Fact]
    public void An_enemy_that_comes_again_is_counted_again()
    {
        var battle = Fights.Begin("Street_1").Battle;
        var left = battle.RemainEnemyCount;
        // An enemy of the last section is already part of the number left before it appears. Its
        // first coming therefore changes nothing, and only the second adds one.
        var point = battle.Ground.Stage.Sections[^1].AllEnemySpawnPoints.First(point => point is SpawnPoint);
        for (var time = 0; time < 2; time++)
        {
            battle.GroundEntitySpawner.SpawnEntity(point, 0, null);
            battle.Update();
            Assert.Equal(left + time, battle.RemainEnemyCount);
        }
    }

    /// <summary>Helpers come again and again, and one can be due in the very frame in which the others have lost.</summary>
    [Fact]
    public void No_enemy_comes_once_the_battle_is_won()
    {
        var battle = Fights.Begin("Street_1").Battle;
        var standing = battle.EnemyGroup.AliveCharacters.Count;
        battle.GroundEntitySpawner.SpawnEntity(battle.Ground.Stage.Sections[0].AllEnemySpawnPoints[0], 0, null);
        // The spawn is asked for first, and the win comes from within the same update, not before
        // it. The number of enemies must stay as it was.
        CoroutineManager.Instance.StartCoroutine(Win());
        battle.Update();
        Assert.Equal(BattleLogicState.Finished, battle.GameState);
        Assert.Equal(standing, battle.EnemyGroup.AliveCharacters.Count);

        IEnumerator Win()
        {
            yield return WaitForPreUpdate.Next;
            battle.EndBattle(BattleEndType.Clear);
        }
    }

    /// <summary>
    /// A command for the stage's script that leaves the battle alone and counts how often it is
    /// run.
    /// </summary>
    private sealed class Counting : GroundCommand
    {
        public int Times { get; private set; }

        public override void Execute(Battle battle) => Times++;
    }

    /// <summary>The others still stand there when the next one comes.</summary>
    [Fact]
    public void Each_who_comes_to_a_place_is_counted_once()
    {
        var run = Fights.Begin("Street_1");
        var counting = new Counting();
        new GroundEvent
        {
            Conditions =
            [
                new GroundConditionAreaAlwaysCheck
                {
                    // The circle reaches from 14 to 34 along the way. A student at 16 is 8 from
                    // its middle, and so inside if she is no more than 6 to the side.
                    Shape = GroundConditionAreaBase.ShapeType.Circle,
                    Circle = new() { Radius = 10 },
                    Position = new Vec3(0, 0, 24),
                },
            ],
            Commands = [counting],
        }.Initialize(run.Battle, GroundEvent.Everywhere);
        var count = run.Battle.PlayerGroup.AliveCharacters.Count;
        // Waits until no living student is short of 16. The ten frames after that would raise the
        // count if those standing inside were counted again.
        run.StepWhile(static battle => battle.PlayerGroup.AliveCharacters.Exists(static student => student.Position2D.Y < 16));
        for (var frame = 0; frame < 10; frame++)
            run.Step();
        Assert.Equal(count, counting.Times);
    }
}
