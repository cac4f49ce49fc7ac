/*
 * Plays battles through touches on cards, buttons and the field, and checks both the screen and
 * the battle's logic underneath. A test begins a battle, waits until a card or window is ready,
 * acts through the player's hand and then waits for the effect. Logic frames and screen time are
 * separate: aiming slows time and skill scenes stop it, so tests compare Scene.LogicFrame and
 * Time.Scale. Some battles are also recorded and replayed, which shows that what happened on the
 * screen did not alter their outcome.
 */
using System.Numerics;
using Zorv.Engine.Testing;
using World = Zorv.Engine.Testing.World;

namespace Zorv.LocalServer.Tests;

/// <summary>What the player's hand does in a battle: cards are aimed and used, vehicles and helpers called, and it pauses.</summary>
[Collection(World.Collection)]
public sealed class CommandedBattleTests : WatchedBattle
{
    private const long Kaya = 10003, Mirae = 10004;

    [Fact]
    public void A_skill_meets_whom_its_guide_marks_and_the_watched_battle_replays_without_a_difference()
    {
        string[] team = ["Oriel", "Ren", "Mirae", "Kaya"];
        var recorder = Begin("Street_1", team, prepare: static battle => AddCutScene(battle));
        // The wait for the cut-scene to open comes first; otherwise the wait for it to be closed
        // could succeed before it had begun.
        Await(static () => UIManager.Instance.IsOpened<UITimelinePlayer>());
        Await(static () => !UIManager.Instance.IsOpened<UITimelinePlayer>() && UIManager.CanInputLayer.CanInput);
        // The speed is read only after the cut-scene, as the normal value to which later aims and
        // skill scenes must return.
        var (speed, used, played) = (Time.Scale, 0, 0);
        Scene.Battle!.PlayerSkillCardUsed += (_, _) => used++;
        // The first round gives its aim up over the card, the other two use the skill, so used
        // ends at 2.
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
            Assert.Equal(0, BytesOfAStillPicture());
            // Over the cards an aim ends, and the card stays.
            player.Release(isKept ? InterfaceRoot.WorldToScreen(card.Transform.Position) : place);
            Assert.False(Scene.IsBulletTime);
            Assert.DoesNotContain(Scene.ActorComponent.Actors, static actor => actor.SkillHighlighted);
            if (isKept)
            {
                // A kept card costs nothing: no use was counted, time runs at its old speed and
                // the skill is still ready.
                Assert.Equal((0, speed, SkillCardState.CoolTimeComplete), (used, Time.Scale, skill.State));
                continue;
            }
            // The expected count goes up first, then the wait lets the battle's event catch up
            // with it.
            played++;
            Await(() => used == played);
            // The skill's owner fills the screen for a moment, while the battle stands still.
            Await(static () => SkillTimelinePlayer.IsPlayingAny);
            Await(static () => Time.Scale == 0);
            var frame = Scene.LogicFrame;
            Await(static () => !SkillTimelinePlayer.IsPlayingAny);
            // The battle may move on by one logic frame at most between the standstill and the
            // return of speed, so the scene costs no fighting time.
            Await(() => Time.Scale == speed);
            // Nothing lies over the fight any more when it goes on: one sees her hit.
            Assert.InRange(Scene.LogicFrame, frame, frame + 1);
            Assert.DoesNotContain(Scenes.FindAll<ExSkillTransitionPlayer>(), static curtain => curtain.SceneObject.ActiveInHierarchy);
        }
        Await(static () => UIManager.Instance.Get<UIBattle>()!.Pause());
        Await(static () => UIManager.Instance.IsOpened<UIPause>() && UIManager.CanInputLayer.CanInput);
        UIManager.Instance.Get<UIPause>()!.OnBack();
        TimeScaleService.Set(speed * 2);
        // From here the battle uses its skills by itself, which brings it to an end without
        // further touches.
        Scene.LogicComponent.Enter(static input => input.SetAutoUse(true));
        Await(static () => Scene.Battle!.GameState == BattleLogicState.Finished, 300);
        // Going through JSON first means that the replay works from what a stored recording holds,
        // not from the live object.
        var recording = BattleRecording.FromJson(recorder.Recording.ToJson());
        Assert.True(recording.Frames.Count > 100);
        // Null stands for a replay without a difference. The cut-scene has to be inserted again,
        // since it was added to the battle by hand and the replayed one needs the same commands.
        Assert.Null(BattleReplay.Run(recording, 0, static battle => AddCutScene(battle)));
        Assert.DoesNotContain(world.Lines, static line => line.StartsWith("Error", StringComparison.Ordinal));
        AssertSameOnScreen(recording, team);
    }

    /// <summary>
    /// Puts a skippable cut-scene before the other commands of the stage's first event. The battle,
    /// its replay and its second showing all call this, so that their command lists agree.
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
        // Frames in which the logic advanced are left out. The difference is worked out before Add
        // can enlarge the list, and the next round reads the counter afresh, so the list's own
        // memory is not counted.
        var made = new List<long>();
        for (var i = 0; i < 60; i++)
        {
            var (frame, before) = (Scene.LogicFrame, GC.GetAllocatedBytesForCurrentThread());
            GameLoop.Frame(1 / 60f);
            if (Scene.LogicFrame == frame)
                made.Add(GC.GetAllocatedBytesForCurrentThread() - before);
        }
        // The median lets a few frames allocate without failing the test: of 41 samples it takes
        // index 20, so 21 zeros are enough for a result of 0.
        return made.Order().ElementAt(made.Count / 2);
    }

    /// <summary>The recorded hand plays on, and a scene shows it: what it shows must change nothing.</summary>
    private void AssertSameOnScreen(BattleRecording recording, string[] team)
    {
        Load("Street_1", team);
        var (battle, input, next) = (Scene.Battle!, Scene.LogicComponent.Input!, 0);
        var cutScene = AddCutScene(battle);
        // A second recorder listens to this showing, to be compared frame by frame with the first
        // recording.
        var again = Scene.LogicComponent.Recorder = new BattleRecorder(battle, input, 0);
        Await(() =>
        {
            // The recording tells when the cut-scene was over.
            if (cutScene.VisualizeDelegate != null)
                cutScene.VisualizeDelegate = static _ => { };
            // Entries are applied in order as soon as the battle reaches their frame, and next
            // survives between polls so that none is applied twice. With entries for frames 5, 12
            // and 12, the poll at frame 12 applies both of the last two.
            while (battle.GameState == BattleLogicState.InProgress && next < recording.Entries.Count
                && recording.Entries[next].Frame <= battle.CurrentFrame)
                input.Apply(recording.Entries[next++]);
            return battle.GameState == BattleLogicState.Finished;
        }, 300);
        // The lengths are compared first because Zip stops at the shorter list and would hide
        // missing frames at the end.
        Assert.Equal(recording.Frames.Count, again.Recording.Frames.Count);
        var differing = recording.Frames.Zip(again.Recording.Frames).FirstOrDefault(static pair => pair.First != pair.Second);
        Assert.True(differing == default, $"frame {differing.First.Frame} differs");
    }

    /// <summary>
    /// The vehicle joins as a fifth name beside the same four students; each row tells who must
    /// ride in it and how high its body stands, to within 0.1.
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
        Await(() => rider.Transform.Parent == vehicle.CharacterSeat && rider.SceneObject.ActiveInHierarchy);
        // Having a target is not enough: the turret must also have turned to within 12 degrees of
        // it.
        Await(() => unit is { HasTarget: true, MainTarget: not null } && AngleTo(unit.MainTarget) < 12);
        Assert.Equal(height, vehicle.BodyBone!.Transform.Position.Y, 0.1f);
        // The unit drops boxes, which somebody takes or time does.
        Await(static () => Scenes.FindAll<BattleItemVisual>().Count > 0);

        // Ends the vehicle's stay now instead of waiting for its time to run out.
        unit.SummonDurationRemained = 0;
        Await(() => !vehicle.SceneObject.ActiveInHierarchy && rider.Transform.Parent is null);
        Await(static () => Scenes.FindAll<BattleItemVisual>().Count == 0);
        Assert.True(rider.IsVisible && rider.SceneObject.ActiveInHierarchy);
        // The rider's figure may need some frames to come to where the battle places her, so this
        // waits for the distance to shrink.
        Await(() => Vector3.Distance(rider.Transform.Position, rider.Character!.PositionVisual) < 0.5f);
        Assert.DoesNotContain(world.Lines, static line => line.StartsWith("Error", StringComparison.Ordinal));

        float AngleTo(BattleEntity target)
        {
            // The battle's plane is X and Y, the scene's ground X and Z, so Y is set against Z. A
            // target 3 to the right and 3 ahead lies at 45 degrees; a turret facing straight ahead
            // is at 0 and so still 45 off.
            var (way, aim) = (target.Position2D - unit.Position2D, vehicle.TurretHorizontal!.Transform.Forward);
            return MathF.Abs(Angles.Between(MathF.Atan2(way.X, way.Y) * 180 / MathF.PI, MathF.Atan2(aim.X, aim.Z) * 180 / MathF.PI));
        }
    }

    /// <summary>
    /// Answers null while the card is hidden, still moving or not in the hand, so callers can poll
    /// it until it can be touched.
    /// </summary>
    private static UISkillCard? Find(string skill) =>
        UIManager.Instance.Get<UIBattle>()!.SkillCards.FirstOrDefault(shown => shown.Enable.ActiveInHierarchy && !shown.isTweenPlaying
            && shown.SkillCard?.ActionName == skill);

    [Fact]
    public void A_helper_stands_nowhere_and_fills_the_screen_for_her_skill()
    {
        Begin("Street_1", ["Ren", "Mirae", "Pell"]);
        var helper = Scene.ActorComponent.Supporters.Single();
        // Use needs a target to tap, so the wait covers both the card and somebody within its
        // reach.
        Await(static () => Find("Pell_Ex") is UISkillCard card && Commander.TargetOf(card.SkillCard!) != null);
        player.Use(Find("Pell_Ex")!);
        // The helper is seen only while her scene plays and time stands still; the next wait
        // demands the reverse of all three.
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
        player.Drag(shot, button);
        player.Release(button);
        // Lifting the finger over the pause button neither uses the skill nor ends the aim.
        Assert.True(Scene.IsBulletTime);
        // Where skills are allowed only here and there, circles show it for as long.
        var area = new TemporaryCanUseSkillArea { Radius = 300 };
        Scene.Battle!.PlayerGroup.AddTemporaryCanUseSkillAreas(area);
        world.Frames(1);
        // The battle's radius of 300 is drawn as 3 in the scene.
        Assert.Equal(3, Assert.Single(Scenes.FindAll<CircleLineRenderer>()).Radius);
        Scene.Battle.PlayerGroup.RemoveTemporaryCanUseSkillAreas(area);
        world.Frames(2);
        Assert.Empty(Scenes.FindAll<CircleLineRenderer>());
        // This touch finds nobody in reach: the aim ends, the card stays ready and a toast
        // appears.
        world.Tap(new Vector2(500, 400));
        Assert.Equal((false, SkillCardState.CoolTimeComplete), (Scene.IsBulletTime, shot.SkillCard!.State));
        Await(static () => Scenes.FindAll<UIToastSlot>().Any(static slot => slot.hideRoot.ActiveInHierarchy));

        Await(static () => Find("Wen_Ex") is UISkillCard card && Commander.TargetOf(card.SkillCard!) != null);
        player.Use(Find("Wen_Ex")!);
        Await(static () => Storms().Any());
        // The effect has to end by itself within the limit, not merely when the battle does.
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
        Action[] ways =
        [
            static () => Input.ReportKey(Key.Back),
            static () => UIManager.Instance.Get<UIBattle>()!.Tap("PauseButton"),
            // Another window lies over the game.
            static () => GameLoop.Focus(false),
        ];
        for (var i = 0; i < ways.Length; i++)
        {
            // At least 90 logic frames of fighting lie between one round and the next.
            var next = Scene.LogicFrame + 90;
            // Not while a great skill begins.
            Await(() => Scene.LogicFrame > next && UIManager.CanInputLayer.CanInput && UIManager.Instance.Get<UIBattle>()!.CheckCanPause());
            // Read anew in each round, because the speed button at the end of the round before has
            // changed it.
            var speed = Time.Scale;
            ways[i]();
            Await(static () => UIManager.Instance.IsOpened<UIPause>() && UIManager.CanInputLayer.CanInput);
            // The logic frame and the actors' places are taken once the pause window accepts
            // input; 90 screen frames later both must be exactly the same.
            var (frame, places) = (Scene.LogicFrame, Places());
            world.Frames(90);
            Assert.Equal(frame, Scene.LogicFrame);
            Assert.Equal(places, Places());
            // Only the third way takes the focus away, but giving it back in each round lets all
            // three share the same ending.
            GameLoop.Focus(true);
            UIManager.Instance.Get<UIPause>()!.OnBack();
            Await(() => !UIManager.Instance.IsOpened<UIPause>() && Time.Scale == speed);
            // And at another speed from here on.
            UIManager.Instance.Get<UIBattle>()!.SpeedButtonList.First(static button => button.SceneObject.ActiveInHierarchy).Tap();
            Await(() => Time.Scale != speed);
        }
        Await(static () => Scene.Battle!.GameState == BattleLogicState.Finished, 300);
        // Neither the pauses nor the changes of speed may leave a trace that makes the replay
        // differ.
        Assert.Null(BattleReplay.Run(BattleRecording.FromJson(recorder.Recording.ToJson()), 0));

        static Vector3[] Places() => [.. Scene.ActorComponent.Actors.Select(static actor => actor.Transform.Position)];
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
        // The aim is given up while the finger is still down, so the later release belongs to no
        // aim.
        Input.ReportKey(Key.Back);
        Await(() => !Scene.IsBulletTime && !card.Selected && !card.isTweenPlaying);
        player.Release(place);
        world.Frames(30);
        Assert.False(Scene.IsBulletTime);
        // With no card selected, a touch on the enemy must not use the skill either; after that
        // the card still has to work as usual.
        world.Tap(place);
        Assert.Equal(SkillCardState.CoolTimeComplete, card.SkillCard!.State);
        player.Use(card);
        Await(static () => SkillTimelinePlayer.IsPlayingAny);
    }

    /// <summary>A new player may well choose another card than the one that the arrow points at.</summary>
    [Fact]
    public void A_lesson_goes_on_after_any_card()
    {
        Begin("Prologue_2", ["Kaya", "Saffi", "Wen", "Juno"], prepare: _ =>
        {
            // The lesson belongs to a story.
            ZorvAccount.Instance.AccountInfo.TutorialCompletionIds.Remove(2);
            UIManager.Instance.OpenAsync<UIScenarioNew>();
            Await(static () => TaskManager.Instance.GetTask<TutorialTask>()!.TutorialStartID == 2);
            UIManager.Instance.Close<UIScenarioNew>();
        });
        var screen = UIManager.Instance.Get<UIBattle>()!;
        var used = 0;
        Scene.Battle!.PlayerSkillCardUsed += (_, _) => used++;
        Await(() =>
        {
            // Each poll clicks away a dialog if one is shown, until the pointer at a skill card
            // appears.
            screen.GetComponentInChildren<UITutorialCharacterDialog>()?.OnClick();
            return screen.GetComponentInChildren<UITutorialBattleSkillCard>() != null;
        }, 120);
        var pointed = screen.GetComponentInChildren<UITutorialBattleSkillCard>()!.Transform.Position;
        // The pointer names no card, so the one nearest to it on the screen is taken as the card
        // asked for.
        var asked = screen.SkillCards.MinBy(card => Vector3.Distance(card.Transform.Position, pointed))!;
        Assert.True(asked.SkillCard!.CandidateRule.TargetSide.HasFlag(TargetSideId.Enemy));
        var other = screen.SkillCards.First(card => card != asked && card.CanUse);
        player.Use(other);
        // One use counted and time running again mean that the lesson no longer holds the battle.
        Await(() => used == 1 && Time.Scale > 0, 10);
        Assert.False(TaskManager.Instance.GetTask<TutorialTask>()!.IsTutorialBattleSkillStateCheck());
    }

    [Fact]
    public void A_battle_that_is_won_as_a_skill_begins_shows_its_result_after_the_skills_scene()
    {
        Begin("Street_1", ["Ren", "Mirae"]);
        Await(static () => Commander.Ready is UISkillCard card && Commander.TargetOf(card.SkillCard!) != null);
        player.Use(Commander.Ready!);
        Await(static () => SkillTimelinePlayer.IsPlayingAny);
        // Sets the victory while the skill's scene is still playing, without waiting for a real
        // last hit.
        Scene.BattleState = BattleSceneState.ShowResult;
        // The wait ends with whichever comes first, so the next check fails if the result opened
        // over the scene.
        Await(static () => !SkillTimelinePlayer.IsPlayingAny || UIManager.Instance.IsOpened<UIBattleResult>());
        Assert.False(UIManager.Instance.IsOpened<UIBattleResult>());
        Await(static () => UIManager.Instance.IsOpened<UIBattleResult>());
    }

    [Fact]
    public void A_card_that_is_touched_after_the_last_shot_aims_no_more()
    {
        Begin("Street_1", ["Ren", "Mirae"]);
        Await(static () => Commander.Ready != null);
        // The skill is kept from before the victory, as no card need be ready afterwards.
        var skill = Commander.Ready!.SkillCard!;
        Task.ForceClearBattle();
        Await(static () => Scene.BattleState == BattleSceneState.ShowResult);
        // Calls the aim directly, as a press on the card would, and the ended battle must not stay
        // in slow time.
        Scene.StartBulletTime(skill, isPressed: true);
        world.Frames(2);
        Assert.False(Scene.IsBulletTime);
    }
}
