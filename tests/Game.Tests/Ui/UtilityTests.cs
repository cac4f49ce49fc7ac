/*
 * Exercises the Utility helpers and the small components near them: entry costs, mesh geometry,
 * zoom, floating widgets and waits for clips. The cost test reads tables made in memory, while the
 * others build scene objects and, where something must move or end, step the shared World by
 * frames. Routines are started on a host that outlives what they wait for whenever the player
 * itself is hidden or destroyed.
 */
using System.Collections;
using System.Numerics;
using Zorv.Engine.Testing;
using Zorv.Game.Tests.Data;

namespace Zorv.Game.Tests.Ui;

[Collection(World.Collection)]
public sealed class UtilityTests : ScreenTest
{
    [Fact]
    public void Only_action_points_count_as_the_cost_of_entering()
    {
        using var tables = new TablesInMemory();
        const long ActionPoint = (long)CurrencyTypes.ActionPoint, Ticket = (long)CurrencyTypes.SchoolDungeonATicket;
        // Stage 1 lists the ticket before the action points, so the search has to go past the
        // first cost; stage 2 has no action points at all.
        tables.With("SchoolDungeonStage", Stage(1, (Ticket, 1), (ActionPoint, 12)), Stage(2, (Ticket, 1))).Load<SchoolDungeonData>();
        // Tuple items are evaluated from left to right, so the out variable is filled before it is
        // read as the second item.
        Assert.Equal((true, 12), (Utility.TryGetStageEnterAp(ContentType.SchoolDungeon, 1, out var cost), cost));
        Assert.Equal((true, 12), (Utility.TryGetStageEnterAp(BattleTypes.SchoolDungeonB, 1, out cost), cost));
        Assert.Equal((false, 0), (Utility.TryGetStageEnterAp(ContentType.SchoolDungeon, 2, out cost), cost));
        // Stage 1 exists in the loaded table, yet a battle of another kind must not find it there.
        Assert.Equal((false, 0), (Utility.TryGetStageEnterAp(BattleTypes.WeekDungeonChaserA, 1, out cost), cost));

        // Builds the row as parallel arrays: index i in each of them belongs to the same cost.
        static object Stage(long id, params (long Currency, long Amount)[] costs) => new
        {
            StageId = id,
            StageEnterCostType = costs.Select(static _ => "Currency").ToArray(),
            StageEnterCostId = costs.Select(static cost => cost.Currency).ToArray(),
            StageEnterCostAmount = costs.Select(static cost => cost.Amount).ToArray(),
            StageEnterCostMinimumAmount = costs.Select(static cost => cost.Amount).ToArray(),
        };
    }

    [Fact]
    public void Meshes_tell_where_they_are()
    {
        // Seen from outside, the corners run so that their cross product points outwards.
        Vector3[] corners = [Vector3.Zero, Vector3.UnitX, Vector3.UnitY, Vector3.UnitZ];
        // Four faces of a tetrahedron. In the first, 0-2-1, Y cross X gives minus Z, which points
        // away from the fourth corner.
        var mesh = new Mesh([.. corners.Select(static corner => new MeshVertex { Position = corner })],
            [0, 2, 1, 0, 1, 3, 0, 3, 2, 1, 2, 3]);
        // The slanted face lies where x + y + z = 1: three times 0.2 is 0.6, inside, and three
        // times 0.5 is 1.5, outside.
        Assert.Equal((true, false), (Utility.IsPointInside(mesh, new Vector3(0.2f)), Utility.IsPointInside(mesh, new Vector3(0.5f))));
        var node = new SceneObject("mesh");
        var child = new SceneObject("child", node.Transform);
        child.Transform.LocalPosition = new Vector3(4, 0, 0);
        child.AddComponent<MeshRenderer>().Mesh = mesh;
        Assert.Equal(new Box3(new Vector3(4, 0, 0), new Vector3(5, 1, 1)), Utility.GetBounds(node));
        // Unlike GetBounds, this also takes in a unit box round the node's own origin, which is
        // why the minimum is -0.5 although the mesh starts at 4.
        Assert.Equal(new Box3(new Vector3(-0.5f), new Vector3(5, 1, 1)), Utility.CalculateBoundingBoxInChild(node));
    }

