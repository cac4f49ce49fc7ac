using System.Numerics;
using static Zorv.Battles.GroundCommandLocateCamera;

namespace Zorv.Presentation;

public static class CameraHelper
{
    /// <summary>Of the last rail that was taken.</summary>
    private static int sectionOfSetRailCommand;

    /// <summary>The battle keeps the standard shape, with bars where the screen is higher.</summary>
    public static bool IsLetterBoxInBattle =>
        TaskManager.IsAlive && TaskManager.Instance.GetTask<ZorvBattleTask>() is ZorvBattleTask task
        && DeviceSaveDataRepository.IsAlive && DeviceSaveDataRepository.Instance.Contains<DeviceOption>()
        && ScreenService.ScreenAspectRatio < ScreenService.StandardAspectRatio
        && DeviceSaveDataRepository.Instance.Get<DeviceOption>().LetterBoxInBattle == ToggleValue.On
        && task.Handler is BattleSceneHandler handler && handler != null
        && handler.BattleState is BattleSceneState.InBattle or BattleSceneState.ShowResult;

    /// <summary>A section's rail never replaces that of a later one; -1 belongs to the whole stage and always counts.</summary>
    public static void SetRailPoints(IReadOnlyList<RailPointInfo> points, int sectionOfCommand, List<CameraInfo> cameraInfos)
    {
        if (sectionOfCommand >= 0 && sectionOfSetRailCommand >= 0 && sectionOfCommand < sectionOfSetRailCommand)
            return;
        sectionOfSetRailCommand = sectionOfCommand;
        cameraInfos.Clear();
        cameraInfos.AddRange(points.Select(static point => new CameraInfo(point)));
        for (var i = 0; i < cameraInfos.Count; i++)
        {
            cameraInfos[i].prevInfo = i > 0 ? cameraInfos[i - 1] : null;
            cameraInfos[i].nextInfo = i + 1 < cameraInfos.Count ? cameraInfos[i + 1] : null;
            cameraInfos[i].CalculateNormal();
        }
    }

    /// <summary>The next battle begins at its own first rail.</summary>
    internal static void ForgetSection() => sectionOfSetRailCommand = 0;

    /// <summary>Zero for what is too short to have a direction.</summary>
    internal static Vector3 Unit(Vector3 way) => way.Length() is > 1e-5f and var length ? way / length : Vector3.Zero;

    /// <summary>Middle of the box around all points.</summary>
    public static Vector3 FindCenter(IReadOnlyCollection<Transform>? points) =>
        points is null or { Count: 0 } ? Vector3.Zero : Vector3.Lerp(GetMaxPosition(points), GetMinPosition(points), 0.5f);

    public static Vector3 GetMaxPosition(IEnumerable<Transform> points) =>
        points.Aggregate(new Vector3(float.NegativeInfinity), static (most, point) => Vector3.Max(most, point.Position));

    public static Vector3 GetMinPosition(IEnumerable<Transform> points) =>
        points.Aggregate(new Vector3(float.PositiveInfinity), static (least, point) => Vector3.Min(least, point.Position));
}
