/*
 * Stage script steps for the camera, fades, cut-scenes and interface. They differ mainly in how
 * Execute treats the script: camera shakes and transitions are shown without holding it, timelines
 * and fades hold it, and classes without an override keep GroundCommand's behaviour. A fade ends
 * its own wait from a timed routine, while the timeline class only begins one. The rest is data
 * for whatever shows the scene.
 */
using System.Collections;
using System.ComponentModel;
using Newtonsoft.Json;

namespace Zorv.Battles;

// Commands that set the scene. They mark their own progress and change nothing in the battle.

[WireNamespace("")]
public abstract class GroundSceneCommand : GroundCommand
{
}

public sealed class GroundCommandAddToCameraTarget : GroundSceneCommand
{
    public List<string>? EntityCommandIds;
}

public sealed class GroundCommandCameraShake : GroundSceneCommand
{
    // In seconds.
    public float StartDelay;
    public float Duration;

    public Vec3 Intensity;
    public Vec3 YawPitchRoll;
    public string? curvePath;
    public bool Loop;

    public override void Execute(Battle battle) => ShowWithoutWaiting(battle);
}

public sealed class GroundCommandTurnOffCameraShake : GroundSceneCommand
{
    public string? TargetCommandId;

    public override void Execute(Battle battle) => ShowWithoutWaiting(battle);
}

public sealed class GroundCommandChangeLookTarget : GroundSceneCommand
{
    public List<string>? targetCommandIds;

    /// <summary>
    /// The attribute only describes the default and assigns nothing; the initialiser does that. The
    /// two numbers have to change together, here and on the other fields written this way.
    /// </summary>
    [DefaultValue(50f)]
    public float minDistance = 50;

    [DefaultValue(50f)]
    public float maxDistance = 50;
    public bool moveInstantly;
}

/// <summary>The script goes on when the picture begins to come back.</summary>
public sealed class GroundCommandFadeOutIn : GroundSceneCommand
{
    // In seconds; the last one is the presentation's.
    public float DelayBeforeFadeOut;
    /// <summary>
    /// Counted from the end of DelayBeforeFadeOut, not from the start of the command.
    /// </summary>
    public float DelayBeforeFadeIn;
    public float VisualDelayFadeInStart;

    /// <summary>
    /// Raised once Progress is already false, so a handler sees the command as finished.
    /// </summary>
    public event EventHandler? OnFadeInStart;

    public override void Execute(Battle battle)
    {
        // The wait is begun before the routine that ends it. In the other order a fade without
        // delays could clear Progress first and then be left waiting.
        ShowAndWait(battle);
        Run(CoWait());
    }

    private IEnumerator CoWait()
    {
        // The delays run one after the other: with 1 and 0.5 the script goes on after about 1.5
        // seconds. A delay of zero or less is skipped without a yield, so it costs no frame.
        if (DelayBeforeFadeOut > 0)
            yield return new WaitForSeconds(DelayBeforeFadeOut);
        if (DelayBeforeFadeIn > 0)
            yield return new WaitForSeconds(DelayBeforeFadeIn);
        Progress = false;
        OnFadeInStart?.Invoke(this, EventArgs.Empty);
    }
}

public sealed class GroundCommandHideHPBar : GroundSceneCommand
{
    public bool IsShow;
}

public sealed class GroundCommandLocateCamera : GroundSceneCommand
{
    public int ID;

    [DefaultValue(3f)]
    public float MaxCameraSpeed = 3;

    [DefaultValue(1f)]
    public float RotationSpeed = 1;

    [DefaultValue(1f)]
    public float ZoomSpeed = 1;
    public List<RailPointInfo>? RailPoints;

    [WireNamespace("")]
    public sealed class RailPointInfo
    {
        /// <summary>Distances and forward come from the camera's row.</summary>
        [DefaultValue(true)]
        public bool UseTableData = true;
        public Vec3 Position;
        public float MinCameraDistance;

        /// <summary>
        /// A point that gives no maximum gets the largest float, which in effect is no upper limit.
        /// </summary>
        [DefaultValue(float.MaxValue)]
        public float MaxCameraDistance = float.MaxValue;
        public Vec3 CameraForward = new(0, 0, 1);
    }
}

/// <summary>Its visual stops the battle meanwhile.</summary>
public sealed class GroundCommandPlayScenario : GroundSceneCommand
{
    public long[]? ScenarioGroupIds;
}

/// <summary>The script waits until the cut-scene is over.</summary>
public sealed class GroundCommandPlayTimeline : GroundSceneCommand
{
    public string? TimelinePath;
    public bool UseGameTime;
    public bool CanSkip;
    public bool FadeInImmediately;
    public bool FadeInWhenStart;
    public bool FadeOutInWhenEnd;
    public bool FadeInWhenEnd;

    /// <summary>
    /// Fixed by the type and not by the stage data, so it is kept out of the JSON.
    /// </summary>
    [JsonIgnore]
    public override bool WaitsForPresentation => true;

    /// <summary>
    /// Nothing in this class ends the wait; that has to come from the base class or from whoever
    /// plays the timeline.
    /// </summary>
    public override void Execute(Battle battle) => ShowAndWait(battle);
}

public sealed class GroundCommandPlayTransition : GroundSceneCommand
{
    public string? resourceName;
    public bool IsUI;

    public override void Execute(Battle battle) => ShowWithoutWaiting(battle);
}

public sealed class GroundCommandShowBattleUI : GroundSceneCommand
{
    public bool DisappearInstantly;
    public bool IsShow;
    public bool ShowBattleStartSign;
    public bool SoundOn;
    public bool BGMOn;

    /// <summary>The music that this command stopped.</summary>
    [JsonIgnore]
    public BGMExcel? CurrentBGMExcel { get; set; }
}

public sealed class GroundCommandSkipBattleResult : GroundSceneCommand
{
}
