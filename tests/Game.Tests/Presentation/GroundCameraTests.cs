/*
 * Drives the camera that follows a ground battle and checks where it stands, what it shows and how
 * other things react to it. Begin gives it a rail and starts it, Follow turns the fighters of a
 * battle into visuals it can track, and World.Frames lets it move. The camera belongs to the
 * shared Manager, so its state has to be cleared between battles. Further tests cover shakes,
 * constraint areas and a head that turns to the viewer.
 */
using System.Numerics;
using Zorv.ContentBuilder;
using static Zorv.Battles.GroundCommandLocateCamera;
using Character = Zorv.Battles.Character;
using World = Zorv.Engine.Testing.World;

namespace Zorv.Game.Tests.Presentation;

[Collection(World.Collection)]
public sealed class GroundCameraTests : ScreenTest
{
    private static readonly Vector3 Forward = Vector3.Transform(Vector3.UnitZ, Angles.FromEuler(new Vector3(30, -48, 0)));

    private readonly Camera camera;
    private readonly GroundCamera ground;

    public GroundCameraTests()
    {
        SampleBattle.LoadTables();
        camera = Manager.GameCamera;
        ground = camera.GetComponent<GroundCamera>()!;
        // The battle of another test may have got to a later section than this one will.
        ground.OnBattleFinished();
    }

    private static RailPointInfo Point(float z, float min = 38, float max = 46) =>
        new()
        {
            Position = new Vec3(0, 0, z),
            MinCameraDistance = min,
            MaxCameraDistance = max,
            CameraForward = new Vec3(Forward.X, Forward.Y, Forward.Z)
        };

    private void Begin(int section, params RailPointInfo[] rail)
    {
        ground.SetRailPoints(rail, section);
        // The first argument picks the row of camera data: 1 is found, while 999 in a later test
        // logs a missing row.
        ground.Initialize(1, 3, 1, 1);
    }

    private Dictionary<Character, CharacterVisual> Follow(Battle battle, Dictionary<Character, CharacterVisual> shown)
    {
        foreach (var group in new[] { battle.PlayerGroup, battle.EnemyGroup })
            foreach (var character in group.ActiveCharacters)
            {
                // A character gets its visual and is registered once; later calls move it and hide
                // it when dead. The dictionary also keeps those who have left ActiveCharacters.
                if (!shown.TryGetValue(character, out var visual))
                {
                    shown[character] = visual = new SceneObject(character.Name).AddComponent<CharacterVisual>();
                    visual.Character = character;
                    visual.Transform.Position = character.PositionVisual;
                    ground.RegisterCharacter(visual);
                }
                visual.Transform.Position = character.PositionVisual;
                visual.SceneObject.SetActive(character.Alive);
            }
        return shown;
    }

    [Fact]
    public void A_battle_stays_in_the_picture_and_the_next_one_begins_at_its_own_rail()
    {
        var run = new HeadlessBattle(SampleBattle.Create("Street_1", 1)!);
        run.Start();
        run.Input.SetAutoUse(true);
        // Y in the plane of the battle is Z in the world, so the rail runs through the centres of
        // the formations.
        Begin(-1, [.. run.Battle.Ground.Stage.Formations!.Select(formation => Point(formation.Center.Y))]);
        var start = ground.Target.Transform.Position;
        var shown = new Dictionary<Character, CharacterVisual>();
        var (looks, misses, farthest) = (0, new List<string>(), 0f);
        while (run.Battle.GameState != BattleLogicState.Finished)
        {
            run.Step();
            Follow(run.Battle, shown);
            // A frame as long as one battle step keeps the camera's clock level with the battle's.
            World.Frames(1, 1f / LogicGameTime.LogicFramePerSecond);
            farthest = Math.Max(farthest, Vector3.Distance(camera.Transform.Position, ground.Target.Transform.Position));
            foreach (var (who, visual) in shown)
            {
                // Player characters count while they live, enemies once they are within 8 of a
                // living one. Enemies still waiting farther along may be out of the picture.
                var isFighting = who.Alive
                    && (who.GroupTag == GroupTag.Group01 || shown.Any(other => other.Key is { Alive: true, GroupTag: GroupTag.Group01 }
                    && Vector3.Distance(other.Value.Transform.Position, visual.Transform.Position) < 8));
                if (!isFighting)
                    continue;
                looks++;
                var at = camera.WorldToViewport(visual.Transform.Position);
                // Viewport coordinates run from 0 to 1 across the picture, so anything else is
                // outside it.
                if (!(at.X is > 0 and < 1 && at.Y is > 0 and < 1))
                    misses.Add($"{run.Battle.CurrentFrame} {who.Name} {at.X:0.00},{at.Y:0.00}");
            }
        }
        // Integer division: 1000 looks allow 19 misses, and fewer than 50 looks fail even without
        // a miss, so a battle that shows nobody can't pass.
        Assert.True(misses.Count < looks / 50, $"{misses.Count} of {looks}: {string.Join("; ", misses.Take(10))}");
        // The rail points set the nearest distance to 38, so passing 39 takes a real pull back.
        Assert.True(farthest > 39, $"{farthest}: the camera hasn't pulled back for anybody");
        Assert.True(Vector3.Distance(start, ground.Target.Transform.Position) > 15, "the camera hasn't followed");

        ground.OnBattleFinished();
        var end = camera.Transform.Position;
        World.Frames(30);
        Assert.Equal(end, camera.Transform.Position);

        // A battle begun at section 3 is finished before one begins at the lower section 1. The
        // target must then stand on the new rail at -8 and not hold on to the later section.
        Begin(3, Point(40));
        ground.OnBattleFinished();
        Begin(1, Point(-8));
        Assert.Equal(-8, ground.Target.Transform.Position.Z, 1e-3f);
    }

