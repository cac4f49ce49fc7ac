/*
 * Plays sample stages in the battle scene and compares what is on screen with what the battle
 * logic says. Load or Begin starts a stage, Await runs frames until a condition holds, and the
 * tests look and act through Scene, UIManager and the player's hand. These reach one shared set of
 * managers, so a test sees the battle that was loaded last, and the constructor must have set up
 * assets and tables before. Several tests record the fight and run it again with BattleReplay,
 * where a null result means that no frame differed.
 */
using System.Numerics;
using Zorv.ContentBuilder;
using Zorv.Engine.Testing;
using World = Zorv.Engine.Testing.World;

namespace Zorv.LocalServer.Tests;

/// <summary>A battle on screen, without a window and without a server: what a player sees and does in it.</summary>
[Collection(World.Collection)]
public sealed class WatchedBattleTests : IDisposable
{
    private const long Kaya = 10003, Mirae = 10004, FestivalStory = 250901;

    private readonly World world = new();
    private readonly Commander player;

    public WatchedBattleTests()
    {
        player = new Commander(world);
        // The scene is looked up anew on each call, so this holds for whichever battle a test
        // loads later, though none exists yet when it is set.
        world.WorksAlone = static () => Scene is BattleSceneHandler fight && fight != null
            && fight.BattleState == BattleSceneState.InBattle;
        Screen.Resize(1280, 720);
        Folders.BuiltIn = SampleWorld.Built.BuiltIn;
        AssetLoader.Source = BuiltContent.First;
        SampleBattle.LoadTables();
        Entry.Register();
        UIManager.CanInputLayer.ForceTouchOn();
    }

    public void Dispose() => world.Dispose();

    private static ZorvBattleTask Task => TaskManager.Instance.GetTask<ZorvBattleTask>()!;

    private static BattleSceneHandler Scene => Task.Handler!;

    /// <summary>
    /// Fails with the frame, the state and the last twelve log lines. That message is built after
    /// the wait even when the condition held, so Task must exist by then; a wait that can end
    /// without it would break here.
    /// </summary>
    private void Await(Func<bool> condition, float seconds = 60) =>
        Assert.True(world.Until(condition, seconds),
            $"{(Task.Battle is Battle battle ? $"frame {battle.CurrentFrame}, {Scene.BattleState}" : "no battle")}\n{string.Join("\n", world.Lines.TakeLast(12))}");

    /// <summary>Answers with the recording, which begins before the first frame.</summary>
    private BattleRecorder Begin(string stage, string[] team, int level = 0, bool isAuto = false, Action<Battle>? prepare = null,
        Action<BattleSetting>? change = null)
    {
        Load(stage, team, level, isAuto, change: change);
        // The battle exists but has not run a frame. What is changed here is part of its starting
        // state, and a replay must be given the same change or it will differ from the recording.
        prepare?.Invoke(Scene.Battle!);
        // The recorder has to be in place before the wait below lets frames pass, otherwise the
        // first of them would be missing from the recording.
        var recorder = Scene.LogicComponent.Recorder = new BattleRecorder(Scene.Battle!, Scene.LogicComponent.Input!, 0);
        Await(static () => Scene.BattleState == BattleSceneState.InBattle);
        return recorder;
    }

    /// <summary>
    /// Returns as soon as there is a battle, which is earlier than the fight. Tests use that gap to
    /// change the stage, to set a recorder or to watch the scene before the fight; Begin is for
    /// those that want the fight itself.
    /// </summary>
    private void Load(string stage, string[] team, int level = 0, bool isAuto = false, BattleTypes type = BattleTypes.None,
        Action<BattleSetting>? change = null)
    {
        Scenes.Load("Battle", () =>
        {
            ScreenShots.Begin();
            DeviceSaveDataRepository.Instance.Initialize();
            ClientSaveDataRepository.Instance.Initialize();
            TaskManager.Instance.Initialize();
            TaskManager.Instance.GetTask<TutorialTask>()!.SetSkipTutorialIds();
            var setting = SampleBattle.Create(stage, 3, team, level, type)!;
            // The change comes before the next two steps because both read the setting: the
            // automatic use of skills is stored under its battle type, and the game starts from
            // it.
            change?.Invoke(setting);
            ClientSaveDataRepository.Instance.Get<AutoSkillUse>().SetAutoUseSkill(setting.BattleType, isAuto);
            Task.StartGame(setting);
        }, SceneMode.Single);
        // The condition is asked while the scene is still being loaded, when there may be no task
        // yet. Hence the null check, although Task is declared as never null.
        Await(static () => TaskManager.IsAlive && Task?.Battle != null);
    }

    [Fact]
    public void The_scene_before_the_fight_shows_the_players_own_six_and_gives_them_back()
    {
        // Six names, of which the end of the test expects four visible on the field and the
        // supporters unseen.
        string[] team = ["Pell", "Juno", "Tomo", "Isolde", "Oriel", "Kaya"];
        Load("Street_1", team);
        Await(static () => Scenes.FindAll<TimelineActor>().Any(static actor => actor.EntityVisual != null));
        var places = Scenes.FindAll<TimelineActor>();
        // The part of a visual's name before the first underscore is the student's name. Both
        // sides are sorted, so it matters who is there and not who stands where.
        Assert.Equal(team.Order(), places.Select(static place => place.EntityVisual!.Name.Split('_')[0]).Order());
        Assert.All(places, static place => Assert.Contains(place.GetComponentsInChildren<MeshRenderer>(), static body => body.Enabled));

        // The scene has its own camera. Skipping waits until that one is in use, so that the check
        // below proves the game's camera was given back and not merely never left.
        Await(static () => UIManager.Instance.CurrentCamera != UIManager.Instance.GameCamera);
        UIManager.Instance.Get<UITimelinePlayer>()!.OnClickSkipOk();
        Await(static () => Scene.BattleState == BattleSceneState.InBattle);
        Assert.Same(UIManager.Instance.GameCamera, UIManager.Instance.CurrentCamera);
        Assert.Empty(Scenes.FindAll<TimelineActor>());
        // Counts the actors that hang on no other object, so a student still tied to a place of
        // the scene would be missing. The group tag keeps enemies out of the count.
        Assert.Equal(4, Scene.ActorComponent.Actors.Count(static actor => actor.IsVisible && actor.Transform.Parent == null
            && actor.Character!.GroupTag == Scene.Battle!.PlayerGroup.GroupTag));
        Assert.DoesNotContain(Scene.ActorComponent.Supporters, static supporter => supporter.IsVisible);
    }

