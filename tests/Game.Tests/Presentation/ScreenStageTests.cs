/*
 * Checks a ScreenStage, the 3D world a screen carries behind its widgets, through two sample
 * screens. UIBoard makes the stage and its zoom in OnCreate and puts the park in while loading;
 * UIYard adds a second ground whose camera takes over. The fixture's constructor registers the
 * screen and node texts by name before a test opens a screen. Tests open and close screens through
 * Manager, send touches and wheel turns through Input, let frames pass, and look at the cameras,
 * the stage's nodes and the finger and zoom values.
 */
using System.Collections;
using System.Numerics;
using World = Zorv.Engine.Testing.World;

namespace Zorv.Game.Tests;

/// <summary>A board to walk on, with a button over it.</summary>
public class UIBoard : UIBase
{
    [Bind] public ZorvButton button = null!;
    public ScreenStage Stage = null!;
    public CameraZoom Zoom = null!;
    public List<Vector2> Taps = [];
    public int Clicks;
    /// <summary>
    /// Makes OnClosed throw before base.OnClosed, so the base class's closing work is skipped.
    /// </summary>
    public bool FailsToClose;

    protected override void OnCreate()
    {
        base.OnCreate();
        button.onClick.Add(() => Clicks++);
        Stage = AddComponent<ScreenStage>();
        Stage.Fingers.Tapped += Taps.Add;
        // The zoom that ResetZoom returns to, set before the two camera components are added.
        Stage.Camera.FieldOfView = 20;
        Stage.Camera.AddComponent<CameraResolution>().Init();
        Zoom = Stage.Camera.AddComponent<CameraZoom>();
        Zoom.ZoomMin = 15;
        Zoom.ZoomMax = 30;
    }

    public override IEnumerator Co_Loading()
    {
        yield return base.Co_Loading();
        yield return Stage.Put("Board/Park");
    }

    public override void OnClosed()
    {
        if (FailsToClose)
            throw new InvalidOperationException("on purpose");
        base.OnClosed();
    }
}

/// <summary>Its ground comes with a camera.</summary>
public sealed class UIYard : UIBoard
{
    /// <summary>
    /// The base routine runs first, so the park is already there when the yard's camera takes the
    /// place of the stage's own.
    /// </summary>
    public override IEnumerator Co_Loading()
    {
        yield return base.Co_Loading();
        yield return Stage.Put("Board/Yard", yard => Stage.Camera = yard!.GetComponentInChildren<Camera>()!);
    }
}

[Collection(World.Collection)]
public sealed class ScreenStageTests : ScreenTest
{
    /// <summary>
    /// Middle lies on the button, Corner on open ground beside it.
    /// </summary>
    private static readonly Vector2 Middle = new(640, 360), Corner = new(200, 200);

    public ScreenStageTests()
    {
        foreach (var name in new[] { nameof(UIBoard), nameof(UIYard) })
            Screens.Add("ui/" + name, "ui", $"screen {name}  IsAddStack IsFadeOutIn\n  button button  size=200x200\n");
        Screens.Add("ui/UIFirst", "ui", "screen UIFirst  IsAddStack\n  plain ground  size=400x400\n");
        Screens.Add("Board/Park", "ui", "node Park\n");
        Screens.Add("Board/Yard", "ui", "node Yard\n  node Eye\n    + Camera\n");
    }

    /// <summary>
    /// Counts the node itself and its whole tree: a parent with two bare children gives 3.
    /// </summary>
    private static int Count(Transform at) => 1 + Enumerable.Range(0, at.ChildCount).Sum(i => Count(at.GetChild(i)));

    /// <summary>
    /// The fingers are reported before the single frame, so they arrive together. Without fingers
    /// it just lets a frame pass.
    /// </summary>
    private void Touch(TouchPhase phase, params (int Finger, Vector2 Place)[] fingers)
    {
        foreach (var (finger, place) in fingers)
            Input.Report(finger, phase, place);
        World.Frames(1);
    }

