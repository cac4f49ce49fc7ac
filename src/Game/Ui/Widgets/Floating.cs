using System.Numerics;

namespace Zorv.Ui;

/// <summary>Keeps its object where a thing of the world is seen. Upwards it follows a little later, so that steps don't shake it.</summary>
public sealed class FloatingUIPositionComponent : Behaviour
{
    public Transform? Target;
    public Vector3 WorldPositionOffset, LocalPositionOffset;

    /// <summary>Squared: a fiftieth of a pixel.</summary>
    private const float Unseen = 0.02f * 0.02f;

    /// <summary>Units a second.</summary>
    public float DampVelocity;

    /// <summary>Seconds until it has caught up.</summary>
    public float SmoothTime = 0.1f;

    /// <summary>Taken out again before the next step: only the way to the target is smoothed.</summary>
    private Vector3 placedOffset;

    protected override LateStage LateStage => LateStage.Followers;

    private Vector3 Wanted => UIService.WorldToUIPoint(Target!.Position + WorldPositionOffset, UIManager.Instance.CurrentCamera);

    public void ResetPosition()
    {
        if (Target == null)
            return;
        Transform.Position = Wanted;
        Transform.LocalPosition += placedOffset = LocalPositionOffset;
    }

    /// <summary>Stands still while time does.</summary>
    protected override void LateUpdate()
    {
        if (Target == null || Time.Scale == 0)
            return;
        var (above, here, wanted) = (Transform.Parent, Transform.LocalPosition - placedOffset, Wanted);
        var height = Follow(above is null ? here.Y : above.ToWorld(here).Y, wanted.Y);
        if (float.IsNaN(height))
        {
            DampVelocity = 0;
            height = wanted.Y;
            if (float.IsNaN(height))
                return;
        }
        wanted.Y = height;
        // One write a picture, and none for what can't be seen: each makes everything below it compute its place anew.
        var place = (above is null ? wanted : above.ToLocal(wanted)) + LocalPositionOffset;
        if (placedOffset == LocalPositionOffset && Vector3.DistanceSquared(place, Transform.LocalPosition) < Unseen)
            return;
        placedOffset = LocalPositionOffset;
        Transform.LocalPosition = place;
    }

    /// <summary>A spring that comes to rest without swinging over.</summary>
    private float Follow(float now, float wanted)
    {
        var pull = 2 / Math.Max(0.0001f, SmoothTime);
        var (behind, fade) = (now - wanted, MathF.Exp(-pull * Time.Delta));
        var push = DampVelocity + pull * behind;
        DampVelocity = (DampVelocity - pull * push * Time.Delta) * fade;
        return wanted + (behind + push * Time.Delta) * fade;
    }
}

/// <summary>Places its object over a point of the scene.</summary>
public sealed class WidgetFloater : Behaviour
{
    protected override LateStage LateStage => LateStage.Followers;

    /// <summary>How far its object lies before the game's camera; the greatest number without one.</summary>
    public float ViewZ => UIManager.Instance.GameCamera is Camera camera && camera != null
        ? Vector3.Dot(Transform.Position - camera.Transform.Position, Vector3.Transform(Vector3.UnitZ, camera.Transform.Rotation))
        : float.MaxValue;

    public void Initialize(Transform target, Vector3 worldPositionOffset, Vector3 localPositionOffset)
    {
        var floating = GetOrAddComponent<FloatingUIPositionComponent>();
        floating.Target = target;
        floating.WorldPositionOffset = worldPositionOffset;
        floating.LocalPositionOffset = localPositionOffset;
        Transform.Position = UIService.WorldToUIPoint(target.Position + worldPositionOffset, UIManager.Instance.CurrentCamera);
    }
}

/// <summary>Keeps the seen size of its object, and how far it can be dragged, while a camera zooms.</summary>
public sealed class SetScaleIgnoreFov : Behaviour
{
    public Camera? Camera;
    public DragMove[] drag = [];

    private float oriFov;
    private Vector3 oriScale;
    private float[] oriXDrag = [], oriYDrag = [];

    protected override void OnCreate()
    {
        oriFov = Camera?.FieldOfView ?? 0;
        oriScale = Transform.LocalScale;
        oriXDrag = [.. drag.Select(static part => part.MaxX)];
        oriYDrag = [.. drag.Select(static part => part.MaxY)];
    }

    protected override void LateUpdate()
    {
        if (Camera == null || oriFov <= 0)
            return;
        var share = Camera.FieldOfView / oriFov;
        Transform.LocalScale = oriScale * share;
        for (var i = 0; i < drag.Length; i++)
        {
            drag[i].MinX = -share * oriXDrag[i];
            drag[i].MaxX = share * oriXDrag[i];
            drag[i].MinY = -share * oriYDrag[i];
            drag[i].MaxY = share * oriYDrag[i];
        }
    }
}