    [Fact]
    public void A_skill_meets_whom_its_guide_marks_and_the_watched_battle_replays_without_a_difference()
    {
        string[] team = ["Oriel", "Ren", "Mirae", "Kaya"];
        var recorder = Begin("Street_1", team, prepare: static battle => AddCutScene(battle));
        // Waiting just for the player to be closed would succeed at once, before the cut-scene has
        // opened. So its opening is awaited first.
        Await(static () => UIManager.Instance.IsOpened<UITimelinePlayer>());
        Await(static () => !UIManager.Instance.IsOpened<UITimelinePlayer>() && UIManager.CanInputLayer.CanInput);
        // The speed is read after the cut-scene and is the one that each aim and each skill must
        // return to.
        var (speed, used, played) = (Time.Scale, 0, 0);
        Scene.Battle!.PlayerSkillCardUsed += (_, _) => used++;
        // The first round gives the aim up over the cards, the other two use the skill. So used
        // stays 0 in the first round and is 1 and 2 after the others.
        foreach (var isKept in new[] { true, false, false })
        {
            Await(static () => Commander.Ready != null);
            var card = Commander.Ready!;
            var skill = card.SkillCard!;
            var target = Commander.TargetOf(skill)!;
            var place = Commander.PlaceOf(target);
            var marked = player.Drag(card, place);
            Assert.True(Time.Scale < speed && Scene.IsBulletTime, "time is slow");
            Assert.Contains(target, marked);
            // The finger is still down here, so this measures the frames in which the aim is
            // drawn. They must not allocate memory on this thread.
            Assert.Equal(0, BytesOfAStillPicture());
            // Over the cards an aim ends, and the card stays.
            player.Release(isKept ? InterfaceRoot.WorldToScreen(card.Transform.Position) : place);
            Assert.False(Scene.IsBulletTime);
            Assert.DoesNotContain(Scene.ActorComponent.Actors, static actor => actor.SkillHighlighted);
            if (isKept)
            {
                // Giving up must cost nothing: no skill was counted, time runs at its old speed
                // and the card is still ready. The rest of the loop is about a used card, so this
                // round ends here.
                Assert.Equal((0, speed, SkillCardState.CoolTimeComplete), (used, Time.Scale, skill.State));
                continue;
            }
            played++;
            Await(() => used == played);
            // The skill's owner fills the screen for a moment, while the battle stands still.
            Await(static () => SkillTimelinePlayer.IsPlayingAny);
            Await(static () => Time.Scale == 0);
            // Taken once time has stopped. When time runs again the battle may already have done
            // one step within that same frame, which is why the check below allows one more and
            // not an exact match.
            var frame = Scene.LogicFrame;
            Await(static () => !SkillTimelinePlayer.IsPlayingAny);
            Await(() => Time.Scale == speed);
            // Nothing lies over the fight any more when it goes on: one sees her hit.
            Assert.InRange(Scene.LogicFrame, frame, frame + 1);
            Assert.DoesNotContain(Scenes.FindAll<ExSkillTransitionPlayer>(), static curtain => curtain.SceneObject.ActiveInHierarchy);
        }
        // Pause answers whether it was accepted, so it is tried again until it was.
        Await(static () => UIManager.Instance.Get<UIBattle>()!.Pause());
        Await(static () => UIManager.Instance.IsOpened<UIPause>() && UIManager.CanInputLayer.CanInput);
        UIManager.Instance.Get<UIPause>()!.OnBack();
        TimeScaleService.Set(speed * 2);
        // The rest is played automatically at double speed. The switch goes through the logic
        // component's input, like the cards before, so that the replay below can repeat it.
        Scene.LogicComponent.Enter(static input => input.SetAutoUse(true));
        Await(static () => Scene.Battle!.GameState == BattleLogicState.Finished, 300);
        // Going through JSON and back tests the stored form as well: a value lost in writing or
        // reading would show up as a difference in the replay.
        var recording = BattleRecording.FromJson(recorder.Recording.ToJson());
        Assert.True(recording.Frames.Count > 100);
        Assert.Null(BattleReplay.Run(recording, 0, static battle => AddCutScene(battle)));
        Assert.DoesNotContain(world.Lines, static line => line.StartsWith("Error", StringComparison.Ordinal));
        // The replay above ran the battle logic without its scene. This runs the same recording a
        // second time with the scene, so a picture that disturbs the battle is found too.
        AssertSameOnScreen(recording, team);
    }

    /// <summary>Enemies that see little wake their companions at their own time, and the camera looks at them before.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(5)]
    [InlineData(7)]
    public void The_camera_wakes_nobody(int seed)
    {
        // The seed is set on the setting, before a battle is made from it, while Part changes the
        // finished battle. The replay further down gets Part again and has no camera, so a camera
        // that influenced the enemies would make the two differ.
        var recorder = Begin("Street_1", ["Oriel", "Ren", "Mirae", "Kaya"], isAuto: true, prepare: Part, change: setting =>
            setting.RandomSeed = seed);
        TimeScaleService.Set(3);
        Await(static () => Scene.Battle!.GameState == BattleLogicState.Finished, 300);
        Assert.Null(BattleReplay.Run(BattleRecording.FromJson(recorder.Recording.ToJson()), 0, Part));

        static void Part(Battle battle)
        {
            // The index modulo two splits the spawn points into two groups by turns: points 0, 2
            // and 4 get group 0, points 1, 3 and 5 get group 1.
            foreach (var (i, point) in battle.Ground.Stage.Sections.SelectMany(static section => section.AllEnemySpawnPoints).Index())
                point.SpawnAIGroupId = (char)(i % 2);
            // The correction is applied as each character appears, and the check on the group
            // leaves the player's own students as they are. The handler is added before the first
            // frame, so no spawn during the fight is missed.
            battle.BattleEntitySpawned += (_, spawned) =>
            {
                if (spawned.CharacterGroup == battle.EnemyGroup)
                    spawned.Entity.ApplyStatCorrection(new StatCorrection(0, new(6000), 0, BasisPoint.One, 0, BasisPoint.One, false));
            };
        }
    }

    /// <summary>
    /// Puts the scene before the other commands of the first event in the first section, so the
    /// stage must have both. The command is returned because AssertSameOnScreen replaces what shows
    /// it; the other callers drop it.
    /// </summary>
    private static GroundCommandPlayTimeline AddCutScene(Battle battle)
    {
        var scene = new GroundCommandPlayTimeline { TimelinePath = "Timelines/Engage", CanSkip = true };
        battle.Ground.Stage.Sections[0].EventList[0].Commands.Insert(0, scene);
        return scene;
    }

    /// <summary>While the battle waits for its next frame, and nothing new happens on the screen.</summary>
    private static long BytesOfAStillPicture()
    {
        var made = new List<long>();
        for (var i = 0; i < 60; i++)
        {
            // Frames in which the battle made a step are left out, since a step may allocate. The
            // second reading is taken before Add runs, so the list's own growth isn't counted
            // either.
            var (frame, before) = (Scene.LogicFrame, GC.GetAllocatedBytesForCurrentThread());
            GameLoop.Frame(1 / 60f);
            if (Scene.LogicFrame == frame)
                made.Add(GC.GetAllocatedBytesForCurrentThread() - before);
        }
        // This is the median: of 41 still frames, the one in the middle after sorting. A single
        // frame that allocates for some other reason doesn't matter, but at least one still frame
        // is needed, or ElementAt throws.
        return made.Order().ElementAt(made.Count / 2);
    }

