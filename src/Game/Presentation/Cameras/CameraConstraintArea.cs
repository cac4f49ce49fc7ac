using System.Numerics;

namespace Zorv.Presentation;

/// <summary>A level rectangle around its object, beyond which the ground ends: no camera may see past it.</summary>
public sealed class CameraConstraintArea : Behaviour
{
    /// <summary>From the object towards -x, +x, +z and -z.</summary>
    public float left, right, forward, backward;

    public float width => right + left;
    public float height => forward + backward;

    /// <summary>x and z of the corners, in turn.</summary>
    public Vector2[] WorldPoints { get; } = new Vector2[4];

    protected override void OnCreate() => Refresh();

    public void Refresh()
    {
        var at = Transform.Position;
        WorldPoints[0] = new Vector2(at.X - left, at.Z - backward);
        WorldPoints[1] = new Vector2(at.X - left, at.Z + forward);
        WorldPoints[2] = new Vector2(at.X + right, at.Z + forward);
        WorldPoints[3] = new Vector2(at.X + right, at.Z - backward);
    }

    public static bool IsValid(CameraConstraintArea? area) => area != null && area.width > 0 && area.height > 0;

    public bool IsIntersected(Vector3 origin, Vector3 direction)
    {
        var met = origin + direction * ((origin.Y - Transform.Position.Y) / -direction.Y);
        return !IsValid(this) || IsInside(new Vector2(met.X, met.Z));
    }

    private bool IsInside(Vector2 point)
    {
        for (var i = 0; i < 4; i++)
            if (Vector2.Dot(point - WorldPoints[i], WorldPoints[(i + 1) % 4] - WorldPoints[i]) < 0)
                return false;
        return true;
    }

    /// <summary>The camera looks at it.</summary>
    public static bool IsValidTarget(CameraConstraintArea? area, Camera? camera) =>
        IsValid(area) && camera != null && area!.IsIntersected(camera.Transform.Position, camera.Transform.Forward);

    /// <summary>A corner of the picture lies outside.</summary>
    public static bool IsConstrained(Camera camera, CameraConstraintArea? area)
    {
        if (!IsValid(area))
            return false;
        var from = camera.Transform.Position;
        for (var corner = 0; corner < 4; corner++)
        {
            var seen = camera.ViewportToWorld(new Vector3(corner & 1, corner >> 1, camera.Far));
            if (!area!.IsIntersected(from, CameraHelper.Unit(seen - from)))
                return true;
        }
        return false;
    }
}

/// <summary>Part of a battle's ground: hands the areas below it to the battle's camera.</summary>
public sealed class RenderingAreaController : Behaviour
{
    private CameraConstraintArea[] constraintAreas = [];

    protected override void OnStart()
    {
        if (!UIManager.IsAlive || UIManager.Instance.GameCamera is not Camera camera || camera == null
            || camera.GetComponent<GroundCamera>() is not GroundCamera ground)
            return;
        ground.SetRenderingArea(this);
        constraintAreas = [.. SceneObject.GetComponentsInChildren<CameraConstraintArea>()];
    }

    public static CameraConstraintArea? FindValidArea(RenderingAreaController? controller, Camera? camera)
    {
        if (controller != null && camera != null)
            foreach (var area in controller.constraintAreas)
                if (CameraConstraintArea.IsValidTarget(area, camera))
                    return area;
        return null;
    }
}
