/*
 * Moves the camera over a board by finger, by glide and by following a walker, and compares its
 * place with computed values. The constructor opens a board with one button and sets the camera 30
 * in front of the plane z = 0. Drag feeds a touch frame by frame, and At reads where the camera
 * ended up.
 */
using System.Numerics;
using World = Zorv.Engine.Testing.World;

namespace Zorv.Game.Tests;

[Collection(World.Collection)]
public sealed class HexaCameraTests : ScreenTest
{
    private readonly UIBoard board;
    private readonly HexaCameraTranslate mover;

    public HexaCameraTests()
    {
        Screens.Add("ui/UIBoard", "ui", "screen UIBoard  IsAddStack\n  button button  size=200x200\n");
        Screens.Add("Board/Park", "ui", "node Park\n");
        board = Open<UIBoard>();
        board.Stage.Camera.Transform.Position = new(0, 0, -30);
        mover = board.Stage.Camera.AddComponent<HexaCameraTranslate>();
        World.Frames(1);
    }

    private Vector3 At => mover.Transform.Position;

    private void Drag(Vector2 from, Vector2 to)
    {
        Input.Report(0, TouchPhase.Began, from);
        World.Frames(1);
        // Ten moves with a frame after each, so the mover sees a path and not one leap.
        for (var i = 1; i <= 10; i++)
        {
            Input.Report(0, TouchPhase.Moved, Vector2.Lerp(from, to, i / 10f));
            World.Frames(1);
        }
        Input.Report(0, TouchPhase.Ended, to);
        World.Frames(2);
    }

    [Fact]
    public void A_finger_takes_the_map_along_as_far_as_its_edge()
    {
        // A map that lies to the left of the origin and below it.
        var middle = mover.SetLimits([new(-40, -30, 0), new(-10, -5, 0)], 0, new(2, 1, 2, 1));
        Assert.Equal(new Vector3(-25, -17.5f, 0), middle);
        mover.SpeedRate = 0;
        mover.SetPos(middle, false);
        Drag(new(200, 200), new(300, 250));
        // World units per pixel at depth 30 on a screen 720 high. A field of view of 60 would give
        // 34.64 / 720 = 0.048, so 100 pixels shift the camera by 4.8, against the finger.
        var shown = 2 * 30 * MathF.Tan(board.Stage.Camera.FieldOfView * MathF.PI / 360) / 720;
        Assert.True(Vector3.Distance(new(-25 - 100 * shown, -17.5f - 50 * shown, -30), At) < 0.01f, $"{At}");
        for (var i = 0; i < 12; i++)
            Drag(new(1200, 650), new(100, 100));
        // The top right of the view on the map: the limit (-10, -5) plus the margins 2 and 1.
        var corner = board.Stage.Camera.ViewportToWorld(new(1, 1, 30));
        Assert.True(Vector3.Distance(new(-8, -4, 0), corner) < 0.01f, $"{corner}");
        // Over a widget the finger means the widget.
        var before = At;
        // The place where the finger lands decides: this drag begins on the button.
        Drag(new(640, 360), new(600, 330));
        Assert.Equal(before, At);
    }

    [Fact]
    public void It_glides_to_a_place_and_follows_who_walks_holding_input_only_while_it_moves()
    {
        mover.PlayCameraTranslateAni(new(10, 0, 0), false);
        World.Frames(2);
        Assert.True(mover.IsTranslating && !UIManager.CanInputLayer[InputLayer.Animation]);
        // Replaced by a way that has no length, it lets go at once.
        mover.PlayCameraTranslateAni(At + new Vector3(0.1f, 0, 30), false);
        Assert.True(!mover.IsTranslating && UIManager.CanInputLayer.CanInput);

        mover.PlayCameraTranslateAni(new(10, 0, 0), false);
        Assert.True(World.Until(() => !mover.IsTranslating));
        Assert.True(UIManager.CanInputLayer.CanInput && MathF.Abs(At.X - 9.75f) < 0.01f, $"{At}");

        var walker = new SceneObject("Walker", board.Stage.Root);
        walker.Transform.Position = new(10, 5, 0);
        mover.Enable = false;
        mover.SetFollowTarget(walker);
        World.Frames(1);
        Assert.Equal(0.25f, Vector3.Distance(At, mover.GetDest(walker.Transform.Position, true)), 3);
    }

    /// <summary>Its higher rows lie deeper in the world.</summary>
    [Fact]
    public void A_map_that_leans_back_keeps_its_size_and_can_be_met_exactly()
    {
        var (near, far) = (new Vector3(0, -4, -4), new Vector3(3, 4, 4));
        mover.SetLimits([near, far], 0, new(20));
        mover.SetPos(near, false);
        Assert.Equal(new Vector3(0, -4, -30), At);
        // An exact glide ends on the point itself and not 0.25 before it; the camera keeps its z
        // of -30 although the point lies at 4.
        mover.IsExact = true;
        mover.PlayCameraTranslateAni(far, false);
        Assert.True(World.Until(() => !mover.IsTranslating));
        Assert.True(Vector3.Distance(new(3, 4, -30), At) < 0.001f, $"{At}");
    }
}