    /// <summary>The recorded hand plays on, and a scene shows it: what it shows must change nothing.</summary>
    private void AssertSameOnScreen(BattleRecording recording, string[] team)
    {
        // Loaded without automatic skills, because the recorded entries bring the player's inputs.
        // The cut-scene is added before the recorder is made, in the same order as in the first
        // run.
        Load("Street_1", team);
        var (battle, input, next) = (Scene.Battle!, Scene.LogicComponent.Input!, 0);
        var cutScene = AddCutScene(battle);
        var again = Scene.LogicComponent.Recorder = new BattleRecorder(battle, input, 0);
        // This condition also does the work. Each time it is asked it hands over the entries that
        // have come due, and next keeps its place between the calls.
        Await(() =>
        {
            // The recording tells when the cut-scene was over.
            if (cutScene.VisualizeDelegate != null)
                cutScene.VisualizeDelegate = static _ => { };
            // Hands over what is due up to the current frame. With entries at frames 10, 10 and 25
            // and the battle at 12, the first two are applied and the third waits. Nothing more is
            // handed over once the battle is finished.
            while (battle.GameState == BattleLogicState.InProgress && next < recording.Entries.Count
                && recording.Entries[next].Frame <= battle.CurrentFrame)
                input.Apply(recording.Entries[next++]);
            return battle.GameState == BattleLogicState.Finished;
        }, 300);
        // The lengths are compared first because Zip stops at the shorter list, so missing frames
        // at the end would pass unnoticed below.
        Assert.Equal(recording.Frames.Count, again.Recording.Frames.Count);
        // Without a difference this is the default pair, which is what the assertion looks for.
        // Its message is built in both cases and reads Frame from that pair.
        var differing = recording.Frames.Zip(again.Recording.Frames).FirstOrDefault(static pair => pair.First != pair.Second);
        Assert.True(differing == default, $"frame {differing.First.Frame} differs");
    }

    [Fact]
    public void A_battle_that_cannot_be_prepared_is_left_again()
    {
        Load("Street_1", SampleBattle.RecommendedTeam);
        // A section that is null makes the preparation fail, and it can be added because Load
        // returns before that has happened. The player must then see a system message over a scene
        // that has stopped.
        Scene.Battle!.Ground.Stage.Sections.Add(null!);
        Await(static () => UIManager.Instance.IsOpened<UIPopup_System>() && UIManager.CanInputLayer.CanInput);
        Assert.True(Scene.PauseUpdate);
    }

    [Fact]
    public void A_stage_may_begin_without_its_screens_and_show_them_later()
    {
        Load("Street_1", SampleBattle.RecommendedTeam);
        var battle = Scene.Battle!;
        // The flag must be set before the scene opens its screens, which is still ahead when Load
        // returns.
        battle.Setting.HideBattleUIFromScratch = true;
        Await(static () => Scene.LogicFrame > 60);
        Assert.False(UIManager.Instance.IsOpened<UIBattle>() || UIManager.Instance.IsOpened<UIHPBar>());
        var show = new GroundCommandShowBattleUI { IsShow = true };
        var script = new GroundEvent { EventName = "Show", Conditions = [new GroundConditionEndFindGift()], Commands = [show] };
        // The order matters: the script is tied to the battle, then its visuals are created, which
        // gives the command the delegate that shows it. The delegate is called by hand, without
        // waiting for the script's condition.
        script.Initialize(battle, GroundEvent.Everywhere);
        GroundVisualFactory.Instance.CreateEventsVisuals([script], Scene.Transform);
        show.VisualizeDelegate!(battle);
        var used = 0;
        battle.PlayerSkillCardUsed += (_, _) => used++;
        // A ready card can be found and used once the battle screen is back. The used count proves
        // that the cards work and aren't just visible.
        Await(static () => Commander.Ready != null);
        player.Use(Commander.Ready!);
        Await(() => used == 1);
        Assert.Equal(1, UIManager.Instance.Get<UIHPBar>()!.Alpha);
        Assert.DoesNotContain(world.Lines, static line => line.StartsWith("Error", StringComparison.Ordinal));
    }

    [Fact]
    public void Whoever_falls_is_lifted_away_and_whoever_is_revived_fights_on()
    {
        Begin("Harbour_3", ["Ren", "Kaya", "Tomo", "Mirae"], level: 1);
        // Waits until somebody has fallen and hangs on the rope. Her height is noted at that
        // moment, so that a rise of more than one unit proves that she is being lifted.
        Await(static () => Scene.ActorComponent.Actors.Any(static actor => actor.RopeVisual is { IsAttatched: true }), 200);
        var first = Scene.ActorComponent.Actors.First(static actor => actor.RopeVisual is { IsAttatched: true });
        var height = first.Transform.Position.Y;
        Await(() => first.Transform.Position.Y > height + 1);
        // She is revived in mid-air, and no frame runs before the checks. Letting go of the rope,
        // leaving its parent and standing on the ground again must therefore all be done when
        // Revive returns.
        first.Character!.Revive();
        Assert.True(first.RopeVisual == null && first.Transform.Parent is null && first.IsVisible);
        Assert.InRange(first.Transform.Position.Y, -0.1f, 0.5f);

        Scene.LogicComponent.Enter(static input => input.GiveUp());
        // Whoever is no student passes at once. Each student must be out of sight and have no rope
        // any more, so the lifting has to come to its end even though the battle was given up.
        Await(static () => Scene.ActorComponent.Actors.All(static actor =>
            actor.Character is not { TacticEntityType: TacticEntityType.Student } || !actor.IsVisible && actor.RopeVisual == null), 60);
    }

    [Fact]
    public void After_the_last_shot_weapons_are_lowered_before_anybody_stands_at_ease()
    {
        Begin("Street_1", ["Oriel", "Ren", "Mirae", "Kaya"], isAuto: true);
        Await(static () => Scene.Battle!.GameState == BattleLogicState.Finished, 300);
        // Their weapons are up: one that reloads has lowered hers.
        var shooting = Scene.ActorComponent.Actors.Where(static actor =>
            actor.Character is { Alive: true, CurrentAction: NewNormalAttackAction }
            && actor.AnimationController!.LastAnimatorState != AnimatorStateName.Reload).ToArray();
        // With fewer than two students still shooting at the end, the test would show next to
        // nothing. The array was fixed at that moment, since their actions change in the frames
        // that follow.
        Assert.True(shooting.Length > 1);
        var lowered = new Dictionary<CharacterVisual, float>();
        Await(() =>
        {
            // The time is overwritten on each call, so what remains is how far the lowering had
            // come when it was last seen before the student stood idle.
            foreach (var actor in shooting)
                if (actor.AnimationController!.LastAnimatorState == AnimatorStateName.AttackEnd)
                    lowered[actor] = actor.Animator!.Current.NormalizedTime;
            return Array.TrueForAll(shooting, static actor => actor.AnimationController!.LastAnimatorState == AnimatorStateName.Idle);
        }, 2);
        // Somebody who went straight to idle has no entry, counts as 0 and fails. The limit is 0.9
        // and not 1 because the last look may fall shortly before the animation's end.
        Assert.All(shooting, actor => Assert.True(lowered.GetValueOrDefault(actor) >= 0.9f, actor.Name));
    }