    [Fact]
    public void The_world_stands_behind_its_screen_for_as_long_as_that_is_shown()
    {
        var board = Open<UIBoard>();
        var park = board.Stage.Root.GetChild(0);
        Assert.Equal(("Park", Vector3.One), (park.Name, park.ToWorld(Vector3.One)));
        Assert.Equal(board.Camera3D, Manager.CurrentCamera);
        Assert.Equal(Manager.UICullingMask, Manager.DummyCamera.CullingMask);
        var root = board.Stage.Root;

        Open<UIFirst>();
        World.Frames(2);
        // root still holds its reference, so this comparison with null is the engine's own and
        // means destroyed.
        Assert.True(root == null && Manager.CurrentCamera == Manager.GameCamera);
        Manager.Get<UIFirst>()!.OnBack();
        Assert.True(World.Until(() => board.IsAnimationEnd && UIManager.CanInputLayer.CanInput));
        Assert.Equal((1, board.Stage.Camera), (board.Stage.Root.ChildCount, Manager.CurrentCamera));

        // A story or a cut scene hides the screens for a while.
        Manager.SetOpenedUIsVisibility(false);
        Assert.Equal(Manager.GameCamera, Manager.CurrentCamera);
        Manager.SetOpenedUIsVisibility(true);
        Assert.Equal((1, board.Stage.Camera), (board.Stage.Root.ChildCount, Manager.CurrentCamera));
    }

    [Fact]
    public void Each_screen_sees_its_own_world()
    {
        var board = Open<UIBoard>();
        var yard = Open<UIYard>();
        Assert.Equal(("Eye", yard.Camera3D), (Manager.CurrentCamera!.Name, Manager.CurrentCamera));
        Assert.Equal(Manager.CurrentCamera, Assert.Single(Camera.All));
        yard.OnBack();
        Assert.True(World.Until(() => board.IsAnimationEnd && UIManager.CanInputLayer.CanInput));
        Assert.Equal(board.Stage.Camera, Assert.Single(Camera.All));

        // Memory is released while a screen is still shown: its room's camera goes, and the board is seen again.
        Open<UIYard>();
        Manager.RemoveUI<UIYard>(false);
        World.Frames(2);
        Assert.True(Manager.CurrentCamera is { Enabled: true });

        // Opened again where it stands, it is built anew.
        var before = board.Stage.Root;
        Open<UIBoard>();
        World.Frames(1);
        Assert.Equal((true, 1, board.Stage.Camera), (before == null, board.Stage.Root.ChildCount, Assert.Single(Camera.All)));
    }

    [Fact]
    public void Nothing_is_left_of_fifty_visits_however_they_end()
    {
        Open<UIFirst>();
        // A first visit creates what stays after closing, so the count below is a fair start for
        // the fifty.
        Open<UIBoard>().OnBack();
        Assert.True(World.Until(() => UIManager.CanInputLayer.CanInput && !Manager.IsOpened<UIBoard>()));
        World.Frames(30);
        var before = Count(Manager.Transform);
        var board = Manager.Get<UIBoard>()!;
        var late = 0;
        for (var visit = 0; visit < 50; visit++)
        {
            board.FailsToClose = visit % 5 == 0;
            if (visit % 2 == 0)
            {
                Open<UIBoard>();
            }
            else
            {
                Manager.OpenAsync<UIBoard>();
                // Odd visits wait 1, 3, 5 and up to 15 frames, so Close strikes at different
                // points of opening.
                World.Frames(visit % 16);
            }
            Screens.Add("Board/Late" + visit, "ui", "node Late\n");
            // Started just before Close, which overtakes it; the callback must not run, so late
            // stays 0.
            Manager.StartRoutine(board.Stage.Put("Board/Late" + visit, _ => late++));
            Manager.Close<UIBoard>();
            Assert.True(World.Until(() => UIManager.CanInputLayer.CanInput));
        }
        World.Frames(60);
        Assert.Equal((before, 0, Manager.GameCamera), (Count(Manager.Transform), late, Manager.CurrentCamera));
        Manager.RemoveUI<UIBoard>(false);
        World.Frames(2);
        Assert.True(Manager.Transform.Find(nameof(UIBoard)) == null);
    }

    [Fact]
    public void One_finger_drags_or_taps_the_world_and_leaves_widgets_alone()
    {
        var board = Open<UIBoard>();
        Touch(TouchPhase.Began, (0, Corner));
        Touch(TouchPhase.Moved, (0, Corner + new Vector2(50, 20)));
        Assert.Equal(new Vector2(50, 20), board.Stage.Fingers.Drag);
        // Over the button the finger's way does not count as a drag.
        Touch(TouchPhase.Moved, (0, Middle));
        Assert.Equal(default, board.Stage.Fingers.Drag);
        Touch(TouchPhase.Moved, (0, Corner));
        // Lifted where it was set down, yet no tap, as it has wandered in between.
        Touch(TouchPhase.Ended, (0, Corner));
        World.Tap(Middle);
        Assert.Empty(board.Taps);
        World.Tap(Corner);
        Assert.Equal([Corner], board.Taps);
        Assert.Equal(1, board.Clicks);

        Touch(TouchPhase.Began, (0, Corner));
        // While input is held the drag is zero, and lifting the finger afterwards adds no tap to
        // the one already there.
        using (InputProtecter.Hold(InputLayer.Animation))
        {
            Touch(TouchPhase.Moved, (0, Corner + Vector2.One));
            Assert.Equal(default, board.Stage.Fingers.Drag);
        }
        Touch(TouchPhase.Ended, (0, Corner));
        Assert.Single(board.Taps);
    }