    [Fact]
    public void A_zoom_keeps_what_is_seen_and_how_far_it_can_be_dragged()
    {
        var node = new SceneObject("portrait");
        var drag = node.AddComponent<DragMove>();
        drag.MinX = 0;
        drag.MaxX = 100;
        drag.MaxY = 50;
        var camera = new SceneObject("camera").AddComponent<Camera>();
        camera.FieldOfView = 20;
        // Hidden while the scaler is added, so that it wakes with its camera and drag already set
        // and takes 20 as the field of view to compare with.
        node.SetActive(false);
        var scaler = node.AddComponent<SetScaleIgnoreFov>();
        scaler.Camera = camera;
        scaler.drag = [drag];
        node.SetActive(true);
        camera.FieldOfView = 40;
        World.Frames(1);
        // The scale is the plain ratio of the angles, 40 / 20 = 2, not of their tangents. The
        // upper limits double, and the lower ones become their negatives even though MinX began at
        // 0.
        Assert.Equal((2f, -200f, 200f, -100f, 100f), (node.Transform.LocalScale.X, drag.MinX, drag.MaxX, drag.MinY, drag.MaxY));
    }

    [Fact]
    public void A_widget_floats_over_a_point_of_the_scene()
    {
        var camera = Manager.GameCamera;
        var target = new SceneObject("target").Transform;
        // Ten units along the camera's own forward axis lands in the middle of the screen, so only
        // the offset of 50 is left in the result.
        target.Position = camera.Transform.Position + Vector3.Transform(Vector3.UnitZ * 10, camera.Transform.Rotation);
        var floater = new SceneObject("floater", Manager.screenRoot.Transform).AddComponent<WidgetFloater>();
        floater.Initialize(target, Vector3.Zero, new Vector3(0, 50, 0));
        World.Frames(60);
        var place = floater.Transform.LocalPosition;
        Assert.Equal((0f, 50f), (MathF.Round(place.X), MathF.Round(place.Y)));
    }

    [Fact]
    public void A_clip_is_answered_for_whatever_was_played_before()
    {
        var player = new SceneObject("player").AddComponent<ClipPlayer>();
        player.Add(new AnimationClip { Name = "move", Length = 0.2f });
        var ends = 0;
        var host = player.GetOrAddComponent<UIRepeater>();
        host.StartRoutine(Utility.PlayAnimationYield(player, "move", false, () => ends++));
        World.Frames(30);
        // Plays the same clip again on a player that has already finished it; a leftover finished
        // state must neither swallow the second callback nor hold it back.
        host.StartRoutine(Utility.Play(player, "move", false, () => ends++));
        World.Frames(30);
        Assert.Equal(2, ends);
        // Hidden, it never ends by itself.
        UIManager.Instance.StartRoutine(Utility.PlayAnimationYield(player, "move", true, () => ends++));
        // The routine runs on UIManager, not on the player's own UIRepeater, so it is still there
        // to call back once the player is hidden.
        player.SceneObject.SetActive(false);
        World.Frames(30);
        Assert.Equal(3, ends);
    }

    public static TheoryData<string, Action<ClipPlayer>> ClipEnds => new()
    {
        { "stopped", static player => player.Stop() },
        { "hidden", static player => player.SceneObject.SetActive(false) },
        { "gone", static player => EngineObject.Destroy(player.SceneObject) },
    };

    [Theory]
    [MemberData(nameof(ClipEnds))]
    public void Nobody_waits_for_a_clip_that_is(string how, Action<ClipPlayer> end)
    {
        var player = new SceneObject("player").AddComponent<ClipPlayer>();
        // A looping clip has no end of its own, so only the action under test can finish the wait.
        player.Add(new AnimationClip { Name = "turn", Length = 0.2f, Wrap = WrapMode.Loop });
        player.Play("turn");
        var isOver = false;
        UIManager.Instance.StartRoutine(CoWait());
        World.Frames(30);
        Assert.False(isOver);
        end(player);
        World.Frames(2);
        Assert.True(isOver, how);

        // The flag is set only after the wait gives way, so it tells whether the routine was
        // resumed, even when the player is destroyed.
        IEnumerator CoWait()
        {
            yield return player.Wait();
            isOver = true;
        }
    }
}