    /// <summary>Each command of a stage's script, told with nothing but its usual values, and the fight goes on to its end.</summary>
    [Fact]
    public void Every_command_of_a_script_is_shown_and_lets_the_battle_go_on()
    {
        Begin("Street_1", ["Oriel", "Ren", "Mirae", "Kaya"], isAuto: true);
        var battle = Scene.Battle!;
        // The commands are found by reflection, so a new class is tested without being listed
        // here. It needs a constructor without parameters.
        var commands = typeof(GroundCommand).Assembly.GetTypes()
            .Where(static type => !type.IsAbstract && type.IsSubclassOf(typeof(GroundCommand)))
            .Select(static type => (GroundCommand)Activator.CreateInstance(type)!).ToList();
        // Nothing ends here that could start it.
        var script = new GroundEvent { EventName = "Everything", Conditions = [new GroundConditionEndFindGift()], Commands = commands };
        battle.Ground.Stage.Global.GroundEvents.Add(script);
        script.Initialize(battle, GroundEvent.Everywhere);
        GroundVisualFactory.Instance.CreateEventsVisuals([script], Scene.Transform);
        foreach (var command in commands)
        {
            // A command gets its delegate when a visual is created for it. If it is still null, no
            // visual belongs to that command.
            Assert.True(command.VisualizeDelegate != null, $"{command.GetType().Name} has nobody who shows it");
            command.VisualizeDelegate!(battle);
            // The log is read after each command's twelve frames, and the test stops at the first
            // error, so the failure names the command that caused it.
            world.Frames(12);
            Assert.True(!world.Lines.Any(static line => line.StartsWith("Error", StringComparison.Ordinal)),
                $"{command.GetType().Name}\n{string.Join("\n", world.Lines.TakeLast(12))}");
        }

        // During a cut-in it couldn't be read.
        UIManager.Instance.HideUIs(UIManager.Instance.GameCamera);
        // This command was already told once in the loop with its usual values. Now it gets a
        // story to show.
        var story = commands.OfType<GroundCommandPlayScenario>().Single();
        story.ScenarioGroupIds = [FestivalStory];
        story.VisualizeDelegate!(battle);
        world.Frames(60);
        // As long as the screens are hidden the story has to wait, and time must not stand still
        // for a window that nobody sees. It opens and stops time only after ShowUIs.
        Assert.True(!UIManager.Instance.IsOpened<UIScenarioNew>() && Time.Scale > 0);
        UIManager.Instance.ShowUIs(UIManager.Instance.GameCamera);
        Await(static () => UIManager.Instance.Get<UIScenarioNew>() is { IsStanding: true } && Time.Scale == 0);
        // The story stops time, so the battle can end only if somebody touches it onward. The
        // condition does that whenever the story stands open.
        Await(() =>
        {
            if (UIManager.Instance.Get<UIScenarioNew>() is { IsStanding: true } screen)
                screen.OnTouch();
            return battle.GameState == BattleLogicState.Finished;
        }, 300);
    }

    /// <summary>A new command that can be seen wants its place in that stage, Park_Festival.</summary>
    [Fact]
    public void One_stage_shows_everything_that_a_script_can_and_replays_without_a_difference()
    {
        Load("Park_Festival", SampleBattle.RecommendedTeam, isAuto: true);
        var (battle, heard, shown) = (Scene.Battle!, new HashSet<GroundCommand>(), new HashSet<Type>());
        // The recorder is set here and not by Begin, which would let frames pass before the hooks
        // below are attached, and commands shown in that time would be missed.
        var recorder = Scene.LogicComponent.Recorder = new BattleRecorder(battle, Scene.LogicComponent.Input!, 0);
        var visuals = typeof(GroundCommandVisual).Assembly.GetTypes()
            .Where(static type => !type.IsAbstract && type.IsSubclassOf(typeof(GroundCommandVisual))).ToList();
        Await(() =>
        {
            // Delegates can appear during the battle, so the commands are gone through on each
            // call; heard.Add is false for a known one, which keeps it from being hooked twice.
            // The visual is found by name: GroundCommandPlayTimeline belongs to
            // GroundCommandPlayTimelineVisual. A command with a delegate but no such class makes
            // First throw.
            foreach (var command in battle.Ground.Stage.AllCommands()
                .Where(command => command.VisualizeDelegate != null && heard.Add(command)))
                command.VisualizeDelegate += _ => shown.Add(visuals.First(visual => visual.Name == command.GetType().Name + "Visual"));
            if (UIManager.Instance.Get<UIScenarioNew>() is { IsStanding: true } story)
                story.OnTouch();
            return battle.GameState == BattleLogicState.Finished;
        }, 300);
        // A visual counts if it declares Visualize itself. One that merely inherits the method has
        // nothing of its own to show, so the stage need not contain it.
        var seen = visuals.Where(static visual => visual.GetMethod(nameof(GroundCommandVisual.Visualize))!.DeclaringType == visual)
            .ToList();
        Assert.True(seen.Count > 20);
        // Comparing names lets a failure list the visuals that the stage doesn't show yet.
        Assert.Empty(seen.Except(shown).Select(static visual => visual.Name));
        Assert.True(battle.BattleSummary.IsPlayerWin);
        // The screen was hidden in the middle, and has counted on.
        Assert.Equal($"{battle.RemainEnemyCount}", UIManager.Instance.Get<UIBattle>()!.Wave!.countLabel.Text);
        Await(static () => UIManager.Instance.IsOpened<UIVictory>());
        Assert.DoesNotContain(world.Lines, static line => line.StartsWith("Error", StringComparison.Ordinal));
        Assert.Null(BattleReplay.Run(BattleRecording.FromJson(recorder.Recording.ToJson()), 0));
    }

    [Fact]
    public void A_raids_boss_rises_again_in_a_scene_while_the_battle_stands_still()
    {
        Load("Raid_King_1_15", SampleBattle.RecommendedTeam, isAuto: true, type: BattleTypes.SingleRaid);
        // The opening scene must be over as well, or the next wait for a scene would be met by
        // that one and not by the boss's return.
        Await(static () => Boss != null && !UIManager.Instance.IsOpened<UITimelinePlayer>());
        var boss = Boss!;
        // Leaves the boss with 30000 points whatever it had: from 100000 this adds -70000. That is
        // low enough to bring on the scene.
        boss.AddHitPoint(30000 - boss.HitPoint);
        Await(static () => UIManager.Instance.IsOpened<UITimelinePlayer>());
        // Both values are taken while the scene plays. Afterwards the battle must still be at the
        // same frame, and one timeline director fewer must exist, so the scene has cleaned up
        // after itself.
        var (frame, before) = (Scene.LogicFrame, Scenes.FindAll<TimelineDirector>().Count);
        Await(static () => !UIManager.Instance.IsOpened<UITimelinePlayer>());
        Assert.Equal(frame, Scene.LogicFrame);
        Assert.Equal(before - 1, Scenes.FindAll<TimelineDirector>().Count);
        Await(() => Scene.LogicFrame > frame && Scene.ActorComponent.FindActor(boss.EntityId) is { IsVisible: true });
    }

    /// <summary>
    /// Null until a living boss stands on the field, which is how the raid test waits for it.
    /// </summary>
    private static Battles.Character? Boss =>
        Scene.Battle!.EnemyGroup.AliveCharacters.FirstOrDefault(static enemy => enemy.TacticEntityType == TacticEntityType.Boss);

