/*
 * Shakes an object about the local position that it had when it was created. Play and
 * PlayWithConfig first stop a running shake, then start the Shake routine, which swings from end
 * to end with fading strength. `playing` marks a running routine; a normal end, Stop and disabling
 * all put the object back and clear it.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Presentation;

/// <summary>Lets a thing tremble for a moment, and puts it back.</summary>
public sealed class FxShake : Behaviour
{
    private const float Thousand = 1000;

    [Authored]
    public sealed class Config
    {
        /// <summary>How far the first swing goes.</summary>
        public Vector3 Amplitude = new(0.2f, 0.2f, 0);

        // How likely a swing goes on to the same side.
        public float XdirRandomness = 0.5f;
        public float YdirRandomness;
        public float ZdirRandomness;

        /// <summary>
        /// Time for one swing from end to end. The end is tested once a frame, so no swing is
        /// shorter than a frame. Below 1, this or DurationMs means no shake.
        /// </summary>
        public int PeriodMs = 10;
        public int DurationMs = 150;

        /// <summary>The share of the amplitude that is left, over the shake's time.</summary>
        public Curve AmpCurve = FxUtility.AniCurve(FxUtility.CurveType.DecreaseEaseIn)!;
    }

    public Config Settings = new();

    private Vector3 _initialPosition;
    private Routine? playing;

    /// <summary>Templates name it directly.</summary>
    [Authored]
    public Vector3 Amplitude
    {
        get => Settings.Amplitude;
        set => Settings.Amplitude = value;
    }

    protected override void OnCreate() => _initialPosition = Transform.LocalPosition;

    public void Play() => PlayWithConfig(null);

    public void PlayWithConfig(Config? config)
    {
        // Two routines would both write the position, so the old one ends first, even if the
        // object is inactive and no new one starts.
        Stop();
        if (SceneObject.ActiveInHierarchy)
            playing = StartRoutine(Shake(config ?? Settings));
    }

    public void Stop()
    {
        if (playing == null)
            return;
        StopRoutine(playing);
        playing = null;
        Transform.LocalPosition = _initialPosition;
    }

    protected override void OnDisable() => Stop();

    private IEnumerator Shake(Config config)
    {
        if (config.DurationMs < 1 || config.PeriodMs < 1)
            yield break;
        var offset = config.Amplitude;
        var (from, to) = (_initialPosition - offset, _initialPosition + offset);
        var (start, swing) = (Time.Now, Time.Now);
        Transform.LocalPosition = from;
        while (true)
        {
            yield return null;
            var now = Time.Now;
            if ((now - start) * Thousand >= config.DurationMs)
                break;
            var share = (now - swing) * Thousand / config.PeriodMs;
            Transform.LocalPosition = from + (to - from) * share;
            if (share < 1)
                continue;
            // A late frame overshoots: 16 ms into a period of 10 the share is 1.6. Setting the end
            // itself corrects that before the next swing sets out.
            Transform.LocalPosition = from = to;
            offset = GetNewOffset(config, offset);
            // Only the goal is faded, while `offset` keeps its full size; otherwise the curve's
            // share would be applied again with each swing.
            to = _initialPosition + offset * config.AmpCurve.At((now - start) * Thousand / config.DurationMs);
            swing = now;
        }
        Transform.LocalPosition = _initialPosition;
        playing = null;
    }

    /// <summary>As far as before, to the same side or the other.</summary>
    public static Vector3 GetNewOffset(Config config, Vector3 previous)
    {
        return new Vector3(Turned(previous.X, config.XdirRandomness), Turned(previous.Y, config.YdirRandomness),
            Turned(previous.Z, config.ZdirRandomness));

        // A randomness of 0.25 turns the side on draws below 0.75, three times in four. Each axis
        // draws for itself.
        static float Turned(float value, float randomness) => SceneRandom.Next(0f, 1f) < 1 - randomness ? -value : value;
    }
}