    [Fact]
    public void Two_fingers_and_the_wheel_only_zoom()
    {
        var board = Open<UIBoard>();
        var side = new Vector2(100, 0);
        Touch(TouchPhase.Began, (0, Corner));
        Touch(TouchPhase.Began, (1, Corner + side));
        // The tangent of half the angle is divided by the spread: 100 to 125 is 1.25, and 2 x
        // atan(tan 10° / 1.25) is 16.06°. The next spread, 125 to 300, would pass ZoomMin and
        // stops at 15.
        Touch(TouchPhase.Moved, (1, Corner + side * 1.25f));
        Assert.Equal((16.06f, default), (MathF.Round(board.Zoom.Zoom, 2), board.Stage.Fingers.Drag));
        Touch(TouchPhase.Moved, (0, Corner - side), (1, Corner + side * 2));
        Assert.Equal(15, board.Zoom.Zoom);
        Touch(TouchPhase.Ended, (0, Corner - side));
        // A frame with finger 1 alone; its lift must not pass for a tap either.
        Touch(TouchPhase.Stationary);
        Touch(TouchPhase.Ended, (1, Corner + side * 2));
        Assert.Empty(board.Taps);

        Input.Pointer = Corner;
        // One notch back multiplies the same tangent by 1.1, from 15 to 16.48. Twenty more would
        // go past 30 and stop at ZoomMax.
        Input.ReportWheel(-1);
        World.Frames(1);
        Assert.Equal((16.48f, 0, default), (MathF.Round(board.Zoom.Zoom, 2), Input.Wheel, board.Stage.Fingers.Drag));
        Input.ReportWheel(-20);
        World.Frames(2);
        Assert.Equal(30, board.Zoom.Zoom);

        // With the pointer or one of the two fingers on the button, the zoom stays.
        Input.Pointer = Middle;
        Input.ReportWheel(1);
        World.Frames(2);
        Touch(TouchPhase.Began, (0, Middle), (1, Corner));
        Touch(TouchPhase.Moved, (1, Corner - side));
        Assert.Equal(30, board.Zoom.Zoom);
        Touch(TouchPhase.Canceled, (0, Middle), (1, Corner));
        Assert.Empty(board.Taps);
    }

    [Fact]
    public void A_new_window_shape_keeps_the_zoom()
    {
        var board = Open<UIBoard>();
        board.Zoom.Zoom = 18;
        Screen.Resize(2960, 1440);
        Assert.Equal(18, board.Stage.Camera.FieldOfView, 1e-3f);
        Screen.Resize(1920, 1080);
        // The field is scaled by the change in width to height: 18 x (2960/1440) / (1920/1080) =
        // 20.8125, while Zoom still reads 18.
        Assert.Equal(20.8125f, board.Stage.Camera.FieldOfView, 1e-3f);
        Assert.Equal(18, board.Zoom.Zoom);
        board.Zoom.ResetZoom();
        Assert.Equal(20, board.Zoom.Zoom);
    }

    [Fact]
    public void An_upright_stage_takes_the_middle_of_the_window_and_gives_it_back()
    {
        var board = Open<UIBoard>();
        // Closed before the change, so the next Open builds the stage upright.
        Manager.Close(board);
        board.Stage.IsUpright = true;
        Open<UIBoard>();
        var seen = board.Stage.Camera.Viewport;
        // Viewport.Z is the share of the window's width. At 720 high a 720 x 1480 shape is 720 x
        // 720 / 1480, about 350 wide, and a window of just that shape is filled whole.
        Assert.Equal(350, seen.Z * Screen.Width, 1f);
        Assert.Equal(1440, Manager.screenRoot.LocalBox.Width, 1f);
        Screen.Resize(720, 1480);
        Assert.Equal(1, board.Stage.Camera.Viewport.Z, 1e-3f);
        Manager.Close(board);
        Assert.Equal(InterfaceRoot.StandardSize, Manager.screenRoot.Reference);
    }
}
