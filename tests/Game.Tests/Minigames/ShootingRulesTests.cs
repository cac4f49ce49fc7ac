/*
 * Plays out single shots, upgrades, lasting effects and waves on a bare stage and compares the hit
 * points and states that come of them. The constructor loads the tables and prepares the shared
 * MGSManager, which the tests then read through `run`. Most tests build fighters with Fighter,
 * whose state machines stand still so that only the test acts. Take gives upgrades, Shoot fires
 * and lets the time pass, and Lost tells the damage. Upgrades have to be taken before the shot
 * that they are to change.
 */
using System.Numerics;
using Zorv.ContentBuilder;
using Zorv.MinigameShooting;
using Character = Zorv.MinigameShooting.Character;
using StatType = Zorv.MinigameShooting.StatType;
using World = Zorv.Engine.Testing.World;

namespace Zorv.Game.Tests;

/// <summary>A few fighters on a bare floor: what shots, upgrades and lasting effects do.</summary>
[Collection(World.Collection)]
public sealed class ShootingRulesTests : IDisposable
{
    private const long Student = 1, Enemy = 15;

    private readonly World world = new();
    private readonly MGSManager run;

    public ShootingRulesTests()
    {
        // The order matters: the tables must be loaded and preprocessed before CreateSetting and
        // Prepare name rows of them, and the asset source must stand before fighters are made from
        // it.
        Entry.Register();
        SampleBattle.LoadTables();
        DataManager.LoadDataFromAsset<MiniGameShootingData>();
        DataManager.Need<MiniGameShootingData>().DataPreprocessing();
        AssetLoader.Source = BuiltContent.First;
        run = MGSManager.Instance;
        run.Prepare(MGSManager.CreateSetting(82203, Student, 822001));
        new SceneObject("0").AddComponent<Section>();
    }

    public void Dispose() => world.Dispose();

    private Character Fighter(long id, float z, bool isPlayer = false)
    {
        // A figure stands at x = 0, so that every fighter of a test is in the line of a shot along
        // z.
        var figure = new SceneObject($"Fighter {id}");
        figure.Transform.Position = new Vector3(0, 0, z);
        figure.AddComponent<CapsuleCollider>();
        var fighter = figure.AddComponent<Character>();
        fighter.InitData(DataManager.Need<MiniGameShootingData>().GetCharacterExcel(id));
        fighter.Initialize(0, "", isPlayer, null);
        // Initialize doesn't finish at once. Until the fighter reports itself ready, a test can't
        // rely on its stats, attack data or state machine.
        Assert.True(world.Until(() => fighter.Initialized));
        // A stopped machine keeps the fighter from walking or shooting by himself, which would
        // spoil the sums. It also keeps him from dying, so tests about death start it again.
        fighter.StateMachine!.IsStopped = true;
        return fighter;
    }

    /// <summary>
    /// The box is 6 wide, 1 high and 0.5 thick, and its centre is lifted by 0.5 so that it stands
    /// on the floor. With z = 7 the side towards the student lies at 6.75.
    /// </summary>
    private static void Wall(float z)
    {
        var wall = new SceneObject("Wall") { Layer = Zorv.Presentation.Layer.InGameBackGround };
        wall.Transform.Position = new Vector3(0, 0.5f, z);
        wall.AddComponent<BoxCollider>().Size = new Vector3(6, 1, 0.5f);
    }

    private static long Lost(Character fighter) => fighter.Stat.MaxHp.Current - fighter.Stat.Hp;

    /// <summary>
    /// Fixes the attack at 60, at a rate of one and without critical hits, so that the losses can
    /// be foretold. This overwrites whatever an upgrade did to these three stats. Two seconds pass
    /// afterwards, in 16 frames at 1/8 of a second; the cast drops a fraction, so other rates may
    /// come out a frame short.
    /// </summary>
    private void Shoot(Character student, float frame)
    {
        student.Stat.CriticalRate.Base = BasisPoint.Zero;
        student.Stat.AttackPower.Base = 60;
        student.Stat.AttackPower.Rate = BasisPoint.One;
        MGSLogicService.ProjectileSkill(student, (ProjectileSkillData)student.AttackData!, Vector3.UnitZ);
        world.Frames((int)(2 / frame), frame);
    }

