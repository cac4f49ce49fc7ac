using System.Numerics;

namespace Zorv.Presentation;

public sealed class CameraShakeTrack : TimelineTrack;

/// <summary>Shakes the camera for as long as the clip lasts. All clips of a timeline share one shaker: the newest one counts.</summary>
public sealed class CameraShakePlayable : TimelineClip
{
    public Vector3 intensity { get; set; }

    /// <summary>Degrees.</summary>
    public Vector3 yawPitchRoll { get; set; }

    /// <summary>How strong it is, over the shake's time from 0 to 1.</summary>
    public CurveContainer? curve { get; set; }

    protected override TimelineBehaviour? Create(TimelineDirector director, TimelineTrack track)
    {
        var shaker = director.SceneObject.GetOrAddComponent<CameraShaker>();
        shaker.Enabled = false;
        return new StartAction(() => shaker.Initialize(0, Duration, intensity, yawPitchRoll, curve?.curve ?? Curve.Constant(1), false),
            () => shaker.Enabled = false);
    }
}