    /// <summary>
    /// Each case names the vehicle that joins as fifth member, the student who must ride in it and
    /// the height at which its body has to hang, to within 0.1.
    /// </summary>
    [Theory]
    [InlineData("Rover", Kaya, 0.6f)]
    [InlineData("Heli", Mirae, 1.96f)]
    public void A_vehicle_aims_carries_a_student_and_leaves_her_behind(string name, long riderId, float height)
    {
        Begin("Street_1", ["Oriel", "Ren", "Mirae", "Kaya", name]);
        var call = UIManager.Instance.Get<UIBattle>()!.TSSSkillCard!;
        Await(static () => Scene.Battle!.PlayerGroup.PlayerSkillCardManager.TSSSlot.SkillCard is { State: SkillCardState.CoolTimeComplete });
        world.Frames(30);
        call.Tap("Button");
        Await(static () => Scene.ActorComponent.Actors.Any(static actor => actor is TSSVisual));
        var vehicle = Scene.ActorComponent.Actors.OfType<TSSVisual>().Single();
        var unit = (TSSCharacter)vehicle.Character!;
        var rider = Scene.ActorComponent.Actors.Single(actor => actor.Character?.CharacterId == riderId);
        // Riding means two things here: the student's figure hangs on the seat, so it moves with
        // the vehicle, and it is still switched on.
        Await(() => rider.Transform.Parent == vehicle.CharacterSeat && rider.SceneObject.ActiveInHierarchy);
        // The turret needs time to turn, so the wait is for an angle below 12 degrees to the
        // unit's present target, which may change meanwhile.
        Await(() => unit is { HasTarget: true, MainTarget: not null } && AngleTo(unit.MainTarget) < 12);
        Assert.Equal(height, vehicle.BodyBone!.Transform.Position.Y, 0.1f);
        // The unit drops boxes, which somebody takes or time does.
        Await(static () => Scenes.FindAll<BattleItemVisual>().Count > 0);

        // Ends the vehicle's stay at once instead of waiting for its time to run out.
        unit.SummonDurationRemained = 0;
        Await(() => !vehicle.SceneObject.ActiveInHierarchy && rider.Transform.Parent is null);
        Await(static () => Scenes.FindAll<BattleItemVisual>().Count == 0);
        Assert.True(rider.IsVisible && rider.SceneObject.ActiveInHierarchy);
        // While she rode, her figure followed the seat. Afterwards it must find its way back to
        // where the battle has her, to within half a unit.
        Await(() => Vector3.Distance(rider.Transform.Position, rider.Character!.PositionVisual) < 0.5f);
        Assert.DoesNotContain(world.Lines, static line => line.StartsWith("Error", StringComparison.Ordinal));

        float AngleTo(BattleEntity target)
        {
            // Both directions become an angle from the forward axis: (0, 1) gives 0 degrees and
            // (1, 0) gives 90. The battle's flat Y is the Z of the scene, hence aim.Z beside
            // way.Y. The sign is dropped, as it doesn't matter to which side the turret is off.
            var (way, aim) = (target.Position2D - unit.Position2D, vehicle.TurretHorizontal!.Transform.Forward);
            return MathF.Abs(Angles.Between(MathF.Atan2(way.X, way.Y) * 180 / MathF.PI, MathF.Atan2(aim.X, aim.Z) * 180 / MathF.PI));
        }
    }

    /// <summary>
    /// Null while the card isn't dealt, is hidden or still moves into place. Tests therefore wait
    /// with it and ask again when they want to touch the card.
    /// </summary>
    private static UISkillCard? Find(string skill) =>
        UIManager.Instance.Get<UIBattle>()!.SkillCards.FirstOrDefault(shown => shown.Enable.ActiveInHierarchy && !shown.isTweenPlaying
            && shown.SkillCard?.ActionName == skill);

    [Fact]
    public void A_helper_stands_nowhere_and_fills_the_screen_for_her_skill()
    {
        Begin("Street_1", ["Ren", "Mirae", "Pell"]);
        // Single also checks that just one of the three stands outside the field.
        var helper = Scene.ActorComponent.Supporters.Single();
        Await(static () => Find("Pell_Ex") is UISkillCard card && Commander.TargetOf(card.SkillCard!) != null);
        player.Use(Find("Pell_Ex")!);
        // Her figure may be seen only while the skill's scene plays and time stands still. The
        // next wait wants her hidden again once time goes on.
        Await(() => SkillTimelinePlayer.IsPlayingAny && Time.Scale == 0 && helper.IsVisible);
        Await(() => !SkillTimelinePlayer.IsPlayingAny && Time.Scale > 0 && !helper.IsVisible);
        Assert.DoesNotContain(world.Lines, static line => line.StartsWith("Error", StringComparison.Ordinal));
    }

    [Fact]
    public void A_storm_stays_as_long_as_the_battle_says_and_a_release_on_nothing_keeps_the_card()
    {
        Begin("Street_1", ["Wen", "Ren", "Mirae", "Kaya"]);
        // Between two groups of enemies none is within reach.
        Await(static () => Find("Ren_Ex") is { SkillCard: SkillCard skill } && !Scene.Battle!.EnemyGroup.AliveCharacters.Any(enemy =>
            (enemy.Position2D - skill.OwnerEntity.Position2D).Magnitude < MathHelper.ToMeter(skill.Action.Range) + 2));
        var shot = Find("Ren_Ex")!;
        // Over a button as well, and the next touch aims again.
        var button = InterfaceRoot.WorldToScreen(UIManager.Instance.Get<UIBattle>()!.PauseButton.Transform.Position);
        // Letting go over the pause button must neither press it nor end the aim, so time is still
        // slow after the release.
        player.Drag(shot, button);
        player.Release(button);
        Assert.True(Scene.IsBulletTime);
        // Where skills are allowed only here and there, circles show it for as long.
        var area = new TemporaryCanUseSkillArea { Radius = 300 };
        Scene.Battle!.PlayerGroup.AddTemporaryCanUseSkillAreas(area);
        world.Frames(1);
        // The battle's radius of 300 is drawn as 3, a hundredth of it. Single makes sure that one
        // area gives one circle.
        Assert.Equal(3, Assert.Single(Scenes.FindAll<CircleLineRenderer>()).Radius);
        Scene.Battle.PlayerGroup.RemoveTemporaryCanUseSkillAreas(area);
        world.Frames(2);
        Assert.Empty(Scenes.FindAll<CircleLineRenderer>());
        // The second touch, at a place with nobody in reach, ends the aim. The card must stay
        // ready, and a short message tells the player that nothing was hit.
        world.Tap(new Vector2(500, 400));
        Assert.Equal((false, SkillCardState.CoolTimeComplete), (Scene.IsBulletTime, shot.SkillCard!.State));
        Await(static () => Scenes.FindAll<UIToastSlot>().Any(static slot => slot.hideRoot.ActiveInHierarchy));

        Await(static () => Find("Wen_Ex") is UISkillCard card && Commander.TargetOf(card.SkillCard!) != null);
        player.Use(Find("Wen_Ex")!);
        // The storm must be seen first, as a wait for its absence alone would succeed before it
        // began. Then it has 20 seconds to go away.
        Await(static () => Storms().Any());
        Await(static () => !Storms().Any(), 20);
        Assert.DoesNotContain(world.Lines, static line => line.StartsWith("Error", StringComparison.Ordinal));

        static IEnumerable<ParticleEffect> Storms() =>
            Scenes.FindAll<ParticleEffect>().Where(static effect => effect.Name.Contains("Gust_Loop") && effect.IsAlive);
    }

