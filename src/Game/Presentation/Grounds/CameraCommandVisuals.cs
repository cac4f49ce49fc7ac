/*
 * Carries out a battle ground's camera commands: shaking, ending a shake, setting the camera on
 * its rail and focusing on actors. A shake is ended by message: the turn-off visual sends the id
 * of the command, and the shake visual that has this id stops its shaker. Because a shake begins
 * only when its curve has loaded, the message may come before there is a shaker, and a flag
 * remembers it. The other two visuals call the camera directly.
 */
using System.Numerics;
using static Zorv.Battles.GroundCommandLocateCamera;

namespace Zorv.Presentation;

/// <summary>Ends the shake that the named command has begun.</summary>
public sealed class TurnOffGroundCommandCameraShakeMessage(string? commandId) : BaseMessage
{
    public string? CommandId { get; } = commandId;
}

public sealed class GroundCommandCameraShakeVisual : GroundCommandVisual<GroundCommandCameraShake>
{
    private Curve? animationCurve;
    private CameraShaker? cameraShaker;
    private bool isTurnedOff;

    protected override void OnStart() => this.Hear<TurnOffGroundCommandCameraShakeMessage>(HandleTurnOffCameraShakeMessage);

    public override void SetCommand(GroundCommand command)
    {
        base.SetCommand(command);
        LoadCurve(null);
    }

    private void LoadCurve(Action? onComplete) => ResourceService.LoadAsync<CurveContainer>(Command.curvePath, found =>
    {
        // A curve that isn't found becomes a constant 1. Shake runs only as this callback, so it
        // always has a curve.
        animationCurve = found?.curve ?? Curve.Constant(1);
        onComplete?.Invoke();
    });

    public override void Visualize(Battle battle)
    {
        // Lets a command that was turned off shake again when it is shown anew.
        isTurnedOff = false;
        LoadCurve(Shake);
    }

    private void Shake()
    {
        // By the time the curve arrives, the visual may be gone or the shake called off.
        if (this == null || isTurnedOff)
            return;
        cameraShaker = SceneObject.AddComponent<CameraShaker>();
        cameraShaker.Initialize(Command.StartDelay, Command.Duration, Command.Intensity, Command.YawPitchRoll, animationCurve!,
            Command.Loop);
    }

    private void HandleTurnOffCameraShakeMessage(TurnOffGroundCommandCameraShakeMessage message)
    {
        if (string.IsNullOrEmpty(message.CommandId) || message.CommandId != Command.CommandID)
            return;
        // The curve may still be on its way.
        isTurnedOff = true;
        if (cameraShaker != null)
            cameraShaker.Enabled = false;
    }
}

public sealed class GroundCommandTurnOffCameraShakeVisual : GroundCommandVisual<GroundCommandTurnOffCameraShake>
{
    public override void Visualize(Battle battle)
    {
        if (MessagingSystem.IsAlive)
            MessagingSystem.Instance.TriggerMessage(new TurnOffGroundCommandCameraShakeMessage(Command.TargetCommandId));
    }
}

public sealed class GroundCommandLocateCameraVisual : GroundCommandVisual<GroundCommandLocateCamera>
{
    public override void Visualize(Battle battle)
    {
        if (Camera is not GroundCamera camera)
            return;
        // Without points the camera keeps the rail it has; the speeds below are set all the same.
        if (RailPoints(battle) is List<RailPointInfo> points)
            camera.SetRailPoints(points, Command.Event.SectionId);
        camera.Initialize(Command.ID, Command.MaxCameraSpeed, Command.RotationSpeed, Command.ZoomSpeed);
    }

    /// <summary>Without points of its own the camera passes over every place where the team lines up.</summary>
    private List<RailPointInfo>? RailPoints(Battle battle)
    {
        var isKnown = DataManager.Need<CameraData>().TryGetValue(Command.ID, out var row);
        // Straight ahead, turned by the row's pitch and yaw. Without a row the value goes unused,
        // since FromTable is called only when the row is known.
        var forward = isKnown ? Vector3.Transform(Vector3.UnitZ, Angles.FromEuler(new(row.RotationX, row.RotationY, 0))) : Vector3.UnitZ;
        if (Command.RailPoints is not { Count: > 0 } points)
            return !isKnown ? null : battle.Ground.Stage.Formations?.ConvertAll(formation =>
                FromTable(new RailPointInfo { Position = MathHelper.ConvertToVisual(formation.Center, formation.Height) }));
        // Points that don't ask for the table keep their own distances and direction. For those
        // that do, the row replaces just these and leaves the position.
        if (isKnown)
            foreach (var point in points.Where(static point => point.UseTableData))
                FromTable(point);
        return points;

        RailPointInfo FromTable(RailPointInfo point)
        {
            point.MinCameraDistance = row.MinDistance;
            point.MaxCameraDistance = row.MaxDistance;
            point.CameraForward = new Vec3(forward.X, forward.Y, forward.Z);
            return point;
        }
    }
}

public sealed class GroundCommandChangeLookTargetVisual : GroundCommandVisual<GroundCommandChangeLookTarget>
{
    /// <summary>
    /// An actor that belongs to several of the named commands is counted once, and a missing list
    /// of ids gives an empty list of actors.
    /// </summary>
    public override void Visualize(Battle battle) =>
        Camera?.ActivateFocusCamera([.. (Command.targetCommandIds ?? []).SelectMany(ActorsOf).Distinct()], Command.minDistance,
            Command.maxDistance, Command.moveInstantly);
}
