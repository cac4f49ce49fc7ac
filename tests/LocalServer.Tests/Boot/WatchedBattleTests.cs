using System.Numerics;
using Zorv.ContentBuilder;
using Zorv.Engine.Testing;
using World = Zorv.Engine.Testing.World;

namespace Zorv.LocalServer.Tests;

/// <summary>A battle on screen, without a window and without a server: what a player sees and does in it.</summary>
[Collection(World.Collection)]
public sealed class WatchedBattleTests : IDisposable
{
    private readonly World world = new();
    private readonly Commander player;

    public WatchedBattleTests()
    {
        player = new Commander(world);
        Screen.Resize(1280, 720);
        Folders.BuiltIn = SampleWorld.Built.BuiltIn;
        AssetLoader.Source = new BuiltContent();
        // A game that another test has begun reads downloaded skills.
        SkillDataFile.AreUnpacked = false;
        NewSkillDataRepository.Instance.Clear();
        SampleBattle.LoadTables();
        Entry.Register();
        UIManager.CanInputLayer.ForceTouchOn();
    }

    public void Dispose() => world.Dispose();

    private static ZorvBattleTask Task => TaskManager.Instance.GetTask<ZorvBattleTask>()!;

    private static BattleSceneHandler Scene => Task.Handler!;

    private void Await(Func<bool> condition, float seconds = 60) =>
        Assert.True(world.Until(condition, seconds), $"{(Task.Battle is { } battle ? $"frame {battle.CurrentFrame}, {Scene.BattleState}" : "no battle")}\n{string.Join("\n", world.Lines.TakeLast(12))}");

    /// <summary>Answers with the recording, which begins before the first frame.</summary>
    private BattleRecorder Begin(string stage, string[] team, int level = 0, bool isAuto = false)
    {
        Load(stage, team, level, isAuto);
        var recorder = Scene.LogicComponent.Recorder = new BattleRecorder(Scene.Battle!, Scene.LogicComponent.Input!, 0);
        Await(static () => Scene.BattleState == BattleSceneState.InBattle);
        return recorder;
    }

    private void Load(string stage, string[] team, int level = 0, bool isAuto = false)
    {
        Scenes.Load("Battle", () =>
        {
            ScreenShots.Begin();
            DeviceSaveDataRepository.Instance.Initialize();
            ClientSaveDataRepository.Instance.Initialize();
            TaskManager.Instance.Initialize();
            var setting = SampleBattle.Create(stage, 3, team, level)!;
            ClientSaveDataRepository.Instance.Get<AutoSkillUse>().SetAutoUseSkill(setting.BattleType, isAuto);
            Task.StartGame(setting);
        }, SceneMode.Single);
        Await(static () => TaskManager.IsAlive && Task?.Battle != null);
    }

    [Fact]
    public void The_scene_before_the_fight_shows_the_players_own_six_and_gives_them_back()
    {
        string[] team = ["Pell", "Juno", "Tomo", "Isolde", "Oriel", "Kaya"];
        Load("Street_1", team);
        Await(static () => Scenes.FindAll<TimelineActor>().Any(static actor => actor.EntityVisual != null));
        var places = Scenes.FindAll<TimelineActor>();
        Assert.Equal(team.Order(), places.Select(static place => place.EntityVisual!.Name.Split('_')[0]).Order());
        Assert.All(places, static place => Assert.Contains(place.GetComponentsInChildren<MeshRenderer>(), static body => body.Enabled));

        Await(static () => UIManager.Instance.CurrentCamera != UIManager.Instance.GameCamera);
        UIManager.Instance.Get<UITimelinePlayer>()!.OnClickSkipOk();
        Await(static () => Scene.BattleState == BattleSceneState.InBattle);
        Assert.Same(UIManager.Instance.GameCamera, UIManager.Instance.CurrentCamera);
        Assert.Empty(Scenes.FindAll<TimelineActor>());
        Assert.Equal(4, Scene.ActorComponent.Actors.Count(static actor => actor.IsVisible && actor.Transform.Parent == null && actor.Character!.GroupTag == Scene.Battle!.PlayerGroup.GroupTag));
        Assert.DoesNotContain(Scene.ActorComponent.Supporters, static supporter => supporter.IsVisible);
    }

    [Fact]
    public void A_skill_meets_whom_its_guide_marks_and_the_watched_battle_replays_without_a_difference()
    {
        var recorder = Begin("Street_1", ["Oriel", "Ren", "Mirae", "Kaya"]);
        var (speed, used, played) = (Time.Scale, 0, 0);
        Scene.Battle!.PlayerSkillCardUsed += (_, _) => used++;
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
            // Over the cards an aim ends, and the card stays.
            player.Release(isKept ? InterfaceRoot.WorldToScreen(card.Transform.Position) : place);
            Assert.False(Scene.IsBulletTime);
            Assert.DoesNotContain(Scene.ActorComponent.Actors, static actor => actor.SkillHighlighted);
            if (isKept)
            {
                Assert.Equal((0, speed, SkillCardState.CoolTimeComplete), (used, Time.Scale, skill.State));
                continue;
            }
            played++;
            Await(() => used == played);
            // The skill's owner fills the screen for a moment, while the battle stands still.
            Await(static () => SkillTimelinePlayer.IsPlayingAny);
            Await(static () => Time.Scale == 0);
            var frame = Scene.LogicFrame;
            Await(static () => !SkillTimelinePlayer.IsPlayingAny);
            Assert.InRange(Scene.LogicFrame, frame, frame + 1);
            Await(() => Time.Scale == speed);
        }
        Scene.LogicComponent.Enter(static input => input.SetAutoUse(true));
        Await(static () => Scene.Battle!.GameState == BattleLogicState.Finished, 300);
        Assert.True(recorder.Recording.Frames.Count > 100);
        Assert.Null(BattleReplay.Run(BattleRecording.FromJson(recorder.Recording.ToJson()), 0));
        Assert.DoesNotContain(world.Lines, static line => line.StartsWith("Error", StringComparison.Ordinal));
    }

    [Fact]
    public void Whoever_falls_is_lifted_away_and_whoever_is_revived_fights_on()
    {
        Begin("Harbour_3", ["Ren", "Kaya", "Tomo", "Mirae"], level: 1);
        Await(static () => Scene.ActorComponent.Actors.Any(static actor => actor.RopeVisual is { IsAttatched: true }), 200);
        var first = Scene.ActorComponent.Actors.First(static actor => actor.RopeVisual is { IsAttatched: true });
        var height = first.Transform.Position.Y;
        Await(() => first.Transform.Position.Y > height + 1);
        first.Character!.Revive();
        Assert.True(first.RopeVisual == null && first.Transform.Parent is null && first.IsVisible);
        Assert.InRange(first.Transform.Position.Y, -0.1f, 0.5f);

        Scene.LogicComponent.Enter(static input => input.GiveUp());
        Await(static () => Scene.ActorComponent.Actors.All(static actor => actor.Character is not { TacticEntityType: TacticEntityType.Student } || !actor.IsVisible && actor.RopeVisual == null), 60);
    }
}
