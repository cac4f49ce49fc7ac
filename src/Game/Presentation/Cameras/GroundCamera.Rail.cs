/*
 * Finds the place on the rail that belongs to `targetPosition` and blends the settings of the two
 * points around it. `PutTargetOnRail` picks one of two ways to find the pair and the ratio between
 * them, by cross-sections in the world or by X as the camera sees it. Both end in
 * `SetCameraLocation`, which writes the distance limits, `railPosition` and `dirCamToTarget`.
 * Without rail points these all stay as they are.
 */
using System.Numerics;
using static Zorv.Battles.GroundCommandLocateCamera;

namespace Zorv.Presentation;

/// <summary>Where on the rail the look target belongs.</summary>
public sealed partial class GroundCamera
{
    /// <summary>
    /// Cosine of about a tenth of a degree: a direction this close to `Normal` counts as lying on
    /// the cross-section.
    /// </summary>
    private const float StraightOut = 0.9999985f;

    /// <summary>
    /// Reused between calls and only ever grown, so entries past the present count are stale.
    /// </summary>
    private Vector3[] railPointsOnCameraSpace = [];

    public void SetRailPoints(IReadOnlyList<RailPointInfo> points, int sectionOfCommand) =>
        CameraHelper.SetRailPoints(points, sectionOfCommand, cameraInfos);

    private void PutTargetOnRail(bool instantMove)
    {
        if (cameraInfos.Count == 0)
            return;
        if (useRailPointCompensation)
            PutTargetOnRailUsingRailPointCompensation(instantMove);
        else
            PutTargetOnRailUsingCameraForward(instantMove);
    }

    /// <summary>By how far the target is from the cross-sections of the two points around it, however far from the rail.</summary>
    private void PutTargetOnRailUsingRailPointCompensation(bool instantMove)
    {
        var from = cameraInfos[0];
        // On a tie the later point wins.
        foreach (var info in cameraInfos)
            if (Vector3.DistanceSquared(info.Position, targetPosition) <= Vector3.DistanceSquared(from.Position, targetPosition))
                from = info;
        var (way, across) = (targetPosition - from.Position, from.Normal);
        if (way == Vector3.Zero || Vector3.Dot(CameraHelper.Unit(way), across) > StraightOut)
        {
            SetCameraLocation(from, null, 0, instantMove);
            return;
        }
        // The sign tells the side of the cross-section. On a rail along +Z, `Normal` is +X; a
        // target ahead gives 0 * 0 - 1 * 1 = -1 and so the next point.
        var to = way.X * across.Z - way.Z * across.X < 0 ? from.nextInfo : from.prevInfo;
        if (to is null)
        {
            SetCameraLocation(from, null, 0, instantMove);
            return;
        }
        var (here, there) = (FromCrossSection(from), FromCrossSection(to));
        // With points at Z 0 and 10 and a target at Z 3, the distances are 3 and 7 and the ratio
        // 0.3, however far aside in X. Two zeros would divide by zero, hence the test.
        SetCameraLocation(from, to, here + there > 0 ? here / (here + there) : 0, instantMove);
    }

    private float FromCrossSection(CameraInfo info)
    {
        var way = targetPosition - info.Position;
        // Takes away the part along `Normal`, which has length one; what remains is the distance
        // from the cross-section, height included.
        return (Vector3.Dot(way, info.Normal) * info.Normal - way).Length();
    }

    /// <summary>By where the target and the points are seen. The rail runs from left to right on the screen.</summary>
    private void PutTargetOnRailUsingCameraForward(bool instantMove)
    {
        var count = cameraInfos.Count;
        if (railPointsOnCameraSpace.Length < count)
            railPointsOnCameraSpace = new Vector3[count];
        var toCamera = Transform.WorldToLocal;
        var target = Vector3.Transform(targetPosition, toCamera);
        var nearest = 0;
        for (var i = 0; i < count; i++)
        {
            railPointsOnCameraSpace[i] = Vector3.Transform(cameraInfos[i].Position, toCamera);
            if (Vector3.DistanceSquared(railPointsOnCameraSpace[i], target) < Vector3.DistanceSquared(railPointsOnCameraSpace[nearest],
                target))
                nearest = i;
        }
        for (var i = 0; i < count - 1; i++)
        {
            var (left, right) = (railPointsOnCameraSpace[i].X, railPointsOnCameraSpace[i + 1].X);
            // The first stretch that holds the target wins; one that runs from right to left on
            // the screen can't match.
            if (left > target.X || target.X > right)
                continue;
            // From -2 to 6 with the target at 0 the ratio is 2 / 8 = 0.25. Points at the same X
            // would divide by zero, so the first is taken.
            SetCameraLocation(cameraInfos[i], cameraInfos[i + 1], right > left ? (target.X - left) / (right - left) : 0, instantMove);
            return;
        }
        // Beyond the ends or in a gap, the nearest point counts alone.
        SetCameraLocation(cameraInfos[nearest], cameraInfos[nearest], 1, instantMove);
    }

    private void SetCameraLocation(CameraInfo from, CameraInfo? to, float ratio, bool instantMove)
    {
        to ??= from;
        ratio = Math.Clamp(ratio, 0, 1);
        MinDistance = float.Lerp(from.MinCameraDistance, to.MinCameraDistance, ratio);
        MaxDistance = float.Lerp(from.MaxCameraDistance, to.MaxCameraDistance, ratio);
        railPosition = Vector3.Lerp(from.Position, to.Position, ratio);
        var goal = Vector3.Lerp(from.CameraForward, to.CameraForward, ratio);
        // Only the direction is eased; distances and `railPosition` jump at once. A speed of 5
        // over 0.02 seconds covers a tenth of the way, and the clamp keeps a long frame from
        // overshooting.
        dirCamToTarget = instantMove ? goal : Vector3.Lerp(dirCamToTarget, goal, Math.Clamp(locationLerpSpeed * Time.Delta, 0, 1));
    }
}
