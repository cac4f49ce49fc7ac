/*
 * Loads whole stages and checks what surrounds the fight: timeline scenes, scripted ground
 * commands, story screens, pause and missing assets. Load is used where a test must act or look
 * before the fight is under way, while Begin also hands back a recorder. Script tests build a
 * GroundEvent, initialize it, let GroundVisualFactory attach the visuals and then call each
 * VisualizeDelegate by hand. Two tests replay their recording and expect null, which stands for no
 * difference between the watched battle and the replay.
 */
using Zorv.ContentBuilder;
using World = Zorv.Engine.Testing.World;

namespace Zorv.LocalServer.Tests;

/// <summary>What a stage brings to the screen besides the fight itself: its scenes, its script, its boss.</summary>
[Collection(World.Collection)]
public sealed class StagedBattleTests : WatchedBattle
{
    private const long FestivalStory = 250901;

    /// <summary>
    /// The opening scene borrows the team's figures for its own places. While it runs all six must
    /// be visible there; once it is skipped, four stand on the field and the supporters are hidden.
    /// </summary>
    [Fact]
    public void The_scene_before_the_fight_shows_the_players_own_six_and_gives_them_back()
    {
        string[] team = ["Pell", "Juno", "Tomo", "Isolde", "Oriel", "Kaya"];
        Load("Street_1", team);
        Await(static () => Scenes.FindAll<TimelineActor>().Any(static actor => actor.EntityVisual != null));
        var places = Scenes.FindAll<TimelineActor>();
        // Both sides are sorted, so it doesn't matter who takes which place. The student's name is
        // what comes before the first underscore of the visual's name.
        Assert.Equal(team.Order(), places.Select(static place => place.EntityVisual!.Name.Split('_')[0]).Order());
        Assert.All(places, static place => Assert.Contains(place.GetComponentsInChildren<MeshRenderer>(), static body => body.Enabled));

        // Another camera means that the scene is being shown, and only then is it skipped.
        Await(static () => UIManager.Instance.CurrentCamera != UIManager.Instance.GameCamera);
        UIManager.Instance.Get<UITimelinePlayer>()!.OnClickSkipOk();
        Await(static () => Scene.BattleState == BattleSceneState.InBattle);
        Assert.Same(UIManager.Instance.GameCamera, UIManager.Instance.CurrentCamera);
        Assert.Empty(Scenes.FindAll<TimelineActor>());
        // A figure still attached to a place of the scene would have a parent, so this also proves
        // that they were handed back.
        Assert.Equal(4, Scene.ActorComponent.Actors.Count(static actor => actor.IsVisible && actor.Transform.Parent == null
            && actor.Character!.GroupTag == Scene.Battle!.PlayerGroup.GroupTag));
        Assert.DoesNotContain(Scene.ActorComponent.Supporters, static supporter => supporter.IsVisible);
    }

    /// <summary>Enemies that see little wake their companions at their own time, and the camera looks at them before.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(5)]
    [InlineData(7)]
    public void The_camera_wakes_nobody(int seed)
    {
        // Part changes the battle before it starts and is passed to the replay as well. Without it
        // there, the replay would start from other enemies and differ for that reason alone.
        // Several seeds let the fight take different courses.
        var recorder = Begin("Street_1", ["Oriel", "Ren", "Mirae", "Kaya"], isAuto: true, prepare: Part, change: setting =>
            setting.RandomSeed = seed);
        TimeScaleService.Set(3);
        Await(static () => Scene.Battle!.GameState == BattleLogicState.Finished, 300);
        // The recording goes through JSON first, so a value lost in writing or reading would show
        // up as a difference too.
        Assert.Null(BattleReplay.Run(BattleRecording.FromJson(recorder.Recording.ToJson()), 0, Part));

        static void Part(Battle battle)
        {
            // Numbers the spawn points across all sections and alternates their group: points 0, 2
            // and 4 get group 0, points 1, 3 and 5 get group 1. Neighbours in the list thus never
            // share a group.
            foreach (var (i, point) in battle.Ground.Stage.Sections.SelectMany(static section => section.AllEnemySpawnPoints).Index())
                point.SpawnAIGroupId = (char)(i % 2);
            // Done on the event because enemies may appear in later waves, when this preparation
            // is long over.
            battle.BattleEntitySpawned += (_, spawned) =>
            {
                if (spawned.CharacterGroup == battle.EnemyGroup)
                    spawned.Entity.ApplyStatCorrection(new StatCorrection(0, new(6000), 0, BasisPoint.One, 0, BasisPoint.One, false));
            };
        }
    }

    [Fact]
    public void A_battle_that_cannot_be_prepared_is_left_again()
    {
        Load("Street_1", SampleBattle.RecommendedTeam);
        // A null section makes the preparation fail. It has to be added right after Load, before
        // the stage is prepared; the player must then get a popup while the scene stands still.
        Scene.Battle!.Ground.Stage.Sections.Add(null!);
        Await(static () => UIManager.Instance.IsOpened<UIPopup_System>() && UIManager.CanInputLayer.CanInput);
        Assert.True(Scene.PauseUpdate);
    }