    [Fact]
    public void A_camera_without_a_rail_or_a_row_stays_finite()
    {
        Begin(-1);
        World.Frames(3);
        Assert.True(float.IsFinite(camera.Transform.Position.Length()));
        // Two points on one spot make a rail of no length, where dividing by the length would give
        // a position that isn't finite.
        ground.SetRailPoints([Point(0), Point(0)], -1);
        ground.Initialize(999, 3, 1, 1);
        World.Frames(3);
        Assert.True(float.IsFinite(camera.Transform.Position.Length()));
        Assert.Contains(World.Lines, line => line.Contains("Camera data not found"));
    }

    [Fact]
    public void Shakes_take_the_strongest_of_each_axis_and_end_with_the_battle()
    {
        Begin(-1, Point(0));
        World.Frames(1);
        var rest = camera.Transform.Position;
        var shakers = new SceneObject("shakes");
        shakers.AddComponent<CameraShaker>().Initialize(0.1f, 5, new Vector3(0.2f, 0, 0), default, Curve.Constant(1), false);
        shakers.AddComponent<CameraShaker>().Initialize(0.1f, 5, new Vector3(0.1f, 0.3f, 0), default, Curve.Constant(1), false);
        // Five frames at 60 a second are 0.083 s, so the shakes, set to 0.1, haven't begun yet.
        World.Frames(5);
        Assert.Equal(rest, camera.Transform.Position);
        var most = Vector3.Zero;
        for (var i = 0; i < 200; i++)
        {
            World.Frames(1);
            most = Vector3.Max(most, Vector3.Abs(camera.Transform.Position - rest));
        }
        // On X the shakes have 0.2 and 0.1: the stronger alone stays within 0.2, while their sum
        // could reach 0.3. The lower bounds show that the camera really swings.
        Assert.InRange(most.X, 0.12f, 0.2001f);
        Assert.InRange(most.Y, 0.2f, 0.3001f);
        Assert.Equal(0, most.Z, 1e-4f);

        ground.OnBattleFinished();
        var end = camera.Transform.Position;
        World.Frames(10);
        Assert.Equal(end, camera.Transform.Position);
        Assert.All(shakers.GetComponentsInChildren<CameraShaker>(), shaker => Assert.False(shaker.Enabled));
    }

    [Fact]
    public void The_view_may_widen_only_over_ground()
    {
        Begin(-1, Point(0));
        var place = new SceneObject("area");
        var area = place.AddComponent<CameraConstraintArea>();
        area.left = 100;
        area.right = 100;
        area.forward = 100;
        area.backward = 100;
        area.Refresh();
        Assert.True(CameraConstraintArea.IsValidTarget(area, camera));
        Assert.False(CameraConstraintArea.IsConstrained(camera, area));
        // The same place with 3 to each side is too small for the view. Refresh follows the change
        // of sides here as it did above.
        area.left = 3;
        area.right = 3;
        area.forward = 3;
        area.backward = 3;
        area.Refresh();
        Assert.True(CameraConstraintArea.IsConstrained(camera, area));
    }

    [Fact]
    public void In_a_fight_heads_turn_to_the_viewer_and_back_when_a_scene_takes_the_camera()
    {
        var run = new HeadlessBattle(SampleBattle.Create("Street_1", 1)!);
        run.Start();
        while (run.Battle.GameState != BattleLogicState.InProgress)
            run.Step();
        Begin(0, Point(0));
        var girl = new SceneObject("girl");
        var head = new SceneObject("Bip001 Head", girl.Transform).Transform;
        girl.AddComponent<CharacterVisual>().Character = run.Battle.PlayerGroup.AliveCharacters[0];
        girl.AddComponent<ViewerGlance>();
        // Heading of the head in degrees from +Z, positive toward +X. Multiplied by the sign of
        // seen.X it is positive when the head turns to the camera's side.
        float Aside() => MathF.Atan2(head.Forward.X, head.Forward.Z) * 180 / MathF.PI;

        World.Frames(60);
        var seen = camera.Transform.Position - head.Position;
        Assert.InRange(Aside() * MathF.Sign(seen.X), 20, 50);
        // Before an EX skill the clock stands still.
        Time.Scale = 0;
        UIManager.Instance.ChangeCamera(new SceneObject("Scene").AddComponent<Camera>());
        // With the clock at 0 the head must be back after two frames, so its return can't depend
        // on scaled time.
        World.Frames(2);
        Assert.Equal(0, Aside(), 0.01f);
        UIManager.Instance.ChangeCamera(null);
        Time.Scale = 1;
        World.Frames(60);
        Assert.InRange(Aside() * MathF.Sign(seen.X), 20, 50);
        // The game camera is still the one in use here; with its logic off the head has to turn
        // back all the same.
        ground.TurnOffCameraLogic();
        World.Frames(60);
        Assert.Equal(0, Aside(), 0.01f);
    }
}