    [Fact]
    public void A_pause_stops_everything_where_it_is_and_changes_no_battle()
    {
        // This victory brought the button for the speed.
        ZorvAccount.Instance.CampaignInfo.SyncHistory(new()
        {
            StageUniqueId = 1011102,
            ClearTurnRecord = 1,
            FirstClearRewardReceive = DateTime.UnixEpoch
        }, true);
        var recorder = Begin("Street_1", ["Oriel", "Ren", "Mirae", "Kaya"], isAuto: true);
        // Three ways to the same pause: the back key, the button on the screen, and the window
        // losing its focus.
        Action[] ways =
        [
            static () => Input.ReportKey(Key.Back),
            static () => UIManager.Instance.Get<UIBattle>()!.Tap("PauseButton"),
            // Another window lies over the game.
            static () => GameLoop.Focus(false),
        ];
        for (var i = 0; i < ways.Length; i++)
        {
            // Between two pauses the battle has to advance by more than 90 frames, which shows
            // that it really went on after the last one.
            var next = Scene.LogicFrame + 90;
            // Not while a great skill begins.
            Await(() => Scene.LogicFrame > next && UIManager.CanInputLayer.CanInput && UIManager.Instance.Get<UIBattle>()!.CheckCanPause());
            // Read again in each round, because the end of the loop changes the speed. The pause
            // must give back the present one and not some usual value.
            var speed = Time.Scale;
            ways[i]();
            Await(static () => UIManager.Instance.IsOpened<UIPause>() && UIManager.CanInputLayer.CanInput);
            // The positions are copied into an array, so 90 frames later they can be compared one
            // by one with the new ones.
            var (frame, places) = (Scene.LogicFrame, Places());
            world.Frames(90);
            Assert.Equal(frame, Scene.LogicFrame);
            Assert.Equal(places, Places());
            // Needed after the third way, where the game has lost its focus.
            GameLoop.Focus(true);
            UIManager.Instance.Get<UIPause>()!.OnBack();
            Await(() => !UIManager.Instance.IsOpened<UIPause>() && Time.Scale == speed);
            // And at another speed from here on.
            UIManager.Instance.Get<UIBattle>()!.SpeedButtonList.First(static button => button.SceneObject.ActiveInHierarchy).Tap();
            Await(() => Time.Scale != speed);
        }
        Await(static () => Scene.Battle!.GameState == BattleLogicState.Finished, 300);
        Assert.Null(BattleReplay.Run(BattleRecording.FromJson(recorder.Recording.ToJson()), 0));

        static Vector3[] Places() => [.. Scene.ActorComponent.Actors.Select(static actor => actor.Transform.Position)];
    }

    /// <summary>Stands for a skill whose effects look as the test says.</summary>
    private const int Trial = 4711;

    /// <summary>
    /// Looked up on each use: if the first student fell, the next one alive would take her place.
    /// </summary>
    private static Battles.Character Fighter => Scene.Battle!.PlayerGroup.AliveCharacters[0];

    private void BeginTrial(LogicEffectVisual looks)
    {
        var skill = new SkillVisualData { SkillIdToBind = Trial, LogicEffectVisuals = [looks] };
        skill.BuildTables();
        // The looks must be registered under the trial id before the battle begins. Make uses that
        // same id as the source of its effects, which is how the battle's visuals find them.
        VisualEffectDataRepository.Instance.Add(Trial, skill);
        Begin("Street_1", ["Ren", "Kaya", "Tomo", "Mirae"]);
        Await(static () => Scene.LogicFrame > 5);
    }

    /// <summary>
    /// Pushes the effect into the running battle as one that the fighter causes and receives
    /// herself.
    /// </summary>
    private static void Send(LogicEffectData data, string group) => Scene.Battle!.Push(Make(data, group));

    private static LogicEffect Make(LogicEffectData data, string group, Battles.Character? from = null)
    {
        // The group is also the name by which the looks are chosen: an effect sent as "Cheer" is
        // shown as the visual whose LogicEffectName is "Cheer" says.
        data.GroupId = group;
        data.TemplateId = group;
        data.Level = 1;
        data.ApplyRate = 10000;
        var (fighter, place) = (Fighter, Fighter.Position2D);
        // Another student may stand as the source, which the test of the voices needs. The effect
        // still goes to Fighter.
        return data.ToLogicEffectValue()
            .CreateEffect(new EffectSource(from ?? fighter, fighter, fighter, "Trial", Trial, SkillSlot.NormalAttack01, 0, place, place,
                Vec2.Zero, null))!;
    }

    /// <summary>
    /// "Burn_Loop" becomes "Common/FX_Common_Burn_Loop". Tests look for the same short name in the
    /// scene with Shown, so one word serves for both.
    /// </summary>
    private static VisualEffectData Effect(string name, float seconds = 0) =>
        new() { PrefabPath = $"Common/FX_Common_{name}", DurationSecond = seconds };

    /// <summary>
    /// Effects that have faded but still exist as objects don't count, hence the check for IsAlive.
    /// </summary>
    private static IEnumerable<ParticleEffect> Shown(string name) =>
        Scenes.FindAll<ParticleEffect>().Where(effect => effect.Name.Contains(name) && effect.IsAlive);

    private static bool Playing(string name) => Shown(name).Any();

    [Fact]
    public void What_piles_up_shows_how_much_there_is_a_renewed_stun_goes_on_and_the_last_of_two_fogs_lifts()
    {
        BeginTrial(new()
        {
            LogicEffectName = "Charge",
            StackCountEffectList = [new() { StackCount = 1, StackEffect = Effect("Burn_Loop") },
                new() { StackCount = 2, StackEffect = Effect("Gust_Loop") }]
        });
        Send(new StackDamageEffectData { StackCountGroupId = "Spark", Duration = 60_000 }, "Charge");
        // Each hit of the group "Spark" makes the pile grow. One shows the first picture, two the
        // second in its place, and after the third neither may be left, as the empty name equals
        // none of them.
        foreach (var shown in new[] { "Burn_Loop", "Gust_Loop", "" })
        {
            Send(new DamageEffectData { Category = LogicEffectCategory.Attack, CriticalCheck = DamageCriticalType.Never, Amount = 1 },
                "Spark");
            Await(() => Playing("Burn_Loop") == (shown == "Burn_Loop") && Playing("Gust_Loop") == (shown == "Gust_Loop"), 2);
        }

        var statuses = Fighter.StatusProcessor!;
        statuses.Add(Stun());
        Await(static () => Playing("Stun_Loop"), 2);
        var stars = Shown("Stun_Loop").Single();
        // No frame passes between taking the stun away and giving it again. The picture must then
        // be the very same object, since a new one would visibly start from the beginning.
        statuses.Remove(HeroStatus.Stunned);
        statuses.Add(Stun());
        world.Frames(10);
        Assert.Same(stars, Shown("Stun_Loop").Single());
        statuses.Remove(HeroStatus.Stunned);
        Await(static () => !Playing("Stun_Loop"), 2);

        // Two fogs overlap, one of 500 and one of 1500 milliseconds. The end of the first must not
        // bring her back: she has to stay hidden for about 45 frames, which is 1.5 seconds at 30
        // frames a second, and not for 15.
        Send(new HideCharacterEffectData { EndConditionArgument = 500 }, "Fog");
        Send(new HideCharacterEffectData { EndConditionArgument = 1500 }, "Thick fog");
        var figure = Scene.ActorComponent.FindActor(Fighter.EntityId)!;
        Await(() => !figure.IsVisible, 1);
        var hidden = Scene.LogicFrame;
        Await(() => figure.IsVisible, 3);
        Assert.InRange(Scene.LogicFrame - hidden, 44, 47);
        Assert.DoesNotContain(world.Lines, static line => line.StartsWith("Error", StringComparison.Ordinal));

        static StatusParams Stun() =>
            new((StatusAddEffect)Make(new StatusAddEffectData
            {
                TargetStatus = HeroStatus.Stunned,
                Duration = 60_000,
                CommonVisualId = "Stun"
            }, "Stun"));
    }