    /// <summary>
    /// Upgrades are taken one after the other, each awaited until the student holds it, because
    /// they needn't arrive within the call. For an id that is taken again, as in 12, 12, the key is
    /// there from the first time.
    /// </summary>
    private void Take(Character student, params long[] upgrades)
    {
        foreach (var id in upgrades)
        {
            student.AddGeas(id);
            Assert.True(world.Until(() => student.Geas.ContainsKey(id)));
        }
    }

    [Theory]
    [InlineData(60)]
    [InlineData(30)]
    [InlineData(8)]
    public void Each_body_costs_a_piercing_shot_its_share_once_whatever_the_frame_rate(int frames)
    {
        var student = Fighter(Student, 0, isPlayer: true);
        Take(student, 6);
        // At 8 frames a second a shot goes a long way in one step, so bodies could be skipped or
        // counted twice if hits depended on where a frame happens to end.
        Character[] enemies = [Fighter(Enemy, 3), Fighter(Enemy, 5), Fighter(Enemy, 7)];
        Shoot(student, 1f / frames);
        // Each body leaves the shot four fifths of its force, without the fraction: 60, then 48,
        // then 38 from 38.4.
        Assert.Equal([60, 48, 38], enemies.Select(Lost));
    }

    [Fact]
    public void A_shot_bounces_as_often_as_it_may_and_then_ends()
    {
        var student = Fighter(Student, 0, isPlayer: true);
        Take(student, 6, 7);
        var enemy = Fighter(Enemy, 4);
        Wall(7);
        // The wall behind the student would send a shot with a bounce left back to the enemy, and
        // a third loss would show in the sum.
        Wall(-3);
        Shoot(student, 1 / 60f);
        // On its way there, and back from the wall.
        Assert.Equal(60 + 33, Lost(enemy));
        Assert.Empty(run.CurSection!.Projectiles);
    }

    [Fact]
    public void Upgrades_stay_with_the_student_who_took_them()
    {
        var student = Fighter(Student, 0, isPlayer: true);
        Take(student, 3, 9, 12, 12);
        var attack = (ProjectileSkillData)student.AttackData!;
        // The rate is in basis points, so 15000 is one and a half times the attack.
        Assert.Equal((3, 1, 15000), (attack.ProjectileData.Count, attack.LogicEffects.Count, student.Stat.AttackPower.Rate.RawValue));
        // A second fighter from the same table row must start with one projectile and no effects.
        // This holds only while upgrades change the fighter's own attack data and not what the
        // table hands to everyone.
        var next = (ProjectileSkillData)Fighter(Student, 0, isPlayer: true).AttackData!;
        Assert.Equal((1, 0), (next.ProjectileData.Count, next.LogicEffects.Count));
    }

    [Fact]
    public void What_burns_goes_on_for_its_time_and_hit_points_end_at_none()
    {
        var student = Fighter(Student, 0, isPlayer: true);
        Take(student, 9);
        var enemy = Fighter(Enemy, 3);
        Shoot(student, 1 / 60f);
        world.Frames(180);
        // The shot takes 60 and the fire six times 22, 192 in all. The empty buff list shows that
        // the burning ended by itself.
        Assert.Equal(60 + 6 * 22, Lost(enemy));
        Assert.Empty(enemy.BuffController.Buffs);
        // This takes more than he has left, and Hp has to stop at 0 and not go below it.
        new ChangeStatLogicEffect { Stat = StatType.Hp, MultiplyStat = -20000 }.Apply(enemy);
        Assert.Equal(0, enemy.Stat.Hp);
        enemy.StateMachine!.IsStopped = false;
        world.Frames(2);
        Assert.Equal(CharacterState.Die, enemy.StateMachine.CurState);
    }

