/*
 * Battles with the same stage and seed must run alike, frame by frame, and these tests compare
 * them in two ways. The first two fight live battles and compare the hashes that Fights.Hashes
 * takes after each step. The other two write a battle down with BattleRecorder, pass it through
 * JSON and let BattleReplay fight it again, where null means that no difference was found. A
 * recorded frame has to be written after its step and before the next one, and inputs given after
 * it belong to the next step.
 */
using Zorv.Battles;
using Zorv.Core;

namespace Zorv.ContentBuilder.Tests.Battles;

/// <summary>
/// xUnit doesn't run the classes of one collection at the same time, so their tests take turns with
/// the tables they share.
/// </summary>
[Collection("design tables")]
public class DeterminismTests
{
    private const string Stage = "Harbour_1";

    [Fact]
    public void Equal_battles_are_equal_in_every_frame()
    {
        var first = Fights.Begin(Stage).Hashes();
        // A battle on another stage comes in between, so that anything it leaves behind in shared
        // state would show in the next one.
        Fights.Begin("Street_2", 7).Finish();
        AssertEqual(first, Fights.Begin(Stage).Hashes());

        // Handlers that only read must not change the battle. The sum they build must not be zero,
        // or it would not be shown that they ran.
        var watched = Fights.Begin(Stage);
        var seen = 0L;
        watched.Battle.LogicEffectProcessor.DamageProcessed += (_, args) => seen += args.Damage;
        watched.Battle.CharacterDied += (_, _) => seen += watched.Battle.AllAliveCharacters.Sum(character => character.HitPoint);
        watched.Battle.BattleEntitySpawned += (_, args) => seen += args.Entity.EntityId.UniqueId;
        AssertEqual(first, watched.Hashes());
        Assert.NotEqual(0, seen);

        // Another seed must end with other characters' hashes; otherwise the equal results above
        // would prove little.
        var other = Fights.Begin(Stage, 2).Hashes();
        Assert.NotEqual(first[^1].Characters, other[^1].Characters);
    }

    [Fact]
    public void Battles_side_by_side_do_not_disturb_each_other()
    {
        var seeds = Enumerable.Range(1, 4).ToArray();
        // First one after another, as the measure for the same seeds on threads of their own.
        var alone = seeds.Select(seed => Fights.Begin(Stage, seed).Hashes()).ToArray();
        var together = new List<BattleFrameHash>[seeds.Length];
        // Each thread writes to its own slot, and the slots are read only after all have been
        // joined. ToList makes the threads once, so the ones joined are the ones started.
        var threads = seeds.Select((seed, i) => new Thread(() => together[i] = Fights.Begin(Stage, seed).Hashes())).ToList();
        threads.ForEach(thread => thread.Start());
        threads.ForEach(thread => thread.Join());
        for (var i = 0; i < seeds.Length; i++)
            AssertEqual(alone[i], together[i]);
    }

    private static void AssertEqual(List<BattleFrameHash> expected, List<BattleFrameHash> actual)
    {
        // Goes through the common frames first, so that a failure names the first frame that
        // differs and what differs in it. Only then do the lengths count: 900 and 905 equal frames
        // still fail.
        for (var i = 0; i < Math.Min(expected.Count, actual.Count); i++)
            Assert.True(expected[i] == actual[i], $"frame {expected[i].Frame} differs in: {actual[i].DifferenceTo(expected[i])}");
        Assert.Equal(expected.Count, actual.Count);
    }

    /// <summary>
    /// The battle kept in Street_2.json must come out as it did when it was recorded. When the rules or the balance have changed on
    /// purpose, run this test once with ZORV_RECORD=1 and commit the file.
    /// </summary>
    [Fact]
    public void A_kept_battle_is_fought_again()
    {
        // Leads into the source tree and not to the test's output, so a new recording lands where
        // it can be committed.
        var file = Path.Combine(Sources.Content, "..", "tests", "ContentBuilder.Tests", "Battles", "Street_2.json");
        if (Environment.GetEnvironmentVariable("ZORV_RECORD") == "1")
            File.WriteAllText(file, Record("Street_2").ToJson());
        // Without recording, nothing before this has loaded the tables that the replay needs.
        SampleBattle.LoadTables();
        Assert.Null(BattleReplay.Run(BattleRecording.FromJson(File.ReadAllText(file)), 0));
    }