    [Fact]
    public void An_effect_that_lasts_shows_whether_it_ended_or_was_taken_away()
    {
        // Three different pictures, so that their names tell whether the effect is lasting, has
        // run out or was taken away.
        BeginTrial(new()
        {
            LogicEffectName = "Cheer",
            LoopEffect = Effect("Burn_Loop"),
            EndEffect = Effect("Gust_Loop", 1),
            RemovedEffect = Effect("Retreat_Loop", 1)
        });
        // The first round lets the two seconds run out, the second dispels the effect early. Each
        // ends by waiting until its closing picture is gone, because the next one begins by
        // checking that none is there.
        foreach (var isTakenAway in new[] { false, true })
        {
            Send(new StatChangeEffectData
            {
                Category = LogicEffectCategory.Buff,
                StatType = StatType.AttackPower,
                BaseAmount = 1,
                Dispellable = true,
                EndCondition = EndCondition.Duration,
                EndConditionArgumentFirst = "2000",
                RemoveCondition = EndCondition.None,
            }, "Cheer");
            Await(static () => Playing("Burn_Loop"), 2);
            Assert.False(Playing("Gust_Loop") || Playing("Retreat_Loop"));
            if (isTakenAway)
                Fighter.Dispel(LogicEffectCategory.Buff, 99, Fighter.StatusProcessor);
            var (end, other) = isTakenAway ? ("Retreat_Loop", "Gust_Loop") : ("Gust_Loop", "Retreat_Loop");
            // For a picture both may be seen.
            Await(() => Playing(end) && !Playing("Burn_Loop"), 4);
            Assert.False(Playing(other));
            Await(() => !Playing(end), 4);
        }
    }

    /// <summary>Else what a healer does would not be seen.</summary>
    [Fact]
    public void An_icon_breaks_when_its_effect_is_dispelled_and_is_gone_when_it_has_run_out()
    {
        Begin("Street_1", ["Ren", "Kaya", "Tomo", "Mirae"]);
        Await(static () => Scene.LogicFrame > 5);
        var icons = Scene.ActorComponent.FindActor(Fighter.EntityId)!.HPBar!.BuffIcons!.buffIconContents;
        // The dispelled stun lasts a minute, so it can't run out within the three seconds of the
        // wait. The other runs out after one second and nobody touches it.
        foreach (var isDispelled in new[] { false, true })
        {
            Fighter.StatusProcessor!.Add(new((StatusAddEffect)Make(new StatusAddEffectData
            {
                Category = LogicEffectCategory.CrowdControl,
                TargetStatus = HeroStatus.Stunned,
                Duration = isDispelled ? 60_000 : 1000,
                CommonVisualId = "Stun",
                Dispellable = true,
            }, "Stun")));
            Await(() => Array.Exists(icons, IsShown), 2);
            var icon = Array.Find(icons, IsShown)!;
            if (isDispelled)
                Fighter.Dispel(LogicEffectCategory.CrowdControl, 1, Fighter.StatusProcessor);
            var hasBroken = false;
            Await(() =>
            {
                // The broken pieces are seen for a short time, so the flag gathers them over the
                // frames until the icon is gone. Looking once at the end would miss them.
                hasBroken |= icon.iconPieceRemove[0].SceneObject.ActiveInHierarchy;
                return !IsShown(icon);
            }, 3);
            Assert.Equal(isDispelled, hasBroken);
        }

        static bool IsShown(BuffIconContent icon) => icon.SceneObject.ActiveInHierarchy && icon.iconSprite.SpriteName == "Buff_Stun";
    }

    /// <summary>Whether she aims at somebody or at a place, and also from afar.</summary>
    [Fact]
    public void Students_bring_music_to_their_great_skills()
    {
        Begin("Harbour_2", ["Ren", "Tomo", "Mirae", "Oriel", "Juno", "Pell"], level: 12, isAuto: true);
        // The pieces come and go with the skills, so their names are gathered over the whole
        // fight. Five different ones end the wait early; otherwise it lasts to the end of the
        // battle, and the failure lists what was heard.
        var heard = new HashSet<string>();
        Await(() =>
        {
            if (Scenes.FindAll<EXSKillBGMController>().Any(static mixer => mixer.IsAlive))
                heard.UnionWith(Scenes.FindAll<EXSkillBGMPlay>().Select(static piece => piece.Name));
            return heard.Count >= 5 || Scene.Battle!.GameState == BattleLogicState.Finished;
        }, 300);
        Assert.True(heard.Count >= 5, string.Join(", ", heard));
    }

    /// <summary>Voices are downloaded, so she is given some.</summary>
    [Fact]
    public void A_student_thanks_a_friend_for_help_and_cheers_herself_up()
    {
        Begin("Street_1", ["Ren", "Kaya", "Tomo", "Mirae"]);
        Await(static () => Scene.LogicFrame > 5);
        var she = Scene.ActorComponent.FindActor(Fighter.EntityId)!.AudioController!;
        // 4800 samples at 48000 a second last a tenth of a second, so the wait for the end of the
        // line is short.
        var clip = SoundClip.FromSamples("line", 1, 48000, new short[4800]);
        // Both lines share one clip but are separate objects. The check below compares these
        // objects, so it can tell thanks from cheer although they sound the same.
        VoicePlayInfo thanks = new() { SoundClip = clip, Volume = 1 }, cheer = new() { SoundClip = clip, Volume = 1 };
        // The voices are kept under the hash of the visual id, so this text must be the same as
        // the CommonVisualId of the effect below.
        var name = XXHashService.CalculateHash("Up_AttackPower");
        she.LogicEffectVoices![name] = [thanks];
        she.LogicEffectSelfVoices![name] = [cheer];
        // The same effect is sent twice to the same student. From a friend it must bring the line
        // of thanks, from herself the cheer.
        foreach (var (from, line) in new[] { (Scene.Battle!.PlayerGroup.AliveCharacters[1], thanks), (Fighter, cheer) })
        {
            Scene.Battle!.Push(Make(new StatChangeEffectData
            {
                CommonVisualId = "Up_AttackPower",
                Category = LogicEffectCategory.Buff,
                StatType = StatType.AttackPower,
                BaseAmount = 1,
                EndCondition = EndCondition.Duration,
                EndConditionArgumentFirst = "100",
                RemoveCondition = EndCondition.None,
            }, "Cheer", from));
            Await(() => she.VoicePlayer!.SourceObjects.Exists(source => source.VoicePlayInfo == line), 2);
            Await(() => !she.VoicePlayer!.IsPlaying(), 2);
        }
    }

