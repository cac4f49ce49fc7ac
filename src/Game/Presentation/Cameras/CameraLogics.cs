/*
 * Turns the registered fighters into `TargetPosition`, a point in the world worked out anew by
 * `Update`. Both logics keep their fighters in a `CameraTargetManager` and take the middle of the
 * box around them. `BattleCamera` first hands the manager a widest view, lets it judge which
 * enemies count, and only then reads the bounds, so that order matters. `FocusCamera` knows only
 * its chosen characters and gives way to `BattleCamera` once they are gone. Without a valid ally
 * `BattleCamera` leaves the last `TargetPosition` standing.
 */
using System.Numerics;

namespace Zorv.Presentation;

/// <summary>Tells a ground camera where to look, and how much has to fit into its picture.</summary>
public abstract class CameraLogicBase(GroundCamera groundCamera)
{
    public CameraTargetManager TargetManager { get; } = new();

    public GroundCamera GroundCamera { get; } = groundCamera;

    public CameraProperties Properties { get; private set; }

    /// <summary>In the world; new after each `Update`.</summary>
    public Vector3 TargetPosition { get; protected set; }

    public virtual float MinDistance => GroundCamera.MinDistance;
    public virtual float MaxDistance => GroundCamera.MaxDistance;

    public void SetProperties(CameraProperties properties) => Properties = properties;

    /// <summary>
    /// A share of the screen and not a length in the world, unlike `MaxDistance`; it uses the
    /// margins last given to `SetProperties`.
    /// </summary>
    public float GetMaxDistance() => TargetManager.GetMaxDistance(GroundCamera.MainCamera, Properties.LeftMargin, Properties.BottomMargin);

    public void ClearTargets() => TargetManager.Clear();

    public virtual void Release() => TargetManager.Clear();

    public abstract void Update();
}

/// <summary>Frames the player's fighters, and the enemies that they fight.</summary>
public sealed class BattleCamera : CameraLogicBase
{
    /// <summary>Stands where the camera would be if it saw as much as it may.</summary>
    private readonly SceneObject maxZoomCameraDummy;
    /// <summary>
    /// Remembers which framing the last step used, so that `AccCamMove` is cleared once on the
    /// change and not in each frame.
    /// </summary>
    private bool isMyTeamOnly = true;

    public BattleCamera(GroundCamera groundCamera) : base(groundCamera) =>
        maxZoomCameraDummy = new SceneObject("maxZoomCameraDummy", groundCamera.Transform);

    /// <summary>Middle of all that were framed last.</summary>
    public Vector3 EntityWorldCenter { get; private set; }

    public void RegisterCharacter(CharacterVisual visual, bool isAlly)
    {
        // Enemies are taken without a further test, allies only when they aren't NPCs. An ally
        // without a `Character` passes here and is dropped by the next `UpdateCameraTargets`.
        if (!isAlly)
            TargetManager.RegisterTarget(GroundCamera.MainCamera, visual);
        else if (visual.Character?.IsNPC != true)
            TargetManager.RegisterAlly(visual);
    }

    /// <summary>
    /// Takes out allies only; an enemy leaves when her own `Update` reports her gone.
    /// </summary>
    public void ReleaseCharacter(CharacterVisual visual) => TargetManager.ReleaseCharacter(visual);

    public void IncludeTargets(IEnumerable<string> ids) => TargetManager.IncludeTargets(ids);

    public void ExcludeTargets(IEnumerable<string> ids) => TargetManager.ExcludeTargets(ids);

    public override void Release()
    {
        base.Release();
        isMyTeamOnly = true;
    }

    public override void Update()
    {
        if (!TargetManager.IsValid)
            return;
        if (!Properties.IgnoreEnemies)
        {
            // Has to come first: `UpdateCameraTargets` tests enemies against the matrix that is
            // set here.
            RefreshMaxZoomDummy();
            TargetManager.UpdateCameraTargets();
        }
        CalcTargetPosition();
    }