    /// <summary>
    /// What happens in a battle must not reach the setting, and the end of a cut-scene or of the battle must be written down.
    /// </summary>
    [Fact]
    public void A_raid_with_a_cut_scene_is_fought_again()
    {
        var setting = SampleBattle.Create("Harbour_Boss", 3, type: BattleTypes.SingleRaid)!;
        // Set before the battle is made and checked at the very end, in the setting restored from
        // the recording's header.
        setting.RaidSetting!.LastBossIndex = 2;
        var run = new HeadlessBattle(setting);
        AddCutScene(run.Battle);
        var recorder = new BattleRecorder(run.Battle, run.Input, 0);
        run.Start();
        run.StepWhile(battle =>
        {
            // StepWhile asks before each step, so this writes the frame that has just been
            // stepped. Before the first step there is none to write.
            if (battle.CurrentFrame > 0)
                recorder.WriteFrame();
            return battle is SingleRaidBattle { CurrentBossPlayerDamage: < 5000 };
        });
        // Takes effect in the next step. StepWhile has finished by then, so that last frame has to
        // be written by hand.
        run.Input.End(BattleEndType.TimeOut);
        run.Step();
        recorder.WriteFrame();
        var recording = BattleRecording.FromJson(recorder.Recording.ToJson());
        // The cut-scene was put into the stage by hand, so the replay needs the same change to its
        // own battle.
        Assert.Null(BattleReplay.Run(recording, 0, AddCutScene));
        Assert.Equal(2, recording.Header.Restore().RaidSetting!.LastBossIndex);

        static void AddCutScene(Battle battle) =>
            battle.Ground.Stage.Sections[0].EventList[0].Commands.Insert(0, new GroundCommandPlayTimeline());
    }

    /// <summary>Somebody plays: she uses what she can afford on the nearest enemy, and lets the game play later on.</summary>
    private static BattleRecording Record(string stage)
    {
        var setting = SampleBattle.Create(stage, 5)!;
        var run = new HeadlessBattle(setting);
        var recorder = new BattleRecorder(run.Battle, run.Input, 0);
        run.Start();
        // Up to frame 800 a card is tried on frames 50, 100 and so on to 750, and from then on the
        // game plays by itself.
        while (run.Battle.GameState != BattleLogicState.Finished)
        {
            run.Step();
            recorder.WriteFrame();
            if (run.Battle.CurrentFrame == 800)
                run.Input.SetAutoUse(true);
            else if (run.Battle.CurrentFrame % 50 == 0 && run.Battle.CurrentFrame < 800)
                Play(run);
        }
        Assert.True(recorder.Recording.Entries.Count(entry => entry.Kind == BattleInputKind.Card) > 1, "no card was played");
        // One sum a second is enough to find a difference, and keeps the file small.
        recorder.Recording.Frames.RemoveAll(frame => frame.Frame % LogicGameTime.LogicFramePerSecond != 0);
        return recorder.Recording;
    }

    private static void Play(HeadlessBattle run)
    {
        // Plays the first card in the hand that is ready and affordable, at whatever the first
        // living student is aiming at. Without a target or such a card nothing happens until the
        // next try.
        var cards = run.Battle.PlayerGroup.PlayerSkillCardManager;
        if (run.Battle.PlayerGroup.AliveCharacters[0].MainTarget is not BattleEntity target
            || Array.Find(cards.Hand, slot => slot.SkillCard is { State: SkillCardState.CoolTimeComplete } ready
                && ready.Cost <= cards.CurCost)?.SkillCard is not SkillCard card)
            return;
        // The input takes places in the coordinates of the display, not in those of the battle's
        // logic.
        var place = MathHelper.ConvertToVisual(target.Position2D);
        run.Input.UseCard(card, place, place, default, [target], false, false, true);
    }
}