    [Fact]
    public void A_stage_may_begin_without_its_screens_and_show_them_later()
    {
        Load("Street_1", SampleBattle.RecommendedTeam);
        var battle = Scene.Battle!;
        // Must be set before the screens would open, hence directly after Load.
        battle.Setting.HideBattleUIFromScratch = true;
        Await(static () => Scene.LogicFrame > 60);
        Assert.False(UIManager.Instance.IsOpened<UIBattle>() || UIManager.Instance.IsOpened<UIHPBar>());
        var show = new GroundCommandShowBattleUI { IsShow = true };
        var script = new GroundEvent { EventName = "Show", Conditions = [new GroundConditionEndFindGift()], Commands = [show] };
        // The order matters: the event is initialized for this battle, then the factory gives its
        // commands their VisualizeDelegate, and only then can it be called. The condition is never
        // met here, so the call by hand is what shows the screens.
        script.Initialize(battle, GroundEvent.Everywhere);
        GroundVisualFactory.Instance.CreateEventsVisuals([script], Scene.Transform);
        show.VisualizeDelegate!(battle);
        var used = 0;
        battle.PlayerSkillCardUsed += (_, _) => used++;
        // A card played through the screens proves that they work after the late start, not just
        // that they are open.
        Await(static () => Commander.Ready != null);
        player.Use(Commander.Ready!);
        Await(() => used == 1);
        Assert.Equal(1, UIManager.Instance.Get<UIHPBar>()!.Alpha);
        Assert.DoesNotContain(world.Lines, static line => line.StartsWith("Error", StringComparison.Ordinal));
    }

    /// <summary>Each command of a stage's script, told with nothing but its usual values, and the fight goes on to its end.</summary>
    [Fact]
    public void Every_command_of_a_script_is_shown_and_lets_the_battle_go_on()
    {
        Begin("Street_1", ["Oriel", "Ren", "Mirae", "Kaya"], isAuto: true);
        var battle = Scene.Battle!;
        // Found by reflection, so a new command is tested without being listed here. It needs a
        // constructor without parameters, or CreateInstance throws.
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
            Assert.True(command.VisualizeDelegate != null, $"{command.GetType().Name} has nobody who shows it");
            command.VisualizeDelegate!(battle);
            // Twelve frames give each visual time to fail on its own. The log is checked after
            // every command, so the first error is reported under the name of the command that
            // caused it.
            world.Frames(12);
            Assert.True(!world.Lines.Any(static line => line.StartsWith("Error", StringComparison.Ordinal)),
                $"{command.GetType().Name}\n{string.Join("\n", world.Lines.TakeLast(12))}");
        }

