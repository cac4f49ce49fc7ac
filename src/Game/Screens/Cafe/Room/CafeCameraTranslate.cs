using System.Numerics;

namespace Zorv.Screens;

/// <summary>A finger moves the room. Its edges stay within the picture; a room that is out of sight comes back.</summary>
public sealed class CafeCameraTranslate : Behaviour
{
    /// <summary>As near to the picture's edges may those of the room come from the other side.</summary>
    private const float Margin = 0.1f;

    /// <summary>Where the room stands, seen from its camera.</summary>
    private const float Distance = 45;

    private Camera camera = null!;
    private StageFingers? fingers;
    private CafeInputHandler? cafeInputHandler;
    private Vector3 initialWorldPos, leftMost, bottom, rightMost, top;
    private Vector3? wanted;

    /// <summary>Metres along the current camera's view.</summary>
    public static float DistanceOf(Vector3 place) => UIManager.Instance.CurrentCamera is Camera camera && camera != null
        ? Vector3.Dot(camera.Transform.Forward, place - camera.Transform.Position) : 0;

    /// <summary>Metres a pixel: the room goes with the finger, however near it is.</summary>
    private float SpeedRate => 2 * Distance * MathF.Tan(camera.FieldOfView * MathF.PI / 360) / Math.Max(1, Screen.Height);

    protected override void OnCreate()
    {
        camera = GetComponent<Camera>()!;
        initialWorldPos = Transform.Position;
    }

    protected override void OnStart()
    {
        fingers = GetComponentInParent<StageFingers>();
        cafeInputHandler = Transform.Parent?.SceneObject.GetComponentInChildren<CafeInputHandler>();
    }

    public void SetInitialWorldPos() => Transform.Position = initialWorldPos;

    /// <summary>Goes until that place is in the picture's middle. A finger may take over.</summary>
    public void Show(Vector3 place)
    {
        // It looks down on the room, and keeps its depth.
        var forward = Transform.Forward;
        wanted = place - forward * ((place.Z - Transform.Position.Z) / forward.Z);
    }

    /// <summary>The room's outermost points.</summary>
    public void SetBoundaries(CafeTerrain terrain)
    {
        var (length, height) = (terrain.GridSize * terrain.CellSize, terrain.WallHeight * terrain.CellSize);
        leftMost = terrain.Transform.ToWorld(new(length, height, 0));
        bottom = terrain.Transform.ToWorld(new(length, 0, length));
        rightMost = terrain.Transform.ToWorld(new(0, height, length));
        top = terrain.Transform.ToWorld(new(0, height, 0));
    }

    protected override void Update()
    {
        if (cafeInputHandler is not { CanTranslateCamera: true } || fingers == null)
            return;
        if (fingers.Drag != default)
            wanted = null;
        if (wanted is Vector3 goal)
        {
            Transform.Position = Vector3.Lerp(Transform.Position, goal, 1 - MathF.Exp(-6 * Time.Delta));
            if (Vector3.Distance(Transform.Position, goal) < 0.01f)
                wanted = null;
        }
        Translate(fingers.Drag);
    }

    private void Translate(Vector2 drag)
    {
        var (left, right) = (camera.WorldToViewport(leftMost).X, camera.WorldToViewport(rightMost).X);
        var (low, high) = (camera.WorldToViewport(bottom).Y, camera.WorldToViewport(top).Y);
        if (right < Margin || left > 1 - Margin || high < Margin || low > 1 - Margin)
        {
            SetInitialWorldPos();
            return;
        }
        if (drag.X > 0 && left > Margin || drag.X < 0 && right < 1 - Margin)
            drag.X = 0;
        if (drag.Y > 0 && low > Margin || drag.Y < 0 && high < 1 - Margin)
            drag.Y = 0;
        if (drag != default)
            Transform.Position -= new Vector3(drag, 0) * SpeedRate;
    }
}