    /// <summary>The hand is still on its way out of the picture when the last enemy has fallen.</summary>
    [Fact]
    public void A_finger_that_is_lifted_after_its_aim_was_given_up_begins_no_other()
    {
        Begin("Street_1", ["Ren", "Mirae"]);
        Await(static () => Commander.Ready is UISkillCard card && Commander.TargetOf(card.SkillCard!) != null);
        var card = Commander.Ready!;
        var place = Commander.PlaceOf(Commander.TargetOf(card.SkillCard!)!);
        player.Drag(card, place);
        Assert.True(Scene.IsBulletTime);
        Input.ReportKey(Key.Back);
        // The aim is given up while the finger is still down. The wait lets the card slide back
        // first, so that the release meets a card at rest.
        Await(() => !Scene.IsBulletTime && !card.Selected && !card.isTweenPlaying);
        player.Release(place);
        world.Frames(30);
        Assert.False(Scene.IsBulletTime);
        // A tap on the target must not use the skill either, as no card is chosen any more. The
        // card itself still works, which the last two steps show.
        world.Tap(place);
        Assert.Equal(SkillCardState.CoolTimeComplete, card.SkillCard!.State);
        player.Use(card);
        Await(static () => SkillTimelinePlayer.IsPlayingAny);
    }

    [Fact]
    public void Leaving_while_a_banner_hides_the_fight_pauses_after_it()
    {
        Load("Park_Festival", SampleBattle.RecommendedTeam, isAuto: true);
        // Touches the story onward until the input layer for transitions is closed, which is the
        // moment when the fight is hidden.
        Await(static () =>
        {
            if (UIManager.Instance.Get<UIScenarioNew>() is { IsStanding: true } story)
                story.OnTouch();
            return !UIManager.CanInputLayer[InputLayer.Transition];
        }, 300);
        // The focus is lost while no window can be opened. The pause must be remembered and appear
        // once input is possible again, and not be forgotten.
        GameLoop.Focus(false);
        Await(static () => UIManager.Instance.IsOpened<UIPause>() && UIManager.CanInputLayer.CanInput);
        GameLoop.Focus(true);
        var frame = Scene.LogicFrame;
        UIManager.Instance.Get<UIPause>()!.OnBack();
        // Thirty more frames prove that the battle really continues after that late pause.
        Await(() => Scene.LogicFrame > frame + 30);
    }

    [Fact]
    public void A_battle_that_is_won_as_a_skill_begins_shows_its_result_after_the_skills_scene()
    {
        Begin("Street_1", ["Ren", "Mirae"]);
        Await(static () => Commander.Ready is UISkillCard card && Commander.TargetOf(card.SkillCard!) != null);
        player.Use(Commander.Ready!);
        Await(static () => SkillTimelinePlayer.IsPlayingAny);
        // Sets the state by hand in the middle of the skill's scene, which is what a victory at
        // this moment would do.
        Scene.BattleState = BattleSceneState.ShowResult;
        // Ends with whichever comes first, the end of the skill's scene or the result. The next
        // line then fails if the result came too early.
        Await(static () => !SkillTimelinePlayer.IsPlayingAny || UIManager.Instance.IsOpened<UIBattleResult>());
        Assert.False(UIManager.Instance.IsOpened<UIBattleResult>());
        Await(static () => UIManager.Instance.IsOpened<UIBattleResult>());
    }

    [Fact]
    public void A_card_that_is_touched_after_the_last_shot_aims_no_more()
    {
        Begin("Street_1", ["Ren", "Mirae"]);
        Await(static () => Commander.Ready != null);
        // The skill is kept before the battle is cleared, so that the late touch below can still
        // name it.
        var skill = Commander.Ready!.SkillCard!;
        Task.ForceClearBattle();
        Await(static () => Scene.BattleState == BattleSceneState.ShowResult);
        // Called directly, as a touch that arrives after the fight is over. The scene gets two
        // frames in which it could wrongly slow down time.
        Scene.StartBulletTime(skill, isPressed: true);
        world.Frames(2);
        Assert.False(Scene.IsBulletTime);
    }

    [Fact]
    public void Each_weapon_is_heard_as_it_is()
    {
        Begin("Street_1", ["Ren", "Mirae"]);
        var heard = new HashSet<string>();
        Await(() =>
        {
            // Shots are short, so the names are gathered on each call. A source without a clip
            // adds an empty name, which does no harm because the check below allows other sounds
            // besides the two.
            heard.UnionWith(Scenes.FindAll<SoundSource>().Where(static source => source.IsPlaying)
                .Select(static source => source.Clip?.Name ?? ""));
            return Scene.LogicFrame > 500;
        });
        Assert.Superset(new HashSet<string> { "audio/sfx_common/shot_hg", "audio/sfx_common/shot_ar" }, heard);
    }

    /// <summary>Three of her kind fight unseen, or none moves: the log says so once.</summary>
    [Theory]
    [InlineData("character/visor_original")]
    [InlineData("animation/figure_rifle")]
    [InlineData("effect/common/fx_common_shot")]
    [InlineData("timelines/engagewithsupporters")]
    [InlineData("obstacle/new/cover_planter")]
    [InlineData("audio/sfx_common/shot_ar")]
    public void A_battle_goes_on_without_a_file_that_is_lost(string lost)
    {
        // The constructor has already loaded the tables from the whole source, so what is missing
        // is missed by the battle. The cases take away one file of each kind: a figure, an
        // animation, an effect, a timeline, an obstacle and a sound.
        AssetLoader.Source = new Lacking(AssetLoader.Source, lost);
        Load("Street_1", ["Oriel", "Ren", "Mirae", "Kaya", "Juno"], isAuto: true);
        Await(static () => UIManager.Instance.IsOpened<UIVictory>(), 300);
        // Voices are downloaded.
        Assert.Single(world.Lines, static line => !line.StartsWith("Message", StringComparison.Ordinal)
            && !line.Contains("/VOC_", StringComparison.Ordinal));
    }

    /// <summary>
    /// Passes everything on to the wrapped source except a search for the lost address, which finds
    /// nothing. Addresses must match exactly, including case, and a search by label still returns
    /// the entry.
    /// </summary>
    private sealed class Lacking(AssetSource source, string lost) : AssetSource
    {
        public override AssetEntry? Find(string address) => address == lost ? null : source.Find(address);

        public override IEnumerable<AssetEntry> WithLabel(string label) => source.WithLabel(label);

        public override byte[] Read(AssetEntry entry) => source.Read(entry);
    }
}