    private void RefreshMaxZoomDummy()
    {
        if (maxZoomCameraDummy == null || GroundCamera.Target == null)
            return;
        var dummy = maxZoomCameraDummy.Transform;
        dummy.Rotation = GroundCamera.Transform.Rotation;
        // Backs away from the look target by the whole `MaxDistance`, so an enemy beyond the
        // present picture can still count if zooming out would show her.
        dummy.Position = GroundCamera.Target.Transform.Position - Properties.CameraForward * MaxDistance;
        var projection = GroundCamera.MainCamera.Projection;
        // In a perspective matrix M11 is M22 divided by width over height, so this widens the view
        // to the widest shape, whatever the present screen is.
        projection.M11 = projection.M22 / ScreenService.MostWideAspectRatio;
        TargetManager.SetMaxZoomProjectionMatrix(dummy.WorldToLocal * projection);
    }

    private void CalcTargetPosition()
    {
        // The last ally may have died in this very step.
        if (!TargetManager.IsValid)
            return;
        var (most, least) = (TargetManager.GetAlliesMaxPosition(), TargetManager.GetAlliesMinPosition());
        if (Properties.IgnoreEnemies || !TargetManager.HasActiveTarget)
        {
            if (!isMyTeamOnly)
            {
                isMyTeamOnly = true;
                GroundCamera.AccCamMove = 0;
            }
            EntityWorldCenter = (most + least) / 2;
            var camera = GroundCamera.MainCamera;
            var at = camera.WorldToViewport(EntityWorldCenter);
            // Shifts the look point the opposite way. With `ViewportCenter.X` at 0.3 and the
            // allies seen at 0.5, x is 0.7; looking there moves them 0.2 to the left, to about
            // 0.3.
            var (x, y) = (at.X + 0.5f - Properties.ViewportCenter.X, at.Y + 0.5f - Properties.ViewportCenter.Y);
            LookThrough(camera.ViewportToWorld(new Vector3(x, y, at.Z)));
            return;
        }
        // Enemies widen the box only in X and Z. The height stays that of the allies, so health
        // bar offsets can't lift the look point.
        most = Vector3.Max(most, TargetManager.GetTargetsMaxPosition() with { Y = most.Y });
        least = Vector3.Min(least, TargetManager.GetTargetsMinPosition() with { Y = least.Y });
        EntityWorldCenter = (most + least) / 2;
        LookThrough(EntityWorldCenter);
        isMyTeamOnly = false;
    }

    /// <summary>Where the line of sight through that point meets the height at which they stand.</summary>
    private void LookThrough(Vector3 point)
    {
        var from = GroundCamera.MainCamera.Transform.Position;
        var way = CameraHelper.Unit(point - from);
        // Stretches the unit direction until its height matches. From height 10 down to 0 with
        // `way.Y` at -0.5, the factor is 20.
        var met = from + way * ((EntityWorldCenter.Y - from.Y) / way.Y);
        // A level line never meets it.
        if (float.IsFinite(met.X + met.Y + met.Z))
            TargetPosition = met;
    }
}

/// <summary>Frames chosen characters until none of them is left.</summary>
public sealed class FocusCamera(GroundCamera groundCamera) : CameraLogicBase(groundCamera)
{
    /// <summary>
    /// Both are zero until `SetDistance` is called.
    /// </summary>
    private float minDistance, maxDistance;

    public override float MinDistance => minDistance;
    public override float MaxDistance => maxDistance;

    public void SetDistance(float min, float max) => (minDistance, maxDistance) = (min, max);

    public void RegisterCharacter(CharacterVisual visual) => TargetManager.RegisterAlly(visual);

    public override void Update()
    {
        if (TargetManager.IsValid)
            TargetManager.UpdateCameraTargets();
        // Asked again because the update above may have removed the last ally, and the bounds of
        // an empty list are infinite.
        if (TargetManager.IsValid)
            TargetPosition = (TargetManager.GetAlliesMaxPosition() + TargetManager.GetAlliesMinPosition()) / 2;
        else
            GroundCamera.SwitchCameraLogic(typeof(BattleCamera), resetLocation: true);
    }
}
