using System.Numerics;
using static Zorv.Battles.GroundCommandLocateCamera;

namespace Zorv.Presentation;

/// <summary>How a camera logic frames the fighters. Places and margins are shares of the screen.</summary>
/// <param name="ViewportCenter">Where the allies' middle appears while only they are framed.</param>
/// <param name="CameraForward">Where the camera looked when these were made.</param>
public record struct CameraProperties(Vector2 ViewportCenter, bool IgnoreEnemies, Vector3 CameraForward, float LeftMargin,
    float BottomMargin);

/// <summary>One point of a camera's rail: where its look target stands, where it looks and how far away it keeps.</summary>
public sealed class RailPointProperties(RailPointInfo info)
{
    public Vector3 Position { get; set; } = info.Position;
    public Vector3 Forward { get; set; } = info.CameraForward;
    public float MinDistance { get; set; } = info.MinCameraDistance;
    public float MaxDistance { get; set; } = info.MaxCameraDistance;
}

/// <summary>A rail's point with its neighbours.</summary>
public sealed class CameraInfo(RailPointInfo info)
{
    public RailPointProperties RailPointProps { get; set; } = new(info);

    /// <summary>Across the rail: its direction, turned a quarter to the right.</summary>
    public Vector3 Normal { get; set; } = Vector3.UnitX;
    public CameraInfo? prevInfo { get; set; }
    public CameraInfo? nextInfo { get; set; }

    public Vector3 Position => RailPointProps.Position;
    public Vector3 CameraForward => RailPointProps.Forward;
    public float MinCameraDistance => RailPointProps.MinDistance;
    public float MaxCameraDistance => RailPointProps.MaxDistance;

    public void CalculateNormal()
    {
        var along = (CameraHelper.Unit(Position - (prevInfo?.Position ?? Position))
            + CameraHelper.Unit((nextInfo?.Position ?? Position) - Position));
        along = CameraHelper.Unit(along);
        Normal = along.LengthSquared() < 1e-4f ? Vector3.UnitX : new Vector3(along.Z, along.Y, -along.X);
    }
}