    [Fact]
    public void Flames_stay_on_a_fighter_that_falls_and_do_him_no_more_harm()
    {
        var enemy = Fighter(Enemy, 3);
        // The duration is far longer than the test, so when the buff is gone two frames after the
        // fall, death has removed it and not time.
        new DotLogicEffect { BuffId = 1, EffectPath = "Effect/FX_MGS_Burnning_Variant", Duration = 600_000, TickTime = 500 }.Apply(enemy);
        // The flames are loaded after the effect is applied. Without this wait the fighter could
        // fall before there was anything to stay on him.
        Assert.True(world.Until(() => enemy.GetComponentInChildren<ParticleEffect>() != null));
        enemy.Stat.Hp = 0;
        enemy.StateMachine!.IsStopped = false;
        world.Frames(2);
        Assert.Empty(enemy.BuffController.Buffs);
        Assert.NotNull(enemy.GetComponentInChildren<ParticleEffect>());
    }

    [Fact]
    public void A_skill_with_a_scene_ends_once_and_when_the_scene_does()
    {
        var king = Fighter(21, 3);
        king.PublicSkillTimelinePlayer = TemplateBuilder.Build("node scene\n  timeline  duration=1", "scene").Create().GetComponent<TimelineDirector>();
        var ends = 0;
        bool End() => ++ends > 0;
        // Only the scene at index 0 exists. The refused call must not run End either, or `ends`
        // would not be 0 further down.
        Assert.False(king.AnimationController.PlayPublicTimeline(1, AnimatorState.PublicSkill2, End));
        Assert.True(king.AnimationController.PlayPublicTimeline(0, AnimatorState.PublicSkill1, End));
        Assert.Equal(AnimatorState.None, king.AnimationController.CurAnimation);
        world.Frames(50);
        Assert.Equal((0, DirectorState.Playing), (ends, king.PublicSkillTimelinePlayer!.State));
        world.Frames(100);
        Assert.Equal(1, ends);
        // Whatever he does next cuts it short.
        king.AnimationController.PlayPublicTimeline(0, AnimatorState.PublicSkill1, End);
        // The change of state drops the second scene without calling End, so the count stays at 1
        // even after the scene's whole time has passed.
        king.StateMachine!.ChangeState(CharacterState.Idle);
        world.Frames(100);
        Assert.Equal(1, ends);
    }

    /// <summary>Otherwise the enemy would walk about unseen, fall to a stray shot, and be waited for ever after.</summary>
    [Fact]
    public void An_enemy_joins_his_wave_before_slower_ones_have_come()
    {
        // The late source holds back this one asset until `Comes` is set, so that one enemy of the
        // wave is ready while the other still loads.
        var late = new LateSource(AssetLoader.Source!, "Character/Visor_Shooting");
        AssetLoader.Source = late;
        var street = run.CurSection!;
        var group = new SceneObject("Group", street.Transform).AddComponent<SectionGroup>();
        new SceneObject("Start", group.Transform).AddComponent<PlayerSpawnPoint>();
        foreach (var id in new[] { 12, 11 })
        {
            var point = new SceneObject($"Wave 1: {id}", group.Transform).AddComponent<EnemySpawnPoint>();
            point.CharacterID = id;
            point.SpawnGroupId = 1;
        }
        street.SelectSectionGroup(group);
        var loading = run.StartRoutine(street.Load());
        Assert.True(world.Until(() => loading!.IsDone));
        street.StartSection();
        Assert.True(world.Until(() => street.Enemies.Count == 1));
        // The first to come is already in the list but stands still until the wave is complete.
        Assert.True(street.Enemies[0].StateMachine!.IsStopped);
        late.Comes.Set();
        // The pattern asks for exactly two enemies, the second of them moving.
        Assert.True(world.Until(() => street.Enemies is [_, { StateMachine.IsStopped: false }]));
        // The loop runs over a copy, since a hit that kills may change the list.
        foreach (var enemy in street.Enemies.ToArray())
            enemy.Hit(9999, false, null);
        Assert.True(world.Until(() => run.IsEnded));
        Assert.True(run.IsWin);
    }
}