        // During a cut-in it couldn't be read.
        UIManager.Instance.HideUIs(UIManager.Instance.GameCamera);
        // The story is asked for while the screens are hidden. For 60 frames it must neither open
        // nor stop time; once they are back it must stand with time at 0.
        var story = commands.OfType<GroundCommandPlayScenario>().Single();
        story.ScenarioGroupIds = [FestivalStory];
        story.VisualizeDelegate!(battle);
        world.Frames(60);
        Assert.True(!UIManager.Instance.IsOpened<UIScenarioNew>() && Time.Scale > 0);
        UIManager.Instance.ShowUIs(UIManager.Instance.GameCamera);
        Await(static () => UIManager.Instance.Get<UIScenarioNew>() is { IsStanding: true } && Time.Scale == 0);
        // Time stands still while the story is open, so it has to be touched through or the battle
        // would never finish.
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
        // heard holds the commands already subscribed to, shown the visual types that were really
        // called.
        var (battle, heard, shown) = (Scene.Battle!, new HashSet<GroundCommand>(), new HashSet<Type>());
        // Set by hand because Load, unlike Begin, returns no recorder.
        var recorder = Scene.LogicComponent.Recorder = new BattleRecorder(battle, Scene.LogicComponent.Input!, 0);
        var visuals = typeof(GroundCommandVisual).Assembly.GetTypes()
            .Where(static type => !type.IsAbstract && type.IsSubclassOf(typeof(GroundCommandVisual))).ToList();
        Await(() =>
        {
            // Repeated on every poll because a command may get its delegate late. The null test
            // must come before heard.Add: a command noted too early would be skipped forever. Add
            // returns false for known ones, so each is subscribed once. The visual is found by
            // name, the command's type name plus "Visual".
            foreach (var command in battle.Ground.Stage.AllCommands()
                .Where(command => command.VisualizeDelegate != null && heard.Add(command)))
                command.VisualizeDelegate += _ => shown.Add(visuals.First(visual => visual.Name == command.GetType().Name + "Visual"));
            if (UIManager.Instance.Get<UIScenarioNew>() is { IsStanding: true } story)
                story.OnTouch();
            return battle.GameState == BattleLogicState.Finished;
        }, 300);
        // Keeps only visuals that declare Visualize themselves; one that inherits it has nothing
        // of its own to show. The lower bound below stops an empty list from passing.
        var seen = visuals.Where(static visual => visual.GetMethod(nameof(GroundCommandVisual.Visualize))!.DeclaringType == visual)
            .ToList();
        Assert.True(seen.Count > 20);
        Assert.Empty(seen.Except(shown).Select(static visual => visual.Name));
        Assert.True(battle.BattleSummary.IsPlayerWin);
        // The screen was hidden in the middle, and has counted on.
        Assert.Equal($"{battle.RemainEnemyCount}", UIManager.Instance.Get<UIBattle>()!.Wave!.countLabel.Text);
        Await(static () => UIManager.Instance.IsOpened<UIVictory>());
        Assert.DoesNotContain(world.Lines, static line => line.StartsWith("Error", StringComparison.Ordinal));
        Assert.Null(BattleReplay.Run(BattleRecording.FromJson(recorder.Recording.ToJson()), 0));
    }

    /// <summary>
    /// Brings the boss down to the point where its second scene starts, and checks that the logic
    /// doesn't advance by a single frame during it.
    /// </summary>
    [Fact]
    public void A_raids_boss_rises_again_in_a_scene_while_the_battle_stands_still()
    {
        Load("Raid_King_1_15", SampleBattle.RecommendedTeam, isAuto: true, type: BattleTypes.SingleRaid);
        Await(static () => Boss != null && !UIManager.Instance.IsOpened<UITimelinePlayer>());
        var boss = Boss!;
        // Adds the difference so that exactly 30,000 remain: from 100,000 it would add -70,000.
        boss.AddHitPoint(30000 - boss.HitPoint);
        Await(static () => UIManager.Instance.IsOpened<UITimelinePlayer>());
        // Taken while the scene runs. Afterwards the frame must be unchanged and one director
        // fewer must exist, which shows that the scene was cleaned up.
        var (frame, before) = (Scene.LogicFrame, Scenes.FindAll<TimelineDirector>().Count);
        Await(static () => !UIManager.Instance.IsOpened<UITimelinePlayer>());
        Assert.Equal(frame, Scene.LogicFrame);
        Assert.Equal(before - 1, Scenes.FindAll<TimelineDirector>().Count);
        Await(() => Scene.LogicFrame > frame && Scene.ActorComponent.FindActor(boss.EntityId) is { IsVisible: true });
    }

    /// <summary>
    /// Null until the boss has appeared and again when it is dead, so the test keeps the first one
    /// it finds in a local.
    /// </summary>
    private static Battles.Character? Boss =>
        Scene.Battle!.EnemyGroup.AliveCharacters.FirstOrDefault(static enemy => enemy.TacticEntityType == TacticEntityType.Boss);

    [Fact]
    public void Leaving_while_a_banner_hides_the_fight_pauses_after_it()
    {
        Load("Park_Festival", SampleBattle.RecommendedTeam, isAuto: true);
        // Touches stories away until the transition layer refuses input, which is the moment when
        // a banner covers the fight.
        Await(static () =>
        {
            if (UIManager.Instance.Get<UIScenarioNew>() is { IsStanding: true } story)
                story.OnTouch();
            return !UIManager.CanInputLayer[InputLayer.Transition];
        }, 300);
        // Losing focus asks for a pause. It may open only after the banner, and the fight must run
        // on once it is closed.
        GameLoop.Focus(false);
        Await(static () => UIManager.Instance.IsOpened<UIPause>() && UIManager.CanInputLayer.CanInput);
        GameLoop.Focus(true);
        var frame = Scene.LogicFrame;
        UIManager.Instance.Get<UIPause>()!.OnBack();
        Await(() => Scene.LogicFrame > frame + 30);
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
        // Replaced before Load, so that the battle's own loading already misses the file. The
        // fight must still be won, with exactly one complaint in the log.
        AssetLoader.Source = new Lacking(AssetLoader.Source, lost);
        Load("Street_1", ["Oriel", "Ren", "Mirae", "Kaya", "Juno"], isAuto: true);
        Await(static () => UIManager.Instance.IsOpened<UIVictory>(), 300);
        // Voices are downloaded.
        Assert.Single(world.Lines, static line => !line.StartsWith("Message", StringComparison.Ordinal)
            && !line.Contains("/VOC_", StringComparison.Ordinal));
    }

    /// <summary>
    /// Hides one address from Find and passes everything else on to the wrapped source. The address
    /// must match exactly, case included. WithLabel may still list the entry.
    /// </summary>
    private sealed class Lacking(AssetSource source, string lost) : AssetSource
    {
        public override AssetEntry? Find(string address) => address == lost ? null : source.Find(address);

        public override IEnumerable<AssetEntry> WithLabel(string label) => source.WithLabel(label);

        public override byte[] Read(AssetEntry entry) => source.Read(entry);
    }
}
